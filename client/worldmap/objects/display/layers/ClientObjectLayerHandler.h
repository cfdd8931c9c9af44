#pragma once
#include "worldmap/objects/display/layers/ObjectLayerHandler.h"

namespace SlgGame {

// For objects that the client makes itself: it tells their manager what comes into view and what leaves it.
class ClientLayerHandler : public ObjectLayerHandler {
 public:
  Action<int64_t> OnDataEnterViewAction, OnDataExitViewAction;
  void SharedNodeMgrLayerName(std::string name) { _sharedNodeMgrLayerName = std::move(name); }

  bool ProcessCullingResult(int64_t entityId, bool visible) override;
  // Shows the object, in the content that it has or in a new one, and has all of it drawn anew.
  void CreateOrRefreshContent(ObjectDataBase& obj);
  // Clears the object's event bus too.
  void RemoveContent(ObjectContent* content);

 protected:
  ObjectContent* BindFound(ObjectDataBase* obj, int64_t entityId);

 private:
  std::string _sharedNodeMgrLayerName = "LayerClientObject";
};

template <class MAPOBJ, class CONTENT>
class ClientObjectLayerHandler : public HandlerOfKind<ClientObjectLayerHandler<MAPOBJ, CONTENT>, CONTENT, ClientLayerHandler> {
 public:
  ClientObjectLayerHandler() { this->TakeOffice(this); }

  Func<MAPOBJ*, int64_t> GetObjectFunc;

  Velkin::BigSceneFx::Content* LazyCreateContent(int64_t entityId) override {
    return GetObjectFunc ? this->BindFound(GetObjectFunc(entityId), entityId) : nullptr;
  }
  void FreeContent(CONTENT*& o) { this->ReturnContent(o); }
};

}  // namespace SlgGame
