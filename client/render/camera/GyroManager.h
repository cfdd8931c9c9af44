#pragma once
#include "render/quality/ValueRecorder.h"

namespace SlgGame {

// Switches the gyroscope: it is as the latest wish says that still stands.
class GyroManager {
 public:
  static GyroManager& Instance();

  Action<bool> OnEnableChanged;

  bool Support() const;
  // Gives the number to take the wish back by; -1 without a gyroscope.
  int SetEnable(bool enable);
  void ResetEnable(int& index);  // becomes -1

 private:
  void Switch();

  ValueRecorder<bool> _EnableRecorder;
};

}  // namespace SlgGame
