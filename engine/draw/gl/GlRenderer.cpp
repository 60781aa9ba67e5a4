/*
 * Turns a DrawList into few OpenGL calls without changing the order of what overlaps. In each
 * frame Gather sorts the items into batches of equal look, JoinSmallBatches merges neighbours
 * while there are too many, and Emit writes the vertices and indices of a plain stream and of a
 * rich one. After the upload DrawHiding puts the solid parts into the depth buffer, the batches
 * are blended on top of each other and Finish brings the result to the screen. The steps share
 * batches_, next_ and depths_, which Gather fills anew, so it has to run first.
 */
#include <epoxy/gl.h>

#include <algorithm>
#include <array>
#include <filesystem>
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

// Stream reads these fields in runs of four, four and two floats, so their order may only change
// together with the attributes there.
struct PlainVertex {
    float x, y, u, v, r, g, b, a;
    float picture;  // which of the batch
    float depth;    // from 1 at the back to -1
};
// What only materials and soft masks need.
struct RichVertex {
    // Has to stay first: the offsets for locations 0 to 2 are taken from PlainVertex and fit both
    // layouts only while it begins at offset 0.
    PlainVertex plain;
    float s, t, maskU, maskV;
    Rect area;
};

// One buffer of vertices with its layout; refilled every frame.
struct Stream {
    GLuint array = 0, vertices = 0, indices = 0;
    // Numbers of vertices, counted from the start of this stream and not of an item.
    std::vector<uint32_t> order;

    explicit Stream(bool rich) {
        glGenVertexArrays(1, &array);
        glGenBuffers(1, &vertices);
        glGenBuffers(1, &indices);
        // Bound before the buffers, as the vertex array records the index buffer and, with each
        // attribute, the vertex buffer that is bound at that moment.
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
        attribute(2, 2, offsetof(PlainVertex, picture));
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
        // The index buffer belongs to the vertex array that is bound, so without this line the
        // indices could end up in the other stream.
        glBindVertexArray(array);
        glBindBuffer(GL_ARRAY_BUFFER, vertices);
        // New storage each time: the size may differ from frame to frame, and vertices the GPU
        // still reads are not overwritten.
        glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(data.size() * sizeof(V)), data.data(), GL_STREAM_DRAW);
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(order.size() * sizeof order[0]), order.data(),
                     GL_STREAM_DRAW);
    }
};

// The items of one draw call: those that look the same, whatever was drawn in between elsewhere on the screen.
struct Batch {
    const Texture* pictures[maxPictures];  // none: white
    int pictureCount;                      // 0: became part of the batch before it
    const Material* material;
    int softMask;
    bool rich;
    uint32_t firstItem, lastItem;  // a chain by `next_`
    size_t firstIndex, indexCount;
    float area;  // of all its items, in canvas units
    // Roughly where it draws: a bit for each column of a row.
    static constexpr int columns = 64, rows = 96;
    // One bit per column, so a row with its 64 columns fits into one number and is compared in one
    // step.
    uint64_t covered[rows];
};

// The cells of Batch::covered that a rectangle touches.
struct Cells {
    uint64_t columns;
    int firstRow, lastRow;

    // The canvas has its origin in the middle. With a width of 1600, a rectangle from -400 to -200
    // reaches from column 16 to 24, as (-400 / 1600 + 0.5) * 64 = 16. What lies outside is clamped
    // to the cells at the edge.
    Cells(const Rect& rect, Vec2 canvas) {
        const auto cell = [](float place, float size, int count) {
            return std::clamp(static_cast<int>((place / size + 0.5f) * static_cast<float>(count)), 0, count - 1);
        };
        const int first = cell(rect.x, canvas.x, Batch::columns);
        const int last = cell(rect.x + rect.width, canvas.x, Batch::columns);
        // A run of ones from first to last: for 16 and 24 the shift by 55 leaves nine ones, which
        // move up to bits 16 to 24. All 64 columns need a shift by 0. The width must not be
        // negative, or the shift could exceed 63.
        columns = (~uint64_t{0} >> (63 - (last - first))) << first;
        firstRow = cell(rect.y, canvas.y, Batch::rows);
        lastRow = cell(rect.y + rect.height, canvas.y, Batch::rows);
    }
    // Errs only towards touching: two rectangles may share a cell without overlapping. That may
    // cost a further batch, but does not spoil the order.
    bool Touch(const Batch& batch) const {
        for (int row = firstRow; row <= lastRow; ++row)
            if (batch.covered[row] & columns) return true;
        return false;
    }
    void Cover(Batch& batch) const {
        for (int row = firstRow; row <= lastRow; ++row) batch.covered[row] |= columns;
    }
};

