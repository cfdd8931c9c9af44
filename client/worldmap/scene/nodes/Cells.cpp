/*
 * Builds the tree of cells for a map, gives nodes their owning cell as a shared component and
 * works out which cells the view reaches. Cover comes first: it sets the smallest cell size, from
 * which the keys are derived, and the root that both systems start from. Owners are found from the
 * bottom up, through a key and then the parents; visible cells from the root down, and again only
 * when the view or the tree has changed enough.
 */
#include "worldmap/scene/nodes/Cells.h"

#include "engine/core/D.h"
#include "host/base/Numbers.h"
#include "worldmap/scene/Scene.h"
#include "worldmap/scene/nodes/CViewport.h"
#include "worldmap/scene/nodes/NodeWorldySystem.h"

namespace Velkin::BigSceneFx {
namespace {

using host::entities::QueryDesc;
using host::entities::SortKey;

// The casts keep a negative y from spilling its sign into the half that holds x: (1, -1) becomes
// 0x1ffffffff.
int64_t Packed(Int2 key) { return int64_t(uint64_t(uint32_t(key.x)) << 32 | uint32_t(key.y)); }

std::string Describe(const CCell& cell) {
  return Format("cellPos=({0}, {1}), center=({2}, {3}, {4}), depth={5}", cell.Pos.x, cell.Pos.y, cell.Center.x, cell.Center.y,
                cell.Center.z, cell.Depth);
}

}  // namespace

REGISTER_SYSTEM(SCellCulling, .world = kNodeWorld, .after = {"SViewportRefresh"});
REGISTER_SYSTEM(SCellMaintain, .world = kNodeWorld, .after = {"SMoving"});

Entity SCellMaintain::RootCellEntity;
Int2 SCellMaintain::RootCellPos{0};
float SCellMaintain::_minCellSize = 1;

// Adding 10'000 per level keeps the keys of different depths apart while a map has fewer smallest
// cells than that along an axis. With smallest cells of 25, x 130 gives 5 at depth 0 and 20005 at
// depth 2.
Int2 SCellMaintain::GetCellPos(const Vec3& position, int depth) {
  auto along = [&](float value) { return host::Truncate(double(std::floor(value / _minCellSize)) + 10'000 * depth); };
  return {along(position.x), along(position.z)};
}

void SCellMaintain::OnCreate() {
  auto nodes = QueryDesc().All<CPos, CObjInfo, CCullingInfo>().None<CForceInvisible, CForceVisible>();
  _missingOwnerCellQuery = WakeFor(QueryDesc(nodes).None<SCDOwnerCell>());
  _updateOwnerCellQuery = WakeFor(QueryDesc(nodes).All<SCDOwnerCell, CStatic, CPosChanged>());
}

void SCellMaintain::Cover(const Scene& scene) {
  // A world of 1000 with tiles of 100, 8 of them counted per axis, leaves (10 - 8) / 2 = 1 tile of
  // border: the square runs from 100 to 900 and its smallest cells measure 800 / 32 = 25.
  int borderTiles = (scene.ValidWorldSize() / scene.TileSize() - scene.TileCountInAxis()) / 2;
  auto corner = float(scene.TileSize() * borderTiles), side = float(scene.TileCountInAxis() * scene.TileSize());
  host::Rect square{corner, corner, side, side};
  if (std::exchange(square_, square) == square) return;
  Entities().DestroyEntity(GetEntityQuery(QueryDesc().All<CCell>()));
  _cellEntityMap.clear();
  _minCellSize = side / (1 << MaxDepth);
  RootCellEntity = CreateCells(square, MaxDepth, {}, scene.TerrainFlat());
  RootCellPos = Entities().Read<CCell>(RootCellEntity).Pos;
}

Entity SCellMaintain::CreateCells(const host::Rect& rect, int depth, Entity parent, float y) {
  auto& entities = Entities();
  Vec3 center{rect.Center().x, y, rect.Center().y};
  CCell cell = CCell::Create(GetCellPos(center, depth), center, std::sqrt(2 * rect.width * rect.width) * 0.5f, parent, depth);
  Entity entity = entities.CreateEntity(entities.CreateArchetype<CCell, CBufferChildEntity>());
  entities.SetComponentData(entity, cell);
  if (parent) entities.AppendToBuffer(parent, CBufferChildEntity{entity});
  // emplace keeps the cell that came first under a key; a later one is reported and can't be
  // looked up.
  if (auto [known, added] = _cellEntityMap.emplace(Packed(cell.Pos), entity); !added)
    VlkGame::D::Error("[SCell.CreateCells] cellPos Exisit! {0};existCell: {1}", Describe(cell),
                      Describe(entities.Read<CCell>(known->second)));

  // A child's radius is half its parent's and its centre lies just as far from the parent's: 35.35
  // + 35.35 = 70.7 for a side of 100. Rounding could fail an exact test, hence the tolerance.
  float half = rect.width / 2;
  for (int i = 0; depth > 0 && i < 4; ++i) {
    const CCell& child = entities.Read<CCell>(
        CreateCells({rect.x + half * float(i % 2), rect.y + half * float(i / 2), half, half}, depth - 1, entity, y));
    // The two circles touch from inside.
    if (!CircleRange::Create(center, cell.Radius).ContainsWithError(CircleRange::Create(child.Center, child.Radius), half * 0.001f))
      VlkGame::D::Error("[SCell.CreateCells] Code Error!");
  }
  return entity;
}

// None outside the map.
const CCell* SCellMaintain::FindOwner(const Vec3& position, float radius) const {
  auto smallest = _cellEntityMap.find(Packed(GetCellPos(position, 0)));
  if (smallest == _cellEntityMap.end()) return nullptr;
  const CCell* cell = Entities().Find<CCell>(smallest->second);
  if (cell->Depth != 0) return nullptr;  // so far outside that its key is that of a larger cell
  // Climbs until a circle holds the node's. The root ends the climb and is taken even if the node
  // sticks out of it.
  while (cell && cell->Depth != MaxDepth &&
         !CircleRange::Create(cell->Center, cell->Radius).Contains(CircleRange::Create(position, radius)))
    cell = Entities().Find<CCell>(cell->Parent);
  return cell;
}

void SCellMaintain::OnUpdate() {
  auto& commands = NodeWorldySystem::Inst().CreateCommandBuffer();
  _missingOwnerCellQuery.ParallelForEachChunk([&](host::entities::Chunk& chunk, int index) {
    const CPos* positions = chunk.Read<CPos>();
    const CCullingInfo* circles = chunk.Read<CCullingInfo>();
    auto writer = commands.Writer(index);
    for (int i = 0; i < chunk.Count(); ++i) {
      // What isn't static goes to the root without a search. A static node outside the map gets
      // nothing, so it still matches the query and is tried again.
      if (!chunk.Has<CStatic>()) writer.AddSharedComponentData(chunk.Entities()[i], SCDOwnerCell{RootCellPos});
      else if (auto* owner = FindOwner(positions[i].Value, circles[i].EnterRadius))
        writer.AddSharedComponentData(chunk.Entities()[i], SCDOwnerCell{owner->Pos});
    }
  });
  _updateOwnerCellQuery.ParallelForEach([&](Entity node, SortKey key, const CPos& position, const CCullingInfo& circle) {
    auto writer = moved_.Writer(key);
    // Removed in either case, so a node that was moved off the map keeps its last cell.
    writer.RemoveComponent<CPosChanged>(node);
    if (auto* owner = FindOwner(position.Value, circle.EnterRadius)) writer.SetSharedComponentData(node, SCDOwnerCell{owner->Pos});
  });
  // Not with the next frame: a node that is moved again meanwhile would keep the cell in between.
  moved_.Playback(Entities());
}

int SCellCulling::VisibleMinCellCount = 0;
IdMap<bool> SCellCulling::VisibleCellSet;

bool SCellCulling::IsVisible(Int2 key) { return VisibleCellSet.contains(Packed(key)); }

void SCellCulling::OnUpdate() {
  constexpr float kSlack = 2;
  const CViewport& view = Entities().GetSingleton<CViewport>();
  if (!view.Enable) return;
  CircleRange range = CircleRange::Create(view.ViewCenter, view.ViewRadius);
  bool sameTree = std::exchange(root_, SCellMaintain::RootCellEntity) == SCellMaintain::RootCellEntity;
  // Keeps the cells while the old circle still holds the view, give or take the slack. The radius
  // test is for zooming in, where the old circle would go on holding the view: from 100 to 98 is 2
  // less and counts as a change.
  if (sameTree && _lastRange.radius - range.radius < kSlack && _lastRange.ContainsWithError(range, kSlack)) return;

  _lastRange = range;
  ++CurrentDataVersion;
  CurrentVisibleCells.clear();
  VisibleCellSet.clear();
  VisibleMinCellCount = 0;
  SCellMaintain::EachCellInReach(Entities(), view.ViewCenter, view.ViewRadius, [&](const CCell& cell) {
    CurrentVisibleCells.push_back(cell.Pos);
    VisibleCellSet.emplace(Packed(cell.Pos), true);
    VisibleMinCellCount += cell.Depth == 0;
  });
}

}  // namespace Velkin::BigSceneFx
