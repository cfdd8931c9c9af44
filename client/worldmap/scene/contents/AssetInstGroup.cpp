/*
 * Loads a group of visuals and reports once when the last is there. Load starts every piece that
 * can be shown, OnResLoaded finds the piece by its handle, and CountOne compares the tally with
 * the number of items. The state decides what a late callback does, and Destroy keeps the items so
 * that Load can start over.
 */
#include "worldmap/scene/contents/AssetInstGroup.h"

#include <algorithm>

#include "engine/core/D.h"
#include "worldmap/view/camera/MapLodProfiles.h"
#include "worldmap/view/visuals/SimpleGameObjParam.h"
#include "worldmap/view/visuals/VF.h"

namespace Velkin::BigSceneFx {

using View::VF;

AssetInstGroup::ResInfo AssetInstGroup::ResInfo::Of(const SceneAssetInstance& instance, ESceneAssetType type,
                                                    const std::string& name, Resources::LoadPriority priority) {
  return {.assetType = type,
          .resName = name,
          .fade = bool(instance.Flags & SceneAssetInstance::Flag_Fade),
          .pos = instance.Pos,
          .rotation = host::FromEuler(instance.Rotation),
          .scale = instance.Scale,
          .loadPriority = priority,
          .flags = instance.Flags,
          .resType = instance.ResType};
}

void AssetInstGroup::ResInfo::Load(int& handle, Func<void, int> loaded) const {
  constexpr uint32_t kRender = 1 << 1, kBatchingRender = 1 << 6, kTweenAlpha = 1 << 7, kMaterialEffect = 1 << 8;
  if (VF::IsInvalid(handle)) {
    bool batched = assetType == ESceneAssetType::BatchingAssetObject;
    uint32_t fading = batched ? kTweenAlpha : kTweenAlpha | kMaterialEffect;
    // A fading piece gets 2 + 128 + 256 = 386, or 64 + 128 = 192 when batched; without fading it
    // is 2 or 64.
    handle = VF::CreateGameObject((batched ? kBatchingRender : kRender) | (fade ? fading : 0), -1);
    VF::SetCanOverride(handle, flags & SceneAssetInstance::Flag_Canoverride);
    VF::SetCanFall(handle, flags & SceneAssetInstance::Flag_CanFall);
    VF::SetCanFire(handle, flags & SceneAssetInstance::Flag_CanFire);
    VF::SetResType(handle, int(resType));
  }
  auto* param = View::SimpleGameObjParam::Get();
  param->ResName(resName);
  param->Position(pos);
  param->Rotation(rotation);
  param->Scale(scale);
  param->LoadPriority(loadPriority);
  VF::SetParam(handle, *param);
  param->Release();
  // The handle is stored by now, so OnResLoaded can find the piece even if the callback runs
  // within this call.
  VF::Load(handle, std::move(loaded));
}

void AssetInstGroup::SetShown(int handle, bool shown, bool fade) {
  const MapLodProfiles* profile = MapLodProfiles::Default;
  // Without a profile there are no durations, so the change is immediate.
  if (!fade || !profile) VF::SetVisible(handle, shown);
  else if (shown) VF::FadeIn(handle, profile->FadeInDuration);
  else VF::FadeOut(handle, profile->FadeOutDuration);
}

void AssetInstGroup::Load() {
  if (state_ != LoadState::None) return;
  // Set before the loop, because OnResLoaded destroys a piece that arrives in any other state.
  state_ = LoadState::Loading;
  shown_ = true;
  for (Item& item : _items) {
    if (item.resInfo.CanBeShown()) {
      item.resInfo.Load(item.handle, {this, &AssetInstGroup::OnResLoaded});
    } else {
      VlkGame::D::Error("[AssetInstGroup.LoadRes] not suppport this type yet: {0}", NameOf(item.resInfo.assetType));
      // Counted as done, or the group would never reach AllLoaded: of three pieces with one
      // unsupported, two callbacks complete the count.
      CountOne();
    }
  }
}

void AssetInstGroup::OnResLoaded(int handle) {
  auto item = std::ranges::find(_items, handle, &Item::handle);
  if (item == _items.end()) return;
  if (state_ != LoadState::Loading) return VF::DestroyGameObject(item->handle, false, false);
  if (shown_ && item->resInfo.fade) SetShown(handle, true, true);
  CountOne();
}

void AssetInstGroup::CountOne() {
  if (++_loadedCount < _items.size()) return;
  // Comes before the call, so that listeners already see the group as loaded.
  state_ = LoadState::AllLoaded;
  OnLoaded(_id);
}

void AssetInstGroup::Switch(bool shown) {
  // A group that isn't loading or loaded ignores this and keeps shown_; a repeated call doesn't
  // start a fade again.
  if (state_ == LoadState::None || std::exchange(shown_, shown) == shown) return;
  // A piece that isn't there yet has nothing to fade out from.
  for (const Item& item : _items) SetShown(item.handle, shown, item.resInfo.fade && (shown || VF::IsLoaded(item.handle)));
}

void AssetInstGroup::Destroy() {
  state_ = LoadState::None;
  _loadedCount = 0;
  for (Item& item : _items) VF::DestroyGameObject(item.handle, false, false);
}

}  // namespace Velkin::BigSceneFx
