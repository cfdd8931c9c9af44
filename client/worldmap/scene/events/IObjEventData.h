#pragma once
#include <cstdint>

#include "util/pools/SimpleObjectPool.h"

namespace Velkin::BigSceneFx {
class Content;
}

namespace SlgGame {

class IContentEventInterface;

// One thing that happened to a map object. Its raiser takes it from its pool, fills it, hands it round and gives it back.
class IObjEventData {
 public:
  virtual ~IObjEventData() = default;

  virtual void Clear() = 0;
  virtual int32_t EventId() const = 0;
  // On the content's event interface, where it has one.
  virtual void Execute(Velkin::BigSceneFx::Content& content);
  virtual void Execute(IContentEventInterface& evtImpl) {}

  static int32_t AllocEventId();
};

// What all classes of events do alike. T is the class itself.
template <class T>
class PooledEvent : public IObjEventData {
 public:
  static T* Get() { return ::Utils::SimpleObjectPool<T>::Inst().CreateObject(); }
  void Release() {
    Clear();
    ::Utils::SimpleObjectPool<T>::Inst().Release(static_cast<T*>(this));
  }
  void Clear() override {}

  // In the order in which the classes are first asked: it means nothing outside this run.
  static int32_t SEventId() {
    static const int32_t id = AllocEventId();
    return id;
  }
  int32_t EventId() const override { return SEventId(); }
};

}  // namespace SlgGame
