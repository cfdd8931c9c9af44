/*
 * Declares the castle, whose data is spread over components for owner, state, bounty, gun and
 * relation. Most accessors only forward to one of these, so a value set here is the value that the
 * loaders write. Some bounty fields, the shield flag and the list of teams live in the castle
 * itself, and Clear resets them. Loading fills the data in and OnRefreshEvent passes the changes
 * on.
 */
#pragma once
#include <vector>

#include "worldmap/objects/components/buildings/MapCastleGunComponent.h"
#include "worldmap/objects/components/buildings/MapCastleIbComponent.h"
#include "worldmap/objects/components/buildings/MapCastleStateComponent.h"
#include "worldmap/objects/components/owner/MapBountyBasicesComponent.h"
#include "worldmap/objects/components/owner/MapObjPlayerInfoComponent.h"
#include "worldmap/objects/constants/MapConst.h"
#include "worldmap/objects/kinds/building/MapBuildBattle.h"

namespace SlgGame {

// Only pointers to it are used here; the source file includes the full type, which its
// dynamic_cast needs.
class MapCastleContent;
class MapTeam;
namespace Message {
class AlncSimpleCastle;
}

// A player's castle on the world map. That of this player enters itself in MyCastle, here and in PlayerBaseDataMain, when its
// record is loaded, and leaves both when it goes back to the pool.
class MapCastle : public MapBuildBattle {
 public:
  // Has to stand above Kind, whose initializer uses it.
  static constexpr float CenterRayCastRadius = 0.7f;
  static constexpr int32_t kIronBloodMap = 4;  // a MapType
  // MapBuild keeps a reference to the kind it is given, so this must live as long as any castle
  // does. A static member does.
  static constexpr KindInfo Kind{.type = eMapObjType::Castle,
                                 .contentFlag = KindInfo::kBuildingFlags,
                                 .clickType = MapConst::ClickType_OtherCastle,
                                 .colliders = true,
                                 .node = {.raycastRadius = CenterRayCastRadius, .overrideRadius = 1.5f},
                                 .states = KindInfo::ModelAt(1, 4)};
  // Doesn't own the castle and is null while none has entered. Handlers called during a load can
  // change it, so test it again after them.
  static MapCastle* MyCastle;

  MapCastle();
  // Needed besides Clear, so that a castle destroyed without it leaves no dangling pointer in
  // either slot.
  ~MapCastle() override { LeaveOwnSlots(); }
  // Null without content, and also if the content is of another type.
  MapCastleContent* Content() const;
  std::string ObjName() const { return "MapCastle_" + std::to_string(id); }

  int64_t PlayerId() const override { return _playerInfoData->PlayerId(); }
  int32_t PlayerServerId() const { return _playerInfoData->PlayerServerId(); }
  const std::string& PlayerName() const { return _playerInfoData->FullName(); }  // after his alliance's short name
  int32_t Level() const override { return _playerInfoData->Level(); }
  int32_t Race() const { return _playerInfoData->Race(); }
  int32_t KingdomTitleId() const { return _playerInfoData->KingdomTitleId(); }
  const std::string& MapConfId() const { return _playerInfoData->MapConfId(); }
  int32_t MapType() const { return _playerInfoData->MapType; }
  host::Color GetColor() const { return _playerInfoData->Color(); }
  // An empty id is ignored.
  const std::string& CastleSkinId() const { return _playerInfoData->CastleSkinId(); }
  // It can't take a skin away, and it stores the id without choosing a model: the row follows at
  // the next load.
  void SetCastleSkinID(std::string_view skinId);
  const std::string& NameBoardId() const { return _playerInfoData->NameBoardId(); }
  void SetNameBoardId(std::string_view boardId);
  int32_t GunLevel() const { return _gunData->GunLevel(); }
  void GunLevel(int32_t level) { _gunData->GunLevel(level); }
  int32_t IronBloodRank() const { return _ibData->Rank(); }
  void IronBloodRank(int32_t rank) { _ibData->Rank(rank); }

  bool IsMyAllianceLeader() const { return _playerInfoData->IsMyAllianceLeader(); }
  // The id is stored as given. Only the load from an alliance's list replaces one below 1 by the
  // player's alliance.
  void SetAllianceId(int64_t allianceId) { _playerInfoData->AllianceInfo->AllianceId(allianceId); }
  void SetTheAllianceFlagData(std::string_view banner) { _playerInfoData->AllianceInfo->AllianceBanner(banner); }
  bool RefreshRelation();  // true where it has changed
  // The player's march that reinforces an ally's castle.
  MapSingle* MineMarchInBuild() const override;
  std::vector<MapTeam*> attackMapObjList;  // its callers keep it
  int64_t TargetToMeObjectId() const;

