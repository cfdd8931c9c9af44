#pragma once
// Waits for several loads at once: a group adds their progress up, and says when all are complete. Main thread only.
#include <memory>
#include <string>
#include <vector>

#include "engine/core/VlkModule.h"
#include "host/base/Action.h"

namespace SlgGame {

// One load.
class ILoadProgressable {
 public:
  virtual ~ILoadProgressable() = default;
  virtual std::string Name() const = 0;
  virtual bool IsLoaded() const = 0;
  virtual float Progress() const = 0;  // 0 to 1
  virtual void UpdateProgress() {}     // before the others are asked, each frame
};

class LoadProgressGroup : public host::Tracked {
 public:
  explicit LoadProgressGroup(std::string name) : Name(std::move(name)) {}
  ~LoadProgressGroup() { Dispose(); }

  void Add(std::shared_ptr<ILoadProgressable> progress);
  void Start();    // from the beginning, also when it had ended
  void Dispose();  // nobody is called any more
  void Update();

  const std::string Name;
  float CurrentProgress() const { return _currentProgress; }
  bool IsLoaded() const { return _loaded; }
  Action<float> OnProgressChanged;
  Action<> OnLoaded;

  // Seconds of game time after which OnTimeout is raised, again and again; 0 for never.
  float Timeout = 0;
  Action<> OnTimeout;
  bool EnablePrintLogWhenTimeout = true;  // with what is missing
  void PrintUnfinishedItemLog() const;

 private:
  std::vector<std::shared_ptr<ILoadProgressable>> _progressList;
  float _currentProgress = 0;
  double _startTime = 0;
  int _warningCount = 1;
  bool _loaded = false;
};

// Moves all started groups on.
class LoadProgressHelper : public VlkGame::VlkModule {
 public:
  static LoadProgressHelper& Inst();

  void AddProgressGroup(LoadProgressGroup* group);
  void RemoveProgressGroup(LoadProgressGroup* group);
  bool Has(const LoadProgressGroup* group) const;

  void Update() override;
  void Dispose() override { _progressGroupList.clear(); }
  void Clear(int mode) override;  // only for the next login
  bool NeedUpdate() const override { return true; }

 private:
  std::vector<Ref<LoadProgressGroup>> _progressGroupList;
};

}  // namespace SlgGame
