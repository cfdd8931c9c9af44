/*
 * Makes a mesh of quads from a string and its style, and tells the layout how much room the text
 * would like. A change drops the measured sizes and marks mesh and layout as dirty; the generator
 * then works with the current rectangle and canvas scale when the mesh is filled. All texts draw
 * from one font atlas, so the enabled ones are kept in a list and marked again when its age
 * changes.
 */
#include "host/canvas/Text.h"

#include "host/canvas/Canvas.h"
#include "host/canvas/Font.h"
#include "host/canvas/RectTransform.h"
#include "host/draw/BuiltIn.h"
#include "host/draw/Material.h"
#include "host/draw/Texture.h"

namespace host {

REGISTER(Text);

namespace {

// Plain pointers to the enabled texts; OnDisable has to take each out again.
std::vector<TextGraphic*> running;
int atlasAge = 0;

// For questions that don't belong to what is shown.
TextGenerator& Measure() {
  // Apart from a text's own generator, so that measuring doesn't overwrite what is shown. It is
  // never deleted and so stays usable while other statics are destroyed.
  static auto* generator = new TextGenerator;
  return *generator;
}

}  // namespace

void TextGraphic::text(std::string_view text) {
  if (text == text_) return;
  text_ = text;
  Changed();
}

void TextGraphic::Font(host::Font* font) { Set(style_.font, Ref<host::Font>(font)); }

void TextGraphic::Changed() {
  // Below zero means not measured; the next question for a size measures again.
  preferredWidth_ = preferredHeight_ = -1;
  SetVerticesDirty();
  SetLayoutDirty();
}

// The canvas may have got another scale, and with it whole pixels elsewhere.
void TextGraphic::SetAllDirty() {
  preferredWidth_ = preferredHeight_ = -1;
  Graphic::SetAllDirty();
}

void TextGraphic::OnEnable() {
  Graphic::OnEnable();
  running.push_back(this);
  // RefreshAtlas doesn't reach disabled texts, so a change of the atlas in the meantime is noticed
  // here.
  if (generator_.AtlasAge() != Font::AtlasAge()) SetVerticesDirty();
}
// Perhaps to a canvas of another scale.
void TextGraphic::OnParentChanged() { SetVerticesDirty(); }
void TextGraphic::OnDisable() {
  std::erase(running, this);
  Graphic::OnDisable();
}

void TextGraphic::RefreshAtlas() {
  Font::RefineAtlas();
  // Compared after RefineAtlas, so that a change made there reaches the texts in the same call.
  if (atlasAge == Font::AtlasAge()) return;
  atlasAge = Font::AtlasAge();
  for (TextGraphic* text : running) {
    text->SetVerticesDirty();
    text->SetMaterialDirty();
  }
}

TextSettings TextGraphic::GenerationSettings(const Vec2& extents) const {
  TextSettings settings = style_;
  // The style's own colour is replaced, so the generated text doesn't depend on it.
  settings.color = Color();
  settings.extents = extents;
  settings.pivot = rectTransform() ? rectTransform()->Pivot() : Vec2(0.5f);
  host::Canvas* canvas = Canvas();
  // Held at 0.01 or more, so a canvas scaled to zero doesn't pass on a zero; without a canvas it
  // is 1.
  settings.scaleFactor = canvas ? std::max(canvas->ScaleFactor(), 0.01f) : 1;
  return settings;
}

const TextGenerator& TextGraphic::Generator() const {
  generator_.Populate(text_, GenerationSettings(rectTransform() ? rectTransform()->Size() : Vec2(0)));
  return generator_;
}

void TextGraphic::OnPopulateMesh(UIMesh& mesh) {
  const auto& vertices = Generator().Vertices();
  mesh.vertices.assign(vertices.begin(), vertices.end());
  // Each quad has four vertices of its own, so they start at 0, 4, 8 and so on.
  for (uint32_t i = 0; i < vertices.size(); i += 4) mesh.AddQuadTriangles(i);
}

Texture* TextGraphic::MainTexture() const { return Font::Atlas(); }
Material* TextGraphic::DefaultMaterial() const { return BuiltInMaterial("text"); }

// Measured with no extents, so the width doesn't depend on the rectangle and stays valid when that
// is resized.
float TextGraphic::MeasureWidth(TextGenerator& measure) const { return measure.PreferredWidth(text_, GenerationSettings(Vec2(0))); }
float TextGraphic::MeasureHeight(TextGenerator& measure, float width) const {
  return measure.PreferredHeight(text_, GenerationSettings({width, 0}));
}

float TextGraphic::PreferredWidth() const {
  if (preferredWidth_ < 0) preferredWidth_ = MeasureWidth(Measure());
  return preferredWidth_;
}
float TextGraphic::PreferredHeight() const {
  float width = rectTransform() ? rectTransform()->Size().x : 0;
  // The height depends on where lines break, so it holds only for the width it was measured at:
  // taken at 200, it is measured again once the rectangle is 150 wide.
  if (preferredHeight_ < 0 || width != heightAtWidth_) {
    heightAtWidth_ = width;
    preferredHeight_ = MeasureHeight(Measure(), width);
  }
  return preferredHeight_;
}

void TextGraphic::Fields(FieldList& f) {
  Graphic::Fields(f);
  f("text", text_);
  f("font", style_.font);
  f("fontSize", style_.fontSize);
  f("fontStyle", style_.style);
  f("lineSpacing", style_.lineSpacing);
  f("richText", style_.richText);
  f("alignment", style_.anchor);
  f("horizontalOverflow", style_.horizontal);
  f("verticalOverflow", style_.vertical);
  f("bestFit", style_.bestFit);
  f("minSize", style_.minSize);
  f("maxSize", style_.maxSize);
}

}  // namespace host
