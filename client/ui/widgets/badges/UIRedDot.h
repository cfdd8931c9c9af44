#pragma once
// Badges that show a node of the tree, or one id of it, from Listen until the next one, StopListen or their disposal.
#include "ui/framework/controls/GameImage.h"
#include "ui/framework/controls/GameLabel.h"

namespace SlgGame {

// A dot, with a number up to 99, "..." or a symbol where it has the children "RedDotCount", "RedDotMore", "RedDotSymbol".
class UIRedDot : public VlkGame::GameUIComponent {
 public:
  UIRedDot& Listen(const std::string& path, int64_t id = -1, Func<void, int32_t> countCallBack = {});
  UIRedDot& StopListen();

  UIRedDot& SetShowCount(bool show);
  UIRedDot& SetCurrentShowCount(bool show);  // the labels alone; nobody hears of it
  UIRedDot& SetCount(int64_t count);         // by hand
  UIRedDot& SetSymbolShow(std::string_view symbol);
  void SetPause(bool pause);  // hidden meanwhile
  int64_t GetCurCount() const { return lastCount_; }

  void OnInit() override;
  void Dispose() override;
  using GameUIComponent::Dispose;

 private:
  void OnCount(int64_t count);
  void ShowNumber(bool number, bool more);
  void ShowSymbol(bool show);

  Ptr<VlkGame::GameImage> icon_;
  Ptr<VlkGame::GameLabel> count_, more_, symbolLabel_;
  int64_t lastCount_ = 0;
  bool showCount_ = true, isPause_ = false, showSymbol_ = false;
  std::string symbol_;
  Func<void, int32_t> countCallBack_;
};

// Its node shows while the count is positive.
class UISimapleRedDot : public VlkGame::GameUIComponent {
 public:
  UISimapleRedDot& Listen(const std::string& path, int64_t id = -1);
  UISimapleRedDot& StopListen();
  void PauseHide() { SetVisible(false); }
  void Continue();

  void Dispose() override;
  using GameUIComponent::Dispose;

 private:
  void OnCount(int64_t count);
  int64_t lastCount_ = 0;
};

}  // namespace SlgGame
