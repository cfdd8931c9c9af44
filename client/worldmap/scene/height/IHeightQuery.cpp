/*
 * Answers height queries by passing them on to the one shared height manager; a query doesn't ask
 * whether `Initialize` has run.
 */
#include "worldmap/scene/height/IHeightQuery.h"

#include "worldmap/scene/height/HeightData.h"

namespace Velkin::BigSceneFx {

void HeightQueryImpl_HeightArray::Initialize(const std::string& assetName, const Func<void, const std::string&>& complete) {
  _initialized = BigSceneHeightDataMgr::Inst().LoadHeightData(assetName);
  if (complete) complete(_initialized ? "" : "load height data error");
}

bool HeightQueryImpl_HeightArray::GetHeight(float x, float z, float& y) { return BigSceneHeightDataMgr::Inst().GetHeight(x, z, y); }

float HeightQueryImpl_HeightArray::GetHeight(float x, float z) { return BigSceneHeightDataMgr::Inst().GetHeight(x, z); }

bool HeightQueryImpl_HeightArray::GetMaxHeight(std::span<const Vec3> points, float& maxHeight) {
  // Starts from the lowest float, not 0, so that negative heights count too. An empty list leaves
  // this value and returns false.
  maxHeight = std::numeric_limits<float>::lowest();
  for (const Vec3& point : points) maxHeight = std::max(maxHeight, GetHeight(point.x, point.z));
  return !points.empty();
}

}  // namespace Velkin::BigSceneFx
