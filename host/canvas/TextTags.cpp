#include "host/canvas/TextTags.h"

#include <algorithm>
#include <charconv>
#include <string>

namespace host {
namespace {

constexpr std::string_view kNames[] = {"b", "i", "color", "size", "material", "quad", "font", "gradient", "sprite"};

float Number(std::string_view text, float otherwise) {
  float value = otherwise;
  std::from_chars(text.data(), text.data() + text.size(), value);
  return value;
}

std::string_view Unquoted(std::string_view text) {
  if (text.size() >= 3 && text.front() == text.back() && (text.front() == '"' || text.front() == '\''))
    return text.substr(1, text.size() - 2);
  return text;
}

// The value after "NAME=" in the parameters of a quad.
std::string_view Parameter(std::string_view text, std::string_view name) {
  for (size_t at = text.find(name); at != text.npos; at = text.find(name, at + 1)) {
    if (at + name.size() >= text.size() || text[at + name.size()] != '=' || (at > 0 && text[at - 1] != ' ')) continue;
    std::string_view value = text.substr(at + name.size() + 1);
    return Unquoted(value.substr(0, value.find(' ')));
  }
  return {};
}

}  // namespace

bool FindTextTags(const std::function<char32_t(size_t)>& at, size_t length, bool assets, std::vector<TextTag>& tags) {
  tags.clear();
  static std::vector<TextTag::Kind> open;
  static std::string inside;
  open.clear();
  for (size_t start = 0; start < length; ++start) {
    if (at(start) != '<') continue;
    size_t end = start + 1;
    inside.clear();
    while (end < length && at(end) != '>') inside += at(end) < 128 ? char(at(end)) : '?', ++end;
    if (end == length) break;
    TextTag tag;
    tag.start = start, tag.length = end - start + 1;
    std::string_view text = inside;
    if ((tag.closing = text.starts_with('/'))) text.remove_prefix(1);
    size_t cut = std::min(text.find_first_of(tag.closing ? "" : "= "), text.size());
    std::string_view name = text.substr(0, cut), value = text.substr(std::min(cut + 1, text.size()));
    auto same = [&](std::string_view known) {
      return std::equal(name.begin(), name.end(), known.begin(), known.end(),
                        [](char a, char b) { return (a >= 'A' && a <= 'Z' ? a + 32 : a) == b; });
    };
    auto found = std::find_if(std::begin(kNames), std::end(kNames), same);
    if (found == std::end(kNames)) continue;
    tag.kind = TextTag::Kind(found - std::begin(kNames));
    if (tag.kind >= TextTag::Font && !assets) continue;
    if (cut < text.size() && text[cut] == ' ' && tag.kind != TextTag::Quad && tag.kind != TextTag::Sprite) continue;

    if (tag.closing) {
      if (open.empty() || open.back() != tag.kind) return false;
      open.pop_back();
    } else if (tag.kind == TextTag::Quad) {
      tag.size = Number(Parameter(value, "size"), 0), tag.width = Number(Parameter(value, "width"), 1);
    } else if (tag.kind == TextTag::Sprite) {
      bool named = cut < text.size() && text[cut] == '=';
      std::string_view first = named ? Unquoted(value.substr(0, value.find(' '))) : std::string_view();
      std::string_view which = Parameter(value, "name").empty() ? Parameter(value, "index") : Parameter(value, "name");
      bool own = which.empty() && !first.empty() && first.find_first_not_of("0123456789") == first.npos;
      tag.value = own ? std::string_view() : first, tag.sprite = own ? first : which;
    } else {
      tag.value = Unquoted(value);
      if (tag.kind == TextTag::Color) tag.color = ParseColor(Unquoted(value)).value_or(Color32());
      if (tag.kind == TextTag::Size) tag.size = Number(Unquoted(value), 0);
      open.push_back(tag.kind);
    }
    tags.push_back(tag);
    start = end;
  }
  return open.empty();
}

}  // namespace host
