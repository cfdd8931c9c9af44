/*
 * Measures how the army command queue copes with length: ten times the commands should cost about
 * ten times as much. Armies sets up the limits and a hundred armies, and Drain posts commands and
 * updates until none is left.
 */
#include "Bench.h"
#include "EntityWorld.h"
#include "army/commands/CommandCenter.h"
#include "army/commands/LifeCommands.h"
#include "army/commands/MoveCommands.h"
#include "army/data/BattleData.h"

namespace {

using namespace ECS::Zarn;

// A hundred armies, and a queue that runs ten commands a frame however long it is.
struct Armies : bench::EntityWorld {
  Armies() {
    data->MaxArmyCommandPreFrame = 10;
    data->MaxArmyCommandBlockFrameCount = 1'000'000;
    BattleData::SetData(data);
    Drain<CmdArmyCreate>(100);
  }
  ~Armies() {
    BattleData::SetData(nullptr);
    host::DestroyNow(data);
  }

  template <class Cmd>
  static void Drain(int count) {
    CommandCenter& center = CommandCenter::Inst();
    // Ids cycle through 1 to 100, the same ones that the constructor's create commands used.
    for (int i = 0; i < count; ++i) center.Post(CommandCenter::GetCommand<Cmd>(i % 100 + 1));
    // At ten commands a frame, 1,000 take at least a hundred updates.
    do center.Update();
    while (center.BlockedCommandCount() > 0);
  }

  BattleData* data = new BattleData;
};

}  // namespace

RATIO("drain 10,000 army commands / 1,000", 12) {
  Armies armies;
  bench.Ours([&] { armies.Drain<CmdArmySetPos>(10'000); });
  bench.Theirs([&] { armies.Drain<CmdArmySetPos>(1'000); });
}

FACT("post and run 1,000 army commands, heap allocations") {
  Armies armies;
  armies.Drain<CmdArmySetPos>(1'000);
  return std::to_string(bench::AllocationsOf([&] { armies.Drain<CmdArmySetPos>(1'000); }));
}
