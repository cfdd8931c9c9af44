#pragma once
// Where a castle may be moved to. Bit n of `includeFlags` admits the polygons of area n. Main thread only.
#include <array>
#include <span>
#include <string>
#include <variant>
#include <vector>

#include "worldmap/scene/Const.h"

namespace Velkin::BigSceneFx {

struct DetourConst {
  static constexpr uint16_t WalkableAreaMask = 1;
  static uint64_t ObstalceAreaMask;  // the areas that are shown as obstacles; set with each map
};

class IDetour {
 public:
  using Arg = std::variant<std::string_view, int32_t>;

  virtual ~IDetour() = default;
  // The arguments: the data's bytes, and how many nodes one search may use.
  virtual bool Load(const std::string& name, const std::vector<Arg>& args) = 0;
  virtual void Unload() = 0;
  // Appends the corners of the way, both ends included. `extents`: how far from each end its polygon is looked for.
  virtual bool FindPath(const Vec3& start, const Vec3& end, std::vector<Vec3>& nodeList,
                        uint16_t includeFlags = DetourConst::WalkableAreaMask, std::span<const float> extents = {},
                        bool enableDebugLog = false) = 0;
  // Whether the square of that half width around it touches what isn't admitted.
  virtual bool IsInBlock(const Vec3& center, float radius, uint16_t includeFlags = DetourConst::WalkableAreaMask) = 0;
  // Without a hit, `hitPos` is zero.
  virtual bool Raycast(const Vec3& start, const Vec3& end, Vec3& hitPos, uint16_t includeFlags = DetourConst::WalkableAreaMask) = 0;
};

class RecastDetour : public IDetour {
 public:
  using Buffer = std::array<float, 3>;
  static constexpr Buffer DT_EXTEND{10, 4, 10};
  static constexpr int MaxPartialFindStep = 32, ResultCacheCount = 5;

  struct NavMeshInfo {
    std::string name;
    int tileCount = 0, polyCount = 0;
    std::array<int, 7> polyTypeCount{};  // by their number of corners
    std::vector<Vec3> allVerts;
    std::vector<int> allTrangles;

    std::string ToString() const;
  };

  RecastDetour() = default;
  RecastDetour(const RecastDetour&) = delete;
  ~RecastDetour() override { RecastDetour::Unload(); }

  std::string Name;

  bool Load(const std::string& name, const std::vector<Arg>& args) override;
  void Unload() override;
  bool FindPath(const Vec3& start, const Vec3& end, std::vector<Vec3>& nodeList,
                uint16_t includeFlags = DetourConst::WalkableAreaMask, std::span<const float> extents = {},
                bool enableDebugLog = false) override;
  bool IsInBlock(const Vec3& center, float radius, uint16_t includeFlags = DetourConst::WalkableAreaMask) override;
  bool Raycast(const Vec3& start, const Vec3& end, Vec3& hitPos, uint16_t includeFlags = DetourConst::WalkableAreaMask) override;
  // The polygons whose area has its bit in the filter, as triangles.
  bool GetNavMesh(NavMeshInfo& info, uint64_t areaFilter) const;

  // The mesh has its axes in the order z, y, x.
  static void Vector3WorldToDetour(Buffer& buffer, const Vec3& p) { buffer = {p.z, p.y, p.x}; }
  static Vec3 Vector3DetourToWorld(float a, float b, float c) { return {c, b, a}; }
  static Vec3 Vector3DetourToWorld(const float* buffer) { return Vector3DetourToWorld(buffer[0], buffer[1], buffer[2]); }

  // Makes it `size` zeros unless it is longer.
  template <class T>
  static void ResizeBuffer(std::vector<T>& buffer, int size) {
    if (int(buffer.size()) <= size) buffer.assign(size_t(size), T(0));
  }

 private:
  struct FindPathResultCache {
    Vec3 startPos{0}, endPos{0};
    uint16_t includeFlags = 0;
    std::vector<Vec3> paths;  // empty where there is no way
  };
  bool Search(const Vec3& start, const Vec3& end, uint16_t includeFlags, std::vector<Vec3>& path) const;

  int _dataHandle = -1;
  std::array<FindPathResultCache, ResultCacheCount> _resultCache;
  size_t _resultCacheIndex = 0;
};

}  // namespace Velkin::BigSceneFx
