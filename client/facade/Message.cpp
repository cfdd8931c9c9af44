/*
 * Stores the slots behind the inline wrappers in the header. Reg, for one, only hands its id and
 * handler to DoRegister, so whoever filled the slot decides what happens.
 */
#include "facade/Message.h"

namespace SlgGame::Facade {

Action<int32_t, const Message::Handler&> Message::DoRegister, Message::DoUnregister, Message::DoRegisterIL, Message::DoUnregisterIL;
Action<uint32_t, const Message::Object&> Message::CallMsg, Message::CallMsgIL;
Action<int32_t> Message::DoMsgDebugEnable;
Action<const Message::Object&> Message::DoPushMsg, Message::DoSendMsgDirectly, Message::OnLogMessage;
Func<bool, uint32_t, const Message::Object&> Message::DoPushMsgUnRepeat;
Func<bool, const Message::Object&> Message::DoTrySendMsg;
Func<bool> Message::CheckMsgQueueIdle;

}  // namespace SlgGame::Facade
