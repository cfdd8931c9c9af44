#pragma once
#include <string>
#include <vector>

#include "host/base/Action.h"

namespace Velkin::BigSceneFx::View {

// What a visual does when the map enters or leaves a level of detail. Take one with Get; VF::SetMapLodFSMParam takes it over.
class MapLodFSMParam {
 public:
  enum class CmdType : int32_t { LoadNewRes, Visible, RenderVisible, CustomerAction /* refused at the load */ };
  struct CmdDescription {
    int32_t lod = 0;
    bool isEnter = false;
    CmdType cmdType = CmdType::LoadNewRes;
    int32_t intParam = 0;  // 1 shows, anything else hides
    std::string strParam;  // what to load
    Func<void, int> action;
  };

  static MapLodFSMParam* Get();
  static void Release(MapLodFSMParam* p);
  void Release() { Release(this); }
  void Clear() { CmdDescriptionList.clear(); }

  std::vector<CmdDescription> CmdDescriptionList;
  void AddCmdDescription(int32_t lod, bool isEnter, CmdType type, int32_t param, std::string strparam = {},
                         Func<void, int> action = nullptr) {
    CmdDescriptionList.push_back({lod, isEnter, type, param, std::move(strparam), std::move(action)});
  }
};

}  // namespace Velkin::BigSceneFx::View
