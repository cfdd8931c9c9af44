/*
 * Sorts the parts of a block into quarters and hands them out by quarter.
 */
#include "worldmap/scene/data/ResInfoCarrier.h"

namespace Velkin::BigSceneFx {

REGISTER(ResInfoCarrier);

void SceneSubAssetInfo::Fields(host::FieldList& f) {
  f("IndexInBlock", IndexInBlock);
  f("Name", Name);
  f("LocalPos", LocalPos);
  f("LocalRot", LocalRot);
}

void ResInfoCarrier::AddRes(std::string name, const host::Vec3& pos, const host::Quat& rotation) {
  // A part at x 60, z 20 gets 1, and one at x 60, z 70 gets 3; exactly 50 counts as the greater
  // half.
  resDatas.push_back({(pos.z >= 50 ? 2 : 0) + (pos.x >= 50 ? 1 : 0), std::move(name), pos, rotation});
}

// Returns copies, so a caller may move them away and the template keeps its list.
std::vector<SceneSubAssetInfo> ResInfoCarrier::GetResDataByIndex(int index) const {
  std::vector<SceneSubAssetInfo> found;
  for (const SceneSubAssetInfo& part : resDatas)
    if (part.IndexInBlock == index) found.push_back(part);
  return found;
}

}  // namespace Velkin::BigSceneFx
