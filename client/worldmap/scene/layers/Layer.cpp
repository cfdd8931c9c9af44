/*
 * Keeps a group of contents with optional keys, together with its tasks, child layers and an
 * optional handler. Adding a content only registers it and gives it the layer's defaults; showing
 * is asked of ContentSystem, which holds the queues that the layer knows by index. Removal runs
 * the other way: the content leaves the list and the key map first, then ContentSystem hides and
 * releases it, and at last it is freed. Each content stores its place in the list, so the two must
 * change together.
 */
#include "worldmap/scene/layers/Layer.h"

#include <algorithm>

#include "engine/core/D.h"
#include "host/base/Guarded.h"
#include "worldmap/scene/SceneInitParam.h"
#include "worldmap/scene/layers/ContentSystem.h"

namespace Velkin::BigSceneFx {

using VlkGame::D;
using QueueType = ContentQueue::QueueType;

Layer::Layer(std::string name, int id, std::unique_ptr<LayerLogicHandler> handler, int capacity)
    : Name(std::move(name)), ID(id), _layerHandler(std::move(handler)) {
  // The capacity must not be negative: as a size_t it would be too large to reserve.
  _contentList.reserve(size_t(capacity));
  _contentKeyMap.reserve(size_t(capacity));
}

void Layer::Init(const SceneInitParam& para) {
  OwnerScene = para.scene;
  // Set before OnBuild, so the handler already sees a built layer with its scene.
  built_ = true;
  if (_layerHandler) _layerHandler->OnBuild(this, para);
}

void Layer::Dispose() {
  // Has to come first, while the handler and the queue index are still in place for the hooks that
  // removal calls.
  ClearContent();
  // Taken out of the member first, so a task that asks for the list while it is cleared finds
  // none.
  if (auto tasks = std::exchange(_taskList, nullptr)) tasks->Clear();
  if (_layerHandler) _layerHandler->OnDispose();
  built_ = false;
  _contentQueueIndex = -1;
  // Children are only forgotten, not disposed of; the layer doesn't own them.
  _childLayers.clear();
}

void Layer::AddChild(Layer* layer) {
  if (std::ranges::count(_childLayers, layer)) return D::Error("[Layer.AddChild] layer {0} exist!", layer->Name);
  layer->ParentLayer = this;
  _childLayers.push_back(layer);
}

void Layer::AddContent(Content* content, int64_t key) {
  if (key != Content::kNoKey) {
    // The one step that can fail comes before the content is touched.
    if (!_contentKeyMap.emplace(key, content).second)
      throw std::invalid_argument(Format("[Layer.AddContent] {0} has key {1} already", Name, key));
    content->LayerMapKey = key;
  }
  // A content that brings its own queue index keeps it; only -1 takes the layer's.
  if (content->ContentQueueIndex == -1) content->ContentQueueIndex = _contentQueueIndex;
  content->LayerId = ID;
  content->IndexInLayer = ContentCount();
  // Overwrites what the content had, so settings of its own must be made after it is added.
  content->Priority = DefaultLoadPriority;
  content->ReleaseMode = DefaultReleaseMode;
  content->DelayReleaseTime = DefaultDelayReleaseTime;
  _contentList.push_back(content);
}

void Layer::RemoveContent(Content* content) {
  // Also ends a nested call from a hook below, since the index is already -1 by then.
  if (content->IndexInLayer < 0) return;
  auto index = size_t(content->IndexInLayer);
  if (_contentList.empty()) {
    D::Error("[Layer.RemoveContent] this._contentList is empty!");
  } else if (index >= _contentList.size() || _contentList[index] != content) {
    return D::Error("[Layer.RemoveContent] {0} is not in {1}", content->Name(), Name);
  } else {
    // The last content fills the gap: removing B from [A, B, C] leaves [A, C], with C at 1. If it
    // is the last one itself, it gets its old index here and -1 afterwards, so the order of these
    // lines matters.
    _contentList[index] = _contentList.back();
    _contentList[index]->IndexInLayer = int(index);
    _contentList.pop_back();
    content->LayerId = content->IndexInLayer = -1;
  }
  // kNoKey is never in the map, so for a content without a key this erases nothing.
  _contentKeyMap.erase(std::exchange(content->LayerMapKey, Content::kNoKey));
  // Remove calls OnHide and OnRelease, and either may destroy the content.
  Ref<Content> living = content;
  ContentSystem::Inst().Remove(content);
  if (!living) return;
  // Its next use may be in another layer.
  if (content->ContentQueueIndex == _contentQueueIndex) content->ContentQueueIndex = -1;
  content->OnRemove();
  content->Free();
}

void Layer::ClearContent() {
  // One may take others with it, or bring new ones; but not for ever.
  constexpr int kMostRounds = 10;
  // Works on a copy, because removal reorders the list and hooks may remove others. The Ref shows
  // which are gone, and the layer id which have left or moved elsewhere. What hooks add is left to
  // the next round.
  for (int round = 0; round < kMostRounds && !_contentList.empty(); ++round)
    for (const Ref<Content>& content : std::vector<Ref<Content>>(_contentList.begin(), _contentList.end()))
      if (content && content->LayerId == ID) host::Guarded([&] { RemoveContent(content); });
  if (!_contentList.empty()) D::Error("[Layer.ClearContent] {0}: {1} contents keep coming", Name, _contentList.size());
  _contentList.clear();
  _contentKeyMap.clear();
}

bool Layer::SetContentId(int64_t oldKey, int64_t newKey) {
  Content* content = GetContentByKey(oldKey);
  // Equal keys count as success, provided the key is known.
  if (!content || oldKey == newKey) return content;
  // The new key goes in before the old one is erased, so a refusal leaves the content reachable as
  // before. Changing to kNoKey just drops the key.
  if (newKey != Content::kNoKey && !_contentKeyMap.emplace(newKey, content).second) {
    D::Error("[Layer.SetContentId] {0} has key {1} already", Name, newKey);
    return false;
  }
  _contentKeyMap.erase(oldKey);
  content->LayerMapKey = newKey;
  return true;
}

Content* Layer::GetContentByKey(int64_t key) const {
  auto found = _contentKeyMap.find(key);
  return found == _contentKeyMap.end() ? nullptr : found->second;
}

bool Layer::IsContentLoaded(int32_t key) const {
  const Content* content = GetContentByKey(key);
  return content && content->IsLoaded();
}

// Visits this layer's queues, then those of its children, at any depth. Without `all` only the
// showing queue is visited. A layer without queues is passed over, but its children aren't.
template <class Visit>
void Layer::EachQueue(bool all, bool includeChildren, const Visit& visit) const {
  // Asked each time: whoever is told may unload the map.
  for (QueueType type : {QueueType::Showing, QueueType::Loading, QueueType::Unloading})
    if (_contentQueueIndex >= 0 && (all || type == QueueType::Showing)) visit(_contentQueueIndex, type);
  for (size_t i = 0; includeChildren && i < _childLayers.size(); ++i) _childLayers[i]->EachQueue(all, true, visit);
}

// Appends to the list without clearing it, so several layers can be gathered into one.
void Layer::CollectShowingContent(std::vector<Content*>& list, uint32_t mask, bool includeChildren) const {
  EachQueue(false, includeChildren,
            [&](int index, QueueType type) { ContentSystem::Inst().CopyContentList(index, type, mask, list); });
}

void Layer::CollectAllContent(std::vector<Content*>& list, uint32_t mask, bool includeChildren) const {
  EachQueue(true, includeChildren,
            [&](int index, QueueType type) { ContentSystem::Inst().CopyContentList(index, type, mask, list); });
}

void Layer::NotifyShowingContent(SlgGame::IObjEventData& eventData, uint32_t mask, bool includeChildren) const {
  EachQueue(false, includeChildren,
            [&](int index, QueueType type) { ContentSystem::Inst().NotifyContent(index, type, eventData, mask); });
}

void Layer::NotifyAllContent(SlgGame::IObjEventData& eventData, uint32_t mask, bool includeChildren) const {
  EachQueue(true, includeChildren,
            [&](int index, QueueType type) { ContentSystem::Inst().NotifyContent(index, type, eventData, mask); });
}

void Layer::AddTask(std::shared_ptr<TaskBase> task) {
  if (!task) return;
  // The word class is needed: inside Layer, the plain name means the accessor.
  if (!_taskList) _taskList = std::make_shared<class TaskList>();
  task->OwnerLayer(this);
  _taskList->AddTask(std::move(task));
}

void Layer::RemoveTask(const TaskBase* task) {
  if (_taskList) _taskList->RemoveTask(task);
}

void Layer::Update() {
  // The copy keeps the list alive if a task disposes of the layer or replaces its list. The
  // children are walked by index for the same reason, as Dispose empties them.
  if (auto tasks = _taskList) tasks->RunOnUpdate();
  for (size_t i = 0; i < _childLayers.size(); ++i) _childLayers[i]->RunUpdate();
}

void Layer::LateUpdate() {
  if (auto tasks = _taskList) tasks->RunOnLateUpdate();
  for (size_t i = 0; i < _childLayers.size(); ++i) _childLayers[i]->RunLateUpdate();
}

void Layer::ComplainOnce(const char* missing) {
  // ContentSystem calls this for each refused content, so the flag keeps one badly set up layer
  // from flooding the log. It isn't reset by Dispose.
  if (!std::exchange(complained_, true)) D::Error("[Layer] {0} has no {1}: nothing in it is shown", Name, missing);
}

}  // namespace Velkin::BigSceneFx
