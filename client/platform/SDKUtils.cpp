/*
 * Creates the `SDKUtils` component, wires it to the SDK's events and starts the SDK. `Inst` hands
 * out one component and makes a new one when the old is gone. `InitSDK` registers the handlers
 * first, then prepares and starts the SDK with the same parameters. Registering and unregistering
 * both walk `kHandlers`, so the two stay in step.
 */
#include "platform/SDKUtils.h"

#include "engine/core/D.h"
#include "facade/ZDebug.h"
#include "host/base/Base64.h"
#include "host/objects/GameObject.h"
#include "host/objects/Scene.h"
#include "platform/BrevonSDKAgent.h"
#include "platform/Facade.h"

namespace ZarnThird {
namespace {

using BrevonSDK::Facade;
using Handler = void (SDKUtils::*)(SDKUtils::Text);

// Pointers are kept so that `+=` and `-=` act on the events themselves. A new event that takes a
// text needs just a row here; `CustomCallbackFunc` stays outside because its handler has another
// signature.
const std::pair<Facade::Event*, Handler> kHandlers[] = {
    {&Facade::EventInitSuccess, &SDKUtils::SDKInitSuccess},
    {&Facade::EventInitFail, &SDKUtils::SDKInitFail},
    {&Facade::EventLoginSuccess, &SDKUtils::OnSDKLoginSuccess},
    {&Facade::EventLoginFail, &SDKUtils::OnSDKLoginFail},
    {&Facade::EventLogoutSuccess, &SDKUtils::OnSDKLogoutSuccess},
    {&Facade::EventLogoutFail, &SDKUtils::OnSDKLogoutFail},
    {&Facade::EventSwitchSuccess, &SDKUtils::OnSDKSwitchUserSuccess},
    {&Facade::EventSwitchFail, &SDKUtils::OnSDKSwitchUserFail},
    {&Facade::EventPaymentSuccess, &SDKUtils::OnSDKRechargeSuccess},
    {&Facade::EventPaymentFail, &SDKUtils::OnSDKRechargeFail},
    {&Facade::EventPaymentOrderSuccess, &SDKUtils::OnSDKRechargeCancel},
    {&Facade::EventGiftSuccess, &SDKUtils::OnSDKGiftCodeSuccess},
    {&Facade::EventGiftFail, &SDKUtils::OnSDKGiftCodeFail},
    {&Facade::EventAccountBind, &SDKUtils::OnEventAccountBindSucc},
    {&Facade::EventBindEmailSuccess, &SDKUtils::OnSDKEmailBindSuccess},
    {&Facade::EventBindEmailFail, &SDKUtils::OnSDKEmailBindFail},
    {&Facade::EventResetEmailPwdSuccess, &SDKUtils::OnSDKResetEmailPwdSuccess},
    {&Facade::EventResetEmailPwdFail, &SDKUtils::OnSDKResetEmailPwdFail},
    {&Facade::EventBindThirdAccountSuccess, &SDKUtils::OnSDKBindThirdAccountSuccess},
    {&Facade::EventBindThirdAccountFail, &SDKUtils::OnSDKBindThirdAccountFail},
    {&Facade::EventUnBindThirdAccountSuccess, &SDKUtils::OnSDKUnBindThirdAccountSuccess},
    {&Facade::EventUnBindThirdAccountFail, &SDKUtils::OnSDKUnBindThirdAccountFail},
    {&Facade::EventUnBindEmailAccountSuccess, &SDKUtils::OnSDKUnBindEmailAccountSuccess},
    {&Facade::EventUnBindEmailAccountFail, &SDKUtils::OnSDKUnBindEmailAccountFail},
    {&Facade::EventModifyEmailPwdSuccess, &SDKUtils::OnSDKModifyEmailPwdSuccess},
    {&Facade::EventModifyEmailPwdFail, &SDKUtils::OnSDKModifyEmailPwdFail},
    {&Facade::EventSendEmailCodeSuccess, &SDKUtils::OnSDKSendEmailCodeSuccess},
    {&Facade::EventSendEmailCodeFail, &SDKUtils::OnSDKSendEmailCodeFail},
};

}  // namespace

SDKUtils& SDKUtils::Inst() {
  static Ref<SDKUtils> inst;
  // `inst` turns empty once its object is destroyed, so a later call builds a fresh component with
  // empty caches.
  if (!inst) {
    auto* object = host::GameObject::Create("SDKUtils");
    inst = object->AddComponent<SDKUtils>();
    host::Scene::DontDestroyOnLoad(object);
    inst->RefreshFuncList();
    VlkGame::D::SetTag("SDKUtils", true);
  }
  return *inst;
}

void SDKUtils::InitSDK(bool force) {
  // Must come before the SDK starts, or an early answer would find no handler.
  RegSDKAction();
  SetLogs(SlgGame::Facade::ZDebug::IsDebug);
  Utils::JsonTable params{{"gameVer", "1.0"}, {"gameResVer", "1.0"}};
  // The key is left out entirely unless forced; "0" is not sent.
  if (force) params["force"] = "1";
  BrevonSDKAgent::Brevon_Prepare(params);
  BrevonSDKAgent::Brevon_Init(params);
}

void SDKUtils::SetLogs(int open) { BrevonSDKAgent::Brevon_SetLogs(open); }

std::string SDKUtils::UnBase64String(Text text) { return text.empty() ? "" : host::FromBase64(text); }

void SDKUtils::RegSDKAction() {
  // Makes a repeated `InitSDK` harmless: without it each start would add a second set of handlers,
  // and one payment would be reported twice.
  UnRegSDKAction();
  for (auto& [event, handler] : kHandlers) *event += {this, handler};
  Facade::CustomCallbackFunc += {this, &SDKUtils::OnCustomCallbackFunc};
}

void SDKUtils::UnRegSDKAction() {
  // The pair has to match the one that was added, so this removes the handlers of this component
  // and of no other.
  for (auto& [event, handler] : kHandlers) *event -= {this, handler};
  Facade::CustomCallbackFunc -= {this, &SDKUtils::OnCustomCallbackFunc};
}

}  // namespace ZarnThird
