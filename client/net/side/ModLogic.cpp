/*
 * Puts the player's questions to the moderator service and passes its answers on. Each Do method
 * builds a request with New and gives it to the base class together with the id of the answer it
 * expects. What arrives comes to Deliver, which finds out its type and calls the handler, and that
 * one posts it to the main thread.
 */
#include "net/side/ModLogic.h"

namespace Tessaly::Mod {

using namespace Proto;

ModLogic::ModLogic(Net::NetLogic& net, int32_t netType, ModHandler& handler, int32_t userId, int32_t serverId)
    : ServiceClient(net, netType, handler), handler_(handler), userId_(std::to_string(userId)), serverId_(serverId) {
  // Last, when handler_ and the ids are set: Deliver and DeliverReady use the handler as soon as
  // something comes in.
  Start();
}

template <class Request>
Held<Request> ModLogic::New() const {
  Held<Request> request = Request::New();
  request->Pid(userId_);
  request->ServerId(serverId_);
  return request;
}

void ModLogic::DoCSModInfo(Func<void> successHandler, FailedHandler failedHandler) {
  Request(*New<CSModInfo>(), MsgDef::SCModInfo, successHandler, failedHandler);
}
void ModLogic::DoCSModPage(Func<void> successHandler, FailedHandler failedHandler) {
  Request(*New<CSModPage>(), MsgDef::SCModPage, successHandler, failedHandler);
}
void ModLogic::DoCSModApply(const std::vector<Held<MsgModApplyExamOption>>& exam, Func<void> successHandler,
                            FailedHandler failedHandler) {
  auto request = New<CSModApply>();
  request->ExamList(exam);
  Request(*request, MsgDef::SCModApply, successHandler, failedHandler);
}
void ModLogic::DoCSModFind(Func<void> successHandler, FailedHandler failedHandler) {
  Request(*New<CSModFind>(), MsgDef::SCModFind, successHandler, failedHandler);
}

// A message of another type passes through all the tests and is dropped without a word.
void ModLogic::Deliver(const MessageBase& message) {
  if (auto* info = dynamic_cast<const SCModInfo*>(&message)) {
    handler_.OnSCModInfo(info->Mod());
  } else if (auto* page = dynamic_cast<const SCModPage*>(&message)) {
    // Stays without a value when the message has no list, so that listeners can tell this from a
    // list with nothing in it.
    std::optional<std::vector<int32_t>> questions;
    if (auto list = page->QuestionList()) questions.emplace(list.begin(), list.end());
    handler_.OnSCModPage(page->Mod(), questions);
  } else if (auto* apply = dynamic_cast<const SCModApply*>(&message)) {
    handler_.OnSCModApply(apply->Mod());
  } else if (auto* find = dynamic_cast<const SCModFind*>(&message)) {
    handler_.OnSCModFind(std::string(find->ModPid()), find->ModServerId());
  }
}

}  // namespace Tessaly::Mod
