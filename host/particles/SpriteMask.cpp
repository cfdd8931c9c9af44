/*
 * Keeps a list of the enabled masks and works out which rectangles they leave open for a renderer,
 * then crops squares to them. WindowsFor adds one mask after another and takes out what earlier
 * ones already cover, so that the pieces never overlap. Each piece is measured in the space of its
 * own mask, and Sheet brings world points there. Cut then shrinks the corners and texture
 * coordinates of each square together.
 */
#include "host/particles/SpriteMask.h"

#include "host/draw/DrawList.h"
#include "host/draw/Renderer.h"
#include "host/objects/Transform.h"

namespace host {

REGISTER(SpriteMask);

namespace {

// Never freed, so a mask that is disabled while the program ends still finds the list. The
// pointers aren't owned; OnDisable has to take them out.
std::vector<const SpriteMask*>& masks = *new std::vector<const SpriteMask*>;

// The x-y plane of a mask, which has no depth to invert.
struct Sheet {
  // Each axis is divided by its squared length, so a dot product gives the mask's own units: an
  // axis of length 2 becomes 0.5 long, and a point 3 along it is at 1.5. This needs axes at right
  // angles. A scale of zero gives 0 rather than a division by zero.
  Vec3 origin, x, y;
  explicit Sheet(const SpriteMask& mask) {
    const Mat4& world = mask.transform()->World();
    origin = world[3];
    x = world[0];
    y = world[1];
    x /= std::max(glm::dot(x, x), 1e-20f);
    y /= std::max(glm::dot(y, y), 1e-20f);
  }
  Vec2 Of(const Vec3& point) const { return {glm::dot(point - origin, x), glm::dot(point - origin, y)}; }
};

// Takes a rectangle out of the windows from `first` on; what lies around it stays, in up to four pieces each.
void TakeOut(std::vector<SpriteMask::Window>& windows, size_t first, Vec2 holeLow, Vec2 holeHigh) {
  // Going backwards lets pieces be added at the end without being visited; they lie outside the
  // hole already.
  for (size_t i = windows.size(); i-- > first;) {
    auto [mask, low, high] = windows[i];
    Vec2 from = glm::max(low, holeLow), to = glm::min(high, holeHigh);
    if (from.x >= to.x || from.y >= to.y) continue;
    windows.erase(windows.begin() + ptrdiff_t(i));
    // Left and right take the full height, below and above only the width between. A hole from 4
    // to 6 in a window from 0 to 10 leaves 0 to 4 and 6 to 10 at full height, and two pieces 2
    // wide and 4 high.
    const Vec2 around[][2] = {
        {low, {from.x, high.y}}, {{to.x, low.y}, high}, {{from.x, low.y}, {to.x, from.y}}, {{from.x, to.y}, {to.x, high.y}}};
    for (auto [a, b] : around)
      if (a.x < b.x && a.y < b.y) windows.push_back({mask, a, b});
  }
}

}  // namespace

void SpriteMask::OnEnable() { masks.push_back(this); }
void SpriteMask::OnDisable() { std::erase(masks, this); }

bool SpriteMask::CountsFor(const Renderer& renderer) const {
  return sprite &&
         (!isCustomRangeActive || (renderer.SortingOrder() > backSortingOrder && renderer.SortingOrder() <= frontSortingOrder));
}

std::span<const SpriteMask::Window> SpriteMask::WindowsFor(const Renderer& renderer) {
  static std::vector<Window> windows;
  windows.clear();
  for (const SpriteMask* mask : masks) {
    if (!mask->CountsFor(renderer)) continue;
    size_t first = windows.size();
    Rect place = mask->sprite->Place();
    windows.push_back({mask, {place.x, place.y}, {place.xMax(), place.yMax()}});
    Sheet sheet(*mask);
    // Only pieces of earlier masks make holes. Two opposite corners describe one as long as the
    // masks' axes run parallel; min and max put them in order when a mask is mirrored.
    for (size_t i = 0; i < first; ++i) {
      const Transform& other = *windows[i].mask->transform();
      Vec2 a = sheet.Of(other.TransformPoint({windows[i].low, 0})), b = sheet.Of(other.TransformPoint({windows[i].high, 0}));
      TakeOut(windows, first, glm::min(a, b), glm::max(a, b));
    }
  }
  return windows;
}

void SpriteMask::Window::Cut(std::span<SpriteVertex> quads) const {
  const Sheet sheet(*mask);
  for (size_t i = 0; i + 3 < quads.size(); i += 4) {
    Vec3 corner = quads[i].position, up = quads[i + 1].position - corner, right = quads[i + 3].position - corner;
    // The stretch of one side that lies inside, in parts of it.
    auto inside = [&](const Vec3& axis, const Vec3& side, float from, float to) {
      float start = glm::dot(corner - sheet.origin, axis), length = glm::dot(side, axis);
      // Shares of the side: with a window from -1 to 1, a corner at 0 and a side of 4, 0 to 0.25
      // remains. A square wholly outside gets two equal ends and shrinks to nothing.
      return length > 0 ? glm::clamp((Vec2(from, to) - start) / length, 0.0f, 1.0f) : Vec2(0);
    };
    Vec2 across = inside(sheet.x, right, low.x, high.x), along = inside(sheet.y, up, low.y, high.y);
    for (SpriteVertex& vertex : quads.subspan(i, 4)) {
      // The old coordinates must be 0 or 1, as they choose which end a corner moves to. The new
      // ones are set first because the position is computed from them.
      vertex.uv = {across[vertex.uv.x > 0], along[vertex.uv.y > 0]};
      vertex.position = corner + right * vertex.uv.x + up * vertex.uv.y;
    }
  }
}

void SpriteMask::Fields(FieldList& f) {
  f("sprite", sprite);
  f("customRange", isCustomRangeActive);
  f("frontSortingOrder", frontSortingOrder);
  f("backSortingOrder", backSortingOrder);
}

}  // namespace host
