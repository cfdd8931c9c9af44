/*
 * Runs one TCP connection on its own thread: it finds the address, connects, then moves bytes
 * until it is stopped or something throws. The owner passes buffers through two atomic slots, and
 * a waker interrupts the poll when one arrives. An emptied slot and a finished provider hand the
 * buffer back. `Connect` and `Disconnect` use the thread object without a lock, so they must not
 * run at the same time.
 */
#include "net/side/TcpClient.h"

#include <pthread.h>

#include <algorithm>

#include "host/base/Format.h"
#include "util/Logger.h"

namespace Tessaly::Net {
namespace {

constexpr char kLogTag[] = "Tessaly.Net.TcpClient";

}  // namespace

TcpConfig TcpConfig::Create(int32_t dnsResolveTimeout, int32_t connectTimeout, int32_t sendBufferSize, int32_t receiveBufferSize) {
  return {std::max(dnsResolveTimeout, 1), std::max(connectTimeout, 1), std::max(sendBufferSize, 1), std::max(receiveBufferSize, 1)};
}

void NetDataProvider::Reset(int32_t start, int32_t size) {
  // Widening before the addition keeps two large values from overflowing. With 5 bytes of data,
  // start 4 and size 2 throws, while start 5 and size 0 is allowed.
  if (start < 0 || size < 0 || size_t(start) + size_t(size) > Data.size())
    throw std::out_of_range("NetDataProvider: outside the data");
  Start = start;
  Size = size;
  done_ = false;
}

void TcpClient::Connect(const std::string& host, int32_t port, bool preferIPV4) {
  // The trace is not cleared here, so unread states of the attempt before come out ahead of the
  // new ones.
  Disconnect();
  thread_ = std::thread([this, host, port, preferIPV4] { Run(host, port, preferIPV4); });
}

void TcpClient::Disconnect() {
  if (thread_.joinable()) {
    stop_.Signal();
    thread_.join();
    // Cleared only after the join; left signalled, it would stop the next attempt at once.
    stop_.Clear();
  }
  state_ = TcpState::Disconnected;
  // Buffers still in the slots are dropped without being marked as done.
  send_ = recv_ = nullptr;
}

bool TcpClient::TraceState(TcpState& state) {
  std::lock_guard hold(traceLock_);
  if (trace_.empty()) return false;
  state = trace_.front();
  trace_.pop_front();
  return true;
}

bool TcpClient::Offer(Slot& slot, NetDataProvider& provider) {
  NetDataProvider* none = nullptr;
  // Relies on the order of the enum: the states below `Connecting` are those without an attempt
  // under way. The exchange succeeds only on an empty slot, which keeps it to one buffer each way.
  if (state_.load() < TcpState::Connecting || !slot.compare_exchange_strong(none, &provider)) return false;
  offered_.Signal();
  return true;
}

void TcpClient::LogState(TcpState state) {
  std::lock_guard hold(traceLock_);
  trace_.push_back(state);
  // Set under the same lock as the trace, so whoever has taken a state from the trace finds
  // `state_` at least as recent.
  state_ = state;
}

void TcpClient::Run(const std::string& host, int32_t port, bool preferIPV4) {
  pthread_setname_np(pthread_self(), "side service");
  // Logged on this thread, so an offer made right after `Connect` can still be refused.
  LogState(TcpState::Connecting);
  TcpState end = TcpState::Disconnected;
  try {
    auto addresses = Find(host, port, preferIPV4);
    net::Socket socket(addresses, net::Milliseconds(config_.ConnectTimeout), &stop_,
                       {config_.SendBufferSize, config_.ReceiveBufferSize});
    LogState(TcpState::Connected);
    Transfer(socket);
  } catch (const std::exception& error) {
    // What fails because we stop is no failure.
    if (!stop_.Signalled()) {
      // A connection lost after it was established also ends as `ConnectFailed`.
      end = dynamic_cast<const HostException*>(&error) ? TcpState::HostUnknown : TcpState::ConnectFailed;
      Utils::Logger::Warn(Format("{0} - Error: {1}", kLogTag, error.what()));
      Utils::Logger::Warn(Format("{0} - Close: Tcp thread error: {1}", kLogTag, error.what()));
    }
  }
  LogState(end);
}

std::vector<net::Address> TcpClient::Find(const std::string& host, int32_t port, bool preferIPV4) {
  if (auto literal = net::Literal(host, port); !literal.empty()) return literal;

  std::vector<net::Address> found;
  try {
    found = net::Resolve(host, port, stop_, net::Milliseconds(config_.DnsResolveTimeout));
  } catch (const std::exception&) {
    throw HostException("Dns.GetHostEntry throw exception: " + host, std::current_exception());
  }
  if (found.empty()) throw HostException("Dns.GetHostEntry empty result: " + host);

  // The preferred family, where the host has it.
  auto preferred = [&](const net::Address& one) { return one.V6() != preferIPV4; };
  // Without a preferred address the list stays as it is, so the result is never empty. Given one
  // address of each family and `preferIPV4` false, just the V6 one remains.
  if (std::any_of(found.begin(), found.end(), preferred)) std::erase_if(found, std::not_fn(preferred));
  return found;
}

void TcpClient::Transfer(net::Socket& socket) {
  size_t sent = 0, received = 0;
  auto finish = [](Slot& slot, size_t& count) {
    count = 0;
    // The slot is emptied before `Done`, so an owner who sees `Finish` can offer the next buffer
    // at once. After `Done` the provider is the owner's again and must not be touched here.
    slot.exchange(nullptr)->Done();
  };
  for (;;) {
    NetDataProvider *send = send_, *recv = recv_;
    if (recv && recv->Range().empty()) {  // nothing to wait for
      finish(recv_, received);
      continue;
    }
    // Without a buffer we don't look at the socket: a close by the peer would wake us again and again.
    auto events = short((send ? POLLOUT : 0) | (recv ? POLLIN : 0));
    // Poll skips a negative handle; with the real one it would report a hang-up even when no
    // events are asked for.
    pollfd on[] = {{events ? socket.Handle() : -1, events, 0}, {offered_.Handle(), POLLIN, 0}, {stop_.Handle(), POLLIN, 0}};
    net::Poll(on);
    if (on[2].revents) return;
    // Cleared before the slots are read again, so an offer is either seen in the next pass or
    // wakes the next poll.
    if (on[1].revents) offered_.Clear();
    if (!on[0].revents) continue;
    if (send) {
      sent += socket.TrySend(send->Range().subspan(sent));
      if (sent == send->Range().size()) finish(send_, sent);
    }
    if (!recv) continue;
    auto count = socket.TryReceive(recv->Range().subspan(received));
    // Zero means the peer has closed, which is why empty buffers are finished above without a
    // read. No value means that nothing has come yet.
    if (count == 0u) throw std::runtime_error("closed by the peer");
    received += count.value_or(0);
    if (received == recv->Range().size()) finish(recv_, received);
  }
}

}  // namespace Tessaly::Net
