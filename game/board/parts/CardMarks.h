#pragma once
#include <array>
#include <memory>
#include <vector>

#include "game/board/parts/CardPart.h"
#include "game/data/config/CardVo.h"
#include "game/data/config/Enums.h"
#include "game/rules/Fwd.h"

namespace duskvale {

// How rare a kind of card is; the highest quality glows.
class CardQuality : public CardPart {
  public:
    explicit CardQuality(engine::Object& parent) : CardPart("CardQuality", parent) {}
    void SetQualityRes(const CardVo& record);

  private:
    std::unique_ptr<ParticlePart> effect;
};

// The light around bosses, elites and other cards out of the common.
class CardBorder : public CardPart {
  public:
    CardBorder(engine::Object& parent, BorderEffectType type);
    BorderEffectType Type() const { return type; }
    // Glitter shines in the colour of its card; all others have their own.
    void SetColor(engine::Color color);

  private:
    BorderEffectType type;
};

// The frame of a card that the player may choose, in the card's colour.
class CardSelectBorder : public CardPart {
  public:
    CardSelectBorder(engine::Object& parent, const BaseData* card);
    // 1: without swords.
    void Show(int iconType);
};

// Where an aimed weapon points.
class Arrow : public CardPart {
  public:
    explicit Arrow(engine::Object& parent);
    void SetDir(MoveDir dir);
};

// Two halves that meet on a target as the aim grows firm.
class Attack : public CardPart {
  public:
    // `reach` is how far apart they begin.
    explicit Attack(engine::Object& parent, const char* name = "Attack", float reach = 25);
    void SetPro(float pro);

  private:
    float reach;
};

// The same on a board in a window; a line leads to it from the one who aims.
class AttackAim : public Attack {
  public:
    AttackAim(engine::Object& parent, engine::Object& from);
};

// Up to three crystals that a role has taken, by their colours.
class CardCrystal : public CardPart {
  public:
    explicit CardCrystal(engine::Object& parent);
    void SetData(const std::vector<int>& kinds);

  private:
    struct Flame {
        int kind = -1;
        std::unique_ptr<ParticlePart> particles;
    };
    std::array<Flame, 3> flames;
};

// Which side of a match a role is on.
class CardTeam : public CardPart {
  public:
    CardTeam(engine::Object& parent, bool isRed);
};

// Floats over the role whose turn it is.
class RoleGameMark : public CardPart {
  public:
    RoleGameMark(engine::Object& parent, bool self);
};

}  // namespace duskvale
