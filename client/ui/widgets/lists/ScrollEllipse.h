#pragma once
#include "ui/widgets/lists/Carousel.h"

namespace VkGUI {

class ScrollEllipseItem : public CarouselItem {
  DESCRIBE(ScrollEllipseItem, CarouselItem)
};
class ScrollEllipseDrag : public CarouselDrag {
  DESCRIBE(ScrollEllipseDrag, CarouselDrag)
};

// A ring seen at an angle: the item in the middle stands in front and is the largest.
class ScrollEllipse : public Carousel {
  DESCRIBE(ScrollEllipse, Carousel)

 public:
  float r = 3, longR = 5;  // half its height and width
  float startAngle = 270;  // of the middle, in degrees; 270 is the lowest point
  float minScale = 0.5f;   // of the item farthest back
  host::Vec3 center{0};

  // A pixel of a drag turns it by a degree.
  void OnDragEnhanceViewMove(const host::Vec2& delta) override;
  void OnDragEnhanceViewEnd(const host::Vec2& delta) override;
  void Fields(host::FieldList& f) override;

 protected:
  bool CanMove() const override { return !dragging_ && Carousel::CanMove(); }
  float WayTo(int index) const override;
  void Display() override;

 private:
  float AngleOf(int index) const { return startAngle + 360.0f * float(index) / float(Count()) + value_; }
  bool dragging_ = false;
  std::vector<Ref<CarouselItem>> sorted_;
};

}  // namespace VkGUI
