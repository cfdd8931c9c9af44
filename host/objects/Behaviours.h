#pragma once
// The components that the frame loop calls, and the routines they started. Used by the host alone.
#include "host/objects/Component.h"

namespace host {

class Behaviours {
 public:
  static void Add(Component* component);
  static void Remove(Component* component);

  static void RunStarts();
  static void Run(Pass pass);

  static RoutineHandle Start(Component* owner, Routine::Handle routine);
  static void Stop(RoutineHandle handle);
  static void StopAll(const Component* owner);
  static void StopAll(const GameObject* object);
  static void RunRoutines(bool endOfFrame);
};

}  // namespace host
