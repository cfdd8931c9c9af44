#pragma once
#include <string>

namespace SlgGame {

// What a number of a hero battle shows. It is handed on as a BattleUIParam*.
struct BattleUIParam {
  std::string Value;
  int DamageIndex = 0;  // the hit's place in its burst; negative for none
  std::string Icon;

  void Clear() {
    Value.clear();
    Icon.clear();
    DamageIndex = 0;
  }
};

}  // namespace SlgGame
