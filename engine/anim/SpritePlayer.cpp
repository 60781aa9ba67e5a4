#include "engine/anim/SpritePlayer.h"

#include "engine/assets/Fields.h"
#include "engine/base/Json.h"
#include "engine/draw/Image.h"
#include "engine/scene/Object.h"

namespace engine {

void SpritePlayer::Describe(Fields& f) {
    f("frames", [&](const Json& json) {
        frames.clear();
        for (const Json& name : json) frames.push_back(f.FindSprite(name.get<std::string>()));
    });
    f("rate", rate)("loop", loop);
}

void SpritePlayer::Play() {
    time_ = 0;
    playing_ = !frames.empty() && rate > 0;
    if (playing_) Show(0);
}

void SpritePlayer::OnFrame(float seconds) {
    if (!playing_) return;
    time_ += seconds;
    auto frame = static_cast<size_t>(time_ * rate + 0.001f);
    if (frame < frames.size() || loop) return Show(frame % frames.size());
    playing_ = false;
    if (onEnd) onEnd();
}

void SpritePlayer::Show(size_t frame) {
    if (auto* image = object().Get<Image>()) image->sprite = frames[frame];
}

}  // namespace engine
