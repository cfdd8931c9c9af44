/*
 * Runs the camera, the light and the overlay of the arena for as long as it lives. The constructor
 * sets up a following camera and answers the CardBattle hooks with which acts ask for camera
 * rides, names, bars and effects. The camera has two masters, the follower and the rig, and
 * GiveToRig passes it between them. Update must be called each frame, as it moves the camera and
 * hides texts whose time is up, and the destructor puts back the camera and the light.
 */
#include "sample/hotfix/arena/ArenaView.h"

#include "facade/Audio.h"
#include "facade/CardBattle.h"
#include "host/base/Clock.h"
#include "host/canvas/RectTransform.h"
#include "host/canvas/Text.h"
#include "host/draw/Camera.h"
#include "host/draw/post/Volume.h"
#include "host/rig/VirtualCamera.h"
#include "sample/hotfix/showcase/Showcase.h"
#include "scene/cameras/CameraShakeComponent.h"
#include "scene/cameras/CameraZoomComponent.h"
#include "ui/framework/UILogicBase.h"
#include "ui/framework/facade/UI.h"

using namespace Velkin::Camera;
using BasicFollow::BasicCameraFollowTarget;
using host::Vec3;
using SlgGame::Facade::CardBattle;
using Velkin::Scenes::IEntity;
using VlkGame::Facade::UI;

namespace SlgGame::Hotfix {

namespace {

constexpr char kArena[] = "UI-Arena.prefab";

// Adds nothing of its own: the view finds the nodes by name and drives them itself.
class ArenaUI : public VlkGame::UILogicBase {};
REGISTER_UI(kArena, ArenaUI);

}  // namespace

ArenaView::ArenaView(Velkin::Scenes::SubSceneManager& scenes) : camera_(*scenes.Camera()), root_(scenes.RootGO()) {
  host::Camera* eye = camera_.Camera();
  // Kept because a ride on the rig may change both, and GiveToRig sets them again afterwards.
  fieldOfView_ = eye->FieldOfView();
  farClip_ = eye->FarClip();
  // The follower and the slow shake are fetched from the camera further down, so they must be in
  // this list.
  camera_.SwitchCamera(eye,
                       Velkin::Common::Archetype::Create({&TypeOf<BasicCameraFollowTarget>(), &TypeOf<CameraShakeComponent>(),
                                                          &TypeOf<CameraZoomComponent>(), &TypeOf<CameraSlowShakeComponent>()}));
  camera_.Start();
  follow_ = camera_.GetComponent<BasicCameraFollowTarget>();
  follow_->tarOffset = {0, 0.9f, 0};
  screen_ = UI::ShowUI(kArena, {}, {}, false)->Root();
  for (const char* name : {"Bars", "Name", "Damage"}) Node(name)->SetActive(false);

  host::Environment::Current() = {.ambientMode = host::AmbientMode::Trilight,
                                  .ambientSkyColor = {0.56f, 0.6f, 0.7f},
                                  .ambientEquatorColor = {0.62f, 0.62f, 0.66f},
                                  .ambientGroundColor = {0.5f, 0.45f, 0.38f}};

  using Text = const std::string&;
  CardBattle::SetCameraToSkillPoint = {this, [this](IEntity*, bool on) { GiveToRig(on); }};
  // The end of the full view also takes the camera back from the rig. If that has happened
  // already, the same values are just set again.
  CardBattle::SetCameraToFull = {this, [this](bool full) {
                                   if (Node("Bars")) Node("Bars")->SetActive(full);
                                   if (!full) GiveToRig(false);
                                 }};
  CardBattle::ShowNameEvent = {this, [this](IEntity*, float seconds, Text name, Text, const host::Vec2& place) {
                                 Write("Name", name, seconds);
                                 Node("Name")->transform()->rectTransform()->AnchoredPosition(place);
                               }};
  // The switch becomes the weight of the effect: 1 for on, 0 for off.
  CardBattle::SetScreenEffect = {
      this, [this](TimelineExt::EBattleEvent, bool on) { root_->GetComponentInChildren<host::Volume>()->Weight(on); }};
  auto* sway = camera_.GetComponent<CameraSlowShakeComponent>();
  sway->Type = CameraSlowShakeComponent::CameraShakeType::SlowShake_Horizontal;
  sway->IsLoop = false;
  // The sway goes to 0.5, across to -0.5 and back to 0, so the camera ends where it began.
  sway->AnimationCurve = {{{0, 0}, {0.3f, 0.5f}, {0.7f, -0.5f}, {1, 0}}};
  CardBattle::PlaySceneCameraAnimation = {sway, [sway](Text) { sway->Enable(true); }};
  // A higher speed means a shorter sway: 2 makes it last 0.5, and 0.5 makes it last 2.
  CardBattle::SetSceneCameraAnimationSpeed = {sway, [sway](float speed) { sway->ExistTime = 1 / speed; }};
}

// Two hooks hold a plain pointer to the camera's shake component, so they are cleared before the
// camera is restored.
ArenaView::~ArenaView() {
  UI::HideUIAndDestroy(kArena);
  CardBattle::PlaySceneCameraAnimation = nullptr;
  CardBattle::SetSceneCameraAnimationSpeed = nullptr;
  camera_.RestoreCamera();
  host::Environment::Current() = found_;
}

// The distance is turned negative to put the camera behind its target: 11 and 5.2 give -11, 5.2,
// 0.
void ArenaView::Watch(IEntity* entity, float distance, float height, float seconds) {
  follow_->RotationParam({-distance, height, 0});
  follow_->Follow(entity, seconds);
}

// The follower and the rig both place the camera: one at a time.
void ArenaView::GiveToRig(bool rig) {
  host::Camera* eye = camera_.Camera();
  follow_->Enable(!rig);
  eye->GetComponent<host::RigBrain>()->Enabled(rig);
  if (!rig) {
    eye->FieldOfView(fieldOfView_);
    eye->FarClip(farClip_);
  }
}

// Null once the screen is gone. The name itself must exist in the prefab, as the result of the
// search is used unchecked.
host::GameObject* ArenaView::Node(const std::string& name) const {
  return screen_ ? screen_->transform()->Find(name)->gameObject() : nullptr;
}

// Writing to a label again replaces its text and its end, so the newest text gets its full time.
void ArenaView::Write(const std::string& label, const std::string& text, float seconds) {
  Node(label)->GetComponent<host::Text>()->text(text);
  Node(label)->SetActive(true);
  shownUntil_[label] = host::Clock::Time() + seconds;
}

void ArenaView::Update() {
  camera_.Update();
  camera_.LateUpdate();
  Facade::Audio::SetListenerPosition(Vec3(0), 10);
  // Entries stay after their time and are hidden again each frame, until a new Write moves the
  // end. The bars are not in this map and go by their own hook.
  for (auto& [label, until] : shownUntil_)
    if (host::Clock::Time() > until) Node(label)->SetActive(false);
}

}  // namespace SlgGame::Hotfix
