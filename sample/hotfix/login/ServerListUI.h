/*
 * Declares the server screen, which keeps a filtered view of LoginMod's servers and a countdown
 * that may enter one by itself.
 */
#pragma once
#include "sample/hotfix/login/ServerList.h"
#include "ui/framework/UILogicBase.h"
#include "ui/framework/controls/GameButton.h"
#include "ui/framework/controls/GameCountDown.h"
#include "ui/framework/controls/GameInputField.h"
#include "ui/framework/lists/GameTileLoop.h"

namespace SlgGame::Hotfix {

// All servers, by group and by name. Left alone, it soon enters the recommended one.
class ServerListUI : public VlkGame::UILogicBase {
 public:
  // Update has to look for a press in each frame, or the countdown would miss it.
  ServerListUI() { NeedUpdateByFrame = true; }
  void OnInit() override;
  void OnShow(const std::any& param) override;
  void OnHide() override;
  void Update() override;

 protected:
  void Controllers(VlkGame::UIControllerList& ui) override;

 private:
  // The values are also the indices of tabs_, so their order is that of the tabs on the screen.
  // Groups is the number of them and must stay last.
  enum Group { Open, Own, Full, All, Groups };

  bool Has(int group, const ServerInfo& server) const;
  void SelectGroup(GameObject* tab);
  void ShowGroup(int group);
  void ShowServers();
  void FillList();
  void ShowServer(GameObject* item, int index);
  void Ask(GameObject* item);
  void EnterRecommended();
  void StopCountDown();

  Ptr<VlkGame::GameLabel> count_, none_, recommended_, hint_;
  Ptr<VlkGame::GameUIComponent> badge_;
  Ptr<VlkGame::GameCountDown> countDown_;
  Ptr<VlkGame::GameButton> enter_, menu_, settings_, tabs_[Groups];
  Ptr<VlkGame::GameInputField> search_;
  Ptr<VlkGame::GameTileLoop> list_;

  // Points into LoginMod's vector and owns nothing; it must be rebuilt if that vector changes.
  std::vector<const ServerInfo*> shown_;
  int group_ = Open;
};

}  // namespace SlgGame::Hotfix
