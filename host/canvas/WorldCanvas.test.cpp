/*
 * Checks canvases that stand in the world: the order in which two cameras draw them and the order
 * in which a screen point hits them. Two signs stand at z 5 and 10 between cameras that face each
 * other. A third canvas then becomes a camera's screen, and at last the front camera stops seeing
 * the signs' layer.
 */
#include "host/canvas/CanvasTest.h"
#include "host/canvas/EventSystem.h"
#include "host/canvas/Graphic.h"
#include "host/draw/Camera.h"
#include "host/draw/RecordingGpu.h"

using namespace host;

namespace {

class WorldCanvas : public CanvasTest {
 protected:
  // One unit a side.
  static GameObject* Sign(float z) {
    Canvas* sign = Add<Canvas>(nullptr);
    sign->RenderMode(RenderMode::WorldSpace);
    sign->gameObject()->AddComponent<GraphicRaycaster>();
    sign->gameObject()->Layer(3);
    sign->transform()->LocalScale(Vec3(0.01f));
    sign->transform()->Position({0, 0, z});
    return Add<Graphic>(sign->transform())->gameObject();
  }
};

}  // namespace

TEST_F(WorldCanvas, IsDrawnFromFarToNearByEachCameraAndHitFromNearToFar) {
  RecordingGpu gpu;
  Camera *front = GameObject::Create("front")->AddComponent<Camera>(), *back = GameObject::Create("back")->AddComponent<Camera>();
  front->gameObject()->Tag("MainCamera");
  back->transform()->Position({0, 0, 20});
  back->transform()->EulerAngles({0, 180, 0});
  back->Depth(1);
  GameObject *near = Sign(5), *far = Sign(10);
  auto drawn = [&] {
    gpu.draws.clear();
    // One frame on a cleared list, so the depths are those of this frame's draws, in order.
    Loop::Run(1);
    std::vector<float> depths;
    for (const auto& draw : gpu.draws) depths.push_back(draw.worlds[0][3].z);
    return depths;
  };
  auto hit = [](Vec2 point) {
    std::vector<RaycastResult> hits;
    EventSystem::RaycastAll(point, hits);
    std::vector<GameObject*> objects;
    for (const RaycastResult& one : hits) objects.push_back(one.gameObject);
    return objects;
  };
  // The front camera at 0 draws 10 before 5. The back one at 20 looks the other way, so 5 is its
  // farther sign, 15 units off against 10.
  EXPECT_EQ(drawn(), (std::vector<float>{10, 5, 5, 10}));
  EXPECT_EQ(gpu.draws[0].state.zTest, 4) << "walls hide it";
  EXPECT_EQ(hit({400, 300}), (std::vector{near, far}));
  // Half a unit at distance 5 looks twice as wide as at 10, so 40 pixels to the side only the near
  // sign is still under the point.
  EXPECT_EQ(hit({440, 300}), (std::vector{near}));

  // Under one camera a screen is one canvas among the others; a later camera's covers them all.
  GameObject* screen = Sign(0);
  auto* canvas = screen->transform()->Parent()->GetComponent<Canvas>();
  canvas->RenderMode(RenderMode::ScreenSpaceCamera);
  canvas->WorldCamera(front);
  // Between the signs at 5 and 10, hence the middle place among the hits.
  canvas->PlaneDistance(7);
  Loop::Run(1);
  EXPECT_EQ(hit({400, 300}), (std::vector{near, screen, far}));
  canvas->WorldCamera(back);
  Loop::Run(1);
  EXPECT_EQ(hit({400, 300}), (std::vector{screen, near, far}));
  canvas->Enabled(false);

  // Mask 1 holds layer 0 alone, and the signs are in layer 3. The back camera still draws them,
  // yet nothing is hit.
  front->CullingMask(1);
  EXPECT_EQ(drawn(), (std::vector<float>{5, 10}));
  EXPECT_TRUE(hit({400, 300}).empty());
}
