// What tells the player of a castle's state and allegiance: its effects and its icons.
#include "config/CommonParam.h"
#include "engine/core/D.h"
#include "worldmap/objects/components/MapObjModelInfoComponent.h"
#include "worldmap/objects/constants/ResDef.h"
#include "worldmap/objects/heads/icons/UILODCommonIcon.h"
#include "worldmap/objects/kinds/castle/MapCastleContent.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"

namespace SlgGame {

namespace {
const std::string& AntiScoutEffect() { return CommonParam<std::string>::GetValue("AntiScoutEffect"); }

// Its place in the lists of icons; -1 for none.
int IconIndex(const MapCastle& castle) {
  // Only members of the player's own alliance count as friends here. An ally by relation from
  // another alliance gets -1, which IconOf turns into an empty name.
  switch (castle.RelationType()) {
    case eRelationType::My: return 0;
    case eRelationType::Ally:
      return castle.AllianceId() != PlayerBaseDataMain::Inst().AllianceId ? -1 : castle.IsMyAllianceLeader() ? 1 : 2;
    case eRelationType::Other: return 3;
    case eRelationType::Enemy: return 4;
    default: return -1;
  }
}

// A negative index is the normal case of no icon and gives an empty name silently. An index past
// the end means the configured list is too short: with four entries, an enemy's index 4 is logged
// and also gives an empty name.
std::string IconOf(const std::vector<std::string>& icons, int index) {
  if (index < 0) return "";
  if (size_t(index) < icons.size()) return icons[size_t(index)];
  VlkGame::D::Error("Common_Params: the castles' icons from afar have no entry {0}", index);
  return "";
}
}  // namespace

const std::vector<std::string>& MapCastleContentResProxy::RelationIcons() {
  static const std::string parameter = "Lod_wanjiazhubao";
  return CommonParam<std::vector<std::string>>::GetValue(parameter);
}
const std::vector<std::string>& MapCastleContentResProxy::MiniRelationIcons() {
  static const std::string parameter = "Lod_wanjiazhubao2";
  return CommonParam<std::vector<std::string>>::GetValue(parameter);
}
const std::vector<int32_t>& MapCastleContentResProxy::LodIconSize() {
  static const std::vector<int32_t> usual{40, 65};
  // Callers read entries 0 and 1 unchecked, so a shorter list is refused here and 40 by 65 used.
  // The fallback is static because a reference to it is returned.
  const auto& size = CommonParam<std::vector<int32_t>>::GetValue("CastleLodIconSize", usual);
  if (size.size() >= 2) return size;
  VlkGame::D::Error("Common_Params CastleLodIconSize needs a width and a height");
  return usual;
}

// A filled slot is left alone, so repeated refreshes neither restart an effect nor add a second
// one. The name comes as a function and is looked up only when an effect really starts. The
// castle's scale is read at that moment too.
void MapCastleContentResProxy::Show(Effect effect, bool show, const std::string& (*name)(), float lifeTime) {
  if (!show) effects_[effect].Stop();
  else if (Obj() && !effects_[effect]) effects_[effect].Play(name(), _mainGo, Obj()->ModelInfo()->Scale.x, lifeTime);
}

void MapCastleContentResProxy::ShowFire(bool show) { Show(kFire, show, ResDef::GetBurnEffectName); }
void MapCastleContentResProxy::ShowSmoke(bool show) { Show(kSmoke, show, ResDef::GetSmokeEffectName); }
void MapCastleContentResProxy::ShowProtect(bool show, bool) { Show(kProtect, show, ResDef::GetProtectEffectName); }
void MapCastleContentResProxy::ShowCrossProtect(bool show, bool) { Show(kCrossProtect, show, ResDef::GetCrossProtectEffectName); }
void MapCastleContentResProxy::ShowAntiScout(bool show) { Show(kAntiScout, show, AntiScoutEffect); }
// The one effect here with a life of its own, 2; the others last until they are stopped.
void MapCastleContentResProxy::ShowBeAttackedEffect(bool show) { Show(kBeAttacked, show, ResDef::GetBeAttackedEffectString, 2); }

void MapCastleContentResProxy::RefreshStateEffect() {
  MapCastle* castle = Obj();
  if (!castle) return;
  // Reading the flag clears it, so the next refresh no longer sees a shield as opening.
  const bool opening = std::exchange(castle->IsProtectOpenFlag, false);
  ShowFire((castle->IsFire() || castle->IsLocalFire()) && !IsInHomeState);
  ShowSmoke(castle->IsSmoke() && !IsInHomeState);
  // At most one of these three shows: cross protection beats protection, and both beat anti-scout.
  // An open home drops anti-scout, fire, smoke and gun effects but keeps the shields.
  ShowAntiScout(castle->AntiScout() && !castle->IsProtect() && !castle->IsCrossProtect() && !IsInHomeState);
  ShowProtect(castle->IsProtect() && !castle->IsCrossProtect(), opening);
  ShowCrossProtect(castle->IsCrossProtect(), opening);
  ShowGunEffects(!IsInHomeState);
}

void MapCastleContentResProxy::HideStateEffect() {
  // This also ends the attack effect, which RefreshStateEffect never restarts. Gun effects have no
  // slot here and are not touched.
  for (EffectSlot& effect : effects_) effect.Stop();
}

void MapCastleContentResProxy::ShowOrHideLodIcon(bool isShow, bool refreshEffect) {
  if (!isShow) {
    // OnDisable passes false, so that the effects it has just stopped stay stopped.
    if (refreshEffect) RefreshStateEffect();
    uiLodComponent = nullptr;
    return UIProxy->HideHeadUI(EHeadUIType::LodCommonIconStatic);
  }
  HideStateEffect();
  // An icon already up only gets new pictures; colour and size are set once, when it is created.
  if (uiLodComponent) return RefreshLodIconInfo();
  uiLodComponent = std::dynamic_pointer_cast<UILODCommonIcon>(Show3DUI(EHeadUIType::LodCommonIconStatic));
  // When the cast fails the pointer stays null, so the next call tries again.
  if (!uiLodComponent) return;
  RefreshLodIconInfo();
  uiLodComponent->SetIconColor({1, 1, 1, 1});
  uiLodComponent->SetSize(LodIconSize()[0], LodIconSize()[1]);
}

void MapCastleContentResProxy::RefreshLodIconInfo() {
  if (!uiLodComponent) return;
  uiLodComponent->SetVisible(true);
  // Outside the blood battle, a player of a server other than the current destination gets these
  // fixed pictures, whatever his relation.
  if (Obj()->PlayerServerId() != PlayerBaseDataMain::Inst().DestServerId && GameState::SceneState() != ESceneState::BloodBattle)
    return uiLodComponent->SetDataInfo("main_worldicon_Alliance_5.png", "map_icon_maincity_05.png", 0);
  const int index = IconIndex(*Obj());
  // One index serves both lists, so their entries must be in the same order.
  uiLodComponent->SetDataInfo(IconOf(RelationIcons(), index), IconOf(MiniRelationIcons(), index), 0);
}

void MapCastleContentResProxy::ShowHeadIcon(EHeadUIType type, bool isRelease) {
  // The old type has to be hidden before the next line overwrites it.
  if (isRelease) UIProxy->HideHeadUI(curHeadUIType);
  Show3DUI(curHeadUIType = type);
}

void MapCastleContentResProxy::UpdateIconSetting(const MapCastleContent* content) {
  const eRelationType relation = content->OBJ->RelationType();
  // Enemies fall under Others as well. AllianceLeader is not set here, and IconResName would give
  // it the ally's prefab.
  iconType = relation == eRelationType::My     ? eCastleIconType::Mine
             : relation == eRelationType::Ally ? eCastleIconType::AllianceMember
                                               : eCastleIconType::Others;
}

std::string MapCastleContentResProxy::IconResName() const {
  return iconType == eCastleIconType::Mine     ? "Icon-LODCastle_Mine.prefab"
         : iconType == eCastleIconType::Others ? "Icon-LODCastle_Other.prefab"
                                               : "Icon-LODCastle_Ally.prefab";
}

}  // namespace SlgGame
