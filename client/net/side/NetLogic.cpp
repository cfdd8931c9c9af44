/*
 * Runs all requests from one loop on a thread of its own: first the queued calls, then the
 * transport, whose callbacks come back in here, then one turn of sending. The public calls only
 * queue a task, so the services and their requests need no lock. A request waits in its service's
 * queue, moves to requesting when the service has its turn, and stays there through every resend
 * until an answer, a refusal or the loss of the connection takes it out.
 */
#include "net/side/NetLogic.h"

#include <pthread.h>

#include "host/base/Log.h"
#include "host/base/Sleep.h"
#include "util/Logger.h"
#include "util/codecs/BitConverterEx.h"

namespace Tessaly::Net {
namespace {

using Utils::BitConverterEx;

constexpr net::Milliseconds LoopInterval{10};
constexpr size_t RequestHead = 8;  // id, service
constexpr size_t ReplyHead = 16;   // id, service, the server's time

// NetTime measures the round trips of heartbeats and of each service apart.
constexpr int32_t HeartbeatKey = 5;
// The lowest byte is 100 for each service, so no key meets HeartbeatKey: service 7 gives 7 * 256 +
// 100 = 1892. The product is unsigned because a large type may wrap, which a signed one must not.
int32_t KeyOf(int32_t type) { return int32_t(uint32_t(type) * 256 + 100); }

// The first RequestHead bytes of a request or of what comes back. A notification has a negative id.
struct Head {
  // Reads 8 bytes unchecked; both callers test the size first.
  explicit Head(Bytes data) {
    BitConverterEx::ToInt32InBigEndianOrder(id, data, 0);
    BitConverterEx::ToInt32InBigEndianOrder(type, data, 4);
  }
  int32_t id, type;
};

// What one service gets wrong must not end the connection of all.
template <class Work>
void Guard(Work work) {
  try {
    work();
  } catch (...) {
    Utils::Logger::Error("Tessaly.Net.NetLogic - " + host::ExceptionText());
  }
}

}  // namespace

// The thread starts in the last member, when all that Run touches has been built.
NetLogic::NetLogic(NetHandler* handler, const NetLogicConfig& config)
    : config_(config),
      handler_(handler),
      base_(config.NetBaseConfig, {{this, &NetLogic::OnStateChanged},
                                   {this, &NetLogic::OnDataSent},
                                   {this, &NetLogic::OnDataReceived},
                                   {this, &NetLogic::OnHeartbeat},
                                   {this, &NetLogic::OnSendInvalid},
                                   {this, &NetLogic::IsFull}}),
      thread_([this] { Run(); }) {}

// A second call finds the thread joined and returns. The join must come before Disconnect, as
// base_ may be used from one thread only; the last state changes and the errors of open requests
// thus run on the caller's thread.
void NetLogic::Dispose() {
  if (!thread_.joinable()) return;
  quit_ = true;
  thread_.join();
  base_.Disconnect(true);
}

void NetLogic::Connect(const std::string& host, int32_t port, bool preferIPV4, const std::string& userId, const std::string& token,
                       const std::string& deviceId) {
  // Captures copies, since the caller's strings may be gone when the task runs.
  tasks_.Add([=, this] { base_.Connect(host, port, preferIPV4, userId, token, deviceId); });
}

void NetLogic::Disconnect(bool clearSession) {
  tasks_.Add([=, this] { base_.Disconnect(clearSession); });
}

void NetLogic::Register(int32_t type, OnState onStateChanged, OnBytes onNotify, Func<bool> isFull) {
  tasks_.Add([=, this] {
    if (!Find(type)) services_.emplace_back(new Service{type, onStateChanged, onNotify, isFull});
  });
}

void NetLogic::Unregister(int32_t type) {
  tasks_.Add([=, this] { std::erase_if(services_, [&](auto& service) { return service->type == type; }); });
}

void NetLogic::Request(int32_t type, std::vector<uint8_t> request, OnBytes response, OnError error) {
  tasks_.Add([this, type, request = std::move(request), response, error]() mutable {
    DoRequest(type, std::move(request), response, error);
  });
}

void NetLogic::Run() {
  pthread_setname_np(pthread_self(), "side requests");
  while (!quit_) {
    // Each step has its own guard, so that a throw in one doesn't cost the others their round. An
    // exception that left Run would end the program.
    Guard([&] { tasks_.Invoke(); });
    Guard([&] { base_.Update(); });
    Guard([&] { SendStep(); });
    host::Sleep(LoopInterval);
  }
}

NetLogic::Service* NetLogic::Find(int32_t type) {
  for (auto& service : services_)
    if (service->type == type) return service.get();
  return nullptr;
}

void NetLogic::DoRequest(int32_t type, std::vector<uint8_t> body, OnBytes response, OnError error) {
  Service* service = Find(type);
  // The callback's answer is ignored here; only a DataError can ask for another try.
  auto refuse = [&](NetResponseErrorType why) {
    if (error) error(why, {});
  };
  if (!service || (state_ != NetState::Connecting && state_ != NetState::Connected))
    return refuse(NetResponseErrorType::NetInvalid);
  if (RequestHead + body.size() > size_t(config_.RequestMaxSize)) return refuse(NetResponseErrorType::RequestSizeOverflow);
  body.insert(body.begin(), RequestHead, 0);
  BitConverterEx::CopyInt32InBigEndianOrder(type, body, 4);
  service->waiting.push_back({-1, std::move(body), std::move(response), std::move(error)});
}

void NetLogic::SendStep() {
  bool open = MaySend();
  for (size_t i = 0; i < services_.size(); ++i) {
    Service& service = *services_[i];
    // Send stops this timer and the next round starts it, for every service and not just the one
    // whose turn it is.
    if (service.requesting && !service.resendTimer.Running()) service.resendTimer.Restart();
    if (i != turn_ || !open) continue;
    if (service.requesting) {
      if (service.resendTimer.Reached(config_.ResendInterval)) Send(service);
    } else if (!service.waiting.empty()) {
      service.requesting = std::move(service.waiting.front());
      service.waiting.pop_front();
      Send(service);
    }
  }
  // Also mends a turn_ that Unregister has left past the end: with turn_ 2 and one service left,
  // nothing is sent in this round and the next starts at 0.
  if (++turn_ >= services_.size()) turn_ = 0;
}

bool NetLogic::MaySend() {
  int32_t most = config_.RequestMaxCountPerSecond;
  if (most < 1 || sendTimes_.size() < size_t(most)) return true;
  // The front is the oldest of the last `most` sends. With 16 a second, the 17th request waits
  // until 1001 ms after the first.
  return host::Clock::RealTimeNow() * 1000 - sendTimes_.front() >= 1001;
}

void NetLogic::Send(Service& service) {
  RequestData& request = *service.requesting;
  if (request.id < 0) {
    // Stays positive, as a negative id means a notification or none yet.
    lastId_ = lastId_ == INT32_MAX ? 1 : lastId_ + 1;
    request.id = lastId_;
  }
  service.resendTimer.Reset();
  sendTimes_.push_back(host::Clock::RealTimeNow() * 1000);
  // Without a limit the bound is 0 and the list stays empty.
  if (sendTimes_.size() > size_t(std::max(config_.RequestMaxCountPerSecond, 0))) sendTimes_.pop_front();
  BitConverterEx::CopyInt32InBigEndianOrder(request.id, request.data);
  // The round trip starts when OnDataSent names this content, so time spent in the transport's
  // queue doesn't count.
  timed_[base_.Send(request.data)] = KeyOf(service.type);
}

void NetLogic::OnStateChanged(NetState state) {
  state_ = state;
  if (handler_) handler_->OnStateChanged(state);
  for (auto& service : services_)
    if (service->onStateChanged) Guard([&] { service->onStateChanged(state); });
  if (state == NetState::Connecting || state == NetState::Connected) return;

  for (auto& service : services_) {
    auto lost = std::exchange(service->waiting, {});
    // The one under way was asked first, so it also fails first.
    if (service->requesting) lost.push_front(std::move(*service->requesting));
    service->requesting.reset();
    service->resendTimer.Reset();
    for (RequestData& request : lost)
      if (request.error) Guard([&] { request.error(NetResponseErrorType::NetInvalid, {}); });
  }
  lastId_ = 0;
  timed_.clear();
  // Drops the unfinished round trips but keeps the delays and stamps, so CurrentTimestamp goes on
  // without a connection.
  time_.Reset();
}

void NetLogic::OnDataSent(int32_t content, NetContentType type) {
  if (type == NetContentType::Heartbeat) time_.SampleStart(HeartbeatKey);
  if (auto found = timed_.extract(content)) time_.SampleStart(found.mapped());
}

void NetLogic::OnDataReceived(Bytes data, bool error) {
  if (data.size() < RequestHead) return;
  const auto [id, type] = Head(data);
  Service* service = Find(type);
  if (!service) return;
  if (id < 0) {
    if (service->onNotify) service->onNotify(data.subspan(RequestHead));
    return;
  }
  // A late or repeated answer finds its request gone.
  auto& request = service->requesting;
  // A request whose id was set back to -1 can't match, since id isn't negative here. After an
  // answer that is too short the request stays and is sent again.
  if (!request || request->id != id || data.size() < ReplyHead) return;
  int64_t timestamp;
  BitConverterEx::ToInt64InBigEndianOrder(timestamp, data, 8);
  time_.SampleEnd(KeyOf(type), timestamp);

  Bytes body = data.subspan(ReplyHead);
  if (error) {
    bool again = false;
    if (request->error) Guard([&] { again = request->error(NetResponseErrorType::DataError, body); });
    // Keeps its place and goes out under a new id when the resend timer, which runs on, is due.
    if (again) request->id = -1;
    else request.reset();
  } else {
    // The request is gone before the callback runs, so a throw can't leave the service blocked.
    OnBytes response = std::move(request->response);
    request.reset();
    if (response) response(body);
  }
}

bool NetLogic::IsFull() {
  return std::ranges::any_of(services_, [](auto& service) { return service->isFull && service->isFull(); });
}

void NetLogic::OnHeartbeat(Bytes data) {
  if (data.size() < 8) return;
  int64_t timestamp;
  BitConverterEx::ToInt64InBigEndianOrder(timestamp, data, 0);
  time_.SampleEnd(HeartbeatKey, timestamp);
}

void NetLogic::OnSendInvalid(Bytes data) {
  if (data.size() < RequestHead) return;
  const auto [id, type] = Head(data);
  Service* service = Find(type);
  if (service && service->requesting && service->requesting->id == id) service->requesting->id = -1;
}

}  // namespace Tessaly::Net
