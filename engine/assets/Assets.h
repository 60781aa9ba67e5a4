#pragma once
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/NamedAssets.h"

namespace engine {

class Object;
class SoundClip;

// What one bundle of the packer holds. A bundle is a folder `bundles/<name>/` with an `index.json`:
//   {"sprites": {"pages": ["<picture>", {"later": "<picture>", "size": [w, h]}, ...],
//                "items": {name: {"page": 0, "at": [x, y, w, h], "size": [w, h],
//                                 "border": [left, top, right, bottom], "solid": [x, y, w, h]}}},
//    "templates": {name: file}, "texts": {name: file}, "sounds": {name: {"file": file, "volume": 1}}}
// A "later" page is decoded when it is first shown. "at" is in pixels of the page from the top left; "size" and
// "border" are in canvas units. "solid" is the part that hides all behind it, in pixels of the sprite. A missing "page"
// is 0, a missing "border" or "solid" none. Every part of the index may be missing. Templates are parsed when they are
// first made.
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

// Loads bundles, off the main thread where that takes time, and keeps what is built in: materials and placeholders.
class Assets : public NamedAssets {
  public:
    // Progress from 0 to 1, then `done` with the bundle, or with none after a failure that the log explains. Both run
    // inside a later Frame(). A copy in the data folder's "cache/bundles/" wins over the packed one.
    virtual void LoadBundle(const std::string& name, std::function<void(float)> progress,
                            std::function<void(std::shared_ptr<Bundle>)> done) = 0;
    virtual std::shared_ptr<Bundle> LoadBundleNow(const std::string& name) = 0;
    virtual bool IsLoading() const = 0;
    virtual void Frame() = 0;

    // Templates find the sprites and pieces that they name in all bundles that somebody still holds, in the order of
    // their loading.
    SpritePtr FindSprite(std::string_view name) override = 0;

    // "shaders/materials/Burning" is the member "Burning" of the packed file "shaders/materials.json":
    //   {"shader": "burning", "values": {"_Step": 0.5, "_Edge": "#ff8800", "_Size": [1, 2], "_Noise": "a sprite"}}
    virtual MaterialPtr LoadMaterial(std::string_view path) = 0;  // a new copy; none: no such material
    // PNG or JPEG bytes to a sprite of their own texture; none when they can't be read.
    virtual SpritePtr DecodePicture(std::string_view bytes, std::string name) = 0;
};

// `contentFolder` holds what the packer made, `dataFolder` what the game keeps.
std::unique_ptr<Assets> MakeAssets(std::string contentFolder, std::string dataFolder);

}  // namespace engine
