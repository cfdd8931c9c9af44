#pragma once
#include <atomic>
#include <memory>

namespace Utils {

// Counts what several hold together, in bytes. Any thread.
class Loans {
 public:
  // Given back with the last copy of the result.
  std::shared_ptr<void> Take(size_t bytes) {
    *taken_ += bytes;
    return {nullptr, [taken = taken_, bytes](void*) { *taken -= bytes; }};
  }
  size_t Taken() const { return *taken_; }

 private:
  const std::shared_ptr<std::atomic<size_t>> taken_ = std::make_shared<std::atomic<size_t>>(0);
};

}  // namespace Utils
