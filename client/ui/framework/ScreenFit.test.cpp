/*
 * Checks two components on a bare canvas: the fitter that insets a panel by the height of the
 * screen cutout, and the colour mask that passes its settings on in the extra vertex data of an
 * image. Both do their work during a frame, so each change is followed by Run(0) before the result
 * is read.
 */
#include "host/draw/Sprite.h"
#include "ui/framework/ColorMaskMeshModify.h"
#include "ui/framework/SuperWideScreenFitter.h"
#include "ui/framework/UITest.h"

using namespace VlkGame;
using host::GameObject;
using host::ScreenOrientation;
using host::Vec4;

namespace {

class ScreenFit : public UITest {};

TEST_F(ScreenFit, PanelsKeepClearOfTheNotch) {
  UI::Externals::GetScreenCutoutHeight = [] { return 80.0f; };
  GameObject* canvas = GameObject::CreateWith<host::RectTransform>("canvas");
  canvas->AddComponent<host::Canvas>()->RenderMode(host::RenderMode::ScreenSpaceCamera);
  canvas->GetComponent<host::Canvas>()->WorldCamera(camera);
  Run(0);
  auto* rect = Node(canvas, "panel")->transform()->rectTransform();
  rect->Anchors({0, 0}, {1, 1});
  auto* fitter = rect->gameObject()->AddComponent<SuperWideScreenFitter>();
  struct Case {
    ScreenOrientation orientation;
    bool onOneSide, inverse;
    float left, right;
  };
  // Neighbouring rows differ in orientation, and new ones must too: the fitter does nothing while
  // inset and orientation are the same, even if its flags have changed. One-sided with
  // LandscapeRight, the left offset is 0 and the right one -80.
  for (const Case& c : {Case{ScreenOrientation::LandscapeLeft, false, false, 80, -80},
                        {ScreenOrientation::LandscapeRight, false, true, -80, 80},
                        {ScreenOrientation::LandscapeLeft, true, false, 80, 0},
                        {ScreenOrientation::LandscapeRight, true, false, 0, -80}}) {
    host::Screen::Orientation(c.orientation);
    fitter->asymetricalSafeZone = c.onOneSide;
    fitter->inverseExtend = c.inverse;
    Run(0);
    EXPECT_NEAR(rect->OffsetMin().x, c.left, 0.01f);
    EXPECT_NEAR(rect->OffsetMax().x, c.right, 0.01f);
  }
  host::Screen::Orientation(ScreenOrientation::Unknown);
  UI::Externals::GetScreenCutoutHeight = nullptr;
}

TEST_F(ScreenFit, TheColourMaskTravelsWithTheVertices) {
  host::Sprite sprite;
  GameObject* canvas = GameObject::CreateWith<host::RectTransform>("canvas");
  canvas->AddComponent<host::Canvas>();
  auto* image = Panel(canvas, "image", {10, 40})->GetComponent<host::Image>();
  image->Sprite(&sprite);
  auto* mask = image->gameObject()->AddComponent<ColorMaskMeshModify>();
  Run(0);
  EXPECT_FALSE(image->Mesh().HasExtra());
  mask->MaskProgress = 0.5f;
  mask->BaseSizeY = 7;
  mask->MaskColor = {1, 0, 0, 1};
  // The mask's fields are plain values, so the image has to be told to build its mesh again.
  image->SetVerticesDirty();
  Run(0);
  const auto& extra = image->Mesh().ReadExtra();
  ASSERT_EQ(extra.size(), 4u);
  // Progress goes into uv1.x, and uv1.y tells the first vertex (0) from the second (1).
  EXPECT_TRUE(extra[0].uv1 == Vec4(0.5f, 0, 0, 0) && extra[1].uv1 == Vec4(0.5f, 1, 0, 0));
  EXPECT_TRUE(extra[0].tangent == Vec4(1, 0, 0, 1) && extra[0].uv2 == Vec4(0, 7, 0, 0));
  EXPECT_EQ(ColorMaskMeshModify::LinearToGamma(ColorMaskMeshModify::GammaToLinear(1)), 1);
}

}  // namespace
