#pragma once
#include <deque>
#include <mutex>
#include <unordered_set>
#include <vector>

#include "host/base/Action.h"

// Handlers that any thread may add and take out, and one thread runs. No lock is held while they run.
namespace Tessaly::Utils::ThreadAction {

// Each runs once, in order. What is added while they run runs too; one that is added twice before its turn runs once.
class OnceAction {
 public:
  OnceAction& Add(Func<void> action);
  OnceAction& Remove(const Func<void>& action);
  // An exception of one ends the call; the next call goes on behind it.
  void Invoke();

 private:
  struct Hash {
    size_t operator()(const Func<void>& action) const { return action.Hash(); }
  };
  std::mutex lock_;
  std::unordered_set<Func<void>, Hash> pending_;
  std::deque<Func<void>> queue_;  // those that are no longer pending are skipped
};

// All run on every call, in order, until they are taken out. What is added meanwhile runs in the same call.
template <class... Args>
class PersistAction {
 public:
  using Handler = Func<void, Args...>;

  PersistAction& Add(Handler handler) {
    std::lock_guard hold(lock_);
    if (handler != nullptr && std::ranges::find(handlers_, handler) == handlers_.end()) handlers_.push_back(std::move(handler));
    return *this;
  }
  PersistAction& Remove(const Handler& handler) {
    std::lock_guard hold(lock_);
    auto found = std::ranges::find(handlers_, handler);
    if (found == handlers_.end()) return *this;
    if (size_t(found - handlers_.begin()) < next_) --next_;
    handlers_.erase(found);
    return *this;
  }
  // An exception of one ends the call; the next call runs only those behind it.
  void Invoke(Args... args) {
    for (;;) {
      std::unique_lock hold(lock_);
      if (next_ >= handlers_.size()) {
        next_ = 0;
        return;
      }
      Handler handler = handlers_[next_++];
      hold.unlock();
      if (handler) handler(args...);
    }
  }

 private:
  std::mutex lock_;
  std::vector<Handler> handlers_;
  size_t next_ = 0;
};

}  // namespace Tessaly::Utils::ThreadAction
