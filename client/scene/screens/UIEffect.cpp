/*
 * Loads, plays and ends an effect on a screen node. LoadEffect waits out any delay, then Load
 * either copies the template on the spot or adds a named entity to the scene, which reports back
 * through OnEntityLoaded. Both ways meet in RefreshOrderAndScale, which sets the drawing order,
 * starts the play if one is due and tells the listeners. Restart sets a timer for the end of the
 * play. DisposeActor gives a named entity back and undoes the changes to its renderers.
 */
#include "scene/screens/UIEffect.h"

#include "engine/core/D.h"
#include "engine/core/TimerMod.h"
#include "engine/core/VlkRoot.h"
#include "host/animation/Animation.h"
#include "host/canvas/Canvas.h"
#include "host/draw/Camera.h"
#include "host/objects/Copies.h"
#include "host/particles/ParticleSystem.h"
#include "host/particles/ParticleSystemRenderer.h"
#include "scene/entities/DefaultEntityArchetypes.h"
#include "scene/entities/VlkEntityGameObject.h"
#include "scene/entities/VlkEntityParticleEffect.h"
#include "scene/scenes/VlkSceneEntityContainer.h"
#include "ui/widgets/effects/UIEffectMask.h"

using namespace Velkin::Entities;
using Velkin::Scenes::VlkSceneEntityExtensions;

