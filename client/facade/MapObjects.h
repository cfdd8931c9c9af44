#pragma once
// Things on the map, each with what the rest of the game hears of it or knows about it.
#include <cstdint>
#include <string>

#include "host/base/Action.h"

namespace SlgGame {
class MapCastle;
class MapResMine;
class ObjectDataBase;
enum class eMapObjType : int32_t;
enum class eRelationType : int32_t;
namespace Collapsiable {
class CollapsibleModel;
class CollapsibleRoot;
}  // namespace Collapsiable
namespace TableMain {
struct TableMonster_DeployReplace;
struct TableMonster_TemplateReplace;
}  // namespace TableMain
}  // namespace SlgGame
namespace host {
class GameObject;
}

namespace SlgGame::Facade {

struct ECS {
  static Action<int64_t> DestroyEntity;  // of a map object
};

struct Bounty {
  static Action<ObjectDataBase*, bool> CreateOrDelete;
  static Action<ObjectDataBase*, host::GameObject*> BountyEnable, BossInvadeEnable;  // its model stands
  static Func<int32_t, int64_t> FromTabIdGetBountyQuality;
  static Func<int32_t> GetCurrentTaskFamousCityID;  // 0 or less for none
  static Action<> OnRefreshMapAllianceHelp;
};

struct Instance {
  static Action<int64_t> OnInstanceObjAdd, OnInstanceObjDel;
};

struct CaveBattle {
  static Action<int64_t> OnPersonCaveChange, OnPersonCaveRemove;
};

struct LightHouse {
  static Action<> OnLightHousePlayAniEnd;
};

struct ResMine {
  static Action<MapResMine*> OnRefreshTips;  // another march gathers there
};

// Events dress objects up for a while.
struct MapObjSkin {
  static Func<bool, eMapObjType> HaveChangeSkinInfo;
  static Func<int32_t, eMapObjType> ChangeSkinReason;
  static Func<int32_t, eMapObjType, int32_t> GetSkinChangeTableId;
  // What to show in place of a row of the config; none to leave it.
  static Func<const TableMain::TableMonster_TemplateReplace*, eMapObjType, int32_t> GetMonsterTemplateReplace;
  static Func<const TableMain::TableMonster_DeployReplace*, eMapObjType, int32_t> GetMonsterDeployReplace;
};

struct IronBlood {
  static Func<eRelationType, MapCastle*> GetPlayerType;
};

struct Gun {
  static Func<Collapsiable::CollapsibleModel*, Collapsiable::CollapsibleRoot*> GetCollapsibleGunModel, InitCollapsibleGunModel;
  static Func<host::GameObject*, const std::string&> GetCultivateModelGo;
};

struct Mecha {
  static Func<host::GameObject*, const std::string&> GetCultivateModelGo;
};

}  // namespace SlgGame::Facade
