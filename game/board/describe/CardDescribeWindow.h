#pragma once
#include <array>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "game/board/describe/LvText.h"
#include "game/board/describe/SkillRemark.h"
#include "game/framework/time/CountDown.h"
#include "game/framework/window/Window.h"
#include "game/rules/Fwd.h"

namespace duskvale {

class SceneBaseCard;

// Asks the card's details to close.
struct CardDetailsDone {
    static constexpr const char* Name = "NeedCloseCardDescribe";
};

// A card seen from near: it flies out of its place, with what it does and what its tags mean, and back on a tap. The
// run does not notice.
class CardDescribeWindow : public Window {
  public:
    static inline const UICfg info{.name = "CardDescribeWindow", .path = "windowCardDescribe", .layer = 2};

    static inline CardDescribeWindow* ins = nullptr;

    // A card of the board.
    void SetData(const ViewPtr& view);
    // Any other, from its place on the canvas. `hide` takes it away there while it is here, and gives it back.
    void ShowCard(const CardPtr& card, engine::Vec2 from, std::function<void(bool hidden)> hide);
    // Ends when the window has closed.
    CountDown StartCd();
    // Not while the card still comes.
    void Close();

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    void OnClosed() override;
    void OnDestroy() override;

  private:
    void FlyIn(const CardPtr& card, engine::Vec2 from, bool isRemark);
    void FillLines(const BaseData& card);
    void AddLine(const std::string& picture, const std::string& name, const std::string& text);
    void PutBack();
    // What stands around the card.
    std::array<engine::Object*, 4> Words() const;

    engine::Ref<engine::Object> objTransform, cardBox, tagList;
    engine::Ref<engine::Text> nameText;
    engine::Ref<SkillRemark> skillRemark;
    engine::Ref<LvText> lvText;
    std::shared_ptr<SceneBaseCard> shown;
    std::function<void(bool)> hideOrigin;
    std::function<engine::Vec2()> origin_;
    std::vector<engine::Ref<engine::Object>> lines;
    CountDown cd;
    bool _isAnimation = false;
    bool _isLeaving = false;
};

}  // namespace duskvale
