#pragma once
#include "host/canvas/ScrollRect.h"
#include "ui/framework/GameUIComponent.h"

namespace VlkGame {

// A scroll area. It can ask for more data when it is pulled at an end, and mark where there is more to see.
class GameScrollView : public GameUIComponent {
 public:
  enum class ScrollType { Center, Top, Bottom };
  bool isUpdate = false;  // for the owner

  bool Enable() const { return scrollView_ && scrollView_->Enabled(); }
  void Enable(bool enable);
  // From 0 to 1.
  float VerticalValue() const { return scrollView_ ? scrollView_->VerticalNormalizedPosition() : 0; }
  void VerticalValue(float value);
  float HorizontalValue() const { return scrollView_ ? scrollView_->HorizontalNormalizedPosition() : 0; }
  void HorizontalValue(float value);
  bool Vertival() const { return scrollView_ && scrollView_->Vertical(); }
  void Vertival(bool scrolls);
  bool Horizontal() const { return scrollView_ && scrollView_->Horizontal(); }
  void Horizontal(bool scrolls);
  host::ScrollRect::MovementKind MovementType() const;
  void MovementType(host::ScrollRect::MovementKind movement);
  bool IsVerticalFullScreen() const;  // the content is at least as high as the view

  // In the next frame, when what has changed is laid out.
  void ScrollTo(float x, float y);
  void ScrllToTop() { ScrollTo(0, 0); }
  void ScrollToBottom() { ScrollTo(1, 1); }
  void ScrollCenterToItem(host::RectTransform* target) { ScrollTo(target, ScrollType::Center); }
  void ScrollTopToItem(host::RectTransform* target) { ScrollTo(target, ScrollType::Top); }
  void ScrollBottomToItem(host::RectTransform* target) { ScrollTo(target, ScrollType::Bottom); }
  // The value that brings the middle, top or bottom of a node to that of the view.
  host::Vec2 GetScrollToPoint(host::RectTransform* target, ScrollType type) const;
  static host::Vec3 Clear_Pivot_Offset(const host::RectTransform* rec, ScrollType type);  // that point in the world

  void ScrollViewValueChange(const Func<void, host::Vec2>& call);
  // Once a drag, when it has pulled the content so far beyond its end.
  void RequestDataAction(const Func<void>& action) { Request(low_, action); }
  void RequestDataActionOpposite(const Func<void>& action) { Request(high_, action); }
  void RequestHorizontalDataAction(const Func<void>& action) { Request(side_, action); }
  void VerNext(float value) { low_.from = value; }  // where that end begins, as a value
  void Distance(float units) { low_.distance = units; }
  void VerNextOpposite(float value) { high_.from = value; }
  void Distance_Opposite(float units) { high_.distance = units; }
  void VerHorinzonNext(float value) { side_.from = value; }
  void DistanceHorizontal(float units) { side_.distance = units; }

  // The marks show while there is more above and below; with `isOverthrow` the list runs upside down.
  void AddVerticalAutoHide(const Ptr<GameUIComponent>& up, const Ptr<GameUIComponent>& bottom, bool isOverthrow = false);
  bool IsOpenAutoHide = false;  // from that call on; while it is off, the marks stay as they are
  bool CheckInView(const GameUIComponent& component) const;
  // Where its lower left corner lies in the view, from 0 to 1.
  host::Vec2 GetPosInRect(const GameUIComponent& component) const;
  void OnInit() override;

 private:
  struct End {
    int axis;
    bool below;  // the end lies at values up to `from`, not above it
    float from, distance = 40;
    Func<void> action = {};
    bool inside = false, fired = false;
    float start = 0;
  };
  void ScrollTo(host::RectTransform* target, ScrollType type);
  void ScrollNow();
  void Request(End& end, const Func<void>& action);
  void Dragged();
  void DragBegan();
  void ShowMarks(host::Vec2 value);

  Ref<host::ScrollRect> scrollView_;
  End low_{1, true, 0.05f}, high_{1, false, 0.95f}, side_{0, false, 0.05f};
  host::Vec2 to_{0};
  Ref<host::RectTransform> toItem_;
  ScrollType toPart_ = ScrollType::Center;
  Ptr<GameUIComponent> up_, bottom_;
  bool overthrow_ = false;
};

}  // namespace VlkGame
