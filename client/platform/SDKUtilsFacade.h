#pragma once
// What the publisher's SDK comes to for the game, for the start-up and the hot-update half. Raised on the main thread by
// SDKUtils; a slot that nobody filled is skipped.
#include <cstdint>
#include <string>
#include <vector>

#include "host/base/Action.h"

namespace ZarnThird {

// An item of the shop, as its store sells it here.
struct SkuDetails {
  std::string description, price, priceCurrencyCode, productId, title;
};

struct SDKUtilsFacade {
  using Text = const std::string&;

  static Action<Text> OnSDKJsonParseFail;
  static Action<Text> OnSDKInitSuccess, OnSDKInitFail;
  static Action<Text, Text> OnSDKLoginSuccess;  // token, user id
  static Action<Text> OnSDKLoginFail;
  static Action<> OnSDKLoginCancel, OnSDKLogoutSuccess;
  static Action<Text> OnSDKLogoutFail;
  static Action<> OnSDKLogoutCancel;
  static Action<Text> OnSDKRechargeResult;           // of every payment, whatever came of it
  static Action<Text, Text> OnSDKSwitchUserSuccess;  // token, user id
  static Action<Text> OnSDKSwitchUserFail;
  static Action<> OnGetAdjustId, OnGetGAID;
  static Action<Text> OnSDKNotificationDialogOver;
  static Action<const std::vector<SkuDetails>&> OnGetSkuDetails;
  static Action<Text> OnSDKGiftCodeSuccessResult, OnSDKGiftCodeFailResult;
  static Action<bool> OnCheckGooglePreRegistrationCode, OnConsumeGooglePreRegistrationCode;

  // Accounts that the player's own one is bound to; the number is one of SDKUtils::SDK_BINDINGTYPE_*.
  static Action<> ResetAccountBindState;
  static Action<int, bool> OnBindAccountSuccess;
  static Action<int, Text> SetBindAccountName;
  static Action<int, bool> SetBindAccountState;
  static Action<int, Text> OnLoginBindAccountName;
  static Action<> OnSDKResetEmailPwdSuccess, OnSetBindAccountSuccess;
  static Action<Text> OnBindAccountTraceRecord;
  static Action<Text, bool> OnUnBindThirdAccount, OnUnBindEmailAccount, OnSDKModifyEmailPwd, OnSDKSendEmailCode;

  static Action<> OnOpenPrivacyProtocol, AcceptPrivacyProtocol;
};

}  // namespace ZarnThird
