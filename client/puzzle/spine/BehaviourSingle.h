/*
 * Gives one global T, made by the first call of Instance. Its state is a reference and a released
 * flag, static for each T. Release and an unexpected destruction both run OnRelease and raise the
 * flag; from then on Instance logs an error and gives null until the flag is lowered, as Create
 * does.
 */
#pragma once
#include "engine/core/D.h"
#include "host/base/Action.h"
#include "host/objects/GameObject.h"
#include "host/objects/Scene.h"

namespace Chess::Utility {

// The one component T, on an object of its own that outlives scenes. Once released, only Create brings it back.
template <class T>
class BehaviourSingle : public host::Component {
 public:
  static T* Instance() {
    if (released_) {
      VlkGame::D::Error("SingletonBehaviour<" + host::ShortName(typeid(T)) + "> is Released.");
      return nullptr;
    }
    if (!_instance) {
      host::GameObject* object = host::GameObject::Create("!_" + host::ShortName(typeid(T)));
      _instance = object->AddComponent<T>();
      // _instance is set before this, so OnInit may itself call Instance without making a second
      // one.
      static_cast<BehaviourSingle&>(*_instance).OnInit();
      host::Scene::DontDestroyOnLoad(object);
    }
    return _instance;
  }
  static T* GetInstance() { return Instance(); }

  static T* Create(const Func<void, T*>& funAfterInit = nullptr) {
    released_ = false;
    if (_instance) VlkGame::D::Error("{0} is Init before Create", host::FullName(typeid(T)));
    // An instance that already exists is kept, and the callback gets it.
    if (T* instance = Instance(); instance && funAfterInit) funAfterInit(instance);
    return Instance();
  }

  void Release() {
    OnRelease();
    // Raised before the destruction, so that OnDestroy returns early and OnRelease doesn't run
    // twice.
    released_ = true;
    if (_instance) host::DestroyNow(std::exchange(_instance, nullptr)->gameObject());
  }
  static void ReleaseSingle() {
    if (_instance) _instance->Release();
  }

  static bool HasInstance() { return bool(_instance); }
  static bool IsReleased() { return released_; }
  static void IsReleased(bool released) { released_ = released; }
  static bool IsAlive() { return !released_ && _instance; }

 protected:
  virtual void OnInit() {}
  virtual void OnRelease() {}
  void OnDestroy() override {
    if (released_ || _instance.get() != this) return;
    VlkGame::D::Error("{0} is Destory but not call Release()", host::FullName(typeid(*this)));
    OnRelease();
    released_ = true;
  }

 private:
  static inline Ref<T> _instance;
  static inline bool released_ = false;
};

}  // namespace Chess::Utility
