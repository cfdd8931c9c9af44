#include "puzzle/view/GeneralInput.h"

#include "host/canvas/EventSystem.h"
#include "host/window/Input.h"
#include "puzzle/view/DisPlayEvents.h"

using host::Input;

namespace Assets::AOTAssembly::Game::Link {
namespace {

Ref<GeneralInput> live;

bool FirstTouchIs(host::TouchPhase phase) { return Input::TouchCount() > 0 && Input::GetTouch(0).phase == phase; }

// Not over one that has closed as the finger came down on it: what lies below wasn't meant.
bool IsOverControl() {
  const host::EventSystem* events = host::EventSystem::Current();
  const int id = Input::TouchCount() > 0 ? Input::GetTouch(0).fingerId : host::kMouseLeft;
  const host::PointerEventData* finger = events ? events->Pointer(id) : nullptr;
  const host::GameObject* control = finger && finger->down ? finger->currentRaycast.gameObject.get() : nullptr;
  return control && control->ActiveInHierarchy();
}

}  // namespace

REGISTER(GeneralInput);

GeneralInput* GeneralInput::Inst() { return live; }

void GeneralInput::Awake() { live = this; }

void GeneralInput::LateUpdate() {
  if (defRound_) return;
  host::Vec3 position(Input::MousePosition(), 0);
  if (Input::MouseButtonDown(0) || FirstTouchIs(host::TouchPhase::Began)) {
    mPressed = IsOverControl();  // also after one whose release was never heard
    if (mPressed) DisPlayEvents::OnPressDown(position);
  }
  if (mPressed && (Input::MouseButton(0) || FirstTouchIs(host::TouchPhase::Moved)) && IsOverControl())
    DisPlayEvents::OnMove(position);
  if (Input::MouseButtonUp(0)) {
    mPressed = false;
    DisPlayEvents::OnPressUp(position);
  }
}

}  // namespace Assets::AOTAssembly::Game::Link
