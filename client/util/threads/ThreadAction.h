#pragma once
#include <deque>
#include <mutex>
#include <optional>
#include <unordered_set>
#include <vector>

#include "host/base/Action.h"

// Handlers that any thread may add and take out, and one thread runs. No lock is held while they run. One that destroys
// what runs it, as when a player leaves the chat, ends the call.
namespace Tessaly::Utils::ThreadAction {

// A queue in which each waits once: one that is added twice before its turn has one turn. T is a Func.
template <class T>
class OnceDelegate : public host::Tracked {
 public:
  OnceDelegate& Add(T handler) {
    if (handler == nullptr) return *this;
    std::lock_guard hold(lock_);
    if (pending_.insert(handler).second) queue_.push_back(std::move(handler));
    return *this;
  }
  OnceDelegate& Remove(const T& handler) {
    std::lock_guard hold(lock_);
    pending_.erase(handler);
    return *this;
  }

 protected:
  // None when the queue is empty.
  std::optional<T> Next() {
    for (;;) {
      std::unique_lock hold(lock_);
      if (queue_.empty()) return {};
      T handler = std::move(queue_.front());
      queue_.pop_front();
      bool wanted = pending_.erase(handler) > 0;
      hold.unlock();
      if (wanted) return handler;
    }
  }

 private:
  struct Hash {
    size_t operator()(const T& handler) const { return handler.Hash(); }
  };
  std::mutex lock_;
  std::unordered_set<T, Hash> pending_;
  std::deque<T> queue_;  // those that are no longer pending are skipped
};

// Each runs once, in order. What is added while they run runs too.
class OnceAction : public OnceDelegate<Func<void>> {
 public:
  // An exception of one ends the call; the next call goes on behind it.
  void Invoke() {
    const host::LifeToken life = Life();
    while (auto action = life.Alive() ? Next() : std::nullopt)
      if (*action) (*action)();
  }
};

// A list in which each stands once, until it is taken out. T is a Func.
template <class T>
class PersistDelegate : public host::Tracked {
 public:
  PersistDelegate& Add(T handler) {
    std::vector<T> before;  // ends after the lock, as what a handler holds may call back when it goes
    std::lock_guard hold(lock_);
    if (handler == nullptr || std::ranges::find(handlers_, handler) != handlers_.end()) return *this;
    if (next_ == 0 && handlers_.size() == handlers_.capacity()) {
      before = handlers_;
      std::erase(handlers_, nullptr);  // those whose objects are gone
    }
    // One that registers itself anew whenever it is called has had its turn.
    const bool isDone = std::erase(done_, handler) > 0;
    handlers_.insert(isDone ? handlers_.begin() + std::ptrdiff_t(next_++) : handlers_.end(), std::move(handler));
    return *this;
  }
  PersistDelegate& Remove(const T& handler) {
    std::lock_guard hold(lock_);
    auto found = std::ranges::find(handlers_, handler);
    if (found == handlers_.end()) return *this;
    if (size_t(found - handlers_.begin()) < next_) {
      --next_;
      done_.push_back(*found);
    }
    handlers_.erase(found);
    return *this;
  }

 protected:
  // None at the end of a pass; then the next one begins.
  std::optional<T> Next() {
    std::lock_guard hold(lock_);
    if (next_ < handlers_.size()) return handlers_[next_++];
    next_ = 0;
    done_.clear();
    return {};
  }

 private:
  std::mutex lock_;
  std::vector<T> handlers_;
  size_t next_ = 0;
  std::vector<T> done_;  // taken out after their turn in this pass
};

// All run on every call, in order. What is added meanwhile runs in the same call.
template <class... Args>
class PersistAction : public PersistDelegate<Func<void, Args...>> {
 public:
  // An exception of one ends the call; the next call runs only those behind it.
  void Invoke(Args... args) {
    const host::LifeToken life = this->Life();
    while (auto handler = life.Alive() ? this->Next() : std::nullopt)
      if (*handler) (*handler)(args...);
  }
};

}  // namespace Tessaly::Utils::ThreadAction