bool Has(const Batch& batch, const Texture* picture) {
    return std::find(batch.pictures, batch.pictures + batch.pictureCount, picture) !=
           batch.pictures + batch.pictureCount;
}

// Its members make GL objects, so a context must be current from the constructor to the
// destructor. The batches point to materials and textures of the list, hence they are of use only
// within the Draw that gathered them.
class GlRenderer : public Renderer {
  public:
    GlRenderer(std::string shaderFolder, bool hasWindow) : shaderFolder_(std::move(shaderFolder)), finish_(hasWindow) {
        // The commonest programs are made at once, and a driver that refuses them ends the
        // constructor with an exception instead of failing in the middle of a frame.
        Plain(1);
        hiding_ = Program::MakeNeeded("hiding", version + spriteVertex, version + emptyFragment);
        std::error_code noFolder;
        // With an error code a missing folder gives an empty loop instead of an exception. The
        // stem of a file is the name by which materials ask for the shader; ProgramOf puts the
        // extension back.
        for (const auto& file : std::filesystem::directory_iterator(shaderFolder_, noFolder))
            if (file.path().extension() == ".frag") unprepared_.push_back(file.path().stem());
        unprepared_.push_back(masked);
    }

    void Draw(const DrawList& list, Vec2 canvas, int pixelWidth, int pixelHeight) override;
    Pixels ReadPicture() override { return finish_.Read(); }

  private:
    static constexpr const char* pictureNames[maxPictures] = {"u_picture0", "u_picture1", "u_picture2", "u_picture3"};
    // For the batches and the passes of Finish together. It is a goal, not a limit: batches that
    // cannot be joined are drawn all the same.
    static constexpr size_t fairCalls = 38;
    static constexpr uint32_t none = ~uint32_t{0};
    static inline const std::string version = "#version 300 es\n";
    static inline const std::string masked = "masked";  // what has a soft mask, but no material

    // For 3 it gives "#define PICTURES 3", for 1 nothing at all. It has to follow the version
    // line, which GLSL wants before everything else.
    static std::string PicturesLine(int pictures) {
        return pictures > 1 ? "#define PICTURES " + std::to_string(pictures) + "\n" : "";
    }
    // Takes 1 to maxPictures. Each number has its own program, so that a pixel does not pay for
    // pictures its batch does not have.
    const Program& Plain(int pictures) {
        std::unique_ptr<Program>& program = plain_[pictures - 1];
        if (!program) {
            const std::string start = version + PicturesLine(pictures);
            program =
                Program::MakeNeeded("plain", start + spriteVertex, start + spriteFragment + plainShade + plainMain);
        }
        return *program;
    }
    std::unique_ptr<Program> Rich(const std::string& name, const std::string& shade, int pictures) {
        const std::string start = version + "#define RICH\n" + PicturesLine(pictures);
        return Program::Make(name, start + spriteVertex, start + spriteFragment + shade + richMain);
    }
    const Program& ProgramOf(const std::string& shader, bool mixesPictures);
    void PrepareAShader();
    void Gather(const DrawList& list, Vec2 canvas);
    Batch& BatchFor(const DrawList& list, const DrawList::Item& item, const Cells& cells);
    void JoinSmallBatches(const DrawList& list, size_t most);
    void Emit(const DrawList& list, Vec2 canvas);
    void EmitHiding(const DrawList& list, Vec2 canvas);
    void DrawBatch(const Batch& batch, const DrawList& list);
    void DrawHiding();

