#pragma once
// The player's own marches. The server tells of them wherever they are; they get their nodes at once and never grow stale.
// What happens to them is raised on Facade::Player and Facade::March.
#include <array>
#include <map>
#include <vector>

#include "facade/March.h"
#include "facade/Message.h"
#include "worldmap/objects/player/ZarnDataBaseMain.h"

namespace SlgGame {

class IInsObj;
class MapSingle;
namespace Message {
class MapObject;
}

class PlayerMarchData : public ZarnDataBaseMain {
 public:
  using Marches = std::vector<MapCommonMarch*>;
  using Msg = Facade::Message::Object;
  enum class ERefreshFlag : int32_t { None, AddSpeed };

  static constexpr std::array BattleMarchType{1, 2, 6, 8}, BattleMarchState{1, 3, 4, 5};
  static constexpr std::array InCombatMarchType{1, 2, 3, 6, 8};
  static constexpr std::array InCombatMarchState{4, 5};
  static constexpr float kEscortArrivalTime = 10;

  static PlayerMarchData& Inst();
  // Whether the player would see it unloaded.
  static bool IsEscortInView(const MapCommonMarch* march);

  // By layer: how much farther than they see new marches watch for strongholds.
  std::map<int32_t, float> _nearStrongholdInfoDic;

  void Init() override { Wire(true); }
  void Dispose() override {
    Wire(false);
    _nearStrongholdInfoDic.clear();
  }
  void Clear(int clearMode) override { ClearAllCommonMarch(); }
  void OnEnterBigScene() override;

  // The four lists by purpose hold each march once.
  const std::vector<MapSingle*>& AllArmys() const { return _allArmys; }
  const Marches& CommonMarchs() const { return _commonMarchs; }
  const Marches& BountyMarchs() const { return _bountyMarchs; }
  const Marches& AllianceHelpBountyMarchs() const { return _allianceBountyMarchs; }
  const Marches& AllEscortMarchs() const { return _allEscort; }
  const Marches* GetCommonMarchList() const { return &_commonMarchs; }
  const Marches* GetBountyMarchList() const { return &_bountyMarchs; }
  const Marches* GetAllianceHelpBountyMarchList() const { return &_allianceBountyMarchs; }
  const Marches* GetEscortMarchList() const { return &_allEscort; }
  int32_t AllCount() const { return int32_t(_commonMarchs.size()); }
  int32_t MaxNormalNum() const;
  int32_t GetMapObjTypeCnt(int32_t objType) const;
  bool GetMarchIsInState(EMarchState state) const { return false; }

  MapSingle* Get(int64_t objId) const;
  MapCommonMarch* GetArmy(int64_t objId) const;
  MapSingle* GetBountyMarch(int64_t objId) const;
  // Not one that is on its way home.
  MapCommonMarch* GetArmyByTargetId(int64_t targetObjId) const;
  static int32_t SortInstanceMarch(const IInsObj& a, const IInsObj& b);
  static int32_t ParseObjTypeToSortNum(int32_t objType);

  // Without a map the record waits for one.
  MapSingle* CreateOrUpdateArmyEntity(const Message::MapObject* record, int32_t /*refreshState*/ = 0,
                                      ERefreshFlag flag = ERefreshFlag::None);
  // It takes over one that the registry holds already.
  MapSingle* CreateCommonMarch(int64_t objId, int32_t /*MarchType*/ = 0);
  void Remove(MapSingle* mapSingle);
  void Remove(int64_t objId) { Remove(Get(objId)); }
  void ClearAllCommonMarch();
  void ClearInsArmys() {}
  // For those that go inside something, as long as they still show. One that is hidden takes the level when it comes out.
  void NotifyMyObjsContentLodChanged(int32_t lod);

  void OnSCGetAllMarchInfo(const Msg& message);
  void OnSCHMarchCreateOrUpdate(const Msg& message);
  void OnSCHMarchRemove(const Msg& message);
  void OnSCHMarchAddSpeed(const Msg& message);
  void OnSCHMarchRecallBack(const Msg& message);
  void OnSCHMarchRetreat(const Msg& message);

 private:
  void Wire(bool on);
  Marches& ListOf(int32_t marchType);

  std::vector<MapSingle*> _allArmys;
  Marches _commonMarchs, _bountyMarchs, _allianceBountyMarchs, _allEscort;
  std::vector<Message::Held<Message::MapObject>> _cachedMarchObjInfo;
};

}  // namespace SlgGame
