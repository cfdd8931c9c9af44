/*
 * Sets up a small world for tests of map objects: models and table rows, a fixed clock, the
 * running modules, and hooks that note head widgets in a set instead of building them. The
 * constructor adds its own files and rows to those of the test. Mine, Castle and Monster then make
 * records, and Shown and HasWidget tell what became visible. The modules, hooks and operation
 * state are global, so the destructor has to empty or reset them for the next rig.
 */
#include "worldmap/objects/testing/KindsRig.h"

#include "army/commands/CommandCenter.h"
#include "game/OpStateMain.h"
#include "game/TimeMod.h"
#include "game/TimerModPasueBack.h"
#include "host/draw/Renderer.h"
#include "host/objects/GameObject.h"
#include "render/effects/EffectMgr.h"
#include "resources/manager/StandardResourceManager.h"
#include "resources/pools/DynamicResMod.h"
#include "worldmap/objects/display/CommonObjectContent.h"
#include "worldmap/objects/heads/MapMainUIProxyShared.h"
#include "worldmap/objects/home/CollapsibleMod.h"
#include "worldmap/objects/hooks/MapMainFix.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"

namespace SlgGame {
namespace {

// Prefabs named here must be among the files that WithModels adds. Models 301 and 401 share
// Quarry.prefab, but 401 alone has effects, so the two compare a mine with and without them. A
// unit is found by steps: gun leads to unit 8001, its BattleModel to Model_Base 8001, and that to
// Cannon.prefab. In Monster_Deploy each template id times 100 plus 1 has a row, as 2101 for 21,
// and template 1 has 102 besides; keep the pattern for new types.
constexpr std::string_view kKindRows = R"({
    "Model_Map": [
      {"id": 101, "ResName": "Farm.prefab", "ModelScale": 1, "ModelSize": [3, 2], "LodUI_id": 101},
      {"id": 201, "ResName": "Sawmill.prefab", "ModelScale": 1, "ModelSize": [2, 2], "LodUI_id": 101},
      {"id": 301, "ResName": "Quarry.prefab", "ModelScale": 1, "ModelSize": [2, 2], "LodUI_id": 101},
      {"id": 401, "ResName": "Quarry.prefab", "ModelScale": 1, "ModelSize": [2, 2], "LodUI_id": 101,
       "Model_Effect": "Dust.prefab#Glitter.prefab", "Model_Effect_Scale": [2, 3, 4, 5]},
      {"id": 900, "ResName": "Palace.prefab", "ModelScale": 1, "ModelSize": [4, 4]},
      {"id": 1001, "ResName": "Fort.prefab", "ModelScale": 1, "ModelSize": [4, 4]},
      {"id": 1002, "ResName": "Keep.prefab", "ModelScale": 1, "ModelSize": [4, 4]}],
    "LodUIControl": [{"id": 101, "IconRes": "mine.png", "IconResSize": [32, 32], "showViewlod": 2}],
    "Resource_Icon": [{"id": "ResFood", "ResourceIcon": "food.png"}],
    "Map_Resource": [{"id": 101, "ResourceModelId": 101, "CurrencyType": "ResFood"}, {"id": 201, "ResourceModelId": 201, "CurrencyType": "ResFood"},
                     {"id": 301, "ResourceModelId": 301, "CurrencyType": "ResFood"}, {"id": 401, "ResourceModelId": 401, "CurrencyType": "ResFood"}],
    "DressUp": [{"id": "palace", "showResource": "900"}],
    "Giants_Main": [{"id": "gun", "level": 1, "unit": 8001}],
    "Unit_General": [{"id": 8001, "BattleModel": 8001, "BattleModelNum": 1, "MarchModelNum": 1}],
    "Model_Base": [{"id": 8001, "UnitModel": "Cannon.prefab", "ECSUnitModel": "Wolf", "ModelScale": 1}],
    "Monster_Template": [
      {"id": 1, "Type": 1, "ModelSize": [2, 2], "LangMonsterName": "wolf"}, {"id": 2, "Type": 2, "ModelSize": [2, 2], "LangMonsterName": "boss"},
      {"id": 5, "Type": 5, "ModelSize": [2, 2]}, {"id": 8, "Type": 8, "ModelSize": [2, 2]}, {"id": 10, "Type": 10, "ModelSize": [2, 2]},
      {"id": 21, "Type": 21, "ModelSize": [2, 2]}],
    "Monster_Deploy": [
      {"id": 101, "monsterSolider": {"8001": 10}, "monsterSoliderDisplay": {"8001": 1}},
      {"id": 102, "monsterSolider": {"8001": 20}, "monsterSoliderDisplay": {"8001": 2}},
      {"id": 201, "monsterSolider": {"8001": 10}, "monsterSoliderDisplay": {"8001": 1}},
      {"id": 501, "monsterSolider": {"8001": 10}, "monsterSoliderDisplay": {"8001": 1}},
      {"id": 801, "monsterSolider": {"8001": 10}, "monsterSoliderDisplay": {"8001": 1}},
      {"id": 1001, "monsterSolider": {"8001": 10}, "monsterSoliderDisplay": {"8001": 1}},
      {"id": 2101, "monsterSolider": {"8001": 10}, "monsterSoliderDisplay": {"8001": 1}}],
    "Map_Main": [{"id": "1", "Type": 1}],
    "Common_Params": [
      {"id": 8001, "ParameterName": "BurnEffect", "ParameterValue": "Fire.prefab"},
      {"id": 8002, "ParameterName": "BigMapSmokeEffect", "ParameterValue": "Smoke.prefab"},
      {"id": 8003, "ParameterName": "ProtectEffect", "ParameterValue": "Shield.prefab"},
      {"id": 8004, "ParameterName": "CrossProtectEffect", "ParameterValue": "GoldShield.prefab"},
      {"id": 8005, "ParameterName": "AntiScoutEffect", "ParameterValue": "Fog.prefab"},
      {"id": 8006, "ParameterName": "BeAttackedEffect", "ParameterValue": "Boom.prefab"},
      {"id": 8008, "ParameterName": "AllianceColorSchedule", "ParameterValue": "ff0000"},
      {"id": 8007, "ParameterName": "CastleGunNodePath", "ParameterValue": "Mount"}]})";

