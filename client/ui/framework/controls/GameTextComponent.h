#pragma once
#include "host/canvas/Text.h"
#include "host/canvas/TextMesh.h"
#include "ui/framework/GameUIComponent.h"

namespace VlkGame {

// Shows a text on its node, or on the first below it that can. Where there are both kinds, the plain one counts.
class GameTextComponent : public GameUIComponent {
 public:
  static const host::Color colorGrayDefault, colorGrayShadowDefault;

  // What shows the text; none where the template has nothing for it.
  host::TextGraphic* Shown() const { return shown_; }
  bool IsText() const { return label && shown_.get() == label.get(); }
  host::Text* Label() const { return label; }
  host::TextMesh* TextMesh() const { return textMesh; }

  virtual std::string Text() const { return shown_ ? shown_->text() : ""; }
  virtual void Text(std::string_view text);
  // Cuts a text that has more UTF-16 units, and marks it as cut.
  void SetLimit(int textCount);

  int FontSize() const { return shown_ ? int(shown_->FontSize()) : 0; }
  void FontSize(int size);
  host::TextAnchor Alignment() const { return shown_ ? shown_->Alignment() : host::TextAnchor::UpperLeft; }
  void Alignment(host::TextAnchor alignment) {
    if (shown_) shown_->Alignment(alignment);
  }
  host::Color Color() const { return shown_ ? shown_->Color() : host::Color(); }
  void Color(const host::Color& color);
  bool Maskable() const { return shown_ && shown_->Maskable(); }
  void Maskable(bool maskable) {
    if (shown_) shown_->Maskable(maskable);
  }
  bool RaycastTarget() const;
  void RaycastTarget(bool target) {
    if (label) label->RaycastTarget(target);
    if (textMesh) textMesh->RaycastTarget(target);
  }

  // Greys a plain text; rich ones keep their colours unless asked by SetGrayColor.
  void SetGray(bool gray) override;
  void SetGrayColor(bool gray);
  void SetGrayColor(bool gray, const host::Color& color) {
    colorGray_ = color;
    SetGrayColor(gray);
  }

  // Of a text mesh alone.
  bool EnableVertexGradient() const { return TextMesh() && TextMesh()->EnableVertexGradient(); }
  void EnableVertexGradient(bool enable) {
    if (TextMesh()) TextMesh()->EnableVertexGradient(enable);
  }
  host::ColorGradient* ColorGradient() const { return TextMesh() ? TextMesh()->GradientPreset() : nullptr; }
  void ColorGradient(host::ColorGradient* preset);
  void SetColorGradient(const host::Color& up, const host::Color& down);
  void DisableColorGradient() {
    if (!IsText()) EnableVertexGradient(false);
  }
  void SetOutlineColor(const host::Color& color) {
    if (textMesh && !IsText()) textMesh->OutlineColor(host::ToColor32(color));
  }

  void OnInit() override;

 protected:
  void Bind(host::TextGraphic* shown);
  void setColor(const host::Color& color) { Color(color); }

  Ref<host::Text> label;
  Ref<host::TextMesh> textMesh;

 private:
  Ref<host::TextGraphic> shown_;
  host::Color cacheColor_, cacheColorShadow_, colorGray_ = colorGrayDefault;
};

// A text mesh alone, where a node has both kinds.
class GameTextMesh : public GameTextComponent {
 public:
  host::TextMesh* TextMeshLabel() const { return TextMesh(); }
  float FontSize() const { return textMesh ? textMesh->FontSize() : 0; }
  void FontSize(float size) {
    if (textMesh) textMesh->FontSize(size);
  }
  using GameTextComponent::setColor;
  void OnInit() override;
};

}  // namespace VlkGame
