/*
 * Writes the map's files: meshes as .glb with a prefab each, and the lists of what stands on each
 * tile. Callers get an instance from `Place`, which numbers assets as they first appear, and put
 * it into a tile or into `patches` themselves. `Catalogue::Save` comes last, since it writes the
 * lists as they are at that moment. Files go below content/land, relative to the working
 * directory.
 */
#include "tools/land/Catalogue.h"

#include <filesystem>
#include <fstream>
#include <sstream>

#include "host/libraries/TinyGltf.h"

namespace land {
namespace {

// The view levels of each of Catalogue::Levels.
constexpr std::pair<int, int> kLevels[] = {{0, 7}, {0, 3}, {4, 5}, {6, 7}, {0, 6}, {0, 3}};

// Appends a list to the one buffer and describes it with a view and an accessor. Each call adds
// exactly one of both, so their indices are equal and the view's can be returned as the
// accessor's.
template <class T>
int AddList(tinygltf::Model& model, const std::vector<T>& list, int type, int component) {
  std::vector<unsigned char>& data = model.buffers[0].data;
  tinygltf::BufferView& view = model.bufferViews.emplace_back();
  view.buffer = 0;
  // Read before the insertion below, while the size is still where this list starts.
  view.byteOffset = data.size();
  view.byteLength = list.size() * sizeof(T);
  auto* bytes = reinterpret_cast<const unsigned char*>(list.data());
  data.insert(data.end(), bytes, bytes + view.byteLength);
  tinygltf::Accessor& accessor = model.accessors.emplace_back();
  accessor.bufferView = int(model.bufferViews.size()) - 1;
  accessor.count = list.size();
  accessor.type = type;
  accessor.componentType = component;
  // Bytes are colours here: 255 is read as 1.
  accessor.normalized = component == TINYGLTF_COMPONENT_TYPE_UNSIGNED_BYTE;
  return accessor.bufferView;
}

}  // namespace

void Write(const std::string& path, std::string_view content) {
  std::filesystem::create_directories(std::filesystem::absolute(path).parent_path());
  // Flushed before the test, so that an error held back by the stream's buffer is noticed too.
  if (!std::ofstream(path, std::ios::binary).write(content.data(), std::ssize(content)).flush())
    throw std::runtime_error(path + " can't be written");
}

void Mesh::Save(const std::string& name, const std::string& material, bool castsShadows) const {
  // The file's x points the other way, and so its triangles run.
  Mesh file = *this;
  // Works on the copy, so the mesh itself can be saved again or added to.
  for (auto* list : {&file.positions, &file.normals})
    for (vec3& v : *list) v.x = -v.x;
  // Turning the whole list round reverses each triangle: 0 1 2, 3 4 5 becomes 5 4 3, 2 1 0.
  // Mirroring alone would leave them facing backwards.
  std::ranges::reverse(file.indices);

  tinygltf::Model model;
  model.buffers.emplace_back();
  model.nodes.emplace_back().mesh = 0;
  model.scenes.emplace_back().nodes = {0};
  tinygltf::Primitive& part = model.meshes.emplace_back().primitives.emplace_back();
  part.mode = TINYGLTF_MODE_TRIANGLES;
  part.attributes["POSITION"] = AddList(model, file.positions, TINYGLTF_TYPE_VEC3, TINYGLTF_COMPONENT_TYPE_FLOAT);
  // Normals and uvs may be left out, but positions, colours and indices are written in any case.
  if (!normals.empty()) part.attributes["NORMAL"] = AddList(model, file.normals, TINYGLTF_TYPE_VEC3, TINYGLTF_COMPONENT_TYPE_FLOAT);
  if (!uvs.empty()) part.attributes["TEXCOORD_0"] = AddList(model, uvs, TINYGLTF_TYPE_VEC2, TINYGLTF_COMPONENT_TYPE_FLOAT);
  part.attributes["COLOR_0"] = AddList(model, colors, TINYGLTF_TYPE_VEC4, TINYGLTF_COMPONENT_TYPE_UNSIGNED_BYTE);
  // Indices go last: at two bytes each, they could put a list after them off the four-byte steps
  // that floats need.
  part.indices = AddList(model, file.indices, TINYGLTF_TYPE_SCALAR, TINYGLTF_COMPONENT_TYPE_UNSIGNED_SHORT);
  std::ostringstream bytes;
  tinygltf::TinyGLTF().WriteGltfSceneToStream(&model, bytes, false, true);
  Write("content/land/" + name + ".glb", bytes.str());

  Json renderer{{"materials", {material}}, {"castShadows", castsShadows ? "On" : "Off"}};
  Write("content/land/" + name + ".prefab",
        Json{{"components", {{"MeshFilter", {{"mesh", name + ".glb"}}}, {"MeshRenderer", renderer}}}}.dump());
}

// Row by row, so that tile (x, z) lies at x + kTiles * z, the same number that `Save` gives it as
// its id.
Catalogue::Catalogue() {
  for (int z = 0; z < kTiles; ++z)
    for (int x = 0; x < kTiles; ++x) tiles.push_back({x, z});
}

// Returns the instance without storing it. Type, centre and radius are kept from the first call
// for an asset; later calls with the same name don't change them.
Json Catalogue::Place(const std::string& asset, Type type, Kind kind, Levels levels, vec3 position, vec3 centre, float radius,
                      int flags) {
  // The size is taken before the insertion, so ids start at 1. For a known name nothing is
  // inserted and its old id comes back.
  auto [id, fresh] = ids_.emplace(asset, int(ids_.size()) + 1);
  if (fresh)
    assets_.push_back({{"Guid", id->second},
                       {"AssetType", type},
                       {"ResName", asset},
                       {"Radius", std::ceil(radius)},
                       {"LocalCenterOffset", ToJson(centre)}});
  return {
      {"AssetGuid", id->second}, {"Pos", ToJson(position)}, {"Flags", flags}, {"ResType", kind}, {"ViewLodConfigIndex", levels}};
}

void Catalogue::Save() const {
  Json map{{"WorldSize", kSize},
           {"TileSize", kTile},
           {"TileCountInAxis", kTiles},
           {"ResList", assets_},
           {"MergedBatchingObjectList", patches}};
  // The order is that of `Levels`, whose number an instance stores as its index. The mask has a
  // bit for each level from least to most: 4 to 5 gives 64 - 16 = 48, bits 4 and 5.
  for (auto [least, most] : kLevels)
    map["ViewLodConfigList"].push_back({{"minViewLod", least}, {"maxViewLod", most}, {"viewLodMask", (2 << most) - (1 << least)}});
  for (const Tile& tile : tiles) {
    std::string file = "Tile_" + tile.Name() + ".asset";
    Json data{{"tileName", tile.Name()}, {"singleAssetInstances", tile.singles}, {"viewlodAssetInstances", tile.levelled}};
    Write("content/land/" + file, Json{{"SceneTileDataV3", data}}.dump());
    // Tile (3, 2) gets the id 3 + 14 * 2 = 31. The corner's y is the map's z.
    map["TileList"].push_back({{"tileId", tile.x + kTiles * tile.z},
                               {"tileX", tile.x},
                               {"tileZ", tile.z},
                               {"anchorPosition", {tile.Corner().x, kGround, tile.Corner().y}},
                               {"data", file}});
  }
  Write("content/land/BigSceneData.asset", Json{{"TiledSceneDataV3", map}}.dump());
}

}  // namespace land
