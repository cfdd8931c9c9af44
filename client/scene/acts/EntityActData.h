#pragma once
// An act is a few timed steps that are played on an entity. Its file:
//
//   { "EntityActData": { "mLifeTime": 1.5, "components": [
//       { "EntityActAnimation": { "animationName": "attack" } },
//       { "EntityActActorEffect": { "triggerTime": 0.4, "effectName": "Sparks.prefab", "isTargetActor": true } } ] } }
#include <set>

#include "engine/core/STTask.h"
#include "host/objects/DataAsset.h"
#include "scene/base/DisplayNameAttribute.h"

// First line of a step class: what files call it, and its name and tip in the act editor.
#define ACT_STEP(Class, Base, ...)                                     \
  DESCRIBE(Class, Base)                                                \
 public:                                                               \
  ::Velkin::Utils::DisplayNameAttribute DisplayName() const override { \
    return ::Velkin::Utils::DisplayNameAttribute(__VA_ARGS__);         \
  }                                                                    \
                                                                       \
 private:

namespace Velkin::Entities::Act {

class EntityActInstance;

// What a step remembers in one run. It stays with the run object from play to play.
struct ActStepState {
  virtual ~ActStepState() = default;
};

// A step. It is shared by all runs of its act, so it keeps nothing of a run in itself. REGISTER it before the scene starts.
class EntityActComponent : public host::Tracked {
  DESCRIBE(EntityActComponent)

 public:
  using Run = EntityActInstance;

  virtual ~EntityActComponent() = default;
  virtual Utils::DisplayNameAttribute DisplayName() const { return Utils::DisplayNameAttribute::Default; }
  virtual void Fields(host::FieldList& f);

  float TriggerTime() const { return triggerTime; }
  void TriggerTime(float seconds) { triggerTime = seconds; }
  int Index() const { return index; }  // its act sets it
  void Index(int position) { index = position; }
  int IgnoreMask() const { return ignoreMask; }  // left out of runs that have one of these quality bits
  void IgnoreMask(int mask) { ignoreMask = mask; }

  // Once a run object, which may have no entity then.
  virtual void Preload(Run&) {}
  virtual STTask<> PreloadAsset(Run&) { return {}; }
  virtual void GatherAssetName(std::set<std::string>& /*assets*/) {}

  virtual void OnTrigger(Run& run) = 0;
  // From the trigger until its life is over.
  virtual void UpdateAct(Run&) {}
  virtual void LateUpdateAct(Run&) {}
  // When its life is over, and again when the run stops, triggered or not.
  virtual void DestroyAct(Run&) {}

  // Triggered or not.
  virtual void Pause(Run&) {}
  virtual void Resume(Run&) {}
  virtual void OnResumed(Run&) {}  // from the trigger until its life is over
  virtual void SetLayer(Run&, int /*layer*/) {}
  virtual void ResetLayer(Run&) {}
  virtual void ChangePlaySpeed(Run&) {}

 protected:
  // Its state in that run, if it has one of this class.
  template <class State>
  State* FindState(Run& run) const {
    return dynamic_cast<State*>(UserData(run));
  }
  template <class State>
  State& TakeState(Run& run) const {
    if (!FindState<State>(run)) UserData(run, std::make_unique<State>());
    return *FindState<State>(run);
  }
  // Adds the frame to `time`. Beyond a `maxTime` that is above 0 the step's life is over: true then.
  bool Age(Run& run, float& time, float maxTime) const;
  void End(Run& run) const;
  bool HasTriggered(const Run& run) const;

 private:
  ActStepState* UserData(Run& run) const;
  void UserData(Run& run, std::unique_ptr<ActStepState> state) const;

  float triggerTime = 0;
  int index = 0, ignoreMask = 0;
};

class EntityActData : public host::DataAsset {
  DESCRIBE(EntityActData, DataAsset)

 public:
  using Steps = std::vector<std::unique_ptr<EntityActComponent>>;  // some may be empty

  const Steps& Components() const { return components; }
  void Components(Steps steps) {
    components = std::move(steps);
    Loaded();
  }
  float LifeTime() const { return mLifeTime; }  // 0 or less: until it is stopped
  void SetLifeTime(float time) { mLifeTime = time; }

  void Fields(host::FieldList& f) override;
  std::string Loaded() override;

 private:
  float mLifeTime = 3;
  Steps components;
};

}  // namespace Velkin::Entities::Act
