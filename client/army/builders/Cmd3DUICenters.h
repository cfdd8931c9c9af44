#pragma once
// The builders of commands for widgets that follow entities. Without a `uiBase` the commands keep their defaults.
#include "army/commands/LookCommands.h"

namespace SlgGame {

class GameSceneUIBase;

struct Cmd3DUICreateCenter {
  static ECS::Zarn::Cmd3DUICreate* Create3DUICmd(int64_t id, host::Transform* trans, int32_t tid, GameSceneUIBase* uiBase);
};

struct Cmd3DUIUpdateCenter {
  static ECS::Zarn::Cmd3DUIUpdate* Update3DUICmd(int64_t id, int32_t tid, GameSceneUIBase* uiBase);
};

struct Cmd3DUIDestroyCenter {
  static ECS::Zarn::Cmd3DUIDestroy* Destroy3DUICmd(int64_t id, host::Transform* trans);
};

}  // namespace SlgGame
