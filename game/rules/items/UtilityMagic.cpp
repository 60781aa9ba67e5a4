#include <algorithm>
#include <optional>

#include "game/data/config/CardTables.h"
#include "game/framework/base/EM.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/Picture.h"
#include "game/rules/cards/CardEvents.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/cards/CardUtils.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RuleTools.h"
#include "game/rules/cards/generic/GenericCards.h"
#include "game/rules/items/ItemFamilies.h"
#include "game/rules/run/BaseCardGenerator.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/GameLogic.h"
#include "game/rules/run/RandomTools.h"
#include "game/rules/run/RunLog.h"
#include "game/rules/run/Sight.h"
#include "game/rules/tags/TagIds.h"

// Magic that hurts nobody.
namespace duskvale {
namespace {

// The dark crystal gives a tag, then lengthens or shortens others.
class AnHeiMoJingMagic : public AddTagTurnCard {
  public:
    using AddTagTurnCard::AddTagTurnCard;

    CountDown CardEffect(const ViewPtr& cardView, const CardPtr& user) override {
        if (const auto* tag = CfgAttr<InitTagVo>("addTag")) GiveTag(user, *tag);
        return AddTagTurnCard::CardEffect(cardView, user);
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        const auto* tag = CfgAttr<InitTagVo>("addTag");
        ColorTexts text = AddTagTurnCard::GetSkillRemark_ZH_CN();
        return text += {"，并添加", {tag ? tag->GetTagDisplayName() : "", RemarkTextColor::Special}};
    }
};

class ExchangeMagic : public NormalCard {
  public:
    using NormalCard::NormalCard;

    CountDown CardEffect(const ViewPtr& /*cardView*/, const CardPtr& /*user*/) override {
        const std::vector<CardPtr> cards = LivingCards();
        if (cards.size() < 2) return {};
        const auto pair = RandomTools::Sampling(cards, 2, &Run().Random);
        return CardUtils::CardExchange(pair[0], pair[1]);
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        return {"将场上的随机", {"2", RemarkTextColor::Special}, "张卡牌互换位置"};
    }
};

// Armour for the HP that the role has lost.
class FuWenJiaGuMagic : public NormalCard {
  public:
    using NormalCard::NormalCard;

    CountDown CardEffect(const ViewPtr& /*cardView*/, const CardPtr& user) override {
        const RolePtr role = AsRole(user);
        if (!role) return {};
        const int lost = -role->ExtraVal();
        const double share = DoubleAttr("pro");
        if (lost >= 1 && share > 0)
            role->AddArmor(std::max(1, static_cast<int>(share * lost)), ArmorChangeSource::Magic);
        PlaySounds(ListAttr<SoundPlayCfgVo>("sound"));
        return {};
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        return {"增加等同于你损失的生命值",
                {static_cast<int>(DoubleAttr("pro") * 100), RemarkTextColor::Buff},
                "%的护甲值"};
    }
};

// The teleporting stone.
class MoFaShiMagic : public NormalCard {
  public:
    using NormalCard::NormalCard;

    bool MayContinue() const override { return true; }
    CountDown CardEffect(const ViewPtr& /*cardView*/, const CardPtr& user) override {
        BaseMapData& run = Run();
        const std::vector<Cell> cells = run.GetCanTelepotPos(*user);
        if (user->HasTag(TagIds::DianKuang) || cells.empty()) return {};
        const RolePtr role = AsRole(user);
        const auto isSeen = [&role](Cell cell) { return Sight::Reaches(*role, cell); };
        // In the dark it is a leap into the unknown.
        if (role && IntAttr("isRandom") == 1 && std::any_of(cells.begin(), cells.end(), isSeen)) {
            return Board().GetTargets(role, cells, 1, 1).End([this, self = Self(), user](const auto& views) {
                return views.empty() ? CountDown() : Teleport(user, views.front());
            });
        }
        return Teleport(user, Board().GetCardView(RandomTools::RandomOne(cells, &run.Random)));
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        std::string text = IntAttr("isRandom") != 0 ? "将你传送到一个指定位置" : "随机将你传送到另一个位置";
        if (TakesCard()) text += "，目的地为非怪物牌则获得该牌";
        return {text};
    }

  private:
    bool TakesCard() const { return IntAttr("getCard") == 1; }