  // These flags follow the last record that carried a bit state; a record without one leaves them
  // alone.
  bool IsProtect() const { return _stateData->IsProtect; }
  bool IsCrossProtect() const { return _stateData->IsCrossServerProtect; }
  bool AntiScout() const { return _stateData->AntiScout; }
  bool IsSmoke() const { return _stateData->IsSmoke; }
  bool IsFire() const { return _stateData->IsFire; }
  bool IsNucleared() const { return _stateData->IsNucleared; }
  bool IsHacked() const { return _stateData->IsHacked; }
  bool IsLocalFire() const { return _stateData->IsLocalFire; }
  // The one state flag that can be set here without a record.
  void IsLocalFire(bool burns) { _stateData->IsLocalFire = burns; }
  // The server's milliseconds; -1 for none.
  int64_t GetStateEndTime(Message::CastleState state) const { return _stateData->GetStateEndTime(state); }
  // Loading only raises it. Whoever has refreshed the effects has to lower it, or the shield would
  // count as new again.
  bool IsProtectOpenFlag = false;  // the shield has come up since its effects were last refreshed

  // This and the next fields aren't in the bounty component. A new one must be added to Clear by
  // hand.
  bool IsBountyObj = false;
  int32_t BountyType = 0;
  int64_t BountyAllianceHelpId = -1, BountyExpireTime = 0;
  bool BountyIsMy() const;  // or his alliance's
  int64_t BountyId() const { return _bountyBasices->BountyId; }
  void BountyId(int64_t value) { _bountyBasices->BountyId = value; }
  int64_t BountyOwnerPlayerId() const { return _bountyBasices->OwnerId; }
  void BountyOwnerPlayerId(int64_t value) { _bountyBasices->OwnerId = value; }
  const std::string& BountyOwnerPlayerName() const { return _bountyBasices->OwnerName; }
  void BountyOwnerPlayerName(std::string_view value) { _bountyBasices->OwnerName = value; }
  int64_t BountyOwnerAlncId() const { return _bountyBasices->OwnerAlncId; }
  void BountyOwnerAlncId(int64_t value) { _bountyBasices->OwnerAlncId = value; }
  // The amounts and times stay after a castle has stopped being a bounty, so ask IsBountyObj
  // first.
  int64_t BountyCurRes() const { return _bountyBasices->CurRes; }
  void BountyCurRes(int64_t value) { _bountyBasices->CurRes = value; }
  int64_t BountyTotalRes() const { return _bountyBasices->TotalRes; }
  void BountyTotalRes(int64_t value) { _bountyBasices->TotalRes = value; }
  int64_t BountyCreateTime() const { return _bountyBasices->CreateTime; }
  void BountyCreateTime(int64_t value) { _bountyBasices->CreateTime = value; }

  using MapBuildBattle::LoadData;
  // The using line above keeps the base's overload for a battle state visible, which the overloads
  // here would hide. False means that the castle was removed during the load.
  bool LoadData(const Message::MapObject& msg) override;
  // From the list of an alliance's castles; an id below 1 means the player's alliance.
  bool LoadData(const Message::AlncSimpleCastle& entry, int64_t allianceId);
  bool RefreshPosition(const Message::Vector2Msg& pos);  // true while a move waits for the next refresh
  void SetPos(int32_t x, int32_t y);

  // Half the model's width: 1.5 for a width of 3, and 2 while there is no model.
  float BoundRadius() const override { return HalfModelWidth(); }
  void CreateNode() override;
  void Clear() override;
  void OnRefreshEvent(uint64_t& mask) override;
  std::string GetDebugString(bool isDetail) const override;

 protected:
  void ShowBoomEffect(bool show) override;

 private:
  // The castle part may be null; then only the owner, flag and type are read.
  void LoadBounty(const Message::BountyHeadMapObject& head, const Message::MapObjectCastle* castle);
  void LoadCastle(const Message::MapObjectCastle& castle);
  void ChooseModel();
  // The castle part may be null here too, and then the banner isn't passed on.
  void BecomeOwn(const host::Vec3& oldPosition, const Message::MapObjectCastle* castle);
  void LeaveOwnSlots();

  MapObjPlayerInfoComponent* const _playerInfoData;
  MapCastleStateComponent* const _stateData;
  MapBountyBasicesComponent* const _bountyBasices;
  MapCastleGunComponent* const _gunData;
  MapCastleIbComponent* const _ibData;
  // Must stay below _playerInfoData: members are initialized in the order of declaration, and this
  // component is built with that pointer.
  MapObjRelationComponent* const _relationData;
};

}  // namespace SlgGame
