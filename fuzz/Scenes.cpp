// Do cut-scenes show what their clips say, whatever comes between? Random timelines go through a random history of starts, skips,
// jumps, pauses and slow frames, and are watched in each. Then each must play as on a fresh map. fuzz/play starts it.
#include <set>

#include "audio/timeline/BattleTimeline.h"
#include "audio/timeline/tracks/AudioControlTrack.h"
#include "audio/timeline/tracks/CurveTracks.h"
#include "audio/timeline/tracks/DialogueTrack.h"
#include "audio/timeline/tracks/EventTracks.h"
#include "audio/timeline/tracks/LightControlTrack.h"
#include "audio/timeline/tracks/PlaybackTracks.h"
#include "audio/timeline/tracks/TransformBindingTrack.h"
#include "engine/core/AtRestart.h"
#include "engine/core/ClearMode.h"
#include "facade/Audio.h"
#include "facade/Story.h"
#include "fuzz/Directors.h"
#include "fuzz/Speakers.h"
#include "host/animation/Animator.h"
#include "host/assets/JsonFields.h"
#include "host/base/Strings.h"
#include "host/draw/Light.h"
#include "host/draw/MeshRenderer.h"
#include "host/objects/LivingObjects.h"
#include "host/particles/ParticleSystem.h"
#include "host/rig/Impulse.h"
#include "host/timeline/BuiltInTracks.h"
#include "render/passes/CurstomPostFeature.h"
#include "resources/manager/StandardResourceManager.h"
#include "scene/FigureFiles.h"
#include "scene/SceneTest.h"
#include "scene/animation/SimpleAnimationController.h"
#include "scene/battle/EquipAttachComponent.h"
#include "scene/entities/VlkEntityGameObject.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/timelines/TimelineAnimationMod.h"

namespace {

using namespace TimelineExt;
using namespace Velkin::Entities;
using host::Format, host::GameObject, host::Json, host::PlayableDirector, host::TrackAsset, host::Vec3;
using RadialBurPost::CurstomPostFeature;
using SlgGame::ClearMode, SlgGame::TimelineAnimationMod, SlgGame::Facade::Story;
using State = PlayableDirector::State;

constexpr int kLength = 30, kScenes = 3, kStory = kScenes - 1;
constexpr double kSkillEnds = 3.7;
// kLamp must equal the lamp's intensity in kStage, because WatchTrack expects it between the
// lamp's clips.
constexpr float kStep = 0.041f, kSun = 1.5f, kLamp = 2, kEnd = 3;

// Timelines with a few tracks each. The last is a story, with dialogues.
class Author : RandomHistory {
 public:
  // The same seed writes the same files, which main needs to compare a used theatre with a fresh
  // one.
  explicit Author(int seed) : RandomHistory(seed) {}

  Velkin::Resources::ResourcesTest::Files Files() {
    // Bent holds the bone at 5 and Stretched at 9, so a bone's place tells which clip moves it.
    Velkin::Resources::ResourcesTest::Files files{{"Bent.asset", Motion(5)}, {"Stretched.asset", Motion(9)}, {"Door.mat", "{}"}};
    for (int scene = 0; scene < kScenes; ++scene) {
      files.push_back({Format("Tracks{0}.asset", scene), Json{{"TimelineAsset", {{"tracks", Tracks(scene)}}}}.dump()});
      files.push_back({Format("Scene{0}.prefab", scene), host::ReplaceAll(kStage, "TRACKS", Format("Tracks{0}.asset", scene))});
    }
    files.push_back({"SkillTracks.asset", Json{{"TimelineAsset", {{"tracks", Skill()}}}}.dump()});
    files.push_back({"Skill.prefab", R"({"components": {"PlayableDirector": {"asset": "SkillTracks.asset", "playOnAwake": false},
      "GameTimelineConfig": {"TargetPosition": [0, 0, 3], "CasterRotation": [0, 90, 0], "EReplaceTypes": ["Caster", "Target", "Bind", "Equip_RHand"]}}})"});
    files.push_back({"Sword.prefab", R"({"components": {"Animator": {}}, "children": [{"name": "Bone"}]})"});
    return Velkin::Scenes::FigureFiles(std::move(files));
  }

