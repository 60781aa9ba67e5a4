#pragma once
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/JsonFwd.h"
#include "engine/scene/Component.h"

namespace engine {

// Plays the clips of a template. Each state is a clip (see engine/anim/Clip.h) with the ways that lead on from it:
//   "states": {"idle":  {"tracks": {...}, "next": [{"to": "step1", "if": {"step": 1}}]},
//              "step1": {"tracks": {...}, "next": [{"to": "idle", "atEnd": true, "if": {"continue": true}}]}}
// It begins with the state named by "start", whenever its object becomes active.
class Animator : public Component {
  public:
    Animator();
    ~Animator() override;

    float speed = 1;
    std::string start;  // none: waits for Play()
    // Hears every event that the clips cross, in their order, however fast they play. It may do anything to the
    // animator or its object.
    std::function<void(const std::string& operation, int argument)> onEvent;

    bool Has(const std::string& state) const;
    // From the state's beginning. `done` runs exactly once: when the state has ended or another follows it, and at once
    // where it can't play because it is missing or the object inactive.
    void Play(const std::string& state, std::function<void()> done = {});
    void Stop();  // stays as it is
    bool IsPlaying() const { return playing_; }
    const std::string& state() const { return state_; }

    // What the conditions of the states ask for; a condition with a boolean is met by 0 or 1.
    void SetParameter(const std::string& name, int value) { parameters_[name] = value; }
    int parameter(const std::string& name) const;

    void Describe(Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;
    bool WantsFrames() const override { return true; }
    void OnFrame(float seconds) override;

  private:
    struct State;
    struct Way;
    void ReadStates(const Json& json, Fields& fields);
    void Enter(const std::string& state);
    bool TakeWay(bool atEnd);

    std::map<std::string, std::unique_ptr<State>, std::less<>> states_;
    std::map<std::string, int, std::less<>> parameters_;
    std::string state_;
    State* now_ = nullptr;
    std::function<void()> done_;
    float time_ = 0;
    size_t nextEvent_ = 0;
    bool playing_ = false;  // the clip runs
    bool leading_ = false;  // the state's ways are open, also after its clip has ended
};

}  // namespace engine
