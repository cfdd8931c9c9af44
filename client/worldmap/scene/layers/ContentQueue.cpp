/*
 * Keeps the contents of one stage (waiting to load, showing, or waiting to be released) and moves
 * them on a few at a time. The queues of a system share one map from content id to entry, and the
 * entry records which queue has it and at what place in that queue's list. Loading takes entries
 * from the back of the list and hands them to the showing queue; unloading walks the list and
 * drops what may go; updating runs over a separate list that is rebuilt when marked stale. Hooks
 * can change the queues under a running loop, so contents are looked up again by id.
 */
#include "worldmap/scene/layers/ContentQueue.h"

#include <algorithm>

#include "engine/core/D.h"
#include "facade/BigScene.h"
#include "host/base/Clock.h"
#include "host/base/Guarded.h"
#include "util/pools/ListPool.h"
#include "worldmap/scene/pools/ObjectPool.h"

namespace Velkin::BigSceneFx {
namespace {

// Shared by the loading and unloading passes of all queues, so a mark left by one pass doesn't
// match another's. It is raised before use: the first pass is 1, and a fresh entry's 0 doesn't
// count as visited.
uint32_t passes = 0;

// An infinite deadline means no limit, and then the clock isn't even read.
bool IsPast(double deadline) { return std::isfinite(deadline) && host::Clock::RealTimeNow() > deadline; }

}  // namespace

ContentQueue::ContentQueue(QueueType type, int priority, int capacity, EntryMap& entryMap)
    : _queueType(type), _queuePriority(priority), _entryMap(entryMap) {
  // A negative capacity would turn into a huge size_t and make reserve throw.
  _entryList.reserve(size_t(std::max(capacity, 0)));
}

ContentQueue::Entry* ContentQueue::GetEntryByContentId(int id) const {
  auto found = _entryMap.find(id);
  return found == _entryMap.end() ? nullptr : found->second;
}

// The shared map also finds entries of other queues, so the slot in this list must hold the very
// same entry. An index of -1 becomes a huge size_t and fails the range check.
ContentQueue::Entry* ContentQueue::Own(int id) const {
  Entry* entry = GetEntryByContentId(id);
  return entry && size_t(entry->indexInList) < _entryList.size() && _entryList[size_t(entry->indexInList)] == entry ? entry
                                                                                                                    : nullptr;
}

// With checkExists a duplicate id is logged and ignored; without it, it throws.
void ContentQueue::AddContent(Content* content, bool checkExists) {
  if (_entryMap.contains(content->Id)) {
    if (!checkExists) throw std::logic_error(Format("content {0} is in a queue already", content->Id));
    return VlkGame::D::Error("[ContentQueue.AddContent] content {0} exist!", content->Id);
  }
  Entry* entry = ObjectPool<Entry>::Inst().CreateObject();
  entry->content = content;
  _entryMap.emplace(content->Id, entry);
  Append(entry);
  if (SortType == ContentSortType::SortByViewDistance ||
      (SortType == ContentSortType::SortByPriority && content->Priority != Resources::LoadPriority::Default))
    _sortDirty = true;
}

void ContentQueue::Append(Entry* entry) {
  entry->queueType = _queueType;
  entry->indexInList = Count();
  _entryList.push_back(entry);
  if (entry->content->NeedUpdate()) _updateListDirty = true;
}

// Takes constant time but not the order: removing A from [A, B, C] leaves [C, B], with C at index
// 0. The entry must be in this list. It may be the last one itself, which is why its index is set
// to -1 only after the moved entry got its new one.
void ContentQueue::FastRemoveFromList(Entry* entry) {
  Entry* last = _entryList.back();
  _entryList[size_t(entry->indexInList)] = last;
  last->indexInList = entry->indexInList;
  _entryList.pop_back();
  entry->indexInList = -1;
  entry->queueType = QueueType::None;
  // An entry that was being updated leaves a stale pair in the update list; the mark makes
  // HandleUpdate check by id and rebuild.
  if (std::exchange(entry->updated, false)) _updateListDirty = true;
}

void ContentQueue::MoveEntry(Entry* entry, ContentQueue& from, ContentQueue& to) {
  from.FastRemoveFromList(entry);
  to.Append(entry);
}

// The id has to be read before the entry is reset, as that clears its content pointer. The reset
// also makes a reused entry count as new and unvisited.
void ContentQueue::Forget(Entry* entry) {
  _entryMap.erase(entry->content->Id);
  *entry = {};
  ObjectPool<Entry>::Inst().Release(entry);
}

bool ContentQueue::RemoveContent(Content* content) {
  Entry* entry = Own(content->Id);
  if (!entry) return false;
  FastRemoveFromList(entry);
  Forget(entry);
  return true;
}

void ContentQueue::Clear() {
  for (Entry* entry : _entryList) Forget(entry);
  _entryList.clear();
  _updateList.clear();
}

// The one to show first comes last.
void ContentQueue::Sort() {
  // Priorities are read again only after a change was marked; the key grows with the priority, so
  // the highest ends up at the back.
  if (SortType == ContentSortType::SortByPriority && _sortDirty) {
    for (Entry* entry : _entryList) entry->sortKey = float(entry->content->Priority);
  } else if (SortType == ContentSortType::SortByViewDistance && Facade::Common::GetTargetViewPos) {
    Vec3 view = Facade::Common::GetTargetViewPos(), moved = view - _lastSortPos;
    if (!_sortDirty && glm::dot(moved, moved) >= SortDistanceThresholdSqr) return;
    _lastSortPos = view;
    for (Entry* entry : _entryList) {
      // Distance is |x| + |z|, with height left out, and negated so that the nearest sorts last: 3
      // and 4 apart gives -7, which comes after -10. A NaN would break the sort's ordering, so it
      // becomes the farthest of all.
      Vec3 apart = host::Abs(entry->content->GetPosition() - view);
      entry->sortKey = std::isnan(apart.x + apart.z) ? -INFINITY : -(apart.x + apart.z);
    }
  } else {
    return;
  }
  _sortDirty = false;
  if (std::ranges::is_sorted(_entryList, {}, &Entry::sortKey)) return;
  std::ranges::sort(_entryList, {}, &Entry::sortKey);
  // Own and FastRemoveFromList rely on these indices, so they must follow each reordering.
  for (size_t i = 0; i < _entryList.size(); ++i) _entryList[i]->indexInList = int(i);
}

// Parks an entry this pass has already had at the front, so that the back offers another one. That
// spoils the order, hence the mark for the next Sort.
void ContentQueue::SwapWithLast(size_t place) {
  std::swap(_entryList[place], _entryList.back());
  _entryList[place]->indexInList = int(place);
  _entryList.back()->indexInList = Count() - 1;
  _sortDirty = true;
}

void ContentQueue::HandleLoading(double deadline, bool& timeout) {
  if (!Enabled || _entryList.empty()) return;
  Sort();
  const uint32_t pass = ++passes;
  // A content that hides and shows itself as it is shown waits for the next frame, or this one might never end.
  size_t returned = 0;
  while (returned < _entryList.size()) {
    // Slots below `returned` hold entries already seen in this pass. The loop ends when they fill
    // the whole list.
    Entry* entry = _entryList.back();
    if (std::exchange(entry->pass, pass) == pass) {
      SwapWithLast(returned++);
      continue;
    }
    Content* content = entry->content;
    // Copied first, since OnInit may destroy the content, and the id is then the only way to ask
    // for it.
    int id = content->Id;
    if (std::exchange(entry->isNewContent, false)) {
      host::Guarded([&] { content->OnInit(); });
      entry = Own(id);
    }
    // Null if OnInit took the content out of this queue. If it was removed and added again, the
    // entry is a fresh one, and has to be initialised before it may show.
    if (entry && !entry->isNewContent) {
      MoveEntry(entry, *this, *_showingQueue);
      Ref<Content> living = content;
      host::Guarded([&] { content->OnShow(); });
      // Asked again because OnShow may have changed the answer that Append got.
      if (living && content->NeedUpdate()) _showingQueue->_updateListDirty = true;
    }
    if (IsPast(deadline)) {
      timeout = true;
      return;
    }
  }
}

// With a delay of 2, a content hidden at 10 stays at 11.5 and may go at 12. The mode with position
// also wants it out of the viewport by then.
bool ContentQueue::CanRelease(const Entry& entry, double gameTime) {
  const Content& content = *entry.content;
  if (content.ReleaseMode == EContentReleaseMode::Immediate) return true;
  if (gameTime - entry.startUnloadingTime < content.DelayReleaseTime) return false;
  return content.ReleaseMode != EContentReleaseMode::DelayReleaseByTimeAndPos || content.GetViewportPos() <= Const::VPOS_OUT;
}

void ContentQueue::Release(Content* content) {
  // Clears the flag even when OnRelease throws, and leaves it alone if the content is gone by
  // then.
  struct Mark {
    ~Mark() {
      if (content) content->IsUnloadingBySystem = false;
    }
    Ref<Content> content;
  } mark{content};
  content->IsUnloadingBySystem = true;
  content->OnRelease();
}

void ContentQueue::HandleUnloading(double deadline, bool force, bool& timeout) {
  double now = host::Clock::Time();
  // Forcing skips the wait between checks, but CanRelease still decides for each entry.
  if (!Enabled || (!force && now - _lastCheckUnloadingTime < CheckUnloadingInterval)) return;
  _lastCheckUnloadingTime = now;
  if (_entryList.empty()) return;
  const uint32_t pass = ++passes;
  // Goes on where the last pass stopped. The list may have shrunk since: index 5 in a list of 3
  // starts at 2. An empty list has returned above, or this would divide by zero.
  for (_lastUnloadIndex %= _entryList.size(); _lastUnloadIndex < _entryList.size();) {
    Entry* entry = _entryList[_lastUnloadIndex];
    if (entry->pass != pass && CanRelease(*entry, now)) {
      Content* content = entry->content;
      const int id = content->Id;
      FastRemoveFromList(entry);
      Forget(entry);
      host::Guarded([&] { Release(content); });
      // One that shows and hides itself as it is released waits for the next pass, or this one might never end.
      if (Entry* returned = Own(id)) returned->pass = pass;
    } else {
      // Advances only past an entry that stays; after a removal the former last entry sits in this
      // slot and is looked at next.
      ++_lastUnloadIndex;
    }
    if (IsPast(deadline)) {
      timeout = true;
      return;
    }
  }
}

void ContentQueue::HandleUpdate() {
  if (!Enabled) return;
  // The mark is cleared before the rebuild, so one set by an OnUpdate below lasts until the next
  // frame.
  if (std::exchange(_updateListDirty, false)) {
    _updateList.clear();
    for (Entry* entry : _entryList)
      if ((entry->updated = entry->content->NeedUpdate())) _updateList.emplace_back(entry->content->Id, entry->content);
  }
  for (size_t i = 0; i < _updateList.size(); ++i) {
    auto [id, content] = _updateList[i];
    // While nothing is marked, no updated entry has left and the pointers hold. Once marked, the
    // id is asked for before the content is touched. Contents that join during the loop wait for
    // the next rebuild.
    if ((!_updateListDirty || Own(id)) && content->UpdatePerframe) host::Guarded([&] { content->OnUpdate(); });
  }
}

void ContentQueue::CopyTo(std::vector<Content*>& list, uint32_t mask) const {
  for (const Entry* entry : _entryList)
    if (entry->content->Flag & mask) list.push_back(entry->content);
}

void ContentQueue::Notify(SlgGame::IObjEventData& eventData, uint32_t mask) {
  if (_entryList.empty()) return;
  // Ids are gathered first because OnEvent may change the list. Those that left meanwhile are
  // skipped, and those that joined aren't told.
  std::vector<int> ids = Utils::ListPool<int>::Claim();
  for (const Entry* entry : _entryList)
    if (entry->content->Flag & mask) ids.push_back(entry->content->Id);
  for (int id : ids)
    if (Entry* entry = Own(id)) host::Guarded([&] { entry->content->OnEvent(eventData); });
  Utils::ListPool<int>::Release(ids);
}

}  // namespace Velkin::BigSceneFx
