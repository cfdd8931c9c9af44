/*
 * Makes the player's one chat client on first request and turns its unread messages into a badge:
 * its events ask for CountUnread in the next frame, which adds up all conversations.
 */
#include "sample/hotfix/chat/ChatMod.h"

#include "engine/core/facade/Common.h"
#include "ui/widgets/badges/RedDotManager.h"

namespace SlgGame::Hotfix {

ChatMod& ChatMod::Inst() {
  static ChatMod inst;
  return inst;
}

ChatUser* ChatMod::Player() {
  const auto accounts = ChatUser::Accounts();
  if (accounts.empty()) return nullptr;
  auto countSoon = [this](auto&&...) { VlkGame::Facade::Common::External::NextFrameOnce({this, &ChatMod::CountUnread}); };
  if (player_) {
    player_->Connect();
  } else {
    // The handlers are added only here, with the new client. On later calls they would be added
    // twice.
    player_.emplace(accounts[0]);
    player_->OnStatus += countSoon;
    player_->events.OnReceiveMessageHandler.Add(countSoon);
    player_->events.OnConversationInfoUnreadUpdatedHandler.Add(countSoon);
    player_->events.OnConversationInfoRemovedHandler.Add(countSoon);
  }
  countSoon();
  return &*player_;
}

void ChatMod::CountUnread() {
  if (!player_) return;
  (*player_)->GetConversationInfos({}, [](const std::vector<ChatUser::IMLogic::Info>& infos) {
    int32_t count = 0;
    // The sum replaces the badge's count, so a missed event does no lasting harm.
    for (const auto& info : infos) count += info.Unread.Total();
    RedDotManager::Inst().Category(Badge).SetCount(count);
  });
}

}  // namespace SlgGame::Hotfix
