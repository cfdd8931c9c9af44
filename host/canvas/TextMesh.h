#pragma once
#include "host/base/Action.h"
#include "host/canvas/Text.h"
#include "host/objects/DataAsset.h"

namespace host {

class Sprite;

// A colour for each corner of a character.
struct VertexGradient {
  host::Color topLeft, topRight, bottomLeft, bottomRight;
  bool operator==(const VertexGradient&) const = default;
  void Fields(FieldList& f);
};

// Assets that a rich text uses beside its words.
class FontAsset : public DataAsset {
  DESCRIBE(FontAsset, DataAsset)
 public:
  Ref<host::Font> font;
  void Fields(FieldList& f) override;
};
class SpriteAsset : public DataAsset {
  DESCRIBE(SpriteAsset, DataAsset)
 public:
  std::vector<Ref<host::Sprite>> sprites;
  void Fields(FieldList& f) override;
};
class ColorGradient : public DataAsset {
  DESCRIBE(ColorGradient, DataAsset)
 public:
  VertexGradient colors;
  void Fields(FieldList& f) override { f("colors", colors); }
};

enum class TextOverflowMode { Overflow, Ellipsis, Truncate };

// The richer text: its characters can run from one colour into another, and have an outline. Further tags name assets:
//   <font="NAME">...</font>   <gradient="NAME">...</gradient>   <material="NAME"> (for the whole text)
//   <sprite="NAME" index=2>   <sprite="NAME" name="coin">       <sprite=2> of its own sprite asset
class TextMesh : public TextGraphic, private ITextAssets {
  DESCRIBE(TextMesh, TextGraphic)

 public:
  bool EnableVertexGradient() const { return gradient_; }
  void EnableVertexGradient(bool enable);
  // Multiply the text's colour. A preset goes before the colours set here.
  const VertexGradient& Gradient() const { return colors_; }
  void Gradient(const VertexGradient& colors);
  ColorGradient* GradientPreset() const { return preset_; }
  void GradientPreset(ColorGradient* preset);
  Color32 OutlineColor() const { return ToColor32(outline_); }
  void OutlineColor(Color32 color);
  host::SpriteAsset* SpriteAsset() const { return sprites_; }
  void SpriteAsset(host::SpriteAsset* sprites);

  // In hundredths of the font size.
  float CharacterSpacing() const { return style_.characterSpacing; }
  void CharacterSpacing(float spacing) { Set(style_.characterSpacing, spacing); }
  float WordSpacing() const { return style_.wordSpacing; }
  void WordSpacing(float spacing) { Set(style_.wordSpacing, spacing); }
  float ParagraphSpacing() const { return style_.paragraphSpacing; }
  void ParagraphSpacing(float spacing) { Set(style_.paragraphSpacing, spacing); }
  const Vec4& Margin() const { return margin_; }  // left, top, right, bottom
  void Margin(const Vec4& margin) { Set(margin_, margin); }
  TextOverflowMode OverflowMode() const;
  void OverflowMode(TextOverflowMode mode);

  // Whoever loads assets answers these: the text asks for what its tags name, with a hash of the name. It goes on
  // without what is not there, and says when it needs none of them any more.
  static Func<FontAsset*, TextMesh*, int, const std::string&> FontAssetRequest;
  static Func<host::SpriteAsset*, TextMesh*, int, const std::string&> SpriteAssetRequest;
  static Func<host::Material*, TextMesh*, const std::string&> MaterialRequest;
  static Func<ColorGradient*, TextMesh*, int, const std::string&> ColorGradientPresetRequest;
  static Action<TextMesh*> ReleaseRequest;

  TextSettings GenerationSettings(const Vec2& extents) const override;
  host::Material* MaterialForDrawing() const override;
  void Fields(FieldList& f) override;

 protected:
  void OnPopulateMesh(UIMesh& mesh) override;
  void OnDestroyed() override;
  float MeasureWidth(TextGenerator& measure) const override;
  float MeasureHeight(TextGenerator& measure, float width) const override;

 private:
  host::Font* FindFont(const std::string& name) override;
  const VertexGradient* FindGradient(const std::string& name) override;
  host::Sprite* FindSprite(const std::string& sheet, const std::string& sprite) override;
  void FindMaterial(const std::string& name) override;
  void ShowSprites();

  VertexGradient colors_;
  Ref<ColorGradient> preset_;
  Ref<host::SpriteAsset> sprites_;
  Ref<host::Material> tagMaterial_;
  host::Color outline_{0, 0, 0, 1};
  Vec4 margin_{0};
  float outlineWidth_ = 0;  // in canvas units; 0 is none
  bool gradient_ = false, asked_ = false;
  Ref<Graphic> layer_;
};

}  // namespace host
