/*
 * Takes in battle frames, from the server or from a playback, and settles whether they are
 * dropped, merely keep a battle alive or are shown, and when a battle leaves the map.
 * ReciveHBattleFrame puts a frame through the distance, watch and screen tests, then hands it to
 * SynArmyInfo, and a last frame goes on to OnStopFrame. Removal is mostly put off:
 * BattleEndRemoveArmy queues an id in removeArmySet, and Update later takes it to
 * RemoveBattleArmy. WatchBattleId and eBattleReportType steer these choices. Start attaches the
 * handlers that feed all this, and Dispose detaches them before it empties the battles.
 */
#include "battle/frames/HBattleMod.h"

#include "army/StrategyCenter.h"
#include "battle/FightConst.h"
#include "battle/frames/HBattleSkillEffect.h"
#include "config/tables/TableMonster_Template.h"
#include "ecs/world/Math.h"
#include "engine/core/ClearMode.h"
#include "engine/core/D.h"
#include "engine/core/TimerMod.h"
#include "engine/core/facade/Common.h"
#include "facade/Battle.h"
#include "facade/BigScene.h"
#include "facade/Localize.h"
#include "facade/Wiring.h"
#include "game/GameState.h"
#include "host/base/Clock.h"
#include "host/base/Text.h"
#include "host/draw/Camera.h"
#include "messages/game/MsgDef.h"
#include "messages/game/basics.h"
#include "render/camera/CameraMgr.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/heads/popups/BattleUIMod.h"
#include "worldmap/objects/kinds/army/MapBattleArmy.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"
#include "worldmap/scene/BigSceneUtils.h"
#include "worldmap/scene/systems/ViewDistWatcher.h"

using Velkin::BigSceneFx::BigSceneUtils;
using Velkin::BigSceneFx::ViewDistWatcher;
using VlkGame::D;

