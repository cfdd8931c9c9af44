#include "resources/preload/PreloadPack.h"

#include "host/base/Clock.h"

namespace SlgGame::Preload {

using host::Clock;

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
    for (auto& item : _syncList) item->UpdateLoading();
    if (Clock::Time() - _completeTime <= LifeTime) return false;
    Release();
    return true;
  }
  return false;
}

void PreloadPack::StartLoad() {
  _startTime = Clock::Time();
  state = State::Loading;
  for (auto& item : _asyncList) item->Load();
}

void PreloadPack::UpdateLoading() {
  constexpr double kMaxSyncItemTime = 0.03;
  size_t count = 0, all = _asyncList.size() + _syncList.size();
  for (auto& item : _asyncList) {
    item->UpdateLoading();
    count += item->State == IPreloadItem::ResStatus::OK;
  }
  double end = Clock::RealTimeNowDouble() + kMaxSyncItemTime;
  bool inTime = true;
  for (auto& item : _syncList) {
    if (item->State == IPreloadItem::ResStatus::NONE) {
      if (!inTime) break;
      item->Load();
      inTime = Clock::RealTimeNowDouble() <= end;
    }
    ++count;
  }

  if (count == all) {
    _progress = 1;
    Complete(OnComplete);
    return;
  }
  float progress = float(count) / float(all);
  if (std::exchange(_progress, progress) != progress && OnProgress) OnProgress(progress);
  if (Clock::Time() - _startTime > MaxTime) Complete(OnTimeout);
}

void PreloadPack::Complete(const Func<void>& told) {
  _completeTime = Clock::Time();
  state = State::LoadComplete;
  if (told) told();
}

void PreloadPack::Release() {
  for (auto& item : _asyncList) item->Release();
  for (auto& item : _syncList) item->Release();
  _asyncList.clear(), _syncList.clear();
}

void PreloadPack::Pause() {
  if (state == State::Loading) state = State::Pause;
}

void PreloadPack::Resume() {
  if (state == State::Pause) state = State::Loading;
}

}  // namespace SlgGame::Preload
