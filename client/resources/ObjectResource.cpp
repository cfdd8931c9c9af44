/*
 * Loads one instance by name and takes care that each one that arrives is either kept or given
 * back. Every Load gets a number, and Take compares it with the current one to tell a wanted
 * answer from an outdated one. Destroying while waiting keeps the number, so that the answer can
 * end the DESTROYED state.
 */
#include "resources/ObjectResource.h"

#include <stdexcept>

#include "resources/TheResources.h"

namespace Velkin::Resources {

void ResourceHandle::CheckNotDestroyed() const {
  if (mResStatus == ResStatus::DESTROYED) throw std::logic_error("Entity already destroyed");
}

void ObjectResource::Name(const std::string& name) {
  CheckNotDestroyed();
  if (name == mName) return;
  // Must come before the new name is set, since the old object is given back under mName.
  Forget();
  mName = name;
}

// What is still on its way goes back when it comes.
void ObjectResource::Forget() {
  DestoryObject();
  // Outdates the answer on its way. Load as number 1, a new name (2) and another Load (3): answer
  // 1 no longer matches and its instance goes back.
  ++request_;
  mResStatus = ResStatus::NONE;
}

void ObjectResource::Load() {
  CheckNotDestroyed();
  if (mResStatus != ResStatus::NONE || mName.empty()) return;
  mResStatus = ResStatus::WAIT;
  LoadRes(mName,
          {this, [this, request = ++request_](const std::string& name, host::Object* object) { Take(name, object, request); }});
}

void ObjectResource::Reload() {
  CheckNotDestroyed();
  Forget();
  Load();
}

void ObjectResource::LoadRes(const std::string& name, Loaded loaded) {
  TheResources()->GetOrNone(name, TypeOf<host::Object>(), true, std::move(loaded), Priority);
}

void ObjectResource::Take(const std::string& name, host::Object* object, int request) {
  if (request != request_ || mResStatus == ResStatus::DESTROYED) {
    // The load of a destroyed handle has ended, so Load may be called again.
    if (request == request_) mResStatus = ResStatus::NONE;
    if (object) GiveBackInstance(name, object, DestoryOnRelease);
    return;
  }
  if (mObject) throw std::logic_error("黑人问号??\?!!!!!!!");
  Accept(name, object);
}

void ResourceHandle::Accept(const std::string& name, host::Object* object) {
  mObject = object;
  borrowed_ = object != nullptr;
  mResStatus = object ? ResStatus::OK : ResStatus::ERROR;
  // OnLoadRes may delete this handle; the reference is then empty and OnResLoaded isn't touched.
  Ref<ResourceHandle> self = this;
  OnLoadRes(name);
  if (self) OnResLoaded();
}

void ResourceHandle::GiveBackInstance(const std::string& name, host::Object* object, bool destroy) {
  auto* resources = TheResources();
  if (!resources || !resources->HasAsset(name)) host::DestroyNow(object);  // after a restart
  else if (destroy) resources->ReleaseAndDestroyInstance(name, object);
  else resources->ReleaseInstance(name, object);
}

void ObjectResource::DestoryObject() {
  if (mResStatus == ResStatus::WAIT) {
    // The number stays as it is, so Take recognises the answer, gives the instance back and resets
    // the status.
    mResStatus = ResStatus::DESTROYED;
  } else if (mResStatus != ResStatus::DESTROYED) {
    mResStatus = ResStatus::NONE;
    ++request_;  // one that a leave of the scene left on its way isn't wanted any more
  }
  Ref<host::Object> object = std::exchange(mObject, nullptr);
  // The flag decides, not the pointer: only what came through Accept is returned to the resource
  // manager.
  if (std::exchange(borrowed_, false)) GiveBackInstance(mName, object, DestoryOnRelease);
  else host::DestroyNow(object);
}

void ResourceHandle::OnLeaveScene() {
  // Load may ask again at once. If nobody does, the earlier answer still has the current number
  // and is accepted.
  if (mResStatus == ResStatus::WAIT) mResStatus = ResStatus::NONE;
}

}  // namespace Velkin::Resources
