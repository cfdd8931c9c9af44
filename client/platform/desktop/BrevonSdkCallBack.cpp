/*
 * Defines the static actions by which the desktop pages report notices, logins, browser events and
 * payments; none is given a listener here.
 */
#include "platform/desktop/BrevonSdkCallBack.h"

using Text = const std::string&;

Action<Text> BrevonSdkCallBack::Brevon_CheckNotice, BrevonSdkCallBack::Brevon_LoginSuccess;
Action<int, Text> BrevonSdkCallBack::Brevon_LoginFail;
Action<> BrevonSdkCallBack::Brevon_LoginCancel, BrevonSdkCallBack::Brevon_LoginQuit;
Action<Text> BrevonSdkCallBack::Brevon_BrowserOnLoad, BrevonSdkCallBack::Brevon_BrowserOnFetchError;
Action<Text, Text, Text> BrevonSdkCallBack::PaymentSuccess, BrevonSdkCallBack::PaymentFail;
