#include "host/assets/ModelReader.h"

#include <glm/gtc/matrix_inverse.hpp>
#include <glm/gtc/type_ptr.hpp>
#include <map>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "host/libraries/TinyGltf.h"

namespace host {
namespace {

struct Broken : std::runtime_error {
  using std::runtime_error::runtime_error;
};

template <class T>
const T& At(const std::vector<T>& list, int index, const char* what) {
  if (index < 0 || size_t(index) >= list.size()) throw Broken(std::string("there is no such ") + what);
  return list[size_t(index)];
}

template <class T>
T ReadAs(const uint8_t* from) {
  T value;
  std::memcpy(&value, from, sizeof value);
  return value;
}

// Calls each(item, component, value) for every number; whole ones as they are, or as parts of 1 where asked.
template <class Each>
size_t ForNumbers(const tinygltf::Model& file, int index, int components, bool normalized, Each each) {
  auto& accessor = At(file.accessors, index, "accessor");
  auto& view = At(file.bufferViews, accessor.bufferView, "buffer view");
  auto& data = At(file.buffers, view.buffer, "buffer").data;
  int size = tinygltf::GetComponentSizeInBytes(uint32_t(accessor.componentType));
  int count = tinygltf::GetNumComponentsInType(uint32_t(accessor.type));
  int stride = accessor.ByteStride(view);
  size_t start = view.byteOffset + accessor.byteOffset;
  if (size < 1 || count < components || stride < size * count || accessor.sparse.isSparse)
    throw Broken("an accessor of a kind that we don't read");
  if (start > data.size() || accessor.count > (data.size() - start + size_t(stride - size * count)) / size_t(stride))
    throw Broken("data is missing");
  for (size_t i = 0; i < accessor.count; ++i) {
    const uint8_t* item = data.data() + start + i * size_t(stride);
    for (int c = 0; c < components; ++c) {
      const uint8_t* at = item + c * size;
      switch (accessor.componentType) {
        case TINYGLTF_COMPONENT_TYPE_FLOAT: each(i, c, double(ReadAs<float>(at))); break;
        case TINYGLTF_COMPONENT_TYPE_UNSIGNED_BYTE: each(i, c, normalized ? *at / 255.0 : double(*at)); break;
        case TINYGLTF_COMPONENT_TYPE_UNSIGNED_SHORT: each(i, c, ReadAs<uint16_t>(at) / (normalized ? 65535.0 : 1.0)); break;
        case TINYGLTF_COMPONENT_TYPE_UNSIGNED_INT: each(i, c, double(ReadAs<uint32_t>(at))); break;
        default: throw Broken("numbers of a kind that we don't read");
      }
    }
  }
  return accessor.count;
}

class Collector {
 public:
  explicit Collector(const tinygltf::Model& file) : file_(file) {}

  Model Collect() {
    if (file_.scenes.empty())
      for (int i = 0; i < int(file_.nodes.size()); ++i) Add(i, glm::dmat4(1), 0);
    else
      for (int node : At(file_.scenes, std::max(file_.defaultScene, 0), "scene").nodes) Add(node, glm::dmat4(1), 0);
    if (model_.positions.empty()) throw Broken("it holds no triangles");
    return std::move(model_);
  }

 private:
  void Add(int index, const glm::dmat4& parent, int depth) {
    // A node may be its own child in a broken file.
    if (depth > 100 || ++nodes_ > file_.nodes.size()) throw Broken("its nodes run in a circle");
    auto& node = At(file_.nodes, index, "node");
    glm::dmat4 own(1);
    if (node.matrix.size() == 16) {
      own = glm::make_mat4(node.matrix.data());
    } else {
      if (node.translation.size() == 3) own = glm::translate(own, glm::make_vec3(node.translation.data()));
      if (node.rotation.size() == 4)
        own *= glm::mat4_cast(glm::dquat(node.rotation[3], node.rotation[0], node.rotation[1], node.rotation[2]));
      if (node.scale.size() == 3) own = glm::scale(own, glm::make_vec3(node.scale.data()));
    }
    own = parent * own;
    if (node.mesh >= 0)
      for (auto& part : At(file_.meshes, node.mesh, "mesh").primitives) AddPart(part, own);
    for (int child : node.children) Add(child, own, depth + 1);
  }

