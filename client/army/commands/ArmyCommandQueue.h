#pragma once
// Runs a share of its commands each frame, those of one army in their order. A command waits while its army's units are
// being built, and is dropped where there is no such army. One that throws is logged, and the others go on.
#include <vector>

#include "army/commands/ArmyCommandBase.h"

namespace ECS::Zarn {

class ArmyCommandQueue {
 public:
  void Receive(ArmyCommandBase* cmd) { mCommandQueue.emplace_back(cmd); }
  void Execute();
  void Clear();
  // The waiting commands follow their armies.
  void SwapIds(int64_t id0, int64_t id1);
  std::span<const std::unique_ptr<ArmyCommandBase>> Waiting() const { return std::span(mCommandQueue).subspan(first_); }
  // A place for a breakpoint.
  void LogCommand(std::string_view description, const ArmyCommandBase& cmd, Entity army) const {}

  // Of those that were there when it last ran: how many were within the budget, and how many beyond.
  int32_t ExecutedCommandCount = 0, BlockedCommandCount = 0;

 private:
  bool MustWait(const ArmyCommandBase& cmd, Entity army);
  void RunOrDrop(ArmyCommandBase& cmd, Entity army);
  void CloseGaps(size_t end);

  std::vector<std::unique_ptr<ArmyCommandBase>> mCommandQueue;
  size_t first_ = 0;  // the slots before it are empty
  uint32_t clearings_ = 0;
  std::vector<int64_t> waitingDestroys_;
  std::vector<Entity> units_;
};

// Runs all its commands, also those that are posted meanwhile.
class CommandQueue {
 public:
  void Receive(ICommand* cmd) { mCommandQueue.emplace_back(cmd); }
  void Execute();
  void Clear() {
    mCommandQueue.clear();
    next_ = 0;
  }
  void LogCommand(std::string_view description, const ICommand& cmd) const {}

 private:
  std::vector<std::unique_ptr<ICommand>> mCommandQueue;
  size_t next_ = 0;
};

}  // namespace ECS::Zarn
