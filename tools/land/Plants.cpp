// Woods and grass as patches of instances, and the blocks of rocks and ruins.
#include <openssl/evp.h>

#include <random>
#include <span>

#include "tools/land/Catalogue.h"

namespace land {
namespace {

using Type = Catalogue::Type;
using Kind = Catalogue::Kind;
using Levels = Catalogue::Levels;

// Nine floats, 36 bytes. Base64 writes them out raw, so the order and size of the fields are part
// of the file's format.
struct Plant {
  vec3 position, degrees, scale;
};

// The seed is fixed and all rolls and shuffles here share it, so one roll more or less changes
// whatever is made after it.
std::mt19937 chance(5);
// Goes in 10,000 steps and stops short of the upper end: Roll(0, 360) gives 359.964 at most.
float Roll(float from = 0, float to = 1) { return from + (to - from) * float(chance() % 10'000) / 10'000; }

std::string Base64(std::span<const Plant> plants) {
  // 36 bytes become 48 characters without padding. The extra one is for the zero that
  // EVP_EncodeBlock adds, and the resize drops it.
  std::string text(plants.size_bytes() / 3 * 4 + 1, 0);
  auto* bytes = reinterpret_cast<const unsigned char*>(plants.data());
  text.resize(EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()), bytes, int(plants.size_bytes())));
  return text;
}

// Halves them until each part is small enough to be loaded and culled as one.
void SavePatches(const std::string& model, Kind kind, std::span<Plant> plants, Catalogue& catalogue) {
  vec3 least(kSize), most(0);
  for (const Plant& plant : plants) {
    least = glm::min(least, plant.position);
    most = glm::max(most, plant.position);
  }
  // Positions are on the ground, so the box is raised and widened for what stands there: plants
  // all at height 10 give one from 9.5 to 12.5.
  vec3 centre = (least + most) * 0.5f + vec3(0, 1, 0), extents = (most - least) * 0.5f + 1.5f;
  if (plants.size() > 1000 || std::max(extents.x, extents.z) > 60) {
    int axis = extents.x > extents.z ? 0 : 2;
    // Reorders the caller's own plants along the longer side. The least of them lies below the
    // centre and the greatest doesn't, so neither part is empty unless all share one place.
    size_t half = std::ranges::partition(plants, [&](const Plant& plant) { return plant.position[axis] < centre[axis]; }).begin() -
                  plants.begin();
    SavePatches(model, kind, plants.first(half), catalogue);
    return SavePatches(model, kind, plants.subspan(half), catalogue);
  }
  std::ranges::shuffle(plants, chance);  // far woods are thinned by index
  // Trees and grass share this count, so a patch has to be pushed before the next one is named.
  std::string name = "Patch_" + std::to_string(catalogue.patches.size()) + ".asset";
  Json patch{{"asset", model + ".asset"},
             {"IsWorldSpace", true},
             {"Bounds", {{"center", ToJson(centre)}, {"extents", ToJson(extents)}}},
             {"Transforms", Base64(plants)}};
  Write("content/land/" + name, Json{{"BatchingAssetObject", patch}}.dump());
  constexpr int kOverride = 1, kEachCulled = 2, kFades = 4, kFalls = 8, kBurns = 16;
  bool tree = kind == Kind::Tree;
  // The radius reaches the corners of the box. The flags add up to 31 for trees and 23 for grass.
  catalogue.patches.push_back(catalogue.Place(name, Type::Patch, kind, tree ? Levels::Woods : Levels::Close, centre, vec3(0),
                                              glm::length(extents),
                                              kOverride | kEachCulled | kFades | kBurns | (tree ? kFalls : 0)));
}

// Rocks at the feet of mountains and on beaches, and now and then a ruin. The map places a block by its quarters.
void SaveBlock(const Land& land, Tile& tile, Catalogue& catalogue) {
  Json parts = Json::array();
  for (int i = 0; i < 260; ++i) {
    vec2 local(Roll(0, kTile), Roll(0, kTile)), place = tile.Corner() + local;
    bool ruin = i < 4 && land.Room(place) > 4 && land.wood(place) < -0.1f &&
                std::ranges::none_of(land.sites, [&](vec2 site) { return glm::distance(site, place) < 5; });
    // Near mountains, where range is between -1 and 2; at the water's edge only even tries count.
    bool rock = std::abs(land.range(place) - 0.5f) < 1.5f || (i % 2 == 0 && std::abs(land.Water(place)) < 1.2f);
    if ((!ruin && !rock) || land.road(place) < 3) continue;
    // Half the turn about the upright axis, as a quaternion takes it, so 3.14 is nearly a whole
    // turn.
    float half = Roll(0, 3.14f);
    // x 60 and z 20 give quarter 1, x 60 and z 70 give 3. The 50 is half a tile only while kTile
    // is 100. Heights count from kGround, where the block is placed.
    parts.push_back({{"IndexInBlock", (local.x >= 50) + 2 * (local.y >= 50)},
                     {"Name", ruin    ? "Ruin.prefab"
                              : i % 3 ? "Rocks.prefab"
                                      : "Boulder.prefab"},
                     {"LocalPos", ToJson({local.x, land.height(place) - kGround, local.y})},
                     {"LocalRot", {0, std::sin(half), 0, std::cos(half)}}});
  }
  if (parts.empty()) return;
  std::string name = "Block_" + tile.Name() + ".prefab";
  Write("content/land/" + name, Json{{"components", {{"ResInfoCarrier", {{"resDatas", parts}}}}}}.dump());
  // Never the first single: its quarters would take the id of the tile's terrain.
  Json block =
      catalogue.Place(name, Type::Template, Kind::Other, Levels::Woods, {tile.Corner().x, kGround, tile.Corner().y}, vec3(0), 76);
  // MakeTerrain has to run before this, as its water and roads take the first place. Without them
  // a copy of the block fills it.
  if (tile.singles.empty()) {
    tile.singles.push_back(block);
    tile.singles[0]["ResType"] = Kind::Terrain;  // which is passed over
  }
  tile.singles.push_back(block);
}

}  // namespace

