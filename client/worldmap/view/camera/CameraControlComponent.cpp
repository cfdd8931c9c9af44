#include "worldmap/view/camera/CameraControlComponent.h"

#include "engine/core/D.h"
#include "worldmap/view/camera/CameraControlCommandQueueComponent.h"
#include "worldmap/view/camera/CameraMovementComponent.h"
#include "worldmap/view/camera/GroundAxes.h"
#include "worldmap/view/camera/SlgCamera.h"
#include "worldmap/view/camera/controllers/CameraPathController.h"
#include "worldmap/view/camera/controllers/CameraStoryController.h"
#include "worldmap/view/camera/controllers/CameraTimelineController.h"
#include "worldmap/view/camera/controllers/CameraWithHeightController.h"
#include "worldmap/view/camera/controllers/StandardSlgCameraController.h"

namespace Velkin::BigSceneFx {

using Standard = StandardSlgCameraController;
using VlkGame::D;

void CameraControlComponent::Start() {
  CameraComponent::Start();
  _movement = Owner()->GetComponent<CameraMovementComponent>();
  _context = {};
  if (!_controllers.empty()) D::Error("CameraControlComponent 重复Start:  {0}", host::Clock::RealTimeNow());
  _controllers.clear();
  _destroyed.clear();
  _mode = Mode::None;
  _lastHeightControllerEnable = true;

  AddController(std::make_unique<Standard>());
  AddController(std::make_unique<CameraShakeController>());
  AddController(std::make_unique<CameraTimelineController>());
  AddController(std::make_unique<CameraPathController>());
  AddController(std::make_unique<CameraStoryController>());
  AddController(std::make_unique<CameraRigController>());
  AddController(std::make_unique<CameraWithHeightController>());
  for (const auto& controller : _controllers) controller->Start(Owner());
  SetMode(Mode::StandardSlg);
}

void CameraControlComponent::OnDestroy() {
  for (const auto& controller : _controllers) {
    controller->Enable(false);
    controller->OnDestroy();
  }
  if (!_controllers.empty()) _destroyed = std::exchange(_controllers, {});
  _movement = nullptr;
  _mode = Mode::None;
}

CameraController* CameraControlComponent::Find(const std::type_info& type) const {
  for (const auto& controller : _controllers)
    if (CameraController& one = *controller; typeid(one) == type) return &one;
  return nullptr;
}

void CameraControlComponent::AddController(std::unique_ptr<CameraController> controller) {
  const CameraController& added = *controller;
  if (Find(typeid(added))) throw std::invalid_argument("Duplicate controller of " + host::FullName(typeid(added)));
  _controllers.push_back(std::move(controller));
}

void CameraControlComponent::RemoveController(CameraController*) { throw std::logic_error("RemoveController not support!"); }

void CameraControlComponent::Update() {
  _context.BeforeUpdate();
  Mode mode = _mode;
  for (size_t i = 0; i < _controllers.size(); ++i)
    if (_controllers[i]->Enable()) _controllers[i]->Update(_context);
  // Where a callback changed the mode, the context holds half of each until the next frame.
  if (_movement && mode == _mode) {
    bool smooth = mode == Mode::StandardSlg && _context.IsFollowing;
    _movement->SetPosition(_context.FinalCameraPos(), smooth);
    _movement->SetRotation(_context.Rotation(), smooth);
  }
  _context.AfterUpdate();
}

// A timeline has moved its lens meanwhile, or even just begun.
void CameraControlComponent::LateUpdate() {
  auto* timeline = _mode == Mode::Timeline ? GetController<CameraTimelineController>() : nullptr;
  if (!timeline || !timeline->AimLens() || !_movement) return;
  timeline->Update(_context);
  _movement->SetPosition(_context.FinalCameraPos(), false);
  _movement->SetRotation(_context.Rotation(), false);
}

void CameraControlComponent::SetMode(Mode mode, const ModeParams& params) {
  if (mode == _mode || _controllers.empty()) return;
  // Other modes have it off: after a story, the map's camera minds the ground as it did before.
  if (_mode == Mode::StandardSlg) _lastHeightControllerEnable = GetController<CameraWithHeightController>()->Enable();
  _mode = mode;
  for (const auto& controller : _controllers) controller->Enable(false);
  if (EnterMode(params)) Owner()->OnCameraControlModeChanged(mode);
}

bool CameraControlComponent::EnterMode(const ModeParams& params) {
  switch (_mode) {
    case Mode::StandardSlg:
      GetController<Standard>()->Enable(true);
      GetController<CameraWithHeightController>()->Enable(_lastHeightControllerEnable);
      GetController<CameraShakeController>()->Enable(true);
      if (_movement) _movement->ForgetPose();
      _context.ValueMode(CameraControllerContext::Mode::ViewPosMode);
      TellView();
      if (auto* slg = std::get_if<SlgModeParams>(&params)) {
        const host::Transform* camera = Owner()->CameraTransform();
        float distance = glm::distance(camera ? camera->Position() : _context.CameraPos(), slg->viewPos);
        ResetPos(slg->viewPos, distance, camera ? camera->Rotation() : _context.Rotation());
      } else if (_movement) {
        // This frame may have placed it already, and is drawn with the map's lens.
        _movement->SetPosition(_context.FinalCameraPos(), false);
        _movement->SetRotation(_context.Rotation(), false);
      }
      return true;
    case Mode::Timeline:
      GetController<CameraTimelineController>()->Enable(true);
      if (auto* timeline = std::get_if<TimelineModeParams>(&params))
        GetController<CameraTimelineController>()->ReplaceTimelineCamera(timeline->timelineCamera);
      break;
    case Mode::Path:
      if (auto* path = std::get_if<PathModeParams>(&params)) {
        GetController<CameraPathController>()->SetPath(path->path, path->completeCallback);
        break;
      }
      D::Error("[CameraControlComponent.SetMode] invalid PathModeParams!");
      return false;
    case Mode::Story: GetController<CameraStoryController>()->Enable(true); break;
    case Mode::CameraRig:
      GetController<CameraRigController>()->Enable(true);
      GetController<CameraRigController>()->SetParam(std::get_if<CameraRigModeParams>(&params));
      break;
    default: return true;
  }
  _context.ValueMode(CameraControllerContext::Mode::DirectMode);
  return true;
}

void CameraControlComponent::OnCameraProfileApply(const std::shared_ptr<CameraProfile>& profile) {
  _context.ForceNoSmooth = true;
  for (const auto& controller : _controllers) controller->OnCameraProfileApply(profile);
  if (_mode == Mode::StandardSlg) TellView();
}

// The view may be saved, or another mode begin, before the next frame.
void CameraControlComponent::TellView() {
  const auto& standard = *GetController<Standard>();
  _context.ViewPos(standard.CurViewPos());
  _context.ViewDist(standard.CurViewDistance());
  _context.Rotation(host::FromEuler(standard.CurRotationEuler()));
}

// The context hears of it at once, since a mode that leaves the camera where it is may begin before the next frame.
void CameraControlComponent::PlaceCamera(const Vec3& viewPos, float viewDist, const Quat& rotation) {
  _context.ViewPos(viewPos);
  _context.ViewDist(viewDist);
  _context.Rotation(rotation);
  _context.CameraPos(viewPos - host::ForwardOf(rotation) * viewDist);
  if (_movement) _movement->SetPosition(viewPos - host::ForwardOf(rotation) * viewDist, false);
}

void CameraControlComponent::ResetPos(const Vec3& viewPos, float viewDist, const Quat& rotation) {
  ResetPos(viewPos);
  ResetDist(viewDist);
  ResetRotation(host::ToEuler(rotation));
  PlaceCamera(viewPos, viewDist, rotation);
  if (_movement) _movement->SetRotation(rotation, false);
}

void CameraControlComponent::ResetPos(const Vec3& viewPos, float viewDist) {
  ResetPos(viewPos);
  ResetDist(viewDist);
  PlaceCamera(viewPos, viewDist, _context.Rotation());
}

void CameraControlComponent::ResetPos(const Vec3& viewPos) {
  auto* standard = GetController<Standard>();
  if (!standard) return;
  standard->ClearAllState();
  standard->ResetPos(viewPos);
  // What runs there would wait for a motion that is no more. Last, since one who hears of its end may start the next from here.
  if (auto* queue = Owner()->GetComponent<CameraControlCommandQueueComponent>()) queue->StopCurrent();
}

void CameraControlComponent::ResetRotation(const Vec3& euler) {
  if (auto* standard = GetController<Standard>()) standard->ResetRotation(euler);
}

void CameraControlComponent::ResetDist(float viewDist) {
  if (auto* standard = GetController<Standard>()) standard->ResetDist(viewDist);
}

float CameraControlComponent::CurPlane() const { return ViewPos()[GroundAxes::Now().flat]; }

bool CameraControlComponent::RaycastPlanePos(const host::Ray& ray, Vec3& hitPos) const {
  auto* standard = GetController<Standard>();
  return standard && standard->RayCastPlanePos(ray, hitPos);
}

void CameraControlComponent::SaveCameraCurrentState(CameraProfile::StateSnapshot& snapshot) const {
  for (const auto& controller : _controllers) {
    const CameraController& one = *controller;
    snapshot.ComponentEnable[host::FullName(typeid(one))] = one.Enable();
  }
}

std::string CameraControlComponent::GetDebugString() const {
  static constexpr const char* kModes[] = {"None", "StandardSlg", "Timeline", "Path", "Story", "CameraRig"};
  std::string mode = size_t(_mode) < std::size(kModes) ? kModes[size_t(_mode)] : ToText(_mode);
  std::string text = Format("mode:{0} viewPos:{1} viewDist:{2}", mode, DebugText(ViewPos()), ViewDist());
  for (const auto& controller : _controllers) {
    const CameraController& one = *controller;
    text += Format("\n {0} Enable:{1}", host::ShortName(typeid(one)), one.Enable());
  }
  return text;
}

}  // namespace Velkin::BigSceneFx
