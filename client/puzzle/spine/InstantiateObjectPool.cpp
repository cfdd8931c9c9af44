/*
 * Lends instances by key and takes them back. LoadRes serves from the cache or loads, and Complete
 * offers the object to the callback and counts it as active if it was taken. FreeObj moves it back
 * to the cache, enforces both caps and notes keys with nothing out as useless. An instance holds
 * one reference to its template, so paths that drop a counted instance must also release that
 * reference.
 */
#include "puzzle/spine/InstantiateObjectPool.h"

#include "engine/core/D.h"
#include "game/LayerConst.h"
#include "resources/TheResources.h"

using host::GameObject;

namespace Chess::Utility {
namespace {

// Each instance keeps its template loaded.
void ReleaseTemplate(const std::string& key, int32_t instances) {
  // Asked anew each round, since a release may be the last one.
  auto* resources = Velkin::Resources::TheResources();
  while (instances-- > 0 && resources && resources->HasAsset(key)) resources->ReleaseAsset(key);
}

}  // namespace

void InstantiateObjectPool::LoadRes(const std::string& key, ObjectComplete fun) {
  // An empty key completes at once with no object.
  if (GameObject* kept = GetObj(key); kept || key.empty()) return Complete(key, kept, fun);
  auto loaded = [this, key, fun](const std::string& name, GameObject* object) {
    if (object) {
      object->Name(name);
      object->SetActive(true);
    } else {
      VlkGame::D::Error("load res failed." + key);
    }
    Complete(key, object, fun);
  };
  Velkin::Resources::TheResources()->Instantiate<GameObject>(key, {this, loaded});
}

void InstantiateObjectPool::Complete(const std::string& key, GameObject* object, const ObjectComplete& fun) {
  // Without a callback this is a preload: the object goes straight to the cache.
  if (!fun) return FreeObj(key, object);
  // Turns null if the callback destroys the object, which then isn't counted.
  Ref<GameObject> given = object;
  try {
    if (!fun(key, object) || !given) return;
  } catch (...) {
    return VlkGame::D::Error(host::ExceptionText());
  }
  if (IsBack(*given)) return;  // its taker is through with it already
  m_ActiveCounter.AddValue(key, given);
  std::erase(m_UselessList, key);
}

GameObject* InstantiateObjectPool::GetObj(const std::string& key) {
  RemoveDestroyed(m_CacheCounter, key);
  GameObject* object = m_CacheCounter.PopupValue(key);
  if (object) object->SetActive(true);
  return object;
}

void InstantiateObjectPool::FreeObj(const std::string& key, GameObject* gObj) {
  if (!gObj || IsBack(*gObj)) return;
  // Nothing is released here: after a restart the key may name another template.
  if (key.empty() || gObj->InstanceId() < firstId_) return host::Destroy(gObj);
  gObj->Name(key);
  gObj->SetActive(false);
  gObj->transform()->Parent(cacheRootTrans, false);
  gObj->Layer(SlgGame::LayerConst::Layer_Default);
  if (GetCacheCount(key) < cachePerObjectMaxCount()) {
    m_CacheCounter.AddValue(key, gObj);
  } else {
    host::Destroy(gObj);
    ReleaseTemplate(key, 1);
  }
  dequeue.remove(key);
  dequeue.push_front(key);
  // A copy, because DestroyCache removes this very entry from the list.
  if (m_CacheMaxCount > 0 && GetTotalCacheCount() > m_CacheMaxCount) DestroyCache(std::string(dequeue.back()));
  m_ActiveCounter.RemoveValue(key, gObj);
  ForgetDestroyed(key);
}

void InstantiateObjectPool::ForgetDestroyed(const std::string& key) {
  if (!RemoveDestroyed(m_ActiveCounter, key) && !std::ranges::count(m_UselessList, key)) m_UselessList.push_back(key);
}

int32_t InstantiateObjectPool::RemoveDestroyed(Objects& objects, const std::string& key) {
  // The difference is how many were destroyed elsewhere, and each of those still held a reference.
  int32_t before = objects.GetTypeCount(key), left = objects.RemoveDestroyed(key);
  ReleaseTemplate(key, before - left);
  return left;
}

void InstantiateObjectPool::DestroyCache(const std::string& key) {
  // Counted before the loop empties the list.
  ReleaseTemplate(key, GetCacheCount(key));
  while (m_CacheCounter.GetTypeCount(key)) host::Destroy(m_CacheCounter.PopupValue(key));
  m_CacheCounter.RemoveType(key);
  dequeue.remove(key);
}

void InstantiateObjectPool::ClearUseless(const std::string& key) {
  auto found = std::ranges::find(m_UselessList, key);
  if (found == m_UselessList.end()) return;
  // The key may be the list's own string, as ClearAllUseless passes it, so the erasing comes last.
  DestroyCache(key);
  m_UselessList.erase(found);
}

void InstantiateObjectPool::ClearAllUseless() {
  while (!m_UselessList.empty()) ClearUseless(m_UselessList.back());
}

void InstantiateObjectPool::BeginAnew() {
  for (const std::string& key : GetCacheObjectKeys()) DestroyCache(key);
  for (const std::string& key : GetActiveObjectKeys()) m_ActiveCounter.RemoveType(key);
  m_UselessList.clear();
  // Ids grow, so a new object's id parts what came before the restart from what comes after.
  firstId_ = host::Object().InstanceId();
}

}  // namespace Chess::Utility