 private:
  // Bindings go by the name of a track, so the door is bound twice: Door changes its material and
  // Shut its activity. TimelineBindInfo gives Figure the name Leader, which the clips of Fire ask
  // for.
  static constexpr const char* kStage =
      R"({"components": {"PlayableDirector": {"asset": "TRACKS", "playOnAwake": false, "bindings": [
      {"name": "Figure", "object": "Figure"}, {"name": "Door", "object": "Door"}, {"name": "Shut", "object": "Door"},
      {"name": "Lamp", "object": "Lamp"}, {"name": "Fire", "object": "Fire"}]},
    "TimelineBindInfo": {"BindGameobjectNames": ["Leader"], "BindGameobjects": ["Figure"]}}, "children": [
      {"name": "Figure", "components": {"Animator": {"culling": "AlwaysAnimate"}}, "children": [{"name": "Bone"}]},
      {"name": "Door", "components": {"MeshRenderer": {"materials": ["Door.mat"]}}},
      {"name": "Lamp", "components": {"Light": {"kind": "Point", "intensity": 2}}},
      {"name": "Fire", "active": false, "components": {"ParticleSystem": {}}}]})";

  static std::string Motion(int x) {
    // Both keys hold the same value, so the pose doesn't depend on when the clip is sampled, and
    // WatchTrack can expect the first key.
    const Json place = {{{"time", 0}, {"value", {x}}}, {{"time", 2}, {"value", {x}}}};
    return Json{{"AnimationClip", {{"tracks", {{{"path", "Bone"}, {"keys", place}}}}}}}.dump();
  }

  Json Tracks(int scene) {
    Json tracks = Json::array();
    auto track = [&](const std::string& kind, const char* name, Json clips) {
      // Two of three tracks stay. The clips of a dropped one have been made by then, so keys_ and
      // tracks_ go on counting past it.
      if (Below(3)) tracks.push_back({{kind + "Track", {{"name", name}, {"clips", std::move(clips)}}}});
    };
    const auto nothing = [] { return Json::object(); };
    const auto event = [&] { return Json{{"EventKey", Format("event {0}.{1}", scene, ++keys_)}}; };
    // From 3 to 7, so no clip can be taken for the resting sun of 1.5 or lamp of 2.
    const auto light = [&] { return Json{{"intensity", 3 + Below(5)}}; };
    track("Event", "Events", Clips("EventClip", 3, event));
    track("TimelineEvent", "Signals", Clips("TimelineEventClip", 2, event));
    track("Activation", "Shut", Clips("ActivationPlayableAsset", 2, nothing));
    track("Animation", "Figure", Clips("AnimationPlayableAsset", 2, [&] { return Any({"Bent.asset", "Stretched.asset"}); }));
    track("MaterialControl", "Door", Clips("MaterialControlClip", 2, [] { return Json{{"Property", "_Glow"}}; }));
    track("LightControl", "Sun", Clips("LightControlClip", 2, light));
    track("LightControl", "Lamp", Clips("LightControlClip", 2, light));
    track("PostEffectControl", "Wipe", Clips("PostEffectControl_BlankScreenClip", 1, nothing));
    track("TransformBinding", "Fire",
          Clips("TransformBindingClip", 2, [] { return Json{{"InTimeLineObjectName", "Leader"}, {"BindTransformPath", "Bone"}}; }));
    track("CameraControl", "Shake", Clips("CameraControlClip", 1, nothing));
    track("MotionControl", "Slow", Clips("MotionControlClip", 1, [] { return Json{{"speed", 0.5}}; }));
    track("AudioControl", "Sounds", Clips("AudioControlClip", 2, nothing));
    if (scene != kStory)  // it would let a dialogue go on
      track("TimeMachine", TimelineAnimationMod::IntelligenceRescueTrackName, Clips("TimeMachineClip", 1, [&] {
              return Any<Json, 5>({{{"actionType", "JumpToTime"}, {"targetTime", 0.55}},
                                   {{"actionType", "JumpToTime"}, {"targetTime", 0.55}, {"isLoop", true}},
                                   {{"actionType", "ChangeSpeed"}, {"targetSpeed", 2}},
                                   {{"actionType", "Pause"}},
                                   {{"actionType", "Resume"}}});
            }));
    if (scene == 0) track("LoopControl", "Loop", Clips("LoopControlClip", 1, nothing));
    if (scene == kStory)
      track("Dialogue", "Words", Clips("DialogueClip", 2, [&] {
              const std::string type = Any({"Dialogue", "Dialogue", "BlackScreenDialogue", "QTE", "VictorControl"});
              const bool hurries = type == "QTE" && Maybe();  // by taps
              Json words{{"DialogueShowType", type}, {"DialogueId", ++keys_}, {"DialogueEndAction", hurries ? 4 : 1}};
              words["HasToPause"] = !hurries && Maybe();
              words["AddSpeedValue"] = 0.4;
              words["PlayBackInterval"] = 0.3;
              words["PlayBackSpeed"] = -0.8;
              return words;
            }));
    tracks.push_back({{"GroupTrack", {{"name", "End"}, {"markers", {{{"time", kEnd}}}}}}});
    return tracks;
  }

  Json Skill() {
    auto group = [](const char* name, Json track, Json other = {}) {
      Json tracks = Json::array({std::move(track)});
      if (!other.is_null()) tracks.push_back(std::move(other));
      return Json{{"GroupTrack", {{"name", name}, {"tracks", std::move(tracks)}}}};
    };
    auto moves = [&](const char* name) {
      Json clips = Clips("AnimationPlayableAsset", 2, [&] { return Any({"Bent.asset", "Stretched.asset"}); });
      // Half the time the last clip is stretched to end at 3.7. It starts at about 2.24 at the
      // latest, from 0.7, the offset of its track, a length of 1 and a gap of 0.4, so the duration
      // stays positive.
      if (Json& last = clips.back(); Maybe()) last["duration"] = kSkillEnds - last["start"].get<double>();
      return Json{{"AnimationTrack", {{"name", name}, {"clips", std::move(clips)}}}};
    };
    Json seen = Clips("ActivationPlayableAsset", 2, [] { return Json::object(); });
    seen.push_back({{"start", 2.2}, {"duration", kSkillEnds - 2.2}, {"asset", {{"ActivationPlayableAsset", Json::object()}}}});
    Json tracks = {group("Caster", moves("Body")),
                   group("Target", moves("Body"), {{"ActivationTrack", {{"name", "Seen"}, {"clips", seen}}}}),
                   group("Equip_RHand", moves("Blade"))};
    Json draw = Clips("EquipEventClip", 1, [] { return Json{{"EquipSolt", "RHand"}, {"Param", "Bone"}}; });
    draw.push_back(Clips("EquipEventClip", 1, [] { return Json{{"EquipSolt", "RHand"}, {"OperType", "RevertToDefault"}}; })[0]);
    // The draw begins by about 0.84 and lasts a second at most, so it is over before the sword
    // goes back at 2.
    draw[1]["start"] = 2;
    tracks.push_back(group("Bind", {{"EquipEventTrack", {{"name", "Draw"}, {"clips", draw}}}}));
    return tracks;
  }

  // One after the other. No two tracks have a moment in common.
  template <class Settings>
  Json Clips(const std::string& kind, int most, const Settings& settings) {
    static const std::set<std::string> kFirstSight{"LoopControlClip",   "EventClip",           "TimelineEventClip",
                                                   "CameraControlClip", "EquipEventClip",      "MotionControlClip",
                                                   "TimeMachineClip",   "TransformBindingClip"};
    Json clips = Json::array();
    // Starts fall on tenths of a second plus 0.003 for each track made so far. If the third track
    // draws 4, it starts at 0.409; with a length of 0.5 and a gap of 0.2 its next clip starts at
    // 1.109.
    double at = Below(8) / 10.0 + 0.003 * ++tracks_;
    // At least one clip comes out, which Skill counts on when it takes back() and [0].
    for (int count = 1 + Below(most); count > 0; --count) {
      const double length = (1 + Below(10)) / 10.0;
      Json asset, values = settings();
      if (kFirstSight.contains(kind)) values["isInit"] = true;
      if (kind == "AnimationPlayableAsset") asset["clip"] = values;
      else if (kind != "ActivationPlayableAsset") asset["template"] = values;
      if (kind == "AudioControlClip") asset["zarnAudioId"] = ++keys_;
      clips.push_back({{"start", at}, {"duration", length}, {"asset", {{kind, asset.is_null() ? Json::object() : asset}}}});
      at += length + Below(5) / 10.0;
    }
    return clips;
  }

  // They count on through the scenes and the skill, so no key is given twice and no two tracks
  // share an offset.
  int keys_ = 0, tracks_ = 0;
};

