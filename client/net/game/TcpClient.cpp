#include "net/game/TcpClient.h"

#include <pthread.h>

#include <atomic>
#include <thread>

#include "engine/core/D.h"
#include "host/base/Clock.h"
#include "host/base/Sleep.h"
#include "host/device/Device.h"
#include "messages/game/MsgDef.h"
#include "net/Net.h"
#include "net/PacketRecorder.h"
#include "net/Socket.h"
#include "net/game/FrameReader.h"
#include "net/game/RC4.h"
#include "util/codecs/BitConverterEx.h"

namespace VlkGame {
namespace {

using Facade::Net;
using SlgGame::Message::MsgDef;

constexpr float KeyTimeout = 20;
constexpr float SilenceToTell = 10;
// A server that takes nothing in for so long is gone.
constexpr net::Milliseconds SendTimeout{5000};
constexpr net::Milliseconds FullInterval{10};

int IdOf(Net::Bytes payload) { return payload[0] << 8 | payload[1]; }

// A server that forgets the key would be left with a client that it can't understand.
void WarnOfForgottenKey(Net::Bytes first) {
  try {
    if (first.size() >= 2 && SlgGame::Message::MsgParser::Parse(IdOf(first), first.subspan(2)))
      D::Warn("[TcpClient] the server's first frame is the cipher's key, but this one reads like message {0}", IdOf(first));
  } catch (const SlgGame::Message::CodecError&) {
  }
}

}  // namespace

// Looks for the server on a thread of its own, which ends with this.
struct TcpClient::Attempt {
  Attempt(const std::string& ip, int port, bool isFix, int timeout) : ip(ip), port(port), isFix(isFix), timeout(timeout) {
    thread = std::thread([this] {
      pthread_setname_np(pthread_self(), "game connecting");
      try {
        auto addresses = net::Literal(this->ip, this->port);
        if (addresses.empty()) addresses = net::Resolve(this->ip, this->port, stop);
        isFound = true;
        socket = std::make_unique<net::Socket>(addresses, std::chrono::seconds(std::max(this->timeout, 1)), &stop);
      } catch (const std::exception&) {
      }
      isOver = true;
    });
  }
  ~Attempt() {
    stop.Signal();
    if (thread.joinable()) thread.join();
  }

  const std::string ip;
  const int port;
  const bool isFix;
  const int timeout;  // seconds
  net::Waker stop;
  std::atomic<bool> isOver{false};
  // What came of it, once it is over.
  bool isFound = false;                 // the host has an address
  std::unique_ptr<net::Socket> socket;  // none: the server didn't accept
  std::thread thread;
};

// The socket and the thread that receives from it. Ends both.
struct TcpClient::Connection {
  ~Connection() { Stop(); }

  void Start(std::unique_ptr<net::Socket> accepted, VlkGame::PacketRecorder& recorder) {
    socket = std::move(accepted);
    thread = std::thread([this, &recorder, onPayload = Net::Externals::OnReceivePayload, isFull = Net::Externals::IsFull] {
      pthread_setname_np(pthread_self(), "game connection");
      try {
        FrameReader reader;
        while (size_t count = socket->Receive(reader.Free())) {
          reader.Arrived(count, [&](Net::Bytes payload) { Take(payload, recorder, onPayload); });
          while (!stopped && isFull && isFull()) host::Sleep(FullInterval);
        }
      } catch (const std::exception& error) {
        if (!stopped)
          D::Error("[TcpClient] connection lost: {0} (last came message {1}, {2} bytes)", error.what(), lastId, lastSize);
      }
      lost = true;
    });
  }

  void Take(Net::Bytes payload, VlkGame::PacketRecorder& recorder, const Action<int, Net::Bytes>& onPayload) {
    if (encrypted && !keyRead) {
      WarnOfForgottenKey(payload);
      cipher.emplace(payload);
      keyRead = true;
      return;
    }
    if (payload.size() < 2) throw std::runtime_error("Too Short package length!");
    lastId = IdOf(payload);
    lastSize = payload.size() - 2;
    for (Answer& answer : answers)
      if (!answer.id || answer.id == lastId) answer.came = true;
    onPayload(lastId, payload.subspan(2));
    recorder.RecordMessage(lastId, payload.subspan(2));
  }

  void Sends(int id) {
    for (Answer& answer : answers) {
      if (answer.awaitedBy || (answer.request && answer.request != id)) continue;
      answer.awaitedBy = id;
      answer.since = host::Clock::RealTime();
    }
  }

  void WatchSilence() {
    for (Answer& answer : answers) {
      if (answer.came.exchange(false)) answer.awaitedBy = 0;
      if (!answer.awaitedBy || host::Clock::RealTime() - answer.since <= SilenceToTell) continue;
      const char* text = answer.request ? "[TcpClient] the server has not answered message {1} in {0} seconds"
                                        : "[TcpClient] the server has said nothing in the {0} seconds since message {1}";
      host::Console::Write(host::LogType::Log, Format(text, SilenceToTell, answer.awaitedBy));
      answer.awaitedBy = 0;
    }
  }