    std::string shaderFolder_;
    std::unique_ptr<Program> plain_[maxPictures], hiding_;  // by the number of pictures; made when needed
    std::map<std::string, std::array<std::unique_ptr<Program>, 2>> programs_;  // the second ones mix pictures
    std::vector<std::string> unprepared_;
    Finish finish_;
    const Texture white_{Pixels{1, 1, {255, 255, 255, 255}}};
    Stream plainStream_{false}, richStream_{true};
    std::vector<PlainVertex> plainVertices_;
    std::vector<RichVertex> richVertices_;
    std::vector<Batch> batches_;
    // Joining two batches thus changes a single link, and the items themselves stay where they
    // are.
    std::vector<uint32_t> next_;  // for each item the next one of its batch
    std::vector<float> depths_;   // of each item
    // Negative, as what is drawn later is nearer and has the smaller depth.
    float depthStep_ = 0;         // from one item to the next one before it
    size_t firstHiding_ = 0;      // index of the stream
};

// Keeps what it made, even the striped replacement, so a missing or faulty file is read and
// reported once for each of the two variants and not in every frame. Two pictures already take the
// variant for maxPictures, which leaves at most two programs to compile per shader.
const Program& GlRenderer::ProgramOf(const std::string& shader, bool mixesPictures) {
    std::unique_ptr<Program>& made = programs_[shader][mixesPictures];
    if (!made) {
        const int pictures = mixesPictures ? maxPictures : 1;
        std::ifstream file;
        if (shader == masked)
            made = Rich(shader, plainShade, pictures);
        else if (file.open(shaderFolder_ + "/" + shader + ".frag"); file)
            made = Rich(shader, std::string(std::istreambuf_iterator<char>(file), {}), pictures);
        else
            Log::Error("no shader " + shader + " in " + shaderFolder_);
        // In its place: a striped picture that nobody overlooks.
        if (!made)
            made = Rich("broken",
                        "vec4 Shade() { return Sprite().a * v_color.a * "
                        "mix(vec4(1.0, 0.0, 1.0, 1.0), vec4(0.1, 0.1, 0.1, 1.0), step(0.5, fract(v_place.x * 6.0 + "
                        "v_place.y * 6.0))); }",
                        pictures);
    }
    return *made;
}

// One a frame while the game begins, so that neither its start nor the first burning card has to wait.
void GlRenderer::PrepareAShader() {
    // Makes only the variant for one picture; the mixing one is compiled when a joined batch first
    // asks for it.
    if (unprepared_.empty()) return;
    ProgramOf(unprepared_.back(), false);
    unprepared_.pop_back();
}

// Different indices may still mean the same mask. The matrix toTexture is not compared, because
// Emit applies it to the vertices of each item; only what DrawBatch sets as uniforms has to agree.
// A negative index is no mask and equals only itself.
bool SameMask(const DrawList& list, int a, int b) {
    if (a == b) return true;
    if (a < 0 || b < 0) return false;
    const DrawList::SoftMask &one = list.softMasks[a], &other = list.softMasks[b];
    return one.texture == other.texture && one.part == other.part && one.outside == other.outside;
}

// Whether the batch would draw this item as it should be, but for its picture.
template <class T>
bool SameLook(const DrawList& list, const Batch& batch, const T& other) {
    // Materials are compared by content if the pointers differ, so equal copies still share a
    // batch. T is an item in BatchFor and a whole batch in JoinSmallBatches.
    const Material *a = batch.material, *b = other.material;
    return (a == b || (a && b && a->shader == b->shader && a->values == b->values)) &&
           SameMask(list, batch.softMask, other.softMask);
}

