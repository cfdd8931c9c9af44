/*
 * Builds the meshes that show sprites and whole textures. For a sprite, OnPopulateMesh picks one
 * quad, a grid of cells for borders and tiles, or the swept part of a fill; without one the base
 * class draws the plain colour. DrawnRect places the quad and the fill, while the grid works out
 * its own rectangle and gets its columns and rows from Cut.
 */
#include "host/canvas/Image.h"

#include "host/canvas/RectTransform.h"
#include "host/draw/Sprite.h"
#include "host/draw/Texture.h"

namespace host {

REGISTER(Image);
REGISTER(RawImage);

namespace {

constexpr float kReferencePixelsPerUnit = 100;
constexpr size_t kMostTiles = 10000;

// A column or row of cells: where it lies, and which part of the texture it shows.
struct Span {
  float from, to, uvFrom, uvTo;
  bool inner;
};

// The border's two ends and what is between them, once or as often as `tile` says.
void Cut(std::vector<Span>& spans, float from, float to, float low, float high, Vec4 uv, float tile) {
  spans.clear();
  // Where there is no room for both ends they shrink alike.
  if (float ends = low + high, room = to - from; ends > room && ends > 0) {
    // Ends of 20 and 40 in a room of 30 become 10 and 20, and nothing is left between them.
    low *= room / ends;
    high *= room / ends;
  }
  float start = from + low, end = to - high;
  if (low > 0) spans.push_back({from, start, uv[0], uv[1], false});
  if (tile > 0) {
    // Bounds the loop: a room of 50000 with tiles of 1 gets tiles of 5.
    tile = std::max(tile, (end - start) / float(kMostTiles));
    for (float at = start; at < end - 1e-3f; at += tile) {
      // The last tile is cut, and its piece of the texture with it: a room of 25 with tiles of 10
      // gives 10, 10 and 5.
      float part = std::min(1.0f, (end - at) / tile);
      spans.push_back({at, at + tile * part, uv[1], glm::mix(uv[1], uv[2], part), true});
    }
  } else if (end > start) {
    spans.push_back({start, end, uv[1], uv[2], true});
  }
  if (high > 0) spans.push_back({end, to, uv[2], uv[3], false});
}

}  // namespace

void Image::Change(Ref<host::Sprite>& which, host::Sprite* sprite) {
  if (sprite == which.get()) return;
  // Compares what is drawn, not the field: a new sprite beneath an override changes neither size
  // nor texture, so layout and material stay as they are.
  host::Sprite* before = Drawn();
  which = sprite;
  host::Sprite* now = Drawn();
  if (!now || !before || !(now->Rect() == before->Rect())) SetLayoutDirty();
  if (!now || !before || now->Texture() != before->Texture()) SetMaterialDirty();
  SetVerticesDirty();
}

void Image::FillMethod(host::FillMethod method) {
  if (method == fillMethod_) return;
  fillMethod_ = method;
  // The same number means another side or corner from method to method, so the old one can't be
  // kept.
  fillOrigin_ = 0;
  SetVerticesDirty();
}

Texture* Image::MainTexture() const { return Drawn() ? Drawn()->Texture() : nullptr; }
float Image::PixelsPerUnit() const { return Drawn() ? Drawn()->PixelsPerUnit() / kReferencePixelsPerUnit : 1; }

void Image::SetNativeSize() {
  if (!Drawn()) return;
  rectTransform()->AnchorMax(rectTransform()->AnchorMin());
  rectTransform()->SizeDelta(Vec2(Drawn()->Rect().width, Drawn()->Rect().height) / PixelsPerUnit());
}

Vec2 Image::PreferredSize() const {
  if (!Drawn()) return Vec2(0);
  Vec2 size(Drawn()->Rect().width, Drawn()->Rect().height);
  const Vec4& border = Drawn()->Border();
  if (type_ == ImageType::Sliced || type_ == ImageType::Tiled) size = {border.x + border.z, border.y + border.w};
  return size / PixelsPerUnit();
}

host::Rect Image::DrawnRect() const {
  Vec2 size = rectTransform()->Size(), whole(Drawn()->Rect().width, Drawn()->Rect().height);
  if (size.x <= 0 || size.y <= 0 || whole.x <= 0 || whole.y <= 0) return rectTransform()->Rect();
  if (preserveAspect_) {
    // Width first, then height from it: a sprite of 200 by 100 becomes 100 by 50 in a square of
    // 100, and 40 by 20 in a rectangle of 100 by 20.
    size.x = std::min(size.x, size.y * whole.x / whole.y);
    size.y = size.x * whole.y / whole.x;
  }
  Vec4 padding = Drawn()->Padding() * Vec4(size / whole, size / whole);
  // Measured from the pivot, so a picture made smaller by its aspect shrinks towards it: a pivot
  // of 0.5 centres it.
  Vec2 low = Vec2(padding) - size * rectTransform()->Pivot();
  return {low.x, low.y, size.x - padding.x - padding.z, size.y - padding.y - padding.w};
}

void Image::OnPopulateMesh(UIMesh& mesh) {
  if (!Drawn()) return Graphic::OnPopulateMesh(mesh);
  if (type_ == ImageType::Filled) FillPart(mesh);
  else if (type_ == ImageType::Simple || (type_ == ImageType::Sliced && Drawn()->Border() == Vec4(0))) {
    host::Rect rect = DrawnRect();
    Vec4 uv = Drawn()->OuterUv();
    mesh.AddQuad({rect.x, rect.y}, {rect.xMax(), rect.yMax()}, ToColor32(Color()), {uv.x, uv.y}, {uv.z, uv.w});
  } else {
    FillCells(mesh);
  }
}

void Image::FillCells(UIMesh& mesh) const {
  static std::vector<Span> columns, rows;
  const host::Rect& all = rectTransform()->Rect();
  Vec4 padding = Drawn()->Padding() / PixelsPerUnit();
  host::Rect rect{all.x + padding.x, all.y + padding.y, all.width - padding.x - padding.z, all.height - padding.y - padding.w};
  Vec4 border = glm::max(Drawn()->Border() / PixelsPerUnit() - padding, Vec4(0)), outer = Drawn()->OuterUv(),
       inner = Drawn()->InnerUv();
  // Zero tells Cut to stretch. A tile is the sprite without border and padding: 100 wide with
  // borders of 20 on both sides repeats 60.
  Vec2 tile(0);
  if (type_ == ImageType::Tiled)
    tile = Vec2(Drawn()->Rect().width, Drawn()->Rect().height) / PixelsPerUnit() - Vec2(border + padding) -
           Vec2(border.z + padding.z, border.w + padding.w);
  Cut(columns, rect.x, rect.xMax(), border.x, border.z, {outer.x, inner.x, inner.z, outer.z}, tile.x);
  Cut(rows, rect.y, rect.yMax(), border.y, border.w, {outer.y, inner.y, inner.w, outer.w}, tile.y);
  // Cut bounds one axis only: 200 columns by 200 rows would be 40000 cells. Stretched instead, the
  // grid has nine at most.
  if (columns.size() * rows.size() > kMostTiles) {
    Cut(columns, rect.x, rect.xMax(), border.x, border.z, {outer.x, inner.x, inner.z, outer.z}, 0);
    Cut(rows, rect.y, rect.yMax(), border.y, border.w, {outer.y, inner.y, inner.w, outer.w}, 0);
  }
  Color32 color = ToColor32(Color());
  mesh.vertices.reserve(4 * columns.size() * rows.size());
  mesh.triangles.reserve(6 * columns.size() * rows.size());
  for (const Span& row : rows)
    for (const Span& column : columns)
      if (fillCenter_ || !row.inner || !column.inner)
        mesh.AddQuad({column.from, row.from}, {column.to, row.to}, color, {column.uvFrom, row.uvFrom}, {column.uvTo, row.uvTo});
}

void Image::FillPart(UIMesh& mesh) const {
  if (fillAmount_ < 0.001f) return;
  host::Rect rect = DrawnRect();
  Vec4 uv = Drawn()->OuterUv();
  Color32 color = ToColor32(Color());
  // From places in the unit square.
  auto corner = [&](Vec2 at) {
    return UIVertex{{rect.x + rect.width * at.x, rect.y + rect.height * at.y, 0},
                    color,
                    {glm::mix(uv.x, uv.z, at.x), glm::mix(uv.y, uv.w, at.y)}};
  };
  auto quad = [&](Vec2 a, Vec2 b, Vec2 c, Vec2 d) { mesh.AddQuad(std::array{corner(a), corner(b), corner(c), corner(d)}); };
  if (fillMethod_ <= host::FillMethod::Vertical || fillAmount_ >= 1) {
    Vec2 min(0), max(1);
    int axis = fillMethod_ == host::FillMethod::Vertical;
    // An amount of 0.3 covers 0 to 0.3 from origin 0, and 0.7 to 1 from the other end.
    if (fillOrigin_ == 0 || fillAmount_ >= 1) max[axis] = fillAmount_;
    else min[axis] = 1 - fillAmount_;
    if (fillAmount_ >= 1) max = Vec2(1);
    return quad(min, {min.x, max.y}, max, {max.x, min.y});
  }

  // A hand turns about a point and sweeps quarters, clockwise from the left of a point at the bottom. Each quarter is
  // the quad from the point over the place where the hand comes in and the far corner to where it leaves.
  struct Quarter {
    Vec2 in, far, out;
  };
  static const Quarter kQuarters[3][4] = {{{{0, 1}, {1, 1}, {1, 0}}},
                                          {{{0, 0}, {0, 1}, {0.5f, 1}}, {{0.5f, 1}, {1, 1}, {1, 0}}},
                                          {{{0.5f, 0}, {0, 0}, {0, 0.5f}},
                                           {{0, 0.5f}, {0, 1}, {0.5f, 1}},
                                           {{0.5f, 1}, {1, 1}, {1, 0.5f}},
                                           {{1, 0.5f}, {1, 0}, {0.5f, 0}}}};
  int kind = int(fillMethod_) - int(host::FillMethod::Radial90), count = 1 << kind;
  Vec2 center = kind == 0 ? Vec2(0) : kind == 1 ? Vec2(0.5f, 0) : Vec2(0.5f);
  // The other origins are the same turned; a circle's are named the other way round.
  int turns = kind == 2 ? (4 - fillOrigin_ % 4) % 4 : fillOrigin_ % 4;
  auto turned = [&](Vec2 at) {
    // A quarter turn clockwise: the lower left corner goes to the upper left, the middle of the
    // bottom to the middle of the left.
    for (int i = 0; i < turns; ++i) at = {at.y, 1 - at.x};
    return at;
  };
  for (int i = 0; i < count; ++i) {
    // How much of this quarter is swept: 0.6 of a circle is 2.4 quarters, so the parts are 1, 1
    // and 0.4, and the loop ends at the fourth.
    float part = std::clamp(fillAmount_ * float(count) - float(i), 0.0f, 1.0f);
    if (part <= 0) break;
    // Counterclockwise takes the quarters from the last to the first, each entered where it would
    // otherwise be left.
    Quarter quarter = kQuarters[kind][fillClockwise_ ? i : count - 1 - i];
    if (!fillClockwise_) std::swap(quarter.in, quarter.out);
    float angle = part * glm::half_pi<float>();
    // Up to 45 degrees the hand meets the edge from `in` to `far`, then the one from `far` to
    // `out`. A part of 1/3 is 30 degrees and lies 0.58 along the first; 2/3 is 60 degrees and lies
    // 0.42 along the second.
    Vec2 tip = part >= 1     ? quarter.out
               : part > 0.5f ? glm::mix(quarter.far, quarter.out, 1 - 1 / std::tan(angle))
                             : glm::mix(quarter.in, quarter.far, std::tan(angle));
    // Until the hand has passed the far corner, two corners of the quad coincide and it is a
    // triangle.
    Vec2 far = part > 0.5f ? quarter.far : tip;
    quad(turned(center), turned(quarter.in), turned(far), turned(tip));
  }
}

void Image::Fields(FieldList& f) {
  Graphic::Fields(f);
  f("sprite", sprite_);
  f("type", type_);
  f("preserveAspect", preserveAspect_);
  f("fillCenter", fillCenter_);
  f("fillMethod", fillMethod_);
  f("fillOrigin", fillOrigin_);
  f("fillClockwise", fillClockwise_);
  f("fillAmount", fillAmount_);
}

void RawImage::Texture(host::Texture* texture) {
  if (texture == texture_.get()) return;
  texture_ = texture;
  SetMaterialDirty();
  LayoutDirtied();
}
void RawImage::SetLayoutDirty() {
  Graphic::SetLayoutDirty();
  // Listeners hear of this even while the graphic is disabled, when the base call marks nothing.
  LayoutDirtied();
}
void RawImage::OnRectChanged() {
  Graphic::OnRectChanged();
  LayoutDirtied();
}
void RawImage::UvRect(const host::Rect& rect) {
  if (rect == uvRect_) return;
  uvRect_ = rect;
  SetVerticesDirty();
}
void RawImage::SetNativeSize() {
  if (!texture_) return;
  rectTransform()->AnchorMax(rectTransform()->AnchorMin());
  // A texture pixel is a canvas unit here, and only the shown part counts: 256 wide with a
  // `uvRect_` width of 0.5 gives 128.
  rectTransform()->SizeDelta({texture_->Width() * uvRect_.width, texture_->Height() * uvRect_.height});
}
void RawImage::OnPopulateMesh(UIMesh& mesh) {
  const host::Rect& rect = rectTransform()->Rect();
  mesh.AddQuad({rect.x, rect.y}, {rect.xMax(), rect.yMax()}, ToColor32(Color()), {uvRect_.x, uvRect_.y},
               {uvRect_.xMax(), uvRect_.yMax()});
}
void RawImage::Fields(FieldList& f) {
  Graphic::Fields(f);
  f("texture", texture_);
  f("uvRect", uvRect_);
}

}  // namespace host
