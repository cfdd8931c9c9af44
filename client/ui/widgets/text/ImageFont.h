#pragma once
// Codes such as "[coin]" that stand for pictures of one texture. A text is rewritten so that each code becomes a quad tag,
// which leaves room for its picture. A code without a sprite stays text. Places count UTF-16 units; main thread only.
#include <array>
#include <span>
#include <unordered_map>

#include "host/canvas/UIMesh.h"
#include "host/draw/Sprite.h"
#include "host/objects/Component.h"
#include "util/text/DirtWordService.h"

namespace VkGUI {

struct SymbolData {
  Ref<host::Sprite> Sprite;
  std::string Value;
  host::Rect Part;  // of the sprite, in pixels from its lower left; all of it where this is empty
  void Fields(host::FieldList& f);
};

using UVCorners = std::array<host::Vec2, 4>;  // top left, top right, bottom right, bottom left

struct SymbolSpriteInfo {
  UVCorners UV;
  int Index = 0;  // in the rewritten text, where each quad tag counts as one character
};
struct ReplacementInfo {
  std::vector<SymbolSpriteInfo> Symbols;
  std::string ReplacedText;
  int ReplacedSpriteLength = 0;  // of all tags that were put in
  std::string OriginalText, PureText;
  std::vector<uint8_t> isText;  // for each character of ReplacedText: 0 a blank, 1 text, 2 of a tag
};

struct SymbolSpriteInfoV2 {
  std::array<host::UIVertex, 4> verts;  // in the order of UVCorners
  int startPositionOrigin = 0, startPositionCurrent = 0, replacedLength = 0, lengthChanged = 0;
};
struct ReplacementInfoV2 {
  std::vector<SymbolSpriteInfoV2> symbols;
  std::string replacedText;
};

class ImageFont : public host::Component {
  DESCRIBE(ImageFont, host::Component)

 public:
  static constexpr int MistakeLength = 20, MistakeLength_Half = 10;

  const std::vector<VkGUI::SymbolData>& SymbolData() const { return data_; }
  void SymbolData(std::vector<VkGUI::SymbolData> data);
  host::Texture* Texture() const;  // that of the first sprite
  int TextureWidth() const { return Texture() ? Texture()->Width() : 0; }
  int TextureHeight() const { return Texture() ? Texture()->Height() : 0; }
  static UVCorners CalcUV(const host::Sprite& sprite);

  // Both forms search the same tree, which is made when it is first needed.
  void RebuildMapping();
  void RebuildMappingV2() { RebuildMapping(); }
  // Of two codes that begin at one place, this takes the longer one. With `imgSize` the pictures have that size.
  ReplacementInfo ReplaceText(std::string_view text, int imgSize, bool isPureEmoji);
  // And this the one that comes first in the table.
  ReplacementInfoV2 ReplaceTextV2(std::string_view text) {
    ReplacementInfoV2 info;
    ReplaceTextV2(text, info);
    return info;
  }
  void ReplaceTextV2(std::string_view text, ReplacementInfoV2& info);  // into a record that is used again

  // The same for pictures of about the same size.
  uint16_t GenKey(std::span<const host::Vec2> uv) const;

  void Fields(host::FieldList& f) override;

 protected:
  void OnEnable() override { needRebuild_ = true; }

 private:
  struct Code {
    size_t order = 0;  // its first place in the table
    Ref<host::Sprite> sprite;
    UVCorners uv;
    std::string tag;
  };
  const Code* CodeAt(std::string_view text, size_t& at) const;

  std::vector<VkGUI::SymbolData> data_;
  bool needRebuild_ = true;
  Utils::DirtWordNode rootNode_;
  std::unordered_map<std::string_view, Code> mapping_;  // by the texts of data_
};

}  // namespace VkGUI