// An item may join an earlier batch when nothing that was drawn since then lies where it draws. So the pictures of all
// cards go together, and then all their numbers, though each card has its own number above its own picture.
Batch& GlRenderer::BatchFor(const DrawList& list, const DrawList::Item& item, const Cells& cells) {
    constexpr size_t farthest = 24;
    const bool rich = item.material || item.softMask >= 0;
    // From the newest batch backwards, 24 at most, which bounds the work per item.
    for (size_t i = batches_.size(); i-- > 0 && batches_.size() - i <= farthest;) {
        Batch& batch = batches_[i];
        // Asked before Touch: overlapping the batch it joins does no harm, since the item goes to
        // the end of the chain and is drawn after the others in it. Each batch still has one
        // picture here, so the first is enough.
        if (item.texture == batch.pictures[0] && SameLook(list, batch, item)) return batch;
        // Something drawn here may lie under the item, which therefore cannot move to a batch
        // before this one.
        if (cells.Touch(batch)) break;
    }
    // The reference returned holds only until the next batch is added, as the vector may then
    // move.
    batches_.push_back({{item.texture}, 1, item.material, item.softMask, rich, none, none, 0, 0, 0, {}});
    return batches_.back();
}

void GlRenderer::Gather(const DrawList& list, Vec2 canvas) {
    batches_.clear();
    next_.assign(list.items.size(), none);
    depths_.resize(list.items.size());
    // Divided by one more than the items, so that no depth reaches -1 or 1. Three items give a
    // step of -0.5 and the depths 0.5, 0 and -0.5.
    depthStep_ = -2 / static_cast<float>(list.items.size() + 1);
    float depth = 1;
    for (uint32_t index : list.sorted) {
        const DrawList::Item& item = list.items[index];
        const Cells cells(item.bounds, canvas);
        Batch& batch = BatchFor(list, item, cells);
        cells.Cover(batch);
        depths_[index] = depth += depthStep_;
        // Cut to the size of the canvas, so that a huge item counts for no more than the pixels it
        // can fill.
        batch.area += std::min(item.bounds.width, canvas.x) * std::min(item.bounds.height, canvas.y);
        (batch.lastItem == none ? batch.firstItem : next_[batch.lastItem]) = index;
        batch.lastItem = index;
    }
}

// Neighbours that differ only in their picture can share a call, with a shader that looks at all their pictures for
// each pixel. As that costs time, only as many are joined as needed, small ones first.
void GlRenderer::JoinSmallBatches(const DrawList& list, size_t most) {
    // Each round joins the pair with the smallest common area: areas of 500, 20, 30 and 400 that
    // look alike make pairs of 520, 50 and 430, so the middle two go first. Only direct neighbours
    // are tried, which keeps the drawing order.
    size_t count = batches_.size();
    while (count > most) {
        Batch *best = nullptr, *bestNext = nullptr, *before = nullptr;
        for (Batch& batch : batches_) {
            if (batch.pictureCount == 0) continue;
            if (before && (!best || before->area + batch.area < best->area + bestNext->area) &&
                SameLook(list, *before, batch)) {
                // Pictures both have count once: two and two with one in common need three units.
                const int added = static_cast<int>(std::count_if(batch.pictures, batch.pictures + batch.pictureCount,
                                                                 [&](const Texture* p) { return !Has(*before, p); }));
                if (before->pictureCount + added <= maxPictures) best = before, bestNext = &batch;
            }
            before = &batch;
        }
        if (!best) return;
        for (int i = 0; i < bestNext->pictureCount; ++i)
            if (!Has(*best, bestNext->pictures[i])) best->pictures[best->pictureCount++] = bestNext->pictures[i];
        // Marks it as emptied instead of erasing it, which would move the batches behind it. All
        // later loops have to skip it.
        bestNext->pictureCount = 0;
        next_[best->lastItem] = bestNext->firstItem;
        best->lastItem = bestNext->lastItem;
        best->area += bestNext->area;
        --count;
    }
}

