/*
 * Reads a glTF file, text or binary, into a Model. ReadModel checks and parses the bytes; a
 * Collector then walks the nodes from the roots down, and Add appends each node with its bones and
 * mesh parts. The vertex lists grow together, positions first, as the others are sized by them.
 * Everything is mirrored along x: nodes, vertices, normals, bind poses and with them the order of
 * a triangle's corners. What is broken throws, and ReadModel turns that into an error text.
 */
#include "host/assets/ModelReader.h"

#include <glm/gtc/matrix_inverse.hpp>
#include <glm/gtc/type_ptr.hpp>
#include <map>
#include <set>

#include "host/assets/Gltf.h"
#include "host/assets/Nesting.h"
#include "host/draw/DrawList.h"

namespace host {
namespace {

using namespace gltf;

class Collector {
 public:
  // -1 stands for a node not reached from the scene. `moves_` is settled before any part is read,
  // so either all parts get joints and weights or none does.
  explicit Collector(const tinygltf::Model& file)
      : file_(file), nodes_(file.nodes.size(), -1), moves_(!file.skins.empty() || !file.animations.empty()) {}

  Model Collect() {
    for (int node : Roots()) Add(node, -1, glm::dmat4(1), 0);
    if (model_.positions.empty()) throw Broken("it holds no triangles");
    // Up to here a bone holds the file's node number, since a skin may name joints that Add hasn't
    // come to yet. The takes come last, as they need the paths of the finished nodes.
    for (int& bone : model_.bones) {
      bone = At(nodes_, bone, "joint");
      if (bone < 0) throw Broken("a joint is not in its scene");
    }
    if (model_.bones.size() > size_t(DrawList::kMostBones))
      throw Broken("it has more than " + std::to_string(DrawList::kMostBones) + " bones");
    model_.takes = ReadTakes(file_, model_, nodes_);
    return std::move(model_);
  }

 private:
  // Those of its scene; without one, the nodes that are nobody's child.
  std::vector<int> Roots() const {
    if (!file_.scenes.empty()) return At(file_.scenes, std::max(file_.defaultScene, 0), "scene").nodes;
    std::set<int> children;
    for (auto& node : file_.nodes) children.insert(node.children.begin(), node.children.end());
    std::vector<int> roots;
    for (int i = 0; i < int(file_.nodes.size()); ++i)
      if (!children.contains(i)) roots.push_back(i);
    return roots;
  }

  // A parent gets its number before its children. `above` is the parent's whole placement, while
  // the node itself keeps only its own part. A node met twice is refused even without a circle, as
  // it has room for just one parent.
  void Add(int index, int parent, const glm::dmat4& above, int depth) {
    // A node may be its own child in a broken file.
    if (depth > 100 || At(nodes_, index, "node") >= 0) throw Broken("its nodes run in a circle");
    auto& node = At(file_.nodes, index, "node");
    glm::dmat4 own(1);
    if (node.matrix.size() == 16) {
      own = glm::make_mat4(node.matrix.data());
    } else {
      // Multiplied in this order, the scale meets a vertex first, then the turn, then the move.
      if (node.translation.size() == 3) own = glm::translate(own, glm::make_vec3(node.translation.data()));
      if (node.rotation.size() == 4)
        own *= glm::mat4_cast(glm::dquat(node.rotation[3], node.rotation[0], node.rotation[1], node.rotation[2]));
      if (node.scale.size() == 3) own = glm::scale(own, glm::make_vec3(node.scale.data()));
    }
    const int number = int(model_.nodes.size());
    nodes_[size_t(index)] = number;
    AddNode(node.name, parent, Mirrored(own));
    own = above * own;
    if (node.mesh >= 0) {
      // A skin places its vertices itself. In a file that moves, any other mesh follows its node as its one bone.
      size_t bone = node.skin >= 0 ? FirstBoneOf(node.skin) : model_.bones.size();
      // The vertices are stored where the node stands, so the bind pose must undo that place. The
      // new bone gets the number held in `bone`, so no other may be added in between. A node
      // flattened to nothing has no inverse.
      if (moves_ && node.skin < 0) AddBone(index, glm::determinant(own) != 0 ? glm::inverse(own) : own);
      for (auto& part : At(file_.meshes, node.mesh, "mesh").primitives) {
        AddPart(part, node.skin >= 0 ? glm::dmat4(1) : own);
        if (moves_) AddWeights(part, node.skin, bone);
      }
    }
    for (int child : node.children) Add(child, number, own, depth + 1);
  }

