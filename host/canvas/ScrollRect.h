#pragma once
#include "host/base/Action.h"
#include "host/canvas/PointerEvents.h"
#include "host/canvas/UIBehaviour.h"

namespace host {

class Scrollbar;

// Moves a content behind a view: by dragging, wheel, scroll bars and code. The value is the place of the view in the
// content, from (0, 0) at the lower left to (1, 1); its event comes in the late update of a frame in which anything
// moved or changed its size.
class ScrollRect : public UIBehaviour,
                   public IInitializePotentialDragHandler,
                   public IBeginDragHandler,
                   public IDragHandler,
                   public IEndDragHandler,
                   public IScrollHandler {
  DESCRIBE(ScrollRect, UIBehaviour)

 public:
  // Elastic springs back over so many seconds, Clamped stops at the ends.
  enum class MovementKind { Unrestricted, Elastic, Clamped };
  // A bar hides while all of the content is in view; with the last, the viewport then takes its room.
  enum class ScrollbarVisibility { Permanent, AutoHide, AutoHideAndExpandViewport };

  Action<Vec2> OnValueChanged;
  Action<> DragBegan, Dragged, DragEnded;  // also by what lies in it and passes its drags on

  RectTransform* Content() const { return content_; }
  void Content(RectTransform* content) {
    if (content_ != content) start_ = std::nullopt;
    content_ = content;
  }
  // The content's anchored position before anything scrolled it.
  Vec2 ContentStart() {
    KeepStart();
    return start_.value_or(Vec2(0));
  }
  // Its own rectangle where none is set.
  RectTransform* Viewport() const { return viewport_; }
  void Viewport(RectTransform* viewport) { viewport_ = viewport; }
  bool Horizontal() const { return scrolls_[0]; }
  void Horizontal(bool scrolls) { scrolls_[0] = scrolls; }
  bool Vertical() const { return scrolls_[1]; }
  void Vertical(bool scrolls) { scrolls_[1] = scrolls; }
  MovementKind MovementType() const { return movement_; }
  void MovementType(MovementKind movement) { movement_ = movement; }
  float Elasticity() const { return elasticity_; }
  void Elasticity(float seconds) { elasticity_ = seconds; }
  bool Inertia() const { return inertia_; }
  void Inertia(bool inertia) { inertia_ = inertia; }
  // What is left of the speed after a second.
  float DecelerationRate() const { return deceleration_; }
  void DecelerationRate(float rate) { deceleration_ = rate; }
  float ScrollSensitivity() const { return sensitivity_; }
  void ScrollSensitivity(float sensitivity) { sensitivity_ = sensitivity; }

  Scrollbar* HorizontalScrollbar() const { return bars_[0]; }
  void HorizontalScrollbar(Scrollbar* bar) { SetBar(0, bar); }
  Scrollbar* VerticalScrollbar() const { return bars_[1]; }
  void VerticalScrollbar(Scrollbar* bar) { SetBar(1, bar); }
  ScrollbarVisibility HorizontalScrollbarVisibility() const { return visibility_[0]; }
  void HorizontalScrollbarVisibility(ScrollbarVisibility visibility) {
    visibility_[0] = visibility;
    barsStale_ = true;
  }
  ScrollbarVisibility VerticalScrollbarVisibility() const { return visibility_[1]; }
  void VerticalScrollbarVisibility(ScrollbarVisibility visibility) {
    visibility_[1] = visibility;
    barsStale_ = true;
  }
  // Between a bar and the viewport that makes room for it.
  float HorizontalScrollbarSpacing() const { return spacing_[0]; }
  void HorizontalScrollbarSpacing(float spacing) {
    spacing_[0] = spacing;
    barsStale_ = true;
  }
  float VerticalScrollbarSpacing() const { return spacing_[1]; }
  void VerticalScrollbarSpacing(float spacing) {
    spacing_[1] = spacing;
    barsStale_ = true;
  }
  // Brings viewport and bars up to date, at once instead of in the late update.
  void Rebuild();

  // Units a second.
  const Vec2& Velocity() const { return velocity_; }
  void Velocity(const Vec2& velocity) { velocity_ = velocity; }
  void StopMovement() { velocity_ = Vec2(0); }
  bool IsDragging() const { return dragging_; }

  Vec2 NormalizedPosition() const { return {HorizontalNormalizedPosition(), VerticalNormalizedPosition()}; }
  void NormalizedPosition(const Vec2& position);
  float HorizontalNormalizedPosition() const { return Normalized(0); }
  void HorizontalNormalizedPosition(float position) { SetNormalized(0, position); }
  float VerticalNormalizedPosition() const { return Normalized(1); }
  void VerticalNormalizedPosition(float position) { SetNormalized(1, position); }

  void OnInitializePotentialDrag(PointerEventData& data) override;
  void OnBeginDrag(PointerEventData& data) override;
  void OnDrag(PointerEventData& data) override;
  void OnEndDrag(PointerEventData& data) override;
  void OnScroll(PointerEventData& data) override;
  void Fields(FieldList& f) override;

 protected:
  unsigned Passes() const override { return kLateUpdate; }
  void OnEnable() override;
  void OnDisable() override;
  void LateUpdate() override;
  void OnCopied(const Copies& copies) override;

  virtual void SetContentAnchoredPosition(const Vec2& position);

  virtual Vec2 Overshoot(const Vec2& shift) const;  // how far a shifted content has to go back
  // The content's own movement in one frame. For each axis it either springs back, or coasts at the speed that is left.
  virtual void Settle(float seconds);
  virtual void OnSpringBack() {}
  virtual float CoastingSpeed(float speed) { return std::abs(speed) < 1 ? 0 : speed; }

 private:
  struct Box {
    Vec2 min{0}, max{0};
    Vec2 Size() const { return max - min; }
    bool operator==(const Box&) const = default;
  };
  RectTransform* View() const;
  Vec2 Held(Vec2 position) const;  // as far as the ends let the content go there
  Box ViewBox() const;
  Box ContentBox() const;  // in the view's space; at least as large as the view
  float Normalized(int axis) const;
  void SetNormalized(int axis, float position);
  void SetBar(int axis, Scrollbar* bar);
  void BarMoved(float);
  void ShowBars();
  void FitViewport();
  void KeepStart();  // before the content is scrolled

  Ref<RectTransform> content_, viewport_;
  std::optional<Vec2> start_;
  Ref<Scrollbar> bars_[2];
  bool scrolls_[2] = {true, true}, inertia_ = true, dragging_ = false, movingBars_ = false;
  int pointer_ = 0;  // that drags it: of several fingers the last one to begin
  MovementKind movement_ = MovementKind::Elastic;
  ScrollbarVisibility visibility_[2] = {};
  float spacing_[2] = {};
  bool barsStale_ = false;
  float elasticity_ = 0.1f, deceleration_ = 0.135f, sensitivity_ = 1;
  Vec2 velocity_{0}, lastPosition_{0};
  Vec2 springs_{0}, sprungBack_{0};  // by the spring, in this frame and in the last one
  // Of a drag: where it was last, how far it has moved the content since the last frame, and how much further it would have.
  Vec2 cursor_{0}, dragged_{0}, dragWay_{0}, heldBack_{0};
  Box lastView_, lastContent_;
};

}  // namespace host