// Valid just for handles made by the show hook below, which point to an int64_t; the type is lost
// in the handle, so the cast can't check it.
int64_t IdOf(const MapMainFix::HeadUI& set) { return *static_cast<const int64_t*>(set.get()); }

// Appends to the test's files, so theirs come first. The six buildings share one body, whose child
// names are used elsewhere: Pennant and Mill in the attack lists, Mount as CastleGunNodePath in
// the rows.
ObjectsRig::Files WithModels(ObjectsRig::Files files) {
  const std::string model = R"({"components": {"MeshFilter": {}, "MeshRenderer": {"materials": ["Stone.mat"]},
      "SlgGame.MapModelSetting": {"MeshRenderer": "", "AttackList": ["Pennant"], "DynamicAttackList": ["Mill"]}}, "children": [{"name": "Pennant"}, {"name": "Mount"}, {"name": "Mill"}]})";
  auto add = [&](const std::string& name, const std::string& content) { files.push_back({"kinds/" + name, content}); };
  for (std::string name : {"Farm", "Sawmill", "Quarry", "Fort", "Keep", "Palace"}) add(name + ".prefab", model);
  for (std::string name : {"Stone", "collider_moveCity", "collider_rect", "collider_city"})
    add(name + ".mat", R"({"shader": "lit"})");
  for (std::string name : {"Cannon", "Dust", "Glitter", "Smoke", "Shield", "GoldShield", "Fog", "Boom", "Birth", "eff_mc_bossbirth",
                           "eff_mc_tiaozhan", "ecs_eff_guaiwuchaoxue_baohuzhao", "ep_public_anniu_begin", "ep_public_anniu_loop",
                           "ep_public_anniu_end", "ep_public_anniu_xuanzhong"})
    add(name + ".prefab", "{}");
  // A looping particle system, placed twice under Fire, so code that treats just the first child's
  // particles can be told from code that treats both.
  const std::string flame = R"({"components": {"ParticleSystem": {"main": {"loop": true, "duration": 1, "startLifetime": 1}}}})";
  add("Fire.prefab", R"({"children": [)" + flame + "," + flame + "]}");
  for (std::string color : {"white", "red", "green", "blue"})
    add("marchline_" + color + ".prefab", R"({"components": {"LineRenderer": {}}})");
  return files;
}

}  // namespace

