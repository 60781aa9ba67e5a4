#pragma once
#include <memory>
#include <string>
#include <vector>

#include "game/data/config/AttributeValues.h"
#include "game/data/config/LevelAttributes.h"

namespace duskvale {

// Settings of a floor card.
struct FloorCardVo {
    bool canPass = false;
    void Members(engine::JsonMembers& json) { json("canPass", engine::Flag{canPass}); }
};

// Settings of a food card: whether and into what it roasts.
struct FoodCardVo {
    int canBbq = 0;
    std::optional<std::string> roastNameKey;
    std::optional<std::string> roastRes;
    std::string roastRemark;

    void Members(engine::JsonMembers& json) {
        json("canBbq", canBbq);
        json("roastNameKey", roastNameKey);
        json("roastRes", roastRes);
        json("roastRemark", roastRemark);
    }
};

// A kind of card (all but roles and monsters) of the table "card".
struct CardVo {
    int id = 0;
    // The behaviour's class, by its name in GenericCardClasses() or ItemClasses().
    std::string className;
    std::string res;
    // The name as the designers write it, for errors and a few descriptions; players see the text of nameKey.
    std::string cardName;
    CardType cardType = CardType::Role;
    int subType = 0;
    int maxLv = 0;
    LevelAttributes lvConfig;
    std::string cardRemark;
    // Rarity: 0 keeps the kind out of random draws and upgrades, and hundreds are the quality.
    int evaluate = 0;
    // 1 hides the kind in the collection and the card sets.
    int cardHiddenMode = 0;
    std::string nameKey;
    bool canInHand = false;
    // JSON text of the settings that only this card type has.
    std::string typeAttr;
    // JSON text: a list of InitTagVo.
    std::string _initTags;

    int Id() const { return id; }

    template <class T>
    AttributeValue<T> GetAttrCfg(std::string_view name, int level) const {
        return lvConfig.Get<T>(name, level);
    }
    int GetIntAttr(std::string_view name, int level) const { return lvConfig.Get<int>(name, level); }
    double GetDoubleAttr(std::string_view name, int level) const { return lvConfig.Get<double>(name, level); }
    const std::vector<InitTagVo>& GetTagsAttr(std::string_view name, int level) const {
        return lvConfig.List<InitTagVo>(name, level);
    }
    template <class T>
    const std::vector<T>& GetListAttr(std::string_view name, int level) const {
        return lvConfig.List<T>(name, level);
    }

    // The tags that every card of this kind starts with.
    const std::vector<InitTagVo>& InitTags() const;
    // T is FoodCardVo or FloorCardVo, always the same for a kind.
    template <class T>
    const T& GetTypeCfg() const;

    int GetCardQuality() const { return evaluate < 100 ? 1 : evaluate / 100; }
    std::string GetCardQualityIcon() const { return "icon_xiyoudu_lv" + std::to_string(GetCardQuality()); }

    void Members(engine::JsonMembers& json);

  private:
    mutable std::shared_ptr<std::vector<InitTagVo>> _initTagVos;
    mutable std::shared_ptr<void> _typeCfg;
};

}  // namespace duskvale
