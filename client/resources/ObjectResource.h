#pragma once
#include <string>

#include "resources/IResourceManager.h"

namespace Velkin::Resources {

// Of what the game's windows load.
struct LoadPriorityDef {
  static constexpr LoadPriority UI = LoadPriority::HighPrior, UIImage = UI, UIFont = UI, UIPrefab = UI;
};

enum class ResStatus : int32_t {
  NONE = 0,
  OK = 1,
  ERROR = 2,  // there is no such thing, or not of the right kind
  WAIT = 3,
  DESTROYED = 4,  // while waiting; until the load has ended
};

// What all handles of one named resource have. They differ in what they load, and in which answer they wait for.
class ResourceHandle : public host::Tracked {
 public:
  using Loaded = IResourceManager::Callback<host::Object>;

  ResourceHandle() = default;
  virtual ~ResourceHandle() = default;
  ResourceHandle(const ResourceHandle&) = delete;

  const std::string& Name() const { return mName; }
  LoadPriority Priority = LoadPriority::Default;
  Action<> OnResLoaded;  // also where there is no object

  Resources::ResStatus ResStatus() const { return mResStatus; }
  void ResStatus(Resources::ResStatus status) { mResStatus = status; }
  host::Object* Object() const { return mObject; }
  virtual void OnLeaveScene();

 protected:
  virtual void OnLoadRes(const std::string& /*name*/) {}
  void Accept(const std::string& name, host::Object* object);
  void CheckNotDestroyed() const;
  static void GiveBackInstance(const std::string& name, host::Object* object, bool destroy);

  std::string mName;
  Resources::ResStatus mResStatus = Resources::ResStatus::NONE;
  Ref<host::Object> mObject;
  bool borrowed_ = false;  // from the resource manager
};

// Holds one instance of a named asset: give it a name, Load, and use the object from OnResLoaded on. Ends with its owner.
class ObjectResource : public ResourceHandle {
 public:
  ~ObjectResource() override { DestoryObject(); }

  using ResourceHandle::Name;
  // Lets go of the object of the old name. Load brings the new one.
  void Name(const std::string& name);
  bool DestoryOnRelease = false;  // instead of keeping it as a spare one

  // Both throw while a destroyed one still waits.
  void Load();
  void Reload();
  virtual void Destroy() { DestoryObject(); }
  // The end of the load that it waits for. Throws where it holds an object already.
  void OnLoadRes(const std::string& name, host::Object* object) { Take(name, object, request_); }

 protected:
  virtual void LoadRes(const std::string& name, Loaded loaded);
  virtual void DestoryObject();
  void Forget();
  using ResourceHandle::OnLoadRes;

  float mDelayDestroyTime = 0;  // for derived classes

 private:
  void Take(const std::string& name, host::Object* object, int request);

  int request_ = 0;  // the one that counts
};

}  // namespace Velkin::Resources
