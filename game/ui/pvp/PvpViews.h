#pragma once
#include <optional>
#include <string>

#include "engine/draw/Image.h"
#include "engine/draw/Text.h"
#include "engine/scene/Component.h"

namespace duskvale {

struct StartRoleInfo;

// A player's tier in matches: its emblem over the tier's flames, its name, and the stars within it.
class PvpTierView : public engine::Component {
  public:
    void SetData(int tier, int star);
    // The player's own.
    void Refresh();
    // They burn unless they are put out.
    void SetFlames(bool burn);

    void Describe(engine::Fields& fields) override;

  private:
    void MakeFlames(int tier);

    engine::Ref<engine::Image> levelPanelImage, levelStarImage;
    engine::Ref<engine::Text> levelStarText, levelTierName;
    engine::Ref<engine::Object> levelFlameBox, levelFlame;  // the flames may be missing
    int flameTier = 0;
};

// A number of the player's standing, with an arrow where it has changed for the better or the worse. The template says
// which one it is, by the name of its member.
class PvpInfoTextBox : public engine::Component {
  public:
    // All below the object.
    static void RefreshAll(engine::Object& root);

    void Describe(engine::Fields& fields) override;

  private:
    enum class Kind { Count, Rate, Rank };
    struct Number;
    void Refresh();
    void SetVal(int value, std::optional<int> before, Kind kind, bool praises);

    std::string number;
    engine::Ref<engine::Text> val;
    engine::Ref<engine::Image> rise;
};

// One of the two players of a match, before it begins.
class PvpRoleCardView : public engine::Component {
  public:
    void SetData(const StartRoleInfo& role, bool isMe);

    void Describe(engine::Fields& fields) override;

  private:
    engine::Ref<engine::Image> card, avatar, groupEffect, group, head, headBorder;
    engine::Ref<engine::Text> nameText, hp, armor, handCard;
};

}  // namespace duskvale
