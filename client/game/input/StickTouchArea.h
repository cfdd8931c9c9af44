/*
 * Declares a graphic that takes pointer events for a joystick and keeps nothing about the touch
 * itself; which finger holds the stick is known to the joystick alone.
 */
#pragma once
#include "game/input/Joystick.h"
#include "host/canvas/Graphic.h"

// Part of a screen, unseen, where fingers move a joystick that lies elsewhere.
class StickTouchArea : public host::Graphic,
                       public host::IPointerDownHandler,
                       public host::IPointerUpHandler,
                       public host::IPointerEnterHandler,
                       public host::IDragHandler {
  DESCRIBE(StickTouchArea, host::Graphic)

 public:
  // May be unset; the events then go nowhere.
  Ref<Utils::Joystick> TargetJoystick;

  void OnPointerDown(host::PointerEventData& data) override;
  void OnPointerUp(host::PointerEventData& data) override;
  void OnPointerEnter(host::PointerEventData& data) override;
  void OnDrag(host::PointerEventData& data) override;
  void Fields(host::FieldList& f) override;

 protected:
  // Fills in no mesh, so the area has nothing to draw.
  void OnPopulateMesh(host::UIMesh&) override {}
};
