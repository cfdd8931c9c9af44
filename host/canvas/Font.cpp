/*
 * Reads font files with FreeType, looks characters up through fallbacks and draws glyphs into one
 * texture that all fonts share. Decode builds a Face for FreeType and HarfBuzz over the same
 * bytes; Find maps a character to a font, glyph and advance; Draw answers a cached picture or has
 * the Face render one into the atlas. The atlas grows until its largest size, after which it is
 * emptied when full. Its age rises whenever it is emptied, which tells holders of pictures and
 * texture coordinates that these are stale.
 */
#include "host/canvas/Font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include <hb-ot.h>
#include <hb.h>

#include "host/base/Clock.h"
#include "host/base/Log.h"
#include "host/base/Strings.h"
#include "host/draw/BuiltIn.h"
#include "host/draw/Texture.h"

namespace host {

REGISTER(Font);

namespace {

FT_Library Library() {
  static FT_Library library = [] {
    FT_Library made = nullptr;
    FT_Init_FreeType(&made);
    return made;
  }();
  return library;
}

// Pictures stand on shelves, which are as high as the first one put there.
class GlyphAtlas {
 public:
  static constexpr int kMostSize = 4096;

  static GlyphAtlas& The() {
    // Kept until the process ends, so fonts that are destroyed late can still remove their
    // pictures from it.
    static GlyphAtlas* atlas = new GlyphAtlas;
    if (atlas->texture_.Assigned() && !atlas->texture_) {  // it went with the last window
      atlas->texture_ = nullptr;
      atlas->Empty();
    }
    return *atlas;
  }

  host::Texture* Texture() {
    if (!texture_) {
      if (!pictures.empty()) Empty();  // it went with its window
      texture_ = new host::Texture(size_, size_, TextureFormat::R8);
      texture_->Name("glyphs");
      texture_->WrapMode(Wrap::Clamp);
      EndWithWindow(texture_);
    }
    return texture_;
  }
  int Age() const { return age_; }

  // In which glyphs are drawn, of the size that is asked for.
  int DrawnSize(int pixelSize) const { return std::max(pixelSize / coarseness_, 1); }
  void Refine() {
    if (coarseness_ == 1 || Clock::RealTime() < finerAt_) return;
    coarseness_ = 1;
    // From here on it holds the time of the refinement, by which KeepAll tells whether full size
    // failed again at once.
    finerAt_ = Clock::RealTime();
    Empty();
  }

  std::unordered_map<uint64_t, Font::Picture> pictures;

  // For what fits the whole texture. What is there goes when there is no other room left.
  std::pair<int, int> Room(int width, int height) {
    // Each round either finds a place or makes room by emptying everything. It ends only because
    // FitsAtlas has turned away what is larger than the largest texture.
    for (;;) {
      for (Shelf& shelf : shelves_) {
        // A shelf also refuses what is much lower than itself, to waste little height: one of 40
        // takes pictures from 30 to 40 high.
        if (height > shelf.height || height * 4 < shelf.height * 3 || shelf.used + width > size_) continue;
        shelf.used += width;
        return {shelf.used - width, shelf.y};
      }
      int top = shelves_.empty() ? 0 : shelves_.back().y + shelves_.back().height;
      if (top + height <= size_ && width <= size_) {
        shelves_.push_back({top, height, width});
        return {0, top};
      }
      if (size_ < kMostSize) {
        // Growing from 1024 over 2048 to 4096 starts with an empty texture. Nothing is carried
        // over; the glyphs are drawn again when they are next asked for.
        size_ *= 2;
        Destroy(texture_);
        texture_ = nullptr;
      } else {
        KeepAll();
      }
      Empty();
    }
  }

 private:
  struct Shelf {
    int y, height, used;
  };

  // A full texture that is full again at once has no room for all that shows, and would be drawn anew in each frame. The last
  // frame doesn't count: it may have taken long because of just that.
  void KeepAll() {
    constexpr double kSoon = 1, kShort = 10, kLong = 160;  // seconds
    const double now = Clock::RealTime(), before = now - Clock::RealDeltaTime();
    // Filled at 5.0 and again at 5.6 with a last frame of 0.1 seconds: 5.5 is before 6.0, so the
    // glyphs get coarser. Had more time passed, just the new time would be kept.
    if (before >= std::exchange(filledAt_, now) + kSoon) return;
    if (coarseness_ == 1) {
      // If full size failed within a second of the last refinement, the next attempt waits twice
      // as long: 10, 20, 40 and so on up to 160 seconds. Otherwise the wait starts at 10 again.
      wait_ = before < finerAt_ + kSoon ? std::min(wait_ * 2, kLong) : kShort;
      finerAt_ = now + wait_;
    }
    coarseness_ *= 2;
  }

