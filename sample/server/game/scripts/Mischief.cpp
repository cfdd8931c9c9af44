// Between two cues every message may go wrong (see ../../Mischief.h), and the server has much more to say than usual: of things
// where the player looks, of battles there, and in messages that it never sends otherwise.
#include "sample/server/Mischief.h"

#include "game/alliance.pb.h"
#include "game/battle.pb.h"
#include "game/features.pb.h"
#include "game/march_commands.pb.h"
#include "sample/server/game/Resolver.h"
#include "sample/server/game/Script.h"

namespace sample {
namespace {

Place Near(Mischief& mischief, Place centre) {
  return centre + Place{double(mischief.Below(25)) - 12, double(mischief.Below(17)) - 8};
}

using Kinds = std::map<Kind, std::vector<const Thing*>>;

// The kinds are equally likely, however few there are of one.
const Thing& AnyThing(Mischief& mischief, const Kinds& kinds) { return *mischief.AnyOf(mischief.AnyOf(kinds).second); }

// Few, so that messages meet.
int64_t DoubleOf(Mischief& mischief, const Thing& thing) {
  return int64_t(thing.kind) * 100'000 + 99'990 + int64_t(mischief.Below(5));
}

// A thing of the world, or its double, has come where the player looks. It may be his, and it may walk.
void TellOfThing(World& world, Viewer& viewer, const Kinds& kinds) {
  static int32_t version = 1000;
  Mischief& mischief = *world.mischief;
  Thing thing = mischief.OneIn(30) ? *world.Find(PlayerId) : AnyThing(mischief, kinds);
  if (thing.kind != Kind::City && thing.id != PlayerId && !mischief.OneIn(4)) thing.id = DoubleOf(mischief, thing);
  thing.version = ++version;
  thing.place = Near(mischief, viewer.view.center);
  if (!thing.walk.points.empty())
    thing.walk = {{thing.place, Near(mischief, thing.place), Near(mischief, thing.place)}, world.Now(), 4};
  if (thing.kind == Kind::March) {
    auto& march = *thing.record.mutable_hmarch();
    march.set_objid(thing.id);
    if (int type = int(mischief.Below(HMarchType_ARRAYSIZE)); HMarchType_IsValid(type)) march.set_marchtype(HMarchType(type));
    march.set_marchstate(HMarchState(HMarchState_MIN + mischief.Below(HMarchState_MAX)));
    if (mischief.OneIn(2)) march.set_targetobjid(DoubleOf(mischief, AnyThing(mischief, kinds)));
    if (mischief.OneIn(3)) march.set_playerid(PlayerId);
  }
  SCMapObjChanged change;
  thing.Describe(world.Now(), change.mutable_mapobj());
  change.set_changetype(mischief.AnyOf(std::array{eSMOCT_Add, eSMOCT_Add, eSMOCT_Add, eSMOCT_Update, eSMOCT_Update, eSMOCT_Del}));
  change.set_reason(SyncMapObjReasonType(mischief.Below(SyncMapObjReasonType_ARRAYSIZE)));
  if (!thing.IsOwnMarch() || mischief.OneIn(2)) return viewer.Send(change);
  SCHMarchCreateOrUpdate own;
  *own.mutable_march() = change.mapobj();
  viewer.Send(own);
}

// On each field one battle after the other.
void TellOfRound(World& world, Viewer& viewer, const Kinds& kinds, int field) {
  static std::map<int, std::pair<HBattleReport, int>> fields;
  auto& [report, round] = fields[field];
  Mischief& mischief = *world.mischief;
  if (round == report.frames_size()) {
    const int64_t march = DoubleOf(mischief, AnyThing(mischief, kinds)), castle = DoubleOf(mischief, AnyThing(mischief, kinds));
    round = 0;
    report = Resolve({.id = 9'099'990 + field,
                      .centre = Near(mischief, viewer.view.center),
                      .attacker = {PlayerId + field, march, 0, "Rowan"},
                      .defender = {castle, castle, 0, "Nobody"},
                      .seed = unsigned(mischief.Below(100))});
    if (mischief.OneIn(4)) mischief.Learn(report);
  }
  SCHRoundFrameMsg message;
  *message.mutable_batframe() = report.frames(round++);
  message.set_serverid(ServerId);
  viewer.Send(message);
}

void TellAnything(Mischief& mischief, Viewer& viewer, size_t pace) {
  // A replay takes the player away from the map, and with a wrong clock no march walks.
  const auto message = mischief.MakeUp();
  const bool rare = message->GetTypeName().ends_with("BattleFinish") || message->GetTypeName().ends_with("Pong");
  if (!rare || mischief.OneIn(20 * pace)) viewer.Send(*message);
}

// At a slow pace things live long enough to go through their states.
void Babble(World& world, size_t pace) {
  if (!world.mischief) return;
  Kinds kinds;
  for (auto& [id, thing] : world.Things()) kinds[thing.kind].push_back(&thing);
  for (auto& viewer : world.Viewers())
    for (size_t turn = 0; turn < pace; ++turn) {
      for (int i = 0; i < 8; ++i) {
        TellOfThing(world, *viewer, kinds);
        TellAnything(*world.mischief, *viewer, pace);
      }
      TellOfRound(world, *viewer, kinds, int(turn % 2));
    }
  world.After(0.1, [&world, pace] { Babble(world, pace); });
}

}  // namespace

CUE("mischief.begin") {
  static size_t bouts = 0;
  const char* seed = std::getenv("MISCHIEF_SEED");
  static Mischief mischief(seed ? unsigned(std::atoi(seed)) : 1,
                           {SCMapObjChanged::descriptor(), SCHRoundFrameMsg::descriptor(), SCBattleResult::descriptor(),
                            SCHMarchRemove::descriptor(), SCRetAlncCastleList::descriptor(), SCMapMarker::descriptor()});
  if (!std::exchange(world.mischief, &mischief)) Babble(world, 1 + 4 * (bouts++ % 3));
}
CUE("mischief.end") { world.mischief = nullptr; }
CUE("mischief.stories") { world.TellStories(); }

}  // namespace sample
