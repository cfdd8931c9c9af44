#pragma once
// What the carousels share. Items stand in a ring or a row; one of them is in the middle and selected. A click on another
// one, the buttons and a drag bring others there. Fill listItems, then call Init.
#include <vector>

#include "host/base/Action.h"
#include "host/canvas/PointerEvents.h"
#include "host/objects/GameObject.h"

namespace VkGUI {

class Carousel;

// Stands on an item. A click on its button brings it to the middle.
class CarouselItem : public host::Component {
  DESCRIBE(CarouselItem, host::Component)

 public:
  int CurveOffSetIndex() const { return index_; }  // among its carousel's items
  bool IsCenter() const { return center_; }
  void OnClickEnhanceItem();

 protected:
  void Start() override;

 private:
  friend class Carousel;
  Ref<Carousel> carousel_;
  int index_ = 0;
  bool center_ = false;
};

// Stands on what drags a carousel: the items, or an area around them.
class CarouselDrag : public host::Component, public host::IDragHandler, public host::IEndDragHandler {
  DESCRIBE(CarouselDrag, host::Component)

 public:
  void SetScrollView(Carousel* carousel) { carousel_ = carousel; }
  void OnDrag(host::PointerEventData& data) override;
  void OnEndDrag(host::PointerEventData& data) override;

 private:
  Ref<Carousel> carousel_;
};

class Carousel : public host::Component {
  DESCRIBE(Carousel, host::Component)

 public:
  std::vector<Ref<CarouselItem>> listItems;
  Func<void, int> SelectItem;  // hears which item has come to the middle
  int startCenterIndex = 0;    // -1: one halfway
  bool needReClick = false;    // hears also of a click on the one in the middle
  float lerpDuration = 0.2f;   // seconds of a move

  virtual void Init();
  void SetHorizontalTargetItemIndex(CarouselItem* selectItem);
  void OnBtnRightClick() { Step(1); }  // to the next item; the first follows the last
  void OnBtnLeftClick() { Step(-1); }
  virtual void OnDragEnhanceViewMove(const host::Vec2& delta) = 0;
  virtual void OnDragEnhanceViewEnd(const host::Vec2& delta) = 0;
  void Fields(host::FieldList& f) override;

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Update() override;
  virtual bool CanMove() const { return !moving_; }
  // How far the whole has to move until the item is in the middle.
  virtual float WayTo(int index) const = 0;
  virtual void Display() = 0;  // at value_
  void Glide(CarouselItem* to);
  CarouselItem* Nearest() const;
  int Count() const { return int(listItems.size()); }

  float value_ = 0;

 private:
  void Step(int by);
  void MarkCenter();
  Ref<CarouselItem> center_;
  float from_ = 0, way_ = 0, passed_ = 0;
  bool moving_ = false;
};

}  // namespace VkGUI
