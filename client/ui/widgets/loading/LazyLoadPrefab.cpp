/*
 * Keeps one child instance in step with a template's name. Setting a name drops the old instance
 * and asks for the new template, at once if the widget is enabled or ForceLoadRes is set,
 * otherwise on enabling. The answer is cloned under this transform. Renaming, stopping and
 * destruction all go through ReleasePrefab().
 */
#include "ui/widgets/loading/LazyLoadPrefab.h"

#include "resources/ObjectResource.h"
#include "ui/framework/facade/UI.h"

namespace VkGUI {

REGISTER(LazyLoadPrefab);

LazyLoadPrefab::LazyLoadPrefab() : LoadPriority(Velkin::Resources::LoadPriorityDef::UIPrefab) {}

void LazyLoadPrefab::PrefabName(const std::string& name) {
  if (name == prefab_.name) return;
  ReleasePrefab();
  prefab_.name = name;
  LoadPrefab();
}

void LazyLoadPrefab::LoadPrefab() {
  if (prefab_.name.empty()) {
    prefab_.Stop();
    instance_ = nullptr;
    return;
  }
  // Begin() during a wait would set dirty again and send a second request.
  if (!prefab_.loading && !prefab_.loaded) prefab_.Begin();
  if (IsEnable() || ForceLoadRes) CheckResource();
}

void LazyLoadPrefab::CheckResource() {
  if (prefab_.dirty && !prefab_.name.empty()) prefab_.Request<host::Object>({this, &LazyLoadPrefab::OnGetPrefab}, LoadPriority);
}

void LazyLoadPrefab::OnGetPrefab(const std::string& name, host::Object* asset) {
  if (!prefab_.Accept(*this, name, asset) || !prefab_.result) return;
  host::DestroyNow(instance_);  // a clone comes with a copy of its original's
  instance_ = host::GameObject::Instantiate(prefab_.result, transform());
  instance_->transform()->LocalPosition(host::Vec3(0));
  // Only position and rotation are reset; the scale stays the template's.
  instance_->transform()->LocalRotation({1, 0, 0, 0});
  instance_->SetActive(true);
  OnLoadRes();
}

void LazyLoadPrefab::ReleasePrefab() {
  // The reference goes back with the instance, unless that went with the other children already.
  if (instance_ && prefab_.loaded) {
    // Cleared first, so that Release() below has no reference left to give back twice.
    prefab_.loaded = false;
    VlkGame::Facade::UI::Externals::ReleaseInstanceAssetAction(prefab_.name, instance_);
  } else {
    host::Destroy(instance_);
  }
  instance_ = nullptr;
  prefab_.Release();
  prefab_.name.clear();
}

void LazyLoadPrefab::StopLoading() {
  // This clears the name too, so setting the same one later starts a new load.
  if (prefab_.loading) ReleasePrefab();
}

void LazyLoadPrefab::OnDestroyed() {
  ReleasePrefab();
  Component::OnDestroyed();
}

void LazyLoadPrefab::Fields(host::FieldList& f) {
  f("prefabName", prefab_.name);
  f("loadPriority", LoadPriority);
  f("forceLoadRes", ForceLoadRes);
  f("instance", instance_);
}

}  // namespace VkGUI