  void AddPart(const tinygltf::Primitive& part, const glm::dmat4& place) {
    if (part.mode != TINYGLTF_MODE_TRIANGLES && part.mode != -1) throw Broken("only triangles are read");
    auto attribute = [&](const char* name) {
      auto found = part.attributes.find(name);
      return found == part.attributes.end() ? -1 : found->second;
    };
    size_t first = model_.positions.size();
    size_t count = ForNumbers(file_, attribute("POSITION"), 3, false, [&](size_t i, int c, double value) {
      if (model_.positions.size() <= first + i) model_.positions.resize(first + i + 1);
      model_.positions[first + i][c] = float(value);
    });
    // Parts without a value keep a plain one, so that all lists stay as long as the positions.
    size_t all = first + count;
    model_.normals.resize(all, Vec3(0, 1, 0));
    model_.uvs.resize(all, Vec2(0));
    model_.colors.resize(all, Color32{255, 255, 255, 255});
    auto within = [&](size_t i) {
      if (i >= count) throw Broken("its lists differ in length");
      return first + i;
    };
    if (int normals = attribute("NORMAL"); normals >= 0)
      ForNumbers(file_, normals, 3, true, [&](size_t i, int c, double value) { model_.normals[within(i)][c] = float(value); });
    if (int uvs = attribute("TEXCOORD_0"); uvs >= 0)
      ForNumbers(file_, uvs, 2, true,
                 [&](size_t i, int c, double value) { model_.uvs[within(i)][c] = float(c ? 1 - value : value); });
    if (int colors = attribute("COLOR_0"); colors >= 0)
      ForNumbers(file_, colors, 3, true, [&](size_t i, int c, double value) {
        (&model_.colors[within(i)].r)[c] = uint8_t(std::clamp(value, 0.0, 1.0) * 255 + 0.5);
      });

    // Their x points left, ours right.
    glm::dmat3 turn = glm::inverseTranspose(glm::dmat3(place));
    for (size_t i = first; i < all; ++i) {
      Vec3& position = model_.positions[i];
      position = Vec3(place * glm::dvec4(position, 1)) * Vec3(-1, 1, 1);
      Vec3 normal = Vec3(turn * glm::dvec3(model_.normals[i])) * Vec3(-1, 1, 1);
      float length = glm::length(normal);
      if (length > 0) model_.normals[i] = normal / length;
    }

    std::vector<int> indices;
    auto add = [&](size_t, int, double value) {
      if (!(value < double(count))) throw Broken("a triangle has a corner that isn't there");
      indices.push_back(int(first + size_t(value)));
    };
    if (part.indices >= 0) ForNumbers(file_, part.indices, 1, false, add);
    else
      for (size_t i = 0; i < count; ++i) add(i, 0, double(i));
    indices.resize(indices.size() / 3 * 3);
    // And their front faces run the other way, unless the node mirrors them.
    if (glm::determinant(glm::dmat3(place)) >= 0)
      for (size_t i = 0; i < indices.size(); i += 3) std::swap(indices[i + 1], indices[i + 2]);

    auto [submesh, fresh] = submeshes_.try_emplace(part.material, model_.submeshes.size());
    if (fresh) model_.submeshes.emplace_back();
    auto& into = model_.submeshes[submesh->second];
    into.insert(into.end(), indices.begin(), indices.end());
  }

  const tinygltf::Model& file_;
  Model model_;
  std::map<int, size_t> submeshes_;  // by material
  size_t nodes_ = 0;
};

bool SkipImage(tinygltf::Image*, int, std::string*, std::string*, int, int, const unsigned char*, int, void*) { return true; }

}  // namespace

Model ReadModel(std::string_view file, std::string& error) {
  tinygltf::TinyGLTF reader;
  reader.SetImageLoader(&SkipImage, nullptr);
  tinygltf::Model read;
  std::string warning;
  auto* bytes = reinterpret_cast<const unsigned char*>(file.data());
  try {
    if (file.size() > size_t(INT32_MAX)) throw Broken("it is too large");
    bool good = file.starts_with("glTF")
                    ? reader.LoadBinaryFromMemory(&read, &error, &warning, bytes, unsigned(file.size()))
                    : reader.LoadASCIIFromString(&read, &error, &warning, file.data(), unsigned(file.size()), "");
    if (!good) throw Broken(error.empty() ? "it is no glTF" : error.substr(0, error.find('\n')));
    Model model = Collector(read).Collect();
    error.clear();
    return model;
  } catch (const std::exception& e) {
    error = e.what();
    return {};
  }
}

}  // namespace host
