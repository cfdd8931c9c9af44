// Do fighters look as the game wants them now, whatever came before? They go through a random history of acts, weapons, skins,
// pauses and other scenes; what is seen then is compared with a fresh scene that is told only its end. fuzz/play starts it.
#include <set>

#include "audio/timeline/BattleTimeline.h"
#include "engine/core/AtRestart.h"
#include "engine/core/TimerMod.h"
#include "facade/CardBattle.h"
#include "fuzz/FighterFiles.h"
#include "fuzz/Seeds.h"
#include "fuzz/Speakers.h"
#include "host/animation/Animation.h"
#include "host/animation/Animator.h"
#include "host/assets/AssetBundle.h"
#include "host/assets/BuiltIn.h"
#include "host/assets/Pack.h"
#include "host/base/Strings.h"
#include "host/base/Text.h"
#include "host/canvas/Canvas.h"
#include "host/canvas/RectTransform.h"
#include "host/draw/Camera.h"
#include "host/particles/ParticleSystem.h"
#include "host/rig/VirtualCamera.h"
#include "render/passes/CardBattleBlackRenderFeature.h"
#include "resources/manager/StandardResourceManager.h"
#include "scene/acts/ActTest.h"
#include "scene/acts/EntityActDataExtensions.h"
#include "scene/acts/steps/EntityActActorEffect.h"
#include "scene/acts/steps/EntityActSceneEffect.h"
#include "scene/animation/CalvaneAnimationController.h"
#include "scene/animation/VlkAnimatorComponent.h"
#include "scene/battle/CalvaneSkinComponent.h"
#include "scene/battle/CardBattleEntityDecalComponent.h"
#include "scene/cameras/BasicCameraFollowTarget.h"
#include "scene/cameras/CameraZoomComponent.h"
#include "scene/entities/VlkEntityAttachment.h"
#include "scene/entities/VlkEntityAutoDestroy.h"
#include "scene/entities/VlkEntityGameObjectMaterialEffect.h"
#include "scene/entities/VlkEntityShadow.h"
#include "scene/moving/CardBattleEntityMoveTo.h"
#include "scene/moving/VlkEntityMoveTo.h"
#include "scene/moving/VlkEntityMoveToDirect.h"
#include "scene/moving/VlkEntitySmoothRotate.h"
#include "scene/scenes/Detour.h"
#include "scene/screens/UIEffect.h"

namespace {

using namespace Velkin::Camera;
using namespace Velkin::Entities;
using namespace Velkin::Entities::Act;
using namespace Velkin::Scenes;
using Animation::VlkAnimationExtensions;
using Calvane::VlkEntitySkinExtensions;
using SlgGame::CardBattleBlackRenderFeature;
using SlgGame::Facade::CardBattle;
using Attachments = VlkEntityAttachmentExtensions;
using Slot = EquipAttachComponent::EquipSolt;
using Velkin::Common::Archetype;

// Steps in a history, and also the distance between the random seeds of two histories: seed 1 uses
// 40 to 79 for its steps, seed 2 uses 80 to 119. A longer history would run into the numbers of
// the next one.
constexpr int kLength = 40;
// The most fighters that enter one arena, and so the number of spares that Spares asks for under
// each name.
constexpr size_t kFighters = 5;
// The index here is Fighter::kind, and the list of archetypes in Enter must keep the same order.
// Graph stands there three times because its fighters differ in their components, not in their
// file. In the other lists the empty string means that nothing is worn.
constexpr const char *kModels[] = {"Legacy.prefab", "Graph.prefab", "Graph.prefab", "Graph.prefab", "Engine.prefab"},
                     *kWeapons[] = {"Sword.prefab", "Axe.prefab", ""}, *kGlows[] = {"glow", "ghost", ""},
                     *kDecals[] = {"Scar.prefab", ""};

// The scene goes on while nothing is loaded, as on a busy device.
struct Busy : host::Component {
  // Both passes are needed, as this component does by itself what the sub-scenes get in a frame
  // while Live has switched the engine's object off.
  unsigned Passes() const override { return host::kUpdate | host::kLateUpdate; }
  void Update() override { Velkin::Vlk::Root()->GetComponent<SubSceneManager>()->Update(); }
  void LateUpdate() override { Velkin::Vlk::Root()->GetComponent<SubSceneManager>()->LateUpdate(); }
};

// Without a state it stands.
class Champion : public CalvaneAnimationController {
  DESCRIBE_AS("Fighters.Champion", Champion, CalvaneAnimationController)

  void UpdateDefaultState(bool was) override {
    if (!was) CrossFade("Stand", 1);
  }
};

// What the game does in the middle of an act.
enum class Fate { Nothing, Leave, StopActs, PlayAnother, Grow, Hide, ChangeScene };

// What stays after some acts and loads, until the game tells a fighter again.
enum Trace { kPlace = 1, kSight = 2, kPose = 4, kSpeed = 8, kPause = 16, kWeapon = 32 };

// One of them, as the game wants him.
struct Fighter {
  // Numbers start at 1, so a carrier of 0 means that he stands on the ground. The kind is an index
  // into kModels and into the archetypes of Enter.
  int number = 0, kind = 0, carrier = 0;  // which one's hand he stands on
  host::Vec3 place{0};
  float turn = 0, size = 1;
  bool visible = true, drawn = true, dead = false, aura = false, giant = false, paused = false, badge = false;
  // Bits of Trace. They are added and not taken away while the record lives, and Told copies them,
  // so that Calm puts the same things right in the arranged scene as in the played one.
  int traces = 0;             // of acts and loads
  Fate fate = Fate::Nothing;  // what the event of his next act brings
  // One for each of four parts. Empty means nothing on that part; "own" means the part the model
  // came with, a word of this record alone, which Dress translates before the game sees it.
  std::vector<std::string> skins{"1.asset", "2.asset", "3.asset", "4.asset"};
  std::string weapon, shield, glow, decal;
  // How high the right-hand weapon is held, 0 or 1; Arm hands it on as the y of the position.
  float grip = 0;
  EntityShadowTypes shadow = EntityShadowTypes::None;

  // These belong to the arena that is running, and pin is the badge's attachment. Told empties
  // both in its copy, and Enter and Badge fill them again.
  EntityPtr entity, pin;
};

// All that the game wants.
struct Wanted {
  // Points at one of the literals in kScenes, so it outlives the arena it was copied from.
  const char* scene = nullptr;
  bool simple = false;  // the quality is low
  std::string effect;   // on the screen
  std::vector<Fighter> fighters;
};

// Keeps two things side by side: the records in fighters_, which say what the game wants, and the
// entities, which are told so by calls. A command changes both, and Picture reads the looks from
// the objects alone, so a difference between wish and sight can be found. Use it in this order:
// Play or Arrange, which end with Calm, then Picture, Encore and Told, then Clear, Spares and
// Leave.
struct Arena : ActTest, RandomHistory {
  using Looks = std::map<std::string, std::string>;
  using Command = Chance<Arena, Fighter&>;

