/*
 * Turns the bytes of a navigation mesh file into a library mesh, or gives null at the first thing
 * that doesn't fit. ReadNavMesh takes the file header and then each tile in turn, copies the tile
 * into memory of its own, has CheckTile verify its counts and indices, and only then adds it to
 * the mesh. CheckTile also writes the polygon flags that later queries filter by, so it must run
 * before the mesh is used.
 */
#include "worldmap/scene/navmesh/NavMeshFile.h"

#include <recastnavigation/DetourNavMesh.h>

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstring>
#include <span>

namespace Velkin::BigSceneFx::Detour {
namespace {

// Copies the value out, since the bytes may not be aligned for it. When too few are left, it takes
// none.
template <class T>
bool Take(std::string_view& bytes, T& value) {
  if (bytes.size() < sizeof value) return false;
  std::memcpy(static_cast<void*>(&value), bytes.data(), sizeof value);
  bytes.remove_prefix(sizeof value);
  return true;
}

// NaN fails the comparison as well.
bool AreCoordinates(std::span<const float> values) {
  return std::ranges::all_of(values, [](float value) { return std::abs(value) < 1e6f; });
}

// The arrays of a tile, one after the other.
class Sections {
 public:
  explicit Sections(std::span<unsigned char> bytes) : rest_(bytes) {}
  template <class T>
  std::span<T> Next(int count, size_t each = 1) {
    // A section that doesn't fit comes back empty and clears fits, so a caller can take several
    // and test once before using them.
    size_t size = size_t(count) * each * sizeof(T);
    if (count < 0 || size > rest_.size()) {
      fits = false;
      return std::span<T>();
    }
    auto* first = reinterpret_cast<T*>(rest_.data());
    rest_ = rest_.subspan(size);
    return {first, size / sizeof(T)};
  }
  bool fits = true;

 private:
  std::span<unsigned char> rest_;
};

// Also gives each polygon the flag of its area.
bool CheckTile(std::span<unsigned char> bytes, int maxPolys) {
  // The sections must be taken in the order in which the library lays out a tile, since each
  // starts where the last one ended.
  Sections sections(bytes);
  auto headers = sections.Next<dtMeshHeader>(1);
  if (!sections.fits) return false;
  const dtMeshHeader& header = headers[0];
  auto verts = sections.Next<float>(header.vertCount, 3);
  auto polys = sections.Next<dtPoly>(header.polyCount);
  sections.Next<dtLink>(header.maxLinkCount);
  auto details = sections.Next<dtPolyDetail>(header.detailMeshCount);
  auto detailVerts = sections.Next<float>(header.detailVertCount, 3);
  auto detailTris = sections.Next<unsigned char>(header.detailTriCount, 4);
  auto nodes = sections.Next<dtBVNode>(header.bvNodeCount);
  if (!sections.fits || header.polyCount < 1 || header.polyCount > maxPolys || header.maxLinkCount < 1 ||
      details.size() != polys.size() || header.offMeshConCount != 0 || !AreCoordinates(verts) || !AreCoordinates(detailVerts) ||
      !AreCoordinates(header.bmin) || !AreCoordinates(header.bmax))
    return false;

  for (size_t i = 0; i < polys.size(); ++i) {
    dtPoly& poly = polys[i];
    if (poly.getType() != DT_POLYTYPE_GROUND || poly.vertCount < 3 || poly.vertCount > DT_VERTS_PER_POLYGON) return false;
    // Neighbours within the tile are stored plus one, with 0 for none: of 10 polygons, 10 names
    // the last and is still valid.
    for (int k = 0; k < poly.vertCount; ++k)
      if (poly.verts[k] >= header.vertCount || (!(poly.neis[k] & DT_EXT_LINK) && poly.neis[k] > header.polyCount)) return false;
    const dtPolyDetail& detail = details[i];
    // Added as size_t, so that a large base can't wrap round and pass.
    if (size_t(detail.vertBase) + detail.vertCount > detailVerts.size() / 3) return false;
    if (detail.triCount == 0 || size_t(detail.triBase) + detail.triCount > detailTris.size() / 4) return false;
    bool outlined = false;
    for (size_t tri = detail.triBase; tri < size_t(detail.triBase) + detail.triCount; ++tri) {
      // Indices below vertCount mean the polygon's own corners and later ones its detail vertices:
      // 4 corners and 2 details allow 0 to 5.
      if (std::ranges::max(detailTris.subspan(tri * 4, 3)) >= poly.vertCount + detail.vertCount) return false;
      for (int edge = 0; edge < 3; ++edge)
        outlined |= dtGetDetailTriEdgeFlags(detailTris[tri * 4 + 3], edge) & DT_DETAIL_EDGE_BOUNDARY;
    }
    // The point nearest to a place outside is taken from these edges, whether there is one or not.
    if (!outlined) return false;
    // Area 3 gets flag 8; areas from 15 on share 0x8000.
    poly.flags = uint16_t(1 << std::min<int>(poly.getArea(), 15));
  }
  // A leaf names its polygon; any other node, negated, how many to skip.
  return std::ranges::all_of(nodes,
                             [&](const dtBVNode& node) { return node.i < header.polyCount && node.i >= -header.bvNodeCount; });
}

}  // namespace

std::unique_ptr<dtNavMesh> ReadNavMesh(std::string_view bytes) {
  constexpr int32_t kMagic = 'M' << 24 | 'S' << 16 | 'E' << 8 | 'T', kVersion = 1;
  constexpr int kReferenceBits = 22;  // for tile and polygon together
  int32_t magic, version, tileCount;
  dtNavMeshParams params;
  if (!Take(bytes, magic) || !Take(bytes, version) || !Take(bytes, tileCount) || !Take(bytes, params)) return nullptr;
  // A 32-bit reference must keep 10 bits for the library's salt: 1024 tiles and 4096 polygons take
  // 10 + 12 = 22 bits and just fit. The negated size test also turns away NaN.
  if (magic != kMagic || version != kVersion || tileCount < 1 || params.maxTiles < tileCount || params.maxTiles > 1 << 16 ||
      params.maxPolys < 1 ||
      std::bit_width(unsigned(params.maxTiles - 1)) + std::bit_width(unsigned(params.maxPolys - 1)) > kReferenceBits ||
      !AreCoordinates(params.orig) || !(params.tileWidth >= 1 && params.tileHeight >= 1))
    return nullptr;

  auto mesh = std::make_unique<dtNavMesh>();
  if (dtStatusFailed(mesh->init(&params))) return nullptr;
  for (int i = 0; i < tileCount; ++i) {
    uint32_t reference;
    int32_t size;
    // The stored reference is read only to get past it; addTile receives 0 and assigns its own.
    if (!Take(bytes, reference) || !Take(bytes, size) || size < 1 || size_t(size) > bytes.size()) return nullptr;
    // It must come from dtAlloc, because the mesh releases it with dtFree once it owns the tile.
    auto* data = static_cast<unsigned char*>(dtAlloc(size_t(size), DT_ALLOC_PERM));
    if (!data) return nullptr;
    std::memcpy(data, bytes.data(), size_t(size));
    bytes.remove_prefix(size_t(size));
    if (!CheckTile({data, size_t(size)}, params.maxPolys) ||
        dtStatusFailed(mesh->addTile(data, size, DT_TILE_FREE_DATA, 0, nullptr))) {
      // The mesh owns the data only after addTile succeeds, so until then it is freed here.
      dtFree(data);
      return nullptr;
    }
  }
  return mesh;
}

}  // namespace Velkin::BigSceneFx::Detour
