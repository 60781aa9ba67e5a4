#include "game/framework/spare/ImageFont.h"

#include <cmath>

#include "engine/scene/Object.h"
#include "engine/ui/Layout.h"
#include "game/framework/assets/RM.h"

namespace duskvale {

std::string ImageFontManagement::GetFontSpriteName(ImageFontName, char character) {
    static const std::string characters = "0123456789+-.=&";
    const std::size_t place = characters.find(character);
    return "goldtext_" + (place == std::string::npos ? "-1" : std::to_string(place));
}

void ImageFont::OnCreate() {
    auto& row = object().GetOrAdd<engine::Layout>();
    row.flow = engine::Layout::Flow::Row;
    row.align = {0.5f, 0.5f};
    row.spacing = {-2, 0};
}

void ImageFont::SetFont(const std::string& text, float scale) {
    constexpr float smaller = 0.75f;
    if (text.empty()) return;
    Clear();
    object().SetScale(std::pow(smaller, static_cast<float>(text.size() - 1)));
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (i == imageList.size()) imageList.push_back(object().AddChild(std::string(1, text[i])).Add<engine::Image>());
        engine::Image& image = *imageList[i];
        image.object().SetActive(true);
        image.sprite = RM::GetSprite(ImageFontManagement::GetFontSpriteName(fontName, text[i]));
        if (image.sprite) image.object().SetSize(image.sprite->size * scale);
    }
}

void ImageFont::Clear() {
    for (const auto& image : imageList) image->object().SetActive(false);
}

}  // namespace duskvale
