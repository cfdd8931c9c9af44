#pragma once
#include "host/base/Math.h"
#include "host/objects/Component.h"

namespace Velkin::BigSceneFx::Test {

// Shows the cells of a line between two cells: as a line, and as cubes while its object is selected.
class DrawlineTest : public host::Component {
  DESCRIBE(DrawlineTest, host::Component)

 public:
  host::Vec2 Start{0, 0}, End{20, 40};
  int32_t UnitSize = 1;
  std::vector<host::Vec3> posList;

  void Fields(host::FieldList& f) override;

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Update() override;  // follows the settings
  void OnEnable() override;
  void OnDisable() override;

 private:
  void ListCells();
  void OnDrawGizmos();

  std::optional<std::tuple<host::Vec2, host::Vec2, int32_t>> shown_;
};

}  // namespace Velkin::BigSceneFx::Test
