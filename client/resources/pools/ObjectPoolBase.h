#pragma once
#include <algorithm>
#include <cstdint>
#include <memory>
#include <unordered_set>
#include <vector>

#include "engine/core/Blocks.h"
#include "host/base/Action.h"
#include "host/base/Log.h"

namespace host {
class Transform;
}

namespace Dorrel {

struct PoolUtility {
  // Calls back, if there is somebody. What goes wrong there is logged, and the pool goes on.
  template <class Callback, class... Args>
  static void SafeInvoke(const Callback& callback, const Args&... args) {
    try {
      if (callback) callback(args...);
    } catch (...) {
      host::Console::Write(host::LogType::Error, host::ExceptionText());
    }
  }
};

// What lies in a pool. The last thing that came back goes out first.
template <class Thing>  // std::shared_ptr<T> or Ref<T>
class FreeList {
 public:
  int Count() const { return int(things_.size()); }
  void Reserve(int capacity) { things_.reserve(size_t(std::max(capacity, 0))); }
  // A thing that lies here already is left alone, and that is logged.
  bool Has(const Thing& thing) const { return ids_.contains(Id(thing)); }
  bool Refuses(const Thing& thing) const {
    if (Has(thing))
      host::Console::Write(host::LogType::Error, "Internal error. Trying to destroy object that is already released to pool.");
    return Has(thing);
  }
  // It is on its way: whoever gives it back once more, while it is told or hidden, does so twice.
  void Expect(const Thing& thing) { ids_.insert(Id(thing)); }
  void Forget(const Thing& thing) { ids_.erase(Id(thing)); }
  void Add(Thing thing) {
    ids_.insert(Id(thing));
    things_.push_back(std::move(thing));
  }
  Thing Take() {
    Thing thing = std::move(things_.back());
    things_.pop_back();
    ids_.erase(Id(thing));
    return thing;
  }

 private:
  static uint64_t Id(const Thing& thing) {
    if constexpr (requires { thing.Id(); }) return thing.Id();
    else return uint64_t(uintptr_t(thing.get()));
  }
  std::vector<Thing> things_;
  std::unordered_set<uint64_t, std::hash<uint64_t>, std::equal_to<>, Velkin::Tasks::BlockAllocator<uint64_t>> ids_;
};

// Base of pools of things that are at least an `Any`.
template <class Any>
class ObjectPoolBase : public host::Tracked {
 public:
  virtual ~ObjectPoolBase() = default;

  // Everything that the pool makes, after its own callback. For registries and groups.
  Action<Any*> internalActionOnNew;

  int CountCreate = 0;  // made and not yet dropped
  virtual int CountInactive() const = 0;
  virtual int CountActive() const { return CountCreate - CountInactive(); }
  virtual bool IsPoolNotUsed() const { return CountActive() == 0; }
  // Drops what is free. What is out may come back.
  virtual void ReleasePool() = 0;
  virtual void SetPoolRoot(host::Transform* /*rootTr*/) {}  // for pools that park their things in the scene
  void SafeInvokeInternalActionOnNew(Any* element) { PoolUtility::SafeInvoke(internalActionOnNew, element); }

 protected:
  template <class Callback, class T>
  void TellOfNew(const Callback& own, T* thing) {
    ++CountCreate;
    PoolUtility::SafeInvoke(own, thing);
    SafeInvokeInternalActionOnNew(thing);
  }
};

}  // namespace Dorrel
