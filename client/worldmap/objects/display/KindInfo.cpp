/*
 * Gives a map object its node in the scene, and takes it away, through the handler of the layer
 * that belongs to the kind's type. The object's own node field tells whether there is one, so a
 * second CreateNode does nothing and returns false.
 */
#include "worldmap/objects/display/KindInfo.h"

#include "worldmap/objects/constants/MapConst.h"
#include "worldmap/objects/constants/NodeTag.h"
#include "worldmap/objects/display/layers/MapObjectLayerHandler.h"
#include "worldmap/objects/model/MapObjBase.h"
#include "worldmap/scene/layers/LayerSystem.h"
#include "worldmap/scene/nodes/NodeHelper.h"

namespace SlgGame {

using namespace Velkin::BigSceneFx;

namespace {
// Null while the layer is absent or not built, which makes CreateNode return false.
ServerObjectLayerHandler* HandlerOf(eMapObjType type) {
  Layer* layer = LayerSystem::Inst().GetLayer(type);
  return layer && layer->IsBuilt() ? static_cast<ServerObjectLayerHandler*>(layer->LogicHandler()) : nullptr;
}
}  // namespace

bool KindInfo::CreateNode(MapObjBase& obj, const NodeOptions& options, const MarchPath* path) const {
  ServerObjectLayerHandler* handler = obj.node ? nullptr : HandlerOf(type);
  if (!handler) return false;
  uint32_t tag = options.tag == NodeOptions::kTagOfRelation ? NodeTag::GetTag(obj.RelationType()) : options.tag;
  handler->CreateNodeContent(&obj, options.moving, path, false, options.viewLodMask, tag, options.raycastRadius,
                             options.hideInWarFog, options.vertexInfogHide, options.perframeCull);
  if (obj.node && options.overrideRadius > 0)
    NodeHelper::SetOverrideArea(obj.node, options.overrideRadius, 0, MapConst::SceneResType_Filter_Default_Tree);
  return true;
}

bool KindInfo::RemoveNode(MapObjBase& obj) const {
  if (!obj.node && !obj.baseContent) return false;
  if (ServerObjectLayerHandler* handler = HandlerOf(type)) handler->RemoveNodeContent(&obj);
  // Cleared even where no handler was found, so that a later CreateNode isn't refused.
  obj.node = 0;
  return true;
}

}  // namespace SlgGame
