#pragma once
// What things on the map are called.
#include <string>

namespace SlgGame {
class ObjectDataBase;
}

namespace SlgGame::Hotfix {

struct Names {
  static std::string OnPlate(ObjectDataBase& object);  // none for what the client doesn't name
  static std::string InNews(ObjectDataBase* object);   // within a sentence; none is open land
};

}  // namespace SlgGame::Hotfix
