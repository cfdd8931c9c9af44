/*
 * Holds two steps: one moves the view to a camera loaded for the act, the other shakes the virtual
 * camera that has the view. For the first, PreloadAsset puts a hidden camera entity in the scene,
 * Trigger waits for it if it is not loaded yet, and TakeView shows it, sets up its virtual camera
 * and starts an animation. DestroyAct undoes this and removes the entity. The second finds the
 * active virtual camera on each trigger and switches its shake component off and on for Pause and
 * Resume. What a run has in hand is kept in its step state.
 */
#include "scene/acts/steps/EntityActCardBattleSkillCamera.h"

#include "facade/CardBattle.h"
#include "host/base/Random.h"
#include "host/draw/Camera.h"
#include "host/objects/Fields.h"
#include "host/rig/VirtualCamera.h"
#include "render/camera/CameraShake.h"
#include "scene/animation/VlkAnimator.h"
#include "scene/base/GameObjectUtils.h"
#include "scene/base/Services.h"
#include "scene/cameras/IVlkCamera.h"
#include "scene/entities/DefaultEntityArchetypes.h"
#include "scene/entities/VlkEntityGameObject.h"
#include "scene/scenes/VlkSceneEntityContainer.h"

using namespace Velkin::Entities;
using namespace Velkin::Scenes::Base;
using host::GameObject;
using host::Transform;
using host::VirtualCamera;
using Velkin::Entities::Animation::Mechanim::VlkAnimator;
using Velkin::Scenes::VlkSceneEntityExtensions;

