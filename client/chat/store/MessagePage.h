#pragma once
#include <map>

#include "chat/contents/Message.h"
#include "chat/proto/ConversationKey.h"

namespace Tessaly::IM::DB {
class DBLogic;
}

namespace Tessaly::IM {

// The newest version of each sender that a page of messages or mails names.
class SenderVersions {
 public:
  void Saw(std::string_view sender, int64_t version);
  // Their stored records are out of date where they are older.
  void Expire(DB::DBLogic& db) const;

 private:
  std::map<std::string, int64_t, std::less<>> versions_;
};

// A page of one conversation's messages, once it is in the store: new ones are added and counted, known ones brought up
// to date, recalls carried out, and the conversation's row follows. All of that or, with a SqliteException, nothing.
struct MessagePage {
  struct Position {
    int64_t Version, Id;
  };

  // New messages: unread above that version, and the conversation's head moves on.
  static MessagePage Pulled(DB::DBLogic& db, const Proto::ConversationKey& conv, const Proto::List<Proto::Message*>& messages,
                            int64_t readedVersion);
  // History: all of it counts as read.
  static MessagePage Loaded(DB::DBLogic& db, const Proto::ConversationKey& conv, const Proto::List<Proto::Message*>& messages);

  std::vector<Msg::Message> Shown;     // without commands, and without those that the user removed
  std::vector<Msg::Message> Recalled;  // the placeholders that its commands made
  Position Oldest{INT64_MAX, 0}, Newest{INT64_MIN, 0};
  int64_t Timestamp = 0;  // the newest
  bool UnreadChanged = false;
};

}  // namespace Tessaly::IM
