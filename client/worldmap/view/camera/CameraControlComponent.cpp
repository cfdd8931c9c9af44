/*
 * Runs the map camera through a set of controllers that share one context. Start creates them and
 * enters StandardSlg; in Update the enabled ones write the view into _context, and PlaceCamera
 * passes it to the movement component. SetMode turns all of them off, then EnterMode turns on what
 * the new mode needs. Jumps change the standard controller, and ShowMapView copies its view into
 * the context, so whatever a jump sets must be in that controller before the copy.
 */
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

  // The order here is the order of updating: the height controller comes last and so works on the
  // view the others left in this frame.
  AddController(std::make_unique<Standard>());
  AddController(std::make_unique<CameraShakeController>());
  AddController(std::make_unique<CameraTimelineController>());
  AddController(std::make_unique<CameraPathController>());
  AddController(std::make_unique<CameraStoryController>());
  AddController(std::make_unique<CameraRigController>());
  AddController(std::make_unique<CameraWithHeightController>());
  // A second loop, so that a controller may look up any of the others while it starts.
  for (const auto& controller : _controllers) controller->Start(Owner());
  // Works on a restart too, because _mode was put back to None above; the mode it already has
  // would be ignored.
  SetMode(Mode::StandardSlg);
}

void CameraControlComponent::OnDestroy() {
  for (const auto& controller : _controllers) {
    controller->Enable(false);
    controller->OnDestroy();
  }
  // Moving the pointers leaves the controllers themselves where they are, so one whose callback
  // got here can still return. Without the check, a second call would replace the kept list with
  // an empty one and free them too early.
  if (!_controllers.empty()) _destroyed = std::exchange(_controllers, {});
  _movement = nullptr;
  _mode = Mode::None;
}

// Compares the class of the object itself, so a derived controller doesn't count as its base.
// GetController looks for those only after this has found nothing.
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
  // Clears the flags such as IsFollowing, so a controller has to set them again in each frame it
  // means them.
  _context.BeforeUpdate();
  // Enable is asked when a controller's turn comes, so a mode that one of them changes already
  // holds for those behind it. If a callback destroys the component, the list is empty, the loop
  // ends, and PlaceCamera finds no movement component.
  for (size_t i = 0; i < _controllers.size(); ++i)
    if (_controllers[i]->Enable()) _controllers[i]->Update(_context);
  PlaceCamera(_mode == Mode::StandardSlg && _context.IsFollowing);
  _context.AfterUpdate();
}

// A timeline has moved its lens meanwhile, or even just begun.
void CameraControlComponent::LateUpdate() {
  auto* timeline = _mode == Mode::Timeline ? GetController<CameraTimelineController>() : nullptr;
  if (!timeline || !timeline->AimLens()) return;
  // The timeline writes its view a second time, and it is placed without smoothing, so the picture
  // doesn't lag behind the lens by a frame.
  timeline->Update(_context);
  PlaceCamera();
}

void CameraControlComponent::PlaceCamera(bool smooth) {
  if (!_movement) return;
  _movement->SetPosition(_context.FinalCameraPos(), smooth);
  _movement->SetRotation(_context.Rotation(), smooth);
}

// The standard controller has the map's view. After a jump it counts at once: it may be saved, or another mode begin from there,
// before the next frame.
void CameraControlComponent::ShowMapView() {
  const auto* standard = GetController<Standard>();
  if (!standard) return;
  _context.ViewPos(standard->CurViewPos());
  _context.ViewDist(standard->CurViewDistance());
  _context.Rotation(host::FromEuler(standard->CurRotationEuler()));
  // Has to come last, since it reads the three values just written. It is set by hand because a
  // jump may come in the direct mode, where the context doesn't derive the camera position from
  // them.
  _context.CameraPos(_context.ViewPos() - _context.Forward() * _context.ViewDist());
  PlaceCamera();
}

