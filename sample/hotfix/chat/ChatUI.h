#pragma once
#include "sample/hotfix/chat/ChatUser.h"
#include "ui/framework/UILogicBase.h"
#include "ui/framework/controls/GameButton.h"
#include "ui/framework/controls/GameInputField.h"
#include "ui/framework/lists/GameScrollView.h"
#include "ui/framework/lists/GameTileLoop.h"

namespace SlgGame::Hotfix {

// Conversations on the left, the open one on the right. It is shown for a ChatUser*, who outlives it, and shows what is
// stored, online or not: after every event it reads the store again.
class ChatUI : public VlkGame::UILogicBase {
 public:
  static constexpr const char* Name = "UI-Chat.prefab";
  void OnInit() override;
  void OnShow(const std::any& param) override;

 protected:
  void Controllers(VlkGame::UIControllerList& ui) override;

 private:
  using IMLogic = Tessaly::IM::IMLogic;
  static constexpr int32_t Page = 30;
  struct ConversationItem;
  struct MessageItem;

  void Listen();
  void ShowStatus();
  void Open(const IMLogic::Conv& conv);
  void Found();
  void Rename(const std::string& name);
  void Leave();
  void Fetch();
  void Refresh();
  void ReadStore();
  void ShowConversations(std::vector<IMLogic::Info> infos);
  void ShowConversation(host::GameObject* node, int index);
  void ShowOpen(const IMLogic::Info& info);
  void ShowMessages(const IMLogic::Messages& msgs);
  bool ReadsBack() const;
  float HeightOf(int64_t index);
  void CountLetters();
  void TakeKeys();
  void Send();
  // "…" until the name has come.
  std::string NameOf(const IMLogic::Conv& conv);
  void Learn(const IMLogic::Conv& conv, std::string_view name);
  std::string WordsOf(const IMLogic::Message& msg);

  Ptr<VlkGame::GameTileLoop> conversations_;
  Ptr<VlkGame::GameUIContainer> messages_, steps_;
  Ptr<VlkGame::GameScrollView> side_;
  Ptr<VlkGame::GameLabel> status_, count_;
  Ptr<VlkGame::GameInputField> title_, input_;
  Ptr<VlkGame::GameButton> send_, found_, leave_, news_;

  ChatUser* user_ = nullptr;
  bool founding_ = false, clearing_ = false;
  IMLogic::Conv open_{Tessaly::IM::Proto::Channel, "world"};
  bool turnsTo_ = true;               // the open conversation; the last one shows until its messages have come
  int32_t shown_ = Page;              // so many messages before the last; more when one scrolls back
  int64_t last_ = 0;                  // the last message's index
  std::vector<IMLogic::Info> infos_;  // of the conversations, as they are listed
  std::unordered_map<IMLogic::Conv, std::string, IMLogic::Conv::Hash> names_, drafts_;
  std::unordered_set<IMLogic::Conv, IMLogic::Conv::Hash> asked_;  // for their names, since the login
};

}  // namespace SlgGame::Hotfix