    CountDown Teleport(const CardPtr& user, const ViewPtr& view) const {
        const auto card = std::dynamic_pointer_cast<NormalCard>(view->c);
        const RolePtr role = AsRole(user);
        if (!view->isShow || !card || card->isDead || !card->CanInHand() || !role || !TakesCard()) {
            return CardUtils::CardTeleport(user, view->gridPos);
        }
        BaseMapData& run = Run();
        Board().Hide(view);
        Board().AddHandCard(role, std::static_pointer_cast<NormalCard>(card->DeepCopy(false)), view);
        run.RemoveCard(card);
        const Cell left = user->Pos();
        return CardUtils::CardTeleport(user, view->gridPos).End([left] {
            BaseMapData& run = Run();
            if (run.GetAddCardWay(left, MoveDir::None) == MoveEndAddCardWay::None) return;
            const CardPtr next = run.cardGenerator->GetNextToMap();
            if (!next || !run.AddCard(next, left)) RunLog("卡片添加失败");
        });
    }
};

// The mimic is another card every turn.
class WuXunPaiMagic : public NormalCard {
  public:
    using NormalCard::NormalCard;

    std::string Pic() const override { return _otherData ? _otherData->Pic() : cfg->res; }
    std::string GetName() const override { return _otherData ? "*" + _otherData->GetName() : NormalCard::GetName(); }
    bool ShowBuffed() const override { return BaseMapData::isGaming; }
    BorderEffectType GetBorderEffectType() const override { return BorderEffectType::WuXuPai; }
    NormalCardPtr RealEffectCard() const override { return _otherData ? _otherData : NormalCard::RealEffectCard(); }
    void Init(const std::vector<int>& /*initParam*/) override {
        if (BaseMapData::isGaming && !_otherData) Imitate();
    }
    // What it imitates dies with its use, and must live again when that is undone.
    CardPtr DeepCopy(bool isHistory) const override {
        const CardPtr copy = NormalCard::DeepCopy(isHistory);
        NormalCardPtr& other = static_cast<WuXunPaiMagic&>(*copy)._otherData;
        if (other) other = std::static_pointer_cast<NormalCard>(other->DeepCopy(true));
        return copy;
    }
    CountDown TurnOver() override {
        NormalCard::TurnOver();
        Imitate();
        const bool isOnBoard = row >= 0;
        const ViewPtr view = isOnBoard ? Board().GetCardView(Self()) : Board().GetHandView(Self());
        if (!view) return {};
        if (isOnBoard) {
            Board().SetData(view, Self());
        } else {
            EM::Send(CardInfoChanged{Self()});
        }
        Show().Bounce(view);
        return {};
    }
    CountDown CardEffect(const ViewPtr& cardView, const CardPtr& user) override {
        return _otherData ? GameLogic::DoCardEffect(_otherData, cardView, user) : CountDown();
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        if (!_otherData) return {"随机改变成另外一张卡片"};
        ColorTexts text = {"<color=#0066FF><b>(拟态)" + _otherData->cfg->cardName + ":</b></color>"};
        return text += _otherData->GetSkillRemark_ZH_CN();
    }

  private:
    void Imitate() {
        std::vector<const CardVo*> pool;
        for (const auto& [id, other] : CardTables::AllCards()) {
            if (other.cardType >= CardType::Food && other.cardType <= CardType::Magic && id != Id())
                pool.push_back(&other);
        }
        if (pool.empty()) return;
        if (!luck) luck = Run().Aside(*this);
        const CardVo* other = RandomTools::RandomOne(pool, &*luck);
        const int level = luck->Next(other->maxLv) + 1;
        _otherData = CardManager::CreateCard(other->id, level);
        if (!_otherData) return;
        _otherData->Init({});
        _otherData->SetPos(Pos());
    }

    // Its own: the other side of a match does not know what it is while a hand holds it.
    std::optional<TinyMT32Random> luck;
    // Only imitated: it has no number in the run. None outside of a run.
    NormalCardPtr _otherData;
};

}  // namespace

std::vector<NormalCardClass> UtilityMagic() {
    return {
        NormalCardClass::Of<AnHeiMoJingMagic>("magic.AnHeiMoJingMagic"),
        NormalCardClass::Of<ExchangeMagic>("magic.ExchangeMagic"),
        NormalCardClass::Of<FuWenJiaGuMagic>("magic.FuWenJiaGuMagic"),
        NormalCardClass::Of<MoFaShiMagic>("magic.MoFaShiMagic"),
        NormalCardClass::Of<WuXunPaiMagic>("magic.WuXunPaiMagic"),
    };
}

}  // namespace duskvale
