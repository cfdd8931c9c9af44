/*
 * Carries out the commands that colour armies and buildings, move a building, take the old hero
 * out of a garrison, and manage widget anchors and lone entities. Changes to armies, units and
 * anchors are written straight into the components of what the command runs on. Creation goes by
 * id to ArmyManager or GameEntityManager, as does the removal of buildings, anchors and lone
 * entities.
 */
#include "army/commands/LookCommands.h"

#include "army/commands/CommandSteps.h"
#include "army/components/C3DUI.h"
#include "army/data/BattleData.h"
#include "army/managers/GameEntityManager.h"
#include "ecs/rendering/CMeshRenderer.h"
#include "ecs/rendering/MaterialEffect.h"
#include "ecs/rendering/SEffectParticles.h"

namespace ECS::Zarn {
namespace {

// An entity without CColor is passed over, so callers can hand in units without checking them
// first.
void Tint(Entity entity, const host::Color& color) {
  if (CColor* tint = MainEntities().FindWritable<CColor>(entity)) tint->Value = color;
}

}  // namespace

void CmdArmyColor::OnExecute(Entity army, Units units) {
  Tint(army, color);
  for (Entity unit : units) {
    Tint(unit, color);
    // Among a unit's children just those with CEffectParticles take the colour; a shadow, say,
    // keeps its own.
    for (Entity effect : BattleHelper::GetChildrenWithComponent<CEffectParticles>(unit))
      EntityHelper::SetEntityColor(effect, color);
  }
}

void CmdArmyCampColor::OnExecute(Entity army, Units) {
  if (CArmy* a = MainEntities().FindWritable<CArmy>(army)) {
    a->CampColor = CampColor;
    Tint(a->Icon, CampColor);
  }
}

void CmdArmyRimColor::OnExecute(Entity, Units units) {
  EntityManager& entities = MainEntities();
  const BlobBattleData& data = BattleData::Value();
  for (Entity unit : units) {
    if (IsShowRimColor) {
      // A rim that is already there is left alone, so sending the command again doesn't restart
      // its elapsed time.
      WorldSystem::Inst()->AddComponentDataIfNotExist(
          unit, CMaterialEffect::Create(data.RimColorDuration, data.RimColorEffectType, data.RimColor, data.RimColorCurve, true));
    } else if (entities.RemoveComponent<CMaterialEffect>(unit) && entities.HasComponent<CMeshRenderer>(unit)) {
      // The renderer is changed as a copy, so the cleared MatEffectId reaches the unit only when
      // the copy is set back.
      CMeshRenderer renderer = entities.GetSharedComponentData<CMeshRenderer>(unit);
      renderer.MatEffectId = 0;
      renderer.UpdateMaterials();
      entities.SetSharedComponentData(unit, renderer);
    }
  }
}

void CmdCityBuildingColor::OnExecute(Entity, Units units) {
  for (Entity unit : units) Tint(unit, color);
}

void CmdBuildCreate::OnExecute(Entity, Units) {
  // An ArmyId of 0 is replaced by the garrison id derived from the building's: building 7 gets (1
  // << 62) + 7. Other values, negative ones included, go on unchanged.
  ArmyManager::Inst().CreateBuild(*this, ArmyId != 0 ? ArmyId : ArmyHelper::GetCityArmyId(ObjectID));
}

void CmdBuildDestroy::OnExecute(Entity, Units) { ArmyManager::Inst().DestroyBuild(ObjectID); }

void CmdBuildUpdate::OnExecute(Entity building, Units) {
  EntityHelper::SetEntityPosition(building, Position);
  // The army gets the building's exact Position, with no height added.
  if (ArmyId != -1) EntityHelper::SetEntityPosition(Registered(ArmyId), Position);
}

void CmdCityChangeGarrison::OnExecute(Entity building, Units units) {
  EntityManager& entities = MainEntities();
  auto hero = std::ranges::find(units, int64_t(LastHeroId), [&](Entity unit) { return entities.Read<CArmyUnit>(unit).UnitId; });
  if (!entities.HasComponent<CBuild>(building) || hero == units.end()) return;
  // The appearance is played while the hero still exists, so this must come before DestroyEntity.
  PlayAppearance(*hero, false);
  entities.DestroyEntity(*hero);
}

// Overwrites the whole band without merging: a field the sender left alone puts its default into
// the widget.
void WidgetLodBand::ApplyTo(C3DUI& widget) const {
  widget.ScaleAndOffset = ScaleAndOffset;
  widget.MinDistance = MinDistance;
  widget.MaxDistance = MaxDistance;
  widget.MinLHOffsetY = MinLHOffsetY;
  widget.MaxLHOffsetY = MaxLHOffsetY;
  widget.MinLodSize = MinLodSize;
  widget.MaxLodSize = MaxLodSize;
  widget.OffsetX = OffsetX;
  widget.OffsetZ = OffsetZ;
}

void Cmd3DUICreate::OnExecute(Entity, Units) { ArmyManager::Inst().Create3DUI(*this); }
void Cmd3DUIDestroy::OnExecute(Entity, Units) { ArmyManager::Inst().Destroy3DUI(ObjectID, 0, Trans); }

void Cmd3DUIUpdate::OnExecute(Entity anchor, Units) {
  // An update can change the band or switch it on, but can't switch it off, since false skips the
  // write.
  if (ScaleAndOffset) ApplyTo(MainEntities().Write<C3DUI>(anchor));
}

void CmdGameEntityCreate::Execute() { GameEntityManager::Inst().Create(*this); }
void CmdGameEntityDestroy::Execute() { GameEntityManager::Inst().Release(Id); }
void CmdGameEntitySetCount::Execute() { GameEntityManager::Inst().SetCountRatio(Id, CountRatio); }

}  // namespace ECS::Zarn
