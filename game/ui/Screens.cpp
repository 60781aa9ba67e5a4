#include "game/ui/Screens.h"

#include "game/framework/window/GameTips.h"

namespace duskvale {

void Screens::Open(const std::string& key, const UIM::Ready& success) {
    if (Check(key)) UIM::OpenWindow(key, success);
}

void Screens::Switch(const std::string& key, WindowSwitchMode mode, const UIM::Ready& success) {
    if (Check(key)) UIM::SwitchWindow(key, mode, success);
}

void Screens::NotYet() {
    GameTips::Open("暂未开放");
}

bool Screens::Check(const std::string& key) {
    if (UIM::CanOpen(key)) return true;
    NotYet();
    return false;
}

}  // namespace duskvale
