/*
 * Tests rays against sampled heights and against colliders, the unpacking of compressed heights,
 * and the blur. The ray test uses a height source that counts its queries. The height test builds
 * a small asset by hand, reads it at chosen points, then breaks it in several ways and expects the
 * default height and a log line.
 */
#include "engine/core/D.h"
#include "host/base/LogLines.h"
#include "host/objects/GameObject.h"
#include "host/physics/Collider.h"
#include "worldmap/scene/height/GaussBlur.h"
#include "worldmap/scene/height/HeightData.h"
#include "worldmap/scene/height/IGround.h"

using namespace Velkin::BigSceneFx;

namespace {

// Flat, with a ramp from x = 1000 on, and nothing beyond x = 2000.
struct Hill : HeightQueryImpl_HeightArray {
  using HeightQueryImpl_HeightArray::GetHeight;
  // The overload that takes a position forwards here through the base class, so this one function
  // serves the march. The ramp climbs from 105 at x = 1000 to 120 at x = 1015.
  bool GetHeight(float x, float, float& y) override {
    ++asked;
    if (x <= 2000) y = std::clamp(x - 895, 105.0f, 120.0f);
    return x <= 2000;
  }
  int asked = 0;
};

// On the ramp, 112 - (x - 990) / 10 = x - 895 gives x = 1005.4545 and a height of 110.4545.
TEST(Ground, ARayMeetsItAtAnySlope) {
  auto hill = std::make_shared<Hill>();
  GroundImpl_Height ground(hill);
  struct Case {
    Vec3 origin, direction;
    std::optional<Vec3> hit;
  } cases[] = {
      {{0, 400, 7}, {1, -1, 0}, Vec3(295, 105, 7)},
      {{0, 4000, 0}, {0, -1, 1}, Vec3(0, 105, 3895)},
      {{5, 115, 5}, {0, -1, 0}, Vec3(5, 105, 5)},
      {{5, 130, 5}, {0.01f, -1, 0}, Vec3(5.25f, 105, 5)},
      {{990, 112, 0}, {10, -1, 0}, Vec3(1005.4545f, 110.4545f, 0)},
      {{1990, 124, 0}, {10, -1, 0}, {}},  // leaves the map first
      {{5, 103, 5}, {0, -1, 0}, {}},
      {{5, 100, 5}, {1, -1, 0}, {}},
      {{5, 200, 5}, {1, 0, 0}, {}},
      {{5, 120, 5}, {0, -1e-9f, 1}, {}},
      {{NAN, 120, 5}, {1, -1, 0}, {}},
  };
  for (const Case& c : cases) {
    Vec3 hit{-1};
    EXPECT_EQ(ground.GetRayHitGroundPos({c.origin, glm::normalize(c.direction)}, hit), c.hit.has_value()) << &c - cases;
    EXPECT_LT(glm::distance(hit, c.hit.value_or(Vec3(-1))), 0.01f) << &c - cases;
  }

  Vec3 hit;
  ground.GetRayHitGroundPos({cases[1].origin, cases[1].direction}, hit);
  // The call before has stored this ray's hit, so the repeat must not ask for a single height.
  hill->asked = 0;
  EXPECT_TRUE(ground.GetRayHitGroundPos({cases[1].origin, cases[1].direction}, hit) && hill->asked == 0);
}

TEST(Ground, OfCollidersIsThatOfItsLayer) {
  auto* floor = host::GameObject::Create("floor");
  floor->AddComponent<host::BoxCollider>();
  Vec3 hit;
  auto from = [&](float height) { return GroundImpl_Collider().GetRayHitGroundPos({{0, height, 0}, {0, -1, 0}}, hit); };
  EXPECT_FALSE(from(100));
  // Before this the ray's mask leaves the box out. With a reach of 120, the ray from 100 gets to
  // the top at 0.5, while the one from 130 ends 9.5 above it.
  floor->Layer(12);
  EXPECT_TRUE(from(100) && !from(130));
  EXPECT_NEAR(hit.y, 0.5f, 0.001f);
  host::DestroyNow(floor);
  host::RunDestroys();
}

TEST(HeightData, IsReadFromEveryKindOfBlock) {
  VlkGame::D::InitLogCallback(false, true, true, true);
  host::LogLines log;
  HeightDataCompressed asset;
  asset.CodeValueTable = {100, 200, 300, 700};
  asset.BlockWidth = 3;
  asset.BlockHeight = 1;
  asset.BlockIndexes = {0, 63002, 1};
  // From bit 25: width 2, then the indices 1 and 2, the second across two words.
  asset.ExtendBlockData = {0b0010'01'1, 0};
  asset.Blocks = {{.ExtendDataOffset = 25, .BaseValue = 1}, {.CodeValueIndex = 2}};
  // Samples 1 and 255 take the indices 1 and 2. The base value 1 makes them codes 2 and 3, so 300
  // and 700 hundredths: heights 103 and 107.
  asset.Blocks[0].ElementIndexes.SetBit(1, true);
  asset.Blocks[0].ElementIndexes.SetBit(255, true);
  HeightDataNative heights;
  heights.Initialized(asset);
  for (auto [x, z, y] : {std::tuple{0.f, 0.f, 101.f},
                         {0.5f, 0.f, 103.f},
                         {0.25f, 0.25f, 101.5f},
                         {7.9f, 7.9f, 107.f},
                         {9.f, 3.f, 102.f},
                         {17.f, 3.f, 103.f},
                         {25.f, 3.f, 105.f},
                         {-0.1f, 3.f, 105.f},
                         {NAN, 3.f, 105.f}})
    EXPECT_FLOAT_EQ(HeightUtil::GetHeight(x, z, heights), y) << x << " " << z;

  std::function<void(HeightDataCompressed&)> faults[] = {
      [](auto& a) { a.BlockIndexes[0] = 65535; }, [](auto& a) { a.BlockIndexes[1] = 63005; },
      [](auto& a) { a.Blocks[0].BaseValue = 2; }, [](auto& a) { a.Blocks[0].ExtendDataOffset = -1; },
      [](auto& a) { a.BlockHeight = 2; }};
  // Each failed load empties `heights`, so the good lists are kept here to mend the asset. The
  // block height isn't put back, so the fault that changes it has to come last.
  HeightDataNative sound = heights;
  for (auto& fault : faults) {
    asset.BlockIndexes = sound.BlockIndexes;
    asset.Blocks = sound.Blocks;
    fault(asset);
    heights.Initialized(asset);
    EXPECT_TRUE(HeightUtil::GetHeight(0, 0, heights) == 105 && !log.Take().empty()) << &fault - faults;
  }
}

TEST(GaussBlur, SpreadsAPeakAndKeepsLevelGround) {
  auto weights = GaussBlur::BuildGaussMatrix(2);
  std::vector<uint8_t> level(25, 200), peak(25, 0);
  peak[12] = 255;
  for (int x : {0, 2}) EXPECT_EQ(GaussBlur::BlurPixelByte(level, weights, x, 2, 5, 5, 2), 200);
  // The middle weight at radius 2 is about 0.263, and 0.263 * 255 is about 67.1.
  EXPECT_EQ(GaussBlur::BlurPixelByte(peak, weights, 2, 2, 5, 5, 2), 67);
}

}  // namespace
