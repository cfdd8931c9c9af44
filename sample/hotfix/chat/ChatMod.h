#pragma once
#include "engine/core/VlkModule.h"
#include "sample/hotfix/chat/ChatUser.h"

namespace SlgGame::Hotfix {

// The player's own chat. The map and the chat's screen share it, as a login takes long for who has many groups. It counts
// his unread messages for the badge of the chat's button.
class ChatMod : public VlkGame::VlkModule {
 public:
  static constexpr const char* Badge = "Chat";  // in the tree of badges
  static ChatMod& Inst();

  // Connected from the first call on, and again where he had gone to another device. None without a chat server.
  ChatUser* Player();
  void Dispose() override { player_.reset(); }

 private:
  void CountUnread();

  std::optional<ChatUser> player_;
};

}  // namespace SlgGame::Hotfix
