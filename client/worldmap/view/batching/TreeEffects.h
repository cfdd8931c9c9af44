#pragma once
// A batch can't move one of its instances, so a tree that falls, burns or is blown away leaves its batch for good. An entity with
// one of these records and an SCDRenderMesh stands in for it, which SSimpleRender draws until the effect is over.
#include <algorithm>

#include "host/entities/System.h"
#include "worldmap/view/batching/BatchingComponents.h"

namespace Velkin::BigSceneFx {

struct CRenderFalling {
  float StartFallingTime = 0;
  host::Mat4 LocalToWorld{1};
  host::Bounds WorldBounds;

  static CRenderFalling Create(float startFallTime, const host::Mat4& localToWorld, const host::Bounds& bounds) {
    return {startFallTime, localToWorld, bounds};
  }
};

// What spreads from the centre of an area to a little beyond its edge.
template <class Effect>
struct SpreadingEffect {
  static constexpr float RADIUS_EXPAND = 1.5f, BURN_EDGE = 0.02f, MIN_RADIS = 0.5f;

  float StartTime = 0;
  host::Mat4 LocalToWorld{1};
  Vec3 CenterPos{0};
  float Radius = 0, TotalTime = 0;

  static Effect Create(float startTime, const host::Mat4& localToWorld, const Vec3& cPos, float radius) {
    return {{startTime, localToWorld, cPos, GetExpandedRaidus(radius), GetTotalTime(GetExpandedRaidus(radius))}};
  }
  static float GetTotalTime(float radius) { return radius / Effect::SPREAD_SPEED; }
  static float GetAcceptRaidus(float curRadius) { return std::max(curRadius, MIN_RADIS); }
  static float GetExpandedRaidus(float acceptRaidus) { return acceptRaidus + RADIUS_EXPAND; }
};

struct CRenderBurning : SpreadingEffect<CRenderBurning> {
  static constexpr float SPREAD_SPEED = 0.5f;
  static float GetCurrentPercent(float pastTime, float totalTime) {
    return std::sqrt(std::clamp(pastTime / totalTime, 0.0f, 1.0f));
  }
};

struct CRenderBlowing : SpreadingEffect<CRenderBlowing> {
  static constexpr float SPREAD_SPEED = 1.5f;
  static float GetCurrentPercent(float pastTime, float totalTime) { return std::clamp(pastTime / totalTime, 0.0f, 1.0f); }
};

// Turns the requests of one kind that wait on active groups into such entities.
template <class Request>
class STreeEffectConversion : public host::entities::System {
 protected:
  void OnCreate() override;
  void OnUpdate() override;

 private:
  host::entities::Query _requests;
};

class SFalling : public STreeEffectConversion<CBufferBatchingInstFalling> {};
class SBurning : public STreeEffectConversion<CBufferBatchingInstBurning> {};
class SBlowing : public STreeEffectConversion<CBufferBatchingInstBlowing> {};

}  // namespace Velkin::BigSceneFx
