#pragma once
// Who lives in the zoo, as the studio wants it.
#include <deque>

#include "army/home/HomeAIMod.h"
#include "host/base/Format.h"
#include "host/base/Math.h"
#include "resources/testing/ResourcesTest.h"

namespace Beings {

using namespace ECS;
using host::Format, host::GameObject;

inline constexpr int kLength = 40, kMost = 6;
inline constexpr const char *kClips[] = {"idle", "run", "attack"}, *kModels[] = {"Man.asset", "Stone.asset"};
inline constexpr float kGround = 105, kWest = 1000;
inline constexpr int64_t kPond = 77;
inline constexpr const char *kFigures[] = {"Man.asset", "Bearer.asset", "Stone.asset", "Lancer.asset", "Mecha.asset"},
                            *kEffects[] = {"Smoke.prefab", "Glow.prefab", "Sparks.asset", "Flames.asset", "Absent.prefab"};

// What is loaded for them, in the content's first or second edition.
Velkin::Resources::ResourcesTest::Files AllFiles(int edition);

// What somebody bears: an effect, or a mark on the ground.
struct Rider {
  const char* asset = nullptr;
  bool follows = true, onHand = false, turns = false, grows = false, onGround = false, links = false;
  bool visible = true;
  std::optional<host::Color> color;
  float size = 1;
  double until = 0;  // in the world's time: 0 for no end, or a negative number where its asset tells

  Entity entity;
  int overdue = 0;
};

// What flies at somebody.
struct Shot {
  Entity entity;
  int target = 0;
  Vec3 at{0};
  float speed = 0;  // at most
};

// What somebody does who has arrived. Of all others, he stays.
enum class Fate { Stays, Leaves, WalksOn, Last = 7 };

// One of them, as the studio wants it.
struct Being {
  int number = 0, bearer = 0;
  const char* figure = nullptr;
  Vec3 place{0};
  float turn = 0, size = 1;
  host::Color color;
  bool visible = true, onHand = false;
  const char* clip = kClips[0];  // that goes on
  std::vector<Rider> riders;
  int arms = 0;   // torches in his hand
  int songs = 0;  // that he sings without end

  Entity entity, horse;
  float speed = 0;  // while it walks
  bool patrols = false;
  int moved = 0;                              // the frame in which it last was put elsewhere
  int paired = 0;                             // for how many frames his horse has been there, too
  Fate fate = Fate::Stays;                    // what comes of its arrival
  double swells = 0, flashes = 0;             // until when
  std::deque<std::pair<double, Vec3>> track;  // where it was lately
};

// One who walks through the home base.
struct Resident {
  int number = 0;
  const char* model = nullptr;
  Vec3 place{0};
  host::Color color;
  bool visible = true;

  HomeAIMod::Agent agent;
};

// An effect that burns alone.
struct Beacon {
  int number = 0;
  const char* asset = nullptr;
  Vec3 place{0};
  float size = 1;
  bool visible = true;
};

// Scenery of three pieces, some of which stand in a clearing.
struct Fence {
  bool stands = false, shows = true;
  Vec3 place{0}, clearing{0};
  float size = 1, cleared = 0;
};

// Everything that the studio wants.
struct Wanted {
  std::vector<Being> beings;
  std::vector<Resident> residents;
  std::vector<Beacon> beacons;
  float fishes = 0;  // their share; 0 without a pond
  bool pondShows = true;
  Fence fence;
  int quality = 3, edition = 0;
};

}  // namespace Beings
