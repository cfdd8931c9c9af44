/*
 * Holds the game's one connection and, when it is lost, tries to get it back. Start hangs the
 * private handlers on client_ and the public methods on the Net slots; from then on Update lets
 * client_ deal with what has come in and watches the attempt under way. A loss goes from OnClosed
 * to StartReconnect and TryReconnect, which a timer calls again until a connection or the last
 * failure ends the sequence. Two flags tell the handlers what a report means: forceClose_ that the
 * close was meant for good, disconnected_ that a sequence runs already.
 */
#include "net/NetMod.h"

#include "engine/core/D.h"
#include "engine/core/TimerMod.h"
#include "facade/Wiring.h"
#include "host/base/Clock.h"
#include "host/base/Log.h"
#include "net/Net.h"
#include "net/PacketRecorder.h"

namespace VlkGame {

using Facade::Net;

namespace {

constexpr int MaxAttempts = 3;
constexpr float AttemptInterval = 5;  // seconds
constexpr int AttemptTimeout = 15;
constexpr int64_t SendCooldown = 100;  // ms

}  // namespace

bool NetMod::s_bConnected = false;

NetMod& NetMod::Instance() {
  static NetMod instance;
  return instance;
}

void NetMod::Start() {
  client_.OnConnect = {{this, &NetMod::OnConnected}};
  client_.OnConnectFailed = {{this, &NetMod::OnConnectFailed}};
  client_.OnClose = {{this, &NetMod::OnClosed}};
  Wire(true);
}

void NetMod::Dispose() {
  Wire(false);
  EndReconnect();
  // Word of this close, or of an attempt that failed, comes after an in-game restart and is no news then.
  forceClose_ = true;
  s_bConnected = connecting_ = false;
  // OnConnectFailed stays in place, but with connecting_ false it returns without a word.
  client_.OnConnect = client_.OnClose = nullptr;
  client_.Close(false);
  // Only now has the last message come.
  StopRecording();
  StopPlayRecord();
}

void NetMod::Wire(bool on) {
  const SlgGame::Wiring wire{on};
  wire(Net::Connect, {this, &NetMod::Connect});
  wire(Net::Disconnect, {this, &NetMod::Disconnect});
  wire(Net::ForceDisconnect, {this, &NetMod::ForceDisconnect});
  wire(Net::ClientAutoReconnect, {this, &NetMod::ClientAutoReconnect});
  wire(Net::ReconnectAgain, {this, &NetMod::ReconnectAgain});
  wire(Net::StartRecord, {this, &NetMod::StartRecording});
  wire(Net::StopRecord, {this, &NetMod::StopRecording});
  wire(Net::RecordMessage, {this, &NetMod::RecordMessage});
  wire(Net::StartPlayRecord, {this, &NetMod::StartPlayRecord});
  wire(Net::StopPlayRecord, {this, &NetMod::StopPlayRecord});
  wire(Net::SendRaw, {this, &NetMod::SendRaw});
  wire(Net::GetNetworkResponseTime, {this, &NetMod::GetResponseTime});
  wire(Net::IsRecording, {this, &NetMod::IsRecording});
  wire(Net::IsPlayingRecord, {this, &NetMod::IsPlayingRecord});
}

void NetMod::Update() {
  try {
    client_.DealMessage();
  } catch (...) {
    D::Error(host::ExceptionText());
  }
  // DealMessage comes first, so that an OnConnected raised by it has already cleared attempting_
  // through EndReconnect. The pause counts from the end of an attempt: one that takes 15 seconds
  // is followed by the next after 20.
  if (attempting_ && !client_.Connecting()) {
    attempting_ = false;
    TimerMod::SetTimeout({this, &NetMod::TryReconnect}, AttemptInterval);
  }
}

// The address is kept for the later attempts of TryReconnect. forceClose_ has to be cleared, or
// OnClosed would ignore a loss of this connection after an earlier ForceDisconnect.
void NetMod::Connect(const std::string& ip, int port, int timeOut) {
  lastIP_ = ip;
  lastPort_ = port;
  forceClose_ = s_bConnected = false;
  client_.Connect(ip, port, false, timeOut);
  connecting_ = true;
}

void NetMod::Disconnect() { Drop(false); }

// The sequence ends first, since its timer would otherwise bring the connection back after the
// close.
void NetMod::ForceDisconnect() {
  EndReconnect();
  connecting_ = false;
  Drop(true);
}

// Tells the listeners at once. Without force, OnClosed handles the loss that client_ reports for
// this close as well, so outside a sequence they hear OnClose twice before the reconnect starts.
void NetMod::Drop(bool force) {
  forceClose_ = force;
  s_bConnected = false;
  client_.Close(false);
  Net::OnClose();
}

void NetMod::ClientAutoReconnect() { client_.Close(false); }

void NetMod::ReconnectAgain() {
  disconnected_ = true;
  Net::OnClose();
  StartReconnect();
}

bool NetMod::SendRaw(int msgID, std::span<uint8_t> frame) {
  // The cooldown counts per message id, from the last frame that passed it: after one at 1000 ms,
  // one at 1060 is dropped and leaves the time as it is, so one at 1100 passes.
  if (Net::Externals::ShouldCheckMessageCooldown && Net::Externals::ShouldCheckMessageCooldown()) {
    auto now = int64_t(host::Clock::RealTimeNow() * 1000);
    auto [last, first] = sendTimes_.try_emplace(msgID, now);
    if (!first && now - last->second < SendCooldown) return false;
    last->second = now;
  }
  return s_bConnected && client_.SendRaw(frame);
}

void NetMod::StartRecording() { client_.PacketRecorder().StartRecord(); }
void NetMod::StopRecording() { client_.PacketRecorder().StopRecord(); }
void NetMod::RecordMessage(int type, std::span<const uint8_t> bytes) { client_.PacketRecorder().RecordMessage(type, bytes); }
bool NetMod::IsRecording() { return client_.PacketRecorder().IsRecording(); }
void NetMod::StartPlayRecord(const std::string& name, int skipSeconds) {
  // Drops a callback left from an earlier play, so that it isn't called when this one ends.
  client_.PacketRecorder().OnPlaybackFinish = nullptr;
  client_.PacketRecorder().PlayRecord(name, skipSeconds);
}
void NetMod::StopPlayRecord() { client_.PacketRecorder().StopPlaying(); }
bool NetMod::IsPlayingRecord() { return client_.PacketRecorder().IsPlaying(); }

void NetMod::OnConnected() {
  forceClose_ = connecting_ = false;
  s_bConnected = true;
  // Must be read before EndReconnect clears it: it tells a regained connection from a first one.
  if (!disconnected_) return Net::OnConnect();
  EndReconnect();
  Net::ReConnectSuccess();
}

void NetMod::OnConnectFailed() {
  // During a reconnect sequence its timer makes the next attempt.
  if (disconnected_ || !std::exchange(connecting_, false)) return;
  D::Warn("[NetMod] no game server at {0}:{1}", lastIP_, lastPort_);
  Net::OnConnectError();
}

void NetMod::OnClosed() {
  s_bConnected = false;
  if (forceClose_ || disconnected_) return;
  // Set before the event, because a listener's ForceDisconnect clears it and StartReconnect then
  // does nothing.
  disconnected_ = true;
  Net::OnClose();
  StartReconnect();
}

// Whoever hears of the loss, or of this start, may end the sequence with ForceDisconnect.
void NetMod::StartReconnect() {
  if (!disconnected_) return;
  // A timer left from an earlier sequence would use up attempts of the new one.
  TimerMod::RemoveTimeaction({this, &NetMod::TryReconnect});
  Net::ReConnectStart();
  attempts_ = 0;
  if (disconnected_) TryReconnect();
}

void NetMod::TryReconnect() {
  // The timer also runs after the last attempt. If each fails at once, attempts start at 0, 5 and
  // 10 seconds and ReConnectFailed comes at 15.
  if (attempts_ == MaxAttempts) {
    disconnected_ = false;
    Net::ReConnectFailed();
    return;
  }
  ++attempts_;
  // The game goes on meanwhile: a server that doesn't answer takes all that time.
  forceClose_ = s_bConnected = false;
  attempting_ = connecting_ = true;
  client_.BeginConnect(lastIP_, lastPort_, false, AttemptTimeout);
}

void NetMod::EndReconnect() {
  TimerMod::RemoveTimeaction({this, &NetMod::TryReconnect});
  client_.StopConnecting();
  // With attempting_ still set, the next Update would take the stopped attempt for a failed one
  // and start the timer again.
  disconnected_ = attempting_ = false;
}

}  // namespace VlkGame
