#pragma once
#include "ecs/assets/Curves.h"
#include "host/objects/DataAsset.h"
#include "worldmap/scene/Const.h"

namespace Velkin::BigSceneFx {

enum class EMatEffect : int32_t { None, ReplaceColor, RimLight, Num };

// A flash of colour along the outline of a model.
struct RimColorData {
  EMatEffect EffectType = EMatEffect::RimLight;
  host::Color Color;
  float Duration = 2;
  ECS::Float4CurveData ParamCurve;

  void Fields(host::FieldList& f);
};

// The same as it is drawn up, before its curves are sampled.
struct RimColorEditorData {
  EMatEffect EffectType = EMatEffect::RimLight;
  host::Color Color;
  host::AnimationCurve Param0Curve, Param1Curve, Param2Curve, Param3Curve;
  float FPS = 20, MaxDuration = 2;

  void Fields(host::FieldList& f);
};

// Sizes and places of what shows over the objects of the map.
class UIParamProfiles : public host::DataAsset {
  DESCRIBE(UIParamProfiles, host::DataAsset)

 public:
  static Ref<UIParamProfiles> Default;

  Vec3 UINPCExplorerPageTalkOffset{0}, UINPCExplorerPageCriticalOffset{0}, UINPCExplorerPageExpressionOffset{0};
  Vec3 FishingCameraOffset{0}, FishingCameraRotation{0};
  Vec3 FishingRodOffset{0}, FishingRodRotation{0}, FishingRodScale{1};
  Vec3 FishingWaterWaveOffset{0}, FishingSplashOffset{0}, FishingWaitingModelOffset{0}, FishingStartModelOffset{0},
      FishingBraveModelOffset{0}, FishingWaterWaveSplashScale{1};
  Vec2 FishingStartBraveScale{1};
  float ExploreCameraHeightOffsetCity = 10, ExploreCameraHeightOffsetVillage = 7, ExploreCameraHeightOffsetLighthouse = 10,
        ExploreCameraHeightOffsetItemFog = 40;
  struct RimColorData RimColorData;

  void Fields(host::FieldList& f) override;
};

}  // namespace Velkin::BigSceneFx
