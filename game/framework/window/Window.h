#pragma once
#include <string>
#include <utility>
#include <vector>

#include "engine/draw/Image.h"
#include "engine/scene/Component.h"
#include "engine/scene/Object.h"
#include "game/framework/base/EM.h"
#include "game/framework/time/CountDown.h"
#include "game/framework/window/UICfg.h"

namespace duskvale {

// The base of every screen, panel and popup: a component on the root of a window's template. UIM makes it when it is
// first opened and keeps it, so that what it remembers outlives its closing.
class Window : public engine::Component {
  public:
    UICfg cfg;
    bool isOpen = false;  // from just before OnOpen until just after OnClosed

    // Parts that every window's template has, by these names.
    engine::Ref<engine::Image> mask;      // the backdrop over the whole screen
    engine::Ref<engine::Object> title;    // what stands at the top edge, below a notch
    engine::Ref<engine::Object> content;  // fills what is left below the title
    engine::Ref<engine::Object> window;   // the panel that grows and shrinks with the window's movies
    engine::Color origin;                 // the backdrop's colour as designed

    virtual void OnCreated() {}  // once
    virtual void OnOpen() {}     // each time it opens, before its movie
    virtual void OnPopup() {}    // the opening movie has ended
    virtual void OnClosed() {}   // the closing movie has ended
    virtual void OnRefresh() {}  // after RefreshSoon

    // Lists the parts of the template that the window uses: fields("mailBtn", mailBtn)("nameText", nameText);
    void Describe(engine::Fields&) override {}

    // Windows that override this call it last.
    void OnDestroy() override;

  protected:
    // Hears of an event until the window closes: for OnOpen.
    template <class Event, class Call>
    void Listen(Call call) {
        listening.push_back(EM::Add<Event>(this, std::move(call)));
    }

    // Leads to one OnRefresh in the next frame, however many events ask for it, and to none when the window has closed.
    void RefreshSoon();

  private:
    friend class UIM;
    void Bind();
    bool isRefreshDue = false;
    std::vector<std::string> listening;
    bool isOpening = false;  // behind a transition that does not cover the screen yet
    bool isClosing = false;
    CountDown closed;  // finishes with the running close
};

}  // namespace duskvale
