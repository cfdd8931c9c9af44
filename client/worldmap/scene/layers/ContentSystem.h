#pragma once
#include <memory>
#include <vector>

#include "worldmap/scene/layers/ContentQueue.h"
#include "worldmap/scene/systems/SystemBase.h"

namespace Velkin::BigSceneFx {

// Shows and releases the contents of all layers, as many in a frame as its budget allows, those of the highest priority
// first. A queue index names the three queues of one layer.
class ContentSystem : public SystemBase {
 public:
  using QueueType = ContentQueue::QueueType;
  static constexpr int MAX_QUEUE_NUM = 64;

  static ContentSystem& Inst();

  float MaxContentLoadingTimePerframe = 1.0f / 90;  // real seconds
  // True lifts the budget for the next two frames; false takes one of them back.
  bool ForceCompleteLoadingNextFrame() const { return _fullLoadingCounter > 0; }
  void ForceCompleteLoadingNextFrame(bool force) { _fullLoadingCounter = force ? 2 : _fullLoadingCounter - 1; }
  bool ForceCompleteUnloadingNextFrame() const { return _fullUnloadingCounter > 0; }
  void ForceCompleteUnloadingNextFrame(bool force) { _fullUnloadingCounter = force ? 2 : _fullUnloadingCounter - 1; }

  // -1 where there are too many.
  int CreateQueue(int priority, int initCapacity);
  // All four throw std::out_of_range for an index that names no queues.
  void SetQueueContentSortType(int queueIndex, ContentSortType sortType);
  void CopyContentList(int queueIndex, QueueType type, uint32_t mask, std::vector<Content*>& list);
  void NotifyContent(int queueIndex, QueueType type, SlgGame::IObjEventData& eventData, uint32_t mask);
  void GetCounts(int queueIndex, int& showing, int& loading, int& unloading);

  void RequestShow(Content* content);
  void RequestHide(Content* content);
  // Hides and releases it at once.
  void Remove(Content* content);

  void Update() override;
  void Dispose() override;

 private:
  struct Triplet {
    Triplet(int priority, int capacity, ContentQueue::EntryMap& entries);
    ContentQueue* Of(QueueType type);
    ContentQueue loading, showing, unloading;
  };

  ContentSystem() { _allContentMap.reserve(3000); }
  Triplet& At(int queueIndex, const char* complaint);
  ContentQueue::Entry* EntryOf(const Content& content, const char* operation) const;

  std::vector<std::unique_ptr<Triplet>> _triplets;
  std::vector<Triplet*> _byPriority;  // takes in new ones when a frame begins
  // A content's hook may unload the map: its queue must outlast that call.
  std::vector<std::unique_ptr<Triplet>> disposed_;
  ContentQueue::EntryMap _allContentMap;
  int _fullLoadingCounter = 0, _fullUnloadingCounter = 0;
};

}  // namespace Velkin::BigSceneFx
