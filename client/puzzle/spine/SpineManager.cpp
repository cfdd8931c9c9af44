/*
 * Lends out SpineInstance components and keeps lists of those in use by type, split into those
 * whose load failed and the rest. GetSpineInstance takes one from the pool, starts its load and
 * counts it; the instance itself calls back when its load fails, when a failed one loads anew and
 * when it is cleared. AddCache ends the loan: the skeleton goes back to SpineResMgr, the emptied
 * component to the pool here.
 */
#include "puzzle/spine/SpineManager.h"

#include "puzzle/spine/SpineResMgr.h"

namespace Chess::Common {

host::Transform* SpineManager::activeRootTran() {
  if (!m_ActiveSpineRootTran) {
    m_ActiveSpineRootTran = host::GameObject::Create("Spine_Active")->transform();
    m_ActiveSpineRootTran->LocalPosition(host::Vec3(-10000));
    host::Scene::DontDestroyOnLoad(m_ActiveSpineRootTran->gameObject());
  }
  return m_ActiveSpineRootTran;
}

SpineInstance* SpineManager::GetSpineInstance(const std::string& spineResName, ESpineType type, int32_t gameObjectLayer,
                                              int32_t sortingLayerId) {
  SpineInstance* instance = spineResName.empty() ? nullptr : mSpinePool.GetBehaviour();
  if (!instance) return nullptr;
  instance->transform()->Parent(activeRootTran(), false);
  instance->SetLocalPostion(0, 0, 0);
  instance->root()->SetActive(true);
  // Before LoadRes, because a failing load moves the instance between the lists of its type.
  instance->spineType(type);
  instance->LoadRes(spineResName, gameObjectLayer, sortingLayerId);
  CounterOf(*instance).AddValue(type, instance);
  return instance;
}

SpineInstance* SpineManager::GetSpineInstance(const std::string& name, ESpineType type, float x, float y, float z) {
  SpineInstance* instance = GetSpineInstance(name, type);
  if (instance) instance->SetPostion(x, y, z);
  return instance;
}

void SpineManager::AddCache(SpineInstance* instance) {
  if (!instance) return;
  instance->Stop();
  // Takes the instance off its list as well, so it has to come before the pool gets it.
  instance->Clear(true);
  mSpinePool.AddToCache(instance);
}

void SpineManager::AddCache(SpineInstance* instance, float durtion, bool unFollow) {
  if (instance) instance->SetAutoRemove(durtion, unFollow);
}

void SpineManager::ClearType(ESpineType type) {
  // Walks a copy: AddCache removes from the counter's own lists, which would upset a loop over
  // them.
  for (const auto& instance : GetSpineList(type)) AddCache(instance);
}

void SpineManager::ClearAll() {
  // Relies on Other being the last type; one added after it would be left out.
  for (int32_t type = 0; type <= int32_t(ESpineType::Other); ++type) ClearType(ESpineType(type));
}

// The pool goes last, or those that come back would build it anew.
void SpineManager::OnRelease() {
  ClearAll();
  mSpinePool.Clear();
  if (m_ActiveSpineRootTran) host::DestroyNow(m_ActiveSpineRootTran->gameObject());
}

void SpineManager::SetMaxCacheCount(int32_t count) {
  // The limit is for cached skeletons, not for the components in mSpinePool.
  if (auto* cache = Utility::SpineResMgr::GetInstance()) cache->cacheMaxCount(count);
}

int32_t SpineManager::GetSpineCount(ESpineType type, ESpineState state) const {
  // With 3 real and 1 failed of a type, State_Real gives 3, State_Failed 1 and State_All 4.
  auto count = [&](ESpineState own, const Counter& counter) {
    return state == own || state == ESpineState::State_All ? counter.GetTypeCount(type) : 0;
  };
  return count(ESpineState::State_Real, m_SpineCounter) + count(ESpineState::State_Failed, m_SpineFailedCounter);
}

SpineManager::Instances* SpineManager::GetSpineList(ESpineType type, ESpineState state) {
  if (state == ESpineState::State_Real) return m_SpineCounter.GetList(type);
  return state == ESpineState::State_Failed ? m_SpineFailedCounter.GetList(type) : nullptr;
}

SpineManager::Instances SpineManager::GetSpineList(ESpineType type) {
  Instances all;
  for (Counter* counter : {&m_SpineCounter, &m_SpineFailedCounter})
    if (const Instances* list = counter->GetList(type)) all.insert(all.end(), list->begin(), list->end());
  return all;
}

// loadFailed and the type pick the list, so call it before either changes.
void SpineManager::RemoveFromSpineCounter(SpineInstance* instance) {
  if (instance) CounterOf(*instance).RemoveValue(instance->spineType(), instance);
}

void SpineManager::ChangeCounterToFake(SpineInstance* instance) {
  if (!instance) return;
  m_SpineCounter.RemoveValue(instance->spineType(), instance);
  m_SpineFailedCounter.AddValue(instance->spineType(), instance);
}

void SpineManager::ChangeCounterToReal(SpineInstance* instance) {
  if (!instance) return;
  m_SpineFailedCounter.RemoveValue(instance->spineType(), instance);
  m_SpineCounter.AddValue(instance->spineType(), instance);
}

}  // namespace Chess::Common
