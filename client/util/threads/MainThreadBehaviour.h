#pragma once
#include <vector>

#include "host/base/Action.h"
#include "host/objects/Component.h"

namespace Tessaly::Utils {
class ThreadHandler;
}

namespace Tessaly::Utils::Host {

// Runs the posted work of its handlers once a frame. While there is one, the Logger's lines reach the console.
class MainThreadBehaviour : public host::Component {
  DESCRIBE_AS("Tessaly.Utils.Host.MainThreadBehaviour", MainThreadBehaviour, Component)

 public:
  // During a run they count from the next frame on; the last call for a handler decides.
  void Register(ThreadHandler* handler) { Change(handler, true); }
  void Unregister(ThreadHandler* handler) { Change(handler, false); }

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Awake() override;
  void Update() override;
  void OnDestroy() override;

 private:
  struct Wish {
    Ref<ThreadHandler> handler;
    bool listed;
  };
  void Change(ThreadHandler* handler, bool listed);
  void Apply(const Wish& wish);

  std::vector<Ref<ThreadHandler>> handlers_;
  std::vector<Wish> wishes_;
  bool updating_ = false;
};

}  // namespace Tessaly::Utils::Host
