/*
 * Holds the runs that play on one entity and passes the entity's updates, pauses and layer changes
 * on to them. PlayAct takes a run from the scene's pool or makes a new one, which then loads its
 * act. Update gives a run back once its LifeOver is set, and OnDestroy stops and returns those
 * that are left. Any of these calls may start or stop other acts, so the loops go by index and
 * hold the run they work on.
 */
#include "scene/acts/VlkEntityActComponent.h"

#include "scene/acts/VlkEntityActCache.h"
#include "scene/base/Services.h"

using Velkin::Scenes::Act::VlkEntityActCacheExtensions;
using Velkin::Scenes::Base::TheScenes;

namespace Velkin::Entities::Act {

// Those that are started meanwhile are left out.
template <class Each>
void VlkEntityActComponent::ForEachRun(Each each) {
  EntityPtr held = Entity()->shared_from_this();
  for (size_t i = 0, count = instances.size(); i < std::min(count, instances.size()); ++i) each(*ActPtr(instances[i]));
}

ActPtr VlkEntityActComponent::PlayAct(const std::string& actName, const Common::LongBitSet* ignoreMask, int qualityIgnoreMask) {
  if (ended_) {  // or one that starts the next at its end would go on for ever
    // The caller still gets a run to set targets on, but it is never started and never joins the
    // list.
    auto never = std::make_shared<EntityActInstance>(actName);
    never->LifeOver = true;
    return never;
  }
  ActPtr run = VlkEntityActCacheExtensions::AccuireAct(TheScenes(), actName);
  bool fresh = !run;
  if (fresh) run = std::make_shared<EntityActInstance>(actName);
  // Both masks are set before Start, so they are in place by the time the first step could
  // trigger.
  run->IgnoreMask(ignoreMask);
  run->QualityIgnoreMask = qualityIgnoreMask;
  instances.push_back(run);
  run->Start(Entity(), fresh);
  // Update switches the component off when the list is empty, so each new run has to switch it on
  // again.
  Enable(true);
  return run;
}

void VlkEntityActComponent::StopAct(const std::string& actName) {
  ForEachRun([&](EntityActInstance& run) {
    if (actName.empty() || run.ActName() == actName) run.Stop();
  });
}

void VlkEntityActComponent::UpdateActIgnoreMask(const Common::LongBitSet* ignoreMask) {
  ForEachRun([&](EntityActInstance& run) { run.IgnoreMask(ignoreMask); });
}

void VlkEntityActComponent::SetLayer(int layer) {
  ForEachRun([&](EntityActInstance& run) { run.SetLayer(layer); });
}

void VlkEntityActComponent::ResetLayer() { ForEachRun(std::mem_fn(&EntityActInstance::ResetLayer)); }
void VlkEntityActComponent::LateUpdate() { ForEachRun(std::mem_fn(&EntityActInstance::LateUpdate)); }
void VlkEntityActComponent::Pause() { ForEachRun(std::mem_fn(&EntityActInstance::Pause)); }
void VlkEntityActComponent::Resume() { ForEachRun(std::mem_fn(&EntityActInstance::Resume)); }
void VlkEntityActComponent::OnResumed() { ForEachRun(std::mem_fn(&EntityActInstance::OnResumed)); }

void VlkEntityActComponent::Update() {
  // `left` is the count at the start, so runs started meanwhile wait for the next frame. With A, B
  // and C, if A is over it is erased, `i` stays 0 and B comes next.
  for (size_t i = 0, left = instances.size(); left > 0 && i < instances.size(); --left) {
    ActPtr run = instances[i];
    run->Update();
    // If OnDestroy took the list during the run's update, nothing is erased here, and the run
    // isn't released twice.
    if (run->LifeOver && std::erase(instances, run)) VlkEntityActCacheExtensions::ReleaseAct(TheScenes(), run);
    else ++i;
  }
  if (instances.empty()) Enable(false);
}

void VlkEntityActComponent::OnDestroy() {
  // Set before the runs stop, so that an act played by one of their steps is over at once and
  // isn't added to the emptied list.
  ended_ = true;
  for (const ActPtr& run : std::exchange(instances, {})) {
    run->Stop();
    VlkEntityActCacheExtensions::ReleaseAct(TheScenes(), run);
  }
}

}  // namespace Velkin::Entities::Act
