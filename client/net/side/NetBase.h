#pragma once
// The transport of the side services (chat, moderator, translator): frames, the session handshake, heartbeats,
// time-outs and retries. It never waits for the network, but in Disconnect; its owner calls Update every few
// milliseconds and everything else from the same thread, and gets all callbacks there.
#include <deque>
#include <queue>
#include <vector>

#include "host/base/Action.h"
#include "net/side/Stopwatch.h"
#include "net/side/TcpClient.h"

namespace Tessaly::Net {

using Bytes = std::span<const uint8_t>;

enum class NetContentType : uint8_t {
  Connect = 1,
  Reconnect,
  Disconnect,
  Establish,
  Heartbeat,
  Error,
  Data = 100,
  DataError,
};

enum class NetError : uint8_t { TokenMismatch, SessionError, SendRefuse, Kickout, SendInvalid };

enum class NetState : int32_t {
  HostUnknown = -1000,
  TokenIncorrect,
  KickedOut,
  OperateTimeout,
  ConnectFailed,
  Unconnected = 0,
  Disconnecting,
  Connecting,
  Connected,
};

// Times in milliseconds.
struct NetBaseConfig {
  Net::TcpConfig TcpConfig;
  uint32_t AutoReconnectMaxTime;  // 0 never gives up
  uint32_t AutoReconnectIntervalBase, AutoReconnectIntervalIncreaseStep;
  int32_t AutoReconnectIntervalIncreaseMaxTime;  // retries that lengthen the wait: 0 none, below 0 all
  uint32_t SendTimeout, ReceiveTimeout, HearbeatInterval;

  static NetBaseConfig Create(const Net::TcpConfig& tcpConfig, uint32_t autoReconnectMaxTime = 3,
                              uint32_t autoReconnectIntervalBase = 3000, uint32_t autoReconnectIntervalIncreaseStep = 3000,
                              int32_t autoReconnectIntervalIncreaseMaxTime = 3, uint32_t sendTimeout = 5000,
                              uint32_t receiveTimeout = 30000, uint32_t hearbeatInterval = 10000);
  // The wait before retry number `retries`.
  uint32_t AutoReconnectInterval(uint32_t retries) const;
  bool ShouldAutoReconnect(uint32_t retries) const { return retries <= AutoReconnectMaxTime - 1; }
};

class NetBase {
 public:
  // The bytes that a callback gets hold good during the call.
  struct Callbacks {
    Func<void, NetState> OnStateChanged;  // each state entered, in order
    Func<void, int32_t, NetContentType> OnDataSent;
    Func<void, Bytes, bool> OnDataReceived;  // true: an error reply
    Func<void, Bytes> OnHeartbeatReceived;
    Func<void, Bytes> OnSendInvalid;
    Func<bool> IsFull = {};  // true holds up what has arrived; when that lasts, the connection times out
  };

  NetBase(const NetBaseConfig& config, Callbacks callbacks);
  ~NetBase() { Dispose(); }
  void Dispose() { Disconnect(true); }

  // While connecting or connected already, the new values count from the next attempt on.
  void Connect(const std::string& host, int32_t port, bool preferIPV4, const std::string& userId, const std::string& token,
               const std::string& deviceId);
  // Waits until the connection is down. A session that is kept is taken up again by the next connection.
  void Disconnect(bool clearSession);
  void Reconnect(bool clearSession);
  // Returns the id under which OnDataSent tells of it.
  int32_t Send(Bytes data);
  void Update();

 private:
  enum class Wish : uint8_t { Idle, Connect, Disconnect };
  enum class Receiving : uint8_t { Length, Frame, Excess };
  struct Content {
    int32_t id;
    NetContentType type;
    std::vector<uint8_t> frame;
  };

  int32_t Queue(std::deque<Content>& queue, NetContentType type, std::initializer_list<Bytes> payload);
  void Enter(NetState state);
  void DoConnect(bool retry);
  void TakeTrace();
  void OnTcpState(TcpState state);
  void ReportStates();
  void CheckTarget();
  void CheckHeartbeat();
  void Transfer();
  void CheckTimeouts();
  void SendStep();
  void ReceiveStep();
  void Expect(Receiving what);
  void OnFrame(NetContentType type, Bytes payload);
  void OnError(Bytes payload);
  void Broken(const std::string& why);

  const NetBaseConfig config_;
  const Callbacks callbacks_;
  TcpClient tcp_;

  std::string host_;
  int32_t port_ = 0;
  bool preferIPV4_ = false;
  std::string userId_, token_, deviceId_;
  std::optional<std::vector<uint8_t>> session_;

  Wish target_ = Wish::Idle;
  NetState state_ = NetState::Unconnected;
  std::deque<NetState> states_;  // entered and not yet reported

  uint32_t retries_ = 0;
  Stopwatch retryTimer_, sendTimer_, receiveTimer_, heartbeatTimer_;

  std::deque<Content> sends_;  // data and heartbeats, sent while connected
  std::deque<Content> conns_;  // the handshakes, sent while not
  std::optional<Content> sending_;
  bool sendOffered_ = false;
  NetDataProvider sendProvider_;

  Receiving receiving_ = Receiving::Length;
  bool receiveOffered_ = false;
  uint8_t length_[4];
  std::vector<uint8_t> frame_, passedOver_;
  int32_t excess_ = 0;  // what is still to come of a frame that is too long
  NetDataProvider receiveProvider_;
};

}  // namespace Tessaly::Net
