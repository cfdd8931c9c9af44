/*
 * Keeps the matrix armies by id and edits what they should consist of. Each army entity carries a
 * buffer of ArmyMatrixUnitInfo, whose entries are matched by UnitId and hold the wanted count.
 * Adding, removing and refreshing change that buffer and then call RequestUnits; no sub-matrix or
 * unit is created by these methods, which only provide the archetypes. Init has to run before the
 * first CreateArmy, since it makes those archetypes. Colours and animations, by contrast, are
 * applied directly to the child entities that exist at that moment.
 */
#include "army/managers/ArmyMatrixManager.h"

#include "army/data/ArmyMatrixParams.h"
#include "army/queries/ArmyEntities.h"
#include "army/queries/BattleHelper.h"
#include "ecs/animation/BattleDefine.h"
#include "ecs/animation/Requests.h"
#include "engine/core/D.h"
#include "host/base/Numbers.h"
#include "host/base/Random.h"

namespace ECS::Zarn {
namespace {

using VlkGame::D;

Buffer<ArmyMatrixUnitInfo> InfosOf(Entity army) { return MainEntities().GetBuffer<ArmyMatrixUnitInfo>(army); }
std::vector<Entity> BlocksOf(Entity army) { return BattleHelper::GetChildrenWithComponent<CArmySubMatrix>(army); }
std::vector<Entity> UnitsOf(Entity block) { return BattleHelper::GetChildrenWithComponent<CArmyMatrixUnit>(block); }

// The pointer leads into the army's buffer. Use it before anything is added there, as growing may
// move the entries.
ArmyMatrixUnitInfo* FindInfo(Entity army, int32_t unitId) {
  int32_t index = ArmyMatrixManager::GetUnitInfoIndex(InfosOf(army), unitId);
  return index >= 0 ? &InfosOf(army)[index] : nullptr;
}

}  // namespace

ArmyMatrixManager& ArmyMatrixManager::Inst() { return Singletion::Inst(); }

void ArmyMatrixManager::Init() {
  EntityManager& e = MainEntities();
  mArmyArchetype = e.CreateArchetype<AssetRequest, AssetReference, LocalToWorld, Translation, Rotation, CArmyMatrix,
                                     ArmyMatrixUnitInfo, CColor, CCreateArmyUnits, ChildEntity, CVisible>();
  // Sub-matrices have neither AssetRequest nor AssetReference, unlike armies and units: they group
  // the units and ask for no model of their own.
  subMatrixArchetype_ =
      e.CreateArchetype<LocalToWorld, Translation, Rotation, CArmySubMatrix, CColor, CParentEntity, ChildEntity, CVisible>();
  unitArchetype_ = e.CreateArchetype<AssetRequest, AssetReference, LocalToWorld, Translation, Rotation, Scale, CArmyMatrixUnit,
                                     CColor, CParentEntity, ChildEntity, CVisible>();
}

void ArmyMatrixManager::Destroy() {
  for (auto [id, army] : mArmyEntities) MainEntities().DestroyEntity(army);
  mArmyEntities.clear();
}

Entity ArmyMatrixManager::CreateArmy(const CreateArmyMatrixParams& params) {
  EntityManager& entities = MainEntities();
  Entity army = FindArmy(params.Id);
  if (!army) {
    // The entity is registered under its id as soon as it exists, so FindArmy, DestroyArmy and
    // Destroy can reach it from here on.
    army = mArmyEntities[params.Id] = entities.CreateEntity(mArmyArchetype);
    entities.SetComponentData(army, CArmyMatrix{params.Id});
    entities.SetComponentData(army, CColor{params.Color});
    Place(army, params.Position, params.Rotation);
    // No RequestUnits follows, unlike after the later edits: CCreateArmyUnits is part of the army
    // archetype, so a new army has it from the start.
    for (const ArmyMatrixUnitCreateInfo* info : params.UnitInfos()) InfosOf(army).Add(ArmyMatrixUnitInfo::Create(*info));
  }
  // Reached by new and existing armies alike, so calling CreateArmy again brings back a hidden
  // one.
  SetVisible(army, true);
  return army;
}

void ArmyMatrixManager::RefreshArmy(const CreateArmyMatrixParams& params) {
  Entity army = FindArmy(params.Id);
  if (!army) return void(CreateArmy(params));
  for (const ArmyMatrixUnitCreateInfo* info : params.UnitInfos()) {
    // The count replaces the old one, where AddUnit adds to it: with 100 listed, 30 gives 30 here
    // and 130 there. Kinds that params doesn't name keep their count, so to empty one it must be
    // passed with 0.
    if (ArmyMatrixUnitInfo* listed = FindInfo(army, info->UnitId)) listed->Count = std::max(info->Count, 0);
    else InfosOf(army).Add(ArmyMatrixUnitInfo::Create(*info));
  }
  RequestUnits(army, {});
}

Entity ArmyMatrixManager::FindArmy(int64_t armyId) const {
  auto found = mArmyEntities.find(armyId);
  return found == mArmyEntities.end() ? Entity{} : found->second;
}

Entity ArmyMatrixManager::FindOrLog(int64_t armyId) const {
  Entity army = FindArmy(armyId);
  if (!army) D::Error("Army {0} not exist", armyId);
  return army;
}

void ArmyMatrixManager::DestroyArmy(int64_t armyId) {
  // Extracting an unknown id gives an empty node, so destroying an army twice does nothing and
  // logs nothing.
  if (auto entry = mArmyEntities.extract(armyId)) MainEntities().DestroyEntity(entry.mapped());
}

void ArmyMatrixManager::SetArmyPosition(int64_t armyId, const Vec3& position) {
  if (Entity army = FindOrLog(armyId)) {
    EntityHelper::SetEntityPosition(army, position);
    // Units have a Translation of their own, so moving the army entity is followed by a request to
    // lay them out again.
    RequestUnits(army, {});
  }
}

void ArmyMatrixManager::SetArmyColor(int64_t armyId, const host::Color& color) {
  Entity army = FindOrLog(armyId);
  if (!army) return;
  EntityHelper::SetEntityColor(army, color);
  // Every entity has its own CColor, so the colour is written on all three levels. Units created
  // later aren't covered by this loop; they have to take it from the army or its blocks.
  for (Entity block : BlocksOf(army)) {
    EntityHelper::SetEntityColor(block, color);
    for (Entity unit : UnitsOf(block)) EntityHelper::SetEntityColor(unit, color);
  }
}

void ArmyMatrixManager::AddUnit(int64_t armyId, const ArmyMatrixUnitCreateInfo& info) {
  Entity army = FindOrLog(armyId);
  if (!army) return;
  // A sum beyond the int32 range wraps to a negative number, which the max turns into 0:
  // 2147483647 plus 1 ends as 0. For a listed kind only the count is taken, and the other fields
  // of info are ignored.
  if (ArmyMatrixUnitInfo* listed = FindInfo(army, info.UnitId))
    listed->Count = std::max(host::WrapAdd(listed->Count, info.Count), 0);
  else InfosOf(army).Add(ArmyMatrixUnitInfo::Create(info));
  RequestUnits(army, {});
}

void ArmyMatrixManager::RemoveUnit(int64_t armyId, int32_t unitId, int32_t count) {
  Entity army = FindOrLog(armyId);
  if (!army) return;
  ArmyMatrixUnitInfo* listed = FindInfo(army, unitId);
  if (!listed) return D::Error("Army {0} unit {1} not exist", armyId, unitId);
  // Removing more than there are stops at 0: 5 minus 10 gives 0. The entry stays in the buffer, so
  // the indexes of the others don't shift and a later AddUnit finds its settings again.
  listed->Count = std::max(host::WrapSub(listed->Count, count), 0);
  RequestUnits(army, {});
}

int32_t ArmyMatrixManager::GetUnitInfoIndex(std::span<const ArmyMatrixUnitInfo> unitInfos, int32_t unitId) {
  // The first match wins if a UnitId is listed twice. Callers test for -1 before indexing.
  auto found = std::ranges::find(unitInfos, unitId, &ArmyMatrixUnitInfo::UnitId);
  return found == unitInfos.end() ? -1 : int32_t(found - unitInfos.begin());
}

Entity ArmyMatrixManager::RandomSubMatrix(int64_t armyId) const {
  std::vector<Entity> blocks = BlocksOf(FindOrLog(armyId));
  // An empty list is ruled out first, since there would be no valid index to draw.
  return blocks.empty() ? Entity{} : blocks[size_t(host::Random::Range(0, int(blocks.size())))];
}

void ArmyMatrixManager::PlaySubMatrixUnitAnimation(Entity subMatrix, const FixedString32& clip) {
  for (Entity unit : UnitsOf(subMatrix))
    EntityHelper::PlayEntityAnimation(unit, clip, false, ELoopType::Clamp, BattleDefine::ClipNameIdle);
}

// Counts the unit entities that exist now, not the counts in the buffers, so the two can differ
// after an edit until the layout has caught up.
int32_t ArmyMatrixManager::TotalUnits() const {
  size_t total = 0;
  for (auto [id, army] : mArmyEntities)
    for (Entity block : BlocksOf(army)) total += UnitsOf(block).size();
  return int32_t(total);
}

void ArmyMatrixManager::TestCreate() {
  static constexpr std::pair<int32_t, const char*> kKinds[] = {
      {8, "rz_js_zhengqitanke03_scene.asset"}, {1, "rz_js_dunbing03_scene.asset"},      {2, "rz_js_changmaobing03_scene.asset"},
      {3, "rz_js_nvfashi03_scene.asset"},      {4, "rz_js_huoqiangshou03_scene.asset"}, {5, "rz_js_zhongqibing03_scene.asset"},
      {6, "rz_js_qingqibing03_scene.asset"},   {7, "rz_js_feiji03_scene.asset"}};
  CreateArmyMatrixParams params;
  params.Id = kTestArmy;
  params.Position = {1298.8f, 105.102f, 540.88f};
  params.Color = {1, 1, 1, 1};
  for (auto [position, model] : kKinds) {
    ArmyMatrixUnitCreateInfo& info = *params.AddUnit();
    info.FormationPositionId = position;
    // The id is derived from the position, which keeps the kinds distinct: position 1 gives
    // 1010101 and position 8 gives 1010801.
    info.UnitId = 1010001 + position * 100;
    info.ResName = model;
    info.Count = 100;
    info.Scale = 0.6f;
    info.Layer = 16;
  }
  // With the test army already there this only shows it, so changed values above need a
  // TestDestroy first.
  CreateArmy(params);
}

const ArmyMatrixUnitInfo* ArmyMatrixManager::TestUnit(int32_t index) const {
  Entity army = FindOrLog(kTestArmy);
  if (!army) return nullptr;
  // The comma logs the error and then yields the null pointer that is returned.
  if (index < 0 || index >= InfosOf(army).Length()) return D::Error("Invalid unitIndex {0}", index), nullptr;
  return &InfosOf(army)[index];
}

void ArmyMatrixManager::TestAdd(int32_t index) {
  const ArmyMatrixUnitInfo* listed = TestUnit(index);
  if (!listed) return;
  // The kind was just read from the buffer, so AddUnit finds it and uses only UnitId and Count:
  // 100 becomes 110. The remaining fields make the request complete.
  ArmyMatrixUnitCreateInfo more;
  more.UnitId = listed->UnitId;
  more.FormationPositionId = int32_t(listed->FormationPosition);
  more.ResName = listed->ResName.View();
  more.Scale = listed->Scale;
  more.Layer = listed->Layer;
  more.Count = 10;
  AddUnit(kTestArmy, more);
}

void ArmyMatrixManager::TestRemove(int32_t index) {
  // UnitId is passed by value, so it stays good while RemoveUnit edits the same entry.
  if (const ArmyMatrixUnitInfo* listed = TestUnit(index)) RemoveUnit(kTestArmy, listed->UnitId, 10);
}

}  // namespace ECS::Zarn
