/*
 * Describes an army that the server leads and answers what others ask about it. Much of the state
 * lives in components, and the methods here forward to them; the class itself adds type, size,
 * relation and the public fields for boss invasions and staged fights. Records enter through
 * LoadData, where the template settles the type, and the type then decides whether it may move or
 * wear a skin. OnRefreshEvent keeps the relation current after a change of state. OnRemove ends
 * its stay on the map, and Clear sets the fields back to their first values.
 */
#pragma once
#include "config/RowKinds.h"
#include "messages/game/map_sync.h"
#include "worldmap/objects/components/moving/MapMonsterBasicesComponent.h"
#include "worldmap/objects/components/owner/MapBountyBasicesComponent.h"
#include "worldmap/objects/components/troops/MapObjBattleMarchInfoComponent.h"
#include "worldmap/objects/constants/MapConst.h"
#include "worldmap/objects/display/KindInfo.h"
#include "worldmap/objects/kinds/building/IMapBattleMarch.h"
#include "worldmap/objects/kinds/moving/MapTeam.h"

namespace SlgGame {

class MapMonsterContent;

enum class EBossInvadeLineType : int32_t { None, Red, White };

// An army that the server leads. Its template row says what it is, its deploy row how strong. Its status is one
// Message::MonsterState, where other armies have a set of bits.
class MapMonster : public MapTeam, public IMapBattleMarch {
 public:
  static constexpr KindInfo Kind{.type = eMapObjType::Monster,
                                 .contentFlag = ContentFlags::FocusMoveCityCollider | ContentFlags::FocusLod |
                                                ContentFlags::MonsterAI | ContentFlags::FocusAllianceBuildingCollider,
                                 .clickType = MapConst::ClickType_Monster,
                                 .layer = 14,
                                 .colliders = true,
                                 .node = {.viewLodMask = 62, .tag = 256},
                                 .states = KindInfo::ModelAt(2, 2)};

  MapMonster();
  eMapObjType ObjType() const override { return Kind.type; }
  MapMonsterContent* Content() const;

  const TableMain::TableMonster_Template* MonsterTemplateCfg() const { return _basicesData->MonsterTemplateCfg(); }
  const TableMain::TableMonster_Deploy* MonsterDeployCfg() const { return _basicesData->MonsterDeployCfg(); }
  int32_t MonsterDeployId() const { return _basicesData->MonsterDeployId(); }
  eMonsterType MonsterType() const { return type_; }
  // True if the type is one of those given, and false for an empty list. Numbers are not accepted,
  // so a raw id from a table must be cast first.
  bool Is(std::same_as<eMonsterType> auto... types) const { return ((type_ == types) || ...); }
  // LoadData also asks this before it takes a route.
  bool CanMove() const {
    return Is(eMonsterType::Type_BountyCity, eMonsterType::Type_BossInvade, eMonsterType::Type_BossInvadeOnlyShow);
  }
  // Shifts the type by 7 and wraps at 32 bits: type 3 gives bit 10, type 25 gives bit 0. Types
  // that lie 32 apart would share a flag.
  uint32_t GetAddFlags() const { return 1u << (uint32_t(type_) + 7) % 32; }  // a content flag for each type
  std::string_view MonsterName() const { return _basicesData->Name(); }      // the key of its text
  std::string Icon() const;
  int32_t MonsterRecommendPower() const;
  int32_t Level() const override { return _basicesData->Level; }
  void FollowCastle();  // the player's, which has grown
  int32_t ModelWidth() const override { return width_; }
  int32_t ModelHeight() const override { return height_; }
  // Half the width in tiles of the row, so 3 gives 1.5. The cast comes first, as whole numbers
  // would give 1.
  float BoundRadius() const override { return float(width_) / 2; }
  // False where it looks so already.
  bool ChangeSkin(bool changeOrRevert);
  // LoadTemplate and ChangeSkin keep this in step with the rows. Setting it by hand would make
  // ChangeSkin believe that the work is done.
  bool InChangeSkin = false;
  // Skins come and go also while it is out of sight.
  void FollowSkin();

