#pragma once
// The byte pipe under the side services: at most one connection, tended by a thread of its own, so that the owner
// never waits for the network. The owner offers one buffer to send and one to fill at a time and looks for Finish;
// how an attempt went comes as a trace of states, oldest first.
#include <atomic>
#include <cstdint>
#include <deque>
#include <mutex>
#include <span>
#include <stdexcept>
#include <string>
#include <thread>

#include "net/Socket.h"

namespace Tessaly::Net {

enum class TcpState : int32_t { Disconnected, HostUnknown, ConnectFailed, Connecting, Connected };

struct TcpConfig {
  int32_t DnsResolveTimeout, ConnectTimeout;  // ms
  int32_t SendBufferSize, ReceiveBufferSize;  // bytes
  // Values below 1 become 1.
  static TcpConfig Create(int32_t dnsResolveTimeout = 15000, int32_t connectTimeout = 5000, int32_t sendBufferSize = 262144,
                          int32_t receiveBufferSize = 262144);
};

// No address was found for the host; every other failure of an attempt counts as a failed connect.
struct HostException : std::runtime_error {
  explicit HostException(const std::string& message, std::exception_ptr inner = nullptr)
      : runtime_error(message), InnerException(std::move(inner)) {}
  std::exception_ptr InnerException;
};

// One transfer. The bytes belong to the owner, who leaves them alone until Finish or the end of Disconnect.
class NetDataProvider {
 public:
  void Reset(std::span<uint8_t> data) { Reset(data, 0, int32_t(data.size())); }
  void Reset(std::span<uint8_t> data, int32_t start, int32_t size) {
    Data = data;
    Reset(start, size);
  }
  void Reset(int32_t start, int32_t size);  // throws for a range outside Data
  void Done() { done_ = true; }
  bool Finish() const { return done_; }

  std::span<uint8_t> Range() const { return Data.subspan(size_t(Start), size_t(Size)); }

  std::span<uint8_t> Data;
  int32_t Start = 0, Size = 0;  // what of it is transferred

 private:
  std::atomic<bool> done_{false};
};

class TcpClient {
 public:
  explicit TcpClient(const TcpConfig& config) : config_(config) {}
  ~TcpClient() { Dispose(); }
  void Dispose() { Disconnect(); }

  // Ends the attempt before, starts a new one and returns at once.
  void Connect(const std::string& host, int32_t port, bool preferIPV4 = false);
  // Returns when nothing touches the offered buffers any more.
  void Disconnect();
  // Takes the oldest state; false when there is none.
  bool TraceState(TcpState& state);

  // Taken also while still connecting; false without a connection, or while one is under way already.
  bool Send(NetDataProvider& provider) { return Offer(send_, provider); }
  bool Recv(NetDataProvider& provider) { return Offer(recv_, provider); }

 private:
  using Slot = std::atomic<NetDataProvider*>;

  bool Offer(Slot& slot, NetDataProvider& provider);
  void LogState(TcpState state);
  void Run(const std::string& host, int32_t port, bool preferIPV4);
  std::vector<net::Address> Find(const std::string& host, int32_t port, bool preferIPV4);
  void Transfer(net::Socket& socket);

  const TcpConfig config_;
  std::atomic<TcpState> state_{TcpState::Disconnected};
  std::mutex traceLock_;
  std::deque<TcpState> trace_;
  Slot send_{nullptr}, recv_{nullptr};
  net::Waker offered_, stop_;
  std::thread thread_;
};

}  // namespace Tessaly::Net
