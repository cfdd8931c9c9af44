/*
 * Runs the components that follow the map's camera in a live scene and checks where they end up.
 * Each test moves the camera through Control() or swaps it, lets frames pass, then reads
 * positions, visibility and logs.
 */
#include "host/draw/Camera.h"
#include "host/draw/Material.h"
#include "host/draw/MeshRenderer.h"
#include "host/objects/GameObject.h"
#include "host/objects/Transform.h"
#include "render/passes/CSBigMapCloud.h"
#include "render/passes/CSOceanTraceCamera.h"
#include "render/passes/ScriptableRendererDataExternal.h"
#include "worldmap/scene/Scene.h"
#include "worldmap/view/ActiveMap.h"
#include "worldmap/view/camera/CameraControlComponent.h"
#include "worldmap/view/camera/SlgCamera.h"
#include "worldmap/view/environment/AmbientProfiles.h"
#include "worldmap/view/testing/ViewTest.h"

using namespace Velkin::BigSceneFx;
using host::GameObject;

namespace {

using MapFollowers = ViewTest;

// The cloud is hidden near the ground and shown from a distance of 200. The parent keeps its own
// Height of 140 and takes only x and z from the place looked at.
TEST_F(MapFollowers, CloudsShowFromAfarOverThePlaceThatIsLookedAt) {
  auto* clouds = GameObject::Create("clouds")->AddComponent<CSBigMapCloud>();
  clouds->Height = 140;
  GameObject* cloud = GameObject::Create("cloud", clouds->transform());
  Frames();
  EXPECT_FALSE(cloud->ActiveSelf());
  // Copied while its child is hidden: the copy has to show its own child later, not the
  // original's.
  GameObject* copy = GameObject::Instantiate(clouds->gameObject());
  Control().ResetPos({520, 105, 480}, 200);
  Frames(3);
  EXPECT_TRUE(cloud->ActiveSelf() && copy->transform()->Child(0)->gameObject()->ActiveSelf());
  EXPECT_TRUE(Near(clouds->transform()->Position(), {520, 140, 480}));
  // Disabling must hide the cloud at once, with no frame in between.
  clouds->Enabled(false);
  EXPECT_FALSE(cloud->ActiveSelf());
}

TEST_F(MapFollowers, TheOceanMovesByWholeTexelsAndFadesAsTheCameraRises) {
  auto* renderer = GameObject::Create("ocean")->AddComponent<host::MeshRenderer>();
  renderer->SharedMaterial(Make<host::Material>());
  auto* ocean = renderer->gameObject()->AddComponent<CSOceanTraceCamera>();
  ocean->oceanMeshTexelNum = 20;  // of 10 units
  Frames();
  ocean->oceanHeight = 105;
  ocean->endHeight = 115;
  ocean->startHeight = 125;
  // Heights above the ground at 105. The fade runs from 1 at 115 to 0 at 125, so 17.5 above is
  // 122.5 and gives (125 - 122.5) / 10 = 0.25.
  for (auto [above, fade] : {std::pair{8.f, 1.f}, {17.5f, 0.25f}, {30.f, 0.f}}) {
    // ResetPos takes a distance along the view; dividing by the sine of the 50 degree pitch gives
    // the distance that yields this height.
    Control().ResetPos({524, 105, 487}, above / std::sin(glm::radians(50.f)));
    Frames(3);
    EXPECT_NEAR(renderer->SharedMaterial()->GetFloat("_Fade"), fade, 0.01) << above;
    EXPECT_EQ(renderer->Enabled(), fade > 0) << above;
    // Texels of 10 units, rounded down: 524 becomes 520 and 487 becomes 480, where rounding to the
    // nearest would give 490.
    EXPECT_TRUE(Near(ocean->transform()->Position(), {520, 105, 480})) << above;
  }

  host::Transform* next = GameObject::Create("the next map's camera")->transform();
  // Looks straight down, so the place looked at lies right below, at 305, 305.
  next->LocalPose({305, 110, 305}, host::FromEuler({90, 0, 0}), host::Vec3(1));
  ActiveSlgCamera()->CameraTransform(next);
  Frames();
  EXPECT_TRUE(Near(ocean->transform()->Position(), {300, 105, 300}));

  auto* bare = GameObject::Create("bare")->AddComponent<CSOceanTraceCamera>();
  Frames();
  EXPECT_TRUE(Logged("not found MeshRenderer") && !bare->Enabled());
}

TEST_F(MapFollowers, TheMainCameraNamesItsRenderer) {
  using Renderers = ScriptableRendererDataExternal;
  host::RendererData* first = Renderers::ScriptableRendererData();
  Eye().RendererIndex(0);
  EXPECT_EQ(Renderers::CurCameraScriptableRendererData(), first);
  // An index without a renderer gives null and a log entry.
  Eye().RendererIndex(9);
  EXPECT_TRUE(!Renderers::CurCameraScriptableRendererData() && Logged("there is no renderer 9"));
}

}  // namespace
