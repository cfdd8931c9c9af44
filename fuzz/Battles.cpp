// Do marches and battles show what the server told last, whatever came before? They go through a random history; what they show then
// is compared with what a client sees that is told only its end. fuzz/play starts it.
#include <gmock/gmock.h>

#include "army/managers/ArmyManager.h"
#include "army/managers/BattleSystem.h"
#include "army/queries/ArmyEntities.h"
#include "army/queries/ArmyHelper.h"
#include "army/queries/BattleHelper.h"
#include "army/systems/CreateUnitsJob.h"
#include "audio/game/GameAudioMod.h"
#include "battle/combat/CDead.h"
#include "battle/combat/Reactions.h"
#include "battle/frames/BattlesRig.h"
#include "ecs/animation/CAnimationState.h"
#include "ecs/assets/SAssetManage.h"
#include "ecs/world/BattleSettings.h"
#include "engine/core/AtRestart.h"
#include "engine/core/ClearMode.h"
#include "engine/core/VlkRoot.h"
#include "facade/Audio.h"
#include "facade/Battle.h"
#include "facade/Localize.h"
#include "facade/Player.h"
#include "fuzz/Seeds.h"
#include "fuzz/Speakers.h"
#include "host/base/Strings.h"
#include "host/base/Text.h"
#include "host/objects/Loop.h"
#include "localization/LocalizationMod.h"
#include "messages/game/march_commands.h"
#include "render/effects/EffectMgr.h"
#include "render/quality/QualityMod.h"
#include "util/pools/AllObjectPool.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/MapUtils.h"
#include "worldmap/objects/kinds/army/MapBattleArmyContent.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"
#include "worldmap/objects/player/PlayerMarchData.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"
#include "worldmap/objects/testing/MarchesTest.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/view/camera/CameraControlComponent.h"

namespace {

using namespace SlgGame;
using namespace Message;
using namespace ECS::Zarn;
using host::Vec3;
using Velkin::BigSceneFx::View::VF;

// A history has 30 steps. kNever is a frame number that isn't reached, and as the value of
// calmFrom_ it switches off the checks for blinks and jumps in Watch.
constexpr int kLength = 30, kNever = std::numeric_limits<int>::max();
constexpr float kZooms[] = {10, 30, 30, 50, 200, 405};
constexpr HMarchType kPurposes[] = {HM_BATTLE, HM_BATTLE,     HM_MINE,   HM_GARRISON, HM_SCOUT,
                                    HM_RALLY,  HM_JOIN_RALLY, HM_ESCORT, HM_SEQUENCE, HM_EXPLORE};
constexpr HMarchState kWork[] = {HS_WORKING, HS_WAITING, HS_BATTLE_WORKING};
// The monster that walks about has the id next to that of the one that stays. Code that treats the
// two differently compares with this id.
constexpr int64_t kInvader = BattlesRig::kMonster + 1;
constexpr int64_t kTargets[] = {BattlesRig::kMonster, BattlesRig::kMine, BattlesRig::kCastle, kInvader};
// Clash begins no battle while this many are on.
constexpr size_t kFights = 4;
// The player and the marches each have either this alliance or 0, so a march can be an ally or a
// stranger, and can change from one to the other on its way.
constexpr int64_t kAlliance = 7;

// One that is out, as the server knows it.
struct Marcher {
  // The length of the way behind him. At speed 4, three seconds after he set out, it is 12; had he
  // been 5 along at the time in since, it would be 17.
  float Gone(double now) const { return ahead + float(now - since) * speed; }
  float FirstLeg() const { return bend ? glm::distance(from, *bend) : 0; }
  // Walks the distance along one or two legs. From (0,0,0) over a bend at (3,0,0) to (3,0,4), a
  // distance of 5 leaves 2 for the second leg of 4, which gives (3,0,2). From 7 on it returns the
  // goal itself, not a computed point, so others may compare the place with == to see whether he
  // is there. A leg without length is never divided by.
  Vec3 Place(double now) const {
    const Vec3 corner = bend.value_or(from);
    const float first = FirstLeg(), gone = Gone(now), way = glm::distance(corner, to);
    if (gone < first) return from + (corner - from) * (gone / first);
    return gone - first < way ? corner + (to - corner) * ((gone - first) / way) : to;
  }
  // He starts anew from where he is.
  void Start(double now) {
    // Place reads since, ahead and bend, so it has to be asked before they are reset. The goal
    // stays as it is; callers set a new one afterwards.
    from = Place(now);
    since = now;
    ahead = 0;
    bend.reset();
  }

  Held<MapObject> record;
  Vec3 from{0}, to{0};
  // The corner of a way with two legs; without it the way is straight.
  std::optional<Vec3> bend;
  float ahead = 0;  // how far along his way he was at that time
  double since = 0;
  float speed = 0;
};

// What Watch remembers of one soldier between frames. The first values of frame and thrown lie far
// in the past, so that a soldier seen for the first time counts neither as blinking nor as
// jumping.
struct Sight {
  Vec3 place{0};
  int frame = -100, thrown = -100;  // when it was seen last, and when it last was pushed or on a sprint
  int wrong = 0;                    // for how many frames it has moved its legs wrongly
};

// Plays the server for one client. marchers_, monsters_, battles_, mine_ and castle_ hold the
// truth; the moves change it and send messages about it, sometimes wrongly timed. Play runs the
// steps and compares two pictures of the client, while Watch checks the frames in between. What
// goes wrong is added as text to wrong_, or to the string that Play returns.
struct War : BattlesRig, RandomHistory {
  explicit War(int seed) : BattlesRig(Models()), seed_(seed) {
    Rows(MarchesTest::kMarchRows);
    Rows(kRows);
    world_->JoinLoop(ECS::World::Presents::AfterLateUpdate);
    QualityMod::Inst().qualityConfig = Make<QualityConfig>();
    for (GameLanguage language : {GameLanguage::English, GameLanguage::German})
      LocalizationMod::Inst().AddLocalizationInfo({.language = language});
    // Whatever the id, the same asset is named, so no table of sounds is needed.
    Facade::Audio::GetAudioAssetName = [](int32_t) { return Facade::Audio::AssetName{true, "battle", "blow"}; };
    SetUpMonsters();
    Run(GameAudioMod::Inst());
    Run(BattleUIMod::Inst());
    speakers_.Reset();
    // Bound to this object, so the destructor has to take it off again.
    host::Loop::Draw() += {this, &War::Watch};
    Begin();
  }
  // The invader walks about; the other monster keeps its place.
  void SetUpMonsters() {
    for (Marcher& monster : monsters_) {
      // Told apart by their address in the array: the second is the invader.
      const bool invades = &monster == &monsters_[1];
      monster.record = invades ? Monster(99, kInvader) : Monster();
      // Start and goal are the same, so both stand still until Stir sends the invader off. It
      // begins 7 units away from the other.
      monster.from = monster.to = kStart + Vec3(0, 0, invades ? 7 : 0);
      monster.speed = 1;
      monster.since = Now();
    }
  }
  // Runs at the start and again at the end of Restart, so whatever a renewed client needs to be
  // told or set belongs here and not in the constructor.
  void Begin() {
    BattleSystem::Inst()->PreLoad();
    Facade::MapSetting::ShowMarchLine = true;
    FightConst::MyArmyFarViewResName = FightConst::OtherArmyFarViewResName = "Icon.asset";
    FightConst::BigSceneDefaultMonsterRes = "Soldier.asset";
    FightConst::BattleArmyMoveSpeed = 3;
    FightConst::BattleFieldWidth = 10;
    FightConst::BattleFieldLength = 16;
    FightConst::BattleFieldMappingScale = 0.5f;
    FightConst::CannonMsgPosAtk = At(800, 300);
    FightConst::CannonMsgPosDef = At(200, 1300);
    player.PlayerId = kPlayer;
    player.DestServerId = 1;
    player.MapConfID = "1";
    FightConst::BattleAtkColor = {1, 0, 0, 1};
    FightConst::BattleDefColor = {0, 0, 1, 1};
    FightConst::MapAllyColor = {0, 1, 0, 1};
    Zoom(30);
    Return();
    FinishLoads();
  }
  // These settings are global and outlive this object. They are put back so that the next history
  // doesn't begin with the soldiers' size, alliance or language of this one.
  ~War() override {
    BattleSettings::ArmyUnitGlobalScale(1);
    ECS::EntityHelper::InReplaceDeadEntity.clear();  // the next world has others under their ids
    host::Loop::Draw() -= {this, &War::Watch};
    Facade::MapSetting::ShowMarchLine = false;
    player.AllianceId = 0;
    Facade::Audio::GetAudioAssetName = nullptr;
    Speak(GameLanguage::English);
  }

