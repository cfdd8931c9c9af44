#include "worldmap/objects/territory/CelledRegion.h"

#include <algorithm>
#include <set>

#include "engine/core/D.h"
#include "host/base/Numbers.h"
#include "host/draw/Mesh.h"

using host::Truncate;
using host::Vec2;
using host::Vec3;

namespace GeoLib {

CellUV CellTexCfg::GetImageUV(int colIndex, int rowIndex, float contentOffset) {
  Vec2 low = Vec2(colIndex, rowIndex) * 0.2f + contentOffset, high = low + 0.2f - 2 * contentOffset;
  return {low, {low.x, high.y}, high, {high.x, low.y}};
}

std::span<const CellUV> CellTexCfg::Normal() {
  static const auto all = [] {
    constexpr size_t kMasks[] = {0, 1, 2, 4, 8, 3, 5, 9, 6, 10, 12, 7, 11, 13, 14, 15, 128, 64, 32, 16};  // as the picture reads
    std::array<CellUV, 255> uvs;
    for (int i = 0; i < std::ssize(kMasks); ++i) uvs[kMasks[i]] = GetImageUV(i % 4, 4 - i / 4, 1.0f / 128);
    return uvs;
  }();
  return all;
}

CelledRegionMesh::~CelledRegionMesh() { host::DestroyNow(_mesh); }

host::Mesh* CelledRegionMesh::GenerateEdgeMesh(bool evenEmtpyMesh) {
  Refresh();
  if (!_mesh && evenEmtpyMesh) _mesh = new host::Mesh;
  return _mesh;
}

int CelledRegionMesh::MaskOf(int x, int z) const {
  constexpr int kAround[8][2] = {{-1, 0}, {0, 1}, {1, 0}, {0, -1}, {-1, 1}, {-1, -1}, {1, 1}, {1, -1}};
  int mask = 0;
  for (int i = 0; i < 8 && (i < 4 || !mask); ++i) mask |= !_crg.ContainsCell(x + kAround[i][0], z + kAround[i][1]) << i;
  return mask;
}

bool CelledRegionMesh::Refresh() {
  if (std::exchange(_meshVersion, _crg.DataVersion()) == _crg.DataVersion()) return false;
  std::set<std::pair<int, int>> seen;
  std::vector<Vec3> positions;
  std::vector<Vec2> uvs;
  std::vector<int> triangles;
  auto visit = [&](int x, int z) {
    int mask = seen.emplace(x, z).second ? MaskOf(x, z) : 0;
    if (!mask) return;
    for (int corner : {0, 1, 2, 0, 2, 3}) triangles.push_back(int(positions.size()) + corner);
    for (Vec3 corner : {Vec3(x, 0, z), Vec3(x, 0, z + 1), Vec3(x + 1, 0, z + 1), Vec3(x + 1, 0, z)})
      positions.push_back(corner * _crg.CellCfg->CellUnitSize);
    const CellUV& uv = _crg.CellCfg->CellUVMaps.at(size_t(mask));
    uvs.insert(uvs.end(), {uv.c0, uv.c1, uv.c2, uv.c3});
  };
  for (const CelledRegion& region : _crg.RegionsList()) {
    for (int x = region.CellX; x <= region.MaxCellX(); ++x) visit(x, region.CellZ), visit(x, region.MaxCellZ());
    for (int z = region.CellZ; z <= region.MaxCellZ(); ++z) visit(region.CellX, z), visit(region.MaxCellX(), z);
  }
  if (_mesh) _mesh->Clear();
  if (positions.empty()) return true;
  if (!_mesh) _mesh = new host::Mesh;
  _mesh->Vertices(positions), _mesh->Uvs(uvs), _mesh->Triangles(triangles);
  return true;
}

CelledRegionGroup::CelledRegionGroup(std::shared_ptr<const CellConfig> cellCfg, int initRegionCount) : CellCfg(std::move(cellCfg)) {
  regions_.reserve(size_t(std::max(initRegionCount, 0)));
}

void CelledRegionGroup::AddRegion(const host::Rect& worldRect) {
  float unit = CellCfg->CellUnitSize;
  AddRegion(CelledRegion{0, Truncate(std::floor(worldRect.x / unit)), Truncate(std::floor(worldRect.y / unit)),
                         Truncate(std::ceil(worldRect.width / unit)), Truncate(std::ceil(worldRect.height / unit))});
}

bool CelledRegionGroup::ContainsCell(int x, int z) const {
  return std::ranges::any_of(regions_, [&](const CelledRegion& region) { return region.ContainsCell(x, z); });
}

CelledRegionMesh* CelledRegionGroup::CreateMesh() {
  if (!CellCfg || CellCfg->CellUVMaps.empty()) VlkGame::D::Error("[CelledRegionGroup Create Mesh] CellCfg Not Valid!");
  else if (!_mesh) _mesh = std::make_unique<CelledRegionMesh>(*this);
  return Mesh();
}

CelledRegionMgr& CelledRegionMgr::Inst() {
  static auto* inst = new CelledRegionMgr;
  return *inst;
}

CelledRegionGroup* CelledRegionMgr::CreateRegionGroup(int32_t id, std::shared_ptr<const CellConfig> cellCfg, int initRegionCount) {
  CelledRegionGroup* group = _allRegionGroups.emplace_back(std::make_unique<CelledRegionGroup>(cellCfg, initRegionCount)).get();
  group->ID = id;
  if (cellCfg && !cellCfg->CellUVMaps.empty()) group->CreateMesh();
  return group;
}

CelledRegionGroup* CelledRegionMgr::GetRegionGroup(int32_t id) const {
  auto found = std::ranges::find(_allRegionGroups, id, &CelledRegionGroup::ID);
  return found == _allRegionGroups.end() ? nullptr : found->get();
}

void CelledRegionMgr::Update() {
  for (auto& group : _allRegionGroups)
    if (group->Mesh() && group->Mesh()->CheckUpdateMesh()) return;
}

}  // namespace GeoLib