// What the game does as it hears of an event.
enum class Fate { Nothing, LastEnds, StoryEnds, AnotherBegins, TimeJumps };

// Plays Author's scenes and two battle skills on a map and checks them frame by frame. Frame lets
// time pass, then has Watch work out from the clips what should be heard, lit and shown, and
// WatchUnits look at the fighters at rest. runs_ carries the time that each playing director
// showed from one frame to the next. The first complaint is kept in wrong. Scenes, sounds and
// dialogues run through shared objects and callbacks, so two theatres must not live at once.
class Theatre : public Velkin::Scenes::SceneTest, public DirectorsHistory {
 public:
  using Looks = std::map<std::string, std::string>;

  explicit Theatre(int seed) : seed_(seed), files_(Author(seed).Files()) {
    Have(files_);
    Hold(true);
    Speakers::Inst().Reset();
    sun_ = GameObject::Create("Sun")->AddComponent<host::Light>();
    sun_->Intensity(kSun);
    sun_->gameObject()->AddComponent<host::ImpulseSource>()->GenerateImpulse();  // forgets those of another clock
    host::Scene::DontDestroyOnLoad(sun_->gameObject());
    post_->Create();
    // Events come by two ways, through this callback with the key as it is and through the
    // listeners added by name below. Both end in Hear.
    Facade::TimelineEvent = [this](ETimelineEventType, const std::string& key) { Hear(key); };
    // Author hands out 23 keys at most, seven in each scene and two for dialogues, so 60 names
    // cover them.
    for (int key = 0; key < 60; ++key)
      for (int scene = 0; scene < kScenes; ++scene) {
        const std::string name = Format("event {0}.{1}", scene, key);
        TimelineEventMgr::AddEvent(name, [this, name] { Hear(name); });
      }
    SlgGame::Facade::Audio::PlayAudio = [this](int32_t id) {
      heard_.push_back(Format("sound {0}", id));
      return Speakers::Inst().AddAudio({});
    };
    Story::ShowDialogue = [this](int32_t id, bool) { Say(id); };
    Story::ShowBlackScreenDialogue = [this](int32_t id) { Say(id); };
    Story::ShowQTE = [this](host::Transform*) { Say(kTap); };
    Story::HideDialogue = [this] { box_ = 0; };
    Story::VictorControl = [this](bool on) { switch_ = on; };
    mod.Start();
    for (Skill& skill : skills_) Rehearse(skill);
    // Counted once both stages stand, so that Calm doesn't take them for something left behind.
    things_ = Things();
  }
  ~Theatre() override {
    // The callbacks below hold this and would outlive it, so they are taken away. They stay until
    // mod has ended, so that what it calls on its way out still finds them.
    mod.Clear(ClearMode::ForLogin);
    mod.Dispose();
    Hold(false);
    host::DestroyNow(sun_->gameObject());
    host::DestroyNow(post_);
    Facade::TimelineEvent = nullptr;
    SlgGame::Facade::Audio::PlayAudio = nullptr;
    Story::ShowDialogue = nullptr;
    Story::ShowBlackScreenDialogue = nullptr;
    Story::ShowQTE = nullptr;
    Story::HideDialogue = nullptr;
    Story::VictorControl = nullptr;
    TimelineEventMgr::Clear();
  }
  void TestBody() override {}

