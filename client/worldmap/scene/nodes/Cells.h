#pragma once
// The map is covered by a fixed tree of square cells. A static node is owned by the smallest cell whose circle holds its own, any
// other by the root; the nodes of one cell lie together, so culling and searches pass over whole cells.
#include <vector>

#include "host/entities/System.h"
#include "worldmap/scene/geometry/Ranges.h"
#include "worldmap/scene/nodes/Components.h"
#include "worldmap/scene/pools/IdMap.h"

namespace Velkin::BigSceneFx {

class Scene;

// Gives nodes their cells: new ones from the next frame on, those that were moved at once.
class SCellMaintain : public host::entities::System {
 public:
  static constexpr int MaxDepth = 5;
  static Entity RootCellEntity;
  static Int2 RootCellPos;

  // The key of the cell of that depth whose centre is there; at depth 0, of the cell around it.
  static Int2 GetCellPos(const Vec3& position, int depth);
  // Builds the tree for this map, unless it is there. No node may have a cell then.
  void Cover(const Scene& scene);
  Entity CreateCells(const host::Rect& rect, int depth, Entity parent, float y);

  // Those whose circle meets this one, each before its children.
  template <class Visit>
  static void EachCellInReach(const host::entities::EntityManager& entities, const Vec3& center, float radius, const Visit& visit,
                              Entity from = RootCellEntity) {
    const CCell* cell = entities.Find<CCell>(from);
    if (!cell || !(GroundDistanceSqr(center, cell->Center) <= (radius + cell->Radius) * (radius + cell->Radius))) return;
    visit(*cell);
    if (cell->Depth == 0) return;
    for (const CBufferChildEntity& child : entities.FindBuffer<CBufferChildEntity>(from))
      EachCellInReach(entities, center, radius, visit, child.Child);
  }

 protected:
  void OnCreate() override;
  void OnUpdate() override;

 private:
  const CCell* FindOwner(const Vec3& position, float radius) const;

  static float _minCellSize;
  host::Rect square_;
  IdMap<Entity> _cellEntityMap;
  host::entities::Query _missingOwnerCellQuery, _updateOwnerCellQuery;
  host::entities::CommandBuffer moved_;
};

// Knows the cells that the view reaches. Small moves of the camera leave them as they are.
class SCellCulling : public host::entities::System {
 public:
  static int VisibleMinCellCount;
  static IdMap<bool> VisibleCellSet;
  static bool IsVisible(Int2 key);

  std::vector<Int2> CurrentVisibleCells;  // each before its children
  uint32_t CurrentDataVersion = 0;        // goes up whenever they were worked out anew

 protected:
  void OnUpdate() override;
  void OnDestroy() override { VisibleCellSet.clear(); }

 private:
  CircleRange _lastRange;
  Entity root_;
};

}  // namespace Velkin::BigSceneFx
