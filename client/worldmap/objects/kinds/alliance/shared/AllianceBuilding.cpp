/*
 * Loads alliance buildings from their messages, answers questions from their config rows and keeps
 * scenery clear around their nodes. A territory building runs the base load first, then feeds its
 * own part of the message to the alliance and building components. Only after that does it take
 * its model and call OnBuildingLoaded, because the rows are read through the component just
 * loaded.
 */
#include "worldmap/objects/kinds/alliance/shared/AllianceBuilding.h"

#include "config/tables/TableAlliance_Build.h"
#include "config/tables/TableAlliance_Build_Show.h"
#include "engine/core/D.h"
#include "host/base/Type.h"
#include "messages/game/map_objects.h"
#include "util/math/MathUtil.h"
#include "worldmap/objects/constants/MapConst.h"
#include "worldmap/objects/kinds/march/MapCommonMarch.h"
#include "worldmap/objects/player/PlayerMarchData.h"
#include "worldmap/scene/nodes/NodeHelper.h"

namespace SlgGame {

using Velkin::BigSceneFx::NodeHelper;

template <class Base>
int32_t AllianceBuilding<Base>::ModelId() const {
  return AllianceBuildingShowCfg() ? AllianceBuildingShowCfg()->ModelId : -1;
}

template <class Base>
int32_t AllianceBuilding<Base>::MaxReinforceCount() const {
  return AllianceBuildingCfg() ? AllianceBuildingCfg()->TroopNum : 0;
}

template <class Base>
MapSingle* AllianceBuilding<Base>::MineMarchInBuild() const {
  return IsMyAlliance() ? PlayerMarchData::Inst().GetArmyByTargetId(this->id) : nullptr;
}

template <class Base>
void AllianceBuilding<Base>::LoadBuilding(const Message::MapObjectAllianceBuilding& building) {
  // A message without the alliance part leaves the identity loaded earlier in place.
  if (building.AlncSimple()) LoadData(*building.AlncSimple());
  _buildingInfoComponent->LoadData(building);
}

template <class Base>
void AllianceBuilding<Base>::CreateNode() {
  if (this->node) return;
  Base::CreateNode();
  // The base may have made no node, so it is tested again. The early return above means that an
  // existing node doesn't get a second override area.
  if (this->node && this->baseContent) NodeHelper::SetOverrideArea(this->node, 1.5f, 0, overrideFilter_);
}

template <class Base>
void AllianceBuilding<Base>::RemoveNode(bool destroyed) {
  // The area is removed through the node, so this has to come before the base drops it.
  if (this->node) NodeHelper::RemoveOverrideArea(this->node);
  Base::RemoveNode(destroyed);
}

// The template bodies live in this .cpp, so a further base class needs its own line here or its
// users won't link.
template class AllianceBuilding<MapBuild>;
template class AllianceBuilding<MapBuildBattle>;

TerritoryBuilding::TerritoryBuilding(const KindInfo& kind) : AllianceBuilding(kind, MapConst::SceneResType_Filter_Tree) {}

bool TerritoryBuilding::IsEffectValid() const { return AlncBuildState() == Message::BUILD_STATE_NORMAL; }

int32_t TerritoryBuilding::TerritoryRange(size_t axis) const {
  const auto* row = AllianceBuildingCfg();
  // A row of {5} gives 5 for axis 0 and the fallback 1 for axis 1.
  return row && axis < row->TerritoryRange.size() ? row->TerritoryRange[axis] : 1;
}

bool TerritoryBuilding::LoadData(const Message::MapObject& msg) {
  MapBuildBattle::LoadData(msg);
  const Message::MapObjectAllianceBuilding* building = msg.AllianceBuilding();
  if (!building) return LoadDataBattleMarch(msg);

  const auto* before = AllianceBuildingCfg();
  LoadBuilding(*building);
  // Comparing with the earlier row logs a short one when it is taken up, not on every later
  // update.
  if (const auto* row = AllianceBuildingCfg(); row && row != before && row->TerritoryRange.size() < 2)
    VlkGame::D::Error("Alliance_Build {0}: TerritoryRange needs a width and a height", row->id);
  TakeModel(ModelMapCfg());
  OnBuildingLoaded(*building);
  return true;
}

std::string TerritoryBuilding::GetDebugString(bool) const {
  return Format("{0} id={1} version={2} serialNum={3} position={4}", host::ShortName(typeid(*this)), id, version, DataSerialNum(),
                Utils::MathUtil::Vector3ToString(Position()));
}

}  // namespace SlgGame
