#pragma once
#include <deque>
#include <typeinfo>
#include <unordered_map>

#include "host/base/Math.h"
#include "host/base/Ref.h"
#include "host/objects/Component.h"

namespace Utils {

// Copies of scene templates that wait, inactive, for their next use instead of being destroyed. A template or copy is
// named by one of its components. Main thread.
class PrefabPool {
 public:
  using Component = host::Component;
  static PrefabPool& Inst();
  static PrefabPool& inst() { return Inst(); }

  // At the top of the scene. The copy that waited longest, or a new one.
  template <class T>
  T* Spawn(T* prefab, const host::Vec3& position = host::Vec3(0), const host::Quat& rotation = host::Quat(1, 0, 0, 0)) {
    auto* copy = dynamic_cast<T*>(SpawnAny(prefab, position, rotation));
    if (!copy) throw std::bad_cast();
    return copy;
  }
  // What didn't come from here is destroyed; a copy that waits already is left alone, and that is logged.
  void Recycle(Component* copy);
  int Count(const Component* prefab) const;  // that wait
  std::deque<host::Ref<Component>>& getObjectsByPrefab(Component* prefab) { return waiting_[prefab]; }
  // Forgets everything; the copies stay in the scene.
  void Clear();

 private:
  template <class V>
  using Map = std::unordered_map<host::Ref<Component>, V, host::RefHash, host::RefSame>;
  Component* SpawnAny(Component* prefab, const host::Vec3& position, const host::Quat& rotation);

  Map<std::deque<host::Ref<Component>>> waiting_;  // by template
  Map<host::Ref<Component>> out_;                  // the template of each copy in use
};

class PrefabPoolHelper {
 public:
  template <class T>
  static T* Spawn(T* prefab, const host::Vec3& position = host::Vec3(0), const host::Quat& rotation = host::Quat(1, 0, 0, 0)) {
    return PrefabPool::Inst().Spawn(prefab, position, rotation);
  }
  static void Recycle(host::Component* copy) { PrefabPool::Inst().Recycle(copy); }
  static int Count(const host::Component* prefab) { return PrefabPool::Inst().Count(prefab); }
};

}  // namespace Utils