void GlRenderer::Emit(const DrawList& list, Vec2 canvas) {
    plainVertices_.clear();
    richVertices_.clear();
    plainStream_.order.clear();
    richStream_.order.clear();
    // From canvas units around the middle to -1 to 1: at a width of 1600, x = 400 becomes 0.5.
    const Vec2 toView{2 / canvas.x, 2 / canvas.y};
    for (Batch& batch : batches_) {
        if (batch.pictureCount == 0) continue;
        std::vector<uint32_t>& order = batch.rich ? richStream_.order : plainStream_.order;
        batch.firstIndex = order.size();
        for (uint32_t index = batch.firstItem; index != none; index = next_[index]) {
            const DrawList::Item& item = list.items[index];
            const size_t first = batch.rich ? richVertices_.size() : plainVertices_.size();
            // The place in the batch tells the shader which unit to read. An item without a
            // texture finds its null entry here, too.
            const auto picture = static_cast<float>(
                std::find(batch.pictures, batch.pictures + maxPictures, item.texture) - batch.pictures);
            for (uint32_t i = 0; i < item.vertexCount; ++i) {
                const Vertex& v = list.vertices[item.firstVertex + i];
                const PlainVertex plain{v.x * toView.x, v.y * toView.y, v.u, v.v, v.r, v.g, v.b, v.a,
                                        picture,        depths_[index]};
                if (!batch.rich) {
                    plainVertices_.push_back(plain);
                    continue;
                }
                const Vec2 mask =
                    item.softMask < 0 ? Vec2{} : list.softMasks[item.softMask].toTexture.Apply({v.x, v.y});
                richVertices_.push_back({plain, v.s, v.t, mask.x, mask.y, item.area});
            }
            // The indices of an item count from its own first vertex: 0, 1, 2 become 120, 121, 122
            // when 120 vertices are there already.
            for (uint32_t i = 0; i < item.indexCount; ++i)
                order.push_back(static_cast<uint32_t>(first + list.indices[item.firstIndex + i]));
        }
        batch.indexCount = order.size() - batch.firstIndex;
    }
    // Only after the loop, as its indices go behind those of all plain batches and would otherwise
    // fall into the range of one.
    EmitHiding(list, canvas);
}

// Pictures are drawn from back to front, as they blend. What a solid one will cover anyway need not be drawn: so the
// solid parts go first, into the depth buffer alone.
void GlRenderer::EmitHiding(const DrawList& list, Vec2 canvas) {
    const Vec2 toView{2 / canvas.x, 2 / canvas.y};
    firstHiding_ = plainStream_.order.size();
    for (size_t i = 0; i < list.items.size(); ++i) {
        const Rect& solid = list.items[i].solid;
        if (solid.width <= 0) continue;
        const auto first = static_cast<uint32_t>(plainVertices_.size());
        // With depths of 0.5, 0 and -0.5 the solid part of the second item lies at 0.25: the item
        // itself at 0 still passes, the first one at 0.5 is hidden. At the same depth as the item,
        // rounding could make it hide itself.
        const float depth = depths_[i] - depthStep_ / 2;  // behind itself, before all others
        for (const Vec2 corner : {Vec2{0, 0}, Vec2{1, 0}, Vec2{1, 1}, Vec2{0, 1}})
            plainVertices_.push_back({(solid.x + solid.width * corner.x) * toView.x,
                                      (solid.y + solid.height * corner.y) * toView.y, 0, 0, 0, 0, 0, 0, 0, depth});
        for (const uint32_t corner : {0, 1, 2, 0, 2, 3}) plainStream_.order.push_back(first + corner);
    }
}

void GlRenderer::DrawHiding() {
    const size_t count = plainStream_.order.size() - firstHiding_;
    glEnable(GL_DEPTH_TEST);
    glDepthFunc(GL_LEQUAL);
    if (count > 0) {
        glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);
        hiding_->Use();
        glBindVertexArray(plainStream_.array);
        glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(count), GL_UNSIGNED_INT,
                       reinterpret_cast<void*>(firstHiding_ * sizeof(uint32_t)));
        glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
        ++lastFrame.drawCalls;
    }
    // The batches test the depth but do not write it; their order alone decides how they blend.
    // Needed even when nothing is solid.
    glDepthMask(GL_FALSE);
}

