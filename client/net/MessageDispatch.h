#pragma once
// Between the connection and whoever handles messages. A frame is read on the connection's thread, waits in a queue, and
// reaches its handlers on the main thread, a thirtieth of a second a frame at most. Once 64 MB wait, no more is read.
#include <array>
#include <atomic>
#include <memory>
#include <mutex>
#include <unordered_map>
#include <vector>

#include "engine/core/VlkModule.h"
#include "facade/Message.h"
#include "host/base/Type.h"

namespace VlkGame {

// Reads the messages that only the hot-update half knows. It registers its class as
// "SlgGame.Hotfix.Message.MsgParser"; Parse runs on the connection's thread.
class HotMsgParser {
 public:
  virtual ~HotMsgParser() = default;
  virtual SlgGame::Facade::Message::Object Parse(int32_t id, std::span<const uint8_t> body) = 0;
};

class MessageDispatch : public VlkModule {
 public:
  using Object = SlgGame::Facade::Message::Object;
  using Handler = SlgGame::Facade::Message::Handler;

  // Whose handlers, and whose classes.
  enum class MsgType : uint8_t { Builtin, Hotfix };
  // Hears of every message on the thread that sends or reads it, and keeps none but copies.
  class Log {
   public:
    virtual void LogMsg(bool isSend, const Object& message, MsgType type) = 0;

   protected:
    ~Log() = default;
  };
  struct MsgInfo {
    int32_t MsgID;
    Object Msg;
    VlkGame::MessageDispatch::MsgType MsgType;
  };

  // While it is open, it is called before and after the handlers of each message that arrives.
  class HandlerWatch {
   public:
    bool IsOpen = false;
    virtual void BeginMsgHandle() = 0;
    virtual void EndMsgHandle(const MsgInfo& msgInfo) = 0;

   protected:
    ~HandlerWatch() = default;
  };

  static MessageDispatch& Instance();

  void RegisterMessage(int32_t id, const Handler& handler) { Register(MsgType::Builtin, id, handler); }
  void UnregisterMessage(int32_t id, const Handler& handler) { Unregister(MsgType::Builtin, id, handler); }
  void RegisterMessageIL(int32_t id, const Handler& handler) { Register(MsgType::Hotfix, id, handler); }
  void UnregisterMessageIL(int32_t id, const Handler& handler) { Unregister(MsgType::Hotfix, id, handler); }
  void CallMsg(uint32_t id, const Object& message) { Call(MsgType::Builtin, id, message); }
  void CallMsgIL(uint32_t id, const Object& message) { Call(MsgType::Hotfix, id, message); }

  // All of these send at once; a message that is too long throws. True when it was handed to a living connection.
  bool SendHybrid(const Object& message, bool waiting = false);  // `waiting` has no effect
  bool TrySendMsg(const Object& message) { return SendHybrid(message); }
  bool PushMsgUnRepeat(uint32_t, const Object& message) { return SendHybrid(message); }
  void PushMsg(const Object& message) { SendHybrid(message); }
  void SendMsgDirectly(const Object& message) { SendHybrid(message); }
  bool IsMsgQueueIdle() const { return true; }  // nothing that is sent waits for an answer
  bool IsFull();                                // of messages that wait
  // Forgets the messages that wait, and the screen that told the player of it.
  void CancelWait();

  HandlerWatch* Watch = nullptr;
  std::atomic<Log*> MsgLog{nullptr};
  void LogMsgToConsole(const Object& msg, bool isSend, MsgType msgType);
  // Kept for the hot-update half: MsgLog alone decides what is logged.
  void MsgDebugEnable(int32_t key) { msgDebugEnable = key; }
  int32_t msgDebugEnable = 1;

  static std::string GetLastHandleMsgInfo();
  static std::atomic<int64_t> LastRecvPngMsgTick;  // when the server last answered a ping, in 100 ns since the year 1
  static uint32_t LastHandleMsgId;
  static int32_t LastHandleMsgFrame;

  void Start() override;
  bool NeedUpdate() const override { return true; }
  void Clear(int mode) override;
  void Dispose() override;

 private:
  using Handlers = std::unordered_map<int32_t, Action<const Object&>>;

  MessageDispatch() = default;

  void Register(MsgType type, int32_t id, const Handler& handler);
  void Unregister(MsgType type, int32_t id, const Handler& handler);
  void Call(MsgType type, uint32_t id, const Object& message);
  void Wire(bool on);

  void OnRecievePayload(int32_t id, std::span<const uint8_t> body);
  void Enqueue(MsgInfo info);
  void DropArrived();
  void DoNetworkLoop();
  void OnGamePause();
  void OnGameResume();

  Handlers handlers_[2];  // by MsgType
  // The ids in there, a bit a table: what the connection's thread looks at.
  std::array<std::atomic<uint8_t>, 1 << 16> wanted_{};
  std::atomic<HotMsgParser*> hotParser_{nullptr};
  std::unique_ptr<HotMsgParser> ownHotParser_;

  std::atomic<bool> paused_{false};
  std::mutex lock_;
  std::vector<MsgInfo> arrived_;
  size_t arrivedBytes_ = 0, deliveringBytes_ = 0;  // in memory; the second counts until all are handled
  size_t dropped_ = 0;                             // came during a pause when there were too many already

  std::vector<MsgInfo> delivering_;  // the main thread's, from next_ on
  size_t next_ = 0;
  std::array<uint8_t, 65535> sendBuff_;
};

}  // namespace VlkGame
