#pragma once
#include <optional>
#include <string>

#include "host/base/Action.h"
#include "host/canvas/PointerEvents.h"
#include "host/canvas/UIBehaviour.h"

namespace Utils {

// A stick on the screen that a thumb pushes about. Its object is a circle; the thumb and the cursor, which points where
// the stick is pushed, lie below it.
class Joystick : public host::UIBehaviour,
                 public host::IPointerDownHandler,
                 public host::IPointerUpHandler,
                 public host::IPointerEnterHandler,
                 public host::IDragHandler {
  DESCRIBE(Joystick, host::UIBehaviour)

 public:
  // Dynamic: not there until a finger lands beside all elements of the screen, in the area; then right under it.
  enum class Type { Dynamic, Static };
  enum class Area { UserDefined, FullScreen, Left, Right, Top, Bottom, TopLeft, TopRight, BottomLeft, BottomRight };
  enum class Place {
    UserDefined,
    BottomLeft,
    BottomCenter,
    BottomRight,
    CenterLeft,
    Center,
    CenterRight,
    TopLeft,
    TopCenter,
    TopRight
  };

  using JoystickMoveEventHandler = Func<void, float, const host::Vec2&, const host::Vec2&>;  // degrees, axis, value

  Joystick* JoyStick() { return this; }  // it is its own control
  bool Enable() const { return Enabled(); }
  void Enable(bool enable) { Enabled(enable); }
  void Destroy();  // its object; nobody hears of it any more

  Action<> OnJoystickMoveStart, OnJoystickMoveEnd;
  Action<const host::Vec2&, float> OnJoystickMove;  // each frame while it is pushed: where to, and how far from 0 to 1

  Ref<host::GameObject> RootGameObject;
  Ref<host::RectTransform> Thumb, Cursor;
  Ref<host::RectTransform> UserArea;  // for Area::UserDefined

  const host::Vec2& Axis() const { return axis_; }  // from -1 to 1
  bool EnableXAxis = true, EnableYAxis = true;
  bool UpTouchThumbToZero = true;    // or the thumb stays where the finger left it
  std::string ExcludeTouchUIObject;  // touches that land on an element of this name are not for the stick

  bool Visible() const { return visible_; }
  void Visible(bool visible);
  bool FourceVisible() const { return forceVisible_; }
  void FourceVisible(bool visible);

  Type JoystickType() const { return type_; }
  void JoystickType(Type type);
  Area DynamicArea = Area::Left;
  void SetJoystickArea(Area area) { DynamicArea = area; }

  Place Anchor = Place::BottomLeft;  // which edge or corner it keeps to
  host::Vec2 AnchorOffset{0};        // how far inwards from there
  void RefreshAnchorPosition();

  void OnPointerDown(host::PointerEventData& data) override;
  void OnPointerUp(host::PointerEventData& data) override;
  void OnPointerEnter(host::PointerEventData& data) override;
  void OnDrag(host::PointerEventData& data) override;

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Update() override;
  void OnDisable() override;

 private:
  void Show();
  bool Covers(const host::Vec2& point) const;
  void KeepHold();
  void FindFinger();
  void TakeOver(host::PointerEventData& data);
  bool Locate(const host::Vec2& point, host::Vec2& at) const;
  float Radius() const;
  void Follow(const host::Vec2& point);
  void Push(const host::Vec2& axis);
  void Release();

  std::optional<int> pointer_;  // the finger that holds it
  host::Vec2 origin_{0};        // what the push is measured from: its middle, or where a finger beside it came down
  host::Vec2 axis_{0};
  Type type_ = Type::Static;
  bool visible_ = true, forceVisible_ = false;
};

}  // namespace Utils
