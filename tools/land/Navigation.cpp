/*
 * Bakes a square map into a Detour navigation mesh and returns it as the bytes of a file. It asks
 * `kindAt` about the middle of each cell, lays the answers out as one flat layer, and has Recast
 * turn them into regions, contours and polygons, each step working on the one before. Heights of
 * the land play no part. A step that fails throws, so no half-made mesh is returned.
 */
#include "tools/land/Navigation.h"

#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshBuilder.h>
#include <recastnavigation/Recast.h>

#include <cstring>
#include <memory>
#include <stdexcept>

namespace land {
namespace {

// Queries come from the heights 100 and 105, and reach 4 units; the overlay lies 5 above the mesh.
constexpr float kHeight = 101.5f, kCell = 2, kLayer = 0.5f;

void Must(bool done) {
  if (!done) throw std::runtime_error("the navigation mesh can't be baked");
}

// Copies the value's bytes as they lie in memory, so it suits plain numbers and structs without
// pointers.
template <class T>
void Append(std::string& file, const T& value) {
  file.append(reinterpret_cast<const char*>(&value), sizeof value);
}

}  // namespace

// The mesh's x is the map's z, and the other way round.
std::string BakeNavigation(int size, const std::function<Land::Kind(vec2)>& kindAt) {
  rcContext context(false);
  int cells = int(float(size) / kCell);
  const float least[] = {0, kHeight - kLayer, 0}, most[] = {float(size), kHeight + 4, float(size)};
  rcHeightfield field;
  Must(rcCreateHeightfield(&context, field, cells, cells, least, most, kCell, kLayer));
  for (int row = 0; row < cells; ++row)
    for (int column = 0; column < cells; ++column) {
      // Recast leaves area 0 out, so open land goes by another number meanwhile.
      Land::Kind kind = kindAt((vec2(row, column) + 0.5f) * kCell);
      // Each cell is one layer thick, from the bottom at kHeight - kLayer, so its top lies at
      // kHeight.
      Must(rcAddSpan(&context, field, column, row, 0, 1, kind == Land::Kind::Open ? RC_WALKABLE_AREA : uint8_t(kind), 0));
    }

  // A search has few nodes: the polygons are as large as they come.
  std::unique_ptr<rcCompactHeightfield, decltype(&rcFreeCompactHeightfield)> compact(rcAllocCompactHeightfield(),
                                                                                     rcFreeCompactHeightfield);
  std::unique_ptr<rcContourSet, decltype(&rcFreeContourSet)> contours(rcAllocContourSet(), rcFreeContourSet);
  std::unique_ptr<rcPolyMesh, decltype(&rcFreePolyMesh)> mesh(rcAllocPolyMesh(), rcFreePolyMesh);
  Must(rcBuildCompactHeightfield(&context, 2, 1, field, *compact));
  Must(rcBuildDistanceField(&context, *compact));
  // No region is dropped for being small; those under 2000 cells are merged into neighbours where
  // that is possible.
  Must(rcBuildRegions(&context, *compact, 0, 0, 2000));
  // The 0 sets no longest edge, so straight borders aren't cut into pieces.
  Must(rcBuildContours(&context, *compact, 0.9f, 0, *contours));
  Must(rcBuildPolyMesh(&context, *contours, DT_VERTS_PER_POLYGON, *mesh));
  for (int i = 0; i < mesh->npolys; ++i) {
    // Open land gets its 0 back before the flag is made from it. The flag is one bit for each
    // area: open is 1, sea 1 << 7 = 128, mountain 256 and fresh water 512.
    if (mesh->areas[i] == RC_WALKABLE_AREA) mesh->areas[i] = 0;
    mesh->flags[i] = uint16_t(1 << mesh->areas[i]);
  }

  // Starts out zeroed, so what isn't set below counts as absent. The lists are borrowed from
  // `mesh`, which must live until the data is made.
  dtNavMeshCreateParams made{};
  made.verts = mesh->verts;
  made.vertCount = mesh->nverts;
  made.polys = mesh->polys;
  made.polyFlags = mesh->flags;
  made.polyAreas = mesh->areas;
  made.polyCount = mesh->npolys;
  made.nvp = mesh->nvp;
  made.cs = kCell;
  made.ch = kLayer;
  made.buildBvTree = true;
  made.walkableHeight = made.walkableClimb = 1;
  rcVcopy(made.bmin, least);
  rcVcopy(made.bmax, most);
  unsigned char* data = nullptr;
  int bytes = 0;
  Must(dtCreateNavMeshData(&made, &data, &bytes));

  std::string file;
  for (int32_t number : {'M' << 24 | 'S' << 16 | 'E' << 8 | 'T', 1, 1}) Append(file, number);
  Append(file, dtNavMeshParams{{least[0], least[1], least[2]}, float(size), float(size), 1, mesh->npolys});
  // The length goes before the data, so a reader knows how much to take.
  for (int32_t number : {0, bytes}) Append(file, number);
  file.append(reinterpret_cast<char*>(data), bytes);
  // Detour allocated this, so it is freed Detour's way, once the file has its copy.
  dtFree(data);
  return file;
}

}  // namespace land
