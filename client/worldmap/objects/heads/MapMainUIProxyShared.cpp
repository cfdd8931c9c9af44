/*
 * Keeps one head widget per type for a map object, and sends types without a row, or listed in
 * HotFixImpUICom, to the hooks of MapMainFix. Its own widgets sit in heads_ with this set as their
 * OwnerGroup; the hook side is one opaque handle in _uiProxyHotfix. A refresh reaches both sides,
 * hiding goes to the hook only where no own widget has that type, and a change of LOD goes to the
 * hook alone.
 */
#include "worldmap/objects/heads/MapMainUIProxyShared.h"

#include "worldmap/objects/heads/HeadTable.h"
#include "worldmap/objects/hooks/MapMainFix.h"

using host::Vec3;

namespace SlgGame {
namespace {

// A skill shows in the bar of the army that casts it.
EHeadUIType Shown(EHeadUIType type) { return type == EHeadUIType::BattleSkill ? EHeadUIType::HeadHp : type; }

}  // namespace

std::set<EHeadUIType> MapMainUIProxyShared::HotFixImpUICom;
Vec3 MapMainUIProxyShared::BuildingNameOffset{0, 0, -0.4f};
Vec3 MapMainUIProxyShared::LODCastleIconOffset{0, 0.5f, 0};
Vec3 MapMainUIProxyShared::LODKingTitleOffset{0, 0.8f, 0};
Vec3 MapMainUIProxyShared::MirrorTipsOffset{0, 2.8f, 0};
Vec3 MapMainUIProxyShared::CastleNameOffset{0, -0.8f, 0};
Vec3 MapMainUIProxyShared::CityBossNameOffset{0, -0.1f, 0};
float MapMainUIProxyShared::CastleNameYOffset = 0;
Vec3 MapMainUIProxyShared::UI3DAllianceName_ResOffset{0, -0.6f, 0};
Vec3 MapMainUIProxyShared::UI3DAllianceName_FortessOffset{0, -1, 0};

MapMainUIProxyShared::~MapMainUIProxyShared() {
  // Others may hold a widget longer than this set lives, so it must not keep a pointer to the set.
  for (const Head& head : heads_) head.ui->OwnerGroup = nullptr;
}

MapMainUIProxyShared::Widget MapMainUIProxyShared::Get3DHead(EHeadUIType type) const {
  auto found = std::ranges::find(heads_, type, &Head::type);
  return found == heads_.end() ? nullptr : found->ui;
}

MapMainUIProxyShared::Widget MapMainUIProxyShared::ShowOrRefreshHeadUI(EHeadUIType type, host::GameObject* followGo,
                                                                       ObjectDataBase* objData, bool forceRefresh) {
  type = Shown(type);
  if (!objData || !followGo) return nullptr;
  Widget ui = Get3DHead(type);
  // Only a widget that is already Showing comes back untouched, without taking up objData; in
  // other states, or when forced, the call goes on.
  if (ui && ui->State == E3DUIState::Showing && !forceRefresh) return ui;

  const HeadRow* row = HotFixImpUICom.contains(type) ? nullptr : HeadRowOf(type);
  if (!row) {
    if (MapMainFix::ShowOrRefreshHeadUI) ShowByHook(type, followGo, objData);
    // Null here, unless a widget of this type was made before the hot-update half took the type
    // over.
    return ui;
  }
  bool isNew = !ui;
  GameSceneUIMod::CreateOrRefresh(row->of, ui, row->resName, followGo->transform(), objData, false, row->root,
                                  GameSceneUIBase::kAllDirty, -1, row->offset ? row->offset(*objData) : Vec3(0));
  // A new widget that is already free again is not entered, or Get3DHead would hand it out as a
  // live one.
  if (isNew && ui && !ui->IsFree) {
    heads_.push_back({type, ui});
    ui->OwnerGroup = this;
  }
  return ui;
}

// Each hook gets a handle of its own: it may free this set, and go on.
void MapMainUIProxyShared::ShowByHook(EHeadUIType type, host::GameObject* followGo, ObjectDataBase* objData) {
  const auto held = _uiProxyHotfix;
  // Tells whether Free ran during the hook. If terms_ goes from 3 to 4, the returned proxy is not
  // stored but freed, unless it is the held one, which Free has given back already.
  const int term = terms_;
  auto proxy = MapMainFix::ShowOrRefreshHeadUI(int(type), followGo, objData, held);
  if (term == terms_) _uiProxyHotfix = std::move(proxy);
  else if (proxy && proxy != held) MapMainFix::FreeHeadUI(proxy);
}

void MapMainUIProxyShared::HideHeadUI(EHeadUIType type) {
  type = Shown(type);
  if (Widget ui = Get3DHead(type)) Drop(ui);
  else if (const auto proxy = _uiProxyHotfix) MapMainFix::HideHeadUI(proxy, int(type));
}

void MapMainUIProxyShared::OnRefresh(uint64_t dataDirtyMask) {
  // A refresh may add or remove widgets: added ones wait for the next refresh, and removed ones
  // shorten the loop.
  for (size_t i = 0, count = heads_.size(); i < std::min(count, heads_.size()); ++i)
    if (GameSceneUIBase& ui = *heads_[i].ui; ui.State == E3DUIState::Showing && ui.gameObject) ui.OnRefresh(dataDirtyMask);
  if (const auto proxy = _uiProxyHotfix) MapMainFix::HeadUIRefresh(proxy, dataDirtyMask);
}

void MapMainUIProxyShared::OnLodChanged(int lod) {
  if (const auto proxy = _uiProxyHotfix) MapMainFix::HeadUILodChanged(proxy, lod);
}

void MapMainUIProxyShared::Remove(GameSceneUIBase* ui) {
  std::erase_if(heads_, [&](const Head& head) { return head.ui.get() == ui; });
}

// The widget comes by value, so it lives on when its entry goes. With OwnerGroup cleared, freeing
// it has no group to report to.
void MapMainUIProxyShared::Drop(Widget ui) {
  MapMainUIProxyShared::Remove(ui.get());
  ui->OwnerGroup = nullptr;
  GameSceneUIMod::Free(ui);
}

void MapMainUIProxyShared::Free() {
  ++terms_;
  while (!heads_.empty()) Drop(heads_.front().ui);
  // The member is emptied before the hook runs, so a call back into this set finds no proxy to
  // free twice.
  if (auto proxy = std::exchange(_uiProxyHotfix, nullptr)) MapMainFix::FreeHeadUI(proxy);
}

}  // namespace SlgGame
