/*
 * Fetches two XML documents, joins them into announcements and hands these to the listeners of
 * Completed. GetDataAsync answers from the cache or starts Fetch, which goes round the servers
 * until both texts are there. Then both are parsed, and Take filters the tabs, gives each tab its
 * lines and stores the result. A fetch that fails ends in FaileResult, which passes on the
 * previous announcements. The flag running_ keeps it to one fetch at a time, and both ends clear
 * it.
 */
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

// Reads a date with - or / between its parts, and an optional time after a blank or a T.
// Separators are skipped with %*, so they don't count: "2020/1/1" gives count 3, which is the
// least that is accepted. "2999-02-31" also gives 3, but comes back as a day in March, so the two
// stamps differ and the result is none.
std::optional<int64_t> ParseDate(const std::string& text) {
  host::Date date;
  int count = std::sscanf(text.c_str(), "%4d%*1[-/]%2d%*1[-/]%2d%*1[ T]%2d:%2d:%2d", &date.year, &date.month, &date.day, &date.hour,
                          &date.minute, &date.second);
  // What is out of range comes back as another date.
  if (count < 3 || host::Date::Utc(date.Milliseconds()).Stamp() != date.Stamp()) return {};
  return date.Milliseconds();
}

// The range points into the document, so the document must live as long as the loop over it. An
// empty document has a root without a name and throws like one with the wrong root.
pugi::xml_object_range<pugi::xml_named_node_iterator> Items(const pugi::xml_document& document, const char* root,
                                                            const char* item) {
  if (document.document_element().name() != std::string_view(root))
    throw std::runtime_error("The document is no " + std::string(root));
  return document.document_element().children(item);
}

void Read(const pugi::xml_document& document, HttpsNotice::NoticeTabRoot& into) {
  for (pugi::xml_node node : Items(document, "GongGaoList", "GongGao")) {
    // An attribute that is missing gives "", so an incomplete entry is kept with empty fields. The
    // values go into the struct by position: their order here must be that of its declaration.
    auto text = [&](const char* name) { return node.attribute(name).as_string(); };
    into.TabArray.push_back({text("Qudao"), text("ID"), text("Titel"), text("FromDate"), text("ToDate"), text("ExtendParam")});
  }
}

void Read(const pugi::xml_document& document, HttpsNotice::NoticeInfoRoot& into) {
  for (pugi::xml_node node : Items(document, "Config", "content")) {
    auto text = [&](const char* name) { return node.attribute(name).as_string(); };
    into.ContentArray.push_back({text("ID"), text("TypeID"), text("Title"), text("Size"), text("Blck"), text("Color"),
                                 text("LineInterval"), text("Align"), text("Text"), text("ExtendParam")});
  }
}
}  // namespace

HttpsNotice& HttpsNotice::GetInstance() {
  static HttpsNotice instance;
  return instance;
}

// The type asked for chooses the Read overload, and with it the root and item names that are
// expected. A wrong root throws in Items and ends in the same catch as broken XML. Empty text
// gives none without a log.
template <class T>
std::optional<T> HttpsNotice::ParseXML(const std::string& xml) {
  if (xml.empty()) return {};
  try {
    pugi::xml_document document;
    if (auto result = document.load_buffer(xml.data(), xml.size()); !result) throw std::runtime_error(result.description());
    T read;
    Read(document, read);
    return read;
  } catch (const std::exception& error) {
    VlkGame::D::Error(xml);
    VlkGame::D::Error(error.what());
    return {};
  }
}
// The template's body is only in this source file, so each type that others parse must be
// instantiated here.
template std::optional<HttpsNotice::NoticeTabRoot> HttpsNotice::ParseXML(const std::string&);
template std::optional<HttpsNotice::NoticeInfoRoot> HttpsNotice::ParseXML(const std::string&);

STTask<std::optional<std::string>> HttpsNotice::DownloadTextAsync(const std::string& url, int32_t timeout) {
  return DownloadUtils::DownloadTextAsync(url, timeout);
}

// The addresses are part of the check because they change with the language: announcements from
// another address don't count, however new they are. With 60 seconds, an answer 59 seconds old is
// used and one of 60 isn't.
bool HttpsNotice::CanUseCache() const {
  return noticeCache && noticeCache->CacheTitleUrl == GetCurTitleUrl() && noticeCache->CacheInfoUrl == GetCurInfoUrl() &&
         host::Clock::RealTime() - lastRequestTime_ < float(CacheExpirationTime);
}

// From the cache, Completed runs before this returns. While a fetch is running, another call
// starts nothing and its caller hears the answer of that fetch. The cached announcements were
// filtered when they came, so changed filters need ClearCache first.
void HttpsNotice::GetDataAsync() {
  if (CanUseCache()) return Completed(ErrotCode::Success, datas_);
  if (!std::exchange(running_, true)) Fetch();
}

