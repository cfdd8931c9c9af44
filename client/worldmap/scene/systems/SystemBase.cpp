/*
 * Decides in each frame whether an object's update is due, and keeps a system's name and enabled
 * state. RunUpdate leaves a flag that RunLateUpdate takes, so the late pass follows only an update
 * that ran and has to be called after it.
 */
#include "worldmap/scene/systems/SystemBase.h"

#include <utility>

#include "host/base/Clock.h"
#include "host/base/Type.h"

namespace Velkin::BigSceneFx {

void IUpdateable::RunUpdate() {
  eUpdateMode mode = UpdateMode;
  if (mode == eUpdateMode::No) return;
  double before = mode == eUpdateMode::Interval ? host::Clock::RealTimeNow() : 0;
  bool due =
      mode == eUpdateMode::PerFrame || (mode == eUpdateMode::Interval ? before - _lastUpdateTime >= _updateInterval
                                                                      : CheckNeedUpdata(host::Clock::Coarse(_lastUpdateTime)));
  if (!due && !ForceUpdateNextFrame) return;
  Update();
  // An interval counts from before the update, so the time that Update takes doesn't lengthen it.
  _lastUpdateTime = mode == eUpdateMode::Interval ? before : host::Clock::RealTimeNow();
  if (mode != eUpdateMode::PerFrame) ForceUpdateNextFrame = false;
  _callLateUpdate = true;
}

void IUpdateable::RunLateUpdate() {
  if (std::exchange(_callLateUpdate, false)) LateUpdate();
}

const std::string& SystemBase::Name() {
  if (_name.empty()) _name = host::ShortName(typeid(*this));
  return _name;
}

void SystemBase::Enable(bool enable) {
  // The flag changes before the hook runs, so a hook already sees the new state.
  if (std::exchange(_enable, enable) == enable) return;
  if (enable) OnEnable();
  else OnDisable();
}

}  // namespace Velkin::BigSceneFx
