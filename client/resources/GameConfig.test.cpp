/*
 * Tests GameConfig through its public statics, with preferences in a temporary folder and the
 * SDK's answers given by host::Phone. The folder is new for each test, but the statics live as
 * long as the process, so values set by one test are still there in the next.
 */
#include "resources/GameConfig.h"

#include "host/base/Folders.h"
#include "host/base/LogLines.h"
#include "host/device/Device.h"
#include "host/device/Preferences.h"
#include "host/phone/Phone.h"
#include "host/testing/TempFolder.h"
#include "util/CommonUtil.h"
#include "util/codecs/DataEncryptionAndDecryptionManager.h"

using host::Preferences;
using SlgGame::GameConfig;

namespace {

struct GameConfigTest : testing::Test {
  // The folder has to be set before Reload, so that the preferences are read from it. The
  // application version is fixed because the expected version texts begin with it.
  GameConfigTest() {
    host::Folders::PersistentData(folder / "data");
    Preferences::Reload();
    host::Device::Current().applicationVersion = "1.4.2";
  }
  host::TempFolder folder;
};

// Needs the version statics as they are at the start of the process, since its first lines expect
// 1, the version when neither settings nor preferences give one.
TEST_F(GameConfigTest, VersionsNeverFallBehindThePackage) {
  EXPECT_EQ(GameConfig::CurrVVer(), 1);
  // Asking for the version must not save it.
  EXPECT_FALSE(Preferences::HasKey("CURRVVER"));
  EXPECT_EQ(GameConfig::SavedPkgBaseVVer(), 1);
  std::string full = "1.4.2-" + SlgGame::CommonUtil::BundleVersion();
  GameConfig::CurrVVer(7);
  EXPECT_EQ(Preferences::GetInt("CURRVVER"), 7);
  EXPECT_EQ(GameConfig::CLIENT_CODEVERSION, full + "-7");
  GameConfig::RefreshClientVersion("t123");
  EXPECT_EQ(GameConfig::CLIENT_CODEVERSION, full + "-7-t123");
  // The suffix from before is gone.
  GameConfig::CurrVVer(8);
  EXPECT_EQ(GameConfig::CLIENT_CODEVERSION, full + "-8");

  // A newer package was installed over the old one.
  GameConfig::ReadSettings(R"({"PackageBaseVVer": 9})");
  EXPECT_EQ(GameConfig::CurrVVer(), 9);
  EXPECT_EQ(Preferences::GetInt("CURRVVER"), 9);
  // Still the value saved by the first call above, which is how an update can be told.
  EXPECT_EQ(GameConfig::SavedPkgBaseVVer(), 1);
}

// The second pack has only a name, which shows that missing parts become empty. The last lines
// show that neither a broken nor an empty text touches the list.
TEST_F(GameConfigTest, AssetPacksAreListedByTheirFile) {
  GameConfig::ParseSlicesConfig(R"({"other": 1, "asset_pack_info": [
      {"asset_pack_name": "base", "asset_pack_type": "install-time", "asset_pack_file_detail": ["a", "b"]}, {"asset_pack_name": "more"}]})");
  EXPECT_TRUE(GameConfig::IsAAB());
  ASSERT_EQ(GameConfig::SlicesList.size(), 2u);
  EXPECT_EQ(GameConfig::SlicesList[0].asset_pack_file_detail, (std::vector<std::string>{"a", "b"}));
  EXPECT_EQ(GameConfig::SlicesList[1].asset_pack_type, "");
  EXPECT_ANY_THROW(GameConfig::ParseSlicesConfig("{"));
  GameConfig::ParseSlicesConfig("");
  EXPECT_FALSE(GameConfig::IsAAB());
  EXPECT_EQ(GameConfig::SlicesList.size(), 2u);
}

