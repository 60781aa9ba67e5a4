#pragma once
#include <array>

#include "engine/draw/Text.h"
#include "game/framework/window/UIM.h"
#include "game/rules/border/RunScreen.h"
#include "game/ui/endless/GameRewardPanel.h"
#include "game/ui/endless/StepStars.h"
#include "game/ui/run/Darkness.h"
#include "game/ui/run/FootPanel.h"
#include "game/ui/run/HandCardPanel.h"
#include "game/ui/run/StorePanel.h"
#include "game/ui/run/TurnIcon.h"

namespace duskvale {

// The window of a run, over the board: where the run stands, the player's panel and hand, and the way out. It opens the
// run and ends it, and shows the board's rules whatever lies around the board.
class GameWindow : public Window, public RunScreen {
  public:
    static inline const UICfg info{
        .name = "game",
        .path = "gameWindow",
        .resConfigs = Atlases({"game_atlas", "cards_atlas", "store_atlas", "role_atlas", "effect_atlas"})};

    // The picture of the chosen role, which flies to its card when the run next opens.
    static void SetOpenData(engine::Image& avatar) { _roleMe = avatar.object(); }
    // The same for both roles of a match.
    static void SetOpenData(engine::Object* own, engine::Object* opponent) {
        _roleMe = own;
        _roleOp = opponent;
    }

    // A card of the hand was pressed. What the hand takes is none of the board.
    void TouchBegin(engine::Object& target);
    void TouchEnd();
    // What covers the run for a while takes the touch from it.
    bool CanTouch() const { return _canTouch; }
    void SetCanTouch(bool can) { _canTouch = can; }

    StorePanel& store() { return *storePanel; }
    HandCardPanel& hand() { return *handCardPanel; }
    FootPanel& foot() { return *footPanel; }

    void StartDeadWarningAnimation();
    void StopDeadWarningAnimation();

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    void OnOpen() override;
    void OnClosed() override;
    void OnResize() override;
    bool WantsFrames() const override { return true; }
    void OnFrame(float seconds) override;

    std::optional<engine::Vec2> PlaceOf(const RoleCard& role, Spot::Part part) const override;
    std::optional<engine::Vec2> PlaceOf(const CardView& handView) const override;
    std::optional<engine::Vec2> PlaceOfGoals() const override;
    CountDown ShowPlayed(const RoleCard& role, const NormalCardPtr& card) override;
    void DrawHand() override;
    void RefreshHandCard(const CardPtr& card, HandChange change) override;
    void DrawHandCard(const NormalCardPtr& card, const Spot& from, bool accepted) override;
    void ChooseHandCards() override;
    CountDown OpenStore(int cardId) override;
    CountDown OpenQuiz(const NormalCardPtr& card, const CardPtr& user) override;
    void ShowStore(const ViewPtr& view) override;
    CountDown BossTalk(const MonsterPtr& boss) override;
    CountDown BossFarewell(const MonsterPtr& boss) override;
    CountDown ChooseBuff() override;
    void ShowStepStars(int reached) override;
    void PlayRewards(const std::vector<RewardItemVo>& rewards, int star) override;
    void PlayRewards(const std::vector<RewardItemVo>& rewards, const Spot& from) override;
    void PlayCardsWon(const Spot& from) override;
    void ShowBuffEnergy(int now, int max) override;
    void FlashHpBar(const RoleCard& role) override;
    void ShowTip(const std::string& text) override;
    void ShowFormula(const std::string& key, const std::string& text) override;
    void TagShown(const BaseTag& tag) override;
    void SetDarkness() override;
    bool HoldsTouch() const override;

  private:
    void Listen();
    // The player's, and in a match the opponent's.
    std::array<RolePanel*, 2> RolePanels() const;
    void ShowHeader();
    void UpdateLevelText(bool isNewLevel);
    // The head line keeps clear of a notch where the screen is high enough.
    void PlaceHeader();
    void PlayOpening();
    CountDown FlyToBoard(engine::Object& picture, const ViewPtr& view);
    void OpenEnd();
    void ClickBack();
    // One step back.
    void OnClickRecover();
    void TryRecover();
    // Of a match: whose turn it is. Its beginning is announced.
    void ShowTurn(bool isNew);
    void ShowTurnTime(bool isRunning);

    static inline engine::Ref<engine::Object> _roleMe, _roleOp;

    engine::Ref<engine::Object> header, lvBox, stepBox, taskBox, deadWarning, linkLost;
    engine::Ref<engine::Text> chapterText, lvText, stepText, taskNameText, taskDetailText;
    engine::Ref<UIButton> backBtn, recoverBtn, skipBtn, taskButton;
    engine::Ref<FootPanel> footPanel;
    engine::Ref<RolePanel> competitorInfoPanel;
    engine::Ref<HandCardPanel> handCardPanel;
    engine::Ref<StorePanel> storePanel;
    engine::Ref<StepStars> stepStars;
    engine::Ref<GameRewardPanel> gameRewardPanel;
    engine::Ref<Darkness> darkness;
    engine::Ref<TurnIcon> turnIcon;

    bool _canTouch = false;
    // A card of the hand is held.
    bool isHolding = false;
    // A step is to be taken back as soon as the board has come to rest.
    bool isRecovering = false;
    int _nowLevel = 0, _nowStep = 0;
};

}  // namespace duskvale
