#pragma once
#include <map>

#include "host/base/Action.h"
#include "host/canvas/EventSystem.h"
#include "host/canvas/Graphic.h"
#include "host/canvas/RectTransform.h"
#include "host/draw/Texture.h"

namespace VkGUI {

// Darkens all but a hole, over which it shows its whole texture; the rest has the colour of the texture's corner. The hole
// follows `arrow`, which stands beside the mask with anchors and pivot in the middle.
class GuideHightLightMask : public host::Graphic {
  DESCRIBE(GuideHightLightMask, host::Graphic)

 public:
  // Whoever writes these marks the graphic dirty.
  Ref<host::Texture> texture;
  Ref<host::RectTransform> arrow;
  host::Vec2 center{0}, size{100};

  bool RayCastTarget() const { return raycasttarget; }
  void RayCastTarget(bool target) { RaycastTarget(raycasttarget = target); }
  bool IsDragMode() const { return mIsDragMode; }
  void IsDragMode(bool drags) { mIsDragMode = drags; }
  void SetTexture(std::string_view name);  // a built-in one
  void DoUpdate();

  host::Texture* MainTexture() const override { return texture; }
  void Fields(host::FieldList& f) override;

 protected:
  unsigned Passes() const override { return host::kLateUpdate; }  // the next step has moved the arrow by then
  void LateUpdate() override { DoUpdate(); }
  void OnPopulateMesh(host::UIMesh& mesh) override;

  bool mIsDragMode = false;

 private:
  bool raycasttarget = false;
};

// Takes all pointer events. Those whose press began in the hole go on to one object; drags only in drag mode.
class GuideHightPassEventLightMask : public GuideHightLightMask,
                                     public host::IPointerDownHandler,
                                     public host::IPointerClickHandler,
                                     public host::IPointerUpHandler,
                                     public host::IDragHandler,
                                     public host::IBeginDragHandler,
                                     public host::IEndDragHandler {
  DESCRIBE(GuideHightPassEventLightMask, GuideHightLightMask)

 public:
  using Data = host::PointerEventData;

  void AnimUI(host::GameObject* receiver) { animUI = receiver; }
  // A tap beside the hole raises it twice: for the release and for the click.
  void ClickHandOut(Action<> action) { clickHandOut = std::move(action); }
  void ClickPointUp(Action<> action) { clickPointUp = std::move(action); }  // after every release

  void OnPointerDown(Data& data) override;
  void OnPointerClick(Data& data) override { PassEvent(data, &IPointerClickHandler::OnPointerClick, true); }
  void OnPointerUp(Data& data) override;
  void OnDrag(Data& data) override;
  void OnBeginDrag(Data& data) override;
  void OnEndDrag(Data& data) override;

  template <class Handler>
  void PassEvent(Data& data, void (Handler::*event)(Data&), bool isUp) {
    const auto known = presses_.find(data.pointerId);
    const Press press = known != presses_.end() ? known->second : Press{PressedInHole(data), animUI};
    if (!press.inHole) {
      if (isUp) clickHandOut();
    } else if (host::EventSystem::Current()) {
      host::EventSystem::Execute(press.by.get(), data, event);
    } else {
      host::Console::Write(host::LogType::Error, "EventSystem.current is null");
    }
  }
  template <class Handler>
  void PassDragEvent(Data& data, void (Handler::*event)(Data&), bool isDragStart) {
    if (isDragStart && !PressedInHole(data)) return;
    const auto drag = isDragStart ? drags_.end() : drags_.find(data.pointerId);
    const Ref<host::GameObject> to = drag != drags_.end() ? drag->second : animUI;
    host::EventSystem::Execute(to.get(), data, event);
    if (isDragStart) drags_[data.pointerId] = to;
  }

 protected:
  void OnDisable() override;

 private:
  bool PressedInHole(const Data& data) const;
  void LetGo();

  Ref<host::GameObject> animUI;
  Action<> clickHandOut, clickPointUp;
  // Who has heard of a pointer's press, and nobody else, hears of its release and click, though the next step may have
  // begun; and so with drags.
  struct Press {
    bool inHole = false;
    Ref<host::GameObject> by;
    bool down = true;
  };
  std::map<int, Press> presses_;
  std::map<int, Ref<host::GameObject>> drags_;
};

}  // namespace VkGUI