TEST_F(GameConfigTest, ServerTypesComeFromBlocksOfAText) {
  auto chosen = [] { return GameConfig::GetServerType()->ToString(); };
  Preferences::SetInt("SEVERTYPE_PREF", 1);
  // Of the four blocks two count: one has no address and the last isn't closed. The saved index 1
  // therefore means B.
  GameConfig::InitGlobal(R"(x{!title="A",url="u1;u2"!}{!title="no address"!} {! title="B",url="u3"!}{!title="cut)");
  EXPECT_EQ(chosen(), "ServerTypeConfig,type:B,serverurls:u3,autologin:False,net:1");
  // One below the list and one just behind its end, which holds two servers; both lead to the
  // first.
  for (int wrong : {-1, 2}) {
    GameConfig::SetServerType(wrong);
    EXPECT_EQ(chosen(), "ServerTypeConfig,type:A,serverurls:u1;u2,autologin:False,net:1");
  }
  // No block, so the servers from before stay.
  GameConfig::InitGlobal("nothing here");
  EXPECT_EQ(GameConfig::ServerTypes.configs.size(), 2u);
  EXPECT_EQ(GameConfig::UrlToArray("a/;b/;", "x"), (std::vector<std::string>{"a/x", "b/x", "x"}));
}

TEST_F(GameConfigTest, TheVersionServiceChangesTextsButNoPlaceOnTheDevice) {
  host::LogLines log;
  // Good and bad settings are mixed, to show that a wrong type and an unknown name are logged
  // without stopping the others.
  GameConfig::ReadSettings(
      R"({"StoreUrl": "https://store", "OEPN_VMS": false, "PUSH_CLOSE": "yes", "Nonsense": 1, "DATA_ENCRYPTION_KEY": "k"})");
  EXPECT_EQ(SlgGame::DataEncryptionAndDecryptionManager::Inst().KeyValue(), "k");
  EXPECT_EQ(GameConfig::StoreUrl, "https://store");
  EXPECT_FALSE(GameConfig::OEPN_VMS);
  EXPECT_FALSE(GameConfig::PUSH_CLOSE);
  std::string said = log.Take();
  EXPECT_TRUE(said.find("Setting PUSH_CLOSE") != said.npos && said.find("Setting Nonsense") != said.npos) << said;
  GameConfig::ReadSettings("{\"StoreUrl\": \"new\",\n\"AES_KEY\": \"secret\n}", "settings.json");
  EXPECT_EQ(log.Take(), "settings.json can't be read: from line 2 on it is no JSON object\n");

  EXPECT_TRUE(GameConfig::Override("StoreUrl", "other"));
  EXPECT_EQ(GameConfig::StoreUrl, "other");
  // The first three are functions and, like the last, have no entry in the table; the others have
  // one but are fixed.
  for (auto name :
       {"DOWNLOAD_PATH", "TABLE_DB__NAME", "HOTFIX_PATCH_PATH", "RemoteCatalogUrl", "OEPN_VMS", "PackageBaseVVer", "Nonsense"})
    EXPECT_FALSE(GameConfig::Override(name, "1")) << name;
}

TEST_F(GameConfigTest, AnnouncementsLieOnEveryServerAtTheSamePlace) {
  std::vector<std::string> titles, texts;
  GameConfig::NoticeUrl = "http://a/;http://b/";
  // No phone answers yet, so the service is unknown.
  EXPECT_FALSE(GameConfig::GetNoticeUrl("English", titles, texts));
  host::Phone phone;
  phone.On("Brevon_GetServiceId", [](auto&) { return "123456789"; });
  phone.On("Brevon_GetLocaleId", [](auto&) { return "en"; });
  EXPECT_TRUE(GameConfig::GetNoticeUrl("English", titles, texts));
  // The nine digits of the id are cut to eight, and the second server has the same path as the
  // first.
  EXPECT_EQ(titles.at(1), "http://b/12345678/en/gonggaotab_android_English.xml");
  EXPECT_EQ(texts.at(0), "http://a/12345678/en/gonggao_android_English.xml");
}

}  // namespace
