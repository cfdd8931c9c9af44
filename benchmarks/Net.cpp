/*
 * Measures three steps on a message's way: deciphering its bytes, ordering map objects by
 * distance, and bringing payloads to their handlers. The first two race a plain loop or std::sort;
 * the last subtracts the allocations of parsing alone from those of the whole delivery.
 */
#include "net/Net.h"

#include <numeric>

#include "benchmarks/Bench.h"
#include "facade/Message.h"
#include "host/base/Format.h"
#include "messages/game/MsgDef.h"
#include "messages/game/basics.h"
#include "messages/game/map_objects.h"
#include "messages/game/map_sync.h"
#include "net/MessageDispatch.h"
#include "net/ZoruvSortJob.h"
#include "net/game/RC4.h"

using namespace SlgGame::Message;
using VlkGame::Facade::Net;

namespace {

// The cipher as the textbook has it.
struct PlainCipher {
  // The state and both indices live on between calls, so a second Crypt continues the key stream
  // where the first stopped.
  uint8_t state[256], i = 0, j = 0;
  explicit PlainCipher(std::span<const uint8_t> key) {
    std::iota(state, state + 256, uint8_t(0));
    // k is updated inside the argument, before the swap. The key is repeated to 256 bytes and must
    // not be empty.
    for (size_t n = 0, k = 0; n < 256; ++n) std::swap(state[n], state[k = (k + state[n] + key[n % key.size()]) & 255]);
  }
  void Crypt(std::span<uint8_t> data) {
    for (uint8_t& byte : data) {
      j = uint8_t(j + state[++i]);
      std::swap(state[i], state[j]);
      byte ^= state[uint8_t(state[i] + state[j])];
    }
  }
};

}  // namespace

RATIO("encipher a megabyte / a plain loop", 0.9) {
  std::vector<uint8_t> data(1 << 20), key(16, 7);
  VlkGame::Utils::RC4 ours(key);
  PlainCipher plain(key);
  bench.Ours([&] { ours.Crypt(data); });
  bench.Theirs([&] { plain.Crypt(data); });
}

RATIO("order 5,000 map objects that are in order / std::sort of their distances", 5) {
  auto reply = SCRetFullMapData::New();
  std::vector<Held<MapObject>> objects(5000);
  std::vector<float> distances, sorted;
  for (int i = 0; i < 5000; ++i) {
    objects[size_t(i)] = MapObject::New();
    objects[size_t(i)]->ObjHeader(MapObjectHead::New());
    objects[size_t(i)]->ObjHeader()->ViewCenterDis(float(i));
    distances.push_back(float(i));
  }
  reply->MapObjsList(objects);
  bench.Ours([&] { VlkGame::ZoruvSortJob::Execute(reply->MapObjsList(), 0, 0); });
  bench.Theirs([&] {
    // Sorting is done in place, so each run starts from a fresh copy.
    sorted = distances;
    std::sort(sorted.begin(), sorted.end());
    bench::Keep(sorted);
  });
}

FACT("10,000 messages to their handlers, heap allocations beside the messages") {
  auto& dispatch = VlkGame::MessageDispatch::Instance();
  dispatch.Start();
  int heard = 0;
  SlgGame::Facade::Message::Reg(MsgDef::SCPong, {[&](const SlgGame::Facade::Message::Object&) { ++heard; }});
  auto pong = SCPong::New();
  pong->Tickcount(1'700'000'000);
  auto body = pong->Bytes();
  auto deliver = [&] {
    for (int i = 0; i < 10'000; ++i) Net::Externals::OnReceivePayload(MsgDef::SCPong, body);
    // Handlers run inside DoNetworkLoop, so the target is fixed before the first turn; a lost
    // message would keep this waiting.
    int end = heard + 10'000;
    while (heard != end) Net::Externals::DoNetworkLoop();
  };
  // All 10,000 messages are held at once, so that none can reuse the memory of the one before.
  std::vector<Held<MessageBase>> kept(10'000);
  auto parse = [&] {
    for (auto& message : kept) message = MsgParser::Parse(MsgDef::SCPong, body);
    for (auto& message : kept) message = nullptr;
  };
  deliver();
  deliver();
  parse();  // queues and pools grow once
  int64_t beside = bench::AllocationsOf(deliver) - bench::AllocationsOf(parse);
  dispatch.Dispose();
  return ToText(beside);
}
