/*
 * Draws rich text whose characters can shade from corner to corner, have an outline and stand
 * among pictures. GenerationSettings hands the generator this object as its ITextAssets, and the
 * Find methods then answer what the tags name by asking the static request functions.
 * OnPopulateMesh works on the finished quads in a fixed order: gradient, outline, then the
 * sprites, which go to a child object because they use another texture. Asking for an asset sets
 * asked_, which decides whether OnDestroyed reports that the assets are no longer needed.
 */
#include "host/canvas/TextMesh.h"

#include <charconv>

#include "host/canvas/Font.h"
#include "host/canvas/RectTransform.h"
#include "host/draw/Material.h"
#include "host/draw/Sprite.h"
#include "host/objects/GameObject.h"

namespace host {

REGISTER(TextMesh);
REGISTER(FontAsset);
REGISTER(SpriteAsset);
REGISTER(ColorGradient);

Func<FontAsset*, TextMesh*, int, const std::string&> TextMesh::FontAssetRequest;
Func<SpriteAsset*, TextMesh*, int, const std::string&> TextMesh::SpriteAssetRequest;
Func<Material*, TextMesh*, const std::string&> TextMesh::MaterialRequest;
Func<ColorGradient*, TextMesh*, int, const std::string&> TextMesh::ColorGradientPresetRequest;
Action<TextMesh*> TextMesh::ReleaseRequest;

namespace {

// The pictures among the words: they have a texture of their own.
class SpriteLayer : public Graphic {
  DESCRIBE(SpriteLayer, Graphic)

 public:
  // Starts from nothing each time, so pictures that have left the text vanish too. A quad without
  // a sprite is passed over and leaves only its room. The first sprite found gives the texture for
  // the whole layer.
  void Show(const TextGenerator& text, Color32 color) {
    quads_.Clear();
    texture_ = nullptr;
    for (const auto& picture : text.Pictures()) {
      const host::Sprite* sprite = picture.sprite;
      if (!sprite) continue;
      if (!texture_) texture_ = sprite->Texture();
      Vec4 uv = sprite->OuterUv();
      const UIVertex* corners = &text.Vertices()[picture.vertex];
      // Vertices go bottom left, top left, top right, bottom right, so 0 and 2 are opposite
      // corners and are enough for the quad.
      quads_.AddQuad(Vec2(corners[0].position), Vec2(corners[2].position), color, {uv.x, uv.y}, {uv.z, uv.w});
    }
    SetVerticesDirty();
    SetMaterialDirty();
  }
  host::Texture* MainTexture() const override { return texture_; }

 protected:
  void OnPopulateMesh(UIMesh& mesh) override { mesh = quads_; }

