#pragma once
#include <memory>
#include <mutex>
#include <utility>

namespace Tessaly::Net {

// Ties callbacks to a client that other threads may still be about to call when it goes. They run one at a time.
class Link {
 public:
  // The callback, until Cut; from then on it does nothing and gives R().
  template <class R = void, class Callback>
  auto Tie(Callback callback) const {
    return [state = state_, callback](auto... args) mutable {
      std::lock_guard hold(state->lock);
      return state->cut ? R() : callback(args...);
    };
  }
  // Waits for the callback that is running. False where it was cut before.
  bool Cut() {
    std::lock_guard hold(state_->lock);
    return !std::exchange(state_->cut, true);
  }

 private:
  struct State {
    std::mutex lock;
    bool cut = false;
  };
  const std::shared_ptr<State> state_ = std::make_shared<State>();
};

}  // namespace Tessaly::Net
