#pragma once
#include <optional>

#include "chat/client/IMLogic.h"
#include "host/objects/GameObject.h"
#include "net/side/NetLogic.h"

namespace SlgGame::Hotfix {

// One user's chat as the game runs it: the connection, the client, and their events on the main thread. It logs in once it
// is connected, and again after refusals, connects again when the connection has given up, and makes a new client when the
// store is broken.
class ChatUser : public host::Tracked {
 public:
  struct Account {
    std::string host;
    int32_t port = 0;
    std::string id, token;
  };
  // Those that sample/play has made; none where the game was started without it.
  static std::vector<Account> Accounts();

  explicit ChatUser(const Account& account);
  ~ChatUser();

  Tessaly::IM::IMLogic* operator->() { return &*logic_; }

  const std::string id;
  Tessaly::IM::IMHandler events;
  Tessaly::Net::NetHandler connection;

 private:
  void Connect();
  void OnConnection(Tessaly::Net::NetState state);
  void LogInAnew();
  void MakeClient();

  const Account account_;
  Ref<host::GameObject> host_;
  Tessaly::Net::NetLogic net_;
  std::optional<Tessaly::IM::IMLogic> logic_;
};

}  // namespace SlgGame::Hotfix
