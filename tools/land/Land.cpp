/*
 * Makes the land from a few drawn lines and noise. `Shape` fills the fields for each whole place:
 * first the distances to sea, fresh water and ranges, and from them height, dryness and woods.
 * `LayRoad` then searches ways between towns through the finished distances, and adds roads and
 * bridges. The other methods only read the fields, and take a distance below 0 as inside.
 */
#include "tools/land/Land.h"

#include <algorithm>
#include <queue>
#include <thread>

#define STB_PERLIN_IMPLEMENTATION
#include <stb_perlin.h>

namespace land {
namespace {

// A line of points, each with half the width of what runs along it.
using Course = std::vector<vec3>;

const Course kRanges[] = {
    {{520, 540, 10}, {600, 548, 30}, {700, 560, 42}, {810, 610, 46}, {900, 720, 30}, {930, 800, 8}},
    {{250, 760, 10}, {330, 880, 44}, {440, 1000, 50}, {600, 1090, 36}, {720, 1110, 8}},
    {{1010, 330, 8}, {1090, 420, 36}, {1150, 560, 34}, {1160, 640, 8}},
    {{880, 1000, 8}, {980, 1040, 34}, {1090, 990, 10}},
    {{300, 400, 8}, {350, 470, 26}, {340, 560, 8}},
};
const Course kWaters[] = {
    {{712, 446, 15}, {728, 456, 20}},  // the lake by the castle, its brook and its way to the bay
    {{730, 530, 1}, {742, 495, 2.2f}, {728, 456, 2.8f}, {700, 400, 3}, {650, 372, 3.5f}, {600, 320, 5}},
    {{640, 800, 34}, {700, 850, 48}, {770, 860, 24}},
    {{500, 1000, 1}, {560, 890, 2.5f}, {640, 800, 3.5f}, {480, 700, 4}, {300, 660, 5}, {60, 640, 7}},
    {{860, 630, 1}, {980, 680, 3}, {1090, 780, 4}, {1380, 830, 7}},
    {{960, 1010, 1}, {860, 1130, 3}, {830, 1380, 6}},
    {{900, 400, 12}, {930, 440, 22}},
    {{420, 330, 14}, {400, 300, 9}},
};
const Course kBays[] = {
    {{560, 0, 150}, {570, 220, 75}, {590, 330, 42}},
    {{1400, 1200, 170}, {1150, 1120, 40}},
    {{0, 1150, 150}, {230, 1050, 40}},
};
constexpr vec2 kTowns[] = {{685, 430}, {800, 400}, {1000, 520}, {1020, 860}, {800, 980},
                           {560, 960}, {470, 620}, {520, 440},  {400, 240},  {880, 230}};
constexpr std::pair<int, int> kRoads[] = {{0, 1}, {1, 2}, {2, 3}, {3, 4}, {4, 5}, {5, 6}, {6, 7}, {7, 0}, {7, 8}, {1, 9}};

// How far along the line the point nearest to the place lies, 0 to 1.
float Along(vec2 place, vec2 from, vec2 to) {
  // The foot of the perpendicular, held between the two ends. The points must differ, or this
  // divides by zero.
  return std::clamp(glm::dot(place - from, to - from) / glm::dot(to - from, to - from), 0.0f, 1.0f);
}

// How far it is to the edge of the nearest course, below 0 inside it. Half the width is mixed
// along the line: midway between widths 12 and 22 it is 17, so a place 20 from there gives 3, and
// one 10 from there gives -7.
template <size_t count>
float Distance(vec2 place, const Course (&courses)[count]) {
  float least = kSize;
  for (const Course& course : courses)
    for (size_t i = 1; i < course.size(); ++i) {
      vec3 nearest = glm::mix(course[i - 1], course[i], Along(place, course[i - 1], course[i]));
      least = std::min(least, glm::distance(place, vec2(nearest)) - nearest.z);
    }
  return least;
}

// Crests, which break into finer ones the higher they are; 0 to 1.
float Ridges(vec2 place) {
  float sum = 0, weight = 1, size = 30;
  for (int octave = 0; octave < 4; ++octave, size *= 0.5f) {
    // Highest where the noise passes through 0, and down to 0 where it reaches 0.8 either way;
    // that makes lines of crests instead of round hills.
    float crest = 1 - std::min(std::abs(Noise(place, size, 1, 40 + octave)) * 1.25f, 1.0f);
    sum += crest * crest * weight * size / 30;
    // The next, finer crests count fully where this one is at least two thirds, and fade towards
    // the valleys.
    weight = std::min(crest * 1.5f, 1.0f);
  }
  // The sum can reach 1.875, which gives about 1.1 here, so `Shape` caps the result at 1.
  return sum / 1.7f;
}

}  // namespace

float Field::operator()(vec2 place) const {
  // Stays just below kSize, because the next column and row are read as well: 1400 becomes
  // 1399.999, which lies between 1399 and 1400. Places off the map get the value at its edge.
  place = glm::clamp(place, 0.0f, kSize - 0.001f);
  const float* low = &values_[int(place.y) * (kSize + 1) + int(place.x)];
  const float* high = low + kSize + 1;
  vec2 part = glm::fract(place);
  return std::lerp(std::lerp(low[0], low[1], part.x), std::lerp(high[0], high[1], part.x), part.y);
}

// Each octave is about half as large and half as strong as the one before. The seeds run
// downwards: three octaves from seed 1 use 3, 2 and 1.
float Noise(vec2 place, float size, int octaves, int seed) {
  float sum = 0, weight = 1.4f;
  for (place /= size; octaves-- > 0; place *= 2.07f, weight *= 0.5f)
    sum += weight * stb_perlin_noise3_seed(place.x, place.y, 0.37f, 0, 0, 0, seed + octaves);
  return sum;
}

Land::Land() {
  {
    // The threads are joined where this block ends, so the roads find the fields complete. Each
    // takes every fourth row, and `Shape` writes to its own place alone, so no lock is needed.
    std::vector<std::jthread> threads;
    for (int first = 0, count = 4; first < count; ++first)
      threads.emplace_back([=, this] {
        for (int z = first; z <= kSize; z += count)
          for (int x = 0; x <= kSize; ++x) Shape(x, z);
      });
  }
  for (auto [from, to] : kRoads) LayRoad(kTowns[from], kTowns[to]);
}

// Fills the fields at one place. It runs on several threads at once, so it must not write to other
// places or read fields there.
void Land::Shape(int x, int z) {
  // The bent place is used for distances to the drawn lines, so that their straight pieces wander.
  vec2 place(x, z), bent = place + 11.0f * vec2(Noise(place, 60, 3, 1), Noise(place, 60, 3, 5));
  vec2 out = glm::abs(bent - kSize * 0.5f);
  // A square with round corners: at the middle of an edge it is 575 - 700 = -125 before the noise,
  // which is sea.
  float island = 575 - std::cbrt(out.x * out.x * out.x + out.y * out.y * out.y) + 75 * Noise(place, 230, 4, 10);
  // Below 0 within 40 units of the map's edge. As the least value counts, a border of sea remains
  // whatever the noise does.
  float rim = float(std::min({x, z, kSize - x, kSize - z}) - 40);
  float toSea = sea.At(x, z) = std::min({island, rim, Distance(bent, kBays) + 9 * Noise(place, 38, 3, 15)});
  float toFresh = fresh.At(x, z) = Distance(bent, kWaters);
  float toWater = std::min(toSea, toFresh);
  // The second value keeps ranges off the water: a place can be inside a range only if it is more
  // than 3 units from any water.
  float toRange = range.At(x, z) = std::max(Distance(bent, kRanges) + 9 * Noise(place, 30, 2, 20), 3 - toWater);

  // The water's edge lies half a unit below the flat land's; beds fall fast at first.
  float bed = (kDeep + kGround - kWater) * (1 - std::exp(std::min(toWater, 0.0f) / (toSea < toFresh ? 8 : 3)));
  // 0 at the foot of a range, a half at 15 units inside, and 1 from 30 on.
  float rise = glm::smoothstep(0.0f, 30.0f, -toRange);
  // Beds sink towards kDeep below the water and ranges rise up to 19.5 above the ground. The two
  // never meet, as ranges keep off the water.
  height.At(x, z) = kGround - bed + (rise > 0 ? 19.5f * std::pow(rise, 0.75f) * (0.08f + 0.92f * std::min(Ridges(bent), 1.0f)) : 0);

  // Fresh water takes up to 0.7 away, fading over some 30 units.
  float drought = Noise(place, 190, 4, 25) * 1.3f + 0.15f - 0.7f * std::exp(-std::max(toFresh, 0.0f) / 30);
  float patches = 0.2f + 0.42f * Noise(place, 19, 3, 28);
  // Land near the castle is greener, but the small dry patches still show there, as the greater
  // value wins.
  dry.At(x, z) = std::clamp(std::max(drought - 1.2f * std::exp(-glm::distance(place, kHome) / 90), patches), 0.0f, 1.0f);
  float grove = 1.1f * std::exp(-glm::distance(place, kHome + vec2(-9, 3)) / 7);
  float thick = Noise(place, 52, 4, 30) - 0.3f - 0.4f * dry.At(x, z) + 0.45f * std::exp(-std::abs(toRange) / 14) + grove;
  float copse = (Noise(place, 11, 2, 35) - 0.74f) * 0.9f;
  // The least value decides, so woods also need more than 9 units to the sea and 2 to fresh water,
  // and climb at most 7 units into a range.
  wood.At(x, z) = std::min({std::max(thick, copse), (toSea - 9) / 12, (toFresh - 2) / 6, (toRange + 7) / 12});
}

// The cheapest way over a coarse grid, made smooth. It keeps away from mountains and the sea, and crosses rivers where they
// are narrow.
void Land::LayRoad(vec2 from, vec2 to) {
  constexpr int step = 5, across = kSize / step;
  // Rounds down to the cell's corner. The towns lie on multiples of 5, so going to a cell and back
  // returns the town itself.
  auto cellOf = [](vec2 place) { return int(place.y / step) * across + int(place.x / step); };
  auto placeOf = [](int cell) { return vec2(cell % across, cell / across) * float(step); };
  std::vector<float> cost(across * across, 1e9f);
  std::vector<int> next(cost.size(), -1);
  // The queue gives out its greatest entry, so costs go in negated and the cheapest comes first.
  std::priority_queue<std::pair<float, int>> open;
  cost[cellOf(to)] = 0;
  // Searches from the end backwards, so that `next` leads forwards from the start. A cell may be
  // queued several times; its dearer entries come out later and improve nothing.
  for (open.push({0, cellOf(to)}); open.top().second != cellOf(from);) {
    int cell = open.top().second;
    open.pop();
    for (int other : {-across - 1, -across, -across + 1, -1, 1, across - 1, across, across + 1}) {
      vec2 place = placeOf(other += cell);
      // This also keeps the search on the grid: the border of sea stops it long before a
      // neighbour's number could leave the map.
      if (sea(place) < 12 || range(place) < 5) continue;
      // Five units through water cost 70, and on land about 8, so a road goes a long way round for
      // a narrow crossing.
      float toil = fresh(place) < 6 ? 14 : 1.6f + Noise(place, 35, 1, 50);
      float sum = cost[cell] + toil * glm::distance(place, placeOf(cell));
      if (sum < cost[other]) {
        cost[other] = sum;
        next[other] = cell;
        open.push({-sum, other});
      }
    }
    // Must come before the loop's condition, which looks at the top of the queue.
    if (open.empty()) throw std::runtime_error("two towns have no way between them");
  }

  std::vector<vec2> way;
  for (int cell = cellOf(from); cell >= 0; cell = next[cell]) {
    // Adds the middle between two cells, so that smoothing and bridges have finer steps to work
    // with.
    if (!way.empty()) way.push_back((way.back() + placeOf(cell)) * 0.5f);
    way.push_back(placeOf(cell));
  }
  // The first and last points stay, so roads still meet in their towns.
  for (int pass = 0; pass < 8; ++pass)
    for (size_t i = 1; i + 1 < way.size(); ++i) way[i] = (way[i - 1] + way[i] + way[i + 1]) / 3.0f;
  // Bridges are straight, so that marches can keep to their middle.
  for (size_t i = 1; i < way.size(); ++i) {
    // The last point before the water. The loop below moves on to the first one at least 3 units
    // away from it, or to the road's end.
    const size_t first = i - 1;
    while (fresh(way[i]) < 3 && i + 1 < way.size()) ++i;
    // The loop didn't move, so there is no water here.
    if (i == first + 1) continue;
    way[first] = glm::round(way[first]);
    way[i] = glm::round(way[i]);
    // Spreads the points in between evenly: from 10 to 14, point 11 lies a quarter of the way.
    for (size_t at = first + 1; at < i; ++at) way[at] = glm::mix(way[first], way[i], float(at - first) / float(i - first));
    bridges.push_back({way[first], way[i]});
  }
  // Each point updates a square of 8 units around it with the distance to the piece that ends
  // there. The least value stays, so roads can overlap; farther away the field keeps its 99.
  for (size_t i = 1; i < way.size(); ++i)
    for (int z = int(way[i].y) - 8; z <= int(way[i].y) + 8; ++z)
      for (int x = int(way[i].x) - 8; x <= int(way[i].x) + 8; ++x) {
        vec2 place(x, z), nearest = glm::mix(way[i - 1], way[i], Along(place, way[i - 1], way[i]));
        road.At(x, z) = std::min(road.At(x, z), glm::distance(place, nearest));
      }
  roads.push_back(std::move(way));
}

// Blocked land reaches 1.5 units beyond the edge of water or range, and the nearer of the two
// names it. With a range 1 away and water 4 away, it is a mountain.
Land::Kind Land::KindAt(vec2 place) const {
  if (Room(place) > 0) return Kind::Open;
  if (range(place) < Water(place)) return Kind::Mountain;
  return sea(place) < fresh(place) ? Kind::Sea : Kind::Fresh;
}

// Compares heights `reach` to either side: flat land gives (0, 1, 0), and land that rises with x
// leans towards smaller x. A larger reach smooths out small bumps.
vec3 Land::Normal(vec2 place, float reach) const {
  vec2 x(reach, 0), z(0, reach);
  return glm::normalize(vec3(height(place - x) - height(place + x), 2 * reach, height(place - z) - height(place + z)));
}

}  // namespace land
