/*
 * Sets a small stage for skill tests in an ECS world: it makes armies, units and clips, plays a
 * skill given as a few JSON fields, and finds what came of it. Army and Unit both build on Caster,
 * so either can play a skill. Play puts the skill on its caster, Fire also runs the first frames,
 * and AskingFor, With and Only then pick out the entities to look at. The battle data and settings
 * are static, so the destructor puts them back.
 */
#pragma once
// For tests of skills: two armies on the ground that aim at each other, ours at the origin and theirs 10 along +z. Nothing is
// loaded and nothing sounds, so what an entity has asked for can be read off it.
#include "army/components/CArmy.h"
#include "army/components/CBattleUnit.h"
#include "army/data/BattleData.h"
#include "army/managers/ArmyManager.h"
#include "battle/skills/SkillData.h"
#include "battle/skills/SkillHelper.h"
#include "ecs/EcsTest.h"
#include "ecs/animation/Requests.h"
#include "ecs/world/BattleSettings.h"
#include "host/assets/JsonFields.h"

namespace ECS::Zarn {

class BattleTest : public EcsTest {
 protected:
  static constexpr float kGround = 105;
  static auto OnGround(float x, float z) { return At(x, kGround, z); }

  BattleTest() {
    ArmyManager::Inst().Init();
    BattleData::Ref = battle;
    for (const char* name : {"SAssetManage", "SSound", "BattleSystem"}) Named(name).Enabled(false);
    // Done here and not in Army, since ours is made before theirs exists.
    entities.Write<CArmy>(ours).TargetArmy = theirs;
    entities.Write<CArmy>(theirs).TargetArmy = ours;
  }
  ~BattleTest() override {
    BattleData::Ref = nullptr;
    BattleSettings::PlayEffectProb = 100;
    BattleSettings::DisableHeroSkillEffect = BattleSettings::DisableSoldierSkillEffect = false;
    BattleSettings::SimpleMode(false);
    BattleSettings::ViewLod(2);
    BattleSettings::IsPlayingRTS(false);
  }

  Entity Caster(float x, float z, Entity army) {
    Entity entity = Body({x, kGround, z}, CCullingState{1}, CColor{});
    // Without an army the entity counts as its own, which is how Army makes one.
    entities.AddComponentData(entity, CBattleUnit::Create(army ? army : entity, 1, 1, 1, true, 0, EArmy::Army));
    entities.ChangeComponents(entity, host::entities::Types<AssetRequest, SkillEntity, CBattleUnitTarget>(), {});
    return entity;
  }
  Entity Army(float x, float z) {
    Entity army = Caster(x, z, {});
    entities.AddComponentData(army, CArmy{.Scale = 1, .ArmyEffectScale = 1, .BulletSpeedScale = 1});
    return army;
  }
  Entity Unit(Entity army, float x, float z) {
    Entity unit = Caster(x, z, army);
    // x and z are places in the world, so the army's place is taken off: a unit of theirs put at
    // (1, 12) gets the slot (1, 0, 2), as that army stands at (0, 10).
    Vec3 slot = Position(unit) - Position(army);
    entities.AddComponentData(
        unit,
        CArmyUnit{
            .Army = army, .Unit = unit, .StandOffset = slot, .MoveOffset = slot, .FightOffset = slot, .EnableHittedMotion = true});
    EntityHelper::AddChildEntity(army, unit);
    return unit;
  }
  Entity Aiming(Entity unit, Entity target) {
    entities.Write<CBattleUnit>(unit).TargetUnit = target;
    return unit;
  }
  // Each of its clips lasts a second.
  Entity Animated(Entity unit) {
    auto clips = std::make_shared<BlobSkeletonAnimation>();
    // A clip's place in this list is the AnimationIndex that ClipOf looks up: idle is 0, run 1,
    // attack 2 and die 3.
    for (const char* name : {"idle", "run", "attack", "die"}) clips->Clips.push_back({name, 0, 8, 8});
    entities.AddComponentData(unit, CAnimationState{.AimationClips = clips});
    return unit;
  }
  std::string ClipOf(Entity unit) const {
    const CAnimationState& state = entities.Read<CAnimationState>(unit);
    return state.AnimationIndex < 0 ? "" : state.AimationClips->Clips[state.AnimationIndex].Name.ToString();
  }

  // Of these fields; it lasts ten seconds unless they say otherwise.
  SkillData* Skill(const std::string& fields) {
    auto* data = Make<SkillData>();
    // Set before the fields are read, so that a time among them wins. Init comes after both and
    // sees the final values.
    data->TotalTime = 10;
    host::Json json = host::Json::parse("{" + fields + "}");
    host::JsonFields(json, "skill", nullptr).Read(*data);
    data->Init();
    return data;
  }
  void Play(Entity caster, const std::string& fields, const PlaySkillParams& params = {.interruptCurSkill = true}) {
    SkillHelper::PlaySkill(caster, {"skill.asset"}, params);
    // Cleared between the two calls, so that what the caster asks for afterwards comes from the
    // skill's own events and not from the call to play it.
    entities.GetBuffer<AssetRequest>(caster).Clear();
    Skill(fields)->Convert(entities, caster, {});
  }
  // Until what its first events do is there, and hasn't moved yet.
  void Fire(Entity caster, const std::string& fields, const PlaySkillParams& params = {.interruptCurSkill = true}) {
    Play(caster, fields, params);
    Settle(2);
  }
  void Settle(int frames = 1) {
    Run(frames);
    Named("BeginSimulationCommands").Update();
  }

  System& Named(const char* name) { return world->GetOrCreateSystem(name); }
  template <class... T>
  std::vector<Entity> With() {
    return entities.CreateEntityQuery(QueryDesc().All<T...>()).ToEntityArray();
  }
  template <class... T>
  Entity Only() {
    return entities.CreateEntityQuery(QueryDesc().All<T...>()).GetSingletonEntity();
  }
  // An entity is listed once for each request that matches, so two requests for the same name on
  // one caster give it twice.
  std::vector<Entity> AskingFor(std::string_view name) {
    std::vector<Entity> asking;
    for (Entity entity : With<AssetRequest>())
      for (const AssetRequest& request : entities.FindBuffer<AssetRequest>(entity))
        if (request.ResName.View() == name) asking.push_back(entity);
    return asking;
  }
  template <class T>
  bool Has(Entity entity) const {
    return entities.HasComponent<T>(entity);
  }

  // A field of an event: it marks those struck, and moves nobody.
  static inline const std::string kHit = R"("HitEffect": {"Motion": {"MotionType": "HitBack", "HitBack": {"Duration": 9}}})";

  // These are made in this order before the constructor's body runs, which is why that body can
  // already hand on the battle and point the armies at each other.
  std::shared_ptr<BlobBattleData> battle = std::make_shared<BlobBattleData>();
  Entity ours = Army(0, 0), theirs = Army(0, 10);
};

}  // namespace ECS::Zarn