  void Play(const std::vector<bool>& steps) {
    for (size_t step = 0; step < steps.size(); ++step)
      if (random_.seed(unsigned(seed_ * kLength + int(step))); steps[step]) Take();
    Calm();
  }
  // All that is seen while each scene is played once more.
  Looks Encore() {
    Looks looks;
    for (int scene = 0; scene < kScenes; ++scene) {
      // Loading may take a different number of frames, so counting starts once Watch has seen a
      // director begin. Frame 0 is then the same moment in a used theatre and a fresh one.
      Begin(scene);
      while (runs_.empty()) Frame();
      // 100 frames of 0.041 s are 4.1 s, past the marker at 3. Answering in each of them keeps a
      // dialogue from holding the story up.
      for (int frame = 0; frame < 100; ++frame, Frame()) {
        Answer();
        std::string& look = looks[Format("scene {0}, frame {1}", scene, frame)];
        for (const auto& director : Directors())
          if (!IsOfSkill(director)) LookAt(*director->transform(), "\n      ", look);
      }
      Calm();
    }
    return looks;
  }

  std::string wrong;

 private:
  struct Unit {
    EntityPtr entity;
    Vec3 place;
    int rested = 0;  // for how many frames
  };
  struct Skill {
    std::optional<SlgGame::BattleTimeline> play;
    // caster and target stay set when the play is over, so whoever asks about them must look at
    // the director's state too.
    EntityPtr stage, caster, target;
  };
  struct Run {
    Ref<PlayableDirector> director;
    double time;        // that was shown last
    // False when the time was changed between two frames; clips that were jumped over aren't due
    // then.
    bool flows = true;  // from there on
  };

  // Takes a reference to each file or gives it back, so constructor and destructor must match.
  // Restart resets the manager, so it takes them anew without giving them back.
  void Hold(bool hold) {
    for (const auto& [name, content] : files_)
      if (hold) (*resources)->GetAssetSync<host::Object>(name);
      else (*resources)->ReleaseAsset(name);
  }

