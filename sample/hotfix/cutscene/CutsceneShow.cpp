/*
 * Plays prefab timelines and a small duel on the map, and lends the map's camera to a film's lens
 * while the film runs. Play only requests a timeline and keeps its handle in next_. The first
 * signal that isn't a wait moves the handle to animation_, clears what was there before and
 * switches the camera to the lens. Ended and Clear both return the camera through GiveBackCamera.
 * The duel shares that cleanup, but its skill hangs on an object that loads on its own.
 */
#include "audio/game/GameAudioMod.h"
#include "audio/timeline/BattleTimeline.h"
#include "audio/timeline/StoryMod.h"
#include "audio/timeline/TimelineEntityControlMgr.h"
#include "audio/timeline/TimelineEventMgr.h"
#include "facade/Story.h"
#include "host/draw/Camera.h"
#include "host/draw/Light.h"
#include "resources/handles/GameObjectRes.h"
#include "sample/hotfix/cutscene/StoryUI.h"
#include "sample/hotfix/map/MapMod.h"
#include "sample/hotfix/showcase/Showcase.h"
#include "scene/battle/EquipAttachComponent.h"
#include "scene/entities/DefaultEntityArchetypes.h"
#include "scene/scenes/VlkSceneEntityContainer.h"
#include "ui/framework/facade/UI.h"
#include "worldmap/objects/timelines/TimelineAnimationMod.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/view/camera/CameraControlComponent.h"
#include "worldmap/view/camera/CameraPostEffectComponent.h"
#include "worldmap/view/camera/MapLodProfiles.h"
#include "worldmap/view/camera/SlgCamera.h"

using namespace Velkin::Entities;
using namespace Velkin::Scenes;
using host::Vec3;
using TimelineExt::TimelineEventMgr;
using Control = Velkin::BigSceneFx::CameraControlComponent;

namespace SlgGame::Hotfix {
namespace {

const Vec3 kMeadow{685, MapMod::Ground, 427};
constexpr float kNear = 22, kFar = 400;

// Timelines on the map. Each tells when the map's camera is to look through its lens.
class CutsceneShow : public Showcase {
 public:
  void Open() override {
    if (!MapMod::Inst().Load({kMeadow.x, kMeadow.z})) return;
    Camera().ResetPos(kMeadow, kNear);
    MapMod::Engine().Camera->Camera()->RendererIndex(0);  // the one that has the black wipe
    VlkGame::Facade::UI::ShowUI(StoryUI::Asset);
    GameAudioMod::Inst().PreLoadAudioFile("Story");
    TimelineExt::Facade::TimelineEvent += {this, &CutsceneShow::Signal};
    TimelineEventMgr::AddEvent("DoorFalls", {this, [this] { Say("The door falls."); }});
    Button("Raid", {this, [this] { Play("Raid"); }});
    Button("Rescue", {this, [this] { Play("Rescue"); }});
    Button("Lead him away", {this, &CutsceneShow::LeadAway});
    Button("Duel", {this, [this] { Duel(); }});
    Button("Cleave", {this, &CutsceneShow::Cleave});
    Button("Far", {this, [this] { LookFrom(kFar); }});
    Button("Near", {this, [this] { LookFrom(kNear); }});
  }

  void Close() override {
    // Has to come before Unload, because it returns the camera that MapMod::Engine() holds.
    Clear();
    TimelineEventMgr::RemoveEvent("DoorFalls");
    VlkGame::Facade::UI::HideUIAndDestroy(StoryUI::Asset);
    MapMod::Inst().Unload();
  }

 private:
  static Control& Camera() { return *MapMod::Engine().Camera->GetComponent<Control>(); }
  static auto& Optics() { return *MapMod::Engine().Camera->GetComponent<Velkin::BigSceneFx::CameraPostEffectComponent>(); }
  static auto* Scenes() { return Velkin::SceneManagerExtensions::GetSceneManager(Velkin::Vlk::Root()); }

  // Beneath a film the map stays as it is from near.
  void LookFrom(float distance) {
    // During a film the Near and Far buttons therefore do nothing.
    if (!filming_) Camera().ResetPos(kMeadow, distance);
  }

  // The film before stays on show until this one has loaded and begins.
  void Play(const std::string& name) {
    // Drops a request that hasn't begun yet. With a film on show, the clearing is left to Signal;
    // otherwise a duel, for instance, goes at once. playing_ is set after Clear, which would empty
    // it.
    TimelineAnimationMod::Inst().Stop(next_);
    if (!filming_) Clear();
    Say(playing_ = name);
    next_ =
        TimelineAnimationMod::Inst().Play(name + ".prefab", {this, [this, name](int32_t) { Ended(name); }}, kMeadow, {1, 0, 0, 0});
  }

  void LeadAway() {
    // While next_ is set, playing_ already says "Rescue" but animation_ still belongs to the film
    // before, so resuming would reach the wrong one.
    if (playing_ != "Rescue" || next_) return Say("First the rescue.");
    TimelineAnimationMod::Inst().ResumeIntelligenceRescue(animation_);
  }

