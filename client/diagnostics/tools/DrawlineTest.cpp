#include "diagnostics/tools/DrawlineTest.h"

#include "host/base/Numbers.h"
#include "host/gui/Gizmos.h"
#include "host/objects/Fields.h"
#include "host/objects/GameObject.h"
#include "host/particles/LineRenderer.h"

using host::Gizmos;

namespace Velkin::BigSceneFx::Test {

REGISTER(DrawlineTest);

void DrawlineTest::Fields(host::FieldList& f) {
  f("Start", Start);
  f("End", End);
  f("UnitSize", UnitSize);
}

void DrawlineTest::OnEnable() { Gizmos::Drawing() += {this, &DrawlineTest::OnDrawGizmos}; }
void DrawlineTest::OnDisable() { Gizmos::Drawing() -= {this, &DrawlineTest::OnDrawGizmos}; }

void DrawlineTest::Update() {
  std::tuple settings(Start, End, UnitSize);
  if (std::exchange(shown_, settings) == settings) return;
  ListCells();
  auto* line = gameObject()->GetOrAddComponent<host::LineRenderer>();
  line->SetPositions(posList);
  line->StartWidth(0.1f);
  line->EndWidth(0.1f);
  line->UseWorldSpace(true);
}

void DrawlineTest::ListCells() {
  using Cell = glm::vec<2, int64_t>;
  auto size = float(UnitSize);
  auto place = [&](Cell cell) { return host::Vec3(float(cell.x) * size + size / 2, 0, float(cell.y) * size + size / 2); };
  Cell at(host::Truncate(Start.x), host::Truncate(Start.y)), end(host::Truncate(End.x), host::Truncate(End.y));
  Cell length = glm::abs(end - at), step(end.x > at.x ? 1 : -1, end.y > at.y ? 1 : -1);
  int major = length.x < length.y, minor = 1 - major;

  posList.assign(1, place(at));
  for (int64_t error = 2 * length[minor] - length[major]; at[major] != end[major]; at[major] += step[major]) {
    if (error >= 0) {
      at[minor] += step[minor];
      error -= 2 * length[major];
    }
    error += 2 * length[minor];
    posList.push_back(place(at));
  }
  if (posList.back() != place(end)) posList.push_back(place(end));
}

void DrawlineTest::OnDrawGizmos() {
  if (Gizmos::Selected().get() != gameObject()) return;
  for (const host::Vec3& position : posList) Gizmos::Cube(position, host::Vec3(UnitSize, 1, UnitSize));
}

}  // namespace Velkin::BigSceneFx::Test
