/*
 * Declares sets of tunable values as data assets: one for the camera's zoom, and two for the
 * flight of collected things, which share their fields through a common base. The initializers
 * hold until a field list, passed to Fields, puts other values in. Users read the members directly
 * from the Default of the class they need, so a change to that object is seen by everybody who
 * reads it afterwards.
 */
#pragma once
// Values that designers set, loaded by name when the game starts and kept in Default.
#include "host/base/AnimationCurve.h"
#include "host/base/Math.h"
#include "host/objects/DataAsset.h"

namespace SlgGame {

// Distances, speeds and times of the camera, and what they show and hide.
class ZoomProfiles : public host::DataAsset {
  DESCRIBE_AS("ZoomProfiles", ZoomProfiles, host::DataAsset)

 public:
  using Vec3 = host::Vec3;
  static Ref<ZoomProfiles> Default;

  // The distances must follow one another; `error` says which don't.
  bool CheckValid(std::string& error) const;
  // Must name each value member declared below; the strings and the members are matched by hand,
  // in Profiles.cpp.
  void Fields(host::FieldList& f) override;

  float InHomeZoomSpeedParam = 0.1f, MobileZoomParam = 0.005f;
  // These three are tied by CheckValid: the minimum has to stay below the default after entering,
  // and the distance after leaving above Expand_Start_Camera_Dist.
  float DefaultDistAfterEnterHome = 1, MinmumDistAfterEnterHome = 0.5f, DefaultDistAfterExitHome = 8.1f;
  float DefaultDistSelectArmy = 28, DefaultDistAfterFocusHero = 8, AmbientSwitchDuration = 0.6f;
  float MoveCityDist = 15, SelectMarchDist = 25, SelectScoutDist = 30, SelectHeroDist = 25, AllianceBuildingDist = 18;
  float TouchRotateCondition_MinmumAngle_InHome = 30, TouchRotateCondition_MinmumAngle_OutHome = 30;
  Vec3 FaceToNPCCamAniStartPosOffset{0, 1, 5};
  float FaceToNPCCamAniDuraction = 0.5f, FaceToNPCCamAniStartAngle = 30, FaceToNPCCamAniEndAngle = 30;
  float DialogToNPCCamAniStartAngle = 90;
  Vec3 DialogToNPCCamAniStartPosOffset{0, 0, 12};
  float DialogToNPCCamAniEndAngle = 0;
  Vec3 DialogToNPCCamAniEndPosOffset{0, 0, 5};
  float DialogToNPCCamAniDuraction = 0.5f, DialogToNPCModelScale = 1;
  float BuildingNameHideDis = 60, MonsterNameHideDis = 60, MonsterNameHideLevel = 60, BuildingLevelHideDis = 60;
  float NPC_Hide_Camera_Height = 20;
  // Start is the larger number and Full the smaller, with the hall's transition strictly between
  // them. With 5 and 1, a transition at 3 passes, while one at 5 or at 1 is refused by CheckValid.
  float Expand_Start_Camera_Dist = 5, Expand_Full_Camera_Dist = 1, Hall_StartTransitionDist = 3, OuterHall_StartScale = 1;
  bool Fade_ScaleWall = true;
  // The value called Max is the smaller one by default, 0.4 against 1, so the pair can't be given
  // to std::clamp as low and high bounds. The same holds for the two height scales, 1 and 0.
  float Fade_WallMinScale = 1, Fade_WallMaxScale = 0.4f, WallEndScaleViewDist = 5.5f;
  bool Fade_ScaleWallHeight = true;
  float Fade_WallMinHeightScale = 1, Fade_WallMaxHeightScale = 0, Fade_HideAreaParam = 1, Fade_HideAreaOffset = -0.02f;
  float Fade_OuterPosDist = 1.4f, ViewPosMaxOffset = 1;
  float MinmumMoveDuration = 0.3f, MaxmumMoveDuration = 1.2f, NormalMoveSpeed = 200;
  float MinmumZoomDuration = 0.3f, MaxmumZoomDuration = 1, NormalZoomingSpeed = 22, FirstZommingSpeed = 20;
  float GrassStartScale = 1, GrassEndScale = 0.1f, GrassScaleEndViewDist = 2;
  float ArmyStartScale = 1, ArmyEndScale = 0.1f, ArmyScaleEndViewDist = 2;
  // The first two have opposite signs by default, so they can't both be taken as plain lengths.
  float InstanceArmyZoomDistDown = -5, InstanceArmyZoomDistUp = 10, InnerCityZoominUpDist = 0;
  Vec3 InnerCityCenterPosOffset{0};
  float InnerCityZoominUpSpeed = 0.3f, InnerCityZoomingUpCostTime = 1, InnerCityZoomingUpStayTime = 1,
        InnerCityZoomingDownCostTime = 1;
  float OutToInnerCityAnimDuration = 0.4f, OutToInnerCityEffectTime = 0.4f, InnerToOutCityEffectTime = 0.4f;
  // A curve without keys is none.
  host::AnimationCurve InnerToOutCityAnimCurve, InnerToOutCityAnimCurve2, InnerToOutCityRotateAnimCurve;
  // Negative defaults are intended values here, so a check for "greater than 0" can't tell whether
  // these were set.
  float InnerToOutCityAnimDuration = 0.4f, InnerToOutCityAnimY = -80, InnerToOutCityAnimZOffset = -80;
  float InnerToOutCityAnimDuration2 = 0.4f, InnerToOutCityAnimY2 = -80, InnerToOutCityAnimZOffset2 = -80;
  float InnerToOutCityAnimRotateDuration = 0.4f;
  Vec3 InnerToOutCityAnimRotate{0};
  float InnerNameShowTime = 2, OutNameShowTime = 2, AutoInnerToOutCityDuration = 0.5f;
  Vec3 AutoInnerToOutCityOffset{0};
};

// How what was collected flies to its place.
class ResourceCollectFlight : public host::DataAsset {
  DESCRIBE_AS("ResourceCollectFlight", ResourceCollectFlight, host::DataAsset)

 public:
  void Fields(host::FieldList& f) override;

  float FlyMinSpeed = 0.04f, FlyMaxSpeed = 0.08f, FlyAcclerateSpeed = 0.001f, FlyDelayMinTime = 0.2f, FlyDelayMaxTime = 0.6f;
  float TargetParticleSize = 50, ShrinkSize = 0.5f, AlphaStartChangeDistance = 60, AlphaChangeValue = 0.1f,
        ParticleDestoryDistance = 15;
};
// Adds no values, just a type, a described name and a Default, which lets it be tuned apart from
// the continuous one.
class ResourceCollectProfile : public ResourceCollectFlight {
  DESCRIBE_AS("ResourceCollectProfile", ResourceCollectProfile, ResourceCollectFlight)

 public:
  static Ref<ResourceCollectProfile> Default;  // once
};
class ResourceCollectContinuousProfile : public ResourceCollectFlight {
  DESCRIBE_AS("ResourceCollectContinuousProfile", ResourceCollectContinuousProfile, ResourceCollectFlight)

 public:
  static Ref<ResourceCollectContinuousProfile> Default;  // in a stream
};

}  // namespace SlgGame
