/*
 * Rewrites texts so that codes become quad tags, and reports where their pictures belong.
 * RebuildMapping makes a search tree and a mapping out of data_; a change of the table only raises
 * needRebuild_, and the next replacement does the work. ReplaceText takes its matches from
 * DirtWordService, while ReplaceTextV2 walks the text itself with CodeAt. The keys of the mapping
 * are views of the strings in data_, so whatever changes these must also raise needRebuild_.
 */
#include "ui/widgets/text/ImageFont.h"

#include "engine/core/D.h"
#include "host/base/Numbers.h"
#include "host/base/Text.h"
#include "ui/widgets/text/DirtWordService.h"

using VlkGame::UIUtil::DirtWordService;

namespace VkGUI {

REGISTER(ImageFont);

namespace {

constexpr uint16_t DefaultKey = 48;
enum CharacterKind : uint8_t { Blank, Letter, OfTag };

// Takes the lower left corner in x and y and the upper right one in z and w.
UVCorners CornersOf(const host::Vec4& uv) { return {{{uv.x, uv.w}, {uv.z, uv.w}, {uv.z, uv.y}, {uv.x, uv.y}}}; }
int UnitsOf(char32_t character) { return character > 0xFFFF ? 2 : 1; }

}  // namespace

void SymbolData::Fields(host::FieldList& f) {
  f("sprite", Sprite);
  f("value", Value);
  f("part", Part);
}

void ImageFont::SymbolData(std::vector<VkGUI::SymbolData> data) {
  data_ = std::move(data);
  needRebuild_ = true;
}

host::Texture* ImageFont::Texture() const {
  auto first = std::ranges::find_if(data_, [](const auto& symbol) { return bool(symbol.Sprite); });
  return first != data_.end() ? first->Sprite->Texture() : nullptr;
}

UVCorners ImageFont::CalcUV(const host::Sprite& sprite) { return CornersOf(sprite.OuterUv()); }

void ImageFont::RebuildMapping() {
  needRebuild_ = false;
  mapping_.clear();
  rootNode_ = {};
  for (const VkGUI::SymbolData& symbol : data_) {
    if (symbol.Value.empty()) continue;
    DirtWordService::AddDirtWord(symbol.Value, rootNode_);
    // Where a code is listed twice, it keeps the order of its first entry but takes the sprite,
    // corners and tag of the last one.
    Code& code = mapping_.try_emplace(symbol.Value, Code{mapping_.size()}).first->second;
    const host::Sprite* sprite = symbol.Sprite;
    // A sprite without an area counts as none, which also keeps the divisions below from dividing
    // by zero.
    code.sprite = sprite && sprite->Rect().width > 0 && sprite->Rect().height > 0 ? symbol.Sprite : nullptr;
    if (!code.sprite) continue;
    host::Vec2 whole(sprite->Rect().width, sprite->Rect().height);
    host::Rect part = symbol.Part.width > 0 && symbol.Part.height > 0 ? symbol.Part : host::Rect{0, 0, whole.x, whole.y};
    host::Vec4 uv = sprite->OuterUv();
    // Turns pixels of the sprite into texture coordinates. With a sprite of 100 by 50 that fills
    // its texture, the part {50, 0, 50, 25} runs from (0.5, 0) to (1, 0.5), and its tag gets the
    // width 50 / 25 = 2.00.
    auto at = [&](float x, float y) { return glm::mix(host::Vec2(uv.x, uv.y), host::Vec2(uv.z, uv.w), host::Vec2(x, y) / whole); };
    code.uv = CornersOf({at(part.x, part.y), at(part.xMax(), part.yMax())});
    code.tag = Format("<quad width={0:0.00}>", part.width / part.height);
  }
}

// Moves `at` behind the code that it finds.
const ImageFont::Code* ImageFont::CodeAt(std::string_view text, size_t& at) const {
  const Code* best = nullptr;
  const Utils::DirtWordNode* node = &rootNode_;
  // Follows the tree for as long as the text matches and keeps the best code met on the way, so a
  // longer code wins only if it stands earlier in the table. Without a find, `at` stays where it
  // was.
  for (size_t start = at, next = at; node && next < text.size();) {
    char32_t character = host::NextCharacter(text, next);
    if (character > 0xFFFF) {
      // The tree branches by UTF-16 units, so a character beyond 0xFFFF takes two steps: U+1F600
      // goes through D83D and then DE00.
      node = (*node)[char16_t(0xD7C0 + (character >> 10))];
      character = 0xDC00 + (character & 0x3FF);
    }
    if (node) node = (*node)[char16_t(character)];
    if (!node || !node->CanTerminate) continue;
    auto found = mapping_.find(text.substr(start, next - start));
    if (found != mapping_.end() && (!best || found->second.order < best->order)) {
      best = &found->second;
      at = next;
    }
  }
  return best;
}

void ImageFont::ReplaceTextV2(std::string_view text, ReplacementInfoV2& info) {
  if (needRebuild_) RebuildMappingV2();
  info.symbols.clear();
  info.replacedText.clear();
  // Most letters begin no code.
  std::array<bool, 128> begins{};
  // Stops at the first key from 128 on, which relies on the children being in ascending order.
  // Bytes of longer UTF-8 characters are never skipped below; they go through CodeAt.
  for (auto child = rootNode_.children.begin(); child != rootNode_.children.end() && child->first < begins.size(); ++child)
    begins[child->first] = true;
  size_t copied = 0;
  int origin = 0, grown = 0;
  for (size_t at = 0; at < text.size();) {
    if (auto letter = uint8_t(text[at]); letter < begins.size() && !begins[letter]) {
      ++at;
      ++origin;
      continue;
    }
    size_t start = at;
    const Code* code = CodeAt(text, at);
    // A code without a sprite is passed over as a whole, so no other code is looked for inside it.
    // Without a code, NextCharacter moves `at` on by one character.
    int length = code ? int(host::Utf16Length(text.substr(start, at - start))) : UnitsOf(host::NextCharacter(text, at));
    if (code && code->sprite) {
      // `grown` sums up what earlier tags have added. In "a[b][b]" with the tag "<quad
      // width=1.00>" of 17 units, each code grows by 14: the first starts at 1 in both texts, the
      // second at 4 in the old one and at 18 in the new one.
      SymbolSpriteInfoV2 symbol{{}, origin, origin + grown, length, int(code->tag.size()) - length};
      for (size_t corner = 0; corner < 4; ++corner) symbol.verts[corner].uv = code->uv[corner];
      info.symbols.push_back(symbol);
      info.replacedText.append(text.substr(copied, start - copied)).append(code->tag);
      copied = at;
      grown += symbol.lengthChanged;
    }
    origin += length;
  }
  info.replacedText += text.substr(copied);
}

ReplacementInfo ImageFont::ReplaceText(std::string_view text, int imgSize, bool isPureEmoji) {
  if (needRebuild_) RebuildMapping();
  std::vector<Utils::DirtWordMatch> matches;
  DirtWordService::ReplaceDirtWord(text, rootNode_, matches);

  ReplacementInfo info{.OriginalText = std::string(text)};
  const std::u16string units = host::ToUtf16(text);
  const std::string opening = imgSize ? Format("<size={0}>", imgSize) : "", closing = imgSize ? "</size>" : "";
  size_t copied = 0;
  // Appends the plain text between the last code and `end` to both texts and returns its length in
  // units. The matches must therefore come in ascending order.
  auto copyUpTo = [&](size_t end) {
    auto between = std::u16string_view(units).substr(copied, end - copied);
    std::string words = host::ToUtf8(between);
    info.ReplacedText += words;
    info.PureText += words;
    if (!isPureEmoji)
      for (char16_t unit : between) info.isText.push_back(unit == ' ' ? Blank : Letter);
    return int(between.size());
  };
  int index = 0;
  for (const Utils::DirtWordMatch& match : matches) {
    auto found = mapping_.find(match.word);
    // `copied` stays as it is here, so the code goes out later with the plain text around it.
    if (found == mapping_.end() || !found->second.sprite) continue;
    index += copyUpTo(size_t(match.Index)) + int(opening.size());
    info.Symbols.push_back({found->second.uv, index});
    // The size tags count in full but the quad tag as one. For "a[b]" with a size of 20, the
    // picture is at 1 + 9 = 10, and the text behind it goes on at 10 + 1 + 7 = 18.
    index += 1 + int(closing.size());
    std::string tags = opening + found->second.tag + closing;
    info.ReplacedText += tags;
    info.PureText += '_';
    info.ReplacedSpriteLength += int(tags.size());
    if (!isPureEmoji) info.isText.insert(info.isText.end(), tags.size(), OfTag);
    copied = size_t(match.Index) + host::Utf16Length(match.word);
  }
  copyUpTo(units.size());
  return info;
}

uint16_t ImageFont::GenKey(std::span<const host::Vec2> uv) const {
  if (uv.size() != 4) VlkGame::D::Error("Invalid UV");
  if (uv.size() != 4 || TextureWidth() <= 0 || TextureHeight() <= 0) return DefaultKey;
  auto fold = [](float pixels) {
    // Sizes from 340 pixels on are folded until they are smaller, then counted in steps of 20: 400
    // becomes 400 / 20 + 10 = 30 and so 1. A picture of 45 by 30 pixels gets 2 << 4 | 1 = 33.
    int value = host::Truncate(std::ceil(pixels));
    while (value >= 17 * MistakeLength) value = value / MistakeLength + MistakeLength_Half;
    return uint16_t(value / MistakeLength);
  };
  return uint16_t(fold((uv[1].x - uv[0].x) * float(TextureWidth())) << 4 | fold((uv[1].y - uv[2].y) * float(TextureHeight())));
}

void ImageFont::Fields(host::FieldList& f) {
  f("data", data_);
  // The pass may have replaced the strings that the mapping's keys view.
  needRebuild_ = true;
}

}  // namespace VkGUI
