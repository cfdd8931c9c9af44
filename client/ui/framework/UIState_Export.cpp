/*
 * Turns the looks that an author edits into those that the game reads, and shows single edited
 * entries on their nodes. PostProcess goes through the edited states and asks each entry for its
 * Runtime form, in which components become their nodes and a sprite becomes a file name. The Set
 * methods take no part in that: they change the nodes directly, and leave them alone when the
 * target is missing.
 */
#include "host/canvas/TextMesh.h"
#include "ui/framework/UIState.h"

namespace VlkGame {
namespace {

// Adds one runtime entry for each edited one, in the same order, behind whatever the list already
// holds.
template <class Runtime, class Edited>
void Convert(const std::vector<Edited>& edited, std::vector<Runtime>& runtime) {
  for (const Edited& entry : edited) runtime.push_back(entry.Runtime());
}

}  // namespace

// Looks keep their order, so stateIndex means the same one before and after. The old runtime
// states go first; where `states` is empty, none are left at the end.
void UIState::PostProcess() {
  runtimeStates.clear();
  for (const State& state : states) {
    RuntimeState& runtime = runtimeStates.emplace_back();
    runtime.stateName = state.stateName;
    Convert(state.stateEnable, runtime.stateEnable);
    Convert(state.statePos, runtime.statePos);
    Convert(state.stateImage, runtime.stateImage);
    Convert(state.stateTextMesh, runtime.stateTextMesh);
    Convert(state.stateTween, runtime.stateTween);
    Convert(state.stateAnim, runtime.stateAnim);
  }
  states.clear();
}

// An entry without a target stays in its list, as one that does nothing.
UIState::GameStateEnable UIState::StateEnable::Runtime() const {
  return gameObject ? GameStateEnable{gameObject, enable} : GameStateEnable{};
}
UIState::GameStatePos UIState::StatePos::Runtime() const {
  if (!rectTransform) return {};
  // The values go by position, so they must follow the order in which GameStatePos declares its
  // members.
  return {rectTransform->gameObject(), anchoredPosition, sizeDelta, roation, scale};
}
UIState::GameStateImage UIState::StateImage::Runtime() const {
  // The runtime entry holds a file name: a sprite called "card-grey" becomes "card-grey.png". No
  // sprite gives an empty name, which leaves the image the one it has.
  return image ? GameStateImage{image->gameObject(), sprite ? sprite->Name() + ".png" : "", color, isNativeSize} : GameStateImage{};
}
UIState::GameStateTextMesh UIState::StateTextMesh::Runtime() const {
  // fontSize stands before the content flag here, as in GameStateTextMesh; StateTextMesh has it
  // last.
  return gameObject ? GameStateTextMesh{gameObject, color, fontSize, isChangeContent, content} : GameStateTextMesh{};
}

void UIState::StateEnable::Set() const {
  if (gameObject) gameObject->SetActive(enable);
}
void UIState::StatePos::Set() const {
  if (!rectTransform) return;
  // An entry that places a node also shows it, as those for images and texts do.
  rectTransform->gameObject()->SetActive(true);
  rectTransform->AnchoredPosition3D(anchoredPosition);
  rectTransform->SizeDelta(sizeDelta);
  rectTransform->LocalEulerAngles(roation);
  rectTransform->LocalScale(scale);
}
void UIState::StateImage::Set() const {
  if (!image) return;
  image->gameObject()->SetActive(true);
  image->Sprite(sprite);
  image->Color(color);
  if (isNativeSize) image->SetNativeSize();
}
void UIState::StateTextMesh::Set() const {
  auto* text = gameObject ? gameObject->GetComponent<host::TextGraphic>() : nullptr;
  // A node without a text isn't even switched on.
  if (!text) return;
  gameObject->SetActive(true);
  if (isChangeContent) text->text(content);
  text->Color(color);
  text->FontSize(float(fontSize));
}

// foldout and name aren't listed, here or in the three below, so they don't pass through the field
// list.
void UIState::StateEnable::Fields(host::FieldList& f) {
  f("enable", enable);
  f("gameObject", gameObject);
}
void UIState::StatePos::Fields(host::FieldList& f) {
  f("rectTransform", rectTransform);
  f("anchoredPosition", anchoredPosition);
  f("sizeDelta", sizeDelta);
  f("roation", roation);
  f("scale", scale);
}
void UIState::StateImage::Fields(host::FieldList& f) {
  f("image", image);
  f("sprite", sprite);
  f("color", color);
  f("isNativeSize", isNativeSize);
}
void UIState::StateTextMesh::Fields(host::FieldList& f) {
  f("gameObject", gameObject);
  f("color", color);
  f("isChangeContent", isChangeContent);
  f("content", content);
  f("fontSize", fontSize);
}

}  // namespace VlkGame