  void Take() {
    // May be null, which the moves that take a director must check.
    PlayableDirector* director = AnyDirector();
    // The weights add up to 40: a quarter of the steps let frames pass, and a restart comes once
    // in 40.
    static constexpr Chance<Theatre, PlayableDirector*> kMoves[] = {
        {1, &Theatre::Restart},   {1, &Theatre::Reconnect}, {1, &Theatre::ChangeWorld}, {1, &Theatre::ChangeLevel},
        {1, &Theatre::Sleep},     {2, &Theatre::Stutter},   {4, &Theatre::BeginAny},    {2, &Theatre::EndAny},
        {2, &Theatre::AnswerBox}, {1, &Theatre::Skip},      {1, &Theatre::PauseAny},    {1, &Theatre::ResumeAny},
        {1, &Theatre::JumpInAny}, {1, &Theatre::PlayAgain}, {1, &Theatre::HideAndShow}, {1, &Theatre::ChooseFate},
        {1, &Theatre::LeadOn},    {7, &Theatre::Command},   {10, &Theatre::PassFrames}};
    Draw(kMoves).Take(*this, director);
  }
  void Reconnect() {
    Tell("a new connection");
    mod.Clear(ClearMode::ForReconnect);
  }
  void ChangeWorld() {
    Tell("another world");
    mod.Clear(ClearMode::ForLogin);
    // The handles are dropped here, while Reconnect keeps them, so that later steps may still stop
    // or lead on what they stand for.
    story_ = 0;
    handles_.clear();
  }
  void ChangeLevel() {
    const int level = Below(6);
    Tell("level of detail {0}", level);
    SlgGame::MapModMain::Inst().Event_OnLodChanged(level);
  }
  void Sleep() {
    Tell("the phone sleeps");
    // One frame of 20 seconds, longer than a whole scene or skill. Clips that begin within it are
    // still due in Watch, though no frame fell into them.
    Frame(20);
  }
  void Stutter() {
    const int frames = 1 + Below(6);
    Tell("{0} slow frames", frames);
    // Frames last from 0.203 to 0.383 s, so clips of 0.1 s can lie wholly between two of them.
    for (int i = 0; i < frames; ++i) Frame(0.203f + float(Below(10)) / 50);
  }
  void BeginAny() {
    const int scene = Below(kScenes);
    Tell("scene {0}", scene);
    Begin(scene);
  }
  void EndAny() {
    if (Below(3) == 0) {
      Tell("the story is taken away");
      return mod.Stop(story_);
    }
    if (handles_.empty()) return;
    const size_t which = size_t(Below(int(handles_.size())));
    Tell("scene {0} is taken away", handles_[which]);
    mod.Stop(handles_[which]);
    handles_.erase(handles_.begin() + ptrdiff_t(which));
  }
  void AnswerBox() {
    if (!box_) return;
    Tell("an answer");
    Answer();
  }
  void Skip(PlayableDirector* director) {
    if (!director) return;
    Tell("{0} is skipped", director->Name());
    director->Stop();
    // Otherwise Watch would still find its run and take the director for one that came to its end,
    // with the last clips due.
    Forget(director);
  }
  void PauseAny(PlayableDirector* director) {
    if (director) Pause(*director);
  }
  void ResumeAny(PlayableDirector* director) {
    if (director) Resume(*director);
  }
  void JumpInAny(PlayableDirector* director) {
    if (director) Jump(*director);
  }
  void PlayAgain(PlayableDirector* director) {
    if (director && !IsOfSkill(director)) {
      Tell("{0} plays again", director->Name());
      director->Play();
    }
  }
  void HideAndShow(PlayableDirector* director) {
    if (!director) return;
    Tell("{0} hides and shows", director->Name());
    director->gameObject()->SetActive(false);
    Frame();
    director->gameObject()->SetActive(true);
  }
  void ChooseFate() {
    fate_ = Fate(1 + Below(4));
    Tell("with the next event comes {0}", int(fate_));
  }
  void LeadOn() {
    if (!handles_.empty()) {
      Tell("the first scene is led on");
      mod.ResumeIntelligenceRescue(handles_[0]);
    }
  }
  void PassFrames() {
    const int frames = 1 + Below(30);
    Tell("{0} frames", frames);
    for (int i = 0; i < frames; ++i) Frame();
  }
  void Rehearse(Skill& skill) {
    skill.stage = Add("Skill.prefab", Archetypes::StandardEntity());
    skill.stage->Load(false);
    // Init takes the stage's game object, so the stage must have loaded first.
    Settle();
    skill.play.emplace().Init(VlkEntityGameObject::Of(skill.stage.get()));
  }
  bool IsOfSkill(const PlayableDirector* director) const {
    return std::ranges::any_of(skills_, [&](const Skill& skill) { return skill.play->Director() == director; });
  }
  void Enter() {
    static const auto* armed = Of<EquipAttachComponent>(Archetypes::StandardEntity());
    static const auto* acting =
        Of<EquipAttachComponent, Animation::SimpleAnimationController>(Archetypes::StandardActorEntityMechanim());
    const bool acts = Maybe();
    Unit& unit =
        units_.emplace_back(Unit{Add(acts ? "Graph.prefab" : "Engine.prefab", acts ? acting : armed), {Below(50), 0, Below(50)}});
    unit.entity->Position(unit.place);
    // Added before Load, so that the sword comes with the first load and again when Command loads
    // the unit anew.
    unit.entity->OnLoadResourceObj() += [](IEntity* entity) {
      HeroEquipComponentExtensions::ChangeEquip(entity, EquipAttachComponent::EquipSolt::RHand, "Sword.prefab", "Hand");
    };
    unit.entity->Load(false);
  }
  void Command() {
    // The rolls follow one another, so later branches are rarer. With two units or more, a quarter
    // of the commands bring one, a quarter take one away, an eighth skip a skill, and about 29 in
    // 100 come as far as a strike.
    if (units_.size() < 2 || Below(4) == 0) {
      Tell("a unit comes");
      return Enter();
    }
    const size_t one = size_t(Below(int(units_.size()))), other = size_t(Below(int(units_.size())));
    if (Below(3) == 0) {
      Tell("unit {0} leaves", one);
      Remove(units_[one].entity);
      return (void)units_.erase(units_.begin() + ptrdiff_t(one));
    }
    const int number = Below(2);
    Skill& skill = skills_[number];
    if (Below(4) == 0) {
      Tell("skill {0} is skipped", number);
      return skill.play->Stop();
    }
    if (Below(8) == 0) {
      Tell("skill {0} goes", number);
      skill.play.reset();
      Remove(skill.stage);
      return Rehearse(skill);
    }
    if (Below(8) == 0) {
      const EntityPtr unit = units_[one].entity;
      if (unit->IsLoaded()) {
        Tell("unit {0} loads anew", one);
        unit->Load(true);
      }
      return;
    }
    if (one == other || !units_[one].entity->IsLoaded() || !units_[other].entity->IsLoaded()) return;
    Tell("unit {0} strikes unit {1} with skill {2}", one, other, number);
    // Noted before Play, so WatchUnits leaves both alone while the skill runs and IsShared knows
    // whose parts are in play.
    skill.caster = units_[one].entity;
    skill.target = units_[other].entity;
    skill.play->SetBattleInfo(skill.caster.get(), skill.target.get());
    skill.play->Play("", nullptr);
  }
  void WatchUnits() {
    const auto plays = [this](const EntityPtr& unit) {
      return std::ranges::any_of(skills_, [&](const Skill& skill) {
        return skill.play->Director()->GetState() != State::Stopped && (unit == skill.caster || unit == skill.target);
      });
    };
    for (Unit& unit : units_) {
      auto* object = VlkEntityGameObject::Of(unit.entity.get());
      // A unit is judged from its third quiet frame on. An unloaded one, or one in a running
      // skill, starts counting anew.
      if (!object || plays(unit.entity)) unit.rested = 0;
      else if (++unit.rested > 2) {
        // The clips put the bone at 5 or 9, so a value other than kStand means that a skill left
        // its pose behind.
        const float bone = object->transform()->Find("Bone")->LocalPosition().x;
        auto* equipment = unit.entity->GetComponent<EquipAttachComponent>();
        auto* sword = equipment->GetEquip(EquipAttachComponent::EquipSolt::RHand);
        auto* blade = sword && sword->Attach ? sword->GetGameObject() : nullptr;
        if (std::abs(bone - Velkin::Scenes::kStand) > 0.01f) Complain(Format("a unit bends to {0}", bone));
        if (glm::distance(object->transform()->Position(), unit.place) > 0.01f) Complain("a unit isn't in its place");
        if (!object->ActiveInHierarchy()) Complain("a unit is gone");
        // The skill moves the sword to Bone and must bring it back to Hand, even when it was cut
        // short.
        if (blade && blade->transform()->Parent()->Name() != "Hand")
          Complain("a sword is left at the " + blade->transform()->Parent()->Name());
        if (blade && blade->transform()->Find("Bone")->LocalPosition().x != 0) Complain("a sword bends");
      }
    }
  }
  void Say(int32_t id) {
    if (box_) Complain(Format("dialogue {0} comes over {1}", id, box_));
    box_ = id;
  }
  void Answer() {
    if (box_ == kTap) return Story::OnQTEBtnClick();
    // Cleared first, because OnDialogueEnd may bring the next dialogue at once, and Say would
    // complain. A tap leaves box_ alone until HideDialogue.
    box_ = 0;
    Story::OnDialogueEnd();
  }
  // The game may do anything then.
  void Hear(const std::string& event) {
    heard_.push_back(event);
    // Taken out before it is carried out, as what follows can send further events here, and they
    // must not set it off again.
    const Fate fate = std::exchange(fate_, Fate::Nothing);
    // The play changes in the middle of a frame, so Watch can't tell what was due and skips its
    // comparison once.
    if (fate != Fate::Nothing) surprised_ = true;
    if (fate == Fate::LastEnds && !handles_.empty()) {
      mod.Stop(handles_.back());
      handles_.pop_back();
    }
    if (fate == Fate::StoryEnds) mod.Stop(story_);
    if (fate == Fate::AnotherBegins) Begin(Below(kScenes));
    if (fate == Fate::TimeJumps)
      for (PlayableDirector* director : Directors()) director->Time(Below(30) / 10.0);
  }
  void Forget(PlayableDirector* director) {
    std::erase_if(runs_, [&](const Run& run) { return run.director.get() == director; });
  }
  // The number in then says what the game does as this scene ends: 1 stops the ended scene once
  // more, 2 begins another that isn't the story, 0 and 3 do nothing. Once Calm has set calm_,
  // scenes get no callback. The right side of the assignment runs first, so the slot in handles_
  // is made after Play has returned and stays valid.
  void Begin(int scene) {
    if (scene == kStory) mod.Stop(story_);  // one at a time
    const int then = Below(4);
    const Action<int32_t> ended = [this, then](int32_t handle) {
      if (then == 1) {
        std::erase(handles_, handle);
        // Clears story_ if it is this handle: 7 becomes 7 * 0, while another handle is multiplied
        // by 1.
        story_ *= story_ != handle;
        mod.Stop(handle);
      }
      if (then == 2) {
        Begin(Below(kStory));
        surprised_ = true;
      }
    };
    (scene == kStory ? story_ : handles_.emplace_back()) =
        mod.Play(Format("Scene{0}.prefab", scene), calm_ ? nullptr : ended, {scene * 10, 0, 0}, host::kNoRotation);
  }
  void Restart() {
    Tell("restart");
    // Scenes and entities go before the manager whose assets they use. The files come back and are
    // held before mod starts and the skills load their stages.
    mod.Dispose();
    handles_.clear();
    story_ = 0;
    for (const Unit& unit : std::exchange(units_, {})) Remove(unit.entity);
    for (const Skill& skill : skills_) Remove(skill.stage);
    VlkGame::AtRestart::RenewAll();
    resources.reset();
    Have(files_);
    Hold(true);
    mod.Start();
    box_ = 0;
    for (Skill& skill : skills_) Rehearse(skill);
  }

