#pragma once
#include "host/canvas/Graphic.h"
#include "host/canvas/Layout.h"
#include "host/canvas/TextGenerator.h"

namespace host {

// What Text and TextMesh share: a text in a rectangle, with formatting tags (see TextGenerator).
class TextGraphic : public Graphic, public ILayoutElement {
  DESCRIBE(TextGraphic, Graphic)

 public:
  virtual const std::string& text() const { return text_; }
  virtual void text(std::string_view text);
  host::Font* Font() const { return style_.font; }
  virtual void Font(host::Font* font);
  float FontSize() const { return style_.fontSize; }
  virtual void FontSize(float size) { Set(style_.fontSize, std::max(size, 0.0f)); }
  host::FontStyle FontStyle() const { return style_.style; }
  void FontStyle(host::FontStyle style) { Set(style_.style, style); }
  float LineSpacing() const { return style_.lineSpacing; }  // in lines
  void LineSpacing(float lines) { Set(style_.lineSpacing, lines); }
  bool RichText() const { return style_.richText; }
  void RichText(bool rich) { Set(style_.richText, rich); }
  TextAnchor Alignment() const { return style_.anchor; }
  void Alignment(TextAnchor alignment) { Set(style_.anchor, alignment); }
  HorizontalWrapMode HorizontalOverflow() const { return style_.horizontal; }
  void HorizontalOverflow(HorizontalWrapMode mode) { Set(style_.horizontal, mode); }
  VerticalWrapMode VerticalOverflow() const { return style_.vertical; }
  void VerticalOverflow(VerticalWrapMode mode) { Set(style_.vertical, mode); }
  // Takes the largest size between the two at which the whole text fits.
  bool BestFit() const { return style_.bestFit; }
  void BestFit(bool fit) { Set(style_.bestFit, fit); }
  float MinSize() const { return style_.minSize; }
  void MinSize(float size) { Set(style_.minSize, size); }
  float MaxSize() const { return style_.maxSize; }
  void MaxSize(float size) { Set(style_.maxSize, size); }

  // Whether it runs from right to left; none: as its first letter does.
  void Leftward(std::optional<bool> leftward) { Set(style_.leftward, leftward); }

  // As it is laid out now; lines and characters also outside a frame's rebuild.
  virtual const TextGenerator& Generator() const;
  virtual TextSettings GenerationSettings(const Vec2& extents) const;

  void SetAllDirty() override;
  host::Texture* MainTexture() const override;
  host::Material* DefaultMaterial() const override;
  float MinWidth() const override { return 0; }
  float PreferredWidth() const override;
  float MinHeight() const override { return 0; }
  float PreferredHeight() const override;

  void Fields(FieldList& f) override;

 protected:
  void OnEnable() override;
  void OnDisable() override;
  void OnParentChanged() override;
  void OnPopulateMesh(UIMesh& mesh) override;

  // The preferred sizes, asked for once after each change. `measure` is free to use.
  virtual float MeasureWidth(TextGenerator& measure) const;
  virtual float MeasureHeight(TextGenerator& measure, float width) const;
  TextGenerator& CachedGenerator() const { return generator_; }

  template <class T>
  void Set(T& field, const T& value) {
    if constexpr (requires { field.Same(value); }) {
      if (field.Same(value)) return;
    } else {
      if (field == value) return;
    }
    field = value;
    Changed();
  }
  void Changed();

  std::string text_;
  TextSettings style_;

 private:
  friend class Canvas;
  // Glyphs drawn before are gone: every text is made anew.
  static void RefreshAtlas();

  mutable TextGenerator generator_;
  mutable float preferredWidth_ = -1, preferredHeight_ = -1, heightAtWidth_ = 0;
};

// The plain text.
class Text : public TextGraphic {
  DESCRIBE(Text, TextGraphic)
};

}  // namespace host
