#pragma once
#include <span>
#include <string>

#include "worldmap/objects/model/IMapObjDataComponent.h"

namespace SlgGame {

namespace Message {
class SCDoAction;
}

struct ActionTalkingData {
  std::string LangKey;
  float EndTime = 0;  // in seconds of real time
  // The text's key and how many seconds it stays. False, with an error in the log, for anything else.
  bool LoadData(std::span<const std::string_view> paramList);
};

// What the server has told an object to do. Its bits are those of SCDoActionBitFlag, and belong in a mask of their own.
class MapObjSCDoActionComponent : public IMapObjDataComponent {
 public:
  using IMapObjDataComponent::IMapObjDataComponent;

  ActionTalkingData TalkingData;
  std::string SkillId, EmojiId, StoryId;

  void LoadData(const Message::SCDoAction& action);
  void Clear() override {
    TalkingData = {};
    SkillId.clear();
    EmojiId.clear();
    StoryId.clear();
    _dirty = 0;
  }
};

}  // namespace SlgGame
