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
      fault = std::current_exception();
    }
  }
  void Build() override {}
  std::function<void()> work_;
};

}  // namespace

STTask<> InBackground(std::function<void()> work, int priority) {
  auto request = std::make_shared<Work>(std::move(work));
  auto ended = std::make_shared<STTaskCompletionSource<>>();
  auto task = ended->Task();
  request->Begin(priority);
  request->Then([ended = std::move(ended)] { ended->SetResult(); });
  co_await task;
  if (request->fault) std::rethrow_exception(request->fault);
}

}  // namespace Velkin::Resources
