#pragma once
#include "worldmap/objects/cities/banner/AllianceFlagData.h"
#include "worldmap/objects/constants/MapConst.h"
#include "worldmap/objects/kinds/building/MapBuildBattle.h"

namespace SlgGame {

namespace Message {
class BountyHeadMapObject;
class MapObjectBounty;
}  // namespace Message
namespace TableMain {
struct TableMercenary_Camp;
}

// All that a bounty forgets when it leaves the map. The hot-update half writes here too; no change is reported.
struct MapBountyFields {
  enum class EBountyType : int32_t { None, Camp, Sentry, Rescue, Item, Castle, HeroRescue, WorkerRescue };

  EBountyType eBountyType = EBountyType::None;
  int32_t TaskTabId = 0, ModelId = 0, Config = 0, EndTime = 0;
  int64_t BountyId = 0, OwnerPlayerId = 0, TargetId = 0;
  std::string OwnerPlayerName, OwnerPlayerIcon;
  const TableMain::TableMercenary_Camp* cfgMerenaryCamp = nullptr;

  // The castle that it mirrors.
  std::string CastleName, CastleIcon, CastleIconFrame, banner;
  int64_t CastlePower = 0, CastleKillCount = 0;
  int32_t CastleLv = 0;
  int32_t CastleState = 0;    // 1: it is about to vanish
  bool DisAppearing = false;  // and has been seen to
  AllianceFlagData _allianceFlagData;

 protected:
  int32_t bountyType_ = 0, bountyTableId_ = 0, birthTime_ = 0;
  uint32_t _ProBar = 0;
  host::Color color_{1, 1, 1, 1};
};

// The target of a player's bounty task: a camp, a place to dig or to rescue somebody, or the likeness of a castle.
class MapBounty : public MapBuildBattle, public MapBountyFields {
 public:
  static constexpr KindInfo Kind{.type = eMapObjType::Bounty,
                                 .contentFlag = KindInfo::kBuildingFlags,
                                 .clickType = MapConst::ClickType_Bounty,
                                 .modelType = KindInfo::ModelType::AnimationGameObjectWithChangeColor,
                                 .colliders = true,
                                 .node = {.vertexInfogHide = true, .overrideRadius = 1},
                                 .states = KindInfo::ModelAt(1, 2)};

  MapBounty();

  int32_t BountyType() const { return bountyType_; }  // a SlgGame::EBountyType
  void BountyType(int32_t type) { bountyType_ = type; }
  int32_t BountyTableId() const { return bountyTableId_; }
  void BountyTableId(int32_t tableId) { bountyTableId_ = tableId; }
  const host::Color& Color() const { return color_; }  // of the model
  void Color(const host::Color& color) { color_ = color; }
  int32_t BirthTime() const { return birthTime_; }  // the server's, in seconds
  void BirthTime(int32_t time) { birthTime_ = time; }
  int64_t ProBar() const;  // seconds until its treasure is dug up; 0 while nobody digs
  bool BountyIsMy() const;

  int32_t Level() const override { return eBountyType == EBountyType::Castle ? CastleLv : 0; }
  float BoundRadius() const override { return HalfModelWidth(); }
  using MapBuildBattle::LoadData;
  bool LoadData(const Message::MapObject& msg) override;
  void CreateNode() override;
  void OnRemove() override;
  void Clear() override;

 private:
  void LoadHead(const Message::BountyHeadMapObject& head);
  void LoadBounty(const Message::MapObjectBounty& bounty);
  void ChooseModel(int32_t modelId);
  void Forget() { static_cast<MapBountyFields&>(*this) = {}; }
};

}  // namespace SlgGame
