#pragma once
#include "host/base/Action.h"
#include "host/canvas/PointerEvents.h"
#include "host/canvas/RectTransform.h"

namespace VkGUI {
class TweenPosition;
}

namespace SlgGame {

enum class Direction_LoopScroll { None, Left, Right, Up, Down };

// Three cells that show an endless round: a swipe slides them on by one. The owner then hears the new index, fills the
// cells anew and calls ResetPos.
class GameLoopScrollView : public host::Component,
                           public host::IBeginDragHandler,
                           public host::IDragHandler,
                           public host::IEndDragHandler {
  DESCRIBE(GameLoopScrollView, host::Component)

 public:
  Ref<host::RectTransform> content;  // with a TweenPosition
  Ref<host::GameObject> Template;    // as large as a cell
  float velocityRate = 1;            // cells a second
  Func<void, int> OnEndDragAction;

  void Init(Func<void, int> onEndDragAction, int cnt);
  // `offSetX` is the part of the way that a finger has done.
  void PlayMove(Direction_LoopScroll dir, float offSetX);
  void ResetPos();
  float GetWidth() const;

  void OnBeginDrag(host::PointerEventData& data) override;
  void OnDrag(host::PointerEventData&) override {}  // only who hears this is told of a drag's ends
  void OnEndDrag(host::PointerEventData& data) override;
  void Fields(host::FieldList& f) override;

 private:
  void OnSlid();

  Ref<VkGUI::TweenPosition> tween_;
  int count_ = 0, index_ = 0;
  std::optional<float> beginX_;  // none for a drag that began during a slide
  int pointer_ = 0;              // that drags it: of several fingers the last one to begin
  float velocity_ = 0;
  bool isPlayTween = false;
};

}  // namespace SlgGame
