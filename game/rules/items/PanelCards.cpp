#include "game/rules/border/Board.h"
#include "game/rules/border/Picture.h"
#include "game/rules/border/RunScreen.h"
#include "game/rules/items/ItemFamilies.h"
#include "game/rules/tags/TagIds.h"

namespace duskvale {
namespace {

// Hands the turn over to a panel, and waits until the player is done with it. A mad role does not look at it.
class PanelCard : public NormalCard {
  public:
    using NormalCard::NormalCard;

    bool TagEnable() const override { return false; }
    CountDown CardEffect(const ViewPtr& /*cardView*/, const CardPtr& user) override {
        return user->HasTag(TagIds::DianKuang) ? CountDown() : Open(user);
    }

  protected:
    virtual CountDown Open(const CardPtr& user) = 0;
};

class EndlessBuffCard : public PanelCard {
  public:
    using PanelCard::PanelCard;
    ColorTexts GetSkillRemark_ZH_CN() const override { return {"来自深渊的神秘力量，可强化自身能力"}; }

  protected:
    CountDown Open(const CardPtr& /*user*/) override {
        // The bar is seen to be full first.
        constexpr float pause = 0.3f;
        return Show().Wait(pause).End([hold = Board().HoldMovie()] { return RunScreen::Now().ChooseBuff(); });
    }
};

class ShangDianCard : public PanelCard {
  public:
    using PanelCard::PanelCard;
    ColorTexts GetSkillRemark_ZH_CN() const override { return {}; }

  protected:
    CountDown Open(const CardPtr& /*user*/) override { return RunScreen::Now().OpenStore(dataId); }
};

class WenDaZhiShuCard : public PanelCard {
  public:
    using PanelCard::PanelCard;
    ColorTexts GetSkillRemark_ZH_CN() const override { return {"回答正确会获得随机奖励"}; }

  protected:
    CountDown Open(const CardPtr& user) override {
        return RunScreen::Now().OpenQuiz(std::static_pointer_cast<NormalCard>(Self()), user);
    }
};

}  // namespace

std::vector<NormalCardClass> PanelCards() {
    return {
        NormalCardClass::Of<EndlessBuffCard>("special.EndlessBuffCard"),
        NormalCardClass::Of<ShangDianCard>("special.ShangDianCard"),
        NormalCardClass::Of<WenDaZhiShuCard>("special.WenDaZhiShuCard"),
    };
}

}  // namespace duskvale
