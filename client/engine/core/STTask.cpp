#include "engine/core/STTask.h"

namespace Velkin::Tasks::detail {

void ThrowCompleted() { throw std::logic_error("TaskT_TransitionToFinal_AlreadyCompleted"); }

bool IsCancellation(const std::exception_ptr& exception) {
  try {
    std::rethrow_exception(exception);
  } catch (const OperationCanceled&) {
    return true;
  } catch (...) {
    return false;
  }
}

void Completion::Check() const {
  if (exception) std::rethrow_exception(exception);
  if (state == AwaiterStatus::Canceled) throw OperationCanceled();
  if (state == AwaiterStatus::Pending)
    throw std::logic_error("STTask does not allow call GetResult directly when task not completed. Please use 'await'.");
}

void Completion::Wait(Continuation continuation, bool several) {
  if (abandoned_ && state == AwaiterStatus::Pending) return;
  // Displaced routines end last: one may complete this source as it goes.
  decltype(waiting_) displaced;
  if (!several) displaced.swap(waiting_);
  std::erase(waiting_, continuation);
  waiting_.push_back(std::move(continuation));
  if (state != AwaiterStatus::Pending) Run();
}

void Completion::Abandon() {
  abandoned_ = true;
  auto waiting = std::move(waiting_);
}

// Each waiter gets its turn, also behind one that throws; the first exception then goes on to the caller.
void Completion::Run() {
  auto waiting = std::move(waiting_);
  waiting_.clear();
  std::exception_ptr first;
  for (Continuation& continuation : waiting) {
    try {
      continuation();
    } catch (...) {
      if (!first) first = std::current_exception();
    }
  }
  if (first) std::rethrow_exception(first);
}

}  // namespace Velkin::Tasks::detail
