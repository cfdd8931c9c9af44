#pragma once
#include "host/base/AnimationCurve.h"
#include "ui/widgets/lists/Carousel.h"

namespace VkGUI {

class ScrollView3DItem : public CarouselItem {
  DESCRIBE(ScrollView3DItem, CarouselItem)
};
class ScrollView3DDrag : public CarouselDrag {
  DESCRIBE(ScrollView3DDrag, CarouselDrag)
};

// A row whose places, sizes and depths follow curves from 0 to 1; the middle is at 0.5. A flick lets it run on.
class ScrollView3D : public Carousel {
  DESCRIBE(ScrollView3D, Carousel)

 public:
  Func<void> UpdateViewItems;  // something has moved
  bool loop = true;            // what leaves it at one end comes back at the other
  bool clickScroll = true;     // an item always comes to rest in the middle
  bool isVertical = false;     // of the drag
  bool cancelDrag = false;
  host::AnimationCurve scaleCurve, positionCurve, ypositionCurve, zpositionCurve;
  host::AnimationCurve depthCurve{{{0, 0, 2, 2}, {0.5f, 1, 0, 0}, {1, 0, -2, -2}}};  // the highest is drawn last
  float cellWidth = 10, yFixedPositionValue = 46, zFixedPositionValue = 800;
  float factor = 0.001f;  // a pixel of a drag
  float dragSpeed = 2;

  ScrollView3D() { startCenterIndex = -1; }
  void Init() override;
  void ScrollTo(float deltaNum);  // pixels
  void OnDragEnhanceViewMove(const host::Vec2& delta) override;
  void OnDragEnhanceViewEnd(const host::Vec2& delta) override;
  void Fields(host::FieldList& f) override;

 protected:
  void Update() override;
  bool CanMove() const override { return clickScroll && !dragging_ && !running_ && Carousel::CanMove(); }
  float WayTo(int index) const override;
  void Display() override;

 private:
  float PlaceOf(int index) const;
  float Along(const host::Vec2& delta) const { return isVertical ? -delta.y : delta.x; }
  bool dragging_ = false, running_ = false;
  float step_ = 0, speed_ = 0;  // of a flick
  std::vector<Ref<CarouselItem>> sorted_;
};

}  // namespace VkGUI
