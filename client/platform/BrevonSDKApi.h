#pragma once
// What the desktop build of the publisher's SDK is told, and how it calls back. Texts are UTF-8 bytes and their count.
#include <cstdint>
#include <string_view>

#include "platform/BrevonSDKAgent.h"

namespace BrevonSDK {

struct Native {
  static constexpr std::string_view Dll = "brevon_sdk_base";
  enum CallingConvention { Cdecl, StdCall };
};

struct BrevonSDKApi : Native, BvsdkLogType {};

struct ESetDataType {
  static constexpr std::string_view BinaryPath = "0", ResPath = "1", DataPath = "2", Brevon_kkey = "3", serviceId = "3",
                                    channelId = "4", channelName = "5", deviceGroupId = "6", opid = "7", localeId = "8",
                                    ServiceCode = "9", CommandLine = "10", GetEnableInterface = "GetEnableInterface";
};

namespace Api {

struct BrevonSDKInitStruct {
  using Coded = void (*)(int32_t code, const char* text, int32_t size);
  using TwoTexts = void (*)(const char* first, int32_t firstSize, const char* second, int32_t secondSize);
  using CodedTwoTexts = void (*)(int32_t code, const char* first, int32_t firstSize, const char* second, int32_t secondSize);
  using Handled = void (*)(void* handle, const char* json, int32_t size);

  int32_t Size = sizeof(BrevonSDKInitStruct), InterfaceVersion = 0;
  Coded Brevon_GameLogCallback = nullptr;  // level, message
  void (*Brevon_Init_CallBack)(const char* json, int32_t size) = nullptr;
  CodedTwoTexts Brevon_PaymentCallBack = nullptr;  // ssid, pbid
  void (*Brevon_InitSuccess)() = nullptr;
  void (*Brevon_LogoutSuccess)() = nullptr;
  Coded Brevon_InitFail = nullptr, Brevon_LoginFail = nullptr, Brevon_LogoutFail = nullptr, Brevon_ExitGameCallback = nullptr,
        Brevon_Notify = nullptr;
  TwoTexts Brevon_LoginSuccess = nullptr;             // token id, user info
  CodedTwoTexts Brevon_SwitchingAccount = nullptr;    // success, token id, user info
  TwoTexts Brevon_PayInventorySuccess = nullptr;      // ssid, pbid
  CodedTwoTexts Callback_GiftCodeExchange = nullptr;  // gift code, further parameters
  TwoTexts Callback_Channel_Spreads = nullptr;        // key, command
  Handled Callback_LoginEx = nullptr, Callback_Register = nullptr, Callback_IdentityAuthentication = nullptr,
          Callback_GetPROTOCOL = nullptr, Callback_ConfirmationProtocol = nullptr, Callback_ShowUI = nullptr,
          Callback_Brevon_Pay = nullptr;
  void (*Callback_SDK_Callback)(const char* methodName, const char* json, int32_t size) = nullptr;
};

}  // namespace Api
}  // namespace BrevonSDK
