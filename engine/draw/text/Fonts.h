#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace engine {

// The game's typeface in its two weights, with all the Chinese letters. One for the process.
class Fonts {
  public:
    static Fonts& Get();

    // Where the content brings its fonts; without them the system's are used.
    void SetFolder(const std::string& folder);

    // How far a letter moves the pen, for a size of 1.
    float Advance(char32_t code, bool bold);

    struct Bitmap {
        int left = 0, top = 0;  // from the pen on the baseline to the upper left corner; `top` upwards
        int width = 0, height = 0;
        std::vector<uint8_t> cover;
    };
    // Draws a letter `pixels` high, grown by `outline` pixels on all sides.
    void Draw(char32_t code, bool bold, float pixels, float outline, Bitmap& bitmap);

  private:
    Fonts();
    ~Fonts();
    struct Faces;
    std::unique_ptr<Faces> faces_;
};

}  // namespace engine
