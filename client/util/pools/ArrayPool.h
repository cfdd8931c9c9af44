#pragma once
#include <array>
#include <bit>
#include <mutex>
#include <stdexcept>
#include <vector>

namespace Utils {

// Arrays that are used again, one pool an element type, for all threads. They are never wiped: a reused one holds what
// its last user left.
template <class T>
class ArrayPool {
 public:
  using Array = std::vector<T>;
  static constexpr int MaximumExactArrayLength = 256;

  // The next power of two.
  static Array Claim(int minimumLength) {
    if (minimumLength < 1) return {};
    if (minimumLength > 1 << 29) throw std::invalid_argument("Too high minimum length");
    auto length = std::bit_ceil(unsigned(minimumLength));
    return Take(ThePools().powers[size_t(std::countr_zero(length))], length);
  }
  static Array ClaimWithExactLength(int length) {
    if (length <= 0) return {};
    if (std::has_single_bit(unsigned(length))) return Claim(length);
    if (length > MaximumExactArrayLength) return Array(size_t(length));
    return Take(ThePools().exact[size_t(length)], unsigned(length));
  }

  // Takes the array away from the caller. Odd lengths must be allowed, and are kept only when they are small.
  static void Release(Array& array, bool allowNonPowerOfTwo = false) {
    size_t length = array.size();
    if (length && !std::has_single_bit(length) && !allowNonPowerOfTwo) throw std::invalid_argument("Length is not a power of 2");
    Array back = std::move(array);
    if (length == 0) return;
    Pools& pools = ThePools();
    std::lock_guard hold(pools.lock);
    if (std::has_single_bit(length)) {
      if (auto power = size_t(std::countr_zero(length)); power < pools.powers.size())
        pools.powers[power].push_back(std::move(back));
    } else if (length <= size_t(MaximumExactArrayLength)) {
      pools.exact[length].push_back(std::move(back));
    }
  }
  static void Release(Array&& array, bool allowNonPowerOfTwo = false) { Release(array, allowNonPowerOfTwo); }

 private:
  using Stack = std::vector<Array>;
  struct Pools {
    std::mutex lock;
    std::array<Stack, 30> powers;
    std::array<Stack, MaximumExactArrayLength + 1> exact;
  };
  static Pools& ThePools() {
    static Pools* pools = new Pools;
    return *pools;
  }
  static Array Take(Stack& stack, unsigned length) {
    {
      std::lock_guard hold(ThePools().lock);
      if (!stack.empty()) {
        Array array = std::move(stack.back());
        stack.pop_back();
        return array;
      }
    }
    return Array(length);
  }
};

}  // namespace Utils
