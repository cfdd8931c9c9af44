#pragma once
#include "chat/proto/ConversationFilter.h"
#include "chat/proto/ConversationInfo.h"
#include "chat/store/ListedSet.h"
#include "chat/store/Table.h"

namespace Tessaly::IM::DB {

// One row a conversation, and in memory those that the user has joined.
class TConversation : Table {
 public:
  using Info = Proto::ConversationInfo;
  explicit TConversation(DBLogic& db);

  // The newest time of the valid conversations; 0 without any.
  int64_t LastTimestamp();
  // Up to that time all messages are here: that of the last login which came to its end.
  int64_t SyncedTimestamp();
  void SyncedTimestamp(int64_t timestamp);
  // The time of the valid one that has been unread for longest, or that time where it is earlier.
  int64_t UnreadSince(int64_t timestamp);
  // The service knows it: it is valid, and read at least up to there.
  void Insert(const ConversationKey& conv, int64_t readedMsgVer);
  void Delete(const ConversationKey& conv);

  // Head and time only rise.
  void SyncHead(const ConversationKey& conv, int64_t headMsgVer, int64_t headMsgId);
  void UpdateTimestamp(const ConversationKey& conv, int64_t timestamp);
  // Up to its head, or to that version.
  void Read(const ConversationKey& conv, int64_t version = INT64_MAX);
  void SyncState(const ConversationKey& conv, Proto::ConversationState state) { UpdateState(conv, state); }
  void UpdateState(const ConversationKey& conv, Proto::ConversationState state);
  void UpdateLastMsg(const ConversationKey& conv);
  void UpdateUnread(const ConversationKey& conv, const Proto::UnreadCount& unread);
  void UpdateTop(const ConversationKey& conv, bool top);
  void UpdateSilent(const ConversationKey& conv, bool silent);

  std::optional<Info> Cached(const ConversationKey& conv);
  // Without `create`, a valid row from an earlier run that nothing has confirmed since is deleted instead.
  std::optional<Info> Get(const ConversationKey& conv, bool create);
  Info Item(const ConversationKey& conv) { return *Get(conv, true); }
  std::vector<Info> Item(const Proto::ConversationFilter& filter);
  // The valid ones of other types that are new, or were active from that time on.
  std::vector<Info> NeedSync(int64_t timestamp, const std::set<Proto::ConversationType>& excludes);

  void Init(const std::vector<Held<Proto::Conversation>>& joins, bool reinit, std::vector<ConversationKey>& rms,
            std::vector<ConversationKey>& ins) {
    joins_.Init(joins, reinit, rms, ins);
  }
  // True where that changed something.
  bool Join(const ConversationKey& conv) { return joins_.Insert(conv); }
  bool Leave(const ConversationKey& conv) { return joins_.Delete(conv); }
  bool Joined(const ConversationKey& conv) const { return joins_.Has(conv); }
  std::vector<Held<Proto::Conversation>> GetJoins(const Proto::ConversationFilter& filter = {}) const;

 private:
  Info Convert(const Row& row);

  ListedSet<ConversationKey, ConversationKey::Hash> joins_;
  std::unordered_set<ConversationKey, ConversationKey::Hash> validConvs_;
};

}  // namespace Tessaly::IM::DB
