/*
 * Keeps one connection to a side service: it connects, introduces the user, exchanges frames and
 * tries again after failures. The caller's wish is in target_, what has been reached in state_.
 * Each Update takes the news from the TCP client, then moves the state towards the wish and the
 * frames onward by a step, so it has to be called again and again. Changes of state wait in
 * states_ until ReportStates tells them. Disconnect runs the same steps itself and blocks until
 * the connection is down.
 */
#include "net/side/NetBase.h"

#include "host/base/Format.h"
#include "host/base/Sleep.h"
#include "host/base/Strings.h"
#include "util/Logger.h"
#include "util/codecs/BitConverterEx.h"

namespace Tessaly::Net {
namespace {

using Utils::BitConverterEx;
using Utils::Logger;

constexpr char Tag[] = "Tessaly.Net.NetBase";
constexpr size_t LengthSize = 4;
// Of a longer one only the beginning is kept: the ids of request and message, and one byte of what is in it. So whoever waits for
// such an answer finds it damaged.
constexpr int32_t MaxPayload = 16 << 20, Beginning = 21;
// Far above anything that the services send: a length beyond it means that we lost the thread.
constexpr int32_t MaxLength = 256 << 20, Piece = 1 << 20;

// Owns the four bytes that its Bytes view points to, so the view holds no longer than the object.
// A temporary in the call of Queue lasts until that has copied it.
struct Length {
  explicit Length(size_t size) { BitConverterEx::CopyInt32InBigEndianOrder(int32_t(size), bytes); }
  operator Bytes() const { return bytes; }
  uint8_t bytes[LengthSize];
};

std::string NameOf(NetError error) {
  static constexpr const char* names[] = {"TokenMismatch", "SessionError", "SendRefuse", "Kickout", "SendInvalid"};
  return size_t(error) < std::size(names) ? names[size_t(error)] : ToText(error);
}

// Relies on the order of NetState: whatever stands up to Unconnected counts as having no
// connection, and CheckTarget may connect from there.
bool Down(NetState state) { return state <= NetState::Unconnected; }

}  // namespace

NetBaseConfig NetBaseConfig::Create(const Net::TcpConfig& tcpConfig, uint32_t autoReconnectMaxTime,
                                    uint32_t autoReconnectIntervalBase, uint32_t autoReconnectIntervalIncreaseStep,
                                    int32_t autoReconnectIntervalIncreaseMaxTime, uint32_t sendTimeout, uint32_t receiveTimeout,
                                    uint32_t hearbeatInterval) {
  return {tcpConfig,
          autoReconnectMaxTime,
          autoReconnectIntervalBase,
          autoReconnectIntervalIncreaseStep,
          autoReconnectIntervalIncreaseMaxTime,
          sendTimeout,
          receiveTimeout,
          hearbeatInterval};
}

// With a base of 1000, a step of 500 and a maximum of 3, the fifth retry waits 1000 + 500 * 3 =
// 2500. A negative maximum sets no bound.
uint32_t NetBaseConfig::AutoReconnectInterval(uint32_t retries) const {
  int32_t most = AutoReconnectIntervalIncreaseMaxTime;
  if (most >= 0) retries = std::min(retries, uint32_t(most));
  return AutoReconnectIntervalBase + AutoReconnectIntervalIncreaseStep * retries;
}

NetBase::NetBase(const NetBaseConfig& config, Callbacks callbacks)
    : config_(config), callbacks_(std::move(callbacks)), tcp_(config.TcpConfig) {}

void NetBase::Connect(const std::string& host, int32_t port, bool preferIPV4, const std::string& userId, const std::string& token,
                      const std::string& deviceId) {
  host_ = host;
  port_ = port;
  preferIPV4_ = preferIPV4;
  userId_ = userId;
  token_ = token;
  deviceId_ = deviceId;
  // While an earlier wish still stands, the new data are just stored, and the next attempt uses
  // them.
  const bool idle = target_ == Wish::Idle;
  target_ = Wish::Connect;
  if (idle) DoConnect(false);
}

void NetBase::Disconnect(bool clearSession) {
  if (clearSession) session_.reset();
  // Set before the loop, so that OnTcpState does not connect again when the connection ends. When
  // connected, CheckTarget queues a farewell and SendStep closes after it; if that hangs,
  // CheckTimeouts closes.
  target_ = Wish::Disconnect;
  for (;;) {
    TakeTrace();
    CheckTarget();
    Transfer();
    if (Down(state_)) break;
    host::Sleep(net::Milliseconds(10));
  }
  target_ = Wish::Idle;
  heartbeatTimer_.Reset();
  sendTimer_.Reset();
  receiveTimer_.Reset();
  ReportStates();
}

void NetBase::Reconnect(bool clearSession) {
  Disconnect(clearSession);
  target_ = Wish::Connect;
  DoConnect(false);
}

int32_t NetBase::Send(Bytes data) { return Queue(sends_, NetContentType::Data, {data}); }

// A frame is the payload's length in four big-endian bytes, the type in one, then the payload. The
// length leaves the type out: three bytes of payload make a frame of eight that begins with 0, 0,
// 0, 3.
int32_t NetBase::Queue(std::deque<Content>& queue, NetContentType type, std::initializer_list<Bytes> payload) {
  static std::atomic<uint32_t> ids{0};
  size_t size = 0;
  for (Bytes part : payload) size += part.size();
  std::vector<uint8_t> frame(LengthSize + 1);
  frame.reserve(frame.size() + size);
  BitConverterEx::CopyInt32InBigEndianOrder(int32_t(size), frame);
  frame[LengthSize] = uint8_t(type);
  for (Bytes part : payload) frame.insert(frame.end(), part.begin(), part.end());
  // The mask keeps ids from turning negative; after 0x7fffffff comes 0. All connections share the
  // counter.
  return queue.emplace_back(int32_t(++ids & 0x7fffffff), type, std::move(frame)).id;
}

void NetBase::Update() {
  TakeTrace();
  ReportStates();
  CheckTarget();
  CheckHeartbeat();
  Transfer();
}

void NetBase::Transfer() {
  CheckTimeouts();
  SendStep();
  ReceiveStep();
}

// Notes the change without calling back, because a listener may call Connect or Disconnect and
// would do so in the middle of a step.
void NetBase::Enter(NetState state) {
  if (state == state_) return;
  state_ = state;
  states_.push_back(state);
}

void NetBase::ReportStates() {
  while (!states_.empty()) {
    NetState state = states_.front();
    // Taken out before the call: a listener that disconnects gets here again and must not hear the
    // same state twice.
    states_.pop_front();
    callbacks_.OnStateChanged(state);
  }
}

// Without `retry` everything left from the last connection is dropped, even data not yet sent.
// With it, this is a repeated try from CheckTarget, which must leave queues and timers alone.
void NetBase::DoConnect(bool retry) {
  if (!retry) {
    conns_.clear();
    sends_.clear();
    sending_.reset();
    Expect(Receiving::Length);
    heartbeatTimer_.Reset();
    sendTimer_.Reset();
    receiveTimer_.Restart();
  }
  // After a failure OnTcpState starts the timer, so its own call ends here, and CheckTarget asks
  // again at each Update until the interval is over. The first wait has retries_ at 1, thus base
  // plus one step.
  if (retryTimer_.Running() && !retryTimer_.Reached(config_.AutoReconnectInterval(retries_))) return;
  retryTimer_.Reset();
  Enter(NetState::Connecting);
  tcp_.Connect(host_, port_, preferIPV4_);
}

void NetBase::TakeTrace() {
  for (TcpState state; tcp_.TraceState(state);) OnTcpState(state);
}

void NetBase::OnTcpState(TcpState state) {
  if (state == TcpState::Connecting) return;
  // Decided before the count is cleared below. Just a failure that is to be retried puts it back,
  // one higher.
  bool retry = state == TcpState::ConnectFailed && config_.ShouldAutoReconnect(retries_);
  uint32_t retries = retries_;
  retryTimer_.Reset();
  retries_ = 0;
  switch (state) {
    case TcpState::Connected:
      // With a session from an earlier Establish we resume it, otherwise we sign in with the
      // token. The device id needs no length, being the rest of the payload. The state stays
      // Connecting until the service answers with Establish.
      if (session_) Queue(conns_, NetContentType::Reconnect, {Length(userId_.size()), host::BytesOf(userId_), *session_});
      else
        Queue(conns_, NetContentType::Connect,
              {Length(userId_.size()), host::BytesOf(userId_), Length(token_.size()), host::BytesOf(token_),
               host::BytesOf(deviceId_)});
      return;
    case TcpState::HostUnknown:
      Enter(NetState::HostUnknown);
      target_ = Wish::Idle;
      return;
    case TcpState::ConnectFailed:
      if (!retry) {
        Enter(NetState::ConnectFailed);
        target_ = Wish::Idle;
        return;
      }
      break;
    default: break;
  }
  Enter(NetState::Unconnected);
  if (target_ != Wish::Connect) return;
  if (retry) {
    retryTimer_.Restart();
    retries_ = retries + 1;
  }
  DoConnect(false);
}

// In Disconnecting nothing matches, so the farewell is queued once. While still connecting there
// is no session to take leave of, and the connection is closed directly.
void NetBase::CheckTarget() {
  if (target_ == Wish::Connect && Down(state_)) {
    DoConnect(true);
  } else if (target_ == Wish::Disconnect && state_ == NetState::Connected) {
    Enter(NetState::Disconnecting);
    Queue(conns_, NetContentType::Disconnect, {});
  } else if (target_ == Wish::Disconnect && state_ == NetState::Connecting) {
    tcp_.Disconnect();
  }
}

void NetBase::CheckHeartbeat() {
  if (state_ != NetState::Connected || !heartbeatTimer_.Reached(config_.HearbeatInterval)) return;
  // Stops until SendStep has sent something or ReceiveStep has got something, so heartbeats do not
  // pile up behind a slow connection.
  heartbeatTimer_.Reset();
  Queue(sends_, NetContentType::Heartbeat, {});
}

void NetBase::CheckTimeouts() {
  if (!sendTimer_.Reached(config_.SendTimeout) && !receiveTimer_.Reached(config_.ReceiveTimeout)) return;
  // Disconnect comes through here too, and must not be started again from inside its own loop.
  if (target_ != Wish::Connect) return tcp_.Disconnect();
  Disconnect(false);
  // Entered after Disconnect, whose own states would otherwise come later and hide the reason. The
  // session is kept.
  Enter(NetState::OperateTimeout);
}

void NetBase::SendStep() {
  if (!sending_) {
    // Data wait in sends_ until the service has accepted us. In Disconnecting conns_ is served
    // again, so the farewell overtakes data that are still queued.
    auto& queue = state_ == NetState::Connected ? sends_ : conns_;
    if (queue.empty()) return;
    sending_ = std::move(queue.front());
    queue.pop_front();
    sendProvider_.Reset(sending_->frame);
    sendOffered_ = false;
  }
  if (!sendOffered_) {
    // When the TCP client does not take the frame, the next step offers it again; the time allowed
    // for sending starts once it is taken.
    if (!tcp_.Send(sendProvider_)) return;
    sendOffered_ = true;
    sendTimer_.Restart();
  }
  if (!sendProvider_.Finish()) return;
  // Copied because the frame is let go before the callback, which may itself disconnect or queue
  // more.
  auto [id, type] = std::pair(sending_->id, sending_->type);
  sending_.reset();
  if (type == NetContentType::Disconnect) return tcp_.Disconnect();
  heartbeatTimer_.Restart();
  sendTimer_.Reset();
  callbacks_.OnDataSent(id, type);
}

void NetBase::Expect(Receiving what) {
  receiving_ = what;
  receiveProvider_.Reset(what == Receiving::Length ? std::span<uint8_t>(length_) : what == Receiving::Frame ? frame_ : passedOver_);
  receiveOffered_ = tcp_.Recv(receiveProvider_);
}

void NetBase::ReceiveStep() {
  if (!receiveOffered_) receiveOffered_ = tcp_.Recv(receiveProvider_);
  if (!receiveOffered_ || !receiveProvider_.Finish()) return;
  // The finished piece stays where it is and no new buffer is offered, so reading rests until the
  // receiver has room.
  if (state_ == NetState::Connected && callbacks_.IsFull && callbacks_.IsFull()) return;
  heartbeatTimer_.Restart();
  receiveTimer_.Restart();
  if (receiving_ == Receiving::Length) {
    int32_t length;
    BitConverterEx::ToInt32InBigEndianOrder(length, length_);
    if (length < 0 || length > MaxLength) return Broken(Format("frame of {0} bytes", length));
    // For a length of 20971520 the excess is 20971499, and frame_ gets 22 bytes: the type and the
    // 21 that are kept.
    excess_ = length > MaxPayload ? length - Beginning : 0;
    frame_.resize(size_t(length - excess_) + 1);
    return Expect(Receiving::Frame);
  }
  // Reads the rest in pieces and forgets it, to find the next length in the right place. In that
  // example these are nineteen of 1048576 bytes and one of 1048555.
  if (excess_ > 0) {
    passedOver_.resize(size_t(std::min(excess_, Piece)));
    excess_ -= int32_t(passedOver_.size());
    return Expect(Receiving::Excess);
  }
  if (receiving_ == Receiving::Excess) Logger::Warn(Format("{0} - cut off a frame that is too long", Tag));
  // Before OnFrame, which may reconnect and so set up reading anew. This writes to length_, so the
  // payload in frame_ remains valid until the next frame is read.
  Expect(Receiving::Length);
  OnFrame(NetContentType(frame_[0]), Bytes(frame_).subspan(1));
}

// Nothing after this can be understood: the same as a failed connection.
void NetBase::Broken(const std::string& why) {
  Logger::Warn(Format("{0} - closed: {1}", Tag, why));
  tcp_.Disconnect();
  // Throws away the news of our own closing, which would otherwise be handled as a second loss
  // after the failure below.
  for (TcpState state; tcp_.TraceState(state);) {
  }
  OnTcpState(TcpState::ConnectFailed);
}

void NetBase::OnFrame(NetContentType type, Bytes payload) {
  switch (type) {
    // The payload is kept as the session and sent back when we connect again.
    case NetContentType::Establish: session_.emplace(payload.begin(), payload.end()); return Enter(NetState::Connected);
    case NetContentType::Heartbeat: return callbacks_.OnHeartbeatReceived(payload);
    case NetContentType::Error: return OnError(payload);
    case NetContentType::Data: return callbacks_.OnDataReceived(payload, false);
    case NetContentType::DataError: return callbacks_.OnDataReceived(payload, true);
    default: return;
  }
}

void NetBase::OnError(Bytes payload) {
  if (payload.empty()) return;
  auto error = NetError(payload[0]);
  Logger::Warn(Format("{0} - RecvError: {1}", Tag, NameOf(error)));
  switch (error) {
    // Disconnect comes first, as it ends in a state of its own; the one entered afterwards is what
    // listeners hear last. The wish is idle then, so nothing connects until Connect is called.
    case NetError::TokenMismatch: Disconnect(true); return Enter(NetState::TokenIncorrect);
    case NetError::Kickout: Disconnect(true); return Enter(NetState::KickedOut);
    // Without the session the next connection signs in with the token; after SendRefuse the
    // session is kept and resumed.
    case NetError::SessionError: session_.reset(); [[fallthrough]];
    case NetError::SendRefuse:
      if (target_ == Wish::Connect) Reconnect(false);  // not where it comes while we disconnect
      return;
    case NetError::SendInvalid: return callbacks_.OnSendInvalid(payload.subspan(1));
  }
}

}  // namespace Tessaly::Net