namespace VlkGame {

REGISTER(UIEffect);

namespace {

Velkin::Scenes::ISceneManager* Scenes() { return Velkin::SceneManagerExtensions::GetSceneManager(Velkin::Vlk::Root()); }

}  // namespace

std::string UIEffect::FileOf(const std::string& name) {
  // "fire" becomes "fire.prefab"; an empty name stays empty, which Load takes as nothing to show.
  return name.empty() || name.find(".prefab") != name.npos ? name : name + ".prefab";
}

void UIEffect::FindCanvas() {
  if (!UICanvas) UICanvas = gameObject()->GetComponentInParent<host::Canvas>();
}
void UIEffect::OnEnable() {
  // Nothing is asked to play here: an automatic effect starts from RefreshOrderAndScale once it
  // has loaded.
  if (!IsLoadFinish && (IsAutoPlaying || Preload)) LoadEffect(false, false);
  else if (IsAutoPlaying) RePlay();
}
void UIEffect::OnDisable() {
  // The routines stopped below can't clear m_Delaying themselves, and if it stayed set no later
  // wait would start.
  m_Delaying = ManualPlaying = false;
  if (!IsAutoPlaying) EffectVisible(false);
  CancelEnd();
  StopAllRoutines();
}
void UIEffect::OnDestroyed() {
  Component::OnDestroyed();
  DisposeActor();
}
// The copy gets its own, and finds the canvas above it as this has done.
void UIEffect::OnCopied(const host::Copies& copies) {
  host::DestroyNow(copies.Of(m_ActorGameObject.get()));
  // A canvas that was set to something other than the nearest one above is kept in the copy.
  if (UICanvas == gameObject()->GetComponentInParent<host::Canvas>()) copies.Of(this)->UICanvas = nullptr;
}

bool UIEffect::IsRealTime() {
  FindCanvas();
  // A template needs a canvas; without one the effect comes by name even if Prefab is set.
  return !Prefab || !UICanvas;
}

void UIEffect::PlayEffect(bool isForceChange) {
  if (IsLoadFinish) return RePlay();
  // Remembers the request until Restart, so that it survives a wait, a load or a change of scene.
  ManualPlaying = true;
  LoadEffect(isForceChange, true);
}
void UIEffect::PlayNewEffect(const std::string& prefabeName) {
  PrefabName = prefabeName;
  // Makes PlayEffect load rather than replay the old effect.
  IsLoadFinish = false;
  PlayEffect(false);
}
void UIEffect::PlayNewEffectForce(const std::string& prefabName) {
  PrefabName = prefabName;
  IsLoadFinish = false;
  DisposeActor();
  Prefab = nullptr;
  PlayEffect(true);
}

void UIEffect::LoadEffect(bool force, bool play) {
  // The entity was named with the ending, so the comparison below needs it too.
  PrefabName = FileOf(PrefabName);
  if (!force && EffectEntity && EffectEntity->IsLoading() && EffectEntity->Name() == PrefabName) {
    if (play) EffectEntity->Visible(true);
    return;
  }
  if (EffectDelay <= 0) return Load(play);
  if (force) {
    StopAllRoutines();
    m_Delaying = false;
  }
  // One wait at a time. A second request joins it, and ManualPlaying still gets that one played.
  if (!m_Delaying && gameObject()->ActiveInHierarchy()) StartRoutine(LoadLater(play));
}
host::Routine UIEffect::LoadLater(bool play) {
  m_Delaying = true;
  co_await host::Seconds(EffectDelay);
  m_Delaying = false;
  // The name is read only now, so the latest one given during the wait is loaded.
  Load(play);
}

void UIEffect::Load(bool play) {
  IsLoadFinish = false;
  if (!IsRealTime()) {
    if (transform()->IsChildOf(Prefab->transform()))  // each copy would make the next one
      return D::Error("[UIEffect] {0} can't show {1}, which it is a part of", Name(), Prefab->Name());
    host::DestroyNow(m_ActorGameObject);
    m_ActorGameObject = host::GameObject::Instantiate(Prefab, transform());
    host::Camera* main = host::Camera::Main();
    if (main && !main->Overlays().empty()) UICanvas->WorldCamera(main->Overlays()[0]);
    return RefreshOrderAndScale();
  }
  DisposeActor();
  // The old effect's timer would otherwise end the new one.
  CancelEnd();
  if (PrefabName.empty()) return;  // its owner names one later
  if (!Scenes() || !Scenes()->Scene()) return D::Error("[UIEffect] there is no scene to load {0} into", PrefabName);
  EntityPtr entity = VlkSceneEntityExtensions::AddEntity(Scenes(), PrefabName, DefaultEntityArchetypes::EffectEntity());
  EffectEntity = entity;
  entity->Visible(play);
  // Both handlers are in place before Load, in case it finishes at once.
  entity->OnLoadResource() += {this, &UIEffect::OnEntityLoaded};
  Scenes()->OnLeaveScene() += {this, &UIEffect::OnLeaveScene};
  entity->Load(false);
}

// The scene has taken the entity along; the screen stays.
void UIEffect::OnLeaveScene() {
  DisposeActor();
  // A disabled node loads again from OnEnable, since DisposeActor has cleared IsLoadFinish.
  if (!ActiveAndEnabled()) return;
  if (ManualPlaying) LoadEffect(false, true);  // it was asked for and hadn't come yet
  else OnEnable();
}

void UIEffect::OnEntityLoaded() {
  m_ActorGameObject = VlkEntityGameObject::Of(EffectEntity.get());
  // IsLoadFinish stays false and no listener is told.
  if (!m_ActorGameObject) return;
  m_ActorGameObject->transform()->Parent(transform(), false);
  EffectEntity->Scale(Vec3(1));
  EffectEntity->LocalPosition(Vec3(0));
  EffectEntity->LocalRotation(Quat(1, 0, 0, 0));
  RefreshOrderAndScale();
}

void UIEffect::RefreshOrderAndScale() {
  // Set before Restart, which does nothing without it.
  IsLoadFinish = true;
  Duration = GetDuration(m_ActorGameObject);
  FindCanvas();
  int base = (UICanvas ? UICanvas->SortingOrder() : 0) + CustomOrder;
  bool masked = gameObject()->GetComponentInParent<UIEffectMask>();
  m_CacheOrder.clear();
  for (auto* renderer : m_ActorGameObject->GetComponentsInChildren<host::ParticleSystemRenderer>(true)) {
    // The order as it came is kept for DisposeActor. With a canvas at 100, CustomOrder 5 and a
    // renderer at 2, the result is 107.
    m_CacheOrder.push_back({renderer, renderer->SortingOrder(), renderer->VisibleInsideMask()});
    renderer->SortingOrder(base + renderer->SortingOrder());
    if (m_Maskable) renderer->VisibleInsideMask(masked);
  }
  // One that waits for its next play begins with that.
  if (!m_Delaying && (ManualPlaying || (IsAutoPlaying && ActiveAndEnabled()))) Restart();
  OnLoadFinish(m_ActorGameObject);
}

void UIEffect::RePlay() {
  if (EffectDelay <= 0) Restart();
  else if (!m_Delaying && ActiveAndEnabled()) StartRoutine(PlayLater());
}
host::Routine UIEffect::PlayLater() {
  EffectVisible(false);
  m_Delaying = true;
  co_await host::Seconds(EffectDelay);
  m_Delaying = false;
  // PlayNewEffect during the wait starts no routine of its own, so this one has to load for it.
  if (!IsLoadFinish && ManualPlaying) Load(true);  // another one, asked for meanwhile
  else Restart();
}
void UIEffect::Restart() {
  if (!IsLoadFinish) return;
  ManualPlaying = false;
  // Switching off and on again is what begins the play anew.
  EffectVisible(false);
  EffectVisible(true);
  CancelEnd();
  // With no duration there is no timer, and OnPlayEnd isn't called for this play.
  if (Duration > 0) TimerMod::SetTimeout({this, &UIEffect::OnTimeUp}, Duration);
}
void UIEffect::OnTimeUp() {
  if (PlayFinishHide) EffectVisible(false);
  OnPlayEnd(true);
}
void UIEffect::CancelEnd() { TimerMod::RemoveTimeaction({this, &UIEffect::OnTimeUp}); }

bool UIEffect::Pause() {
  if (auto* particles = ComponentOf<VlkEntityParticleEffect>(EffectEntity.get()); particles && IsLoadFinish) particles->Pause();
  // Tells whether the effect has loaded, not whether anything was paused.
  return IsLoadFinish;
}
bool UIEffect::Resume() {
  if (auto* particles = ComponentOf<VlkEntityParticleEffect>(EffectEntity.get()); particles && IsLoadFinish) particles->Resume();
  return IsLoadFinish;
}

bool UIEffect::EffectVisible() {
  if (IsRealTime()) return EffectEntity && EffectEntity->Visible();
  return m_ActorGameObject && m_ActorGameObject->ActiveSelf();
}
void UIEffect::EffectVisible(bool visible) {
  if (IsRealTime()) {
    if (EffectEntity) EffectEntity->Visible(visible);
    // A hidden entity no longer reports the end of its play.
    if (!visible) CancelEnd();
  } else if (m_ActorGameObject) {
    m_ActorGameObject->SetActive(visible);
  }
}

void UIEffect::DisposeActor() {
  // Taken out first, so that a call arriving while the entity is being removed finds nothing left
  // to do.
  EntityPtr entity = std::exchange(EffectEntity, nullptr);
  if (!entity) return;
  for (const Raised& raised : std::exchange(m_CacheOrder, {}))
    if (raised.renderer) {
      // Without this a reused renderer left at 107 would next be raised to 212.
      raised.renderer->SortingOrder(raised.order);
      raised.renderer->VisibleInsideMask(raised.insideMask);
    }
  m_ActorGameObject = nullptr;
  IsLoadFinish = false;
  entity->OnLoadResource() -= {this, &UIEffect::OnEntityLoaded};
  if (Scenes()) Scenes()->OnLeaveScene() -= {this, &UIEffect::OnLeaveScene};
  if (Scenes() && Scenes()->Scene()) VlkSceneEntityExtensions::RemoveEntity(Scenes(), entity.get());
}

float UIEffect::GetDuration(const host::GameObject* go) {
  float longest = 0;
  if (!go) return longest;
  for (auto* system : go->GetComponentsInChildren<host::ParticleSystem>(true)) {
    if (!system->Emission().enabled) continue;
    const host::ParticleMain& main = system->Main();
    // With steady emission, delay 0.5, duration 1 and lifetime up to 3 give 3.5 seconds; without
    // it, 1.5.
    float lasts = system->Emission().rateOverTime > 0 ? std::max(main.duration, main.startLifetime.max) : main.duration;
    longest = std::max(longest, main.startDelay + lasts);
  }
  for (auto* animation : go->GetComponentsInChildren<host::Animation>(true))
    if (animation->Enabled() && animation->Clip()) longest = std::max(longest, animation->Clip()->Length());
  return longest;
}

void UIEffect::PostProcess() {
  // Clearing Prefab makes IsRealTime true, so the exported node loads by name. All of the node's
  // children go, not just the effect.
  if (Prefab) PrefabName = std::exchange(Prefab, nullptr)->Name() + ".prefab";
  while (transform()->ChildCount() > 0) host::DestroyNow(transform()->Child(0)->gameObject());
}

// Only settings are listed; what a load or play changes, such as IsLoadFinish, is left out.
void UIEffect::Fields(host::FieldList& f) {
  f("CustomOrder", CustomOrder);
  f("UICanvas", UICanvas);
  f("Prefab", Prefab);
  f("PrefabName", PrefabName);
  f("EffectDelay", EffectDelay);
  f("IsAutoPlaying", IsAutoPlaying);
  f("Preload", Preload);
  f("PlayFinishHide", PlayFinishHide);
  f("NodePath", NodePath);
  f("Maskable", m_Maskable);
}

}  // namespace VlkGame