// The base receives the test's rows before the shared ones are added.
KindsRig::KindsRig(Files files, std::string_view rows) : ObjectsRig(WithModels(std::move(files)), rows) {
  Rows(kKindRows);
  // A fixed start for the server clock, so times worked out from it don't depend on the day of the
  // run.
  TimeMod::Inst().OnSyncServerTime(1'700'000'000'000, 0, 0, false);
  Run(DynamicResMod::Inst());
  Run(Zarn::Effect::EffectMgr::Inst());
  Run(TimerModPasueBack::Inst());
  Run(Collapsiable::CollapsibleMod::Inst());
  // Registers the types 1 to 499, so a test needn't list the head types it expects.
  for (int type = 1; type < 500; ++type) MapMainUIProxyShared::HotFixImpUICom.insert(EHeadUIType(type));
  // A handle is a shared id, made at the first show and given back unchanged on a refresh. The set
  // takes each pair of id and type once, so a repeated show adds nothing, and one handle can stand
  // for several types.
  MapMainFix::ShowOrRefreshHeadUI = [this](int32_t type, host::GameObject*, ObjectDataBase* obj, const MapMainFix::HeadUI& held) {
    MapMainFix::HeadUI set = held ? held : std::make_shared<int64_t>(obj->id);
    // The key is the id inside the handle and not obj->id, so that hiding and freeing still find
    // the entry after such a change.
    widgets.emplace(IdOf(set), EHeadUIType(type));  // a castle may change its id
    return set;
  };
  // Takes away one type and leaves the others: with {42, 3} and {42, 7} in the set, hiding 3 keeps
  // {42, 7}.
  MapMainFix::HideHeadUI = [this](const MapMainFix::HeadUI& set, int32_t type) { widgets.erase({IdOf(set), EHeadUIType(type)}); };
  // Frees the handle as a whole, so all the types noted under its id go.
  MapMainFix::FreeHeadUI = [this](const MapMainFix::HeadUI& set) {
    std::erase_if(widgets, [&](const auto& widget) { return widget.first == IdOf(set); });
  };
  Zoom(30);
}

// Objects go first, while the hooks still answer, since their removal may hide or free widgets.
// The hooks capture this rig and live in static members, so they must be null before it is gone.
KindsRig::~KindsRig() {
  registry.RemoveAllFakeObj();
  registry.RemoveAllMapObj();
  ::ECS::Zarn::CommandCenter::Inst().Clear();
  MapMainUIProxyShared::HotFixImpUICom.clear();
  MapMainFix::ShowOrRefreshHeadUI = nullptr;
  MapMainFix::HideHeadUI = nullptr;
  MapMainFix::FreeHeadUI = nullptr;
  OpStateMain::CurrentState = eOpState::None;
}

// For a mine with a model, resId is one of the Map_Resource ids 101, 201, 301 and 401.
KindsRig::Held<Message::MapObject> KindsRig::Mine(int32_t resId, int64_t id, float east, float north) {
  auto record = Record(id, east, north);
  record->Mine(Message::MapObjectMine::New());
  record->Mine()->MineResId(resId);
  record->Mine()->MineRemainCnt(1000);
  return record;
}

// The object id is the player id as well, so castles with different ids belong to different
// players, though the name is the same.
KindsRig::Held<Message::MapObject> KindsRig::Castle(int64_t id, float east) {
  auto record = Record(id, east);
  record->Castle(Message::MapObjectCastle::New());
  auto& castle = *record->Castle();
  castle.Playerid(id);
  castle.PlayerName("Ada");
  castle.PlayerServerId(1);
  castle.Race(1);
  castle.Lv(1);
  return record;
}

// The type goes in as the template id, which works because each Monster_Template row above has its
// id equal to its Type. Both ends of the level range are 1.
KindsRig::Held<Message::MapObject> KindsRig::Monster(int32_t type, int64_t id) {
  auto record = Record(id);
  record->Monster(Message::MapObjectMonster::New());
  auto& monster = *record->Monster();
  monster.MonsterTabId(type);
  monster.MinLv(1);
  monster.MaxLv(1);
  monster.Status(Message::MonsterStat_Stay);
  return record;
}

// The object must already have its content; content of another class makes the cast throw
// std::bad_cast.
CommonContent& KindsRig::ContentOf(const ObjectDataBase* obj) { return dynamic_cast<CommonContent&>(*obj->baseContent); }

// Looks under the id the object has now, while entries bear the id their handle was made with.
bool KindsRig::HasWidget(const ObjectDataBase* obj, EHeadUIType type) const { return widgets.contains({obj->id, type}); }

// Returns the first part whose name begins with the given text and whose renderer, if it has one,
// is enabled, or null. As prefixes count, eff_mc_baohuzhao also finds eff_mc_baohuzhao01, so give
// enough of the name. Time passes in here, since pending loads are finished first.
host::GameObject* KindsRig::Shown(const ObjectDataBase* obj, std::string_view name) {
  FinishLoads();
  for (host::Transform* part : ContentOf(obj).MainGO()->GetComponentsInChildren<host::Transform>()) {
    auto* renderer = part->GetComponent<host::Renderer>();
    if (part->Name().starts_with(name) && (!renderer || renderer->Enabled())) return part->gameObject();
  }
  return nullptr;
}

// One wait isn't enough, as a finished load may start others in the next frame, such as the
// effects of a model. Each round waits until all three loader counts are 0 and then runs one
// frame; a chain of more than three loads needs a further call.
void KindsRig::FinishLoads() {
  for (int round = 0; round < 3; ++round) {
    Until([&] { return resources->LoaderBusyInfo() == std::array<int, 3>{}; });
    Frames(1, 0);
  }
}

}  // namespace SlgGame
