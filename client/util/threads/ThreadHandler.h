#pragma once
#include "host/base/Ref.h"
#include "util/threads/ThreadAction.h"

namespace Tessaly::Utils {

// Work that any thread posts and the main thread runs, each frame while a MainThreadBehaviour knows the handler.
// The hubs of connections and chat derive from it: their threads post the raising of an event, so that all listeners
// run on the main thread.
class ThreadHandler : public host::Tracked {
 public:
  virtual ~ThreadHandler() = default;
  void Post(Func<void> act) { action_.Add(std::move(act)); }
  void Update() { action_.Invoke(); }

 private:
  ThreadAction::OnceAction action_;
};

}  // namespace Tessaly::Utils
