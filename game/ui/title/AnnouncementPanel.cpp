/*
 * Loads the configured pictures together and stacks them in a scroll once the last answer is in.
 * Show passes the addresses to SetContent, which makes the image objects and starts the loads;
 * Completed counts the answers and ShowImages lays out what arrived. The scroll is locked on
 * opening and freed when there is something to show. After a full success the pictures are kept,
 * and a later SetContent only unlocks the scroll.
 */
#include "game/ui/title/AnnouncementPanel.h"

#include <algorithm>

#include "engine/assets/Fields.h"
#include "engine/base/Log.h"
#include "engine/ui/ScrollView.h"
#include "game/data/config/CfgManager.h"
#include "game/framework/assets/NetImage.h"
#include "game/framework/assets/RM.h"
#include "game/framework/base/Release.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/CloseWith.h"
#include "game/framework/window/GameTips.h"
#include "game/framework/window/UIM.h"
#include "game/framework/window/UIWait.h"

namespace duskvale {
namespace {

std::vector<std::string> Addresses() {
    const auto& notices = CfgManager::GetAnnouncementCfg();
    const auto base = notices.find("baseUrl"), images = notices.find("noticeImg");
    std::vector<std::string> addresses;
    if (base == notices.end() || images == notices.end() || images->second.empty()) {
        engine::Log::Info("公告配置为空");
        return addresses;
    }
    const std::string& names = images->second;
    // Without another ';' find gives npos, which min turns into the length. For "a;bc" the names
    // are cut at 0 to 1 and 2 to 4; then start is 5, past the length of 4, and the loop ends.
    for (std::size_t start = 0; start <= names.size();) {
        const std::size_t end = std::min(names.find(';', start), names.size());
        addresses.push_back(Release::Absolute(base->second + names.substr(start, end - start)));
        start = end + 1;
    }
    return addresses;
}

}  // namespace

void AnnouncementPanel::Show() {
    UIM::Open<AnnouncementPanel>([](AnnouncementPanel& panel) { panel.SetContent(Addresses()); });
}

void AnnouncementPanel::Describe(engine::Fields& fields) {
    fields("closeBtn", closeBtn)("scroll", scroll)("contentRect", contentRect);
}

void AnnouncementPanel::OnCreated() {
    CloseWith(*closeBtn, *this);
}

void AnnouncementPanel::OnOpen() {
    scroll->locked = true;
}

void AnnouncementPanel::SetContent(const std::vector<std::string>& addresses) {
    if (loadCompleted) {
        scroll->locked = false;
        return;
    }
    // Leaves before the wait window opens, since without loads no Completed would come to close
    // it.
    if (addresses.empty() || !MakeImages(addresses.size())) return;
    UIWait::Open(0, "");
    // The states and the whole count must stand before the first load starts, as Completed writes
    // to both.
    states.assign(addresses.size(), false);
    count = addresses.size();
    for (const NetImage* image : imageList) image->object().SetActive(false);
    for (std::size_t i = 0; i < addresses.size(); ++i) {
        imageList[i]->onLoadComplete = [this, i](bool isLoaded, NetImage&) { Completed(i, isLoaded); };
        imageList[i]->LoadImage(addresses[i]);
    }
}

// Adds only what is lacking: with 3 images and 5 wanted it makes 2. Surplus images stay in the
// list, and SetContent hides them.
bool AnnouncementPanel::MakeImages(std::size_t number) {
    while (imageList.size() < number) {
        auto* image = RM::GetPrefab<NetImage>("announcementImageItem");
        if (!image) return false;
        Extends::SetParentInSpriteGroup(image->object(), *contentRect);
        imageList.push_back(image);
    }
    return true;
}

void AnnouncementPanel::Completed(std::size_t index, bool isLoaded) {
    states[index] = isLoaded;
    // Failures count down too, or the wait would never close. If one of three fails, the other two
    // are shown with a tip, and loadCompleted stays false, so the next SetContent loads all three
    // again.
    if (--count > 0) return;
    UIWait::Close();
    loadCompleted = std::find(states.begin(), states.end(), false) == states.end();
    if (!loadCompleted) GameTips::Open("部分图片加载失败，请检查网络或重新打开公告。");
    ShowImages();
}

void AnnouncementPanel::ShowImages() {
    constexpr float width = 500;
    float height = 0;
    for (std::size_t i = 0; i < states.size(); ++i) {
        // A failed picture takes no height and leaves no gap. The others are scaled to the width:
        // 1000 by 800 becomes 500 by 400, and the next one starts at -400.
        if (!states[i]) continue;
        engine::Object& image = imageList[i]->object();
        const engine::Vec2 native = imageList[i]->nativeSize;
        image.SetActive(true);
        image.SetSize({width, native.y * width / native.x});
        image.SetAnchoredPosition({0, -height});
        height += image.size().y;
    }
    contentRect->SetSize({contentRect->size().x, height});
    scroll->locked = false;
    scroll->JumpToStart();
}

}  // namespace duskvale
