/*
 * Owns the object that recognises gestures and keeps the joysticks by name. Initialize creates the
 * gesture component and directs its events to this singleton, where listeners subscribe, so they
 * outlast Destroy and a later Initialize. Layers and cameras are stored in the component itself
 * and go with it. Calls for the main joystick look it up by name each time.
 */
#include "game/input/InputManager.h"

#include <stdexcept>

#include "engine/core/AtRestart.h"
#include "engine/core/D.h"
#include "host/assets/BuiltIn.h"
#include "host/base/Clock.h"
#include "host/canvas/Canvas.h"
#include "host/canvas/RectTransform.h"
#include "host/draw/Camera.h"
#include "host/objects/GameObject.h"
#include "host/objects/Scene.h"

using host::Camera;
using host::GameObject;

namespace Utils {

InputManager& InputManager::Inst() {
  static InputManager inst;
  return inst;
}

// After a restart Initialize has to run again before joysticks can be created.
static const VlkGame::AtRestart renew([] { InputManager::Inst().Destroy(); });

void InputManager::Initialize() {
  if (initialized) return;
  go = GameObject::Create("InputManager");
  host::Scene::DontDestroyOnLoad(go);
  touch = go->AddComponent<TouchGestures>();
  touch->Events = this;
  touch->EnableTwist = false;
  initialized = true;
}

void InputManager::Destroy() {
  if (touch) touch->Events = nullptr;  // it lives on until the frame ends
  host::Destroy(go);
  // A joystick destroyed on its own leaves an empty reference under its name, hence the check.
  for (auto& [name, joystick] : joysticks)
    if (joystick) joystick->Destroy();
  joysticks.clear();
  initialized = false;
}

void InputManager::PickableLayers(unsigned layers) {
  // Before Initialize the value is dropped, not kept for later; the same goes for the cameras
  // below.
  if (touch) touch->PickableLayers = layers;
}
void InputManager::SetPickCamera(Camera* cam) {
  if (touch && std::ranges::find(touch->TouchCameras, cam, &Ref<Camera>::get) == touch->TouchCameras.end())
    touch->TouchCameras.push_back(cam);
}
void InputManager::RemovePickCamera(Camera* cam) {
  if (touch) std::erase_if(touch->TouchCameras, [&](const Ref<Camera>& one) { return one.get() == cam; });
}
void InputManager::RemoveAllPickCamera() {
  if (touch) touch->TouchCameras.clear();
}
void InputManager::SetupUICameras(std::span<Camera* const> cameras, unsigned layers) {
  if (!touch) return;
  // Replaces the whole list, while SetPickCamera adds to its own. The span is read only during the
  // call.
  touch->UICameras.assign(cameras.begin(), cameras.end());
  touch->UILayers = layers;
}

Joystick* InputManager::CreateJoystick(std::string_view name) {
  if (!initialized) throw std::logic_error("Please initialize the input manager first");
  if (name.empty()) throw std::logic_error("You must specify a name to create joystick");
  // A name whose joystick has been destroyed is free again: its reference is empty, and the
  // assignment at the end overwrites it.
  if (auto known = joysticks.find(std::string(name)); known != joysticks.end() && known->second) {
    VlkGame::D::Warn("Cannot create 2 joysticks with the same name:{0}", name);
    return nullptr;
  }
  auto* source = host::BuiltIn::Load<GameObject>("Joystick");
  // Looked up in the template first, so that an unusable one throws before a copy of it is in the
  // scene.
  host::Transform* stick = source ? source->transform()->Find("New Joystick") : nullptr;
  if (!stick) throw std::runtime_error("the template of joysticks is missing, or has no stick");

  GameObject* root = GameObject::Instantiate(source);
  host::Scene::DontDestroyOnLoad(root);
  // The pointer so far belongs to the template; the parts wired up below must be those of the
  // copy.
  stick = root->transform()->Find("New Joystick");
  // A child that is missing yields null rather than an error.
  auto part = [&](const char* child) { return stick->Find(child) ? stick->Find(child)->rectTransform() : nullptr; };
  auto* joystick = root->GetComponentInChildren<Joystick>(true);
  if (!joystick) joystick = stick->gameObject()->AddComponent<Joystick>();
  joystick->Thumb = part("Thumb");
  joystick->Cursor = part("Cursor");
  joystick->RootGameObject = root;
  joystick->Name(name);
  joystick->RefreshAnchorPosition();
  joysticks[std::string(name)] = joystick;
  return joystick;
}

Joystick* InputManager::Main() const {
  auto main = joysticks.find("Main");
  // Also null when the entry is there but its joystick has been destroyed.
  return main == joysticks.end() ? nullptr : main->second.get();
}

bool InputManager::GetJoystickVisible() const { return Main() && Main()->Visible(); }
void InputManager::SetMainJoyStickVisible(bool visible) {
  if (auto* main = Main()) main->Visible(visible);
}
void InputManager::SetMainJoyStickFourceVisible(bool visible) {
  if (auto* main = Main()) main->FourceVisible(visible);
}
void InputManager::SetMainJoyStickUpTouchThumbToZero(bool flag) {
  if (auto* main = Main()) main->UpTouchThumbToZero = flag;
}
void InputManager::SetExcludeTouchUIObject(std::string_view name) {
  if (auto* main = Main()) main->ExcludeTouchUIObject = name;
}
bool InputManager::GetMainJoyStickEnable() const { return Main() && Main()->Enabled(); }
void InputManager::SetMainJoyStickEnable(bool enabled) {
  // Noted even where there is no main joystick: it records the request, not its success.
  setJoyStickEnableTimestamp = host::Clock::Coarse(host::Clock::RealTime());
  if (auto* main = Main()) main->Enabled(enabled);
}

void InputManager::SetJoystickType(Joystick::Type type) {
  auto* main = Main();
  if (!main) return;
  main->JoystickType(type);
  main->RefreshAnchorPosition();
  // A static stick is shown at once. For the other types a UserArea that is set takes over
  // DynamicArea, so SetJoystickAreaType has to come after this call to have the last word.
  if (type == Joystick::Type::Static) main->Visible(true);
  else if (main->UserArea) main->DynamicArea = Joystick::Area::UserDefined;
}
void InputManager::SetJoystickAnchorOffset(float x, float y) {
  auto* main = Main();
  if (!main) return;
  main->AnchorOffset = {x, y};
  main->RefreshAnchorPosition();
}
void InputManager::SetJoystickAreaType(Joystick::Area area) {
  if (auto* main = Main()) main->DynamicArea = area;
}
void InputManager::SetMainJoyStickCanvasOrder(int order) {
  auto* main = Main();
  auto* canvas = main && main->RootGameObject ? main->RootGameObject->GetComponent<host::Canvas>() : nullptr;
  if (canvas) canvas->SortingOrder(order);
}

}  // namespace Utils
