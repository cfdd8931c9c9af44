#pragma once
#include <array>

#include "host/objects/Transform.h"

namespace host {

class Camera;
class Canvas;
class CanvasTree;
class UIBehaviour;

// The upright rectangle around one that was moved, turned or scaled.
Rect Around(const Mat4& place, const Rect& rect);

// The place of a canvas object: a rectangle hung on its parent's by two anchors (fractions of the parent's rectangle),
// offsets in canvas units, and a pivot about which it turns and scales. Y points up.
// Its local position follows from these; setting that instead moves the anchored position along.
class RectTransform final : public Transform {
  DESCRIBE(RectTransform, Transform)

 public:
  RectTransform* rectTransform() override { return this; }

  const Vec2& AnchorMin() const { return anchorMin_; }
  void AnchorMin(const Vec2& anchor);
  const Vec2& AnchorMax() const { return anchorMax_; }
  void AnchorMax(const Vec2& anchor);
  void Anchors(const Vec2& min, const Vec2& max);
  const Vec2& Pivot() const { return pivot_; }
  void Pivot(const Vec2& pivot);

  // From the anchors' reference point to the pivot.
  Vec2 AnchoredPosition() const { return anchored_ + Vec2(position_) - placed_; }
  void AnchoredPosition(const Vec2& position);
  Vec3 AnchoredPosition3D() const { return {AnchoredPosition(), position_.z}; }
  void AnchoredPosition3D(const Vec3& position);
  // The size beyond that between the anchors.
  const Vec2& SizeDelta() const { return sizeDelta_; }
  void SizeDelta(const Vec2& size);
  // The lower left corner from the lower anchor, and the upper right one from the upper anchor.
  Vec2 OffsetMin() const { return AnchoredPosition() - sizeDelta_ * pivot_; }
  void OffsetMin(const Vec2& offset);
  Vec2 OffsetMax() const { return AnchoredPosition() + sizeDelta_ * (Vec2(1) - pivot_); }
  void OffsetMax(const Vec2& offset);

  // In its own space, with the pivot at the origin.
  const host::Rect& Rect() const { return rect_; }
  Vec2 Size() const { return {rect_.width, rect_.height}; }
  // Sets the size along axis 0 (width) or 1 (height) and leaves the anchors.
  void SetSize(int axis, float size);
  // Anchors the axis to the parent's left or top edge: `inset` is the distance from there.
  void SetInsetAndSize(int axis, float inset, float size);

  // Lower left, upper left, upper right, lower right.
  std::array<Vec3, 4> LocalCorners() const;
  std::array<Vec3, 4> WorldCorners() const;

  // Its own rectangle, or one around it and all active ones below it, as seen from another of the same canvas.
  host::Rect RectIn(const RectTransform& space) const;
  host::Rect BoundsIn(const RectTransform& space) const;

  // The canvas that draws it: the nearest one above or on the object itself. None outside a canvas.
  host::Canvas* Canvas() const;

  // Screen points in pixels from the lower left corner. A canvas that overlays the screen has no camera.
  bool Contains(const Vec2& screenPoint, const Camera* camera) const;
  // Where the line of sight through the point meets the rectangle's plane. False where it doesn't.
  bool ScreenToWorld(const Vec2& screenPoint, const Camera* camera, Vec3& point) const;
  bool ScreenToLocal(const Vec2& screenPoint, const Camera* camera, Vec2& point) const;
  static Vec2 WorldToScreen(const Camera* camera, const Vec3& point);

  void Fields(FieldList& f) override;

 protected:
  void OnPlaced(bool keptWorld) override;
  void OnEnable() override;
  void OnDisable() override;
  void OnChildrenChanged() override;

 private:
  friend class Canvas;
  friend class CanvasTree;
  friend class Graphic;
  friend class Layout;
  friend class UIBehaviour;
  friend struct LayoutTree;

  Vec2 AnchorPoint() const;
  Mat4 PlaceIn(const RectTransform& space) const;
  void Place();  // the local position and the rectangle, from the anchors
  void PlaceTree();

  Vec2 anchorMin_{0.5f}, anchorMax_{0.5f}, pivot_{0.5f}, sizeDelta_{100};
  Vec2 anchored_{0}, placed_{0};  // the anchored position, and the local one that Place made of it
  host::Rect rect_{-50, -50, 100, 100};
  RectTransform* above_ = nullptr;  // the parent, where that has a rectangle too

  UIBehaviour* behaviours_ = nullptr;  // the running ones, in component order
  host::Canvas* ownCanvas_ = nullptr;  // a running canvas on this very object
  CanvasTree* tree_ = nullptr;         // lists the object for drawing
  int node_ = -1;                      // its place there
  bool layoutMarked_ = false;
};

}  // namespace host
