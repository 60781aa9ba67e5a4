/*
 * Compiles and links shaders and passes values to them by name. The constructor asks the driver
 * once for the uniforms in use; afterwards Set, SetUnit and Apply look only at that list and skip
 * names that are not in it. Use has to come before them, because they write to whichever program
 * is current.
 */
#include "engine/draw/gl/Program.h"

#include <epoxy/gl.h>

#include <stdexcept>

#include "engine/base/Log.h"
#include "engine/draw/Texture.h"

namespace engine::gl {
namespace {

// Returns 0 after logging the driver's message, so the caller decides whether a failure matters.
GLuint Compile(const std::string& name, GLenum kind, const std::string& text) {
    const GLuint shader = glCreateShader(kind);
    const char* source = text.c_str();
    glShaderSource(shader, 1, &source, nullptr);
    glCompileShader(shader);
    GLint good = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
    if (good) return shader;
    char message[2000] = "";
    glGetShaderInfoLog(shader, sizeof message, nullptr, message);
    Log::Error("shader " + name + ": " + message);
    glDeleteShader(shader);
    return 0;
}

}  // namespace

std::unique_ptr<Program> Program::Make(const std::string& name, const std::string& vertex,
                                       const std::string& fragment) {
    // Both are compiled before either is checked, so that one run reports the errors of both.
    const GLuint shaders[2] = {Compile(name, GL_VERTEX_SHADER, vertex), Compile(name, GL_FRAGMENT_SHADER, fragment)};
    GLuint id = 0;
    if (shaders[0] && shaders[1]) {
        id = glCreateProgram();
        for (GLuint shader : shaders) glAttachShader(id, shader);
        glLinkProgram(id);
        GLint good = 0;
        glGetProgramiv(id, GL_LINK_STATUS, &good);
        if (!good) {
            char message[2000] = "";
            glGetProgramInfoLog(id, sizeof message, nullptr, message);
            Log::Error("shader " + name + ": " + message);
            glDeleteProgram(id);
            id = 0;
        }
    }
    // The linked program holds on to its shaders, which are then only marked and go away with it.
    // A 0 from a failed Compile is ignored.
    for (GLuint shader : shaders) glDeleteShader(shader);
    return std::unique_ptr<Program>(id ? new Program(id) : nullptr);
}

std::unique_ptr<Program> Program::MakeNeeded(const std::string& name, const std::string& vertex,
                                             const std::string& fragment) {
    auto program = Make(name, vertex, fragment);
    if (!program) throw std::runtime_error("the graphics driver refuses the shader \"" + name + "\"");
    return program;
}

// Takes over the program; the destructor deletes it.
Program::Program(unsigned id) : id_(id) {
    GLint count = 0;
    glGetProgramiv(id, GL_ACTIVE_UNIFORMS, &count);
    for (GLint i = 0; i < count; ++i) {
        char text[100] = "";
        GLint size = 0;
        GLenum type = 0;
        glGetActiveUniform(id, static_cast<GLuint>(i), sizeof text, nullptr, &size, &type, text);
        std::string name = text;
        // The driver reports an array as "name[0]", but callers use the plain name. The location
        // is still asked for with the full text.
        if (name.ends_with("[0]")) name.resize(name.size() - 3);
        // "_NoiseUV" gets the base "_Noise": Apply then fills it from the sprite given for that
        // picture.
        const std::string base = name.ends_with("UV") ? name.substr(0, name.size() - 2) : "";
        uniforms_.push_back({name, base, glGetUniformLocation(id, text), type});
    }
}

Program::~Program() {
    glDeleteProgram(id_);
}

void Program::Use() const {
    glUseProgram(id_);
}

const Program::Uniform* Program::Find(std::string_view name) const {
    for (const Uniform& uniform : uniforms_)
        if (uniform.name == name) return &uniform;
    return nullptr;
}

void Program::SetValue(const Uniform& uniform, const float (&v)[4]) const {
    // The declared type decides how many of the four numbers are used. Other types, such as int,
    // are left alone, so what Set is to reach must be a float or a vector of floats in the shader.
    switch (uniform.type) {
        case GL_FLOAT:
            glUniform1f(uniform.location, v[0]);
            break;
        case GL_FLOAT_VEC2:
            glUniform2f(uniform.location, v[0], v[1]);
            break;
        case GL_FLOAT_VEC3:
            glUniform3f(uniform.location, v[0], v[1], v[2]);
            break;
        case GL_FLOAT_VEC4:
            glUniform4f(uniform.location, v[0], v[1], v[2], v[3]);
            break;
    }
}

void Program::Set(std::string_view name, float x, float y, float z, float w) const {
    if (const Uniform* uniform = Find(name)) SetValue(*uniform, {x, y, z, w});
}

void Program::SetUnit(std::string_view sampler, int unit) const {
    if (const Uniform* uniform = Find(sampler)) glUniform1i(uniform->location, unit);
}

// Goes through what the shader declares, not what the material holds, so surplus values are
// ignored and missing ones become zero. They must be written, as another material may have left
// its own in the same program.
void Program::Apply(const Material& material, int unit) const {
    for (const Uniform& uniform : uniforms_) {
        if (uniform.name.front() != '_') continue;  // the renderer's own
        const auto found = material.values.find(uniform.name);
        const Material::Value* value = found == material.values.end() ? nullptr : &found->second;
        if (uniform.type == GL_SAMPLER_2D) {
            const Texture* texture = nullptr;
            if (value) {
                if (const auto* sprite = std::get_if<SpritePtr>(value))
                    texture = *sprite ? (*sprite)->texture.get() : nullptr;
                if (const auto* whole = std::get_if<TexturePtr>(value)) texture = whole->get();
            }
            Texture::Bind(texture, unit);
            // Each sampler takes the next unit, even without a texture, so the number of samplers
            // decides how many units from the first one on are occupied.
            glUniform1i(uniform.location, unit++);
            continue;
        }
        float v[4] = {0, 0, 0, 0};
        // A value the material gives under the full name goes before the sprite's part. Without a
        // sprite the part is the whole texture, 0, 0, 1, 1.
        if (!value && !uniform.base.empty()) {
            // A sprite brings its own part of the texture along.
            const auto picture = material.values.find(uniform.base);
            const SpritePtr* sprite =
                picture == material.values.end() ? nullptr : std::get_if<SpritePtr>(&picture->second);
            const Rect part = sprite && *sprite ? (*sprite)->uv : Rect{0, 0, 1, 1};
            v[0] = part.x, v[1] = part.y, v[2] = part.width, v[3] = part.height;
        } else if (value) {
            if (const float* number = std::get_if<float>(value)) v[0] = *number;
            if (const Vec2* pair = std::get_if<Vec2>(value)) v[0] = pair->x, v[1] = pair->y;
            if (const Color* color = std::get_if<Color>(value))
                v[0] = color->r, v[1] = color->g, v[2] = color->b, v[3] = color->a;
        }
        SetValue(uniform, v);
    }
}

}  // namespace engine::gl
