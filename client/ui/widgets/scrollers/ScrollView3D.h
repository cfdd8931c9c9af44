#pragma once
#include "host/animation/WrappedCurve.h"
#include "ui/widgets/scrollers/Carousel.h"

namespace VkGUI {

enum class ScrollType { Left, Right };

class ScrollView3DBaseItem : public CarouselItem {
  DESCRIBE(ScrollView3DBaseItem, CarouselItem)

 public:
  // Added to the row's value, it says where on the curves the item stands.
  float CenterOffSet() const { return offset_; }
  void CenterOffSet(float offset) { offset_ = offset; }
  void UpdateScrollViewItems(float x, int count, float y, float z, float scale);

 private:
  float offset_ = 0;
};

// A click on its button brings it to the middle.
class ScrollView3DItem : public ScrollView3DBaseItem {
  DESCRIBE(ScrollView3DItem, ScrollView3DBaseItem)

 public:
  void OnStart() override { ListenToButton(); }
  void SetItemDepth(int depth) override { transform()->SiblingIndex(depth); }
};

class ScrollView3DDrag : public CarouselDrag {
  DESCRIBE(ScrollView3DDrag, CarouselDrag)
};

// A row whose places, sizes and depths follow curves from 0 to 1; the middle is at 0.5. One value moves all its items. A
// flick lets it run on.
class ScrollView3D : public Carousel {
  DESCRIBE(ScrollView3D, Carousel)

 public:
  Func<void> UpdateViewItems;  // something has moved
  bool loop = true;            // the value has no bounds: give it curves that loop
  bool clickScroll = true;     // clicks select, and an item always comes to rest in the middle
  bool isVertical = false;     // of the drag
  bool cancelDrag = false;
  host::WrappedCurve scaleCurve, positionCurve, ypositionCurve, zpositionCurve;
  host::WrappedCurve depthCurve{{{{0, 0}, {0.5f, 1}, {1, 0}}}};  // the highest is drawn last
  float cellWidth = 10, yFixedPositionValue = 46, zFixedPositionValue = 800;
  float curHorizontalValue = 0.5f;  // during a move, where that ends
  float factor = 0.001f;            // a pixel of a drag
  float dragSpeed = 2;
  float m_DecelerationRate = 0.135f;  // what is left of that after a second

  ScrollView3D* GetInstance() { return this; }
  // It begins on the middle item, whatever the start index.
  void Init() override;
  void Clear() {}  // the items are their owner's
  bool CheckCanSetTarget() const { return clickScroll && !m_Draging && !m_Scrolling && canChangeItem; }
  bool CheckBounds() const { return curHorizontalValue > 1 || curHorizontalValue < 0; }
  void ScrollTo(float deltaNum);  // pixels
  void OnDragEnhanceViewMove(const host::Vec2& delta) override;
  void OnDragEnhanceViewEnd(const host::Vec2& delta) override;
  void LerpTweenToTarget(float originValue, float targetValue, bool needTween = false) override;
  void UpdateEnhanceScrollView(float value);

  float GetXPosValue(float sliderValue, float added) const;
  float GetYPosValue(float xvalue) const;
  float GetZPosValue(float sliderValue, float added) const {
    return zpositionCurve.Evaluate(sliderValue + added) * zFixedPositionValue;
  }
  float GetScaleValue(float sliderValue, float added) const { return scaleCurve.Evaluate(sliderValue + added); }
  // How many places lie between the two, from left to right.
  int GetMoveCurveFactorCount(const CarouselItem* preCenterItem, const CarouselItem* newCenterItem);
  void Fields(host::FieldList& f) override;

 protected:
  void Update() override;
  void OnDisable() override;
  bool MayMove() const override { return CheckCanSetTarget(); }
  void MoveToCenter() override;
  void RestHere() override;

 private:
  float Along(const host::Vec2& delta) const { return isVertical ? -delta.y : delta.x; }
  float OffsetOf(int index) const;
  bool GoesRound() const { return loop && positionCurve.wrap == host::WrapMode::Loop; }  // a turn is a value of 1
  float Bounded(float value) const;
  void SortEnhanceItem();
  float TweenedValue() const { return std::lerp(originHorizontalValue, curHorizontalValue, TweenPart()); }
  void TakeHold();
  void Coast();
  void OnEndScroll();

  float totalHorizontalWidth = 700, totalVerticalWidth = 700;
  float dFactor = 0.2f;  // from one item to the next
  float originHorizontalValue = 0.1f;
  float wayLeft_ = 0;  // of a move that was stopped; the next one makes up for it
  bool m_Draging = false, m_Scrolling = false;
  ScrollType scrollType = ScrollType::Left;
  float scrollDelta = 0, m_Velocity = 0;  // a frame's step of a flick, and what each frame takes off it
  std::vector<Ref<ScrollView3DBaseItem>> items_, sorted_;
};

}  // namespace VkGUI
