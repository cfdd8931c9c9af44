#pragma once
// Areas of the map as rectangles of cells, and the meshes along their borders.
#include <array>
#include <memory>
#include <span>
#include <vector>

#include "host/base/Math.h"
#include "host/base/Ref.h"

namespace host {
class Mesh;
}

namespace GeoLib {

// Where a cell's four corners lie in the picture of borders: lower left first, clockwise.
struct CellUV {
  host::Vec2 c0{0}, c1{0}, c2{0}, c3{0};
};

struct CellTexCfg {
  static CellUV GetImageUV(int colIndex, int rowIndex, float contentOffset);
  // By the mask of neighbours that lie outside: left 1, top 2, right 4, bottom 8; or else the first such corner, from 16 on.
  static std::span<const CellUV> Normal();
};

struct CellConfig {
  CellConfig(float cellUnitSize, std::span<const CellUV> uvs) : CellUnitSize(cellUnitSize), CellUVMaps(uvs.begin(), uvs.end()) {}

  const float CellUnitSize;
  const std::vector<CellUV> CellUVMaps;
};

struct CelledRegion {
  int32_t CustomId = 0, CellX = 0, CellZ = 0, CellWidth = 0, CellHeight = 0;

  int32_t MaxCellX() const { return CellX + CellWidth - 1; }
  int32_t MaxCellZ() const { return CellZ + CellHeight - 1; }
  bool ContainsCell(int x, int z) const { return CellX <= x && x <= MaxCellX() && CellZ <= z && z <= MaxCellZ(); }
};

class CelledRegionGroup;

// One square for each cell on the border of a group.
class CelledRegionMesh {
 public:
  explicit CelledRegionMesh(const CelledRegionGroup& group) : _crg(group) {}
  ~CelledRegionMesh();

  bool EnableUpdateMesh = true;

  // True where it was built anew.
  bool CheckUpdateMesh() { return EnableUpdateMesh && Refresh(); }
  host::Mesh* GenerateEdgeMesh(bool evenEmtpyMesh);

 private:
  bool Refresh();
  int MaskOf(int x, int z) const;

  const CelledRegionGroup& _crg;
  Ref<host::Mesh> _mesh;
  int32_t _meshVersion = 0;
};

class CelledRegionGroup {
 public:
  CelledRegionGroup(std::shared_ptr<const CellConfig> cellCfg, int initRegionCount);

  int32_t ID = 0;
  const std::shared_ptr<const CellConfig> CellCfg;

  int32_t DataVersion() const { return version_; }
  const std::vector<CelledRegion>& RegionsList() const { return regions_; }
  void AddRegion(const CelledRegion& region) { regions_.push_back(region), ++version_; }
  void AddRegion(const host::Rect& worldRect);
  bool ContainsCell(int x, int z) const;

  CelledRegionMesh* Mesh() const { return _mesh.get(); }
  CelledRegionMesh* CreateMesh();  // none, with an error, without a picture of borders

 private:
  std::vector<CelledRegion> regions_;
  int32_t version_ = 0;
  std::unique_ptr<CelledRegionMesh> _mesh;
};

class CelledRegionMgr {
 public:
  static CelledRegionMgr& Inst();

  CelledRegionGroup* CreateRegionGroup(int32_t id, std::shared_ptr<const CellConfig> cellCfg, int initRegionCount);
  CelledRegionGroup* GetRegionGroup(int32_t id) const;
  void Update();  // builds one mesh at most
  void Dispose() { _allRegionGroups.clear(); }

 private:
  std::vector<std::unique_ptr<CelledRegionGroup>> _allRegionGroups;
};

}  // namespace GeoLib
