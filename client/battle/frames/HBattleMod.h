#pragma once
// Shows the battles that the server fights: a frame for each round, live or from a report. It keeps a group of armies for each
// battle, and knows which one the player watches. Others reach it through Facade::HBattle.
//
// HBattleMod.cpp decides which frames show and when a battle goes, _Round applies a frame, _Effects asks for the extra effects of
// skills and buffs, and _Armies files the armies on the map.
#include <map>
#include <span>
#include <unordered_map>

#include "battle/frames/ArmyGroup.h"
#include "battle/frames/BattleCodes.h"
#include "engine/core/MemoryPool.h"
#include "engine/core/VlkModule.h"
#include "facade/Message.h"

namespace SlgGame {

class IFakeObj;
namespace TableMain {
struct TableBattle_ExtraEffect;
}

class HBattleMod : public VlkGame::VlkModule {
 public:
  using Frame = Message::HBattleFrame;
  static HBattleMod& Inst();

  void Start() override;
  void Update() override;
  void Dispose() override;
  void Clear(int mode) override;
  bool NeedUpdate() const override { return true; }
  using VlkModule::Enable;
  bool Enable() const override;  // on the world map

  // From afar a frame only keeps its battle alive. One from the server is not shown off screen.
  void OnSCHRoundFrameMsg(const Facade::Message::Object& msg);
  void ReciveHBattleFrame(const Frame& frame, bool isNet);
  void OnSCHBatHeadInfoMsg(const Facade::Message::Object& msg);
  // Shows the round. The targets of the frame's cannons become army ids.
  void SynArmyInfo(const Frame& frame, bool isNet = false);
  static bool DisShowDamagesNum;  // nor the effects of cannons
  // Degrees, folded so that no battle is seen from behind.
  static int32_t GetDir(int32_t dir);
  EPlaySkillEffectCode DoSkillExtraEffect(const TableMain::TableBattle_Skill* row, MapBattleArmy* army, ArmyGroup* group,
                                          std::span<const int32_t> targetIds);
  void DoBuffExtraEffect(Message::List<Message::HBuff*> buffs, MapBattleArmy* army);

  ArmyGroup* GetGroup(int64_t battleId) const;
  ArmyGroup* FromMarchIdTryGetbattleInfo(int64_t marchId);
  int32_t GetTotalArmyCount() { return int32_t(ArmyGroupDic.size()); }
  bool IsAttackBossInvade(const Frame* frame) const;
  // In seconds; below 0 for the usual one. The first deadline of a battle holds.
  void BattleEndRemoveArmy(int64_t battleId, float wait = -1);
  void RemoveBattleArmy(int64_t battleId);
  void RemoveSelfSequenceBattleInfo();
  void ViewLod3Change(int state, float threshold, bool isInit);
  void StopGiantBattleArmy();
  void HideGiantBattleArmy();

  // While one battle is watched, the frames of all others are dropped.
  void SetBattleWatchID(int64_t id, int64_t PlayerId, int32_t /*joinFrame*/, bool skillInfo, EBattleReportType type);
  void SetBigMapBattleWatchID(int64_t id, int64_t PlayerId);
  void ExitWatchBattle(int64_t battleId);
  void HandleJoinBattle() { refreshJoinBattleInfo = true; }
  ArmyGroup* GetCurrentWatchBattleArmyInfo() const { return InWatch() ? GetGroup(WatchBattleId) : nullptr; }
  int32_t GetCurrentRoundId() { return CurrentDoFrameIndex; }
  EBattleReportType GetBattleReportType() { return eBattleReportType; }

  // The fights that marches stage by themselves. They end when the server opens a real battle at their target.
  void AddFakeBattleInfo(int64_t attackId, int64_t hitedId) { InFakeBattleArmysDic[hitedId].insert(attackId); }
  void RemoveFakeBattleInfo(int64_t attackId, int64_t hitedId);
  int64_t AttackerOf(int64_t targetId) const;  // one of the marches there, or 0
  void ClearFakeBattleArmy(int64_t targetId);

