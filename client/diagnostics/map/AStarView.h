#pragma once
#include <map>
#include <set>

#include "host/base/Math.h"
#include "host/objects/Component.h"

// While its object is selected, draws a path-finding grid of up to 256 rows on the ground: a cube a cell, coloured by its mark.
class AStarView : public host::Component {
  DESCRIBE(AStarView, host::Component)

 public:
  static constexpr int kNonBarrierLayer = 6;  // "NonBarrier": the ground that cubes stand on
  static constexpr size_t kCells = 1 << 20;
  static inline float gridSize = 0.2f;

  // By a cell's hash. Cells whose hash lies outside store nothing and read as 0.
  std::vector<uint8_t> obstructions = std::vector<uint8_t>(kCells);
  std::vector<float> heights = std::vector<float>(kCells);
  int32_t startGridX = 0, startGridZ = 0, width = 0, height = 0;
  bool showGird = true, showWalkableGrid = true;
  host::Vec2 GizmosLineSize{100};

  static int32_t GridHash(int32_t x, int32_t y) { return int32_t(uint32_t(y) | uint32_t(x) << 8); }
  static int32_t GridHash(float x, float y);
  static host::Vec2 World2Grid(const host::Vec3& pos) { return glm::trunc(host::Vec2(pos.x, pos.z)) / gridSize; }
  host::Vec3 Grid2World(int32_t x, int32_t y);  // and stores the height
  void SetObstructions(int32_t width, int32_t height, const std::set<int32_t>& marks, const std::map<int32_t, float>& heightDic);

  void Fields(host::FieldList& f) override;

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  void OnDrawGizmosSelected();
};

struct DebugHelp {
  static void DebugCode(bool b);  // a place for a breakpoint
};
