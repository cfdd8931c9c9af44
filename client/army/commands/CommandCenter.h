#pragma once
// The mailbox between the map's logic and the entities. Main thread only.
//
//   auto* cmd = CommandCenter::GetCommand<CmdArmyColor>(id);
//   cmd->color = red;
//   CommandCenter::Inst().Post(cmd);
#include "army/commands/ArmyCommandQueue.h"
#include "util/Singletion.h"

namespace ECS::Zarn {

class CommandCenter : public Singletion<CommandCenter> {
 public:
  static CommandCenter& Inst();

  // Post it, or release it.
  template <class T>
  static T* GetCommand() {
    return ReferencePool::Acquire<T>();
  }
  template <std::derived_from<ArmyCommandBase> T>
  static T* GetCommand(int64_t objectID) {
    T* cmd = GetCommand<T>();
    cmd->ObjectID = objectID;
    return cmd;
  }
  static void ReleaseCommand(ArmyCommandBase* cmd) { ReferencePool::Release(cmd); }
  static void ReleaseCommand(ICommand* cmd);

  // None is ignored.
  void Post(ICommand* cmd);
  void Update() {
    mArmyCommandQueue.Execute();
    mCommandQueue.Execute();
  }
  void SwapArmyIds(int64_t id0, int64_t id1) { mArmyCommandQueue.SwapIds(id0, id1); }
  void Clear() {
    mArmyCommandQueue.Clear();
    mCommandQueue.Clear();
  }

  auto WaitingCommands() const { return mArmyCommandQueue.Waiting(); }
  int32_t ExecutedCommandCount() const { return mArmyCommandQueue.ExecutedCommandCount; }
  int32_t BlockedCommandCount() const { return mArmyCommandQueue.BlockedCommandCount; }

 private:
  ArmyCommandQueue mArmyCommandQueue;
  CommandQueue mCommandQueue;
};

}  // namespace ECS::Zarn