  // What is wrong at its end.
  std::string Play(const std::vector<bool>& steps) {
    // Clears away what came before, so that the two counts below are taken from an empty map. Left
    // compares with them later, and reports what is there beyond them.
    Forget();
    before_ = MainEntities().Count();
    handles_ = Handles();
    Return();
    // The random numbers are seeded anew for each step from its position, as with 2 * 30 + 5 = 65
    // for step 5 of seed 2. A step that is left out therefore doesn't shift the draws of those
    // behind it, and a failing history can be tried again with fewer steps.
    for (size_t step = 0; step < steps.size(); ++step)
      if (random_.seed(unsigned(seed_ * kLength + int(step))); steps[step]) Take();
    for (int i = 0; i < 7; ++i) Second();  // those who are nearly there arrive
    // From here on the camera moves and things are cleared, so blinks and jumps mean nothing.
    calmFrom_ = kNever;
    if (watched_) Leave();
    // Goes from the back, since Remove erases the marcher from the list.
    for (size_t i = marchers_.size(); i-- > 0;)
      if (glm::distance(marchers_[i].Place(Now()), kStart) > 18) Remove(marchers_[i]);  // it would leave the view meanwhile
    Deselect();
    Zoom(30);
    // The heart of the test: a picture after the whole history, then everything is forgotten, and
    // a second picture of a client that was told only the present state. Both are taken by the
    // same method from the same lists, so they have the same keys, and at() finds each of them.
    const auto shown = Picture();
    std::string wrong = wrong_ + Forget();
    const auto fresh = Picture();
    for (const auto& [thing, look] : fresh)
      if (shown.at(thing) != look) wrong += "  " + thing + "\n    shown " + shown.at(thing) + "\n    fresh " + look + "\n";
    // The battles end before the lists are emptied, so that the client hears of it and the last
    // Forget can tell whether anything outlives them.
    for (const Frame& battle : battles_) {
      battle->Stop(true);
      Live(battle);
    }
    battles_.clear();
    marchers_.clear();
    Seconds(3);
    wrong += Forget();
    // No screen is there to show the numbers on.
    const std::string logged = host::ReplaceAll(log.Take(), "[GameSceneUIMod.Add3DUI] root not assign: Dynamic\n", "");
    // Whatever else was logged counts as wrong too. An empty string means that nothing was found.
    return logged.empty() ? wrong : wrong + "  logged " + logged + "\n";
  }

