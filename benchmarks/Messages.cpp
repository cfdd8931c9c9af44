/*
 * Compares the game's own message classes with protobuf's generated ones, reading and writing the
 * same full-map reply. Reply builds that message once with protobuf and serialises it, and both
 * sides start from these bytes. A last figure gives the size per object.
 */
#include "benchmarks/Bench.h"
#include "game/map_sync.pb.h"
#include "host/base/Strings.h"
#include "messages/game/map_sync.h"

namespace {

// A full reply for one view: castles of 147 bytes with 8 records each.
std::string Reply() {
  wire::SlgGame::Message::SCRetFullMapData reply;
  reply.set_sernum(7);
  reply.set_totalmsgcnt(1);
  for (int i = 0; i < 500; ++i) {
    auto& object = *reply.add_mapobjs();
    auto& head = *object.mutable_objheader();
    head.mutable_simplemapobj()->set_objid(8800000000 + i * 7);
    head.mutable_simplemapobj()->set_version(i);
    head.set_objtype(1);
    head.mutable_pos()->set_x(40000 + i * 31);
    head.mutable_pos()->set_y(90000 - i * 17);
    head.set_batstate(false);
    head.set_mapconfid("main");
    head.set_serverid(1203);
    auto& castle = *object.mutable_castle();
    castle.set_playerid(77000000000 + i);
    castle.set_lv(i % 30);
    castle.set_race(2);
    castle.set_playername("Player" + std::to_string(i));
    castle.set_bitstate(12);
    castle.set_allianceid(55000000 + i % 40);
    castle.set_alliancenick("abc");
    castle.set_alliancebanner("1_3_5");
    castle.set_playericon("head_12");
    castle.set_playericonfram("frame_3");
    castle.set_playerserverid(1203);
    auto& dress = *castle.add_dressupinfos();
    dress.set_dresstype("castle");
    dress.set_dressid("c_17");
    for (int state : {2, 3}) {
      auto& end = *castle.add_bitstateendtime();
      end.set_left(state);
      end.set_right(1700000000 + i);
    }
  }
  return reply.SerializeAsString();
}

}  // namespace

RATIO("read and free a full-map reply of 500 objects / protobuf with an arena", 0.35) {
  std::string sent = Reply();
  bench.Ours([&] {
    // The reply ends with this block, so freeing it is part of the time, as the arena's end is on
    // the other side.
    auto reply = SlgGame::Message::SCRetFullMapData::New();
    reply->MergeFrom(host::BytesOf(sent));
    bench::Keep(*reply);
  });
  std::vector<char> memory(2 << 20);  // kept, or fresh pages would take most of the time
  google::protobuf::ArenaOptions options;
  // The arena uses this block without owning it, so the memory has to outlive each arena and can
  // serve the next one again.
  options.initial_block = memory.data();
  options.initial_block_size = memory.size();
  bench.Theirs([&] {
    google::protobuf::Arena arena(options);
    // The arena owns the message and frees it with everything else; it must not be deleted.
    auto* reply = google::protobuf::Arena::CreateMessage<wire::SlgGame::Message::SCRetFullMapData>(&arena);
    if (!reply->ParseFromString(sent)) std::abort();
    bench::Keep(*reply);
  });
}

RATIO("write a full-map reply of 500 objects / protobuf", 0.65) {
  std::string sent = Reply();
  // Both sides write into the same buffer, with 4,096 bytes to spare should one encoding come out
  // longer. Parsing is done before the measurement.
  std::vector<uint8_t> room(sent.size() + 4096);
  auto ours = SlgGame::Message::SCRetFullMapData::New();
  ours->MergeFrom(host::BytesOf(sent));
  wire::SlgGame::Message::SCRetFullMapData theirs;
  theirs.ParseFromString(sent);
  bench.Ours([&] { bench::Keep(ours->WriteTo(room)); });
  bench.Theirs([&] { bench::Keep(theirs.SerializeToArray(room.data(), int(room.size()))); });
}

// Whole-number division: 73,600 bytes would give 147. The reply's own few fields are spread over
// the objects.
FACT("bytes a map object of the full-map reply") { return std::to_string(Reply().size() / 500); }
