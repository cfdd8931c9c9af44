/*
 * Keeps a type and two ids and writes them on the visual's scene object, at once when they are set
 * and again after a load.
 */
#include "worldmap/view/visuals/components/ClickInfo.h"

#include "worldmap/scene/BigSceneUtils.h"
#include "worldmap/view/visuals/IGameObj.h"

namespace Velkin::BigSceneFx::View {

void ClickInfo::SetClickInfo(int type, int64_t dataId, int64_t dataId2) {
  _dataType = type;
  _dataId = dataId;
  _dataId2 = dataId2;
  RefreshClickInfo();
}

void ClickInfo::RefreshClickInfo() const { BigSceneUtils::AddClickInfo(Owner()->TryGetGameObject(), _dataType, _dataId, _dataId2); }

// The instance may stand for anything next.
void ClickInfo::OnDestroy(bool isReload) {
  // Done on a reload too, but the ids then stay, so OnPostLoad can write them on the next
  // instance.
  BigSceneUtils::ClearClickInfo(Owner()->TryGetGameObject(), true);
  if (!isReload) {
    _dataType = 0;
    _dataId = _dataId2 = 0;
  }
}

}  // namespace Velkin::BigSceneFx::View
