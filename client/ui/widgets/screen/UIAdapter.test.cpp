/*
 * Sets up a screen with a safe area and cutouts, then checks the offsets or anchors that the three
 * adapters give their panels. The expected numbers combine the strips in pixels, the ratio of
 * canvas to screen and the offsets from the hooks. The hooks are set before the adapter is added,
 * because it reads them on being enabled.
 */
#include "ui/widgets/screen/UIAdapter.h"

#include "facade/UI.h"
#include "ui/widgets/WidgetTest.h"

using namespace SlgGame;
using host::Rect;
using host::Screen;
using host::Vec4;

namespace {

class Adapters : public VkGUI::WidgetTest {
 protected:
  static void Show(int width, int height, Rect safe, std::vector<Rect> cutouts = {}) {
    Screen::Resize(width, height);
    Screen::SafeArea(safe);
    Screen::Cutouts(std::move(cutouts));
    // Raised last: the adapters ignore the arguments and read the size and the areas from Screen.
    Facade::UI::OnScrrenInfoChange(width, height, Screen::Orientation());
  }
  static Vec4 Offsets(const host::RectTransform* rect) { return glm::round(Vec4(rect->OffsetMin(), rect->OffsetMax())); }
};

TEST_F(Adapters, PanelsKeepClearOfNotches) {
  Facade::UI::GetOffsetLeft = {screen, [] { return 1; }};
  Facade::UI::GetOffsetRight = {screen, [] { return 20; }};
  Facade::UI::GetOffsetTop = {screen, [] { return 3; }};
  auto* adapter = Add<UIAdapter>();
  Run(0);
  struct Case {
    Rect safe;
    std::vector<Rect> cutouts;
    Vec4 offsets;
  };
  for (const auto& [safe, cutouts, offsets] : {
           Case{{0, 0, 2400, 1170}, {}, {1, 0, -20, -3}},
           Case{{0, 0, 2300, 1170}, {}, {1, 0, -65, -3}},
           Case{{80, 0, 2320, 1170}, {}, {81, 0, -9, -3}},
           Case{{80, 0, 2320, 1170}, {{0, 500, 60, 100}}, {61, 0, -9, -3}},
           Case{{0, 0, 2400, 1120}, {}, {1, 0, -20, -103}},
           Case{{0, 40, 2400, 1130}, {{900, 0, 100, 30}}, {1, 0, -20, -63}},
       }) {
    Show(2400, 1170, safe, cutouts);
    EXPECT_EQ(Offsets(adapter->Widget()), offsets);
  }
  Facade::UI::OnOffsetChange(5, 6);
  Facade::UI::OnOffsetChangeY(7, 8);
  adapter->Enabled(false);
  Facade::UI::OnOffsetChange(0, 0);
  // The screen is still that of the last case: its strip of 30 pixels doubles to 60, and the
  // offset of 8 makes -68. The change to zero came while the adapter was off and is not seen.
  EXPECT_EQ(Offsets(adapter->Widget()), Vec4(5, 7, -6, -68));
  Show(2400, 1170, {0, 0, 2400, 1170});
  adapter->Enabled(true);
  // The hooks give 1, 20 and 3 again; the lower offset has no hook and stays 7.
  EXPECT_EQ(Offsets(adapter->Widget()), Vec4(1, 7, -20, -3));
}

TEST_F(Adapters, OnVeryWideScreensAPanelCancelsTheInsets) {
  auto* outer = Add<UIAdapter>();
  host::RectTransform* panel = Add<UIAnchorAdapter>({40, 20}, outer->gameObject())->Widget();
  // The second round must not save the stretched place as the configured one.
  for (int twice = 0; twice < 2; ++twice) Show(2500, 1000, {80, 0, 2420, 1000});
  EXPECT_EQ(Offsets(panel), Vec4(-80, 0, 0, 0));
  EXPECT_EQ(panel->AnchorMax(), Vec2(1, 0.5f));
  auto* copy = host::GameObject::Instantiate(panel->gameObject(), outer->transform())->transform()->rectTransform();
  EXPECT_EQ(Offsets(copy), Vec4(-80, 0, 0, 0));
  // 2.499 is just below the limit of 2.5, so both panels return to 40 by 20 around the centre,
  // even the copy made while stretched.
  Show(2499, 1000, {80, 0, 2419, 1000});
  for (host::RectTransform* narrow : {panel, copy}) EXPECT_EQ(Offsets(narrow), Vec4(-20, -10, 20, 10));
  EXPECT_EQ(panel->AnchorMax(), Vec2(0.5f));
}

TEST_F(Adapters, TheSafeAreaGivesPartsBack) {
  auto* area = Add<UISafeArea>();
  area->AnchorMax_XUnsafeFixPercent = 50;
  area->AnchorMin_YUnsafeFixPercent = -200;
  Show(800, 400, {100, 100, 500, 200});
  Run(0);
  // On the right 600 + 200 / 2 = 700 of 800 is 0.875; below, 100 - 200 is negative and is clamped
  // to 0.
  EXPECT_EQ(Vec4(area->Widget()->AnchorMin(), area->Widget()->AnchorMax()), Vec4(0.125f, 0, 0.875f, 0.75f));
}

}  // namespace