  bool LogicVisible() const override { return true; }
  bool IsBirth() const;  // within a second of it
  int32_t DieTime() const { return _basicesData->DieTime; }
  void DieTime(int32_t time) { _basicesData->DieTime = time; }
  // Since a status is one value, several are tested with several calls, as IsMoving does, and not
  // with one joined mask.
  bool IsState(int64_t status) const override { return _marchStateData->IsState(status, true); }
  bool IsLastSyncState(int64_t status) const override { return _marchStateData->IsLastSyncState(status, true); }
  bool IsInDeath() const override { return IsState(Message::MonsterStat_Dead); }
  bool IsMoving() const override;
  bool IsFighting() const override;
  bool IsInClientCulFightState() const override;
  // Comes from another component than the march status that IsState reads. A record may set one
  // without the other.
  Message::EHMonsterState MonsterState() const { return _basicesData->MonsterState(); }
  Message::EHMonsterState LastMonsterState() const { return _basicesData->LastMonsterState; }
  void ClearRoutePosList() { _routePathData->ClearRoutePosList(); }
  int64_t TargetId() const { return _targetData->ObjId(); }
  void SetTargetId(int64_t targetId) { _targetData->ObjId(targetId); }
  void PlayMarchSkill() {}

  // The count of the battle state, which starts from the soldiers of the deploy row where no other
  // is known. The two below are what the server wants shown, and may differ from it.
  int32_t HP() const override { return _battleStateData->HP(); }
  int32_t BasicesDataHp() const { return _basicesData->Hp(); }
  int32_t BasicesDataMaxHp() const { return _basicesData->MaxHp(); }
  // 30 of 120 gives 0.25. Before a maximum is known it is 0, which also avoids the division.
  float HPProgress() const { return BasicesDataMaxHp() ? float(BasicesDataHp()) / float(BasicesDataMaxHp()) : 0; }
  int32_t AtkCount() const override { return _battleMarchData->AtkCount(); }
  int32_t DefCount() const override { return _battleMarchData->DefCount(); }
  bool InBattle() const override { return _battleMarchData->InBattle(); }
  int32_t GoingAtkCount() const { return _battleMarchData->GoingAtkCount(); }
  bool IsExpandBattle() const { return _battleMarchData->ExpandBattle(); }
  // Then the battle's armies stand in its place.
  bool IsOnBattleGround() const { return MonsterState() == Message::EMGS_Battle && IsExpandBattle(); }

  // An enemy while it fights the player or his alliance.
  bool IsMy() const override { return false; }
  bool IsMyAlliance() const override { return false; }
  // Not worked out on the call: it is as OnRefreshEvent left it at the last change of state.
  eRelationType RelationType() const override { return _relationType; }
  host::Color RelationColor() const override;

  // Whose it is.
  const Message::DOwnerPlayerData* OwnerPlayerData() const { return _basicesData->OwnerPlayerData.get(); }
  // Null forgets the owner. The stored copy is replaced, so a pointer got from the getter must not
  // be kept across this call.
  void OwnerPlayerData(const Message::DOwnerPlayerData* owner);  // keeps a copy
  // Gives write access even through a const monster, since just the pointer to the component is
  // const. Nobody is told of such a write.
  GVEData& GveData() const { return _basicesData->GveData; }
  FamouseCityMonsterData& FCMonsterData() const { return _basicesData->FCMonsterData; }
  SlgGame::WormP2MonsterData& WormP2MonsterData() const { return _basicesData->WormP2MonsterData; }
  int32_t IntelligenceId() const { return _basicesData->IntelligenceId(); }
  // Anything below 0 becomes 0, which CheckIsIntelligenceTarget reads as no task.
  void SetIntelligenceDef(int32_t taskId) { _basicesData->SetIntelligenceDef(std::max(taskId, 0)); }
  // Not const, because it looks a missing task up and stores what it finds.
  bool CheckIsIntelligenceTarget();