  Arena(int seed) : seed_(seed) {
    host::BuiltIn::Use(builtIn_);
    Have(FighterFiles());
    Hold(true);
    Speakers::Inst().Reset();
    VlkGame::TimerMod::Inst().Start();
    DetourExtensions::WalkSurfaceLayer = 0;  // there is none: all is flat
    host::Scene::DontDestroyOnLoad(screen_);
    // Off until Decorate has an effect to show. It outlasts scene changes, so the destructor has
    // to destroy it by hand.
    screen_->SetActive(false);
    screen_->AddComponent<host::Canvas>()->SortingOrder(10);
    screen_->AddComponent<VlkGame::UIEffect>();
    busy_->SetActive(false);
    host::Scene::DontDestroyOnLoad(busy_);
    // Must be set before the first Open, as Watch gives the entered scene its camera parts and its
    // cut-scene.
    manager.OnEnterScene() = [this] { Watch(); };
    // Seeded before the commands and acts are drawn, so that a seed brings the same selection
    // again.
    random_.seed(unsigned(seed));
    // The same command may be drawn into several places and is then met more often. The pointers
    // stay good, as they lead into a static table.
    for (const Command*& command : commands_) command = &AnyCommand();
    // Overwrites two of the ten places, so that at least one command in five is an act, whatever
    // was drawn.
    commands_[0] = commands_[1] = &kAct;  // is always played
    for (const char*& act : acts_) act = Any(kActs).first;
    // Finds the fighter whose entity raised the event and hands on his number, not his record. The
    // return matters: Meet may erase records, and the loop couldn't go on over the changed list.
    CardBattle::SkillPointEvent = [this](IEntity* actor, int, const std::string&) {
      for (const Fighter& fighter : fighters_)
        if (fighter.entity.get() == actor) return Meet(fighter.number);
    };
    CardBattle::SetCameraToSkillPoint = [this](IEntity*, bool on) { GiveToRig(on); };
    // Switching it on is just noted; switching it off also gives the camera back to the follower.
    CardBattle::SetCameraToFull = [this](bool full) {
      hooks_["full"] = full;
      full ? void() : GiveToRig(false);
    };
    CardBattle::SetScreenEffect = [this](TimelineExt::EBattleEvent, bool on) { hooks_["screen"] = on; };
  }
  // Undoes the constructor. The hooks hold this arena, so they must be emptied before it is gone,
  // and the built-in bundle is taken out of use before it is unloaded. Hold(false) answers the
  // last Hold(true), be it from the constructor, from Restart or from Leave.
  ~Arena() override {
    host::DestroyNow(screen_);
    VlkGame::TimerMod::ClearAllAction();
    Hold(false);
    manager.OnEnterScene() = nullptr;
    CardBattle::SkillPointEvent = nullptr;
    CardBattle::SetCameraToSkillPoint = nullptr;
    CardBattle::SetCameraToFull = nullptr;
    CardBattle::SetScreenEffect = nullptr;
    host::BuiltIn::Use(nullptr);
    builtIn_->Unload(true);
  }
  void TestBody() override {}

  // Each step has a seed of its own, set even when the step is left out. So dropping one step
  // doesn't shift the numbers the others draw: step 5 of seed 3 starts from 3 * 40 + 5 = 125 in
  // any case.
  void Play(const std::vector<bool>& steps) {
    Open(kScenes[0]);
    for (size_t step = 0; step < steps.size(); ++step)
      if (random_.seed(unsigned(seed_ * kLength + int(step))); steps[step]) Take();
    Calm();
  }
  // As if nothing else had ever happened.
  void Arrange(const Wanted& wanted) {
    // Comes before the records are copied in, since Open empties fighters_.
    Open(wanted.scene);
    Live(3);
    fighters_ = wanted.fighters;
    simple_ = wanted.simple;
    Decorate(wanted.effect);
    for (Fighter& fighter : fighters_) Enter(fighter);
    // Carriers have to be loaded before somebody can be put into their hands, as MountOrDismount
    // demands too. So everybody enters first, and the carried ones are lifted afterwards.
    Live(3);
    for (Fighter& fighter : fighters_)
      if (fighter.carrier) Carry(fighter);
    Calm();
  }
  // Turns what can be seen and heard into text, one entry for each thing, so that Compare can set
  // two scenes side by side.
  Looks Picture() {
    Looks looks;
    for (const Fighter& fighter : fighters_) looks[Format("fighter {0}", fighter.number)] = Look(fighter.entity);
    // Several entities may bear one name, and each counts. Sorting them makes the order in which
    // they came irrelevant.
    std::multiset<std::string> names;
    for (const EntityPtr& entity : All())
      if (!IsPrepared(*entity) && !IsOfScreen(*entity)) names.insert(entity->Name());
    for (const std::string& name : names) looks["entities"] += "\n      " + name;
    const host::Camera* eye = manager.Camera()->Camera();
    looks["scene"] = Format("{0}, seen from {1}, {2} wide, dark {3}", scene_, Round(eye->transform()->Position()),
                            eye->FieldOfView(), CardBattleBlackRenderFeature::isEnabled);
    std::string& hooks = looks["hooks"];  // also where none is on
    for (const auto& [hook, on] : hooks_)
      if (on) hooks += " " + hook;
    looks["screen"] = LookAt(screen_, true);
    looks["sounds"] = Format("{0}", Speakers::Inst().Playing());
    return looks;
  }
  // All that is seen at any time while each act is played once more. Runs may differ by a frame.
  Looks Encore() {
    // An act needs one who plays it and one it is aimed at.
    if (fighters_.size() < 2) return {};
    // From a thing and an act, such as "fighter 1 during Fire", to the different lines seen. A set
    // keeps a line once, however many frames showed it, so it doesn't matter when or for how long
    // a thing was there.
    std::map<std::string, std::set<std::string>> seen;
    for (const auto& [act, steps] : kActs) {
      // Nothing stops the act before, so its remains may be seen under the name of the next one.
      // That is the same in both scenes that are compared.
      PlayAct(fighters_[0], act, fighters_[1]);
      Live(1);
      // Lines with a pose or the camera's place change from frame to frame and are left out. The
      // others are compared as a whole, so a layer, material or speed that appears even once
      // counts.
      for (int frame = 0; frame < 15; ++frame) {
        Live(1);
        for (const auto& [thing, look] : Picture())
          for (std::string_view line : host::Split(look, "\n"))
            if (line.find("pose") == line.npos && line.find("seen from") == line.npos)
              seen[Format("{0} during {1}", thing, act)].emplace(line);
      }
    }
    Looks looks;
    for (const auto& [thing, lines] : seen)
      for (const std::string& line : lines) looks[thing] += "\n" + line;
    return looks;
  }
  // What the next users get, whose own animations pose it.
  Looks Spares() {
    static constexpr const char* kNames[] = {"Legacy.prefab", "Graph.prefab", "Engine.prefab",
                                             "Sword.prefab",  "Fire.prefab",  "Flight.prefab"};
    Looks looks;
    std::vector<EntityPtr> spares;
    for (const char* name : kNames)
      for (size_t i = 0; i < kFighters; ++i) {
        // They are given back in the second loop, when the looks of all thirty are being taken.
        // Were each removed at once, the next might get the very same object, and the others that
        // were used before wouldn't be seen.
        spares.push_back(Add(name, Archetypes::StandardEntity()));
        spares.back()->Load(false);
      }
    Live(10);
    for (size_t i = 0; i < spares.size(); ++i) {
      looks[Format("spare {0} {1}", spares[i]->Name(), i)] = Look(spares[i], false);
      Remove(spares[i]);
    }
    return looks;
  }
  // All go. What remains of them?
  std::string Clear(const char* when) {
    // The effect on the screen is no fighter's, so it has to be closed separately. The frames
    // after that give timers, sounds and departing effects time to end before they are counted as
    // left.
    CloseScreen();
    for (const Fighter& fighter : fighters_) Remove(fighter.entity);
    fighters_.clear();
    Live(50);
    std::string left;
    if (!VlkGame::TimerMod::Functions().empty()) left += " timers";
    if (Speakers::Inst().Playing()) left += " sounds";
    // Middle and Cut.prefab are added by Watch and belong to the scene, not to a fighter.
    for (const EntityPtr& entity : All())
      if (entity->Name() != "Middle" && entity->Name() != "Cut.prefab" && !IsPrepared(*entity)) left += " " + entity->Name();
    // A shake may come before its camera.
    const std::string logged = host::ReplaceAll(log.Take(), "摄像机上无法找到TransformShake组件\n", "");
    // Empty when nothing remained and nothing was logged, so the caller can simply append it. The
    // argument tells which of the three rounds it was.
    return (left.empty() ? "" : Format("  left{0}:{1}\n", when, left)) +
           (logged.empty() ? "" : Format("  logged{0} {1}\n", when, logged));
  }
  // Which assets are still held when all is over? Templates stay with their bundle.
  std::string Leave(const char* when) {
    // Whatever could still use an asset goes first: the last act, the scene, and then the arena's
    // own hold. After that, an asset which is still loaded once the manager has collected is held
    // by somebody else.
    run_ = nullptr;
    manager.UnloadScene();
    Hold(false);
    Live(2);
    (*resources)->ForceGC();
    std::string held;
    for (const auto& [name, content] : FighterFiles())
      if (!name.ends_with(".prefab") && (*resources)->GetAssetLoadingProgress(name) == 1) held += " " + name;
    // Holds them again, so that the arena can be used further and the destructor has something to
    // release.
    Hold(true);
    return held.empty() ? "" : Format("  held{0}:{1}\n", when, held);
  }
  // Must be called before Clear, which empties the records. The copy holds no entities, so it can
  // be arranged in another arena and keeps nothing of this one alive.
  Wanted Told() const {
    Wanted wanted{scene_, simple_, effect_, fighters_};
    for (Fighter& fighter : wanted.fighters) fighter.entity = fighter.pin = nullptr;
    return wanted;
  }