 private:
  UIMesh quads_;
  Ref<host::Texture> texture_;
};

int HashOf(const std::string& name) {
  uint32_t hash = 0;
  for (char letter : name) hash = hash * 31 + uint8_t(letter);
  return int(hash);
}

}  // namespace

void VertexGradient::Fields(FieldList& f) {
  f("topLeft", topLeft);
  f("topRight", topRight);
  f("bottomLeft", bottomLeft);
  f("bottomRight", bottomRight);
}
void FontAsset::Fields(FieldList& f) { f("font", font); }
void SpriteAsset::Fields(FieldList& f) { f("sprites", sprites); }

void TextMesh::EnableVertexGradient(bool enable) {
  if (enable == gradient_) return;
  gradient_ = enable;
  SetVerticesDirty();
}
void TextMesh::Gradient(const VertexGradient& colors) {
  if (colors == colors_) return;
  colors_ = colors;
  SetVerticesDirty();
}
void TextMesh::GradientPreset(ColorGradient* preset) {
  if (preset == preset_.get()) return;
  preset_ = preset;
  SetVerticesDirty();
}
void TextMesh::OutlineColor(Color32 color) {
  if (color == OutlineColor()) return;
  outline_ = ToColor(color);
  SetVerticesDirty();
}
// FindSprite looks here for tags that name no sheet, so another asset can change which pictures
// the text has.
void TextMesh::SpriteAsset(host::SpriteAsset* sprites) {
  if (sprites == sprites_.get()) return;
  sprites_ = sprites;
  Changed();
}

TextOverflowMode TextMesh::OverflowMode() const {
  if (style_.ellipsis) return TextOverflowMode::Ellipsis;
  return style_.vertical == VerticalWrapMode::Truncate ? TextOverflowMode::Truncate : TextOverflowMode::Overflow;
}
// Ellipsis also sets Truncate beneath it, so the getter must look at the ellipsis flag first to
// tell the two apart.
void TextMesh::OverflowMode(TextOverflowMode mode) {
  Set(style_.ellipsis, mode == TextOverflowMode::Ellipsis);
  VerticalOverflow(mode == TextOverflowMode::Overflow ? VerticalWrapMode::Overflow : VerticalWrapMode::Truncate);
}

float TextMesh::MeasureWidth(TextGenerator& measure) const { return TextGraphic::MeasureWidth(measure) + margin_.x + margin_.z; }
float TextMesh::MeasureHeight(TextGenerator& measure, float width) const {
  return TextGraphic::MeasureHeight(measure, width) + margin_.y + margin_.w;
}

TextSettings TextMesh::GenerationSettings(const Vec2& extents) const {
  TextSettings settings = TextGraphic::GenerationSettings(extents);
  // Finding an asset changes asked_ or tagMaterial_, hence the cast in a const method.
  settings.assets = const_cast<TextMesh*>(this);
  if (margin_ == Vec4(0)) return settings;
  // The same point, as a pivot of what the margins leave.
  settings.extents = glm::max(extents - Vec2(margin_.x + margin_.z, margin_.y + margin_.w), Vec2(0.01f));
  // With extents 100 wide, pivot 0.5 and a left margin of 20, 80 remain and the pivot becomes (50
  // - 20) / 80 = 0.375, which is the same point. The lower bound of 0.01 keeps this from dividing
  // by zero when the margins take everything.
  settings.pivot = (settings.pivot * extents - Vec2(margin_.x, margin_.w)) / settings.extents;
  return settings;
}

Material* TextMesh::MaterialForDrawing() const { return tagMaterial_ ? tagMaterial_.get() : Material(); }

Font* TextMesh::FindFont(const std::string& name) {
  asked_ = true;
  FontAsset* asset = FontAssetRequest ? FontAssetRequest(this, HashOf(name), name) : nullptr;
  return asset ? asset->font.get() : nullptr;
}
const VertexGradient* TextMesh::FindGradient(const std::string& name) {
  asked_ = true;
  ColorGradient* asset = ColorGradientPresetRequest ? ColorGradientPresetRequest(this, HashOf(name), name) : nullptr;
  return asset ? &asset->colors : nullptr;
}
Sprite* TextMesh::FindSprite(const std::string& sheet, const std::string& sprite) {
  host::SpriteAsset* asset = sprites_;
  if (!sheet.empty()) {
    asked_ = true;
    asset = SpriteAssetRequest ? SpriteAssetRequest(this, HashOf(sheet), sheet) : nullptr;
  }
  if (!asset) return nullptr;
  size_t index = 0;
  auto [end, error] = std::from_chars(sprite.data(), sprite.data() + sprite.size(), index);
  // An empty name leaves index at 0 and gives the first sprite. "2" is read whole and gives the
  // third, or none if there are fewer; "2a" is read only in part and so is looked up as a name
  // below.
  if (sprite.empty() || (error == std::errc() && end == sprite.data() + sprite.size()))
    return index < asset->sprites.size() ? asset->sprites[index].get() : nullptr;
  for (const auto& one : asset->sprites)
    if (one && one->Name() == sprite) return one;
  return nullptr;
}
// An empty name asks nobody and takes away the material of an earlier tag.
void TextMesh::FindMaterial(const std::string& name) {
  asked_ |= !name.empty();
  host::Material* material = MaterialRequest && !name.empty() ? MaterialRequest(this, name) : nullptr;
  if (material == tagMaterial_.get()) return;
  tagMaterial_ = material;
  SetMaterialDirty();
}

void TextMesh::OnDestroyed() {
  TextGraphic::OnDestroyed();
  if (asked_) ReleaseRequest(this);
}

void TextMesh::OnPopulateMesh(UIMesh& mesh) {
  TextGraphic::OnPopulateMesh(mesh);
  if (gradient_) {
    const VertexGradient& colors = preset_ ? preset_->colors : colors_;
    const Color32 corners[4] = {ToColor32(colors.bottomLeft), ToColor32(colors.topLeft), ToColor32(colors.topRight),
                                ToColor32(colors.bottomRight)};
    // i % 4 finds the corner only while the mesh holds nothing but four vertices a character, so
    // this comes before the outline adds its own.
    for (size_t i = 0; i < mesh.vertices.size(); ++i) mesh.vertices[i].color = Multiply(mesh.vertices[i].color, corners[i % 4]);
  }
  if (float w = outlineWidth_; w > 0)
    mesh.AddBeneath(std::array{Vec2(w, w), Vec2(w, -w), Vec2(-w, w), Vec2(-w, -w)}, OutlineColor(), true);
  ShowSprites();
}

void TextMesh::ShowSprites() {
  const TextGenerator& text = Generator();
  // Once a layer exists it is updated even when no sprite is left, or the old pictures would stay.
  if (!layer_ && std::ranges::none_of(text.Pictures(), [](const auto& picture) { return bool(picture.sprite); })) return;
  if (!layer_) {
    layer_ = GameObject::CreateWith<RectTransform>("Sprites", transform())->AddComponent<SpriteLayer>();
    layer_->RaycastTarget(false);
    layer_->rectTransform()->Anchors({0, 0}, {1, 1});
    layer_->rectTransform()->SizeDelta({0, 0});
  }
  // Vertices are measured from the pivot, so both rects need the same one for the pictures to meet
  // their gaps.
  layer_->rectTransform()->Pivot(rectTransform()->Pivot());
  // White keeps the sprites' own colours; only the text's alpha fades them.
  static_cast<SpriteLayer*>(layer_.get())->Show(text, {255, 255, 255, ToColor32(Color()).a});
}

void TextMesh::Fields(FieldList& f) {
  TextGraphic::Fields(f);
  f("vertexGradient", gradient_);
  f("gradient", colors_);
  f("gradientPreset", preset_);
  f("outlineColor", outline_);
  f("outlineWidth", outlineWidth_);
  f("spriteAsset", sprites_);
  f("characterSpacing", style_.characterSpacing);
  f("wordSpacing", style_.wordSpacing);
  f("paragraphSpacing", style_.paragraphSpacing);
  f("margin", margin_);
  f("ellipsis", style_.ellipsis);
}

}  // namespace host
