#pragma once
#include "sample/hotfix/chat/ChatUser.h"
#include "ui/framework/UILogicBase.h"
#include "ui/framework/controls/GameButton.h"
#include "ui/framework/controls/GameInputField.h"
#include "ui/framework/lists/GameScrollView.h"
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
  void Online(bool online);
  void Open(const IMLogic::Conv& conv);
  void Found();
  void Rename(const std::string& name);
  void Leave();
  void Fetch();
  void Refresh();
  void BreakLinesAnew();
  void ShowConversations(std::vector<IMLogic::Info> infos);
  void ShowOpen(const IMLogic::Info& info);
  void ShowMessages(const IMLogic::Messages& msgs);
  bool ReadsBack() const;
  float HeightOf(int64_t index);
  void CountLetters();
  void TakeKeys();
  void Send();
  bool HasStore() const { return send_->Enable(); }  // from the first login on
  // "…" until the name has come.
  std::string NameOf(const IMLogic::Conv& conv);
  void Learn(const IMLogic::Conv& conv, std::string_view name);
  std::string WordsOf(const IMLogic::Message& msg);

  Ptr<VlkGame::GameUIContainer> conversations_, messages_, steps_;
  Ptr<VlkGame::GameScrollView> side_;
  Ptr<VlkGame::GameLabel> status_, count_;
  Ptr<VlkGame::GameInputField> title_, input_;
  Ptr<VlkGame::GameButton> send_, found_, leave_, news_;

  ChatUser* user_ = nullptr;
  bool online_ = false, founding_ = false, clearing_ = false;
  bool turnsTo_ = false;  // the open conversation; the last one shows until its messages have come
  int32_t shown_ = 0;     // so many messages before the last; more when one scrolls back
  int64_t last_ = 0;      // the last message's index
  std::optional<IMLogic::Conv> open_;
  std::set<int64_t> sending_;  // whose answers are still to come
  std::unordered_map<IMLogic::Conv, std::string, IMLogic::Conv::Hash> names_, drafts_;
  std::unordered_set<IMLogic::Conv, IMLogic::Conv::Hash> asked_;  // for their names, since the login
};

}  // namespace SlgGame::Hotfix
