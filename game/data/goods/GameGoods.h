#pragma once
#include <functional>
#include <string>

#include "game/data/config/Enums.h"

namespace duskvale {

struct FuWenData;
struct GoodsCfg;
struct RewardItemVo;

// Anything that a player owns, gets, pays or is offered, as the screens show it. Never the player's stock itself: that
// is in the stores, and `getNowCount` reads it there when it is shown.
class GameGoods {
  public:
    // For a rune that cannot be found.
    static const GameGoods UnknownGoods;

    // Throws for a kind of reward that this game does not know.
    static GameGoods Create(const RewardItemVo& item);
    static GameGoods Create(const GoodsCfg& cfg, int count);
    static GameGoods CreateTaskScore(int goodsId, int count);
    static GameGoods CreateJyPart(int partId);
    static GameGoods CreateMonsterSoul(int monsterId);
    // A rune of a certain make, and one that the player owns.
    static GameGoods CreateByFuWenId(int runeId, int quality, int count);
    static GameGoods CreateByFuWenData(int itemId);
    static GameGoods CreateGroup(int groupId, int count);
    static GameGoods CreateUserProperties(int id, int count);
    static GameGoods CreateRole(int roleId);

    // The quality from 1 to 5; 0 for goods without one.
    int Level() const;

    GoodsType type = GoodsType::None;
    int subType = 0;
    int goodsId = 0;
    std::string exData;  // runes: quality and stars, as in "3_2"
    std::string name;
    std::string res;      // the icon's sprite
    std::string remark;   // "\n" written out stands for a line break
    std::string color;    // of the name, six hexadecimal digits
    int count = -1;       // below 0: there is no amount
    int isEx = 0;         // 1 an extra reward, 2 one for the first time
    bool border = false;  // drawn on a background of its quality
    std::function<int()> getNowCount;

  private:
    int level = 0;  // of reward groups, which have no other
};

// A rune's quality and stars, as goods carry them.
struct RuneGrade {
    int quality = 0, stars = 0;
    static RuneGrade Of(const std::string& exData);
    const char* StarSprite() const;
    // Six hexadecimal digits: for pictures, and lighter for words, which must be read on dark panels.
    static const char* Color(int quality);
    static const char* TextColor(int quality);
};

}  // namespace duskvale
