/*
 * Gives storage to the slots that join map objects to the rest of the game. Actions carry news
 * outwards to their subscribers, while Funcs ask a question that some other module answers.
 */
#include "facade/MapObjects.h"

namespace SlgGame::Facade {

Action<int64_t> ECS::DestroyEntity;

Action<ObjectDataBase*, bool> Bounty::CreateOrDelete;
Action<ObjectDataBase*, host::GameObject*> Bounty::BountyEnable, Bounty::BossInvadeEnable;
Func<int32_t, int64_t> Bounty::FromTabIdGetBountyQuality;
Func<int32_t> Bounty::GetCurrentTaskFamousCityID;
Action<> Bounty::OnRefreshMapAllianceHelp;

Action<int64_t> Instance::OnInstanceObjAdd, Instance::OnInstanceObjDel;

Action<int64_t> CaveBattle::OnPersonCaveChange, CaveBattle::OnPersonCaveRemove;

Action<> LightHouse::OnLightHousePlayAniEnd;

Action<MapResMine*> ResMine::OnRefreshTips;

// A Func holds one answerer: wiring a second replaces the first. If A wires itself, then B, and A
// unwires last, the slot no longer equals A's handler, so B stays.
Func<bool, eMapObjType> MapObjSkin::HaveChangeSkinInfo;
Func<int32_t, eMapObjType> MapObjSkin::ChangeSkinReason;
Func<int32_t, eMapObjType, int32_t> MapObjSkin::GetSkinChangeTableId;
Func<const TableMain::TableMonster_TemplateReplace*, eMapObjType, int32_t> MapObjSkin::GetMonsterTemplateReplace;
Func<const TableMain::TableMonster_DeployReplace*, eMapObjType, int32_t> MapObjSkin::GetMonsterDeployReplace;

Func<eRelationType, MapCastle*> IronBlood::GetPlayerType;

Func<Collapsiable::CollapsibleModel*, Collapsiable::CollapsibleRoot*> Gun::GetCollapsibleGunModel, Gun::InitCollapsibleGunModel;
Func<host::GameObject*, const std::string&> Gun::GetCultivateModelGo;

Func<host::GameObject*, const std::string&> Mecha::GetCultivateModelGo;

}  // namespace SlgGame::Facade
