/*
 * Turns rows of the config tables into the UnitInfo records that say how a unit looks and behaves.
 * The longer AddOrGetUnitInfo looks for a filed record first; failing that, OriginOf finds the
 * model and row, the shorter overload fills in the model's values, and TakeUnitRow, Equip and
 * TakeSkills lay theirs on top. Records and behaviours are shared through UnitInfoTable until
 * Clear empties it. A record is filed when it is complete, so a request that fails leaves nothing
 * behind.
 */
#include "battle/FightShared.h"

#include "army/data/UnitInfo.h"
#include "battle/UnitKinds.h"
#include "config/tables/TableBattle_Skill.h"
#include "config/tables/TableKPMecha_Equip.h"
#include "config/tables/TableKPMecha_Main.h"
#include "config/tables/TableModel_Base.h"
#include "config/tables/TableUint_PerformAI.h"
#include "config/tables/TableUnit_General.h"
#include "data/SQLiteHelper.h"
#include "data/SqliteQuery.h"
#include "engine/core/AtRestart.h"
#include "engine/core/D.h"
#include "host/base/Text.h"
#include "worldmap/objects/hooks/MapMainFix.h"
#include "worldmap/objects/model/MapObjBase.h"

using namespace ECS::Zarn;
using namespace SlgGame::TableMain;
using VlkGame::D;