  bool BountyIsMy() const;
  int64_t BountyId() const { return _bountyBasices->BountyId; }
  void BountyId(int64_t value) { _bountyBasices->BountyId = value; }
  int64_t BountyOwnerPlayerId() const { return _bountyBasices->OwnerId; }
  void BountyOwnerPlayerId(int64_t value) { _bountyBasices->OwnerId = value; }
  const std::string& BountyOwnerPlayerName() const { return _bountyBasices->OwnerName; }
  void BountyOwnerPlayerName(std::string_view value) { _bountyBasices->OwnerName = value; }
  int64_t BountyOwnerAlliance() const { return _bountyBasices->OwnerAlncId; }
  void BountyOwnerAlliance(int64_t value) { _bountyBasices->OwnerAlncId = value; }
  int64_t BountyTargetId() const { return _bountyBasices->BountyTargetId; }
  void BountyTargetId(int64_t value) { _bountyBasices->BountyTargetId = value; }
  int32_t BountyType() const { return _bountyBasices->BountyType; }
  void BountyType(int32_t value) { _bountyBasices->BountyType = value; }
  int32_t BountyTabId() const { return _bountyBasices->BountyTabId; }
  void BountyTabId(int32_t value) { _bountyBasices->BountyTabId = value; }

  // The hot-update half sets these.
  int32_t BossInvadeType = 0, BossInvadeState = 0;
  int64_t BossInvadeReachTime = 0;  // the server's seconds
  bool BossInvadeRallyState = false;
  EBossInvadeLineType BossInvadeShowLine = EBossInvadeLineType::None;
  // Seconds left for an invading boss, which is where BossInvadeType is 1 or more; for others the
  // base answers.
  float ProgressReachTime() const override;

  // A fight that only this client shows: the server has removed the monster, and it dies when that is over.
  bool InFakeBattleDead = false, InFakeWatchMecha = false, InPlayFlySorce = false;
  Message::SyncMapObjReasonType InFakeBattleDeadType = Message::eSMORT_None;
  void SetFakeBattleDeadInfo(float time, Message::SyncMapObjReasonType deadType);  // below 0: at once
  double FoughtUntil = -std::numeric_limits<double>::infinity();                   // the last such fight, in real time
  float TimeToFall() const;                                                        // for who is killed now
  void DeadPlayAndRemove();
  void StopWatchingMecha() { InFakeWatchMecha = false; }
  void PlayCityKeeperAddScore();

  bool LoadData(const Message::MapObject& record) override;
  // False if the template has no row. The declarations here would hide the base's overloads for
  // battle state, route and debug parts, so the line below brings them back.
  bool LoadData(const Message::MapObjectMonster& m);
  using MapTeam::LoadData;
  // Changes nothing where the record has no head, and answers true in either case.
  bool LoadDataBattleMarch(const Message::MapObject& record);
  void OnRefreshEvent(uint64_t& mask) override;
  void CreateNode() override { Kind.CreateNode(*this); }
  // The base goes on with the removal just where the kind agrees.
  void RemoveNode(bool destroyed) override;
  void OnRemove() override;
  void Clear() override;
  std::string GetDebugString(bool isDetail) const override;

 private:
  // Must run before anything that asks for the type or the size. False leaves the old type and
  // size in place, though the new id is stored by then.
  bool LoadTemplate(int32_t templateId);
  void LoadShownHp(const Message::DMonsterHP& shown);
  // Picks the deploy row and, where that succeeds, puts the skin on it and sets up the soldiers.
  void Deploy();
  // Does nothing without a deploy row. It needs the size of the template, so it comes after
  // LoadTemplate.
  void SetUpSoldiers();
  void Remove();

  // These three are added in the constructor and the pointers never change, so the methods use
  // them without a check.
  MapMonsterBasicesComponent* const _basicesData;
  MapObjBattleMarchInfoComponent* const _battleMarchData;
  MapBountyBasicesComponent* const _bountyBasices;
  // Written from the template's row, and None again after Clear.
  eMonsterType type_ = eMonsterType::None;
  eRelationType _relationType = eRelationType::Other;
  // One by one until a template tells the size, so the radius is never 0 before that.
  int32_t width_ = 1, height_ = 1;
};

}  // namespace SlgGame
