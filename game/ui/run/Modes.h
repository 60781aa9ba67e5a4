#pragma once
#include <string>

#include "game/data/config/Enums.h"
#include "game/framework/sound/SoundConfig.h"
#include "game/framework/window/UICfg.h"

namespace duskvale {

class RoleCard;
struct GameStartReq;

// What the screens must know of a game mode. Each mode is one row in Modes.cpp.
struct Mode {
    // What stands at the head of the run's window.
    enum class Head { Nothing, Level, Steps, Goals };

    static const Mode& Of(GameMode mode);
    // The mode that is played, or was last: for whatever belongs to a run. Who prepares one asks for the mode of his
    // GameStartReq.
    static const Mode& Now();
    // Whether the player may play it already.
    static bool IsOpen(GameMode mode);
    // From the lobby to where a run is chosen, or a word on what opens the mode.
    static void Enter(GameMode mode);

    // ---- The way into a run

    // To where a run is chosen.
    void (*choose)();
    // In soul fire; below 0 nothing is said of it.
    int (*cost)(const GameStartReq& run);
    // The deck is chosen together with the role.
    bool needsDeck = true;
    // The mode brings its own role: neither runes nor the account's bonuses count.
    bool ownRole = false;
    // What was chosen, for the next time.
    void (*remember)(const GameStartReq& run) = [](const GameStartReq&) {};
    // The role is chosen: the server is asked for the run.
    void (*start)(const GameStartReq& run) = AskForRun;
    // Back from the choice of the role.
    void (*back)() = ToLobby;

    // ---- The run

    Head head = Head::Nothing;
    // Scenery and music of its own, else the chapter's.
    const char* background = nullptr;
    const char* environment = nullptr;
    SoundConfig::Bg music = {};
    // The player chooses buffs on the way: they take the place of the hourglass.
    bool hasBuffs = false;
    // The number in the player's panel, and what it says when it is tapped.
    std::string (*stepText)(const RoleCard& me) = [](const RoleCard&) { return std::string(); };
    const char* (*stepHint)() = nullptr;
    // The back button's question, and the yes to it.
    const char* quitQuestion = "tips.level.ex";
    void (*quit)() = Quit;

    // ---- The end of a run

    // An advertisement brings more once the rewards are out.
    bool hasExtraReward = true;
    void (*won)() = ShowSettlement;
    void (*lost)() = ShowGameOver;
    // To where the next run is chosen.
    void (*leave)() = ToLobby;

  private:
    static void AskForRun(const GameStartReq& run);
    static void Quit();
    static void ShowSettlement();
    static void ShowGameOver();
    static void ToLobby();
};

}  // namespace duskvale
