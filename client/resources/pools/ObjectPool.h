#pragma once
#include <typeinfo>

#include "resources/pools/ObjectPoolBase.h"

namespace Dorrel {

// A plain object with the class that it really has, for those who know that only at run time.
struct AnyObject {
  template <class T>
  AnyObject(std::shared_ptr<T> thing) : object(thing), type(&typeid(T)) {
    if constexpr (std::is_polymorphic_v<T>)
      if (T* whole = thing.get()) {
        object = {thing, dynamic_cast<void*>(whole)};
        type = &typeid(*whole);
      }
  }
  // Throws unless that is the very class.
  template <class T>
  std::shared_ptr<T> As() const {
    if (*type != typeid(T)) throw std::bad_cast();
    return std::static_pointer_cast<T>(object);
  }

  std::shared_ptr<void> object;
  const std::type_info* type;
};

class AnyObjectPool : public ObjectPoolBase<void> {
 public:
  virtual const std::type_info& Key() const = 0;
  virtual AnyObject GetPoolObject() = 0;
  virtual void PutPoolOject(const AnyObject& element) = 0;
};

// Plain objects that are used again and again. An object that is out belongs to whoever took it.
template <class T>
class ObjectPool : public AnyObjectPool {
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
    free_.Expect(element);
    PoolUtility::SafeInvoke(onRelease_, element.get());
    free_.Add(std::move(element));
  }

  const std::type_info& Key() const override { return typeid(T); }
  AnyObject GetPoolObject() override { return Get(); }
  void PutPoolOject(const AnyObject& element) override { Put(element.As<T>()); }
  int CountInactive() const override { return free_.Count(); }
  void ReleasePool() override {
    for (; free_.Count(); --CountCreate) free_.Take();
  }

 private:
  FreeList<std::shared_ptr<T>> free_;
  const Callback onNew_, onGet_, onRelease_;
};

}  // namespace Dorrel
