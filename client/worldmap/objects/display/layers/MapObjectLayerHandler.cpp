/*
 * Gives server objects a node in the layer and, unless it is to be lazy, a content bound to it.
 * CreateNodeContent chooses between a static and a moving node, and march lines have their own
 * entry; these paths meet in CreateContent, which also puts the object's forced visibility on the
 * node. RemoveNodeContent takes both back. The object itself holds the node handle and the content
 * pointer, and zero or null there means that it has none.
 */
#include "worldmap/objects/display/layers/MapObjectLayerHandler.h"

#include "worldmap/objects/model/MapObjBase.h"
#include "worldmap/scene/layers/Layer.h"
#include "worldmap/scene/nodes/NodeHelper.h"

namespace SlgGame {

using Velkin::BigSceneFx::NodeHelper;

void ServerObjectLayerHandler::CreateNodeContent(MapObjBase* objBase, bool isMovingNode, const MarchPath* marchPath,
                                                 bool lazyCreateContent, uint32_t viewLodMask, uint32_t tag, float raycastRadius,
                                                 bool hideInWarFog, bool vertexInfogHide, bool perframeCull) {
  // A maker answers false for a null object or one that already has a node, and then the content
  // is left alone too.
  if (isMovingNode ? CreateMovingNode(objBase, marchPath, viewLodMask, tag, hideInWarFog, vertexInfogHide)
                   : CreateStaticNode(objBase, viewLodMask, tag, raycastRadius, hideInWarFog, vertexInfogHide, perframeCull))
    CreateContent(*objBase, lazyCreateContent);
}

bool ServerObjectLayerHandler::CreateStaticNode(MapObjBase* objBase, uint32_t viewLodMask, uint32_t tag, float raycastRadius,
                                                bool hideInWarFog, bool vertexInfogHide, bool perframeCull) {
  if (!objBase) {
    Report(".CreateStaticNode objBase is null!");
    return false;
  }
  if (objBase->node) {
    Report(".CreateStaticNode node is exist!");
    return false;
  }
  const host::Vec3 at = objBase->Position();
  const int32_t serial = objBase->DataSerialNum();
  // Above 0.1 the node also gets a raycast radius; the default of 0 takes the other overload.
  objBase->node = raycastRadius > 0.1f
                      ? NodeHelper::CreateNode(objBase->id, _currentLayerId, at.x, at.y, at.z, objBase->BoundRadius(), viewLodMask,
                                               tag, raycastRadius, hideInWarFog, serial, vertexInfogHide, perframeCull)
                      : NodeHelper::CreateNode(objBase->id, _currentLayerId, true, viewLodMask, tag, hideInWarFog, serial,
                                               vertexInfogHide, at.x, at.y, at.z, objBase->BoundRadius(), perframeCull);
  // True means that a node was asked for, not that there is one; CreateContent looks at the handle
  // itself.
  return true;
}

bool ServerObjectLayerHandler::CreateMovingNode(MapObjBase* objBase, const MarchPath* pathData, uint32_t viewLodMask, uint32_t tag,
                                                bool hideInWarFog, bool vertexInfogHide) {
  if (!objBase) {
    Report(".CreateMovingNode objBase is null!");
    return false;
  }
  if (objBase->node) {
    Report(".CreateMovingNode node is exist!");
    return false;
  }
  const host::Vec3 at = objBase->Position();
  // The same as for a static node, but with the path, and without a raycast radius or
  // perframeCull.
  objBase->node = NodeHelper::CreateNode(objBase->id, _currentLayerId, at.x, at.y, at.z, objBase->BoundRadius(), viewLodMask, tag,
                                         pathData, hideInWarFog, objBase->DataSerialNum(), vertexInfogHide);
  return true;
}

void ServerObjectLayerHandler::CreateMarchlineNodeContent(MapObjBase* objBase, std::span<const host::Vec3> poss,
                                                          bool lazyCreateContent, float radius, int32_t serialNum) {
  // The handle is overwritten unchecked, so the object must not be null and must have given back
  // an earlier node first.
  objBase->node = NodeHelper::CreateNode(objBase->id, _currentLayerId, poss, radius, serialNum);
  // Handles below 1 count as no node, and then no content is made.
  if (objBase->node >= 1) CreateContent(*objBase, lazyCreateContent);
}

void ServerObjectLayerHandler::CreateContent(MapObjBase& obj, bool lazy) {
  // An object that still has a content keeps it, and the force flags below are not applied to the
  // new node.
  if (obj.baseContent) return Report(".CreateNodeContent content is exist!");
  // Without a node the id is another object's, and so is its place in the layer.
  if (!obj.node) return;
  // Bind links object and content before the layer gets the content under the object's id.
  if (!lazy) _ownerLayer->AddContent(Bind(obj), obj.id);
  // The flags belong to the node, so they are set for lazy objects as well, which have no content
  // yet.
  if (obj.ForceVisible()) NodeHelper::SetForceVisible(obj.node, true);
  if (obj.ForceInVisible()) NodeHelper::SetForceInvisible(obj.node, true);
}

void ServerObjectLayerHandler::RemoveNodeContent(MapObjBase* objBase) {
  // The handle is zeroed as the node goes, so a nested or repeated call doesn't remove it again.
  if (objBase->node) NodeHelper::RemoveNode(std::exchange(objBase->node, 0));
  auto* content = static_cast<ObjectContent*>(objBase->baseContent);
  if (!content) return;
  // Takes off just this content; other listeners of the object stay, and the content hears no more
  // events while the layer releases it.
  objBase->EventHandler().RemoveEventListener(content);
  _ownerLayer->RemoveContent(content);
  // Its release may have come here for the same object.
  if (std::exchange(objBase->baseContent, nullptr)) Free(content);
}

}  // namespace SlgGame