  // Gathered while the arena lives, by WatchPose and Calm. WatchPose adds nothing if there is a
  // complaint already.
  std::string wrong;

 private:
  // All assets stay in memory, so that no load depends on what else the machine does.
  void Hold(bool hold) {
    // Each name that is taken here has to be released by a later call with false, or Leave would
    // find it still held.
    for (const auto& [name, content] : FighterFiles())
      if (hold) (*resources)->GetAssetSync<host::Object>(name);
      else (*resources)->ReleaseAsset(name);
  }

  // Whole numbers from -4 to 4, on the ground.
  host::Vec3 Somewhere() { return host::Vec3(Below(9) - 4, 0, Below(9) - 4); }

  void Take() {
    // The numbers add up to 60, and 45 of them are for LeadFighters, so about three steps in four
    // concern the fighters and the rest the world around them.
    static constexpr Chance<Arena> kMoves[] = {
        {1, &Arena::Restart},
        {2, &Arena::ChangeScene},
        {2, &Arena::ChangePace},
        {2, &Arena::PauseAll},
        {1, &Arena::ResumeAll},
        {1, &Arena::PrepareActs},
        {2, &Arena::ChangeScreenEffect},
        {1, &Arena::ChangeQuality},
        {1, &Arena::Bang},
        {1, &Arena::OpenOrCloseSceneBeside},
        {1, &Arena::Sleep},
        {45, &Arena::LeadFighters},
    };
    Draw(kMoves).Take(*this);
  }
  void ChangeScene() {
    const char* scene = Any(kScenes);
    Tell("to {0}", scene);
    Open(scene);
  }
  void ChangePace() {
    const float pace = Any({0.0f, 0.5f, 1.0f, 3.0f});
    Tell("time runs at {0}", pace);
    host::Clock::TimeScale(pace);
  }
  void PauseAll() {
    Tell("all pause");
    Pause(true);
  }
  void ResumeAll() {
    Tell("all resume");
    Pause(false);
  }
  void PrepareActs() {
    const std::vector<std::string> acts{Format("{0}.asset", Any(acts_)), "Flight.asset"};
    Tell("{0} and {1} are prepared", acts[0], acts[1]);
    EntityActDataExtensions::PreloadAct(&**resources, acts);
  }
  void ChangeScreenEffect() {
    const char* effect = Any({"", "Fire.prefab", "Ice.prefab"});
    Tell("the screen shows {0}", effect);
    Decorate(effect);
  }
  void ChangeQuality() {
    simple_ = Maybe();
    Tell("the quality is low: {0}", simple_);
  }
  void Sleep() {
    Tell("the phone sleeps");
    // This goes straight to Frames: the calls that Live makes for timers, camera and WatchPose
    // aren't made here.
    Frames(1, 20);
  }
  void Bang() {
    Tell("a bang");
    EntityPtr bang = Add("Ice.prefab", Archetypes::StandardEntityAutoDestroy());
    // No record knows of it, so nobody will remove it. It has to go by itself, or Clear reports it
    // as left.
    VlkEntityAutoDestroyExtensions::SetAutoDestroy(bang.get(), 0.5f);
    bang->Load(false);
  }
  void OpenOrCloseSceneBeside() {
    // The active scene is itself the sign whether one is open, so no flag is kept that could
    // disagree after a restart or a change of scene.
    if (manager.GetActiveScene()) {
      Tell("the scene beside goes");
      return manager.RemoveSubScene(manager.GetActiveScene());
    }
    Tell("a scene beside");
    manager.SetActiveScene(manager.AddSubScene(Of<Entities::VlkSceneEntityContainer>(), nullptr));
    manager.GetActiveScene()->Load("Hall.prefab");
  }
  void LeadFighters() {
    // Nobody can enter before the scene is there. A scene that was opened in the step before may
    // still be loading.
    if (!manager.Scene()->IsLoad()) Live(3);
    // Below two, somebody enters in any case, as acts and cut-scenes need a second one. From two
    // to four it happens once in eight times, and with five no more.
    if (fighters_.size() < 2 || (fighters_.size() < kFighters && Below(8) == 0)) {
      Fighter& fighter = fighters_.emplace_back();
      // Numbers aren't given twice in one arena, not even after a restart. So a number kept by a
      // callback can't come to mean somebody else.
      fighter.number = ++entered_;
      fighter.kind = Below(std::size(kModels));
      fighter.place = Somewhere();
      fighter.turn = float(Below(4) * 90);
      Tell("{0} enters at {1} {2}: {3}", fighter.number, fighter.place.x, fighter.place.z, fighter.kind);
      return Enter(fighter);
    }
    // One time in three the fighters are left alone for 1 to 12 frames, so that commands meet acts
    // and loads at different stages.
    if (Below(3) == 0) {
      const int frames = 1 + Below(12);
      const bool busy = Below(4) == 0;
      Tell(busy ? "{0} frames without a load" : "{0} frames", frames);
      return Live(frames, busy);
    }
    // Two draws, one inside the other, favour the first in the list, so that many commands meet on
    // the same one. With three fighters the shares are 11, 5 and 2 of 18.
    Fighter& fighter = fighters_[size_t(Below(1 + Below(int(fighters_.size()))))];
    Any(commands_)->Take(*this, fighter);
  }
  // The table is static, as commands_ keeps pointers into it.
  const Command& AnyCommand() {
    static constexpr Command kCommands[] = {
        {1, &Arena::Exit},          {4, &Arena::ActOnAny},    {2, &Arena::FilmWithAny},    {1, &Arena::DirectFilm},
        {1, &Arena::ActWithWeapon}, {1, &Arena::Strike},      {1, &Arena::Glide},          {1, &Arena::StopActs},
        {1, &Arena::PauseOne},      {1, &Arena::ResumeOne},   {1, &Arena::RestoreSkin},    {1, &Arena::SmoothTurns},
        {1, &Arena::SwitchBadge},   {1, &Arena::DrawOrNot},   {1, &Arena::ShowOrHide},     {1, &Arena::ChangeSkin},
        {1, &Arena::TakeWeapon},    {1, &Arena::TakeShield},  {1, &Arena::ChangeGlow},     {1, &Arena::Resize},
        {2, &Arena::WalkSomewhere}, {1, &Arena::ChangeDecal}, {1, &Arena::ChangeShadow},   {1, &Arena::SwitchAura},
        {1, &Arena::DieOrRise},     {2, &Arena::LoadAnew},    {1, &Arena::ConductLastAct}, {3, &Arena::MountOrDismount}};
    return Draw(kCommands);
  }
  void Exit(Fighter& fighter) {
    Tell("{0} leaves", fighter.number);
    // Remove comes first: Lose erases the record, and the reference to this fighter is worthless
    // afterwards.
    Remove(fighter.entity);
    Lose(fighter.number);
  }
  void ActOnAny(Fighter& fighter) {
    const char* act = Any(acts_);
    Fighter& target = fighters_[size_t(Below(int(fighters_.size())))];
    Tell("{0} plays {1} at {2}", fighter.number, act, target.number);
    // Remembered as the last act, which Follow and ConductLastAct work on.
    run_ = PlayAct(fighter, act, target);
    if (act == std::string_view("Event")) {
      // Below(7) reaches the seven values of Fate, 0 to 6. A new value needs a larger number here
      // and a case in Meet. Nothing happens yet; the fate waits for the event in the act.
      fighter.fate = Fate(Below(7));
      Tell("    with event {0}", int(fighter.fate));
    }
    if (act == std::string_view("Vanish")) {  // with whom he carries
      for (Fighter& one : fighters_) one.traces |= kSight;
    }
    // This act hides entities and plays a hit on its target, so his sight and pose can't be
    // expected to match until Calm has set them again.
    if (act == std::string_view("Gray")) target.traces |= kSight | kPose;
    if (Below(8) == 0) Follow(fighter.number);
  }
  void FilmWithAny(Fighter& fighter) { Film(fighter, fighters_[size_t(Below(int(fighters_.size())))]); }
  void DirectFilm() {
    if (cut_.Director()) Direct();
  }
  void ActWithWeapon(Fighter& fighter) {
    const char* act = Any(acts_);
    Tell("{0}'s weapon plays {1}", fighter.number, act);
    // The weapon may stay in a pose of the act; for this trace Calm sends it back to its standing
    // animation.
    fighter.traces |= kWeapon;
    fighter.entity->GetComponent<EquipAttachComponent>()->PlayAct(Slot::RHand, Format("{0}.asset", act));
  }
  void Strike(Fighter& fighter) {
    const auto blow = Any({AnimationStates::Hit, AnimationStates::Attack});
    Tell("{0} is in state {1}", fighter.number, int(blow));
    CalvaneAnimationControllerExtensions::SetAnimationState(fighter.entity.get(), blow, 1, "attack");
  }
  void Glide(Fighter& fighter) {
    // One who is carried has his place in a hand. A new place would be wrong there, and the record
    // would keep it for the moment he is put down.
    if (fighter.carrier) return;
    fighter.place = Somewhere();
    // The cut-scene puts its actors back when it ends, perhaps after this glide. The trace lets
    // Calm place him where he was sent last.
    if (IsFilming()) fighter.traces |= kPlace;
    Tell("{0} glides to {1} {2}", fighter.number, fighter.place.x, fighter.place.z);
    // Walking and gliding are done by different components, which would both move him.
    // WalkSomewhere avoids the same by not starting while he glides.
    Legs(fighter).StopMove();
    fighter.entity->GetComponent<VlkEntityMoveToDirect>()->MoveTo(fighter.place, 1);
  }
  void StopActs(Fighter& fighter) {
    Tell("{0} stops his acts", fighter.number);
    VlkEntityActExtensions::StopAct(fighter.entity.get());
    // StopAct without a name ends the aura too, so the record mustn't want it any longer.
    fighter.aura = false;
  }
  void PauseOne(Fighter& fighter) {
    Tell("{0} pauses", fighter.number);
    fighter.entity->Pause();
    fighter.traces |= kPause;
    // A carried fighter isn't marked, since Calm doesn't test him for standing still. The trace is
    // set in any case, so that he is resumed at the end.
    fighter.paused = !fighter.carrier;
  }
  void ResumeOne(Fighter& fighter) {
    Tell("{0} resumes", fighter.number);
    fighter.entity->Resume();
    fighter.paused = false;
  }
  void RestoreSkin(Fighter& fighter) {
    // Enter lets just this kind keep the skin of its model, so just this kind has a part of its
    // own to return to.
    if (fighter.kind != 2) return;
    const int part = Below(4);
    Tell("{0} has his own part {1} again", fighter.number, part);
    fighter.skins[size_t(part)] = "own";
    VlkEntitySkinExtensions::ResetOriginalSkin(fighter.entity.get(), part);
    Shade(fighter);
  }
  void SmoothTurns(Fighter& fighter) {
    const bool smooth = Maybe();
    Tell("{0} turns smoothly: {1}", fighter.number, smooth);
    VlkEntitySmoothRotateExtensions::SetIsRotationSmoothEnabled(fighter.entity.get(), smooth);
  }
  void SwitchBadge(Fighter& fighter) {
    fighter.badge = !fighter.badge;
    Tell("{0} has a badge: {1}", fighter.number, fighter.badge);
    Badge(fighter);
  }
  void DrawOrNot(Fighter& fighter) {
    const bool drawn = fighter.drawn = Maybe();
    Tell(drawn ? "{0} is drawn" : "{0} isn't drawn", fighter.number);
    fighter.entity->RendererProvider()->RenderVisible(drawn);
  }
  void ShowOrHide(Fighter& fighter) {
    const bool visible = fighter.visible = Maybe();
    Tell(visible ? "{0} shows" : "{0} hides", fighter.number);
    fighter.entity->Visible(visible);
  }
  void ChangeSkin(Fighter& fighter) {
    const int part = Below(4);
    // One time in five the part is left bare; otherwise one of the skins 0 to 4 is drawn, which
    // FighterFiles provides.
    fighter.skins[size_t(part)] = Below(5) ? Format("{0}.asset", Below(5)) : "";
    Tell("{0} wears {1} as part {2}", fighter.number, fighter.skins[size_t(part)], part);
    VlkEntitySkinExtensions::ChangeSkin(fighter.entity.get(), part, fighter.skins[size_t(part)]);
  }
  void TakeWeapon(Fighter& fighter) {
    fighter.weapon = Any(kWeapons);
    fighter.grip = float(Below(2));
    Tell("{0} takes {1} at {2}", fighter.number, fighter.weapon, fighter.grip);
    Arm(fighter);
  }
  void TakeShield(Fighter& fighter) {
    fighter.shield = Any(kWeapons);
    Tell("{0} takes {1} in his left", fighter.number, fighter.shield);
    Arm(fighter);
  }
  void ChangeGlow(Fighter& fighter) {
    fighter.glow = Any(kGlows);
    Tell("{0} glows: {1}", fighter.number, fighter.glow);
    Glow(fighter);
  }
  void Resize(Fighter& fighter) {
    const float size = fighter.size = float(1 + Below(3));
    Tell("{0} is {1} large", fighter.number, size);
    fighter.entity->Scale(host::Vec3(size));
  }
  void WalkSomewhere(Fighter& fighter) {
    if (fighter.carrier || IsGliding(fighter)) return;
    fighter.place = Somewhere();
    if (IsFilming()) fighter.traces |= kPlace;
    Tell("{0} walks to {1} {2}", fighter.number, fighter.place.x, fighter.place.z);
    std::vector<host::Vec3> path{fighter.place};
    // Half the time he goes by way of another point. It is put in front, so that the path still
    // ends at his recorded place.
    if (Maybe()) path.insert(path.begin(), Somewhere());
    Action<> then = nullptr;
    if (Below(4) == 0) {
      Tell("    and attacks there");
      // Keeps his number, not his record: by the time he arrives, others may have come or gone and
      // moved the records in their list.
      then = [this, him = fighter.number] {
        for (const Fighter& one : fighters_)  // unless he has left meanwhile
          if (one.number == him) return void(PlayAct(one, "Attack", one));
      };
    }
    Legs(fighter).MoveTo(std::move(path), std::move(then));
  }
  void ChangeDecal(Fighter& fighter) {
    fighter.decal = Any(kDecals);
    Tell("{0} has {1}", fighter.number, fighter.decal);
    Mark(fighter);
  }
  void ChangeShadow(Fighter& fighter) {
    fighter.shadow = EntityShadowTypes(Below(3));
    Tell("{0} has shadow {1}", fighter.number, int(fighter.shadow));
    Shade(fighter);
  }
  void SwitchAura(Fighter& fighter) {
    fighter.aura = !fighter.aura;
    Tell("{0} has an aura: {1}", fighter.number, fighter.aura);
    Radiate(fighter);
  }
  void DieOrRise(Fighter& fighter) {
    fighter.dead = !fighter.dead;
    Tell("{0} is dead: {1}", fighter.number, fighter.dead);
    Fall(fighter);
  }
  void LoadAnew(Fighter& fighter) {
    // A second load isn't begun on top of a running one.
    if (fighter.entity->IsLoading()) return;
    const bool grows = Maybe();
    fighter.giant ^= grows;
    // A new object comes without what was set on the old one, so Calm has to give place, sight and
    // pause again. He isn't expected to stand still either, hence the cleared flag below.
    fighter.traces |= kPlace | kSight | kPause;
    fighter.paused = false;
    Tell(grows ? "{0} becomes {1}" : "{0} loads anew as {1}", fighter.number, Model(fighter));
    // The name decides which file is loaded, so it must be set before Load.
    fighter.entity->Name(Model(fighter));
    Lose(fighter.number, false);
    fighter.entity->Load(!grows);
  }
  void ConductLastAct(Fighter& fighter) {
    // The last act may be another fighter's, or there may be none; then the command does nothing.
    if (run_ && run_->Entity() == fighter.entity.get()) {
      // The act can pause or resume him by itself, so whether he should stand still is no longer
      // known. Calm resumes him and doesn't test it.
      fighter.paused = false;
      fighter.traces |= kPause;
      Conduct(*run_);
    }
  }
  void MountOrDismount(Fighter& fighter) {
    Fighter& carrier = fighters_[size_t(Below(int(fighters_.size())))];
    // The other half of the time a carried one goes on below and may change over to another hand.
    if (fighter.carrier && Maybe()) {
      Tell("{0} is put down", fighter.number);
      return PutDown(fighter);
    }
    // Neither a carried one may carry nor a carrier be carried, and nobody carries himself. So the
    // chain has one link at most, and Lose needn't look further than those directly in the hand.
    // The carrier must be loaded, as his hand is part of his object.
    if (IsGliding(fighter) || carrier.carrier || !carrier.entity->IsLoaded() || &carrier == &fighter || IsCarrying(fighter)) return;
    fighter.traces |= kSight | kPause;  // his carrier's acts concern him, too
    fighter.paused = false;
    Tell("{0} is carried by {1}", fighter.number, carrier.number);
    fighter.carrier = carrier.number;
    Carry(fighter);
  }
  ActPtr PlayAct(const Fighter& fighter, const char* act, const Fighter& target) {
    ActPtr run = VlkEntityActExtensions::PlayAct(fighter.entity.get(), Format("{0}.asset", act), nullptr, simple_ ? 2 : 0);
    // Both kinds of effect step have their own parameter for low quality, and both are set. These
    // and the target are given to the run after it was made, before Live goes on to the next
    // frame.
    run->SetParameter(EntityActActorEffect::UseLowSpecEffect, simple_);
    run->SetParameter(EntityActSceneEffect::UseLowSpecEffect, simple_);
    run->TargetList = {target.entity};
    return run;
  }
  void Meet(int number) {
    Fighter& fighter = Numbered(number);
    IEntity* entity = fighter.entity.get();
    // Keeps the entity alive until the end of Meet, even where its record is erased on the way.
    // For the same reason the cases that lose records go on with these two and not with the
    // reference.
    const EntityPtr held = fighter.entity;
    // The fate is taken out at once, so it comes true one time, and a later event of the same
    // fighter finds nothing to do.
    switch (std::exchange(fighter.fate, Fate::Nothing)) {
      case Fate::Nothing: return;
      case Fate::Leave: {
        Remove(held);
        return Lose(number);
      }
      case Fate::StopActs:
        VlkEntityActExtensions::StopAct(entity);
        fighter.aura = false;
        return;
      case Fate::PlayAnother: {
        PlayAct(fighter, "Fire", fighter);
        return;
      }
      case Fate::Grow:
        // Turns a giant back into a normal one as well. As in LoadAnew, name and traces are set
        // before the load begins.
        fighter.giant ^= true;
        fighter.traces |= kPlace | kSight | kPause;
        fighter.paused = false;
        entity->Name(Model(fighter));
        Lose(number, false);
        entity->Load(false);
        return;
      case Fate::Hide: {
        fighter.visible = false;
        return entity->Visible(false);
      }
      case Fate::ChangeScene:
        fighters_.clear();
        paused_ = false;
        return manager.LoadScene(scene_ = kScenes[0]);
    }
  }
  // What the game does at an act's end.
  void Follow(int number) {
    const bool leaves = Maybe();
    Tell(leaves ? "    and leaves then" : "    and attacks then");
    // Replaces what run_ does at its end, so it must follow PlayAct directly, while run_ is still
    // this fighter's act. The number is kept instead of the record, which may move in the list.
    run_->OnPlayEnd = [this, number, leaves] {
      Fighter& fighter = Numbered(number);
      if (leaves) {
        Remove(fighter.entity);
        Lose(number);
      } else {
        VlkEntityActExtensions::PlayAct(fighter.entity.get(), "Attack.asset");
      }
    };
  }
  void Film(Fighter& caster, Fighter& target) {
    // Two different, loaded fighters are needed, and a director, which exists once Cut.prefab has
    // been loaded and cut_ initialised in Watch.
    if (&caster == &target || !caster.entity->IsLoaded() || !target.entity->IsLoaded() || !cut_.Director()) return;
    Tell("a cut-scene with {0} and {1}", caster.number, target.number);
    // One who is carried or under way will be put back to where the film found him, which needn't
    // be his recorded place. So his place is left to Calm.
    for (Fighter* fighter : {&caster, &target})
      if (fighter->carrier || IsGliding(*fighter) || Legs(*fighter).IsMoving()) fighter->traces |= kPlace;
    cut_.SetBattleInfo(caster.entity.get(), target.entity.get());
    cut_.Play("", nullptr);
  }
  // It puts them back at its end.
  bool IsFilming() const { return cut_.Director() && cut_.Director()->GetState() != host::PlayableDirector::State::Stopped; }
  void Direct() {
    enum { kSkip, kPause, kStandStill, kGoOn };
    switch (Any({kSkip, kPause, kStandStill, kGoOn})) {
      case kSkip: {
        Tell("the cut-scene is skipped");
        return cut_.Stop();
      }
      case kPause: {
        Tell("the cut-scene pauses");
        return cut_.Pause();
      }
      case kStandStill: {
        Tell("the cut-scene stands still");
        return cut_.PauseSpeed();
      }
      case kGoOn:
        Tell("the cut-scene goes on");
        // Takes back both ways of halting, since it isn't recorded which one was used. Calm does
        // the same before it waits.
        cut_.Resume();
        return cut_.ResumeSpeed();
    }
  }
  void Conduct(EntityActInstance& run) {
    enum { kPauseAct, kResume, kStop, kLight, kHasten };
    switch (Any({kPauseAct, kResume, kStop, kLight, kHasten})) {
      case kPauseAct: {
        Tell("the last act pauses");
        return run.Pause();
      }
      case kResume: {
        Tell("the last act resumes");
        return run.Resume();
      }
      case kStop: {
        Tell("the last act stops");
        return run.Stop();
      }
      case kLight: {
        Tell("the last act is lit");
        return run.SetLayer(5);
      }
      case kHasten:
        Tell("the last act is fast");
        run.PlaySpeed(3);
        // The act may pass its speed on to those it touches and not just to the one who plays it,
        // so everybody's speed is set back to 1 in Calm.
        for (Fighter& one : fighters_) one.traces |= kSpeed;
    }
  }

