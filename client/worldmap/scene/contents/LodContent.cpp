/*
 * Keeps one group of visuals for each level of detail and shows the one that is wanted.
 * UpdateLodLevel records the level and, while the content is showing, ShowLod loads its group or
 * switches to it. The old level stays visible until OnResGroupLoaded reports the new one, so no
 * gap appears between them. Hiding keeps the groups, releasing destroys their visuals, and
 * removing drops the groups too.
 */
#include "worldmap/scene/contents/LodContent.h"

#include "engine/core/D.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/scene/Scene.h"
#include "worldmap/scene/pools/ObjectPool.h"
#include "worldmap/scene/systems/ResSystem.h"

namespace Velkin::BigSceneFx {

using VlkGame::D;
using LoadState = AssetInstGroup::LoadState;

void LodContent::AddLodInfo(int lod, AssetInstGroup::ResInfo resInfo) {
  if (lod < 0 || lod >= MaxLodCount) return D::Error("[LodGoContent.SetLodRes] lod {0} must in range[0,{1}]!", lod, MaxLodCount);
  auto& group = _lodResGroup[size_t(lod)];
  // The index is also the group's id, which OnResGroupLoaded gets back. Add all pieces before the
  // group loads, since it counts against its number of items.
  if (!group) group.emplace(lod).OnLoaded += {this, &LodContent::OnResGroupLoaded};
  group->AddRes(std::move(resInfo));
}

void LodContent::UpdateLodLevel(int level) {
  SrcLevel = level;
  // While the content isn't showing, the level is only remembered; OnShow applies it.
  _currentNeedLod = MappingToLodIndex(level);
  if (ViewState() == eViewContentState::Showing) ShowLod();
}

void LodContent::ShowLod() {
  // Has to be set first, as IsLoaded asks about this level. A level without a group hides all the
  // others.
  _currentShowLod = _currentNeedLod;
  if (!HasGroup(_currentShowLod) || IsLoaded()) ShowOnly(_currentShowLod);
  else _lodResGroup[size_t(_currentShowLod)]->Load();
}

void LodContent::ShowOnly(int lod) {
  for (int i = 0; i < MaxLodCount; ++i) {
    if (!HasGroup(i)) continue;
    if (i == lod) _lodResGroup[size_t(i)]->Show();
    else _lodResGroup[size_t(i)]->Hide();
  }
}

void LodContent::OnResGroupLoaded(int id) {
  // If the level went from 2 to 1 during loading, the report of 2 is ignored, and that of 1 hides
  // 2.
  if (ViewState() == eViewContentState::Showing && id == _currentNeedLod) ShowOnly(id);
}

bool LodContent::IsLoaded() const {
  return HasGroup(_currentShowLod) && _lodResGroup[size_t(_currentShowLod)]->State() == LoadState::AllLoaded;
}

void LodContent::OnInit() {
  Content::OnInit();
  ViewState(eViewContentState::Inited);
}

void LodContent::OnShow() {
  Content::OnShow();
  ViewState(eViewContentState::Showing);
  // The quality may want another level by now.
  UpdateLodLevel(SrcLevel);
}

void LodContent::OnHide() {
  Content::OnHide();
  ViewState(eViewContentState::Hide);
  // No group has the index -1, so all are hidden. The wanted level is kept for the next OnShow.
  if (!DontProcessHide) ShowOnly(_currentShowLod = -1);
}

void LodContent::OnRelease() {
  Content::OnRelease();
  ViewState(eViewContentState::Released);
  // The groups keep their pieces, so a later OnShow can load them again.
  for (auto& group : _lodResGroup)
    if (group) group->Destroy();
  _currentShowLod = -1;
}

void LodContent::OnRemove() {
  Content::OnRemove();
  ViewState(eViewContentState::Null);
  for (auto& group : _lodResGroup) {
    // Dropping the group alone wouldn't do this, as it destroys its visuals only in Destroy.
    if (group) group->Destroy();
    group.reset();
  }
  _currentNeedLod = _currentShowLod = SrcLevel = -1;
}

void ViewLodSceneAssetContent::InitData(const ViewLodSceneAssetInstance& instance, std::vector<ViewLodConfig>& configs) {
  // Only OnRemove lets the content be filled again.
  if (std::exchange(_dataInited, true)) return D::Error("[ViewLodSceneAssetContent]数据重复Init!!!");
  _pos = instance.Pos;
  for (size_t level = 0; level < instance.Items.size(); ++level) {
    const auto& pieces = instance.Items[level].Instances;
    for (const SceneAssetInstance& piece : pieces) {
      const SceneAssetInfo* asset = ResSystem::Inst().TryGetResInfo(piece.AssetGuid);
      if (!asset) {
        D::Error("[ViewLodSceneAssetContent.InitData] TryGetResInfo Null: {0}", piece.AssetGuid);
        continue;
      }
      AddLodInfo(int(level), AssetInstGroup::ResInfo::Of(piece, asset->AssetType, asset->ResName, Priority));
      // A level adds one config at most, that of its first piece, if the asset was found.
      if (&piece == &pieces.front()) configs.push_back(ActiveScene()->GetViewLodConfig(piece.ViewLodConfigIndex));
    }
  }
}

std::string ViewLodSceneAssetContent::GetDebugString() const {
  return Format("ViewLodSceneAssetContent: ContentState={0}, _currentShowLod={1}, {2}=_currentNeedLod", NameOf(ViewState()),
                _currentShowLod, _currentNeedLod);
}

void ViewLodSceneAssetContent::OnRemove() {
  LodContent::OnRemove();
  _dataInited = false;
}

void ViewLodSceneAssetContent::Free() {
  // A pooled object is used again, so its settings go back to their defaults before the pool gets
  // it. The groups are dropped in OnRemove, not here.
  DontProcessHide = false;
  LoadFrameLimit = true;
  ForgetUser();
  ReturnToPool();
}

void ViewLodSceneAssetContent::ReturnToPool() { ObjectPool<ViewLodSceneAssetContent>::Inst().Release(this); }

int TerrainViewLodSceneAssetContent::MappingToLodIndex(int level) const {
  // With the finest level disabled, level 0 becomes 1, but content that has group 0 and no group 1
  // stays at 0 rather than vanish.
  const bool isOnlyLevel = HasGroup(0) && !HasGroup(1);
  return level == 0 && ActiveScene() && ActiveScene()->DisableTerrainLOD0 && !isOnlyLevel ? 1 : level;
}

void TerrainViewLodSceneAssetContent::ReturnToPool() { ObjectPool<TerrainViewLodSceneAssetContent>::Inst().Release(this); }

}  // namespace Velkin::BigSceneFx
