#pragma once
#include <string>
#include <unordered_set>

#include "host/base/Action.h"

namespace VlkGame::Facade {

// Where the engine, the game and its hot-updated half meet without knowing each other.
struct Common {
  struct External {
    // Runs once, at the start of the application's next update. What is added while it runs waits for one frame more.
    static Action<> NextFrameExecute;
    // The same for what runs once, however often it is asked for meanwhile.
    static void NextFrameOnce(const Func<void>& action);
    // Takes one back that waits, also while those of its frame run.
    static void Withdraw(const Func<void>& action);
    static void RunNextFrame();  // for the application

    // Assets known to be on the device with all they need.
    static std::unordered_set<std::string> downloadOkCacheDict;
    static bool AssetExist(const std::string& resName);
  };
};

}  // namespace VlkGame::Facade
