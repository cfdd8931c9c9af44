#pragma once
// A bullet flies by one of the timed moves. Once that is gone it has arrived: it explodes, hits, and bounces on or ends.
#include "army/components/CBattleUnit.h"
#include "battle/skills/BlobSkill.h"
#include "host/entities/Xorshift.h"

namespace ECS::Zarn {

struct CBullet {
  void EntityFields(EntityVisitor visit) {
    visit(Target);
    SrcBattleUnit.EntityFields(visit);
  }

  Entity Target;  // whom it hits, also after a bounce; none: nobody
  BlobResDesc ExplodeEffect;
  float ExplodeEffectScale = 0;
  BlobHitEffect HitEffect;
  BlobSelectTarget ExplodeSelectTarget;
  BlobSEBullet SEBulletData;
  CBattleUnit SrcBattleUnit;
  int32_t BounceTime = 0;      // bounces to units that are left
  int32_t ArmyBounceTime = 0;  // bounces to armies that are done
  bool BouncesToArmies = false;
  int32_t Layer = 0;
};

struct BulletFlight {
  // At `speed`; it takes no time without a speed.
  static BulletFlight Between(const Vec3& srcPos, const Vec3& dstPos, float speed);

  Vec3 srcPos{0}, dstPos{0}, dir{0};
  float dist = 0, duration = 0;
  Entity dstEntity;           // whose bone the end point follows
  bool dontcareBind = false;  // but not on a straight line
  float speedScale = 1;       // of gravity
  bool useBigModelInfo = false;
};

// All record, and draw from a copy of the generator.
class BulletHelper {
 public:
  static constexpr float kLeastBounceTime = 0.2f;

  static void PlayFly(CommandBuffer& ecb, int jobIndex, Xorshift Rand, Entity entity, const BlobSEBullet& data,
                      const BulletFlight& flight);
  static void PlayBounce(CommandBuffer& ecb, int jobIndex, Xorshift Rand, Entity entity, const BlobSEBullet& data,
                         const Vec3& srcPos, const Vec3& dstPos, Entity dstEntity, float speedScale);

  static void CreateBulletTrackLine(CommandBuffer& ecb, int jobIndex, Entity entity, const BlobSEBullet& data,
                                    const BulletFlight& flight);
  static void CreateBulletTrackBezierCurve(CommandBuffer& ecb, int jobIndex, Xorshift Rand, Entity entity, const BlobSEBullet& data,
                                           const BulletFlight& flight);
  static void CreateBulletTrackParabola(CommandBuffer& ecb, int jobIndex, Entity entity, const BlobSEBullet& data,
                                        const BulletFlight& flight);
  static void CreateBulletTrackAnimationCurve(CommandBuffer& ecb, int jobIndex, Xorshift Rand, Entity entity,
                                              const BlobSEBullet& data, const BulletFlight& flight);
};

}  // namespace ECS::Zarn
