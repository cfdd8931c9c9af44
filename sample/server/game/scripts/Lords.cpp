/*
 * Deals the castles out among five alliances or none and keeps the client's list of friends up to
 * date. At the start the castles are ranked by distance from the player's home, and the nearest
 * becomes the leader; the request for the list and the cues then work on that. Names, nicks and
 * banners come from one table through Describe and Enlist, so the fields that depend on an
 * alliance change together. Cues that add or move a member change the world first and then send an
 * update built from the changed record.
 */
#include "sample/server/game/scripts/Lords.h"

#include "game/alliance.pb.h"
#include "sample/server/game/Script.h"

namespace sample {
namespace {

struct Alliance {
  const char *name, *nick, *banner;
};
// The index is the alliance id, so the order is fixed. Entry 0 is blank, which lets a castle leave
// its alliance by the same code that joins one. Lookups are by plain index, so ids must be 0 to 5.
constexpr Alliance Alliances[] = {{"", "", ""},
                                  {"Lion Guard", "LION", "1#101#1"},
                                  {"Red Wolves", "WOLF", "2#102#0"},
                                  {"Iron Oak", "OAK", "1#102#2"},
                                  {"Sea Hawks", "HAWK", "2#103#3"},
                                  {"Night Watch", "OWL", "1#103#4"}};

// The castle id of the friends' leader, 0 until the start code below has run.
int64_t leader = 0;

// Leaves the player out even after he has joined, so he is neither listed nor picked as leader.
bool IsFriend(const Thing& thing) { return thing.id != PlayerId && thing.record.castle().allianceid() == FriendsId; }

void Describe(const Thing& thing, AlncSimpleCastle* to) {
  const MapObjectCastle& castle = thing.record.castle();
  to->mutable_simpleobj()->set_objid(thing.id);
  to->mutable_simpleobj()->set_version(thing.version);
  to->set_playerid(thing.id);
  to->set_playername(castle.playername());
  to->set_lv(castle.lv());
  to->set_race(castle.race());
  to->set_alliancenick(castle.alliancenick());
  to->set_alliancebanner(castle.alliancebanner());
  to->set_serverid(ServerId);
  to->set_mapid(0);
  to->set_mapconfid(MapConfId);
  Put(thing.place, to->mutable_pos());
}

// Reads the castle as it is now, so call it after the change.
void TellOfMember(World& world, int64_t id, eAlncCaslteUpdateType what) {
  SCAlncCastleUpdate update;
  update.set_updatetype(what);
  Describe(*world.Find(id), update.mutable_alnccastle());
  world.Tell(update);
}

void SetAlliance(World& world, int64_t id, int64_t alliance) {
  world.Change(id, [&](MapObject& object) { Enlist(object.mutable_castle(), alliance); });
}

}  // namespace

void Describe(int64_t alliance, AllianceSimpleMsg* to) {
  to->set_allianceid(alliance);
  to->set_serverid(ServerId);
  to->set_name(Alliances[alliance].name);
  to->set_nike(Alliances[alliance].nick);
  to->set_banner(Alliances[alliance].banner);
}

void Enlist(MapObjectCastle* castle, int64_t alliance) {
  castle->set_allianceid(alliance);
  castle->set_alliancenick(Alliances[alliance].nick);
  castle->set_alliancebanner(Alliances[alliance].banner);
}

// There must be such a castle. The start code sees to that for 0 to 5 by giving the six nearest
// castles one each.
const Thing& Neighbour(const World& world, int64_t alliance) {
  return *world.Nearest(Kind::Castle, world.Home(),
                        [&](const Thing& thing) { return thing.id != PlayerId && thing.record.castle().allianceid() == alliance; });
}

// Each alliance has a member next door; the friends have two more near by, and some all over the map.
AT_START(2) {
  std::vector<const Thing*> castles;
  for (auto& [id, thing] : world.Things())
    if (thing.kind == Kind::Castle && id != PlayerId) castles.push_back(&thing);
  // A stable sort keeps castles at equal distance in the order of Things, so they are dealt out
  // the same way.
  std::ranges::stable_sort(castles, {}, [&](const Thing* castle) { return Distance(castle->place, world.Home()); });
  for (size_t i = 0; i < castles.size(); ++i) {
    // The first 18 cycle through 1, 2, 3, 4, 5, 0, which puts friends at 0, 6 and 12. Farther out
    // every 150th is a friend, and the rest go by i % 5: 20 gives none, 21 gives 2, 24 gives 5.
    int64_t alliance = i < 18 ? int64_t(i + 1) % 6 : i % 150 == 0 ? FriendsId : int64_t(i % 5 ? i % 5 + 1 : 0);
    SetAlliance(world, castles[i]->id, alliance);
  }
  leader = castles[0]->id;
}

ON(CSRequestAlncCastleList) {
  SCRetAlncCastleList reply;
  reply.set_alncid(FriendsId);
  reply.set_leaderplayerid(leader);
  reply.set_param(request.param());
  for (auto& [id, thing] : world.Things())
    if (IsFriend(thing)) Describe(thing, reply.add_castlelist());
  viewer.Send(reply);
}

// Marches copy the alliance from the castle when they set out, so those already under way are not
// changed by this.
CUE("alliance.join") { SetAlliance(world, PlayerId, FriendsId); }
CUE("alliance.quit") { SetAlliance(world, PlayerId, 0); }
// Those who join his rallies would look like attackers otherwise.
STORY(3600, {0, "alliance.join"});

CUE("alliance.leader") {
  // Skipping the present leader makes the two nearest friends take turns when the cue is repeated.
  leader = world.Nearest(Kind::Castle, world.Home(), [](const Thing& thing) { return IsFriend(thing) && thing.id != leader; })->id;
  SCLeaderChange change;
  change.set_leaderplayerid(leader);
  world.Tell(change);
}

// A lord who lives far outside the view.
CUE("alliance.newMember") {
  int64_t id = world.Nearest(Kind::Castle, world.Home() + Place{250, 250}, std::not_fn(IsFriend))->id;
  SetAlliance(world, id, FriendsId);
  TellOfMember(world, id, eACUT_ADD);
}

CUE("alliance.moveMember") {
  const Thing& member = *world.Nearest(Kind::Castle, world.Home() + Place{250, 250}, IsFriend);
  world.Relocate(member.id, world.FreePlace(member.place + Place{10, 0}));
  TellOfMember(world, member.id, eACUT_MOVE);
}
// The player doesn't hear of it.
CUE("alliance.slipAway") {
  // Has to come first, or the update sent by the next cue would still reach the client.
  world.DropConnections();
  world.Cue("alliance.moveMember");
}

}  // namespace sample
