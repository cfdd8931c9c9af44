/*
 * Parses arriving messages for two sets of handlers, queues them and delivers them, and frames
 * outgoing ones. OnRecievePayload, on the connection's thread, looks only at wanted_ and
 * hotParser_, never at the handler tables, and leaves its result in arrived_ under lock_.
 * DoNetworkLoop swaps that queue into delivering_, which belongs to the main thread and needs no
 * lock. Start and Dispose must come in pairs, as the one instance outlives restarts and keeps its
 * state between them.
 */
#include "net/MessageDispatch.h"

#include <unordered_set>

#include "engine/core/D.h"
#include "facade/Game.h"
#include "facade/Wiring.h"
#include "host/base/Clock.h"
#include "host/base/Log.h"
#include "host/base/Type.h"
#include "messages/game/MsgDef.h"
#include "messages/game/map_sync.h"
#include "net/Net.h"
#include "net/ZoruvSortJob.h"
#include "net/game/TcpClient.h"
#include "resources/GameConfig.h"
#include "ui/framework/facade/UI.h"
#include "util/D2.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"

namespace VlkGame {
namespace {

using Facade::Net;
using host::Clock;
using SlgGame::Facade::Message;
using SlgGame::Message::MsgDef;

constexpr float MaxExecuteMsgFrameTime = 0.0333333f;
// Serves twice: as the most that Enqueue keeps during a pause, and as the most that OnGameResume
// still delivers. They must stay equal.
constexpr size_t MaxCacheMsgCount = 20;
// Compared with the memory of the parsed messages, which can be far more than their bytes on the
// wire.
constexpr size_t MaxWaitingBytes = 64 << 20;
// Length, seconds and version take 4 bytes each and the id 2: 14.
constexpr size_t HeadSize = 14;
constexpr char WaitingUI[] = "UI-NetWaiting.prefab";

// Builtin gives 1 and Hotfix 2, so an id that both want holds 3.
uint8_t BitOf(MessageDispatch::MsgType type) { return uint8_t(1 << int(type)); }

// The answer to the view that the map asks for now reaches it nearest first.
void SortByDistance(SlgGame::Message::SCRetFullMapData& reply) {
  auto& map = SlgGame::MapObjMgrMod::Inst();
  if (reply.SerNum() == map._requestingSerialNum) ZoruvSortJob::Execute(reply.MapObjsList(), map.RequestXPos, map.RequestYPos);
}

// For whoever writes a server. Once for each connection, whose thread this is.
void NoteUntaken(int32_t id, size_t size) {
  static thread_local std::unordered_set<int32_t> told;
  if (!told.insert(id).second) return;
  host::Console::Write(host::LogType::Log, Format("[MessageDispatch] nobody has registered for message {0} ({1} bytes)", id, size));
}

// Local time in 100 ns steps: 1,700,000,000,000 ms with no offset become 638,355,968,000,000,000.
int64_t LocalTicks() {
  return (Clock::UtcMilliseconds() + Clock::LocalOffsetMinutes() * 60'000ll) * 10'000 + 621'355'968'000'000'000;
}

}  // namespace

std::atomic<int64_t> MessageDispatch::LastRecvPngMsgTick{0};
uint32_t MessageDispatch::LastHandleMsgId = 0;
int32_t MessageDispatch::LastHandleMsgFrame = 0;

MessageDispatch& MessageDispatch::Instance() {
  static MessageDispatch instance;
  return instance;
}

std::string MessageDispatch::GetLastHandleMsgInfo() {
  return Format("LastHandleMsgId={0},Frame={1}", LastHandleMsgId, LastHandleMsgFrame);
}

void MessageDispatch::Start() {
  DropArrived();  // the old connection may still have been reading one when the game restarted
  D::SetTag("msg", true);
  Wire(true);
  Message::CheckMsgQueueIdle = {this, &MessageDispatch::IsMsgQueueIdle};
  Net::Externals::IsEncrypt = {[] { return true; }};
  Net::Externals::IsFull = {this, &MessageDispatch::IsFull};
}

void MessageDispatch::Dispose() {
  Wire(false);
  Net::Externals::IsEncrypt = nullptr;
  Net::Externals::IsFull = nullptr;
  CancelWait();
  for (Handlers& table : handlers_) {
    // Cleared before the table, so that the connection's thread stops parsing for it. An id beyond
    // 16 bits wraps to another slot, which does no harm while all are being cleared.
    for (auto& [id, handlers] : table) wanted_[uint16_t(id)] = 0;
    table.clear();
  }
  // Only the pointer is cleared; the parser itself stays alive, as the connection's thread may be
  // inside Parse. The next hotfix registration looks the class up again.
  hotParser_ = nullptr;
}

void MessageDispatch::Wire(bool on) {
  const SlgGame::Wiring wire{on};
  wire(Message::DoRegister, {this, &MessageDispatch::RegisterMessage});
  wire(Message::DoUnregister, {this, &MessageDispatch::UnregisterMessage});
  wire(Message::DoRegisterIL, {this, &MessageDispatch::RegisterMessageIL});
  wire(Message::DoUnregisterIL, {this, &MessageDispatch::UnregisterMessageIL});
  wire(Message::CallMsg, {this, &MessageDispatch::CallMsg});
  wire(Message::CallMsgIL, {this, &MessageDispatch::CallMsgIL});
  wire(Message::DoMsgDebugEnable, {this, &MessageDispatch::MsgDebugEnable});
  wire(Message::DoPushMsg, {this, &MessageDispatch::PushMsg});
  wire(Message::DoSendMsgDirectly, {this, &MessageDispatch::SendMsgDirectly});
  wire(SlgGame::Facade::Game::OnApplicationPause, {this, &MessageDispatch::OnGamePause});
  wire(SlgGame::Facade::Game::OnApplicationResume, {this, &MessageDispatch::OnGameResume});
  wire(Net::Externals::OnReceivePayload, {this, &MessageDispatch::OnRecievePayload});
  wire(Net::Externals::DoNetworkLoop, {this, &MessageDispatch::DoNetworkLoop});
  wire(Message::DoPushMsgUnRepeat, {this, &MessageDispatch::PushMsgUnRepeat});
  wire(Message::DoTrySendMsg, {this, &MessageDispatch::TrySendMsg});
}

void MessageDispatch::Register(MsgType type, int32_t id, const Handler& handler) {
  auto& handlers = handlers_[int(type)][id];
  // Removing first keeps a handler from being called twice, and moves it to the end: a, b, a
  // leaves b, a.
  handlers -= handler;
  handlers += handler;
  if (type == MsgType::Hotfix && !hotParser_) {
    const host::Type* parser = host::Type::Find("SlgGame.Hotfix.Message.MsgParser");
    if (parser) ownHotParser_.reset(parser->New<HotMsgParser>());
    hotParser_ = ownHotParser_.get();
  }
  // Set last, when the parser is in place, because the connection's thread acts on this bit. An id
  // beyond 16 bits gets none, so only Call can reach its handlers.
  if (id == uint16_t(id)) wanted_[size_t(id)] |= BitOf(type);
}

void MessageDispatch::Unregister(MsgType type, int32_t id, const Handler& handler) {
  // Without handlers the id stays wanted: its messages are dropped when their turn comes.
  if (auto found = handlers_[int(type)].find(id); found != handlers_[int(type)].end()) found->second -= handler;
}

// Runs the handlers at once, past the queue and the pause. What they throw goes to the caller,
// unlike in DoNetworkLoop.
void MessageDispatch::Call(MsgType type, uint32_t id, const Object& message) {
  auto found = handlers_[int(type)].find(int32_t(id));
  if (found == handlers_[int(type)].end()) return;
  LastHandleMsgId = id;
  LastHandleMsgFrame = Clock::FrameCount();
  found->second(message);
}

void MessageDispatch::LogMsgToConsole(const Object& msg, bool isSend, MsgType msgType) {
  // Read once, since another thread may change the pointer between the test and the call.
  if (Log* log = MsgLog) log->LogMsg(isSend, msg, msgType);
}

bool MessageDispatch::SendHybrid(const Object& message, bool) {
  if (!message) return false;
  auto id = int32_t(message->MessageID());
  // The body goes in first, behind the room for the head, because the length is known only
  // afterwards. If it doesn't fit, this throws before anything is sent.
  size_t size = HeadSize + message->WriteTo(std::span(sendBuff_).subspan(HeadSize));
  TcpClient::SetBufferInt(sendBuff_, int32_t(size), 0);
  // Adding 500 rounds to the nearest second: 499 ms go down, 500 ms go up.
  TcpClient::SetBufferInt(sendBuff_, int32_t((Clock::UtcMilliseconds() + 500) / 1000), 4);
  TcpClient::SetBufferInt(sendBuff_, SlgGame::GameConfig::CurrVVer(), 8);
  // An id above 32767 turns negative here but keeps its two bytes.
  TcpClient::SetBufferShort(sendBuff_, int16_t(id), 12);
  bool sent = Net::SendRaw && Net::SendRaw(id, std::span(sendBuff_).first(size));
  LogMsgToConsole(message, true, MsgType::Builtin);
  return sent;
}

void MessageDispatch::OnRecievePayload(int32_t id, std::span<const uint8_t> body) {
  uint8_t wanted = id == uint16_t(id) ? wanted_[size_t(id)].load() : 0;
  if (!wanted && id != MsgDef::SCMsgResponse) return NoteUntaken(id, body.size());

  bool builtin = wanted & BitOf(MsgType::Builtin), known = false;
  // A response is parsed even if nobody wants it, so that it gets logged. A pong that only the
  // hotfix half wants is parsed here too, for its time.
  if (builtin || id == MsgDef::SCMsgResponse || id == MsgDef::SCPong) {
    if (Object message = SlgGame::Message::MsgParser::Parse(id, body)) {
      known = true;
      LogMsgToConsole(message, false, MsgType::Builtin);
      if (id == MsgDef::SCPong) LastRecvPngMsgTick = LocalTicks();
      if (id == MsgDef::SCRetFullMapData) SortByDistance(static_cast<SlgGame::Message::SCRetFullMapData&>(*message));
      if (builtin) Enqueue({id, std::move(message), MsgType::Builtin});
    }
  }
  HotMsgParser* parser = wanted & BitOf(MsgType::Hotfix) ? hotParser_.load() : nullptr;
  if (!parser) return;
  if (Object message = parser->Parse(id, body)) {
    // A message that both halves parse is logged once, as the built-in one.
    if (!known) LogMsgToConsole(message, false, MsgType::Hotfix);
    Enqueue({id, std::move(message), MsgType::Hotfix});
  }
}

void MessageDispatch::Enqueue(MsgInfo info) {
  std::lock_guard hold(lock_);
  // With so many, the end of the pause throws them all away.
  if (paused_ && arrived_.size() >= MaxCacheMsgCount) {
    ++dropped_;
    return;
  }
  arrivedBytes_ += info.Msg->MemoryUsed();
  arrived_.push_back(std::move(info));
}

bool MessageDispatch::IsFull() {
  std::lock_guard hold(lock_);
  return arrivedBytes_ + deliveringBytes_ > MaxWaitingBytes;
}

void MessageDispatch::DropArrived() {
  std::lock_guard hold(lock_);
  arrived_.clear();
  arrivedBytes_ = deliveringBytes_ = 0;
}

void MessageDispatch::DoNetworkLoop() {
  if (paused_) return;
  double start = Clock::RealTimeNow();
  do {
    // A new batch is fetched only when the last is finished, which keeps the order of arrival. The
    // byte count moves before the check for an empty queue, so a finished batch stops counting
    // even if nothing new has come.
    if (next_ == delivering_.size()) {
      delivering_.clear();
      next_ = 0;
      std::lock_guard hold(lock_);
      deliveringBytes_ = std::exchange(arrivedBytes_, 0);
      if (arrived_.empty()) return;
      std::swap(arrived_, delivering_);
    }
    // Moved out and counted before the handlers run, since one of them may call CancelWait, which
    // empties this vector.
    MsgInfo info = std::move(delivering_[next_++]);
    auto& handlers = handlers_[int(info.MsgType)];
    auto found = handlers.find(info.MsgID);
    if (found == handlers.end()) continue;
    // Decided once, so that begin and end pair up even if a handler closes the watch.
    HandlerWatch* watch = Watch && Watch->IsOpen ? Watch : nullptr;
    if (watch) watch->BeginMsgHandle();
    try {
      found->second(info.Msg);
    } catch (...) {
      D::Error(host::ExceptionText());
    }
    if (watch) watch->EndMsgHandle(info);
  } while (Clock::RealTimeNow() - start <= MaxExecuteMsgFrameTime);
}

void MessageDispatch::OnGamePause() { paused_ = true; }

void MessageDispatch::OnGameResume() {
  size_t count = delivering_.size() - next_;
  {
    std::lock_guard hold(lock_);
    // Cleared under the lock together with dropped_, so that Enqueue can't drop a message after
    // the count was taken.
    paused_ = false;
    count += arrived_.size() + std::exchange(dropped_, 0);
  }
  if (count <= MaxCacheMsgCount) return;
  SlgGame::D2::LogImportant(Format("MessageDispathcMod :: Too much msg count in same time! count = {0}", count),
                            host::LogType::Log);
  CancelWait();
  Net::ClientAutoReconnect();
}

// For the main thread only, as delivering_ and next_ have no lock.
void MessageDispatch::CancelWait() {
  Facade::UI::HideUI(WaitingUI);
  delivering_.clear();
  next_ = 0;
  DropArrived();
}

void MessageDispatch::Clear(int mode) {
  VlkModule::Clear(mode);
  CancelWait();
}

}  // namespace VlkGame
