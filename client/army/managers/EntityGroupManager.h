#pragma once
// Models that stand alone, in groups that are coloured, shown, animated and destroyed as one. Main thread only.
#include <map>
#include <vector>

#include "ecs/animation/CAnimationState.h"
#include "ecs/world/ReferencePool.h"
#include "host/entities/Query.h"
#include "util/Singletion.h"

namespace host {
class Transform;
}

namespace ECS::Zarn {

class EntityGroup : public IReference {
 public:
  int64_t Id() const { return id_; }
  void Init(int64_t id) { id_ = id; }
  // Destroys its entities.
  void Clear() override;

  Entity CreateEntity(const Archetype* archetype);
  void DestroyEntity(Entity entity);
  int32_t EntityCount() const { return int32_t(mEntities.size()); }

  void SetColor(const host::Color& color);
  void SetVisible(bool visible);
  bool PlayAnimation(const FixedString32& clipName, bool forceReplay, ELoopType loopType, const FixedString32& nextClipName);

 private:
  int64_t id_ = 0;
  std::vector<Entity> mEntities;
};

class EntityGroupManager : public Singletion<EntityGroupManager> {
 public:
  static EntityGroupManager& Inst();

  void Init();
  void Destroy();

  // One that casts no shadow gets a blob below it.
  Entity CreateEntity(int64_t groupId, const std::string& resName, const Vec3& pos, const Quat& rot, float scale,
                      const host::Color& color, int32_t layer, bool enableShadowCast);
  Entity CreateEntity(int64_t groupId, const std::string& resName, host::Transform* transform, const host::Color& color,
                      int32_t layer, bool enableShadowCast);
  // A group lasts until its last entity is destroyed here.
  EntityGroup* FindGroup(int64_t groupId) const;
  void ReleaseGroup(EntityGroup* group);
  void DestroyGroup(int64_t groupId) { ReleaseGroup(FindGroup(groupId)); }
  void DestroyEntity(int64_t groupId, Entity entity);
  Entity Raycast(const Vec3& origin, const Vec3& direction) const;

 private:
  std::map<int64_t, EntityGroup*> mGroups;
  const Archetype* mEntityArchetype = nullptr;
  Query mRaycastQuery;
};

}  // namespace ECS::Zarn
