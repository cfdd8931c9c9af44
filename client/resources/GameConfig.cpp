/*
 * Holds the settings of the build as statics and fills them from JSON by name: ReadSettings looks
 * up each key in the table kFields and writes through the pointer it finds there, and Override
 * goes the same way for the few fields that may change later. Until ReadSettings has run, the
 * values below stand. The resource version and the chosen server are also kept in Preferences, so
 * they last over a restart. InitGlobal turns a text into the list of servers, from which
 * SetServerType and GetServerType pick one by its index.
 */
#include "resources/GameConfig.h"

#include <filesystem>
#include <nlohmann/json.hpp>
#include <variant>

#include "host/base/Format.h"
#include "host/base/Text.h"
#include "host/device/Device.h"
#include "host/device/Preferences.h"
#include "platform/HttpDnsHelper.h"
#include "platform/SDKUtils.h"
#include "platform/desktop/DesktopSettings.h"
#include "resources/GameStream.h"
#include "util/CommonUtil.h"
#include "util/D2.h"
#include "util/codecs/DataEncryptionAndDecryptionManager.h"

using Json = nlohmann::json;
using host::Preferences;

namespace SlgGame {

bool GameConfig::FORCE_OPEN_DEBUG = false, GameConfig::PUSH_CLOSE = false;
bool GameConfig::CLOSE_SCRIPT_JIT = true, GameConfig::CLOSE_VOICE_CHAT = false, GameConfig::OPEN_TRANSLATE = true;
bool GameConfig::OEPN_VMS = true, GameConfig::OPEN_BREVON = true, GameConfig::USE_CRASHREPORT = true;
bool GameConfig::INGAME_RESTART = true, GameConfig::HideOtherArmyPopUp3DHeadFlag = true;
std::string GameConfig::ASSETBUNDLE_ENCRYPTION_KEY, GameConfig::ASSETBUNDLE_ENCRYPTION_IV;
std::string GameConfig::ANALYTICS_APPID, GameConfig::ANALYTICS_SERVERURL, GameConfig::CRASHMONITOR_ID;
std::string GameConfig::CRASHMONITOR_URL, GameConfig::CRASHREPORT_ID, GameConfig::CODE_PUBLIC_KEY;
std::string GameConfig::APP_PLATFORM = "brevon", GameConfig::DEPLOYMENT = "testone", GameConfig::UPGRADE_PATH = "android_develop";
std::string GameConfig::VMSCONFIG = "PackageInfo.json", GameConfig::StoreUrl;
std::string GameConfig::CDNUrlRoot, GameConfig::RemoteCatalogUrl, GameConfig::ServerPatchInfoUrl, GameConfig::NoticeUrl;
bool GameConfig::IOSReviewEnvironment = false;
std::string GameConfig::IOSReviewServerIP;
int32_t GameConfig::IOSReviewServerPort = 0;
std::string GameConfig::ServerListVersion, GameConfig::CREATE_ROLE_SCENENAME;
std::string GameConfig::TABLE_DB__BANDLENAME = "table.db.bytes", GameConfig::TempURL;
std::string GameConfig::SERVER_CODEVERSION, GameConfig::CLIENT_CODEVERSION, GameConfig::CLIENT_GITVERSION;
std::string GameConfig::CLIENT_SVNVERSION;
std::vector<std::string> GameConfig::HotfixPatchLoadedList;
std::shared_ptr<ServerData::GameServerData> GameConfig::gameServerData;
std::vector<SlicesList> GameConfig::SlicesList;
ServerTypes GameConfig::ServerTypes;

namespace {

// In currVVer, -1 means not read yet; in packBaseVVer, that the settings gave none, which
// PackageBaseVVer turns into 1.
int32_t currVVer = -1, packBaseVVer = -1, serverTypeIndex = 0;
bool isAAB = true;
// Only a stop on the way: ReadSettings hands the key on and empties this again.
std::string dataKey;

// One setting: its key in the JSON and the variable that it fills. The pointer's type decides to
// what the JSON value is converted. A field that isn't fixed has to be a std::string, since
// Override writes it as one.
struct Field {
  std::string_view name;
  std::variant<std::string*, int32_t*, int64_t*, bool*> place;
  bool fixed = false;  // only by the settings of the deployment
};

// The key is the member's own name, so renaming a member renames its setting too. A second
// argument sets `fixed`; without one it stays false.
#define FIELD(name, ...) {#name, &GameConfig::name, ##__VA_ARGS__}
// Override reaches just the entries without `true`, so a new entry that it must not touch needs
// the flag. Entries in braces lead to variables outside GameConfig or to ones whose name differs
// from the key.
const Field kFields[] = {FIELD(ASSETBUNDLE_ENCRYPTION_KEY),
                         FIELD(ASSETBUNDLE_ENCRYPTION_IV),
                         FIELD(ANALYTICS_APPID),
                         FIELD(ANALYTICS_SERVERURL),
                         FIELD(CRASHMONITOR_ID),
                         FIELD(CRASHMONITOR_URL),
                         FIELD(CRASHREPORT_ID),
                         FIELD(APP_PLATFORM),
                         FIELD(DEPLOYMENT),
                         FIELD(UPGRADE_PATH),
                         FIELD(VMSCONFIG),
                         FIELD(StoreUrl),
                         FIELD(NoticeUrl),
                         FIELD(ServerListVersion),
                         FIELD(CREATE_ROLE_SCENENAME),
                         FIELD(TABLE_DB__BANDLENAME),
                         FIELD(TempURL),
                         FIELD(SERVER_CODEVERSION),
                         FIELD(CLIENT_CODEVERSION),
                         FIELD(CLIENT_GITVERSION),
                         FIELD(CLIENT_SVNVERSION),
                         FIELD(CODE_PUBLIC_KEY, true),
                         FIELD(CDNUrlRoot, true),
                         FIELD(RemoteCatalogUrl, true),
                         FIELD(ServerPatchInfoUrl, true),
                         FIELD(FORCE_OPEN_DEBUG, true),
                         FIELD(PUSH_CLOSE, true),
                         FIELD(CLOSE_SCRIPT_JIT, true),
                         FIELD(CLOSE_VOICE_CHAT, true),
                         FIELD(OPEN_TRANSLATE, true),
                         FIELD(OEPN_VMS, true),
                         FIELD(OPEN_BREVON, true),
                         FIELD(USE_CRASHREPORT, true),
                         FIELD(INGAME_RESTART, true),
                         {"PCSDK_PAGE_HOST", &DesktopSettings::PCSDK_PAGE_HOST, true},
                         {"PCSDK_UCENTER_URL", &DesktopSettings::PCSDK_UCENTER_URL, true},
                         {"WINDOW_TITLE", &DesktopSettings::WINDOW_TITLE, true},
                         {"WINDOW_CAPTION", &DesktopSettings::WINDOW_CAPTION, true},
                         {"HTTPDNS_ACCOUNT_ID", &HttpDns::HttpDnsHelper::AccountId, true},
                         {"HTTPDNS_KEY_ID", &HttpDns::HttpDnsHelper::KeyId, true},
                         {"HTTPDNS_KEY_SECRET", &HttpDns::HttpDnsHelper::KeySecret, true},
                         {"PackageBaseVVer", &packBaseVVer, true},
                         {"DATA_ENCRYPTION_KEY", &dataKey, true},
                         {"AES_KEY", &GameStream::AES_KEY, true},
                         {"AES_KEY_FACTOR", &GameStream::KeyFactor, true}};
#undef FIELD

// Compares whole names, case included, and gives null where none fits. The pointer stays good for
// the whole run, as the table is static.
const Field* Find(std::string_view name) {
  auto found = std::ranges::find(kFields, name, &Field::name);
  return found == std::end(kFields) ? nullptr : found;
}

}  // namespace

std::string ServerTypeConfig::ToString() const {
  return Format("ServerTypeConfig,type:{0},serverurls:{1},autologin:{2},net:{3}", type, serverurls, autologin, net);
}

std::string GameConfig::DOWNLOAD_PATH() { return CommonUtil::GetLocalStoragePath() + "/BundleDownload"; }
std::string GameConfig::TABLE_DB__NAME() { return CommonUtil::GetLocalStoragePath() + "/table.db"; }
std::string GameConfig::HOTFIX_PATCH_PATH() { return CommonUtil::GetLocalStoragePath() + "/Patch"; }

std::string GameConfig::GetLocalRemoteBundleMapPath() {
  // Leaves a folder that exists as it is, and throws std::filesystem::filesystem_error where it
  // can't make one.
  std::filesystem::create_directories(DOWNLOAD_PATH());
  return DOWNLOAD_PATH() + "/" + std::string(LASTREMOTE_BUNDLE_NAME);
}

// Takes the first that is known: the value in memory, the saved one, the package's. The package's
// is not saved at this point, so a fresh install has no CURRVVER preference yet.
int32_t GameConfig::CurrVVer() {
  if (currVVer == -1) currVVer = Preferences::GetInt(CURRVVER, -1);
  if (currVVer == -1) currVVer = PackageBaseVVer();
  // A newer package brings newer resources than the saved version tells of: with 8 saved and a
  // package of 9, this gives 9 and saves it.
  if (currVVer < PackageBaseVVer()) {
    currVVer = PackageBaseVVer();
    Preferences::SetInt(CURRVVER, currVVer);
  }
  return currVVer;
}

// A version below the package's doesn't last: RefreshClientVersion asks the getter, which raises
// it and saves it again. With a package of 9, setting 3 ends at 9. The refresh also drops any
// suffix that CLIENT_CODEVERSION had.
void GameConfig::CurrVVer(int32_t version) {
  currVVer = version;
  Preferences::SetInt(CURRVVER, version);
  RefreshClientVersion("");
}

int32_t GameConfig::PackageBaseVVer() { return std::max(packBaseVVer, 1); }

// The first call saves the present package's version. Later ones return what was saved, even after
// an update, until the setter is called; the difference from PackageBaseVVer shows that the
// package is new.
int32_t GameConfig::SavedPkgBaseVVer() {
  if (int32_t saved = Preferences::GetInt(PACKBASEVVER, -1); saved != -1) return saved;
  SavedPkgBaseVVer(PackageBaseVVer());
  return PackageBaseVVer();
}

void GameConfig::SavedPkgBaseVVer(int32_t version) {
  Preferences::SetInt(PACKBASEVVER, version);
  D2::LogImportant(Format("The package's resource version is {0}", version), host::LogType::Log);
}

// Without a bundle version its part is left out along with the dash, as in "1.4.2-7".
std::string GameConfig::GetFullClientVersion() {
  const std::string &application = host::Device::Current().applicationVersion, &bundle = CommonUtil::BundleVersion();
  return bundle.empty() ? Format("{0}-{1}", application, CurrVVer()) : Format("{0}-{1}-{2}", application, bundle, CurrVVer());
}

// Builds the text anew each time, so suffixes don't pile up: "t1" and then "t2" ends in "-t2"
// alone.
void GameConfig::RefreshClientVersion(std::string_view suffix) {
  CLIENT_CODEVERSION = GetFullClientVersion();
  if (!suffix.empty()) CLIENT_CODEVERSION += "-" + std::string(suffix);
}

bool GameConfig::IsAAB() { return isAAB; }

// An empty text turns the flag off but leaves the list as it was.
void GameConfig::ParseSlicesConfig(std::string_view json) {
  if (json.empty()) {
    isAAB = false;
    return;
  }
  // The packs are gathered here first, so that a text that throws halfway leaves the old list
  // whole.
  SlicesListGroup group;
  // A missing list counts as empty, and what a pack lacks becomes an empty text or list. A value
  // of the wrong type throws.
  for (const Json& pack : Json::parse(json).value("asset_pack_info", Json::array()))
    group.asset_pack_info.push_back({pack.value("asset_pack_name", ""), pack.value("asset_pack_type", ""),
                                     pack.value("asset_pack_file_detail", std::vector<std::string>())});
  SlicesList = std::move(group.asset_pack_info);
}

// Walks through the text block by block and skips what lies between them. A block without a title
// or an address is passed over, and one that is never closed ends the search.
void GameConfig::InitGlobal(std::string_view gurlStr) {
  if (gurlStr.empty()) return D2::LogImportant("InitGlobal Exception gurlStr is IsNullOrEmpty", host::LogType::Log);
  // Takes what stands before the next `end`, and moves behind that; none where there is no such end.
  auto until = [](std::string_view& text, std::string_view end) -> std::optional<std::string_view> {
    size_t at = text.find(end);
    if (at == text.npos) return {};
    std::string_view before = text.substr(0, at);
    text.remove_prefix(at + end.size());
    return before;
  };
  bool any = false;
  while (until(gurlStr, "{!")) {
    auto block = until(gurlStr, "!}");
    if (!block) break;
    // The old servers go only when the first whole block is found, so a text without any keeps
    // them and the choice among them.
    if (!any) ServerTypes = {};
    any = true;
    // The search stays inside the block, so a title missing here can't be taken from the next one.
    // Spaces before `title` do no harm.
    if (!until(*block, "title=\"")) continue;
    // The order matters, as each search moves the text on: from A",url="u1;u2" the first takes A
    // and leaves u1;u2", from which the second takes u1;u2.
    auto title = until(*block, "\",url=\""), urls = until(*block, "\"");
    if (title && urls) ServerTypes.configs.push_back({std::string(*title), std::string(*urls), false, 1});
  }
  // The saved index may come from a longer list; SetServerType then falls back to the first
  // server.
  if (any) SetServerType(Preferences::GetInt(SEVERTYPE_PREF, 0));
}

// An index outside the list becomes 0, and that is saved as well, so the wrong one doesn't come
// back at the next start.
void GameConfig::SetServerType(int32_t index) {
  serverTypeIndex = index >= 0 && size_t(index) < ServerTypes.configs.size() ? index : 0;
  Preferences::SetInt(SEVERTYPE_PREF, serverTypeIndex);
}

// The pointer leads into ServerTypes and is good only until that list changes, as InitGlobal does.
const ServerTypeConfig* GameConfig::GetServerType() {
  const auto& configs = ServerTypes.configs;
  if (configs.empty()) return nullptr;
  // Checked again, since ServerTypes is public and may have become shorter after the index was
  // set.
  return &configs[size_t(serverTypeIndex) < configs.size() ? size_t(serverTypeIndex) : 0];
}

// An empty piece counts as an address too: "a/;b/;" with "x" gives "a/x", "b/x" and "x".
std::vector<std::string> GameConfig::UrlToArray(std::string_view list, std::string_view suffix) {
  std::vector<std::string> urls;
  for (std::string_view base : host::Split(list, {&UrlSplitSymbol, 1})) urls.push_back(std::string(base) + std::string(suffix));
  return urls;
}

bool GameConfig::GetNoticeUrl(std::string_view langName, std::vector<std::string>& titleUrls, std::vector<std::string>& infoUrls) {
  auto& sdk = ZarnThird::SDKUtils::Inst();
  // Emptied before the service is asked for, so that after a false no old addresses are left in
  // them.
  titleUrls.clear();
  infoUrls.clear();
  std::string service = sdk.SDKGetServiceId();
  if (service.empty()) return false;
  // The folder has the first eight characters of the service's id, or all of a shorter one.
  std::string folder = service.substr(0, 8) + "/" + sdk.SDKGetLocaleId();
  titleUrls = UrlToArray(NoticeUrl, Format("{0}/gonggaotab_android_{1}.xml", folder, langName));
  infoUrls = UrlToArray(NoticeUrl, Format("{0}/gonggao_android_{1}.xml", folder, langName));
  return true;
}

// Nothing is written before the whole text is parsed. After that each setting stands alone: one
// that fails keeps its old value, and the others are still taken.
void GameConfig::ReadSettings(std::string_view json, std::string_view file) {
  Json settings;
  int64_t line = 1;
  try {
    settings = Json::parse(json);
  } catch (const Json::parse_error& error) {  // its words may hold a key
    line += std::ranges::count(json.substr(0, error.byte - 1), '\n');
  }
  if (!settings.is_object())
    return host::Console::Write(host::LogType::Error,
                                Format("{0} can't be read: from line {1} on it is no JSON object", file, line));
  for (auto& [name, value] : settings.items()) {
    const Field* field = Find(name);
    try {
      if (!field) throw std::invalid_argument("there is no such setting");
      // Converts to the type of the variable. The conversion throws before the assignment, so a
      // text given for a switch leaves the switch alone.
      std::visit([&, &value = value](auto* place) { *place = value.template get<std::remove_pointer_t<decltype(place)>>(); },
                 field->place);
    } catch (const std::exception& e) {
      host::Console::Write(host::LogType::Error, "Setting " + name + ": " + e.what());
    }
  }
  // Handed on once and emptied, so a later call without this key doesn't set it again.
  if (!dataKey.empty()) DataEncryptionAndDecryptionManager::Inst().KeyValue(std::exchange(dataKey, {}));
}

bool GameConfig::Override(std::string_view name, std::string_view value) {
  const Field* field = Find(name);
  // This check must come first: std::get below throws for a field that is no text, and those are
  // all fixed.
  if (!field || field->fixed) return false;
  *std::get<std::string*>(field->place) = value;
  return true;
}

}  // namespace SlgGame
