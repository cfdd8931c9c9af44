/*
 * Turns a source string with link tags and picture codes into shown text, and keeps link ranges
 * and picture positions in step with it. GenerateText does this when the text or the image font
 * changes. OnPopulateMesh later lays out the glyphs, hands picture corners and underlines to the
 * two layers and stores the link boxes, which OnPointerClick reads; so a link can be hit only once
 * a mesh has been built.
 */
#include "ui/widgets/text/AdvancedText.h"

#include "host/base/Numbers.h"
#include "host/canvas/RectTransform.h"
#include "host/objects/GameObject.h"
#include "ui/widgets/text/AdvancedTextLayers.h"
#include "ui/widgets/text/Gradient.h"

using host::TextGenerator;
using host::Vec2;

namespace VkGUI {

REGISTER(AdvancedText);

namespace {

constexpr float UnderlineThickness = 0.1f;  // of the font size

host::Color32 ToBytes(const host::Color& color) {
  auto byte = [](float channel) { return host::RoundToInt<uint8_t>(channel * 255); };
  return {byte(color.r), byte(color.g), byte(color.b), byte(color.a)};
}

}  // namespace

void AdvancedText::text(std::string_view text) {
  if (text == originalText_) return;
  originalText_ = text;
  Changed();
  GenerateText();
}

void AdvancedText::ImageFont(VkGUI::ImageFont* font) {
  imageFont_ = font;
  Changed();
  GenerateText();
  if (font || images_) CheckImage();
}

void AdvancedText::RaycastTarget(bool target) {
  if (target == raycastTarget_) return;
  raycastTarget_ = target;
  CheckImage();
}

void AdvancedText::Start() {
  FixedSizeText::Start();
  GenerateText();
  CheckComponents();
}

void AdvancedText::SetAllDirty() {
  GenerateText();
  FixedSizeText::SetAllDirty();
}

// The layers have their turn right after the text, and so show no frame late.
void AdvancedText::SetVerticesDirty() {
  FixedSizeText::SetVerticesDirty();
  if (images_) images_->SetVerticesDirty();
  if (underlines_) underlines_->SetVerticesDirty();
}

// Positions count from the pivot, so the layers must share it or their pictures and lines would
// drift off the glyphs.
void AdvancedText::OnRectChanged() {
  FixedSizeText::OnRectChanged();
  if (images_) images_->rectTransform()->Pivot(rectTransform()->Pivot());
  if (underlines_) underlines_->rectTransform()->Pivot(rectTransform()->Pivot());
}

void AdvancedText::GenerateText() {
  hrefText_.getHrefList().clear();
  static ReplacementInfoV2 info;  // kept, as numbers pop up many a second
  std::string words = hrefText_.resolveText(originalText_);
  if (imageFont_) {
    imageFont_->ReplaceTextV2(words, info);
  } else {
    // All texts share info, so symbols of the last one, perhaps another's, must not stay.
    info.symbols.clear();
    info.replacedText.swap(words);
  }
  symbols_ = info.symbols;
  for (HrefInfo& link : hrefText_.getHrefList()) MoveBehindSymbols(link);
  FixedSizeText::text(info.replacedText);
  SetVerticesDirty();  // the links have lost their boxes
  // Made before the mesh is built, so that the layer queues behind the text and draws in the same
  // frame.
  if (!Hrefs().empty() && !underlines_.Assigned()) CheckUnderline();
  if (underlines_) underlines_->RaycastTarget(!Hrefs().empty());
}

// From the text with codes to the one with their tags.
void AdvancedText::MoveBehindSymbols(HrefInfo& link) const {
  // Symbols are compared with the link's old range, while its fields already move to the new text.
  // endIndex is inclusive. Say a code of 6 characters grows by 14: standing at 2, it moves a link
  // from 10 to 15 to 24 to 29.
  const int start = link.startIndex, end = link.endIndex;
  for (const SymbolSpriteInfoV2& symbol : symbols_) {
    int origin = symbol.startPositionOrigin, behind = origin + symbol.replacedLength;
    // Symbols come in text order, so none after this one can touch the link.
    if (origin > end) return;
    if (origin < start) {
      // A code that runs into the link pushes its start behind the tag: with the code at 5 and the
      // link at 10, 14 for growth and 1 for overlap make 25.
      link.startIndex += symbol.lengthChanged + std::max(behind - start, 0);
    } else if (end < behind) {
      // The code runs over the link's end, so the link stops right before the tag.
      link.endIndex = symbol.startPositionCurrent - 1;
      return;
    }
    link.endIndex += symbol.lengthChanged;
  }
}

void AdvancedText::FillUIQuad(host::UIMesh& mesh, std::span<const host::UIVertex> vertices) {
  // Indices count from what the mesh already holds. Vertices left over after the last full four
  // get no triangles.
  auto first = uint32_t(mesh.vertices.size());
  mesh.vertices.insert(mesh.vertices.end(), vertices.begin(), vertices.end());
  mesh.triangles.reserve(mesh.vertices.size() / 4 * 6);
  for (uint32_t at = 0; at + 4 <= vertices.size(); at += 4) mesh.AddQuadTriangles(first + at);
}

void AdvancedText::OnPopulateMesh(host::UIMesh& mesh) {
  const TextGenerator& generator = Generator();
  // The room for pictures keeps its vertices, so that mesh effects find each character, but isn't drawn.
  mesh.vertices.assign(generator.Vertices().begin(), generator.Vertices().end());
  mesh.triangles.reserve(mesh.vertices.size() / 4 * 6);
  auto picture = generator.Pictures().begin();
  for (uint32_t at = 0; at < mesh.vertices.size(); at += 4) {
    if (picture != generator.Pictures().end() && picture->vertex == at) ++picture;
    else mesh.AddQuadTriangles(at);
  }
  PlacePictures(generator);
  bool withHref = RichText() && !mesh.vertices.empty();
  for (HrefInfo& link : hrefText_.getHrefList()) {
    link.boxes.clear();
    if (withHref) MeasureLink(generator, link);
  }
  RefreshUnderline(withHref);
}

void AdvancedText::PlacePictures(const TextGenerator& generator) {
  vertImg_.clear();
  vertImg_.reserve(4 * generator.Pictures().size());
  // Both lists run in text order, so one pass matches them by the character where a tag starts.
  auto symbol = symbols_.begin();
  for (const TextGenerator::Picture& picture : generator.Pictures()) {
    // A code may have been swallowed by another tag, and a player may have written a quad himself.
    while (symbol != symbols_.end() && symbol->startPositionCurrent < picture.character) ++symbol;
    if (symbol == symbols_.end() || symbol->startPositionCurrent != picture.character) continue;
    for (uint32_t corner = 0; corner < 4; ++corner) {
      // Corners 0, 1, 2 and 3 take symbol corners 3, 0, 1 and 2.
      host::UIVertex vertex = symbol->verts[(corner + 3) % 4];  // the canvas begins at the lower left, symbols at the top left
      vertex.position = generator.Vertices()[picture.vertex + corner].position;
      if (ignoreEmojiColor_) vertex.color = {};
      vertImg_.push_back(vertex);
    }
  }
  if (!images_) return;
  images_->ImageVertices(vertImg_);
  images_->ImageTexture(imageFont_ ? imageFont_->Texture() : nullptr);
}

// Without a box for each line, a wrapped link would get one that covers both lines, and would take
// taps beside its words.
void AdvancedText::Href::Grow(int onLine, const host::Bounds& glyph) {
  if (onLine == line) return bounds.Encapsulate(glyph);
  Close();
  line = onLine;
  bounds = glyph;
}

void AdvancedText::Href::Close() {
  if (line >= 0) info->boxes.push_back({bounds.Min().x, bounds.Min().y, bounds.Size().x, bounds.Size().y});
  line = -1;
}

// Grows a box on each line that the link touches. With lines starting at 0, 12 and 24, a link from
// 8 to 20 gets one box for 8 to 11 and one for 12 to 20.
void AdvancedText::MeasureLink(const TextGenerator& generator, HrefInfo& link) {
  Href href{&link};
  const auto& lines = generator.Lines();
  int end = std::min(link.endIndex + 1, int(generator.Characters().size()));
  for (size_t line = 0; line < lines.size() && lines[line].start < end; ++line) {
    int to = line + 1 < lines.size() ? std::min(lines[line + 1].start, end) : end;
    for (int at = std::max(link.startIndex, lines[line].start); at < to; ++at) {
      int first = generator.Characters()[size_t(at)].vertex;
      // Characters without a quad have a negative vertex. Pictures are left out too, but a box
      // spans one that stands between two glyphs.
      if (first < 0 || std::ranges::binary_search(generator.Pictures(), at, {}, &TextGenerator::Picture::character)) continue;
      host::Vec3 min(INFINITY), max(-INFINITY);
      for (const host::UIVertex& corner : std::span(generator.Vertices()).subspan(size_t(first), 4)) {
        min = glm::min(min, corner.position);
        max = glm::max(max, corner.position);
      }
      href.Grow(int(line) + 1, host::Bounds::Between(min, max));
    }
  }
  href.Close();
}

// Old lines go first, even when no links are left. Each box gets a line at its bottom edge, 2
// thick for font size 20.
void AdvancedText::RefreshUnderline(bool withHref) {
  if (underlines_) underlines_->Clear();
  if (!withHref || Hrefs().empty()) return;
  CheckUnderline();
  if (!underlines_) return;
  underlines_->height(FontSize() * UnderlineThickness);
  underlines_->Color(underlineColor_);
  for (const HrefInfo& link : Hrefs())
    for (const host::Rect& box : link.boxes) underlines_->Add({box.x, box.y, 0}, {box.xMax(), box.y, 0});
}

// The first link with a box under the point wins; boxes and point are both in this text's local
// space.
void AdvancedText::OnPointerClick(host::PointerEventData& data) {
  Vec2 point;
  if (!rectTransform()->ScreenToLocal(data.position, data.pressCamera, point)) return;
  for (const HrefInfo& link : Hrefs())
    if (std::ranges::any_of(link.boxes, [&](const host::Rect& box) { return box.Contains(point); }))
      return HrefClickEvent(std::string(link.name));  // a handler may set another text
}

template <class Layer>
Layer* AdvancedText::MakeLayer(std::string_view name) {
  if (!rectTransform() || gameObject()->IsTemplate()) return nullptr;
  auto* node = host::GameObject::CreateWith<host::RectTransform>(name, transform());
  node->Layer(gameObject()->Layer());
  host::RectTransform* rect = node->transform()->rectTransform();
  rect->SetAsFirstSibling();
  // Same rectangle and same pivot give the layer the same origin, so the text's vertex positions
  // hold there unchanged.
  rect->Anchors({0, 0}, {1, 1});
  rect->Pivot(rectTransform()->Pivot());
  rect->AnchoredPosition({0, 0});
  rect->SizeDelta({0, 0});
  SetVerticesDirty();  // the text has its turn first
  return node->AddComponent<Layer>();
}

void AdvancedText::CheckImage() {
  if (!images_) images_ = MakeLayer<AdvancedTextImage>("Images");
  if (!images_) return;
  images_->RaycastTarget(raycastTarget_);
  images_->ImageTexture(imageFont_ ? imageFont_->Texture() : nullptr);
}

void AdvancedText::CheckUnderline() {
  if (!underlines_) underlines_ = MakeLayer<AdvancedUnderline>("Underlines");
}

// Needs the picture layer, so CheckImage goes first in CheckComponents. When switched off it
// disables a gradient it finds but adds none.
void AdvancedText::CheckGradient() {
  if (!images_) return;
  auto* gradient = isGradient_ ? images_->gameObject()->GetOrAddComponent<Gradient>() : images_->GetComponent<Gradient>();
  if (!gradient) return;
  gradient->Enabled(isGradient_);
  if (!isGradient_) return;
  gradient->topToBottom = true;
  gradient->TopColor(ToBytes(topColor_));
  gradient->BottomColor(ToBytes(bottomColor_));
}

void AdvancedText::Fields(host::FieldList& f) {
  // "text" and "raycastTarget" mean what the properties mean.
  text_.swap(originalText_);
  // For this call the base class holds the source text and the wanted flag, so its fields stand
  // for those. Then its own flag goes back to off, for the layers take the taps.
  Graphic::RaycastTarget(raycastTarget_);
  FixedSizeText::Fields(f);
  raycastTarget_ = Graphic::RaycastTarget();
  Graphic::RaycastTarget(false);
  text_.swap(originalText_);

  f("imageFont", imageFont_);
  f("ignoreEmojiColor", ignoreEmojiColor_);
  f("underlineColor", underlineColor_);
  f("isGradient", isGradient_);
  f("topColor", topColor_);
  f("bottomColor", bottomColor_);
  f("underlineLayer", underlines_);  // a clone goes on with its copies of them
  f("imageLayer", images_);
}

}  // namespace VkGUI
