/*
 * Drives contents through loading, showing and unloading for a number of independent queue sets,
 * under one time budget per frame. Requests from outside only move entries between the three
 * queues of a set, while the per-frame update initialises, shows, updates and releases them;
 * immediate removal is the exception and releases on the spot. One map of entries is common to all
 * sets, so a content is in at most one queue. Content hooks may call back in here at nearly any
 * point, even to dispose of everything, so state is settled before they run and checked again
 * afterwards.
 */
#include "worldmap/scene/layers/ContentSystem.h"

#include <algorithm>

#include "engine/core/D.h"
#include "host/base/Clock.h"
#include "host/base/Guarded.h"
#include "worldmap/scene/Scene.h"
#include "worldmap/scene/layers/LayerSystem.h"

namespace Velkin::BigSceneFx {

ContentSystem::Triplet::Triplet(int priority, int capacity, ContentQueue::EntryMap& entries)
    : loading(QueueType::Loading, priority, capacity, entries),
      showing(QueueType::Showing, priority, capacity, entries),
      unloading(QueueType::Unloading, priority, capacity, entries) {
  for (ContentQueue* queue : {&loading, &showing, &unloading}) queue->SetQueues(&loading, &showing, &unloading);
}

// Null for None, which the callers that take a type from outside treat as nothing to do.
ContentQueue* ContentSystem::Triplet::Of(QueueType type) {
  return type == QueueType::Loading     ? &loading
         : type == QueueType::Showing   ? &showing
         : type == QueueType::Unloading ? &unloading
                                        : nullptr;
}

ContentSystem& ContentSystem::Inst() {
  // Never deleted, so it can still be used while other static objects are destroyed at exit.
  static ContentSystem* system = new ContentSystem;
  return *system;
}

int ContentSystem::CreateQueue(int priority, int initCapacity) {
  if (_triplets.size() == MAX_QUEUE_NUM) {
    VlkGame::D::Error("ContentSystem.CreateQueue size > {0}", MAX_QUEUE_NUM);
    return -1;
  }
  // Held by pointer, so _byPriority's raw pointers stay good when the vector grows. Sets aren't
  // removed singly, which keeps the returned index valid until Dispose.
  _triplets.push_back(std::make_unique<Triplet>(priority, initCapacity, _allContentMap));
  return int(_triplets.size()) - 1;
}

ContentSystem::Triplet& ContentSystem::At(int queueIndex, const char* complaint) {
  // The cast turns -1 into a huge number, so one comparison catches both ends.
  if (size_t(queueIndex) >= _triplets.size()) throw std::out_of_range(complaint);
  return *_triplets[size_t(queueIndex)];
}

void ContentSystem::SetQueueContentSortType(int queueIndex, ContentSortType sortType) {
  // Only the loading queue ever sorts; the others keep no order.
  At(queueIndex, "SetQueueContentSortType Invalid queueIndex！！！").loading.SortType = sortType;
}

void ContentSystem::CopyContentList(int queueIndex, QueueType type, uint32_t mask, std::vector<Content*>& list) {
  if (ContentQueue* queue = At(queueIndex, "CopyContentList Invalid queueIndex!!!").Of(type)) queue->CopyTo(list, mask);
}

void ContentSystem::NotifyContent(int queueIndex, QueueType type, SlgGame::IObjEventData& eventData, uint32_t mask) {
  if (ContentQueue* queue = At(queueIndex, "NotifyContent Invalid queueIndex!!!").Of(type)) queue->Notify(eventData, mask);
}

void ContentSystem::GetCounts(int queueIndex, int& showing, int& loading, int& unloading) {
  Triplet& queues = At(queueIndex, "GetCounts Invalid queueIndex!!!");
  showing = queues.showing.Count();
  loading = queues.loading.Count();
  unloading = queues.unloading.Count();
}

ContentQueue::Entry* ContentSystem::EntryOf(const Content& content, const char* operation) const {
  auto found = _allContentMap.find(content.Id);
  if (found == _allContentMap.end()) return nullptr;
  // An entry has this type only between leaving one list and joining the next, so finding it here
  // means a move was left half done.
  if (found->second->queueType == QueueType::None)
    throw std::logic_error(Format("[ContentSystem.{0}] content in ContentQueue.QueueType.None!!", operation));
  return found->second;
}

void ContentSystem::RequestShow(Content* content) {
  // Remove is under way: a hook that asks to show the content again would put it back in a queue
  // just as it is being released.
  if (content->isLeaving_) return;
  if (size_t(content->ContentQueueIndex) >= _triplets.size()) {
    if (Layer* layer = LayerSystem::Inst().GetLayer(content->LayerId)) layer->ComplainOnce("content queue");
    else VlkGame::D::Error("[ContentSystem.RequestShow] {0} has no content queue", content->Name());
    return;
  }
  Triplet& queues = *_triplets[size_t(content->ContentQueueIndex)];
  // One that is loading or showing already stays where it is. One waiting for release goes back to
  // loading with its entry intact, so it gets OnShow again but no second OnInit.
  ContentQueue::Entry* entry = EntryOf(*content, "RequestShow");
  if (!entry) queues.loading.AddContent(content, true);
  else if (entry->queueType == QueueType::Unloading) ContentQueue::MoveEntry(entry, queues.unloading, queues.loading);
}

void ContentSystem::RequestHide(Content* content) {
  ContentQueue::Entry* entry = EntryOf(*content, "RequestHide");
  if (!entry || entry->queueType == QueueType::Unloading) return;
  Triplet& queues = At(content->ContentQueueIndex, "RequestHide Invalid queueIndex!!!");
  // Read before the move, which overwrites the type. A content that was still loading is moved
  // too, but gets no OnHide, as it never showed.
  bool showed = entry->queueType == QueueType::Showing;
  ContentQueue::MoveEntry(entry, *queues.Of(entry->queueType), queues.unloading);
  // Starts the delay that CanRelease measures. It is set before OnHide, so the entry is complete
  // even if the hook throws.
  entry->startUnloadingTime = host::Clock::Time();
  if (showed) content->OnHide();
}

void ContentSystem::Remove(Content* content) {
  // Puts the flag back to what it was, not to false: a Remove nested in a hook must not lift the
  // guard of the outer one.
  struct Leave {
    ~Leave() {
      if (content) content->isLeaving_ = before;
    }
    Ref<Content> content;
    bool before;
  } leave{content, std::exchange(content->isLeaving_, true)};
  // One that fails has to go all the same, or it would be initialised anew without ever having been released.
  host::Guarded([&] { RequestHide(content); });
  // Who heard of that may have removed it himself.
  ContentQueue::Entry* entry = leave.content ? EntryOf(*content, "Remove") : nullptr;
  // A content that was in no queue ends here and gets no OnRelease.
  if (!entry) return;
  At(content->ContentQueueIndex, "Remove Invalid queueIndex!!!").Of(entry->queueType)->RemoveContent(content);
  host::Guarded([&] { ContentQueue::Release(content); });
}

void ContentSystem::Update() {
  // Queues set aside by Dispose are destroyed only now, when the hook that may have caused it has
  // long returned.
  disposed_.clear();
  if (_triplets.empty()) return;
  // New sets are appended to _triplets, so those from _byPriority's size on are the ones not yet
  // ranked.
  for (size_t i = _byPriority.size(); i < _triplets.size(); ++i) {
    auto priority = [](const Triplet* queues) { return queues->loading.QueuePriority(); };
    // Highest priority first, and equals in order of creation: a new 5 in 9, 5, 5, 1 goes just
    // before the 1.
    _byPriority.insert(std::ranges::upper_bound(_byPriority, priority(_triplets[i].get()), std::greater(), priority),
                       _triplets[i].get());
  }

  // The map hears of another level later in this frame. What shows now would load for the old one: hundreds of models that nobody
  // sees after a jump to far above, with all that is to be seen behind them.
  const bool mayShow = !Scene() || !Scene()->currentKnow.IsLodChanged;
  double deadline = host::Clock::RealTimeNow() + MaxContentLoadingTimePerframe;
  bool allLoading = mayShow && _fullLoadingCounter > 0, allUnloading = _fullUnloadingCounter > 0;
  // Each bool takes off 1 or 0. A frame in which nothing may show doesn't use up a full loading
  // frame.
  _fullLoadingCounter -= allLoading;
  _fullUnloadingCounter -= allUnloading;

  bool timeout = false;
  // The size is read anew in each round because a hook may call Dispose, which empties the list
  // and so ends the loop.
  for (size_t i = 0; i < _byPriority.size() && mayShow && !timeout; ++i)
    _byPriority[i]->loading.HandleLoading(allLoading ? INFINITY : deadline, timeout);
  // The first queue has its turn even when showing took all the time.
  for (size_t i = 0; i < _byPriority.size() && (i == 0 || !timeout); ++i)
    _byPriority[i]->unloading.HandleUnloading(allUnloading ? INFINITY : deadline, allUnloading, timeout);
  // Updates have no budget and run even after a timeout.
  for (size_t i = 0; i < _byPriority.size(); ++i) _byPriority[i]->showing.HandleUpdate();
}

void ContentSystem::Dispose() {
  // Clear calls no hooks, so contents still queued here are dropped without OnHide or OnRelease.
  for (auto& queues : _triplets)
    for (ContentQueue* queue : {&queues->loading, &queues->showing, &queues->unloading}) queue->Clear();
  _byPriority.clear();
  // Set aside rather than destroyed, since a queue's own pass may be further up the call stack.
  disposed_ = std::exchange(_triplets, {});
  SystemBase::Dispose();
}

}  // namespace Velkin::BigSceneFx
