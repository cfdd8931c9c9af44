/*
 * Fits panels to the screen in three ways. UIAdapter turns the safe area and the game's offsets
 * into offsets of its panel, on being enabled and at the events of Facade::UI. UIAnchorAdapter
 * looks up the adapter among its parents and negates the offsets it finds at that moment, so the
 * adapter has to be up to date first. UISafeArea works without events: it compares the safe area
 * in each late update and sets anchors.
 */
#include "ui/widgets/screen/UIAdapter.h"

#include "facade/UI.h"
#include "host/objects/Copies.h"
#include "host/objects/GameObject.h"

using host::Screen;
using host::Vec2;

namespace SlgGame {

REGISTER(UIAdapter);
REGISTER(UIAnchorAdapter);
REGISTER(UISafeArea);

float UIAdapter::ScreenWidth = 0, UIAdapter::ScreenHeight = 0;
float UIAdapter::UIWidth = 1080, UIAdapter::UIHeight = 2340;

host::Rect UIAdapter::GetSafeArea() {
  // The Apply methods divide by these two, so they must call GetSafeArea first.
  ScreenWidth = float(Screen::Width());
  ScreenHeight = float(Screen::Height());
  host::Rect area = Screen::SafeArea();
  for (const host::Rect& cutout : Screen::Cutouts()) {
    // A cutout 60 wide at the left edge brings a system inset of 80 down to 60.
    if (cutout.x < 0.001f) area.x = std::min(area.x, cutout.width);
    if (cutout.y < 0.001f) area.y = std::min(area.y, cutout.height);
  }
  return area;
}

void UIAdapter::ApplyCommon() {
  if (!Widget()) return;
  host::Rect area = GetSafeArea();
  float ratio = UIWidth / ScreenWidth, left = std::nearbyint(area.x),
        right = std::max(ScreenWidth - std::nearbyint(area.width), 0.0f);
  Widget()->OffsetMin({std::max(left, 0.0f) + float(leftOffset_), Widget()->OffsetMin().y});
  // The width that is missing counts as the right strip only where the area starts at the left
  // edge. A safe width of 2300 on 2400 pixels with an offset of 20 gives -(1080 / 2400) * 100 - 20
  // = -65.
  Widget()->OffsetMax({left >= 1 ? -ratio * float(rightOffset_) : -ratio * right - float(rightOffset_), Widget()->OffsetMax().y});
}

void UIAdapter::ApplyCommonY() {
  if (!Widget()) return;
  host::Rect area = GetSafeArea();
  float below = std::nearbyint(area.y), strip = below >= 1 ? below : std::max(ScreenHeight - std::nearbyint(area.height), 0.0f);
  Widget()->OffsetMin({Widget()->OffsetMin().x, float(downOffset_)});
  // With 1120 of 1170 pixels in height and an offset of 3, this is -(2340 / 1170) * 50 - 3 = -103.
  Widget()->OffsetMax({Widget()->OffsetMax().x, -UIHeight / ScreenHeight * strip - float(topOffset_)});
}

void UIAdapter::OnScrrenInfoChange(int, int, host::ScreenOrientation) {
  ApplyCommon();
  ApplyCommonY();
}

void UIAdapter::OnOffsetChange(int32_t left, int32_t right) {
  leftOffset_ = left;
  rightOffset_ = right;
  ApplyCommon();
}

void UIAdapter::OnOffsetChangeY(int32_t down, int32_t top) {
  downOffset_ = down;
  topOffset_ = top;
  ApplyCommonY();
}

void UIAdapter::Start() {
  // A hook that isn't set leaves the last offset in force. The offsets are assigned, not added, so
  // running Start repeatedly does no harm.
  auto read = [](const Func<int32_t>& hook, int32_t last) { return hook ? hook() : last; };
  OnOffsetChange(read(Facade::UI::GetOffsetLeft, leftOffset_), read(Facade::UI::GetOffsetRight, rightOffset_));
  OnOffsetChangeY(read(Facade::UI::GetOffsetDown, downOffset_), read(Facade::UI::GetOffsetTop, topOffset_));
}

void UIAdapter::OnEnable() {
  Facade::UI::OnScrrenInfoChange += {this, &UIAdapter::OnScrrenInfoChange};
  Facade::UI::OnOffsetChange += {this, &UIAdapter::OnOffsetChange};
  Facade::UI::OnOffsetChangeY += {this, &UIAdapter::OnOffsetChangeY};
  Start();  // the screen and the offsets may have changed while it was hidden
}

// A hidden adapter keeps its offsets and hears no events; OnEnable catches up by reading the hooks
// and the screen again.
void UIAdapter::OnDisable() {
  Facade::UI::OnScrrenInfoChange -= {this, &UIAdapter::OnScrrenInfoChange};
  Facade::UI::OnOffsetChange -= {this, &UIAdapter::OnOffsetChange};
  Facade::UI::OnOffsetChangeY -= {this, &UIAdapter::OnOffsetChangeY};
}

void UIAnchorAdapter::RefreshAnchor() {
  host::RectTransform* panel = Widget();
  if (!panel) return;
  if (ModifyAspectRatio > UIAdapter::GetScreen()) {
    if (!configured_) return;
    // Copied before the reset, which would destroy the value that Put reads.
    const Place configured = *configured_;
    configured_.reset();
    return Put(configured);
  }
  // Saved on the first stretch alone. A second refresh on a wide screen would otherwise record the
  // stretched place as the one to return to.
  if (!configured_) configured_ = {panel->AnchorMin(), panel->AnchorMax(), panel->OffsetMin(), panel->OffsetMax()};
  auto* adapter = gameObject()->GetComponentInParent<UIAdapter>();
  host::RectTransform* inset = adapter ? adapter->Widget() : nullptr;
  Put({{0, 0.5f}, {1, 0.5f}, inset ? -inset->OffsetMin() : Vec2(0), inset ? -inset->OffsetMax() : Vec2(0)});
}

void UIAnchorAdapter::Put(const Place& place) {
  Widget()->Anchors(place.anchorMin, place.anchorMax);
  Widget()->OffsetMin(place.offsetMin);
  Widget()->OffsetMax(place.offsetMax);
}

void UIAnchorAdapter::OnCopied(const host::Copies& copies) {
  // A panel copied while stretched would carry the stretched place and later take it for its own.
  // The copy gets the configured one, from which it can stretch by itself.
  if (configured_) copies.Of(this)->Put(*configured_);
}

void UIAnchorAdapter::OnEnable() {
  RefreshAnchor();
  Facade::UI::OnScrrenInfoChange += {this, &UIAnchorAdapter::OnScrrenInfoChange};
}

void UIAnchorAdapter::OnDisable() { Facade::UI::OnScrrenInfoChange -= {this, &UIAnchorAdapter::OnScrrenInfoChange}; }

void UISafeArea::Apply(const host::Rect& area) {
  // Percentages that are changed later take effect when the area next changes.
  if (!Widget() || area == oldRect_) return;
  oldRect_ = area;
  Vec2 screen(Screen::Width(), Screen::Height()), min(area.x, area.y), max(area.xMax(), area.yMax());
  // The far edge moves by a part of the strip beyond it: at 600 of 800 pixels, 50 percent gives
  // 700. The near edge moves by a part of its own distance from zero, so there a negative number
  // widens the panel.
  max += (screen - max) * Vec2(AnchorMax_XUnsafeFixPercent, AnchorMax_YUnsafeFixPercent) / 100.0f;
  min += min * Vec2(AnchorMin_XUnsafeFixPercent, AnchorMin_YUnsafeFixPercent) / 100.0f;
  Widget()->Anchors(glm::clamp(min / screen, 0.0f, 1.0f), glm::clamp(max / screen, 0.0f, 1.0f));
}

void UISafeArea::Fields(host::FieldList& f) {
  f("AnchorMax_XUnsafeFixPercent", AnchorMax_XUnsafeFixPercent);
  f("AnchorMin_XUnsafeFixPercent", AnchorMin_XUnsafeFixPercent);
  f("AnchorMax_YUnsafeFixPercent", AnchorMax_YUnsafeFixPercent);
  f("AnchorMin_YUnsafeFixPercent", AnchorMin_YUnsafeFixPercent);
}

}  // namespace SlgGame