  void Restart() {
    Tell("restart");
    // What uses the old resources is let go first: act, records and the effect on the screen. Then
    // the game's state is renewed and the manager replaced.
    run_ = nullptr;
    fighters_.clear();
    CloseScreen();
    VlkGame::AtRestart::RenewAll();
    resources.reset();
    Have(FighterFiles());
    // The hold on the old manager went with it in the reset above, so the new one needs a hold of
    // its own and no release before.
    Hold(true);
    Open(scene_);
  }
  void Decorate(const std::string& effect) {
    // An empty effect hides the screen but leaves the effect's entity there, waiting; that is why
    // Picture leaves it out. The same effect isn't started twice in a row, yet after an empty one
    // it starts afresh.
    screen_->SetActive(!effect.empty());
    if (!effect.empty() && effect != effect_) screen_->GetComponent<VlkGame::UIEffect>()->PlayNewEffect(effect);
    effect_ = effect;
  }
  void CloseScreen() {
    Decorate("");
    screen_->GetComponent<VlkGame::UIEffect>()->DisposeActor();
  }
  void Pause(bool pause) {
    if (!manager.Scene()->IsLoad()) Live(3);
    pause ? VlkSceneEntityExtensions::Pause(&manager) : VlkSceneEntityExtensions::Resume(&manager);
    for (Fighter& fighter : fighters_) {
      // Those who are carried aren't expected to obey, as in PauseOne. Resuming clears the mark
      // for everybody, the carried ones included.
      fighter.paused = pause && !fighter.carrier;
      fighter.traces |= kPause;
    }
    paused_ = pause;
  }
  void Open(const char* scene) {
    // The records go before the scene does, so that no later command leads an entity of the old
    // scene.
    fighters_.clear();
    scene_ = scene;
    paused_ = false;
    manager.LoadScene(scene);
  }
  void Watch() {
    auto& camera = *manager.Camera();
    // The scene's own camera is kept and gets the three components that follow, shake and zoom.
    camera.SwitchCamera(camera.Camera(), Of<BasicFollow::BasicCameraFollowTarget, CameraShakeComponent, CameraZoomComponent>());
    camera.Start();
    EntityPtr middle = Add("Middle", Archetypes::DummyActorEntity());
    middle->Load(false);
    camera.GetComponent<BasicFollow::BasicCameraFollowTarget>()->Follow(middle.get());
    GiveToRig(false);
    EntityPtr cut = Add("Cut.prefab", Archetypes::StandardEntity());
    // Registered before Load, so that the end of the load can't be missed. Until then cut_ has no
    // director, and Film and DirectFilm do nothing.
    cut->OnLoadResourceObj() += [this](IEntity* loaded) { cut_.Init(VlkEntityGameObject::Of(loaded)); };
    cut->Load(false);
  }
  // The follower and the rig both place the camera: one at a time.
  void GiveToRig(bool rig) {
    host::Camera* eye = manager.Camera()->Camera();
    // Exactly one of the two is on after this call. The rig may leave another width behind, so the
    // follower starts from the 40 of the scene files.
    manager.Camera()->GetComponent<BasicFollow::BasicCameraFollowTarget>()->Enable(!rig);
    eye->GetComponent<host::RigBrain>()->Enabled(rig);
    if (!rig) eye->FieldOfView(40);
  }
  void Live(int frames, bool busy = false) {
    // One of the two objects is on and the other off, so the sub-scenes are updated in either
    // case, while a busy frame has no engine to go on with loads.
    engine_->SetActive(!busy);
    busy_->SetActive(busy);
    for (int i = 0; i < frames; ++i) {
      // Timers come first, then the frame, then the camera, which thus follows what has moved.
      // While a scene loads there may be no camera yet.
      if (VlkGame::TimerMod::Inst().Update(), Frames(); manager.Camera()->Camera()) manager.Camera()->Update();
      for (const Fighter& fighter : fighters_) WatchPose(fighter);
    }
    // Left as on any normal day, whatever was asked, since code outside this method counts on a
    // working engine.
    engine_->SetActive(true);
    busy_->SetActive(false);
  }

