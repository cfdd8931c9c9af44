#pragma once
#include <deque>
#include <vector>

#include "host/base/Action.h"
#include "host/base/Math.h"

struct AIOnTimeParam {
  float Time = 0;  // seconds into the stop
  Action<> CallBack;
};

// One errand of a HomeAIAgent: it walks the path, and stops at its end for a while. Each callback fires once until Clear,
// and may itself clear the record and set the next errand.
struct MoveComponent {
  void Clear() { *this = {}; }
  void AddOnTimeAction(float time, Action<> callBack) { OnTimeCalls.push_back({time, std::move(callBack)}); }
  // The first, if it is due and the agent has arrived.
  void PerformOnTimeAction(float curTime);
  bool HasPaths() const { return !Paths.empty(); }
  bool HasOnTimeCalls() const { return !OnTimeCalls.empty(); }

  static void InvokeCallBack(bool& isCalled, const Action<>& action);
  void InvokeInRange() { InvokeCallBack(IsOnInRangeCalled, OnInRange); }
  void InvokeComplete() { InvokeCallBack(IsOnCompleteCalled, OnComplete); }
  void InvokePerform() { InvokeCallBack(IsOnPerformCalled, OnPerform); }
  void InvokeMove() { InvokeCallBack(IsOnMoveCalled, OnMove); }

  int32_t PathIndex = 0;       // of the point that it heads for
  float PerformStartTime = 0;  // real time; 0 before the stop
  float Speed = 0;
  float Duration = 0;  // of the stop
  bool IsInRange = false;
  bool IsOnInRangeCalled = false, IsOnCompleteCalled = false, IsOnPerformCalled = false, IsOnMoveCalled = false;
  Action<> OnInRange, OnComplete, OnPerform, OnMove;
  std::vector<host::Vec3> Paths;
  std::deque<AIOnTimeParam> OnTimeCalls;
};
