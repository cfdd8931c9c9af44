#pragma once
#include "messages/chat/MsgDef.h"

namespace Tessaly::IM {

struct IMDebugUtil {
  // At the Logger's level Info, one line with the message's id and class. What players write stays out of logs.
  static void LogMsg(bool isSend, const Proto::MessageBase* msg);
  // All its fields in one line; empty for none.
  static std::string GetMsgStrContent(const Proto::MessageBase* obj);
};

}  // namespace Tessaly::IM
