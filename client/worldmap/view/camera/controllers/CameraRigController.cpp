/*
 * Lets a virtual camera rig move the bound camera. SetParam, which needs such a camera, takes or
 * loads the rig, aims it at the look-at target and puts a RigBrain on the scene camera; Update
 * then reports where that camera is, so the context follows the rig and not the other way round.
 * Zooming shifts a clone of the follow target instead of the game's own object. OnDisable takes
 * all of this down again.
 */
#include "worldmap/view/camera/controllers/CameraRigController.h"

#include "engine/core/D.h"
#include "host/draw/Camera.h"
#include "host/objects/GameObject.h"
#include "host/objects/Scene.h"
#include "host/physics/Collider.h"
#include "host/rig/VirtualCamera.h"
#include "resources/TheResources.h"
#include "worldmap/view/camera/CameraProfile.h"
#include "worldmap/view/camera/SlgCamera.h"
#include "worldmap/view/camera/TouchBridgeComponent.h"

namespace Velkin::BigSceneFx {

using host::GameObject;
using VlkGame::D;

namespace {

// None where it doesn't know the name.
Resources::IResourceManager* ManagerOf(const std::string& resName) {
  auto* resources = Resources::TheResources();
  return resources && resources->HasAsset(resName) ? resources : nullptr;
}

}  // namespace

void CameraRigController::SetParam(const Params* para) {
  if (!para || !para->followTarget || !para->lookAtTarget)
    return D::Error("[CameraRigController.SetParam] there is nothing to look at");
  // Released before the copy, since ReleaseRig empties _para. The same rig object is kept, or it
  // would be gone before its reuse.
  if (para->vmObj.get() != _para.vmObj.get()) ReleaseRig();
  _para = *para;
  if (auto* resources = ManagerOf(_para.resName); resources && !_para.vmObj)
    _para.vmObj = dynamic_cast<GameObject*>(resources->InstantiateSync(_para.resName));
  if (!_para.vmObj) return D::Error("[CameraRigController.SetParam] can't load the rig {0}", _para.resName);
  _vm = _para.vmObj->GetComponent<host::VirtualCamera>();
  if (!_vm) return D::Error("[CameraRigController.SetParam] no virtual camera on {0}", _para.vmObj->Name());
  if (!_owner->Camera()) return D::Error("[CameraRigController.SetParam] no scene camera");

  _cameraTransform = _owner->Camera()->transform();
  auto* brain = _cameraTransform->gameObject()->GetOrAddComponent<host::RigBrain>();
  if (!_followTargetClone) _followTargetClone = GameObject::Create("CameraRigLookAtClone");
  _followTargetClone->transform()->Position(_para.followTarget->transform()->Position());
  _lookAtTransformSource = _para.lookAtTarget->transform();
  _followDistanceOffset = 0;
  _vm->Follow(_followTargetClone->transform());
  _vm->LookAt(_lookAtTransformSource);
  Confine();
  _para.vmObj->SetActive(true);
  _vm->Enabled(true);
  brain->Follow();  // or in the first frame all plates would hang where they were
}

void CameraRigController::Confine() {
  host::DestroyNow(_confinerObj);
  // The negation sends NaN here too, along with 0, negative values and the largest float, which
  // all mean no bounds.
  if (!(_para.radius > 0 && _para.radius < std::numeric_limits<float>::max())) {
    if (auto* confiner = _para.vmObj->GetComponent<host::RigConfiner>()) confiner->Enabled(false);
    return;
  }
  _confinerObj = GameObject::Create("CameraRigConfinerObj");
  host::Scene::DontDestroyOnLoad(_confinerObj);
  float pitch = glm::radians(_vm->transform()->LocalEulerAngles().x);
  // Shifts the centre back along z by how flat the rig looks: 10 at a pitch of 0, 5 at 60 degrees,
  // 0 straight down.
  _confinerObj->transform()->Position(_para.centerPos + Vec3(0, 0, -10 * std::cos(pitch)));
  auto* capsule = _confinerObj->AddComponent<host::CapsuleCollider>();
  capsule->Radius(_para.radius + 2);
  capsule->Height(100);
  auto* confiner = _para.vmObj->GetOrAddComponent<host::RigConfiner>();
  confiner->BoundingVolume(capsule);
  confiner->Enabled(true);
}

void CameraRigController::Update(CameraControllerContext& context) {
  if (!_lookAtTransformSource || !_cameraTransform) return;
  Vec3 target = _lookAtTransformSource->Position(), camera = _cameraTransform->Position();
  // With the target at 0, the camera at (0, 30, -40) and an offset of 10, the clone lands at (0,
  // 6, -8), towards the camera; an offset of 0 puts it on the target.
  if (_followTargetClone)
    _followTargetClone->transform()->Position(target + host::Normalized(camera - target) * _followDistanceOffset);
  context.ViewPos(target);
  context.CameraPos(camera);
  context.Rotation(_cameraTransform->Rotation());
  context.ViewDist(glm::distance(camera, target));
}

void CameraRigController::OnTouchZoomed(int, int, float, float scrollWheel) {
  if (!_vm) return;
  float offset = _followDistanceOffset - CameraProfile::MobileScrollScale * scrollWheel * CameraProfile::ScrollSpeedControlParam;
  // A minimum above the maximum still gives a defined result here, the minimum for an offset below
  // it; std::clamp demands ordered bounds.
  _followDistanceOffset = offset < _para.minDistanceOffset ? _para.minDistanceOffset : std::min(offset, _para.maxDistanceOffset);
}

void CameraRigController::OnEnable() {
  auto* bridge = _owner->GetComponent<TouchBridgeComponent>();
  if (!bridge) return Vlk::Root()->LogError("[CameraRigController.OnEnable] Need TouchBridgeCompoment Support! ");
  bridge->ActOnTouchZoomed += {this, &CameraRigController::OnTouchZoomed};
  bridge->ActOnScrollWheelZoomed += {this, &CameraRigController::OnScrollWheelZoomed};
}

void CameraRigController::OnDisable() {
  if (auto* bridge = _owner->GetComponent<TouchBridgeComponent>()) {
    bridge->ActOnTouchZoomed -= {this, &CameraRigController::OnTouchZoomed};
    bridge->ActOnScrollWheelZoomed -= {this, &CameraRigController::OnScrollWheelZoomed};
  }
  // The brain goes first, or it could go on moving a camera that another controller now places.
  if (_cameraTransform) host::DestroyNow(_cameraTransform->GetComponent<host::RigBrain>());
  ReleaseRig();
  // Comes after ReleaseRig, which has removed the confiner that refers to this capsule.
  host::DestroyNow(_confinerObj);
  host::DestroyNow(_followTargetClone);
  _cameraTransform = _lookAtTransformSource = nullptr;
}

void CameraRigController::ReleaseRig() {
  _vm = nullptr;
  Params para = std::exchange(_para, {});
  if (!para.vmObj) return;
  host::DestroyNow(para.vmObj->GetComponent<host::RigConfiner>());
  // The manager takes back an instance whose asset name it knows; a rig with an unknown name, as
  // one handed in by the caller may have, is destroyed.
  if (auto* resources = ManagerOf(para.resName)) resources->ReleaseInstance(para.resName, para.vmObj);
  else host::Destroy(para.vmObj);
}

}  // namespace Velkin::BigSceneFx
