#pragma once
// The announcements: tabs with their time and place, and the lines of each tab. They come as two documents from a server
// of a list; when one fails, the next is asked. Main thread only.
//
//   auto& notice = HttpsNotice::GetInstance();
//   GameConfig::GetNoticeUrl("EN", notice.TitleUrls, notice.InfoUrls);
//   notice.Completed += {this, &LoginWindow::OnNotices};
//   notice.GetDataAsync();
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/STTask.h"
#include "host/base/Action.h"
#include "host/base/Date.h"

namespace SlgGame {

class HttpsNotice : public host::Tracked {
 public:
  enum class ErrotCode : int32_t { Success, Fail };

  struct NoticeTab {
    std::string QuDao;  // the services that show it, with commas between; "1" is all
    std::string ID, Titel;
    std::string FromData, ToDate;  // "2024-05-06 13:04:05"; the time and its parts may be missing
    std::string ExtendParam;
  };
  struct NoticeContent {
    std::string ID, TypeID /* the tab */, Title, Size, Blck, Color, LineInterval, Align, Text, ExtendParam;
  };
  struct NoticeData {
    NoticeTab title;
    std::vector<NoticeContent> infoList;
  };

  // The two documents, and where they came from.
  struct NoticeTabRoot {
    std::vector<NoticeTab> TabArray;
  };
  struct NoticeInfoRoot {
    std::vector<NoticeContent> ContentArray;
  };
  struct NoticeCache {
    NoticeTabRoot CacheTab;
    NoticeInfoRoot CacheInfo;
    std::string CacheTitleUrl, CacheInfoUrl;
  };

  static HttpsNotice& GetInstance();
  HttpsNotice() = default;
  HttpsNotice(std::vector<std::string> titleUrls, std::vector<std::string> infoUrls)
      : TitleUrls(std::move(titleUrls)), InfoUrls(std::move(infoUrls)) {}

  std::vector<std::string> TitleUrls, InfoUrls;  // of the same servers, in the same order
  size_t CurUrlIndex = 0;
  std::string FilterServiceId;    // none shows the tabs of all services
  bool IgnoreFilterTime = false;  // also those that are over or still to come
  Func<bool, const NoticeTab&> CustomFilterFunc;
  int32_t MaxRetryCount = 2;   // rounds over all servers after the first
  int32_t RequestTimeout = 3;  // seconds, for each document
  int32_t CacheExpirationTime = 60;
  // Another server is asked: the address until now, and the new one.
  Func<void, const std::string&, const std::string&> SwitchTitleUrlCallback, SwitchInfoUrlCallback;

  // With the announcements that came last, also after a failure.
  Action<ErrotCode, const std::vector<NoticeData>&> Completed;
  void GetDataAsync();
  void ClearCache() { noticeCache.reset(); }
  bool HaveData() const { return !datas_.empty(); }
  bool HaveDataAsync() const { return answered_; }

  // The server in use. The first two throw where there is none, the others give none.
  const std::string& CurTitleUrl() const { return TitleUrls.at(CurUrlIndex); }
  const std::string& CurInfoUrl() const { return InfoUrls.at(CurUrlIndex); }
  std::string GetCurTitleUrl() const { return CurUrlIndex < TitleUrls.size() ? CurTitleUrl() : ""; }
  std::string GetCurInfoUrl() const { return CurUrlIndex < InfoUrls.size() ? CurInfoUrl() : ""; }
  bool CanSwitchUrl() const { return CurUrlIndex + 1 < TitleUrls.size(); }
  bool SwitchUrl(bool setFirst);  // to the next one, or to the first

  // The steps of a fetch.
  bool CanUseCache() const;
  static STTask<std::optional<std::string>> DownloadTextAsync(const std::string& url, int32_t timeout);
  // For the two documents. None, with two lines in the log, for what is no such document.
  template <class T>
  static std::optional<T> ParseXML(const std::string& xml);
  bool Filter(std::string_view serviceIdStr) const;
  static bool FilterByTime(const host::Date& now, const std::string& from, const std::string& to);  // false for what is no date
  static std::vector<NoticeContent> FilterInfoListById(const std::vector<NoticeContent>& contents, const std::string& id);
  void FaileResult(ErrotCode code);

 private:
  STTask<> Fetch();
  void Take(NoticeCache documents);

  std::vector<NoticeData> datas_;
  std::optional<NoticeCache> noticeCache;
  double lastRequestTime_ = 0;
  int32_t retries_ = 0;
  bool running_ = false, answered_ = false;
};

}  // namespace SlgGame
