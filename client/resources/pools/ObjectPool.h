#pragma once
#include "resources/pools/ObjectPoolBase.h"

namespace Dorrel {

// Plain objects that are used again and again. An object that is out belongs to whoever took it.
template <class T>
class ObjectPool : public ObjectPoolBase<void> {
 public:
  using Callback = Func<void, T*>;
  explicit ObjectPool(Callback actionOnNew = {}, Callback actionOnGet = {}, Callback actionOnRelease = {})
      : onNew_(std::move(actionOnNew)), onGet_(std::move(actionOnGet)), onRelease_(std::move(actionOnRelease)) {}

  std::shared_ptr<T> Get() {
    std::shared_ptr<T> element;
    if (free_.Count()) element = free_.Take();
    else TellOfNew(onNew_, (element = std::make_shared<T>()).get());
    PoolUtility::SafeInvoke(onGet_, element.get());
    return element;
  }
  void Put(std::shared_ptr<T> element) {
    if (!element || free_.Refuses(element)) return;
    PoolUtility::SafeInvoke(onRelease_, element.get());
    free_.Add(std::move(element));
  }

  int CountInactive() const override { return free_.Count(); }
  void ReleasePool() override {
    for (; free_.Count(); --CountCreate) free_.Take();
  }

 private:
  FreeList<std::shared_ptr<T>> free_;
  const Callback onNew_, onGet_, onRelease_;
};

}  // namespace Dorrel
