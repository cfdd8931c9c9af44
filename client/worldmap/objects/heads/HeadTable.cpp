/*
 * Answers which template, widget class, root and offset belong to a type of head. HeadRowOf
 * searches one constant table; the offset in a row is a function, so it is worked out from the
 * object when asked and not when the table is built. The functions above the table give a fixed
 * offset, one by the kind of object, or one read from the config and remembered in
 * MapMainUIProxyShared until a restart.
 */
#include "worldmap/objects/heads/HeadTable.h"

#include "config/CommonParam.h"
#include "engine/core/AtRestart.h"
#include "worldmap/objects/heads/MapMainUIProxyShared.h"
#include "worldmap/objects/heads/bars/BuildingBattle.h"
#include "worldmap/objects/heads/bars/UI3DBattleArmyInfo.h"
#include "worldmap/objects/heads/bubbles/Speech.h"
#include "worldmap/objects/heads/bubbles/StatusBubbles.h"
#include "worldmap/objects/heads/cities/RoyalPanels.h"
#include "worldmap/objects/heads/cities/UI3DHeadCityCenter.h"
#include "worldmap/objects/heads/icons/LodIcons.h"
#include "worldmap/objects/heads/icons/UILODCommonIcon.h"
#include "worldmap/objects/heads/plates/AlliancePlates.h"
#include "worldmap/objects/heads/plates/IronBloodStates.h"
#include "worldmap/objects/heads/plates/MonsterPlates.h"
#include "worldmap/objects/heads/plates/UI3DBuildingName.h"
#include "worldmap/objects/heads/plates/UI3DBuildingResName.h"
#include "worldmap/objects/kinds/army/MapBattleArmy.h"

using host::Vec3;

