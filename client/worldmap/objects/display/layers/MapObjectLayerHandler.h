/*
 * Puts the making and removing of nodes and contents into a class free of types, with a thin
 * template on top that gives each pair of object and content types its own handler and Inst.
 */
#pragma once
#include <span>

#include "worldmap/objects/display/layers/ObjectLayerHandler.h"

namespace SlgGame {

// Gives the server's objects their nodes and contents, and takes them back. Most kinds come here through their KindInfo.
class ServerObjectLayerHandler : public ObjectLayerHandler {
 public:
  using MarchPath = Velkin::BigSceneFx::MarchPath;

  // The path matters for a moving node; raycastRadius and perframeCull matter for a static one.
  void CreateNodeContent(MapObjBase* objBase, bool isMovingNode, const MarchPath* marchPath, bool lazyCreateContent,
                         uint32_t viewLodMask, uint32_t tag, float raycastRadius = 0, bool hideInWarFog = true,
                         bool vertexInfogHide = false, bool perframeCull = false);
  bool CreateStaticNode(MapObjBase* objBase, uint32_t viewLodMask, uint32_t tag, float raycastRadius, bool hideInWarFog,
                        bool vertexInfogHide, bool perframeCull);
  bool CreateMovingNode(MapObjBase* objBase, const MarchPath* pathData, uint32_t viewLodMask, uint32_t tag, bool hideInWarFog,
                        bool vertexInfogHide);
  void CreateMarchlineNodeContent(MapObjBase* objBase, std::span<const host::Vec3> poss, bool lazyCreateContent = false,
                                  float radius = 1, int32_t serialNum = 0);
  // Can be called again for the same object: what is already gone is skipped.
  void RemoveNodeContent(MapObjBase* objBase);

 protected:
  // A lazy object has a node before it has a content, so a missing content is no error here.
  ServerObjectLayerHandler() { PrintErrorWhenContentNotFound = false; }

 private:
  void CreateContent(MapObjBase& obj, bool lazy);
};

template <class MAPOBJ, class CONTENT>
class MapObjectLayerHandler : public HandlerOfKind<MapObjectLayerHandler<MAPOBJ, CONTENT>, CONTENT, ServerObjectLayerHandler> {
 public:
  // Done here and not in a base constructor, so that the report about a second instance names this
  // class. The newer handler replaces the older in Inst.
  MapObjectLayerHandler() { this->TakeOffice(this); }
};

}  // namespace SlgGame
