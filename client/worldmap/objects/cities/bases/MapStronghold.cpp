/*
 * Holds the placing of table-driven objects, the size taken from a model's row, and the links
 * between nodes. Lists from the tables pass through Three, which logs and refuses those that are
 * too short, so a bad row leaves the earlier value standing. Links are kept by the node they start
 * from, and GetLinkLayerNodes follows them recursively with the caller's list as its record of
 * visited nodes.
 */
#include "worldmap/objects/cities/bases/MapStronghold.h"

#include "engine/core/D.h"
#include "worldmap/objects/MapUtils.h"
#include "worldmap/objects/components/MapObjModelInfoComponent.h"

namespace SlgGame {

std::optional<host::Vec3> Placement::Three(std::span<const float> numbers, const char* what) const {
  // Numbers after the third are ignored.
  if (numbers.size() >= 3) return host::Vec3(numbers[0], numbers[1], numbers[2]);
  VlkGame::D::Error("[Placement] the {0} of {1} needs three numbers", what, PlacedId());
  return std::nullopt;
}

void Placement::SetPosition(const host::Vec3& position) {
  // Only the height is raised to the terrain's level; x and z stay as given.
  _position = {position.x, std::max(position.y, MapUtils::TerrainFlat), position.z};
}

void Placement::SetPosition(std::span<const float> posArr) {
  // Goes through the other overload, so that positions from tables are held to the ground level as
  // well.
  if (auto position = Three(posArr, "position")) SetPosition(*position);
}

void Placement::SetRotation(std::span<const float> degrees) {
  if (auto angles = Three(degrees, "rotation")) _rotation = host::FromEuler(*angles);
}

void Placement::SetScale(std::span<const float> scaleArr) { _scale = Three(scaleArr, "scale").value_or(_scale); }

bool MapStrongholdReqServer::InitData(int64_t strongHoldId, int32_t subType) {
  // The component must have its model row before this call. Without one the size stays as it was,
  // 1 by 1 at first.
  if (ModelMapCfg()) {
    _modelWidth = _modelInfoComponent->ModelWidth;
    _modelHeight = _modelInfoComponent->ModelHeight;
  }
  return StrongholdOf::InitData(strongHoldId, subType);
}

const TableMain::TableModel_Map* MapStrongholdReqServer::ModelMapCfg() const {
  return _modelInfoComponent ? _modelInfoComponent->ModelCfg : nullptr;
}

void MapStrongholdLinkNodeBase::AddLinkNode(MapStrongholdLinkNodeBase* node) {
  // Null and repeated nodes are dropped. Only this node learns of the link, so a way back needs a
  // call on the other node.
  if (node && !std::ranges::count(_LinkNodes, node, &Ref<MapStrongholdLinkNodeBase>::get)) _LinkNodes.emplace_back(node);
}

void MapStrongholdLinkNodeBase::GetLinkLayerNodes(Nodes& nodes, int32_t type, int32_t layer) {
  // The caller's list may already hold this node. The type is not checked for the starting node,
  // only for its neighbours.
  if (!std::ranges::count(nodes, this)) nodes.push_back(this);
  // With layer 0 only the node itself is added, with 1 also its direct neighbours. The recursion
  // passes layer - 1, and nodes already listed are not entered, so rings of links end.
  if (layer < 1) return;
  for (MapStrongholdLinkNodeBase* node : _LinkNodes)
    if (node && node->LinkType() == type && !std::ranges::count(nodes, node)) node->GetLinkLayerNodes(nodes, type, layer - 1);
}

MapStrongholdLinkNodeBase::Nodes MapStrongholdLinkNodeBase::GetLockLinkPoints(bool isUnLock) const {
  Nodes nodes;
  for (MapStrongholdLinkNodeBase* node : _LinkNodes)
    if (node && (!isUnLock || node->IsUnLock())) nodes.push_back(node);
  return nodes;
}

}  // namespace SlgGame
