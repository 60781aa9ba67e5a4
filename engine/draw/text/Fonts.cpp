#include "engine/draw/text/Fonts.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_STROKER_H

#include <cmath>
#include <string_view>
#include <unordered_map>

#include "engine/base/Log.h"

namespace engine {

struct Fonts::Faces {
    FT_Library library = nullptr;
    FT_Stroker stroker = nullptr;
    FT_Face weights[2] = {nullptr, nullptr};  // regular, bold
    bool tried[2] = {false, false};
    std::string folder;
    std::unordered_map<char32_t, float> advances[2];

    Faces() {
        FT_Init_FreeType(&library);
        FT_Stroker_New(library, &stroker);
    }
    ~Faces() {
        Close();
        FT_Stroker_Done(stroker);
        FT_Done_FreeType(library);
    }
    void Close() {
        for (int weight : {0, 1}) {
            if (weights[weight]) FT_Done_Face(weights[weight]);
            weights[weight] = nullptr;
            tried[weight] = false;
            advances[weight].clear();
        }
    }

    // The file holds one face a region; letters must have the shapes used in mainland China.
    FT_Face OpenFile(const std::string& path) {
        FT_Face first = nullptr;
        if (FT_New_Face(library, path.c_str(), 0, &first)) return nullptr;
        for (FT_Long i = 1; i < first->num_faces; ++i) {
            FT_Face face = nullptr;
            if (FT_New_Face(library, path.c_str(), i, &face)) continue;
            if (face->family_name && std::string_view(face->family_name) == "Noto Sans CJK SC") {
                FT_Done_Face(first);
                return face;
            }
            FT_Done_Face(face);
        }
        return first;
    }

    FT_Face Open(bool bold) {
        const int weight = bold ? 1 : 0;
        if (tried[weight]) return weights[weight];
        tried[weight] = true;
        const std::string file = bold ? "/NotoSansCJK-Bold.ttc" : "/NotoSansCJK-Regular.ttc";
        for (const std::string& place :
             {folder, std::string("/usr/share/fonts/opentype/noto"), std::string("/usr/share/fonts/noto-cjk")})
            if (!weights[weight]) weights[weight] = OpenFile(place + file);
        if (!weights[weight]) Log::Error("no font" + file + " in " + folder + " or among the system's fonts");
        return weights[weight];
    }
    FT_Face Either(bool bold) {
        FT_Face face = Open(bold);
        return face ? face : Open(!bold);
    }
};

Fonts::Fonts() : faces_(std::make_unique<Faces>()) {}
Fonts::~Fonts() = default;

Fonts& Fonts::Get() {
    static Fonts fonts;
    return fonts;
}

void Fonts::SetFolder(const std::string& folder) {
    if (faces_->folder == folder) return;
    faces_->Close();
    faces_->folder = folder;
}

float Fonts::Advance(char32_t code, bool bold) {
    auto& known = faces_->advances[bold ? 1 : 0];
    if (auto found = known.find(code); found != known.end()) return found->second;
    float advance = 0.5f;
    FT_Face face = faces_->Either(bold);
    if (face && !FT_Load_Glyph(face, FT_Get_Char_Index(face, code), FT_LOAD_NO_SCALE))
        advance = static_cast<float>(face->glyph->metrics.horiAdvance) / static_cast<float>(face->units_per_EM);
    known.emplace(code, advance);
    return advance;
}

void Fonts::Draw(char32_t code, bool bold, float pixels, float outline, Bitmap& bitmap) {
    bitmap.width = bitmap.height = 0;
    FT_Face face = faces_->Either(bold);
    if (!face || FT_Set_Char_Size(face, 0, static_cast<FT_F26Dot6>(std::lround(pixels * 64)), 72, 72)) return;
    if (FT_Load_Glyph(face, FT_Get_Char_Index(face, code), FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP)) return;
    FT_Glyph glyph = nullptr;
    if (FT_Get_Glyph(face->glyph, &glyph)) return;
    if (outline > 0) {
        FT_Stroker_Set(faces_->stroker, static_cast<FT_Fixed>(std::lround(outline * 64)), FT_STROKER_LINECAP_ROUND,
                       FT_STROKER_LINEJOIN_ROUND, 0);
        FT_Glyph_StrokeBorder(&glyph, faces_->stroker, 0, 1);
    }
    if (!FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, 1)) {
        const auto* drawn = reinterpret_cast<FT_BitmapGlyph>(glyph);
        bitmap.left = drawn->left;
        bitmap.top = drawn->top;
        bitmap.width = static_cast<int>(drawn->bitmap.width);
        bitmap.height = static_cast<int>(drawn->bitmap.rows);
        bitmap.cover.clear();
        for (int y = 0; y < bitmap.height; ++y) {
            const uint8_t* row = drawn->bitmap.buffer + y * drawn->bitmap.pitch;
            bitmap.cover.insert(bitmap.cover.end(), row, row + bitmap.width);
        }
    }
    FT_Done_Glyph(glyph);
}

}  // namespace engine
