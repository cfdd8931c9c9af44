/*
 * Turns the tags of a rich text into a list of format changes, and its links into ranges.
 * GetFormatString lets the host find the tags, then reads their values with GetParameter, or with
 * ParseImageParameters for a quad, which may hold several. The readers share one position:
 * GetImageTag leaves it on the "=", where GetParameter starts, and that leaves it on the character
 * that ends the value. ValidateFormat checks on its own that such a list opens and closes
 * properly.
 */
#include "ui/widgets/text/TextFormatting.h"

#include "host/base/Text.h"
#include "host/canvas/TextTags.h"

using host::TextTag;

namespace VlkGame::Utils {
namespace {

// The host's kinds are used as FormattingTag values below, so both numberings must agree.
static_assert(int(kTagImage) == TextTag::Quad && int(kTagHyperlink) == TextTag::Link);

// The other flags follow from the kind, as in 1 << 3 = 8 for a size. A link's number has no flag
// of its own, so it shares that of a colour.
int FlagOf(int tag) { return tag == kTagHyperlink ? kFormatColor : 1 << tag; }

// A value that is no number leaves the field at its default.
template <class T>
void Parse(std::string_view text, T& field) {
  field = host::ParseNumber<T>(text).value_or(field);
}

}  // namespace

void TextFormatting::GetFormatString(std::string_view input, std::vector<TextFormatChange>& format,
                                     std::vector<TagIndexes>& tagsIndexes) {
  format.clear();
  tagsIndexes.clear();
  std::u16string text = host::ToUtf16(input);
  std::vector<TextTag> tags;
  if (!host::FindTextTags(text, false, tags)) return;
  for (const TextTag& tag : tags) {
    int start = int(tag.start), pos = int(tag.afterName);
    // Places are those in the text with its tags: "<b>hi</b>" gives a change at 0 that skips 3 and
    // a closing one at 5 that skips 4.
    TextFormatChange change{.startPosition = start, .skipCharacters = int(tag.length), .flags = FlagOf(tag.kind)};
    if (tag.closing) change.flags |= kFormatPop;
    else if (tag.kind == TextTag::Color) TryParseHtmlColor(GetParameter(text, pos, false), change.format.color);
    else if (tag.kind == TextTag::Size) Parse(GetParameter(text, pos, false), change.format.size);
    else if (tag.kind == TextTag::Material) Parse(GetParameter(text, pos, false), change.format.material);
    else if (tag.kind == TextTag::Quad) ParseImageParameters(text, pos, change);
    format.push_back(change);

    // A closing link has an entry to finish here, as tags that don't nest were turned away above.
    // "<a href=x>y</a>" gets the range 0 to 11 + 4 - 1 = 14.
    if (tag.kind == TextTag::Link && tag.closing) tagsIndexes.back().end = start + change.skipCharacters - 1;
    else if (tag.kind == TextTag::Link) tagsIndexes.push_back({start, start});
    else if (tag.kind == TextTag::Quad) format.push_back({start, 0, change.format, change.flags | kFormatPop});
  }
}

// Keeps the open changes on a stack; a closing one must carry exactly the bits of the last that is
// still open, and none may be left at the end.
bool TextFormatting::ValidateFormat(const std::vector<TextFormatChange>& format) {
  std::vector<int> open;
  for (const TextFormatChange& change : format) {
    if (!(change.flags & kFormatPop)) open.push_back(change.flags);
    else if (open.empty() || open.back() != (change.flags & ~kFormatPop)) return false;
    else open.pop_back();
  }
  return open.empty();
}

int TextFormatting::GetTag(std::u16string_view input, int& pos, bool& closing) {
  auto tag = pos >= 0 ? TextTag::At(input, size_t(pos), false) : std::nullopt;
  closing = tag && tag->closing;
  // `pos` moves only when a tag is found.
  if (!tag) return kInvalid;
  pos = int(tag->afterName);
  return tag->kind;
}

int TextFormatting::GetImageTag(std::u16string_view input, int& pos) {
  for (int tag = 0; tag < kNumTags && pos >= 0; ++tag) {
    size_t after = size_t(pos) + TextTag::Names[tag].size();
    if (!TextTag::IsNameAt(input, size_t(pos), TextTag::Kind(tag)) || input[after] != '=') continue;
    pos = int(after);
    return tag;
  }
  return kInvalid;
}

std::string TextFormatting::GetParameter(std::u16string_view input, int& pos, bool allowMultipleParamaters) {
  if (size_t(pos) >= input.size() || input[size_t(pos)] != '=') return {};
  // Without an ending character the value runs to the end of the input.
  size_t from = size_t(pos) + 1, end = std::min(input.find_first_of(allowMultipleParamaters ? u"> " : u">", from), input.size());
  pos = int(end);
  std::u16string_view value = input.substr(from, end - from);
  // Only a matching pair with something between is taken off: "12" in quotes gives 12, while two
  // bare quotes stay.
  bool quoted = value.size() >= 3 && value.front() == value.back() && (value.front() == '"' || value.front() == '\'');
  return host::ToUtf8(quoted ? value.substr(1, value.size() - 2) : value);
}

void TextFormatting::ParseImageParameters(std::u16string_view input, int& pos, TextFormatChange& change) {
  TextFormat& format = change.format;
  while (size_t(pos) < input.size() && input[size_t(pos)] != '>') {
    int tag = GetImageTag(input, pos);
    auto value = [&] { return GetParameter(input, pos, true); };
    switch (tag) {
      case kTagColor:
        change.flags |= kFormatColor;
        // Read only to move `pos` past the value, so that its text isn't searched for names.
        value();
        break;  // pictures keep their own colours
      case kTagSize:
        change.flags |= kFormatSize;
        Parse(value(), format.size);
        break;
      case kTagMaterial:
        change.flags |= kFormatMaterial;
        Parse(value(), format.material);
        break;
      case kTagX: Parse(value(), format.imageRect.x); break;
      case kTagY: Parse(value(), format.imageRect.y); break;
      case kTagWidth: Parse(value(), format.imageRect.width); break;
      case kTagHeight: Parse(value(), format.imageRect.height); break;
      // Steps over spaces and unknown characters, and over the "=" of a name that has no case
      // here. Every round moves on, so the loop ends.
      default: ++pos;
    }
  }
}

bool TextFormatting::TryParseHtmlColor(std::string_view colorstring, host::Color32& colorOut) {
  auto color = host::ParseColor(colorstring);
  // Written on failure too, unlike the fields that Parse fills.
  colorOut = color.value_or(host::Color32());
  return color.has_value();
}

}  // namespace VlkGame::Utils
