#pragma once
// What the server knows of the land; tools/land writes it down. Places are in map units.
#include <cmath>
#include <string>
#include <vector>

namespace sample {

struct Place {
  double x = 0, y = 0;

  Place operator+(Place other) const { return {x + other.x, y + other.y}; }
  bool operator==(const Place&) const = default;
};

inline double Distance(Place a, Place b) { return std::hypot(a.x - b.x, a.y - b.y); }
inline Place Between(Place a, Place b, double share) { return {std::lerp(a.x, b.x, share), std::lerp(a.y, b.y, share)}; }

class Ground {
 public:
  // Where a building has room.
  struct Site {
    Place place;
    std::vector<size_t> targets;  // sites that a march reaches in a straight line
  };

  Ground();

  const std::vector<Site>& Sites() const { return sites_; }  // the player's first
  double Room(Place place) const;                            // how far it is to water or rock; below 0 in them
  bool Wooded(Place place) const { return At(place) >= 128; }
  // The corners of a short way around water and rock and over bridges, both ends included; none where there is no way.
  std::vector<Place> Way(Place from, Place to) const;

 private:
  unsigned char At(Place place) const;
  bool Straight(Place from, Place to) const;

  std::vector<Site> sites_;
  std::vector<std::pair<Place, Place>> bridges_;  // from bank to bank, over their middle
  std::string room_;
};

}  // namespace sample
