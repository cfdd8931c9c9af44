#pragma once
#include <mutex>

namespace Tessaly::Utils {

// A value that several threads read and write, of any kind.
template <class T>
class Atomic {
 public:
  explicit Atomic(T value = {}) : value_(std::move(value)) {}
  T Value() const {
    std::lock_guard hold(lock_);
    return value_;
  }
  void Value(T value) {
    std::lock_guard hold(lock_);
    value_ = std::move(value);
  }

 private:
  mutable std::mutex lock_;
  T value_;
};

}  // namespace Tessaly::Utils