namespace SlgGame::Entities::Act {

REGISTER(EntityActCardBattleSkillCamera);
REGISTER(EntityActCardBattleCameraShake);

namespace {

constexpr const char* kNodeName = "ActVirtualCamera";

// Looks for a real camera first, then a virtual one, then a node with the fixed name. If there is
// none, it adds that node below the last of the first children, where a later search by name can
// find it.
GameObject* CameraNode(GameObject& object, Ref<host::Camera>& switchedOff) {
  if (auto* real = object.GetComponentInChildren<host::Camera>()) {
    // Only a camera that was on is remembered, so DestroyAct does not switch on one that was off
    // before.
    if (real->Enabled()) switchedOff = real;
    real->Enabled(false);
    return real->gameObject();
  }
  if (auto* rigged = object.GetComponentInChildren<VirtualCamera>()) return rigged->gameObject();
  if (Transform* named = EntityActCardBattleSkillCamera::GetTransform(object.transform(), kNodeName)) return named->gameObject();
  return GameObject::Create(kNodeName, EntityActCardBattleSkillCamera::GetSubTransform(object.transform()));
}

}  // namespace

struct EntityActCardBattleSkillCamera::States : Velkin::Entities::Act::ActStepState {
  EntityPtr cameraEntity;
  Ref<VlkAnimator> animator;
  Ref<VirtualCamera> rigVirtualCamera;
  Ref<host::Camera> switchedOff;
  std::vector<std::string> RandomList;  // still to be played
};

Transform* EntityActCardBattleSkillCamera::GetTransform(Transform* root, const std::string& name) {
  GameObject* found = Velkin::Scene::Utils::GameObjectUtils::GetGameObjectByName(root->gameObject(), name);
  return found ? found->transform() : nullptr;
}

Transform* EntityActCardBattleSkillCamera::GetSubTransform(Transform* root) {
  // A root without children is its own answer.
  return root->ChildCount() ? GetSubTransform(root->Child(0)) : root;
}

void EntityActCardBattleSkillCamera::Fields(host::FieldList& f) {
  EntityActComponent::Fields(f);
  f("cameraPrefabName", cameraPrefabName);
  f("randomName", randomName);
  f("FixSensorSize", FixSensorSize);
  f("CameraSensorSize", CameraSensorSize);
}

STTask<> EntityActCardBattleSkillCamera::PreloadAsset(Run& run) {
  if (cameraPrefabName.empty()) return {};
  // Gives up a camera the run already has, so it does not hold two.
  DestroyAct(run);
  EntityPtr camera = VlkSceneEntityExtensions::AddEntity(TheScenes(), cameraPrefabName, DefaultEntityArchetypes::StandardEntity());
  // Stored before loading starts, so that DestroyAct can remove a camera that is still loading and
  // Trigger can tell that it was replaced.
  TakeState<States>(run).cameraEntity = camera;
  camera->Visible(false);
  return camera->Load(false);
}

// Takes the run by value, which keeps it alive across the wait. OnTrigger drops the returned task,
// so exceptions are logged here.
STTask<> EntityActCardBattleSkillCamera::Trigger(Velkin::Entities::Act::ActPtr run) {
  Ref<EntityActCardBattleSkillCamera> self = this;
  try {
    States& state = TakeState<States>(*run);
    // A preloaded camera that is still loading is not waited for: PreloadAsset removes it and
    // starts a new one.
    if (!state.cameraEntity || !state.cameraEntity->IsLoaded()) {
      STTask<> load = PreloadAsset(*run);
      EntityPtr camera = state.cameraEntity;
      co_await load;
      // Much may have changed during the wait. The step may be gone, there may be no camera for
      // want of a prefab name, the load may have failed, or DestroyAct may have emptied
      // cameraEntity, which then no longer equals the local copy.
      if (!self || !camera || state.cameraEntity != camera || !camera->IsLoaded()) co_return;
    }
    TakeView(*run, state);
  } catch (...) {
    LogException();
  }
}

void EntityActCardBattleSkillCamera::TakeView(Run& run, States& state) const {
  // A copy of its own keeps the entity alive while the hook below runs, even if that empties the
  // state.
  EntityPtr camera = state.cameraEntity;
  camera->Visible(true);
  Facade::CardBattle::SetCameraToSkillPoint(camera.get(), true);
  if (state.cameraEntity != camera) return;  // the hook has stopped the act
  GameObject& object = *VlkEntityGameObject::Of(camera.get());

  VirtualCamera* view = state.rigVirtualCamera = CameraNode(object, state.switchedOff)->GetOrAddComponent<VirtualCamera>();
  view->transform()->LocalPosition(Vec3(0));
  view->physical = true;
  // CameraSensorSize counts only with FixSensorSize set.
  view->sensorSize = FixSensorSize ? CameraSensorSize : host::Vec2(9, 9);
  view->fieldOfView = 49.13f;
  view->farClip = 95;
  view->priority = 999;
  view->Enabled(true);

  VlkAnimator* animator = state.animator = object.GetComponentInChildren<VlkAnimator>();
  if (!animator) return;
  auto& bag = state.RandomList;
  // Refilled only when empty. With A, B and C, playing B leaves A and C for the next triggers; the
  // fourth trigger draws from all three again, so the last of one round may open the next.
  if (bag.empty())
    for (const auto& one : animator->EditorStates())
      if (one.name != "Default") bag.push_back(one.name);
  if (bag.empty()) {
    animator->Play();
  } else {
    auto drawn = bag.begin() + host::Random::Range(0, int(bag.size()));
    // Played before the erase, which would invalidate the iterator.
    animator->Play(*drawn);
    bag.erase(drawn);
  }
  // ChangePlaySpeed only passes on later changes, so the present speed is set here.
  animator->Speed(run.PlaySpeed());
}

void EntityActCardBattleSkillCamera::ChangePlaySpeed(Run& run) {
  if (auto* state = FindState<States>(run); state && state->animator) state->animator->Speed(run.PlaySpeed());
}

void EntityActCardBattleSkillCamera::DestroyAct(Run& run) {
  auto* state = FindState<States>(run);
  if (!state) return;
  if (VirtualCamera* view = std::exchange(state->rigVirtualCamera, nullptr)) view->Enabled(false);
  // As the next user expects them.
  if (host::Camera* camera = std::exchange(state->switchedOff, nullptr)) camera->Enabled(true);
  // The speed goes back to 1 before the entity is removed.
  if (VlkAnimator* animator = std::exchange(state->animator, nullptr)) animator->Speed(1);
  // The exchange empties the state first, while its temporary result keeps the entity alive until
  // the call returns.
  VlkSceneEntityExtensions::RemoveEntity(TheScenes(), std::exchange(state->cameraEntity, nullptr).get());
}

struct EntityActCardBattleCameraShake::State : Velkin::Entities::Act::ActStepState {
  Ref<TransformShake> shake;
  // True while a shake is off because Pause switched it off.
  bool cut = false;
};

void EntityActCardBattleCameraShake::Fields(host::FieldList& f) {
  EntityActComponent::Fields(f);
  f("durationTime", durationTime);
  f("distanceX", distanceX);
  f("distanceY", distanceY);
  f("distanceZ", distanceZ);
  f("frameRate", frameRate);
  f("amplitude", amplitude);
}

void EntityActCardBattleCameraShake::OnTrigger(Run& run) {
  host::Camera* camera = TheScenes()->Camera()->Camera();
  auto* brain = camera ? camera->GetComponent<host::RigBrain>() : nullptr;
  VirtualCamera* active = brain ? brain->ActiveVirtualCamera() : nullptr;
  State& state = TakeState<State>(run);
  state.cut = false;
  // Null when the camera, its brain or an active virtual camera is missing; then the step only
  // logs a warning. The component stays on the virtual camera, and later shakes use it again.
  TransformShake* shake = state.shake = active ? active->gameObject()->GetOrAddComponent<TransformShake>() : nullptr;
  if (shake) shake->EffectShowShake(durationTime, distanceX, distanceY, distanceZ, frameRate, amplitude);
  else Velkin::Vlk::Root()->LogWarning("摄像机上无法找到TransformShake组件");
}

EntityActCardBattleCameraShake::State* EntityActCardBattleCameraShake::Shaken(Run& run) const {
  auto* state = HasTriggered(run) ? FindState<State>(run) : nullptr;
  return state && state->shake ? state : nullptr;
}

void EntityActCardBattleCameraShake::Pause(Run& run) {
  State* state = Shaken(run);
  // A shake that is already off is not marked as cut, so Resume does not start it again.
  if (!state || !state->shake->Enabled()) return;
  state->cut = true;
  state->shake->Enabled(false);
}

void EntityActCardBattleCameraShake::Resume(Run& run) {
  State* state = Shaken(run);
  if (!state || !state->cut) return;
  // Cleared first, so a second Resume does not restart the shake.
  state->cut = false;
  state->shake->Enabled(true);
}

}  // namespace SlgGame::Entities::Act
