/*
 * Checks the conversions with an orthographic camera on a screen of 1000 by 2000, where one unit
 * of the world is 100 pixels and the world's origin lies at pixel (500, 1000). The last test is
 * about SlowUpdateUtil instead and moves the clock by hand.
 */
#include "ui/framework/CameraUtils.h"

#include "engine/core/D.h"
#include "facade/CameraRenderTarget.h"
#include "host/base/Clock.h"
#include "host/base/LogLines.h"
#include "host/canvas/Canvas.h"
#include "host/canvas/RectTransform.h"
#include "host/device/Screen.h"
#include "host/draw/Camera.h"
#include "host/objects/GameObject.h"
#include "host/objects/Loop.h"
#include "host/objects/Scene.h"
#include "ui/framework/FrameMgr.h"
#include "util/SlowUpdateUtil.h"

using namespace host;
using SlgGame::CameraUtils;

namespace {

// Size 10 is half the height in view, and the screen's proportions make the width half of the full
// 20. The tag makes this the main camera, which calls without a camera fall back on.
struct Cameras : testing::Test {
  Cameras() {
    Screen::Resize(1000, 2000);
    camera = GameObject::Create("camera")->AddComponent<Camera>();
    camera->gameObject()->Tag("MainCamera");
    camera->Orthographic(true);
    camera->OrthographicSize(10);  // sees 10 by 20
  }
  ~Cameras() override { Scene::UnloadAll(); }
  Camera* camera;
};

TEST_F(Cameras, TellWhatIsInView) {
  EXPECT_TRUE(CameraUtils::IsPosInCameraView({4.9f, 9.9f, 5}));
  EXPECT_FALSE(CameraUtils::IsPosInCameraView({5, 0, 5}));  // on the border
  EXPECT_FALSE(CameraUtils::IsPosInCameraView({0, 0, camera->NearClip()}));
  // The point shifted left lies at 4, within the border at 5. From 8 it only gets to 6, so the
  // next one fails.
  EXPECT_TRUE(CameraUtils::IsPosInCameraViewWithOffset({6, 0, 5}, 2));
  EXPECT_FALSE(CameraUtils::IsPosInCameraViewWithOffset({8, 0, 5}, 2));

  VlkGame::D::EnableError = true;
  LogLines log;
  EXPECT_EQ(CameraUtils::ScreenPointToRayExtend(nullptr, {1, 1, 0}).direction, Vec3(0));
  EXPECT_EQ(log.Take(), "ScreenPointToRayExtend Camera is Null!\n");
  VlkGame::D::EnableError = false;
  DestroyNow(camera->gameObject());
  // No camera is given and no main one is left, so the answer is no, without an error.
  EXPECT_FALSE(CameraUtils::IsPosInCameraView({0, 0, 5}));
}

TEST_F(Cameras, CountInPixelsOfTheScreenWhateverTheyDrawInto) {
  RenderTexture target(100, 200);
  camera->TargetTexture(&target);
  auto x = [&] { return CameraUtils::WorldToScreenPointExtend(camera, {0, 0, 5}).x; };
  // The middle of a target 100 wide; once the hook is on, the same point is the middle of the
  // screen, 500.
  EXPECT_FLOAT_EQ(x(), 50);
  SlgGame::Facade::CameraRenderTarget::UseIntermediateRT = [] { return true; };
  EXPECT_FLOAT_EQ(x(), 500);
  camera->transform()->Position({1, 0, 0});
  // The camera has moved by one unit, but the copy is not refreshed in this frame and still says
  // 500. In the next frame it is, and the point moves 100 pixels left to 400.
  CameraUtils::SynTimeFrameCount = Clock::FrameCount();  // the copy counts as current
  EXPECT_FLOAT_EQ(x(), 500);
  Loop::Run(1);
  EXPECT_FLOAT_EQ(x(), 400);
  // The hook is static and would reach into later tests, and the target is a local that the camera
  // must not keep.
  SlgGame::Facade::CameraRenderTarget::UseIntermediateRT = nullptr;
  camera->TargetTexture(nullptr);
}

TEST_F(Cameras, PlaceWindowsOverTheWorld) {
  auto* canvas = GameObject::CreateWith<RectTransform>("canvas");
  canvas->AddComponent<Canvas>()->RenderMode(RenderMode::ScreenSpaceCamera);
  canvas->GetComponent<Canvas>()->WorldCamera(camera);
  canvas->GetComponent<Canvas>()->PlaneDistance(50);
  Canvas::ForceUpdateCanvases();
  auto* element = GameObject::CreateWith<RectTransform>("element", canvas->transform());
  VlkGame::FrameMgr::Inst().uiCamera = camera;
  Vec3 over = CameraUtils::WorldPointInCanvasRectTransform({2, 3, 5}, element);
  // The point keeps its place on the screen but moves to the canvas's plane, 50 away from the
  // camera.
  EXPECT_LT(glm::distance(over, Vec3(2, 3, 50)), 1e-3f);
  // Counted from the middle of the canvas: 2 and 3 units at 100 pixels each.
  EXPECT_LT(glm::distance(CameraUtils::WorldPointInRootCanvasPoint({2, 3, 5}, element), Vec2(200, 300)), 0.1f);

  // The side margin is 200, and both limits of the height are at 1700. The first element is only
  // pushed inward, the second only lifted.
  for (auto [from, to] : {std::pair{Vec2(100, 1700), Vec2(200, 1700)}, {Vec2(500, 1000), Vec2(500, 1700)}}) {
    element->transform()->Position(camera->ScreenToWorldPoint({from, 50}));
    CameraUtils::AdjustUIPos(element->transform()->rectTransform());
    EXPECT_LT(glm::distance(CameraUtils::WorldToScreenPoint(camera, element->transform()->Position()), to), 0.1f);
  }
}

TEST(SlowUpdateUtil, RunsEverySoOften) {
  Clock::DriveByHand();
  auto after = [](double seconds) {
    Clock::Advance(seconds);
    Clock::NextFrame();
    return SlgGame::SlowUpdateUtil::CheckNeedUpdateLogic();
  };
  EXPECT_TRUE(after(0.07));
  EXPECT_FALSE(after(0.03));
  EXPECT_FALSE(SlgGame::SlowUpdateUtil::IsUpdateFrame());
  SlgGame::SlowUpdateUtil::SetFrameTimeScale(0.25f);
  // No time is added here: what was too little a moment ago is enough under the scale of 0.25.
  EXPECT_TRUE(after(0));
  EXPECT_TRUE(after(0.017));
  // Scale and clock are shared by the whole program, so both are put back for the tests that
  // follow.
  SlgGame::SlowUpdateUtil::SetFrameTimeScale();
  Clock::DriveByItself();
}

}  // namespace
