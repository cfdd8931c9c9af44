#pragma once
#include <cstdint>
#include <map>
#include <string>
#include <vector>

namespace ZarnThird {

// For whom this device gets push messages, and about what. Without a push service here, _accDic and _tagList hold what
// one would be told. Main thread only.
class PushUtils {
 public:
  static constexpr const char *TAG_CONCAT = "_", *XG_LAST_REGISTER_ID = "XG_LAST_REGISTER_ID";

  static void Init();
  static void Dispose();

  static void LoginAccount(int64_t account);
  static void AppendTag(const std::string& tag, const std::string& value);
  static void DeleteTag(const std::string& tag);
  static void Clear();  // nobody plays here any more

  // 0 for none; outlives the game.
  static int64_t LastRegisterId();
  static void LastRegisterId(int64_t id);

  static std::map<int, std::string> _accDic;
  static std::vector<std::string> _tagList;  // "tag_value"

  static void RegisterPush();
  static void CancelAllNotification();
  static void ClearPushService();
  static std::string GetToken() { return ""; }  // only a push service has one
  static void OnApplicationPause() { RegisterPush(); }
  static void OnApplicationResume() {
    CancelAllNotification();
    ClearPushService();
  }
};

}  // namespace ZarnThird