namespace SlgGame {
namespace {

using Set = MapMainUIProxyShared;

// Needs static storage, because At takes it by reference as a template argument.
constexpr Vec3 kDialogOffset{0, 2.3f, 0};

// Names the function without calling it; the call in a row yields the one WidgetClass of T, whose
// pool bears the name of the class.
template <class T>
constexpr auto Of = GameSceneUIMod::ClassOf<T>;

// Each offset gets a function of its own. It is bound by reference, so a value that changes later
// is read as it stands at the time of the call.
template <const Vec3& offset>
Vec3 At(const ObjectDataBase&) {
  return offset;
}

// 0 means not read yet to NameOffset, so after a restart the config is asked again.
const VlkGame::AtRestart renew([] { Set::CastleNameYOffset = 0; });

Vec3 NameOffset(const ObjectDataBase& object) {
  if (object.ObjType() != eMapObjType::Castle) return Vec3(0);
  // One read fills both the remembered number and the y of the offset, while x and z stay. A
  // configured 0 is looked up again at the next call.
  if (Set::CastleNameYOffset == 0)
    Set::CastleNameOffset.y = Set::CastleNameYOffset = CommonParam<float>::GetValue("Map_Player_NamePos", 0);
  return Set::CastleNameOffset;
}

Vec3 AllianceOffset(const ObjectDataBase& object) {
  if (object.ObjType() == eMapObjType::AllianceFortress) return Set::UI3DAllianceName_FortessOffset;
  return object.ObjType() == eMapObjType::AllianceMapRes ? Set::UI3DAllianceName_ResOffset : Vec3(0);
}

Vec3 ArmyOffset(const ObjectDataBase& object) {
  // Null for an object of another class, which then gets no offset.
  const auto* army = dynamic_cast<const MapBattleArmy*>(&object);
  return army ? army->HeadUIInfoUIOffset() : Vec3(0);
}

}  // namespace

const HeadRow* HeadRowOf(EHeadUIType type) {
  using enum EHeadUIType;
  using enum eUI3DType;
  // Built at the first call and kept until the program ends, so a returned row stays valid. A row
  // that stops early leaves the rest to the defaults of HeadRow. A class listed twice needs the
  // same template or another pool name: the two UI3DHeadMirrorDialog rows have one template and so
  // can share a pool.
  static const HeadRow rows[] = {
      {BuildingName, "UI-3DBuildingName.prefab", Of<UI3DBuildingName>(), LowDynamic, NameOffset},
      {BuildingResName, "UI-3DResourceLV.prefab", Of<UI3DBuildingResName>()},
      {IronBloodBuff, "UI-3DIronBlood_Buff.prefab", Of<UI3DIronBloodBuff>(), LowDynamic, At<Set::CastleNameOffset>},
      {IronBloodStateTime, "UI-3DTimes.prefab", Of<UI3DIronBloodStateTime>(), LowDynamic, At<Set::CastleNameOffset>},
      {MonsterName, "UI-3DMonsterName.prefab", Of<UI3DHeadMonsterName>()},
      {MonsterName_CityBoss, "UI-3DFamousCityBOSS.prefab", Of<UI3DHeadMonsterNameCityBoss>(), LowDynamic,
       At<Set::CityBossNameOffset>},
      {HeadCityCenter, UI3DHeadCityCenter::kTemplate, Of<UI3DHeadCityCenter>(), Dynamic},
      {RoyalCityCenter, UI3DRoyalCityCenter::kTemplate, Of<UI3DRoyalCityCenter>(), Dynamic},
      {CityBuildingHp, "UI-3DHeadCityStrongHoldTotal.prefab", Of<UI3DCityBuildingHp>()},
      {RoyalCityTowerCenter, UI3DRoyalCityTowerCenter::kTemplate, Of<UI3DRoyalCityTowerCenter>(), Dynamic},
      {CollectionState, "UI-3DHeadCollectionStatus.prefab", Of<UI3DCollectionStatus>()},
      {AllianceName, "UI-3DHeadHoldStrongResource.prefab", Of<UI3DAllianceName>(), Static, AllianceOffset},
      {MonsterBossInvadeName, "UI-3DBoss-invade-Name.prefab", Of<UI3DHeadMonsterBossInvadeName>()},
      {MonsterBossInvadeNameRally, "UI-3DBoss-invade-Rally.prefab", Of<UI3DHeadMonsterBossInvadeRally>()},
      {LODCastleLeader, "UI-LOD3Leader.prefab", Of<UILODLeaderLogic>(), LowDynamic, At<Set::LODCastleIconOffset>},
      {LODCastleRember, "UI-LOD3Alliance.prefab", Of<UILODAllianceRemberLogic>(), LowDynamic, At<Set::LODCastleIconOffset>},
      {CaveBubble, "UI-3DCaveAward.prefab", Of<UI3DHeadCaveBubble>()},
      {AllianceSmallName, "UI-3DAllianceSmallName.prefab", Of<UI3DAllianceNameSmall>()},
      {LodCommonIconStatic, "UI-LODCommonIcon.prefab", Of<UILODCommonIcon>(), Static},
      {BattleArmyHpInfo, "UI-3DBattleArmyHp.prefab", Of<UI3DBattleArmyInfo>(), LowDynamic, ArmyOffset},
      {MapBattleBuildInfo, "UI-BuildAtkDefInfo.prefab", Of<UI3DBattleMarchInfo>()},
      {BountyMirrorPVPTips, "UI-3DHeadHoldMirrorTips.prefab", Of<UI3DHeadMirrorTips>(), LowDynamic, At<Set::MirrorTipsOffset>},
      {BountyMirrorPVPDialogue, "UI-3DHeadHoldMirrorPVP.prefab", Of<UI3DHeadMirrorDialog>(), LowDynamic, At<Set::MirrorTipsOffset>},
      {BountyAlliancHelpDone, "UI-3DHeadHoldMirrorPVP.prefab", Of<UI3DHeadMirrorDialog>(), LowDynamic, At<Set::MirrorTipsOffset>},
      {AllianceTrap, "UI-3DAllianceTrap.prefab", Of<UI3DAllianceTrapName>()},
      // The same class as the tips with another template, so in a pool of its own.
      {CommonDialog,
       "UI-3DHeadHoldBossInvadeTips.prefab",
       {"UI3DHeadMirrorTips.CommonDialog", Of<UI3DHeadMirrorTips>().create},
       LowDynamic,
       At<kDialogOffset>},
  };
  // The first match counts; a type without a row gives null, which the caller has to expect.
  const HeadRow* found = std::ranges::find(rows, type, &HeadRow::type);
  return found == std::end(rows) ? nullptr : found;
}

}  // namespace SlgGame
