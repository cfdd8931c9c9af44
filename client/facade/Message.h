#pragma once
// Messages from and to the game server, for the whole game:
//
//   Message::Reg(MsgDef::SCPong, {this, &Clock::OnPong});       on the main thread, for every message of that id
//   Message::SendMsgDirectly(request);
//
// The message dispatcher fills the slots when it starts; before that, nothing happens.
#include <cstdint>

#include "host/base/Action.h"
#include "protocol/worldmap/MessageBase.h"

namespace SlgGame::Facade {

struct Message {
  using Object = SlgGame::Message::Held<SlgGame::Message::MessageBase>;
  using Handler = Func<void, const Object&>;

  // Handlers of the game itself, and (IL) of its hot-update half, which has messages of its own.
  static Action<int32_t, const Handler&> DoRegister, DoUnregister, DoRegisterIL, DoUnregisterIL;
  // Delivers a message as if it had just arrived.
  static Action<uint32_t, const Object&> CallMsg, CallMsgIL;
  static Action<int32_t> DoMsgDebugEnable;
  static Action<const Object&> DoPushMsg, DoSendMsgDirectly;
  static Func<bool, uint32_t, const Object&> DoPushMsgUnRepeat;
  static Func<bool, const Object&> DoTrySendMsg;
  static Func<bool> CheckMsgQueueIdle;
  static Action<const Object&> OnLogMessage;

  static void Reg(int32_t msgID, const Handler& cb) { DoRegister(msgID, cb); }
  static void UnReg(int32_t msgID, const Handler& cb) { DoUnregister(msgID, cb); }
  static void RegIL(int32_t msgID, const Handler& cb) { DoRegisterIL(msgID, cb); }
  static void UnRegIL(int32_t msgID, const Handler& cb) { DoUnregisterIL(msgID, cb); }
  static void MsgDebugEnable(int32_t key) { DoMsgDebugEnable(key); }
  static void PushMsg(const Object& msg) { DoPushMsg(msg); }
  static void SendMsgDirectly(const Object& msg) { DoSendMsgDirectly(msg); }
  // These three need the dispatcher. True when the message was handed to a living connection.
  static bool PushMsgUnRepeat(uint32_t msgId, const Object& msg) { return DoPushMsgUnRepeat(msgId, msg); }
  static bool TrySendMsg(const Object& msg) { return DoTrySendMsg(msg); }
  static bool IsMsgQueueIdle() { return CheckMsgQueueIdle(); }
};

}  // namespace SlgGame::Facade
