#pragma once
#include <vector>

#include "worldmap/scene/layers/Content.h"
#include "worldmap/scene/pools/IdMap.h"

namespace Velkin::BigSceneFx {

// One of a layer's three queues: contents that wait to be shown, that show, or that wait to be released. An entry has moved
// before its content's hook is called, so a hook may do anything to any queue; what it removes is not called any more. One that
// throws is logged, and the others have their turn.
class ContentQueue {
 public:
  enum class QueueType : int32_t { None, Loading, Showing, Unloading };
  using ContentSortType = Velkin::BigSceneFx::ContentSortType;

  struct Entry {
    QueueType queueType = QueueType::None;
    Content* content = nullptr;
    double startUnloadingTime = 0;  // game time
    int indexInList = -1;
    bool isNewContent = true;  // it wasn't initialised yet
    bool updated = false;      // it is in the list of those that are updated
    float sortKey = 0;
    uint32_t pass = 0;  // the last that had it, to load or to release it
  };
  using EntryMap = IdMap<Entry*>;  // by the content's id, one for all queues

  static constexpr float CheckUnloadingInterval = 0.25f;

  ContentQueue(QueueType type, int priority, int capacity, EntryMap& entryMap);
  ContentQueue(const ContentQueue&) = delete;
  void SetQueues(ContentQueue* /*loading*/, ContentQueue* showing, ContentQueue* /*unloading*/) { _showingQueue = showing; }

  ContentSortType SortType = ContentSortType::None;
  float SortDistanceThresholdSqr = 25;
  bool Enabled = true;  // else all three passes skip it
  int QueuePriority() const { return _queuePriority; }
  int Count() const { return int(_entryList.size()); }

  // None of these calls a hook.
  void AddContent(Content* content, bool checkExists);
  bool RemoveContent(Content* content);
  bool Contains(const Content* content) const { return Own(content->Id); }
  Entry* GetEntryByContentId(int id) const;  // in whatever queue
  static void MoveEntry(Entry* entry, ContentQueue& from, ContentQueue& to);
  void FastRemoveFromList(Entry* entry);
  void Clear();

  // Deadlines are in real time. Each pass treats at least one entry, and sets `timeout` where it stops at the deadline.
  void HandleLoading(double deadline, bool& timeout);
  void HandleUnloading(double deadline, bool force, bool& timeout);
  void HandleUpdate();
  static bool CanRelease(const Entry& entry, double gameTime);
  // Of a content that has left the queues.
  static void Release(Content* content);

  // Those whose flag shares a bit with the mask.
  void CopyTo(std::vector<Content*>& list, uint32_t mask) const;
  void Notify(SlgGame::IObjEventData& eventData, uint32_t mask);

 private:
  Entry* Own(int id) const;
  void Append(Entry* entry);
  void Forget(Entry* entry);
  void Sort();
  void SwapWithLast(size_t place);

  QueueType _queueType;
  int _queuePriority;
  std::vector<Entry*> _entryList;
  EntryMap& _entryMap;
  ContentQueue* _showingQueue = nullptr;  // where what has loaded goes

  bool _sortDirty = false;
  Vec3 _lastSortPos{Const::InvalidPos.x, 0, 0};
  std::vector<std::pair<int, Content*>> _updateList;  // with their ids, to ask for those that may be gone
  bool _updateListDirty = false;
  double _lastCheckUnloadingTime = 0;
  size_t _lastUnloadIndex = 0;
};

}  // namespace Velkin::BigSceneFx