  void AddNode(std::string name, int parent, const Mat4& place) {
    // Tracks find it by its path.
    std::ranges::replace(name, '/', '_');
    // Nodes may share a name or have none, but a path must be unique: with 5 nodes so far, a
    // second "arm" under one parent becomes "arm#5", and a nameless one "#5".
    std::string above = parent < 0 ? "" : model_.nodes[size_t(parent)].path + "/";
    while (name.empty() || !paths_.insert(above + name).second) name += "#" + std::to_string(model_.nodes.size());
    glm::mat3 turn(place);
    Vec3 scale(glm::length(turn[0]), glm::length(turn[1]), glm::length(turn[2]));
    if (!std::isfinite(glm::length(scale) + glm::length(place[3]))) throw Broken("it holds something that is no number");
    // A quaternion can't mirror, so the mirroring goes into the scale of x, and dividing by it
    // below leaves a pure turn. An axis scaled to 0 can't be divided and gets the plain one.
    if (glm::determinant(turn) < 0) scale.x = -scale.x;
    for (int i = 0; i < 3; ++i) turn[i] = scale[i] != 0 ? turn[i] / scale[i] : glm::mat3(1)[i];
    model_.nodes.push_back({name, above + name, parent, Vec3(place[3]), glm::normalize(glm::quat_cast(turn)), scale});
  }

  void AddBone(int node, const Mat4& bindPose) {
    model_.bones.push_back(node);
    model_.bindPoses.push_back(Mirrored(bindPose));
  }

  // Nodes with the same skin share its bones. With 5 bones so far, a skin of 3 joints gets 5 to 7,
  // and the 5 is noted before they are added.
  size_t FirstBoneOf(int index) {
    auto& skin = At(file_.skins, index, "skin");
    auto [known, fresh] = skins_.try_emplace(index, model_.bones.size());
    if (!fresh) return known->second;
    if (skin.joints.empty()) throw Broken("a skin has no joints");
    std::vector<Mat4> poses(skin.joints.size(), Mat4(1));
    auto take = [&](size_t i, int c, double value) {
      // The sixteen numbers run column by column: c = 13 is column 3, row 1.
      if (i < poses.size()) poses[i][c / 4][c % 4] = float(value);
    };
    if (skin.inverseBindMatrices >= 0 && ForNumbers(file_, skin.inverseBindMatrices, 16, false, take) < poses.size())
      throw Broken("a joint has no bind pose");
    for (size_t i = 0; i < poses.size(); ++i) AddBone(skin.joints[i], poses[i]);
    return known->second;
  }

  static int Attribute(const tinygltf::Primitive& part, const char* name) {
    auto found = part.attributes.find(name);
    return found == part.attributes.end() ? -1 : found->second;
  }

  // The vertices from `first` on get theirs from that list of the file. Without one they have a plain value, so that all lists
  // stay as long as the positions.
  template <class T, class Put>
  void AddValues(std::vector<T>& values, const T& plain, size_t first, int list, int width, bool asShare, Put put) {
    values.resize(model_.positions.size(), plain);
    if (list < 0) return;
    ForNumbers(file_, list, width, asShare, [&](size_t i, int c, double number) {
      if (first + i >= values.size()) throw Broken("its lists differ in length");
      put(values[first + i], c, number);
    });
  }

  // AddPart must have run for this part, since the positions set the length. The joints still have
  // their old length, which is where the part's vertices begin. Without a skin, the whole weight
  // goes to `firstBone`.
  void AddWeights(const tinygltf::Primitive& part, int skin, size_t firstBone) {
    if (skin >= 0 && (Attribute(part, "JOINTS_0") < 0 || Attribute(part, "WEIGHTS_0") < 0))
      throw Broken("a part with a skin has no joints or weights");
    const size_t first = model_.joints.size();
    const Vec4 oneBone(1, 0, 0, 0);
    AddValues(model_.joints, Vec4(float(firstBone)), first, skin < 0 ? -1 : Attribute(part, "JOINTS_0"), 4, false,
              [&](Vec4& joints, int c, double joint) {
                if (joint < 0 || joint >= double(file_.skins[size_t(skin)].joints.size()))
                  throw Broken("a vertex has a joint that isn't there");
                // The file counts joints within the skin: joint 2 of a skin that starts at bone 5
                // is bone 7.
                joints[c] = float(firstBone + size_t(joint));
              });
    AddValues(model_.weights, oneBone, first, skin < 0 ? -1 : Attribute(part, "WEIGHTS_0"), 4, true,
              [](Vec4& weights, int c, double weight) { weights[c] = float(std::clamp(weight, 0.0, 1.0)); });
    for (Vec4& weights : std::span(model_.weights).subspan(first)) {
      float sum = glm::dot(weights, Vec4(1));
      // Weights of 0.5 and 0.3 become 0.625 and 0.375; where all are 0, the first joint takes the
      // vertex.
      weights = sum > 0 ? weights / sum : oneBone;
    }
  }

