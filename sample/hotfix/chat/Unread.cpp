/*
 * Keeps the chat badge's number by counting afresh: a login and each received message make it read
 * the conversations again and set the sum of their unread totals, so no running count can drift.
 */
#include "sample/hotfix/chat/Unread.h"

#include "ui/widgets/badges/RedDotManager.h"

namespace SlgGame::Hotfix {

Unread::Unread(const ChatUser::Account& account) : user_(account) {
  user_.events.OnStatusChangedHandler.Add({this, [this](Tessaly::IM::IMStatus status) {
                                             if (status == Tessaly::IM::IMStatus::LoggedIn) CountAnew();
                                           }});
  user_.events.OnReceiveMessageHandler.Add({this, [this](auto&&...) { CountAnew(); }});
}

void Unread::CountAnew() {
  user_->GetConversationInfos({}, {this, [](const Infos& infos) { Count(infos); }});
}

void Unread::Count(const Infos& infos, const std::optional<Conv>& read) {
  int32_t count = 0;
  // With totals 3, 0 and 2, and the first passed as read, the badge gets 2. An empty read differs
  // from every conversation, so nothing is left out.
  for (const auto& info : infos)
    if (Conv(info.Conversation) != read) count += info.Unread.Total();
  RedDotManager::Inst().Category(Badge).SetCount(count);
}

}  // namespace SlgGame::Hotfix
