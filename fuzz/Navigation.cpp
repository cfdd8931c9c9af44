#include "fuzz/Fuzzing.h"
#include "worldmap/scene/navmesh/RecastDetour.h"

using namespace Velkin::BigSceneFx;

// The sample's files have one tile: now and then it is laid beside itself.
extern "C" size_t LLVMFuzzerCustomMutator(uint8_t* data, size_t size, size_t room, unsigned seed) {
  constexpr size_t kTileCountAt = 8, kMostTilesAt = 32, kTileAt = 40, kColumnAt = kTileAt + 16;
  if (seed % 32 == 0 && size > kColumnAt && data[kTileCountAt] == 1) {
    std::string file(fuzz::Text(data, size));
    file += file.substr(kTileAt);
    file[kTileCountAt] = file[kMostTilesAt] = 2;
    file[kColumnAt] = 1;
    size = fuzz::Replace(data, size, room, file);
  }
  return fuzz::ChangeNumbers(data, size, room, seed);
}

// Ways are looked for between the mesh's own triangles: from their middles, from their corners and from beside them.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  RecastDetour mesh;
  RecastDetour::NavMeshInfo info;
  if (!mesh.Load("", {fuzz::Text(data, size), 64}) || !mesh.GetNavMesh(info, ~uint64_t(0))) return 0;
  size_t triangles = info.allTrangles.size() / 3;
  host::Vec3 from(0), hit;
  std::vector<host::Vec3> path;
  for (size_t i = 0; i < triangles; i += 1 + triangles / 24) {
    auto corner = [&](size_t k) { return info.allVerts.at(size_t(info.allTrangles[i * 3 + k])); };
    for (host::Vec3 to : {corner(0), corner(1) + 1.0f, (corner(0) + corner(1) + corner(2)) / 3.0f}) {
      uint16_t flags = i % 3 ? 0xffff : 1;
      mesh.FindPath(from, to, path, flags);
      mesh.Raycast(to, from, hit, flags);
      mesh.IsInBlock(to, 3, flags);
      if (i % 2 == 0) from = to;
    }
  }
  for (host::Vec3 point : path)
    if (!std::isfinite(point.x + point.y + point.z)) std::abort();
  return 0;
}