namespace SlgGame {
namespace {

// 64 bits wide, because a car's id may be as large as INT32_MAX, and a thousand times that doesn't
// fit into 32.
constexpr int64_t kCarIds = 1000;  // a car's record is filed under its model's id times this

// The numbers are those of the column type in KPMecha_Equip, from 1 for the right hand to 5 for
// the shoulder cannon, so the order here must stay.
enum EquipType : int32_t { kRightHand = 1, kUpperBody, kLowerBody, kLeftHand, kShoulderCannon };

FightShared::Unit NoSuchUnit(int64_t unitId) {
  D::Error("数据异常 unitId={0} 不存在 Unit_Property和Hero_Main 表数据中...（即不是英雄id也不是兵中id）", unitId);
  return nullptr;
}

// Writes over the defaults that AddOrGetUnitInfo has just set, such as a marchScale of 1, and so
// has to run after them.
void TakeUnitRow(UnitInfo& unit, const TableUnit_General& row) {
  if (IsCannonUnit(&row)) unit.formationPosition = EFormationPosition::Cannon;
  unit.combatPower = row.CombatPower;
  unit.sortPriority = row.MarchPriority;
  unit.marchScale = row.MarchModelScale;
  unit.unitLayout = EUnitLayout(row.Formation);
  unit.unitBattleWidth = row.BattleWidth;
  unit.unitBattleHeight = row.BattleLength;
  unit.unitMarchLayoutWidth = row.MarchWidth;
  unit.unitMarchLayoutHeight = row.MarchLength;
  unit.unitMarchHeightOffset = row.MarchOffset;
  unit.deadScale = row.DeathEffectScale;
  unit.trailResIndex = row.WaveEffect;
  unit.soldierUnit = row.Unit;
  unit.EnableHittedMotion = row.CanBePushed == 1;
  unit.fakeShadowSize = row.ShadowScale;
  // Where the row names no known model, GetPrefabName is given null and the name stays empty.
  unit.MonsterSteppingOnModel = FightShared::GetPrefabName(TableModel_Base::Get(row.MonsterSteppingOnModel, false));
}

std::shared_ptr<AIDriveData> Behaviour(int32_t id) {
  // Units that list the same id share one behaviour. A bad row isn't filed, so it is logged again
  // for the next unit that lists it.
  if (auto known = UnitInfoTable::GetUnitPerformInfo(id)) return known;
  const auto* row = TableUint_PerformAI::Get(id, false);
  if (!row || row->Value.size() < 3) {
    D::Error("Uint_PerformAI {0} is missing, or its Value has fewer than three numbers", id);
    return nullptr;
  }
  const auto& value = row->Value;
  EArmyState state = row->TagType == 1 ? EArmyState::Fight : row->TagType == 3 ? EArmyState::Move : EArmyState::Normal;
  // The fourth number is optional, and the third then stands in for it: [1, 1, 4] is read as if it
  // were [1, 1, 4, 4].
  auto made = std::make_shared<AIDriveData>(row->id, value[0], value[1] == 1, value[2], value[value.size() > 3 ? 3 : 2], state);
  UnitInfoTable::AddUnitPerformInfo(made);
  return made;
}

void TakeSkills(UnitInfo& unit, const TableUnit_General& row) {
  // A behaviour that can't be read is left out and the others are kept. This comes before the
  // skill, whose absence ends the method early.
  for (int32_t id : row.PerformAI)
    if (auto behaviour = Behaviour(id)) unit.aIDriveDatas.push_back(std::move(behaviour));
  const auto* skill = TableBattle_Skill::Get(row.SkillBorn, false);
  if (!skill || skill->SkillType != 0) return;
  unit.Skills.push_back(skill->SkillAction);
  if (!skill->SkillAction2.empty()) unit.Skills.push_back(skill->SkillAction2);
}

// Gives a part the model and the bone of its skin, or else those of its row.
void Dress(const TableKPMecha_Equip& equip, const std::string& skinID, const char* part, std::string& model, std::string* bind) {
  if (!skinID.empty() && MapMainFix::GetBigSceneSkinData) {
    // The last argument is 0 for the model and 1 for the bone. An empty model means that the skin
    // lacks this part, which then falls back to its row after a line in the log.
    model = MapMainFix::GetBigSceneSkinData(skinID, equip.type, 0);
    if (!model.empty()) {
      if (bind) *bind = MapMainFix::GetBigSceneSkinData(skinID, equip.type, 1);
      return;
    }
    host::Console::Write(host::LogType::Error,
                         Format("获取换装皮肤失败 {2} skinID={0} equipConfig.type={1}", skinID, equip.type, part));
  }
  model = equip.bigmap_skin;
  // For the upper body, bind is the unit's oriPrefabName, so it takes the model's name where the
  // other parts take a bone.
  if (bind) *bind = equip.type == kUpperBody ? equip.bigmap_skin : equip.bigmap_root;
}

// Where a shoulder cannon sits depends on the body under it.
void PlaceCannon(UnitInfo& unit, const TableKPMecha_Equip& cannon, int32_t body) {
  if (cannon.EquipAssetOffset.empty()) return;
  // From here on the offset is zero unless a whole entry is found. A cannon without any offsets
  // has returned above and leaves the unit's value alone.
  unit.jianPaoOffset = host::Vec3(0);
  auto entry = cannon.EquipAssetOffset.find(body);
  if (entry == cannon.EquipAssetOffset.end()) return;
  auto parts = host::Split(entry->second, "|");
  host::Vec3 offset(0);
  for (int axis = 0; axis < 3; ++axis) {
    // With fewer than three parts even the first axis fails. The numbers gather in a local, so a
    // half-read entry never reaches the unit: "1|2|3" gives (1, 2, 3), while "1|x|3" leaves zero.
    auto number = parts.size() < 3 ? std::nullopt : host::ParseNumber<float>(parts[axis]);
    if (!number) return D::Error("KPMecha_Equip {0}: the EquipAssetOffset for {1} is not three numbers", cannon.id, body);
    offset[axis] = *number;
  }
  unit.jianPaoOffset = offset;
}

void Equip(UnitInfo& unit, std::span<const std::string> equipList, const std::string& skinID) {
  unit.IsBigModel = true;
  std::vector<const TableKPMecha_Equip*> rows;
  int32_t body = -1;  // the last before the part at hand; before the first, the last of all
  for (const std::string& id : equipList) {
    const auto* row = TableKPMecha_Equip::Get(id, false);
    if (!row) D::Error("KPMecha_Equip {0} is missing", id);
    else if (rows.push_back(row); row->type == kUpperBody) body = row->bigmap_id;
  }
  // A second pass, because a cannon may be listed before its body. For a gun followed by a body
  // with bigmap_id 7, the first pass has already left 7 in body, and the gun finds its offset; in
  // a single pass it would look for -1.
  for (const TableKPMecha_Equip* row : rows) {
    switch (row->type) {
      case kRightHand: Dress(*row, skinID, "右手", unit.prefabName_RightHand, &unit.prefabName_RightHandBind); break;
      case kLowerBody: Dress(*row, skinID, "下身", unit.prefabName_SkinLeg, nullptr); break;
      case kLeftHand: Dress(*row, skinID, "左手", unit.prefabName_LeftHandle, &unit.prefabName_LeftHandleBind); break;
      case kUpperBody:
        body = row->bigmap_id;
        Dress(*row, skinID, "上身", unit.prefabName, &unit.oriPrefabName);
        break;
      case kShoulderCannon:
        Dress(*row, skinID, "肩炮", unit.prefabName_JianPao, &unit.prefabName_JianPaoBind);
        PlaceCannon(unit, *row, body);
        break;
    }
  }
}

// Which model a unit has, and which row, if any.
struct Origin {
  int32_t modelId = 0;  // below 1 for a unit that isn't there
  const TableUnit_General* row = nullptr;
};

// None after a line in the log.
std::optional<Origin> OriginOf(int64_t unitId, FightShared::EUnitType type, std::string_view mechaId) {
  using enum FightShared::EUnitType;
  if (type == Mecha) {
    const auto* main = TableKPMecha_Main::Get(std::string(mechaId), false);
    // This case has its own message, so the caller adds none. An Origin with model 0 leaves the
    // message to NoSuchUnit.
    if (!main) return D::Error("数据异常 TableKPMecha_Main={0} 不存在 !", mechaId), std::nullopt;
    // A mecha whose unitId is below 1 has a model but no row, and goes without the row's values
    // and skills.
    return Origin{main->modelId, main->unitId >= 1 ? TableUnit_General::Get(main->unitId) : nullptr};
  }
  if (type == Car) return Origin{int32_t(unitId)};
  // An id too large for 32 bits counts as missing; cut down to size it could hit the row of
  // another unit. Types other than Soldier also end here with an empty Origin.
  const auto* row = type == Soldier && unitId <= INT32_MAX ? TableUnit_General::Get(int32_t(unitId), false) : nullptr;
  return row ? Origin{row->BattleModel, row} : Origin();
}

}  // namespace

FightShared::Unit FightShared::AddOrGetUnitInfo(int64_t unitId, EUnitType unitType, int32_t layer, std::string_view mechaId,
                                                Equipment equipList, const std::string& skinID) {
  if (unitId <= 0) {
    D::Error("unitId={0} is Null.", unitId);
    return nullptr;
  }
  const bool mecha = unitType == EUnitType::Mecha, car = unitType == EUnitType::Car;
  if (car && unitId > INT32_MAX) return NoSuchUnit(unitId);
  const int64_t id = car ? unitId * kCarIds : unitId;
  // A known record comes back as it was first made: the type, equipment and skin of this request
  // change nothing. The layer changes for everyone who holds the record.
  if (Unit known = UnitInfoTable::GetUnitInfo(id)) {
    known->layer = layer;
    return known;
  }

  const auto made = OriginOf(unitId, unitType, mechaId);
  if (!made) return nullptr;
  const auto [modelId, row] = *made;
  if (modelId < 1) return NoSuchUnit(unitId);

  // Takes id and not unitId, so that the record carries the number it is looked up by: car 5
  // becomes 5000.
  Unit unit = AddOrGetUnitInfo(id, modelId, row ? row->LangUnitName : TableText(), 1, 0, 0, 0);
  if (!unit) return nullptr;
  unit->sortPriority = unit->soldierUnit = 1;
  unit->marchScale = 1;
  if (row) TakeUnitRow(*unit, *row);
  if (car) unit->unitMarchLayoutWidth = unit->unitMarchLayoutHeight = 1;
  // Has to follow TakeUnitRow, which may have set a cannon's position and the row's WaveEffect.
  if (mecha) {
    unit->formationPosition = EFormationPosition::Mecha_First;
    unit->trailResIndex = -1;
  }
  // A list that is given but empty still marks the unit as a big model. Without a list, the flag
  // of the model's row stands.
  if (equipList) Equip(*unit, *equipList, skinID);
  if (row) TakeSkills(*unit, *row);
  unit->layer = layer;
  UnitInfoTable::AddUnitInfo(unit);
  return unit;
}

FightShared::Unit FightShared::AddOrGetUnitInfo(int64_t id, int32_t modelId, std::string_view name, float scale,
                                                float dynamicScaleRatio, float baseDis, float maxDis) {
  // Says nothing in the log, unlike the missing model below.
  if (id <= 0) return nullptr;
  const auto* model = TableModel_Base::Get(modelId, false);
  if (!model) {
    D::Error(" TableModel_Base id={0} 不存在", modelId);
    return nullptr;
  }
  auto unit = std::make_shared<UnitInfo>();
  unit->unitId = id;
  unit->name = name;
  unit->prefabName = unit->oriPrefabName = GetPrefabName(model);
  unit->iconScale = model->LodScale;
  unit->scale = model->ModelScale * scale;
  unit->AspectRatio = model->AspectRatio;
  unit->HeightOffset = model->HeightOffset;
  unit->BattleHeightOffset = model->BattleHeightOffset;
  unit->IsBigModel = model->IsBigModel;
  unit->moveSpeed = model->PursuitMoveSpeed;
  unit->volumeRadius = model->VolumeRadius;
  unit->positionRandom = model->PositionRandom;
  unit->dynamicScaleRatio = dynamicScaleRatio;
  unit->baseDistance = baseDis;
  unit->maxDistance = maxDis;
  return unit;
}

std::string FightShared::GetPrefabName(const TableModel_Base* modelBaseCfg) {
  return modelBaseCfg ? std::string(modelBaseCfg->ECSUnitModel) : std::string();
}

// A record that someone still holds lives on, but the next request for its id makes a new one.
void FightShared::Clear() { UnitInfoTable::Clear(); }
// Nothing refers to this object; constructing it at the start of the program is what signs Clear
// up for a restart.
static const VlkGame::AtRestart renew(&FightShared::Clear);

std::string FightShared::Get(std::string_view tableName, int32_t id) {
  // A table's name can't be bound as a parameter, so it is quoted into the text. The id is a
  // number and needs no quoting.
  auto rows = ZSqlite::SQLiteHelper::Instance()->ExecuteQuery(
      Format("SELECT json_str FROM {0} where id={1}", ZSqlite::QuoteName(tableName), id));
  if (!rows || rows->Rows.empty()) return {};
  // A cell that holds something other than text, such as NULL, also gives an empty string.
  const auto* text = std::get_if<std::string>(&(*rows)[0][0]);
  return text ? *text : std::string();
}

void FightShared::ToDebugError(std::span<const UnitInfoEx> unitInfos, const MapObjBase* mapObj) {
  if (unitInfos.empty()) D::Error("  {0} unitinfos is Null.", mapObj->id);
}

}  // namespace SlgGame
