/*
 * Passes culling results on through two actions and links objects with pooled contents.
 * CreateOrRefreshContent binds a content if the object has none, then shows it and tells its
 * listeners that all data changed. RemoveContent takes the link apart and returns the content to
 * the pool.
 */
#include "worldmap/objects/display/layers/ClientObjectLayerHandler.h"

#include "engine/core/D.h"
#include "worldmap/objects/model/ObjectDataBase.h"
#include "worldmap/scene/layers/Layer.h"

namespace SlgGame {

bool ClientLayerHandler::ProcessCullingResult(int64_t entityId, bool visible) {
  (visible ? OnDataEnterViewAction : OnDataExitViewAction)(entityId);
  return visible;
}

ObjectContent* ClientLayerHandler::BindFound(ObjectDataBase* obj, int64_t entityId) {
  if (obj) return Bind(*obj);
  VlkGame::D::Error("{0}.GetObjectFunc return null, entityId={1}", host::ShortName(typeid(*this)), entityId);
  return nullptr;
}

void ClientLayerHandler::CreateOrRefreshContent(ObjectDataBase& obj) {
  // Bind sets obj.baseContent, so the next line has a content either way.
  if (!obj.baseContent) _ownerLayer->AddContent(Bind(obj), obj.id);
  obj.baseContent->OnVisible();
  obj.EventHandler().Notify_DataRefreshed(DataRefreshedBitFlag::All);
}

void ClientLayerHandler::RemoveContent(ObjectContent* content) {
  ObjectDataBase* obj = content->Data();
  // A content without data is already unbound; going on would put it into the pool twice.
  if (!obj) return;
  obj->EventHandler().Clear();
  // Its states read the object while they hide it.
  if (_ownerLayer) _ownerLayer->RemoveContent(content);
  if (!content->Data()) return;  // its release has come here too
  obj->baseContent = nullptr;
  content->Data(nullptr);
  Free(content);
}

}  // namespace SlgGame
