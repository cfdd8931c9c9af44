/*
 * Averages the progress of several loads and raises events when the average moves, when all are
 * complete or when they take too long. Start enters a group with the helper, whose Update then
 * calls the group's Update until the group completes or is disposed. Sources and listeners may
 * change or destroy the group meanwhile, so the loops go by index and the group checks itself
 * after outside calls.
 */
#include "game/LoadProgress.h"

#include <algorithm>

#include "engine/core/ClearMode.h"
#include "engine/core/D.h"
#include "host/base/Clock.h"

namespace SlgGame {

void LoadProgressGroup::Add(std::shared_ptr<ILoadProgressable> progress) {
  if (std::ranges::find(_progressList, progress) == _progressList.end()) _progressList.push_back(std::move(progress));
}

void LoadProgressGroup::Start() {
  _loaded = false;
  _currentProgress = 0;
  _startTime = host::Clock::Time();
  _warningCount = 1;
  LoadProgressHelper::Inst().AddProgressGroup(this);
}

void LoadProgressGroup::Dispose() { LoadProgressHelper::Inst().RemoveProgressGroup(this); }

void LoadProgressGroup::Update() {
  if (_loaded) return;
  float sum = 0;
  // Stays true for a group without sources, which therefore counts as loaded at its first update,
  // with no change of progress raised.
  bool complete = true;
  // A source or a listener may add to the group, or end it.
  const auto ended = [self = Ref(this), started = LoadProgressHelper::Inst().Has(this)] {
    return !self || LoadProgressHelper::Inst().Has(self) != started;
  };
  for (size_t i = 0; i < _progressList.size(); ++i) {
    // A copy of the pointer keeps the source alive if its own call destroys the group or makes the
    // list grow.
    std::shared_ptr<ILoadProgressable> progress = _progressList[i];
    progress->UpdateProgress();
    if (ended()) return;
    // A loaded source counts as 1 whatever its Progress says: one loaded, one at 0.5 and one at 0
    // give 1.5 / 3 = 0.5.
    sum += progress->IsLoaded() ? 1 : progress->Progress();
    complete &= progress->IsLoaded();
  }
  if (!_progressList.empty() && sum / float(_progressList.size()) != _currentProgress) {
    _currentProgress = sum / float(_progressList.size());
    OnProgressChanged(_currentProgress);
    if (ended()) return;
  }
  if (complete) {
    // Set, and the group taken off the list, before OnLoaded, so a listener that calls Start again
    // isn't undone here.
    _loaded = true;
    Dispose();
    OnLoaded();
  } else if (Timeout > 0 && host::Clock::Time() - _startTime > Timeout * float(_warningCount)) {
    if (EnablePrintLogWhenTimeout) {
      PrintUnfinishedItemLog();
      // Moves the next limit on: with Timeout 10 the limits are 10, then 20, then 30 seconds.
      ++_warningCount;
    }
    OnTimeout();
  }
}

void LoadProgressGroup::PrintUnfinishedItemLog() const {
  std::string text =
      host::Format("{0} TimeoutCount:{1} TotaoItem: {2}, Unfinished Item: \n", Name, _warningCount, _progressList.size());
  for (size_t i = 0; i < _progressList.size(); ++i)
    if (!_progressList[i]->IsLoaded())
      text += host::Format("Index:{0},Name:{1},Progress:{2}\n", i, _progressList[i]->Name(), _progressList[i]->Progress());
  VlkGame::D::Error(text);
}

LoadProgressHelper& LoadProgressHelper::Inst() {
  // Never destroyed, so a static group's destructor can still reach it when the program ends.
  static auto* inst = new LoadProgressHelper;
  return *inst;
}

bool LoadProgressHelper::Has(const LoadProgressGroup* group) const {
  return std::ranges::find(_progressGroupList, group, &Ref<LoadProgressGroup>::get) != _progressGroupList.end();
}

void LoadProgressHelper::AddProgressGroup(LoadProgressGroup* group) {
  if (!Has(group)) _progressGroupList.push_back(group);
  Enable(true);
}

void LoadProgressHelper::RemoveProgressGroup(LoadProgressGroup* group) {
  std::erase_if(_progressGroupList, [&](auto& entry) { return entry.get() == group; });
}

void LoadProgressHelper::Update() {
  if (_progressGroupList.empty()) {
    Enable(false);
    return;
  }
  // From the last on: a group that ends takes itself out.
  for (size_t i = _progressGroupList.size(); i-- > 0;)
    if (i < _progressGroupList.size())
      if (LoadProgressGroup* group = _progressGroupList[i].get()) group->Update();
}

void LoadProgressHelper::Clear(int mode) {
  if (mode == ClearMode::ForLogin) _progressGroupList.clear();
}

}  // namespace SlgGame