  // He never stands as he was modelled, with his arms held out.
  void WatchPose(const Fighter& fighter) {
    // Works by a Bone whose x is still 0, which means that no animation has touched it. A hidden
    // object counts as none.
    Ref<host::GameObject> object = Object(fighter.entity);
    if (object && !object->ActiveInHierarchy()) object = nullptr;
    auto& [before, frames] = shown_[fighter.number];
    // Counts frames in which he has shown the same object, starting at 0. A new or returning
    // object gets two frames of grace: with counts 0 and 1 it isn't judged, from 2 on it is.
    // Without an object the count is 0 too, so the test below doesn't touch it.
    frames = object && before.get() == object.get() ? frames + 1 : 0;
    before = object;
    if (frames < 2 || object->transform()->Find("Bone")->LocalPosition().x != 0 || !wrong.empty()) return;
    wrong = Format("  {0} stands as he was modelled\n", fighter.number);
    // Marks the spot in the told history, between the step that led to it and the next.
    Tell("--- now");
  }
  void Enter(Fighter& fighter) {
    // The archetypes are static, so later fighters share those that the first one made.
    static auto equipped = [](const Archetype* base) {
      return Of<EquipAttachComponent, CardBattleEntityDecalComponent, VlkEntityShadow>(base);
    };
    static const Archetype* dressed = Of<Calvane::CalvaneSkinComponent>(Archetypes::StandardActorEntityMechanim());
    // In the order of kModels. Kinds 1 and 2 have the same components and differ in the line on
    // useOriginSkin below; kind 3 is a Champion with a walker of its own; kind 4 is moved by time.
    static const Archetype* kinds[] = {
        equipped(Archetypes::StandardActorEntity()), equipped(Of<Animation::SimpleAnimationController>(dressed)),
        equipped(Of<Animation::SimpleAnimationController>(dressed)), equipped(Of<Champion, CardBattleEntityMoveTo>(dressed)),
        equipped(
            Of<Animation::Mechanim::VlkEngineAnimatorComponent, Animation::GameAnimatorController, CardBattleEntityMoveToByTime>(
                Archetypes::StandardActorEntityNoAnimation()))};
    fighter.entity = Add(Model(fighter), kinds[fighter.kind]);
    IEntity* entity = fighter.entity.get();
    if (auto* skin = entity->GetComponent<Calvane::CalvaneSkinComponent>()) skin->useOriginSkin = fighter.kind == 2;
    entity->GetComponent<VlkEntityMoveTo>()->MoveSpeed(2);
    Place(fighter);
    entity->Visible(fighter.visible);
    Glow(fighter);
    entity->RendererProvider()->RenderVisible(fighter.drawn);
    // One who enters during a pause of the scene is expected to stand still as well, and Calm
    // tests it.
    fighter.paused = paused_;
    // Called at the end of later loads too, so LoadAnew and Fate::Grow get him dressed again
    // without doing it themselves. It looks him up by number, as his record may have moved since.
    entity->OnLoadResourceObj() += [this, number = fighter.number](IEntity*) { Dress(Numbered(number)); };
    entity->Load(false);
  }
  // A giant of kind 1 is "GiantGraph.prefab", one of the files FighterFiles copies.
  static std::string Model(const Fighter& fighter) { return (fighter.giant ? "Giant" : "") + std::string(kModels[fighter.kind]); }
  static void Place(const Fighter& fighter) {
    IEntity& entity = *fighter.entity;
    entity.Position(fighter.place);
    entity.Rotation(host::FromEuler({0, fighter.turn, 0}));
    entity.Scale(host::Vec3(fighter.size));
  }
  // Gives a newly loaded object everything the record wants. That is how a wish made during a load
  // comes true: Badge, Arm, Mark and Shade do nothing until he is loaded, and are called again
  // from here.
  void Dress(Fighter& fighter) {
    // A copy, so that the record keeps "own". Such parts are changed to nothing first and set back
    // to the original below.
    auto skins = fighter.skins;
    std::ranges::replace(skins, "own", "");
    if (auto* skin = fighter.entity->GetComponent<Calvane::CalvaneSkinComponent>())
      skin->onSkinLoadEnd = {skin, [&shadow = *fighter.entity->GetComponent<VlkEntityShadow>()] {
                               // Asked when the skins have arrived, not when they were ordered,
                               // since the wanted shadow may have changed in between.
                               if (shadow.ShadowType() == EntityShadowTypes::RealShadow) shadow.AddRealShadow();
                             }};
    VlkEntitySkinExtensions::ChangeSkins(fighter.entity.get(), skins);
    for (int part = 0; part < 4; ++part)
      if (fighter.skins[size_t(part)] == "own") VlkEntitySkinExtensions::ResetOriginalSkin(fighter.entity.get(), part);
    // Forgotten before Badge is called, which would otherwise take off an attachment made for the
    // object before this load.
    fighter.pin = nullptr;
    Badge(fighter);
    Arm(fighter);
    Mark(fighter);
    Shade(fighter);
    Radiate(fighter);
    Fall(fighter);
  }
  static void Badge(Fighter& fighter) {
    if (!fighter.entity->IsLoaded()) return;
    // The old badge is taken off even if a new one follows, so that there is one at most.
    Attachments::RemoveAttach(fighter.entity.get(), std::exchange(fighter.pin, nullptr).get());
    if (!fighter.badge) return;
    fighter.pin = Attachments::AddAttach(fighter.entity.get(), "Ice.prefab", "Hips", Archetypes::EffectEntity());
    fighter.pin->Load(false);
  }
  static void Arm(const Fighter& fighter) {
    if (!fighter.entity->IsLoaded()) return;
    // The weapon is changed first and its position set last, so the grip applies to what he holds
    // now: 1 puts it at 0 1 0.
    HeroEquipComponentExtensions::ChangeEquip(fighter.entity.get(), Slot::RHand, fighter.weapon, "Hand");
    HeroEquipComponentExtensions::ChangeEquip(fighter.entity.get(), Slot::LHand, fighter.shield, "self");
    HeroEquipComponentExtensions::SetEquipPos(fighter.entity.get(), Slot::RHand, {0, fighter.grip, 0});
  }
  static void Glow(const Fighter& fighter) {
    // Needs no loaded object, so Enter calls it before the load and Dress needn't repeat it. The
    // value is the length of the name, 4 for glow and 5 for ghost, by which LookAt tells the two
    // apart.
    auto* effects = fighter.entity->GetComponent<Materials::VlkEntityGameObjectMaterialEffect>();
    if (fighter.glow.empty()) effects->ClearMaterialEffect();
    else
      effects->ApplyMaterialEffect({fighter.glow,
                                    fighter.glow == "ghost" ? "unlit" : "",
                                    nullptr,
                                    {{.Name = "_Glow", .FloatValue = float(fighter.glow.size())}}});
  }
  static void Mark(const Fighter& fighter) {
    if (!fighter.entity->IsLoaded()) return;
    // Without this, the decals of earlier calls would add up.
    CardBattleEntityDecalComponentExtensions::RemoveAllDecal(fighter.entity.get());
    CardBattleEntityDecalComponentExtensions::AddDecal(fighter.entity.get(), fighter.decal);
  }
  static void Shade(const Fighter& fighter) {
    if (!fighter.entity->IsLoaded()) return;
    auto* shadow = fighter.entity->GetComponent<VlkEntityShadow>();
    // A real shadow is taken away while the type still says so, and added when the new type is
    // set. Calling this with an unchanged type therefore renews the shadow, which RestoreSkin
    // makes use of.
    if (shadow->ShadowType() == EntityShadowTypes::RealShadow) shadow->RemoveRealShadow();
    shadow->ShadowType(fighter.shadow);
    if (fighter.shadow == EntityShadowTypes::RealShadow) shadow->AddRealShadow();
  }
  static void Radiate(const Fighter& fighter) {
    // Stopped even if it is wanted, so that being dressed a second time doesn't give him two
    // auras.
    VlkEntityActExtensions::StopAct(fighter.entity.get(), "Aura.asset");
    if (fighter.aura) VlkEntityActExtensions::PlayAct(fighter.entity.get(), "Aura.asset");
  }
  static void Fall(const Fighter& fighter) {
    using Champions = CalvaneAnimationControllerExtensions;
    if (fighter.dead) Champions::SetAnimationState(fighter.entity.get(), AnimationStates::Death);
    else Champions::ClearAnimationState(fighter.entity.get(), AnimationStates::Death);
  }
  // Enter sets a speed on VlkEntityMoveTo for each kind, so that one is there even beside a
  // special walker. The special ones must be asked for first, or they would never be found.
  static PathMover& Legs(const Fighter& fighter) {
    if (auto* timed = fighter.entity->GetComponent<CardBattleEntityMoveToByTime>()) return *timed;
    if (auto* walker = fighter.entity->GetComponent<CardBattleEntityMoveTo>()) return *walker;
    return *fighter.entity->GetComponent<VlkEntityMoveTo>();
  }
  void Carry(const Fighter& fighter) {
    // Otherwise a walk already begun would move him out of the hand.
    Legs(fighter).StopMove();
    Attachments::AddAttach(Numbered(fighter.carrier).entity.get(), fighter.entity.get(), "Hand");
  }
  static void PutDown(Fighter& fighter) {
    fighter.carrier = 0;
    Attachments::Detach(fighter.entity.get());
    // After Detach, so that place, turn and size count in the world and not in the hand.
    Place(fighter);
  }
  // He must be in the list: the result of the search isn't tested.
  Fighter& Numbered(int number) { return *std::ranges::find(fighters_, number, &Fighter::number); }
  static bool IsGliding(const Fighter& fighter) { return fighter.entity->GetComponent<VlkEntityMoveToDirect>()->IsMoving(); }
  bool IsCarrying(const Fighter& fighter) const {
    return std::ranges::find(fighters_, fighter.number, &Fighter::carrier) != fighters_.end();
  }
  // He takes along whom he carries.
  void Lose(int number, bool himself = true) {
    // Erases records, not entities; removing those is up to the caller. References to other
    // fighters may lead to the wrong one afterwards, as the rest of the list moves up.
    std::erase_if(fighters_, [&](const Fighter& one) { return one.carrier == number || (himself && one.number == number); });
  }

