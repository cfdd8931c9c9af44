#pragma once
#include "ui/framework/controls/GameProgressBar.h"

namespace SlgGame {

// A bar that fills by the server's clock. At its end it calls back once, and is empty again.
class GameSmoothProgressBar : public VlkGame::GameProgressBar {
 public:
  bool StopOnHide = true;

  // When it is full, and how long all of it takes; in seconds with `isTransToMS`. One that is over already stays full and
  // calls nobody.
  void StartPlay(int64_t endTimeMS, int64_t needTimeMS, Func<void> callback = {}, bool isTransToMS = false);
  void StopPlay();
  float CalcProgress() const;  // below 0 before its time has begun

  void OnHide() override;
  using GameProgressBar::Dispose;
  void Dispose() override;

 private:
  void OnTick();
  int64_t _endTimeMS = 0, _needTimeMS = 0;
  Func<void> _endTimeCallBack;
};

}  // namespace SlgGame
