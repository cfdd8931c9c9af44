/*
 * Checks the overlay's camera line on a map view, first on the world map and then at home.
 */
#include "diagnostics/debug/UIDebugFPSLogic.h"

#include "game/GameState.h"
#include "host/canvas/Text.h"
#include "worldmap/view/testing/ViewTest.h"

using namespace SlgGame;

namespace {

using OverlayOnTheMap = Velkin::BigSceneFx::ViewTest;

TEST_F(OverlayOnTheMap, TellsWhereTheCameraLooks) {
  auto node = [](const char* name, host::GameObject* parent) {
    auto* made = host::GameObject::CreateWith<host::RectTransform>(name, parent ? parent->transform() : nullptr);
    return made->AddComponent<host::Text>();
  };
  host::GameObject* root = node("overlay", nullptr)->gameObject();
  host::Text* info = node("Text", root);
  node("BtnTxtGM", node("GMTool", root)->gameObject());
  auto* overlay = new UIDebugFPSLogic;
  overlay->Init(root);
  // One frame of 0.3 seconds just reaches the refresh limit. The second Update below runs without
  // a new frame, adds the same 0.3 again and so refreshes once more.
  Frames(1, 0.3f);
  overlay->Update();
  EXPECT_THAT(info->text(),
              testing::MatchesRegex(R"( LOD: . VL:. ViewPos: \(500.00, .*, 500.00\) ViewDist: 50.00 VisibleCell: [0-9]+)"));

  UIDebugFPSLogic::WorldPosToInHomeGirdInfo = [](const host::Vec3& at) { return Format("column {0}", at.x); };
  GameState::HomeState(EHomeState::InHome);
  overlay->Update();
  // Shared state, so it goes back as soon as the overlay has used it.
  GameState::HomeState(EHomeState::None);
  EXPECT_THAT(info->text(), testing::MatchesRegex(" ViewPos: .* ViewDist: 50.00\n column 500"));
  overlay->Dispose();
  host::DestroyNow(overlay);
}

}  // namespace
