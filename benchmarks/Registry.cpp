// What it costs to keep the map's objects in step with the server.
#include <unordered_map>

#include "benchmarks/Bench.h"
#include "game/map_sync.pb.h"
#include "host/base/Format.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"
#include "worldmap/objects/sync/ObjectNodeControlQueue.h"
#include "worldmap/objects/testing/KindsRig.h"

using namespace SlgGame;

namespace {

// Castles and mines, far from the camera.
struct Known : KindsRig {
  explicit Known(int count) {
    keepSent = false;
    Add(count);
  }
  // count is the total to reach, not the number to add: with 2,000 known, Add(20'000) makes 18,000
  // more.
  void Add(int count) {
    for (int i = int(records.size()); i < count; ++i)
      records.push_back(i % 2 ? Mine(101, kMine + i, 300) : Castle(kCastle + i, 300));
    View(records);
    // Nodes are created a limited number per frame, so enough frames are run to empty the queue,
    // with two to spare for the remainder.
    Frames(count / ObjectNodeControlQueue::MAX_CREATE_NODE_COUNT_PER_FRAME + 2);
  }
  // Under a new serial and new versions, so that all are loaded and refreshed.
  void Apply(const Held<Message::SCRetFullMapData>& reply) {
    // The version is read before Ask, and the reply then carries the serial that Ask returns.
    for (auto* record : reply->MapObjsList()) record->ObjHeader()->SimpleMapObj()->Version(registry.RequestingSerialNum());
    reply->SerNum(Ask());
    Recv(reply);
    registry.Update();
  }
  Records records;
};

}  // namespace

RATIO("registry: load, touch and refresh a full reply of 500 objects / protobuf parsing it", 1.5) {
  Known known(500);
  const auto reply = Known::FullReply(1, known.records);
  const auto bytes = reply->Bytes();
  bench.Ours([&] { known.Apply(reply); });
  bench.Theirs([&] {
    wire::SlgGame::Message::SCRetFullMapData parsed;
    bench::Keep(parsed.ParseFromArray(bytes.data(), int(bytes.size())));
  });
}

FACT("registry: a full reply of 500 known objects, heap allocations") {
  Known known(500);
  const auto reply = Known::FullReply(1, known.records);
  // The first reply is applied uncounted, so that only the cost of repeating it is left.
  known.Apply(reply);
  return std::to_string(bench::AllocationsOf([&] { known.Apply(reply); }));
}

RATIO("registry: a simple reply of 5,000 unchanged ids / look-ups in std::unordered_map", 3) {
  Known known(5000);
  const auto reply = Known::SimpleReply(1, known.records);
  std::unordered_map<int64_t, int32_t> versions;
  // The map holds exactly the ids of the reply, so the look-ups below need no check for a missing
  // one.
  for (auto* listed : reply->SimpleMapObjsList()) versions[listed->ObjId()] = listed->Version();
  bench.Ours([&] {
    // Only the serial is renewed; ids and versions stay, so nothing has to be loaded.
    reply->SerNum(known.Ask());
    known.Recv(reply);
    known.registry.Update();
  });
  bench.Theirs([&] {
    for (auto* listed : reply->SimpleMapObjsList()) bench::Keep(versions.find(listed->ObjId())->second == listed->Version());
  });
}

FACT("registry: an update at rest with 20,000 objects / with 2,000") {
  Known known(2000);
  // Uses a Ratio as a stopwatch, with nothing on the other side.
  auto seconds = [&] {
    bench::Ratio timed;
    timed.Ours([&] { known.registry.Update(); });
    timed.Theirs([] {});
    return timed.oursSeconds;
  };
  // Must be taken before Add, while there are still 2,000 objects.
  const double few = seconds();
  known.Add(20'000);
  return Format("{0:F2} (aim 1.2), {1} allocations", seconds() / few, bench::AllocationsOf([&] { known.registry.Update(); }));
}