namespace SlgGame {

namespace {
using Battle = Facade::HBattle;
using Reports = Facade::BattleReportAOT;
using Message::MsgDef;
using External = VlkGame::Facade::Common::External;
constexpr float kSkillsStopAt = 50;                          // a view distance
constexpr float kSilence = 4, kScanGap = 5, kUsualWait = 1;  // seconds
constexpr int32_t kInvadingBoss = 21;

// Where nobody says whether a report plays, it counts as playing.
bool IsLive() { return Reports::IsInPlayReport && !Reports::IsInPlayReport(); }

// One without a place goes on, to be refused by name. An edge of the field is enough to be seen: soldiers fight there.
bool IsOffScreen(const Message::HBattleFrame& frame) {
  const auto* at = frame.BatPos();
  // With no camera at all, a frame that has a place counts as off screen.
  const host::Camera* own = CameraMgr::Inst().CurrentMainCamera();
  const host::Camera* camera = own ? own : host::Camera::Main();
  const float reach = FightConst::BattleFieldLength * FightConst::BattleFieldMappingScale;
  return at && !(camera && ECS::Math::InFrustum(ECS::Math::CalcFrustumPlanes(*camera),
                                                BigSceneUtils::MsgMapPosToClientPosV3(at->X(), at->Y(), true), reach));
}

double Now() { return host::Clock::RealTime(); }
}  // namespace

// Made on the first call and never deleted, so no destructor runs at exit.
HBattleMod& HBattleMod::Inst() {
  static auto* inst = new HBattleMod;
  return *inst;
}

bool HBattleMod::Enable() const { return GameState::HomeState() == EHomeState::OutHome; }

void HBattleMod::Start() {
  UpdateInterval(0.5f);
  // Zero lets the first Update scan without waiting out a gap, once the clock is past 5.
  refreshInRectBattleGroup = 0;
  Wire(true);
  WatchViewDist();
  RegiestBigBattleEvent();
}

// The handlers go first, so no frame can add a battle while Clear takes them away, and what the
// teardown sets off can't come back in through the facade.
void HBattleMod::Dispose() {
  Wire(false);
  ViewDistWatcher::Inst().UnRegisterEventHandler(kSkillsStopAt, {this, &HBattleMod::ViewLod3Change});
  UnRegiestBigBattleEvent();
  Clear(ClearMode::ForLogin);
  CacheBuffDataDic.reset();  // a restart reads the tables anew
}

// Another world has other battles, and the player watches none yet. After a reconnect they go on with their next frames.
void HBattleMod::Clear(int mode) {
  if (mode == ClearMode::ForReconnect) return;
  // kNoBattle is negative, and SynArmyInfo refuses frames with such an id, so this spares no
  // battle.
  RemoveBattlesBut(kNoBattle);
  // AddObj and CreateObj can register an army that belongs to no group, so the registry is swept
  // once the groups are gone.
  RemoveAllObj();
  removeArmySet.clear();
  InFakeBattleArmysDic.clear();
  SetBattleWatchID(0, 0, 0, false, EBattleReportType::None);
  refreshJoinBattleInfo = false;
  CurrentDoFrameIndex = 0;
}

// Runs at Start and again whenever the big scene has loaded. Taking the handler off first keeps a
// second run from registering it twice.
void HBattleMod::WatchViewDist() {
  auto& watcher = ViewDistWatcher::Inst();
  watcher.UnRegisterEventHandler(kSkillsStopAt, {this, &HBattleMod::ViewLod3Change});
  watcher.RegisterEventHandler(kSkillsStopAt, {this, &HBattleMod::ViewLod3Change}, false);
}

// One list serves both Start and Dispose, so whatever is attached here is also detached. A new
// handler needs a single line.
void HBattleMod::Wire(bool on) {
  const Wiring wire{on};
  wire(Velkin::BigSceneFx::Facade::Common::OnBigSceneLoaded, {this, &HBattleMod::WatchViewDist});
  wire(Facade::Localize::OnLangChanged, {this, &HBattleMod::OnLangChanged});
  wire(Battle::HandleHBattleFrame, {this, &HBattleMod::ReciveHBattleFrame});
  wire(Battle::HandleJoinBattle, {this, &HBattleMod::HandleJoinBattle});
  wire(Battle::SetBattleWatchID, {this, &HBattleMod::SetBattleWatchID});
  wire(Battle::SetBigMapBattleWatchID, {this, &HBattleMod::SetBigMapBattleWatchID});
  wire(Battle::ExitWatchBattle, {this, &HBattleMod::ExitWatchBattle});
  wire(Battle::RemoveBattleArmys, {this, &HBattleMod::RemoveBattleArmy});
  wire(Battle::GetCurrentWatchBattleArmyInfo, {this, &HBattleMod::GetCurrentWatchBattleArmyInfo});
  wire(Battle::FromMarchIdTryGetbattleInfo, {this, &HBattleMod::FromMarchIdTryGetbattleInfo});
  wire(Battle::GetCurrentRoundId, {this, &HBattleMod::GetCurrentRoundId});
  wire(Battle::RemoveSelfSequenceBattleInfo, {this, &HBattleMod::RemoveSelfSequenceBattleInfo});
  wire(Battle::GetTotalArmyCount, {this, &HBattleMod::GetTotalArmyCount});
  wire(Battle::GetBattleReportType, {this, &HBattleMod::GetBattleReportType});
  wire(MsgDef::SCHRoundFrameMsg, {this, &HBattleMod::OnSCHRoundFrameMsg});
  wire(MsgDef::SCHBatHeadInfoMsg, {this, &HBattleMod::OnSCHBatHeadInfoMsg});
}

void HBattleMod::OnLangChanged() {
  for (const auto& [id, group] : ArmyGroupDic) group->FindNames();
}

void HBattleMod::OnSCHRoundFrameMsg(const Facade::Message::Object& message) {
  const auto* msg = MessageAs<Message::SCHRoundFrameMsg>(message);
  if (!msg || !MapModMain::Inst().IsLoaded || msg->ServerId() != PlayerBaseDataMain::Inst().CurrentServerID()) return;
  if (msg->BatFrame()) ReciveHBattleFrame(*msg->BatFrame(), true);
  else D::Error("[HBattleMod] SCHRoundFrameMsg has no batFrame");
}

// From afar, SynArmyInfo isn't reached and no group is made; a battle that already has one just
// gets its time renewed.
void HBattleMod::ReciveHBattleFrame(const Frame& frame, bool isNet) {
  const int64_t battleId = frame.Battleid();
  if (MapModMain::Inst().IsSeenFromAfar()) {
    if (ArmyGroup* group = GetGroup(battleId)) KeepAlive(*group);
    if (frame.Stop() && IsLive()) BattleEndRemoveArmy(battleId);
    if (frame.Stop() && IsWatched(battleId)) OnStopFrame(battleId);  // the watch is over wherever the camera is
    return;
  }
  // This comes before anything renews the time of the other battle, and it drops last frames too.
  // Such a battle therefore leaves through the silence scan in Update.
  if (InWatch() && !IsWatched(battleId)) return;
  // A server frame off screen isn't applied, so it doesn't renew the battle's time either: one
  // that the camera has left goes by silence unless it is watched. Its last frame still reaches
  // OnStopFrame.
  if (!isNet || !IsOffScreen(frame)) SynArmyInfo(frame, isNet);
  if (frame.Stop()) OnStopFrame(battleId);
}

// A battle that was to go because nothing was heard of it stays. One that goes because it is over was heard of just before.
void HBattleMod::KeepAlive(ArmyGroup& group) {
  const double now = Now();
  // Must be read before the next line overwrites the time. If the last frame came at 100 and a
  // scan queued the battle at 105, a frame at 105.5 finds 5.5 seconds of silence and takes it off
  // the queue. If a last frame queued it at 100, another at 100.5 finds half a second and leaves
  // the removal standing.
  const bool wasSilent = now - group.FetchLastMsgTime > kSilence;
  group.FetchLastMsgTime = host::Clock::Coarse(now);
  if (wasSilent) std::erase(removeArmySet, RemoveItem{.RemoveId = group.BattleId});
}

void HBattleMod::OnStopFrame(int64_t battleId) {
  const ArmyGroup* group = GetGroup(battleId);
  // The player's own sequence battle outlives its last frame. It goes through
  // RemoveSelfSequenceBattleInfo, or by silence if no more frames come.
  const bool goesOn = group && group->BattleType == EBattleType::Sequence && group->IsSelfSequenceAttack;
  // A watched battle keeps its armies on show after the end, until ExitWatchBattle removes them or
  // the watch moves on and silence does.
  if (!IsWatched(battleId) && !goesOn) BattleEndRemoveArmy(battleId);

  // In a playback the report type picks whom to tell and stays set. For a live battle it is reset,
  // and word goes out only if something is being watched.
  if (!IsLive()) {
    switch (eBattleReportType) {
      case EBattleReportType::MailReport: return Battle::OnMailBattleWatchEnd();
      case EBattleReportType::MechaPvp: return Battle::OnBigMapBattleWatchEnd(int32_t(EBattleReportType::MechaPvp));
      case EBattleReportType::FamousCity: return Battle::OnBountyFamousBattleWatchEnd();
      case EBattleReportType::EscortPlunder: return Battle::OnEscortPlunderBattleWatchEnd();
      default: return;
    }
  }
  // First forgotten, then told: the page may turn to another one.
  if (InWatch()) Battle::OnBigMapBattleWatchEnd(int32_t(std::exchange(eBattleReportType, EBattleReportType::None)));
}

void HBattleMod::OnSCHBatHeadInfoMsg(const Facade::Message::Object& message) {
  auto* msg = MessageAs<Message::SCHBatHeadInfoMsg>(message);
  ArmyGroup* group = msg ? GetGroup(msg->Battleid()) : nullptr;
  if (!group) return;
  group->BatHeadInfoMsg = msg;
  const auto& player = PlayerBaseDataMain::Inst();
  // For a player in an alliance, a filled alliance list decides alone: with alliance 7 and a list
  // of 3 and 9 the marches stay hidden, whatever the player list says. Otherwise the player list
  // decides, but whoever fights in the battle sees them in any case. If both lists are empty, a
  // player who isn't fighting keeps the earlier setting.
  if (player.AllianceId > 0 && !msg->AlncsList().empty()) {
    group->ShowMarchInfo = std::ranges::count(msg->AlncsList(), player.AllianceId) > 0;
    return;
  }
  if (!msg->PlayerIdsList().empty()) group->ShowMarchInfo = std::ranges::count(msg->PlayerIdsList(), player.PlayerId) > 0;
  if (HasPlayer(group->AtkArmyPlayerInfo, player.PlayerId) || HasPlayer(group->DefArmyPlayerInfo, player.PlayerId))
    group->ShowMarchInfo = true;
}

// The group sits behind a unique_ptr, so the pointer outlasts insertions into the dictionary. It
// must not be kept past RemoveBattleArmy, which clears the group and hands it to the pool for
// another battle.
ArmyGroup* HBattleMod::GetGroup(int64_t battleId) const {
  auto found = ArmyGroupDic.find(battleId);
  return found == ArmyGroupDic.end() ? nullptr : found->second.get();
}

ArmyGroup* HBattleMod::FromMarchIdTryGetbattleInfo(int64_t marchId) {
  auto isMarch = [&](auto* obj) { return obj->ObjId() == marchId; };
  for (const auto& [id, group] : ArmyGroupDic)
    if (std::ranges::any_of(group->AtkArmyMapObjInfo, isMarch) || std::ranges::any_of(group->DefArmyMapObjInfo, isMarch))
      return group.get();
  return nullptr;
}

// Looks for a monster on the defending side, in the first round only. The army's name is read as a
// row id of the monster table, so a name that is no number simply doesn't match.
bool HBattleMod::IsAttackBossInvade(const Frame* frame) const {
  return frame && frame->RounId() == 1 && std::ranges::any_of(frame->ArmysList(), [](auto* side) {
           const auto id = host::ParseNumber<int32_t>(side->ArmyName());
           if (side->ArmyType() != Message::A_MONSTER || side->Atk() != 1 || !id) return false;
           auto* monster = TableMain::TableMonster_Template::Get(*id);
           return monster && monster->Type == kInvadingBoss;
         });
}

// A battle already queued keeps its entry, so a later call can't push its removal back. Even a
// wait of 0 goes through the queue: the battle goes in an Update, not inside the caller.
void HBattleMod::BattleEndRemoveArmy(int64_t battleId, float wait) {
  const RemoveItem item{.WaitTime = wait >= 0 ? wait : kUsualWait, .Time = host::Clock::Coarse(Now()), .RemoveId = battleId};
  if (!std::ranges::count(removeArmySet, item)) removeArmySet.push_back(item);
}

void HBattleMod::Update() {
  const double now = Now();
  // By index: freeing a widget calls the hot-update half.
  for (size_t i = 0; i < removeArmySet.size();) {
    // A copy, since RemoveBattleArmy changes the vector. It erases this entry before anything
    // else, which is why the index moves on only in the other branch.
    const RemoveItem item = removeArmySet[i];
    if (now - item.Time > item.WaitTime) RemoveBattleArmy(item.RemoveId);
    else ++i;
  }
  if (now - refreshInRectBattleGroup <= kScanGap) return;
  refreshInRectBattleGroup = now;
  // This only queues. Removing a battle right here would change the dictionary under the loop.
  for (const auto& [id, group] : ArmyGroupDic)
    if (now - group->FetchLastMsgTime > kSilence && !IsWatched(id)) BattleEndRemoveArmy(id);
}

void HBattleMod::RemoveBattleArmy(int64_t battleId) {
  std::erase(removeArmySet, RemoveItem{.RemoveId = battleId});  // the next of that id isn't meant
  auto found = ArmyGroupDic.find(battleId);
  if (found == ArmyGroupDic.end()) return;
  // SynArmyInfo is still working on this group, so it is only marked. SynArmyInfo calls here again
  // once the round is done and InRound is lowered.
  if (found->second->InRound) {
    found->second->EndsWithRound = true;
    return;
  }
  // Taken out of the dictionary before the teardown, so that a call coming back in the middle of
  // it finds no battle under this id.
  std::unique_ptr<ArmyGroup> group = std::move(found.value());
  ArmyGroupDic.erase(found);
  for (const auto& [unitId, army] : group->GetAllArmys()) {
    const int64_t id = group->GenerateArmyID(unitId, false);
    // An army whose id has changed no longer belongs to this battle, and its charge is left alone.
    // The skill must stop before the army is removed.
    if (army->id == id && army->IsCannon() && army->CannonState() == ECannonState::Charge) StrategyCenter::StopSkill(army);
    RemoveObjById(id);
  }
  // What its last blows have yet to tell would come up over empty ground. A report may play again there, without their effects.
  BattleUIMod::Inst().DropWaiting(group->GenerateArmyID(0, false), group->GenerateArmyID(ArmyGroup::kArmiesPerBattle, false));
  // Only groups from a playback lack a Parameter, since AddAnchor is skipped for them.
  if (!group->Parameter) HBattleSkillEffect::Inst().EndSkillEffects(battleId);
  group->Clear();
  if (auto anchor = std::move(group->Parameter)) {
    // Held on its own because the anchor is moved into the pool. If the pool doesn't take it, the
    // object in the scene is destroyed here; otherwise it stays with the anchor for AddAnchor to
    // use again.
    const Ref<host::GameObject> place = anchor->MainGo;
    if (!mapUIParameterPool.Free(std::move(anchor)) && place) host::Destroy(place.get());
  }
  armyGroupPool.Free(std::move(group));
}

// The ids are gathered first, because each removal changes the dictionary.
void HBattleMod::RemoveBattlesBut(int64_t battleId) {
  std::vector<int64_t> removeList;
  for (const auto& [other, group] : ArmyGroupDic)
    if (other != battleId) removeList.push_back(other);
  for (int64_t other : removeList) RemoveBattleArmy(other);
}

void HBattleMod::RemoveSelfSequenceBattleInfo() {
  auto own = std::ranges::find_if(ArmyGroupDic, [](const auto& entry) { return entry.second->IsSelfSequenceAttack; });
  if (own != ArmyGroupDic.end()) BattleEndRemoveArmy(own->first, 0);
}

void HBattleMod::ViewLod3Change(int state, float, bool) {
  if (state != 1) return;  // the camera comes closer
  for (const auto& [id, group] : ArmyGroupDic)
    for (const auto* side : {&group->AtkArmys(), &group->DefArmys()})
      for (MapBattleArmy* army : *side)
        if (army->AliveCount() > 0) StrategyCenter::StopSkill(army);
}

// Searches the attackers alone and gives the first cannon among them, or null if there is none or
// no battle is watched.
MapBattleArmy* HBattleMod::WatchedGiant() const {
  const ArmyGroup* group = GetCurrentWatchBattleArmyInfo();
  if (!group) return nullptr;
  auto cannon = std::ranges::find_if(group->AtkArmys(), &MapBattleArmy::IsCannon);
  return cannon == group->AtkArmys().end() ? nullptr : *cannon;
}

// First of three steps, set off by a timer after the last round. This one ends the charge and
// orders the giant hidden, the next lets a frame pass, and HideGiantBattleArmy removes it. Each
// step that touches the giant looks it up anew, as it may be gone by then.
void HBattleMod::StopGiantBattleArmy() {
  MapBattleArmy* giant = WatchedGiant();
  if (!giant) return;
  if (giant->CannonState() == ECannonState::Charge) StrategyCenter::StopSkill(giant);
  StrategyCenter::MarchCannonHide(giant);
  External::NextFrameExecute += {this, &HBattleMod::HideGiantNextFrame};
}

// Those commands run in this frame.
void HBattleMod::HideGiantNextFrame() { External::NextFrameExecute += {this, &HBattleMod::HideGiantBattleArmy}; }

void HBattleMod::HideGiantBattleArmy() {
  const MapBattleArmy* giant = WatchedGiant();
  if (!giant) return;
  const int64_t id = giant->id;
  // The group is there, or WatchedGiant would have found nothing. The army leaves it before being
  // removed, so the group keeps no pointer to it.
  ArmyGroup& group = *GetGroup(WatchBattleId);
  group.RemoveArmy(group.UnitIdOf(id));
  RemoveObjById(id);
}

void HBattleMod::SetBattleWatchID(int64_t id, int64_t PlayerId, int32_t, bool skillInfo, EBattleReportType type) {
  // The leave-taking of the last one's giant: the same battle may begin anew, and keeps its own.
  for (auto step : {&HBattleMod::StopGiantBattleArmy, &HBattleMod::HideGiantNextFrame, &HBattleMod::HideGiantBattleArmy})
    VlkGame::TimerMod::RemoveTimeaction({this, step});
  WatchBattleId = id;
  BattleOwnerPlayerId = PlayerId;
  haveTowerSkillInfo = skillInfo;
  eBattleReportType = type;
}

void HBattleMod::SetBigMapBattleWatchID(int64_t id, int64_t PlayerId) {
  SetBattleWatchID(id, PlayerId, 0, false, EBattleReportType::BigMapWatch);
  // Frames of the other battles are dropped from now on, so they go at once and don't stand frozen
  // until the silence scan.
  RemoveBattlesBut(id);
}

void HBattleMod::ExitWatchBattle(int64_t battleId) {
  RemoveBattleArmy(battleId);
  haveTowerSkillInfo = false;
  WatchBattleId = kNoBattle;
}

}  // namespace SlgGame
