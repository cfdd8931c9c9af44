#pragma once
#include <atomic>
#include <string>

#include "util/pools/ObjectPool.h"
#include "util/threads/FlipList.h"

namespace Utils {

// One pool for each class of plain objects that is made by type, for all threads.
class ObjectPoolManager {
 public:
  // Records who takes objects and gives them back.
  static std::atomic<bool> IsTrace;
  // Pools report here from any thread; Run logs it.
  static FlipList<std::string> mError;

  // None when there is no such pool and none is to be made.
  static ObjectPool<>* GetPool(const Type& type, bool create);
  static ObjectPool<>* InitPool(const Type& type, int reserve, int inc);
  // For a pool class of its own; when the element type has a pool already, that one stays.
  template <class P>
  static ObjectPool<>* InitPool(int reserve, int inc) {
    return Add(std::make_unique<P>(), reserve, inc);
  }

  static PoolObjectBase* CreateObject(const Type& type) { return GetPool(type, true)->CreateObject(); }
  template <class T>
  static T* CreateObject() {
    return dynamic_cast<T*>(CreateObject(TypeOf<T>()));
  }
  static void ReleaseObject(PoolObjectBase* object) { object->ReturnToPool(); }

  static void Run() { ShowError(); }  // once a frame, on the main thread
  static void ShowError();
  static void PrintUsed(const Func<void, const std::string&>& output);
  // Appends to "ObjectPoolTrace [hh_mm_ss].txt" in the working directory.
  static void PrintUsed(bool trace = false);
  static int GetPoolSize();  // objects of all pools, in use or not

 private:
  static ObjectPool<>* Add(std::unique_ptr<ObjectPool<>> pool, int reserve, int inc);
};

}  // namespace Utils
