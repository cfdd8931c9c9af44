#include "host/particles/SpriteMask.h"

#include "host/draw/DrawList.h"
#include "host/draw/Renderer.h"
#include "host/objects/Transform.h"

namespace host {

REGISTER(SpriteMask);

static std::vector<const SpriteMask*>& masks = *new std::vector<const SpriteMask*>;

std::span<const SpriteMask* const> SpriteMask::All() { return masks; }
void SpriteMask::OnEnable() { masks.push_back(this); }
void SpriteMask::OnDisable() { std::erase(masks, this); }

bool SpriteMask::CountsFor(const Renderer& renderer) const {
  return sprite &&
         (!isCustomRangeActive || (renderer.SortingOrder() > backSortingOrder && renderer.SortingOrder() <= frontSortingOrder));
}

void SpriteMask::Cut(std::span<SpriteVertex> quads) const {
  const Mat4& world = transform()->World();
  Rect window = sprite->Place();
  Vec3 origin(world[3]), x(world[0]), y(world[1]);
  x /= std::max(glm::dot(x, x), 1e-20f), y /= std::max(glm::dot(y, y), 1e-20f);
  for (size_t i = 0; i + 3 < quads.size(); i += 4) {
    Vec3 corner = quads[i].position, up = quads[i + 1].position - corner, right = quads[i + 3].position - corner;
    // The stretch of one side that lies inside, in parts of it.
    auto inside = [&](const Vec3& axis, const Vec3& side, float low, float high) {
      float start = glm::dot(corner - origin, axis), length = glm::dot(side, axis);
      return length > 0 ? glm::clamp((Vec2(low, high) - start) / length, 0.0f, 1.0f) : Vec2(0);
    };
    Vec2 across = inside(x, right, window.x, window.xMax()), along = inside(y, up, window.y, window.yMax());
    for (SpriteVertex& vertex : quads.subspan(i, 4)) {
      vertex.uv = {across[vertex.uv.x > 0], along[vertex.uv.y > 0]};
      vertex.position = corner + right * vertex.uv.x + up * vertex.uv.y;
    }
  }
}

void SpriteMask::Fields(FieldList& f) {
  f("sprite", sprite), f("customRange", isCustomRangeActive);
  f("frontSortingOrder", frontSortingOrder), f("backSortingOrder", backSortingOrder);
}

}  // namespace host