  void Frame(float seconds = kStep) {
    for (PlayableDirector* director : Directors()) {
      auto* sun = director->Asset()->FindTrack("Sun");
      if (sun && director->GetGenericBinding(sun) != sun_) director->SetGenericBinding(sun, sun_);
    }
    // A time that still equals the one shown last has not been touched in between, so what the
    // next frame runs through counts as played.
    for (Run& run : runs_) run.flows = run.director && run.director->Time() == run.time;
    // What was heard between two frames, from a step itself, isn't compared with the clips.
    heard_.clear();
    Frames(1, seconds);
    Watch();
    WatchUnits();
  }
  void Complain(const std::string& what) {
    if (wrong.empty()) {
      wrong = "  " + what + "\n";
      Tell("--- {0}", what);
    }
  }
  static bool IsIn(const host::TimelineClip& clip, double time) { return time >= clip.start && time < clip.End(); }

  // Predicts the frame from the clips and the last run of each director, then compares that with
  // the game. A director that has stopped is looked at once more, since its last frame may have
  // run through clips, and then leaves runs_.
  void Watch() {
    std::multiset<std::string> due;
    float pace = 1, sun = kSun;
    bool wiped = false;
    int suns = 0, sounds = 0;
    std::vector<Run> runs;
    for (PlayableDirector* director : Directors()) {
      auto before = std::ranges::find(runs_, director, [](const Run& run) { return run.director.get(); });
      const bool plays = director->GetState() != State::Stopped;
      const double now = director->EvaluatedTime();
      if ((now == 0 && director->GetState() == State::Playing) || (!plays && before == runs_.end())) continue;  // it hasn't begun
      // Lies before the first clip, so a clip that a new director shows at once is due.
      const double then = before == runs_.end() ? -1 : before->time;
      if (plays) runs.push_back({director, now});
      for (const host::PlayableBinding& output : director->Asset()->Outputs()) {
        TrackAsset& track = *output.sourceObject;
        const host::TimelineClip* shown = nullptr;
        for (const host::TimelineClip& clip : track.clips) {
          if (IsIn(clip, now)) shown = &clip;
          // A clip is due if flowing time passed its start, or if the director is in it now and
          // wasn't before. From 0.3 to 0.6, a clip from 0.41 to 0.51 is due when time flowed, but
          // not after a jump.
          const bool passed = before != runs_.end() && before->flows && clip.start > then && clip.start <= now;
          if (!passed && (!IsIn(clip, now) || IsIn(clip, then))) continue;
          if (auto* event = dynamic_cast<EventClip*>(clip.asset.get())) due.insert(event->Template.EventKey);
          if (auto* event = dynamic_cast<TimelineEventClip*>(clip.asset.get())) due.insert(event->Template.EventKey);
          if (auto* sound = dynamic_cast<AudioControlClip*>(clip.asset.get())) due.insert(Format("sound {0}", sound->zarnAudioId));
        }
        if (auto* bound = director->GetGenericBinding(&track); plays && bound && !IsShared(bound))
          WatchTrack(track, bound, shown, now);
        if (!plays || !shown) continue;
        if (auto* light = dynamic_cast<LightControlClip*>(shown->asset.get());
            light && director->GetGenericBinding(&track) == sun_) {
          sun = light->Template.intensity;
          // With two timelines on the sun, which one wins isn't settled here, so the check below
          // is left out.
          ++suns;
        }
        if (dynamic_cast<AudioControlClip*>(shown->asset.get())) ++sounds;
        if (auto* slow = dynamic_cast<MotionControlClip*>(shown->asset.get())) pace = slow->Template.speed;
        if (dynamic_cast<PostEffectControlClip*>(shown->asset.get())) wiped |= now > shown->start;
      }
    }
    // Kept even when the comparison is skipped, so the next frame starts from the right times.
    runs_ = std::move(runs);
    if (std::exchange(surprised_, false)) return;
    // Multisets leave the order open but count repeats: a scene that runs twice at once sends its
    // events twice.
    const std::multiset<std::string> heard(heard_.begin(), heard_.end());
    if (heard != due) Complain(Format("heard {0} in place of {1}", List(heard), List(due)));
    if (host::Clock::TimeScale() != pace) Complain(Format("time runs at {0} in place of {1}", host::Clock::TimeScale(), pace));
    if (suns < 2 && std::abs(sun_->Intensity() - sun) > 0.01f)
      Complain(Format("the sun is {0} in place of {1}", sun_->Intensity(), sun));
    if (Speakers::Inst().Playing() > sounds) Complain("a sound goes on after its clip");
    if (post_->Heipingguodu.IsActive != wiped) Complain(wiped ? "no black closes in" : "black closes in");
  }
  // Two skills may strike one unit at once.
  bool IsShared(const host::Object* bound) const {
    auto* part = dynamic_cast<const host::Component*>(bound);
    const GameObject* object = part ? part->gameObject() : dynamic_cast<const GameObject*>(bound);
    // True if both skills run and the object belongs to a fighter of each; then neither timeline
    // alone says how it should look. Something that is no part of a game object isn't shared.
    return std::ranges::all_of(skills_, [&](const Skill& skill) {
      if (!object || skill.play->Director()->GetState() == State::Stopped) return false;
      return std::ranges::any_of(std::array{skill.caster, skill.target}, [&](const EntityPtr& unit) {
        const GameObject* whole = VlkEntityGameObject::Of(unit.get());
        return whole && object->transform()->IsChildOf(whole->transform());
      });
    });
  }
  void WatchTrack(const TrackAsset& track, host::Object* bound, const host::TimelineClip* shown, double now) {
    auto expect = [&](const char* what, float is, float should) {
      if (std::abs(is - should) > 0.01f)
        Complain(Format("at {0} {1}'s {2} is {3} in place of {4}", now, track.Name(), what, is, should));
    };
    if (dynamic_cast<const host::ActivationTrack*>(&track))
      expect("activity", static_cast<GameObject*>(bound)->ActiveSelf(), shown != nullptr);
    if (dynamic_cast<const TransformBindingTrack*>(&track))
      expect("activity", static_cast<host::Transform*>(bound)->gameObject()->ActiveSelf(), shown != nullptr);
    auto* moves = shown ? dynamic_cast<host::AnimationPlayableAsset*>(shown->asset.get()) : nullptr;
    // The animator of a hidden target isn't active, so its pose isn't checked.
    if (moves && static_cast<host::Animator*>(bound)->ActiveAndEnabled())
      expect("pose", static_cast<host::Animator*>(bound)->transform()->Find("Bone")->LocalPosition().x,
             moves->clip->Tracks()[0].keys[0].value.x);
    // The casts rest on kStage, which binds the track Lamp to a light, and on Author, which gives
    // it light clips.
    if (track.Name() == "Lamp")
      expect("light", static_cast<host::Light*>(bound)->Intensity(),
             shown ? static_cast<LightControlClip&>(*shown->asset).Template.intensity : kLamp);
  }
  static std::string List(const std::multiset<std::string>& all) {
    std::string list = "[";
    for (const std::string& one : all) list += (list.size() > 1 ? ", " : "") + one;
    return list + "]";
  }

