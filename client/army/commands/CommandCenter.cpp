/*
 * Sorts commands by their dynamic type: pooled ones return to ReferencePool and others are
 * deleted, while army commands queue apart from the rest.
 */
#include "army/commands/CommandCenter.h"

namespace ECS::Zarn {

CommandCenter& CommandCenter::Inst() { return Singletion::Inst(); }

void CommandCenter::ReleaseCommand(ICommand* cmd) {
  if (auto* pooled = dynamic_cast<IReference*>(cmd)) ReferencePool::Release(pooled);
  else delete cmd;
}

void CommandCenter::Post(ICommand* cmd) {
  if (auto* forArmy = dynamic_cast<ArmyCommandBase*>(cmd)) mArmyCommandQueue.Receive(forArmy);
  else if (cmd) mCommandQueue.Receive(cmd);
}

}  // namespace ECS::Zarn
