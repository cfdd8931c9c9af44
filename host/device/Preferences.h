#pragma once
// Small settings that outlive the game: a whole number, a float or a text a key. A value of another kind reads as the
// default. Main thread only. Written to the persistent data folder by Save, and when the game quits or goes to the
// background; while it plays, SaveNowAndThen keeps a crash from taking more than the last seconds.
#include <cstdint>
#include <string>
#include <string_view>

namespace host {

class Preferences {
 public:
  static int32_t GetInt(std::string_view key, int32_t none = 0);
  static void SetInt(std::string_view key, int32_t value);
  static float GetFloat(std::string_view key, float none = 0);
  static void SetFloat(std::string_view key, float value);
  static std::string GetString(std::string_view key, std::string_view none = {});
  static void SetString(std::string_view key, std::string_view value);

  static bool HasKey(std::string_view key);
  static void DeleteKey(std::string_view key);
  static void DeleteAll();
  static void Save();            // waits for the disk
  static void SaveNowAndThen();  // each frame; writes behind the game's back, where anything changed
  static void SaveSoon();        // the same, without a pause after the last time

  // Forgets what is in memory; the next call reads the file again. For tests that play a new start.
  static void Reload();
};

}  // namespace host
