/*
 * Holds the one program-wide copy of each slot, empty until somebody fills it. Because the slots
 * outlive whoever fills them, a listener that captures an object has to clear its slot before that
 * object goes.
 */
#include "platform/SDKUtilsFacade.h"

namespace ZarnThird {

using Text = SDKUtilsFacade::Text;

Action<Text> SDKUtilsFacade::OnSDKJsonParseFail, SDKUtilsFacade::OnSDKInitSuccess, SDKUtilsFacade::OnSDKInitFail;
// Both values are strings, so swapping token and user id would still compile; the token comes
// first.
Action<Text, Text> SDKUtilsFacade::OnSDKLoginSuccess, SDKUtilsFacade::OnSDKSwitchUserSuccess;
Action<Text> SDKUtilsFacade::OnSDKLoginFail, SDKUtilsFacade::OnSDKLogoutFail, SDKUtilsFacade::OnSDKSwitchUserFail;
Action<> SDKUtilsFacade::OnSDKLoginCancel, SDKUtilsFacade::OnSDKLogoutSuccess, SDKUtilsFacade::OnSDKLogoutCancel;
Action<Text> SDKUtilsFacade::OnSDKRechargeResult, SDKUtilsFacade::OnSDKNotificationDialogOver;
Action<> SDKUtilsFacade::OnGetAdjustId, SDKUtilsFacade::OnGetGAID;
Action<const std::vector<SkuDetails>&> SDKUtilsFacade::OnGetSkuDetails;
Action<Text> SDKUtilsFacade::OnSDKGiftCodeSuccessResult, SDKUtilsFacade::OnSDKGiftCodeFailResult;
Action<bool> SDKUtilsFacade::OnCheckGooglePreRegistrationCode, SDKUtilsFacade::OnConsumeGooglePreRegistrationCode;

Action<> SDKUtilsFacade::ResetAccountBindState;
// The number is the binding type and the flag the outcome; a failure that names no account arrives
// as 0 and false.
Action<int, bool> SDKUtilsFacade::OnBindAccountSuccess, SDKUtilsFacade::SetBindAccountState;
// Type first, then the account's name, such as 5 and "m@x".
Action<int, Text> SDKUtilsFacade::SetBindAccountName, SDKUtilsFacade::OnLoginBindAccountName;
Action<> SDKUtilsFacade::OnSDKResetEmailPwdSuccess, SDKUtilsFacade::OnSetBindAccountSuccess;
Action<Text> SDKUtilsFacade::OnBindAccountTraceRecord;
Action<Text, bool> SDKUtilsFacade::OnUnBindThirdAccount, SDKUtilsFacade::OnUnBindEmailAccount;
Action<Text, bool> SDKUtilsFacade::OnSDKModifyEmailPwd, SDKUtilsFacade::OnSDKSendEmailCode;

Action<> SDKUtilsFacade::OnOpenPrivacyProtocol, SDKUtilsFacade::AcceptPrivacyProtocol;

}  // namespace ZarnThird
