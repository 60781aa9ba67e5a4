#pragma once
#include <string>
#include <vector>

#include "game/framework/window/Window.h"

namespace engine {
class ScrollView;
}

namespace duskvale {

class NetImage;
class UIButton;

// The announcements are pictures of the server, one below the other. Those that have arrived stay.
class AnnouncementPanel : public Window {
  public:
    static inline const UICfg info{.name = "AnnouncementPanel", .path = "announcementPanel", .layer = 3};

    static void Show();  // what the configuration names
    void SetContent(const std::vector<std::string>& addresses);

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    void OnOpen() override;

  private:
    bool MakeImages(std::size_t number);
    void Completed(std::size_t index, bool isLoaded);
    void ShowImages();

    engine::Ref<UIButton> closeBtn;
    engine::Ref<engine::ScrollView> scroll;
    engine::Ref<engine::Object> contentRect;
    std::vector<NetImage*> imageList;  // they live below this object
    std::vector<bool> states;          // which of them have arrived
    std::size_t count = 0;             // of those still awaited
    bool loadCompleted = false;
};

}  // namespace duskvale