 private:
  // The asset files that the client loads, made up in memory. Soldier, Plane and Icon share one
  // mesh, one material and one set of clips, and differ in their names, by which Gather tells them
  // apart.
  static Files Models() {
    Files files = MarchesTest::MarchFiles();
    for (const char* name : {"Soldier", "Plane", "Icon"})
      files.push_back({Format("units/{0}.asset", name), R"({"MeshEntityData": {"Renderer": {"SharedMesh": "Body.gltf",
        "SharedMaterials": ["Stone.mat"]}, "SkeletonAnimation": "Clips.asset"}})"});
    std::string clips;
    // Eight frames at 8 a second make each clip a loop of one second. ClipOf returns these names,
    // and Watch and Gather compare with them.
    for (const char* name : {"idle", "run", "attack", "die", "nfly"})
      clips += Format(R"({0}{{"Name": "{1}", "TotalFrame": 8, "FPS": 8, "WrapMode": "Loop"}})", clips.empty() ? "" : ", ", name);
    files.push_back({"units/Clips.asset", R"({"SkeletonAnimationData": {"Clips": [)" + clips + "]}}"});
    files.push_back({"units/Body.gltf", kTriangle});
    files.push_back({"units/cheer.asset",
                     R"({"SkillData": {"SkillName": "cheer", "TotalTime": 1, "Sounds": [{"ResId": 7, "EndTime": 0.5}]}})"});
    // The sprint ends at 1.7 seconds, later than the skill with its TotalTime of 1, so a movement
    // that outlasts its skill is played as well.
    files.push_back({"units/strike.asset", R"({"SkillData": {"TotalTime": 1,
      "CustomMoves": [{"StartTime": 0.3, "EndTime": 1.7, "MoveType": "CavalrySprint", "MinRadian": 1, "MaxRadian": 2}],
      "Effects": [{"StartTime": 0.4, "Pos": {"PosType": "TargetArmy"}, "SelectTarget": {"Radius": 50},
                   "HitEffect": {"Motion": {"MotionType": "HitBack", "HitBack": {"Dist": 0.2, "Duration": 0.3}}}}]}})"});
    files.push_back({"units/storm.asset", R"({"SkillData": {"TotalTime": 1,
      "Scales": [{"StartTime": 0.3, "EndTime": 0.9, "ScaleCurve": {"Frames": [1, 1.5, 1]}}],
      "MotionAttacks": [{"StartTime": 0.2, "EndTime": 1.2,
      "SelectTarget": {"Radius": 2}, "HitEffect": {"Motion": {"MotionType": "HitFly",
        "HitFly": {"Dist": 0.3, "Duration": 0.4, "Gravity": 9}}}}]}})"});
    files.push_back({"units/skill_87.asset", R"({"SkillData": {"TotalTime": 1.5}})"});  // a mecha drops
    // The fifth letter is F in ArmyFormationData and M in ArmyMatrixData, which picks the file
    // name. Both hold an empty object.
    for (const char* name : {"ArmyFormationData", "ArmyMatrixData"})
      files.push_back(
          {Format("units/{0}.asset", name[4] == 'F' ? "army_formation" : "army_matrix"), Format(R"({{"{0}": {{}}}})", name)});
    files.push_back(
        {"units/battle_data.asset", R"({"BattleData": {"FightingSoundResId": 7, "FollowArmySpeed": 7, "FollowArmyRotationSpeed": 9,
      "RotateDuration": 0.2, "MaxArmyCommandPreFrame": 40, "MaxArmyCommandBlockFrameCount": 3, "MechaMarchPlaneResName": "Plane.asset"}})"});
    return files;
  }

  // A point on whole units, from 8 below to 8 above kStart in x and z.
  Vec3 Somewhere() { return kStart + Vec3(Below(17) - 8, 0, Below(17) - 8); }
  static double Now() { return host::Clock::RealTime(); }

  void Take() {
    // Marches, fights and time; the others change what is seen.
    constexpr bool kCalm = true;
    // The first number weighs the move in the draw. Those marked calm must not make a soldier
    // blink or jump; the rest may, as they change the view, the size or the objects themselves.
    static constexpr Chance<War> kMoves[] = {{2, &War::SetOut, kCalm},
                                             {3, &War::CommandAny, kCalm},
                                             {1, &War::ChangeZoom},
                                             {1, &War::LookAwayOrBack},
                                             {1, &War::SwitchSimpleMode},
                                             {1, &War::Reconnect},
                                             {4, &War::PassTime, kCalm},
                                             {2, &War::Clash, kCalm},
                                             {1, &War::Spectate},
                                             {1, &War::Replay},
                                             {1, &War::ChangeLanguage},
                                             {2, &War::TidyAny},
                                             {1, &War::Restart},
                                             {1, &War::GoHome},
                                             {1, &War::Sleep},
                                             {1, &War::Select},
                                             {4, &War::StirAny},
                                             {2, &War::BesiegeAny},
                                             {1, &War::ResizeSoldiers},
                                             {1, &War::ChangeAlliance}};
    const auto& move = Draw(kMoves);
    // For a move without the mark the checks are off while it runs, and for 20 frames more. If it
    // ends in frame 500, Watch looks for blinks and jumps again from frame 520.
    if (!move.marked) calmFrom_ = kNever;
    move.Take(*this);
    if (!move.marked) calmFrom_ = host::Clock::FrameCount() + 20;
  }
  void CommandAny() {
    if (!marchers_.empty()) Command(marchers_[size_t(Below(int(marchers_.size())))]);
  }
  void ChangeZoom() {
    const float distance = Any(kZooms);
    Tell("zoom {0}", distance);
    Zoom(distance);
  }
  void LookAwayOrBack() {
    const bool away = Maybe();
    Tell(away ? "look away" : "look back");
    // 200 units to the side lies beyond the goals that Somewhere gives, even those that are moved
    // by another 100.
    Control().ResetPos(kStart + Vec3(away ? 200 : 0, 0, 0), 30);
    Settle();
  }
  void SwitchSimpleMode() {
    const bool simple = Maybe();
    Tell("simple mode {0}", simple);
    BattleSettings::SimpleMode(simple);
  }
  void ChangeLanguage() {
    const auto language = Maybe() ? GameLanguage::English : GameLanguage::German;
    Tell("speak {0}", LanguageName(language));
    Speak(language);
  }
  void TidyAny() { Tidy(Any(kTargets)); }
  // After five usual frames comes a single one that is as long as the whole sleep, so whatever
  // counts time has to cope with a step of up to 20 seconds. Watch sees the long frame and waits
  // before it judges jumps again.
  void Sleep() {
    const int seconds = Any({2, 10, 20});
    Tell("the phone sleeps for {0} seconds", seconds);
    Frames(5);
    Frames(1, float(seconds));
  }
  void StirAny() { Stir(monsters_[size_t(Below(2))]); }
  void BesiegeAny() { Besiege(Maybe() ? mine_ : castle_); }
  void ChangeAlliance() {
    player.AllianceId = Maybe() ? kAlliance : 0;
    Tell("alliance {0}", player.AllianceId);
    // The event is raised even if the alliance is the same as before.
    player.AllianceId ? Facade::Player::OnAllianceJoin() : Facade::Player::OnAllianceOut();
    Frames();
  }
  void ResizeSoldiers() {
    const float size = Any({1.0f, 1.5f});
    Tell("soldiers are {0} times as big", size);
    BattleSettings::ArmyUnitGlobalScale(size);
  }
  void GoHome() {
    Tell("at home for a while");
    GameState::HomeState(EHomeState::InHome);
    // From 1 to 20 seconds pass, in which marches arrive and battles go on while the player isn't
    // on the map.
    for (int i = Below(20); i >= 0; --i) Second();
    GameState::HomeState(EHomeState::OutHome);
  }
  void PassTime() {
    const int seconds = 1 + Below(6);
    Tell("{0} seconds", seconds);
    for (int i = 0; i < seconds; ++i) Second();
  }
  static void Speak(GameLanguage language) {
    // The two events follow only if SetLang reports that it went through.
    if (LocalizationMod::Inst().SetLang(language, true)) {
      Facade::Localize::OnRefreshLangString();
      Facade::Localize::OnLangChanged();
    }
  }

  // A monster fights, rests, or walks on.
  void Stir(Marcher& beast) {
    auto& monster = *beast.record->Monster();
    const int64_t id = IdOf(beast);
    // It stops where it is now. Start has to come first, as it works out the place from the old
    // goal, which the next line overwrites.
    beast.Start(Now());
    beast.to = beast.from;
    if (id == kInvader)
      monster.Status(Any({MonsterStat_Stay, MonsterStat_Walking, MonsterStat_Walking, MonsterStat_MoveFighting,
                          MonsterStat_Fighting, MonsterStat_GoHome, MonsterStat_Rest}));
    else monster.Status(Any({MonsterStat_Stay, MonsterStat_Fighting, MonsterStat_Alert, MonsterStat_PatrolIdle, MonsterStat_Rest}));
    const bool walks = monster.Status() == MonsterStat_Walking || monster.Status() == MonsterStat_MoveFighting ||
                       monster.Status() == MonsterStat_GoHome;
    const bool far = Maybe();
    if (walks) {
      // The far goal at 0.1 a second is some 1000 seconds away, so the invader is still walking
      // when the history ends. The near one is reached in a few seconds.
      beast.to = Somewhere() + Vec3(far ? 100 : 0, 0, 0);
      beast.speed = far ? 0.1f : 4;
    }
    const bool fights = monster.Status() == MonsterStat_Fighting || monster.Status() == MonsterStat_MoveFighting;
    monster.State(fights ? EMGS_Battle : EMGS_Normal);
    // Of the fighting ones, only those that stand may unfold a battlefield.
    beast.record->ObjHeader()->ExpandBatGround(fights && !walks && Maybe());
    // The enemy is the march that set out last, or 0 if none is out.
    monster.EnemyObjId(fights && !marchers_.empty() ? IdOf(marchers_.back()) : 0);
    Tell("{0}: {1}, unfolds {2}, against {3}", id, NameOf(MonsterState(monster.Status())),
         beast.record->ObjHeader()->ExpandBatGround(), monster.EnemyObjId());
    Renew(DescribeMonster(beast));
  }
  void Renew(const Held<MapObject>& record) {
    // What has been taken away isn't sent, as an update would bring it back at the wrong time. Its
    // version still goes up, so that it counts as newer when it appears again.
    if (!gone_.contains(MapObjMgrMod::IdOf(record.get()))) return Change(record);
    auto* unseen = record->ObjHeader()->SimpleMapObj();
    unseen->Version(unseen->Version() + 1);
  }
  // The mine or the castle is attacked, or left in peace.
  void Besiege(const Held<MapObject>& record) {
    const bool fights = Maybe();
    if (!record->BattleState()) record->BattleState(BattleState::New());
    record->BattleState()->IsInBattle(fights);
    record->ObjHeader()->BatState(fights);
    record->ObjHeader()->ExpandBatGround(fights && Maybe());
    // The holder is drawn from the ids given out so far and the next one. With three marches so
    // far that is kMarch + 1 to kMarch + 4, so the mine may name a march that is already gone, or
    // one that hasn't set out yet. A mine in peace may also be held by nobody, which is 0.
    if (record->Mine()) record->Mine()->MarchObjId(fights || Maybe() ? MarchesTest::kMarch + 1 + Below(marches_ + 1) : 0);
    Tell("{0} fights: {1}, unfolds {2}, held by {3}", MapObjMgrMod::IdOf(record.get()), fights,
         record->ObjHeader()->ExpandBatGround(), record->Mine() ? record->Mine()->MarchObjId() : 0);
    Renew(record);
  }
  // Brings the record up to the present before it is sent, since the place depends on the time.
  // The invader gets its route as well; the other monster stays where it is and has none.
  const Held<MapObject>& DescribeMonster(Marcher& beast) {
    auto& monster = *beast.record->Monster();
    const Vec3 now = beast.Place(Now());
    const auto here = MapUtils::ClientPosToMsgMapPos(now);
    beast.record->ObjHeader()->Pos(here);
    monster.CurPos(here);
    if (IdOf(beast) != kInvader) return beast.record;
    monster.RouteInfo(HMarchPathInfo::New());
    auto& path = *monster.RouteInfo();
    path.Pos(here);
    path.RoutePosList({MapUtils::ClientPosToMsgMapPos(beast.from), MapUtils::ClientPosToMsgMapPos(beast.to)});
    // 0 while it is on its way and 1 at the goal.
    path.RouteIndex(now == beast.to);
    // Speeds are sent in ten-thousandths: 4 becomes 40000, and 0.1 becomes 1000.
    path.Speed(int32_t(beast.speed * 10'000));
    return beast.record;
  }

  // What stands around.
  Records Around() {
    Records all;
    for (const auto& record : {DescribeMonster(monsters_[0]), DescribeMonster(monsters_[1]), mine_, castle_})
      if (!gone_.contains(MapObjMgrMod::IdOf(record.get()))) all.push_back(record);
    return all;
  }
  // Whoever is left selected looks like it until another is.
  void Select() {
    // The four targets and all marches are candidates, even a target that is gone just now. In
    // that case no object is there to notify, but the id is kept for Deselect.
    std::vector<int64_t> ids(std::begin(kTargets), std::end(kTargets));
    for (const Marcher& marcher : marchers_) ids.push_back(IdOf(marcher));
    const int64_t id = ids[size_t(Below(int(ids.size())))];
    Tell("select {0}", id);
    Deselect();
    selected_ = id;
    if (auto* obj = registry.GetObject(id)) obj->EventHandler().Notify_Select(true, true);
    Frames(Below(30));
  }
  void Deselect() {
    if (auto* obj = registry.GetObject(std::exchange(selected_, 0))) obj->EventHandler().Notify_Select(false, true);
  }
  // One of them is taken away, or set up again.
  void Tidy(int64_t id) {
    // insert tells whether the id is new to gone_. If it was there already, the object comes back:
    // the id is erased and all that is in view is shown again.
    const bool goes = gone_.insert(id).second;
    Tell(goes ? "{0} vanishes" : "{0} appears", id);
    if (!goes) {
      gone_.erase(id);
      return Show(InView());
    }
    Change(Record(id), eSMOCT_Del, SyncMapObjReasonType(Below(eSMORT_Disappear_Delay + 1)));
  }
  // The player's own marches are missing here on purpose: the server tells of them by messages of
  // their own, as Return and Send do.
  Records InView() {
    Records all = Around();
    for (Marcher& marcher : marchers_)
      if (!IsOwn(marcher)) all.push_back(Describe(marcher));
    return all;
  }
  static bool IsOwn(const Marcher& marcher) { return marcher.record->HMarch()->PlayerId() == kPlayer; }
  static MapObjectHMarch& MarchOf(const Marcher& marcher) { return *marcher.record->HMarch(); }
  static int64_t IdOf(const Marcher& marcher) { return MapObjMgrMod::IdOf(marcher.record.get()); }

  const Held<MapObject>& Describe(Marcher& marcher) {
    const auto here = MapUtils::ClientPosToMsgMapPos(marcher.Place(Now()));
    auto& path = *marcher.record->HMarch()->Path();
    marcher.record->ObjHeader()->Pos(here);
    path.Pos(here);
    // Start, bend if there is one, and goal, in the order in which he passes them.
    std::vector<Held<Vector2Msg>> points{MapUtils::ClientPosToMsgMapPos(marcher.from), MapUtils::ClientPosToMsgMapPos(marcher.to)};
    // Counts the points that lie behind him: one for the goal and, on a bent way, one for the
    // corner. Halfway down the second leg that makes 1, and at the goal 2. Without a bend it goes
    // from 0 to 1.
    int passed = marcher.Place(Now()) == marcher.to;
    if (marcher.bend) {
      points.insert(points.begin() + 1, MapUtils::ClientPosToMsgMapPos(*marcher.bend));
      passed += marcher.Gone(Now()) >= marcher.FirstLeg();
    }
    path.RoutePosList(points);
    path.RouteIndex(passed);
    path.Speed(int32_t(marcher.speed * 10'000));
    return marcher.record;
  }
  void Send(Marcher& marcher, SyncMapObjChangeType type = eSMOCT_Update, SyncMapObjReasonType reason = eSMORT_None) {
    // Marches of others are changes of map objects, while the player's own have a message for
    // their removal and one for everything else. Both ways describe the march anew, so callers
    // change the marcher first and send it then.
    if (!IsOwn(marcher)) return Change(Describe(marcher), type, reason);
    if (type == eSMOCT_Del) {
      auto removal = SCHMarchRemove::New();
      removal->ObjId(IdOf(marcher));
      removal->Reason(reason);
      Recv(removal);
      return Frames();
    }
    auto update = SCHMarchCreateOrUpdate::New();
    // The client gets a copy, because the marcher's record goes on changing here.
    update->March(Message::Copy(*Describe(marcher)));
    Recv(update);
    Frames();
  }
  void Walk(Marcher& marcher, HMarchState state) {
    const bool far = Maybe();  // it is there soon, or not before the end
    // Has to precede the new goal, since the present place still depends on the old one. It also
    // drops the old bend, so that only the draw below can set one.
    marcher.Start(Now());
    if (Maybe()) marcher.bend = Somewhere();
    marcher.to = Somewhere() + Vec3(far ? 100 : 0, 0, 0);
    marcher.speed = far ? 0.1f : 4;
    marcher.record->HMarch()->MarchState(state);
  }
  void SetOut() {
    Marcher& marcher = marchers_.emplace_back();
    const int64_t owner = Maybe() ? kPlayer : MarchesTest::kStranger;
    // The counter only goes up, so a new march never gets the id of one that was removed.
    marcher.record = MarchesTest::March(Any(kPurposes), MarchesTest::kMarch + ++marches_, owner);
    auto& march = *marcher.record->HMarch();
    march.TargetObjId(Any(kTargets));
    march.AllianceId(Maybe() ? kAlliance : 0);
    // Replaces the target drawn above by the rally, if there is one; otherwise the march keeps
    // what was drawn.
    if (march.MarchType() == HM_JOIN_RALLY) Join(march);
    march.SoliderList()[0]->SoldierCnt(101);  // that of a monster's deployment, for its skill
    std::vector<Held<HMarchMecha>> mechas;
    // Up to two mechas, and only for a march to battle. The loop counts down, so one mecha alone
    // has the axe, and of two the first has the club and the second the axe.
    for (int more = march.MarchType() == HM_BATTLE ? Below(3) : 0; more > 0; --more) {
      mechas.push_back(HMarchMecha::New());
      mechas.back()->MechaId("steel");
      mechas.back()->EquipIdList({more == 1 ? "axe" : "club"});
    }
    march.MechaList(mechas);
    marcher.from = marcher.to = Somewhere();
    Walk(marcher, march.MarchType() == HM_JOIN_RALLY ? HS_RALLY_GOING : HS_MOVING);
    Tell("{0} sets out: {1}{2}", IdOf(marcher), NameOf(march.MarchType()), IsOwn(marcher) ? ", the player's" : "");
    Send(marcher, eSMOCT_Add);
  }
  // The last rally, if any is out.
  void Join(MapObjectHMarch& march) {
    for (Marcher& other : marchers_) {
      auto& rally = *other.record->HMarch();
      if (rally.MarchType() != HM_RALLY) continue;
      march.TargetObjId(IdOf(other));
      std::vector<int64_t> members;
      if (rally.RallyInfo()) members.assign(rally.RallyInfo()->MemsList().begin(), rally.RallyInfo()->MemsList().end());
      else rally.RallyInfo(DHMarchRallyInfo::New());
      // Relies on being called from SetOut, where the march that joins is the last in the list.
      members.push_back(IdOf(marchers_.back()));
      rally.RallyInfo()->MemsList(members);
    }
  }
  // The player pays for it, or somebody else does.
  void Hurry(Marcher& marcher) {
    // Only those who are on their way out or home can be hurried.
    if (MarchOf(marcher).MarchState() != HS_MOVING && MarchOf(marcher).MarchState() != HS_BACKING) return;
    // The way so far is stored under the old speed before the clock and the speed change. After 3
    // seconds at 4 he is 12 along; at 1.5 times the speed he goes on from there at 6, and doesn't
    // jump. Unlike with Start, his route stays the same.
    marcher.ahead = marcher.Gone(Now());
    marcher.since = Now();
    marcher.speed *= Any({1.5f, 0.7f});
    Tell("{0} goes on at {1}", IdOf(marcher), marcher.speed);
    if (!IsOwn(marcher)) return Send(marcher, eSMOCT_Update, eSMORT_Addspeed);
    auto reply = SCHMarchAddSpeed::New();
    reply->Code(100'200);
    reply->March(Message::Copy(*Describe(marcher)));
    Recv(reply);
    Frames();
  }
  void Command(Marcher& marcher) {
    // Each entry has a weight and a method that takes the marcher; Hurry weighs as much as two of
    // the others.
    static constexpr Chance<War, Marcher&> kCommands[] = {{1, &War::TurnBack},    {1, &War::GoBack},       {1, &War::ChangeTarget},
                                                          {1, &War::ChangeSides}, {1, &War::FoldOrUnfold}, {1, &War::Remove},
                                                          {2, &War::Hurry}};
    Draw(kCommands).Take(*this, marcher);
  }
  void TurnBack(Marcher& marcher) {
    if (std::ranges::any_of(marchers_, [&](const Marcher& other) {
          return other.record->HMarch()->TargetObjId() == IdOf(marcher) && other.record->HMarch()->MarchState() == HS_BACKING;
        }))
      return;  // a rally whose members go home is over
    Walk(marcher, HS_MOVING);
    Tell("{0} turns", IdOf(marcher));
    Send(marcher);
  }
  void GoBack(Marcher& marcher) {
    if (MarchOf(marcher).MarchType() == HM_RALLY) return Remove(marcher);  // its members go home, each by himself
    if (MarchOf(marcher).MarchType() == HM_JOIN_RALLY && std::ranges::any_of(marchers_, [&](const Marcher& other) {
          return IdOf(other) == MarchOf(marcher).TargetObjId() && other.record->HMarch()->MarchState() == HS_MOVING;
        }))
      return;  // not from a rally that marches
    Walk(marcher, HS_BACKING);
    Tell("{0} goes home", IdOf(marcher));
    // It may be held for six seconds by the show of its fight, and has to catch up.
    marcher.bend.reset();
    // At most a tenth of the way in a second, so the way home takes ten seconds or more: 8 units
    // go at 0.8. The bend is dropped before, which makes the straight distance the whole way.
    marcher.speed = std::min(marcher.speed, glm::distance(marcher.from, marcher.to) / 10);
    Send(marcher);
  }
  void ChangeTarget(Marcher& marcher) {
    // Those who joined a rally keep it as their target.
    if (MarchOf(marcher).MarchType() == HM_JOIN_RALLY) return;
    MarchOf(marcher).TargetObjId(Any(kTargets));
    Tell("{0} goes to {1}", IdOf(marcher), MarchOf(marcher).TargetObjId());
    Send(marcher);
  }
  void ChangeSides(Marcher& marcher) {
    MarchOf(marcher).AllianceId(MarchOf(marcher).AllianceId() ? 0 : kAlliance);
    Tell("{0} is of alliance {1}", IdOf(marcher), MarchOf(marcher).AllianceId());
    Send(marcher);
  }
  void FoldOrUnfold(Marcher& marcher) {
    MarchOf(marcher).UnfoldBattle(!MarchOf(marcher).UnfoldBattle());
    Tell("{0}'s battle unfolds: {1}", IdOf(marcher), MarchOf(marcher).UnfoldBattle());
    Send(marcher);
  }
  // Second calls this in every round for whoever stands at his goal. One who came home is removed,
  // one who was on his way out begins some work, and one who is already at work is left alone.
  void Arrive(Marcher& marcher) {
    auto& march = *marcher.record->HMarch();
    if (march.MarchState() == HS_BACKING) return Remove(marcher);
    if (march.MarchState() != HS_MOVING && march.MarchState() != HS_RALLY_GOING) return;
    march.MarchState(Any(kWork));
    march.UnfoldBattle(Maybe());
    Tell("{0} is there: {1}, unfolds {2}", IdOf(marcher), NameOf(march.MarchState()), march.UnfoldBattle());
    Send(marcher);
  }
  void Remove(Marcher& marcher) {
    const auto reason = SyncMapObjReasonType(Below(eSMORT_Disappear_Delay + 1));
    Tell("{0} is gone: {1}", IdOf(marcher), NameOf(reason));
    Send(marcher, eSMOCT_Del, reason);
    // The index comes from the address, so the argument must be a reference into marchers_. It
    // must not be used after this line, and loops that may get here go from the back.
    marchers_.erase(marchers_.begin() + (&marcher - marchers_.data()));
  }

  // A battle begins, or one ends.
  void Clash() {
    // With room for another, two of three draws begin a battle. Otherwise the oldest one ends, if
    // there is any.
    if (battles_.size() < kFights && Below(3)) {
      // Two battles on one spot have to share the place, and one may end while the other goes on.
      const bool sameSpot = !battles_.empty() && Maybe();
      battles_.push_back(Round(0, 3, kBattle + ++fights_));
      HBattleFrame& battle = *battles_.back();
      Attacker(battles_.back(), 1).UnitId(kMecha);
      Defender(battles_.back(), 2).UnitId(kCannon);
      // A copy, so that the two battles don't hold the same position object.
      battle.BatPos(sameSpot ? Message::Copy(*battles_[0]->BatPos()) : MapUtils::ClientPosToMsgMapPos(Somewhere()));
      if (Maybe()) {
        battle.ArmysList()[1]->ArmyType(A_MONSTER);
        battle.ArmysList()[1]->ArmyName("1");
      }
      return Tell(sameSpot ? "battle {0} begins on the same spot" : "battle {0} begins", fights_);
    }
    if (battles_.empty()) return;
    Tell("battle {0} ends", battles_[0]->Battleid() - kBattle);
    // The client is told of the end by one last frame, and then the battle is dropped here.
    battles_[0]->Stop(true);
    Live(battles_[0]);
    battles_.erase(battles_.begin());
  }
  // One battle, and no other; or the map again.
  void Spectate() {
    // Watching a second battle isn't tried: whoever watches one leaves it first.
    if (battles_.empty() || watched_) return Leave();
    watched_ = battles_.back()->Battleid();
    Tell("watch battle {0}", watched_ - kBattle);
    battles.SetBigMapBattleWatchID(watched_, kPlayer);
  }
  void Leave() {
    Tell("watch none");
    battles.ExitWatchBattle(std::exchange(watched_, 0));
  }
  void Rage(const Frame& battle) {
    for (auto* side : battle->ArmysList())
      for (auto* unit : side->UnitsList()) Act(*unit);
  }
  // One of the buttons beside it.
  std::string SteerReplay() {
    using Report = Facade::BattleReportAOT;
    enum { kPause, kResume, kAgain, kToEnd, kSpeed };
    // A change of speed stands twice in the list and so comes up more often than the other
    // buttons.
    switch (Any({kPause, kResume, kAgain, kToEnd, kSpeed, kSpeed})) {
      case kPause: {
        Report::PauseBattleReport();
        return " pause,";
      }
      case kResume: {
        Report::ResumeBattleReport();
        return " resume,";
      }
      case kAgain: {
        Report::AginPlayOnceBattleReport();
        return " again,";
      }
      case kToEnd: {
        Report::SkiptRound2End();
        return " to the end,";
      }
      case kSpeed: Report::ReportBattleAddSpeed(Below(3));
    }
    return " another speed,";
  }
  // On its stage, whose camera the player doesn't move. Whoever lets it play to its end sees the same, whatever he did before.
  void Replay() {
    using Report = Facade::BattleReportAOT;
    // Far above the ids of the battles on the map, which count up from kBattle + 1, so that the
    // armies of the report don't get theirs.
    constexpr int64_t kReport = kBattle + 500;
    auto reply = SCRequestHBattleLog::New();
    reply->Battle(HBattleReport::New());
    reply->Battle()->Battleid(kReport);
    // Builds the report round by round, 4 to 7 in all. Rage puts deeds into the last frame; the
    // next is a copy of it without those deeds, so losses and places carry over but blows aren't
    // struck twice. In one of four rounds somebody joins. The last frame carries no deeds, and
    // ends the battle.
    std::vector<Frame> rounds{Round(1, 3, kReport)};
    Attacker(rounds[0], 1).UnitId(kMecha);
    Defender(rounds[0], 2).UnitId(kCannon);
    for (int round = 2, last = 4 + Below(4); round <= last; ++round) {
      Rage(rounds.back());
      rounds.push_back(Message::Copy(*rounds.back()));
      Calm(rounds.back());
      rounds.back()->RounId(round);
      if (!Below(4)) Join(*rounds.back()->ArmysList()[size_t(Below(2))]);
    }
    rounds.back()->Stop(true);
    reply->Battle()->FramesList(rounds);

    // Asks for the report and plays the server's answer right away. The answer is a copy, so that
    // both showings begin with the same data.
    auto enter = [&] {
      Report::RequestHBattleReport(kReport, kPlayer, kPlayer, {}, -1);
      Recv(Message::Copy(*reply));
      Control().ResetPos(FightConst::BattleWorldPosition, 30);
      Settle();
    };
    // Sets the speed back and resumes, whatever the buttons did before, and waits 8 seconds longer
    // than there are rounds. Then it writes down the round that is shown and how each army of the
    // last round looks and stands. Sparks are taken out of the text, so one that is still on makes
    // no difference.
    auto end = [&] {
      Report::ReportBattleAddSpeed(0);
      Report::ResumeBattleReport();
      for (size_t second = 0; second < rounds.size() + 8; ++second) {
        Seconds(1);
        FinishLoads();  // a late skill would still be on
      }
      std::string seen = ToText(Report::GetCurrentRoundId());
      for (auto* side : rounds.back()->ArmysList())
        for (auto* unit : side->UnitsList()) {
          const int64_t id = kReport * 1000 + unit->ObjId();
          const auto* army = battles.GetArmyById(id);
          seen += Format("\n    {0}:{1}{2}", id, host::ReplaceAll(Look(army), " 1 spark", ""),
                         army ? Apart(id, army->SyncPosition(), 0.3f) : "");
        }
      return seen;
    };
    enter();
    Report::StartPlayReport(Maybe());
    std::string moves;
    for (int seconds = Below(9); seconds > 0; --seconds) {
      if (Maybe()) moves += SteerReplay();
      Seconds(1);
      moves += " a second,";
    }
    Tell("a replay:{0} out", moves);
    // Half of the replays are only left in the middle. The others are played to their end, and
    // then once more without any buttons; the two texts have to be the same.
    if (Maybe()) {
      const std::string shown = end();
      Report::ExitReportScene();
      Seconds(3);
      enter();
      Report::StartPlayReport(false);
      if (const std::string fresh = end(); shown != fresh)
        wrong_ += "  a replay ends as " + shown + "\n  and a fresh one as " + fresh + "\n";
    }
    Report::ExitReportScene();
    Control().ResetPos(kStart, 30);
    Settle();
  }
  // Arrivals come first, then a round of each battle, and then the frames in which the client
  // shows them. The list is walked from the back because Arrive may remove a marcher.
  void Second() {
    for (size_t i = marchers_.size(); i-- > 0;)
      if (marchers_[i].Place(Now()) == marchers_[i].to) Arrive(marchers_[i]);
    for (const Frame& battle : battles_) Fight(battle);
    Frames(20);
    // An army's id is that of its battle times kArmiesPerBattle plus that of the unit, so the
    // division leads back to the battle. A number on show whose battle is gone is an error.
    for (const BattleUIStruct* number : BattleUIMod::Inst().UIList)
      if (number->ShowTime >= 0 && !battles.GetGroup(number->ObjId / ArmyGroup::kArmiesPerBattle))
        wrong_ += "  a number comes after its battle\n";
  }
  // A round, which may get lost, or come twice or late.
  void Fight(const Frame& battle) {
    // The round counts even if it gets lost, so the client may see a gap in the numbers.
    battle->RounId(battle->RounId() + 1);
    std::string deeds;
    if (!Below(10)) deeds += Join(*battle->ArmysList()[size_t(Below(2))]);
    for (auto* side : battle->ArmysList())
      for (auto* unit : side->UnitsList()) deeds += " " + Act(*unit);
    // Of eight values, 0 loses the round, 1 sends it twice and 2 keeps it back; the others do
    // nothing.
    const int mishap = Below(8);
    Tell("battle {0}:{1}{2}", battle->Battleid() - kBattle, deeds,
         mishap == 0   ? ", lost"
         : mishap == 1 ? ", twice"
         : mishap == 2 ? ", late"
                       : "");
    // Rounds wait in late_, which all battles share. A late one stays there until a round comes
    // that isn't late: if round 5 is late and 6 isn't, the client hears 5 and then 6 at once. A
    // lost round isn't put in, but still lets the waiting ones out.
    if (mishap != 0) late_.push_back(Message::Copy(*battle));
    if (mishap == 1) late_.push_back(Message::Copy(*battle));
    if (mishap != 2)
      for (const Frame& round : std::exchange(late_, {})) Hear(round);
    // The copies are made by now, so the deeds can be wiped; otherwise the next round would repeat
    // them.
    Calm(battle);
  }
  // Others come to help.
  std::string Join(HBattleArmy& side) {
    std::vector<Held<HBattleUnit>> units;
    for (auto* unit : side.UnitsList()) units.push_back(Message::Copy(*unit));
    // A side grows to six units and no further.
    if (units.size() > 5) return "";
    units.push_back(Message::Copy(*units[0]));
    HBattleUnit& helper = *units.back();
    // The ids run on from the first one: if a side has units 1 to 3, the helper makes it four, and
    // gets 1 + 4 - 1 = 4.
    helper.ObjId(units[0]->ObjId() + int(units.size()) - 1);
    helper.UnitId(kSoldiers);
    helper.Alive(100);
    helper.Total(100);
    helper.Pos(At(200 + Below(600), side.Atk() ? 1100 : 500));
    side.UnitsList(units);
    return Format(" {0} joins,", helper.ObjId());
  }
  // The numbers that come up must tell of all blows, and of no others.
  void Hear(const Frame& round) {
    // The damage is added up before the round is played, since the round itself may kill an army
    // or take it away. Only blows on armies that are alive and on show count, as the others get no
    // number.
    int64_t dealt = 0, told = 0;
    for (auto* side : round->ArmysList())
      for (auto* unit : side->UnitsList())
        if (auto* army = battles.GetArmyById(round->Battleid() * ArmyGroup::kArmiesPerBattle + unit->ObjId());
            army && army->AliveCount() && army->Content() && army->Content()->MainGO())
          for (auto* blow : unit->DamagesList()) dealt += blow->Damage();
    const auto& numbers = BattleUIMod::Inst().UIList;
    // Whatever is behind this index after the call was added by this round.
    const size_t before = numbers.size();
    Live(round);
    for (size_t i = before; i < numbers.size(); ++i)
      if (auto* hit = std::any_cast<BattleUIParam*>(&numbers[i]->Param)) {
        std::string digits = (*hit)->Value;  // each behind the tag of its colour
        std::erase_if(digits, [](char letter) { return letter < '0' || letter > '9'; });
        told += host::ParseNumber<int64_t>(digits).value_or(0);
      }
    const ArmyGroup* group = battles.GetGroup(round->Battleid());
    // Compared only if the client has taken this round over and shows any numbers at all. A round
    // that is out of date, or comes a second time, may show none.
    if (group && group->Round == round->RounId() && told && told != dealt) wrong_ += Format("  {0} dealt, {1} told\n", dealt, told);
  }
  std::string Act(HBattleUnit& unit) {
    // The dead do nothing, and aren't healed either.
    if (unit.Alive() == 0) return "-";
    if (unit.UnitId() == kCannon) return Aim(unit);
    enum { kLose, kHeal, kMove, kCast, kStrike, kGrow, kGetBuffs };
    switch (Any({kLose, kHeal, kMove, kCast, kStrike, kGrow, kGetBuffs})) {
      case kLose: {
        // Anything from none to all of them is left, so a unit can die in one round.
        unit.Alive(Below(unit.Alive() + 1));
        break;
      }
      case kHeal: {
        unit.Alive(unit.Total());
        break;
      }
      case kGrow:
        unit.Alive(unit.Alive() + 50);
        unit.Total(unit.Total() + 50);
        break;
      case kGetBuffs: {
        auto buff = HBuff::New();
        buff->BuffId(1);
        // From 0 to 4; a buff with a count of 0 is sent as well.
        buff->Cnt(Below(5));
        unit.BuffsList({buff});
        return Format("has {0} buffs", buff->Cnt());
      }
      case kMove: {
        const int step = Any({100, 900});  // one takes a third of a second, the other three
        // One step back, none or one forward on each axis, so a unit may also move to where it
        // stands.
        const auto to = At(unit.Pos()->X() + step * (Below(3) - 1), unit.Pos()->Y() + step * (Below(3) - 1));
        unit.MovePathsList({Message::Copy(*unit.Pos()), to});
        unit.Pos(to);
        return "moves";
      }
      case kCast: {
        // Ids below 500 are of one side, and those from 501 on of the other; each aims at the
        // first of the other side.
        Cast(unit, {kPlain, kPassive, kSpecial}, unit.ObjId() < 500 ? 501 : 1);
        return "casts";
      }
      case kStrike: {
        const int foe = unit.ObjId() < 500 ? 501 : 1;
        Hurt(unit, {foe, foe + 1, foe + 2});
        for (auto* blow : unit.DamagesList()) blow->Damage(1 + Below(300));
      }
    }
    return Format("{0}/{1}", unit.Alive(), unit.Total());
  }
  std::string Aim(HBattleUnit& cannon) {
    auto skill = HCannonSkill::New();
    skill->SkillId(kPlain);
    skill->ActionType(Below(4));
    skill->TargetIdsList({1});
    cannon.CannonShowSkillList({skill});
    return skill->ActionType() == int(ECannonState::Charge) ? "charges"
           : skill->ActionType() == int(ECannonState::Cast) ? "fires"
                                                            : "rests";
  }
  // Leaves who is there, where and how strong, and takes away what happened in the round. Play and
  // Picture rely on it: a frame that is sent again after this shows the battle's state without new
  // deeds.
  static void Calm(const Frame& battle) {
    for (auto* side : battle->ArmysList())
      for (auto* unit : side->UnitsList()) {
        unit->MovePathsList(nullptr);
        unit->SkillsList(nullptr);
        unit->DamagesList(nullptr);
        // Whoever comes while it charges doesn't see it.
        for (auto* skill : unit->CannonShowSkillList()) skill->ActionType(int(ECannonState::Hide));
      }
  }

  // The client drops what a lost connection makes it drop, and is then told everything again. What
  // the server knows hasn't changed meanwhile.
  void Reconnect() {
    Tell("reconnect");
    module.Clear(ClearMode::ForReconnect);
    battles.Clear(ClearMode::ForReconnect);
    replay.Clear(ClearMode::ForReconnect);
    Return();
  }
  // As in the game: all modules end, and begin anew.
  void Restart() {
    Tell("restart");
    // The renewed client watches nothing, so Leave must not name the old battle.
    watched_ = 0;
    // The order matters: the modules end while the scene is still there, then the scene goes, then
    // the pools. Two frames pass before the globals are renewed.
    for (auto* running : modules_) running->Dispose();
    BattleSystem::Inst()->Release();
    map->UnloadBigScene();
    Utils::AllObjectPool::Clear();
    Frames(2);
    VlkGame::AtRestart::RenewAll();
    GameState::EnterState(GameState::NORMAL);
    // At this point nothing runs, so whatever is still held was left behind by a module.
    wrong_ += Left();
    host::Console::Filter(host::LogType::Exception);  // the map has no cities
    for (auto* running : modules_) running->Start();
    BattleSystem::Inst()->Init();
    Enter();
    Begin();
    host::Console::Filter(host::LogType::Log);
  }
  // What a client is told that comes anew.
  void Return() {
    // The player's marches come in one list, even if it is empty, and everything else as objects
    // in view. Begin, Play, Reconnect and Picture all use it, so the client is told the same in
    // each case.
    Records own;
    for (Marcher& marcher : marchers_)
      if (IsOwn(marcher)) own.push_back(Describe(marcher));
    auto all = SCGetAllMarchInfo::New();
    all->MapObjList(own);
    Recv(Message::Copy(*all));
    Show(InView());
  }

  // All goes. What remains of it?
  std::string Forget() {
    PlayerMarchData::Inst().ClearAllCommonMarch();
    battles.Clear(ClearMode::ForLogin);
    registry.RemoveAllMapObj();
    // Gives fading effects, sounds and removals time to end before they count as left over.
    Seconds(3);
    return Left();
  }
  static int Handles() {
    int held = 0;
    // Tries the numbers below 3000 and counts those that lead to an object.
    for (int handle = 1; handle < 3000; ++handle) held += VF::GetSafeObj(handle) != nullptr;
    return held;
  }
  std::string Left() {
    std::string left;
    // Handles are reported if there are more or fewer than at the start, entities only if there
    // are more.
    if (const int more = Handles() - handles_) left += Format(" {0} handles", more);
    if (const auto sounds = speakers_.Playing()) left += Format(" {0} sounds", sounds);
    if (const auto numbers = BattleUIMod::Inst().UIList.size()) left += Format(" {0} numbers", numbers);
    if (const int effects = Zarn::Effect::EffectMgr::Inst().PlayingCount()) left += Format(" {0} effects", effects);
    for (const auto& [id, type] : widgets) left += Format(" {0}'s widget {1}", id, int(type));
    // Emptied once they are reported, so the next call doesn't name them again.
    widgets.clear();
    if (const int more = MainEntities().Count() - before_; more > 0) left += Format(" {0} entities:{1}", more, Listed(Assets()));
    return left.empty() ? "" : "  left:" + left + "\n";
  }

  std::map<std::string, std::string> Picture() {
    // Tells the client everything, then lets 12 seconds pass with quiet rounds, so that shows
    // which are still on come to an end. Then it describes each thing by a name that stays the
    // same after a restart of the view. Handles and entities don't appear in the text, since a
    // fresh client has others.
    Return();
    for (int second = 0; second < 12; ++second) {
      for (const Frame& battle : battles_) {
        battle->RounId(battle->RounId() + 1);
        Live(battle);
      }
      Frames(20);
      FinishLoads();  // a skill that comes late would still be on
    }
    Frames(2);
    std::map<std::string, std::string> picture;
    for (int64_t id : kTargets)
      if (!gone_.contains(id)) picture[Format("target {0}", id)] = Look(registry.GetMapObj(id));
    // Those who walk may be 1.5 units off, as the client follows them with a delay; armies in
    // battle only 0.3.
    if (!gone_.contains(kInvader)) picture["invader"] = Apart(kInvader, monsters_[1].Place(Now()), 1.5f);
    for (const Marcher& marcher : marchers_) {
      const auto* march = registry.GetMapObj(IdOf(marcher));
      picture[Format("march {0}", IdOf(marcher))] = Look(march) + Apart(IdOf(marcher), marcher.Place(Now()), 1.5f);
    }
    for (const Frame& battle : battles_) {
      const ArmyGroup* group = battles.GetGroup(battle->Battleid());
      picture[Format("battle {0}", battle->Battleid() - kBattle)] =
          group ? group->AtkName + " against " + group->DefName : "nothing";
      for (auto* side : battle->ArmysList())
        for (auto* unit : side->UnitsList()) {
          const int64_t id = battle->Battleid() * 1000 + unit->ObjId();
          const auto* army = battles.GetArmyById(id);
          picture[Format("army {0}", id)] =
              Look(army) +
              (army ? Apart(id, army->IsCannon() ? battles.GetGroup(battle->Battleid())->ScenePos : army->SyncPosition(), 0.3f)
                    : "");
        }
    }
    // March lines are counted by resource name, and only those that are active.
    std::multiset<std::string> lines;
    for (int handle = 1; handle < 3000; ++handle)
      if (auto* line = VF::TryGetGameObject(handle);
          line && line->ActiveInHierarchy() && VF::GetResName(handle).starts_with("marchline_"))
        lines.insert(std::string(VF::GetResName(handle)));
    picture["sounds"] = Format("{0}", speakers_.Playing());
    picture["lines"] = Listed(lines);
    picture["entities"] = Listed(Assets());
    return picture;
  }
  // Describes an object by what is seen of it: its widgets, the models of its army, soldiers out
  // of place, and active sparks. The names are sorted and counted, so the order in which things
  // were made doesn't matter.
  std::string Look(const MapObjBase* obj) {
    if (!obj) return "nothing";
    std::multiset<std::string> seen;
    for (const auto& [id, type] : widgets)
      if (id == obj->id) seen.insert(Format("widget-{0}", int(type)));
    if (ECS::Entity army = ArmyManager::Inst().FindEntity(obj->id)) {
      Gather(army, seen);
      Strays(army, seen);
    }
    if (auto* root = obj->baseContent ? ContentOf(obj).MainGO() : nullptr)
      for (host::Transform* part : root->GetComponentsInChildren<host::Transform>())
        if (part->Name().starts_with("Spark") && part->gameObject()->ActiveInHierarchy()) seen.insert("spark");
    return Listed(seen);
  }
  // In every frame: nobody glides along with still legs, runs on the spot or lies there alive, and no march jumps or blinks.
  void Watch() {
    const auto& entities = MainEntities();
    const int frame = host::Clock::FrameCount();
    const float seconds = host::Clock::DeltaTime();
    // In so short a frame even a running soldier hardly moves, and would seem to run on the spot.
    // Nothing is remembered of it either.
    if (seconds < 0.01f) return;
    // After a long frame big steps are right, so the checks wait 20 frames. The maximum keeps a
    // later start, such as kNever.
    if (seconds > 0.1f) calmFrom_ = std::max(calmFrom_, frame + 20);
    for (ECS::Entity unit :
         MainEntities().CreateEntityQuery(ECS::QueryDesc().All<CArmyUnit, ECS::CAnimationState>()).ToEntityArray()) {
      // One who is hidden keeps his old frame number, so the gap shows when he comes back.
      if (!ECS::EntityHelper::IsEntityVisible(unit, entities)) continue;
      Sight& last = sights_[unit];
      const Vec3 now = PositionOf(unit), way = now - std::exchange(last.place, now);
      const float step = std::hypot(way.x, way.z);
      // 1 if he was seen in the frame before. If he was last seen in frame 100 and is back in 104,
      // it is 4.
      const int unseen = frame - std::exchange(last.frame, frame);
      if (entities.HasComponent<CHittedMotion>(unit) || MovesByItself(entities, unit)) last.thrown = frame;

      const std::string clip = ClipOf(unit);
      // Idle but moved by more than 0.02, or running and moved by less than 0.0005. A step of 1 or
      // more isn't gliding but a jump, which is checked below.
      const bool wrong = (clip == ":idle" && step > 0.02f && step < 1) || (clip == ":run" && step < 0.0005f);
      // Counts frames in a row; a push, a sprint, a gap or a right step sets it back to 0.
      last.wrong = wrong && last.thrown != frame && unseen == 1 ? last.wrong + 1 : 0;
      // Equal and not greater, so that a soldier who goes on like this is reported once and not in
      // each further frame.
      if (last.wrong == 12) wrong_ += Format("  a soldier {0}\n", clip == ":idle" ? "glides" : "runs on the spot");
      if (clip == ":die" && !entities.HasComponent<CDead>(unit)) wrong_ += "  a soldier lies there alive\n";

      // Rounds that were lost move battle armies at once.
      const CArmy* army = entities.Find<CArmy>(entities.Read<CArmyUnit>(unit).Army);
      if (frame < calmFrom_ || !army || army->ArmyType == EArmy::Army) continue;
      // Gone for one to six frames is a blink; a longer absence passes as a real one.
      if (unseen > 1 && unseen < 8) wrong_ += Format("  a soldier of {0} blinks\n", army->Id);
      // A soldier who was pushed or sprinted in the last five frames may still be brought back to
      // his place.
      if (unseen == 1 && step > 0.7f && frame - last.thrown > 5)
        wrong_ += Format("  a soldier of {0} jumps by {1:F1}\n", army->Id, step);
    }
  }
  // Soldiers who don't stand in their places.
  static void Strays(ECS::Entity entity, std::multiset<std::string>& seen) {
    const CArmy* army = MainEntities().Find<CArmy>(entity);
    if (!army) return;
    for (ECS::Entity unit : ArmyHelper::GetArmyUnits(entity)) {
      if (!IsVisible(unit)) continue;
      const auto& soldier = MainEntities().Read<CArmyUnit>(unit);
      const Vec3 place = BattleHelper::GetArmyUnitPos(*army, PositionOf(entity), RotationOf(entity), soldier);
      const Vec3 apart = PositionOf(unit) - place;
      // On the march they may lag behind by 1.5 units; otherwise 0.15 is the limit. Height doesn't
      // count.
      if (std::hypot(apart.x, apart.z) > (army->State == EArmyState::Move ? 1.5f : 0.15f)) seen.insert("stray");
    }
  }
  // Those who are seen of an army, with what they wear, and what they do.
  static void Gather(ECS::Entity entity, std::multiset<std::string>& seen) {
    const auto& entities = MainEntities();
    // What is hidden ends the walk here, so its children don't count either.
    if (entities.HasComponent<ECS::Disabled>(entity) || !IsVisible(entity)) return;
    std::string clip = ClipOf(entity);
    if (clip == ":nfly" || clip == ":attack") clip = ":idle";  // who has just arrived still flies, and monsters growl
    for (const std::string& name : AssetsOf(entity)) seen.insert(name + clip + SizeOf(entity) + ColorOf(entity));
    for (const auto& child : entities.FindBuffer<ECS::ChildEntity>(entity)) Gather(child.Value, seen);
  }
  static std::string ColorOf(ECS::Entity entity) {
    // A colour with the default value is treated like none, as it makes no difference whether the
    // component is there.
    const auto* color = MainEntities().Find<ECS::CColor>(entity);
    const bool isPlain = !color || color->Value == host::Color{};
    return isPlain ? "" : Format("#{0:F1},{1:F1},{2:F1}", color->Value.r, color->Value.g, color->Value.b);
  }
  static std::string SizeOf(ECS::Entity entity) {
    const auto* scale = MainEntities().Find<ECS::Scale>(entity);
    // Sizes within 0.01 of 1 give no text; 1.5 gives x1.50.
    return scale && std::abs(scale->Value - 1) > 0.01f ? Format("x{0:F2}", scale->Value) : "";
  }
  static std::string ClipOf(ECS::Entity entity) {
    const auto* state = MainEntities().Find<ECS::CAnimationState>(entity);
    const bool plays = state && state->AimationClips && state->AnimationIndex >= 0;
    return plays ? ":" + state->AimationClips->Clips[size_t(state->AnimationIndex)].Name.ToString() : "";
  }
  // The names of the assets that an entity holds. Those with a small s at the start, like
  // strike.asset and storm.asset, are left out; Soldier.asset has a capital and stays. A new model
  // in Models must therefore not begin with a small s.
  static std::vector<std::string> AssetsOf(ECS::Entity entity) {
    std::vector<std::string> names;
    for (const auto& held : MainEntities().FindBuffer<ECS::AssetReference>(entity))
      if (auto* asset = ECS::SAssetManage::Inst()->GetAssetById(held.AssetId, false))
        if (std::string name = asset->Request().ResName.ToString(); !name.starts_with("s"))
          names.push_back(name);  // a skill, which its casters keep
    return names;
  }
  static std::multiset<std::string> Assets() {
    std::multiset<std::string> all;
    for (ECS::Entity entity : MainEntities().CreateEntityQuery(ECS::QueryDesc().All<ECS::AssetReference>()).ToEntityArray())
      for (const std::string& name : AssetsOf(entity)) all.insert(name);
    return all;
  }
  // How far it stands from where it should.
  static std::string Apart(int64_t id, const Vec3& place, float tolerance) {
    // Says nothing if there is no entity, or if it stands within the tolerance. Otherwise the
    // distance on the ground, rounded to a tenth, becomes part of the picture.
    ECS::Entity army = ArmyManager::Inst().FindEntity(id);
    if (!army) return "";
    const Vec3 apart = ArmyHelper::GetArmyCenter(army) - place;
    const float distance = std::hypot(apart.x, apart.z);
    return distance < tolerance ? "" : Format(" {0:F1} away", distance);
  }
  static std::string Listed(const std::multiset<std::string>& names) {
    std::string list;
    // upper_bound leads to the next different name, so each is listed once with its number: two
    // Icons and a spark give " 2 Icon 1 spark". Replay cuts sparks out of the text in exactly this
    // form.
    for (auto name = names.begin(); name != names.end(); name = names.upper_bound(*name))
      list += Format(" {0} {1}", names.count(*name), *name);
    return list;
  }

  // A single triangle: 3 points of 3 floats with 4 bytes each make the 36 bytes of the buffer.
  static constexpr const char* kTriangle = R"({"asset": {"version": "2.0"}, "scenes": [{"nodes": [0]}], "nodes": [{"mesh": 0}],
    "meshes": [{"primitives": [{"attributes": {"POSITION": 0}}]}],
    "accessors": [{"bufferView": 0, "componentType": 5126, "count": 3, "type": "VEC3"}], "bufferViews": [{"buffer": 0, "byteLength": 36}],
    "buffers": [{"byteLength": 36, "uri": "data:application/octet-stream;base64,AAAAAAAAAAAAAAAAAAAAAAAAgD8AAAAAAACAPwAAAAAAAACA"}]})";
  // The tables that the client reads, reduced to a few rows that point to each other and to the
  // files in Models. The mecha steel, for instance, has unit 1 and model 1, and is drawn as
  // Soldier.asset. The wolf has a different name in each language, so that a text which isn't
  // renewed after a change of language shows up.
  static constexpr const char* kRows = R"({
    "Lang_English": [{"id": "wolf", "English": "Wolf"}], "Lang_German": [{"id": "wolf", "German": "Wolf!"}],
    "Unit_General": [{"id": 1, "Unit": 10, "PosType": 1, "NewMarch": 1, "NewMarchCount": 1, "MarchModelNum": 3, "BattleModel": 1, "BattleModelNum": 4, "CanBePushed": 1, "MarchModelScale": 1}],
    "Model_Base": [{"id": 1, "ModelScale": 1, "ECSUnitModel": "Soldier.asset", "PursuitMoveSpeed": 2},
                   {"id": 8001, "ECSUnitModel": "Soldier.asset", "ModelScale": 1}],
    "KPMecha_Main": [{"id": "steel", "unitId": 1, "modelId": 1}],
    "KPMecha_Equip": [{"id": "axe", "type": 1, "bigmap_id": 12, "BigMapFakeBattleAnim": "strike.asset"},
                      {"id": "club", "type": 1, "bigmap_id": 13, "BigMapFakeBattleAnim": "strike.asset"}],
    "Monster_Template": [{"id": 99, "Type": 21, "ModelSize": [2, 2], "moveSpeed": 1, "LangMonsterName": "wolf"}],
    "Monster_Deploy": [{"id": 9901, "monsterSolider": {"1": 10}, "monsterSoliderDisplay": {"1": 3}, "BigMapFakeBattleAnim": "strike.asset"},
                       {"id": 101, "monsterSolider": {"8001": 10}, "monsterSoliderDisplay": {"8001": 1}, "BigMapFakeBattleAnim": "strike.asset", "BigMapAttackAnim": "strike.asset"}],
    "Battle_Skill": [{"id": 11, "SkillAction": "strike.asset", "SkillPoseAction": "attack"},
                     {"id": 12, "SkillAction": "storm.asset", "SkillType": 1, "DelayTime": 2, "ExtraEffectGroup": [1]},
                     {"id": 13, "SkillAction": "cheer.asset", "SkillType": 1, "EffectSynchronize": 1, "ExtraEffectGroup": [2]}]})";

  Speakers& speakers_ = Speakers::Inst();
  std::unique_ptr<ECS::World> world_ = std::make_unique<ECS::World>(host::entities::kDefaultWorld);
  const int seed_;
  std::vector<Marcher> marchers_;
  std::array<Marcher, 2> monsters_;
  Held<MapObject> mine_ = Mine(101, kMine, 4), castle_ = Castle(kCastle, -6);
  std::vector<Frame> battles_, late_;
  std::unordered_map<ECS::Entity, Sight> sights_;
  // The frame from which on Watch reports blinks and jumps.
  int calmFrom_ = 0;
  // Targets that are taken away at present; Renew, Around and Picture leave them out.
  std::set<int64_t> gone_;
  std::string wrong_;
  // The battle that is watched and the object that is selected, or 0 for none.
  int64_t watched_ = 0, selected_ = 0;
  // marches_ and fights_ give out ids and only go up. before_ and handles_ are the counts of the
  // empty map at the start of Play.
  int marches_ = 0, fights_ = 0, before_ = 0, handles_ = 0;
};

}  // namespace

int main(int count, char** words) { return PlayHistories<War>(count, words, kLength); }
