#pragma once
#include "net/side/NetBase.h"
#include "util/threads/ThreadHandler.h"

namespace Tessaly::Net {

// Carries the state of the side-service connection to the main thread.
class NetHandler : public Utils::ThreadHandler {
 public:
  Utils::ThreadAction::PersistAction<NetState> OnStateChangedHandler;

  void OnStateChanged(NetState state) {
    Post({this, [this, state] { OnStateChangedHandler.Invoke(state); }});
  }
};

}  // namespace Tessaly::Net
