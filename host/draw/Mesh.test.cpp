/*
 * Builds meshes one part at a time and reads every part back, then checks that data which doesn't
 * fit is refused and leaves the mesh as it was.
 */
#include "host/draw/Mesh.h"

#include <gtest/gtest.h>

using namespace host;

TEST(Mesh, IsMadePartByPart) {
  Mesh mesh;
  mesh.Vertices(std::array{Vec3(0, 0, 0), Vec3(0, 2, 0), Vec3(4, 0, 0)});
  mesh.Uvs(std::array{Vec2(0, 0), Vec2(0, 1), Vec2(1, 0)});
  mesh.Triangles(std::array{0, 1, 2});
  mesh.Uvs(std::array{Vec4(1), Vec4(2), Vec4(3)}, 3);
  mesh.Uvs(std::array{Vec4(0.5f), Vec4(0, 1, 0, 0), Vec4(1, 0, 0, 0)}, 0);  // now with four numbers each
  mesh.Colors(std::array{Color32{1, 2, 3, 4}, Color32(), Color32()});
  mesh.RecalculateNormals();
  EXPECT_EQ(mesh.Vertices()[2], Vec3(4, 0, 0));
  // The edges (0, 2, 0) and (4, 0, 0) have the cross product (0, 0, -8), which is (0, 0, -1) at
  // length one.
  EXPECT_EQ(mesh.Normals()[1], Vec3(0, 0, -1)) << "clockwise faces look at the viewer";
  EXPECT_EQ(mesh.Uvs()[0], Vec4(0.5f));
  EXPECT_EQ(mesh.Uvs(3)[2], Vec4(3));
  EXPECT_TRUE(mesh.Uvs(1).empty());
  EXPECT_EQ(mesh.Colors()[0], (Color32{1, 2, 3, 4}));
  EXPECT_EQ(mesh.Bounds().Max(), Vec3(4, 2, 0));

  mesh.Indices(std::array{0, 1, 1, 2}, Topology::Lines, 2);
  mesh.Triangles(std::array{2, 1, 0, 0, 1, 2}, 0);
  EXPECT_EQ(mesh.SubmeshCount(), 3);
  // Six in submesh 0, none in submesh 1, which exists only because 2 was filled, and four in
  // submesh 2.
  EXPECT_EQ(mesh.IndexCount(), 10);
  EXPECT_EQ(mesh.Triangles(2), (std::vector<int>{0, 1, 1, 2}));

  mesh.BoneWeights(std::vector(3, Vec4(1, 2, 3, 4)), std::vector(3, Vec4(0.1f, 0.6f, 0, 0.3f)));
  // Joints move together with their weights: 0.6 belongs to joint 2, 0.3 to 4, 0.1 to 1 and 0 to
  // 3.
  EXPECT_EQ(mesh.Joints()[2], Vec4(2, 4, 1, 3)) << "the heaviest first";
  EXPECT_EQ(mesh.Weights()[2], Vec4(0.6f, 0.3f, 0.1f, 0));
}

TEST(Mesh, RefusesWhatDoesntFit) {
  Mesh mesh;
  std::array<Vec3, 3> places{};
  mesh.Vertices(places);
  mesh.Triangles(std::array{0, 1, 2});
  EXPECT_THROW(mesh.Triangles(std::array{0, 1, 3}), std::out_of_range);
  EXPECT_THROW(mesh.Triangles(std::array{0, 1, -1}), std::out_of_range);
  // The triangle still names vertex 2, so two vertices are too few.
  EXPECT_THROW(mesh.Vertices(std::span(places).first(2)), std::out_of_range);
  EXPECT_THROW(mesh.Normals(std::span(places).first(2)), std::invalid_argument);
  EXPECT_EQ(mesh.VertexCount(), 3);
  EXPECT_EQ(mesh.Triangles(), (std::vector<int>{0, 1, 2}));
}
