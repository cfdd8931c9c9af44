/*
 * Tests path finding on small maps drawn as text, a dot for open ground and a hash for an
 * obstacle, which NavBytes turns into mesh data. The cases load them into the fixture's
 * RecastDetour and compare paths, hits and blocked spots with the known borders of the cells. Two
 * cases also call Detour by its handle, where points are in the mesh's order z, y, x.
 */
#include "worldmap/scene/navmesh/RecastDetour.h"

#include <random>

#include "engine/core/D.h"
#include "host/base/LogLines.h"
#include "worldmap/scene/navmesh/Detour.h"
#include "worldmap/scene/navmesh/DetourStatus.h"
#include "worldmap/scene/testing/NavBytes.h"

using namespace Velkin::BigSceneFx;

namespace {

struct Navigation : testing::Test {
  Navigation() { VlkGame::D::InitLogCallback(false, true, true, true); }
  static Vec3 At(float x, float z) { return {x, 101, z}; }

  // Cells are 10 wide, columns along x and rows along z: the first obstacle covers x 20 to 30 and
  // z 0 to 20, while the column at x 50 to 60 cuts the map in two.
  const std::string lake = NavBytes({"..#..#.", "..#..#.", ".....#."});
  host::LogLines log;
  RecastDetour mesh;
  std::vector<Vec3> path;
};

TEST_F(Navigation, APathGoesRoundObstaclesThatItsFlagsDontAdmit) {
  EXPECT_FALSE(mesh.FindPath(At(5, 5), At(45, 5), path));
  ASSERT_TRUE(mesh.Load("lake", {lake, 32}));
  EXPECT_TRUE(mesh.FindPath({5, 105, 5}, {45, 100, 5}, path));
  EXPECT_THAT(path, testing::IsSupersetOf({At(5, 5), At(20, 20), At(30, 20), At(45, 5)}));
  path.resize(1);
  EXPECT_TRUE(mesh.FindPath(At(5, 5), At(45, 5), path, 0xffff));
  EXPECT_EQ(path.size(), 3u);  // appended, and straight
  EXPECT_FALSE(mesh.FindPath(At(5, 5), At(65, 5), path));
  EXPECT_FALSE(mesh.FindPath(At(5, 5), At(NAN, 5), path));
  EXPECT_EQ(path.size(), 3u);
}

TEST_F(Navigation, TheLastFiveAnswersAreKept) {
  mesh.Load("lake", {lake, 32});
  auto fromHighUp = [&] { return mesh.FindPath({5.005f, 500, 5}, At(15, 5), path); };  // only the cache ignores heights
  mesh.FindPath(At(5, 5), At(15, 5), path);
  // These fill the other four places. The search from z 6 then replaces the first answer, although
  // that was just used.
  for (float z : {1, 2, 3, 4}) mesh.FindPath(At(5, z), At(15, 5), path);
  EXPECT_TRUE(fromHighUp());
  mesh.FindPath(At(5, 6), At(15, 5), path);
  EXPECT_FALSE(fromHighUp());
}

TEST_F(Navigation, ALongWayTakesSeveralSearchesButNotTooMany) {
  std::string road = NavBytes({std::string(1200, '.')});
  mesh.Load("road", {road, 32});
  // 100 cells are too far for one search of 32 nodes, so the way is joined from parts; where two
  // meet, the corner must not come twice.
  EXPECT_TRUE(mesh.FindPath(At(5, 5), At(1005, 5), path));
  EXPECT_TRUE(path.size() > 2 && path.back() == At(1005, 5) && std::ranges::adjacent_find(path) == path.end());
  // 1199 cells away, more than 32 steps of 32 nodes can cover (1024).
  EXPECT_FALSE(mesh.FindPath(At(5, 5), At(11995, 5), path));

  int map = Detour::LoadNavData(road, 32), count;
  const float start[] = {5, 100, 5}, end[] = {5, 100, 11995}, *points;
  EXPECT_EQ(Detour::FindNavPathGood(map, start, end, &points, &count, 1), DetourStatus::Success);
  EXPECT_EQ(count, 2);
  EXPECT_TRUE(Detour::IsWalkable(map, start, 1) && !Detour::IsWalkable(map, start, 2));
  EXPECT_EQ(Detour::GetPolyHeight(map, start, 1), 101);
  Detour::UnLoadNavData(map);
}

TEST_F(Navigation, TellsWhatBlocksASpotOrAStraightMove) {
  Vec3 hit;
  EXPECT_FALSE(mesh.IsInBlock(At(25, 5), 1) || mesh.Raycast(At(5, 5), At(45, 5), hit));
  mesh.Load("lake", {lake, 32});
  // The obstacle begins at x 20: 18 + 1.5 stays short of it, 18 + 2.5 doesn't. Off the mesh and
  // NaN count as blocked.
  for (auto [x, radius, blocked] :
       {std::tuple{25.f, 0.f, true}, {18.f, 1.5f, false}, {18.f, 2.5f, true}, {-30.f, 1.f, true}, {NAN, 1.f, true}})
    EXPECT_EQ(mesh.IsInBlock({x, 105, 5}, radius), blocked) << x << " " << radius;
  EXPECT_TRUE(mesh.Raycast(At(4, 5), At(36, 5), hit) && hit == At(20, 5));
  EXPECT_TRUE(mesh.Raycast(At(25, 5), At(5, 5), hit) && hit == At(25, 5));
  EXPECT_TRUE(!mesh.Raycast(At(5, 25), At(45, 25), hit) && hit == Vec3(0));
}

TEST_F(Navigation, ObstaclesComeAsTrianglesThatFaceUp) {
  mesh.Load("lake", {lake, 32});
  RecastDetour::NavMeshInfo info;
  ASSERT_TRUE(mesh.GetNavMesh(info, uint64_t(1) << 20));
  // 5 obstacle cells give 5 x 2 x 3 = 30 indices; the 32 corners are those of the whole grid, 8 x
  // 4.
  EXPECT_EQ(info.ToString(), "name:lake,verts:32,trangles:30,tileCount:1,polyCount=21(poly3:0,poly4:5,poly5:0,poly6:0)");
  auto corner = [&](size_t i) { return info.allVerts[size_t(info.allTrangles[i])]; };
  EXPECT_EQ(corner(0), At(20, 0));
  EXPECT_GT(glm::cross(corner(1) - corner(0), corner(2) - corner(0)).y, 0);
}

TEST_F(Navigation, WhatTheLibraryWouldTripOverIsRefusedOrHarmless) {
  auto spoiled = [](void (*spoil)(const dtMeshTile&)) {
    constexpr size_t kTileAt = 48;
    std::string bytes = NavBytes({".."});
    dtNavMesh inPlace;
    // Flags of 0 leave the bytes with the string, so what spoil writes through the tile's pointers
    // lands in the returned data.
    inPlace.init(reinterpret_cast<uint8_t*>(&bytes[kTileAt]), int(bytes.size() - kTileAt), 0);
    spoil(*std::as_const(inPlace).getTile(0));
    return bytes;
  };
  // The last byte of each four-byte detail triangle marks its edges on the polygon's outline.
  EXPECT_FALSE(mesh.Load("no outline", {spoiled([](auto& tile) { tile.detailTris[3] = tile.detailTris[7] = 0; }), 32}));
  // Neighbours are stored as index + 1, so 1 makes polygon 0 its own neighbour; the ray must end
  // at its border, x 10.
  ASSERT_TRUE(mesh.Load("its own neighbour", {spoiled([](auto& tile) { tile.polys[0].neis[1] = 1; }), 32}));
  Vec3 hit;
  EXPECT_TRUE(mesh.Raycast(At(5, 5), At(15, 5), hit) && hit == At(10, 5));
}

TEST_F(Navigation, BrokenDataIsRefusedOrHarmless) {
  EXPECT_FALSE(mesh.Load("a", {lake}) || mesh.Load("a", {1, 32}) ||
               mesh.Load("a", {std::string_view(lake).substr(0, lake.size() - 1), 32}));
  EXPECT_TRUE(mesh.Load("a", {lake, 32}) && !mesh.Load("a", {lake, 32}));
  EXPECT_EQ(
      log.Take(),
      "[RecastDetour.Load] invalid args!\n[RecastDetour.Load] navBytes is null\nLoad RecastDetour Data Failed！\n[RecastDetour.Load] data loaded yet!\n");
  // The default seed repeats the same 3000 changes in each run. No result is compared: surviving
  // the calls is the test, also with the handle of a refused load.
  std::minstd_rand random;
  for (int i = 0; i < 3000; ++i) {
    std::string bytes = lake;
    bytes[random() % bytes.size()] = char(random());
    int map = Detour::LoadNavData(bytes, 32), count;
    const float start[] = {5, 101, 5}, end[] = {5, 101, 45}, *points;
    Detour::FindNavPath(map, start, end, &points, &count, 1);
    Detour::RayCast(map, start, end, &points, &count, 1);
    Detour::IsPosInBlock(map, end, 1);
    Detour::UnLoadNavData(map);
  }
}

}  // namespace
