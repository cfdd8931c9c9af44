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

// A few at a time, as thousands at once would stop the game for a moment.
static void ShowInTurn(World& world, Viewer* viewer, std::vector<int64_t> ids) {
  if (std::ranges::find(world.Viewers(), viewer, &std::shared_ptr<Viewer>::get) == world.Viewers().end()) return;
  for (int left = 200; left > 0 && !ids.empty(); --left, ids.pop_back())
    if (const Thing* thing = world.Find(ids.back()); thing && viewer->view.Has(*thing, world.Now()))
      world.Show(*viewer, *thing, eSMOCT_Add, eSMORT_ChangeView);
  if (!ids.empty()) world.After(0.05, [=, &world] { ShowInTurn(world, viewer, ids); });
}

ON(CSReqSimpleMapData) {
  world.FollowWalkers();  // or the list would tell of them first
  const View before = viewer.view;
  viewer.view = {{request.reqx() / 100.0, request.reqy() / 100.0}, std::max(world.Sight(), request.lodlv() < 3 ? 0.0 : 200.0)};
  SCRetSimpleMapData reply;
  auto list = [&](const Thing& thing) {
    auto& simple = *reply.add_simplemapobjs();
    simple.set_objid(thing.id);
    simple.set_version(thing.version);
  };
  std::vector<std::pair<double, const Thing*>> lacking;
  for (auto& [id, thing] : world.Things()) {
    // Cities colour their lands, which are seen from farther than they are.
    if (thing.IsOwnMarch() || !(thing.kind == Kind::City || viewer.view.Has(thing, world.Now()))) continue;
    if (!viewer.knows.insert(id).second && before.Has(thing, world.Now())) list(thing);
    else lacking.emplace_back(Distance(thing.At(world.Now()), viewer.view.center), &thing);
  }
  // The client shows first what came last. It asks for all that it lacks in one message, which holds so many ids; the rest it
  // gets unasked.
  constexpr size_t Room = 15'000;
  std::ranges::stable_sort(lacking, std::greater(), &std::pair<double, const Thing*>::first);
  std::vector<int64_t> rest;
  for (size_t i = 0; i < lacking.size(); ++i) i < Room ? list(*lacking[i].second) : rest.push_back(lacking[i].second->id);
  std::ranges::reverse(rest);
  reply.set_sernum(request.sernum());
  reply.set_totalmsgcnt(1);
  viewer.Send(reply);
  ShowInTurn(world, &viewer, std::move(rest));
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
