#pragma once
#include <vector>

#include "host/base/Ref.h"
#include "worldmap/scene/data/LayerProfiles.h"

namespace Velkin::BigSceneFx {

class Content;
class Layer;
struct SceneInitParam;

// What a kind of layer does: it sets the layer up from its profile, and shows and hides its contents as their nodes come into
// view and leave it. Keys are the ids of the nodes' objects.
class LayerLogicHandler : public host::Tracked {
 public:
  virtual ~LayerLogicHandler() = default;

  bool PrintErrorWhenContentNotFound = true;

  virtual void OnBuild(Layer* layer, const SceneInitParam& para);
  virtual void OnDispose();
  // For a node that comes into view without a content; the layer takes it in.
  virtual Content* LazyCreateContent(int64_t key) { return nullptr; }
  // Answers `visible`.
  virtual bool ProcessCullingResult(int64_t key, bool visible);
  void ProcessRaycastHitResult(int32_t key, bool hit);

  // The same for any layer, in the shape of a callback.
  bool DefaultCullingResultChangedHandler(int layerId, int32_t key, bool visible);
  void DefaultRaycastResultChangedHandler(int layerId, int32_t key, bool hit);

  // Its own entry, or that of the nearest layer above it that has one.
  static const LayerProfiles::LayerInfo* GetLayerConfig(const Layer* layer);
  // Fills the tables below from the layer and its children.
  void InitCullingConfig();

 protected:
  LayerLogicHandler() = default;

  Layer* _ownerLayer = nullptr;
  std::vector<float> _cullingRadiusPerLayer;  // both by layer id
  std::vector<bool> _enableViewPerLayer;
  float _maxCullingRadius = 0;

 private:
  LayerLogicHandler* HandlerOf(int layerId, const char* operation);
};

// Of a layer that groups those of map objects.
class CommonLayerHandler : public LayerLogicHandler {
 public:
  int ContentQueuePriority = -1;
  enum ContentSortType ContentSortType = ContentSortType::None;
  std::shared_ptr<void> NodeMgrCreateParam;
  int CenterRaycastLayer = -1;
  float MaxCenterRayDistSqr = 225, CullingDataRadiusScale = 1, CullingTaskExecuteInterval = 0;
};

// Of a layer that the tiles fill.
class TerrainLayerHandler : public LayerLogicHandler {};

}  // namespace Velkin::BigSceneFx
