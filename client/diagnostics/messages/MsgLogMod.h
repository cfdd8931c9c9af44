#pragma once
// Writes the messages from and to the game server as readable text, while one of its switches is on. A message is dumped on the
// thread that sends or reads it, since it may change afterwards; a worker formats and writes the entry.
#include "diagnostics/DatedLogFile.h"
#include "engine/core/VlkModule.h"
#include "game/GameState.h"
#include "host/base/Format.h"
#include "net/MessageDispatch.h"

namespace SlgGame {

class MsgLogMod : public VlkGame::VlkModule, private VlkGame::MessageDispatch::Log {
 public:
  using Object = VlkGame::MessageDispatch::Object;

  static MsgLogMod& Inst();

  std::atomic<bool> LogToFile{false}, LogToConsole{false};
  std::atomic<int> FrameCount{0};
  bool IsLogMsg() const { return LogToFile || LogToConsole; }
  std::string msgLogFilePath() const { return file_.Path(); }

  // Values that stand above the body of every such message, by their paths: "pos.x".
  template <class... Paths>
  void RegCustomFields(int32_t msgId, const Paths&... paths) {
    std::vector<std::string> list{ToText(paths)...};
    std::lock_guard hold(lock_);
    MsgCustomFields[msgId] = std::move(list);
  }
  // The hot-update half's logger for its own messages: (isSend, message), on the thread that has the message. Until Dispose.
  void HotfixLogger(Func<void, bool, const Object&> logger);

  // Any thread. Both throw where the file can't be written.
  void LogMsg(int32_t msgId, const std::string& msgName, const std::string& msgContent, bool isSend);
  void MsgLogToFile(const std::string& content) { file_.AppendLine(content); }

  void Start() override;
  bool NeedUpdate() const override { return true; }
  void Update() override;
  void OnStateChange() override;
  void Dispose() override;  // writes what still waits

 private:
  struct Entry {
    int32_t id;
    std::string name, content;
    bool isSend;
  };

  MsgLogMod() = default;
  void LogMsg(bool isSend, const Object& message, VlkGame::MessageDispatch::MsgType type) override;
  std::string CustomFieldsText(int32_t msgId, const std::string& body);
  void Work(std::stop_token stop);

  DatedLogFile file_;
  std::atomic<decltype(GameState::CurrentState())> state_{};

  std::mutex lock_;
  std::unordered_map<int32_t, std::vector<std::string>> MsgCustomFields;
  Func<void, bool, const Object&> hotfixLogger_;
  std::deque<Entry> waiting_;
  bool started_ = false;
  std::condition_variable_any arrived_;
  std::jthread worker_;  // from the first entry on
};

struct DebugUtil {
  // At once, on this thread. A failure becomes an error line.
  static void LogMsg(bool isSend, const Message::MessageBase* msg);
  // The one-line dump; empty for no message.
  static std::string GetMsgStrContent(const Message::MessageBase* obj);
};

}  // namespace SlgGame
