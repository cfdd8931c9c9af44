#pragma once
#include <string>
#include <vector>

#include "host/objects/Component.h"

namespace Velkin::BigSceneFx {

// One part of a block, such as a rock.
struct SceneSubAssetInfo {
  int IndexInBlock = 0;  // the quarter: 1 for the greater x, and 2 more for the greater z
  std::string Name;      // of its template
  host::Vec3 LocalPos{0};
  host::Quat LocalRot{1, 0, 0, 0};

  void Fields(host::FieldList& f);
};

// On the template of a block of 100 by 100: names its parts, which come and go a quarter at a time.
class ResInfoCarrier : public host::Component {
  DESCRIBE(ResInfoCarrier, host::Component)

 public:
  std::vector<SceneSubAssetInfo> resDatas;

  void AddRes(std::string name, const host::Vec3& pos, const host::Quat& rotation);
  std::vector<SceneSubAssetInfo> GetResDataByIndex(int index) const;
  void Clear() {}  // the parts belong to the template, which is used again

  void Fields(host::FieldList& f) override { f("resDatas", resDatas); }
};

}  // namespace Velkin::BigSceneFx