  void Stop() {
    if (!thread.joinable()) return;
    stopped = true;
    socket->Shutdown();
    thread.join();
  }

  bool Alive() const { return socket && !lost; }

  const bool encrypted = Net::Externals::IsEncrypt && Net::Externals::IsEncrypt();
  std::unique_ptr<net::Socket> socket;  // none: the server didn't accept
  std::atomic<bool> stopped{false}, lost{false};
  std::optional<Utils::RC4> cipher;  // the main thread's from keyRead on
  std::atomic<bool> keyRead{false};
  // For whoever writes a server.
  int lastId = 0;  // the thread's own, as lastSize
  size_t lastSize = 0;
  struct Answer {
    int request = 0, id = 0;  // any
    std::atomic<bool> came{false};
    int awaitedBy = 0;  // the first such request since it last came, or none
    double since = 0;
  };
  // Any at all, and those without which the game never gets onto the map.
  Answer answers[3] = {
      {}, {MsgDef::CSReqPlayerCastle, MsgDef::SCRetPlayerCastle}, {MsgDef::CSReqSimpleMapData, MsgDef::SCRetSimpleMapData}};
  std::thread thread;
};

TcpClient::TcpClient() : recorder_(new VlkGame::PacketRecorder) {}
TcpClient::~TcpClient() = default;

void TcpClient::Connect(const std::string& ip, int port, bool isFix, int timeout) {
  BeginConnect(ip, port, isFix, timeout);
  while (attempt_) {
    attempt_->thread.join();
    EndConnect();
  }
}

void TcpClient::BeginConnect(const std::string& ip, int port, bool isFix, int timeout) {
  Close(false);
  attempt_ = std::make_unique<Attempt>(ip, port, isFix, timeout);
}

void TcpClient::StopConnecting() { attempt_.reset(); }

void TcpClient::EndConnect() {
  const auto ended = std::move(attempt_);
  if (!ended->isFound) {
    if (host::Device::Current().reachability == host::Reachability::None) return;
    if (ended->isFix) D::Error("TcpClient DNS Fix -- Failed! ip : {0}", ended->ip);
    else BeginConnect(Net::GetRealIp ? Net::GetRealIp(ended->ip) : "", ended->port, true, ended->timeout);
    return;
  }
  connection_ = std::make_unique<Connection>();
  ready_ = ended->socket != nullptr;
  connectFailed_ = !ready_;
  reported_ = false;
  keyWait_.reset();
  if (ready_) connection_->Start(std::move(ended->socket), *recorder_);
}

void TcpClient::SetBufferInt(std::span<uint8_t> buffer, int32_t value, int offset) {
  Tessaly::Utils::BitConverterEx::CopyInt32InBigEndianOrder(value, buffer, offset);
}
void TcpClient::SetBufferShort(std::span<uint8_t> buffer, int16_t value, int offset) {
  Tessaly::Utils::BitConverterEx::CopyInt16InBigEndianOrder(value, buffer, offset);
}

void TcpClient::Close(bool isInitative) {
  if (!connection_ || !ready_) return;
  connection_.reset();
  if (isInitative) ready_ = false;
}

void TcpClient::DealMessage() {
  bool playing = recorder_->IsPlaying();  // also the frame that ends the play
  recorder_->Update();
  if (attempt_ && attempt_->isOver) EndConnect();
  // First what the server said last: it may be why, and that we shall not come back.
  if (connection_ && ready_ && connection_->lost) Net::Externals::DoNetworkLoop();
  if (connection_ && connection_->lost) Close(false);
  if (connection_ && !attempt_) {
    connection_->WatchSilence();
    CheckConnect();
  } else if (!attempt_ && std::exchange(ready_, false)) {
    return OnClose();
  } else if (!playing) {
    return;  // messages wait for the next connection
  }
  Net::Externals::DoNetworkLoop();
}

void TcpClient::CheckConnect() {
  if (reported_) return;
  if (!ready_) {
    if (std::exchange(connectFailed_, false)) OnConnectFailed();
    return;
  }
  if (!connection_->encrypted || connection_->keyRead) {
    reported_ = true;
    OnConnect();
    return;
  }
  // Connected, but the server has not sent its key.
  double now = host::Clock::RealTime();
  if (!keyWait_) keyWait_ = now;
  if (now - *keyWait_ <= KeyTimeout) return;
  D::Warn("[TcpClient] the server has sent no key in {0} seconds", KeyTimeout);
  connection_->Stop();
  ready_ = connectFailed_ = false;
  OnConnectFailed();
}

bool TcpClient::SendRaw(std::span<uint8_t> frame) {
  if (!connection_ || !connection_->Alive()) return false;
  if (frame.size() >= 14) connection_->Sends(IdOf(frame.subspan(12)));
  // The length in front stays plain.
  if (connection_->keyRead) connection_->cipher->Crypt(frame, 4);
  try {
    connection_->socket->Send(frame, SendTimeout);
    return true;
  } catch (const std::exception& error) {
    D::Error(error.what());
    Close(false);
    return false;
  }
}

}  // namespace VlkGame