void CameraControlComponent::SetMode(Mode mode, const ModeParams& params) {
  // With no controllers, before the start or after the end, this does nothing; the calls below
  // rely on that, as they use GetController without a check.
  if (mode == _mode || _controllers.empty()) return;
  if (_mode == Mode::StandardSlg) {
    // Other modes have it off: after a story, the map's camera minds the ground as it did before.
    _lastHeightControllerEnable = GetController<CameraWithHeightController>()->Enable();
    ShowMapView();
  }
  _mode = mode;
  using Context = CameraControllerContext::Mode;
  _context.ValueMode(mode == Mode::StandardSlg ? Context::ViewPosMode : Context::DirectMode);
  // All go off before one goes on, so what a controller gives back when it ends can't undo what
  // the next one sets up.
  for (const auto& controller : _controllers) controller->Enable(false);
  // The owner hears of it last, when the context is ready: CameraLodComponent reads the view
  // distance during this call.
  if (EnterMode(params)) Owner()->OnCameraControlModeChanged(mode);
}

// Goes by _mode, which SetMode has already changed. Parameters meant for another mode count as
// none; only Path can't do without its own and returns false.
bool CameraControlComponent::EnterMode(const ModeParams& params) {
  switch (_mode) {
    case Mode::StandardSlg:
      GetController<Standard>()->Enable(true);
      GetController<CameraWithHeightController>()->Enable(_lastHeightControllerEnable);
      GetController<CameraShakeController>()->Enable(true);
      if (_movement) _movement->ForgetPose();
      if (auto* slg = std::get_if<SlgModeParams>(&params)) {
        const host::Transform* camera = Owner()->CameraTransform();
        // The distance is measured from where the camera stands now. If the point lies straight
        // ahead of it, the map's view begins exactly there and nothing jumps.
        float distance = glm::distance(camera ? camera->Position() : _context.CameraPos(), slg->viewPos);
        ResetPos(slg->viewPos, distance, camera ? camera->Rotation() : _context.Rotation());
      } else {
        ShowMapView();
      }
      break;
    case Mode::Timeline:
      GetController<CameraTimelineController>()->Enable(true);
      if (auto* timeline = std::get_if<TimelineModeParams>(&params))
        GetController<CameraTimelineController>()->ReplaceTimelineCamera(timeline->timelineCamera);
      break;
    case Mode::Path:
      if (auto* path = std::get_if<PathModeParams>(&params)) {
        // No Enable here: SetPath is the one call, so it must also switch the controller on.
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
    default: break;
  }
  return true;
}

void CameraControlComponent::OnCameraProfileApply(const std::shared_ptr<CameraProfile>& profile) {
  // Holds until AfterUpdate of the next frame clears it.
  _context.ForceNoSmooth = true;
  for (const auto& controller : _controllers) controller->OnCameraProfileApply(profile);
  // After the loop, so that the standard controller already has the new profile. In other modes
  // this would overwrite the view of whoever has the camera.
  if (_mode == Mode::StandardSlg) ShowMapView();
}

void CameraControlComponent::ResetPos(const Vec3& viewPos, float viewDist, const Quat& rotation) {
  ResetRotation(host::ToEuler(rotation));
  ResetPos(viewPos, viewDist);
}

void CameraControlComponent::ResetPos(const Vec3& viewPos, float viewDist) {
  // Before the position, because ResetPos may end a command whose listener starts a new motion; a
  // later change of distance would disturb that one.
  ResetDist(viewDist);
  ResetPos(viewPos);
  ShowMapView();
}

// Leaves the context alone: the new place shows with the next update, or at once when ShowMapView
// follows.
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
    // AddController allows one controller of a class, so no entry overwrites another.
    snapshot.ComponentEnable[host::FullName(typeid(one))] = one.Enable();
  }
}

std::string CameraControlComponent::GetDebugString() const {
  // The mode's value is the index, so the names must keep the order of the enum. A value beyond
  // them is written by ToText.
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
