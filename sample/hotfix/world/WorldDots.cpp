/*
 * Draws the small map as a mesh of coloured quads, from the objects that WorldMod knows. Places
 * are taken relative to the player's home, scaled to the rectangle and held within its edges. The
 * objects are gone through three times, for ways, then castles and mines, then marches, because
 * what is added later lies on top. The home comes last and covers them all.
 */
#include "sample/hotfix/world/WorldDots.h"

#include "game/TimeMod.h"
#include "host/canvas/RectTransform.h"
#include "sample/hotfix/world/WorldMod.h"

using host::Color32;
using host::Vec2;

namespace SlgGame::Hotfix {
namespace {

void AddDot(host::UIMesh& mesh, Vec2 at, float size, Color32 color) {
  mesh.AddQuad(at - size / 2, at + size / 2, color, {0, 0}, {1, 1});
}

void AddLine(host::UIMesh& mesh, Vec2 from, Vec2 to, float width, Color32 color) {
  Vec2 way = to - from;
  float length = glm::length(way);
  // Too short to be seen, and a length of 0 would spoil the division below.
  if (length < 1) return;
  // The way turned by a quarter and cut to half the width: from (0, 0) to (10, 0) with width 2 it
  // is (0, 1), so the corners lie 1 to either side.
  Vec2 side = Vec2(-way.y, way.x) * (width / 2 / length);
  // All corners take the middle of the texture, so a line shows none of the picture's edges.
  auto corner = [&](Vec2 at) { return host::UIVertex{{at.x, at.y, 0}, color, {0.5f, 0.5f}}; };
  mesh.AddQuad(std::array{corner(from - side), corner(from + side), corner(to + side), corner(to - side)});
}

}  // namespace

REGISTER(WorldDots);

void WorldDots::Fields(host::FieldList& f) {
  Graphic::Fields(f);
  f("castles", castles_), f("mines", mines_), f("marches", marches_), f("home", home_), f("ways", ways_);
}

void WorldDots::OnPopulateMesh(host::UIMesh& mesh) {
  const WorldMod& world = WorldMod::Inst();
  host::Rect rect = rectTransform()->Rect();
  Vec2 middle = rect.Center();
  // The shorter side takes the whole view, so the map stays square and fits into a rectangle of
  // any shape.
  float scale = std::min(rect.width, rect.height) / WorldMod::ViewSize;
  // Read once, so that the line and the dot of a march start from the same place.
  int64_t now = TimeMod::Inst().GetServerTimeMS();
  auto at = [&](Vec2 place) {
    Vec2 half(WorldMod::ViewSize / 2 * scale);
    // What lies beyond the view is moved to its edge, not left out. With a view of 100 and a scale
    // of 2, half is 100, and an object 80 to the right is drawn at 100 instead of 160.
    return middle + glm::clamp((place - world.Home()) * scale, -half, half);
  };
  for (auto& [id, object] : world.Objects())
    if (object.kind == WorldObject::March) AddLine(mesh, at(object.PlaceAt(now)), at(object.target), 2, host::ToColor32(ways_));
  for (auto& [id, object] : world.Objects())
    if (object.kind != WorldObject::March)
      AddDot(mesh, at(object.place), object.kind == WorldObject::Castle ? 11 : 7,
             host::ToColor32(object.kind == WorldObject::Castle ? castles_ : mines_));
  for (auto& [id, object] : world.Objects())
    if (object.kind == WorldObject::March) AddDot(mesh, at(object.PlaceAt(now)), 10, host::ToColor32(marches_));
  AddDot(mesh, middle, 18, host::ToColor32(home_));
}

}  // namespace SlgGame::Hotfix
