/*
 * Gives the world map its navigation in world coordinates, converting positions on the way into
 * the Detour functions and back. Load must succeed before anything can be found; it stores the map
 * number that the other calls pass on. FindPath answers from a small ring of recent results and
 * otherwise lets Search join several partial paths. GetNavMesh gathers the tiles into one list of
 * vertices and triangles for display.
 */
#include "worldmap/scene/navmesh/RecastDetour.h"

#include <algorithm>

#include "engine/core/D.h"
#include "worldmap/scene/navmesh/Detour.h"
#include "worldmap/scene/navmesh/DetourStatus.h"

namespace Velkin::BigSceneFx {
namespace {

using VlkGame::D;

// Returned by value: in a call such as Detour::RayCast(..., ToDetour(start).data(), ...) the
// temporary lives until the call is over.
RecastDetour::Buffer ToDetour(const Vec3& position) {
  RecastDetour::Buffer buffer;
  RecastDetour::Vector3WorldToDetour(buffer, position);
  return buffer;
}

}  // namespace

// Bit n stands for area n when GetNavMesh gets this as its filter; at 0 it yields no triangles.
uint64_t DetourConst::ObstalceAreaMask = 0;

std::string RecastDetour::NavMeshInfo::ToString() const {
  return Format("name:{0},verts:{1},trangles:{2},tileCount:{3},polyCount={4}(poly3:{5},poly4:{6},poly5:{7},poly6:{8})", name,
                allVerts.size(), allTrangles.size(), tileCount, polyCount, polyTypeCount[3], polyTypeCount[4], polyTypeCount[5],
                polyTypeCount[6]);
}

// Expects the mesh bytes and then the number of search nodes as int32_t. After a failed load the
// handle is -1, so it may be tried again.
bool RecastDetour::Load(const std::string& name, const std::vector<Arg>& args) {
  Name = name;
  if (args.size() != 2 || !std::holds_alternative<int32_t>(args[1])) return D::Error("[RecastDetour.Load] invalid args!"), false;
  // A loaded map must be unloaded first, or its number would be lost and its slot stay taken.
  if (_dataHandle != -1) return D::Error("[RecastDetour.Load] data loaded yet!"), false;
  auto* bytes = std::get_if<std::string_view>(&args[0]);
  if (!bytes) return D::Error("[RecastDetour.Load] navBytes is null"), false;
  _dataHandle = Detour::LoadNavData(*bytes, std::get<int32_t>(args[1]));
  if (_dataHandle == -1) return D::Error("Load RecastDetour Data Failed！"), false;
  // Cached paths belong to the previous mesh.
  _resultCache = {};
  _resultCacheIndex = 0;
  return true;
}

// A second call passes -1, which finds no map.
void RecastDetour::Unload() { Detour::UnLoadNavData(std::exchange(_dataHandle, -1)); }

bool RecastDetour::FindPath(const Vec3& start, const Vec3& end, std::vector<Vec3>& nodeList, uint16_t includeFlags,
                            std::span<const float> extents, bool) {
  if (_dataHandle == -1) return false;
  // Positions less than 0.01 apart in both x and z count as the same question.
  auto same = [](const Vec3& a, const Vec3& b) { return std::abs(a.x - b.x) < 0.01f && std::abs(a.z - b.z) < 0.01f; };
  auto answer = std::ranges::find_if(_resultCache, [&](const FindPathResultCache& known) {
    return known.includeFlags == includeFlags && same(known.startPos, start) && same(known.endPos, end);
  });
  if (answer == _resultCache.end()) {
    if (extents.size() != 3) extents = DT_EXTEND;
    Detour::SetPolyPickExt(_dataHandle, extents[0], extents[1], extents[2]);
    // The slots are used in a ring: after the last one comes 0 again, so the oldest answer is
    // overwritten.
    answer = _resultCache.begin() + std::exchange(_resultCacheIndex, (_resultCacheIndex + 1) % ResultCacheCount);
    answer->startPos = start;
    answer->endPos = end;
    answer->includeFlags = includeFlags;
    // A failure is kept as an empty path, so asking again gives false without a new search.
    if (!Search(start, end, includeFlags, answer->paths)) answer->paths.clear();
  }
  // Appends, so whatever the caller already has in nodeList stays in front.
  nodeList.insert(nodeList.end(), answer->paths.begin(), answer->paths.end());
  return !answer->paths.empty();
}

// One search has few nodes: a long way is put together from several, each going on from where the last one got to.
bool RecastDetour::Search(const Vec3& start, const Vec3& end, uint16_t includeFlags, std::vector<Vec3>& path) const {
  path.clear();
  // The number of rounds is bounded, so a search that keeps falling short can't go on forever.
  for (int round = 0; round < MaxPartialFindStep; ++round) {
    const float* points;
    int count;
    DetourStatus status = Detour::FindNavPath(_dataHandle, ToDetour(round ? path.back() : start).data(), ToDetour(end).data(),
                                              &points, &count, includeFlags);
    if (!status.dtStatusSucceed() || count == 0) return false;
    // Later rounds start at the last point of the path, so their first point is skipped: 5 points
    // and then 4 make 8.
    for (int i = round ? 1 : 0; i < count; ++i) path.push_back(Vector3DetourToWorld(points + 3 * i));
    if (!status.dtStatusPartialResult()) return true;
  }
  // Still partial after the last round, which counts as not found; FindPath then clears the points
  // gathered so far.
  return false;
}

bool RecastDetour::IsInBlock(const Vec3& center, float radius, uint16_t includeFlags) {
  // The extents belong to the map, so they are set again before each test. The radius is half the
  // side of a square, not that of a circle.
  Detour::SetPosInBlockExt(_dataHandle, radius, 4, radius);
  return Detour::IsPosInBlock(_dataHandle, ToDetour(center).data(), includeFlags);
}

bool RecastDetour::Raycast(const Vec3& start, const Vec3& end, Vec3& hitPos, uint16_t includeFlags) {
  const float* point;
  int isHit;
  Detour::RayCast(_dataHandle, ToDetour(start).data(), ToDetour(end).data(), &point, &isHit, includeFlags);
  // Without a hit the position is zero, so callers must go by the return value.
  hitPos = isHit ? Vector3DetourToWorld(point) : Vec3(0);
  return isHit;
}

// The static buffers are reused between calls to save allocations, which rules out calls from
// several threads at once.
bool RecastDetour::GetNavMesh(NavMeshInfo& info, uint64_t areaFilter) const {
  static std::vector<Vec3> sVertsBuffer;
  static std::vector<int> sIntsBuffer;
  if (_dataHandle == -1) {
    host::Console::Write(host::LogType::Error, "[RecastDetour.GetNavMesh] navmesh not loaded!!");
    return false;
  }
  info = {};
  int slots = Detour::GetMaxTiles(_dataHandle);
  if (slots <= 0) return false;
  info.tileCount = slots;
  info.name = Name;
  for (int slot = 0; slot < slots; ++slot) {
    const dtMeshTile* tile = Detour::GetTile(_dataHandle, slot);
    // Corner indices count from the start of their tile, so base shifts them: after a tile of 100
    // vertices, index 5 of the next is 105. An empty slot has 0 vertices and is skipped.
    int vertices = Detour::GetTileVertexCount(tile), base = int(info.allVerts.size());
    if (vertices <= 0) continue;
    ResizeBuffer(sVertsBuffer, vertices);
    if (!Detour::GetTileVerts(tile, &sVertsBuffer[0].x)) continue;
    for (const Vec3& vertex : std::span(sVertsBuffer).first(size_t(vertices)))
      info.allVerts.push_back(Vector3DetourToWorld(&vertex.x));

    int polys = Detour::GetTilePolyCount(tile);
    info.polyCount += polys;
    for (int i = 0; i < polys; ++i) {
      const dtPoly* poly = Detour::GetTilePoly(tile, i);
      int corners = Detour::GetPolyVertCount(poly);
      // Area 3 is taken when the filter contains 8. Filtered polygons still count in polyCount,
      // and their vertices stay in the list.
      if (corners <= 0 || !(areaFilter >> (Detour::GetPolyAreaType(poly) & 63) & 1)) continue;
      if (corners >= 3 && corners <= 6) ++info.polyTypeCount[size_t(corners)];
      else D::Error("[RecastDetour.GetNavMesh] invalid indexCount={0}", corners);
      ResizeBuffer(sIntsBuffer, corners);
      // Triangles fan out from the first corner: five corners give 0-2-1, 0-3-2 and 0-4-3.
      if (!Detour::GetPolyVerts(poly, sIntsBuffer.data())) continue;
      // Swapping two axes has turned the polygon over.
      for (size_t k = 2; k < size_t(corners); ++k)
        info.allTrangles.insert(info.allTrangles.end(), {base + sIntsBuffer[0], base + sIntsBuffer[k], base + sIntsBuffer[k - 1]});
    }
  }
  // True even when the filter let no polygon through, so the triangle list may be empty.
  return true;
}

}  // namespace Velkin::BigSceneFx
