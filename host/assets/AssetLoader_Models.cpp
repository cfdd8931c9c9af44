/*
 * Builds the objects that come from a decoded model: its mesh, and on request a template with the
 * model's nodes or an object with its takes. GetFigure has the mesh made first, through Get, so
 * that a figure and a plain request share one mesh. All of them are kept at the model's one place
 * in the bundle.
 */
#include "host/animation/SkinnedMeshRenderer.h"
#include "host/assets/AssetLoader.h"
#include "host/objects/GameObject.h"

namespace host {
namespace {

// Nodes must be listed with parents before their children, because a parent is looked up among
// those already made. A parent below zero means the root.
GameObject* MakeTree(const Model& model, Mesh* mesh) {
  GameObject* root = GameObject::CreateTemplate("");
  std::vector<Transform*> nodes;
  for (const Model::Node& node : model.nodes) {
    Transform* place = GameObject::Create(node.name, node.parent < 0 ? root->transform() : nodes[size_t(node.parent)])->transform();
    place->LocalPose(node.position, node.rotation, node.scale);
    nodes.push_back(place);
  }
  auto* renderer = root->AddComponent<SkinnedMeshRenderer>();
  renderer->SharedMesh(mesh);
  std::vector<Ref<Transform>> bones;
  for (int bone : model.bones) bones.emplace_back(nodes[size_t(bone)]);
  renderer->Bones(std::move(bones));
  // As parents come first, the lowest index can't lie below another bone: of bones 3, 1 and 2,
  // node 1 is taken.
  if (!model.bones.empty()) renderer->RootBone(nodes[size_t(std::ranges::min(model.bones))]);
  return root;
}

}  // namespace

Object* AssetLoader::MakeMesh(const Model& model) {
  auto* mesh = new Mesh;
  // In one piece: each part that is added later moves all vertices.
  struct Corner {
    Vec3 position, normal;
    Vec2 uv;
    Color32 color;
  };
  // Must match Corner field by field, since the corners are written straight into the mesh's
  // memory.
  constexpr VertexField kLayout[] = {
      {VertexPart::Position, 3}, {VertexPart::Normal, 3}, {VertexPart::Uv0, 2}, {VertexPart::Color, 0}};
  std::span<Corner> corners = mesh->Refill<Corner>(kLayout, model.positions.size());
  // The other lists are read by the position's index and need the same length.
  for (size_t i = 0; i < corners.size(); ++i) corners[i] = {model.positions[i], model.normals[i], model.uvs[i], model.colors[i]};
  if (!model.lightmapUvs.empty()) mesh->Uvs(model.lightmapUvs, 1);
  if (!model.bones.empty()) {
    mesh->BoneWeights(model.joints, model.weights);
    mesh->BindPoses(model.bindPoses);
  }
  for (size_t i = 0; i < model.submeshes.size(); ++i) mesh->Triangles(model.submeshes[i], int(i));
  return mesh;
}

Object* AssetLoader::GetFigure(AssetBundle& bundle, int index, const Type& type, PreparedAssets& prepared) {
  auto* mesh = static_cast<Mesh*>(Get(bundle, index, TypeOf<Mesh>(), prepared));
  if (!mesh) return nullptr;
  // Making a mesh doesn't spend the model, so its nodes and takes can still be read here.
  const Model& model = Decoded(bundle.file_, index, prepared).model;
  Object* made = nullptr;
  if (&type == &TypeOf<GameObject>()) {
    made = MakeTree(model, mesh);
  } else {
    auto* takes = new ModelTakes;
    takes->takes = model.takes;
    made = takes;
  }
  made->Name(mesh->Name());
  bundle.Keep(index, made);
  return made;
}

}  // namespace host
