#pragma once
// Keeps the client connected to its game server, and reconnects. Everything on the main thread.
#include <string>
#include <unordered_map>

#include "engine/core/VlkModule.h"
#include "net/game/TcpClient.h"

namespace VlkGame {

class NetMod : public VlkModule {
 public:
  static NetMod& Instance();
  static bool S_bConnected() { return s_bConnected; }

  void Connect(const std::string& ip, int port, int timeOut);
  void Disconnect();           // the connection comes back by itself
  void ForceDisconnect();      // for good
  void ClientAutoReconnect();  // the same as Disconnect, but it is the loss that gets reported
  void ReconnectAgain();
  // False when the frame was dropped.
  bool SendRaw(int msgID, std::span<uint8_t> frame);
  float GetResponseTime() const { return client_.ResponseTime(); }
  VlkGame::TcpClient& TcpClient() { return client_; }

  // The connection's packet recorder.
  void StartRecording();
  void StopRecording();
  void RecordMessage(int type, std::span<const uint8_t> bytes);
  bool IsRecording();
  void StartPlayRecord(const std::string& name, int skipSeconds);
  void StopPlayRecord();
  bool IsPlayingRecord();

  void Start() override;
  void Update() override;
  void Dispose() override;
  bool NeedUpdate() const override { return true; }

 private:
  NetMod() = default;

  void Wire(bool on);
  void Drop(bool force);
  void OnConnected();
  void OnConnectFailed();
  void OnClosed();
  void StartReconnect();
  void TryReconnect();
  void EndReconnect();

  static bool s_bConnected;

  VlkGame::TcpClient client_;
  std::unordered_map<int, int64_t> sendTimes_;  // when a message of this id last left, in ms
  std::string lastIP_;
  int lastPort_ = 0;
  bool forceClose_ = false;
  bool disconnected_ = false;  // a reconnect sequence runs
  bool connecting_ = false;
  int attempts_ = 0;         // of that sequence
  bool attempting_ = false;  // the last of them has not ended
};

}  // namespace VlkGame