  void Signal(TimelineExt::ETimelineEventType, const std::string& key) {
    if (key == "Waiting") return Say("He waits to be led away.");
    // Taking the handle out of next_ first keeps Clear from stopping the very film that has just
    // begun. Clear also stops animation_ and empties playing_, so both are filled in only after
    // it.
    if (int32_t begun = std::exchange(next_, 0)) {
      const std::string name = playing_;
      Clear();
      StoryMod::Inst().Play(false);
      animation_ = begun;
      playing_ = name;
    }
    // The lens is found by its name, and its parent carries the director. The track "Sun" is bound
    // at run time to whatever light is the main one now.
    host::Transform* lens = host::GameObject::Find("Lens")->transform();
    auto* director = lens->Parent()->GetComponent<host::PlayableDirector>();
    director->SetGenericBinding(director->Asset()->FindTrack("Sun"), host::Light::Main());
    // Must stand before filming_ is set, since LookFrom ignores calls from then on.
    LookFrom(kNear);
    filming_ = true;
    Optics().AutoUpdateCameraPara(false);
    Camera().SetMode(Control::Mode::Timeline, Control::TimelineModeParams{lens->GetComponent<host::Camera>()});
    TimelineExt::TimelineEntityControlMgr::Inst().SetStoryData(director, lens, kMeadow, 0);
  }

  void Ended(const std::string& name) {
    // An ending that arrives while another film is awaited isn't counted: playing_ already names
    // the next film, and the camera stays as it is until Signal takes over.
    if (next_) return;
    playing_.clear();
    Say(Format("{0} has ended. Endings so far: {1}", name, ++endings_));
    GiveBackCamera();
  }

  void GiveBackCamera() {
    StoryMod::Inst().Stop();
    // Both Clear and Ended come here, so the camera part runs once for each film and is skipped
    // after a mere duel.
    if (!std::exchange(filming_, false)) return;
    TimelineExt::TimelineEntityControlMgr::Inst().SetStoryData(nullptr, nullptr, kMeadow, 0);
    Camera().SetMode(Control::Mode::StandardSlg);
    Optics().AutoUpdateCameraPara(true);
    Camera().ResetPos(kMeadow, kNear, host::FromEuler(Velkin::BigSceneFx::MapLodProfiles::Default->CameraDefaultAngle));
  }

  void Duel() {
    Clear();
    LookFrom(kNear);
    auto* unit = DefaultEntityArchetypes::StandardEntity()->Append({&TypeOf<EquipAttachComponent>()});
    caster_ = VlkSceneEntityExtensions::AddEntity(Scenes(), "Duellist.prefab", unit);
    target_ = VlkSceneEntityExtensions::AddEntity(Scenes(), "Banner.prefab", unit);
    caster_->Position(kMeadow);
    target_->Position(kMeadow + Vec3(4, 0, 2));
    Arm(caster_);
    target_->Load(false);
    skillObject_.emplace("Cleave.prefab");
    // The handler is in place before Load is called, so a load that finishes at once is heard too.
    // skill_ stays empty until then, which is what Cleave tests.
    skillObject_->OnResLoaded += {this, [this] {
                                    skill_.emplace().Init(skillObject_->GameObject());
                                    Say("Ready to cleave.");
                                  }};
    skillObject_->Load();
  }

  // Takes its own EntityPtr because the load may end after Clear has emptied caster_. The sword is
  // given only if the unit has its attach component once the wait is over.
  static STTask<> Arm(EntityPtr unit) {
    co_await unit->Load(false);
    if (unit->GetComponent<EquipAttachComponent>())
      co_await HeroEquipComponentExtensions::ChangeEquip(unit.get(), EquipAttachComponent::EquipSolt::RHand, "DuelSword.prefab",
                                                         "Belt");
  }

  void Cleave() {
    if (!skill_) return Say("First the duel.");
    // Stopping first lets a second press start the blow afresh.
    skill_->Stop();
    skill_->SetBattleInfo(caster_.get(), target_.get());
    skill_->Play("Cleave", {this, &CutsceneShow::Ended});
    Say("Cleave");
  }

  // Undoes in order of dependence: the skill goes before the object it was initialised with, and
  // before the two units whose plain pointers it was given.
  void Clear() {
    for (int32_t* film : {&next_, &animation_}) TimelineAnimationMod::Inst().Stop(*film);
    playing_.clear();
    skill_.reset();
    skillObject_.reset();
    for (EntityPtr* unit : {&caster_, &target_})
      if (*unit) VlkSceneEntityExtensions::RemoveEntity(Scenes(), std::exchange(*unit, nullptr).get());
    Facade::Story::HideDialogue();
    GiveBackCamera();
  }

  // animation_ is the film that has begun, next_ the one asked for; a next_ of 0 means that none
  // is awaited.
  int32_t animation_ = 0, next_ = 0;
  std::string playing_;
  EntityPtr caster_, target_;
  std::optional<GameObjectRes> skillObject_;
  std::optional<BattleTimeline> skill_;
  int endings_ = 0;
  bool filming_ = false;
};
SHOWCASE("Cut-scenes", CutsceneShow);

}  // namespace
}  // namespace SlgGame::Hotfix
