#pragma once
#include "facade/Wiring.h"
#include "worldmap/objects/constants/GameConst.h"
#include "worldmap/objects/hooks/HotfixMods.h"

namespace SlgGame {

// The answer to one of the player's commands. None for a refusal, whose tip is shown.
//
//   if (const auto* reply = Granted<Message::SCHMarchRecallBack>(message)) Update(reply->March());
template <class Reply>
const Reply* Granted(const Facade::Message::Object& message) {
  const Reply* reply = MessageAs<Reply>(message);
  if (!reply || reply->Code() == GameConst::Ret_OkCode) return reply;
  TipsMod::Inst().ShowTips(reply->Code());
  return nullptr;
}

}  // namespace SlgGame
