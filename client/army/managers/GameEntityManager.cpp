/*
 * Creates single models and effects under an id and lets them be moved, picked and given a count
 * ratio. The map of ids and the clean-up come from EntityContainer, whose Init sets mEntityManager
 * before it calls OnInit. Both kinds carry CGameEntity with their id, which is how a ray's hit is
 * turned back into an id.
 */
#include "army/managers/GameEntityManager.h"

#include "army/commands/LookCommands.h"
#include "army/data/BattleConst.h"
#include "army/queries/ArmyEntities.h"
#include "army/queries/RaycastJobs.h"
#include "ecs/ambient/Fish.h"

namespace ECS::Zarn {

GameEntityManager& GameEntityManager::Inst() { return Singletion::Inst(); }

void GameEntityManager::OnInit() {
  mArchetype = mEntityManager->CreateArchetype<CGameEntity, AssetRequest, AssetReference, Translation, Rotation, Scale,
                                               LocalToWorld, CVisible, ChildEntity>();
  // CBounds isn't part of the archetype above, so a new model can't be hit until it has been given
  // bounds.
  mRaycastQuery = mEntityManager->CreateEntityQuery(QueryDesc().All<CGameEntity, Translation, Scale, CBounds>());
}

Entity GameEntityManager::Create(const CmdGameEntityCreate& cmd) {
  EntityManager& entities = MainEntities();
  Entity entity;
  if (cmd.IsEffect) {
    entity = EntityHelper::PlayEffect({.ResName = {cmd.ResType, cmd.ResName},
                                       .Layer = BattleLayer::Unit,
                                       .LocalPosition = cmd.Position,
                                       .LocalRotation = cmd.Rotation,
                                       .LocalScale = cmd.Scale});
  } else {
    entity = entities.CreateEntity(mArchetype);
    Place(entity, cmd.Position, cmd.Rotation);
    entities.SetComponentData(entity, Scale{cmd.Scale});
    entities.AppendToBuffer(entity, AssetRequest::Create(cmd.ResType, cmd.ResName, true, BattleLayer::Unit, false));
    entities.SetComponentData(entity, CVisible{true});
  }
  // An effect's entity comes from PlayEffect and not from mArchetype, so the component is added
  // here for both branches instead of only being set.
  entities.AddComponentData(entity, CGameEntity::Create(cmd.Id));
  Add(cmd.Id, entity);
  return entity;
}

bool GameEntityManager::SetCountRatio(int64_t id, float ratio) {
  if (!EntityHelper::IsLive(Find(id))) return false;
  MainEntities().AddComponentData(Find(id), CCreateSchoolInstance::Create(ratio));
  return true;
}

bool GameEntityManager::SetPosition(int64_t id, const Vec3& position) {
  return EntityHelper::SetEntityPosition(Find(id), position);
}

int64_t GameEntityManager::Raycast(const Vec3& origin, const Vec3& direction) const {
  Entity hit = RunRaycast(JobRaycastEntity{origin, direction}, mRaycastQuery).HitEntity;
  // 0 stands for no hit, so an entity created with id 0 couldn't be told from a miss.
  return hit ? MainEntities().Read<CGameEntity>(hit).Id : 0;
}

}  // namespace ECS::Zarn
