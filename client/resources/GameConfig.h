#pragma once
// What this build is and where it finds its services: switches, versions, folders, addresses and ids. Main thread only.
//
// Keys, ids and addresses belong to a deployment. None is built in: start-up hands its file to ReadSettings.
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace ServerData {
struct GameServerData;
}

namespace SlgGame {

struct ServerTypeConfig {
  std::string type;        // its title
  std::string serverurls;  // its addresses
  bool autologin = false;
  int32_t net = 0;
  std::string ToString() const;
};

struct ServerTypes {
  std::vector<ServerTypeConfig> configs;
};

// One asset pack of the store and the files in it.
struct SlicesList {
  std::string asset_pack_name;
  std::string asset_pack_type;  // "install-time", or when it comes
  std::vector<std::string> asset_pack_file_detail;
};

// The file that lists them.
struct SlicesListGroup {
  std::vector<SlicesList> asset_pack_info;
};

class GameConfig {
 public:
  // Switches.
  static bool FORCE_OPEN_DEBUG, PUSH_CLOSE;
  static bool CLOSE_SCRIPT_JIT, CLOSE_VOICE_CHAT, OPEN_TRANSLATE;
  static bool OEPN_VMS, OPEN_BREVON, USE_CRASHREPORT;
  static bool INGAME_RESTART;  // inside the process, not through the publisher's SDK
  static bool HideOtherArmyPopUp3DHeadFlag;
  static constexpr bool USE_VIDEOBG = true, UseScriptRuntime = true;

  // Of the deployment.
  static std::string ASSETBUNDLE_ENCRYPTION_KEY, ASSETBUNDLE_ENCRYPTION_IV;
  static std::string ANALYTICS_APPID, ANALYTICS_SERVERURL, CRASHMONITOR_ID, CRASHMONITOR_URL, CRASHREPORT_ID;
  static std::string CODE_PUBLIC_KEY;  // Ed25519, Base64: only code signed with its other half runs
  static std::string APP_PLATFORM, DEPLOYMENT, UPGRADE_PATH, VMSCONFIG;
  static std::string StoreUrl;
  // Lists of base addresses, the main one first. The content and version servers' end in "/".
  static std::string CDNUrlRoot, RemoteCatalogUrl, ServerPatchInfoUrl, NoticeUrl;
  static constexpr char UrlSplitSymbol = ';';

  // Set while the store reviews the game.
  static bool IOSReviewEnvironment;
  static std::string IOSReviewServerIP;
  static int32_t IOSReviewServerPort;

  // Carried for the game's scripts.
  static std::string ServerListVersion, CREATE_ROLE_SCENENAME, TABLE_DB__BANDLENAME, TempURL;
  static std::string SERVER_CODEVERSION, CLIENT_CODEVERSION, CLIENT_GITVERSION, CLIENT_SVNVERSION;
  static std::vector<std::string> HotfixPatchLoadedList;
  static std::shared_ptr<ServerData::GameServerData> gameServerData;  // none before the login
  static constexpr std::string_view NOTICE_TIPS_FLAG = "notice_tips_flag", CONFIG_FILE = "config.json", TEST_JSON = "test.json";
  static constexpr int32_t AUDIOL_LOGIN_ID = 10001, AUDIOL_CREATE_ID = 10002, AUDIOL_CITY_ID = 10003, AUDIOL_MAP_ID = 10007;
  static constexpr int32_t DEFAULT_CLICK_AUDIOID = 1;

  // Files and folders on the device.
  static std::string DOWNLOAD_PATH();  // what the content servers gave
  static std::string TABLE_DB__NAME();
  static std::string HOTFIX_PATCH_PATH();
  static constexpr std::string_view LASTREMOTE_BUNDLE_NAME = "lastRemoteBundlemap.txt";
  // Makes the download folder where it is missing.
  static std::string GetLocalRemoteBundleMapPath();

  // Keys of preferences.
  static constexpr std::string_view CURRVVER = "CURRVVER", PACKBASEVVER = "PACKBASEVVER", SEVERTYPE_PREF = "SEVERTYPE_PREF";

  // The version of the resources on this device; never less than the one that the package brought.
  static int32_t CurrVVer();
  static void CurrVVer(int32_t version);
  static int32_t PackageBaseVVer();
  // That of the package that ran last.
  static int32_t SavedPkgBaseVVer();
  static void SavedPkgBaseVVer(int32_t version);
  static std::string GetFullClientVersion();  // "1.4.2-305-7"
  static void RefreshClientVersion(std::string_view suffix);

  // Whether the packaged content comes in asset packs of the store.
  static bool IsAAB();
  static constexpr std::string_view SLICESCONFIG = "AssetSlices.json";
  static std::vector<SlgGame::SlicesList> SlicesList;
  // An empty text says that there are no packs. Throws for what is no JSON.
  static void ParseSlicesConfig(std::string_view json);

  // The servers that the player may choose from: blocks {!title="A",url="u1;u2"!} of a text.
  static SlgGame::ServerTypes ServerTypes;
  static void InitGlobal(std::string_view gurlStr);
  static void SetServerType(int32_t index);
  static const ServerTypeConfig* GetServerType();  // none before there are any

  // The suffix behind each address of a list.
  static std::vector<std::string> UrlToArray(std::string_view list, std::string_view suffix);
  // Where the announcements of a language are: the lists of titles, and the texts in the same order of servers. False
  // while the publisher's SDK doesn't know the service.
  static bool GetNoticeUrl(std::string_view langName, std::vector<std::string>& titleUrls, std::vector<std::string>& infoUrls);

  // A JSON object with values for the fields above, for "PackageBaseVVer", and for "DATA_ENCRYPTION_KEY", the default key of
  // DataEncryptionAndDecryptionManager. What doesn't fit is logged and left out; `file` is what the log calls it.
  static void ReadSettings(std::string_view json, std::string_view file = "The settings of the deployment");
  // What the version service may change while the game runs: texts, but for the places on the device. False for the rest.
  static bool Override(std::string_view name, std::string_view value);
};

}  // namespace SlgGame
