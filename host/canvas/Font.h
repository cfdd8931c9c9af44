#pragma once
#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "host/objects/Object.h"

struct hb_font_t;

namespace host {

class Texture;

// A typeface from a file. Characters that it lacks come from its fallbacks, then from those of all fonts.
class Font : public Object {
  DESCRIBE(Font, Object)

 public:
  Font();
  ~Font() override;
  // TrueType or OpenType. None where the data is broken, with one error in the log that names it.
  static Font* Decode(std::string data, std::string_view name, int face = 0);
  static Font* Load(const std::string& path, int face = 0);

  std::vector<Ref<Font>>& Fallbacks() { return fallbacks_; }
  static std::vector<Ref<Font>>& CommonFallbacks();

  // All in parts of the font size.
  float Ascent() const { return ascent_; }
  float LineHeight() const { return lineHeight_; }

  // What shows a character: in this font or in a fallback. `glyph` is 0 where none has it.
  struct Glyph {
    Font* font = nullptr;
    uint32_t glyph = 0;
    float advance = 0;
  };
  const Glyph& Find(char32_t character);

  // A glyph's picture in the texture that all fonts share. Sizes and offsets in pixels, from the pen on the baseline to
  // the lower left corner.
  struct Picture {
    int16_t x = 0, y = 0, width = 0, height = 0;
    float uMin = 0, vMin = 0, uMax = 0, vMax = 0;
  };
  const Picture& Draw(uint32_t glyph, int pixelSize, bool bold);
  static host::Texture* Atlas();
  // Grows by one when the atlas was full and began anew: pictures drawn before are gone.
  static int AtlasAge();
  // Before texts are drawn: for a while, glyphs are drawn coarser where there were too many.
  static void RefineAtlas();

  std::span<const uint8_t> Data() const;  // of its file
  hb_font_t* Shaper() const;              // in font units; see UnitsPerEm
  int UnitsPerEm() const { return unitsPerEm_; }

 protected:
  void OnDestroyed() override;

 private:
  struct Face;
  std::unique_ptr<Face> face_;
  std::vector<Ref<Font>> fallbacks_;
  struct Page;
  std::vector<std::unique_ptr<Page>> pages_;  // of 256 characters
  float ascent_ = 0.8f, lineHeight_ = 1.2f;
  int unitsPerEm_ = 1000;
  uint32_t number_;
};

}  // namespace host
