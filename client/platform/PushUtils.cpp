/*
 * Keeps the account id and tags that push messages are meant for. LoginAccount, AppendTag and
 * DeleteTag only change the stored state; RegisterPush turns it into _accDic and _tagList when the
 * game pauses or on Dispose. The id also goes to the preferences, the tags live in memory only.
 */
#include "platform/PushUtils.h"

#include <tsl/ordered_map.h>

#include "facade/Game.h"
#include "host/base/Format.h"
#include "host/base/Text.h"
#include "host/device/Preferences.h"
#include "host/objects/GameObject.h"
#include "host/objects/Scene.h"
#include "util/D2.h"

namespace ZarnThird {

using SlgGame::Facade::Game;

namespace {

// Keeps the order of insertion, which becomes the order of _tagList; a tag set again keeps its
// place.
tsl::ordered_map<std::string, std::string> _tagDic;
int64_t _lastRegisterId = 0;

void Log(const std::string& text) { SlgGame::D2::LogImportant("[PushUtils] " + text, host::LogType::Log); }

}  // namespace

std::map<int, std::string> PushUtils::_accDic;
std::vector<std::string> PushUtils::_tagList;

void PushUtils::Init() {
  host::Scene::DontDestroyOnLoad(host::GameObject::Create("PushAPIManager"));  // a push service addresses it by name
  Game::OnApplicationPause += &OnApplicationPause;
  Game::OnApplicationResume += &OnApplicationResume;
  CancelAllNotification();
}

void PushUtils::Dispose() {
  Game::OnApplicationPause -= &OnApplicationPause;
  Game::OnApplicationResume -= &OnApplicationResume;
  // Records the last state, since no pause will do it any more.
  RegisterPush();
}

int64_t PushUtils::LastRegisterId() {
  // Zero means both "not read yet" and "none". Missing or unreadable text also counts as 0.
  if (_lastRegisterId == 0)
    _lastRegisterId = host::ParseNumber<int64_t>(host::Preferences::GetString(XG_LAST_REGISTER_ID)).value_or(0);
  return _lastRegisterId;
}
void PushUtils::LastRegisterId(int64_t id) {
  _lastRegisterId = id;
  host::Preferences::SetString(XG_LAST_REGISTER_ID, std::to_string(id));
}

void PushUtils::RegisterPush() {
  const int64_t id = LastRegisterId();
  Log(Format("RegisterPush : {0}, token : {1}", id, GetToken()));
  if (id == 0) return;
  // Id 42 with the tag lang set to de gives {0: "42"} and "lang_de".
  _accDic = {{0, std::to_string(id)}};
  _tagList.clear();
  for (auto& [tag, value] : _tagDic) {
    _tagList.push_back(tag + TAG_CONCAT + value);
    Log("RegisterPush tag : " + _tagList.back());
  }
}

void PushUtils::CancelAllNotification() { Log("CancelAllNotification"); }
void PushUtils::ClearPushService() { Log("ClearPushService"); }

void PushUtils::LoginAccount(int64_t account) {
  LastRegisterId(account);
  // Tags belong to one account, so append them after the login, not before.
  _tagDic.clear();
}
void PushUtils::AppendTag(const std::string& tag, const std::string& value) {
  Log("AppendTag : " + tag + TAG_CONCAT + value);
  _tagDic[tag] = value;
}
void PushUtils::DeleteTag(const std::string& tag) {
  Log("DeleteTag : " + tag);
  _tagDic.erase(tag);
}
void PushUtils::Clear() {
  Log("Clear");
  ClearPushService();
  _tagDic.clear();
  LastRegisterId(0);
}

}  // namespace ZarnThird