  void Empty() {
    pictures.clear();
    shelves_.clear();
    ++age_;
  }

  Ref<host::Texture> texture_;
  std::vector<Shelf> shelves_;
  int size_ = 1024, age_ = 0, coarseness_ = 1;
  // Times far in the past, so the first filling doesn't count as a repeated one.
  double filledAt_ = -1e9, finerAt_ = -1e9, wait_ = 0;
};

// In a broken font one glyph may be as large as a house, and its pixels would fill the memory.
bool FitsAtlas(const FT_Outline& outline) {
  FT_BBox box;
  // The control box encloses the outline and is cheap to get, so the size is known before any
  // pixels are allocated.
  FT_Outline_Get_CBox(&outline, &box);
  constexpr FT_Pos most = (GlyphAtlas::kMostSize - 4) * 64;  // but for the edges, in parts of a pixel
  return box.xMax - box.xMin <= most && box.yMax - box.yMin <= most;
}

uint32_t lastNumber = 0;

}  // namespace

// FreeType and HarfBuzz both read from data without copying it, so it must neither change nor move
// while they exist. The destructor's body runs before the members go, which releases them first.
struct Font::Face {
  std::string data;
  FT_Face face = nullptr;
  hb_font_t* shaper = nullptr;
  int pixelSize = 0;

  ~Face() {
    hb_font_destroy(shaper);
    FT_Done_Face(face);
  }

