/*
 * Lists the fields of the two level-of-detail assets under their names, and reads lens values out
 * of the distance table of the second. The table's rows are taken in pairs of neighbours, so it is
 * meant to be ordered by rising distance.
 */
#include "worldmap/view/camera/MapLodProfiles.h"

namespace Velkin::BigSceneFx {

REGISTER(MapLodProfiles);
Ref<MapLodProfiles> MapLodProfiles::Default;

// Each string stands beside the member it names. A new member has to be added here as well to be
// among the listed fields, and changing a string changes the name under which its value is known,
// even if the member stays the same.
void MapLodProfiles::Fields(host::FieldList& f) {
  f("Lod1_RelativeDist", Lod1_RelativeDist);
  f("Lod2_RelativeDist", Lod2_RelativeDist);
  f("Lod3_RelativeDist", Lod3_RelativeDist);
  f("Lod4_RelativeDist", Lod4_RelativeDist);
  f("CheckMountainCollideHeightThreshold", CheckMountainCollideHeightThreshold);
  f("ZoomingSpeedCurve", ZoomingSpeedCurve);
  f("LinearFogStartCurve", LinearFogStartCurve);
  f("LinearFogEndCurve", LinearFogEndCurve);
  f("MaxShadowDistance", MaxShadowDistance);
  f("HomeMinShadowDistance", HomeMinShadowDistance);
  f("HomeMaxShadowDistance", HomeMaxShadowDistance);
  f("TreeReduceStartDistance", TreeReduceStartDistance);
  f("TreeReduceEndDistance", TreeReduceEndDistance);
  f("GrassReduceStartDistance", GrassReduceStartDistance);
  f("GrassReduceEndDistance", GrassReduceEndDistance);
  f("CameraDefaultAngle", CameraDefaultAngle);
  f("InitViewDistance", InitViewDistance);
  f("CameraNoviceViewAngle", CameraNoviceViewAngle);
  f("InitNoviceViewDistance", InitNoviceViewDistance);
  f("CameraFOVCurve", CameraFOVCurve);
  f("Lod2SplitRatio", Lod2SplitRatio);
  f("Lod2_MinmumViewDist", Lod2_MinmumViewDist);
  f("FadeInDuration", FadeInDuration);
  f("FadeOutDuration", FadeOutDuration);
  f("CameraNearClipMultiplierParam", CameraNearClipMultiplierParam);
  f("CameraFarClipMultiplierParam", CameraFarClipMultiplierParam);
  f("CameraNearClipClampValuePerLod", CameraNearClipClampValuePerLod);
  f("CameraFarClipClampValuePerLod", CameraFarClipClampValuePerLod);
  f("TimelineMinDistance", TimelineMinDistance);
  f("TimelineMinShadowDistance", TimelineMinShadowDistance);
  f("TimelineMaxDistance", TimelineMaxDistance);
  f("TimelineMaxShadowDistance", TimelineMaxShadowDistance);
  f("TimelineLerpPow", TimelineLerpPow);
  f("PitchAngleMinLimit", PitchAngleMinLimit);
  f("PitchAngleMaxLimit", PitchAngleMaxLimit);
  f("StartCameraMinDistanceChange", StartCameraMinDistanceChange);
  f("StartCameraMaxDistanceChange", StartCameraMaxDistanceChange);
  f("IgnorePitchAngleChangeViewDis", IgnorePitchAngleChangeViewDis);
  f("ShowMiniMapDistance", ShowMiniMapDistance);
}

REGISTER(CameraLodProfiles);
Ref<CameraLodProfiles> CameraLodProfiles::Default;

// A row lists its own fields, since it is a plain struct inside the asset's vector and not an
// asset itself.
void CameraLodProfiles::CameraParaByDist::Fields(host::FieldList& f) {
  f("Dist", Dist);
  f("Pitch", Pitch);
  f("Fov", Fov);
  f("NearClip", NearClip);
  f("FarClip", FarClip);
  f("FogStart", FogStart);
  f("FogEnd", FogEnd);
}

void CameraLodProfiles::Fields(host::FieldList& f) {
  f("Lod1_RelativeDist", Lod1_RelativeDist);
  f("Lod2_RelativeDist", Lod2_RelativeDist);
  f("Lod3_MaxDist", Lod3_MaxDist);
  f("Lod4_MaxDist", Lod4_MaxDist);
  f("Lod5_MaxDist", Lod5_MaxDist);
  f("Lod6_MaxDist", Lod6_MaxDist);
  f("CameraParaByDistCfg", CameraParaByDistCfg);
}

// Blends the two rows around the distance. With rows at 10 and 20 whose Fov is 20 and 40, a
// distance of 15 gives a t of 0.5 and a fov of 30. The fog columns are not handed out.
bool CameraLodProfiles::CalcCameraPara(float camDist, float& pitch, float& fov, float& nearClip, float& farClip) const {
  for (size_t i = 1; i < CameraParaByDistCfg.size(); ++i) {
    const CameraParaByDist &a = CameraParaByDistCfg[i - 1], &b = CameraParaByDistCfg[i];
    // The lower end counts and the upper doesn't, so a distance right on a middle row belongs to
    // the pair that starts there. Two rows of equal distance can't match, which also keeps the
    // division below from having a divisor of 0.
    if (!(a.Dist <= camDist && camDist < b.Dist)) continue;
    float t = (camDist - a.Dist) / (b.Dist - a.Dist);
    pitch = std::lerp(a.Pitch, b.Pitch, t);
    fov = std::lerp(a.Fov, b.Fov, t);
    nearClip = std::lerp(a.NearClip, b.NearClip, t);
    farClip = std::lerp(a.FarClip, b.FarClip, t);
  }
  // True says only that there are rows. Below the first row, or from the last one on, the outputs
  // keep what the caller put in, so they need sensible values before the call.
  return !CameraParaByDistCfg.empty();
}

}  // namespace Velkin::BigSceneFx
