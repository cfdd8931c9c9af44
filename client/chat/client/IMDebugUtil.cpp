/*
 * Turns chat messages into text for diagnosis: a short log line or a full dump.
 */
#include "chat/client/IMDebugUtil.h"

#include "chat/proto/BadInput.h"
#include "host/base/Format.h"
#include "protocol/worldmap/FieldVisitor.h"
#include "util/Logger.h"

namespace Tessaly::IM {

using Utils::Logger;

void IMDebugUtil::LogMsg(bool isSend, const Proto::MessageBase* msg) {
  // An exact match, not a threshold: at any other level nothing is formatted.
  if (!msg || Logger::LogLevel != Logger::Level::Info) return;
  Logger::Info(Format("{0} - {1} {2} {3}", LogTag, isSend ? "send" : "receive", msg->MessageID(), msg->ClassName()));
}

std::string IMDebugUtil::GetMsgStrContent(const Proto::MessageBase* obj) { return obj ? DumpText(*obj) : ""; }

}  // namespace Tessaly::IM
