// The player's bookmarks and his alliance's marks.
#include "game/alliance.pb.h"
#include "game/features.pb.h"
#include "sample/server/game/Script.h"
#include "sample/server/game/scripts/Lords.h"

namespace sample {
namespace {

// Listing, changing, adding and deleting marks all go through Apply, which works on one of two
// maps held in memory and builds the reply that tells of it. A full list goes back only to the
// viewer who asked, while a change is handed to the world to tell. The cue for the friend's mark
// makes up a request of its own and sends it down the same path.
enum Operation { All = 1, Update = 2, Add = 3, Delete = 4 };

std::map<int64_t, MapMarkerMsg> bookmarks, allianceMarks;
int64_t lastBookmark = 0, version = 0;

SCMapMarker Apply(World& world, const CSMapMarker& request, const Thing& lord) {
  auto& marks = request.alliance() ? allianceMarks : bookmarks;
  // Only a new bookmark is numbered here, from 1 upwards. An alliance mark keeps the id in the
  // request, so a second Add with 11 replaces mark 11.
  int64_t id = request.opttype() == Add && !request.alliance() ? ++lastBookmark : request.markerid();
  SCMapMarker reply;
  reply.set_opttype(request.opttype());
  reply.set_alliance(request.alliance());
  reply.set_markerid(id);
  reply.set_playerid(lord.id);
  reply.set_serverid(ServerId);
  reply.set_mapconfid(MapConfId);
  if (request.opttype() == All) {
    for (auto& [key, mark] : marks) *reply.add_markers() = mark;
  } else if (request.opttype() == Delete) {
    // An id that isn't there gives a reply without markers.
    if (auto gone = marks.extract(id)) *reply.add_markers() = gone.mapped();
  } else {
    // Update and Add are alike here: an unknown id makes a new mark. The fields set below
    // overwrite what the request says in them.
    MapMarkerMsg& mark = marks[id] = request.marker();
    mark.set_markerid(id);
    mark.set_serverid(ServerId);
    mark.set_mapconfid(MapConfId);
    mark.set_version(++version);
    mark.set_playername(lord.record.castle().playername());
    mark.set_marktime(world.In(0));
    *reply.add_markers() = mark;
  }
  return reply;
}

}  // namespace

// What one device changes, the player's others hear of, too.
ON(CSMapMarker) {
  const SCMapMarker reply = Apply(world, request, *world.Find(PlayerId));
  request.opttype() == All ? viewer.Send(reply) : world.Tell(reply);
}

ON(CSMusterAlncMember) {
  SCMusterAlncMember reply;
  reply.set_code(Success);
  reply.set_lastmustertime(world.In(0));
  viewer.Send(reply);
}

// A friend marks the nearest enemy.
CUE("alliance.mark") {
  constexpr int Attack = 11;
  CSMapMarker request;
  request.set_opttype(allianceMarks.contains(Attack) ? Update : Add);
  request.set_alliance(true);
  request.set_markerid(Attack);
  request.mutable_marker()->set_cfgid(Attack);
  request.mutable_marker()->set_defaultcontent(true);
  Put(Neighbour(world, 2).place, request.mutable_marker()->mutable_pos());
  world.Tell(Apply(world, request, Neighbour(world, FriendsId)));
}

}  // namespace sample
