#pragma once
// The navigation library by plain values. A map is the number that LoadNavData gave; others find nothing. Positions are three
// floats in the mesh's own axes. Bit n of `flags` admits the polygons of area n, and bit 15 all from 15 on. What comes back
// by pointer is the map's own, and good until the next call for it. Main thread only.
#include <cstdint>
#include <string_view>

struct dtMeshTile;
struct dtPoly;

namespace Velkin::BigSceneFx::Detour {

// -1 for data that is broken. data/README.md shows its form.
int LoadNavData(std::string_view bytes, int maxSearchNodes);
void UnLoadNavData(int map);

// How far from a position its polygon is looked for, and how far around it IsPosInBlock looks.
void SetPolyPickExt(int map, float x, float y, float z);
void SetPosInBlockExt(int map, float x, float y, float z);

// A status; with a partial result the path ends as near to `end` as the search came.
uint32_t FindNavPath(int map, const float* start, const float* end, const float** points, int* pointCount, uint16_t flags);
// The same with as many search nodes as the way needs.
uint32_t FindNavPathGood(int map, const float* start, const float* end, const float** points, int* pointCount, uint16_t flags);
// Where a straight move leaves what is admitted.
void RayCast(int map, const float* start, const float* end, const float** hitPoint, int* isHit, uint16_t flags);
// Whether anything around it is not admitted, or there is no mesh under it.
int IsPosInBlock(int map, const float* position, uint16_t flags);
int IsWalkable(int map, const float* position, uint16_t flags);
// Of the nearest polygon; the position's own where there is none.
float GetPolyHeight(int map, const float* position, uint16_t flags);
// Says that the caller is done with points that it was given.
void ClearIntPtr(const float* points);

int GetMaxTiles(int map);
const dtMeshTile* GetTile(int map, int slot);  // none for an empty slot
int GetTileVertexCount(const dtMeshTile* tile);
bool GetTileVerts(const dtMeshTile* tile, float* vertices);
bool GetTileBounds(const dtMeshTile* tile, float* min, float* max);
int GetTilePolyCount(const dtMeshTile* tile);
const dtPoly* GetTilePoly(const dtMeshTile* tile, int index);
int GetPolyAreaType(const dtPoly* poly);
int GetPolyVertCount(const dtPoly* poly);
bool GetPolyVerts(const dtPoly* poly, int* indices);  // into its tile's vertices

}  // namespace Velkin::BigSceneFx::Detour
