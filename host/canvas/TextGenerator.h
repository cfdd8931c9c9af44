#pragma once
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "host/base/Ref.h"
#include "host/canvas/LayoutGroup.h"
#include "host/canvas/UIMesh.h"

namespace host {

class Font;
class Sprite;
struct VertexGradient;

// Finds what the further tags of a rich text name (see TextMesh).
class ITextAssets {
 public:
  virtual host::Font* FindFont(const std::string& name) = 0;
  virtual const VertexGradient* FindGradient(const std::string& name) = 0;
  virtual host::Sprite* FindSprite(const std::string& sheet, const std::string& sprite) = 0;
  virtual void FindMaterial(const std::string& name) = 0;

 protected:
  ~ITextAssets() = default;
};

enum class FontStyle { Normal, Bold, Italic, BoldAndItalic };
enum class HorizontalWrapMode { Wrap, Overflow };
// Truncate leaves out the lines that don't fit, but never the first.
enum class VerticalWrapMode { Truncate, Overflow };

struct TextSettings {
  Ref<host::Font> font;
  float fontSize = 14;
  FontStyle style = FontStyle::Normal;
  host::Color color;
  float lineSpacing = 1;
  // In hundredths of the font size: behind each character, each blank, each paragraph.
  float characterSpacing = 0, wordSpacing = 0, paragraphSpacing = 0;
  bool richText = true;
  TextAnchor anchor = TextAnchor::UpperLeft;
  HorizontalWrapMode horizontal = HorizontalWrapMode::Wrap;
  VerticalWrapMode vertical = VerticalWrapMode::Truncate;
  std::optional<bool> leftward;  // runs from right to left; otherwise as its first letter does
  bool ellipsis = false;         // what doesn't fit the extents ends in "…"
  // Takes the largest size between the two at which everything fits.
  bool bestFit = false;
  float minSize = 10, maxSize = 40;
  Vec2 extents{0}, pivot{0.5f};
  float scaleFactor = 1;  // pixels a unit: glyphs are drawn that fine
  ITextAssets* assets = nullptr;

  bool SameAs(const TextSettings& other) const;
};

// Lays out a text and makes its quads: four vertices for each character that is drawn, in the order of the text. Blanks,
// line ends and formatting tags draw nothing. Characters are counted in UTF-16 units. All measures in canvas units, with
// y upward from the pivot.
//
// Tags: b, i, size=N, color=#RGB(A), #RRGGBB(AA) or a name, a (a link), and quad (room for a picture, size=N width=RATIO).
// Where they don't nest properly all of them show as text.
class TextGenerator {
 public:
  // False when nothing has changed since the last time.
  bool Populate(std::string_view text, const TextSettings& settings);

  // Without limits: how wide the longest line is, and how high all of them are at the width of the extents.
  float PreferredWidth(std::string_view text, const TextSettings& settings);
  float PreferredHeight(std::string_view text, const TextSettings& settings);

  const std::string& Text() const { return text_; }
  const std::vector<UIVertex>& Vertices() const { return vertices_; }
  // Pictures among the words; their four vertices leave room and show nothing.
  struct Picture {
    Ref<host::Sprite> sprite;  // none for a quad
    uint32_t vertex = 0;
    int character = 0;  // where its tag begins
  };
  const std::vector<Picture>& Pictures() const { return pictures_; }
  struct Line {
    int start = 0;  // its first character
    float top = 0, height = 0;
    bool leftward = false;  // runs from right to left, but for words of the other kind
  };
  const std::vector<Line>& Lines() const { return lines_; }
  struct Character {
    float x = 0, width = 0;  // its left edge
    float before = 0;        // where a caret stands before it: at its right edge in Arabic
    float Behind() const { return x + width + x - before; }
    int vertex = -1;  // the first of its four, where it is drawn
  };
  // One more than there are: the last stands behind the text.
  const std::vector<Character>& Characters() const { return characters_; }
  int VisibleCharacters() const { return visible_; }
  const host::Rect& Extents() const { return extents_; }
  float FontSizeUsed() const { return sizeUsed_; }
  int AtlasAge() const { return atlasAge_; }  // of the font texture that the vertices show

 private:
  static constexpr char32_t kQuad = 0xFFFC;  // stands for a picture

  struct Style {
    float size = 1;  // of the font's, or absolute
    bool absolute = false, bold = false, italic = false, colored = false;
    Color32 color;
    host::Font* font = nullptr;
    bool gradient = false;
    Color32 corners[4];  // as the vertices go
  };
  struct Item {
    char32_t code = 0;  // 0: a tag, or the second half of a character
    uint16_t style = 0;
    uint8_t level = 0;                    // odd: right to left
    bool shaped = false, joined = false;  // joined: drawn with its neighbour
    host::Font* font = nullptr;
    uint32_t glyph = 0;
    float advance = 0, dx = 0, dy = 0;  // in parts of the size
  };
  struct Extra {
    size_t item;
    uint32_t glyph;
    float dx, dy;
  };
  struct Break {
    size_t start, end, next;  // drawn from start to end; the next line's first
    float width, size;        // in pixels
    bool cut = false;         // "…" stands at its end
  };

  static bool NeedsShaping(char32_t code);
  void Read(std::string_view text, const TextSettings& settings);
  void ReadTags();
  void Shape();
  void ShapeRun(size_t from, size_t to, Font* font);
  void Order(const Break& line);

  float SizeOf(const Item& item, float fontSize) const;
  float Advance(const Item& item, float fontSize, float scale) const;
  void BreakLines(const TextSettings& settings, float fontSize, float room);
  float Pitch(const TextSettings& settings, const Break& line) const;
  float Step(const TextSettings& settings, const Break& line) const;
  float Height(const TextSettings& settings, size_t lines) const;
  size_t LinesThatFit(const TextSettings& settings) const;
  float EllipsisWidth(const TextSettings& settings) const;
  void Shorten(const TextSettings& settings);
  float BestSize(const TextSettings& settings);
  void Place(const TextSettings& settings);
  void AddItem(const TextSettings& settings, size_t index, float baseline);
  void AddEllipsis(const TextSettings& settings, float x, float baseline);

  std::string text_;
  TextSettings settings_, read_;
  bool valid_ = false, mixed_ = false;  // mixed: some of it needs shaping or runs from right to left
  int atlasAge_ = -1;

  std::vector<Item> items_;
  std::vector<Style> styles_;
  std::vector<Extra> extras_;
  std::vector<std::pair<size_t, Ref<host::Sprite>>> sprites_;  // by item
  std::vector<Picture> pictures_;
  std::vector<Break> breaks_;
  std::vector<size_t> order_;
  std::vector<UIVertex> vertices_, late_;
  std::vector<Line> lines_;
  std::vector<Character> characters_;
  int visible_ = 0;
  float sizeUsed_ = 0, characterSpacing_ = 0, wordSpacing_ = 0;
  host::Rect extents_;
};

}  // namespace host
