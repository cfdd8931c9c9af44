#pragma once
#include <string>

#include "host/base/Action.h"

// What comes of the publisher's pages on a desktop. Raised on the main thread.
struct BrevonSdkCallBack {
  using Text = const std::string&;

  static Action<Text> Brevon_CheckNotice;   // "0" for none
  static Action<Text> Brevon_LoginSuccess;  // the page's JSON
  static Action<int, Text> Brevon_LoginFail;
  static Action<> Brevon_LoginCancel, Brevon_LoginQuit;
  static Action<Text> Brevon_BrowserOnLoad, Brevon_BrowserOnFetchError;  // for a browser of the hot-update half's
  static Action<Text, Text, Text> PaymentSuccess, PaymentFail;           // code, ssid, pbid
};
