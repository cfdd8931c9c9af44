/*
 * Checks the border code from packed cells to drawn meshes: filling a grid, choosing and batching
 * tiles, marking edge cells, and rebuilding the meshes of groups, rings and lines. The fixture's
 * helpers run one job or tile map and reduce its result to a list that can be compared.
 * CelledRegionMgr is one shared instance, so the test that uses it empties it at the end.
 */
#include <gmock/gmock.h>

#include "host/draw/Camera.h"
#include "host/draw/Mesh.h"
#include "worldmap/objects/territory/CelledRegionGroup.h"
#include "worldmap/objects/territory/MeshCircle.h"
#include "worldmap/objects/territory/MeshLines.h"
#include "worldmap/objects/territory/tiles/TerritoryJobs.h"
#include "worldmap/objects/territory/tiles/TileMap.h"
#include "worldmap/view/testing/ViewTest.h"

namespace {

using namespace GeoLib;
using namespace SlgGame;
using host::Vec3;
using testing::ElementsAre;
using Velkin::BigSceneFx::Near;
using VkTileMap3D::TileMap;

struct Borders : Velkin::BigSceneFx::ViewTest {
  // x fills the upper half and y the lower, so y must lie in 0 to 65535. A negative x works too:
  // (-2, 40) gives -131032.
  static int32_t Cell(int x, int y) { return x * 65536 | y; }
  static std::vector<CellInfo> Edge(const std::vector<CelledRegion>& regions) {
    CelledRegionMesh::GenerateRegionEdgeCellsJob job{.AllRegions = regions};
    job.Execute();
    return job.CellList;
  }
  static std::vector<int> AtlasIndices(TileMap& tiles) {
    tiles.DrawPartCount = 0;
    tiles.AddDrawPart(0, 0, 10000, 10000);
    std::vector<int> indices;
    for (host::Vec4 offset : tiles.partUvOffsetArr) indices.push_back(int(offset.x + 4 * offset.y));
    return indices;
  }
};

TEST_F(Borders, CellsFillTheirRowsFromFirstToLast) {
  std::vector cells{Cell(-2, 40), Cell(1, 40), Cell(0, 42)};
  host::Rect rect = TerritoryCalcSize::GetTerritoryCalcSize(cells);
  EXPECT_THAT((std::array{rect.x, rect.y, rect.width, rect.height}), ElementsAre(-2, 40, 4, 3));

  std::vector<uint8_t> grid(12);
  cells.push_back(Cell(2, 42));
  TerritoryFillingData::DoTerritoryFillingData(cells, 4, 3, -2, 40, grid);
  // The grid runs column by column, three values each, and 0 is land: row 40 is filled from -2 to
  // 1 though only its two ends were given. Cell (2, 42) is one column too far and changes nothing.
  EXPECT_THAT(grid, ElementsAre(0, 1, 1, 0, 1, 1, 0, 1, 0, 0, 1, 1));
  EXPECT_TRUE(Logged("cell (2, 42) lies outside"));
}

TEST_F(Borders, TilesStandOnTheCornersOfTheBorder) {
  // An L: the upper right of four cells is outside.
  const std::vector<uint8_t> bitmap{0, 0, 0, 1};
  TileMap tiles(bitmap, 2, {10, 5, 20}, 2, 2);
  // Two by two cells have nine corners. The one that touches nothing but the outside cell gets no
  // tile, so eight are listed.
  const std::vector expected{8, 1, 12, 0, 10, 13, 9, 13};
  EXPECT_EQ(AtlasIndices(tiles), expected);
  EXPECT_TRUE(Near(Vec3(tiles.partMatrix4x4[5] * host::Vec4(1, 0, 1, 1)), {14, 5, 26}));

  // The same L at twice the resolution, inside a rim of outside cells two wide. `i / 2 - 1` takes
  // 2 and 3 to 0, and 4 and 5 to 1.
  std::vector<uint8_t> doubled(64, 1);
  for (size_t i = 2; i < 6; ++i)
    for (size_t j = 2; j < 6; ++j) doubled[j + i * 8] = bitmap[(j / 2 - 1) + (i / 2 - 1) * 2];
  tiles.AutoTile(doubled, 2);
  EXPECT_EQ(AtlasIndices(tiles), expected);

  tiles.DrawPartCount = 0;
  tiles.AddDrawPart(1, 1, 2, 1);
  EXPECT_EQ(tiles.DrawPartCount, 2);
  tiles.SetBitMap(std::vector<uint8_t>(3));
  EXPECT_TRUE(Logged("no bitmap of 2 x 2"));
}

TEST_F(Borders, TilesAreDrawnInBatchesWithTheMaterialOfTheDistance) {
  TileMap tiles(std::vector<uint8_t>(511), 0.01f, kStart, 511, 1);  // 1024 tiles
  auto draws = [&](bool near, int state) {
    Frames();
    gpu.draws.clear();
    tiles.Update(near, state);
    Eye().Render();
    size_t instances = 0;
    for (const auto& draw : gpu.draws) instances += size_t(draw.instances);
    return instances;
  };
  // Counts what is drawn while the tiles have no material, as the base for the figures below.
  const size_t none = draws(true, 0);
  tiles.SetMaterial(Make<host::Material>("unlit"));
  EXPECT_EQ(draws(true, 0), none);
  EXPECT_EQ(draws(false, 1), none);
  EXPECT_EQ(draws(false, 2), none + 1024);
  tiles.SetNearMaterial(Make<host::Material>("unlit"));
  EXPECT_EQ(draws(true, 1), none + 1024);
}

TEST_F(Borders, EachBorderCellNamesItsOpenSides) {
  // In a mask 1 is open towards -x, 2 towards +z, 4 towards +x and 8 towards -z, so a lone cell
  // has 15. The third case joins two regions at columns 31 and 32, where the cell bits change
  // blocks. The last has one region without width and one of negative height.
  const std::pair<std::vector<CelledRegion>, std::vector<CellInfo>> cases[] = {
      {{{0, 5, 5, 1, 1}}, {{5, 5, 15}}},
      {{{0, 0, 0, 3, 3}}, {{0, 0, 9}, {0, 2, 3}, {1, 0, 8}, {1, 2, 2}, {2, 0, 12}, {2, 2, 6}, {0, 1, 1}, {2, 1, 4}}},
      {{{0, 31, 31, 1, 2}, {0, 32, 31, 1, 2}}, {{31, 31, 9}, {31, 32, 3}, {32, 31, 12}, {32, 32, 6}}},
      {{{0, 0, 0, 0, 4}, {0, 0, 0, 3, -1}}, {}},
  };
  for (const auto& [regions, cells] : cases) EXPECT_EQ(Edge(regions), cells);
  // Cell (1, 1) has all four sides inside, and of its corners only (2, 2) is missing.
  EXPECT_THAT(Edge({{0, 0, 0, 4, 2}, {0, 0, 0, 2, 4}}), testing::Contains(CellInfo{1, 1, CellTexCfg::Mask_InnerCorner_DRT}));
}

TEST_F(Borders, RegionsOverlapAbutOrTouchAtACorner) {
  CelledRegionGroup group(std::make_shared<CellConfig>(1), 0);
  group.AddRegion(host::Rect{0.5f, 0.5f, 1.2f, 1});
  const CelledRegion own = group.RegionsList()[0];
  EXPECT_EQ(own.ToString(), "ID=0, Rect= x:0 z:0 width:2 height:1");
  // Each row places a single cell at x and z beside the group's own (0, 0) and (1, 0). The one at
  // (2, 1) meets them only at a corner, which OverlappedWithEx leaves out and
  // IsAdjacentOrOverlapped counts.
  for (auto [x, z, overlaps, abuts, touches] : {std::tuple(1, 0, true, true, true),
                                                {2, 0, false, true, true},
                                                {0, -1, false, true, true},
                                                {2, 1, false, false, true},
                                                {3, 0, false, false, false}}) {
    CelledRegion other{0, x, z, 1, 1};
    EXPECT_EQ(std::tuple(group.IsOverlapped(other), own.OverlappedWithEx(other), group.IsAdjacentOrOverlapped(other)),
              std::tuple(overlaps, abuts, touches))
        << x << " " << z;
  }
  EXPECT_FALSE(group.CreateMesh());
  EXPECT_TRUE(Logged("CellCfg Not Valid!"));
}

TEST_F(Borders, TheManagerRebuildsOneChangedMeshACall) {
  auto& groups = CelledRegionMgr::Inst();
  auto cells = std::make_shared<CellConfig>(2, CellTexCfg::Normal());
  CelledRegionGroup *first = groups.CreateRegionGroup(1, cells, 1), *second = groups.CreateRegionGroup(2, cells, 1);
  for (CelledRegionGroup* group : {first, second}) group->AddRegion(CelledRegion{7, 3, 4, 1, 1});
  groups.Update();
  // Update has built the first group and left the second pending. The check on the second builds
  // it, so the later Update is free for the first.
  EXPECT_FALSE(first->Mesh()->CheckUpdateMesh());
  EXPECT_TRUE(second->Mesh()->CheckUpdateMesh());

  host::Mesh* mesh = first->Mesh()->GenerateEdgeMesh(false);
  EXPECT_THAT(mesh->Vertices(), ElementsAre(Vec3(6, 0, 8), Vec3(6, 0, 10), Vec3(8, 0, 10), Vec3(8, 0, 8)));
  EXPECT_TRUE(Near(Vec3(mesh->Uvs()[1]), {0.6078f, 0.3922f, 0}, 0.001f));
  EXPECT_TRUE(first->RemoveRegion(7));
  groups.Update();
  EXPECT_EQ(mesh->VertexCount(), 0);
  groups.Dispose();
}

TEST_F(Borders, LineMeshesFollowTheirParameters) {
  MeshCircle ring;
  ring.Step(90);
  ring.Dotted(true);
  Ref<host::Mesh> small = ring.GenerateMesh();
  EXPECT_EQ(ring.GenerateMesh(), small.get());
  const int32_t hash = ring.CalcHash();
  ring.Radius(2);
  EXPECT_EQ(ring.CalcHash(), hash);
  // Vertex 4 opens the second piece drawn, which starts at 180 degrees because piece 1 is skipped.
  // This call also destroys the mesh of radius 1, so `small` reads as null below.
  EXPECT_TRUE(Near(ring.GenerateMesh()->Vertices()[4], {0, 0, -2}));
  EXPECT_FALSE(small);

  Ref<host::Mesh> disc = MeshCircle::CreateCircleMeshWithNormal(90, 3);
  EXPECT_EQ(disc->VertexCount(), 9);
  EXPECT_TRUE(Near(Vec3(disc->Uvs()[2]), {1, 0.5f, 0}));
  host::DestroyNow(disc);

  MeshLines lines;
  lines.AddLines(Vec3(0), Vec3(1));
  EXPECT_EQ(lines.GenerateMesh()->SubmeshAt(0).topology, host::Topology::Lines);
  lines.ClearLines();
  EXPECT_EQ(lines.GenerateMesh()->VertexCount(), 0);
}

}  // namespace