  static std::map<std::string, int> Things() {
    std::map<std::string, int> counts;
    for (host::Object* thing : host::LivingObjects::All())
      if (auto* object = dynamic_cast<GameObject*>(thing); object && object->ActiveInHierarchy()) ++counts[object->Name()];
    return counts;
  }
  void Calm() {
    calm_ = true;
    fate_ = Fate::Nothing;
    mod.Stop(story_);
    for (Skill& skill : skills_) skill.play->Stop();
    // Stopping a scene can call ended, which erases from handles_, so the loop goes over a list
    // taken out of it.
    for (int32_t& handle : std::exchange(handles_, {})) mod.Stop(handle);
    // 30 frames are 1.23 s, in which units come to rest and WatchUnits judges them before they are
    // removed.
    for (int i = 0; i < 30; ++i) Frame();
    for (const Unit& unit : std::exchange(units_, {})) Remove(unit.entity);
    for (int i = 0; i < 5; ++i) Frame();
    // Fewer things than at the start are no complaint. A name that wasn't there then counts as 0
    // in things_.
    for (const auto& [name, count] : Things())
      if (count > things_[name]) Complain(Format("{0} {1} left", count - things_[name], name));
    if (Speakers::Inst().Playing()) Complain("sounds left");
    if (box_ || switch_) Complain(Format("dialogue {0} stays", box_));
    if (host::ImpulseSource::Offset() != Vec3(0)) Complain("the camera goes on shaking");
    if (const std::string logged = log.Take(); !logged.empty()) Complain("logs " + logged);
  }
  // Places, glow and light are rounded to a tenth, so tiny differences don't count. Children
  // follow with a deeper indent, hidden ones too.
  static void LookAt(const host::Transform& place, const std::string& indent, std::string& look) {
    const Vec3 at = place.LocalPosition();
    GameObject& object = *place.gameObject();
    look += indent + Format("{0} {1:F1} {2:F1} {3:F1} layer {4}{5}", object.Name(), at.x, at.y, at.z, object.Layer(),
                            object.ActiveSelf() ? "" : ", off");
    if (auto* renderer = object.GetComponent<host::Renderer>())
      look += Format(", glow {0:F1}", renderer->GetPropertyBlock() ? renderer->GetPropertyBlock()->GetFloat("_Glow") : 0.0f);
    if (auto* light = object.GetComponent<host::Light>()) look += Format(", light {0:F1}", light->Intensity());
    if (auto* fire = object.GetComponent<host::ParticleSystem>(); fire && object.ActiveSelf())
      look += Format(", for {0:F1}", fire->Time());
    for (int i = 0; i < place.ChildCount(); ++i) LookAt(*place.Child(i), indent + "  ", look);
  }