bool HttpsNotice::SwitchUrl(bool setFirst) {
  // Taken before the index moves, since the callbacks get the old address as well as the new one.
  std::string title = GetCurTitleUrl(), info = GetCurInfoUrl();
  CurUrlIndex = setFirst ? 0 : CurUrlIndex + 1;
  if (SwitchTitleUrlCallback) SwitchTitleUrlCallback(title, GetCurTitleUrl());
  if (SwitchInfoUrlCallback) SwitchInfoUrlCallback(info, GetCurInfoUrl());
  return true;
}

// Server after server, and after the last one from the first again, as often as that is allowed.
STTask<> HttpsNotice::Fetch() {
  // The object may go away during a download. Until self is checked after the two waits, only
  // locals may be touched.
  Ref<HttpsNotice> self = this;
  std::string titleUrl, infoUrl, tabs, contents;
  for (;;) {
    titleUrl = GetCurTitleUrl();
    infoUrl = GetCurInfoUrl();
    DebugLog("公告 开始请求数据~~~~ " + titleUrl + "  " + infoUrl);
    // Asked for before the first download is awaited, so that the two needn't wait for each other.
    auto second = DownloadTextAsync(infoUrl, RequestTimeout);
    tabs = (co_await DownloadTextAsync(titleUrl, RequestTimeout)).value_or("");
    contents = (co_await second).value_or("");
    if (!self) co_return;
    // The texts belong to the old addresses, so they are dropped. This costs no retry.
    if (titleUrl != GetCurTitleUrl() || infoUrl != GetCurInfoUrl()) continue;  // the player chose another language meanwhile
    if (!tabs.empty() && !contents.empty()) break;
    // Only the last server of the list counts a round. With two servers and MaxRetryCount 2,
    // retries_ is 0, 1 and 2 at the ends of the rounds, and the third one gives up after six
    // requests for tabs. An empty list goes the same way and fails, too.
    if (!CanSwitchUrl() && retries_++ >= MaxRetryCount) co_return FaileResult(ErrotCode::Fail);
    SwitchUrl(!CanSwitchUrl());
  }
  DebugLog("公告 获取数据完成~~~~ ");
  auto titles = ParseXML<NoticeTabRoot>(tabs);
  auto infos = ParseXML<NoticeInfoRoot>(contents);
  // The addresses are those that were really asked, for CanUseCache to compare later.
  if (titles && infos) Take({std::move(*titles), std::move(*infos), titleUrl, infoUrl});
  else FaileResult(ErrotCode::Fail);
}

void HttpsNotice::Take(NoticeCache documents) {
  // All state is set before Completed runs at the end, so a listener already sees the new
  // announcements and a finished fetch.
  running_ = false;
  answered_ = true;
  retries_ = 0;
  host::Date now = host::Date::Now();
  std::vector<NoticeData> datas;
  for (const NoticeTab& tab : documents.CacheTab.TabArray) {
    // The service is checked even when the time is ignored. A tab without a readable date passes
    // only with IgnoreFilterTime.
    if (!Filter(tab.QuDao) || (!IgnoreFilterTime && !FilterByTime(now, tab.FromData, tab.ToDate))) continue;
    if (!CustomFilterFunc || CustomFilterFunc(tab))
      datas.push_back({tab, FilterInfoListById(documents.CacheInfo.ContentArray, tab.ID)});
  }
  datas_ = std::move(datas);
  noticeCache = std::move(documents);
  lastRequestTime_ = host::Clock::RealTime();
  Completed(ErrotCode::Success, datas_);
}

// Whole entries are compared: "7,8" fits the service 8, but "11" is not taken for the "1" that
// means all.
bool HttpsNotice::Filter(std::string_view serviceIdStr) const {
  return FilterServiceId.empty() ||
         std::ranges::any_of(host::Split(serviceIdStr, ","), [&](auto one) { return one == "1" || one == FilterServiceId; });
}

// Both ends belong to the time span.
bool HttpsNotice::FilterByTime(const host::Date& now, const std::string& from, const std::string& to) {
  auto first = ParseDate(from), last = ParseDate(to);
  return first && last && *first <= now.Milliseconds() && now.Milliseconds() <= *last;
}

std::vector<HttpsNotice::NoticeContent> HttpsNotice::FilterInfoListById(const std::vector<NoticeContent>& contents,
                                                                        const std::string& id) {
  std::vector<NoticeContent> lines;
  std::ranges::copy_if(contents, std::back_inserter(lines), [&](const NoticeContent& line) { return line.TypeID == id; });
  return lines;
}

// The cache and datas_ stay as they are, so listeners get the last good announcements together
// with the code. After Completed no member may be used any more.
void HttpsNotice::FaileResult(ErrotCode code) {
  DebugLog("公告 获取数据失败~~~~ ");
  running_ = false;
  answered_ = true;
  retries_ = 0;
  std::string url = GetCurTitleUrl();  // a listener may be the end of this
  Completed(code, datas_);
  auto& sdk = ZarnThird::SDKUtils::Inst();
  sdk.NetworkDiagnosis("[" + Utils::ToJson({{"http_url", url}, {"http", "1"}}) + "]",
                       Utils::ToJson({{"reason", "GetNotice"}, {"serviceId", sdk.SDKGetServiceId()}, {"userId", sdk.userId}}), "0");
}

}  // namespace SlgGame
