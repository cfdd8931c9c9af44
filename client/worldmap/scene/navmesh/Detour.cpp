/*
 * Keeps loaded navigation meshes in a table of numbered slots and answers path, ray, block and
 * height questions about them. Path, ray and height calls look up the slot, snap positions to
 * polygons with Nearest or Under, then run the library's search or a walk from polygon to polygon.
 * Path points and ray hits go into the one points buffer of the map, so a later result for the
 * same map overwrites them. Functions that take a tile or polygon accept null and answer zero,
 * false or null, so they can be chained unchecked.
 */
#include "worldmap/scene/navmesh/Detour.h"

#include <recastnavigation/DetourCommon.h>
#include <recastnavigation/DetourNavMeshQuery.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <vector>

#include "worldmap/scene/navmesh/DetourStatus.h"
#include "worldmap/scene/navmesh/NavMeshFile.h"

namespace Velkin::BigSceneFx::Detour {
namespace {

using Point = std::array<float, 3>;
// The library's node pool has 16-bit indices, and a query refuses to start with more. FreePart
// also takes it as the limit of its steps.
constexpr int kMostNodes = 65535;

// The query points into the mesh, so both live and die together here. The two vectors keep their
// memory from one search to the next.
struct Map {
  std::unique_ptr<dtNavMesh> mesh;
  dtNavMeshQuery query;
  int searchNodes = 0;
  Point pickExtents{10, 4, 10}, blockExtents{0, 4, 0};
  std::vector<dtPolyRef> corridor;
  std::vector<float> points;
};

// A map's number is its index here, and an unloaded map leaves a null that the next load fills.
// The table is on the heap and never deleted, so it outlasts other statics at exit.
std::vector<std::unique_ptr<Map>>& Maps() {
  static auto* maps = new std::vector<std::unique_ptr<Map>>;
  return *maps;
}

// A negative number becomes a huge index when cast, so -1 fails the same bounds test as one that
// is too large.
Map* Find(int map) { return size_t(map) < Maps().size() ? Maps()[size_t(map)].get() : nullptr; }

// NaN fails these comparisons too, so it counts as no position.
bool IsPosition(const float* p) { return std::abs(p[0]) < 1e6f && std::abs(p[1]) < 1e6f && std::abs(p[2]) < 1e6f; }

// The library visits every tile position within them, whether there is a tile or not.
Point Extents(float x, float y, float z) {
  // Negative values and NaN both fail the test and become 0.
  auto bounded = [](float value) { return value > 0 ? std::min(value, 2000.0f) : 0; };
  return {bounded(x), bounded(y), bounded(z)};
}

// A polygon passes when it shares at least one bit with flags; the filter excludes nothing by
// default.
dtQueryFilter Admitting(uint16_t flags) {
  dtQueryFilter filter;
  filter.setIncludeFlags(flags);
  return filter;
}

// 0 for none.
dtPolyRef Nearest(const Map& map, const float* position, const dtQueryFilter& filter, Point& nearest) {
  // Without a polygon, nearest may stay unset, so callers must test the result before they read
  // it.
  dtPolyRef poly = 0;
  if (IsPosition(position)) map.query.findNearestPoly(position, map.pickExtents.data(), &filter, &poly, nearest.data());
  return poly;
}

// The nearest point must lie within 0.01 of the position in x and z. Height counts only through
// the pick extents.
dtPolyRef Under(const Map& map, const float* position, const dtQueryFilter& filter) {
  Point nearest;
  dtPolyRef poly = Nearest(map, position, filter, nearest);
  return poly && dtVdist2DSqr(position, nearest.data()) < 1e-4f ? poly : 0;
}

// Snaps both ends to the mesh, finds the corridor of polygons between them, then pulls a line of
// corner points taut through it.
uint32_t Search(Map& map, dtNavMeshQuery& query, int nodes, const float* start, const float* end, const float** points,
                int* pointCount, uint16_t flags) {
  dtQueryFilter filter = Admitting(flags);
  Point from, to;
  dtPolyRef first = Nearest(map, start, filter, from), last = Nearest(map, end, filter, to);
  if (!first || !last) return DT_FAILURE | DT_INVALID_PARAM;

  int polys = 0;
  // A path can't hold more polygons than the search has nodes, so it is never cut short for lack
  // of room.
  map.corridor.resize(size_t(nodes));
  dtStatus status = query.findPath(first, last, from.data(), to.data(), &filter, map.corridor.data(), &polys, nodes);
  if (dtStatusFailed(status) || polys == 0) return status | DT_FAILURE;
  // A partial search ends in some other polygon, so the end moves to the closest point on that
  // one. The copy keeps input and output apart.
  if (dtPolyRef reached = map.corridor[size_t(polys - 1)]; reached != last)
    query.closestPointOnPoly(reached, Point(to).data(), to.data(), nullptr);

  // Room for both ends and a corner per polygon: 3 polygons give 5 points, or 15 floats.
  map.points.resize(size_t(polys + 2) * 3);
  dtStatus straight = query.findStraightPath(from.data(), to.data(), map.corridor.data(), polys, map.points.data(), nullptr,
                                             nullptr, pointCount, polys + 2);
  *points = map.points.data();
  // The status of the corridor goes back, because it carries the partial bit that callers look
  // for.
  return dtStatusFailed(straight) ? straight : status;
}

using Corners = std::array<float, DT_VERTS_PER_POLYGON * 3>;

// Entries past the polygon's vertCount stay unset.
Corners CornersOf(const dtMeshTile& tile, const dtPoly& poly) {
  Corners corners;
  for (int i = 0; i < poly.vertCount; ++i) dtVcopy(corners.data() + i * 3, tile.verts + poly.verts[i] * 3);
  return corners;
}

// The part of a straight move that stays on admitted polygons; more than 1 for all of it. The library's own ray never
// returns where a file's polygons are linked in a circle.
float FreePart(const dtNavMesh& mesh, dtPolyRef next, const float* start, const float* end, uint16_t flags) {
  // With no polygon to start from, the loop is skipped and 0 says that the move is stopped at its
  // start.
  float part = 0;
  for (int steps = 0; next && steps < kMostNodes; ++steps) {
    const dtMeshTile* tile;
    const dtPoly* poly;
    // Clearing next here ends the walk unless a link below sets it again.
    mesh.getTileAndPolyByRefUnsafe(std::exchange(next, 0), &tile, &poly);
    Corners corners = CornersOf(*tile, *poly);
    float enters, leaves, along;
    int edgeIn, edgeOut;
    if (!dtIntersectSegmentPoly2D(start, end, corners.data(), poly->vertCount, enters, leaves, edgeIn, edgeOut)) break;
    // No edge is left through, so the move ends inside this polygon and all of it is free.
    if (edgeOut < 0) return INFINITY;
    part = std::max(part, leaves);

    Point crossing;
    dtVlerp(crossing.data(), start, end, leaves);
    dtDistancePtSegSqr2D(crossing.data(), &corners[size_t(edgeOut) * 3], &corners[size_t((edgeOut + 1) % poly->vertCount) * 3],
                         along);
    for (unsigned i = poly->firstLink; i != DT_NULL_LINK && !next; i = tile->links[i].next) {
      // A link into another tile may cover only a part of the edge, in 255ths.
      const dtLink& link = tile->links[i];
      // A crossing at 0.25 of the edge is 63.75 in these units: a link from 0 to 128 takes it, one
      // from 128 to 255 doesn't. A side of 0xff marks a link within the tile, which covers the
      // whole edge.
      bool crossed = link.edge == edgeOut && (link.side == 0xff || (along * 255 >= link.bmin && along * 255 <= link.bmax));
      if (uint16_t own = 0; crossed && dtStatusSucceed(mesh.getPolyFlags(link.ref, &own)) && own & flags) next = link.ref;
    }
  }
  return part;
}

// The library hands over polygons in batches, so both results build up over several calls of
// process.
struct BlockTest : dtPolyQuery {
  BlockTest(const float* center, const Point& extents, uint16_t flags) : center(center), flags(flags) {
    float x0 = center[0] - extents[0], x1 = center[0] + extents[0], z0 = center[2] - extents[2], z1 = center[2] + extents[2];
    // Heights are 0 because the overlap test looks at x and z only.
    square = {x0, 0, z0, x0, 0, z1, x1, 0, z1, x1, 0, z0};
  }
  void process(const dtMeshTile* tile, dtPoly** polys, dtPolyRef*, int count) override {
    for (const dtPoly* poly : std::span(polys, size_t(count))) {
      Corners corners = CornersOf(*tile, *poly);
      bool under = dtPointInPolygon(center, corners.data(), poly->vertCount);
      onMesh |= under;
      // The library has only compared boxes, and polygons are large.
      if (!(poly->flags & flags)) blocked |= under || dtOverlapPolyPoly2D(square.data(), 4, corners.data(), poly->vertCount);
    }
  }