  const int seed_;
  const Velkin::Resources::ResourcesTest::Files files_;
  TimelineAnimationMod& mod = TimelineAnimationMod::Inst();
  host::Light* sun_;
  CurstomPostFeature* post_ = new CurstomPostFeature;
  Skill skills_[2];
  std::vector<Unit> units_;
  std::vector<int32_t> handles_;
  int32_t story_ = 0;
  std::vector<Run> runs_;
  std::vector<std::string> heard_;
  // Dialogue ids start at 1, so 0 can mean no box and -1 a tap.
  static constexpr int kTap = -1;
  int box_ = 0;  // the dialogue that shows, or what is to be tapped
  Fate fate_ = Fate::Nothing;
  bool switch_ = false, surprised_ = false, calm_ = false;
  std::map<std::string, int> things_;
};

// Both encores hold the same 300 moments, 100 for each scene, so at() finds its entry. Moments are
// sorted as text, so a difference in frame 10 is told before one in frame 2.
std::string Difference(const Theatre::Looks& shown, const Theatre::Looks& fresh) {
  for (const auto& [moment, look] : fresh)
    if (shown.at(moment) != look) return Format("  {0}\n    shown {1}\n    fresh {2}\n", moment, shown.at(moment), look);
  return "";
}

}  // namespace

int main(int count, char** words) {
  host::LivingObjects::Keep();
  return PlaySeeds(count, words, [](int seed) {
    return PlayShortest(kLength, [seed](const std::vector<bool>& steps) {
      std::string told, wrong;
      Theatre::Looks shown;
      {
        // This theatre must be gone before the fresh one is made, as both use the same shared
        // objects and callbacks.
        Theatre theatre(seed);
        theatre.Play(steps);
        told = theatre.told;
        wrong = theatre.wrong;
        if (wrong.empty()) {
          shown = theatre.Encore();
          wrong = theatre.wrong;
        }
      }
      // A fresh theatre is built just when nothing went wrong before. An empty result means that
      // these steps passed.
      if (wrong.empty()) wrong = Difference(shown, Theatre(seed).Encore());
      return wrong.empty() ? wrong : told + wrong;
    });
  });
}
