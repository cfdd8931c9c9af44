/*
 * Draws a path-finding grid with gizmos and keeps a mark and a height by cell hash.
 * SetObstructions replaces the data; OnEnable and OnDisable join and leave the drawing event,
 * whose handler picks and colours the cells and uses Grid2World to set each cube on the ground.
 */
#include "diagnostics/map/AStarView.h"

#include "host/base/Numbers.h"
#include "host/gui/Gizmos.h"
#include "host/objects/Fields.h"
#include "host/objects/GameObject.h"
#include "host/physics/Physics.h"

using namespace host;

REGISTER(AStarView);

void DebugHelp::DebugCode(bool) {}

int32_t AStarView::GridHash(float x, float y) { return GridHash(Truncate(x), Truncate(y)); }

Vec3 AStarView::Grid2World(int32_t x, int32_t y) {
  Vec3 place(gridSize * (float(x) + 0.5f), 200, gridSize * (float(y) + 0.5f));
  RaycastHit hit;
  // The ray falls from 200 and meets just the ground layer; where it hits nothing, the cell sits
  // at height 50.
  place.y = Physics::Raycast({place, {0, -1, 0}}, hit, Physics::kEndless, 1u << kNonBarrierLayer) ? hit.point.y : 50;
  // A negative hash turns into a huge size_t and so fails this test as well.
  if (size_t cell = size_t(GridHash(x, y)); cell < heights.size()) heights[cell] = place.y;
  return place;
}

void AStarView::SetObstructions(int32_t newWidth, int32_t newHeight, const std::set<int32_t>& marks,
                                const std::map<int32_t, float>& heightDic) {
  width = newWidth;
  height = newHeight;
  obstructions.assign(kCells, 0);
  heights.assign(kCells, 0);
  for (int32_t hash : marks)
    if (auto value = heightDic.find(hash); value != heightDic.end() && size_t(hash) < kCells) {
      // One value serves as both mark and height: 2.7 gives mark 2 and height 2.7. A mark without
      // a value stays 0.
      obstructions[size_t(hash)] = uint8_t(Truncate(value->second));
      heights[size_t(hash)] = value->second;
    }
}

void AStarView::OnDrawGizmosSelected() {
  if (Gizmos::Selected().get() != gameObject()) return;
  const Vec3 corners[] = {Vec3(0), {GizmosLineSize.x, 0, 0}, {GizmosLineSize.x, 0, GizmosLineSize.y}, {0, 0, GizmosLineSize.y}};
  for (int i = 0; i < 4; ++i) Gizmos::Line(corners[i], corners[(i + 1) % 4]);
  if (!showGird) return;
  for (int32_t row = 0; row < height; ++row)
    for (int32_t column = 0; column < width; ++column) {
      size_t cell = size_t(GridHash(column, row));
      uint8_t mark = cell < obstructions.size() ? obstructions[cell] : 0;
      // Shows either the marked cells or the unmarked ones, so the red of mark 0 appears just with
      // showWalkableGrid off.
      if ((mark != 0) != showWalkableGrid) continue;
      Color color = mark == 0 ? Color{1, 0, 0, 0.3f} : mark == 2 ? Color{0, 0, 1, 0.3f} : Color{0, 1, 0, 0.3f};
      Gizmos::Cube(Grid2World(startGridX + column, startGridZ + row), Vec3(gridSize), color);
    }
}

void AStarView::OnEnable() { Gizmos::Drawing() += {this, &AStarView::OnDrawGizmosSelected}; }
void AStarView::OnDisable() { Gizmos::Drawing() -= {this, &AStarView::OnDrawGizmosSelected}; }

void AStarView::Fields(FieldList& f) {
  f("startGridX", startGridX);
  f("startGridZ", startGridZ);
  f("width", width);
  f("height", height);
  f("showGird", showGird);
  f("showWalkableGrid", showWalkableGrid);
  f("GizmosLineSize", GizmosLineSize);
}
