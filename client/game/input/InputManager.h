#pragma once
// Gestures and joysticks, for whoever wants them:
//
//   Utils::InputManager& input = Utils::InputManager::Inst();
//   input.Initialize();
//   input.OnPinchIn += {this, &Map::OnPinch};
//   input.CreateJoystick("Main")->OnJoystickMove += {this, &Hero::Walk};
#include <tsl/ordered_map.h>

#include <span>
#include <string>
#include <string_view>

#include "game/input/Joystick.h"
#include "game/input/TouchGestures.h"

namespace Utils {

class InputManager : public GestureEvents {
 public:
  using TouchEventHandler = Event::Handler;
  static InputManager& Inst();

  void Initialize();
  void Destroy();  // the joysticks too; who listens to gestures stays

  // What gestures can pick in the world. These need Initialize first.
  unsigned PickableLayers() const { return touch ? touch->PickableLayers : 0; }
  void PickableLayers(unsigned layers);
  void SetPickCamera(host::Camera* cam);
  void RemovePickCamera(host::Camera* cam);
  void RemoveAllPickCamera();
  void SetupUICameras(std::span<host::Camera* const> cameras, unsigned layers);

  // None, with a warning, where there is one of that name. Throws without a name, or before Initialize.
  Joystick* CreateJoystick(std::string_view name);
  const tsl::ordered_map<std::string, Ref<Joystick>>& Joysticks() const { return joysticks; }

  // All of these mean the joystick named "Main", and do nothing where there is none.
  bool GetJoystickVisible() const;
  void SetMainJoyStickVisible(bool visible);
  void SetMainJoyStickFourceVisible(bool visible);
  void SetMainJoyStickUpTouchThumbToZero(bool flag);
  void SetExcludeTouchUIObject(std::string_view name);
  bool GetMainJoyStickEnable() const;
  void SetMainJoyStickEnable(bool enabled);
  float GetMainJoyStickEnableTimestamp() const { return setJoyStickEnableTimestamp; }  // when that was last asked for
  void SetJoystickType(Joystick::Type type);
  void SetJoystickAnchorOffset(float x, float y);
  void SetJoystickAreaType(Joystick::Area area);
  void SetMainJoyStickCanvasOrder(int order);

 private:
  Joystick* Main() const;

  tsl::ordered_map<std::string, Ref<Joystick>> joysticks;
  bool initialized = false;
  Ref<host::GameObject> go;
  Ref<TouchGestures> touch;
  float setJoyStickEnableTimestamp = 0;
};

}  // namespace Utils
