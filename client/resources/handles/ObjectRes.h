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

  virtual const std::string& Name() const { return _name; }
  // Lets go of the object of the old name. Load brings the new one.
  void Name(const std::string& name);
  Velkin::Resources::LoadPriority Priority = Velkin::Resources::LoadPriority::Default;
  void NeedInstantiate(bool instantiate) { _isInstantiate = instantiate; }  // before Load
  Action<> OnResLoaded;                                                     // also where there is no object

  // Nothing happens while the same is loading or loaded already.
  template <class T = host::Object>
  void Load() {
    if (Begin()) LoadImpl(_name, TypeOf<T>(), {this, &ObjectRes::Take});
  }
  template <class T = host::Object>
  void Reload() {
    Forget();
    Load<T>();
  }
  void Destroy() { DestroyImpl(); }

  host::Object* Object() const { return _object; }
  virtual bool IsLoaded() const { return _resStatus == Status::OK; }
  bool IsSuccessLoaded() const { return _resStatus == Status::OK; }
  bool IsLoadComplete() const { return IsSuccessLoaded() || _resStatus == Status::ERROR; }
  bool IsLoading() const { return _resStatus == Status::WAIT; }
  virtual float Progress() const;  // 0 to 1
  virtual void UpdateProgress() {}

 protected:
  using Status = Velkin::Resources::ResStatus;
  using Loaded = IResourceManager::Callback<host::Object>;
  static IResourceManager* Resources() {
    return Velkin::Resources::ResourceManagerExtensions::GetResourceManager(Velkin::Vlk::Root());
  }

  // Calls back once, with none where it fails.
  virtual void LoadImpl(const std::string& name, const Type& type, Loaded loaded);
  virtual void DestroyImpl();
  virtual void OnLoadRes(const std::string& /*name*/) {}

  // DESTROYED, which only derived classes set, retires the handle.
  Status ResStatus() const { return _resStatus; }
  void ResStatus(Status status) { _resStatus = status; }

  Status _resStatus = Status::NONE;
  Ref<host::Object> _object;
  bool borrowed_ = false;  // there is something to give back

 private:
  bool Begin();
  void Forget();
  void Take(const std::string& name, host::Object* object);
  void GiveBack(const std::string& name, host::Object* object) const;

  std::string _name, mLoadingRes;
  bool _isInstantiate = false;
};

}  // namespace SlgGame
