/*
 * Runs queued actions once each, in order and outside the lock. queue_ gives an entry its place
 * and pending_ says whether it still counts, so Remove needn't search the queue.
 */
#include "util/threads/ThreadAction.h"

namespace Tessaly::Utils::ThreadAction {

OnceAction& OnceAction::Add(Func<void> action) {
  if (action == nullptr) return *this;
  std::lock_guard hold(lock_);
  if (pending_.insert(action).second) queue_.push_back(std::move(action));
  return *this;
}

OnceAction& OnceAction::Remove(const Func<void>& action) {
  std::lock_guard hold(lock_);
  pending_.erase(action);
  return *this;
}

void OnceAction::Invoke() {
  for (;;) {
    std::unique_lock hold(lock_);
    if (queue_.empty()) return;
    Func<void> action = std::move(queue_.front());
    queue_.pop_front();
    // After Add, Remove and Add there are two entries; the first takes the mark and the second is
    // skipped.
    bool wanted = pending_.erase(action) > 0;
    hold.unlock();
    if (wanted && action) action();
  }
}

}  // namespace Tessaly::Utils::ThreadAction
