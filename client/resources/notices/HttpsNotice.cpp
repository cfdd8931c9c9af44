#include "resources/notices/HttpsNotice.h"

#include <cstdio>
#include <pugixml.hpp>

#include "engine/core/D.h"
#include "facade/ZDebug.h"
#include "host/base/Clock.h"
#include "host/base/Date.h"
#include "host/base/Text.h"
#include "net/http/DownloadUtils.h"
#include "platform/SDKUtils.h"
#include "util/codecs/JsonTable.h"

namespace SlgGame {
namespace {

void DebugLog(const std::string& text) {
  if (Facade::ZDebug::IsDebug) host::Console::Write(host::LogType::Error, text);
}

std::optional<int64_t> ParseDate(const std::string& text) {
  host::Date date;
  int count = std::sscanf(text.c_str(), "%4d%*1[-/]%2d%*1[-/]%2d%*1[ T]%2d:%2d:%2d", &date.year, &date.month, &date.day, &date.hour,
                          &date.minute, &date.second);
  // What is out of range comes back as another date.
  if (count < 3 || host::Date::Utc(date.Milliseconds()).Stamp() != date.Stamp()) return {};
  return date.Milliseconds();
}

pugi::xml_document Parse(const std::string& text, const char* root) {
  pugi::xml_document document;
  auto result = document.load_buffer(text.data(), text.size());
  if (!result) throw std::runtime_error(result.description());
  if (document.document_element().name() != std::string_view(root))
    throw std::runtime_error("The document is no " + std::string(root));
  return document;
}

}  // namespace

HttpsNotice& HttpsNotice::GetInstance() {
  static HttpsNotice instance;
  return instance;
}

std::pair<std::string, std::string> HttpsNotice::CurUrls() const {
  auto at = [this](auto& urls) { return CurUrlIndex < urls.size() ? urls[CurUrlIndex] : std::string(); };
  return {at(TitleUrls), at(InfoUrls)};
}

bool HttpsNotice::CanUseCache() const {
  return cachedFrom_ && *cachedFrom_ == CurUrls() && host::Clock::RealTime() - lastRequestTime_ < float(CacheExpirationTime);
}

void HttpsNotice::GetDataAsync() {
  if (CanUseCache()) return Completed(ErrotCode::Success, datas_);
  if (!std::exchange(running_, true)) Fetch();
}

// To the next server, or after the last one to the first, as often as that is allowed.
bool HttpsNotice::SwitchUrl() {
  size_t next = CurUrlIndex + 1;
  if (next >= TitleUrls.size()) {
    if (retries_++ >= MaxRetryCount) return false;
    next = 0;
  }
  auto last = CurUrls();
  CurUrlIndex = next;
  auto now = CurUrls();
  if (SwitchTitleUrlCallback) SwitchTitleUrlCallback(last.first, now.first);
  if (SwitchInfoUrlCallback) SwitchInfoUrlCallback(last.second, now.second);
  return true;
}

STTask<> HttpsNotice::Fetch() {
  Ref<HttpsNotice> self = this;
  std::string tabs, contents;
  std::pair<std::string, std::string> urls;
  do {
    urls = CurUrls();
    DebugLog("公告 开始请求数据~~~~ " + urls.first + "  " + urls.second);
    auto second = DownloadUtils::DownloadTextAsync(urls.second, RequestTimeout);
    tabs = (co_await DownloadUtils::DownloadTextAsync(urls.first, RequestTimeout)).value_or("");
    contents = (co_await second).value_or("");
    if (!self) co_return;
  } while ((tabs.empty() || contents.empty()) && SwitchUrl());

  bool right = !tabs.empty() && !contents.empty() && Read(tabs, contents);
  running_ = false, answered_ = true, retries_ = 0;
  if (!right) co_return FaileResult();
  DebugLog("公告 获取数据完成~~~~ ");
  cachedFrom_ = urls;
  lastRequestTime_ = host::Clock::RealTime();
  Completed(ErrotCode::Success, datas_);
}

bool HttpsNotice::Shows(const NoticeTab& tab) const {
  auto services = host::Split(tab.QuDao, ",");
  bool here = std::ranges::any_of(services, [&](auto one) { return one == "1" || one == FilterServiceId; });
  if (!here && !FilterServiceId.empty()) return false;
  auto from = ParseDate(tab.FromData), to = ParseDate(tab.ToDate);
  int64_t now = host::Date::Now().Milliseconds();
  if (!IgnoreFilterTime && !(from && to && *from <= now && now <= *to)) return false;
  return !CustomFilterFunc || CustomFilterFunc(tab);
}

bool HttpsNotice::Read(const std::string& tabs, const std::string& contents) {
  try {
    auto titles = Parse(tabs, "GongGaoList"), infos = Parse(contents, "Config");
    std::vector<NoticeData> datas;
    for (pugi::xml_node node : titles.document_element().children("GongGao")) {
      auto text = [&](const char* name) { return node.attribute(name).as_string(); };
      NoticeTab tab{text("Qudao"), text("ID"), text("Titel"), text("FromDate"), text("ToDate"), text("ExtendParam")};
      if (Shows(tab)) datas.push_back({std::move(tab), {}});
    }
    for (pugi::xml_node node : infos.document_element().children("content")) {
      auto text = [&](const char* name) { return node.attribute(name).as_string(); };
      for (NoticeData& data : datas)
        if (data.title.ID == text("TypeID"))
          data.infoList.push_back({text("ID"), text("TypeID"), text("Title"), text("Size"), text("Blck"), text("Color"),
                                   text("LineInterval"), text("Align"), text("Text"), text("ExtendParam")});
    }
    datas_ = std::move(datas);
    return true;
  } catch (...) {
    VlkGame::D::Error("The announcements can't be read: {0}", host::ExceptionText());
    return false;
  }
}

void HttpsNotice::FaileResult() {
  DebugLog("公告 获取数据失败~~~~ ");
  Completed(ErrotCode::Fail, datas_);
  auto& sdk = ZarnThird::SDKUtils::Inst();
  sdk.NetworkDiagnosis("[" + Utils::ToJson({{"http_url", CurUrls().first}, {"http", "1"}}) + "]",
                       Utils::ToJson({{"reason", "GetNotice"}, {"serviceId", sdk.SDKGetServiceId()}, {"userId", sdk.userId}}), "0");
}

}  // namespace SlgGame
