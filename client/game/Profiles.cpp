/*
 * Registers the profile classes, defines their shared Default references and lists their values by
 * name. Fields hands each value member to the field list together with a string, so whoever drives
 * the list reaches the members without knowing the class. Fields checks nothing itself: the
 * distances of ZoomProfiles are compared only in CheckValid, which tells something useful only
 * once the values are in place.
 */
#include "game/Profiles.h"

namespace SlgGame {

// ResourceCollectFlight isn't registered itself; it takes part through the two collect profiles
// that derive from it.
REGISTER(ZoomProfiles);
REGISTER(ResourceCollectProfile);
REGISTER(ResourceCollectContinuousProfile);

// Each class has a reference of its own, so the two collect profiles can hold different values for
// the same fields.
Ref<ZoomProfiles> ZoomProfiles::Default;
Ref<ResourceCollectProfile> ResourceCollectProfile::Default;
Ref<ResourceCollectContinuousProfile> ResourceCollectContinuousProfile::Default;

// The rules form a chain: Expand_Full_Camera_Dist < Hall_StartTransitionDist <
// Expand_Start_Camera_Dist < DefaultDistAfterExitHome, by default 1 < 3 < 5 < 8.1. Apart from it,
// the minimum after entering home must lie below the default one, 0.5 < 1, and the grass distance
// below the start of the expansion, 2 < 5. Equal values fail, as the comparisons are strict.
bool ZoomProfiles::CheckValid(std::string& error) const {
  // Building the table works out all comparisons at once. The loop then looks for the first that
  // failed, so the order of the rows decides which message is reported when several fail.
  const struct {
    bool holds;
    const char* otherwise;
  } rules[] = {
      {DefaultDistAfterExitHome > Expand_Start_Camera_Dist, "DefaultDistAfterExitHome must greater than Expand_Start_Camera_Dist"},
      {Expand_Start_Camera_Dist > Expand_Full_Camera_Dist, "Expand_Start_Camera_Dist must greater than Expand_Full_Camera_Dist"},
      {DefaultDistAfterEnterHome > MinmumDistAfterEnterHome,
       "DefaultDistAfterEnterHome must greater than MinmumDistAfterEnterHome"},
      {Hall_StartTransitionDist < Expand_Start_Camera_Dist, "Hall_StartTransitionDist must smaller than Expand_Start_Camera_Dist"},
      {Hall_StartTransitionDist > Expand_Full_Camera_Dist, "Hall_StartTransitionDist must greater than Expand_Full_Camera_Dist"},
      {GrassScaleEndViewDist < Expand_Start_Camera_Dist, "GrassScaleEndViewDist must smaller than Expand_Start_Camera_Dist"},
  };
  // Emptied first, so that text left from an earlier call can't be taken for a failure when the
  // answer is true.
  error.clear();
  for (auto& rule : rules) {
    if (rule.holds) continue;
    error = rule.otherwise;
    return false;
  }
  return true;
}

// The string is the name the list gets, and it is independent of the member's C++ name. Renaming a
// member is harmless while its string stays; changing a string, even to mend its spelling, gives
// the list another name. A new member needs a line here, or the list never sees it and it keeps
// the default from the header.
void ZoomProfiles::Fields(host::FieldList& f) {
  f("InHomeZoomSpeedParam", InHomeZoomSpeedParam);
  f("MobileZoomParam", MobileZoomParam);
  f("DefaultDistAfterEnterHome", DefaultDistAfterEnterHome);
  f("MinmumDistAfterEnterHome", MinmumDistAfterEnterHome);
  f("DefaultDistAfterExitHome", DefaultDistAfterExitHome);
  f("DefaultDistSelectArmy", DefaultDistSelectArmy);
  f("DefaultDistAfterFocusHero", DefaultDistAfterFocusHero);
  f("AmbientSwitchDuration", AmbientSwitchDuration);
  f("MoveCityDist", MoveCityDist);
  f("SelectMarchDist", SelectMarchDist);
  f("SelectScoutDist", SelectScoutDist);
  f("SelectHeroDist", SelectHeroDist);
  f("AllianceBuildingDist", AllianceBuildingDist);
  f("TouchRotateCondition_MinmumAngle_InHome", TouchRotateCondition_MinmumAngle_InHome);
  f("TouchRotateCondition_MinmumAngle_OutHome", TouchRotateCondition_MinmumAngle_OutHome);
  // The members differ in type: this offset is a vector, others are floats, bools or curves, and
  // the list has to take each of them.
  f("FaceToNPCCamAniStartPosOffset", FaceToNPCCamAniStartPosOffset);
  f("FaceToNPCCamAniDuraction", FaceToNPCCamAniDuraction);
  f("FaceToNPCCamAniStartAngle", FaceToNPCCamAniStartAngle);
  f("FaceToNPCCamAniEndAngle", FaceToNPCCamAniEndAngle);
  f("DialogToNPCCamAniStartAngle", DialogToNPCCamAniStartAngle);
  f("DialogToNPCCamAniStartPosOffset", DialogToNPCCamAniStartPosOffset);
  f("DialogToNPCCamAniEndAngle", DialogToNPCCamAniEndAngle);
  f("DialogToNPCCamAniEndPosOffset", DialogToNPCCamAniEndPosOffset);
  f("DialogToNPCCamAniDuraction", DialogToNPCCamAniDuraction);
  f("DialogToNPCModelScale", DialogToNPCModelScale);
  f("BuildingNameHideDis", BuildingNameHideDis);
  f("MonsterNameHideDis", MonsterNameHideDis);
  f("MonsterNameHideLevel", MonsterNameHideLevel);
  f("BuildingLevelHideDis", BuildingLevelHideDis);
  f("NPC_Hide_Camera_Height", NPC_Hide_Camera_Height);
  // This distance stands in four of the six rules of CheckValid, so a change to it is the
  // likeliest to need its neighbours changed too.
  f("Expand_Start_Camera_Dist", Expand_Start_Camera_Dist);
  f("Expand_Full_Camera_Dist", Expand_Full_Camera_Dist);
  f("Hall_StartTransitionDist", Hall_StartTransitionDist);
  f("OuterHall_StartScale", OuterHall_StartScale);
  f("Fade_ScaleWall", Fade_ScaleWall);
  f("Fade_WallMinScale", Fade_WallMinScale);
  f("Fade_WallMaxScale", Fade_WallMaxScale);
  f("WallEndScaleViewDist", WallEndScaleViewDist);
  f("Fade_ScaleWallHeight", Fade_ScaleWallHeight);
  f("Fade_WallMinHeightScale", Fade_WallMinHeightScale);
  f("Fade_WallMaxHeightScale", Fade_WallMaxHeightScale);
  f("Fade_HideAreaParam", Fade_HideAreaParam);
  f("Fade_HideAreaOffset", Fade_HideAreaOffset);
  f("Fade_OuterPosDist", Fade_OuterPosDist);
  f("ViewPosMaxOffset", ViewPosMaxOffset);
  f("MinmumMoveDuration", MinmumMoveDuration);
  f("MaxmumMoveDuration", MaxmumMoveDuration);
  f("NormalMoveSpeed", NormalMoveSpeed);
  f("MinmumZoomDuration", MinmumZoomDuration);
  f("MaxmumZoomDuration", MaxmumZoomDuration);
  f("NormalZoomingSpeed", NormalZoomingSpeed);
  f("FirstZommingSpeed", FirstZommingSpeed);
  f("GrassStartScale", GrassStartScale);
  f("GrassEndScale", GrassEndScale);
  // Bound by CheckValid to stay below Expand_Start_Camera_Dist; ArmyScaleEndViewDist has no such
  // rule, although both start at 2.
  f("GrassScaleEndViewDist", GrassScaleEndViewDist);
  f("ArmyStartScale", ArmyStartScale);
  f("ArmyEndScale", ArmyEndScale);
  f("ArmyScaleEndViewDist", ArmyScaleEndViewDist);
  f("InstanceArmyZoomDistDown", InstanceArmyZoomDistDown);
  f("InstanceArmyZoomDistUp", InstanceArmyZoomDistUp);
  f("InnerCityZoominUpDist", InnerCityZoominUpDist);
  f("InnerCityCenterPosOffset", InnerCityCenterPosOffset);
  f("InnerCityZoominUpSpeed", InnerCityZoominUpSpeed);
  f("InnerCityZoomingUpCostTime", InnerCityZoomingUpCostTime);
  f("InnerCityZoomingUpStayTime", InnerCityZoomingUpStayTime);
  f("InnerCityZoomingDownCostTime", InnerCityZoomingDownCostTime);
  f("OutToInnerCityAnimDuration", OutToInnerCityAnimDuration);
  f("OutToInnerCityEffectTime", OutToInnerCityEffectTime);
  f("InnerToOutCityEffectTime", InnerToOutCityEffectTime);
  f("InnerToOutCityAnimCurve", InnerToOutCityAnimCurve);
  f("InnerToOutCityAnimCurve2", InnerToOutCityAnimCurve2);
  f("InnerToOutCityRotateAnimCurve", InnerToOutCityRotateAnimCurve);
  f("InnerToOutCityAnimDuration", InnerToOutCityAnimDuration);
  f("InnerToOutCityAnimY", InnerToOutCityAnimY);
  f("InnerToOutCityAnimZOffset", InnerToOutCityAnimZOffset);
  // The fields ending in 2 are values of their own: setting InnerToOutCityAnimDuration leaves this
  // one as it was.
  f("InnerToOutCityAnimDuration2", InnerToOutCityAnimDuration2);
  f("InnerToOutCityAnimY2", InnerToOutCityAnimY2);
  f("InnerToOutCityAnimZOffset2", InnerToOutCityAnimZOffset2);
  f("InnerToOutCityAnimRotateDuration", InnerToOutCityAnimRotateDuration);
  f("InnerToOutCityAnimRotate", InnerToOutCityAnimRotate);
  f("InnerNameShowTime", InnerNameShowTime);
  f("OutNameShowTime", OutNameShowTime);
  f("AutoInnerToOutCityDuration", AutoInnerToOutCityDuration);
  f("AutoInnerToOutCityOffset", AutoInnerToOutCityOffset);
}

// Serves both collect profiles, since neither declares Fields itself; a field added here appears
// in both at once.
void ResourceCollectFlight::Fields(host::FieldList& f) {
  f("FlyMinSpeed", FlyMinSpeed);
  f("FlyMaxSpeed", FlyMaxSpeed);
  f("FlyAcclerateSpeed", FlyAcclerateSpeed);
  f("FlyDelayMinTime", FlyDelayMinTime);
  f("FlyDelayMaxTime", FlyDelayMaxTime);
  f("TargetParticleSize", TargetParticleSize);
  f("ShrinkSize", ShrinkSize);
  f("AlphaStartChangeDistance", AlphaStartChangeDistance);
  f("AlphaChangeValue", AlphaChangeValue);
  f("ParticleDestoryDistance", ParticleDestoryDistance);
}

}  // namespace SlgGame
