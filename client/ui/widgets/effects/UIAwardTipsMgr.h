#pragma once
#include <deque>

#include "ui/framework/GameUIComponent.h"

namespace SlgGame {

// Hides by itself, with its node's tweens, when it has been shown long enough.
class UIAwardTip : public VlkGame::GameUIComponent {
 public:
  static constexpr float MaxDuration = 1.266f;
  Func<void, UIAwardTip*> OnHideCallBack;  // once

  void OnShow(const std::any& param) override;
  void OnHide() override;
  void OnUpdate() override;

 private:
  float _duration = 0;
  int agedIn_ = -1;  // that frame: its screen updates it too
  bool _isHiding = false;
};

// Tips that appear one below the other, from where the child "Template" stands. As one goes, the rest move up.
class UIAwardTipsMgr : public host::Component {
  DESCRIBE(UIAwardTipsMgr, host::Component)

 public:
  using Tip = std::shared_ptr<UIAwardTip>;
  static constexpr int TipsMaxCount = 5;
  static constexpr float AddInterval = 0.233f, MoveDuration = 0.167f;

  // The callback fills a tip that appears; it gets the tip's first child.
  void SetData(VlkGame::UILogicBase* uiLogic, Func<void, host::GameObject*> addTipCallBack);
  // Asks for one, however often it is called until that appears: ask again from the callback.
  void AddTip() { _isNeedAddTip = true; }
  void CacheTip(UIAwardTip* tip);
  Tip GetTip();
  void TryAddTip();
  void UpdateShowTip();
  void CalcShowTipPos();

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Awake() override;
  void OnEnable() override;
  void Update() override;
  void OnDisable() override;
  void OnCopied(const host::Copies& copies) override;

 private:
  Ref<host::GameObject> _tipTemplate;
  float _tipHeight = 0, _addCD = 0;
  host::Vec2 _firstTipPos{0};
  Ref<VlkGame::UILogicBase> _uiLogicBase;
  Func<void, host::GameObject*> _addTipCallBack;
  bool _isNeedAddTip = false, _isNeedScrollTip = false;
  std::vector<Tip> _tipShowing;  // from the top
  std::deque<Tip> _tipCache;
};

}  // namespace SlgGame
