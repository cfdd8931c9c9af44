#pragma once
#include "sample/hotfix/chat/ChatUser.h"
#include "ui/framework/UILogicBase.h"
#include "ui/framework/controls/GameButton.h"
#include "ui/framework/controls/GameInputField.h"
#include "ui/framework/lists/GameUIContainer.h"

namespace SlgGame::Hotfix {

// Conversations on the left, the open one on the right. It is shown for a ChatUser*, who outlives it, and keeps nothing but
// names: after every event it reads the store again.
class ChatUI : public VlkGame::UILogicBase {
 public:
  static constexpr const char* Name = "UI-Chat.prefab";
  void OnInit() override;
  void OnShow(const std::any& param) override;

 protected:
  void Controllers(VlkGame::UIControllerList& ui) override;

 private:
  using IMLogic = Tessaly::IM::IMLogic;
  struct ConversationItem;
  struct MessageItem;

  void OnStatus(IMLogic::Status status);
  void ShowStep(int32_t step);
  void Open(const IMLogic::Conv& conv);
  void Fetch();
  void Refresh();
  void BreakLinesAnew();
  void ShowConversations(std::vector<IMLogic::Info> infos);
  void ShowOpen(const IMLogic::Info& info);
  void ShowMessages(const IMLogic::Messages& msgs);
  void TakeKeys();
  void Send();
  // The id until the name has come.
  std::string NameOf(const IMLogic::Conv& conv);
  std::string WordsOf(const IMLogic::Message& msg);

  Ptr<VlkGame::GameUIContainer> conversations_, messages_, steps_;
  Ptr<VlkGame::GameLabel> title_, status_;
  Ptr<VlkGame::GameInputField> input_;
  Ptr<VlkGame::GameButton> send_;

  ChatUser* user_ = nullptr;
  bool online_ = false, clearing_ = false;
  int32_t shown_ = 0;  // so many messages before the last; more when one scrolls back
  std::optional<IMLogic::Conv> open_;
  std::set<int64_t> sending_;  // whose answers are still to come
  std::unordered_map<IMLogic::Conv, std::string, IMLogic::Conv::Hash> names_;
};

}  // namespace SlgGame::Hotfix