  const float* center;
  uint16_t flags;
  std::array<float, 12> square;
  bool onMesh = false, blocked = false;
};

}  // namespace

// Takes the first empty slot before it grows the table: after loading 0, 1 and 2 and unloading 1,
// the next map is 1 again.
int LoadNavData(std::string_view bytes, int maxSearchNodes) {
  auto map = std::make_unique<Map>();
  map->mesh = ReadNavMesh(bytes);
  map->searchNodes = std::clamp(maxSearchNodes, 4, kMostNodes);
  if (!map->mesh || dtStatusFailed(map->query.init(map->mesh.get(), map->searchNodes))) return -1;
  auto slot = std::find(Maps().begin(), Maps().end(), nullptr);
  if (slot == Maps().end()) slot = Maps().emplace(slot);
  *slot = std::move(map);
  return int(slot - Maps().begin());
}

// The slot stays, so the numbers of other maps remain valid. Tiles, polygons and points obtained
// from this map don't.
void UnLoadNavData(int map) {
  if (Find(map)) Maps()[size_t(map)].reset();
}

void SetPolyPickExt(int map, float x, float y, float z) {
  if (Map* found = Find(map)) found->pickExtents = Extents(x, y, z);
}

void SetPosInBlockExt(int map, float x, float y, float z) {
  if (Map* found = Find(map)) found->blockExtents = Extents(x, y, z);
}

uint32_t FindNavPath(int map, const float* start, const float* end, const float** points, int* pointCount, uint16_t flags) {
  *points = nullptr;
  *pointCount = 0;
  Map* found = Find(map);
  if (!found) return DetourStatus::FailWithDataNotLoaded;
  return Search(*found, found->query, found->searchNodes, start, end, points, pointCount, flags);
}

uint32_t FindNavPathGood(int map, const float* start, const float* end, const float** points, int* pointCount, uint16_t flags) {
  *points = nullptr;
  *pointCount = 0;
  Map* found = Find(map);
  if (!found) return DetourStatus::FailWithDataNotLoaded;
  // This node pool lasts for one call only. The points still outlive it, since Search writes them
  // into the map.
  dtNavMeshQuery wide;
  if (dtStatus status = wide.init(found->mesh.get(), kMostNodes); dtStatusFailed(status)) return status;
  return Search(*found, wide, kMostNodes, start, end, points, pointCount, flags);
}

void RayCast(int map, const float* start, const float* end, const float** hitPoint, int* isHit, uint16_t flags) {
  *hitPoint = nullptr;
  *isHit = 0;
  Map* found = Find(map);
  if (!found || !IsPosition(start) || !IsPosition(end)) return;
  // A move that starts in an obstacle ends there.
  float part = FreePart(*found->mesh, Under(*found, start, Admitting(flags)), start, end, flags);
  // The whole move is free, so the null and 0 set above stand.
  if (part > 1) return;
  found->points.resize(3);
  dtVlerp(found->points.data(), start, end, part);
  *hitPoint = found->points.data();
  *isHit = 1;
}

// An unknown map answers 0, but a position out of range answers 1, since no polygon is then found
// under it.
int IsPosInBlock(int map, const float* position, uint16_t flags) {
  Map* found = Find(map);
  if (!found) return 0;
  BlockTest test(position, found->blockExtents, flags);
  // The default filter lets through polygons with any flag, and loading gave each one a flag, so
  // the test also sees those that aren't admitted.
  dtQueryFilter all;
  if (IsPosition(position)) found->query.queryPolygons(position, found->blockExtents.data(), &all, &test);
  return test.blocked || !test.onMesh;
}

int IsWalkable(int map, const float* position, uint16_t flags) {
  Map* found = Find(map);
  return found && Under(*found, position, Admitting(flags));
}

float GetPolyHeight(int map, const float* position, uint16_t flags) {
  Map* found = Find(map);
  Point nearest;
  return found && Nearest(*found, position, Admitting(flags), nearest) ? nearest[1] : position[1];
}

// The caller has only the pointer, so the map is found by the address of its buffer; a pointer
// that matches none changes nothing.
void ClearIntPtr(const float* points) {
  for (auto& map : Maps())
    if (map && map->points.data() == points) map->points = {};
}

int GetMaxTiles(int map) { return Find(map) ? Find(map)->mesh->getMaxTiles() : 0; }

const dtMeshTile* GetTile(int map, int slot) {
  if (slot < 0 || slot >= GetMaxTiles(map)) return nullptr;
  // The const overload is the public one. A slot without a header holds no tile.
  const dtMeshTile* tile = std::as_const(*Find(map)->mesh).getTile(slot);
  return tile->header ? tile : nullptr;
}

int GetTileVertexCount(const dtMeshTile* tile) { return tile ? tile->header->vertCount : 0; }

// The caller provides room for three floats per vertex.
bool GetTileVerts(const dtMeshTile* tile, float* vertices) {
  if (tile) std::copy_n(tile->verts, tile->header->vertCount * 3, vertices);
  return tile;
}

bool GetTileBounds(const dtMeshTile* tile, float* min, float* max) {
  if (tile) {
    dtVcopy(min, tile->header->bmin);
    dtVcopy(max, tile->header->bmax);
  }
  return tile;
}

int GetTilePolyCount(const dtMeshTile* tile) { return tile ? tile->header->polyCount : 0; }

const dtPoly* GetTilePoly(const dtMeshTile* tile, int index) {
  return index >= 0 && index < GetTilePolyCount(tile) ? tile->polys + index : nullptr;
}

int GetPolyAreaType(const dtPoly* poly) { return poly ? poly->getArea() : 0; }

int GetPolyVertCount(const dtPoly* poly) { return poly ? poly->vertCount : 0; }

// Widens the 16-bit indices to int; the caller provides room for GetPolyVertCount of them.
bool GetPolyVerts(const dtPoly* poly, int* indices) {
  if (poly) std::copy_n(poly->verts, poly->vertCount, indices);
  return poly;
}

}  // namespace Velkin::BigSceneFx::Detour
