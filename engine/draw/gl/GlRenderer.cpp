#include <epoxy/gl.h>

#include <algorithm>
#include <fstream>
#include <iterator>
#include <map>

#include "engine/base/Log.h"
#include "engine/draw/DrawList.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Texture.h"
#include "engine/draw/gl/Finish.h"
#include "engine/draw/gl/Program.h"
#include "engine/draw/gl/Shaders.h"

namespace engine {
namespace gl {
namespace {

struct PlainVertex {
    float x, y, u, v, r, g, b, a;
    float picture;
};
// What only materials and soft masks need.
struct RichVertex {
    PlainVertex plain;
    float s, t, maskU, maskV;
    Rect area;
};

// One buffer of vertices with its layout; refilled every frame.
struct Stream {
    GLuint array = 0, vertices = 0, indices = 0;
    std::vector<uint32_t> order;

    explicit Stream(bool rich) {
        glGenVertexArrays(1, &array);
        glGenBuffers(1, &vertices);
        glGenBuffers(1, &indices);
        glBindVertexArray(array);
        glBindBuffer(GL_ARRAY_BUFFER, vertices);
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices);
        const GLsizei stride = rich ? sizeof(RichVertex) : sizeof(PlainVertex);
        const auto attribute = [&](GLuint location, int floats, size_t offset) {
            glEnableVertexAttribArray(location);
            glVertexAttribPointer(location, floats, GL_FLOAT, GL_FALSE, stride, reinterpret_cast<void*>(offset));
        };
        attribute(0, 4, 0);
        attribute(1, 4, offsetof(PlainVertex, r));
        attribute(2, 1, offsetof(PlainVertex, picture));
        if (!rich) return;
        attribute(3, 4, offsetof(RichVertex, s));
        attribute(4, 4, offsetof(RichVertex, area));
    }
    ~Stream() {
        glDeleteVertexArrays(1, &array);
        glDeleteBuffers(1, &vertices);
        glDeleteBuffers(1, &indices);
    }
    template <class V>
    void Upload(const std::vector<V>& data) {
        if (order.empty()) return;
        glBindVertexArray(array);
        glBindBuffer(GL_ARRAY_BUFFER, vertices);
        glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(data.size() * sizeof(V)), data.data(), GL_STREAM_DRAW);
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(order.size() * sizeof order[0]), order.data(),
                     GL_STREAM_DRAW);
    }
};

// Neighbours in the drawing order that one draw call can serve.
struct Batch {
    const Material* material;
    int softMask;
    bool rich;
    int pictureCount;
    const Texture* pictures[pictureUnits];
    size_t firstIndex, indexCount;
};

class GlRenderer : public Renderer {
  public:
    explicit GlRenderer(std::string shaderFolder) : shaderFolder_(std::move(shaderFolder)) {
        plain_ = Program::Make("plain", version + spriteVertex, version + spriteFragment + plainShade + plainMain);
        masked_ = Rich("masked", plainShade);
    }

    void Draw(const DrawList& list, Vec2 canvas, int pixelWidth, int pixelHeight) override;
    Pixels ReadPicture() override { return finish_.Read(); }

  private:
    static inline const std::string version = "#version 300 es\n";

    std::unique_ptr<Program> Rich(const std::string& name, const std::string& shade) {
        const std::string start = version + "#define RICH\n";
        return Program::Make(name, start + spriteVertex, start + spriteFragment + shade + richMain);
    }
    const Program& ProgramOf(const Material& material);
    void Gather(const DrawList& list, Vec2 canvas);
    void DrawBatch(const Batch& batch, const DrawList& list);

    std::string shaderFolder_;
    std::unique_ptr<Program> plain_, masked_;
    std::map<std::string, std::unique_ptr<Program>, std::less<>> programs_;  // of materials; none: broken
    Finish finish_;
    Stream plainStream_{false}, richStream_{true};
    std::vector<PlainVertex> plainVertices_;
    std::vector<RichVertex> richVertices_;
    std::vector<Batch> batches_;
    bool mayGlow_ = false;
};

const Program& GlRenderer::ProgramOf(const Material& material) {
    auto found = programs_.find(material.shader);
    if (found == programs_.end()) {
        std::unique_ptr<Program> made;
        std::ifstream file(shaderFolder_ + "/" + material.shader + ".frag");
        if (file)
            made = Rich(material.shader, std::string(std::istreambuf_iterator<char>(file), {}));
        else
            Log::Error("no shader " + material.shader + " for the material " + material.name);
        // In its place: a striped picture that nobody overlooks.
        if (!made)
            made = Rich("broken",
                        "vec4 Shade() { return Sprite().a * v_color.a * "
                        "mix(vec4(1.0, 0.0, 1.0, 1.0), vec4(0.1, 0.1, 0.1, 1.0), step(0.5, fract(v_place.x * 6.0 + "
                        "v_place.y * 6.0))); }");
        found = programs_.emplace(material.shader, std::move(made)).first;
    }
    return *found->second;
}

bool SameLook(const Material* a, const Material* b) {
    return a == b || (a && b && a->shader == b->shader && a->values == b->values);
}

