#pragma once
#include <map>
#include <mutex>
#include <string>

namespace SlgGame {

// What a crash report tells of the device and of the game at that moment. Any thread.
class CrashExtraData {
 public:
  using Map = std::map<std::string, std::string>;

  CrashExtraData();

  Map ExtraData();
  Map ExtraDataNoRefresh();
  // What belongs to the main thread keeps its last value when another one refreshes.
  void RefreshExtraData();
  std::string GetCrashString();  // JSON

 private:
  std::mutex lock_;
  Map _extraData;
};

}  // namespace SlgGame
