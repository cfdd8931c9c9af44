#include "sample/hotfix/chat/ChatUser.h"

#include "engine/core/TimerMod.h"
#include "host/base/Folders.h"
#include "host/base/Text.h"
#include "util/CommonUtil.h"
#include "util/threads/MainThreadBehaviour.h"

using namespace Tessaly::Net;

namespace SlgGame::Hotfix {
namespace {

constexpr int32_t ChatService = 0;
constexpr float RetrySeconds = 5;

}  // namespace

std::vector<ChatUser::Account> ChatUser::Accounts() {
  const char *server = std::getenv("CHAT_SERVER"), *listed = std::getenv("CHAT_ACCOUNTS");
  auto address = host::Split(server ? server : "", ":");
  auto port = host::ParseNumber<int32_t>(address.back());
  std::vector<Account> accounts;
  for (std::string_view account : host::Split(listed ? listed : "", " "))
    if (auto parts = host::Split(account, ":"); port && parts.size() == 2)
      accounts.push_back({std::string(address[0]), *port, std::string(parts[0]), std::string(parts[1])});
  return accounts;
}

ChatUser::ChatUser(const Account& account)
    : id(account.id),
      account_(account),
      host_(host::GameObject::Create("Chat " + id)),
      net_(&connection, NetLogicConfig::Create(NetBaseConfig::Create(TcpConfig::Create()))) {
  auto* mainThread = host_->AddComponent<Tessaly::Utils::Host::MainThreadBehaviour>();
  mainThread->Register(&connection);
  mainThread->Register(&events);
  connection.OnStateChangedHandler.Add({this, &ChatUser::OnConnection});
  events.OnDatabaseBrokenHandler.Add({this, [this] {
                                        MakeClient();
                                        logic_->Login();
                                      }});
  // By itself it would wait for a new connection.
  events.OnLoggingErrNotifyHandler.Add(
      {this, [this] { VlkGame::TimerMod::SetTimeout({this, &ChatUser::LogInAnew}, RetrySeconds); }});
  MakeClient();
  Connect();
}

ChatUser::~ChatUser() { host::Destroy(host_); }

void ChatUser::Connect() { net_.Connect(account_.host, account_.port, true, id, account_.token, CommonUtil::deviceCode()); }

void ChatUser::OnConnection(NetState state) {
  if (state == NetState::Connected) {
    VlkGame::TimerMod::RemoveTimeaction({this, &ChatUser::LogInAnew});  // it does so by itself now
    logic_->Login();
  }
  if (state == NetState::OperateTimeout) Connect();  // it has been silent for long, or the device has slept
  // Not for one that was refused: the user may have come back on another device.
  if (state == NetState::HostUnknown || state == NetState::ConnectFailed)
    VlkGame::TimerMod::SetTimeout({this, &ChatUser::Connect}, RetrySeconds);
}

void ChatUser::LogInAnew() {
  logic_->Logout();
  logic_->Login();
}

void ChatUser::MakeClient() {
  logic_.reset();
  logic_.emplace(net_, ChatService, events, host::Folders::PersistentData() + "/chat/" + id, id);
}

}  // namespace SlgGame::Hotfix
