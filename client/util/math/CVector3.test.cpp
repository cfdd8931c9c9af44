#include "util/math/CVector3.h"

#include "worldmap/scene/BigSceneFx.h"

using namespace Zoruv;
using host::Vec3;

namespace {

TEST(CVector3, IsAVector) {
  CVector3 v(3, 0, 4), tiny(0.000001f, 0, 0);
  EXPECT_EQ(CVector3::Distance(v, {3, 12, 9}), 13);
  v.Normalize(), tiny.Normalize();
  EXPECT_TRUE(v == Vec3(0.6f, 0, 0.8f) && tiny == CVector3::zero);
  v[1] = 5;
  EXPECT_EQ(std::as_const(v)[1], 5);
  EXPECT_THROW(v[3], std::out_of_range);
  CRect all(0, 0, 10, 10);
  EXPECT_TRUE(all.Contains(all) && all.Contains({2, 2, 3, 3}) && !all.Contains({8, 8, 3, 3}));
}

struct Hills : Velkin::BigSceneFx::IHeightQuery {
  bool GetHeight(float x, float z, float& y) override {
    ++asked, y = x + z;
    return true;
  }
  int asked = 0;
};

TEST(CPos, StandsOnTheGround) {
  CPos pos;
  EXPECT_TRUE(pos.SetServerPos(150, 275) && !pos.SetServerPos(150, 275));
  EXPECT_EQ(Vec3(pos), Vec3(1.5f, 0, 2.75f));  // no map yet
  auto map = std::make_unique<Velkin::BigSceneFx::BigSceneFx>();
  Velkin::BigSceneFx::Scene scene;
  Hills hills;
  scene.HeightInterface = &hills, map->Active = &scene;
  auto* active = map.get();
  Velkin::Vlk::Root()->AddComponent(std::move(map));
  pos.SetServerPos(100, 200);
  EXPECT_EQ(Vec3(pos), Vec3(1, 3, 2));
  EXPECT_EQ(Vec3(pos).y + float(hills.asked), 4);
  active->Active = nullptr;
}

}  // namespace
