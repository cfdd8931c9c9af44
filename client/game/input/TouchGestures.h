#pragma once
#include <vector>

#include "game/input/InputDataAgent.h"
#include "host/base/Action.h"
#include "host/canvas/PointerEvents.h"
#include "host/objects/Component.h"

// What fingers did, and to what. Positions in pixels; those of two fingers are of the middle between them.
struct Gesture {
  int touchCount = 0;
  host::Vec2 startPosition{0}, position{0}, deltaPosition{0};
  float actionTime = 0;  // seconds since they came
  float deltaPinch = 0;  // by how much two fingers came apart, or together
  float twistAngle = 0;  // degrees, counter-clockwise
  // Under the finger when it came: something in the world with the camera that saw it, or something on a screen.
  Ref<host::GameObject> pickedObject, pickedUIElement;
  Ref<host::Camera> pickedCamera;
};

struct GestureEvents {
  using Event = Action<const Gesture&>;
  Event OnSimpleTap, OnDoubleTap;
  Event OnLongTapStart, OnLongTap, OnLongTapEnd;
  Event OnDragStart, OnDrag, OnDragEnd;     // with something picked
  Event OnSwipeStart, OnSwipe, OnSwipeEnd;  // with nothing
  Event OnTwist, OnTwistEnd;
  Event OnPinchIn, OnPinchOut, On_Pinch, OnPinchEnd;  // On_Pinch: both ways
  Event OnUITouchUp;                                  // all that is told of fingers that came down on a screen's elements
};

// Recognises gestures each frame, for as long as it is enabled.
class TouchGestures : public host::Component {
  DESCRIBE(TouchGestures, host::Component)

 public:
  GestureEvents* Events = nullptr;  // of somebody who outlives this
  bool EnableTwist = true;

  // What can be picked in the world: whatever these cameras see in these layers.
  std::vector<Ref<host::Camera>> TouchCameras;
  unsigned PickableLayers = ~0u;
  // What counts as a screen: everything, or only these layers as these cameras show them.
  std::vector<Ref<host::Camera>> UICameras;
  unsigned UILayers = ~0u;

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Update() override;

 private:
  struct Finger {
    int id = 0;
    bool ended = false, canceled = false;
    double since = 0;
    host::Vec2 start{0}, position{0}, delta{0};
    Ref<host::GameObject> object, element;
    Ref<host::Camera> camera;
  };
  enum class State { Idle, OneFinger, TwoFingers, Ignored };  // Ignored: until all fingers are gone
  enum class Single { Still, LongTap, Drag, Swipe };

  void Follow(const host::Touch& touch);
  void Pick(Finger& finger);
  void Raise(GestureEvents::Event GestureEvents::* event) const;
  void TakeUp(const Finger& finger);  // as the gesture that is told
  void MoveOne(const Finger& finger);
  void EndOne(const Finger& finger, bool lifted);
  void BeginTwo(const Finger& a, const Finger& b);
  void MoveTwo(const Finger& a, const Finger& b);
  void EndTwo();

  SlgGame::InputDataAgent input_;
  std::vector<Finger> fingers_;
  std::vector<host::RaycastResult> hits_;
  Gesture gesture_;
  State state_ = State::Idle;
  Single single_ = Single::Still;
  double lastTapTime_ = -1;
  host::Vec2 lastTap_{0}, between_{0};  // from one finger to the other
  float firstDistance_ = 0, twist_ = 0;
  bool pinching_ = false, twisting_ = false;
};
