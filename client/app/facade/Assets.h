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
  static Func<host::Object*, const std::string&> GetAssetSync;
  static Func<STTask<>, const std::string&, bool> LoadScene;  // additive or not
};

}  // namespace SlgGame::Facade