  // The armies of all battles, by their ids on the map.
  MapBattleArmy* UpdateOrCreateObj(int64_t id, const Message::HBattleUnit& unit);
  MapBattleArmy* CreateObj(int64_t id);
  void AddObj(int64_t id, MapBattleArmy* army) { BattleArmyDic[id] = army; }
  MapBattleArmy* GetArmyById(int64_t id) const;
  void RemoveObjById(int64_t id);
  void RemoveAllObj();
  void SetObjPos(int64_t id, const host::Vec3& position, const host::Quat& rotation) {
    SetObjPos(GetArmyById(id), position, rotation);
  }
  void SetObjPos(MapBattleArmy* army, const host::Vec3& position, const host::Quat& rotation);
  void FakeObjToInsObj(IFakeObj* fake, int64_t objId);
  void DebugError(std::string_view) {}

 private:
  struct Round;
  static constexpr int kPooled = 8;
  static constexpr int64_t kNoBattle = -1;

  bool InWatch() const { return WatchBattleId > 0; }
  bool IsWatched(int64_t battleId) const { return InWatch() && battleId == WatchBattleId; }

  HBattleMod() = default;
  void Wire(bool on);
  void OnLangChanged();
  void WatchViewDist();  // again for each map: the last one's watchers went with it
  void RegiestBigBattleEvent() { WireStagedFights(true); }
  void UnRegiestBigBattleEvent() { WireStagedFights(false); }
  void WireStagedFights(bool on);
  void OnStopFrame(int64_t battleId);
  void KeepAlive(ArmyGroup& group);
  void RemoveBattlesBut(int64_t battleId);
  MapBattleArmy* WatchedGiant() const;
  void HideGiantNextFrame();

  // The steps of a round, in their order.
  Round BeginRound(const Frame& frame, bool inPlayback);
  ArmyGroup& AddGroup(const Frame& frame, bool inPlayback);
  void ApplySides(Round& round, const Frame& frame);
  void AddAnchor(ArmyGroup& group);
  int32_t RotationOf(const Frame& frame) const;
  bool TakesPart(Round& round, const Message::HBattleUnit& unit, bool isAtk);
  void Deploy(Round& round, const Message::HBattleUnit& unit, bool isAtk);
  void ApplyUnit(Round& round, const Message::HBattleUnit& unit);
  void LoadUnit(Round& round, MapBattleArmy& army, const Message::HBattleUnit& unit);
  void PlaySkills(ArmyGroup& group, MapBattleArmy& army, const Message::HBattleUnit& unit);
  void PlayCannonCasts(ArmyGroup& group, MapBattleArmy& army, const Message::HBattleUnit& unit);
  void ApplyTowerSkills(Round& round, Message::List<Message::HTowerSkills*> skills);
  void FindNamesAndOwner(ArmyGroup& group, const Frame& frame, bool isNew);
  void RefreshViews(const Round& round);

  Velkin::Common::MemoryPool<std::unique_ptr<ArmyGroup>> armyGroupPool{kPooled};
  Velkin::Common::MemoryPool<std::unique_ptr<MapUIParameter>> mapUIParameterPool{kPooled};
  tsl::ordered_map<int64_t, std::unique_ptr<ArmyGroup>> ArmyGroupDic;
  std::unordered_map<int64_t, MapBattleArmy*> BattleArmyDic;
  std::map<int64_t, std::set<int64_t>> InFakeBattleArmysDic;  // the marches at each target
  std::vector<RemoveItem> removeArmySet;                      // battles
  double refreshInRectBattleGroup = 0;

  int64_t WatchBattleId = 0, BattleOwnerPlayerId = 0;  // the first is below 1 while none is watched
  bool haveTowerSkillInfo = false, refreshJoinBattleInfo = false;
  int32_t CurrentDoFrameIndex = 0;
  EBattleReportType eBattleReportType = EBattleReportType::None;

  static std::optional<std::unordered_map<int32_t, std::vector<const TableMain::TableBattle_ExtraEffect*>>> CacheBuffDataDic;

  // Kept only for their memory.
  std::vector<std::pair<int32_t, int32_t>> tempDoBuffExtraEffect;  // buff and count
  std::vector<int32_t> buffsShown_;
  std::vector<int64_t> idList;     // targets, as armies
  std::vector<int32_t> intIdList;  // targets, as units
};

}  // namespace SlgGame
