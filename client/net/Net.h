#pragma once
// How the rest of the game reaches the connection to the game server. The module NetMod fills the operations when it
// starts; the events are for whoever wants to hear of them. Main thread only, but for RecordMessage.
#include <cstdint>
#include <span>
#include <string>

#include "host/base/Action.h"

namespace VlkGame::Facade {

struct Net {
  using Bytes = std::span<const uint8_t>;

  static Action<const std::string&, int> StartPlayRecord;  // name, second to start from
  static Action<> StartRecord, StopPlayRecord, StopRecord;
  static Func<bool> IsPlayingRecord, IsRecording;
  static Action<int, Bytes> RecordMessage;

  static Action<const std::string&, int, int> Connect;  // address, port, seconds to wait
  static Action<> Disconnect;                           // the connection comes back by itself
  static Action<> ClientAutoReconnect;                  // the same, without an OnClose of its own
  static Action<> ReconnectAgain;
  static Action<> ForceDisconnect;  // for good
  // One whole frame, which is enciphered in place; true once it was handed to a living connection.
  static Func<bool, int, std::span<uint8_t>> SendRaw;
  static Func<float> GetNetworkResponseTime;
  // Another address for a host that the system's name service can't find.
  static Func<std::string, const std::string&> GetRealIp;

  // Events.
  static Action<> OnConnect;  // not for a reconnect
  static Action<> OnClose;
  static Action<const std::string&, bool> OnKick;
  static Action<> ReturnToLogin;
  static Action<> OnConnectError;  // Connect found no server, and nothing tries again by itself
  static Action<> ReConnectStart, ReConnectSuccess, ReConnectFailed;

  // Between the connection and the message dispatcher.
  struct Externals {
    static Func<bool> IsEncrypt;
    static Func<bool> ShouldCheckMessageCooldown;
    static Action<int, Bytes> OnReceivePayload;  // id and body, on the receiving thread
    static Func<bool> IsFull;                    // on that thread: true holds up what comes next
    static Action<> DoNetworkLoop;               // every frame
  };
};

}  // namespace VlkGame::Facade
