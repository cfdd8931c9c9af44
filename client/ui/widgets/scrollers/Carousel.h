#pragma once
// What the carousels share. Items stand in a ring or a row; one of them is in the middle and selected. A click on another
// one, the buttons and a drag bring others there. Fill listItems, then call Init.
#include <vector>

#include "host/base/Action.h"
#include "host/canvas/PointerEvents.h"
#include "host/objects/GameObject.h"

namespace VkGUI {

class Carousel;

// Stands on an item.
class CarouselItem : public host::Component {
  DESCRIBE(CarouselItem, host::Component)

 public:
  // Both lead to the carousel, from its Init on.
  Func<void, int> SelectItem;
  Func<void, CarouselItem*> SetHorizontalTarget;

  int CurveOffSetIndex() const { return index_; }  // among its carousel's items
  void CurveOffSetIndex(int index) { index_ = index; }
  int RealIndex() const { return realIndex_; }  // in a row its place from the left; in a ring for the owner
  void RealIndex(int index) { realIndex_ = index; }
  bool IsCenter() const { return center_; }
  void IsCenter(bool center) { center_ = center; }

  virtual void OnClickEnhanceItem();
  virtual void OnStart() {}
  virtual void OnAwake() {}
  virtual void SetItemDepth(int depth) {}  // 0 is farthest back
  virtual void SetSelectState(bool isCenter);

 protected:
  void Awake() override { OnAwake(); }
  void Start() override { OnStart(); }
  void ListenToButton();

 private:
  int index_ = 0, realIndex_ = 0;
  bool center_ = false;
};

// Stands on what drags a carousel: the items, or an area around them.
class CarouselDrag : public host::Component,
                     public host::IBeginDragHandler,
                     public host::IDragHandler,
                     public host::IEndDragHandler {
  DESCRIBE(CarouselDrag, host::Component)

 public:
  void SetScrollView(Carousel* carousel) { carousel_ = carousel; }
  void OnBeginDrag(host::PointerEventData& data) override;
  void OnDrag(host::PointerEventData& data) override;
  void OnEndDrag(host::PointerEventData& data) override;

 protected:
  void OnDisable() override;
  Ref<Carousel> carousel_;

 private:
  bool Leads(const host::PointerEventData& data) const;
  int pointer_ = 0;
};

class Carousel : public host::Component {
  DESCRIBE(Carousel, host::Component)

 public:
  std::vector<Ref<CarouselItem>> listItems;  // of its own kind
  Func<void, int> SelectItem;                // hears which item has come to the middle
  int startCenterIndex = 0;
  float lerpDuration = 0.2f;  // seconds of a move
  bool test = false;          // it calls Init by itself when it starts
  bool needReClick = false;   // a click on the one in the middle selects it again

  bool NeedReClick() const { return needReClick; }
  void NeedReClick(bool need) { needReClick = need; }
  CarouselItem* CurCenterItem() const { return curCenterItem; }
  CarouselItem* PreCenterItem() const { return preCenterItem; }
  void PreCenterItem(CarouselItem* item) { preCenterItem = item; }

  virtual void Init() = 0;
  void SetHorizontalTargetItemIndex(CarouselItem* selectItem);
  void OnBtnRightClick() { Step(1); }  // to the next item; the first follows the last
  void OnBtnLeftClick() { Step(-1); }
  virtual void OnDragEnhanceViewMove(const host::Vec2& delta) = 0;
  virtual void OnDragEnhanceViewEnd(const host::Vec2& delta) = 0;
  // Moves there over lerpDuration, or shows it at once.
  virtual void LerpTweenToTarget(float originValue, float targetValue, bool needTween = false) = 0;
  void DisableLerpTween();  // the next move goes on from there
  void OnSelectItem(int index);
  void EnableDrag(bool /*isEnabled*/) {}  // drags come through the items
  void Fields(host::FieldList& f) override;

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Start() override;
  void OnDisable() override { drag_ = nullptr; }
  virtual bool MayMove() const = 0;
  virtual void MoveToCenter() = 0;  // from preCenterItem to curCenterItem
  virtual void RestHere() {}        // in the middle of a move

  // Numbers the items and ties them to the carousel. False where there are none.
  bool TakeItems(const Type& kind);
  // How much of the running move is done, up to 1; and after this frame.
  float TweenPart() const { return mCurrentDuration < lerpDuration ? mCurrentDuration / lerpDuration : 1; }
  float AdvanceTween();
  void OnTweenOver();
  int Count() const { return int(listItems.size()); }

  Ref<CarouselItem> curCenterItem, preCenterItem;
  int mCenterIndex = 0;
  float mCurrentDuration = 0;
  bool enableLerpTween = false, canChangeItem = true;

 private:
  friend class CarouselDrag;
  Ref<CarouselDrag> drag_;  // under way; of several fingers' that of the last one to begin
  void Step(int by);
};

}  // namespace VkGUI
