/*
 * Builds widgets in a small scene, runs frames and compares the meshes that come out: the bands
 * and fans of PolygonUI, the window that UIImageClipper cuts from a sprite, the outline of
 * FastOutline and the colours of Gradient. The shapes are small enough to work out each expected
 * value by hand. PolygonUI and UIImageClipper mark their mesh dirty and leave the building to a
 * frame, so the tests call Run before they read it.
 */
#include "host/draw/Mesh.h"
#include "ui/widgets/WidgetTest.h"
#include "ui/widgets/meshes/FastOutline.h"
#include "ui/widgets/meshes/PolygonUI.h"
#include "ui/widgets/meshes/UIImageClipper.h"
#include "ui/widgets/text/Gradient.h"

using namespace host;
using VkGUI::PolygonUI;
using enum VkGUI::ePloygonPlayAnimationStyle;

namespace {

class Meshes : public VkGUI::WidgetTest {
 protected:
  // Of 100 by 100, of which the padding is not stored.
  Sprite* Padded(Vec4 padding) {
    // Padding is left, bottom, right, top: {10, 0, 0, 20} leaves 90 by 80 stored.
    Rect stored{0, 0, 100 - padding.x - padding.z, 100 - padding.y - padding.w};
    return Asset<Sprite>(Asset<Texture>(int(stored.width), int(stored.height)), stored, Vec2(0.5f), 100.0f, Vec4(0), padding);
  }
};

TEST_F(Meshes, ABandComesAndGoesTwoTrianglesAStep) {
  auto* band = Add<PolygonUI>(screen, "Band");
  band->PlayAniamtionEffectObj = Node(band->gameObject(), "Tip");
  auto points = std::make_shared<std::vector<Vec2>>();
  auto indices = std::make_shared<std::vector<int>>();
  // Four pairs of vertices make a band of three quads. Each quad takes six indices, which is what
  // one animation step covers.
  for (int x = 0; x < 4; ++x) points->insert(points->end(), {{10 * x, 0}, {10 * x, 4}});
  for (int i = 0; i < 6; i += 2) indices->insert(indices->end(), {i, i + 1, i + 2, i + 2, i + 1, i + 3});
  // After each step: how many triangles from which vertex, and where the tip is.
  std::pair<VkGUI::ePloygonPlayAnimationStyle, std::string> cases[] = {{Show_Forward, "2/0@10 4/0@20 done 6/0@30 "},
                                                                       {Show_Back, "2/4@30 4/2@30 done 6/0@30 "},
                                                                       {Hide_Forward, "4/0@20 2/0@10 done 6/0@30 "},
                                                                       {Hide_Back, "4/2@30 2/4@30 done 6/0@30 "}};
  for (auto [style, steps] : cases) {
    band->SetVertices(points, indices, nullptr, style);
    // 18 indices are three steps, so 1.5 seconds give 0.5 a step and a run of 0.51 takes one.
    band->SetPlayAnimation(style, 1.5f, [&] { heard += "done "; });
    for (int step = 0; step < 3; ++step) {
      Run(0.51f);
      const auto& triangles = band->Mesh().triangles;
      heard += Format("{0}/{1}@{2} ", triangles.size() / 3, triangles.at(0),
                      band->PlayAniamtionEffectObj->transform()->LocalPosition().x);
    }
    EXPECT_EQ(Heard(), steps);
    band->SetPlayAnimation(style, 0.6f, [&] { heard += "in time"; });
    Run(0.65f, 0.3f);
    EXPECT_EQ(Heard(), "in time");
  }
  // The band has 8 vertices, so index 99 drops the last of six triangles. Changing the shared list
  // marks nothing dirty; the test has to.
  indices->back() = 99;
  band->SetVerticesDirty();
  Run(0);
  EXPECT_EQ(band->Mesh().triangles.size(), 15u) << "the list is the caller's, and a triangle without its vertex is left out";
}

TEST_F(Meshes, AnOutlineIsAFanAroundTheObject) {
  auto* fan = Add<PolygonUI>(screen, "Fan");
  fan->SetPositions({{10, 0, 0}, {20, 0, 0}, {20, 10, 0}});
  Run(0);
  EXPECT_TRUE(fan->Mesh().vertices.empty());
  fan->Sprite(Padded(Vec4(0)));
  Run(0);
  const auto& vertices = fan->Mesh().vertices;
  ASSERT_EQ(vertices.size(), 9u);
  // Vertex 6 opens the third triangle at the centre, and vertex 8 closes the outline on the first
  // point.
  EXPECT_TRUE(vertices[6].position == Vec3(0) && vertices[8].position == Vec3(10, 0, 0) && vertices[8].uv == Vec2(1, 0));
}

TEST_F(Meshes, AWindowOfTheSpriteFillsTheImage) {
  struct {
    Vec4 padding, window;
    Vec4 place, uv;  // left, bottom, right, top
  } cases[] = {{Vec4(0), {-0.5f, 0, 2, 1}, {-100, -50, 100, 50}, {0, 0, 1, 1}},
               {Vec4(0), {0.25f, 0, 0.75f, 1}, {-100, -50, 100, 50}, {0.25f, 0, 0.75f, 1}},
               {{10, 0, 0, 20}, {0.05f, 0.4f, 1, 0.9f}, {-90, -50, 100, 40}, {0, 0.5f, 1, 1}}};
  for (auto one : cases) {
    auto* image = Add<Image>(screen, "Image", {200, 100});
    image->Sprite(Padded(one.padding));
    image->gameObject()->AddComponent<SlgGame::UIImageClipper>()->ClipUV(one.window);
    Run(0);
    const UIMesh& mesh = image->Mesh();
    // In the third case the window starts at 0.05, inside padding that ends at 0.1, so the quad
    // moves in by 0.05 of 200, to -90. Its lower edge, 0.4, is halfway up the stored 0.8, hence
    // the texture coordinate 0.5.
    EXPECT_LT(glm::distance(Vec4(Vec2(mesh.vertices[0].position), Vec2(mesh.vertices[2].position)), one.place), 0.001f);
    EXPECT_LT(glm::distance(Vec4(mesh.vertices[0].uv, mesh.vertices[2].uv), one.uv), 0.001f);
    EXPECT_NEAR(mesh.ReadExtra().at(0).uv1.x, (one.place.x + 100) / 200, 0.001f);
    // The clipper leaves a sliced image alone, so the extra vertex data goes, and 10 of padding in
    // 100 becomes 20 in 200.
    image->Type(ImageType::Sliced);
    Run(0);
    EXPECT_FALSE(mesh.HasExtra());
    EXPECT_NEAR(mesh.vertices[0].position.x, -100 + 2 * one.padding.x, 0.001f) << "a plain image leaves the padding empty";
  }
}

TEST_F(Meshes, AMeshIsOutlinedOnce) {
  auto* outline = Panel(screen, "Image")->AddComponent<FastOutline>();
  Run(0);
  EXPECT_EQ(outline->GetComponent<Image>()->Mesh().vertices.size(), 8u) << "a shadow on the canvas";
  auto outlined = [&](float first) {
    Mesh* mesh = Asset<Mesh>();
    mesh->Vertices(std::vector<Vec3>{{first, 0, 0}, {0, 1, 0}, {1, 1, 0}, {1, 0, 0}});
    mesh->Triangles(std::vector{0, 1, 2, 2, 3, 0});
    outline->ModifyMesh(*mesh);
    EXPECT_EQ(mesh->VertexCount(), 30);
    return mesh->Vertices()[6];
  };
  EXPECT_EQ(outlined(0), Vec3(1, 1, 0));
  // The new distance alone doesn't replace the kept outline, as the vertex count and the first
  // vertex are unchanged. The mesh that starts at x = 1 shows it: (1 + 5, 0 - 5).
  outline->EffectDistance({5, 5});
  EXPECT_EQ(outlined(0), Vec3(1, 1, 0));
  EXPECT_EQ(outlined(1), Vec3(6, -5, 0));
}

TEST_F(Meshes, AGradientRunsDownOrAcross) {
  GameObject* node = Panel(screen, "Image");
  node->GetComponent<Image>()->Color({1, 0.5f, 1, 1});
  auto* gradient = node->AddComponent<VkGUI::Gradient>();
  for (auto [down, greens] : {std::pair(true, "0 128 128 0 "), {false, "128 128 0 0 "}}) {
    gradient->topToBottom = down;
    gradient->TopColor({255, 255, 255, 255});
    Run(0);
    // The order is bottom left, top left, top right, bottom right. The image's green of 0.5 scales
    // the gradient, so 128 appears on the top pair, or on the left pair when it runs across.
    for (const UIVertex& vertex : node->GetComponent<Image>()->Mesh().vertices) heard += Format("{0} ", vertex.color.g);
    EXPECT_EQ(Heard(), greens);
  }
}

}  // namespace
