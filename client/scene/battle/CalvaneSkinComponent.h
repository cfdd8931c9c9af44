#pragma once
#include <map>
#include <set>

#include "host/animation/SkinnedMeshRenderer.h"
#include "scene/animation/VlkAnimatorComponent.h"
#include "scene/battle/SkinPartRes.h"
#include "scene/entities/VlkEntityGameObject.h"

namespace Calvane {

// Dresses a unit whose model has four skinned parts on one skeleton, and a VlkAnimatorComponent. A part is hidden until it is
// dressed, and while its next skin loads.
class CalvaneSkinComponent : public Velkin::Entities::VlkEntityComponent {
  DESCRIBE(CalvaneSkinComponent, VlkEntityComponent)

 public:
  enum class ESkinPartIndex : int32_t { Body, LHand, Leg, RHand };
  static constexpr int SkinPartNum = 4;

  bool useOriginSkin = false;  // set before the load: the model's own parts are shown, and can be had back
  bool EnableChangeSkin = true;
  Action<> onSkinLoadEnd;  // every part has what was asked for

  // Four names, also before the load. `hidePartIds` count from 1; their names are taken out of the list.
  void ChangeSkins(std::vector<std::string>& resNames, const std::vector<int>& hidePartIds = {});
  // Without a name it hides the part, and so does a load that fails.
  STTask<> ChangeSkin(int partId, std::string resName);
  void ResetOriginalSkin(int index);
  bool IsLoading() const { return !loadingRes.empty(); }
  bool AllSkinLoaded() const { return cacheSkinResNames == preSkinResNames; }

  // A hidden one keeps its skin.
  void SetPartVisible(int index, bool visible);
  void CheckPartVisible(const std::vector<int>& hidePartIds);
  void ReleasePartAsset(int index);
  void SetUpdateWhenOffscreen(bool open);
  // Takes over one reference to the asset of that name.
  void SetSkinAssert(int partIndex, const std::string& name, SkinPartRes* data);
  // A new one, the caller's; an optimized one has no bones.
  static SkinPartRes* CreateSaveSkinPartRes(host::Mesh* mesh, std::vector<Ref<host::Material>> materials, bool bOptimized,
                                            const host::SkinnedMeshRenderer& smr, const std::string& generateAssetPath = {});
  // These models have no hair, and each skin puts its own bones in place.
  void SetHairLayer(int /*layer*/) {}
  void ResetBonePosition() {}

  void OnLoadRes() override;
  void OnDestroy() override;

 private:
  // What a part came with, and goes back with.
  struct Own {
    Ref<host::Mesh> mesh;
    std::vector<Ref<host::Transform>> bones;
    Ref<host::Transform> rootBone;
    std::optional<host::Bounds> bounds;
    bool offscreen, active;
  };

  host::SkinnedMeshRenderer* Part(int index) const;
  void Wear(int index, SkinPartRes& data);
  // What still loads for that part under another name comes too late.
  void Want(int index, const std::string& name);
  void TellLoaded();
  void ResetMaterials(host::SkinnedMeshRenderer& part, SkinPartRes& data);
  host::Transform* GetOrCreateNode(const SkinPartRes::DataBone& dataBone);
  Ref<host::Transform>& Lookup(const std::string& name);
  void DropModel();

  std::array<std::string, SkinPartNum> cacheSkinResNames, preSkinResNames;  // held; asked for
  std::array<Ref<SkinPartRes>, SkinPartNum> held_;
  Velkin::Entities::Animation::Mechanim::VlkAnimatorComponent* animComp = nullptr;
  Velkin::Entities::VlkEntityGameObject* entityGo = nullptr;
  std::vector<Ref<host::SkinnedMeshRenderer>> skinRenders;
  std::vector<Own> own_;
  std::array<Ref<SkinPartRes>, SkinPartNum> originSkilDatas;
  bool invokeLoaded = false, needOnLoadedChangeSkin = false;
  std::set<std::pair<int, std::string>> loadingRes;  // with the part that each is for
  std::map<std::string, Ref<host::Transform>> cacheChildDict;
  std::vector<Ref<host::GameObject>> strays_;  // bones that found nothing to hang on
};

struct VlkEntitySkinExtensions {
  using IEntity = Velkin::Scenes::IEntity;

  static void ChangeSkins(IEntity* entity, std::vector<std::string>& parts, const std::vector<int>& hideParts = {}) {
    if (auto* own = Of(entity)) own->ChangeSkins(parts, hideParts);
  }
  static STTask<> ChangeSkin(IEntity* entity, int partIdx, const std::string& res) {
    return Of(entity) ? Of(entity)->ChangeSkin(partIdx, res) : STTask<>();
  }
  static void ResetOriginalSkin(IEntity* entity, int partIdx) {
    if (auto* own = Of(entity)) own->ResetOriginalSkin(partIdx);
  }
  static void SetPartVisible(IEntity* entity, int partIdx, bool visible) {
    if (auto* own = Of(entity)) own->SetPartVisible(partIdx, visible);
  }
  static void AddAllSkinLoaded(IEntity* entity, const Func<void>& onloaded) {
    if (auto* own = Of(entity)) (own->onSkinLoadEnd -= onloaded) += onloaded;
  }
  static void RemoveAllSkinLoaded(IEntity* entity, const Func<void>& onloaded) {
    if (auto* own = Of(entity)) own->onSkinLoadEnd -= onloaded;
  }
  static bool IsLoadingSkin(const IEntity* entity) { return Of(entity) && Of(entity)->IsLoading(); }
  static void EnableChangeSkin(IEntity* entity, bool enable) {
    if (auto* own = Of(entity)) own->EnableChangeSkin = enable;
  }
  static void SetUpdateWhenOffscreen(IEntity* entity, bool open) {
    if (auto* own = Of(entity)) own->SetUpdateWhenOffscreen(open);
  }

 private:
  static CalvaneSkinComponent* Of(const IEntity* entity) { return Velkin::Entities::ComponentOf<CalvaneSkinComponent>(entity); }
};

}  // namespace Calvane
