#include "chat/store/DBLogic.h"

#include <sqlite3.h>

#include "chat/store/Tables.h"
#include "host/base/Files.h"
#include "host/base/Format.h"
#include "host/base/Text.h"
#include "util/Logger.h"

namespace Tessaly::IM::DB {
namespace {

// A store that names another one is thrown away.
constexpr int64_t ClientVersion = 20220815103700;

class Paths {
 public:
  bool Add(const std::string& path) {
    std::lock_guard hold(lock_);
    return paths_.insert(path).second;
  }
  bool Remove(const std::string& path) {
    std::lock_guard hold(lock_);
    return paths_.erase(path);
  }
  bool Has(const std::string& path) {
    std::lock_guard hold(lock_);
    return paths_.contains(path);
  }

 private:
  std::mutex lock_;
  std::set<std::string> paths_;
};

// Never destroyed: a store may be closed while the process exits.
Paths& openedDBs = *new Paths;
Paths& brokenDBs = *new Paths;
Paths& remadeDBs = *new Paths;  // after they broke

}  // namespace

DBLogic::DBLogic(const std::string& writable, std::string userId)
    : userId_(std::move(userId)),
      dbPath_(std::filesystem::path(writable) / ("im-" + userId_ + ".db")),
      metaPath_(dbPath_ + ".meta") {}

DBLogic::~DBLogic() { Dispose(); }

bool DBLogic::Named() const { return userId_.find_first_of(std::string_view("/\\\0", 3)) == std::string::npos; }

bool DBLogic::Check(std::string_view cluster, int32_t serverVersion) {
  if (!Named()) {
    Utils::Logger::Error("Tessaly.IM.DB.DBLogic - Check: the user id can't be part of a file name");
    return false;
  }
  bool fits = Fits(cluster, serverVersion);
  if (DataBase) return fits && open_;
  Open(!fits, Format("cluster={0}\nserverVersion={1}\nclientVersion={2}", cluster, serverVersion, ClientVersion));
  return true;
}

bool DBLogic::Fits(std::string_view cluster, int32_t serverVersion) const {
  if (brokenDBs.Has(dbPath_)) return false;
  auto meta = GetMetaRecord();
  std::optional<int32_t> stored = host::ParseNumber<int32_t>(meta["serverVersion"]);
  return meta.contains("cluster") && meta["cluster"] == cluster && stored && *stored >= serverVersion &&
         host::ParseNumber<int64_t>(meta["clientVersion"]) == ClientVersion;
}

std::map<std::string, std::string> DBLogic::GetMetaRecord() const {
  std::string text = unwrittenMeta_;
  try {
    if (Named() && text.empty()) text = host::ReadFile(metaPath_);
  } catch (const std::runtime_error&) {
    return {};
  }
  std::map<std::string, std::string> record;
  for (std::string_view line : host::Split(text, "\n"))
    if (size_t equals = line.find('='); equals != line.npos) record[std::string(line.substr(0, equals))] = line.substr(equals + 1);
  return record;
}

void DBLogic::Open(bool delDB, std::string_view metaStr) {
  if (!Named()) throw std::invalid_argument("the chat user id can't be part of a file name");
  // After a failure with the files the path is still ours, and the next login may try again.
  if (DataBase || (!claimed_ && !openedDBs.Add(dbPath_))) throw std::runtime_error(dbPath_ + " is already opened");
  claimed_ = true;
  if (!delDB) return OpenFile(dbPath_);
  const bool breaksAgain = brokenDBs.Remove(dbPath_) && !remadeDBs.Add(dbPath_);
  try {
    for (const std::string& path : {dbPath_, dbPath_ + "-shm", dbPath_ + "-wal", metaPath_}) std::filesystem::remove(path);
    if (breaksAgain) throw std::runtime_error("it has broken again");
    std::filesystem::create_directories(std::filesystem::absolute(metaPath_).parent_path());
    host::WriteFile(metaPath_, metaStr);
    OpenFile(dbPath_);
  } catch (const std::exception& error) {
    // One can chat all the same where the disk is full, or can't be written.
    Utils::Logger::Error(Format("Tessaly.IM.DB.DBLogic - Open: {0} stays in memory: {1}", dbPath_, error.what()));
    unwrittenMeta_ = metaStr;
    OpenFile(":memory:");
  }
}

void DBLogic::OpenFile(const std::string& path) {
  DataBase = std::make_unique<Sqlite::Handle::Database>(path);
  DataBase->Open(SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_FULLMUTEX);
  DataBase->Exec("PRAGMA journal_mode=WAL");
  DataBase->Exec("PRAGMA synchronous=NORMAL");

  Sqlite::Handle::Transaction transaction(*DataBase);
  TConversation = std::make_unique<DB::TConversation>(*this);
  TMessage = std::make_unique<DB::TMessage>(*this);
  TMessageState = std::make_unique<TMessageLikeState>(*this);
  TUser = std::make_unique<DB::TUser>(*this, userId_);
  TGroup = std::make_unique<DB::TGroup>(*this);
  TGroupMember = std::make_unique<DB::TGroupMember>(*this);
  TGroupNotices = std::make_unique<DB::TGroupNotices>();
  TChannel = std::make_unique<DB::TChannel>(*this);
  TFriend = std::make_unique<DB::TFriend>();
  TFriendRequest = std::make_unique<DB::TFriendRequest>(*this);
  TBlackList = std::make_unique<DB::TBlackList>();
  TCollect = std::make_unique<DB::TCollect>();
  mailBoxes_[Proto::RECEIVE] = std::make_unique<TMailReceived>(*this);
  mailBoxes_[Proto::SEND] = std::make_unique<TMailSent>(*this);
  transaction.Commit();
  open_ = true;
}

void DBLogic::SetBroken() { brokenDBs.Add(dbPath_); }

TMailBase* DBLogic::TMail(Proto::MailBoxType boxType) const {
  auto found = mailBoxes_.find(boxType);
  return found == mailBoxes_.end() ? nullptr : found->second.get();
}

void DBLogic::Dispose() {
  open_ = false;
  if (DataBase) DataBase->Close();
  if (std::exchange(claimed_, false)) openedDBs.Remove(dbPath_);
}

}  // namespace Tessaly::IM::DB
