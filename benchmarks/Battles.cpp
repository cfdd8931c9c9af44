// What the rounds of battles cost.
#include "battle/frames/BattlesRig.h"
#include "benchmarks/Bench.h"
#include "host/base/Format.h"

using namespace SlgGame;

namespace {

// Battles in which every unit strikes and is struck each round.
struct War : BattlesRig {
  // Gives the median seconds of one round over all the battles, with that many units on each side.
  double Seconds(int battleCount, int units, bool wholeFrame) {
    battles.SetBigMapBattleWatchID(0, 0);
    std::vector<Frame> frames;
    for (int battle = 0; battle < battleCount; ++battle) {
      // The reference is good only until the next emplace_back, which may move the vector's
      // elements.
      const Frame& frame = frames.emplace_back(Round(1, units, kBattle + battle));
      for (size_t i = 0; i < size_t(units); ++i) {
        Cast(Attacker(frame, i), {kPlain});
        Hurt(Attacker(frame, i), {501});
        Cast(Defender(frame, i), {kPlain}, 1);
        Hurt(Defender(frame, i), {1});
      }
    }
    auto round = [&] {
      for (const Frame& frame : frames) battles.SynArmyInfo(*frame);
      BattleUIMod::Inst().HideAllUI();
      ::ECS::Zarn::CommandCenter::Inst().Clear();
      if (wholeFrame) Frames(1, 0.001f);
    };
    // Twenty rounds go by untimed, so that first-time work stays out of the figure.
    for (int warm = 0; warm < 20; ++warm) {
      round();
      Settle();
    }
    bench::Ratio timed;
    timed.Ours(round);
    // Measuring starts only once both sides are set, so an empty one is given; its time is not
    // used.
    timed.Theirs([] {});
    return timed.oursSeconds;
  }
};

}  // namespace

FACT("battles: a round of 2 x 100 units / of 2 x 10") {
  War war;
  // Ten times the units: a cost that grew in step with them would read about 10.
  const double small = war.Seconds(1, 10, false);
  return Format("{0:F2} (aim 12)", war.Seconds(1, 100, false) / small);
}

FACT("battles: a frame of the map with a round of 20 battles / of 2") {
  War war;
  const double small = war.Seconds(2, 6, true);
  return Format("{0:F2} (aim 11)", war.Seconds(20, 6, true) / small);
}
