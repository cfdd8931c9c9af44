/*
 * Finds the nodes around a point and appends them to the caller's vector, which is not cleared
 * first. A search packs its arguments into a Search, which goes from cells to chunks to rows and
 * hands each match to a callback; the callbacks differ in what they keep: ids, entities, or ids
 * with a squared distance. InitSearchQuery builds one entity query for each pairing of the two
 * flags. Without a world a search adds nothing.
 */
#include <algorithm>

#include "worldmap/scene/nodes/Cells.h"
#include "worldmap/scene/nodes/NodeHelper.h"

namespace Velkin::BigSceneFx {
namespace {

using namespace host::entities;

// The edge differs too: Square leaves out a node exactly at its reach, Circle takes it. With a
// search radius of 3 and a node radius of 1, a node 4 away along x fails 4 < 4 but passes 16 <=
// 16.
enum class Shape { Square, Circle };

struct Search {
  Vec3 center;
  float radius;
  uint64_t layerMask;
  uint32_t tagMask;
  bool onlyVisible, includeSceneRes;

  // Calls `found` with the entity, its object's id and its squared distance.
  template <Shape shape, class Found>
  void InCell(Int2 cell, const Found& found) const {
    NodeHelper::GetSearchEntityQuery(onlyVisible, includeSceneRes).Where(SCDOwnerCell{cell}).ForEachChunk([&](Chunk& chunk, int) {
      const CPos* positions = chunk.Read<CPos>();
      const CCullingInfo* circles = chunk.Read<CCullingInfo>();
      const CObjInfo* infos = chunk.Read<CObjInfo>();
      // A tagMask of 0 means no tag filter, so the tags are not even read and the null pointer
      // lets each row pass below.
      const CTag* tags = tagMask ? chunk.Read<CTag>() : nullptr;
      for (int row = 0, count = chunk.Count(); row < count; ++row) {
        float dx = positions[row].Value.x - center.x, dz = positions[row].Value.z - center.z;
        float reach = circles[row].EnterRadius + radius, distance = dx * dx + dz * dz;
        bool within = shape == Shape::Circle ? distance <= reach * reach : std::abs(dx) < reach && std::abs(dz) < reach;
        // The shift picks the bit of the node's layer, modulo 64, so layer 65 shares bit 1 with
        // layer 1. A node with tag 0 passes under any tagMask; with mask 1, tag 3 passes and tag 2
        // does not.
        if (within && layerMask >> (infos[row].LayerID & 63) & 1 && (!tags || !tags[row].Value || tags[row].Value & tagMask))
          found(chunk.Entities()[row], infos[row].ObjID, distance);
      }
    });
  }

  template <Shape shape, class Found>
  void InReach(const Found& found) const {
    if (!NodeHelper::World) return;
    SCellMaintain::EachCellInReach(NodeHelper::World->Entities(), center, radius,
                                   [&](const CCell& cell) { InCell<shape>(cell.Pos, found); });
  }
};

// QueryNodes leaves out id 0 as "nobody", so a node whose id really is 0 is not found by it,
// though the circle searches do find it.
auto IdsExcept(int64_t leftOut, std::vector<int64_t>& results) {
  return [leftOut, &results](Entity, int64_t id, float) {
    if (id != leftOut) results.push_back(id);
  };
}

}  // namespace

Query NodeHelper::searchQueries_[2][2];

void NodeHelper::InitSearchQuery() {
  for (bool onlyVisible : {false, true}) {
    for (bool includeSceneRes : {false, true}) {
      // A node marked CPosChanged may still sit in its old cell, so searches skip it until the
      // mark is gone.
      auto nodes = QueryDesc().All<CObjInfo, SCDOwnerCell>().None<CPosChanged>();
      if (onlyVisible) nodes.All<CVisible>();
      if (!includeSceneRes) nodes.None<CSceneRes>();
      searchQueries_[onlyVisible][includeSceneRes] = Entities().CreateEntityQuery(nodes);
    }
  }
}

void NodeHelper::QueryCells(const Vec3& center, float radius, std::vector<Int2>& cells) {
  if (World) SCellMaintain::EachCellInReach(Entities(), center, radius, [&](const CCell& cell) { cells.push_back(cell.Pos); });
}

void NodeHelper::QueryNodes(const Vec3& center, float radius, uint64_t layerMask, uint32_t tagMask, bool onlyVisible,
                            std::vector<int64_t>& results, bool includeSceneRes) {
  Search{center, radius, layerMask, tagMask, onlyVisible, includeSceneRes}.InReach<Shape::Square>(IdsExcept(0, results));
}

void NodeHelper::HQueryNodes(const Vec3& center, float radius, int64_t selfId, uint64_t layerMask, uint32_t tagMask,
                             bool onlyVisible, std::vector<int64_t>& results, bool includeSceneRes) {
  if (!World) return;
  // Looks into the one cell that GetCellPos gives for the center. A node owned by another cell is
  // not found, however near it is.
  Search{center, radius, layerMask, tagMask, onlyVisible, includeSceneRes}.InCell<Shape::Square>(
      SCellMaintain::GetCellPos(center, 0), IdsExcept(selfId, results));
}

void NodeHelper::QueryNodes(const Vec3& center, float radius, uint64_t layerMask, uint32_t tagMask, bool onlyVisible,
                            std::vector<IdWithSortValueAsc>& results, bool includeSceneRes) {
  Search{center, radius, layerMask, tagMask, onlyVisible, includeSceneRes}.InReach<Shape::Circle>(
      [&](Entity, int64_t id, float distance) { results.push_back({id, distance}); });
}

void NodeHelper::QueryNodes(const Vec3& center, float radius, uint64_t layerMask, uint32_t tagMask, bool onlyVisible,
                            std::vector<Entity>& results, bool includeSceneRes) {
  Search{center, radius, layerMask, tagMask, onlyVisible, includeSceneRes}.InReach<Shape::Circle>(
      [&](Entity entity, int64_t, float) { results.push_back(entity); });
}

void NodeHelper::QueryNearest(const Vec3& center, float radius, uint64_t layerMask, uint32_t tagMask, bool onlyVisible,
                              std::vector<int64_t>& objidResults, int32_t maxCount, bool includeSceneRes) {
  // Kept between calls to reuse its memory, so two threads must not be in here at once.
  static std::vector<IdWithSortValueAsc> found;
  found.clear();
  QueryNodes(center, radius, layerMask, tagMask, onlyVisible, found, includeSceneRes);
  // A negative maxCount gives none and one that is too large gives all. Only the part up to `end`
  // gets sorted: with 5 found and a maxCount of 2, the other three stay in no particular order.
  auto end = found.begin() + std::clamp<std::ptrdiff_t>(maxCount, 0, std::ssize(found));
  std::partial_sort(found.begin(), end, found.end());
  for (auto nearest = found.begin(); nearest != end; ++nearest) objidResults.push_back(nearest->id);
}

}  // namespace Velkin::BigSceneFx
