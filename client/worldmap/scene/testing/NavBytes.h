/*
 * Builds the bytes of a navigation file with a single Detour tile from a map drawn in text. Each
 * character becomes a square polygon that knows its four neighbours; Detour packs them into a
 * tile, and a header with the mesh's measures goes in front. There must be at least one text, and
 * all must be equally long, as the first sets the width.
 */
#pragma once
#include <recastnavigation/DetourAlloc.h>
#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshBuilder.h>

#include <string>
#include <vector>

namespace Velkin::BigSceneFx {

// A navigation file of squares 10 wide at height 101: one text a row, from z = 0 up, with "#" for an obstacle.
inline std::string NavBytes(const std::vector<std::string>& rows) {
  constexpr uint16_t kNone = 0xffff;
  int depth = int(rows.size()), width = int(rows[0].size());
  std::vector<uint16_t> verts, polys;
  std::vector<uint8_t> areas;
  // Rows run along Detour's first axis and columns along its third, so x and z are swapped against
  // the map's. The order in bmax matches this.
  for (int z = 0; z <= depth; ++z)
    for (int x = 0; x <= width; ++x) verts.insert(verts.end(), {uint16_t(z * 10), 101, uint16_t(x * 10)});
  auto corner = [&](int x, int z) { return uint16_t(x + z * (width + 1)); };
  auto square = [&](int x, int z) { return x < 0 || x >= width || z < 0 || z >= depth ? kNone : uint16_t(x + z * width); };
  for (int z = 0; z < depth; ++z) {
    for (int x = 0; x < width; ++x) {
      // Four corners, then the square across each edge in the same order. With two columns, square
      // (1, 0) has the corners 1, 2, 5 and 4, and square 0 on its left.
      polys.insert(polys.end(), {corner(x, z), corner(x + 1, z), corner(x + 1, z + 1), corner(x, z + 1), square(x, z - 1),
                                 square(x + 1, z), square(x, z + 1), square(x - 1, z)});
      areas.push_back(rows[size_t(z)][size_t(x)] == '#' ? 20 : 0);
    }
  }
  std::vector<uint16_t> flags(areas.size());
  dtNavMeshCreateParams tile{.verts = verts.data(),
                             .vertCount = int(verts.size() / 3),
                             .polys = polys.data(),
                             .polyFlags = flags.data(),
                             .polyAreas = areas.data(),
                             .polyCount = int(areas.size()),
                             .nvp = 4,
                             .bmax = {float(depth * 10), 110, float(width * 10)},
                             .cs = 1,
                             .ch = 1,
                             .buildBvTree = true};
  unsigned char* data;
  int size;
  dtCreateNavMeshData(&tile, &data, &size);

  std::string bytes;
  // Copies the value's memory as it is, so the type of each argument sets its length in the file:
  // put(1) writes a whole int.
  auto put = [&](const auto& value) { bytes.append(reinterpret_cast<const char*>(&value), sizeof value); };
  put('M' << 24 | 'S' << 16 | 'E' << 8 | 'T');
  put(1);
  put(1);
  put(dtNavMeshParams{{}, tile.bmax[0], tile.bmax[2], 1, tile.polyCount});
  put(0);
  put(size);
  bytes.append(reinterpret_cast<const char*>(data), size_t(size));
  dtFree(data);
  return bytes;
}

}  // namespace Velkin::BigSceneFx
