/*
 * Takes marches from setting out to coming home. March finds the way, fills the record and adds a
 * walk whose end calls the order's own arrived or else Arrive, which chooses by the target between
 * gathering, a staged fight, a battle and the way back; GoHome turns a march round and has it
 * removed at the end. Callbacks carry ids and look the march up again, and marchstate decides what
 * is still allowed. The start code sends carts shuttling between castles and mines, and the
 * request handlers list, create, speed up, recall and retreat the player's marches.
 */
#include "sample/server/game/scripts/Marches.h"

#include "game/march_commands.pb.h"
#include "sample/server/game/Script.h"

namespace sample {
namespace {

constexpr int NoSuchMarch = 100'404, NoWay = 100'405, TooLate = 100'406;  // the client shows each as a tip
constexpr double StopsBefore = 3, FightsBefore = 11, GatherSeconds = 8;

// Makes an edit that fits both World::Change and World::Send. It also resets unfoldbattle, so a
// march that changes state this way stops showing an unfolded battle.
World::Edit InState(HMarchState state) {
  return [state](MapObject& object) {
    object.mutable_hmarch()->set_marchstate(state);
    object.mutable_hmarch()->set_unfoldbattle(0);
  };
}

// False for a march that no longer exists, so delayed callbacks can use it as their only guard.
bool IsIn(const World& world, int64_t id, HMarchState state) {
  return world.Find(id) && world.Find(id)->record.hmarch().marchstate() == state;
}

// The march itself must still be in the world, as its record holds the id of the line.
void EndLine(World& world, int64_t march) { world.Remove(world.Find(march)->record.hmarch().marchlineobjid()); }

// Cells are 10 by 10 with 140 to a row: (660, 488) is in row 48, column 66, which gives 48 * 140 +
// 66 = 6786.
int32_t CellOf(Place place) { return int32_t(place.y / 10) * 140 + int32_t(place.x / 10); }

// The way must have at least one point, since the line is placed at way[0]. The id is drawn
// beforehand because the record repeats it.
int64_t DrawLine(World& world, const MapObjectHMarch& march, const std::vector<Place>& way) {
  int64_t id = world.NextId(Kind::Line);
  auto fill = [&](MapObject& object) {
    auto& line = *object.mutable_marchline();
    line.set_objid(id);
    line.set_marchobjid(march.objid());
    line.set_marchtype(march.marchtype());
    line.set_playerid(march.playerid());
    line.set_allianceid(march.allianceid());
    line.set_targetobjid(march.targetobjid());
    line.set_taralncid(march.taralncid());
    // A set, because neighbouring samples mostly fall into the same cell and each cell should be
    // listed once.
    std::set<int32_t> cells;
    for (size_t i = 0; i + 1 < way.size(); ++i)
      for (double gone = 0, far = Distance(way[i], way[i + 1]); gone < far; gone += 4)
        cells.insert(CellOf(Between(way[i], way[i + 1], gone / far)));
    line.mutable_viewid()->Add(cells.begin(), cells.end());
    for (Place point : way) Put(point, line.add_pathpoint());
  };
  return world.Add(Kind::Line, way[0], fill, id);
}

// Mines and castles count only with the matching march type, a monster with any. If the target has
// gone in the meantime or nothing matches, the march turns back.
void Arrive(World& world, int64_t id) {
  const MapObjectHMarch& march = world.Find(id)->record.hmarch();
  const Thing* target = world.Find(march.targetobjid());
  if (target && target->kind == Kind::Mine && march.marchtype() == HM_MINE) return Gather(world, id);
  if (target && target->kind == Kind::Monster) return StageFight(world, id);
  if (target && target->kind == Kind::Castle && march.marchtype() == HM_BATTLE) return FightOut(world, id);
  GoHome(world, id);
}

// Null both for an unknown id and for somebody else's march, so the handlers answer the two alike.
const Thing* OwnMarch(const World& world, int64_t id) {
  const Thing* march = world.Find(id);
  return march && march->IsOwnMarch() ? march : nullptr;
}

// What was taken grows again a while later.
void Regrow(World& world, Thing thing) {
  world.After(30, [&world, thing]() mutable {
    thing.id = world.NextId(thing.kind);
    if (thing.kind == Kind::Monster) thing.record.mutable_monster()->set_birthtime(world.In(0));
    world.Add(std::move(thing));
  });
}

// Starts from an empty record and carries over only the resource and what remains, so the
// gatherer's name, load and speed disappear with him.
void Vacate(World& world, int64_t mine) {
  world.Change(mine, [](MapObject& object) {
    MapObjectMine idle;
    idle.set_mineresid(object.mine().mineresid());
    idle.set_mineremaincnt(object.mine().mineremaincnt());
    idle.set_marchobjid(0);
    idle.set_playerid(0);
    idle.set_allianceid(0);
    *object.mutable_mine() = idle;
  });
}

// Shortens the last leg alone, and always leaves at least 1 of it. With before = 3, a leg of 10
// loses 3 and a leg of 3 loses 2; one of 1 or less stays whole. A way that isn't empty must have
// two points or more.
void EndBefore(std::vector<Place>& way, double before) {
  if (double last = way.empty() ? 0 : Distance(way.end()[-2], way.back()); last > 1)
    way.back() = Between(way.back(), way.end()[-2], std::min(before, last - 1) / last);
}

// Carts that go to and fro all over the map. At home they turn before the wall.
void Shuttle(World& world, int64_t id) {
  const Thing& cart = *world.Find(id);
  std::vector<Place> back(cart.walk.points.rbegin(), cart.walk.points.rend());
  // Only the first way back ends exactly at the castle. Later ones end at the shortened point,
  // fail this test and so don't get shorter with every round.
  if (const Thing* castle = world.Find(cart.record.hmarch().playerid()); castle && castle->place == back.back())
    EndBefore(back, StopsBefore);
  // The old line goes before a new one is drawn. The record still holds the old id afterwards, and
  // the next statement uses it to tell whether this cart has a line at all.
  EndLine(world, id);
  const int64_t line = cart.record.hmarch().marchlineobjid() ? DrawLine(world, cart.record.hmarch(), back) : 0;
  const HMarchState state = IsIn(world, id, HS_MOVING) ? HS_BACKING : HS_MOVING;
  // The callback is Shuttle again, so the cart goes on until something else sends or removes it.
  world.Send(
      id, back, cart.walk.speed, [&world, id] { Shuttle(world, id); },
      [=](MapObject& object) {
        InState(state)(object);
        object.mutable_hmarch()->set_marchlineobjid(line);
      });
}

}  // namespace

// Returns the id of the new march, or 0 if the castle is missing or there is no way. Callers use
// the 0 to refuse a request.
int64_t March(World& world, const Order& order) {
  const Thing *castle = world.Find(order.from), *target = world.Find(order.to);
  if (!castle) return 0;
  // A way given in the order is used as it is; only one found here is shortened.
  std::vector<Place> way = order.way;
  if (way.empty() && target) {
    way = world.ground.Way(castle->place, target->At(world.Now()));
    // Where the battle will have its lines, so that nobody has to jump back to them.
    const double before = target->kind == Kind::Castle && order.type == HM_BATTLE && !order.arrived ? FightsBefore : StopsBefore;
    // Marches to a mine go right up to it, all others stop short.
    if (order.type != HM_MINE) EndBefore(way, before);
  }
  if (way.empty()) return 0;

  Thing thing{.id = world.NextId(Kind::March), .kind = Kind::March, .place = way[0]};
  const MapObjectCastle& lord = castle->record.castle();
  auto& march = *thing.record.mutable_hmarch();
  march.set_objid(thing.id);
  march.set_marchtype(order.type);
  march.set_marchstate(HS_MOVING);
  march.set_playerid(castle->id);
  march.set_playername(lord.playername());
  march.set_allianceid(lord.allianceid());
  march.set_alliancenickname(lord.alliancenick());
  if (target) {
    march.set_targetobjid(target->id);
    march.set_taralncid(target->record.castle().allianceid());
    if (target->kind == Kind::Mine) march.set_tabid(target->record.mine().mineresid());
    if (target->kind == Kind::Monster) march.set_tabid(target->record.monster().monstertabid());
  }
  // Runs after the defaults so that it can override them, and before the soldiers so that the
  // standard troops are added only where the order brought none.
  if (order.fill) order.fill(march);
  if (march.solider().empty() && (order.type == HM_BATTLE || order.type == HM_RALLY))
    for (auto [unit, count] : {std::pair(101, 400), {201, 300}, {301, 40}}) {
      ArmyInfo& soldiers = *march.add_solider();
      soldiers.set_soldierid(unit);
      soldiers.set_soldiercnt(count);
    }
  // The player's own marches get no line here even if the order asks for one.
  if (order.line && !thing.IsOwnMarch()) march.set_marchlineobjid(DrawLine(world, march, way));
  // Copies arrived out of the order, which is gone by the time the walk ends. The line is removed
  // first, as the callback may remove the march and with it the line's id.
  thing.walk = {way, world.Now(), order.speed, [&world, id = thing.id, arrived = order.arrived] {
                  EndLine(world, id);
                  arrived ? arrived(id) : Arrive(world, id);
                }};
  return world.Add(std::move(thing));
}

// The rally must still be in the world: its members set out from where it is now and walk straight
// to the first point of their own walks, where they are removed.
void Disband(World& world, int64_t id) {
  const Thing* rally = world.Find(id);
  if (!rally) return;
  for (int64_t member : rally->record.hmarch().rallyinfo().mems())
    if (const Thing* march = world.Find(member))
      world.Send(
          member, {rally->At(world.Now()), march->walk.points[0]}, 2, [&world, member] { world.Remove(member); },
          InState(HS_BACKING));
}

// Does nothing for a march that is gone, so timers may call it without checking.
void GoHome(World& world, int64_t id) {
  const Thing* march = world.Find(id);
  if (!march) return;
  // A rally doesn't walk home itself. Its members are sent off first, because Disband needs the
  // rally's record and place, and then it is removed.
  if (march->record.hmarch().marchtype() == HM_RALLY) {
    Disband(world, id);
    return world.Remove(id, eSMORT_RallyBatEnd);
  }
  auto [here, passed] = march->walk.At(world.Now());
  std::vector<Place> way{here};
  // Walks back through the points already passed, leaving out repeats. Between B and C on a way A,
  // B, C, passed is 1 and the way becomes here, B, A. The index has to be signed for the loop to
  // end below 0.
  for (; passed >= 0; --passed)
    if (march->walk.points[size_t(passed)] != way.back()) way.push_back(march->walk.points[size_t(passed)]);
  // A march that was sped up no longer has the start of its way.
  const Thing* castle = world.Find(march->record.hmarch().playerid());
  // Adds the stretch from the last point to the castle, without its first point, which is in the
  // way already. Nothing is added if the castle is gone or the march is there.
  if (auto rest = castle ? world.ground.Way(way.back(), castle->place) : std::vector<Place>();
      !rest.empty() && rest[0] != rest.back())
    way.insert(way.end(), rest.begin() + 1, rest.end());
  // A walk gets two points at least, even if both are the same; EndBefore and Disband depend on
  // points being there.
  if (way.size() == 1) way.push_back(here);
  EndLine(world, id);
  world.Send(id, way, march->walk.speed, [&world, id] { world.Remove(id); }, InState(HS_BACKING));
}

void Hurry(World& world, int64_t id) {
  const Walk& walk = world.Find(id)->walk;
  auto [here, passed] = walk.At(world.Now());
  std::vector<Place> rest{here};
  // Keeps the points still ahead. The minimum matters at the very end: with three points and
  // passed = 2 it yields index 2, so the last point remains as the goal.
  rest.insert(rest.end(), walk.points.begin() + std::min<ptrdiff_t>(passed + 1, std::ssize(walk.points) - 1), walk.points.end());
  // Hands on the same arrived callback, so the march does at its goal what it would have done
  // anyway.
  world.Send(id, rest, walk.speed * 2, walk.arrived, {}, eSMORT_Addspeed);
}

void Gather(World& world, int64_t id) {
  MapObjectHMarch march = world.Find(id)->record.hmarch();
  // Copied before the mine is marked as worked, so the one that grows again later is idle.
  Thing mine = *world.Find(march.targetobjid());
  // Somebody else was faster, so this march goes back with nothing.
  if (mine.record.mine().marchobjid()) return GoHome(world, id);
  world.Change(id, [&](MapObject& object) {
    InState(HS_WORKING)(object);
    object.mutable_hmarch()->mutable_mine()->set_collectstarttime(world.In(0));
    object.mutable_hmarch()->mutable_mine()->set_collectendtime(world.In(GatherSeconds));
  });
  world.Change(mine.id, [&](MapObject& object) {
    auto& worked = *object.mutable_mine();
    worked.set_marchobjid(id);
    worked.set_playerid(march.playerid());
    worked.set_playername(march.playername());
    worked.set_allianceid(march.allianceid());
    worked.set_alliancenike(march.alliancenickname());
    worked.set_synctime(world.In(0));
    worked.set_currentcollcnt(0);
    worked.set_marchload(worked.mineremaincnt());
    // Set so that the whole remainder is gathered in GatherSeconds: 800 left gives 100 per second.
    worked.set_gatherspeed(float(worked.mineremaincnt() / GatherSeconds));
  });
  world.After(GatherSeconds, [&world, id, mine] {
    // A recall in the meantime has changed the state and freed the mine, so the timer must neither
    // send the march home again nor remove the mine.
    if (!IsIn(world, id, HS_WORKING)) return;
    GoHome(world, id);
    world.Remove(mine.id);
    Regrow(world, mine);
  });
}

// The time grows with the number of mechas: 2.6 without, 4.6 with one, 6.1 with two or more.
double StagedSeconds(const MapObjectHMarch& march) { return march.mecha().empty() ? 2.6 : march.mecha_size() == 1 ? 4.6 : 6.1; }

void StageFight(World& world, int64_t id) {
  // The copy lets the monster grow again after it has been removed. Arrive has made sure that the
  // target exists.
  Thing monster = *world.Find(world.Find(id)->record.hmarch().targetobjid());
  world.Change(id, InState(HS_BATTLE_WORKING));
  world.After(StagedSeconds(world.Find(id)->record.hmarch()), [&world, id, monster] {
    GoHome(world, id);
    // If another march has beaten the monster meanwhile, it is already due to grow again, and a
    // second copy would be one too many.
    if (!world.Find(monster.id)) return;
    world.Remove(monster.id, eSMORT_PVEDie);
    Regrow(world, monster);
  });
}

AT_START(3) {
  auto& sites = world.ground.Sites();
  // Maps exact coordinates to ids, which works for things that stand precisely on a site. The
  // lookup below yields id 0 for a site with nothing on it.
  std::map<std::pair<double, double>, int64_t> at;
  for (auto& [id, thing] : world.Things()) at[{thing.place.x, thing.place.y}] = id;
  auto on = [&](const Ground::Site& site) { return world.Find(at[{site.place.x, site.place.y}]); };
  for (const Ground::Site& site : sites) {
    if (!on(site) || on(site)->kind != Kind::Castle || on(site)->id == PlayerId || site.targets.empty()) continue;
    const Thing* target = on(sites[site.targets[0]]);
    // The random bit leaves out about half of the castles that have a mine as first target.
    if (!target || target->kind != Kind::Mine || world.random() % 2) continue;
    // Both points are given, so no way is searched and the cart goes straight.
    March(world, {.from = on(site)->id,
                  .to = target->id,
                  .type = HM_MINE,
                  .speed = 1.2,
                  .way = {site.place, target->place},
                  .arrived = [&world](int64_t id) { Shuttle(world, id); },
                  .line = true});
  }
  // One of the player's is on its way when he comes, and a neighbour's passes his gate.
  auto shuttle = [&world](int64_t id) { Shuttle(world, id); };
  auto mineAt = [&](Place aside) { return world.Nearest(Kind::Mine, world.Home() + aside)->id; };
  March(world, {.to = mineAt({14, 8}), .type = HM_MINE, .speed = 1.2, .arrived = shuttle});
  const Thing* neighbour = world.Nearest(Kind::Castle, world.Home(), [](const Thing& thing) { return thing.id != PlayerId; });
  // A fraction of 2 reaches as far beyond the point before the gate as the neighbour is on this
  // side of it: from (-20, 0) relative to home, past (0, -3), to (20, -6). Home is subtracted
  // because mineAt adds it again.
  Place across = Between(neighbour->place, world.Home() + Place{0, -3}, 2) + Place{-world.Home().x, -world.Home().y};
  March(world, {.from = neighbour->id, .to = mineAt(across), .type = HM_MINE, .speed = 1.2, .arrived = shuttle, .line = true});
}

ON(CSGetAllMarchInfo) {
  SCGetAllMarchInfo reply;
  for (auto& [id, thing] : world.Things())
    if (thing.IsOwnMarch()) thing.Describe(world.Now(), reply.add_mapobj());
  viewer.Send(reply);
}

ON(CSNormalHMarchCreate) {
  auto troops = [&](MapObjectHMarch& march) {
    *march.mutable_solider() = request.solider();
    for (const std::string& mecha : request.mecha()) march.add_mecha()->set_mechaid(mecha);
  };
  // No reply is sent here on success; only a return of 0 leads to a refusal, which names the
  // request by its message id.
  if (March(world, {.to = request.targetobjid(), .type = request.type(), .fill = troops})) return;
  SCMsgResponse refusal;
  refusal.set_resmsgid(int32_t(IdOf(*request.GetDescriptor())));
  refusal.set_rescode(NoWay);
  viewer.Send(refusal);
}

ON(CSHMarchAddSpeed) {
  const Thing* march = OwnMarch(world, request.objid());
  // Refused without an arrival to hurry to, or above speed 6. Each request doubles the speed, so 4
  // becomes 8 and can't be raised again, while 1.2 can be doubled three times.
  if (!march || !march->walk.arrived || march->walk.speed > 6) {
    SCHMarchAddSpeed refusal;
    refusal.set_objid(request.objid());
    refusal.set_code(march ? TooLate : NoSuchMarch);
    return viewer.Send(refusal);
  }
  Hurry(world, march->id);
}

ON(CSHMarchRecallBack) {
  SCHMarchRecallBack reply;
  const Thing* march = OwnMarch(world, request.objid());
  reply.set_objid(request.objid());
  // A march can be called back on its way out or at work; in battle or already returning it is too
  // late.
  reply.set_code(!march                                                                    ? NoSuchMarch
                 : IsIn(world, march->id, HS_MOVING) || IsIn(world, march->id, HS_WORKING) ? Success
                                                                                           : TooLate);
  if (reply.code() == Success) {
    // Must precede GoHome, which changes the state that this test reads.
    if (IsIn(world, march->id, HS_WORKING) && march->record.hmarch().marchtype() == HM_MINE)
      Vacate(world, march->record.hmarch().targetobjid());
    GoHome(world, request.objid());
    // Looked up again because GoHome removes a rally at once, and then the reply carries no march.
    if (const Thing* sent = world.Find(request.objid())) sent->Describe(world.Now(), reply.mutable_march());
  }
  viewer.Send(reply);
}

ON(CSHMarchRetreat) {
  SCHMarchRetreat reply;
  const Thing* march = OwnMarch(world, request.objid());
  reply.set_objid(request.objid());
  reply.set_code(!march ? NoSuchMarch : IsIn(world, march->id, HS_BATTLE_WORKING) ? Success : TooLate);
  // Only marks the march as retreating; it is not sent home from here.
  if (reply.code() == Success) world.Change(march->id, [](MapObject& object) { object.mutable_hmarch()->set_retreatstate(true); });
  viewer.Send(reply);
}

}  // namespace sample
