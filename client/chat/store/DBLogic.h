#pragma once
// One user's chat store: a cache of what the service can always send again, and which is thrown away as a whole when it
// no longer fits or is damaged. One thread uses it at a time.
#include <map>
#include <memory>
#include <string>

#include "messages/chat/records.h"

namespace Tessaly::Sqlite::Handle {
class Database;
}

namespace Tessaly::IM::DB {

class TBlackList;
class TChannel;
class TCollect;
class TConversation;
class TFriend;
class TFriendRequest;
class TGroup;
class TGroupMember;
class TGroupNotices;
class TMailBase;
class TMessage;
class TMessageLikeState;
class TUser;

class DBLogic {
 public:
  // Touches no file.
  DBLogic(const std::string& writable, std::string userId);
  ~DBLogic();

  // The first call opens the store, anew unless it fits the service; later ones only say whether it still does. False
  // also for a user id that is no part of a file name. std::runtime_error while another has this store open. One that can't
  // be written stays in memory.
  bool Check(std::string_view cluster, int32_t serverVersion);
  void Open(bool delDB, std::string_view metaStr);
  // Whether the tables are there.
  bool IsOpen() const { return open_; }
  // Empty where the file can't be read.
  std::map<std::string, std::string> GetMetaRecord() const;
  // It fits no service any more, until the next one to open it has made it anew.
  void SetBroken();
  void Dispose();

  const std::string& UserId() const { return userId_; }
  // Null for anything but the two boxes.
  TMailBase* TMail(Proto::MailBoxType boxType) const;

  std::unique_ptr<Sqlite::Handle::Database> DataBase;
  std::unique_ptr<DB::TConversation> TConversation;
  std::unique_ptr<DB::TMessage> TMessage;
  std::unique_ptr<TMessageLikeState> TMessageState;
  std::unique_ptr<DB::TUser> TUser;
  std::unique_ptr<DB::TGroup> TGroup;
  std::unique_ptr<DB::TGroupMember> TGroupMember;
  std::unique_ptr<DB::TGroupNotices> TGroupNotices;
  std::unique_ptr<DB::TChannel> TChannel;
  std::unique_ptr<DB::TFriend> TFriend;
  std::unique_ptr<DB::TFriendRequest> TFriendRequest;
  std::unique_ptr<DB::TBlackList> TBlackList;
  std::unique_ptr<DB::TCollect> TCollect;

 private:
  bool Fits(std::string_view cluster, int32_t serverVersion) const;
  bool Named() const;
  void OpenFile(const std::string& path);

  const std::string userId_, dbPath_, metaPath_;
  std::string unwrittenMeta_;  // of a store in memory
  std::map<Proto::MailBoxType, std::unique_ptr<TMailBase>> mailBoxes_;
  bool claimed_ = false;  // the path's entry among the opened ones is ours
  bool open_ = false;
};

}  // namespace Tessaly::IM::DB
