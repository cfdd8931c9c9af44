#pragma once
#include <vector>

#include "engine/core/VlkModule.h"
#include "host/base/Action.h"
#include "sample/hotfix/login/ServerList.h"

namespace Velkin::Resources::Standard {
enum class NetErrorType : int32_t;
}

namespace SlgGame::Hotfix {

// From the end of the launch to the player's world: prepares the game's data, then lets the player choose a server.
class LoginMod : public VlkGame::VlkModule {
 public:
  static constexpr const char* ServerListName = "UI-ServerList.prefab";
  static LoginMod& Inst();

  bool entersByItself = false;  // once a start; who comes back from a world wants to choose
  const std::vector<ServerInfo>& Servers() const { return servers_; }
  void Enter(const ServerInfo& server);

  void Start() override;
  void Dispose() override;
  void OnStateChange() override;

 private:
  void LoadData();
  void TryOptionalContentAgain(const std::string& error, Velkin::Resources::Standard::NetErrorType, const Func<void>& retry);

  std::vector<ServerInfo> servers_;
};

}  // namespace SlgGame::Hotfix
