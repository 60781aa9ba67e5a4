#include "game/framework/window/ScreenLogger.h"

#include <algorithm>

#include "engine/Engine.h"
#include "engine/assets/Fields.h"
#include "engine/base/Clock.h"
#include "engine/draw/Text.h"
#include "engine/scene/Object.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Toggle.h"
#include "game/framework/base/EM.h"
#include "game/framework/base/Global.h"
#include "game/framework/base/Tools.h"
#include "game/framework/widget/Extends.h"

namespace duskvale {

using engine::LogKind;
using engine::Text;
using engine::Vec2;

namespace {

engine::Color ColorOf(LogKind kind) {
    switch (kind) {
        case LogKind::Error:
        case LogKind::Exception:
            return {1, 0, 0, 1};
        case LogKind::Warning:
            return {1, 0.92156863f, 0.015686275f, 1};
        default:
            return {};
    }
}

}  // namespace

void ScreenLogger::Init() {
    object().SetActive(false);
    copy->SetClick([this] { engine::Engine::Get().SetClipboard(allText); });
    clear->SetClick([this] { Clear(); });
    autoScroll->onChange = [this](bool on) { autoButtom = on; };
    EM::Add<LogOpened>(this, [this] { object().SetActive(true); });
    EM::Add<LogClosed>(this, [this] { object().SetActive(false); });
    logger = std::make_unique<FileLogger>(Global::savePath + "log.txt");
    logger->Init();
}

void ScreenLogger::Log(const std::string& text, LogKind kind) {
    constexpr std::size_t longest = 10000;  // letters of one item
    logger->Log(text, kind);
    if (!originText) return;
    allText += text + "\n";
    const float width = originText->object().size().x;
    for (std::string& piece : Tools::SplitString(text, longest)) {
        originText->SetText(piece);
        const float own = originText->PreferredHeight(width);
        logs.push_back({height, own, std::move(piece), kind});
        height += own + _interval;
    }
    originText->SetText("");
    engine::Object& content = *scroll->content;
    content.SetSize({content.size().x, height});
    isChanged = true;
}

void ScreenLogger::Clear() {
    allText.clear();
    logs.clear();
    height = 0;
    isChanged = true;
}

void ScreenLogger::OnFrame(float) {
    engine::Object& content = *scroll->content;
    const float visible = scroll->Viewport().size().y;
    if (autoButtom && visible < height) content.SetAnchoredPosition({content.anchoredPosition().x, height - visible});
    const int position = static_cast<int>(content.anchoredPosition().y);
    if (!isChanged && position == prvPosi) return;
    prvPosi = position;
    isChanged = false;
    Draw();
}

void ScreenLogger::Draw() {
    const float visible = scroll->Viewport().size().y;
    const float top = std::clamp(scroll->content->anchoredPosition().y, 0.f, std::max(0.f, height - visible));
    std::size_t used = 0;
    // Lines lie one below the other: those in view are neighbours.
    auto line = std::partition_point(logs.begin(), logs.end(),
                                     [&](const LogItem& item) { return item.y + item.height <= top; });
    for (; line != logs.end() && line->y < top + visible; ++line) {
        if (used == items.size()) {
            engine::Object& object = scroll->content->AddChild("line");
            object.SetAnchors({0, 1}, {1, 1});
            object.SetPivot({0.5f, 1});
            Text& made = object.Add<Text>();
            made.size = originText->size;
            made.align = originText->align;
            made.verticalAlign = originText->verticalAlign;
            items.push_back(made);
        }
        Text& text = *items[used++];
        text.SetText(line->text);
        text.color = ColorOf(line->kind);
        text.object().SetSizeDelta({0, line->height});
        text.object().SetAnchoredPosition({0, -line->y});
        text.object().SetActive(true);
    }
    for (; used < items.size(); ++used) items[used]->object().SetActive(false);
}

void ScreenLogger::Describe(engine::Fields& fields) {
    fields("originText", originText)("scroll", scroll)("copy", copy)("clear", clear)("autoScroll", autoScroll);
    fields("interval", _interval);
}

void FPS::OnCreate() {
    prvTime = engine::Clock::MonotonicMs();
    Extends::AddClick(
        *touch,
        [this] {
            flag = !flag;
            if (flag) {
                EM::Send(LogOpened{});
            } else {
                EM::Send(LogClosed{});
            }
        },
        false);
}

void FPS::OnFrame(float) {
    ++count;
    const std::int64_t now = engine::Clock::MonotonicMs();
    if (now - prvTime < 1000) return;
    text->SetText(std::to_string(count));
    prvTime = now;
    count = 0;
}

void FPS::Describe(engine::Fields& fields) {
    fields("text", text)("touch", touch);
}

}  // namespace duskvale
