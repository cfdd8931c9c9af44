/*
 * Takes a pack from its first update to its release. The first starts the asynchronous items;
 * later ones count those that arrived and begin the others within a time budget. When the count is
 * full or the time is up, the pack rests for LifeTime and then lets go of its items.
 */
#include "resources/preload/PreloadPack.h"

#include "host/base/Clock.h"

namespace SlgGame::Preload {

using host::Clock;

namespace {
// An item may add others to the pack, or release it.
template <class Visit>
void Each(const std::vector<std::shared_ptr<IPreloadItem>>& items, Visit visit) {
  // The size is read anew for items added meanwhile, and the copied pointer keeps an item alive
  // while its own visit empties the list.
  for (size_t i = 0; i < items.size(); ++i) visit(*std::shared_ptr(items[i]));
}
}  // namespace

void PreloadPack::AddItem(std::shared_ptr<IPreloadItem> item) {
  auto& list = item->IsAsync() ? _asyncList : _syncList;
  list.push_back(std::move(item));
}

bool PreloadPack::Update() {
  if (state == State::None) {
    StartLoad();
  } else if (state == State::Loading) {
    UpdateLoading();
  } else if (state == State::LoadComplete) {
    // What was only begun may still have to end.
    Each(_syncList, [](IPreloadItem& item) { item.UpdateLoading(); });
    return CheckRelease();
  }
  return false;
}

void PreloadPack::StartLoad() {
  _startTime = Clock::Time();
  state = State::Loading;
  _progress = 0;
  Each(_asyncList, [](IPreloadItem& item) { item.Load(); });
}

void PreloadPack::UpdateLoading() {
  size_t count = 0;
  Each(_asyncList, [&](IPreloadItem& item) {
    item.UpdateLoading();
    count += item.State == IPreloadItem::ResStatus::OK;
  });
  double end = Clock::RealTimeNow() + MaxSyncItemTime / 1000.0;
  bool inTime = true;
  Each(_syncList, [&](IPreloadItem& item) {
    if (item.State == IPreloadItem::ResStatus::NONE) {
      if (!inTime) return;
      item.Load();
      // Looked at after the step, so at least one is begun per frame, even if it takes 100
      // milliseconds by itself.
      inTime = Clock::RealTimeNow() <= end;
    }
    // Begun is enough here: a screen may still be in WAIT, and gets its UpdateLoading after
    // completion.
    ++count;
  });
  size_t all = _asyncList.size() + _syncList.size();
  // An empty pack is complete at once, 0 of 0. A step that released the pack leaves the count
  // above the total, hence not a test for equality.
  if (count >= all) {
    _progress = 1;
    Complete();
    if (OnComplete) OnComplete();
    return;
  }
  float progress = float(count) / float(all);
  // Stored first, so that GetProgress agrees with the callback. The final 1 is told by OnComplete
  // instead.
  const float before = std::exchange(_progress, progress);
  if (progress != before && OnProgress) OnProgress(progress);
  if (CheckTimeout()) Complete();
}

void PreloadPack::Complete() {
  _completeTime = Clock::Time();
  state = State::LoadComplete;
}

bool PreloadPack::CheckTimeout() {
  if (Clock::Time() - _startTime <= MaxTime) return false;
  if (OnTimeout) OnTimeout();
  return true;
}

bool PreloadPack::CheckRelease() {
  if (Clock::Time() - _completeTime <= LifeTime) return false;
  Release();
  return true;
}

void PreloadPack::Release() {
  // The lists are emptied before the items are released, and those still waiting are dropped with
  // them.
  for (auto& item : std::exchange(_asyncList, {})) item->Release();
  for (auto& item : std::exchange(_syncList, {})) item->Release();
}

void PreloadPack::Pause() {
  if (state == State::Loading) state = State::Pause;
}

void PreloadPack::Resume() {
  if (state == State::Pause) state = State::Loading;
}

}  // namespace SlgGame::Preload
