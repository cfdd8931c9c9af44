/*
 * Checks with a loaded prefab that taps show effects at the right place, at most five together and
 * each for a second, and that switching them off hides them.
 */
#include "game/input/CommonInputEventHandler.h"

#include "facade/Touch.h"
#include "host/objects/Scene.h"
#include "ui/framework/FrameMgr.h"
#include "worldmap/view/testing/ViewTest.h"

using host::GameObject;

namespace {

struct TapEffects : Velkin::BigSceneFx::ViewTest {
  TapEffects() : ViewTest(Files{{"ui/ui_click_01.prefab", R"({"children": [{"name": "Ripple"}]})"}}) {}
};

TEST_F(TapEffects, FiveShowAtATimeForASecondUnlessTheyAreSwitchedOff) {
  VlkGame::FrameMgr::Inst().uiCamera = &Eye();
  SlgGame::CommonInputEventHandler taps;
  taps.Start();
  // Taps do nothing until the asset has arrived, so this one is repeated until its effect shows.
  ASSERT_TRUE(Until([&] {
    taps.PlayClickEffect({100, 100, 5});
    return GameObject::Find("Ripple") != nullptr;
  }));
  host::Scene* scene = GameObject::Find("Ripple")->scene();
  auto showing = [&] {
    return std::ranges::count_if(scene->Roots(),
                                 [](host::Transform* root) { return root->Find("Ripple") && root->gameObject()->ActiveSelf(); });
  };
  EXPECT_TRUE(
      Velkin::BigSceneFx::Near(GameObject::Find("Ripple")->transform()->Position(), Eye().ScreenToWorldPoint({100, 100, 5})));
  Seconds(0.5f);
  // One copy still shows, so four of these six taps find a free one.
  for (int tap = 0; tap < 6; ++tap) taps.PlayClickEffect({200, 100, 5});
  EXPECT_EQ(showing(), 5);
  Seconds(0.6f);
  taps.Update();
  // The first effect is 1.1 seconds old and gone; the other four are at 0.6.
  EXPECT_EQ(showing(), 4);
  SlgGame::Facade::Touch::CloseTouchScreenEffect(true);
  EXPECT_EQ(showing(), 0);
  taps.Dispose();
}

}  // namespace