  // Everybody has what he waits for, and has ended his acts.
  void Calm() {
    if (!manager.Scene()->IsLoad()) Live(3);
    // Time may stand still or run at another pace here, and then the waiting below would bring
    // nothing to an end or take another length.
    host::Clock::TimeScale(1);
    cut_.Resume();
    cut_.ResumeSpeed();
    // Has to be tested before anything is resumed. Those still loading have no animation to ask
    // yet.
    for (const Fighter& fighter : fighters_)
      if (fighter.paused && !fighter.carrier && fighter.entity->IsLoaded() &&
          !fighter.entity->GetComponent<Animation::IAnimationInterface>()->IsPaused())
        wrong += Format("  {0} moves in a pause\n", fighter.number);
    if (paused_) Pause(false);
    // Pause(false) has cleared the flags but left kPause on everybody, so after a common pause
    // each one is also resumed singly.
    for (Fighter& fighter : fighters_)
      if (std::exchange(fighter.paused, false) || (fighter.traces & kPause)) fighter.entity->Resume();
    // Acts, walks and the film must be over before the lines below, or they would change again
    // what is set there.
    Live(110);
    for (Fighter& fighter : fighters_) {
      // An event that didn't come must not strike later, when Encore plays the same act.
      fighter.fate = Fate::Nothing;
      IEntity* entity = fighter.entity.get();
      if (fighter.carrier) {
        // However he was lifted, he is to stand exactly in the hand, as one who was put there in
        // the fresh scene.
        entity->LocalPosition(host::Vec3(0));
        entity->LocalRotation(host::kNoRotation);
      } else {
        entity->Rotation(host::FromEuler({0, fighter.turn, 0}));
      }
      auto* equipment = entity->GetComponent<EquipAttachComponent>();
      // Without the trace his place is left as it is: if he didn't arrive where he was sent, that
      // is a finding and has to show in the picture. His turn is set in any case, since walking
      // changes it.
      if ((fighter.traces & kPlace) && !fighter.carrier) Place(fighter);
      if (fighter.traces & kSight) {
        entity->Visible(fighter.visible);
        entity->RendererProvider()->RenderVisible(fighter.drawn);
      }
      if (fighter.traces & kPose) VlkAnimationExtensions::CrossFade(entity, "Stand", 0.1f, false);
      if (fighter.traces & kSpeed) {
        entity->GetComponent<Animation::IAnimationInterface>()->PlaySpeed(1);
        equipment->SetPlaySpeed(Slot::RHand, 1);
      }
      if (fighter.traces & kWeapon) equipment->PlayAllStandyAnimation();
    }
    // Lets the fades and other changes above settle before the picture is taken.
    Live(20);
  }

