#pragma once
#include "host/base/Ref.h"
#include "worldmap/objects/territory/CelledRegion.h"

namespace host {
class Mesh;
}

namespace GeoLib {

class CelledRegionGroup;

// One textured square for each cell on the border of a group. It owns its mesh. Main thread only.
class CelledRegionMesh {
 public:
  static constexpr int MAX_CELL_POS = CellUtils::MAX_CELL_POS;

  // The border's cells, region by region: lower and upper row in turns, then left and right column.
  struct GenerateRegionEdgeCellsJob {
    std::span<const CelledRegion> AllRegions;
    std::vector<CellInfo> CellList;
    void Execute();
  };
  struct GenerateMeshDataFromCellJob {
    std::span<const CellInfo> AllCells;
    std::span<const CellUV> CellUVCfg;
    float CellUnitSize = 1;
    std::vector<CellVertex> VertsData;
    std::vector<uint32_t> TranglesData;
    void Execute();
  };

  explicit CelledRegionMesh(const CelledRegionGroup& group) : _crg(group) {}
  CelledRegionMesh(const CelledRegionMesh&) = delete;
  ~CelledRegionMesh() { Dispose(); }

  bool EnableUpdateMesh = true;

  bool CheckUpdateMesh() { return EnableUpdateMesh && Refresh(); }  // true where it was built anew
  host::Mesh* GenerateEdgeMesh(bool evenEmtpyMesh);
  void RefreshEdgeMeshJobCompletely();
  void SetMesh(std::span<const CellVertex> verts, std::span<const uint32_t> triangles);
  void Dispose();

 private:
  bool Refresh();

  const CelledRegionGroup& _crg;
  Ref<host::Mesh> _mesh;
  int32_t _meshVersion = 0;
};

}  // namespace GeoLib
