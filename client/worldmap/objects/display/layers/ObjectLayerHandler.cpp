/*
 * Keeps the contents of one layer and lends them to objects. Bind takes one from the pool or makes
 * one, and Free puts it back for the next object. OnDispose unlinks the objects that still hold
 * one.
 */
#include "worldmap/objects/display/layers/ObjectLayerHandler.h"

#include "engine/core/D.h"
#include "worldmap/objects/model/ObjectDataBase.h"
#include "worldmap/scene/layers/Layer.h"

namespace SlgGame {

void ObjectLayerHandler::OnBuild(Layer* layer, const Velkin::BigSceneFx::SceneInitParam& para) {
  LayerLogicHandler::OnBuild(layer, para);
  _currentLayerId = layer->ID;
}

void ObjectLayerHandler::OnDispose() {
  for (const auto& content : contents_) {
    ObjectDataBase* obj = content->bound_;
    // bound_ can name an earlier user, so the object must point back to this content before it is
    // touched.
    if (!obj || obj->baseContent != content.get()) continue;
    obj->EventHandler().RemoveEventListener(content.get());
    obj->baseContent = nullptr;
    obj->node = 0;
  }
  LayerLogicHandler::OnDispose();
}

ObjectContent* ObjectLayerHandler::Alloc() {
  // contents_ holds pointers, so a content keeps its address as the vector grows.
  if (_contentPool.empty()) return contents_.emplace_back(NewContent()).get();
  ObjectContent* content = _contentPool.back();
  _contentPool.pop_back();
  return content;
}

// The content must be unbound and not yet in the pool, or two objects would get the same one.
void ObjectLayerHandler::Free(ObjectContent* content) {
  content->ForgetUser();
  _contentPool.push_back(content);
}

ObjectContent* ObjectLayerHandler::Bind(ObjectDataBase& obj) {
  ObjectContent* content = Alloc();
  content->Data(&obj);
  content->bound_ = &obj;
  obj.baseContent = content;
  // Listens last, once both links are set.
  obj.EventHandler().AddEventListener(content);
  return content;
}

void ObjectLayerHandler::Report(const char* problem) const { VlkGame::D::Error("{0}{1}", host::ShortName(typeid(*this)), problem); }

}  // namespace SlgGame