void GlRenderer::Gather(const DrawList& list, Vec2 canvas) {
    plainVertices_.clear();
    richVertices_.clear();
    plainStream_.order.clear();
    richStream_.order.clear();
    batches_.clear();
    mayGlow_ = false;
    const Vec2 toView{2 / canvas.x, 2 / canvas.y};
    const auto sameMask = [&](int a, int b) {
        if (a == b) return true;
        if (a < 0 || b < 0) return false;
        const DrawList::SoftMask &one = list.softMasks[a], &other = list.softMasks[b];
        return one.texture == other.texture && one.part == other.part && one.outside == other.outside;
    };

    for (uint32_t index : list.sorted) {
        const DrawList::Item& item = list.items[index];
        const bool rich = item.material || item.softMask >= 0;
        Stream& stream = rich ? richStream_ : plainStream_;

        // Without a texture the shader sees none of the pictures, and white.
        int picture = pictureUnits;
        Batch* batch = batches_.empty() ? nullptr : &batches_.back();
        bool joins = batch && batch->rich == rich && SameLook(batch->material, item.material) &&
                     sameMask(batch->softMask, item.softMask);
        if (joins && item.texture) {
            picture = static_cast<int>(std::find(batch->pictures, batch->pictures + batch->pictureCount, item.texture) -
                                       batch->pictures);
            joins = picture < pictureUnits;
        }
        if (!joins) {
            batches_.push_back({item.material, item.softMask, rich, 0, {}, stream.order.size(), 0});
            batch = &batches_.back();
            picture = item.texture ? 0 : pictureUnits;
        }
        if (item.texture && picture == batch->pictureCount) batch->pictures[batch->pictureCount++] = item.texture;
        batch->indexCount += item.indexCount;
        mayGlow_ = mayGlow_ || item.material;

        const size_t first = rich ? richVertices_.size() : plainVertices_.size();
        const Vertex* vertices = &list.vertices[item.firstVertex];
        for (uint32_t i = 0; i < item.vertexCount; ++i) {
            const Vertex& v = vertices[i];
            const PlainVertex plain{
                v.x * toView.x, v.y * toView.y, v.u, v.v, v.r, v.g, v.b, v.a, static_cast<float>(picture)};
            mayGlow_ = mayGlow_ || v.r > 1 || v.g > 1 || v.b > 1;
            if (!rich) {
                plainVertices_.push_back(plain);
                continue;
            }
            const Vec2 mask = item.softMask < 0 ? Vec2{} : list.softMasks[item.softMask].toTexture.Apply({v.x, v.y});
            richVertices_.push_back({plain, v.s, v.t, mask.x, mask.y, item.area});
        }
        const uint16_t* indices = &list.indices[item.firstIndex];
        for (uint32_t i = 0; i < item.indexCount; ++i)
            stream.order.push_back(static_cast<uint32_t>(first + indices[i]));
    }
}

void GlRenderer::DrawBatch(const Batch& batch, const DrawList& list) {
    for (int i = 0; i < batch.pictureCount; ++i) {
        glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(i));
        glBindTexture(GL_TEXTURE_2D, batch.pictures[i]->name());
    }
    const Program& program = batch.material ? ProgramOf(*batch.material) : batch.rich ? *masked_ : *plain_;
    program.Use();
    program.Set("u_time", list.time);
    program.SetUnits("u_pictures", pictureUnits);
    if (batch.material) program.Apply(*batch.material, materialUnit);
    if (batch.rich) {
        program.SetUnit("u_mask", maskUnit);
        if (batch.softMask < 0) {
            program.Set("u_maskMode", 0);
        } else {
            const DrawList::SoftMask& mask = list.softMasks[batch.softMask];
            program.Set("u_maskMode", mask.outside ? -1 : 1);
            program.Set("u_maskPart", mask.part.x, mask.part.y, mask.part.width, mask.part.height);
            glActiveTexture(GL_TEXTURE0 + maskUnit);
            glBindTexture(GL_TEXTURE_2D, mask.texture ? mask.texture->name() : 0);
        }
    }
    glBindVertexArray(batch.rich ? richStream_.array : plainStream_.array);
    glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(batch.indexCount), GL_UNSIGNED_INT,
                   reinterpret_cast<void*>(batch.firstIndex * sizeof(uint32_t)));
}

void GlRenderer::Draw(const DrawList& list, Vec2 canvas, int pixelWidth, int pixelHeight) {
    Gather(list, canvas);
    plainStream_.Upload(plainVertices_);
    richStream_.Upload(richVertices_);

    // The canvas keeps its shape; a screen of another shape gets bars.
    const float scale = std::min(static_cast<float>(pixelWidth) / canvas.x, static_cast<float>(pixelHeight) / canvas.y);
    const int width = std::clamp(static_cast<int>(std::lround(canvas.x * scale)), 1, std::max(pixelWidth, 1));
    const int height = std::clamp(static_cast<int>(std::lround(canvas.y * scale)), 1, std::max(pixelHeight, 1));
    finish_.Begin(width, height);
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    for (const Batch& batch : batches_) DrawBatch(batch, list);

    if (width != pixelWidth || height != pixelHeight) {
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
        glClear(GL_COLOR_BUFFER_BIT);
    }
    const int finishing = finish_.Show(post, mayGlow_, 0, (pixelWidth - width) / 2, (pixelHeight - height) / 2);
    lastFrame.drawCalls = static_cast<int>(batches_.size()) + finishing;
    lastFrame.vertices = static_cast<int>(plainVertices_.size() + richVertices_.size());
}

}  // namespace
}  // namespace gl

std::unique_ptr<Renderer> MakeRenderer(const std::string& shaderFolder) {
    return std::make_unique<gl::GlRenderer>(shaderFolder);
}

}  // namespace engine