void GlRenderer::DrawBatch(const Batch& batch, const DrawList& list) {
    for (int i = 0; i < batch.pictureCount; ++i) Texture::Bind(batch.pictures[i] ? batch.pictures[i] : &white_, i);
    const Program& program = batch.rich
                                 ? ProgramOf(batch.material ? batch.material->shader : masked, batch.pictureCount > 1)
                                 : Plain(batch.pictureCount);
    // Has to come before every Set, SetUnit and Apply, as glUniform changes the program in use.
    program.Use();
    program.Set("u_time", list.time);
    program.Set("u_pixelsPerUnit", list.pixelsPerUnit);
    for (int i = 0; i < batch.pictureCount; ++i) program.SetUnit(pictureNames[i], i);
    if (batch.material) program.Apply(*batch.material, materialUnit);
    if (batch.rich) {
        program.SetUnit("u_mask", maskUnit);
        if (batch.softMask < 0) {
            // Set even without a mask, since a program keeps its uniforms and would go on with the
            // mask of an earlier batch.
            program.Set("u_maskMode", 0);
        } else {
            const DrawList::SoftMask& mask = list.softMasks[batch.softMask];
            program.Set("u_maskMode", mask.outside ? -1 : 1);
            program.Set("u_maskPart", mask.part.x, mask.part.y, mask.part.width, mask.part.height);
            Texture::Bind(mask.texture, maskUnit);
        }
    }
    glBindVertexArray(batch.rich ? richStream_.array : plainStream_.array);
    glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(batch.indexCount), GL_UNSIGNED_INT,
                   reinterpret_cast<void*>(batch.firstIndex * sizeof(uint32_t)));
}

void GlRenderer::Draw(const DrawList& list, Vec2 canvas, int pixelWidth, int pixelHeight) {
    Gather(list, canvas);
    const bool glows = list.bright && post.bloom && post.bloomStrength > 0;
    // The passes of Finish are taken off first: 38 - 1 leaves 37 batches, with glow 38 - 6 leaves
    // 32.
    JoinSmallBatches(list, fairCalls - static_cast<size_t>(Finish::Calls(glows)));
    Emit(list, canvas);
    plainStream_.Upload(plainVertices_);
    richStream_.Upload(richVertices_);

    // The canvas keeps its shape; a screen of another shape gets bars.
    const float scale = std::min(static_cast<float>(pixelWidth) / canvas.x, static_cast<float>(pixelHeight) / canvas.y);
    // A canvas of 1600 by 900 on 2000 by 900 pixels gets the scale 1 and bars of 200 at the left
    // and right. The clamp keeps rounding from exceeding the screen and gives at least one pixel
    // if the window has no size.
    const int width = std::clamp(static_cast<int>(std::lround(canvas.x * scale)), 1, std::max(pixelWidth, 1));
    const int height = std::clamp(static_cast<int>(std::lround(canvas.y * scale)), 1, std::max(pixelHeight, 1));
    finish_.Begin(post, pixelWidth, pixelHeight, {(pixelWidth - width) / 2, (pixelHeight - height) / 2, width, height},
                  glows);
    lastFrame.drawCalls = 0;
    DrawHiding();
    glEnable(GL_BLEND);
    // For colours already multiplied by their alpha: half transparent red (0.5, 0, 0, 0.5) on
    // white gives (1, 0.5, 0.5).
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    for (const Batch& batch : batches_) {
        if (batch.pictureCount == 0) continue;
        DrawBatch(batch, list);
        ++lastFrame.drawCalls;
    }
    // Clearing the depth buffer obeys this mask, so it has to be on again before the next frame.
    glDepthMask(GL_TRUE);
    glDisable(GL_DEPTH_TEST);

    const int finishing = finish_.Show();
    lastFrame.drawCalls += finishing;
    lastFrame.isCopied = finishing > 0;
    PrepareAShader();
    lastFrame.vertices = static_cast<int>(plainVertices_.size() + richVertices_.size());
}

}  // namespace
}  // namespace gl

std::unique_ptr<Renderer> MakeRenderer(const std::string& shaderFolder, bool hasWindow) {
    return std::make_unique<gl::GlRenderer>(shaderFolder, hasWindow);
}

}  // namespace engine
