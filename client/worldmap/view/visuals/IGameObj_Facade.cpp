/*
 * Forwards what the map's code asks of a visual to the component that does it. Looks, place and
 * attachment go to the render, and are skipped where there is none. Clicks, map levels, animation,
 * particles, lines and fades need a component of the archetype, found through Require. Tweens and
 * material effects go through GetOrAdd, which adds the component when it is first needed.
 */
#include "engine/core/D.h"
#include "worldmap/scene/Const.h"
#include "worldmap/scene/paths/BPVector3.h"
#include "worldmap/view/visuals/IGameObj.h"
#include "worldmap/view/visuals/MapLodFSMParam.h"
#include "worldmap/view/visuals/components/Animation.h"
#include "worldmap/view/visuals/components/ClickInfo.h"
#include "worldmap/view/visuals/components/GameObjectMaterialEffect.h"
#include "worldmap/view/visuals/components/GameObjectRender.h"
#include "worldmap/view/visuals/components/Line.h"
#include "worldmap/view/visuals/components/MapLodFSM.h"
#include "worldmap/view/visuals/components/Particle.h"
#include "worldmap/view/visuals/components/TweenAlpha.h"
#include "worldmap/view/visuals/components/TweenAnimation.h"

namespace Velkin::BigSceneFx::View {

// Searches the archetype's components alone, so one added later doesn't count. The result is null
// after the log, and each caller must check it.
template <class T>
T* IGameObj::Require(const char* operation) const {
  T* component = GetArchetypeComponent<T>();
  if (!component) VlkGame::D::Error("[IGameObj_Facade.{0}] not found component: {1}", operation, host::ShortName(typeid(T)));
  return component;
}

// Never null, so callers use the result unchecked. The AddComponent called here is IGameObj's own:
// it starts the component and, on a loaded visual, also runs OnLoadRes and OnPostLoad, so that it
// can work at once.
template <class T>
T* IGameObj::GetOrAdd() {
  T* component = GetComponent<T>();
  return component ? component : AddComponent<T>();
}

const std::string& IGameObj::ResName() const {
  // Static because a reference is returned, which must outlive the call.
  static const std::string none;
  return _render ? _render->ResName() : none;
}

void IGameObj::ResName(const std::string& name) {
  if (!_render || name == _render->ResName()) return;
  _render->ResName(name);
  // Loads nothing by itself. The flag isn't taken back: on a loaded visual, going from A to B and
  // back to A still makes the next Load reload. If A is still loading when B is set, Load sees
  // that B differs from _loadingRes and starts over.
  NeedReload = true;
}

// Without a render, InvalidPos tells the caller that there is no position, while rotation and
// scale fall back to values that change nothing.
Vec3 IGameObj::Position() const { return _render ? _render->Position() : Const::InvalidPos; }
Vec3 IGameObj::LocalPosition() const { return _render ? _render->LocalPosition() : Const::InvalidPos; }
Quat IGameObj::Rotation() const { return _render ? _render->Rotation() : host::kNoRotation; }
Quat IGameObj::LocalRotation() const { return _render ? _render->LocalRotation() : host::kNoRotation; }
Vec3 IGameObj::Scale() const { return _render ? _render->Scale() : Vec3(1); }
IBindingPoint* IGameObj::GetBindingPoint(const std::string& name) const {
  return _render ? _render->GetBindingPoint(name) : nullptr;
}
// Where the target has no render the point is null, and null is what this visual's render is then
// given.
void IGameObj::AttachTo(IGameObj& target) { AttachTo(target.GetBindingPoint("self")); }

host::GameObject* IGameObj::TryGetGameObject() const {
  // Only a GameObjectRender has a scene object to give. Another kind of render, or none, makes the
  // cast null.
  auto* render = dynamic_cast<GameObjectRender*>(_render);
  return render ? render->SceneObject() : nullptr;
}

// This and the setters down to SetZOffset test for a render, not for a finished load, because the
// render itself keeps what is set early.
void IGameObj::Position(const Vec3& position) {
  if (_render) _render->Position(position);
}

void IGameObj::LocalPosition(const Vec3& position) {
  if (_render) _render->LocalPosition(position);
}

void IGameObj::Rotation(const Quat& rotation) {
  if (_render) _render->Rotation(rotation);
}

void IGameObj::LocalRotation(const Quat& rotation) {
  if (_render) _render->LocalRotation(rotation);
}

void IGameObj::Scale(const Vec3& scale) {
  if (_render) _render->Scale(scale);
}

void IGameObj::Visible(bool visible) {
  if (_render) _render->Visible(visible);
}

void IGameObj::RenderVisible(bool visible) {
  if (_render) _render->RenderVisible(visible);
}

void IGameObj::Layer(int layer) {
  if (_render) _render->Layer(layer);
}

void IGameObj::AttachTo(IBindingPoint* target) {
  if (_render) _render->AttachTo(target);
}

void IGameObj::Detach() {
  if (_render) _render->Detach();
}

void IGameObj::SetTransparent(float alpha) {
  if (_render) _render->SetTransparent(alpha);
}

void IGameObj::SetOpaque() {
  if (_render) _render->SetOpaque();
}

void IGameObj::SetChildVisible(const std::string& child, bool visible) {
  if (_render) _render->SetChildVisible(child, visible);
}

void IGameObj::SetCanOverride(bool can) {
  if (_render) _render->SetCanOverride(can);
}

void IGameObj::SetCanFall(bool can) {
  if (_render) _render->SetCanFall(can);
}

void IGameObj::SetCanFire(bool can) {
  if (_render) _render->SetCanFire(can);
}

void IGameObj::SetResType(int resType) {
  if (_render) _render->SetResType(resType);
}

void IGameObj::ChangeColor(const host::Color& color, float saturation) {
  if (_render) _render->ChangeColor(color, saturation);
}

void IGameObj::SetZOffset(float offset) {
  if (_render) _render->SetZOffset(offset);
}

void IGameObj::SetClickInfo(int dataType, int64_t id1, int64_t id2) {
  // Require has already logged a missing component, so the call is just dropped. The same holds
  // for the other users of Require below.
  if (auto* click = Require<ClickInfo>("SetClickInfo")) click->SetClickInfo(dataType, id1, id2);
}

void IGameObj::SetMapLodFSMParam(MapLodFSMParam* param) {
  if (auto* machine = Require<MapLodFSM>("SetMapLodFSMParam")) machine->SetParam(param);
}

void IGameObj::SetMapLodFSM(bool enable) {
  if (auto* machine = Require<MapLodFSM>("SetMapLodFSM")) machine->Enable(enable);
}

void IGameObj::OnMapLodChanged(int lod) {
  // Asks the archetype directly instead of through Require, so that a visual without a MapLodFSM
  // logs nothing.
  if (auto* machine = GetArchetypeComponent<MapLodFSM>()) machine->OnMapLodChange(lod);
}

// Null, after a log, where the archetype has no Animation; the caller must check.
IAnimation* IGameObj::GetAnimationInterface() const { return Require<Animation>("GetAnimationInterface"); }

void IGameObj::PlayParticle() {
  // Uses the hook that Resume tells to all components, but here the Particle alone hears it. To
  // that component, playing and resuming are the same call.
  if (auto* particle = Require<Particle>("PlayParticle")) particle->OnResume();
}

void IGameObj::SetParticleSpeed(float speed) {
  if (auto* particle = Require<Particle>("SetParticleSpeed")) particle->SetParticleSpeed(speed);
}

void IGameObj::SetLineVisiable(bool visible) {
  if (auto* line = Require<Line>("SetLineVisiable")) line->SetLineVisiable(visible);
}

void IGameObj::SetLinePositions(LinePoints posList, bool duplicate, const std::vector<bool>& ignoreHeight,
                                const std::vector<int>& segmentIndexs, float midPathOffset) {
  if (auto* line = Require<Line>("SetLinePositions"))
    line->SetPositions(std::move(posList), duplicate, ignoreHeight, segmentIndexs, midPathOffset);
}

void IGameObj::SetLinePositions(RoutePoints posList, bool, bool isSegment, float midPathOffset) {
  // Made anew for each call, because the line is handed shared ownership; a reused vector would
  // change under a line that still holds it.
  auto points = std::make_shared<std::vector<Vec3>>();
  // These two lists are scratch space that keeps its capacity between calls. All visuals share
  // them, so calls must not overlap, and their contents hold only until the next call.
  static std::vector<bool> ignoreHeight;
  static std::vector<int> segments;
  segments.clear();
  ECS::Zarn::BPVector3::ParseVector3(posList, *points, ignoreHeight, segments);
  // Segment indexes are passed on only if asked for and if there are at least two: 0 and 4 stay, a
  // lone 4 is dropped, and the line then gets an empty list.
  if (!isSegment || segments.size() < 2) segments.clear();
  SetLinePositions(std::move(points), false, ignoreHeight, segments, midPathOffset);
}

void IGameObj::SetLineCenterPositions(const Vec3& pos) {
  if (auto* line = Require<Line>("SetLinePositions")) line->SetLineCenterPositions(pos);
}

void IGameObj::FadeIn(float duration) {
  auto* fade = Require<TweenAlpha>("FadeIn");
  // Leaves before Visible, so a visual without a TweenAlpha keeps the visibility that it had.
  if (!fade) return;
  fade->FadeIn(duration);
  // Comes after the fade has been set up, and undoes the hiding that an earlier FadeOut ended
  // with.
  Visible(true);
}

void IGameObj::FadeOut(float duration) {
  // The true asks for hiding at the end of the fade. Without a TweenAlpha nothing is hidden at
  // all.
  if (auto* fade = Require<TweenAlpha>("FadeOut")) fade->Fadeout(duration, true);
}

void IGameObj::DoMove(const Vec3& endValue, float duration, Func<void> complete) {
  // All six Do calls share the one TweenAnimation of the visual. The callback is moved along, not
  // copied.
  GetOrAdd<TweenAnimation>()->DoMove(endValue, duration, std::move(complete));
}

void IGameObj::DoLocalMove(const Vec3& endValue, float duration, Func<void> complete) {
  GetOrAdd<TweenAnimation>()->DoLocalMove(endValue, duration, std::move(complete));
}

void IGameObj::DoRotation(const Vec3& endValue, float duration, Func<void> complete) {
  GetOrAdd<TweenAnimation>()->DoRotation(endValue, duration, std::move(complete));
}

void IGameObj::DoLocalRotation(const Vec3& endValue, float duration, Func<void> complete) {
  GetOrAdd<TweenAnimation>()->DoLocalRotation(endValue, duration, std::move(complete));
}

void IGameObj::DoScale(const Vec3& endValue, float duration, Func<void> complete) {
  GetOrAdd<TweenAnimation>()->DoScale(endValue, duration, std::move(complete));
}

void IGameObj::DoJump(const Vec3& endValue, float jumpPower, int numJumps, float duration, Func<void> complete) {
  GetOrAdd<TweenAnimation>()->DoJump(endValue, jumpPower, numJumps, duration, std::move(complete));
}

void IGameObj::AddMaterialEffect(const SlgGame::MaterialEffectParameterInfo& effInfo) {
  GetOrAdd<GameObjectMaterialEffect>()->AddMaterialEffect(effInfo);
}

void IGameObj::ClearMaterialEffect(bool destroyComponent) {
  // GetComponent rather than GetOrAdd, as clearing should not create a component just to empty it.
  auto* effects = GetComponent<GameObjectMaterialEffect>();
  if (!effects) return;
  effects->ClearMaterialEffect();
  // The effects are cleared first, since the pointer must not be used after this. RemoveComponent
  // passes over the archetype's own components, so one of those stays, merely cleared.
  if (destroyComponent) RemoveComponent(effects);
}

}  // namespace Velkin::BigSceneFx::View
