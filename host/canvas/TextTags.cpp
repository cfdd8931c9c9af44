/*
 * Finds the tags in a rich text and reads their values. FindTextTags walks from one opening
 * bracket to the next, lets TextTag::At decide whether a tag stands there, and keeps a stack of
 * open kinds to check the nesting. Opening tags also go through ReadValues, which cuts names and
 * numbers out of them. The list of tags counts only when the result is true, since a failed check
 * leaves it half filled.
 */
#include "host/canvas/TextTags.h"

#include <algorithm>
#include <charconv>
#include <string>

#include "host/base/Text.h"

namespace host {
namespace {

// Players write tags too.
constexpr float kLargestSize = 500, kWidestQuad = 100;

// What cannot be read, is negative or is NaN gives otherwise; the rest is held to most. For a size
// tag "900" becomes 500, "12px" becomes 12 and "-3" becomes 0.
float Number(std::string_view text, float otherwise, float most) {
  float value = otherwise;
  std::from_chars(text.data(), text.data() + text.size(), value);
  return value >= 0 ? std::min(value, most) : otherwise;
}

std::string_view Unquoted(std::string_view text) {
  if (text.size() >= 3 && text.front() == text.back() && (text.front() == '"' || text.front() == '\''))
    return text.substr(1, text.size() - 2);
  return text;
}

// The value after "NAME=" in the parameters of a quad.
std::string_view Parameter(std::string_view text, std::string_view name) {
  // A name counts only at the start or after a blank and with = behind it, so looking for size
  // passes over oversize=3.
  for (size_t at = text.find(name); at != text.npos; at = text.find(name, at + 1)) {
    if (at + name.size() >= text.size() || text[at + name.size()] != '=' || (at > 0 && text[at - 1] != ' ')) continue;
    std::string_view value = text.substr(at + name.size() + 1);
    return Unquoted(value.substr(0, value.find(' ')));
  }
  return {};
}

void ReadValues(std::u16string_view text, TextTag& tag) {
  size_t end = tag.start + tag.length - 1, from = std::min(tag.afterName + 1, end);
  std::string inside = ToUtf8(text.substr(from, end - from));
  std::string_view value = inside;
  if (tag.kind == TextTag::Quad) {
    tag.size = Number(Parameter(value, "size"), 0, kLargestSize);
    tag.width = Number(Parameter(value, "width"), 1, kWidestQuad);
  } else if (tag.kind == TextTag::Sprite) {
    std::string_view first = text[tag.afterName] == '=' ? Unquoted(value.substr(0, value.find(' '))) : std::string_view();
    std::string_view which = Parameter(value, "name").empty() ? Parameter(value, "index") : Parameter(value, "name");
    // sprite=2 has only digits and no further parameter, so 2 is an index into the text's own
    // asset. In sprite="NAME" index=2 the first part names the asset and which is 2.
    bool own = which.empty() && !first.empty() && first.find_first_not_of("0123456789") == first.npos;
    tag.value = own ? std::string_view() : first;
    tag.sprite = own ? first : which;
  } else if (tag.kind == TextTag::Color) {
    tag.color = ParseColor(Unquoted(value)).value_or(Color32());
  } else if (tag.kind == TextTag::Size) {
    tag.size = Number(Unquoted(value), 0, kLargestSize);
  } else {
    tag.value = Unquoted(value);
  }
}

}  // namespace

bool TextTag::IsNameAt(std::u16string_view text, size_t at, Kind kind) {
  std::string_view name = Names[kind];
  // At least one character must follow the name, so At can read text[after] without a test of its
  // own.
  return at + name.size() < text.size() &&
         std::ranges::equal(
             text.substr(at, name.size()), name, [](char16_t a, char b) { return (a >= 'A' && a <= 'Z' ? a + 32 : a) == b; });
}

std::optional<TextTag> TextTag::At(std::u16string_view text, size_t start, bool assets) {
  if (start + 1 >= text.size() || text[start] != '<') return {};
  bool closing = text[start + 1] == '/';
  size_t name = start + 1 + closing;
  for (Kind kind = Bold; kind <= (assets ? Sprite : Link); kind = Kind(kind + 1)) {
    if (!IsNameAt(text, name, kind)) continue;
    size_t after = name + Names[kind].size();
    bool goesOn = (text[after] == '=' && !closing) || (text[after] == ' ' && (kind == Quad || kind == Link || kind == Sprite));
    // For size=20 in its brackets at start 0, after is 5 and end is 8, so the length is 9. The
    // word bold begins with b, but an o follows, so it is no tag.
    size_t end = goesOn ? text.find(u'>', after) : after;
    if (end != text.npos && text[end] == '>')
      return TextTag{.kind = kind, .closing = closing, .start = start, .length = end - start + 1, .afterName = after};
  }
  return {};
}

bool FindTextTags(std::u16string_view text, bool assets, std::vector<TextTag>& tags) {
  tags.clear();
  static std::vector<TextTag::Kind> open;
  open.clear();
  bool linked = false;
  // Without a closing bracket rfind gives npos, and npos + 1 is 0: the text becomes empty and has
  // no tags.
  text = text.substr(0, text.rfind(u'>') + 1);
  for (size_t start = text.find(u'<'); start != text.npos; start = text.find(u'<', start + 1)) {
    std::optional<TextTag> tag = TextTag::At(text, start, assets);
    if (!tag) continue;
    if (tag->kind >= TextTag::X && tag->kind <= TextTag::Height) return false;
    bool link = tag->kind == TextTag::Link;
    // A link is stacked as a colour, so the end of either closes the other, but the end of a link
    // also needs a link opened somewhere before.
    TextTag::Kind nests = link ? TextTag::Color : tag->kind;
    if (tag->closing) {
      if (open.empty() || open.back() != nests || (link && !linked)) return false;
      open.pop_back();
    } else {
      linked |= link;
      ReadValues(text, *tag);
      if (tag->kind != TextTag::Quad && tag->kind != TextTag::Sprite) open.push_back(nests);
    }
    // Goes to the tag's last character, so that an opening bracket inside a value is not taken for
    // another tag.
    start += tag->length - 1;
    tags.push_back(std::move(*tag));
  }
  return open.empty();
}

std::string AsWritten(std::string text) {
  // The zero width space comes between the bracket and the name, so At finds no name there. The
  // search then goes on behind the bracket just found.
  for (size_t at = 0; (at = text.find('<', at)) != text.npos;) text.insert(++at, "\u200B");
  return text;
}

}  // namespace host
