#include "army/home/MoveComponent.h"

void MoveComponent::PerformOnTimeAction(float curTime) {
  if (!HasOnTimeCalls() || !IsInRange || curTime < OnTimeCalls.front().Time) return;
  const Action<> callBack = std::move(OnTimeCalls.front().CallBack);
  OnTimeCalls.pop_front();
  callBack();
}

void MoveComponent::InvokeCallBack(bool& isCalled, const Action<>& action) {
  if (std::exchange(isCalled, true)) return;
  // A copy, since it may clear the record that holds it.
  const Action<> callBack = action;
  callBack();
}
