/*
 * Turns messages into log entries for a file, the console or both. The dispatcher calls the
 * private LogMsg, which dumps the message and queues an Entry; Work takes entries off the queue
 * and passes them to the public LogMsg, which formats and writes. DebugUtil::LogMsg skips the
 * queue and writes on the calling thread. lock_ guards the queue, the custom fields, the hotfix
 * logger and the started_ flag, and is released before slow or foreign code runs. Start has to
 * come first, since entries are dropped until it has set started_.
 */
#include "diagnostics/messages/MsgLogMod.h"

#include <pthread.h>

#include <nlohmann/json.hpp>

#include "game/TimeMod.h"
#include "host/base/Clock.h"
#include "host/base/Date.h"
#include "host/base/Log.h"
#include "host/base/Text.h"
#include "messages/game/map_sync.h"
#include "net/http/JsonUtil.h"
#include "protocol/worldmap/FieldVisitor.h"
#include "util/CommonUtil.h"
#include "util/threads/Thread.h"

using VlkGame::MessageDispatch;

namespace SlgGame {
namespace {

constexpr char kSent[] =
    "[msg send]>>>>>>>>>>MsgId : {0}  MsgName : {1}  State: {2}    Time : {3} -- {4}      CurFrame : {5}    ThreadID : {6} "
    ">>>>>>>>>>\r\n";
constexpr char kReceived[] =
    "[msg receive]<<<<<<<<<<MsgId : {0}  MsgName : {1}  State: {2}   Time : {3} -- {4}      CurFrame : {5}    ThreadID : {6} "
    "<<<<<<<<<<\r\n";

// A dump ends every member with a comma, and has no value for a record that is missing.
std::string AsJson(const std::string& dump) {
  if (!dump.starts_with('{')) return dump;
  std::string json;
  bool inText = false, escaped = false;
  for (char c : dump) {
    // A comma right after a colon means the value is missing: {"a":,} gets null here and ends as
    // {"a":null}.
    if (!inText && c == ',' && json.ends_with(':')) json += "null";
    if (!inText && (c == '}' || c == ']') && json.ends_with(',')) json.pop_back();
    if (c == '"' && !escaped) inText = !inText;
    // A backslash escapes only the next character, and not if it is itself escaped. In a text
    // ending with two backslashes the closing quote therefore still counts.
    escaped = inText && !escaped && c == '\\';
    json += c;
  }
  return json;
}

// Runs on threads where nobody would catch a failure; on the worker an exception that got out
// would end the process.
template <class Write>
void Reported(Write write) {
  try {
    write();
  } catch (const std::exception& failure) {
    host::Console::Write(host::LogType::Error, Format("{0}\n\n{1}", failure.what(), host::ExceptionText()));
  }
}

}  // namespace

MsgLogMod& MsgLogMod::Inst() {
  static MsgLogMod inst;
  return inst;
}

void MsgLogMod::Start() {
  VlkModule::Start();
  file_.Start(CommonUtil::GetLocalStoragePath() + "/MsgLog", "MsgLog");
  state_ = GameState::CurrentState();
  MessageDispatch::Instance().MsgLog = this;
  std::lock_guard hold(lock_);
  started_ = true;
}

void MsgLogMod::Update() {
  VlkModule::Update();
  // The worker reads the frame and the state, so they are copied into atomics here instead of
  // being asked for on its thread.
  FrameCount = host::Clock::FrameCount();
  state_ = GameState::CurrentState();
}

void MsgLogMod::OnStateChange() {
  VlkModule::OnStateChange();
  state_ = GameState::CurrentState();
}

void MsgLogMod::Dispose() {
  MessageDispatch::Instance().MsgLog = nullptr;
  // Declared before the lock guard, so it is destroyed after it: the worker is stopped and joined
  // with the lock free. Work needs the lock to finish, so joining while holding it would hang.
  std::jthread ending;
  std::lock_guard hold(lock_);
  started_ = false;
  hotfixLogger_ = nullptr;
  ending = std::move(worker_);  // joined once the lock is free
}

void MsgLogMod::HotfixLogger(Func<void, bool, const Object&> logger) {
  std::lock_guard hold(lock_);
  hotfixLogger_ = std::move(logger);
}

void MsgLogMod::LogMsg(bool isSend, const Object& message, MessageDispatch::MsgType type) {
  if (!IsLogMsg() || !message) return;
  if (type == MessageDispatch::MsgType::Hotfix) {
    // The guard lives until the end of this statement, so the logger is copied under the lock but
    // called without it. It may then call back into this class.
    auto logger = (std::lock_guard(lock_), decltype(hotfixLogger_)(hotfixLogger_));
    if (logger) Reported([&] { logger(isSend, message); });
    return;
  }
  Entry entry{int32_t(message->MessageID()), message->ClassName(), DebugUtil::GetMsgStrContent(message.get()), isSend};
  std::lock_guard hold(lock_);
  // Once Dispose has cleared started_, a late message must not start a new worker. Empty content
  // means that the dump failed.
  if (!started_ || entry.content.empty()) return;
  waiting_.push_back(std::move(entry));
  if (!worker_.joinable()) worker_ = std::jthread([this](std::stop_token stop) { Work(stop); });
  arrived_.notify_one();
}

void MsgLogMod::Work(std::stop_token stop) {
  pthread_setname_np(pthread_self(), "MsgLog");
  std::unique_lock hold(lock_);
  // After a stop request the wait returns true as long as entries remain, so the queue is emptied
  // before the thread ends.
  while (arrived_.wait(hold, stop, [this] { return !waiting_.empty(); })) {
    Entry entry = std::move(waiting_.front());
    waiting_.pop_front();
    // Formatting and writing run unlocked: senders need not wait for the disk, and
    // CustomFieldsText takes the same lock.
    hold.unlock();
    Reported([&] { LogMsg(entry.id, entry.name, entry.content, entry.isSend); });
    hold.lock();
  }
}

void MsgLogMod::LogMsg(int32_t msgId, const std::string& msgName, const std::string& msgContent, bool isSend) {
  // The time is read when the entry is formatted, which for a queued message is later than its
  // sending.
  host::Date now = host::Date::Now();
  std::string time = Format("{0:D2}:{1:D2}:{2:D2}:{3:D3}", now.hour, now.minute, now.second, now.millisecond);
  std::string entry = Format(isSend ? kSent : kReceived, msgId, msgName, GameState::GetStateName(state_), time,
                             TimeMod::GetLocalTimeStampMS(), FrameCount.load(), Utils::Thread::CurrentThreadID());
  std::string body = JsonUtil::FormatToJson(AsJson(msgContent));
  entry += CustomFieldsText(msgId, body) + body + "\n\n";
  if (LogToFile) MsgLogToFile(entry);
  if (LogToConsole) host::Console::Write(host::LogType::Log, entry);
}

std::string MsgLogMod::CustomFieldsText(int32_t msgId, const std::string& body) {
  std::unique_lock hold(lock_);
  auto found = MsgCustomFields.find(msgId);
  if (found == MsgCustomFields.end()) return "";
  // Copied so that the parsing below runs without the lock while another thread may register new
  // paths.
  std::vector<std::string> paths = found->second;
  hold.unlock();

  std::string text = "==============custom fields start================\r\n";
  try {
    const auto root = nlohmann::ordered_json::parse(body);
    for (const std::string& path : paths) {
      const auto* value = &root;
      // "pos.x" looks up pos in the root and then x in pos. A missing member, or a value that is
      // no object, throws and ends the block.
      for (std::string_view member : host::Split(path, ".")) value = &value->at(std::string(member));
      text += path + ":" + value->dump(4) + "\n";
    }
  } catch (const nlohmann::json::exception&) {
    // The block ends at the first path that leads nowhere.
  }
  return text + "==============custom fields stop=================\r\n";
}

void DebugUtil::LogMsg(bool isSend, const Message::MessageBase* msg) {
  std::string content = GetMsgStrContent(msg);
  // A null msg gives empty content, so this check also guards the calls on msg.
  if (!content.empty()) Reported([&] { MsgLogMod::Inst().LogMsg(int32_t(msg->MessageID()), msg->ClassName(), content, isSend); });
}

std::string DebugUtil::GetMsgStrContent(const Message::MessageBase* obj) {
  if (!obj) return "";
  if (dynamic_cast<const Message::SCRetFullMapData*>(obj)) return "{}";  // too large to read
  try {
    return DumpText(*obj);
  } catch (const std::exception&) {
    // Callers take empty text as nothing to log, so a message that can't be dumped is skipped.
    return "";
  }
}

}  // namespace SlgGame
