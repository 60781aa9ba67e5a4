#pragma once
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/JsonFwd.h"
#include "engine/draw/Material.h"
#include "engine/draw/Sprite.h"

namespace engine {

class Object;
class SoundClip;

// What one bundle of the packer holds. A bundle is a folder `bundles/<name>/` with an `index.json`:
//   {"sprites": {"pages": ["<png file>", ...],
//                "items": {name: {"page": 0, "at": [x, y, w, h], "size": [w, h],
//                                 "border": [left, top, right, bottom]}}},
//    "templates": {name: file}, "texts": {name: file}, "sounds": {name: {"file": file, "volume": 1}},
//    "particles": {name: {...}}, "materials": {...}}
// "at" is in pixels of the page from the top left; "size" and "border" are in canvas units. A missing "page" is 0 and a
// missing "border" none. Pixels are not multiplied by their alpha. Every part of the index may be missing.
class Bundle {
  public:
    virtual ~Bundle() = default;
    virtual const std::string& name() const = 0;
    virtual SpritePtr FindSprite(std::string_view name) const = 0;
    virtual std::vector<std::string> SpriteNames() const = 0;
    virtual std::unique_ptr<Object> MakeTemplate(std::string_view name) const = 0;  // none: no such template
    virtual const std::string* FindText(std::string_view name) const = 0;
    virtual std::shared_ptr<SoundClip> FindSound(std::string_view name) const = 0;
};

// Loads bundles, off the main thread where that takes time, and keeps what is built in: fonts, shaders, materials.
class Assets {
  public:
    virtual ~Assets() = default;
    // Progress from 0 to 1, then `done` with the bundle, or with none after a failure that the log explains.
    // A copy in the data folder's "cache/" wins over the packed one.
    virtual void LoadBundle(const std::string& name, std::function<void(float)> progress,
                            std::function<void(std::shared_ptr<Bundle>)> done) = 0;
    virtual std::shared_ptr<Bundle> LoadBundleNow(const std::string& name) = 0;
    virtual MaterialPtr LoadMaterial(std::string_view path) = 0;  // a new copy; none: no such material
    // PNG or JPEG bytes to a sprite of their own texture; none when they can't be read.
    virtual SpritePtr DecodePicture(std::string_view bytes, std::string name) = 0;
};

}  // namespace engine
