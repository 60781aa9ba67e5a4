#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Ref.h"
#include "game/data/config/GuideVo.h"
#include "game/framework/base/Callback.h"
#include "game/framework/time/CountDown.h"
#include "game/rules/Fwd.h"

namespace duskvale {

class Window;

// One guide that is running: a list of steps that talk to the player, point at something, show him a move, or wait
// until something has happened. The table "guide" has the lessons, which the server remembers once they are complete;
// what bosses say when they come and go are texts of their own.
//
// Only one guide shows something at a time. Another that begins takes its place for a while.
class GuideManager : public std::enable_shared_from_this<GuideManager> {
  public:
    // The lessons that others ask for.
    static constexpr const char* FirstLesson = "guide";
    static constexpr const char* HandCards = "handCardGuide";

    // At each login, with the lessons that are complete, one bit each. Starts the others.
    static void Reset(std::uint64_t completed);
    // Null when there is none of that name.
    static const GuideCfg* Lesson(const std::string& key);
    static bool IsComplete(const std::string& key);
    static void SetComplete(const std::string& key);

    // Runs these steps. They may call functions of `owner`; `ended` goes on with the last of them. None when there is
    // nothing to run, or the lesson of that name is complete.
    static std::shared_ptr<GuideManager> Create(const std::string& name, std::vector<GuideVo> steps,
                                                const MonsterPtr& owner = nullptr, const CountDown& ended = {});

    // A boss comes, and a beaten one goes. They end with its last word, at once where it has nothing to say.
    static CountDown InBoss(const MonsterPtr& boss);
    static CountDown OutBoss(const MonsterPtr& boss);

    // The run has been left, and whatever a guide showed of it.
    static void LeaveRun();
    // The first lesson is over, however far its steps have come.
    static void EndLesson();
    // The way out of it, at any moment.
    static void AskToSkipLesson();

    GuideManager(std::string name, std::vector<GuideVo> steps, MonsterPtr owner, CountDown ended);

    const GuideVo& GetCurrentGuideVo() const { return vo; }
    // What the steps before it have left in the light.
    std::vector<int> StillLit() const;
    bool CanSkip() const { return displayContinue; }
    void AskToSkip();
    void Next();
    // Somebody else has closed what it showed: it begins again with its first step.
    void Restart();

  private:
    static CountDown Talk(const MonsterPtr& boss, const char* ordinary, const char* tutorial);

    void Refresh();
    void ListenTo(const std::string& event);
    // A lesson begins when nothing else asks for the player, as long as this window is open.
    void Begin(const engine::Ref<Window>& top);
    void Start();
    void Enter();
    void Leave();
    void Show();
    void Hide() const;
    void ShowTalk() const;
    void Skip();
    void End();
    // It is never complete, and comes again with each login.
    bool IsRepeated() const { return cfgs.front().notSave || cfgs.back().notSave; }
    void CheckFun(int code);

    const std::string name;
    const std::vector<GuideVo> cfgs;
    const MonsterPtr owner;
    const CountDown cd;
    std::size_t curStep = 0;
    // The step that is running. Its owner may have changed it.
    GuideVo vo;
    bool displayContinue = false;
    int funCode = 0;
    bool forbidsTouch = false;
    bool isBeginning = false;
    // Ends with each step, and with it whatever the step waits for.
    Lifetime step;
};

}  // namespace duskvale
