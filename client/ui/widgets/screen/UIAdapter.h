#pragma once
// Fit panels to screens with notches and of unusual shapes. Each works on the rectangle of its own object.
#include "host/canvas/RectTransform.h"
#include "host/device/Screen.h"

namespace SlgGame {

// Insets a panel that fills the screen by the unsafe strips, and by the offsets that the game asks for (Facade::UI).
class UIAdapter : public host::Component {
  DESCRIBE(UIAdapter, host::Component)

 public:
  static float ScreenWidth, ScreenHeight;  // in pixels, as GetSafeArea last saw them
  static float UIWidth, UIHeight;

  // The system's, but no further from the left and the lower edge than a cutout there reaches.
  static host::Rect GetSafeArea();
  static float GetScreen() { return float(host::Screen::Width()) / float(host::Screen::Height()); }
  host::RectTransform* Widget() const { return transform()->rectTransform(); }

  void ApplyCommon();  // left and right
  void ApplyCommonY();
  void ApplySpacial() {}
  void OnScrrenInfoChange(int width, int height, host::ScreenOrientation orientation);
  void OnOffsetChange(int32_t left, int32_t right);
  void OnOffsetChangeY(int32_t down, int32_t top);

 protected:
  void Start() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  int32_t leftOffset_ = 0, rightOffset_ = 0, topOffset_ = 0, downOffset_ = 0;
};

// On a very wide screen it stretches its panel from edge to edge, against the insets of the adapter around it.
class UIAnchorAdapter : public host::Component {
  DESCRIBE(UIAnchorAdapter, host::Component)

 public:
  float ModifyAspectRatio = 2.5f;

  host::RectTransform* Widget() const { return transform()->rectTransform(); }
  void RefreshAnchor();
  void OnScrrenInfoChange(int /*width*/, int /*height*/, host::ScreenOrientation) { RefreshAnchor(); }
  void Fields(host::FieldList& f) override { f("ModifyAspectRatio", ModifyAspectRatio); }

 protected:
  void OnEnable() override;
  void OnDisable() override;
  void OnCopied(const host::Copies& copies) override;

 private:
  struct Place {
    host::Vec2 anchorMin, anchorMax, offsetMin, offsetMax;
  };
  void Put(const Place& place);
  std::optional<Place> configured_;  // while it is stretched
};

// Anchors its panel to the system's safe area.
class UISafeArea : public host::Component {
  DESCRIBE(UISafeArea, host::Component)

 public:
  // 100 for a far edge and -100 for a near one give the whole unsafe strip back to the panel.
  int32_t AnchorMax_XUnsafeFixPercent = 0, AnchorMin_XUnsafeFixPercent = 0;
  int32_t AnchorMax_YUnsafeFixPercent = 0, AnchorMin_YUnsafeFixPercent = 0;

  host::RectTransform* Widget() const { return transform()->rectTransform(); }
  static host::Rect GetSafeArea() { return host::Screen::SafeArea(); }
  void Apply(const host::Rect& area);
  void Fields(host::FieldList& f) override;

 protected:
  unsigned Passes() const override { return host::kLateUpdate; }  // in time for the first frame of its screen
  void LateUpdate() override { Apply(GetSafeArea()); }

 private:
  host::Rect oldRect_;
};

}  // namespace SlgGame