  // Empty where the glyph shows nothing or can't be read.
  Picture Draw(uint32_t glyph, int size, bool bold) {
    // The size is a state of the face, so it is set again only when it differs from the last one.
    if (pixelSize != size) FT_Set_Pixel_Sizes(face, 0, FT_UInt(size));
    pixelSize = size;
    if (FT_Load_Glyph(face, glyph, FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT)) return {};
    if (face->glyph->format != FT_GLYPH_FORMAT_OUTLINE) return {};
    FT_Outline& outline = face->glyph->outline;
    // Thickens by a 24th of the size, in 64ths of a pixel: at 24 pixels that is 64, one whole
    // pixel. It has to come before the size check, as it enlarges the outline.
    if (bold) FT_Outline_Embolden(&outline, size * 64 / 24);
    if (!FitsAtlas(outline) || FT_Render_Glyph(face->glyph, FT_RENDER_MODE_NORMAL)) return {};
    const FT_Bitmap& bitmap = face->glyph->bitmap;
    if (!bitmap.width || !bitmap.rows) return {};

    // With an empty edge, so that neighbours don't show where it is drawn between pixels.
    const int width = int(bitmap.width) + 2, height = int(bitmap.rows) + 2;
    static std::vector<uint8_t> rows;
    rows.assign(size_t(width) * size_t(height), 0);
    // FreeType's first row is the top one. With three rows the height is 5, so our row 1 takes its
    // row 2 and our row 3 its row 0.
    for (int row = 1; row < height - 1; ++row)  // ours begin below
      std::memcpy(&rows[size_t(row) * size_t(width) + 1], bitmap.buffer + (height - 2 - row) * bitmap.pitch, bitmap.width);
    GlyphAtlas& atlas = GlyphAtlas::The();
    const auto [x, y] = atlas.Room(width, height);
    atlas.Texture()->SetBytes(x, y, width, height, rows);
    // Read after Room, which may have enlarged the texture.
    const float side = float(atlas.Texture()->Width());
    // The position includes the empty edge. With a top of 10 and 12 rows the glyph's bottom is at
    // -2; the height is 14 and y becomes 10 - 14 + 1 = -3.
    return {int16_t(face->glyph->bitmap_left - 1),
            int16_t(face->glyph->bitmap_top - height + 1),
            int16_t(width),
            int16_t(height),
            float(x) / side,
            float(y) / side,
            float(x + width) / side,
            float(y + height) / side};
  }
};
struct Font::Page {
  Glyph glyphs[256];
  bool known[256] = {};
};

Font::Font() : number_(++lastNumber) {}
Font::~Font() = default;

Font* Font::Decode(std::string data, std::string_view name, int index) {
  auto face = std::make_unique<Face>();
  face->data = std::move(data);
  // Fonts without outlines are refused, since Draw renders outlines only, and a zero em would be
  // divided by below.
  if (FT_New_Memory_Face(Library(), BytesOf(face->data).data(), FT_Long(face->data.size()), index, &face->face) ||
      !FT_IS_SCALABLE(face->face) || !face->face->units_per_EM) {
    Console::Write(LogType::Error, "Font \"" + std::string(name) + "\" can't be read");
    return nullptr;
  }
  hb_blob_t* blob = hb_blob_create(face->data.data(), unsigned(face->data.size()), HB_MEMORY_MODE_READONLY, nullptr, nullptr);
  hb_face_t* shape = hb_face_create(blob, unsigned(index));
  face->shaper = hb_font_create(shape);
  // This gives up our own references. The shaper holds the face, and the face the blob.
  hb_face_destroy(shape);
  hb_blob_destroy(blob);

  auto* font = new Font;
  font->Name(name);
  // Measures are kept as parts of an em: an ascender of 800 in 1000 units is 0.8.
  float em = float(font->unitsPerEm_ = face->face->units_per_EM);
  font->ascent_ = face->face->ascender / em;
  // The descender is negative below the baseline. With a height of 1000, 950 above and -250 below,
  // the line takes 1200 units.
  font->lineHeight_ = std::max<float>(face->face->height, face->face->ascender - face->face->descender) / em;
  font->face_ = std::move(face);
  return font;
}

Font* Font::Load(const std::string& path, int index) {
  std::ifstream file(path, std::ios::binary);
  // A file that can't be opened gives empty data, which Decode reports and answers with null.
  std::string data{std::istreambuf_iterator<char>(file), {}};
  return Decode(std::move(data), std::filesystem::path(path).filename().string(), index);
}

void Font::OnDestroyed() {
  // The number stands in the top bits of each key. The room on the shelves stays taken until the
  // atlas is next emptied.
  std::erase_if(GlyphAtlas::The().pictures, [this](auto& entry) { return entry.first >> 40 == number_; });
}

std::span<const uint8_t> Font::Data() const { return face_ ? BytesOf(face_->data) : std::span<const uint8_t>(); }

std::vector<Ref<Font>>& Font::CommonFallbacks() {
  static auto* fonts = new std::vector<Ref<Font>>;
  return *fonts;
}

const Font::Glyph& Font::Find(char32_t character) {
  // Characters are kept in pages of 256, made at first use: U+4E2D is place 45 on page 78.
  size_t page = character >> 8, place = character & 255;
  if (page >= pages_.size()) pages_.resize(page + 1);
  if (!pages_[page]) pages_[page] = std::make_unique<Page>();
  Glyph& glyph = pages_[page]->glyphs[place];
  // A fallback may come later, or go.
  if (pages_[page]->known[place] && glyph.font->Alive()) return glyph;
  auto look = [&](Font* font) {
    uint32_t index = font && font->face_ ? FT_Get_Char_Index(font->face_->face, character) : 0;
    // This font's own result is stored even when it has no such glyph, so glyph 0 remains as the
    // answer if no fallback knows the character.
    if (!index && font != this) return false;
    glyph = {font, index, float(hb_font_get_glyph_h_advance(font->face_->shaper, index)) / float(font->unitsPerEm_)};
    return index != 0;
  };
  bool found = look(this);
  for (auto* fonts : {&fallbacks_, &CommonFallbacks()})
    for (size_t i = 0; i < fonts->size() && !found; ++i) found = look((*fonts)[i].get());
  // A character that wasn't found is looked up again next time, because a fallback that has it may
  // be added later.
  pages_[page]->known[place] = found;
  return glyph;
}

const Font::Picture& Font::Draw(uint32_t glyph, int pixelSize, bool bold) {
  GlyphAtlas& atlas = GlyphAtlas::The();
  pixelSize = std::clamp(pixelSize, 1, 1000);
  // The lowest bit is bold, then 15 bits of size, 24 of glyph and the font's number. The clamp to
  // 1000 keeps the size within its bits.
  uint64_t key = uint64_t(number_) << 40 | uint64_t(glyph) << 16 | uint64_t(pixelSize) << 1 | uint64_t(bold);
  if (auto found = atlas.pictures.find(key); found != atlas.pictures.end()) return found->second;

  const int drawn = atlas.DrawnSize(pixelSize);
  Picture picture = face_->Draw(glyph, drawn, bold);
  // Only the measures are scaled; the texture coordinates keep pointing at the smaller picture.
  // Drawn at 10 for 40, a width of 7 becomes 28.
  if (drawn < pixelSize)
    for (int16_t* length : {&picture.x, &picture.y, &picture.width, &picture.height})
      *length = int16_t(*length * pixelSize / drawn);
  // Stored after drawing, which may have emptied the map. Empty pictures are kept too, so a space
  // isn't rendered again. The reference is valid until the atlas is emptied or the font destroyed.
  return atlas.pictures[key] = picture;
}

Texture* Font::Atlas() { return GlyphAtlas::The().Texture(); }
int Font::AtlasAge() { return GlyphAtlas::The().Age(); }
void Font::RefineAtlas() { GlyphAtlas::The().Refine(); }
hb_font_t* Font::Shaper() const { return face_ ? face_->shaper : nullptr; }

}  // namespace host
