/*
 * Turns a text into lines, character places and quads. Populate drives it: Read makes one item per
 * UTF-16 unit with its style and glyph, BreakLines divides the items into breaks_, Shorten makes
 * room for dots if they are wanted, and Place sets the items and writes the vertices.
 * PreferredWidth and PreferredHeight share only the reading and breaking, and make the finished
 * layout invalid. Widths and heights are reckoned in pixels and divided by scaleFactor on the way
 * out. A layout is kept until the text, the settings or the age of the glyph atlas changes.
 */
#include "host/canvas/TextGenerator.h"

#include "host/base/Numbers.h"
#include "host/base/Text.h"
#include "host/canvas/Font.h"
#include "host/canvas/TextMesh.h"
#include "host/canvas/TextTags.h"
#include "host/draw/Sprite.h"

namespace host {
namespace {

constexpr char32_t kEllipsis = 0x2026, kZeroWidth = 0x200B;  // many fonts lack the latter, and would show a box

bool IsBlank(char32_t c) { return c == ' ' || c == '\t' || c == 0x3000 || c == 0xA0; }
// Besides Han this takes in kana, Hangul and full-width forms. Next to them a line may break
// without a blank, unless a mark forbids it.
bool IsIdeograph(char32_t c) {
  return (c >= 0x2E80 && c <= 0xA4CF) || (c >= 0xAC00 && c <= 0xD7A3) || (c >= 0xF900 && c <= 0xFAFF) ||
         (c >= 0xFE30 && c <= 0xFE4F) || (c >= 0xFF00 && c <= 0xFFEF) || (c >= 0x20000 && c <= 0x3FFFF);
}
// Marks that no line begins or ends with.
bool StaysBehind(char32_t c) {
  return std::u32string_view(U"、。，．：；？！）」』】〕〉》”’…—·ー,.:;?!)]}%").find(c) != std::u32string_view::npos;
}
bool StaysBefore(char32_t c) { return std::u32string_view(U"（「『【〔〈《“‘([{").find(c) != std::u32string_view::npos; }

// What only says how the emoji before it is to look: coloured or not, its skin, its region. Fonts would show a box or a patch.
bool IsEmojiStyle(char32_t c, char32_t before) {
  // A skin colour is dropped only behind a character that may bear one. After a plain "a" it is
  // drawn itself.
  if (c >= 0x1F3FB && c <= 0x1F3FF) return before >= 0x1F300 || (before >= 0x2600 && before < 0x27C0);
  return (c >= 0xFE00 && c <= 0xFE0F) || (c >= 0xE0020 && c <= 0xE007F);
}

// What a tag makes of the style around it. The tags that name assets come only with `assets`, but for materials.
template <class Style>
void Apply(const TextTag& tag, ITextAssets* assets, Style& style) {
  switch (tag.kind) {
    case TextTag::Bold: style.bold = true; break;
    case TextTag::Italic: style.italic = true; break;
    case TextTag::Color:
      style.colored = true;
      style.color = tag.color;
      break;
    case TextTag::Size:
    case TextTag::Quad:
      // Without a size the tag keeps the one around it. A size given here is absolute: neither the
      // font size nor best fit changes it.
      if (tag.size > 0) {
        style.size = tag.size;
        style.absolute = true;
      }
      break;
    case TextTag::Font: style.font = assets->FindFont(tag.value); break;
    case TextTag::Material:
      // A material goes to the assets and not into the style, so it isn't tied to the letters
      // within the tag.
      if (assets) assets->FindMaterial(tag.value);
      break;
    case TextTag::Gradient:
      if (const VertexGradient* colors = assets->FindGradient(tag.value)) {
        style.gradient = true;
        // The same order as the vertices in AddItem, which multiplies them one by one.
        const host::Color* corners[] = {&colors->bottomLeft, &colors->topLeft, &colors->topRight, &colors->bottomRight};
        for (int i = 0; i < 4; ++i) style.corners[i] = ToColor32(*corners[i]);
      }
      break;
    default: break;
  }
}

}  // namespace

// Populate keeps its layout while this holds, so a setting that changes the layout must be
// compared here.
bool TextSettings::SameAs(const TextSettings& o) const {
  return font.Same(o.font) && fontSize == o.fontSize && style == o.style && color == o.color && lineSpacing == o.lineSpacing &&
         richText == o.richText && anchor == o.anchor && horizontal == o.horizontal && vertical == o.vertical &&
         bestFit == o.bestFit && minSize == o.minSize && maxSize == o.maxSize && extents == o.extents && pivot == o.pivot &&
         scaleFactor == o.scaleFactor && assets == o.assets && characterSpacing == o.characterSpacing &&
         wordSpacing == o.wordSpacing && paragraphSpacing == o.paragraphSpacing && ellipsis == o.ellipsis && leftward == o.leftward;
}

// Characters, styles and glyphs: all that neither the size nor the room changes.
void TextGenerator::Read(std::string_view text, const TextSettings& settings) {
  // Sizes, extents, spacing and the text's colour aren't compared, since nothing read here depends
  // on them. A resized text uses its items again.
  if (atlasAge_ == Font::AtlasAge() && text == text_ && settings.font.Same(read_.font) && settings.richText == read_.richText &&
      settings.style == read_.style && settings.assets == read_.assets && settings.leftward == read_.leftward)
    return;
  text_ = text;
  read_ = settings;
  atlasAge_ = Font::AtlasAge();
  items_.clear();
  extras_.clear();
  sprites_.clear();
  if (settings.assets) settings.assets->FindMaterial("");  // the last text's is not this one's
  items_.reserve(Utf16Length(text));
  Style base;
  base.bold = settings.style == FontStyle::Bold || settings.style == FontStyle::BoldAndItalic;
  base.italic = settings.style == FontStyle::Italic || settings.style == FontStyle::BoldAndItalic;
  styles_.assign(1, base);
  mixed_ = settings.leftward.value_or(false);
  bool tags = false;
  char32_t before = 0;
  for (size_t at = 0; at < text.size();) {
    char32_t code = NextCharacter(text, at);
    // Characters that aren't drawn keep an item with code 0, and one above 0xFFFF takes a second
    // item. So an item's index is its place in UTF-16: in "👍a" the a is item 2.
    items_.emplace_back().code = code == '\r' || code == kZeroWidth || IsEmojiStyle(code, before) ? 0 : code;
    if (code > 0xFFFF) items_.emplace_back();
    tags |= code == '<';
    mixed_ |= NeedsShaping(code);
    before = code;
  }
  if (tags && settings.richText) ReadTags();
  for (Item& item : items_) {
    if (!item.code || item.code == '\n' || item.code == kQuad) continue;
    Font* font = styles_[item.style].font ? styles_[item.style].font : settings.font.get();
    // Tabs and no-break spaces borrow the glyph of the plain space, a tab with four times its
    // width. The glyph may come from a fallback font, so its font is kept with it.
    const Font::Glyph& glyph = font->Find(item.code == '\t' || item.code == 0xA0 ? U' ' : item.code);
    item.font = glyph.font;
    item.glyph = glyph.glyph;
    item.advance = glyph.advance * (item.code == '\t' ? 4 : 1);
  }
  // Comes last, when the letters of the tags are blanked out and the others have their styles and
  // fonts.
  if (mixed_) Shape();
}

void TextGenerator::ReadTags() {
  // These buffers are shared by all calls, so two calls must not overlap.
  static std::vector<TextTag> tags;
  static std::vector<uint16_t> open;
  static std::u16string units;
  units.resize(items_.size());
  // One unit per item, so that the places of the tags are indices of items. A code too large for
  // one unit becomes 0xFFFD.
  std::ranges::transform(items_, units.begin(), [](const Item& item) { return char16_t(std::min<char32_t>(item.code, 0xFFFD)); });
  if (!FindTextTags(units, read_.assets != nullptr, tags)) return;
  // A stack of style numbers: the text's own style 0 at the bottom, that of the innermost open tag
  // on top. Each closing tag takes one off, which needs tags that are rightly nested.
  open.assign(1, 0);
  size_t at = 0;
  for (const TextTag& tag : tags) {
    for (; at < tag.start; ++at) items_[at].style = open.back();
    for (; at < tag.start + tag.length; ++at) items_[at].code = 0;
    if (tag.closing) {
      open.pop_back();
      continue;
    }
    // Starts from the style around the tag, so nested tags add up: in "<b><i>x</i></b>" the x is
    // bold and italic.
    Style style = styles_[open.back()];
    Apply(tag, read_.assets, style);
    styles_.push_back(style);
    uint16_t number = uint16_t(styles_.size() - 1);
    if (tag.kind != TextTag::Quad && tag.kind != TextTag::Sprite) {
      open.push_back(number);
      continue;
    }
    // The tag's first item, blanked above, comes back as the room for the picture. Quads and
    // sprites have no closing tag and so stay off the stack.
    Item& room = items_[tag.start];
    room.style = number;
    if (tag.kind == TextTag::Quad) {
      room.code = kQuad;
      room.advance = tag.width;
    } else if (Sprite* sprite = read_.assets->FindSprite(tag.value, tag.sprite); sprite && sprite->Rect().height > 0) {
      room.code = kQuad;
      // The width is in terms of the size: a sprite of 64 by 32 gets 2, which at size 20 is 40
      // wide and 20 high. One without height was ruled out above, as it can't be divided by.
      room.advance = sprite->Rect().width / sprite->Rect().height;
      sprites_.emplace_back(tag.start, sprite);
    }
  }
  for (; at < items_.size(); ++at) items_[at].style = open.back();
}

float TextGenerator::SizeOf(const Item& item, float fontSize) const {
  const Style& style = styles_[item.style];
  return style.absolute ? style.size : fontSize;
}

// In pixels. Whole ones keep glyphs sharp; letters that join one another stand exactly.
float TextGenerator::Advance(const Item& item, float fontSize, float scale) const {
  if (!item.code || item.code == '\n') return 0;
  float size = SizeOf(item, fontSize) * scale;
  float advance = item.advance * size;
  // Both spacings are those that BreakLines set last. Shaped blanks get word spacing too, but
  // character spacing would tear joined letters apart.
  if (IsBlank(item.code)) advance += wordSpacing_ * size;
  if (item.shaped) return advance;
  advance += characterSpacing_ * size;
  if (styles_[item.style].bold && !IsBlank(item.code)) advance += size / 24;
  return std::round(advance);
}

// Fills each line up to `room` pixels and, when a character is too much, goes back to the last
// place that allowed a break. There is at least one line, even without items; LinesThatFit and
// Shorten rely on it.
void TextGenerator::BreakLines(const TextSettings& settings, float fontSize, float room) {
  breaks_.clear();
  characterSpacing_ = settings.characterSpacing / 100;
  wordSpacing_ = settings.wordSpacing / 100;
  float scale = settings.scaleFactor;
  size_t at = 0;
  for (bool more = true; more;) {
    Break line{at, at, at, 0, 0}, possible{};
    float x = 0;
    char32_t last = 0;
    for (;; ++at) {
      line.next = at;
      if (at == items_.size()) {
        more = false;
        break;
      }
      const Item& item = items_[at];
      if (item.code == '\n') {
        // The newline belongs to the line it ends. If nothing follows, one more, empty line is
        // still made.
        line.next = ++at;
        break;
      }
      if (!item.code) continue;
      bool blank = IsBlank(item.code);
      // Keeps the line as it would be if it broke before this character. With room for 30 and 10
      // for each character, "ab cd" is kept at c as "ab", 20 wide; c would reach 40, so the next
      // line starts with it.
      if (last && !blank && (IsBlank(last) || last == '-' || IsIdeograph(last) || IsIdeograph(item.code)) &&
          !StaysBehind(item.code) && !StaysBefore(last))
        possible = line;
      float advance = Advance(item, fontSize, scale);
      // A line takes its first character even if that is too wide, or the loop would never move
      // on. Blanks never break a line.
      if (!blank && last && x + advance > room) {
        // If no break was allowed in this line, it ends right before the character that is too
        // much.
        if (possible.next > line.start) line = possible;
        at = line.next;
        break;
      }
      x += advance;
      // Blanks and spacing at its end hang over.
      if (!blank) {
        line.width = x - (item.shaped ? 0 : characterSpacing_ * SizeOf(item, fontSize) * scale);
        line.end = at + 1;
      }
      line.size = std::max(line.size, SizeOf(item, fontSize));
      last = item.code;
    }
    // A line without characters, as between two newlines, still needs a height.
    if (line.size <= 0) line.size = fontSize;
    breaks_.push_back(line);
  }
}

float TextGenerator::Pitch(const TextSettings& settings, const Break& line) const {
  return std::round(settings.font->LineHeight() * line.size * settings.scaleFactor);
}

// From the top of a line to that of the next.
float TextGenerator::Step(const TextSettings& settings, const Break& line) const {
  // Paragraph spacing is in hundredths of the line's size: 100 at size 20 adds 20. Line spacing
  // doesn't multiply it.
  bool paragraph = line.next > line.start && items_[line.next - 1].code == '\n';
  float gap = paragraph ? settings.paragraphSpacing / 100 * line.size * settings.scaleFactor : 0;
  return std::round(Pitch(settings, line) * settings.lineSpacing + gap);
}

// The last line counts without spacing: three lines of 24 at a spacing of 2 make 48 + 48 + 24 =
// 120.
float TextGenerator::Height(const TextSettings& settings, size_t lines) const {
  float height = 0;
  for (size_t i = 0; i < lines; ++i) height += i + 1 < lines ? Step(settings, breaks_[i]) : Pitch(settings, breaks_[i]);
  return height;
}

// At least one line, even if it is too high by itself. Half a pixel too much is let pass.
size_t TextGenerator::LinesThatFit(const TextSettings& settings) const {
  const float room = settings.extents.y * settings.scaleFactor + 0.5f;
  float y = 0;
  size_t fitting = 1;
  for (; fitting < breaks_.size(); ++fitting) {
    y += Step(settings, breaks_[fitting - 1]);
    if (y + Pitch(settings, breaks_[fitting]) > room) break;
  }
  return fitting;
}

float TextGenerator::EllipsisWidth(const TextSettings& settings) const {
  return std::round(settings.font->Find(kEllipsis).advance * sizeUsed_ * settings.scaleFactor);
}

// Drops the lines that don't fit, and makes room for "…" wherever something is left out.
void TextGenerator::Shorten(const TextSettings& settings) {
  float scale = settings.scaleFactor, room = settings.extents.x * scale + 0.5f;
  const size_t fitting = LinesThatFit(settings);
  // Must be set before the resize: the last line that stays is cut if others followed it.
  breaks_[fitting - 1].cut = fitting < breaks_.size();
  breaks_.resize(fitting);
  const float dots = EllipsisWidth(settings);
  for (Break& line : breaks_) {
    if (line.width > room) line.cut = true;
    if (!line.cut) continue;
    // Takes characters off the end until the dots fit. With letters of 10, dots of 15 and room for
    // 100.5, a width of 96 goes down to 76, and with the dots it is 91.
    while (line.end > line.start && line.width + dots > room) {
      --line.end;
      line.width -= Advance(items_[line.end], sizeUsed_, scale);
    }
    line.width += dots;
  }
}

static float RoomFor(const TextSettings& settings) {
  // A rectangle made to the preferred width must hold its text.
  return settings.horizontal == HorizontalWrapMode::Wrap ? settings.extents.x * settings.scaleFactor + 0.01f
                                                         : std::numeric_limits<float>::max();
}

// Searches whole sizes by halves, taking for granted that what fits at one size also fits at
// smaller ones. The smallest is returned even if nothing fits. breaks_ is left as the last try
// made it, so the caller must break the lines again.
float TextGenerator::BestSize(const TextSettings& settings) {
  int low = std::max(1, int(settings.minSize)), high = std::max(low, int(settings.maxSize));
  while (low < high) {
    // Rounded up, so that between 8 and 9 it tries 9. Trying 8 there could leave `low` where it is
    // for ever.
    int size = (low + high + 1) / 2;
    BreakLines(settings, float(size), RoomFor(settings));
    bool fits = Height(settings, breaks_.size()) <= settings.extents.y * settings.scaleFactor + 0.5f;
    for (const Break& line : breaks_) fits &= line.width <= settings.extents.x * settings.scaleFactor + 0.5f;
    // A word cut in two is no fit either.
    for (size_t i = 1; i < breaks_.size() && fits; ++i) {
      size_t start = breaks_[i].start;
      // No blank or newline lies between the two lines here, so the break is a good one only
      // beside an ideograph or after a hyphen.
      if (start == breaks_[i - 1].end && start < items_.size())
        fits = IsIdeograph(items_[start].code) || IsIdeograph(items_[start - 1].code) || items_[start - 1].code == '-';
    }
    if (fits) low = size;
    else high = size - 1;
  }
  return float(low);
}

float TextGenerator::PreferredWidth(std::string_view text, const TextSettings& settings) {
  if (!settings.font) return 0;
  Read(text, settings);
  // Read has taken over this text while the vertices are still of the last one. Without this line
  // Populate could take them for current.
  valid_ = false;
  // With no limit to the room only newlines break lines. Best fit asks for the room that its
  // largest size needs.
  BreakLines(settings, settings.bestFit ? settings.maxSize : settings.fontSize, std::numeric_limits<float>::max());
  float width = 0;
  for (const Break& line : breaks_) width = std::max(width, line.width);
  return std::ceil(width) / settings.scaleFactor;
}

// Wraps at the width in settings.extents, so whoever asks puts it there first.
float TextGenerator::PreferredHeight(std::string_view text, const TextSettings& settings) {
  if (!settings.font) return 0;
  Read(text, settings);
  valid_ = false;
  BreakLines(settings, settings.bestFit ? settings.maxSize : settings.fontSize, RoomFor(settings));
  return Height(settings, breaks_.size()) / settings.scaleFactor;
}

// True if the layout was made anew, false if the last one still holds.
bool TextGenerator::Populate(std::string_view text, const TextSettings& settings) {
  if (valid_ && atlasAge_ == Font::AtlasAge() && text == text_ && settings.SameAs(settings_)) return false;
  settings_ = settings;
  vertices_.clear();
  lines_.clear();
  characters_.clear();
  pictures_.clear();
  visible_ = 0;
  extents_ = {};
  valid_ = true;
  // The empty layout has not even the entry behind the last character, which Place would add.
  if (!settings.font || settings.scaleFactor <= 0) return true;
  // Drawing a glyph may empty the full atlas, and with it the first glyphs of this very text.
  for (int tries = 0; tries < 3 && (tries == 0 || atlasAge_ != Font::AtlasAge()); ++tries) {
    // Notes the age of the atlas, which the loop compares after drawing. If the last try emptied
    // it too, the ages still differ and the next Populate starts over.
    Read(text, settings);
    sizeUsed_ = settings.bestFit ? BestSize(settings) : settings.fontSize;
    BreakLines(settings, sizeUsed_, RoomFor(settings));
    if (settings.ellipsis) Shorten(settings);
    Place(settings);
  }
  return true;
}

void TextGenerator::Place(const TextSettings& settings) {
  float scale = settings.scaleFactor, unit = 1 / scale;
  Vec2 room = settings.extents * scale;
  // Measured from the pivot, with y upwards: 200 by 100 around (0.5, 0.5) has its left at -100 and
  // its top at 50.
  float left = -settings.pivot.x * room.x, top = (1 - settings.pivot.y) * room.y;
  // Anchors count in rows of three: number 5 gives across 2 / 2 = 1 and down 1 / 2, the right edge
  // at half height.
  float across = float(int(settings.anchor) % 3) / 2, down = float(int(settings.anchor) / 3) / 2;
  const bool all = settings.vertical == VerticalWrapMode::Overflow || settings.bestFit;
  const size_t shown = all ? breaks_.size() : LinesThatFit(settings);
  // Only the lines shown are aligned, while the extents tell the height of all of them.
  const float height = Height(settings, breaks_.size()), first = std::round((room.y - Height(settings, shown)) * down);
  float y = first, widest = 0;
  vertices_.clear();
  late_.clear();
  lines_.clear();
  pictures_.clear();
  vertices_.reserve(4 * size_t(std::ranges::count_if(items_, &Item::code)));
  characters_.assign(items_.size() + 1, {});
  visible_ = 0;
  for (size_t i = 0; i < breaks_.size(); ++i) {
    const Break& line = breaks_[i];
    float pitch = Pitch(settings, line);
    const auto letters = std::span(items_).subspan(line.start, line.end - line.start);
    // Odd levels run leftward. The whole line does if none of its characters has level 0.
    const bool leftward =
        mixed_ && !letters.empty() && std::ranges::none_of(letters, [](const Item& i) { return i.code && !i.level; });
    lines_.push_back({int(line.start), (top - y) * unit, pitch * unit, leftward});
    const float begin = left + std::round((room.x - line.width) * across);
    // The dots of a leftward line stand at its left end, so its letters begin to the right of
    // them.
    float x = line.cut && leftward ? begin + EllipsisWidth(settings) : begin;
    widest = std::max(widest, line.width);

    Order(line);
    const bool leftwards = line.end > line.start && items_[line.end - 1].level & 1;
    float behind = x;  // the last letter, which needn't stand at an edge of the line
    auto put = [&](size_t item, float advance, bool toLeft) {
      characters_[item] = {x * unit, advance * unit, (toLeft ? x + advance : x) * unit};
    };
    for (size_t item : order_) {
      float advance = Advance(items_[item], sizeUsed_, scale);
      put(item, advance, items_[item].level & 1);
      // Behind a leftward letter is its left edge. In mixed text this may lie in the middle of the
      // line.
      if (item + 1 == line.end) behind = leftwards ? x : x + advance;
      x += advance;
    }
    const float end = std::exchange(x, behind);
    // What hangs over the end, and the place behind the text.
    for (size_t item = line.end; item < line.next; ++item) {
      float advance = Advance(items_[item], sizeUsed_, scale);
      // x is a character's left edge, so leftward it moves before the character is put, and
      // rightward after.
      if (leftwards) x -= advance;
      put(item, advance, leftwards);
      if (!leftwards) x += advance;
    }
    if (i + 1 == breaks_.size()) put(items_.size(), 0, false);
    // Lines that aren't shown have places for their characters, but no quads.
    if (i < shown) {
      float baseline = top - y - std::round(settings.font->Ascent() * line.size * scale);
      for (size_t item = line.start; item < line.end; ++item)
        if (items_[item].code && !IsBlank(items_[item].code)) AddItem(settings, item, baseline);
      if (line.cut) AddEllipsis(settings, leftward ? begin : end, baseline);
      visible_ = int(line.cut ? line.end : line.next);
    }
    y += Step(settings, line);
  }
  // Extra glyphs and dots go last, so that the quads of the characters stay in the order of the
  // text.
  vertices_.insert(vertices_.end(), late_.begin(), late_.end());
  extents_ = {left * unit + std::round((room.x - widest) * across) * unit, (top - first - height) * unit, widest * unit,
              height * unit};
}

void TextGenerator::AddItem(const TextSettings& settings, size_t index, float baseline) {
  const Item& item = items_[index];
  const Style& style = styles_[item.style];
  float scale = settings.scaleFactor, size = SizeOf(item, sizeUsed_) * scale, x = characters_[index].x * scale;
  characters_[index].vertex = int(vertices_.size());
  Color32 color = ToColor32(settings.color);
  // The tag replaces the colour, but the text's own alpha still counts: 128 with 128 gives 128 *
  // 128 / 255 = 64.
  if (style.colored) color = {style.color.r, style.color.g, style.color.b, uint8_t(style.color.a * color.a / 255)};
  // Adds a quad from lower left over the top to lower right. In italics a corner 10 pixels above
  // the baseline moves 2 to the right, and one below it moves left.
  auto add = [&](std::vector<UIVertex>& to, const Font::Picture& picture, float penX, float penY) {
    Vec2 min(penX + picture.x, penY + picture.y), max = min + Vec2(picture.width, picture.height);
    // Leaning, about the baseline.
    float low = style.italic ? (min.y - baseline) * 0.2f : 0, high = style.italic ? (max.y - baseline) * 0.2f : 0;
    float unit = 1 / scale;
    size_t first = to.size();
    to.push_back({{(min.x + low) * unit, min.y * unit, 0}, color, {picture.uMin, picture.vMin}});
    to.push_back({{(min.x + high) * unit, max.y * unit, 0}, color, {picture.uMin, picture.vMax}});
    to.push_back({{(max.x + high) * unit, max.y * unit, 0}, color, {picture.uMax, picture.vMax}});
    to.push_back({{(max.x + low) * unit, min.y * unit, 0}, color, {picture.uMax, picture.vMin}});
    for (size_t i = 0; i < 4 && style.gradient; ++i) to[first + i].color = Multiply(to[first + i].color, style.corners[i]);
  };
  if (item.code == kQuad) {
    // Only room: whoever replaces the tag draws there.
    color.a = 0;
    auto named = std::ranges::find(sprites_, index, &decltype(sprites_)::value_type::first);
    pictures_.push_back({named != sprites_.end() ? named->second : nullptr, uint32_t(vertices_.size()), int(index)});
    // Reaches a tenth of its size below the baseline: at 20 from -2 to 18.
    return add(vertices_, {0, Truncate<int16_t>(-size * 0.1f), Truncate<int16_t>(size * item.advance), Truncate<int16_t>(size)}, x,
               baseline);
  }
  // A letter that is joined into another still gets four vertices, all at one point, so that every
  // character with a quad has the same number.
  if (item.joined || !item.font) return add(vertices_, {}, x, baseline);
  int pixelSize = std::max(1, int(std::lround(size)));
  add(vertices_, item.font->Draw(item.glyph, pixelSize, style.bold), x + item.dx * size, baseline + item.dy * size);
  if (!item.shaped) return;
  for (const Extra& extra : extras_)
    if (extra.item == index)
      add(late_, item.font->Draw(extra.glyph, pixelSize, style.bold), x + extra.dx * size, baseline + extra.dy * size);
}

void TextGenerator::AddEllipsis(const TextSettings& settings, float x, float baseline) {
  const Font::Glyph& glyph = settings.font->Find(kEllipsis);
  // If no font has the sign, nothing is drawn, though Shorten has kept room for it.
  if (!glyph.font) return;
  // Weight and colour are the text's own, whatever tags stand where the line was cut.
  const Font::Picture& dots = glyph.font->Draw(glyph.glyph, RoundToInt(sizeUsed_ * settings.scaleFactor), styles_[0].bold);
  Vec2 min = Vec2(x + dots.x, baseline + dots.y) / settings.scaleFactor,
       max = min + Vec2(dots.width, dots.height) / settings.scaleFactor;
  Color32 color = ToColor32(settings.color);
  late_.insert(late_.end(), {{{min, 0}, color, {dots.uMin, dots.vMin}},
                             {{min.x, max.y, 0}, color, {dots.uMin, dots.vMax}},
                             {{max, 0}, color, {dots.uMax, dots.vMax}},
                             {{max.x, min.y, 0}, color, {dots.uMax, dots.vMin}}});
}

}  // namespace host
