/*
 * Sets up battle data and the map view for tests that drive CommandCenter directly. Do gets a
 * command from the center, fills it, posts it and calls Update, so its effects can be checked on
 * the next line. Army goes that way and then writes bounds and matrix itself, while Unit bypasses
 * the commands and builds its entity straight from the unit archetype. BattleData outlives a test,
 * so the destructor takes the data out again.
 */
#pragma once
// For tests of commands and managers: armies whose units are put in by hand, and commands that run at once, with no
// frame between them.
#include "army/commands/CommandCenter.h"
#include "army/commands/CommandSteps.h"
#include "army/commands/FightCommands.h"
#include "army/commands/LifeCommands.h"
#include "army/commands/LookCommands.h"
#include "army/commands/MarchCommands.h"
#include "army/commands/MoveCommands.h"
#include "army/data/BattleData.h"
#include "ecs/EcsTest.h"
#include "facade/MapObjects.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/view/camera/MapLodProfiles.h"

namespace ECS::Zarn {

using testing::ElementsAre, testing::HasSubstr, testing::IsEmpty, testing::UnorderedElementsAre;

class CommandTest : public EcsTest {
 protected:
  using enum EFormationPosition;
  static constexpr host::Color kRed{1, 0, 0, 1};
  const Quat kEast = host::FromEuler({0, 90, 0});

  CommandTest() {
    data->MaxArmyCommandBlockFrameCount = 1;
    data->ArmyMoveEffect = {EAssetType::Effect, "dust.prefab"};
    data->HeroReliveEffect = {EAssetType::Effect, "halo.prefab"};
    data->FightingSoundResId = 9;
    // Members are initialised before this body runs, so data is there although it is declared
    // below.
    BattleData::SetData(data);
    Velkin::BigSceneFx::MapLodProfiles::Default = Make<Velkin::BigSceneFx::MapLodProfiles>();
    SlgGame::MapModMain::Inst().ViewDist = 0;
  }
  ~CommandTest() override {
    BattleData::SetData(nullptr);
    SlgGame::Facade::ECS::DestroyEntity = nullptr;
  }

  template <class Cmd>
  using Fill = std::function<void(Cmd&)>;
  template <class Cmd>
  static void Post(int64_t id, Fill<Cmd> fill = {}) {
    Cmd* cmd = CommandCenter::GetCommand<Cmd>(id);
    // Runs before Post, so the command is complete when the center gets it.
    if (fill) fill(*cmd);
    CommandCenter::Inst().Post(cmd);
  }
  template <class Cmd>
  static void Do(int64_t id, Fill<Cmd> fill = {}) {
    Post(id, fill);
    CommandCenter::Inst().Update();
  }

  static std::shared_ptr<UnitInfo> Kind(int64_t unitId) { return std::make_shared<UnitInfo>(UnitInfo{.unitId = unitId}); }
  // Its centre lies 1 behind its origin.
  Entity Army(int64_t id, const Vec3& origin = Vec3(0), Fill<CmdArmyCreate> more = {}) {
    Do<CmdArmyCreate>(id, [&](auto& cmd) {
      cmd.mArmyType = EArmy::Army;
      cmd.position = origin;
      // Comes last, so it can replace the type and position set above. The matrix below still
      // follows origin, not a changed cmd.position.
      if (more) more(cmd);
    });
    Entity army = Registered(id);
    // Takes the request for units away, so that the army has just those that a test adds with
    // Unit.
    Built(army);
    CArmy& a = entities.Write<CArmy>(army);
    // The same for standing, moving and fighting, so a change of state doesn't shift the centre.
    a.StandBounding = a.MoveBounding = a.FightBounding = {{0, 0, -1}, 1};
    // Written by hand, since Do runs the command center and no frame that would work the matrix
    // out.
    entities.SetComponentData(army, LocalToWorld{glm::translate(Mat4(1), origin)});
    return army;
  }
  Entity Building(int64_t id, const Vec3& at = Vec3(0)) {
    Do<CmdBuildCreate>(id, [&](auto& cmd) { cmd.Position = at; });
    return Registered(id);
  }
  // Its slot is 1 to the right of the origin, and its id is the number of its position.
  template <class... More>
  Entity Unit(Entity army, EFormationPosition position = Near1, More... more) {
    Entity unit = entities.CreateEntity(armies.UnitArchetype());
    Vec3 slot{1, 0, 0};
    // Two units at the same position also share their UnitId, so pass different positions where
    // the id matters.
    entities.SetComponentData(unit, CArmyUnit{.Army = army,
                                              .Unit = unit,
                                              .UnitId = int64_t(position),
                                              .FormationPosition = position,
                                              .StandOffset = slot,
                                              .MoveOffset = slot,
                                              .FightOffset = slot});
    entities.SetComponentData(unit, CBattleUnit::Create(army, 1, 1, 1, true, 0, EArmy::Other));
    entities.SetComponentData(unit, Rotation{kNoRotation});
    (entities.AddComponentData(unit, more), ...);
    // Without this link the unit would name its army, but the army wouldn't have it as a child.
    EntityHelper::AddChildEntity(army, unit);
    return unit;
  }
  // Whether it had asked for units.
  bool Built(Entity army) { return entities.RemoveComponent<CCreateArmyUnits>(army); }

  template <class T>
  bool Has(Entity entity) const {
    return entities.HasComponent<T>(entity);
  }
  const CArmy& ArmyOf(Entity army) const { return entities.Read<CArmy>(army); }
  template <class T, class Field>
  std::vector<Field> Column(Entity entity, Field T::* field) const {
    std::vector<Field> column;
    for (const T& element : entities.FindBuffer<T>(entity)) column.push_back(element.*field);
    return column;
  }
  // The asset that it asked for last.
  std::string Asked(Entity entity) const {
    auto requests = entities.FindBuffer<AssetRequest>(entity);
    return requests.IsEmpty() ? "" : requests[requests.Length() - 1].ResName.ToString();
  }
  template <class T>
  std::vector<Entity> AllWith() {
    return entities.CreateEntityQuery(QueryDesc().All<T>()).ToEntityArray();
  }

  BattleData* data = Make<BattleData>();
  ArmyManager& armies = ArmyManager::Inst();
  CommandCenter& center = CommandCenter::Inst();
};

}  // namespace ECS::Zarn
