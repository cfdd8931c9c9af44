/*
 * Draws one part through up to two visuals, which are known by handle: the one in use, and a next
 * one that loads out of sight. Show compares versions and then leaves the visual alone, loads it
 * in place, or has SwitchModel prepare the next one. Either load ends in Loaded, which gives the
 * visual the settings kept here, such as drawing, hiding, colour and z offset, and only then tells
 * the listeners. A listener may drop the last outside share of the model, so the methods that go
 * on after a call hold one themselves.
 */
#include "worldmap/objects/home/CollapsibleModel.h"

#include "ecs/rendering/ScenePrefabInfo.h"
#include "engine/core/D.h"
#include "host/physics/Collider.h"
#include "render/effects/MaterialProps.h"
#include "worldmap/objects/home/CollapsibleMod.h"
#include "worldmap/objects/home/CollapsibleRoot.h"
#include "worldmap/view/environment/CSTimeOfDayPrefab.h"
#include "worldmap/view/visuals/ATUtils.h"
#include "worldmap/view/visuals/IGameObj.h"
#include "worldmap/view/visuals/VF.h"

namespace SlgGame::Collapsiable {

using Velkin::BigSceneFx::View::ATUtils;
using Velkin::BigSceneFx::View::IGameObj, Velkin::BigSceneFx::View::VF;

namespace {

constexpr uint32_t kComponents = ATUtils::COM_GameObjectRender | ATUtils::COM_GameObjectMaterialEffect;
constexpr int64_t kFreshKey = -1;

}  // namespace

CollapsibleModel::~CollapsibleModel() {
  // Both visuals go without a word to anybody; the unload callbacks are raised in Destroy alone.
  DropNext();
  VF::Detach(_modelHandle);
  VF::DestroyGameObject(_modelHandle, false, false);
}

// A model without a node doesn't count as a child, so the module isn't told when it loads or
// unloads.
bool CollapsibleModel::IsChild() const { return Node && Node->Tag != CollapsibleRoot::MainNodeTag; }

bool CollapsibleModel::ApplyParam(int handle) const {
  // True tells Show that a load is needed. With Version 3, a visual at 3 is left alone and one at
  // 2 gets the parameters; with Version 0 or -1 they are written on every call.
  if (Version >= 1 && VF::GetVersion(handle) == Version) return false;
  VF::SetParam(handle, ModelParam);
  VF::SetVersion(handle, Version);
  return true;
}

void CollapsibleModel::PutUnderNode(int handle) const {
  if (AttachToNode && Node) VF::AttachTo(handle, Node->GetGameObject());
}

void CollapsibleModel::Load() {
  // Keeps the model alive in case the load calls back at once and a listener lets go of it. lock
  // gives null where shared_from_this would throw, if no shared_ptr owns the model.
  auto hold = weak_from_this().lock();
  _CommonEffectGameObject = nullptr;
  wall_ = nullptr;  // they go back with an old object, which may serve another castle next
  VF::Load(_modelHandle, {this, &CollapsibleModel::OnModelLoad});
  VF::SetRenderVisible(_modelHandle, draws_);  // a visual that loads another object shows itself
}

// Its smoke or lights are particles, and a wall draws its pieces by itself: neither is hidden with the rest.
void CollapsibleModel::Draw(bool draws) {
  // Set before ForceHideLamps runs below, which reads it: lamps go out with the drawing as well as
  // by request.
  draws_ = draws;
  VF::SetRenderVisible(_modelHandle, draws);
  if (_CommonEffectGameObject) _CommonEffectGameObject->SetActive(draws);
  if (wall_) wall_->Enabled(draws);
  ForceHideLamps(lampsOut_);
}

void CollapsibleModel::Show() {
  auto hold = weak_from_this().lock();
  bool changed = VF::IsInvalid(_modelHandle);
  if (changed)
    _modelHandle =
        VF::CreateGameObject(kComponents, UseAutoGenKey || !Root ? kFreshKey : VF::GetKeyForCollapsibleModel(Root->ObjId, ObjId));
  // The next visual already carries the version that is asked for, so a repeated Show mustn't
  // start its load again.
  const bool isNextWanted = VF::GetVersion(_nextModelHandle) == Version;
  // With version 2 loaded and Version at 3, the old look stays and SwitchModel loads the new one;
  // the waiting callback passes through it and is stored again. Setting Version back to 2 before
  // that has loaded leads to the other branch, which drops the next visual.
  if (!changed && Version >= 1 && VF::IsLoaded(_modelHandle) && VF::GetVersion(_modelHandle) != Version) {
    // One that grows stands there as it was until its new look has come.
    if (!isNextWanted) SwitchModel(ModelParam.ResName(), 0, std::move(OnLoadCallabck));
  } else {
    if (IsSwitching() && !isNextWanted) {
      DropNext();
      changed = true;  // taken back: who waits is told that all is there
    }
    // ApplyParam has to run even when changed is already true, which || would skip.
    changed |= ApplyParam(_modelHandle);
    if (changed) {
      PutUnderNode(_modelHandle);
      Load();
    }
  }
  // Undoes both kinds of Hide: the visual's own visibility here, the drawing in the next line.
  VF::SetVisible(_modelHandle, true);
  Draw(true);
}

// Drawing is remembered in draws_ for later visuals. The other kind lives in the visual alone, and
// OnNextModelLoad copies it from the old one to the new.
void CollapsibleModel::Hide(bool renderOnly) { renderOnly ? Draw(false) : VF::SetVisible(_modelHandle, false); }

void CollapsibleModel::SetVisibleByPosition(bool visible) {
  // The model is placed on every call, since its parameters may have changed, but the callback
  // hears only of a real change.
  const bool changed = visible != std::exchange(lastPosVisible, visible);
  Place();
  if (changed) CollapsibleVisibleCallback(visible);
}

void CollapsibleModel::Place() {
  // Hiding leaves ModelParam alone, so the way back is known when it is shown again.
  if (lastPosVisible) RefreshPosition();
  else VF::SetPosition(_modelHandle, HidePosition, false, 0);
}

// From the ground, though it may still be in the air; in the end it may have been hidden.
void CollapsibleModel::DoJump(float height, float duration) {
  Place();
  VF::DoJump(_modelHandle, Position(), height, 1, duration, {this, &CollapsibleModel::Place});
}

// One that stands by its castle goes with it, so its place in the world isn't kept.
host::Vec3 CollapsibleModel::Origin() const {
  // Read from the parameters, because a hidden visual stands at HidePosition and would be measured
  // from x 0, z 0.
  if (ModelParam.HasPosition()) return ModelParam.Position();
  return AttachToNode && Node ? Node->LocalPosToWorldPos(ModelParam.LocalPosition()) : ModelParam.LocalPosition();
}

void CollapsibleModel::RefreshPosition() {
  if (ModelParam.HasPosition()) VF::SetPosition(_modelHandle, ModelParam.Position(), false, 0);
  else VF::SetLocalPosition(_modelHandle, ModelParam.LocalPosition(), false, 0);
}

void CollapsibleModel::SetHideArea(const Vec3& center, float hideRadius) {
  if (VF::IsInvalid(_modelHandle)) return;
  // A radius this small means that there is no area, so the model comes back.
  if (hideRadius < 0.001f) return SetVisibleByPosition(true);
  // Half the larger side of the collider is added to the radius. Extents of 2 and 3 with a radius
  // of 5 give a reach of 8: an offset of 6 and 6 is seen, as 72 is more than 64, and one of 5 and
  // 6 is hidden, as 61 is not. A HideRadiusExtend of 7 hides it wherever the centre is.
  float reach = std::max(_bounds.extents.x, _bounds.extents.z) + hideRadius;
  Vec3 way = Origin() - center;
  SetVisibleByPosition(HideRadiusExtend > 0 ? HideRadiusExtend > reach : way.x * way.x + way.z * way.z > reach * reach);
}

void CollapsibleModel::ChangeModel(const std::string& resName, float scale, Action<> callback) {
  // Replaces a callback that still waits, which then isn't called.
  OnLoadCallabck = std::move(callback);
  ModelParam.ResName(resName);
  DropNext();  // the last word counts
  if (scale > 0) SetScale(scale);
  VF::SetResName(_modelHandle, resName);
  // Without a visual the name just waits in the parameters until Show makes one.
  if (VF::IsValid(_modelHandle)) Load();
}

void CollapsibleModel::SwitchModel(const std::string& resName, float scale, Action<> callback) {
  OnLoadCallabck = std::move(callback);
  // Only in the parameters: SetScale would resize the old visual, which is still seen.
  if (scale > 0) ModelParam.SetScale(scale);
  ModelParam.ResName(resName);
  DropNext();
  _nextModelHandle = VF::CreateGameObject(kComponents, kFreshKey);
  // Also stamps Version on the new visual, by which Show recognises it.
  ApplyParam(_nextModelHandle);
  PutUnderNode(_nextModelHandle);
  VF::SetVisible(_nextModelHandle, false);
  VF::Load(_nextModelHandle, {this, &CollapsibleModel::OnNextModelLoad});
}

void CollapsibleModel::DropNext() {
  VF::Detach(_nextModelHandle);
  VF::DestroyGameObject(_nextModelHandle, false, false);
}

void CollapsibleModel::OnModelLoad(int handle) {
  // An answer for a visual that has been replaced since is ignored.
  if (VF::IsValid(handle) && handle == _modelHandle) Loaded();
}

void CollapsibleModel::OnNextModelLoad(int handle) {
  if (VF::IsInvalid(handle) || handle != _nextModelHandle) return;
  // A valid handle without an object means that the load failed. The old visual stays, the
  // parameters get its resource name back, and the callback runs all the same, so that nobody
  // waits for ever.
  if (!VF::TryGetGameObject(handle)) {
    VlkGame::D::Error("[CollapsibleModel.SwitchModel] {0} did not load, objId={1} keeps its model", ModelParam.ResName(), ObjId);
    DropNext();
    ModelParam.ResName(VF::GetResName(_modelHandle));
    return std::exchange(OnLoadCallabck, nullptr)();
  }
  // Has to be read before the old visual is destroyed.
  const bool visible = VF::IsInvalid(_modelHandle) || VF::IsVisible(_modelHandle);
  VF::DestroyGameObject(_modelHandle, false, false);
  // Done before the calls below, which all work on _modelHandle. The 0 ends the switch.
  _modelHandle = std::exchange(_nextModelHandle, 0);
  ResetParam();  // it may have been moved while this one loaded
  VF::SetVisible(_modelHandle, visible);
  Loaded();
}

void CollapsibleModel::Loaded() {
  auto hold = weak_from_this().lock();
  // After a failed load in place there is nothing to search, but the listeners are still told,
  // with a null object.
  if (TryGetGameObject()) FindParts();
  Draw(draws_);
  if (!lastPosVisible) Place();
  if (color_) VF::ChangeColor(_modelHandle, *color_, DefaultSaturation);
  if (zOffset_) VF::SetZOffset(_modelHandle, *zOffset_);
  if (IsChild()) CollapsibleMod::Inst().OnModelLoaded(this);
  OnGameObjectLoaded(TryGetGameObject());
  // Cleared first, because the callback may call ChangeModel or SwitchModel, which store a new
  // one.
  std::exchange(OnLoadCallabck, nullptr)();
}

void CollapsibleModel::FindParts() {
  host::GameObject* go = TryGetGameObject();
  // A box is preferred to a mesh; with neither, the bounds found earlier stay in use.
  host::Collider* collider = go->GetComponent<host::BoxCollider>();
  if (!collider) collider = go->GetComponent<host::MeshCollider>();
  if (collider) _bounds = collider->Bounds();
  host::Transform* effect = go->transform()->Find("Common_effect");
  _CommonEffectGameObject = effect ? effect->gameObject() : nullptr;
  wall_ = IsChild() ? go->GetComponentInChildren<ECS::ScenePrefabInfo>(true) : nullptr;
}

void CollapsibleModel::ForceHideLamps(bool hide) {
  // Kept for visuals that load later. Passing false while the model isn't drawn leaves the lamps
  // out until Draw(true).
  lampsOut_ = hide;
  if (host::GameObject* go = TryGetGameObject())
    for (auto* lamps : go->GetComponentsInChildren<Velkin::BigSceneFx::CSTimeOfDayPrefab>(true))
      if (const bool out = hide || !draws_; lamps->ForceHide() != out) lamps->ForceHide(out);
}

void CollapsibleModel::Destroy() {
  auto hold = weak_from_this().lock();
  // Listeners hear of an unload only if there was a visual, so a second Destroy is silent. They
  // are called while ObjId is still set.
  if (VF::IsValid(_modelHandle)) {
    VF::Detach(_modelHandle);
    VF::DestroyGameObject(_modelHandle, true, false);
    if (IsChild()) CollapsibleMod::Inst().OnModelUnload(this);
    OnGameObjectUnload();
    OnUnloadCallback();
  }
  DropNext();
  // Below 1, so the next Show applies the parameters whatever version the visual has.
  Version = -1;
  ObjId = 0;
  OnLoadCallabck = nullptr;
  OnUnloadCallback = nullptr;
  CollapsibleVisibleCallback = nullptr;
  AttachToNode = true;
  color_.reset();
  zOffset_.reset();
  ReleaseAnimations();
  _CommonEffectGameObject = nullptr;
  wall_ = nullptr;
}

void CollapsibleModel::Position(const Vec3& position) {
  ModelParam.Position(position);
  VF::SetPosition(_modelHandle, position, false, 0);
}

void CollapsibleModel::SetScale(float scale) {
  ModelParam.SetScale(scale);
  VF::SetScale(_modelHandle, scale);
}

void CollapsibleModel::ChangeColor(const host::Color& color, float saturation) {
  if (VF::IsValid(_modelHandle)) VF::ChangeColor(_modelHandle, color, saturation);
  // Kept even without a visual; Loaded applies it to each one that comes. The z offset works the
  // same way.
  color_ = color;
}

void CollapsibleModel::SetZOffset(float offset) {
  if (VF::IsValid(_modelHandle)) VF::SetZOffset(_modelHandle, offset);
  zOffset_ = offset;
}

void CollapsibleModel::SetChildActive(const std::string& childName, bool active) {
  // Reaches only the present visual and isn't kept for the next.
  VF::SetChildVisible(_modelHandle, childName, active);
}

void CollapsibleModel::RefreshGrassMaterial() {
  if (host::GameObject* go = TryGetGameObject())
    for (auto* grass : go->GetComponentsInChildren<CSGrassPropsCtrl>()) grass->RefreshGrassMaterial();
}

host::Vec3 CollapsibleModel::Position() const { return VF::GetPosition(_modelHandle); }
host::Vec3 CollapsibleModel::LocalPosition() const { return VF::GetLocalPosition(_modelHandle); }
void CollapsibleModel::ResetParam() { VF::SetParam(_modelHandle, ModelParam); }
int CollapsibleModel::Layer() const { return VF::GetLayer(_modelHandle); }
void CollapsibleModel::Layer(int layer) { VF::SetLayer(_modelHandle, layer); }
void CollapsibleModel::AttachTo(host::GameObject* go) { VF::AttachTo(_modelHandle, go); }
void CollapsibleModel::Detach() {
  VF::Detach(_modelHandle);
  // SwitchModel may have put the next visual under the node already.
  VF::Detach(_nextModelHandle);
}
host::GameObject* CollapsibleModel::TryGetGameObject() const { return VF::TryGetGameObject(_modelHandle); }
bool CollapsibleModel::IsVisible() const { return VF::IsVisible(_modelHandle); }
bool CollapsibleModel::IsRenderVisible() const { return VF::IsRenderVisible(_modelHandle); }
// Without a name nothing ever comes.
bool CollapsibleModel::IsLoading() const {
  const IGameObj* visual = VF::GetSafeObj(_modelHandle);
  return visual && visual->IsLoading() && !visual->ResName().empty();
}
bool CollapsibleModel::IsSwitching() const { return VF::IsValid(_nextModelHandle); }
// During a switch this and Progress speak of the old visual, not of the one that is coming.
bool CollapsibleModel::IsLoaded() const { return VF::IsLoaded(_modelHandle); }
float CollapsibleModel::Progress() const { return VF::GetProgress(_modelHandle); }
std::string CollapsibleModel::Name() const { return Format("CollapsibleMode_{0}_{1}", ObjId, VF::GetResName(_modelHandle)); }

std::string CollapsibleModel::GetDebugString() const {
  return Format("CollapsibleModel: objid={0},handle={1},Res={2},isLoaded={3}", ObjId, _modelHandle, VF::GetResName(_modelHandle),
                IsLoaded());
}

}  // namespace SlgGame::Collapsiable
