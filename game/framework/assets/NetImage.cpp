#include "game/framework/assets/NetImage.h"

#include <map>

#include "engine/Engine.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Fields.h"
#include "engine/draw/Image.h"
#include "engine/scene/Object.h"
#include "game/framework/assets/Download.h"
#include "game/framework/base/Session.h"

namespace duskvale {
namespace {

PerGame<std::map<std::string, engine::SpritePtr>> _caches;

}  // namespace

void NetImage::LoadImage(const std::string& address) {
    if (address == url) {
        if (!isLoading && !url.empty()) Report(true);
        return;
    }
    url = address;
    Loading(false);
    if (url.empty()) return;
    if (const auto known = _caches->find(url); known != _caches->end()) {
        Show(known->second);
        return Report(true);
    }
    Loading(true);
    ListDownload::Load(url, {this, "Completed",
                             [this](const std::string& of, const std::string* bytes) { Completed(of, bytes); }, this});
}

void NetImage::Completed(const std::string& address, const std::string* bytes) {
    if (address != url) return;  // it shows something else by now
    Loading(false);
    const engine::SpritePtr sprite =
        bytes ? engine::Engine::Get().assets().DecodePicture(*bytes, address) : engine::SpritePtr();
    if (sprite) {
        (*_caches)[address] = sprite;
        Show(sprite);
    } else {
        url.clear();
        if (loadError) Show(loadError);
    }
    Report(sprite != nullptr);
}

void NetImage::Report(bool isSuccess) {
    if (onLoadComplete) onLoadComplete(isSuccess, *this);
}

void NetImage::Loading(bool on) {
    isLoading = on;
    if (!on) object().SetRotation(0);
    if (!on || loadingSprite) Show(on ? loadingSprite : nullptr);
}

void NetImage::Show(engine::SpritePtr sprite) {
    auto* image = object().Get<engine::Image>();
    if (!image) return;
    if (sprite) nativeSize = sprite->size;
    // Without a sprite an image is a plain rectangle.
    image->SetEnabled(sprite != nullptr);
    image->sprite = std::move(sprite);
}

void NetImage::OnFrame(float) {
    constexpr float degrees = 2;
    if (isLoading && loadingSprite) object().SetRotation(object().rotation() + degrees);
}

void NetImage::Describe(engine::Fields& fields) {
    fields("loadingSprite", loadingSprite)("loadError", loadError);
}

}  // namespace duskvale
