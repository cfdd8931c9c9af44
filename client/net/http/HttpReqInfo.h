#pragma once
// Describes a request that has several addresses to try.
#include <cstdint>
#include <string>
#include <vector>

#include "host/base/Action.h"

namespace host {
class WebRequest;
}

namespace SlgGame {

enum class EReqType : int32_t { Get, Post, Texture, Audio };

struct HttpReqInfo {
  std::string UrlsStr;    // separated by semicolons; one without "http" in front is a file
  std::string UrlParams;  // path and query behind each address
  EReqType MReqType = EReqType::Get;
  std::string JsonStr;       // what a POST sends
  int32_t TimeOut = 20;      // seconds, for each attempt
  int32_t BaseTimeOut = 20;  // what Init holds fit for the kind of request; the attempts go by TimeOut

  bool NeedQuit = false;       // when nothing worked, the player can only leave the game
  bool CheckNet = false;       // without a network, the player is asked to see to it
  bool ShowTips = false;       // the 4th and 6th failure tell the player of a bad connection
  bool SignIndexFlag = false;  // the address that works comes first from now on, for everybody
  bool IgnoreTryIp = false;    // never ask another name service for the host
  bool IsLocal = false;        // Init leaves the HTTP name service alone

  // For EReqType::Texture its `content` is the host::Picture, for Audio a std::shared_ptr<const host::Wave>.
  Func<void, host::WebRequest&> SuccResult;
  // Error, address, number of the attempt, whether another name service found the host. After each failed attempt, and
  // once more without an address when the request gives up.
  Func<void, const std::string&, const std::string&, int32_t, bool> FailResult;
  Func<void, int32_t> FailShow;  // before each retry: how many there were
  Func<int32_t> TestFailCall;    // the caller's own

  // The request does this when it begins; there are no addresses before.
  void Init();
  const std::vector<std::string>& UrlArray() const { return urlArray_; }
  int32_t UrlArrayLength() const { return int32_t(urlArray_.size()); }

 private:
  std::vector<std::string> urlArray_;
};

}  // namespace SlgGame
