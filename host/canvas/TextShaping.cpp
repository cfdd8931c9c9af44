// Scripts whose letters join, stack or run from right to left.
#include <fribidi/fribidi.h>
#include <hb.h>

#include "host/canvas/Font.h"
#include "host/canvas/TextGenerator.h"

namespace host {

// Combining marks from 0x300 up count as well, since they must be placed on their letter: "é" as
// the one code 0xE9 needs nothing, but "e" followed by 0x301 does.
bool TextGenerator::NeedsShaping(char32_t c) {
  if (c < 0x300) return false;
  return c < 0x370 || (c >= 0x590 && c < 0x1100) || (c >= 0x1780 && c < 0x1800) || (c >= 0x1AB0 && c < 0x1C80) ||
         (c >= 0x200C && c <= 0x200F) || (c >= 0xFB1D && c <= 0xFDFF) || (c >= 0xFE70 && c <= 0xFEFE);
}

// Gives each item its level paragraph by paragraph, then cuts the text into runs and hands
// ShapeRun those that need it. The static buffers are reused from call to call, so two calls must
// not overlap.
void TextGenerator::Shape() {
  static std::vector<FriBidiChar> codes;
  static std::vector<FriBidiCharType> types;
  static std::vector<FriBidiBracketType> brackets;
  static std::vector<FriBidiLevel> levels;
  size_t count = items_.size();
  codes.resize(count);
  types.resize(count);
  brackets.resize(count);
  levels.resize(count);
  // Tags stay in as zero width spaces, so that an index here is also the index of the item.
  for (size_t i = 0; i < count; ++i) codes[i] = items_[i].code ? items_[i].code : 0x200B;
  fribidi_get_bidi_types(codes.data(), FriBidiStrIndex(count), types.data());
  fribidi_get_bracket_types(codes.data(), FriBidiStrIndex(count), types.data(), brackets.data());
  for (size_t from = 0; from < count;) {  // paragraph by paragraph
    size_t to = from;
    while (to < count && codes[to] != '\n') ++to;
    to = std::min(to + 1, count);
    // Set afresh for each paragraph, because the call below writes the direction it found back
    // into base.
    FriBidiParType base = !read_.leftward ? FRIBIDI_PAR_ON : *read_.leftward ? FRIBIDI_PAR_RTL : FRIBIDI_PAR_LTR;
    if (!fribidi_get_par_embedding_levels_ex(&types[from], &brackets[from], FriBidiStrIndex(to - from), &base, &levels[from]))
      std::fill(levels.begin() + long(from), levels.begin() + long(to), FriBidiLevel(0));
    from = to;
  }
  for (size_t i = 0; i < count; ++i) items_[i].level = uint8_t(std::max<int>(levels[i], 0));

  // Runs of one font, script and direction; blanks, marks and tags go with what is around them.
  auto script = [](char32_t code) { return hb_unicode_script(hb_unicode_funcs_get_default(), code); };
  for (size_t from = 0; from < count;) {
    hb_script_t own = HB_SCRIPT_COMMON;
    Font *font = nullptr, *any = nullptr;
    bool needed = items_[from].level & 1;  // brackets turn around, also among blanks only
    size_t to = from;
    for (; to < count && items_[to].code != '\n' && items_[to].level == items_[from].level; ++to) {
      Item& item = items_[to];
      if (!item.code) continue;
      if (!any) any = item.font;
      hb_script_t here = script(item.code);
      if (here != HB_SCRIPT_COMMON && here != HB_SCRIPT_INHERITED) {
        // A comma between a Hebrew and an Arabic letter goes with the Hebrew run; the Arabic
        // letter ends it and begins the next.
        if (own != HB_SCRIPT_COMMON && (here != own || item.font != font)) break;
        own = here;
        font = item.font;
      }
      needed |= NeedsShaping(item.code);
    }
    if (needed) ShapeRun(from, to, font ? font : any);
    // At a line end the inner loop stops at once with to == from, so the + 1 is what carries the
    // walk on.
    from = std::max(to, from + 1);
  }
}

void TextGenerator::ShapeRun(size_t from, size_t to, Font* font) {
  if (!font || !font->Shaper()) return;
  static hb_buffer_t* buffer = hb_buffer_create();
  hb_buffer_clear_contents(buffer);
  hb_buffer_set_cluster_level(buffer, HB_BUFFER_CLUSTER_LEVEL_MONOTONE_CHARACTERS);
  // The cluster is the index of the item, by which the glyphs find their way back below.
  for (size_t i = from; i < to; ++i)
    if (items_[i].code) hb_buffer_add(buffer, items_[i].code, unsigned(i));
  hb_buffer_set_content_type(buffer, HB_BUFFER_CONTENT_TYPE_UNICODE);
  hb_buffer_guess_segment_properties(buffer);
  hb_buffer_set_direction(buffer, items_[from].level & 1 ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
  hb_shape(font->Shaper(), buffer, nullptr, 0);

  unsigned count = 0;
  const hb_glyph_info_t* glyphs = hb_buffer_get_glyph_infos(buffer, &count);
  const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, &count);
  float unit = 1 / float(font->UnitsPerEm());
  // All begin as joined, and the first glyph of an item takes the flag off. If two letters become
  // one glyph, say items 4 and 5 with cluster 4, item 5 stays joined and ends with no width.
  for (size_t i = from; i < to; ++i) {
    if (!items_[i].code || items_[i].code == kQuad) continue;  // a picture keeps its width
    items_[i].shaped = items_[i].joined = true;
  }
  for (unsigned i = 0; i < count; ++i) {
    Item& item = items_[glyphs[i].cluster];
    if (item.code == kQuad) continue;
    const bool first = std::exchange(item.joined, false);
    if (!glyphs[i].codepoint && item.font != font) {  // a mark that only another font has, as an emoji
      item.shaped = false;
      continue;
    }
    float dx = float(places[i].x_offset) * unit, dy = float(places[i].y_offset) * unit;
    if (first) {
      item.font = font;
      item.glyph = glyphs[i].codepoint;
      item.dx = dx;
      item.dy = dy;
      item.advance = 0;
    } else {
      // A further glyph of the same item stands behind those before it: after an advance of 0.6,
      // an offset of -0.1 gives 0.5.
      extras_.push_back({glyphs[i].cluster, glyphs[i].codepoint, item.advance + dx, dy});
    }
    item.advance += float(places[i].x_advance) * unit;
  }
  for (size_t i = from; i < to; ++i)
    if (items_[i].joined) items_[i].advance = 0;
}

// The items of a line as they stand from left to right.
void TextGenerator::Order(const Break& line) {
  order_.resize(line.end - line.start);
  std::iota(order_.begin(), order_.end(), line.start);
  int highest = 0, lowest = 255;
  for (size_t i : order_) {
    highest = std::max<int>(highest, items_[i].level);
    lowest = std::min<int>(lowest, items_[i].level | 1);
  }
  // Turns each stretch at this level or above, from the highest down to the lowest odd one. Levels
  // 0 0 1 1 2 2 take the order from 0 1 2 3 4 5 to 0 1 2 3 5 4 and then to 0 1 4 5 3 2, so a
  // number inside right-to-left words still reads forward. With only level 0 the loop does not
  // run.
  for (int level = highest; level >= lowest; --level) {
    for (size_t from = 0; from < order_.size(); ++from) {
      size_t to = from;
      while (to < order_.size() && items_[order_[to]].level >= level) ++to;
      std::reverse(order_.begin() + long(from), order_.begin() + long(to));
      from = to;
    }
  }
}

}  // namespace host
