// The ground, the water on it and the roads over it.
#include "host/libraries/Stb.h"
#include "tools/land/Catalogue.h"

namespace land {
namespace {

using Type = Catalogue::Type;
using Kind = Catalogue::Kind;
using Levels = Catalogue::Levels;

constexpr vec3 kMiddle{kTile / 2, 0, kTile / 2};
// Counted from kMiddle, it has to reach the corners of the tile, which are 0.707 of kTile away:
// 70.7 if that is 100.
constexpr float kTileRadius = 74;

// Callers may pass shares outside 0 to 1. Adding a half before the cut to whole numbers rounds to
// the nearest: 0.5 becomes 128.
glm::u8vec4 Bytes(glm::vec4 shares) { return glm::clamp(shares, 0.0f, 1.0f) * 255.0f + 0.5f; }

// How much dry land, sand, rock and snow lie over the grass.
glm::u8vec4 Weights(const Land& land, vec2 place) {
  // The four shares are independent and needn't add up to 1. With no roughness, sand is full up to
  // 1.5 from the sea and gone at 6.5; on flat ground rock starts at a height of 1.6, and snow goes
  // from 10 to 14. Steep ground gains rock and loses snow.
  float high = land.height(place) - kGround, steep = 1 - land.Normal(place, 1.5f).y, rough = Noise(place, 9, 2, 60);
  float sand = std::max((6.5f + 3 * rough - land.sea(place)) / 5, (1.6f + rough - land.fresh(place)) / 3);
  float foot = 0.6f * std::exp(-std::abs(land.range(place) + 3) / 5);
  return Bytes({land.dry(place) + foot, sand, high < 0 ? 0 : (high - 1.6f + rough) / 3.5f + steep * 1.5f,
                (high - 10 + 2 * rough) / 4 - steep * 0.5f});
}

// A grid, without what lies too deep to be seen. A skirt hides the gaps to a coarser neighbour.
Mesh Ground(const Land& land, const Tile& tile, int cells) {
  Mesh mesh;
  // Finds a vertex again by its grid place, so that cells share it. The hem is a second, lower
  // vertex at the same place and needs a key of its own.
  std::map<std::tuple<int, int, bool>, int> known;
  auto placeOf = [&](int x, int z) { return tile.Corner() + vec2(x, z) * float(kTile) / float(cells); };
  auto high = [&](int x, int z) { return land.height(placeOf(x, z)) - kGround; };
  auto vertex = [&](int x, int z, bool hem = false) {
    // The size before the insertion is the index of the new vertex. This holds only while each new
    // key adds exactly one position and one colour.
    auto [at, fresh] = known.emplace(std::tuple(x, z, hem), int(known.size()));
    if (fresh) {
      vec2 local = placeOf(x, z) - tile.Corner();
      mesh.positions.push_back({local.x, high(x, z) - (hem ? 3 : 0), local.y});
      mesh.colors.push_back(Weights(land, placeOf(x, z)));
    }
    return at->second;
  };
  // The order of the two ends decides which way the wall faces. The calls below go round the tile
  // so that each skirt faces outwards, with the same winding as the ground.
  auto skirt = [&](int x0, int z0, int x1, int z1) {
    int a = vertex(x0, z0), b = vertex(x1, z1), c = vertex(x1, z1, true), d = vertex(x0, z0, true);
    mesh.Triangle(a, b, c);
    mesh.Triangle(a, c, d);
  };
  for (int z = 0; z < cells; ++z)
    for (int x = 0; x < cells; ++x) {
      // One corner above nine tenths of kDeep is enough to keep the cell. A cell left out gets no
      // skirt either.
      bool seen = std::max({high(x, z), high(x + 1, z), high(x, z + 1), high(x + 1, z + 1)}) > -0.9f * kDeep;
      if (!seen && (x > 0 || z > 0)) continue;  // no mesh is empty
      int a = vertex(x, z), b = vertex(x, z + 1), c = vertex(x + 1, z + 1), d = vertex(x + 1, z);
      // The fold follows the crest, and in a river the bed: no dam from bank to bank.
      const float rising = high(x, z) + high(x + 1, z + 1), falling = high(x, z + 1) + high(x + 1, z);
      // Heights count from kGround. With a and c at 2 and the others at 0, the fold runs from a to
      // c along the crest; with a and c at -2 it runs the same way, now along the bed.
      if (rising + falling > 0 ? rising >= falling : rising <= falling) {
        mesh.Triangle(a, b, c);
        mesh.Triangle(a, c, d);
      } else {
        mesh.Triangle(a, b, d);
        mesh.Triangle(b, c, d);
      }
      if (z == 0) skirt(x, 0, x + 1, 0);
      if (z == cells - 1) skirt(x + 1, cells, x, cells);
      if (x == 0) skirt(0, z + 1, 0, z);
      if (x == cells - 1) skirt(cells, z, cells, z + 1);
    }
  return mesh;
}

// What ground and water look up by their place, at every level of detail: depth, shade, and x and z of the normal.
void SaveLandPicture(const Land& land) {
  std::vector<glm::u8vec4> pixels;
  // The picture's first row is its top, so the greatest z comes first. Each pixel is one unit of
  // land, sampled at its middle.
  for (int row = kSize - 1; row >= 0; --row)
    for (int column = 0; column < kSize; ++column) {
      vec2 place = vec2(column, row) + 0.5f;
      vec3 normal = land.Normal(place, 0.5f);
      // 0 at kGround and above, 1 at kDeep under the water's surface; Bytes cuts off the rest.
      float depth = (kGround - land.height(place)) / (kDeep + kGround - kWater);
      float shade = 0.6f + 0.11f * Noise(place, 26, 3, 70) -
                    (land.IsGlade(place) ? 0 : 0.42f * glm::smoothstep(-0.04f, 0.12f, land.wood(place)));
      // Far out at sea the shade is constant. The normal's x and z go from -1..1 to 0..1, so level
      // ground gives 128 for both; y follows from them, as the length is 1.
      pixels.push_back(Bytes({depth, land.sea(place) < -20 ? 0.6f : shade, 0.5f + 0.5f * normal.x, 0.5f + 0.5f * normal.z}));
    }
  std::string file;
  auto append = [](void* to, void* bytes, int count) { static_cast<std::string*>(to)->append(static_cast<char*>(bytes), count); };
  stbi_write_png_to_func(append, &file, kSize, kSize, 4, pixels.data(), kSize * 4);
  Write("content/land/land.png", file);
  Write("content/land/land.png.json", R"({"wrap": "clamp", "mips": false})");
}

constexpr float kHalf = 0.8f, kHalfBridge = 1.6f;  // of a road's width; an army walks abreast

// Roads meet in towns, at any angle.
void RoundOff(Mesh& mesh, vec2 end, vec2 way) {
  // A fan over half a circle: step -1 is the centre, and steps 0 to 8 go along the rim by 22.5
  // degrees, from one side of the road over its tip to the other. The way must not be zero, as it
  // is normalized.
  constexpr int kSteps = 8;
  const vec2 out = glm::normalize(way) * kHalf, aside(-out.y, out.x);
  const int first = int(mesh.positions.size());
  for (int i = -1; i <= kSteps; ++i) {
    const float turn = float(i) * std::numbers::pi_v<float> / kSteps;
    const vec2 place = end + (i < 0 ? vec2(0) : aside * std::cos(turn) + out * std::sin(turn));
    mesh.positions.push_back({place.x, 0.02f, place.y});
    mesh.uvs.push_back({i < 0 ? 0 : 1, 0});
    mesh.colors.push_back(Bytes({0, 0, 0, 1}));
    if (i > 0) mesh.Triangle(first, first + i, first + i + 1);
  }
}

// The ribbons that begin on the tile. u runs across them; the red of a vertex tells a bridge.
Mesh Roads(const Land& land, const Tile& tile) {
  Mesh mesh;
  for (const auto& way : land.roads)
    for (size_t i = 0; i + 1 < way.size(); ++i) {
      // A segment belongs to the tile where it starts, so it is drawn once, though it may reach
      // over the tile's edge.
      if (glm::ivec2(way[i] / float(kTile)) != glm::ivec2(tile.x, tile.z)) continue;
      int first = int(mesh.positions.size());
      bool bridge = std::min(land.fresh(way[i]), land.fresh(way[i + 1])) < 0.3f;
      for (size_t at : {i, i + 1}) {
        // Taken from the points before and after, so two segments that meet get the same direction
        // there and their edges join. At the ends of a road the point itself stands in for the
        // missing one; the max keeps the unsigned index from going below zero.
        vec2 ahead = glm::normalize(way[std::min(at + 1, way.size() - 1)] - way[std::max<size_t>(at, 1) - 1]);
        for (float side : {-1, 1}) {
          vec2 local = way[at] + vec2(ahead.y, -ahead.x) * side * (bridge ? kHalfBridge : kHalf) - tile.Corner();
          mesh.positions.push_back({local.x, 0.02f, local.y});
          mesh.uvs.push_back({side, float(at)});
          mesh.colors.push_back(Bytes({bridge, 0, 0, 1}));
        }
      }
      mesh.Triangle(first, first + 2, first + 3);
      mesh.Triangle(first, first + 3, first + 1);
      // Both caps go with the segment they close, so a road of a single segment gets the two of
      // them here.
      if (i == 0) RoundOff(mesh, way[0] - tile.Corner(), way[0] - way[1]);
      if (i + 2 == way.size()) RoundOff(mesh, way[i + 1] - tile.Corner(), way[i + 1] - way[i]);
    }
  return mesh;
}

// Looks at every whole unit, both edges included. The fields are below 0 inside what they measure,
// so a negative result tells that the tile holds some of it.
float Least(const Field& field, const Tile& tile) {
  float least = kSize;
  for (int z = 0; z <= kTile; ++z)
    for (int x = 0; x <= kTile; ++x) least = std::min(least, field(tile.Corner() + vec2(x, z)));
  return least;
}

}  // namespace

// Fills each tile with its ground at three levels of detail, then water, then roads. MakePlants
// later adds to the same singles and relies on what is there.
void MakeTerrain(const Land& land, Catalogue& catalogue) {
  SaveLandPicture(land);
  for (Tile& tile : catalogue.tiles) {
    vec3 corner(tile.Corner().x, kGround, tile.Corner().y);
    bool hilly = Least(land.range, tile) < 0, sea = Least(land.sea, tile) < 0, fresh = Least(land.fresh, tile) < 0;

    Json items;
    // From afar, too, a river has to be wider than a cell.
    for (auto [levels, cells] : {std::pair{Levels::Near, 50}, {Levels::Middle, 40}, {Levels::Far, fresh ? 40 : 16}}) {
      std::string name = "Ground_" + tile.Name() + "_" + std::to_string(items.size());
      // The near level of 50 cells becomes 75 with mountains, stays 50 with water and falls to 25
      // on plain land.
      Ground(land, tile, hilly ? cells * 3 / 2 : sea || fresh ? cells : cells / 2).Save(name, "Ground.mat", hilly);
      // Only the first level, the near one, counts as terrain proper; the size of items also
      // numbers the files from 0 to 2.
      Kind kind = items.empty() ? Kind::Terrain : Kind::FarTerrain;
      Json instance = catalogue.Place(name + ".prefab", Type::Template, kind, levels, corner, kMiddle, kTileRadius);
      items.push_back({{"ViewLodConfigIndex", levels}, {"Instances", Json::array({instance})}});
    }
    tile.levelled.push_back({{"Pos", ToJson(corner + kMiddle)}, {"Radius", kTileRadius}, {"ViewLodMask", 255}, {"Items", items}});

    // A tile gets one sheet of water at most: where sea and river meet, it counts as sea.
    if (sea || fresh)
      tile.singles.push_back(catalogue.Place("Water.prefab", Type::Template, sea ? Kind::Ocean : Kind::River, Levels::All,
                                             {corner.x, kWater, corner.z}, kMiddle, kTileRadius));
    // Tiles where no road segment starts get neither a mesh file nor an entry.
    if (Mesh roads = Roads(land, tile); !roads.indices.empty()) {
      roads.Save("Roads_" + tile.Name(), "Road.mat", false);
      tile.singles.push_back(catalogue.Place("Roads_" + tile.Name() + ".prefab", Type::Template, Kind::Road, Levels::Woods, corner,
                                             kMiddle, kTileRadius));
    }
  }
}

}  // namespace land
