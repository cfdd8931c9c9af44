/*
 * Switches the cloud children by the map's level of detail and moves their parent over the viewed
 * place at a fixed height.
 */
#include "render/passes/CSBigMapCloud.h"

#include "host/objects/GameObject.h"
#include "worldmap/view/ActiveMap.h"

REGISTER(CSBigMapCloud);

void CSBigMapCloud::Show(bool show) {
  // Without a change the children aren't touched, though Update calls this each time.
  if (std::exchange(_isShow, show) == show) return;
  for (int i = 0; i < transform()->ChildCount(); ++i) transform()->Child(i)->gameObject()->SetActive(show);
}

void CSBigMapCloud::Update() {
  using namespace Velkin::BigSceneFx;
  Scene* scene = ActiveScene();
  if (!scene) return;
  const auto& view = scene->currentKnow;
  Show(view.CurrentLod > Const::MAP_LOD2);
  if (_isShow) transform()->Position({view.ViewPos.x, Height, view.ViewPos.z});
}
