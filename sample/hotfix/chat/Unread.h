#pragma once
#include "sample/hotfix/chat/ChatUser.h"

namespace SlgGame::Hotfix {

// Counts the player's unread messages for the badge of the chat's button, while no chat is open: the service lets a user in
// once. An open one counts them itself.
class Unread : public host::Tracked {
 public:
  static constexpr const char* Badge = "Chat";  // in the tree of badges
  using Infos = std::vector<Tessaly::IM::IMLogic::Info>;
  using Conv = Tessaly::IM::IMLogic::Conv;
  static void Count(const Infos& infos, const std::optional<Conv>& read = {});

  explicit Unread(const ChatUser::Account& account);

 private:
  void CountAnew();

  ChatUser user_;
};

}  // namespace SlgGame::Hotfix
