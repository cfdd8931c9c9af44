/*
 * UpdateProgress has to be polled: it looks the layer and the content up afresh each time and
 * keeps no pointer to either, as both may come later.
 */
#include "worldmap/scene/layers/ObjectIdLoadedProgressable.h"

#include "host/base/Format.h"
#include "worldmap/scene/layers/LayerSystem.h"

namespace SlgGame {

std::string ObjectIdLoadedProgressable::Name() const {
  return Format("ObjectIdLoadedProgressable_objId={0}_layer={1}", _objId, _layerId);
}

void ObjectIdLoadedProgressable::UpdateProgress() {
  if (_isLoaded) return;
  auto* layer = Velkin::BigSceneFx::LayerSystem::Inst().GetLayer(_layerId);
  auto* content = layer ? layer->GetContentByKey(_objId) : nullptr;
  _isLoaded = content && content->IsLoaded();
}

}  // namespace SlgGame
