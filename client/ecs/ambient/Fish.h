#pragma once
#include "ecs/Ecs.h"
#include "host/entities/Xorshift.h"

namespace ECS {

class FishSchoolData;

// Pairs are (least, most): each fish draws its own value.
struct CFishSchool {
  static CFishSchool Create(const FishSchoolData& data);

  Vec3 InitialSize{0};
  Vec2 SeparationWeight{0}, AlignmentWeight{0}, FollowWeight{0}, MoveSpeed{0};
  Vec3 SchoolPos{0}, SchoolForward{0};  // the mean of its children
};

// Asks the school to have this share of each kind of fish.
struct CCreateSchoolInstance {
  static CCreateSchoolInstance Create(float countRatio) { return {countRatio}; }

  float CountRatio = 0;
};

struct CFish {
  using WritesTo = LocalToWorld;
  static CFish Create(Entity prefabEntity, const CFishSchool& school, Xorshift& random) {
    auto draw = [&](const Vec2& range) { return random.NextFloat(range.x, range.y); };
    return {prefabEntity, draw(school.SeparationWeight), draw(school.AlignmentWeight), draw(school.FollowWeight),
            draw(school.MoveSpeed)};
  }
  void EntityFields(EntityVisitor visit) { visit(PrefabEntity); }

  Entity PrefabEntity;  // its kind
  float SeparationWeight = 0, AlignmentWeight = 0, FollowWeight = 0, MoveSpeed = 0;
};

struct FishFollowTarget {
  static constexpr int kInlineCapacity = 4;
  static FishFollowTarget Create(Entity e) { return {e}; }
  void EntityFields(EntityVisitor visit) { visit(Value); }

  Entity Value;
};

struct FishPrefabElement {
  static constexpr int kInlineCapacity = 4;
  static FishPrefabElement Create(Entity prefab, int32_t count) { return {prefab, count}; }
  void EntityFields(EntityVisitor visit) { visit(Prefab); }

  Entity Prefab;
  int32_t Count = 0;
};

}  // namespace ECS
