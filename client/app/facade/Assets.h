#pragma once
#include <string>

#include "engine/core/STTask.h"
#include "host/base/Action.h"

namespace host {
class Object;
}

namespace SlgGame::Facade {

// The game's assets by name. Empty until the game is initialised.
struct Assets {
  // The caller keeps what it gets until it gives the name back.
  static Func<host::Object*, const std::string&> GetAssetSync;
  static Action<const std::string&> ReleaseAsset;
  static Func<STTask<>, const std::string&, bool> LoadScene;  // additive or not
};

}  // namespace SlgGame::Facade
