#include "chat/store/MessagePage.h"

#include "chat/contents/MessageKinds.h"
#include "chat/proto/BadInput.h"
#include "chat/store/Tables.h"
#include "host/base/Format.h"
#include "messages/chat/messages.h"

namespace Tessaly::IM {
namespace {

using Msg::MessageState;
using Proto::ConversationKey;

class Applying {
 public:
  // Without a read mark it is history.
  Applying(DB::DBLogic& db, const ConversationKey& conv, std::optional<int64_t> readed) : db_(db), conv_(conv), readed_(readed) {}

  MessagePage All(const Proto::List<Proto::Message*>& messages) {
    if (messages.empty()) return {};
    DB::TConversation& table = *db_.TConversation;
    Sqlite::Handle::Transaction transaction(*db_.DataBase);
    info_ = table.Item(conv_);
    page_.Shown.reserve(messages.size());
    for (const Proto::Message* message : messages) One(*message);
    senders_.Expire(db_);
    table.UpdateTimestamp(conv_, page_.Timestamp);
    table.UpdateLastMsg(conv_);
    if (readed_) table.SyncHead(conv_, page_.Newest.Version, page_.Newest.Id);
    if (page_.UnreadChanged) table.UpdateUnread(conv_, info_.Unread);
    transaction.Commit();
    return std::move(page_);
  }

 private:
  void One(const Proto::Message& wire) {
    // Also past one that is of no use, or the next page would begin with it again.
    if (wire.Version() > page_.Newest.Version) page_.Newest = {wire.Version(), wire.Id()};
    if (wire.Version() < page_.Oldest.Version) page_.Oldest = {wire.Version(), wire.Id()};
    // The id 0 is that of the user's own messages that aren't sent yet.
    if (!wire.Data() || !wire.Data()->Payload() || wire.Id() == 0)
      return LogBadInput(
          Format("message {0}, version {1} of {2}, lacks its id or payload", wire.Id(), wire.Version(), conv_.Target));

    const Proto::MessageData& data = *wire.Data();
    Proto::MessagePersistFlag flag = data.Payload()->Flag();
    bool read =
        !readed_ || *readed_ >= wire.Version() || flag != Proto::PersistCount || db_.TBlackList->Has(std::string(data.Sender()));
    Msg::Message msg(wire, info_.Conversation, db_.TUser->MyId(), read);
    senders_.Saw(data.Sender(), data.SenderVersion());
    page_.Timestamp = std::max(page_.Timestamp, msg.Timestamp);

    Store(msg);
    if (auto* command = dynamic_cast<const Msg::RecallMessageContent*>(msg.Content.get())) Recall(*command->Payload);
    if (!msg.Removed && flag != Proto::NoPersist) page_.Shown.push_back(std::move(msg));
  }

  void Store(Msg::Message& msg) {
    DB::TMessage& table = *db_.TMessage;
    Proto::MessageContentType type;
    MessageState state;
    msg.Index = table.Has(msg.Id, conv_, type, state, msg.Removed);
    if (msg.Index == 0) {
      table.Insert(msg, true);
      return Count(msg.State, 1);
    }
    if (table.Received(msg, type)) Count(state, -1);
    msg = *table.Item(msg.Index, true);
  }

  void Recall(const Proto::RecallMessagePayload& command) {
    std::optional<Msg::Message> recalled;
    MessageState state;
    db_.TMessage->Recall(conv_, command.OperatorId(), command.MessageId(), recalled, state);
    Count(state, -1);
    if (recalled) page_.Recalled.push_back(std::move(*recalled));
  }

  void Count(MessageState state, int32_t change) { page_.UnreadChanged |= info_.Unread.Add(state, change); }

  DB::DBLogic& db_;
  const ConversationKey& conv_;
  const std::optional<int64_t> readed_;
  Proto::ConversationInfo info_;
  SenderVersions senders_;
  MessagePage page_;
};

}  // namespace

void SenderVersions::Saw(std::string_view sender, int64_t version) {
  if (auto found = versions_.find(sender); found != versions_.end()) found->second = std::max(found->second, version);
  else versions_.emplace(sender, version);
}

void SenderVersions::Expire(DB::DBLogic& db) const {
  for (const auto& [sender, version] : versions_) db.TUser->Expire(sender, version);
}

MessagePage MessagePage::Pulled(DB::DBLogic& db, const ConversationKey& conv, const Proto::List<Proto::Message*>& messages,
                                int64_t readedVersion) {
  return Applying(db, conv, readedVersion).All(messages);
}

MessagePage MessagePage::Loaded(DB::DBLogic& db, const ConversationKey& conv, const Proto::List<Proto::Message*>& messages) {
  return Applying(db, conv, std::nullopt).All(messages);
}

}  // namespace Tessaly::IM
