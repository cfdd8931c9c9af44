/*
 * Runs a function as the Prepare step of a load request and reports its end through a task. An
 * exception is kept in the request and handed to the task by the callback given to Then.
 */
#include "resources/InBackground.h"

#include "host/assets/LoadRequest.h"

namespace Velkin::Resources {
namespace {

class Work : public host::LoadRequest {
 public:
  explicit Work(std::function<void()> work) : work_(std::move(work)) {}
  using LoadRequest::Begin;
  std::exception_ptr fault;

 private:
  void Prepare() override {
    try {
      work_();
    } catch (...) {
      // Kept here because an exception must not leave the worker; the callback below reads it once
      // the request has ended.
      fault = std::current_exception();
    }
  }
  // Nothing is left to build: the work stores its own results.
  void Build() override {}
  std::function<void()> work_;
};

STTask<> Begin(std::function<void()> work, int priority, bool foreign) {
  auto request = std::make_shared<Work>(std::move(work));
  auto ended = std::make_shared<STTaskCompletionSource<>>();
  // Taken before the callback moves the source away.
  auto task = ended->Task();
  request->Begin(priority, foreign);
  // Who waits must not hold the request, which holds them: they go with it when the game ends first.
  request->Then([ended = std::move(ended), work = request.get()] {
    if (work->fault) ended->SetException(work->fault);
    else ended->SetResult();
  });
  return task;
}

}  // namespace

STTask<> InBackground(std::function<void()> work, int priority) { return Begin(std::move(work), priority, false); }
STTask<> InBackgroundForeign(std::function<void()> work) { return Begin(std::move(work), 0, true); }

}  // namespace Velkin::Resources
