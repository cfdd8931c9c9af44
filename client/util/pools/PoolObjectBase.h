#pragma once
#include <atomic>
#include <cstdint>
#include <string>
#include <vector>

#include "host/base/Action.h"
#include "host/base/Type.h"

namespace Utils {

template <class T = void>
class ObjectPool;

// Where a pooled object was taken or given back, for the hunt after leaks.
struct PoolObjectTrace {
  enum class EOp { Create, Release };
  static inline std::atomic<int> MaxTrace = 10;  // kept for each object

  PoolObjectTrace(std::string typeName, EOp op);
  std::string ToString() const;
  void ShowTrace(const Func<void, const std::string&>& output) const;

  EOp mOp;
  std::string typeName;
  int64_t mActTime;
  std::string mTrace;  // the call stack
  std::string threadName;
  int64_t mFrame;
};

// What ObjectPool hands out.
class PoolObjectBase {
  DESCRIBE_AS("Utils.PoolObjectBase", PoolObjectBase)

 public:
  PoolObjectBase() = default;
  PoolObjectBase(const PoolObjectBase&) = delete;
  PoolObjectBase& operator=(const PoolObjectBase&) = delete;
  virtual ~PoolObjectBase() = default;

  virtual void OnNewObject() {}  // once
  virtual void OnAllocate() {}   // each time it is handed out
  virtual void Reset() {}        // each time it is given back, before others can have it

  // For objects of a pool that is made by type, as ObjectPoolManager's are.
  void ReturnToPool();

  void AddTrace(PoolObjectTrace::EOp op);
  std::string GetTrace() const;                                        // oldest first
  void ShowTrace(const Func<void, const std::string&>& output) const;  // newest first

  int64_t mTraceID = 0;  // counts from 1 in each pool
  std::string typeName;
  int64_t mAllocTime = 0;
  bool mIsInUse = false;
  ObjectPool<>* mPool = nullptr;

 private:
  std::vector<PoolObjectTrace> trace_;
};

}  // namespace Utils
