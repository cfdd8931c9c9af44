/*
 * Shared behaviour of the widgets over map objects: reading scale limits, taking over the
 * profile's lists, and following the camera distance. A handler put on the distance watcher is
 * noted in watched_, other endings in untilHide_, and OnHide undoes both. A subclass must store
 * what its OnViewDist reads before it calls Watch, because Watch may call OnViewDist at once.
 */
#include "worldmap/objects/heads/MapHeadWidget.h"

#include "config/CommonParam.h"
#include "game/TimeMod.h"
#include "worldmap/scene/BigSceneUtils.h"
#include "worldmap/scene/data/Profiles.h"
#include "worldmap/scene/systems/ViewDistWatcher.h"

using Velkin::BigSceneFx::UIHeadLodProfiles;
using Velkin::BigSceneFx::ViewDistWatcher;

namespace SlgGame {

// An object is named by its dynamic type, other content by the type that the any holds, and an
// empty param gives an empty text.
std::string MapHeadWidget::Describe(const std::any& param) {
  if (const ObjectDataBase* object = ObjectOf(param)) return host::FullName(typeid(*object));
  return param.has_value() ? host::FullName(param.type()) : "";
}

float MapHeadWidget::ViewLodDist(int viewLod) { return Velkin::BigSceneFx::BigSceneUtils::GetViewLodDist(viewLod); }
bool MapHeadWidget::IsBeyond(int viewLod) { return ViewDistWatcher::Inst().CurrentViewDist() > ViewLodDist(viewLod); }
// Negative once that time has passed.
int64_t MapHeadWidget::SecondsUntil(int64_t serverTime) { return serverTime - TimeMod::Inst().GetServerTime(); }

void MapHeadWidget::UseScaleRange(const ScaleRange& range) {
  // With the default prefix the first key is LODBuilding_MinScale; a missing parameter leaves the
  // value from range.
  auto read = [&](const char* key, float otherwise) {
    return CommonParam<float>::GetValue(range.prefix + std::string(key), otherwise);
  };
  MinScale = read("_MinScale", range.minScale);
  MaxScale = read("_MaxScale", range.maxScale);
  MinDistance = InitDistance = read("_MinDistance", range.minDistance);
  MaxDistance = read("_MaxDistance", range.maxDistance);
}

void MapHeadWidget::UseProfileLists(ProfileLists lists, bool force) {
  const UIHeadLodProfiles* p = UIHeadLodProfiles::Default;
  // Filled height offsets alone decide: without force they keep all three lists as they are.
  if (!p || (!force && !Lod_Height_Offsets.empty())) return;
  auto use = [&](ByLod heights, ByLod sizes, ByLod offsets) {
    Lod_Height_Offsets = heights;
    Lod_Sizes = sizes;
    Offsets = offsets;
  };
  switch (lists) {
    case ProfileLists::Normal: return use(p->Normal_Lod_Height_Offsets, p->Normal_Lod_Sizes, p->Normal_Offsets);
    case ProfileLists::ResStatus: return use(p->Res_Status_Lod_Height_Offsets, p->Res_Status_Lod_Sizes, p->Res_Status_Offsets);
    case ProfileLists::CastleFlag: return use(p->CastleFlag_Lod_Height_Offsets, p->CastleFlag_Lod_Sizes, p->CastleFlag_Offsets);
  }
}

void MapHeadWidget::Watch(float distance, bool callNow) {
  ViewDistWatcher& watcher = ViewDistWatcher::Inst();
  watched_.push_back(distance);
  watcher.RegisterEventHandler(distance, {this, &MapHeadWidget::Crossed}, false);
  // The watcher itself knows a new distance only from its next frame on, and would let the near look flash up.
  if (callNow) OnViewDist(watcher.CurrentViewDist() > distance, distance);
}

void MapHeadWidget::OnLanguageChanged() {
  GameSceneUIBase::OnLanguageChanged();
  RefreshAll();
}

void MapHeadWidget::OnHide() {
  for (float distance : watched_) ViewDistWatcher::Inst().UnRegisterEventHandler(distance, {this, &MapHeadWidget::Crossed});
  // An ending must not call UntilHide, since a push could move the list under this loop.
  for (const auto& end : untilHide_) end();
  watched_.clear();
  untilHide_.clear();
  GameSceneUIBase::OnHide();
}

}  // namespace SlgGame
