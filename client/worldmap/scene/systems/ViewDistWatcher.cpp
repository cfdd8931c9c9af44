/*
 * Compares the view distance with each registered threshold in every update and calls back when it
 * has passed to the other side. Registrations are grouped by threshold, and each group remembers
 * the side last told, -1 until its first Update. That first Update therefore tells a side even
 * without a crossing.
 */
#include "worldmap/scene/systems/ViewDistWatcher.h"

#include "host/base/InvokeEach.h"
#include "host/base/Numbers.h"
#include "worldmap/scene/Scene.h"

namespace Velkin::BigSceneFx {
namespace {
// Drops what lies beyond the tenths: 7.25 and 7.28 both give 72, and 7.5 gives 75.
int KeyOf(float threshold) { return host::Truncate(threshold * 10); }
}  // namespace

ViewDistWatcher& ViewDistWatcher::Inst() {
  static ViewDistWatcher* system = new ViewDistWatcher;
  return *system;
}

void ViewDistWatcher::Initialize(class Scene* scene, const SceneInitParam& para) {
  SystemBase::Initialize(scene, para);
  UpdateMode = eUpdateMode::PerFrame;
}

ViewDistWatcher::EventGroup* ViewDistWatcher::Find(float threshold) {
  auto found = std::ranges::find(_eventGroups, KeyOf(threshold), &EventGroup::groupKey);
  return found == _eventGroups.end() ? nullptr : &*found;
}

void ViewDistWatcher::RegisterEventHandler(float threshold, Callback callback, bool callbackNow) {
  if (!callback) return;
  EventGroup* group = Find(threshold);
  if (!group) group = &_eventGroups.emplace_back(EventGroup{KeyOf(threshold), threshold});
  group->callbacks += callback;
  // The caller gets its own threshold here, while later calls pass that of the group.
  if (callbackNow && group->currentState >= 0) callback(group->currentState, threshold, true);
}

void ViewDistWatcher::UnRegisterEventHandler(float threshold, const Callback& callback) {
  // A group left without callbacks stays, so its threshold and side still hold for whoever
  // registers next.
  if (EventGroup* group = Find(threshold)) group->callbacks -= callback;
}

int ViewDistWatcher::TotalHandlerCount() const {
  size_t count = 0;
  for (const EventGroup& group : _eventGroups) count += group.callbacks.Count();
  return int(count);
}

float ViewDistWatcher::CurrentViewDist() const { return _scene ? _scene->currentKnow.ViewDist : 0; }

void ViewDistWatcher::Update() {
  float viewDist = CurrentViewDist();
  for (size_t i = 0; i < _eventGroups.size(); ++i) {
    EventGroup& group = _eventGroups[i];
    int state = viewDist > group.threshold;
    // Stored before the calls, so a callback that registers with callbackNow hears the new side.
    // The loop reads the size again each time, so groups added by a callback are checked in this
    // same pass.
    if (std::exchange(group.currentState, state) == state) continue;
    float threshold = group.threshold;  // a callback may add groups
    host::InvokeEach(group.callbacks, state, threshold, false);
  }
}

}  // namespace Velkin::BigSceneFx
