#include "net/NetMod.h"

#include "engine/core/D.h"
#include "engine/core/TimerMod.h"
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

  Net::Connect += {this, &NetMod::Connect};
  Net::Disconnect += {this, &NetMod::Disconnect};
  Net::ForceDisconnect += {this, &NetMod::ForceDisconnect};
  Net::ClientAutoReconnect += {this, &NetMod::ClientAutoReconnect};
  Net::ReconnectAgain += {this, &NetMod::ReconnectAgain};
  Net::SendRaw = {this, &NetMod::SendRaw};
  Net::GetNetworkResponseTime = {this, &NetMod::GetResponseTime};

  PacketRecorder* recorder = &client_.PacketRecorder();
  Net::StartRecord += {recorder, &PacketRecorder::StartRecord};
  Net::StopRecord += {recorder, &PacketRecorder::StopRecord};
  Net::RecordMessage += {recorder, &PacketRecorder::RecordMessage};
  Net::IsRecording = {recorder, &PacketRecorder::IsRecording};
  Net::StartPlayRecord += {recorder, &PacketRecorder::PlayRecord};
  Net::StopPlayRecord += {recorder, &PacketRecorder::StopPlaying};
  Net::IsPlayingRecord = {recorder, &PacketRecorder::IsPlaying};
}

void NetMod::Dispose() {
  Net::Connect -= {this, &NetMod::Connect};
  Net::Disconnect -= {this, &NetMod::Disconnect};
  Net::ForceDisconnect -= {this, &NetMod::ForceDisconnect};
  Net::ClientAutoReconnect -= {this, &NetMod::ClientAutoReconnect};
  Net::ReconnectAgain -= {this, &NetMod::ReconnectAgain};
  Net::SendRaw = nullptr;
  Net::GetNetworkResponseTime = nullptr;

  PacketRecorder* recorder = &client_.PacketRecorder();
  Net::StartRecord -= {recorder, &PacketRecorder::StartRecord};
  Net::StopRecord -= {recorder, &PacketRecorder::StopRecord};
  Net::RecordMessage -= {recorder, &PacketRecorder::RecordMessage};
  Net::IsRecording = nullptr;
  Net::StartPlayRecord -= {recorder, &PacketRecorder::PlayRecord};
  Net::StopPlayRecord -= {recorder, &PacketRecorder::StopPlaying};
  Net::IsPlayingRecord = nullptr;

  EndReconnect();
  client_.OnConnect = client_.OnClose = nullptr;
  client_.Close(false);
}

void NetMod::Update() {
  try {
    client_.DealMessage();
  } catch (...) {
    D::Error(host::ExceptionText());
  }
}

void NetMod::Connect(const std::string& ip, int port, int timeOut) {
  lastIP_ = ip;
  lastPort_ = port;
  forceClose_ = false;
  client_.Connect(ip, port, false, timeOut);
  connecting_ = true;
}

void NetMod::Disconnect() { Drop(false); }

void NetMod::ForceDisconnect() {
  EndReconnect();
  connecting_ = false;
  Drop(true);
}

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
  if (Net::Externals::ShouldCheckMessageCooldown && Net::Externals::ShouldCheckMessageCooldown()) {
    auto now = int64_t(host::Clock::RealTimeNowDouble() * 1000);
    auto [last, first] = sendTimes_.try_emplace(msgID, now);
    if (!first && now - last->second < SendCooldown) return false;
    last->second = now;
  }
  return s_bConnected && client_.SendRaw(frame);
}

void NetMod::OnConnected() {
  forceClose_ = connecting_ = false;
  s_bConnected = true;
  if (!disconnected_) return Net::OnConnect();
  EndReconnect();
  Net::ReConnectSuccess();
}

void NetMod::OnConnectFailed() {
  // During a reconnect sequence its timer makes the next attempt.
  if (!disconnected_ && std::exchange(connecting_, false)) Net::OnConnectError();
}

void NetMod::OnClosed() {
  s_bConnected = false;
  if (forceClose_ || disconnected_) return;
  disconnected_ = true;
  Net::OnClose();
  StartReconnect();
}

void NetMod::StartReconnect() {
  TimerMod::RemoveTimeaction({this, &NetMod::TryReconnect});
  Net::ReConnectStart();
  attempts_ = 0;
  TryReconnect();
}

void NetMod::TryReconnect() {
  if (attempts_ == MaxAttempts) {
    disconnected_ = false;
    Net::ReConnectFailed();
    return;
  }
  ++attempts_;
  Connect(lastIP_, lastPort_, AttemptTimeout);
  TimerMod::SetTimeout({this, &NetMod::TryReconnect}, AttemptInterval);
}

void NetMod::EndReconnect() {
  TimerMod::RemoveTimeaction({this, &NetMod::TryReconnect});
  disconnected_ = false;
}

}  // namespace VlkGame
