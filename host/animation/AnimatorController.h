#pragma once
#include <optional>

#include "host/animation/AnimationClip.h"

namespace host {

// The states of an animator and the ways between them. It starts in the first state. Its file:
//
//   { "AnimatorController": {
//       "parameters": [ { "name": "speed" }, { "name": "hit", "kind": "Trigger" } ],
//       "states": [
//         { "name": "Move", "blendBy": "speed", "blend": [ { "at": 0, "clip": "Stand.asset" }, { "at": 1, "clip": "Walk.asset" } ] },
//         { "name": "Hit", "clip": "Hit.asset", "transitions": [ { "to": "Move", "exitTime": 0.9, "duration": 0.1 } ] } ],
//       "anyState": [ { "to": "Hit", "conditions": [ { "parameter": "hit" } ] } ] } }
class AnimatorController : public DataAsset {
  DESCRIBE(AnimatorController, DataAsset)

 public:
  struct Parameter {
    enum class Kind { Float, Bool, Trigger };
    std::string name;
    Kind kind = Kind::Float;
    float value = 0;
    void Fields(FieldList& f);
  };
  struct Condition {
    enum class Test { If, IfNot, Greater, Less };
    std::string parameter;
    Test test = Test::If;
    float value = 0;
    int index = -1;  // of the parameter
    void Fields(FieldList& f);
  };
  struct Transition {
    std::string to;
    std::optional<float> exitTime;  // not before so many of the state's lengths have passed
    float duration = 0;             // seconds
    std::vector<Condition> conditions;
    int index = -1;  // of the state it leads to
    void Fields(FieldList& f);
  };
  struct Motion {
    float at = 0;
    Ref<AnimationClip> clip;
    void Fields(FieldList& f);
  };
  struct State {
    std::string name;
    Ref<AnimationClip> clip;    // or a blend; or neither, and the figure rests for a second
    float speed = 1;            // negative: from the clip's end to its start
    std::string blendBy;        // a float parameter
    std::vector<Motion> blend;  // by `at`; they play in step
    std::vector<Transition> transitions;
    int hash = 0, blendIndex = -1;
    void Fields(FieldList& f);
  };

  // Whoever fills these in code calls Loaded afterwards.
  std::vector<Parameter> parameters;
  std::vector<State> states;
  std::vector<Transition> anyState;  // from every state but the one they lead to

  // The number that stands for a state's name; never 0.
  static int StringToHash(std::string_view name);
  // -1 where there is none.
  int FindState(int hash) const;
  int FindParameter(std::string_view name) const;
  std::vector<AnimationClip*> Clips() const;

  void Fields(FieldList& f) override;
  std::string Loaded() override;
  bool Strict() const override { return true; }

 private:
  std::string Link(std::vector<Transition>& transitions) const;
};

}  // namespace host
