#pragma once
#include <memory>

#include "host/draw/MeshRenderer.h"
#include "host/objects/GameObject.h"
#include "worldmap/objects/territory/CelledRegionMesh.h"

namespace GeoLib {

// An area as a union of regions, and what shows it.
class CelledRegionList {
 public:
  CelledRegionList(std::shared_ptr<const CellConfig> cellCfg, int initRegionCount);

  host::Color Color;
  const std::shared_ptr<const CellConfig> CellCfg;
  // For whoever shows it.
  Ref<host::Material> Material;
  Ref<host::MeshRenderer> MeshRenderer;
  Ref<host::GameObject> GameObject;

  int32_t DataVersion() const { return version_; }
  const std::vector<CelledRegion>& RegionsList() const { return regions_; }
  void AddRegion(const CelledRegion& region) {
    regions_.push_back(region);
    ++version_;
  }
  void AddRegion(const host::Rect& worldRect);
  bool RemoveRegion(int32_t regionId);  // the first of that id; the last takes its place
  bool Contains(int32_t regionId) const;
  bool Contains(int32_t regionId, CelledRegion& region) const;

  bool ContainsCell(int x, int z) const;
  bool IsOverlapped(const CelledRegion& region) const;
  bool IsAdjacentOrOverlapped(const CelledRegion& region) const { return IsOverlapped(region.Extend(1)); }  // corners count

 protected:
  ~CelledRegionList() = default;
  void DropRegions() {
    regions_ = {};
    ++version_;
  }

 private:
  std::vector<CelledRegion> regions_;
  int32_t version_ = 0;
};

// One that is drawn by a mesh along its border.
class CelledRegionGroup : public CelledRegionList {
 public:
  using CelledRegionList::CelledRegionList;

  int32_t ID = 0;

  CelledRegionMesh* Mesh() const { return _mesh.get(); }
  CelledRegionMesh* CreateMesh();  // none, with an error, without a picture of borders
  void Dispose() {
    DropRegions();
    _mesh = nullptr;
  }

 private:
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
