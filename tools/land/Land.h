#pragma once
// What the land is like at each place. Places are (x, z) in the map's units.
#include <glm/glm.hpp>
#include <vector>

namespace land {

using glm::vec2;
using glm::vec3;

constexpr int kSize = 1400, kTile = 100, kTiles = kSize / kTile;
constexpr float kGround = 105, kWater = 104.75f, kDeep = 2.5f;  // no bed lies deeper below the water
constexpr vec2 kHome{685, 432};                                 // the player's castle: between a bay, a lake and a range
constexpr vec2 kStage{500, 500};                                // a glade, where stored battles play
constexpr vec2 kThrone{783, 512};                               // and one for the royal city

// A value for each whole place, and what lies between them.
class Field {
 public:
  explicit Field(float value = 0) : values_((kSize + 1) * (kSize + 1), value) {}
  float& At(int x, int z) { return values_[z * (kSize + 1) + x]; }
  float operator()(vec2 place) const;

 private:
  std::vector<float> values_;
};

// Smooth values from about -1 to 1, with bumps of that size and finer ones on them.
float Noise(vec2 place, float size, int octaves, int seed);

struct Land {
  enum class Kind { Open = 0, Sea = 7, Mountain = 8, Fresh = 9 };  // as the navigation's areas

  Land();

  Field height;
  Field sea, fresh, range;  // how far it is to each; below 0 inside
  Field dry;                // 0 to 1
  Field wood;               // trees stand where this is above 0
  Field road{99};           // how far it is to the middle of one, as long as that is near
  std::vector<std::vector<vec2>> roads;
  std::vector<std::pair<vec2, vec2>> bridges;  // from bank to bank
  std::vector<vec2> sites;                     // where the server puts castles, mines and monsters

  static bool IsGlade(vec2 place) { return glm::distance(place, kStage) < 13 || glm::distance(place, kThrone) < 16; }
  float Water(vec2 place) const { return std::min(sea(place), fresh(place)); }
  // How far it is to land that is blocked.
  float Room(vec2 place) const { return std::min(Water(place), range(place)) - 1.5f; }
  Kind KindAt(vec2 place) const;
  vec3 Normal(vec2 place, float reach) const;

 private:
  void Shape(int x, int z);
  void LayRoad(vec2 from, vec2 to);
};

}  // namespace land
