#pragma once
#include <memory>
#include <optional>
#include <vector>

#include "host/base/Log.h"
#include "host/base/Math.h"
#include "host/canvas/PointerEvents.h"
#include "host/objects/GameObject.h"

namespace host {

// Turns touches and the mouse into pointer events for what lies under them, at the start of each frame. There is one
// where the game put one; without it nothing on any canvas reacts.
class EventSystem : public Component {
  DESCRIBE(EventSystem, Component)

 public:
  static EventSystem* Current();

  // How far a finger may slip before it drags, in pixels.
  int PixelDragThreshold() const { return dragThreshold_; }
  void PixelDragThreshold(int pixels) { dragThreshold_ = pixels; }

  GameObject* CurrentSelected() const { return selected_; }
  // Tells the old one and the new one; none just deselects.
  void SetSelected(GameObject* object);
  // For what goes out of sight and stays active: what fingers hold or drag in it is taken from them, and nothing in it
  // stays selected.
  void LetGoOf(const GameObject& object);

  // A finger's id, or kMouseLeft and so on. Its last event, none where it isn't down or was never seen.
  PointerEventData* Pointer(int pointerId) const;
  bool IsPointerOverGameObject(int pointerId = kMouseLeft) const;

  // Everything that pointers can hit at a point of the screen, the foremost first.
  static void RaycastAll(const Vec2& screenPoint, std::vector<RaycastResult>& hits);

  // Sends an event to the handlers on an object: Execute(object, data, &IPointerClickHandler::OnPointerClick).
  // False where it has none. A handler's exception is logged and stops no other.
  template <class Handler, class Data>
  static bool Execute(GameObject* object, Data& data, void (Handler::*event)(Data&)) {
    if (!object || !object->ActiveInHierarchy()) return false;
    bool any = false;
    Ref<GameObject> watch = object;
    for (size_t i = 0; watch && i < object->Components().size(); ++i) {
      Component* component = object->Components()[i];
      auto* handler = component->ActiveAndEnabled() ? dynamic_cast<Handler*>(component) : nullptr;
      if (!handler) continue;
      any = true;
      try {
        (handler->*event)(data);
      } catch (...) {
        Console::WriteException(std::current_exception());
      }
    }
    return any;
  }
  // The object or the first one above it that has a handler.
  template <class Handler>
  static GameObject* HandlerOf(GameObject* object) {
    for (Transform* at = object ? object->transform() : nullptr; at; at = at->Parent())
      for (Component* component : at->gameObject()->Components())
        if (component->ActiveAndEnabled() && dynamic_cast<Handler*>(component)) return at->gameObject();
    return nullptr;
  }
  // Sends it to that one, and says which it was.
  template <class Handler, class Data>
  static GameObject* ExecuteHierarchy(GameObject* object, Data& data, void (Handler::*event)(Data&)) {
    GameObject* target = HandlerOf<Handler>(object);
    return Execute(target, data, event) ? target : nullptr;
  }

  // Reads the input of this frame; the frame loop calls it.
  void Process();

  void Fields(FieldList& f) override { f("pixelDragThreshold", dragThreshold_); }

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  PointerEventData& Open(int pointerId);
  void Step(PointerEventData& data, const Vec2& position, bool pressed, bool released);
  void Press(PointerEventData& data);
  void Drag(PointerEventData& data);
  void Release(PointerEventData& data);
  void Cancel(PointerEventData& data);
  void Hover(PointerEventData& data, GameObject* target);
  void ProcessMouse();

  std::vector<std::unique_ptr<PointerEventData>> pointers_;
  std::vector<RaycastResult> hits_;
  Ref<GameObject> selected_, lastPress_;
  std::optional<Vec2> fingerMouse_;  // where a finger has left the mouse
  double lastPressTime_ = 0;
  int clickCount_ = 0;
  int dragThreshold_ = 10;
  bool selecting_ = false;
};

}  // namespace host
