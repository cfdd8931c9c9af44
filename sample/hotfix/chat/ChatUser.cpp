/*
 * Runs one user's chat session: connection events start logins, login steps set the status, and
 * the status decides when messages go out. Both handlers are registered with a main-thread
 * component on a host object that outlives scene changes and is destroyed with the user. After
 * construction step and status change in Tell alone, and reaching the last login step there
 * releases what was queued. Failed logins and connections are retried by timer; a broken store
 * leads to a new client.
 */
#include "sample/hotfix/chat/ChatUser.h"

#include "chat/contents/MessageKinds.h"
#include "engine/core/TimerMod.h"
#include "host/base/Folders.h"
#include "host/base/Text.h"
#include "host/objects/Scene.h"
#include "util/CommonUtil.h"
#include "util/threads/MainThreadBehaviour.h"

using namespace Tessaly::IM;
using namespace Tessaly::Net;

namespace SlgGame::Hotfix {
namespace {

constexpr int32_t ChatService = 0;
constexpr float RetrySeconds = 5;

}  // namespace

// CHAT_SERVER is "host:port" and CHAT_ACCOUNTS a list parted by spaces: "7:a 8:b" gives the ids 7
// and 8 with the tokens a and b, both on that host. Without a numeric port nothing is added, and
// an entry that has not exactly two parts is skipped.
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

// The order of the members matters: id is declared before host_, and connection before net_,
// because each is used in building the other.
ChatUser::ChatUser(const Account& account)
    : id(account.id),
      account_(account),
      host_(host::GameObject::Create("Chat " + id)),
      net_(&connection, NetLogicConfig::Create(NetBaseConfig::Create(TcpConfig::Create()))) {
  host::Scene::DontDestroyOnLoad(host_);
  auto* mainThread = host_->AddComponent<Tessaly::Utils::Host::MainThreadBehaviour>();
  mainThread->Register(&connection);
  mainThread->Register(&events);
  connection.OnStateChangedHandler.Add({this, &ChatUser::OnConnection});
  // The connection is untouched by a change of client, so no Connected event would follow to start
  // this login.
  events.OnDatabaseBrokenHandler.Add({this, [this] {
                                        MakeClient();
                                        logic_->Login();
                                      }});
  events.OnLoggingInStepHandler.Add({this, [this](int32_t step) { Tell(step, Format("chat_step_{0}", step)); }});
  events.OnLoggingErrNotifyHandler.Add({this, [this] {
                                          // The step is kept and just the words change, so
                                          // messages written before the retry still wait for the
                                          // login's end.
                                          Tell(step_, "chat_offline");
                                          // By itself it would wait for a new connection.
                                          VlkGame::TimerMod::SetTimeout({this, &ChatUser::LogInAnew}, RetrySeconds);
                                        }});
  auto answered = [this](const IMLogic::Message& msg, auto&&...) { sending_.erase(msg.Index); };
  events.OnSendMessageSuccessHandler.Add({this, answered});
  events.OnSendMessageFailedHandler.Add({this, answered});
  // The client must exist before Connect, as the Connected event calls logic_->Login().
  MakeClient();
  Connect();
}

ChatUser::~ChatUser() { host::Destroy(host_); }

void ChatUser::Connect() { net_.Connect(account_.host, account_.port, true, id, account_.token, CommonUtil::deviceCode()); }

void ChatUser::Tell(int32_t step, std::string status) {
  step_ = step;
  status_ = std::move(status);
  if (IsOnline()) {
    // Replaced, not extended: with sending_ {4, 7} and waiting_ {7}, 7 is sent now and 4 no longer
    // counts as on its way.
    sending_ = std::exchange(waiting_, {});  // some of what was sent before gets no answer
    for (int64_t index : sending_) logic_->SendSavedMessage(index);
  }
  OnStatus();
}

void ChatUser::OnConnection(NetState state) {
  if (state <= NetState::Unconnected) Tell(-1, state == NetState::KickedOut ? "chat_elsewhere" : "chat_offline");
  if (state == NetState::Connected) {
    // A retry still pending would log out the login that begins here.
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

void ChatUser::Send(const IMLogic::Conv& conv, const std::string& text) {
  logic_->InsertMessage(conv, Msg::TextMessageContent(text), {this, [this](const IMLogic::Message& msg) {
                                                                // Goes before the event, so that a listener who asks
                                                                // IsSending gets true.
                                                                Send(msg.Index);
                                                                events.OnSendMessagePrepared(msg);
                                                              }});
}

void ChatUser::Send(int64_t index) {
  sending_.insert(index);
  // At step -1 or at the last step the message goes straight to the client. In between it is in
  // both sets, so IsSending is true though nothing has gone out yet.
  const bool logsIn = step_ >= 0 && !IsOnline();
  if (logsIn) waiting_.insert(index);
  else logic_->SendSavedMessage(index);
}

void ChatUser::MakeClient() {
  // The indexes in both sets belong to the old client, so they go with it. Handlers added to
  // events stay, since the new client gets the same object.
  logic_.reset();
  sending_.clear();
  waiting_.clear();
  logic_.emplace(net_, ChatService, events, host::Folders::PersistentData() + "/chat/" + id, id);
}

}  // namespace SlgGame::Hotfix
