/*
 * Holds the data of an alliance's resource field and derives from it what is gathered there, with
 * what weight, and how much remains. Messages pass through LoadData, which fills the building
 * component and then picks the model. The currency comes from the building's config row, and the
 * weight is worked out on first use and kept until Clear.
 */
#include "worldmap/objects/kinds/alliance/MapAllianceRes.h"

#include "config/CommonParam.h"
#include "config/IntToStrUtil.h"
#include "config/tables/TableAlliance_Build.h"
#include "engine/core/D.h"
#include "messages/game/map_objects.h"
#include "util/math/MathUtil.h"
#include "worldmap/objects/constants/CommonGameParams.h"
#include "worldmap/objects/constants/MapConst.h"
#include "worldmap/objects/kinds/alliance/MapAllianceResContent.h"

namespace SlgGame {

MapAllianceRes::MapAllianceRes() : AllianceBuilding(Kind, MapConst::SceneResType_Filter_Default_Tree_Grass) {
  _buildingInfoComponent = AddComponent<MapObjAllianceBuildingInfoComponent>();
  _allianceInfoData = AddComponent<MapObjAllianceInfoComponent>();
}

MapAllianceResContent* MapAllianceRes::Content() const { return dynamic_cast<MapAllianceResContent*>(baseContent); }
float MapAllianceRes::RemainRes() const { return AllianceTerritoryMod::Inst().CalcRemainRes(_buildingInfoComponent); }

int32_t MapAllianceRes::CurrencyType() const {
  return AllianceBuildingCfg() ? IntToStrUtil::ConvertToMapResourceType(AllianceBuildingCfg()->Para4) : -1;
}

float MapAllianceRes::ResWeight() const {
  using Params = CommonGameParams;
  // The order must follow the Currency enum, because the type minus Ore is the index.
  static constexpr const char* kWeights[] = {Params::ResOreWeightId, Params::ResFoodWeightId, Params::ResWoodWeightId,
                                             Params::ResCrystalWeightId};
  if (_resWeight > 0) return _resWeight;
  const int32_t type = CurrencyType();
  // Food is 2, so it takes kWeights[1]. Without a config row the type is -1, which falls outside
  // the range and gives a weight of 1, as does a missing parameter.
  return _resWeight = type >= Ore && type <= Crystal ? CommonParam<float>::GetValue(kWeights[type - Ore], 1) : 1;
}

bool MapAllianceRes::LoadData(const Message::MapObject& msg) {
  MapBuild::LoadData(msg);
  if (msg.AllianceBuilding()) {
    LoadBuilding(*msg.AllianceBuilding());
    // The model config is looked up after LoadBuilding, so that it reflects the building data just
    // received.
    TakeModel(ModelMapCfg());
  } else if (msg.BattleState()) {
    VlkGame::D::Error("[MapAllianceRes] id:{0} recv battleState msg !", id);
  }
  return true;
}

void MapAllianceRes::Clear() {
  MapBuild::Clear();
  // Back to the mark for "not yet known", so that an object used again for another field works out
  // its own weight.
  _resWeight = -1;
}

std::string MapAllianceRes::GetDebugString(bool) const {
  return Format("MapAllianceRes id={0} version={1} position={2} buildId={3}", id, version,
                Utils::MathUtil::Vector3ToString(Position()), BuildId());
}

}  // namespace SlgGame
