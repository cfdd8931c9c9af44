/*
 * Finds the text graphic on the node and keeps one pointer to it, so that the setters work alike
 * for a plain text and a text mesh, and change nothing on screen where there is neither. OnInit
 * has to bind before they are used. The wanted colour is kept apart from the one shown, here and
 * through OwnLook, so that grey can be put on and taken off again.
 */
#include "ui/framework/controls/GameTextComponent.h"

#include "host/base/Text.h"
#include "ui/widgets/helpers/OwnLook.h"
#include "ui/widgets/text/AdvancedText.h"

using VkGUI::OwnLook;

namespace VlkGame {

const host::Color GameTextComponent::colorGrayDefault = host::ToColor({59, 65, 67, 255});
const host::Color GameTextComponent::colorGrayShadowDefault = host::ToColor({205, 205, 205, 255});

void GameTextComponent::OnInit() {
  GameUIComponent::OnInit();
  label = GetComponent<host::Text>();
  textMesh = GetComponent<host::TextMesh>();
  Bind(label ? static_cast<host::TextGraphic*>(label.get()) : textMesh.get());
}
void GameTextMesh::OnInit() {
  GameUIComponent::OnInit();
  textMesh = GetComponent<host::TextMesh>();
  Bind(textMesh.get());
}

void GameTextComponent::Bind(host::TextGraphic* shown) {
  shown_ = shown;
  if (!shown) return;
  // The colour on show may be a grey that an earlier control left on this node, so OwnLook is
  // asked before it is taken for the text's own.
  cacheColor_ = OwnLook::Of(*shown, &OwnLook::color, shown->Color());
  if (auto* shadow = shown->GetComponent<host::Shadow>())
    cacheColorShadow_ = OwnLook::Of(*shadow, &OwnLook::shadow, shadow->EffectColor());
}

void GameTextComponent::Text(std::string_view text) {
  if (shown_) shown_->text(text);
}
void GameTextComponent::SetLimit(int textCount) {
  std::string text = Text();
  // A negative limit counts as 0. The mark comes on top of the limit: six units cut to 5 show
  // those five and " ...".
  auto count = size_t(std::max(textCount, 0));
  if (host::Utf16Length(text) > count) Text(std::string(host::Utf16Left(text, count)) + " ...");
}

void GameTextComponent::FontSize(int size) {
  if (!shown_) return;
  shown_->FontSize(float(size));
  // A mesh that picks its own size is bounded by the maximum, so that has to follow.
  if (!IsText() && shown_->BestFit()) shown_->MaxSize(float(size));
}
void GameTextComponent::Color(const host::Color& color) {
  cacheColor_ = color;
  if (!shown_) return;
  // A new colour ends the grey, and a later SetGrayColor(false) brings back this one.
  OwnLook::Keep(*shown_, &OwnLook::color, color, false);
  shown_->Color(color);
}

bool GameTextComponent::RaycastTarget() const {
  if (textMesh) return textMesh->RaycastTarget();
  auto* advanced = dynamic_cast<VkGUI::AdvancedText*>(label.get());  // its children take the hits
  return advanced ? advanced->RaycastTarget() : label && label->RaycastTarget();
}

void GameTextComponent::SetGray(bool gray) {
  if (IsText()) SetGrayColor(gray);
}
void GameTextComponent::SetGrayColor(bool gray) {
  if (!shown_) return;
  const host::Color grayed = IsText() ? colorGray_ : host::Color{0.5f, 0.5f, 0.5f, 1};
  OwnLook::Keep(*shown_, &OwnLook::color, cacheColor_, gray);
  shown_->Color(gray ? grayed : cacheColor_);
  auto* shadow = IsText() ? shown_->GetComponent<host::Shadow>() : nullptr;
  if (!shadow) return;
  OwnLook::Keep(*shadow, &OwnLook::shadow, cacheColorShadow_, gray);
  shadow->EffectColor(gray ? colorGrayShadowDefault : cacheColorShadow_);
}

void GameTextComponent::ColorGradient(host::ColorGradient* preset) {
  if (!TextMesh()) return;
  TextMesh()->EnableVertexGradient(true);
  TextMesh()->GradientPreset(preset);
}
void GameTextComponent::SetColorGradient(const host::Color& up, const host::Color& down) {
  if (!TextMesh() || IsText()) return;
  TextMesh()->EnableVertexGradient(true);
  TextMesh()->Gradient({up, up, down, down});
}

}  // namespace VlkGame
