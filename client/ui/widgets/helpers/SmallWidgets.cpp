/*
 * Moves a node with the finger, hides a placeholder, turns a node to a camera and colours an image
 * by a slider. The first two change something for a while and must undo it when the drag or
 * selection ends, when they are disabled, and in copies made meanwhile. The other two set
 * themselves up in Start and then follow Update or the slider's event.
 */
#include "ui/widgets/helpers/SmallWidgets.h"

#include "engine/core/D.h"
#include "host/canvas/InputField.h"
#include "host/canvas/RectTransform.h"
#include "host/canvas/Slider.h"
#include "host/objects/Copies.h"
#include "ui/widgets/tween/TweenTo.h"

REGISTER(UIDragFree);
REGISTER(InputFieldPlace);
REGISTER(SlgGame::LookAtCamera);
REGISTER(VkGUI::UISliderColors);

bool UIDragFree::PointOf(const host::PointerEventData& data, host::Vec3& world) const {
  host::RectTransform* rect = transform()->rectTransform();
  return rect && rect->ScreenToWorld(data.position, data.pressCamera, world);
}
void UIDragFree::OnBeginDrag(host::PointerEventData& data) {
  pointer_ = data.pointerId;
  // Keeps the distance between node and finger, so that the node doesn't jump to the finger.
  if (host::Vec3 point; PointOf(data, point)) offset = transform()->Position() - point;
  HoldButton(true);
}
void UIDragFree::OnDrag(host::PointerEventData& data) {
  if (host::Vec3 point; data.pointerId == pointer_ && PointOf(data, point)) transform()->Position(point + offset);
}
void UIDragFree::HoldButton(bool hold) {
  auto* button = GetComponent<host::Button>();
  // When letting go, only held_ counts. This makes repeated calls harmless, such as the end of a
  // drag followed by OnDisable.
  if (!button || !(hold ? button->Interactable() : held_)) return;  // one that didn't react before won't after
  held_ = hold;
  button->Interactable(!hold);
}
void UIDragFree::OnCopied(const host::Copies& copies) {
  // The copy is made with its button switched off, and no drag of its own will end to switch it
  // on.
  if (held_) copies.Of(GetComponent<host::Button>())->Interactable(true);
}

void InputFieldPlace::OnSelect(host::BaseEventData&) {
  auto* field = GetComponent<host::InputField>();
  if (field && field->Placeholder() && field->text().empty()) field->Placeholder()->gameObject()->SetActive(false);
}
// Also with a text in it, over which the field doesn't draw it: the text may be sent and cleared later.
void InputFieldPlace::ShowPlaceholder() {
  auto* field = GetComponent<host::InputField>();
  if (field && field->Placeholder()) field->Placeholder()->gameObject()->SetActive(true);
}
void InputFieldPlace::OnCopied(const host::Copies& copies) { copies.Of(this)->ShowPlaceholder(); }

namespace SlgGame {

void LookAtCamera::Start() {
  if (lookOnlyOnAwake || lookInit) Look();
  // Taken after the look, so it holds the rotation towards the camera if there was one.
  if (lookInit) intiRotate = transform()->Rotation();
}
void LookAtCamera::Update() {
  if (!lookOnlyOnAwake) Look();
}
void LookAtCamera::Look() {
  if (!lookAtCamera) lookAtCamera = host::Camera::Main();  // also when the next map has brought another one
  if (lookAtCamera) transform()->LookAt(lookAtCamera->transform()->Position());
}
void LookAtCamera::Fields(host::FieldList& f) {
  f("lookAtCamera", lookAtCamera);
  f("lookOnlyOnAwake", lookOnlyOnAwake);
  f("lookInit", lookInit);
}

}  // namespace SlgGame

namespace VkGUI {

void UISliderColors::Start() {
  auto* slider = GetComponent<host::Slider>();
  if (!slider) return VlkGame::D::Error("Slider null");
  if (!target) target = gameObject()->GetComponentInChildren<host::Image>();
  slider->OnValueChanged += {this, &UISliderColors::OnValueChanged};
  // The event reports later changes only, so the value at the start is applied by hand.
  OnValueChanged(slider->Value());
}

void UISliderColors::OnValueChanged(float value) {
  if (!target || colors.empty()) return;
  float place = value * float(colors.size() - 1);
  // Written as a negation so that a value that is no number lands here too, before the cast to an
  // index. With three colours, 1.5 gives place 3 and takes the first.
  if (!(place >= 0 && place < float(colors.size()))) return target->Color(colors[0]);
  auto i = size_t(place);
  // The last colour has no next one to blend with: with three colours, the value 1 gives i = 2.
  target->Color(i + 1 < colors.size() ? Between(colors[i], colors[i + 1], place - float(i)) : colors[i]);
}

}  // namespace VkGUI
