/*
 * Keeps regions of cells in groups and gives a group the mesh for its borders. CelledRegionMgr
 * owns the groups and finds them by id; a group gets its mesh on creation if its config has
 * texture coordinates, or later through CreateMesh. Update then lets the meshes renew themselves,
 * a little per call.
 */
#include "worldmap/objects/territory/CelledRegionGroup.h"

#include "engine/core/D.h"
#include "host/base/Numbers.h"
#include "util/ListExt.h"

namespace GeoLib {

using host::Truncate;

CelledRegionList::CelledRegionList(std::shared_ptr<const CellConfig> cellCfg, int initRegionCount) : CellCfg(std::move(cellCfg)) {
  // A negative count would turn into a huge size_t, so it is raised to zero.
  regions_.reserve(size_t(std::max(initRegionCount, 0)));
}

void CelledRegionList::AddRegion(const host::Rect& worldRect) {
  float unit = CellCfg->CellUnitSize;
  // Rounded down before truncating, so that -0.5 units falls into cell -1 rather than 0.
  AddRegion(CelledRegion{0, Truncate(std::floor(worldRect.x / unit)), Truncate(std::floor(worldRect.y / unit)),
                         Truncate(std::ceil(worldRect.width / unit)), Truncate(std::ceil(worldRect.height / unit))});
}

bool CelledRegionList::RemoveRegion(int32_t regionId) {
  bool removed = ListExt::RemoveBySwap(regions_, [&](const CelledRegion& region) { return region.CustomId == regionId; });
  // Adds one only if something was removed; a miss leaves the version unchanged.
  version_ += removed;
  return removed;
}

bool CelledRegionList::Contains(int32_t regionId) const { return std::ranges::count(regions_, regionId, &CelledRegion::CustomId); }

bool CelledRegionList::Contains(int32_t regionId, CelledRegion& region) const {
  auto found = std::ranges::find(regions_, regionId, &CelledRegion::CustomId);
  // A miss overwrites the caller's region with an empty one.
  region = found == regions_.end() ? CelledRegion() : *found;
  return found != regions_.end();
}

bool CelledRegionList::ContainsCell(int x, int z) const {
  return std::ranges::any_of(regions_, [&](const CelledRegion& own) { return own.ContainsCell(x, z); });
}

bool CelledRegionList::IsOverlapped(const CelledRegion& region) const {
  return std::ranges::any_of(regions_, [&](const CelledRegion& own) { return own.OverlappedWith(region); });
}

CelledRegionMesh* CelledRegionGroup::CreateMesh() {
  // A second call gives the mesh that is already there.
  if (_mesh) return Mesh();
  if (CellCfg && !CellCfg->CellUVMaps().empty()) _mesh = std::make_unique<CelledRegionMesh>(*this);
  else VlkGame::D::Error("[CelledRegionGroup Create Mesh] CellCfg Not Valid!");
  return Mesh();
}

CelledRegionMgr& CelledRegionMgr::Inst() {
  static auto* inst = new CelledRegionMgr;
  return *inst;
}

CelledRegionGroup* CelledRegionMgr::CreateRegionGroup(int32_t id, std::shared_ptr<const CellConfig> cellCfg, int initRegionCount) {
  CelledRegionGroup* group = _allRegionGroups.emplace_back(std::make_unique<CelledRegionGroup>(cellCfg, initRegionCount)).get();
  group->ID = id;
  // Tests what CreateMesh tests too, so that a group without texture coordinates is created
  // without logging an error.
  if (cellCfg && !cellCfg->CellUVMaps().empty()) group->CreateMesh();
  return group;
}

CelledRegionGroup* CelledRegionMgr::GetRegionGroup(int32_t id) const {
  // Nothing stops two groups from sharing an id; the first one created is found.
  auto found = std::ranges::find(_allRegionGroups, id, &CelledRegionGroup::ID);
  return found == _allRegionGroups.end() ? nullptr : found->get();
}

void CelledRegionMgr::Update() {
  // Stops at the first mesh that reports an update, so the rest wait for later calls, which start
  // again from the first group.
  for (auto& group : _allRegionGroups)
    if (group->Mesh() && group->Mesh()->CheckUpdateMesh()) return;
}

}  // namespace GeoLib
