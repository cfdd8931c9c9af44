/*
 * Loads an instance of a resource and keeps what callers ask of it in _wanted, so that setters
 * work before the load and their values reach the next instance too. OnLoad requests the resource,
 * OnLoadRes takes the instance and applies the wishes, and OnDestroy undoes changes such as
 * switched children. With _autoCreateParent the main object is an empty one made here, and the
 * instance hangs below it. While _mainGo is null, the getters for place and visibility answer from
 * _wanted.
 */
#include "worldmap/view/visuals/components/GameObjectRender.h"

#include "engine/core/D.h"
#include "host/particles/ParticleSystemRenderer.h"
#include "worldmap/scene/Const.h"
#include "worldmap/view/environment/CSTimeOfDayPrefab.h"
#include "worldmap/view/visuals/GameObjectUtils.h"
#include "worldmap/view/visuals/IGameObj.h"
#include "worldmap/view/visuals/components/GameObjectMaterialEffect.h"

namespace Velkin::BigSceneFx::View {

using host::kNoRotation;
using VlkGame::D;
using EffectType = SlgGame::MaterialEffectParameterTypes;

void GameObjectRender::Start() {
  _resObj.OnResLoaded = {Owner(), &IGameObj::CompleteLoadResource};
  Enable(true);
}

void GameObjectRender::OnLoad() {
  // The empty object is the main object from here on, so it can be placed and attached before the
  // resource arrives.
  if (_autoCreateParent && !_autoCreateParentGo) _mainGo = _autoCreateParentGo = host::GameObject::Create(_name);
  // Without a resource the empty object is all there is, and the load is complete at once.
  if (_autoCreateParent && _resName.empty()) return Owner()->CompleteLoadResource();
  if (_resName.empty()) return;
  _resObj.Name(_resName);
  _resObj.Priority = Owner()->LoadPriority();
  _resObj.Load();
}

void GameObjectRender::OnLoadRes() {
  if (!_autoCreateParentGo) {
    _mainGo = _resObj.SceneObject();
  } else if (host::Transform* instance = _resObj.Transform()) {
    instance->Parent(_autoCreateParentGo->transform(), false);
    instance->LocalPosition(_wanted.localPosition.value_or(Vec3(0)));
    instance->LocalRotation(_wanted.localRotation.value_or(kNoRotation));
    instance->gameObject()->SetActive(true);  // spare ones come inactive
  }
  if (!_mainGo) return;
  if (!_name.empty()) _mainGo->Name(_name);
  // The first instance's own layer is noted, so Layer() can answer with it and a reload gives it
  // to the next one. A negative layer is kept but not applied.
  if (!_wanted.layer) _wanted.layer = _mainGo->Layer();
  else if (*_wanted.layer >= 0) _mainGo->SetLayerRecursively(*_wanted.layer);
  if (!_wanted.childName.empty()) SetChildVisible(_wanted.childName, _wanted.childVisible);
  // _parentBP outlasts a reload, and AttachTo then hangs the new object on the same point.
  if (_parentBP) AttachTo(_parentBP);
  else Place();
  _renderers.clear();
  GetAllRenderers();
  EnableRenderers();
  SetVisible(_wanted.visible);
}

void GameObjectRender::OnDestroy(bool isReload) {
  // Done while _renderers is still filled, so that the instance goes back with its renderers on.
  RenderVisible(true);
  if (!isReload) Detach();
  _mainGo = nullptr;
  _renderers.clear();
  for (const auto& [name, point] : _cachedBindPoints) point.LetRidersOff();
  _cachedBindPoints.clear();
  // Out of the created parent first, or the instance would be destroyed along with it below.
  if (host::Transform* instance = _resObj.Transform(); instance && _autoCreateParentGo) instance->Parent(nullptr);
  _resObj.Destroy();
  // Not before the instance is asleep: nothing on them may wake for a moment.
  for (const auto& child : std::exchange(_switchedChildren, {}))
    if (child) child->SetActive(!child->ActiveSelf());
  host::Destroy(std::exchange(_autoCreateParentGo, nullptr));
  if (isReload) return;
  _wanted = {};
  _name.clear();
  _resName.clear();
}

void GameObjectRender::Update() {
  for (auto& [name, point] : _cachedBindPoints) point.Update();
}

// World values are written after local ones and so win where both are set. That matches the last
// call: Position leaves localPosition standing, while LocalPosition drops the world position.
// After LocalPosition (1,0,0) and then Position (5,0,0) the object stands at world x = 5; in the
// other order only the local x = 1 is left. Rotation works the same way.
void GameObjectRender::Place() {
  host::Transform* transform = Transform();
  if (_wanted.localPosition) transform->LocalPosition(*_wanted.localPosition);
  if (_wanted.scale) transform->LocalScale(*_wanted.scale);
  if (_wanted.localRotation) transform->LocalRotation(*_wanted.localRotation);
  if (_wanted.position) transform->Position(*_wanted.position);
  if (_wanted.rotation) transform->Rotation(*_wanted.rotation);
}

// Before the load, world and local values aren't converted into each other: with only a local
// position set, this answers zero.
Vec3 GameObjectRender::Position() const { return _mainGo ? Transform()->Position() : _wanted.position.value_or(Vec3(0)); }
Vec3 GameObjectRender::LocalPosition() const {
  return _mainGo ? Transform()->LocalPosition() : _wanted.localPosition.value_or(Vec3(0));
}
Quat GameObjectRender::Rotation() const { return _mainGo ? Transform()->Rotation() : _wanted.rotation.value_or(kNoRotation); }
Quat GameObjectRender::LocalRotation() const {
  return _mainGo ? Transform()->LocalRotation() : _wanted.localRotation.value_or(kNoRotation);
}
Vec3 GameObjectRender::Scale() const { return _mainGo ? Transform()->LocalScale() : _wanted.scale.value_or(Vec3(1)); }

void GameObjectRender::Position(const Vec3& position) {
  _wanted.position = position;
  if (_mainGo) Transform()->Position(position);
}

void GameObjectRender::LocalPosition(const Vec3& position) {
  _wanted.localPosition = position;
  _wanted.position.reset();
  if (_mainGo) Transform()->LocalPosition(position);
}

void GameObjectRender::Rotation(const Quat& rotation) {
  _wanted.rotation = rotation;
  if (_mainGo) Transform()->Rotation(rotation);
}

void GameObjectRender::LocalRotation(const Quat& rotation) {
  _wanted.localRotation = rotation;
  _wanted.rotation.reset();
  if (_mainGo) Transform()->LocalRotation(rotation);
}

void GameObjectRender::Scale(const Vec3& scale) {
  _wanted.scale = scale;
  if (_mainGo) Transform()->LocalScale(scale);
}

void GameObjectRender::Layer(int layer) {
  if (layer == Layer()) return;
  _wanted.layer = layer;
  for (host::Renderer* renderer : _renderers)
    if (renderer && layer >= 0) renderer->gameObject()->Layer(layer);
}

void GameObjectRender::SetVisible(bool visible) {
  _wanted.visible = visible;
  if (_mainGo) _mainGo->SetActive(visible);
}

void GameObjectRender::RenderVisible(bool visible) {
  if (visible != std::exchange(_renderVisible, visible)) EnableRenderers();
}

// Particle renderers are left as they are. ForceHide is the reverse of _renderVisible, so lamps
// are switched where the two are equal.
void GameObjectRender::EnableRenderers() const {
  for (host::Renderer* renderer : _renderers)
    if (renderer && renderer->Enabled() != _renderVisible && !dynamic_cast<host::ParticleSystemRenderer*>(renderer))
      renderer->Enabled(_renderVisible);
  if (!_mainGo) return;
  for (auto* lamps : _mainGo->GetComponentsInChildren<CSTimeOfDayPrefab>(true))
    if (lamps->ForceHide() == _renderVisible) lamps->ForceHide(!_renderVisible);
}

const std::vector<Ref<host::Renderer>>& GameObjectRender::GetAllRenderers() {
  // Inactive children count too. Once filled, the list stays until the next load or destroy, so
  // renderers added later aren't in it.
  if (_renderers.empty() && _mainGo) Collect(*_mainGo, true, _renderers);
  return _renderers;
}

void GameObjectRender::SetChildVisible(const std::string& childName, bool visible) {
  host::Transform* found = _mainGo ? Transform()->Find(childName) : nullptr;
  if (!found) {
    _wanted.childName = childName;
    _wanted.childVisible = visible;
  } else if (Ref<host::GameObject> child = found->gameObject(); child->ActiveSelf() != visible) {
    child->SetActive(visible);
    // The list holds children that differ from how they came. Hiding one that came active adds it;
    // showing it again finds it there and takes it out, so OnDestroy flips only what is still
    // changed.
    if (!std::erase(_switchedChildren, child)) _switchedChildren.push_back(child);
  }
}

IBindingPoint* GameObjectRender::GetBindingPoint(const std::string& name) {
  if (!_mainGo) return nullptr;
  // One point per name, and a map doesn't move its entries, so a pointer handed out stays good
  // while further names are added.
  if (auto known = _cachedBindPoints.find(name); known != _cachedBindPoints.end()) return &known->second;
  host::Transform* transform = GameObjectUtils::GetBindPoint(_mainGo, name);
  return transform ? &_cachedBindPoints.try_emplace(name, transform).first->second : nullptr;
}

// A GameObjectBindingPoint carries the transform itself and needs a loaded object, so before the
// load only the point is noted and OnLoadRes calls this again. Other points are told of the
// entity, loaded or not.
void GameObjectRender::AttachTo(IBindingPoint* point) {
  if (!point) return D::Error("[GameObjectRender.AttachTo] bindingpoint is null!");
  bool again = point == _parentBP.get();
  if (!again) LeaveParentPoint();
  _parentBP = point;
  auto* onTransform = dynamic_cast<GameObjectBindingPoint*>(point);
  if (!onTransform) {
    // Once only, or Detach would leave it following.
    if (!again) point->OnAttachEntity(Owner());
  } else if (_mainGo) {
    onTransform->Carry(Transform());
    Place();
  }
}

void GameObjectRender::LeaveParentPoint() {
  // Emptied before the calls below; a pooled point is released last, as it must not be used after
  // that.
  IBindingPoint* point = std::exchange(_parentBP, nullptr);
  if (!point) return;
  point->OnDetachEntity(Owner());
  if (auto* onTransform = dynamic_cast<GameObjectBindingPoint*>(point); onTransform && onTransform->IsFromPool())
    GameObjectBindingPoint::Release(onTransform);
}

void GameObjectRender::Detach() {
  if (!_parentBP.Assigned()) return;
  LeaveParentPoint();
  if (_mainGo) Transform()->Parent(nullptr);
}

GameObjectMaterialEffect* GameObjectRender::Effects(const char* operation) const {
  auto* effects = Owner()->GetArchetypeComponent<GameObjectMaterialEffect>();
  if (!effects)
    D::Error("[GameObjectRender.{0}] not found ArchetypeComponent: GameObjectMaterialEffect， Name={1}", operation, _name);
  return effects;
}

void GameObjectRender::SetTransparent(float alpha) {
  // An untouched visual has transparent 1, so SetOpaque on it returns here without adding an
  // effect.
  if (std::abs(alpha - _wanted.transparent) < 0.000001f) return;
  _wanted.transparent = host::Clamp01(alpha);
  auto* effects = Owner()->GetArchetypeComponent<GameObjectMaterialEffect>();
  if (!effects) return D::Error("[GameObject.SetTransparent] not found ArchetypeComponent: GameObjectMaterialEffect");
  // The shader property takes the hidden share: alpha 0.3 is passed as 0.7.
  effects->AddMaterialEffect({.ShaderPropertyID = Const::ShaderPropertyID_HidePercent, .FloatValue = 1 - _wanted.transparent});
}

void GameObjectRender::ChangeColor(const host::Color& color, float) {
  constexpr const char* kKeepsItsColor = "nochangecolor";
  GameObjectMaterialEffect* effects = Effects("ChangeColor");
  if (!effects) return;
  effects->AddShaderKeyWordEffect("_CHANGECOLOR", true, Const::TagChangeColor, kKeepsItsColor);
  effects->AddMaterialEffect({.ParameterType = EffectType::Color,
                              .ShaderPropertyID = Const::ShaderPropertyID_ChangeColor,
                              .Tag = Const::TagChangeColor,
                              .ExcludeNameKey = kKeepsItsColor,
                              .ColorValue = color});
}

void GameObjectRender::SetZOffset(float offset) {
  if (GameObjectMaterialEffect* effects = Effects("SetZOffset"))
    effects->AddMaterialEffect(
        {.Name = "_OffsetUnits", .ShaderPropertyID = Const::ShaderPropertyID_OffsetUnits, .FloatValue = offset});
}

}  // namespace Velkin::BigSceneFx::View