void MakePlants(const Land& land, Catalogue& catalogue) {
  std::map<std::string, std::vector<Plant>> trees, grass;
  auto plant = [&](vec2 place, float size) {
    return Plant{{place.x, land.height(place), place.y}, {0, Roll(0, 360), 0}, vec3(size, size * Roll(0.88f, 1.18f), size)};
  };
  constexpr float kApart = 1.2f;
  // A grid shaken by less than 0.96 of its 1.2, so neighbours in a row stay at least 0.24 apart.
  for (float z = 0; z < kSize; z += kApart)
    for (float x = 0; x < kSize; x += kApart) {
      vec2 place(x + Roll(0, kApart * 0.8f), z + Roll(0, kApart * 0.8f));
      if (land.Water(place) < 1.5f || land.range(place) < -8 || land.road(place) < 1.4f) continue;
      float wood = land.wood(place), dry = land.dry(place);
      bool open = land.sea(place) > 8 && land.range(place) > 0;
      // The chance of a tree is 0 up to a wood of -0.05, 46% at 0.045 and 92% from 0.14 on. Open
      // ground adds a few lone ones.
      if (Roll() < glm::smoothstep(-0.05f, 0.14f, wood) * 0.92f + (open ? 0.003f : 0)) {
        // Pines gather at the edge of the mountains: the exponential adds 1.1 there and 0.4 at 28
        // away. The roll blurs the border.
        float cold = Noise(place, 110, 2, 80) + 1.1f * std::exp(-std::abs(land.range(place)) / 28) + Roll(-0.3f, 0.3f);
        const char* model = cold > 0.22f                                                 ? "MapPine"
                            : dry + Noise(place, 45, 1, 84) + Roll(-0.25f, 0.25f) > 0.5f ? "MapMaple"
                                                                                         : "MapOak";
        const auto tree = plant(place, Roll(0.75f, 1.05f) + std::clamp(wood, 0.0f, 0.25f));
        // Tested only after the tree has used its rolls, so a glade doesn't shift the later ones.
        // The place gets no grass instead.
        if (!land.IsGlade(place)) trees[model].push_back(tree);
      } else if (open && wood < 0 && Roll() < 0.03f + glm::smoothstep(0.15f, 0.7f, Noise(place, 7, 1, 86)) * 0.7f) {
        grass[Noise(place, 13, 1, 88) > 0.42f + dry ? "MapFlowers" : "MapGrass"].push_back(plant(place, Roll(0.7f, 1.3f)));
      }
    }
  for (auto& [model, plants] : trees) SavePatches(model, Kind::Tree, plants, catalogue);
  for (auto& [model, plants] : grass) SavePatches(model, Kind::Grass, plants, catalogue);
  for (Tile& tile : catalogue.tiles) SaveBlock(land, tile, catalogue);
}

}  // namespace land
