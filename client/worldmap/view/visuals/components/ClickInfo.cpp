#include "worldmap/view/visuals/components/ClickInfo.h"

#include "host/objects/GameObject.h"
#include "render/quality/CSWorldObjClickInfo.h"
#include "worldmap/view/visuals/IGameObj.h"

namespace Velkin::BigSceneFx::View {

void ClickInfo::SetClickInfo(int type, int64_t dataId, int64_t dataId2) {
  _dataType = type, _dataId = dataId, _dataId2 = dataId2;
  RefreshClickInfo();
}

void ClickInfo::RefreshClickInfo() const {
  host::GameObject* object = Owner()->TryGetGameObject();
  if (!object) return;
  auto* info = object->GetOrAddComponent<SlgGame::World::CSWorldObjClickInfo>();
  info->dataType = _dataType, info->dataId = _dataId, info->dataId2 = _dataId2;
}

}  // namespace Velkin::BigSceneFx::View
