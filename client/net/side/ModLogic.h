#pragma once
#include "messages/moderator.h"
#include "net/side/ServiceClient.h"

namespace Tessaly::Mod {

// Tells the main thread what the moderator service says.
struct ModHandler : Utils::ThreadHandler {
  template <class... Args>
  using Listeners = Utils::ThreadAction::PersistAction<Args...>;

  Listeners<bool> OnStatusChangedHandler;
  Listeners<Proto::MsgModLevel> OnSCModInfoHandler;
  Listeners<Proto::MsgModLevel, std::optional<std::vector<int32_t>>> OnSCModPageHandler;  // the questions to answer
  Listeners<Proto::MsgModLevel> OnSCModApplyHandler;
  Listeners<std::string, int32_t> OnSCModFindHandler;  // the moderator and their game server

  // Any thread: the listeners hear of it at the next Update.
  void OnStatusChanged(bool isReady) { Tell(OnStatusChangedHandler, isReady); }
  void OnSCModInfo(Proto::MsgModLevel level) { Tell(OnSCModInfoHandler, level); }
  void OnSCModPage(Proto::MsgModLevel level, const std::optional<std::vector<int32_t>>& questions) {
    Tell(OnSCModPageHandler, level, questions);
  }
  void OnSCModApply(Proto::MsgModLevel level) { Tell(OnSCModApplyHandler, level); }
  void OnSCModFind(const std::string& modPid, int32_t modServerId) { Tell(OnSCModFindHandler, modPid, modServerId); }

 private:
  template <class... Args>
  void Tell(Listeners<Args...>& listeners, const Args&... args) {
    Post([&listeners, args...] { listeners.Invoke(args...); });
  }
};

// Asks the moderator service about the player: their level, the application for it, and for a moderator. The handlers
// run on the main thread, the success before the listeners. Connection and handler must outlive this.
class ModLogic : public Net::ServiceClient<Proto::MsgParser, Proto::MsgDef, Proto::MessageBase> {
 public:
  ModLogic(Net::NetLogic& net, int32_t netType, ModHandler& handler, int32_t userId, int32_t serverId);
  ~ModLogic() { Dispose(); }

  void DoCSModInfo(Func<void> successHandler = {}, FailedHandler failedHandler = {});
  void DoCSModPage(Func<void> successHandler = {}, FailedHandler failedHandler = {});
  void DoCSModApply(const std::vector<SlgGame::Message::Held<Proto::MsgModApplyExamOption>>& exam, Func<void> successHandler = {},
                    FailedHandler failedHandler = {});
  void DoCSModFind(Func<void> successHandler = {}, FailedHandler failedHandler = {});

 private:
  template <class Request>
  SlgGame::Message::Held<Request> New() const;
  void Deliver(const Proto::MessageBase& message) override;
  void DeliverReady(bool ready) override { handler_.OnStatusChanged(ready); }

  ModHandler& handler_;
  const std::string userId_;
  const int32_t serverId_;
};

}  // namespace Tessaly::Mod
