/*
 * Carries a handle from a name to a loaded object and back. Begin decides whether a request is
 * needed, LoadImpl sends it, and Take receives the answer, keeps it or returns it. DestroyImpl
 * gives back what is held and forgets what is awaited, which makes a late answer unwanted.
 */
#include "resources/handles/ObjectRes.h"

#include <stdexcept>

#include "engine/core/D.h"

namespace SlgGame {

void ObjectRes::Name(const std::string& name) {
  if (name == _name) return;
  // Must come before the new name is set, since the object is given back under _name.
  DestroyImpl();
  _resStatus = Status::NONE;
  _name = name;
}

bool ObjectRes::Begin() {
  if (_resStatus == Status::DESTROYED) VlkGame::D::Error("[ObjectRes.Load] ObjectRes already destroyed: " + _name);
  if (_resStatus == Status::DESTROYED || IsLoadComplete() || _name.empty()) return false;
  if (IsLoading() && mLoadingRes == _name) return false;
  mLoadingRes = _name;
  _resStatus = Status::WAIT;
  return true;
}

void ObjectRes::Forget() {
  if (_resStatus == Status::DESTROYED) throw std::logic_error("ObjectRes already destroyed");
  DestroyImpl();
  _resStatus = Status::NONE;
}

void ObjectRes::LoadImpl(const std::string& name, const Type& type, Loaded loaded) {
  Resources()->GetOrNone(name, type, _isInstantiate, std::move(loaded), Priority);
}

// Of several loads of the same name the first to end serves; what comes for others goes back.
void ObjectRes::Take(const std::string& name, host::Object* object) {
  if (_resStatus != Status::WAIT || name != mLoadingRes) {
    // Destroyed while waiting: the answer that nobody awaits now ends the wait.
    if (_resStatus == Status::DESTROYED || (_resStatus == Status::WAIT && mLoadingRes.empty())) _resStatus = Status::NONE;
    if (object) GiveBack(name, object);
    return;
  }
  mLoadingRes.clear();
  _object = object;
  borrowed_ = object != nullptr;
  _resStatus = object ? Status::OK : Status::ERROR;
  // OnLoadRes may run code that deletes this handle; the reference then turns null and no member
  // is touched.
  Ref<ObjectRes> self = this;
  OnLoadRes(name);
  if (self) OnResLoaded();
}

// After a restart the resource manager may not know the name any more, or others hold a newer asset of that name.
void ObjectRes::GiveBack(const std::string& name, host::Object* object) const {
  IResourceManager* resources = Resources();
  bool known = resources && resources->HasAsset(name);
  if (_isInstantiate && known) resources->ReleaseInstance(name, object);
  else if (_isInstantiate) host::Destroy(object);
  else if (known && object) resources->ReleaseAsset(name);
}

void ObjectRes::DestroyImpl() {
  if (IsLoadComplete()) _resStatus = Status::NONE;
  mLoadingRes.clear();
  // The members are cleared first, so the object cannot be given back twice.
  Ref<host::Object> object = std::exchange(_object, nullptr);
  if (std::exchange(borrowed_, false)) GiveBack(_name, object);
}

float ObjectRes::Progress() const {
  if (IsLoaded()) return 1;
  return _name.empty() || !Resources() ? 0 : Resources()->GetAssetLoadingProgress(_name);
}

}  // namespace SlgGame
