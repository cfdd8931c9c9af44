#pragma once
#include <memory>
#include <string>
#include <vector>

#include "worldmap/scene/layers/Content.h"
#include "worldmap/scene/layers/LayerLogicHandler.h"
#include "worldmap/scene/layers/TaskList.h"
#include "worldmap/scene/pools/IdMap.h"
#include "worldmap/scene/systems/SystemBase.h"

namespace Velkin::BigSceneFx {

// The contents of one kind. LayerSystem makes layers, and they last until the map is unloaded; one that is made after the
// map has loaded needs its own Init.
class Layer : public IUpdateable {
 public:
  static constexpr int kContentCapacity = 15;

  Layer(std::string name, int id, std::unique_ptr<LayerLogicHandler> handler, int capacity = kContentCapacity);
  void Init(const SceneInitParam& para);
  bool IsBuilt() const { return built_; }
  void Dispose();

  const std::string Name;
  const int ID;  // also its bit in masks of layers
  Scene* OwnerScene = nullptr;
  Layer* ParentLayer = nullptr;
  LayerSharedData SharedData;

  // Given to each content that is added.
  Resources::LoadPriority DefaultLoadPriority = Resources::LoadPriority::Default;
  EContentReleaseMode DefaultReleaseMode = EContentReleaseMode::DelayReleaseByTime;
  float DefaultDelayReleaseTime = 0;

  // For handlers.
  float MaxCullingRadius = 0;
  bool UseViewRadiusAsCullingRadius = false;
  uint32_t NodeArchetTypeMask = 0;

  LayerLogicHandler* LogicHandler() const { return _layerHandler.get(); }
  bool EnableView() const { return _isEnableView; }
  void EnableView(bool enable) { _isEnableView = enable; }
  int ContentQueueIndex() const { return _contentQueueIndex; }  // -1: it has no queues
  void ContentQueueIndex(int index) { _contentQueueIndex = index; }
  const std::vector<Layer*>& ChildLayers() const { return _childLayers; }
  void AddChild(Layer* layer);

  // Throws std::invalid_argument, and changes nothing, where the key is taken.
  void AddContent(Content* content, int64_t key = Content::kNoKey);
  // Hides and releases it as needed, then calls its OnRemove and Free.
  void RemoveContent(Content* content);
  void ClearContent();
  // False where the old key is unknown or the new one taken.
  bool SetContentId(int64_t oldKey, int64_t newKey);
  Content* GetContentByKey(int64_t key) const;
  bool IsContentLoaded(int32_t key) const;
  const std::vector<Content*>& GetContentList() const { return _contentList; }
  int ContentCount() const { return int(_contentList.size()); }

  // Those whose flag shares a bit with the mask: that show, or that show, wait to, or wait to be released.
  void CollectShowingContent(std::vector<Content*>& list, uint32_t mask, bool includeChildren) const;
  void CollectAllContent(std::vector<Content*>& list, uint32_t mask, bool includeChildren) const;
  void NotifyShowingContent(SlgGame::IObjEventData& eventData, uint32_t mask, bool includeChildren) const;
  void NotifyAllContent(SlgGame::IObjEventData& eventData, uint32_t mask, bool includeChildren) const;

  class TaskList* TaskList() const { return _taskList.get(); }  // none before the first task
  void TaskList(std::shared_ptr<class TaskList> tasks) { _taskList = std::move(tasks); }
  void AddTask(std::shared_ptr<TaskBase> task);
  void RemoveTask(const TaskBase* task);

  // Its tasks, then its children.
  void Update() override;
  void LateUpdate() override;
  bool CheckNeedUpdata(float lastUpdateTime) override { return true; }

  // Logs, the first time, that nothing in it can show for want of this.
  void ComplainOnce(const char* missing);

 private:
  template <class Visit>
  void EachQueue(bool all, bool includeChildren, const Visit& visit) const;

  std::unique_ptr<LayerLogicHandler> _layerHandler;
  std::vector<Layer*> _childLayers;
  std::vector<Content*> _contentList;
  IdMap<Content*> _contentKeyMap;
  std::shared_ptr<class TaskList> _taskList;
  int _contentQueueIndex = -1;
  bool _isEnableView = true, built_ = false, complained_ = false;
};

}  // namespace Velkin::BigSceneFx
