#pragma once
#include <mutex>
#include <type_traits>
#include <vector>

#include "host/base/Format.h"
#include "host/base/Log.h"
#include "host/base/Type.h"
#include "util/pools/AllObjectPool.h"

namespace Utils {

// Objects of one class that all threads take and give back; each comes out as its last user left it. A pool never
// destroys what is in use, not even when it is cleared. Give back only what came from here.
template <class T>
class SimpleObjectPool final : public IObjectPool {
 public:
  static SimpleObjectPool& Inst() {
    static SimpleObjectPool* pool = new SimpleObjectPool;
    return *pool;
  }

  // Makes `reserve` objects now, and `inc` whenever none is left; with an `inc` below 1 no more.
  void Reserve(int reserve, int inc) {
    std::unique_lock hold(lock_);
    inc_ = inc;
    Inc(reserve, hold);
  }

  // The one given back last; none when the pool may not grow.
  T* CreateObject() {
    std::unique_lock hold(lock_);
    while (!idle_ && inc_ >= 1) Inc(inc_, hold);
    Slot* slot = idle_;
    if (!slot) return nullptr;
    idle_ = slot->next;
    slot->idle = false;
    --free_;
    ++created_;
    return &slot->object;
  }

  void Release(T* object) {
    if (!object) return;
    auto* slot = reinterpret_cast<Slot*>(object);
    std::unique_lock hold(lock_);
    if (slot->idle) {
      hold.unlock();
      host::Console::Write(host::LogType::Error, "Released twice: an object of " + host::FullName(typeid(T)), host::StackText());
      return;
    }
    Push(slot);
    ++released_;
  }

  void Clear() override {
    std::lock_guard hold(lock_);
    created_ = released_ = free_ = 0;
    all_.clear();
    while (Slot* slot = idle_) {
      idle_ = slot->next;
      delete slot;
    }
  }

  void GetStatus(ObjectPoolStatus& status, bool clear) {
    std::lock_guard hold(lock_);
    status.mCreate = created_;
    status.mRelease = released_;
    status.mCSubR = created_ - released_;
    status.mKeep += status.mCSubR;
    status.mFree = free_;
    status.mAll = int(all_.size());
    if (clear) created_ = released_ = 0;
  }

 private:
  struct Slot {
    T object{};  // first, so that its address is the slot's
    Slot* next = nullptr;
    bool idle = false;
  };

  SimpleObjectPool() { AllObjectPool::Register(this); }

  void Push(Slot* slot) {
    slot->next = idle_;
    slot->idle = true;
    idle_ = slot;
    ++free_;
  }
  void Inc(int size, std::unique_lock<std::mutex>& hold) {
    if (size < 1) return;
    for (int i = 0; i < size; ++i) {
      all_.push_back(new Slot);
      Push(all_.back());
    }
    if (size_t count = all_.size(); count % 100 == 0) {
      hold.unlock();  // those who listen to the log may use pools
      host::Console::Write(host::LogType::Log, Format("Inc. Pool Size: {0}  Type:{1}", count, host::ShortName(typeid(T))));
      hold.lock();
    }
  }

  std::mutex lock_;
  Slot* idle_ = nullptr;
  std::vector<Slot*> all_;  // made since the last Clear
  int inc_ = 10, free_ = 0, created_ = 0, released_ = 0;
};

}  // namespace Utils
