#pragma once
#include <string>
#include <vector>

#include "engine/draw/Image.h"
#include "engine/scene/Component.h"

namespace duskvale {

enum class ImageFontName { CardNumber };

class ImageFontManagement {
  public:
    // "goldtext_" and the place of the character among 0123456789+-.=& ; -1 for any other.
    static std::string GetFontSpriteName(ImageFontName font, char character);
};

// A short number as a row of pictures. The more characters, the smaller it gets.
class ImageFont : public engine::Component {
  public:
    ImageFontName fontName = ImageFontName::CardNumber;

    // An empty text changes nothing.
    void SetFont(const std::string& text, float scale = 1);
    void Clear();

    void OnCreate() override;

  private:
    std::vector<engine::Ref<engine::Image>> imageList;
};

}  // namespace duskvale
