#pragma once
// What there is on the sample map: castles and mines on all usable land, and marches on their way between them.
#include <cstdint>
#include <vector>

#include "game/map_sync.pb.h"

namespace sample {

using wire::SlgGame::Message::MapObject;

// A place in hundredths of a map unit, as all messages give it.
struct Place {
  double x = 0, y = 0;
};

// The part of the map that a player looks at.
struct View {
  Place center;
  double half = 0;  // of its width and height
  bool Has(Place place) const;
};

struct Thing {
  enum Type { Castle = 1, March = 2, Mine = 3 };  // as the client knows them
  int64_t id;
  Type type;
  int64_t owner;        // the castle's id, also of its marches
  Place place;          // a march starts here
  int32_t version = 1;  // grows with every change

  // Marches only. Times in seconds since 1970.
  Place target;
  double start = 0, reach = 0;
  bool back = false;
};

class World {
 public:
  explicit World(double now);

  // Turns the marches that have arrived and returns them.
  std::vector<const Thing*> Advance(double now);
  std::vector<const Thing*> Seen(const View& view, double now) const;
  // None for an id that isn't there.
  const Thing* Find(int64_t id) const;
  const Thing& OwnCastle() const { return things_[0]; }

  static Place At(const Thing& thing, double now);
  static void Describe(const Thing& thing, double now, MapObject& object);

 private:
  void Send(Thing& march, double now);

  std::vector<Thing> things_;  // by id, from 1 on
};

}  // namespace sample