  // The camera of an act that may be played yet.
  static bool IsPrepared(const IEntity& entity) { return entity.Name() == "Flight.prefab" && !entity.Visible(); }
  // It waits there while that is hidden.
  bool IsOfScreen(const IEntity& entity) const { return &entity == screen_->GetComponent<VlkGame::UIEffect>()->EffectEntity.get(); }
  static std::string Round(const host::Vec3& v) {
    // To the nearest 0.02, so that tiny differences don't count: 1.234 becomes 62 / 50 = 1.24.
    // Adding zero turns a negative zero into a plain one, which would be written differently.
    auto round = [](float value) { return std::round(value * 50) / 50 + 0.0f; };
    return Format("{0} {1} {2}", round(v.x), round(v.y), round(v.z));
  }
  static std::string Look(const EntityPtr& entity, bool isPosed = true) { return LookAt(Object(entity), isPosed); }
  // Lists what can be seen of an object and its children, a line for each renderer, animator and
  // particle system. One that is missing and one that is hidden get different words, so that
  // Compare keeps them apart.
  static std::string LookAt(const host::GameObject* object, bool isPosed) {
    if (!object) return "nothing";
    if (!object->ActiveInHierarchy()) return "hidden";
    std::vector<std::string> seen;
    for (auto* renderer : object->GetComponentsInChildren<host::Renderer>()) {
      // A renderer that is off can't be seen, so whatever else is wrong with it doesn't count.
      if (!renderer->Enabled()) continue;
      const auto& transform = *renderer->transform();
      seen.push_back(Format("{0} at {1}, {2} large, facing {3}, layer {4}, ", renderer->gameObject()->Name(),
                            Round(transform.Position()), Round(transform.LossyScale()),
                            Round(transform.Rotation() * host::kForward), renderer->gameObject()->Layer()));
      // Effects have order 1 in FighterFiles and are passed over; another number is worth a word.
      if (renderer->SortingOrder() != 1) seen.back() += Format("order {0} ", renderer->SortingOrder());
      for (const host::Material* material : renderer->SharedMaterials())
        if (material)
          seen.back() += Format("[{0} {1} {2}]", material->Shader() ? material->Shader()->Name() : "", material->GetFloat("_Mark"),
                                material->GetFloat("_Glow"));
    }
    // Also those that are off, as a wrong speed would show once they are switched on again.
    for (auto* animator : object->GetComponentsInChildren<host::Animator>())
      seen.push_back(Format("moves at speed {0}{1}", animator->Speed(), animator->Enabled() ? "" : ", off"));
    for (auto* animation : object->GetComponentsInChildren<host::Animation>())
      for (const auto& state : animation->States())
        if (state.speed != 1) seen.push_back(Format("{0} at speed {1}", state.name, state.speed));
    for (auto* particles : object->GetComponentsInChildren<host::ParticleSystem>())
      seen.push_back(Format("{0} at {1}, speed {2}{3}", particles->gameObject()->Name(), Round(particles->transform()->Position()),
                            particles->Main().simulationSpeed, particles->IsPaused() ? ", paused" : ""));
    for (host::Transform* part : object->GetComponentsInChildren<host::Transform>())
      if (isPosed && part->Name() == "Bone") seen.push_back(Format("pose {0}", std::round(part->LocalPosition().x * 50) / 50));
    // The order of components and children may depend on what was attached when, and isn't
    // visible.
    std::ranges::sort(seen);
    std::string look;
    for (const std::string& part : seen) look += "\n      " + part;
    return look;
  }

