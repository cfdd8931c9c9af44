#pragma once
#include <string>

#include "resources/ObjectResource.h"
#include "resources/ResourceManagerExtensions.h"

namespace SlgGame {

// Holds one loaded thing for the game: give it a name, Load, and use the object from OnResLoaded on. What it holds goes back
// with it.
class ObjectRes : public host::Tracked {
 public:
  using IResourceManager = Velkin::Resources::IResourceManager;

  ObjectRes() = default;
  virtual ~ObjectRes() { DestroyImpl(); }
  ObjectRes(const ObjectRes&) = delete;

  const std::string& Name() const { return _name; }
  // Lets go of the object of the old name. Load brings the new one.
  void Name(const std::string& name);
  Velkin::Resources::LoadPriority Priority = Velkin::Resources::LoadPriority::Default;
  void NeedInstantiate(bool instantiate) { _isInstantiate = instantiate; }  // before Load
  Action<> OnResLoaded;                                                     // also where there is no object

  // Nothing happens while the same is loading or loaded already.
  template <class T = host::Object>
  void Load() {
    if (!Begin()) return;
    bool known = Resources()->HasAsset(_name);
    IResourceManager::Callback<T> loaded(this, [this](const std::string& name, T* object) { Take(name, object); });
    if (_isInstantiate) Resources()->Instantiate<T>(_name, loaded, Priority);
    else Resources()->GetAsset<T>(_name, loaded, Priority);
    // Nobody answers for a name that no bundle has.
    if (!known) Take(_name, nullptr);
  }
  template <class T = host::Object>
  void Reload() {
    Forget();
    Load<T>();
  }
  void Destroy() { DestroyImpl(); }

  host::Object* Object() const { return _object; }
  bool IsLoaded() const { return _resStatus == ResStatus::OK; }
  bool IsSuccessLoaded() const { return IsLoaded(); }
  bool IsLoadComplete() const { return IsLoaded() || _resStatus == ResStatus::ERROR; }
  bool IsLoading() const { return _resStatus == ResStatus::WAIT; }
  float Progress() const;  // 0 to 1

 protected:
  using ResStatus = Velkin::Resources::ResStatus;
  static IResourceManager* Resources() {
    return Velkin::Resources::ResourceManagerExtensions::GetResourceManager(Velkin::Vlk::Root());
  }

  virtual void DestroyImpl();
  virtual void OnLoadRes(const std::string& /*name*/) {}

  // DESTROYED, which only derived classes set, retires the handle.
  ResStatus _resStatus = ResStatus::NONE;
  Ref<host::Object> _object;

 private:
  bool Begin();
  void Forget();
  void Take(const std::string& name, host::Object* object);
  void GiveBack(const std::string& name, host::Object* object) const;

  std::string _name, mLoadingRes;
  bool _isInstantiate = false;
  bool borrowed_ = false;  // there is something to give back
};

}  // namespace SlgGame
