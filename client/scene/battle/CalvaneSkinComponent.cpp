/*
 * Dresses the model's skinned parts with skins loaded by name. Two arrays of names lead: what is
 * asked for and what is held; the set is complete when they are equal. ChangeSkins and ChangeSkin
 * record a wish and start a load, SetSkinAssert takes over what arrives, and Wear puts mesh,
 * materials and bones on the part. A wish that has changed meanwhile turns its late asset away.
 * OnLoadRes notes what each part came with, and OnDestroy puts that back and releases the assets.
 */
#include "scene/battle/CalvaneSkinComponent.h"

#include "host/base/Format.h"
#include "scene/base/GameObjectUtils.h"
#include "scene/base/Services.h"
#include "scene/entities/VlkEntityGameObjectMaterialEffect.h"

using namespace Velkin::Entities;
using namespace Velkin::Scenes::Base;
using host::SkinnedMeshRenderer;
using host::Transform;

namespace Calvane {

SkinnedMeshRenderer* CalvaneSkinComponent::Part(int index) const {
  return index >= 0 && index < std::ssize(skinRenders) ? skinRenders[size_t(index)].get() : nullptr;
}

void CalvaneSkinComponent::OnLoadRes() {
  if (!EnableChangeSkin) return;
  DropModel();
  entityGo = Entity()->GetComponent<VlkEntityGameObject>();
  if (!entityGo || !entityGo->IsLoaded()) return;
  animComp = Entity()->GetComponent<Animation::Mechanim::VlkAnimatorComponent>();
  for (host::Renderer* renderer : entityGo->Renderers()) {
    auto* part = dynamic_cast<SkinnedMeshRenderer*>(renderer);
    if (!part) continue;
    // Saved before the part is hidden or dressed. This list and `skinRenders` grow together, so
    // one index serves both.
    own_.push_back({part->SharedMesh(), part->Bones(), part->RootBone(), part->OwnLocalBounds(), part->UpdateWhenOffscreen(),
                    part->gameObject()->ActiveSelf()});
    part->gameObject()->SetActive(useOriginSkin);
    if (useOriginSkin && skinRenders.size() < SkinPartNum)
      originSkilDatas[skinRenders.size()] = CreateSaveSkinPartRes(part->SharedMesh(), part->SharedMaterials(), false, *part);
    skinRenders.emplace_back(part);
  }
  if (!std::exchange(needOnLoadedChangeSkin, false)) return;
  // A copy, since ChangeSkins writes to `preSkinResNames` itself.
  std::vector names(preSkinResNames.begin(), preSkinResNames.end());
  ChangeSkins(names);
}

void CalvaneSkinComponent::OnDestroy() {
  for (int i = 0; i < SkinPartNum; ++i) ReleasePartAsset(i);
  for (size_t i = 0; i < skinRenders.size(); ++i) {
    SkinnedMeshRenderer* part = skinRenders[i];
    if (!part) continue;
    part->SharedMesh(own_[i].mesh);
    part->Bones(std::move(own_[i].bones));
    part->RootBone(own_[i].rootBone);
    part->LocalBounds(own_[i].bounds);
    part->UpdateWhenOffscreen(own_[i].offscreen);
    part->gameObject()->SetActive(own_[i].active);
  }
  // Wishes made before the load are kept for OnLoadRes; others are forgotten.
  if (!needOnLoadedChangeSkin) preSkinResNames = {};
  DropModel();
}

void CalvaneSkinComponent::DropModel() {
  entityGo = nullptr;
  animComp = nullptr;
  // A load still under way no longer finds its entry after this and releases its asset when it
  // arrives.
  loadingRes.clear();
  cacheChildDict.clear();
  skinRenders.clear();
  own_.clear();
  for (const auto& saved : originSkilDatas) host::DestroyNow(saved);
  for (const auto& stray : std::exchange(strays_, {})) host::DestroyNow(stray);
}

SkinPartRes* CalvaneSkinComponent::CreateSaveSkinPartRes(host::Mesh* mesh, std::vector<Ref<host::Material>> materials,
                                                         bool bOptimized, const SkinnedMeshRenderer& smr, const std::string&) {
  auto* saved = new SkinPartRes;
  saved->mesh = mesh;
  saved->materials = std::move(materials);
  saved->rootBone = SkinPartRes::DataBone(smr.RootBone());
  if (!bOptimized)
    for (Transform* bone : smr.Bones()) saved->bones.push_back(saved->dataBones.emplace_back(bone).bone.name);
  return saved;
}

void CalvaneSkinComponent::ChangeSkins(std::vector<std::string>& resNames, const std::vector<int>& hidePartIds) {
  if (!EnableChangeSkin) return;
  for (int id : hidePartIds)
    if (id >= 1 && id <= std::ssize(resNames)) resNames[size_t(id) - 1].clear();
  // Parts that aren't listed are shown here first, and ChangeSkin hides those again whose skin
  // isn't on yet.
  CheckPartVisible(hidePartIds);
  if (resNames.size() != SkinPartNum) return;
  std::ranges::copy(resNames, preSkinResNames.begin());
  auto* go = Entity()->GetComponent<VlkEntityGameObject>();
  if (go && !go->IsLoaded()) needOnLoadedChangeSkin = true;
  if (!animComp) return;
  invokeLoaded = false;
  for (int i = 0; i < SkinPartNum; ++i) ChangeSkin(i, resNames[size_t(i)]);
  // When nothing had to change, no load will report the end. `invokeLoaded` keeps one that was
  // told in the loop from being told twice.
  if (!invokeLoaded && AllSkinLoaded()) onSkinLoadEnd();
}

STTask<> CalvaneSkinComponent::ChangeSkin(int partId, std::string resName) {
  bool known = partId >= 0 && partId < SkinPartNum;
  if (resName.empty()) {
    SetPartVisible(partId, false);
    if (known) Want(partId, "");
    co_return;
  }
  if (!known || (animComp && !Part(partId))) {
    if (known) preSkinResNames[size_t(partId)].clear();  // the other parts are complete without it
    co_return LogError(Format("{0} has no skin part {1} for {2}", Entity()->Name(), partId, resName));
  }
  bool worn = cacheSkinResNames[size_t(partId)] == resName;
  if (animComp) SetPartVisible(partId, worn);
  Want(partId, resName);  // one that is on its way already counts again
  if (!animComp || worn || !loadingRes.emplace(partId, resName).second) co_return;

  // The component may be gone when the asset arrives, so it is asked through this reference before
  // a member is touched.
  Ref<CalvaneSkinComponent> self = this;
  Ref<SkinPartRes> data;
  try {
    data = co_await TheResources()->GetAsset<SkinPartRes>(resName, Entity()->LoadPriority());
  } catch (...) {  // no bundle has it: that is said below
  }
  // The entry is erased even if the wish has changed. A missing asset goes on so that it is
  // logged; a good one is either handed over with its reference or given back below.
  bool counts = self && loadingRes.erase({partId, resName}) && (!data || preSkinResNames[size_t(partId)] == resName);
  if (counts) Guarded([&] { SetSkinAssert(partId, resName, data); });
  else if (data) TheResources()->ReleaseAsset(resName);
}

void CalvaneSkinComponent::SetSkinAssert(int partIndex, const std::string& name, SkinPartRes* data) {
  if (!data) return LogError(Format("SetSkinAssert [{0}] is not found ", name));
  const bool hasPart = partIndex < SkinPartNum && Part(partIndex);
  const bool isAwaited = hasPart && (useOriginSkin || (!name.empty() && name == preSkinResNames[size_t(partIndex)]));
  if (!isAwaited) {
    if (!name.empty()) TheResources()->ReleaseAsset(name);
    return;
  }
  // Comes first, because it empties both the name and the asset that the next lines set.
  ReleasePartAsset(partIndex);
  cacheSkinResNames[size_t(partIndex)] = name;
  held_[size_t(partIndex)] = data;
  Wear(partIndex, *data);
  if (AllSkinLoaded()) TellLoaded();
}

// Needs an existing part and a loaded model. Serves new skins and the model's own saved parts
// alike.
void CalvaneSkinComponent::Wear(int index, SkinPartRes& data) {
  SkinnedMeshRenderer& part = *Part(index);
  part.gameObject()->SetActive(true);
  part.SharedMesh(data.mesh);
  ResetMaterials(part, data);
  part.RootBone(GetOrCreateNode(data.rootBone));
  if (!data.bones.empty()) {
    std::vector<Ref<Transform>> bones;
    for (const auto& dataBone : data.dataBones)
      if (Transform* bone = GetOrCreateNode(dataBone)) bones.emplace_back(bone);
    // The bounds go with the bones: a skin without its own gets the part's saved ones, which
    // undoes those of an earlier skin.
    part.Bones(std::move(bones));
    part.LocalBounds(data.hasBounds ? data.localBounds : own_[size_t(index)].bounds);
  } else if (animComp) {
    animComp->Rebind();
  }
  entityGo->UpdateRendererMaterials();
  Materials::VlkEntityMaterialEffectExtensions::RefreshMaterialEffectBasicMaterial(Entity());
}

void CalvaneSkinComponent::ResetMaterials(SkinnedMeshRenderer& part, SkinPartRes& data) {
  auto entry = entityGo->RendererMaterials().find(&part);
  if (entry == entityGo->RendererMaterials().end()) return;
  if (data.material) data.materials = {data.material};
  if (data.materials.empty()) return;
  VlkEntityGameObject::MaterialList copies;
  // The renderer gets copies, so changes to them and their destruction leave the asset's materials
  // alone.
  for (host::Material* material : data.materials) copies.emplace_back(material ? material->Clone() : nullptr);
  for (const auto& replaced : std::exchange(entry->second, std::move(copies))) host::DestroyNow(replaced);
}

// A name without a node is cached too, as null. The reference lets GetOrCreateNode fill that entry
// with a node it makes.
Ref<Transform>& CalvaneSkinComponent::Lookup(const std::string& name) {
  auto [child, fresh] = cacheChildDict.try_emplace(name);
  if (fresh) child->second = Velkin::Scene::Utils::GameObjectUtils::GetBindPoint(entityGo->GameObject(), name);
  return child->second;
}

// Walks from the last ancestor down to the bone. With Tip, Cape, Hips it looks up Hips in the
// model, finds or makes Cape below it, then Tip, and returns Tip.
Transform* CalvaneSkinComponent::GetOrCreateNode(const SkinPartRes::DataBone& dataBone) {
  if (dataBone.parentNodes.empty()) return Lookup(dataBone.bone.name);
  Transform* node = nullptr;
  for (auto baked = dataBone.parentNodes.rbegin(); baked != dataBone.parentNodes.rend(); ++baked) {
    if (node) {
      auto found = std::ranges::find_if(node->Children(), [&](Transform* child) { return child->Name() == baked->name; });
      node = found != node->Children().end() ? *found : host::GameObject::Create(baked->name, node)->transform();
    } else if (!(node = Lookup(baked->name))) {
      // It hangs outside the model, so `strays_` keeps it for DropModel to destroy.
      node = Lookup(baked->name) = strays_.emplace_back(host::GameObject::Create(baked->name))->transform();
    }
    // A chain without a "root" reaches up to the unit itself, whose place is not the skin's to say.
    if (node->gameObject() != entityGo->GameObject())
      node->LocalPose(baked->localPosition, baked->localRotation, baked->localScale);
  }
  return node;
}

void CalvaneSkinComponent::ResetOriginalSkin(int index) {
  if (!useOriginSkin || index >= SkinPartNum || !Part(index) || !originSkilDatas[size_t(index)]) return;
  // Worn before the wish is cleared, as Want may report the end and listeners should find the part
  // dressed.
  Wear(index, *originSkilDatas[size_t(index)]);
  Want(index, "");
}

// Reports the end just when this change completes the set; if it was complete before, nobody
// waited.
void CalvaneSkinComponent::Want(int index, const std::string& name) {
  bool complete = AllSkinLoaded();
  if (name.empty()) ReleasePartAsset(index);
  preSkinResNames[size_t(index)] = name;
  if (!complete && AllSkinLoaded()) TellLoaded();
}

void CalvaneSkinComponent::TellLoaded() {
  invokeLoaded = true;
  onSkinLoadEnd();
}

void CalvaneSkinComponent::SetPartVisible(int index, bool visible) {
  if (SkinnedMeshRenderer* part = Part(index)) part->gameObject()->SetActive(visible);
}

void CalvaneSkinComponent::CheckPartVisible(const std::vector<int>& hidePartIds) {
  // Ids count from 1: the part at index 1 is hidden by id 2.
  for (int i = 0; i < std::ssize(skinRenders); ++i) SetPartVisible(i, std::ranges::find(hidePartIds, i + 1) == hidePartIds.end());
}

void CalvaneSkinComponent::ReleasePartAsset(int index) {
  if (index < 0 || index >= SkinPartNum) return;
  std::string name = std::exchange(cacheSkinResNames[size_t(index)], {});
  // After a restart others hold the name.
  if (std::exchange(held_[size_t(index)], nullptr) && !name.empty()) TheResources()->ReleaseAsset(name);
}

// Holds until OnDestroy puts back each part's own setting.
void CalvaneSkinComponent::SetUpdateWhenOffscreen(bool open) {
  for (SkinnedMeshRenderer* part : skinRenders)
    if (part) part->UpdateWhenOffscreen(open);
}

}  // namespace Calvane
