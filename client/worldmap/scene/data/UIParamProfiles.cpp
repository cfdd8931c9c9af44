/*
 * Hands the fields of the UI tuning asset and of the rim colour records to host::FieldList.
 * UIParamProfiles passes its offsets, rotations, scales and camera heights one after another and
 * ends with its nested rim colour record, while RimColorEditorData stands apart and is no member
 * of the profile. Every entry pairs a member with its own spelling as a string, so a rename has to
 * touch both.
 */
#include "worldmap/scene/data/UIParamProfiles.h"

namespace Velkin::BigSceneFx {

REGISTER(UIParamProfiles);
Ref<UIParamProfiles> UIParamProfiles::Default;

void RimColorData::Fields(host::FieldList& f) {
  f("EffectType", EffectType);
  f("Color", Color);
  f("Duration", Duration);
  f("ParamCurve", ParamCurve);
}

void RimColorEditorData::Fields(host::FieldList& f) {
  f("EffectType", EffectType);
  f("Color", Color);
  f("Param0Curve", Param0Curve);
  f("Param1Curve", Param1Curve);
  f("Param2Curve", Param2Curve);
  f("Param3Curve", Param3Curve);
  f("FPS", FPS);
  f("MaxDuration", MaxDuration);
}

void UIParamProfiles::Fields(host::FieldList& f) {
  f("UINPCExplorerPageTalkOffset", UINPCExplorerPageTalkOffset);
  f("UINPCExplorerPageCriticalOffset", UINPCExplorerPageCriticalOffset);
  f("UINPCExplorerPageExpressionOffset", UINPCExplorerPageExpressionOffset);
  f("FishingCameraOffset", FishingCameraOffset);
  f("FishingCameraRotation", FishingCameraRotation);
  f("FishingRodOffset", FishingRodOffset);
  f("FishingRodRotation", FishingRodRotation);
  f("FishingRodScale", FishingRodScale);
  f("FishingWaterWaveOffset", FishingWaterWaveOffset);
  f("FishingSplashOffset", FishingSplashOffset);
  f("FishingWaitingModelOffset", FishingWaitingModelOffset);
  f("FishingStartModelOffset", FishingStartModelOffset);
  f("FishingBraveModelOffset", FishingBraveModelOffset);
  f("FishingWaterWaveSplashScale", FishingWaterWaveSplashScale);
  f("FishingStartBraveScale", FishingStartBraveScale);
  f("ExploreCameraHeightOffsetCity", ExploreCameraHeightOffsetCity);
  f("ExploreCameraHeightOffsetVillage", ExploreCameraHeightOffsetVillage);
  f("ExploreCameraHeightOffsetLighthouse", ExploreCameraHeightOffsetLighthouse);
  f("ExploreCameraHeightOffsetItemFog", ExploreCameraHeightOffsetItemFog);
  // Inside this class the plain name means the member, which hides the type of the same name; the
  // header therefore declares it with struct in front.
  f("RimColorData", RimColorData);
}

}  // namespace Velkin::BigSceneFx
