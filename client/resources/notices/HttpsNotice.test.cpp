/*
 * Runs HttpsNotice against a local server with two hosts, of which only the second has documents,
 * so a first fetch must switch. The fixture writes each answer into one string, which the tests
 * compare. They cover filters, cache, retries, and addresses that change during a fetch.
 */
#include "resources/notices/HttpsNotice.h"

#include "host/phone/Phone.h"
#include "host/testing/TestServer.h"
#include "host/testing/Wait.h"

using namespace SlgGame;

namespace {

// Each tab stands for one case with service 7: listed among several, open to all with dates
// written another way, another service, already over, and dates that can't be read. The entity
// stays as plain text, because pugixml doesn't expand entities that a document declares.
constexpr char kTabs[] = R"(<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE x [<!ENTITY secret SYSTEM "file:///etc/passwd">]>
<GongGaoList>
  <GongGao Qudao="7,8" ID="1" Titel="Sale" FromDate="2020-01-01 00:00:00" ToDate="2999-12-31 23:59:59" ExtendParam="x"/>
  <GongGao Qudao="1" ID="2" Titel="All &secret;" FromDate="2020/1/1" ToDate="2999/12/31"/>
  <GongGao Qudao="9" ID="3" Titel="Elsewhere" FromDate="2020-01-01" ToDate="2999-12-31"/>
  <GongGao Qudao="7" ID="4" Titel="Over" FromDate="2020-01-01" ToDate="2021-01-01"/>
  <GongGao Qudao="7" ID="5" Titel="Broken" FromDate="soon" ToDate="2999-02-31"/>
</GongGaoList>)";
constexpr char kLines[] =
    R"(<Config><content ID="a" TypeID="1" Text="first"/><content ID="b" TypeID="2" Text="other"/><content ID="c" TypeID="1" Text="second"/></Config>)";

// Listens to Completed and turns each answer into text, such as "Sale(first second ) ", with
// "failed " in front where the code says so.
struct NoticeTest : testing::Test {
  NoticeTest() {
    // With the default of 3 seconds, a slow run could pass for a server that fails.
    notice.RequestTimeout = 60;
    for (const char* host : {"/a", "/b"}) {
      notice.TitleUrls.push_back(server.Url(std::string(host) + "/tabs"));
      notice.InfoUrls.push_back(server.Url(std::string(host) + "/lines"));
    }
    server.Serve("/b/tabs", kTabs);
    server.Serve("/b/lines", kLines);
    notice.Completed += [this](HttpsNotice::ErrotCode code, const std::vector<HttpsNotice::NoticeData>& datas) {
      heard = code == HttpsNotice::ErrotCode::Success ? "" : "failed ";
      for (auto& data : datas) {
        heard += data.title.Titel + "(";
        for (auto& line : data.infoList) heard += line.Text + " ";
        heard += ") ";
      }
      ++answers;
    };
  }
  // Asks twice on purpose: without a cache the second call must join the running fetch, and a test
  // can see by answers that only one came.
  std::string Get() {
    int before = answers;
    notice.GetDataAsync();
    notice.GetDataAsync();
    EXPECT_TRUE(host::WaitFor([&] { return answers > before; }));
    return heard;
  }
  host::Phone phone;
  host::TestServer server;
  // Declared after the server and the phone, so it is destroyed before them.
  HttpsNotice notice;
  std::string heard;
  int answers = 0;
};

TEST_F(NoticeTest, TabsOfThisServiceAndTimeComeWithTheirLines) {
  notice.FilterServiceId = "7";
  EXPECT_EQ(Get(), "Sale(first second ) All &secret;(other ) ");  // the first server has none
  EXPECT_EQ(answers, 1);
  size_t asked = server.Requests().size();
  // Still within the 60 seconds: the answer comes during the call, so there is no wait, and the
  // server sees no new request.
  notice.GetDataAsync();
  EXPECT_TRUE(answers == 2 && server.Requests().size() == asked);

  // Without this the cached list would come again, filtered by the old settings.
  notice.ClearCache();
  notice.IgnoreFilterTime = true;
  notice.CustomFilterFunc = [](const HttpsNotice::NoticeTab& tab) { return tab.ID != "2"; };
  // Over and Broken appear now that time is ignored, without lines because none has their TypeID.
  // Elsewhere stays out, as its service is still checked.
  EXPECT_EQ(Get(), "Sale(first second ) Over() Broken() ");
  EXPECT_GT(server.Requests().size(), asked);

  // After a failure the last ones are still there.
  notice.ClearCache();
  // Well-formed XML with the wrong root: it downloads, but ParseXML gives none.
  server.Serve("/b/tabs", "<html/>");
  EXPECT_EQ(Get(), "failed Sale(first second ) Over() Broken() ");
}

TEST_F(NoticeTest, ThoseOfALanguageChosenMeanwhileCome) {
  server.Serve("/fr/tabs", R"(<GongGaoList><GongGao Qudao="1" ID="2" Titel="Tous"/></GongGaoList>)");
  notice.IgnoreFilterTime = true;
  notice.CurUrlIndex = 1;
  notice.GetDataAsync();
  // Changed while the fetch for the old address is under way. Both calls in Get join that fetch,
  // which drops its texts and asks again, so "Sale" must not show up.
  notice.TitleUrls[1] = server.Url("/fr/tabs");
  EXPECT_EQ(Get(), "Tous(other ) ");
}

TEST_F(NoticeTest, AllServersAreAskedSeveralTimes) {
  server.Serve("/b/tabs", {.body = "", .status = 503});
  EXPECT_EQ(Get(), "failed ");
  // Two servers, asked in one first round and two more: 2 * 3 = 6. The lines of /b do arrive, but
  // one document alone is not enough.
  EXPECT_EQ(server.Requests("/a/tabs").size() + server.Requests("/b/tabs").size(), 6u);
  // An answer has come, though without any data: the two questions differ.
  EXPECT_TRUE(notice.HaveDataAsync() && !notice.HaveData());
  notice.TitleUrls.clear();
  notice.InfoUrls.clear();  // the service isn't known yet
  EXPECT_EQ(Get(), "failed ");
}

}  // namespace
