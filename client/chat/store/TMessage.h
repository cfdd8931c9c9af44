#pragma once
#include "chat/proto/ConversationInfo.h"
#include "chat/store/Table.h"

namespace Tessaly::IM::DB {

// The messages of all conversations. A lookup without `all` leaves out the removed ones and those flagged NoPersist.
class TMessage : Table {
 public:
  using Message = Msg::Message;
  explicit TMessage(DBLogic& db);

  std::optional<Message> Item(int64_t index, bool all);
  std::optional<Message> Item(int64_t idOrVersion, const ConversationKey& conv, bool id, bool all);
  // Up to `count` on one side of the row `index`, oldest first; 0 takes all. Removed ones aren't counted. None where
  // the same lookup wouldn't find that row itself.
  std::vector<Message> Item(int64_t index, const std::optional<ConversationKey>& conv, bool before, int32_t count, bool all);
  std::optional<Message> Last(const ConversationKey& conv);
  // Version and id of the first one from there on that the service knows; without one, what the next would have at least.
  std::pair<int64_t, int64_t> KnownFrom(int64_t index, const ConversationKey& conv);
  // Newest first, over all targets.
  std::vector<Message> LastMessages(int64_t convType, int32_t convLine, int32_t count);
  // Its index; 0 where it isn't stored.
  int64_t Has(int64_t id, const ConversationKey& conv, Proto::MessageContentType& type, Msg::MessageState& state, bool& removed);
  std::optional<ConversationKey> Conversation(int64_t index);
  // None for one that is removed.
  std::optional<ConversationKey> DeleteCheck(int64_t index, Msg::MessageState& state);

  // Gives it its Index. One that isn't `remote` is stored without id and version.
  void Insert(Message& msg, bool remote);
  void SendSuccess(const Message& msg);
  void SendFailed(const Message& msg);
  // The service's copy of one that is stored as `type`. True where it has been recalled since.
  bool Received(const Message& msg, Proto::MessageContentType type);
  // Puts the placeholder in its place; `msgState` is the state that it had. None where it is unknown, removed or recalled.
  void Recall(const ConversationKey& conv, std::string_view operatorId, int64_t msgId, std::optional<Message>& recalledMsg,
              Msg::MessageState& msgState);
  // Those up to that version. Gives what stays unread.
  Proto::UnreadCount Read(const ConversationKey& conv, int64_t version = INT64_MAX);
  void MarkFailed(int64_t index);  // one that is Sending
  void MarkPlayed(int64_t index);  // one that is Readed

  // The row stays, so that the message isn't pulled anew. Gives the conversation where its counters changed.
  std::optional<Proto::ConversationInfo> Delete(int64_t index);
  void Clear(const ConversationKey& conv);
  // Up to that time; `unread` counts those among them.
  void Clear(const ConversationKey& conv, int64_t timestamp, Proto::UnreadCount& unread);

 private:
  static Message Convert(const Row& row) { return Message(row); }
  static ConversationKey KeyOf(const Row& row);
  Proto::UnreadCount Unread(const ConversationKey& conv, std::string_view among, int64_t limit);
};

}  // namespace Tessaly::IM::DB
