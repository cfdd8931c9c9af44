#pragma once
// The files of the map, and its lists of what stands where.
#include <nlohmann/json.hpp>
#include <string>

#include "tools/land/Land.h"

namespace land {

using Json = nlohmann::json;

inline Json ToJson(vec3 v) { return {std::round(v.x * 100.0) / 100, std::round(v.y * 100.0) / 100, std::round(v.z * 100.0) / 100}; }
void Write(const std::string& path, std::string_view content);

struct Mesh {
  std::vector<vec3> positions, normals;
  std::vector<vec2> uvs;
  std::vector<glm::u8vec4> colors;
  std::vector<uint16_t> indices;

  // Clockwise, seen from the front.
  void Triangle(int a, int b, int c) { indices.insert(indices.end(), {uint16_t(a), uint16_t(b), uint16_t(c)}); }
  // Writes NAME.glb, and NAME.prefab that shows it.
  void Save(const std::string& name, const std::string& material, bool castsShadows) const;
};

struct Tile {
  int x, z;
  Json singles = Json::array(), levelled = Json::array();

  vec2 Corner() const { return vec2(x, z) * float(kTile); }
  std::string Name() const { return std::to_string(x) + "_" + std::to_string(z); }
};

class Catalogue {
 public:
  enum class Type { Template = 0, Patch = 3 };
  enum class Kind { Other = 0, Terrain = 1, FarTerrain = 2, River = 3, Ocean = 4, Tree = 5, Grass = 6, Road = 7 };
  enum class Levels { All, Near, Middle, Far, Woods, Close };  // of the view

  Catalogue();

  std::vector<Tile> tiles;
  Json patches = Json::array();

  // An instance of an asset, whose sphere lies `centre` from where it stands.
  Json Place(const std::string& asset, Type type, Kind kind, Levels levels, vec3 position, vec3 centre, float radius,
             int flags = 0);
  void Save() const;

 private:
  Json assets_ = Json::array();
  std::map<std::string, int> ids_;
};

void MakeTerrain(const Land& land, Catalogue& catalogue);
void MakePlants(const Land& land, Catalogue& catalogue);

}  // namespace land
