#pragma once
#include "ui/widgets/scrollers/Carousel.h"

namespace VkGUI {

class ScrollEllipseBaseItem : public CarouselItem {
  DESCRIBE(ScrollEllipseBaseItem, CarouselItem)

 public:
  // Where it stands while the ring is at rest, from 0 to 360.
  float CurAngle() const { return angle_; }
  void CurAngle(float degrees) { angle_ = glm::mod(degrees, 360.0f); }
  const host::Vec3& LocalPosition() const { return position_; }
  void LocalPosition(const host::Vec3& position) { transform()->LocalPosition(position_ = position); }

 private:
  float angle_ = 0;
  host::Vec3 position_{0};
};

// A click on its button brings it to the front.
class ScrollEllipseItem : public ScrollEllipseBaseItem {
  DESCRIBE(ScrollEllipseItem, ScrollEllipseBaseItem)

 public:
  void OnStart() override { ListenToButton(); }
  void SetItemDepth(int depth) override { transform()->SiblingIndex(depth); }
};

class ScrollEllipseDrag : public CarouselDrag {
  DESCRIBE(ScrollEllipseDrag, CarouselDrag)

 public:
  void OnBeginDrag(host::PointerEventData& data) override;
};

// A ring seen at an angle: the item in the middle stands in front and is the largest.
class ScrollEllipse : public Carousel {
  DESCRIBE(ScrollEllipse, Carousel)

 public:
  float r = 3, longR = 5;  // half its height and width
  float startAngle = 270;  // of the middle, in degrees; 270 is the lowest point
  float minScale = 0.5f;   // of the item farthest back
  host::Vec3 center{0};
  bool IsDrag = false;

  ScrollEllipse* GetInstance() { return this; }
  void Init() override;
  // A pixel of a drag turns it by a degree.
  void OnDragEnhanceViewBegin(const host::Vec2& delta);
  void OnDragEnhanceViewMove(const host::Vec2& delta) override;
  void OnDragEnhanceViewEnd(const host::Vec2& delta = {}) override;
  // In degrees from where it rests; it always begins at 0.
  void LerpTweenToTarget(float originValue, float targetValue, bool needTween = false) override;
  void UpdateEnhanceScrollView(float degrees);
  void Fields(host::FieldList& f) override;

 protected:
  void Update() override;
  void OnDisable() override;
  bool MayMove() const override { return !IsDrag && canChangeItem; }
  void MoveToCenter() override { LerpTweenToTarget(0, ChangeAngle(), true); }
  void RestHere() override;

 private:
  float ChangeAngle() const;  // that brings curCenterItem to the middle
  void TurnRest(float degrees);
  ScrollEllipseBaseItem* Closest() const;

  float curAngleValue = 0.5f;
  std::vector<Ref<ScrollEllipseBaseItem>> items_, sorted_;
};

}  // namespace VkGUI
