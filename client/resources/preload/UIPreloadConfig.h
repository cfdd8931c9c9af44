#pragma once
#include <string>
#include <vector>

#include "host/objects/DataAsset.h"

namespace SlgGame {

// Screens that should be there before the player opens them.
class UIPreloadConfig : public host::DataAsset {
  DESCRIBE_AS("SlgGame.UIPreloadConfig", UIPreloadConfig, DataAsset)

 public:
  struct UIGroup {
    std::string uiPrefabName;
    std::vector<std::string> logics, sprites;  // for the game's scripts
    void Fields(host::FieldList& f) {
      f("uiPrefabName", uiPrefabName);
      f("logics", logics);
      f("sprites", sprites);
    }
  };
  std::vector<UIGroup> UIPreloadResMap;
  void Fields(host::FieldList& f) override { f("UIPreloadResMap", UIPreloadResMap); }
};

}  // namespace SlgGame
