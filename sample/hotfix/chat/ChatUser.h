#pragma once
#include <optional>
#include <set>

#include "chat/client/IMLogic.h"
#include "host/objects/GameObject.h"
#include "net/side/NetLogic.h"

namespace SlgGame::Hotfix {

// One user's chat as the game runs it: the connection, the client, and their events on the main thread. It logs in once it
// is connected, and again after refusals, connects again when the connection has given up, and makes a new client when the
// store is broken.
class ChatUser : public host::Tracked {
 public:
  using IMLogic = Tessaly::IM::IMLogic;
  struct Account {
    std::string host;
    int32_t port = 0;
    std::string id, token;
  };
  // Those that sample/play has made; none where the game was started without it.
  static std::vector<Account> Accounts();

  explicit ChatUser(const Account& account);
  ~ChatUser();

  // Begins by itself, but not again for one who was refused: he may have come on another device.
  void Connect();

  // How far the login is: -1 without a connection, its last step where he is online. And the same in words, as a text's key.
  int32_t Step() const { return step_; }
  bool IsOnline() const { return step_ == IMLogic::LoggingInTStep; }
  const std::string& Status() const { return status_; }
  Action<> OnStatus;

  IMLogic* operator->() { return &*logic_; }
  // What is written during a login goes out at its end. OnSendMessagePrepared tells that it is in the store.
  void Send(const IMLogic::Conv& conv, const std::string& text);
  void Send(int64_t index);                                                 // a message that failed
  bool IsSending(int64_t index) const { return sending_.contains(index); }  // its answer is still to come

  const std::string id;
  Tessaly::IM::IMHandler events;
  Tessaly::Net::NetHandler connection;

 private:
  void Tell(int32_t step, std::string status);
  void OnConnection(Tessaly::Net::NetState state);
  void LogInAnew();
  void MakeClient();

  const Account account_;
  Ref<host::GameObject> host_;
  Tessaly::Net::NetLogic net_;
  std::optional<IMLogic> logic_;
  int32_t step_ = -1;
  std::string status_ = "chat_connecting";
  std::set<int64_t> sending_, waiting_;  // messages by index; the latter for the end of the login
};

}  // namespace SlgGame::Hotfix
