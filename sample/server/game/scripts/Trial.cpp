#include "sample/server/game/Script.h"

namespace sample {

AT_START(99) {
  for (Kind kind : {Kind::Mine, Kind::Monster})
    for (const Thing* thing; (thing = world.Nearest(kind, World::TrialGround)) && Distance(thing->place, World::TrialGround) < 10;)
      world.Remove(thing->id);
}

// One troop for each seat of the trial ground; the client takes the one whose seat it has filled.
CUE("trial.begin") {
  SCFakeMapObj troops;
  for (int64_t seat : {11, 12, 13}) {
    MapObjectHead& head = *troops.add_fakemarch()->mutable_fakeobj()->mutable_objheader();
    head.mutable_simplemapobj()->set_objid(world.NextId(Kind::March));
    head.mutable_simplemapobj()->set_version(1);
    head.mutable_instancedata()->set_instancedeployid(seat);
    head.set_serverid(ServerId);
    head.set_mapconfid(MapConfId);
  }
  world.Tell(troops);
}

}  // namespace sample
