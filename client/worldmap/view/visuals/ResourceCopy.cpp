/*
 * Loads one named asset and keeps the object until it is dropped or another name is set. Load
 * marks the handle as waiting and notes the name, LoadRes asks the manager, and OnLoadRes accepts
 * the answer or gives it back. The noted name decides: while it is empty, an answer that arrives
 * belongs to a load that was called off.
 */
#include "worldmap/view/visuals/ResourceCopy.h"

#include "engine/core/D.h"
#include "resources/TheResources.h"

namespace Velkin::Resources::Copy {

using enum ResStatus;

void ObjectResource::Name(const std::string& name) {
  if (name == mName) return;
  // The old object goes first, since giving it back needs the name under which it was loaded.
  Forget();
  mName = name;
}

void ObjectResource::Forget() {
  DestoryObject();
  mResStatus = NONE;
}

void ObjectResource::Load() {
  if (mResStatus == DESTROYED) return VlkGame::D::Error("[Copy.ObjectResources.Load] res already destroyed: " + mName);
  // A load that ended in ERROR isn't tried again until DestoryObject has set the state back to
  // NONE.
  if (mResStatus == OK || mResStatus == ERROR || mName.empty() || (mResStatus == WAIT && mLoadingRes == mName)) return;
  mResStatus = WAIT;
  mLoadingRes = mName;
  LoadRes(mName, {this, static_cast<void (ObjectResource::*)(const std::string&, host::Object*)>(&ObjectResource::OnLoadRes)});
}

void ObjectResource::Reload() {
  CheckNotDestroyed();
  DestoryObject();
  Load();
}

void ObjectResource::LoadRes(const std::string& name, Loaded loaded) {
  IResourceManager* resources = TheResources();
  if (!resources || !resources->HasAsset(name)) {
    // The manager would never answer, and whoever waits for the visual would wait for good.
    VlkGame::D::Error("[Copy.ObjectResources.Load] no such asset: " + name);
    loaded(std::string(name), nullptr);
  } else if (_isInstantiate) {
    resources->Instantiate<host::Object>(name, std::move(loaded), Priority);
  } else {
    resources->GetAsset<host::Object>(name, std::move(loaded), Priority);
  }
}

void ObjectResource::OnLoadRes(const std::string& resName, host::Object* object) {
  if (mResStatus == WAIT && !mLoadingRes.empty() && resName == mLoadingRes) {
    // Cleared before Accept, so that a second answer of the same name goes back.
    mLoadingRes.clear();
    if (mObject) throw std::logic_error("OnLoadRes mObject is not null!!!");
    return Accept(resName, object);
  }
  if (object) GiveBack(resName, object);
  if (mResStatus == DESTROYED || (mResStatus == WAIT && mLoadingRes.empty())) mResStatus = NONE;
}

void ObjectResource::DestoryObject() {
  // WAIT stays, because a request is still on its way; its answer then sets NONE.
  if (mResStatus == OK || mResStatus == ERROR) mResStatus = NONE;
  mLoadingRes.clear();
  Ref<host::Object> object = std::exchange(mObject, nullptr);
  if (std::exchange(borrowed_, false)) GiveBack(mName, object);
  else host::DestroyNow(object);
}

void ObjectResource::GiveBack(const std::string& name, host::Object* object) const {
  if (_isInstantiate) return GiveBackInstance(name, object, false);
  // After a restart the asset is gone, and the manager knows of no reference.
  if (auto* resources = TheResources(); resources && object) resources->ReleaseAsset(name);
}

}  // namespace Velkin::Resources::Copy
