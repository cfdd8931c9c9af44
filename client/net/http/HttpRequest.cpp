#include "net/http/HttpRequest.h"

#include "engine/core/D.h"
#include "game/GameQuit.h"
#include "game/launch/AlertLogic.h"
#include "host/base/Guarded.h"
#include "host/base/Strings.h"
#include "host/base/Text.h"
#include "host/device/Device.h"
#include "host/web/WebRequest.h"
#include "localization/LocalizationMod.h"
#include "net/http/HttpUtil.h"
#include "net/http/WebMedia.h"
#include "platform/SDKUtils.h"

namespace SlgGame {
namespace {

constexpr int32_t MaxRounds = 2;
constexpr char Json[] = "application/json";

void Alert(const char* title, const char* text, const char* button, Func<void> pressed) {
  auto& texts = LocalizationMod::Inst();
  AlertLogic::Inst().ShowAlert(texts.GetStaticText(title), texts.GetStaticText(text), pressed, {}, {}, texts.GetStaticText(button),
                               "");
}

// Only the last question shows, so its answer is the answer to all that wait.
void AskToRetry(const char* text, Func<void> retry) {
  static std::vector<Func<void>> waiting;
  waiting.push_back(std::move(retry));
  Alert("title_neterror", text, "btn_retry", {[] {
          for (const auto& retry : std::exchange(waiting, {})) host::Guarded([&] { retry(); });
        }});
}

// Not through the game's timers: they stand still until the launch is over, and it asks as well.
host::Routine InAMoment(std::function<void()> then) {
  co_await host::Seconds(0.5f);
  then();
}

}  // namespace

void HttpReqInfo::Init() {
  if (urlArray_.empty())
    for (std::string_view url : host::Split(UrlsStr, ";")) urlArray_.emplace_back(url);
  if (!IsLocal) HttpUtil::Inst();
  BaseTimeOut = MReqType == EReqType::Get || MReqType == EReqType::Post ? TimeOut : std::max(BaseTimeOut, 30);
}

void HttpRequest::SetReqInfo(HttpReqInfo reqInfo) {
  info_ = std::move(reqInfo);
  info_.Init();
  index_ = 0;
  retryingIp_ = false;
  rounds_ = retries_ = 0;
  Try();
}

size_t HttpRequest::Address() const {
  int32_t last = HttpUtil::Inst().LastIndex;
  return (index_ + size_t(std::max(last, 0))) % info_.UrlArray().size();
}

void HttpRequest::Try() {
  std::string url = info_.UrlArray()[Address()];
  bool net = HttpUtil::IsNetRequest(url);
  if (!net) url = "file://" + url;
  // By number only the connection is made: the server still has to prove its name.
  std::string address = net && retryingIp_ && !info_.IgnoreTryIp ? HttpUtil::GetRealIp(HttpUtil::GetHost(url)) : "";
  if (!info_.UrlParams.empty()) {
    if (!info_.UrlParams.starts_with('/') && !url.ends_with('/')) url += '/';
    url += info_.UrlParams;
  }

  auto request = info_.MReqType == EReqType::Post
                     ? host::WebRequest::Post(url, info_.JsonStr.empty() ? "POST" : info_.JsonStr, Json)
                     : host::WebRequest::Get(url);
  if (net) {
    request->Header("Content-Type", Json);
    request->Header("Accept", Json);
  }
  if (!address.empty()) request->ConnectTo(address);
  request->Timeout(info_.TimeOut);
  if (!net && IsMedium()) Read(request);
  else request->Send([self = shared_from_this()](host::WebRequest& done) { self->OnDone(done); });
}

void HttpRequest::OnDone(host::WebRequest& request) {
  if (request.Result() != host::WebResult::Success) return OnFailed(request.Error(), request.Url());
  if (IsMedium()) Read(request.shared_from_this());
  else Succeed(request);
}

// A page that tells of an error is no picture, whatever its status says: it has no content.
STTask<> HttpRequest::Read(std::shared_ptr<host::WebRequest> request) {
  const auto self = shared_from_this();
  const bool sound = info_.MReqType == EReqType::Audio;
  co_await (sound ? WebMedia::ReadSound(request) : WebMedia::ReadPicture(request));
  host::Guarded([&] {
    if (request->content.has_value()) return Succeed(*request);
    if (request->Result() != host::WebResult::Success) return OnFailed(request->Error(), request->Url());
    VlkGame::D::Error(sound ? "[HttpUtil] AudioClip Failed, url : {0},  audioClip == null"
                            : "[HttpUtil] Texture Failed, url : {0},  texture == null",
                      request->Url());
    OnFailed(sound ? "audioClip is null" : "texture is null", request->Url());
  });
}

void HttpRequest::Succeed(host::WebRequest& request) {
  if (info_.SuccResult) info_.SuccResult(request);
  int32_t& last = HttpUtil::Inst().LastIndex;
  if (info_.SignIndexFlag && last == -1) last = int32_t(index_);
}

void HttpRequest::OnFailed(const std::string& error, const std::string& url) {
  if (info_.FailResult) info_.FailResult(error, url, retries_ + 1, retryingIp_);
  if (info_.CheckNet && !CheckNetWork()) return;
  if (info_.ShowTips && (retries_ == 3 || retries_ == 5))
    return AskToRetry("tips_connect_unstable", {[self = shared_from_this()] { self->Next(true); }});
  Next(false);
}

bool HttpRequest::CheckNetWork() {
  if (host::Device::Current().reachability != host::Reachability::None) return true;
  AskToRetry("tips_neterror", {[self = shared_from_this()] {
               ZarnThird::SDKUtils::Inst().StartRoutine(InAMoment([self] {
                 if (self->CheckNetWork() && self->info_.UrlArrayLength() > 0) self->Try();
               }));
             }});
  return false;
}

// Who wants to try again gets another round, also where the list is so short that its last has just ended.
void HttpRequest::Next(bool wanted) {
  const size_t count = info_.UrlArray().size();
  bool ended = false;
  if (HttpUtil::Inst().LastIndex == -1) {
    ++index_;
    if (index_ == count) {
      ended = retryingIp_;
      index_ = 0;
      retryingIp_ = !retryingIp_;
    }
  } else {
    // Near the address that once worked, each gets both its chances at once.
    retryingIp_ = !retryingIp_;
    if (!retryingIp_) ++index_;
    ended = !retryingIp_ && index_ == count;
    if (ended) index_ = 0;
  }
  if (ended && rounds_ + 1 < MaxRounds) ++rounds_;
  else if (ended && !wanted) return GiveUp();
  ++retries_;
  if (info_.FailShow) info_.FailShow(retries_);
  Try();
}

void HttpRequest::GiveUp() {
  if (info_.NeedQuit) Alert("title_tips", "tips_connect_unstable_quit", "btn_yes", {&GameQuit});
  else if (info_.FailResult) info_.FailResult("[HttpUtil] FaildRetryRoundEnd", "", retries_ + 1, true);
}

}  // namespace SlgGame
