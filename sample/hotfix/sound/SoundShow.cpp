/*
 * Holds a screen that plays a film, and a show-case that moves the camera about the mill while the
 * listener goes along. The position buttons just set a goal; Update eases place_ towards it and
 * derives both camera and listener from place_. Update also takes over the town once it can be
 * found, and Close hands it back.
 */
#include "audio/manager/CriwareAudioManager.h"
#include "audio/manager/VlkAudioSource.h"
#include "host/base/Clock.h"
#include "host/base/Format.h"
#include "host/draw/Camera.h"
#include "host/objects/GameObject.h"
#include "sample/hotfix/settings/SettingsMod.h"
#include "sample/hotfix/showcase/Showcase.h"
#include "sample/hotfix/sound/SoundMod.h"
#include "sample/hotfix/town/TownLife.h"
#include "ui/framework/UIControllerList.h"
#include "ui/framework/UILogicBase.h"
#include "ui/framework/facade/UI.h"
#include "ui/framework/media/GameVideo.h"

using host::GameObject;
using host::Vec3;
using SlgGame::Facade::Audio;
using VlkGame::Facade::UI;

namespace SlgGame::Hotfix {
namespace {

constexpr char kFilm[] = "UI-Film.prefab";

// Plays a short video, and goes.
class FilmUI : public VlkGame::UILogicBase {
 public:
  void OnInit() override {
    UILogicBase::OnInit();
    // Both handlers are set before the video gets its name, so whatever the name sets off finds
    // them in place.
    video_->OnVideoLoadFinish = {this, [this] { video_->Play(); }};
    video_->OnVideoPlayEnd = {this, [] { UI::HideUIAndDestroy(kFilm); }};
    video_->VideoName("bell.mp4");
  }
  // Soon after its end the same screen comes back.
  void OnShow(const std::any& param) override {
    UILogicBase::OnShow(param);
    video_->Play();
  }

 protected:
  void Controllers(VlkGame::UIControllerList& ui) override { ui("Box:Picture", video_); }

 private:
  Ptr<VlkGame::GameVideo> video_;
};
REGISTER_UI(kFilm, FilmUI);

// The camera walks past the mill, and listens.
class SoundShow : public Showcase {
 public:
  bool KeepsTown() const override { return true; }
  void Open() override {
    Button("Right of mill", {this, [this] { goal_ = {9, 18}; }});
    Button("Left of mill", {this, [this] { goal_ = {-9, 18}; }});
    // From 18 the presses give 42, then 66, and stay there.
    Button("Rise", {this, [this] { goal_.y = std::min(goal_.y + 24, 66.0f); }});  // beyond that the mill is silent
    Button("Muffle", {this, [this] { Muffle(!muffled_); }});
    Button("Volumes", &SettingsMod::Open);
    Button("Herald", {this, [this] { Speak(1); }});
    Button("Hasty herald", {this, [this] { Speak(0.5f); }});
    Button("Film", {this, [] { UI::ShowUI(kFilm); }});
  }

  void Update() override {
    if (!mill_ && !EnterTown()) return;
    // At 30 frames a second this covers a tenth of the remaining way. The cap of 1 makes a frame
    // longer than a third of a second land on the goal, not beyond it.
    place_ += (goal_ - place_) * std::min(host::Clock::DeltaTime() * 3, 1.0f);
    Vec3 seen = mill_->transform()->Position() + Vec3(place_.x, 0, 0);
    // The direction has length one, so the camera stands 1.5 times place_.y from the point it
    // looks past: 27 at 18, 99 at 66.
    camera_->Position(seen + glm::normalize(Vec3(0, 0.55f, -1)) * place_.y * 1.5f);
    camera_->LookAt(seen + Vec3(0, 1.5f, 0));
    Audio::SetListenerPosition(seen, place_.y);

    // Only a cue that has started can be stretched.
    if (!herald_ || herald_->GetAudioStatus() != Velkin::Criware::eAudioStatus::Playing) return;
    // Emptying herald_ here makes the stretch happen once for each cue.
    Velkin::Criware::CriwareAudioManager::Instance()->SetDspTimeStretchRatio(std::exchange(herald_, nullptr), length_);
  }

  void Close() override {
    Muffle(false);
    UI::HideUIAndDestroy(kFilm);
    host::Destroy(mill_);
    // camera_ is empty if the show-case closes before EnterTown has succeeded; TownLife was never
    // switched off then.
    if (camera_) camera_->GetComponent<TownLife>()->Enabled(true);
  }

  bool CloseDialog() override {
    if (!UI::IsVisible(kFilm)) return false;
    UI::HideUIAndDestroy(kFilm);
    return true;
  }

 private:
  // False while it is still being built.
  bool EnterTown() {
    GameObject* mill = GameObject::Find("/Mill");
    auto* life = host::Camera::Main() ? host::Camera::Main()->GetComponent<TownLife>() : nullptr;
    // Nothing has been changed up to here, so Update can simply try again in the next frame.
    if (!mill || !life) return false;
    // TownLife places the camera in each of its updates and would undo what Update sets here.
    life->Enabled(false);
    camera_ = life->transform();
    mill_ = mill->AddComponent<Velkin::Criware::VlkAudioSource>();
    mill_->groupName = "Town";
    mill_->cueName = "Mill";
    mill_->use3DSound = true;
    mill_->radius = 36;
    return true;
  }

  // The world sounds as from behind a door; the screens' own sounds stay as they are.
  void Muffle(bool muffled) {
    // The exchange yields the old state, so a snapshot is sent on a change alone, and Close may
    // ask for false at any time.
    if (std::exchange(muffled_, muffled) != muffled) Audio::SetDspSnapshot(muffled ? "Dialog" : "Normal", 500);
  }

  // A second press before the first cue plays replaces handle and length, so the earlier cue is
  // left unstretched.
  void Speak(float length) {
    herald_ = Audio::PlayAudio(SoundMod::Herald);
    length_ = length;
  }

  Ref<host::Transform> camera_;
  Ref<Velkin::Criware::VlkAudioSource> mill_;
  host::Vec2 place_{9, 18}, goal_ = place_;  // beside the mill, and from the ground
  Audio::Handle herald_;
  float length_ = 1;
  bool muffled_ = false;
};
SHOWCASE("Sound", SoundShow);

}  // namespace
}  // namespace SlgGame::Hotfix
