#include "army/commands/ArmyCommandQueue.h"

#include "army/commands/CommandCenter.h"
#include "army/commands/LifeCommands.h"
#include "army/data/BattleData.h"
#include "army/managers/ArmyManager.h"
#include "army/queries/ArmyEntities.h"
#include "army/queries/ArmyHelper.h"
#include "engine/core/D.h"
#include "host/base/Log.h"
#include "host/base/Type.h"

namespace ECS::Zarn {
namespace {

// At least the least rate, and more the longer the queue is.
int32_t Budget(int32_t pending) {
  const BattleData* data = BattleData::Data;
  if (!data) return 1;
  return std::min(pending, std::max({1, data->MaxArmyCommandPreFrame, pending / std::max(1, data->MaxArmyCommandBlockFrameCount)}));
}

// From a handler.
void LogFailure(const ICommand& cmd) {
  VlkGame::D::Error("[CommandCenter.Update] {0} failed: {1}\n{2}", host::ShortName(typeid(cmd)), host::ExceptionText(),
                    cmd.ToDebug());
}

}  // namespace

void ArmyCommandBase::Execute() { throw std::logic_error("ArmyCommandBase.Execute: not implemented"); }

void ArmyCommandQueue::Execute() {
  auto pending = int32_t(mCommandQueue.size() - first_);
  ExecutedCommandCount = pending > 0 ? Budget(pending) : 0;
  BlockedCommandCount = pending - ExecutedCommandCount;
  waitingDestroys_.clear();

  size_t end = first_ + size_t(ExecutedCommandCount);
  for (size_t at = first_, clearings = clearings_; at < end; ++at) {
    Entity army = ArmyManager::Inst().FindEntity(mCommandQueue[at]->ObjectID);
    if (MustWait(*mCommandQueue[at], army)) continue;
    // Out of the list first: a hook may post commands, or clear the queue.
    ArmyCommandBase* cmd = mCommandQueue[at].release();
    try {
      RunOrDrop(*cmd, army);
    } catch (...) {
      LogFailure(*cmd);
    }
    CommandCenter::ReleaseCommand(cmd);
    if (clearings != clearings_) return;
  }
  CloseGaps(end);
}

bool ArmyCommandQueue::MustWait(const ArmyCommandBase& cmd, Entity army) {
  // Were it to overtake the destroy, an army that should be shown would vanish.
  if (cmd.IsCreation())
    return std::ranges::find(waitingDestroys_, cmd.ObjectID) != waitingDestroys_.end() && dynamic_cast<const CmdArmyCreate*>(&cmd);
  if (!MainEntities().HasComponent<CCreateArmyUnits>(army)) return false;
  if (dynamic_cast<const CmdArmyDestroy*>(&cmd)) waitingDestroys_.push_back(cmd.ObjectID);
  return true;
}

void ArmyCommandQueue::RunOrDrop(ArmyCommandBase& cmd, Entity army) {
  if (army || cmd.IsCreation()) {
    LogCommand("run", cmd, army);
    ArmyHelper::GetArmyUnits(army, units_);
    cmd.Execute(army, units_);
  } else {
    LogCommand("drop", cmd, army);
    if (auto* destroy = dynamic_cast<CmdArmyDestroy*>(&cmd)) destroy->TellHotUpdateHalf();
  }
}

// Those that wait move up to the rest. The empty front is cut off only once it is the greater half, so that a long queue
// isn't shifted in every frame.
void ArmyCommandQueue::CloseGaps(size_t end) {
  size_t kept = end;
  for (size_t at = end; at-- > first_;)
    if (mCommandQueue[at]) std::swap(mCommandQueue[--kept], mCommandQueue[at]);
  first_ = kept;
  if (first_ * 2 < mCommandQueue.size()) return;
  mCommandQueue.erase(mCommandQueue.begin(), mCommandQueue.begin() + std::ptrdiff_t(std::exchange(first_, 0)));
}

void ArmyCommandQueue::Clear() {
  mCommandQueue.clear();
  first_ = 0;
  ++clearings_;
  ExecutedCommandCount = BlockedCommandCount = 0;
}

void ArmyCommandQueue::SwapIds(int64_t id0, int64_t id1) {
  for (auto& cmd : mCommandQueue) {
    if (!cmd) continue;
    if (cmd->ObjectID == id0) cmd->ObjectID = id1;
    else if (cmd->ObjectID == id1) cmd->ObjectID = id0;
  }
}

void CommandQueue::Execute() {
  while (next_ < mCommandQueue.size()) {
    ICommand* cmd = mCommandQueue[next_++].release();
    LogCommand("run", *cmd);
    try {
      cmd->Execute();
    } catch (...) {
      LogFailure(*cmd);
    }
    CommandCenter::ReleaseCommand(cmd);
  }
  Clear();
}

}  // namespace ECS::Zarn
