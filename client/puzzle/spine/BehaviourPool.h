/*
 * Lends components of type T on recycled objects. GetBehaviour takes a spare object and adds a new
 * T, or clones an inactive template when there is no spare. AddToCache strips a returned object
 * and parks it in mCacheList, and Update moves the parked ones to mMonoList, from where they are
 * lent again. Without calls to Update nothing is reused. Template and parked objects hang below
 * one root that outlives scenes.
 */
#pragma once
#include <vector>

#include "host/canvas/RectTransform.h"
#include "host/objects/GameObject.h"
#include "host/objects/Scene.h"

namespace Chess::Utility {

// Objects that each carry one T. The objects serve again, after the owner's next Update; the T is always a new one.
template <class T>
class BehaviourPool {
 public:
  explicit BehaviourPool(std::string name = {}) : m_TempleteName(name.empty() ? host::ShortName(typeid(T)) : std::move(name)) {}

  const std::string& templeteName() const { return m_TempleteName; }

  host::Transform* rootTran() {
    if (!mRootTran) {
      mRootTran = host::GameObject::Create(m_TempleteName + "_Pool")->transform();
      host::Scene::DontDestroyOnLoad(mRootTran->gameObject());
    }
    return mRootTran;
  }

  T* templete() {
    if (!m_Templete) {
      // With a rectangle: a canvas shows nothing that hangs below an object without one.
      auto* object = host::GameObject::CreateWith<host::RectTransform>(m_TempleteName + "_t", rootTran());
      object->SetActive(false);
      m_Templete = object->template AddComponent<T>();
    }
    return m_Templete;
  }

  // Its object is inactive.
  T* GetBehaviour() {
    while (!mMonoList.empty()) {
      host::GameObject* spare = mMonoList.back();
      mMonoList.pop_back();
      // Spares that were destroyed meanwhile read as null and are skipped.
      if (spare) return spare->AddComponent<T>();
    }
    host::GameObject* clone = host::GameObject::Instantiate(templete()->gameObject());
    clone->Name(m_TempleteName);
    return clone->GetComponent<T>();
  }

  // The instance is destroyed here, so the caller must not use it afterwards.
  void AddToCache(T* instance) {
    host::GameObject* object = instance ? instance->gameObject() : nullptr;
    if (!object) return;
    // Goes over a copy, as destroying changes the object's own list. The first component stays,
    // since the transform is needed below.
    for (host::Component* component : std::vector(object->Components().begin() + 1, object->Components().end()))
      host::DestroyNow(component);
    object->SetActive(false);
    object->Name(m_TempleteName);
    host::Transform* place = object->transform();
    place->Parent(rootTran(), false);
    place->LocalEulerAngles(host::Vec3(0));
    place->LocalPosition(host::Vec3(0));
    place->LocalScale(host::Vec3(1));
    auto holds = [&](const List& list) { return std::ranges::count(list, object, &Ref<host::GameObject>::get); };
    // An object listed twice would be lent to two takers.
    if (!holds(mMonoList) && !holds(mCacheList)) mCacheList.emplace_back(object);
  }

  void Update() {
    for (const auto& object : mCacheList)
      if (object) mMonoList.push_back(object);
    mCacheList.clear();
  }

  void Clear() {
    // The template goes with the root, and both are made again on demand.
    if (mRootTran) host::DestroyNow(mRootTran->gameObject());
    mMonoList.clear();
  }

 private:
  using List = std::vector<Ref<host::GameObject>>;

  Ref<host::Transform> mRootTran;
  Ref<T> m_Templete;
  std::string m_TempleteName;
  List mMonoList, mCacheList;
};

}  // namespace Chess::Utility
