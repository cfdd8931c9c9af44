#pragma once

namespace SlgGame {

// Why modules drop their game data.
struct ClearMode {
  static constexpr int ForReconnect = 1, ForLogin = 2, CrossServer = 3;
};

}  // namespace SlgGame
