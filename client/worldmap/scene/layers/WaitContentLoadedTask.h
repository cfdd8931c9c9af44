#pragma once
#include <span>

#include "worldmap/scene/layers/Content.h"
#include "worldmap/scene/layers/TaskList.h"

namespace Velkin::BigSceneFx {

// Calls back once all its contents are loaded, or when it has waited long enough.
class WaitContentLoadedTask : public TaskBase {
 public:
  Action<> CompleteCallback;
  float MaxWaitTime = 10;  // real seconds, from its first run

  void AddContent(Content* content) { _contentList.emplace_back(content); }
  void AddContent(std::span<Content* const> contents) { _contentList.insert(_contentList.end(), contents.begin(), contents.end()); }
  void SetContentList(std::span<Content* const> contents) { _contentList.assign(contents.begin(), contents.end()); }

  void Execute_OnUpdate() override;
  bool isOver() const override { return _isOver; }

 private:
  std::vector<Ref<Content>> _contentList;
  bool _isOver = false;
  double _startTime = -1;
};

}  // namespace Velkin::BigSceneFx
