#pragma once
#include <map>

#include "worldmap/objects/heads/GameSceneUIBase.h"

namespace SlgGame {
class ObjectDataBase;
}

namespace SlgGame::Hotfix {

// The widgets that this half shows over one object: a card over what is selected, a tag with a bar over what moves or
// fights, and a pin for all else.
class OwnHeads {
 public:
  void Show(EHeadUIType type, host::GameObject* follow, ObjectDataBase* object);
  void Hide(EHeadUIType type);
  void Refresh(uint64_t dirty);
  void Free();

 private:
  std::map<EHeadUIType, std::shared_ptr<GameSceneUIBase>> heads_;
};

}  // namespace SlgGame::Hotfix
