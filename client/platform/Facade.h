#pragma once
// Where the game hears of the publisher's SDK. Everything is raised on the main thread; a slot that nobody filled is
// skipped. Texts are the SDK's JSON unless a slot says otherwise.
#include <memory>
#include <string>

#include "platform/CallbackParameter.h"
#include "util/SafeInvoke.h"

namespace host {
class Camera;
}

namespace BrevonSDK {

enum class EInfoKey { GameServerName, GameServerId, RoleViplv };

class IPCWebview {
 public:
  virtual ~IPCWebview() = default;
  virtual void BrevonLogin(const std::string& url, const std::string& config) = 0;
  virtual void BrevonOpenUrl(const std::string& url, int width, int height, const std::string& bclose = "0") = 0;
  virtual void close() = 0;
};

class IMobileWebview {
 public:
  virtual ~IMobileWebview() = default;
  virtual void OpenURL(const std::string& url, host::Camera* camera, int baseWidth, int baseHeight) = 0;
  virtual void CloseURL() = 0;
};

class IBrevonSdkPay {
 public:
  virtual ~IBrevonSdkPay() = default;
  virtual void ShowPayGUI(const Utils::JsonTable& request, const Func<void>& closed) = 0;
};

// What the SDK calls with each of its answers.
class IBrevonSDKAndroidCallback {
 public:
  virtual ~IBrevonSDKAndroidCallback() = default;
  virtual void SendMessageToGameEngine(const std::string& methodName, const std::string& paramStr) = 0;
};

struct Facade {
  using Event = Action<const std::string&>;

  // The game's own pages, in the place of the SDK's.
  static std::shared_ptr<IPCWebview> mBrevonSDK;
  static std::shared_ptr<IMobileWebview> webviewMobile;
  static std::shared_ptr<IBrevonSdkPay> mBrevonSdkPay;

  static Action<EInfoKey, const std::string&> SetSDKInfoKey;
  // (0 error, 1 warning, 2 information; text without secrets)
  static Action<int, const std::string&> DebugMessageCallback;
  // Asked before all others; true says that nobody else needs to hear of it.
  static Utils::SafeFunc<const CallbackParameter&, bool> CustomCallbackFunc;

  static Event EventInitSuccess, EventInitFail;
  static Event EventLoginSuccess, EventLoginFail, EventSwitchSuccess, EventSwitchFail, EventAccountBind;
  static Event EventLogoutSuccess, EventLogoutFail, Brevon_ExitGame;
  static Event EventPaymentSuccess, EventPaymentFail, EventPaymentOrderSuccess;
  static Event EventServiceResult;
  static Event EventShareSuccess, EventShareFail, EventShareCancel;
  static Event EventGiftSuccess, EventGiftFail;
  static Event EventBID, EventUOID;  // the id itself
  static Event EventCloseAccountSuccess, EventCloseAccountFail;
  static Event EventPCAccountBlockSuccess, EventPCAccountBlockFail, EventPCAgreementFail;
  static Action<const std::string&, const std::string&> CallbackChannelSpreads;  // function, its result
  static Event EventBindEmailSuccess, EventBindEmailFail, EventResetEmailPwdSuccess, EventResetEmailPwdFail;
  static Event EventBindThirdAccountSuccess, EventBindThirdAccountFail;
  static Event EventUnBindThirdAccountSuccess, EventUnBindThirdAccountFail;
  static Event EventUnBindEmailAccountSuccess, EventUnBindEmailAccountFail;
  static Event EventModifyEmailPwdSuccess, EventModifyEmailPwdFail, EventSendEmailCodeSuccess, EventSendEmailCodeFail;
  static Event EventSDKGetRechargePriceInfo;
  static Action<const std::string&, const std::string&> CallbackBrowersLogin;          // address, ""
  static Action<const std::string&, int, int, const std::string&> CallbackBrowersURL;  // address, size, "1" hides the close button
  static Event CallbackLoginEx;

  struct SDKEventRecord {
    static Action<const std::string&, const std::string&, int> GameCreateRole, GameLogin;
  };
};

}  // namespace BrevonSDK
