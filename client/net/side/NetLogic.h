#pragma once
// The requests of all side services over one connection. Each service has a number and at most one request under way;
// the services take turns, requests a second are limited, and what stays unanswered is sent again.
// Every operation may be called from any thread and returns at once; every callback runs on the thread in here.
#include <atomic>
#include <memory>

#include "net/side/NetHandler.h"
#include "net/side/NetTime.h"

namespace Tessaly::Net {

enum class NetResponseErrorType : int32_t {
  NetInvalid,  // no connection, it was lost, or no such service
  RequestSizeOverflow,
  DataError,  // the server's answer; the only one with data
};

struct NetLogicConfig {
  Net::NetBaseConfig NetBaseConfig;
  int32_t RequestMaxSize;            // bytes, with the 8 in front of the body
  int32_t RequestMaxCountPerSecond;  // below 1 has no limit
  uint32_t ResendInterval;           // ms

  static NetLogicConfig Create(const Net::NetBaseConfig& netBaseConfig, int32_t requestMaxSize = 1048576,
                               int32_t requestMaxCountPerSecond = 16, uint32_t resendInterval = 2000) {
    return {netBaseConfig, std::max(requestMaxSize, 1), requestMaxCountPerSecond, resendInterval};
  }
};

class NetLogic {
 public:
  using OnState = Func<void, NetState>;
  using OnBytes = Func<void, Bytes>;                        // they hold good during the call
  using OnError = Func<bool, NetResponseErrorType, Bytes>;  // true sends a request with a DataError again

  // The handler, where given, must outlive this.
  NetLogic(NetHandler* handler, const NetLogicConfig& config);
  ~NetLogic() { Dispose(); }

  void Connect(const std::string& host, int32_t port, bool preferIPV4, const std::string& userId, const std::string& token,
               const std::string& deviceId);
  void Disconnect(bool clearSession);
  // The first registration of a type counts until it is taken back. While one service says that it is full, nothing more is read.
  void Register(int32_t type, OnState onStateChanged, OnBytes onNotify, Func<bool> isFull = {});
  // Drops the requests of the service without a word.
  void Unregister(int32_t type);
  void Request(int32_t type, std::vector<uint8_t> request, OnBytes response = {}, OnError error = {});
  // The server's clock in milliseconds; 0 before it was heard of.
  int64_t CurrentTimestamp() const { return time_.CurrentTimestamp(); }
  // Disconnects for good. Not from a callback.
  void Dispose();

 private:
  struct RequestData {
    int32_t id = -1;  // none yet
    std::vector<uint8_t> data;
    OnBytes response;
    OnError error;
  };
  struct Service {
    int32_t type;
    OnState onStateChanged;
    OnBytes onNotify;
    Func<bool> isFull;
    std::deque<RequestData> waiting;
    std::optional<RequestData> requesting;
    Stopwatch resendTimer;
  };

  void Run();
  Service* Find(int32_t type);
  void DoRequest(int32_t type, std::vector<uint8_t> body, OnBytes response, OnError error);
  void SendStep();
  bool MaySend();
  void Send(Service& service);
  void OnStateChanged(NetState state);
  void OnDataSent(int32_t content, NetContentType type);
  void OnDataReceived(Bytes data, bool error);
  void OnHeartbeat(Bytes data);
  void OnSendInvalid(Bytes data);
  bool IsFull();

  const NetLogicConfig config_;
  NetHandler* const handler_;
  NetTime time_;
  Utils::ThreadAction::OnceAction tasks_;
  std::atomic<bool> quit_{false};

  // The thread's own from here on.
  NetBase base_;
  NetState state_ = NetState::Unconnected;
  std::vector<std::unique_ptr<Service>> services_;  // in the order of their turns
  size_t turn_ = 0;
  int32_t lastId_ = 0;
  std::deque<double> sendTimes_;                // ms
  std::unordered_map<int32_t, int32_t> timed_;  // content to the kind of its round trip
  std::thread thread_;
};

}  // namespace Tessaly::Net
