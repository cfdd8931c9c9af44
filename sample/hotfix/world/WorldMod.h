#pragma once
// The player's world: connects to its server, tells the map who he is, and asks for what is his. The map's registry asks for
// all else by itself. Once he is in, it keeps reconnecting for as long as he stays. Main thread only.
#include "engine/core/VlkModule.h"
#include "facade/Message.h"
#include "host/base/Math.h"
#include "host/base/Ref.h"

namespace SlgGame::Hotfix {

class WorldMod : public VlkGame::VlkModule, public host::Tracked {
 public:
  static constexpr const char *ScreenName = "UI-World.prefab", *WaitingName = "UI-Connecting.prefab";
  static WorldMod& Inst();

  void Enter(const std::string& server);
  void Leave();  // back to the servers

  const std::string& Server() const { return server_; }
  // The text that tells why the player has to wait for the server. None while all is well, or out for a moment only.
  const char* Trouble() const;
  bool IsSilent() const;    // the server takes long to answer
  host::Vec2 Home() const;  // his castle may move

  void Start() override {
    UpdateInterval(0.25f);
    Wire(true);
  }
  void Update() override;
  void Dispose() override {
    Wire(false);
    Forget();
  }
  bool NeedUpdate() const override { return true; }

 private:
  enum class Link { None, Connecting, Connected, Lost };
  using Message = Facade::Message::Object;
  void Wire(bool on);
  void Connected();
  void Connecting();
  void Lost();
  void Tell();
  void Ping();
  void AskForOwn();
  void OpenMap();
  void CloseMap();
  void FollowAlliance();
  void OnPong(const Message& message);
  void OnCastle(const Message& message);
  void OnViewComplete(int64_t serial);
  void Forget();

  std::string server_;
  Link link_ = Link::None;
  host::Vec2 home_{0};
  double pingedAt_ = 0, brokenAt_ = 0, lostAt_ = 0;
  double standsAt_ = 0;  // when what this connection has brought shows
  bool answered_ = false, knowsHome_ = false;
  bool heard_ = false;  // by this connection the server has said something
  bool tells_ = false;  // of its loss, in a dialog
};

}  // namespace SlgGame::Hotfix
