#include "game/framework/spare/Movie.h"

#include <algorithm>

#include "engine/Engine.h"
#include "engine/anim/Animator.h"
#include "engine/assets/Fields.h"
#include "engine/draw/Image.h"
#include "engine/scene/Object.h"

namespace duskvale {

void Movie::Describe(engine::Fields& fields) {
    fields("other", other);
}

void Movie::OnCreate() {
    _self = object().Get<engine::Animator>();
    if (!_self) return;
    _self->onEvent = [this](const std::string& operation, int) {
        if (operation == "Complete") OnComplete();
        if (operation == "Frame1") OnFrame1();
        if (operation == "Frame2") OnFrame2();
        if (operation == "Frame3") OnFrame3();
        if (operation == "StopOther") StopOther();
    };
}

void Movie::Play() {
    object().SetActive(false);
    if (_self) _self->SetEnabled(true);
    object().SetActive(true);
}

void Movie::Stop() {
    if (_self) _self->SetEnabled(false);
}

void Movie::StopOther() {
    if (other) other->Stop();
}

void FrameMovie::Describe(engine::Fields& fields) {
    fields("frames", frames)("canvas", canvas)("frameTime", frameTime)("loop", loop)("isPlay", isPlay);
}

void FrameMovie::OnCreate() {
    if (!canvas) canvas = object().Get<engine::Image>();
    if (!frames.empty() && frameTime > 0) _interval = frameTime / static_cast<float>(frames.size());
}

void FrameMovie::Play() {
    if (frames.empty()) return;
    isPlay = true;
    _startTime = engine::Engine::Get().time();
    _interval = std::max(0.015f, frameTime / static_cast<float>(frames.size()));
    Show(0);
}

void FrameMovie::Show(size_t frame) {
    if (canvas) canvas->sprite = frames[frame];
}

void FrameMovie::OnFrame(float) {
    if (!isPlay || frames.empty()) return;
    // A hair is added: a time that is a whole number of frames must not fall short of it by rounding.
    const auto frame = static_cast<size_t>((engine::Engine::Get().time() - _startTime) / _interval + 0.001);
    if (loop) {
        Show(frame % frames.size());
    } else if (frame + 1 < frames.size()) {
        Show(frame);
    } else {
        Show(frames.size() - 1);
        isPlay = false;
        onComplete();
    }
}

void effectRotation::Describe(engine::Fields& fields) {
    fields("zRotation", zRotation);
}

void effectRotation::OnFrame(float) {
    if (isOn) object().SetRotation(object().rotation() + zRotation);
}

}  // namespace duskvale
