// What every client asks: the time, its castle, and what lies where it looks.
#include "sample/server/ServerLife.h"
#include "sample/server/game/Script.h"

namespace sample {

ON(CSPing) {
  SCPong pong;
  pong.set_tickcount(request.tickcount());
  pong.set_servertime(std::llround(ServerLife::Now() * 1000));
  viewer.Send(pong);
}

ON(CSReqPlayerCastle) {
  SCRetPlayerCastle reply;
  world.Find(PlayerId)->Describe(world.Now(), reply.mutable_playercatle());
  viewer.knows.insert(PlayerId);
  viewer.Send(reply);
}

ON(CSReqSimpleMapData) {
  // No less than "ServerViewportSize" promises for that level.
  viewer.view = {{request.reqx() / 100.0, request.reqy() / 100.0}, request.lodlv() < 3 ? 60.0 : 200.0};
  SCRetSimpleMapData reply;
  for (auto& [id, thing] : world.Things()) {
    if (thing.IsOwnMarch() || !viewer.view.Has(thing, world.Now())) continue;
    viewer.knows.insert(id);
    auto& simple = *reply.add_simplemapobjs();
    simple.set_objid(id), simple.set_version(thing.version);
  }
  reply.set_sernum(request.sernum());
  reply.set_totalmsgcnt(1);
  viewer.Send(reply);
}

ON(CSReqFullMapData) {
  constexpr int ObjectsAMessage = 100;
  int messages = std::max(1, (request.objids_size() + ObjectsAMessage - 1) / ObjectsAMessage);
  for (int i = 0; i < messages; ++i) {
    SCRetFullMapData reply;
    reply.set_sernum(request.sernum());
    reply.set_totalmsgcnt(messages);
    for (int j = i * ObjectsAMessage; j < std::min(request.objids_size(), (i + 1) * ObjectsAMessage); ++j)
      if (const Thing* thing = world.Find(request.objids(j))) thing->Describe(world.Now(), reply.add_mapobjs());
    viewer.Send(reply);
  }
}

// The tour's cues come as the ends of actions on no object.
ON(CSDoActionCallBack) {
  if (request.objid() != 0) return;
  for (const std::string& cue : request.params()) world.Cue(cue);
}

CUE("link.drop") { world.DropConnections(); }

}  // namespace sample