  std::map<int, std::pair<Ref<host::GameObject>, int>> shown_;  // whose object each has, and for how many frames
  const int seed_;
  // Records come, go and move in here, so a reference or pointer to one holds only until the next
  // Enter or Lose. Callbacks keep the number.
  std::vector<Fighter> fighters_;
  const char* scene_ = nullptr;
  // Not set back by Restart, so that numbers stay unique.
  int entered_ = 0;
  bool paused_ = false, simple_ = false;
  static const Command kAct;
  // Each seed keeps to a few, and so meets them in many orders.
  const Command* commands_[10];
  const char* acts_[4];
  std::string effect_;
  host::GameObject* screen_ = host::GameObject::CreateWith<host::RectTransform>("Screen");
  ActPtr run_;
  SlgGame::BattleTimeline cut_;
  // Found by its name, so it has to exist when the arena is made; Live switches it.
  host::GameObject *engine_ = host::GameObject::Find("Engine"),
                   *busy_ = host::GameObject::Create("Busy")->AddComponent<Busy>()->gameObject();
  // What the game asked of its battle screen last, by name. Picture shows those that are on, so
  // one that an act forgot to switch off is seen.
  std::map<std::string, bool> hooks_;
  // Mark 7 is none of the skins' 0 to 4, so a shadow's material can't be taken for a skin in the
  // text of LookAt.
  host::AssetBundle* builtIn_ =
      host::AssetBundle::OpenMemory(host::PackBundle({{"RealShadow.mat", R"({"values": {"_Mark": 7}})"}}));
};

const Arena::Command Arena::kAct{1, &Arena::ActOnAny};

// Goes through the things of the second picture. One that the first lacks is reported with nothing
// shown; one that just the first has isn't reported.
std::string Compare(const Arena::Looks& shown, const char* how, const Arena::Looks& other) {
  std::string wrong;
  for (const auto& [thing, look] : other)
    if (auto found = shown.find(thing); found == shown.end() || found->second != look)
      wrong += Format("  {0}\n    shown {1}\n    {2} {3}\n", thing, found == shown.end() ? "" : found->second, how, look);
  return wrong;
}

// What is wrong at its end.
std::string Play(int seed, const std::vector<bool>& steps) {
  // Looks three times at the same wish: at the end of the history, arranged again in the used
  // arena, and arranged in a fresh one, which is the measure for both. The first comparison finds
  // what the history left on the fighters, the second what it left in the objects and managers
  // used after them.
  const int before = host::Object::Count();
  std::optional<Arena> arena(seed);
  arena->Play(steps);
  // Copied now, so that what the arena does later isn't told as part of the history.
  const std::string told = arena->told;
  auto shown = arena->Picture();
  // The keys of Encore have "during" in them, so the merge drops nothing.
  shown.merge(arena->Encore());
  // Before Clear, which empties the records this is made from.
  const Wanted wanted = arena->Told();
  std::string wrong = arena->wrong + arena->Clear("");
  arena->Arrange(wanted);
  auto again = arena->Picture();
  again.merge(arena->Encore());
  wrong += arena->Clear(" again");
  // The spares are asked for after Clear, when the fighters' objects have been given back and may
  // be used again. What an act left on such an object is seen here.
  again.merge(arena->Spares());
  wrong += arena->Leave("");
  arena.reset();
  // Counted between the two arenas, with the first one gone and the second not yet made, so it is
  // the first one's remains alone.
  const int more = host::Object::Count() - before;
  arena.emplace(seed);
  arena->Arrange(wanted);
  auto fresh = arena->Picture();
  fresh.merge(arena->Encore());
  // Compared before the spares join, as the first picture has none and would be said to lack them.
  wrong += Compare(shown, "fresh", fresh) + arena->Clear(" fresh");
  fresh.merge(arena->Spares());
  wrong += Compare(again, "told again, but fresh", fresh) + arena->Leave(" fresh");
  static bool isFirst = true;  // some things are made once
  // The first history in a process isn't blamed for extra objects, since it also makes those that
  // stay for good.
  if (!std::exchange(isFirst, false) && more) wrong += Format("  left: {0} objects\n", more);
  // An empty result means that nothing is wrong. Otherwise the history comes first, and then what
  // it led to.
  return wrong.empty() ? wrong : told + wrong;
}

}  // namespace

// A seed may be played several times with different steps left out. That works because Play makes
// a new arena for each attempt and each step has its own random seed.
int main(int count, char** words) {
  return PlaySeeds(count, words, [](int seed) {
    return PlayShortest(kLength, [&](const std::vector<bool>& steps) { return Play(seed, steps); });
  });
}
