/*
 * Hands out copies of scene templates and takes them back, inactive, for later use. A copy is
 * either in out_, with its template, or in the waiting list of that template, and Spawn and
 * Recycle move it between the two. Clear drops both records, after which a copy counts as foreign.
 */
#include "util/pools/PrefabPool.h"

#include <algorithm>

#include "host/base/Log.h"
#include "host/objects/GameObject.h"

using namespace host;

namespace Utils {
namespace {

// The copy has the same components in the same order, but only until it wakes: then one may remove itself.
Component* NewCopy(Component* prefab, const Vec3& position, const Quat& rotation) {
  auto components = prefab->gameObject()->Components();
  auto place = std::find(components.begin(), components.end(), prefab) - components.begin();
  // Under an inactive parent the copy can't wake yet, so it can be placed first and the component
  // found by its index.
  GameObject* asleep = GameObject::Create("asleep");
  asleep->SetActive(false);
  Transform* copy = GameObject::Instantiate(prefab->gameObject(), asleep->transform())->transform();
  Ref<Component> found = copy->gameObject()->Components()[size_t(place)];
  copy->LocalPosition(position);
  copy->LocalRotation(rotation);
  // Leaving the parent wakes the copy, with its local position and rotation kept. It must be out
  // before the parent is destroyed.
  copy->Parent(nullptr, false);
  DestroyNow(asleep);
  return found;
}

}  // namespace

PrefabPool& PrefabPool::Inst() {
  static PrefabPool* pool = new PrefabPool;
  return *pool;
}

Component* PrefabPool::SpawnAny(Component* prefab, const Vec3& position, const Quat& rotation) {
  Component* copy = nullptr;
  auto& waiting = getObjectsByPrefab(prefab);
  while (!copy && !waiting.empty()) {  // some may have been destroyed meanwhile
    copy = waiting.front();
    waiting.pop_front();
  }
  if (copy) {
    copy->transform()->Parent(nullptr);
    copy->transform()->LocalPosition(position);
    copy->transform()->LocalRotation(rotation);
    copy->transform()->LocalScale(prefab->transform()->LocalScale());  // or it keeps that of its last parent
    // Comes last, so code that runs on activation sees the new place and scale.
    copy->gameObject()->SetActive(true);
  } else {
    copy = NewCopy(prefab, position, rotation);
  }
  out_[copy] = prefab;
  return copy;
}

void PrefabPool::Recycle(Component* copy) {
  if (!copy) return;
  auto found = out_.find(copy);
  if (found == out_.end()) {
    // Not in use: either it waits already, which is an error, or it is foreign and gets destroyed.
    for (auto& [prefab, waiting] : waiting_) {
      if (std::find(waiting.begin(), waiting.end(), copy) == waiting.end()) continue;
      Console::Write(LogType::Error, "[PrefabPool.Recycle] recycled twice: " + copy->Name());
      return;
    }
    Destroy(copy->gameObject());
    return;
  }
  // Noted as waiting before it is switched off, so code that runs on deactivation already finds it
  // here.
  waiting_[found->second].push_back(copy);
  out_.erase(found);
  copy->transform()->Parent(nullptr);
  copy->gameObject()->SetActive(false);
}

int PrefabPool::Count(const Component* prefab) const {
  // Uses find, as indexing would add an empty list for an unknown template.
  auto found = waiting_.find(const_cast<Component*>(prefab));
  return found == waiting_.end() ? 0 : int(found->second.size());
}

void PrefabPool::Clear() {
  waiting_.clear();
  out_.clear();
}

}  // namespace Utils
