#pragma once
#include <memory>
#include <utility>
#include <vector>

namespace Assets::AOTAssembly::Game::Link {

// Whoever hears an event may drop the level that tells of it. What is dropped while one of these is on the stack stays
// in memory until the outermost of them is gone.
class RunningCall {
 public:
  RunningCall() { ++depth_; }
  ~RunningCall() {
    if (--depth_ == 0) std::exchange(dropped_, {}).clear();
  }
  RunningCall(const RunningCall&) = delete;

  static void Drop(std::shared_ptr<void> thing) {
    if (depth_ > 0) dropped_.push_back(std::move(thing));
  }

 private:
  // Servers may play several levels at once, each on a thread of its own.
  static inline thread_local int depth_ = 0;
  static inline thread_local std::vector<std::shared_ptr<void>> dropped_;
};

}  // namespace Assets::AOTAssembly::Game::Link
