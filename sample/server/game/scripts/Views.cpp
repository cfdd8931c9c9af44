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
  // The client asks for all that it lacks in one message, which holds so many ids. The rest it gets unasked.
  int room = 15'000;
  const View before = viewer.view;
  viewer.view = {{request.reqx() / 100.0, request.reqy() / 100.0}, std::max(world.Sight(), request.lodlv() < 3 ? 0.0 : 200.0)};
  SCRetSimpleMapData reply;
  for (auto& [id, thing] : world.Things()) {
    if (thing.IsOwnMarch() || !viewer.view.Has(thing, world.Now())) continue;
    const bool known = !viewer.knows.insert(id).second && before.Has(thing, world.Now());
    if (!known && --room < 0) world.Show(viewer, thing, eSMOCT_Add, eSMORT_ChangeView);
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

CUE("stories") { world.TellStories(); }
CUE("link.drop") { world.DropConnections(); }

}  // namespace sample
