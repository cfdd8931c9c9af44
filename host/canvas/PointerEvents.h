#pragma once
// What components hear from the event system: derive from a handler and override its function.
#include <vector>

#include "host/base/Math.h"
#include "host/base/Ref.h"

namespace host {

class Camera;
class GameObject;

constexpr int kMouseLeft = -1, kMouseRight = -2, kMouseMiddle = -3;

enum class InputButton { Left, Right, Middle };

struct RaycastResult {
  Ref<GameObject> gameObject;
  Ref<Camera> camera;  // of its canvas; none for an overlay
};

struct BaseEventData {
  // The object that is selected while the event runs.
  Ref<GameObject> selectedObject;
};

// One pointer, a finger or a mouse button, from its press to its release. Positions in pixels of the screen.
struct PointerEventData : BaseEventData {
  int pointerId = 0;
  InputButton button = InputButton::Left;
  Vec2 position{0}, delta{0}, pressPosition{0}, scrollDelta{0};
  Ref<Camera> pressCamera, enterCamera;  // which the pressed thing and the one under the pointer are seen through
  int clickCount = 0;                    // 2 for the second of two quick clicks
  float clickTime = 0;

  RaycastResult currentRaycast, pressRaycast;  // what lies under it now, and at the press
  Ref<GameObject> pointerEnter;                // what it is over
  Ref<GameObject> pointerPress;                // what took the press
  Ref<GameObject> pointerDrag;                 // what hears of drags
  bool dragging = false, eligibleForClick = false;
  bool useDragThreshold = true;  // cleared while a potential drag begins: the first move drags

  // For the event system: the objects told of this pointer's coming, innermost first.
  std::vector<Ref<GameObject>> hovered;
  bool down = false, ended = false;
};

#define POINTER_HANDLER(Name, Data)        \
  class I##Name##Handler {                 \
   public:                                 \
    virtual void On##Name(Data& data) = 0; \
                                           \
   protected:                              \
    ~I##Name##Handler() = default;         \
  }

POINTER_HANDLER(PointerEnter, PointerEventData);
POINTER_HANDLER(PointerExit, PointerEventData);
POINTER_HANDLER(PointerDown, PointerEventData);
POINTER_HANDLER(PointerUp, PointerEventData);
POINTER_HANDLER(PointerClick, PointerEventData);
// At the press, for what may be dragged.
POINTER_HANDLER(InitializePotentialDrag, PointerEventData);
POINTER_HANDLER(BeginDrag, PointerEventData);
POINTER_HANDLER(Drag, PointerEventData);
POINTER_HANDLER(EndDrag, PointerEventData);
// Something dragged was let go over it.
POINTER_HANDLER(Drop, PointerEventData);
POINTER_HANDLER(Scroll, PointerEventData);
POINTER_HANDLER(Select, BaseEventData);
POINTER_HANDLER(Deselect, BaseEventData);
// Each frame while it is selected.
POINTER_HANDLER(UpdateSelected, BaseEventData);

#undef POINTER_HANDLER

}  // namespace host