  void AddPart(const tinygltf::Primitive& part, const glm::dmat4& place) {
    if (part.mode != TINYGLTF_MODE_TRIANGLES && part.mode != -1) throw Broken("only triangles are read");
    const size_t first = model_.positions.size();
    ForNumbers(file_, Attribute(part, "POSITION"), 3, false, [&](size_t i, int c, double value) {
      if (model_.positions.size() <= first + i) model_.positions.resize(first + i + 1);
      model_.positions[first + i][c] = float(value);
    });
    auto putNumber = [](Vec3& to, int c, double value) { to[c] = float(value); };
    // The file counts v from the top of the picture, so 0.25 becomes 0.75.
    auto putUv = [](Vec2& to, int c, double value) { to[c] = float(c ? 1 - value : value); };
    AddValues(model_.normals, Vec3(0, 1, 0), first, Attribute(part, "NORMAL"), 3, true, putNumber);
    AddValues(model_.uvs, Vec2(0), first, Attribute(part, "TEXCOORD_0"), 2, true, putUv);
    // Where no part has these, the list stays empty. Once one has, every later part must fill its
    // share too, and the resize in AddValues gives the earlier ones zeros.
    if (int uvs = Attribute(part, "TEXCOORD_1"); uvs >= 0 || !model_.lightmapUvs.empty())
      AddValues(model_.lightmapUvs, Vec2(0), first, uvs, 2, true, putUv);
    const int colors = Attribute(part, "COLOR_0");
    const bool seesThrough = colors >= 0 && At(file_.accessors, colors, "accessor").type == TINYGLTF_TYPE_VEC4;
    // The added half rounds: 0.5 gives 128. With three parts a colour keeps the plain alpha of
    // 255.
    AddValues(model_.colors, Color32{255, 255, 255, 255}, first, colors, seesThrough ? 4 : 3, true,
              [](Color32& to, int c, double value) { (&to.r)[c] = uint8_t(std::clamp(value, 0.0, 1.0) * 255 + 0.5); });
    Place(first, place);
    AddTriangles(part, first, glm::determinant(glm::dmat3(place)) < 0);
  }

  void Place(size_t first, const glm::dmat4& place) {
    // Under an uneven scale, a normal moved like a position would no longer be at a right angle to
    // its face; the inverse transpose keeps it so.
    const glm::dmat3 turn = glm::inverseTranspose(glm::dmat3(place));
    for (size_t i = first; i < model_.positions.size(); ++i) {
      Vec3& position = model_.positions[i];
      position = Vec3(place * glm::dvec4(position, 1)) * Vec3(-1, 1, 1);
      Vec3 normal = Vec3(turn * glm::dvec3(model_.normals[i])) * Vec3(-1, 1, 1);
      float length = glm::length(normal);
      if (length > 0) model_.normals[i] = normal / length;
    }
  }

  void AddTriangles(const tinygltf::Primitive& part, size_t first, bool mirrored) {
    const size_t count = model_.positions.size() - first;
    std::vector<int> indices;
    auto add = [&](size_t, int, double value) {
      // The file counts corners within the part, so the limit is the part's own count, before
      // `first` is added.
      if (value < 0 || value >= double(count)) throw Broken("a triangle has a corner that isn't there");
      indices.push_back(int(first + size_t(value)));
    };
    if (part.indices >= 0) ForNumbers(file_, part.indices, 1, false, add);
    else
      for (size_t i = 0; i < count; ++i) add(i, 0, double(i));
    // Seven corners make two triangles. The one left over must go, or the swap below would run
    // past the end.
    indices.resize(indices.size() / 3 * 3);
    // Their front faces run the other way, unless the node mirrors them.
    if (!mirrored)
      for (size_t i = 0; i < indices.size(); i += 3) std::swap(indices[i + 1], indices[i + 2]);

    // Parts of one material share a submesh, whichever nodes they hang on.
    auto [submesh, fresh] = submeshes_.try_emplace(part.material, model_.submeshes.size());
    if (fresh) model_.submeshes.emplace_back();
    auto& into = model_.submeshes[submesh->second];
    into.insert(into.end(), indices.begin(), indices.end());
  }

  const tinygltf::Model& file_;
  Model model_;
  std::map<int, size_t> submeshes_;  // by material
  std::map<int, size_t> skins_;      // their first bones
  std::vector<int> nodes_;           // where each of the file's is among the model's
  std::set<std::string> paths_;
  bool moves_;
};

bool SkipImage(tinygltf::Image*, int, std::string*, std::string*, int, int, const unsigned char*, int, void*) { return true; }

}  // namespace

// On failure the model is empty and `error` has the reason; on success `error` is cleared,
// whatever the reader wrote there.
Model ReadModel(std::string_view file, std::string& error) {
  tinygltf::TinyGLTF reader;
  reader.SetImageLoader(&SkipImage, nullptr);
  tinygltf::Model read;
  std::string warning;
  auto* bytes = reinterpret_cast<const unsigned char*>(file.data());
  try {
    if (file.size() > size_t(INT32_MAX)) throw Broken("it is too large");
    constexpr size_t kBinaryHeader = 20;
    bool binary = file.starts_with("glTF");
    // In a binary file the check starts behind the header; the min keeps substr from throwing
    // where the file is shorter than that.
    if (IsNestedTooDeeply(file.substr(binary ? std::min(kBinaryHeader, file.size()) : 0))) throw Broken("it is nested too deeply");
    bool good = binary ? reader.LoadBinaryFromMemory(&read, &error, &warning, bytes, unsigned(file.size()))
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
