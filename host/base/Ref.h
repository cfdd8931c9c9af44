#pragma once
// Checked references. Once a thing is destroyed its Refs read as empty, yet keep their identity as map keys.
#include <atomic>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <type_traits>

namespace host {

// Says whether one thing still lives. Slots are reused and never freed, so asking is safe at any time.
struct LifeSlot {
  std::atomic<uint32_t> age{0};
  uint32_t index = 0;
};

struct LifeToken {
  const LifeSlot* slot = nullptr;
  uint32_t age = 0;

  bool Alive() const { return slot && slot->age.load(std::memory_order_relaxed) == age; }
  // Unique for the whole run, also after the thing is gone; 0 for none.
  uint64_t Id() const { return slot ? uint64_t(age) << 32 | (slot->index + 1) : 0; }
  bool operator==(const LifeToken&) const = default;
};

// Base of everything that a Ref can watch. Copies are things of their own.
class Tracked {
 public:
  Tracked();
  Tracked(const Tracked&) : Tracked() {}
  Tracked& operator=(const Tracked&) { return *this; }

  const LifeToken& Life() const { return life_; }
  bool Alive() const { return life_.Alive(); }

 protected:
  ~Tracked() { Expire(); }
  // From now on every Ref reads as empty, though the memory may live on.
  void Expire();

 private:
  LifeToken life_;
};

template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* thing) {
    if (thing) {
      life_ = thing->Life();
      thing_ = thing;
    }
  }
  template <class U>
    requires std::is_convertible_v<U*, T*>
  Ref(const Ref<U>& other) : life_(other.Life()), thing_(other.Raw()) {}

  T* get() const { return life_.Alive() ? thing_ : nullptr; }
  T* operator->() const { return get(); }
  T& operator*() const { return *get(); }
  operator T*() const { return get(); }
  explicit operator bool() const { return life_.Alive(); }

  // True once it pointed at something, also after that is gone.
  bool Assigned() const { return life_.slot != nullptr; }
  const LifeToken& Life() const { return life_; }
  uint64_t Id() const { return life_.Id(); }
  T* Raw() const { return thing_; }

  // Identity, not liveness: a key finds its entry after the thing is gone.
  template <class U>
  bool Same(const Ref<U>& other) const {
    return life_ == other.Life();
  }

 private:
  LifeToken life_;
  T* thing_ = nullptr;
};

// For maps and sets that are keyed by Ref.
struct RefHash {
  template <class T>
  size_t operator()(const Ref<T>& ref) const {
    return std::hash<uint64_t>()(ref.Id());
  }
};
struct RefSame {
  template <class T>
  bool operator()(const Ref<T>& a, const Ref<T>& b) const {
    return a.Same(b);
  }
};

}  // namespace host

using host::Ref;
