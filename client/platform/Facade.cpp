/*
 * Gives storage to the static hooks through which SDK answers leave the platform code. The views
 * start null and the events without subscribers; BrevonSDKListener raises events from here on the
 * main thread.
 */
#include "platform/Facade.h"

namespace BrevonSDK {

std::shared_ptr<IPCWebview> Facade::mBrevonSDK;
std::shared_ptr<IMobileWebview> Facade::webviewMobile;
// Null until someone sets it, so it has to be checked before use, as ShowUI does.
std::shared_ptr<IBrevonSdkPay> Facade::mBrevonSdkPay;

Action<EInfoKey, const std::string&> Facade::SetSDKInfoKey;
Action<int, const std::string&> Facade::DebugMessageCallback;
// Asked before the events: if it returns true, ProcessSdkCallback raises none of them.
Utils::SafeFunc<const CallbackParameter&, bool> Facade::CustomCallbackFunc;

// kAnswers in the listener holds the addresses of such events, so they must stay static objects.
Facade::Event Facade::EventInitSuccess, Facade::EventInitFail;
Facade::Event Facade::EventLoginSuccess, Facade::EventLoginFail, Facade::EventSwitchSuccess, Facade::EventSwitchFail;
Facade::Event Facade::EventAccountBind, Facade::EventLogoutSuccess, Facade::EventLogoutFail, Facade::Brevon_ExitGame;
Facade::Event Facade::EventPaymentSuccess, Facade::EventPaymentFail, Facade::EventPaymentOrderSuccess;
// Gets JSON for a service question but a bare code when the game exits.
Facade::Event Facade::EventServiceResult;
Facade::Event Facade::EventShareSuccess, Facade::EventShareFail, Facade::EventShareCancel;
// EventBID and EventUOID get a single value from the answer, not its JSON.
Facade::Event Facade::EventGiftSuccess, Facade::EventGiftFail, Facade::EventBID, Facade::EventUOID;
Facade::Event Facade::EventCloseAccountSuccess, Facade::EventCloseAccountFail;
Facade::Event Facade::EventPCAccountBlockSuccess, Facade::EventPCAccountBlockFail, Facade::EventPCAgreementFail;
// Takes the id and the result of a channel function.
Action<const std::string&, const std::string&> Facade::CallbackChannelSpreads;
Facade::Event Facade::EventBindEmailSuccess, Facade::EventBindEmailFail;
Facade::Event Facade::EventResetEmailPwdSuccess, Facade::EventResetEmailPwdFail;
Facade::Event Facade::EventBindThirdAccountSuccess, Facade::EventBindThirdAccountFail;
Facade::Event Facade::EventUnBindThirdAccountSuccess, Facade::EventUnBindThirdAccountFail;
Facade::Event Facade::EventUnBindEmailAccountSuccess, Facade::EventUnBindEmailAccountFail;
Facade::Event Facade::EventModifyEmailPwdSuccess, Facade::EventModifyEmailPwdFail;
Facade::Event Facade::EventSendEmailCodeSuccess, Facade::EventSendEmailCodeFail;
Facade::Event Facade::EventSDKGetRechargePriceInfo;
Action<const std::string&, const std::string&> Facade::CallbackBrowersLogin;
// Takes the link, width, height and the "hide_close_btn" text, "0" by default.
Action<const std::string&, int, int, const std::string&> Facade::CallbackBrowersURL;
Facade::Event Facade::CallbackLoginEx;

Action<const std::string&, const std::string&, int> Facade::SDKEventRecord::GameCreateRole;
Action<const std::string&, const std::string&, int> Facade::SDKEventRecord::GameLogin;

}  // namespace BrevonSDK
