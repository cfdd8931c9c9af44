/*
 * Keeps a skinned mesh's local pose and the names of its bones as plain data, and later binds the
 * mesh to another hierarchy by looking those names up. Applying reads just the fields, so they
 * must have been saved or loaded before. The root bone is searched below the target, the other
 * bones below the root bone found there.
 */
#include "render/effects/DecalSkinnedAssetData.h"

#include "engine/core/D.h"
#include "host/animation/SkinnedMeshRenderer.h"
#include "host/objects/GameObject.h"

using host::Transform;

REGISTER(DecalSkinnedAssetData);

static host::SkinnedMeshRenderer* SkinOf(const host::Component& decal) {
  auto* skin = decal.GetComponent<host::SkinnedMeshRenderer>();
  if (!skin) VlkGame::D::Error("[DecalSkinnedAssetData] {0} has no skinned mesh", decal.Name());
  return skin;
}

void DecalSkinnedAssetData::SaveDecalAssetData() {
  auto* skin = SkinOf(*this);
  if (!skin) return;
  localPos = transform()->LocalPosition();
  localEuler = transform()->LocalEulerAngles();
  localScale = transform()->LocalScale();
  rootBoneName = skin->RootBone() ? skin->RootBone()->Name() : "";
  // A mesh without bones keeps the names saved earlier. Otherwise the list starts afresh, or a
  // second save would double it.
  if (!skin->Bones().empty()) boneNames.clear();
  for (Transform* bone : skin->Bones()) boneNames.push_back(bone ? bone->Name() : "");
  VlkGame::D::Log("存储贴花信息成功: bones:{0}", boneNames.size());
}

void DecalSkinnedAssetData::ApplyDecalAssetData(Transform* target) {
  auto* skin = SkinOf(*this);
  if (!skin) return;
  transform()->LocalPose(localPos, host::FromEuler(localEuler), localScale);
  skin->RootBone(FindChild(target, rootBoneName));
  if (boneNames.empty()) return;
  std::vector<Ref<Transform>> bones;
  for (const std::string& name : boneNames)
    if (Transform* bone = FindChild(skin->RootBone(), name)) bones.emplace_back(bone);
  skin->Bones(std::move(bones));
}

Transform* DecalSkinnedAssetData::FindChild(Transform* root, std::string_view name) {
  // Depth first, so of two with the same name the one in the earlier child's branch wins, even if
  // the other lies higher. A null root gives null, which ends the search for bones when no root
  // bone was found.
  if (!root || root->Name() == name) return root;
  for (Transform* child : root->Children())
    if (Transform* found = FindChild(child, name)) return found;
  return nullptr;
}

void DecalSkinnedAssetData::Fields(host::FieldList& f) {
  f("localPos", localPos);
  f("localEuler", localEuler);
  f("localScale", localScale);
  f("boneNames", boneNames);
  f("rootBoneName", rootBoneName);
}
