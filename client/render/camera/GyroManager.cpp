/*
 * Passes the recorded wishes on to the gyroscope and tells listeners when the outcome is applied.
 */
#include "render/camera/GyroManager.h"

#include "host/device/Gyroscope.h"

using host::Gyroscope;

namespace SlgGame {

GyroManager& GyroManager::Instance() {
  static auto* inst = new GyroManager;
  return *inst;
}

bool GyroManager::Support() const { return Gyroscope::Current().present; }

int GyroManager::SetEnable(bool enable) {
  int index = -1;
  if (!Support()) return index;
  _EnableRecorder.SetOrigin(Gyroscope::Current().enabled);
  if (_EnableRecorder.Apply(enable, index)) Switch();
  return index;
}

void GyroManager::ResetEnable(int& index) {
  // The index is cleared before Reset gets the old number, so a second call with the same variable
  // passes -1.
  if (_EnableRecorder.Reset(std::exchange(index, -1))) Switch();
}

void GyroManager::Switch() { OnEnableChanged(Gyroscope::Current().enabled = _EnableRecorder.Current); }

}  // namespace SlgGame
