#pragma once
#include <vector>

#include "host/objects/DataAsset.h"

namespace Velkin::BigSceneFx {

// From which view distances on the world map shows how much, and what the camera does on the way out.
// Curves go by the view distance; one without keys is left out.
class MapLodProfiles : public host::DataAsset {
  DESCRIBE_AS("MapLodProfiles", MapLodProfiles, host::DataAsset)

 public:
  static Ref<MapLodProfiles> Default;

  float Lod1_RelativeDist = 2, Lod2_RelativeDist = 80, Lod3_RelativeDist = 400;  // where view levels 1, 3 and 5 end
  float Lod4_RelativeDist = 410;                                                 // the farthest view
  float CheckMountainCollideHeightThreshold = 25;  // a camera lower than this above the flat looks out for mountains
  host::AnimationCurve ZoomingSpeedCurve, LinearFogStartCurve, LinearFogEndCurve;
  float MaxShadowDistance = 150, HomeMinShadowDistance = 0.5f, HomeMaxShadowDistance = 5;
  float TreeReduceStartDistance = 120, TreeReduceEndDistance = 299;
  float GrassReduceStartDistance = 30, GrassReduceEndDistance = 79;
  host::Vec3 CameraDefaultAngle{50, 0, 0};
  float InitViewDistance = 30;
  host::Vec3 CameraNoviceViewAngle{50, 0, 0};
  float InitNoviceViewDistance = 8;
  host::AnimationCurve CameraFOVCurve;
  float Lod2SplitRatio = 0.5f;  // view level 2 ends at this part of Lod2_RelativeDist
  float Lod2_MinmumViewDist = 8;
  float FadeInDuration = 0.3f, FadeOutDuration = 0.4f;
  float CameraNearClipMultiplierParam = 0.1f, CameraFarClipMultiplierParam = 2;
  // (least, most) for each of the four map levels.
  std::vector<host::Vec2> CameraNearClipClampValuePerLod, CameraFarClipClampValuePerLod;
  float TimelineMinDistance = 0.5f, TimelineMinShadowDistance = 0.5f;
  float TimelineMaxDistance = 0.8f, TimelineMaxShadowDistance = 1, TimelineLerpPow = 1;
  float PitchAngleMinLimit = 30, PitchAngleMaxLimit = 90;
  float StartCameraMinDistanceChange = 150, StartCameraMaxDistanceChange = 500;
  float IgnorePitchAngleChangeViewDis = 150, ShowMiniMapDistance = 150;

  void Fields(host::FieldList& f) override;
};

// The camera's lens by its distance, as a table for the map screen's own use.
class CameraLodProfiles : public host::DataAsset {
  DESCRIBE_AS("CameraLodProfiles", CameraLodProfiles, host::DataAsset)

 public:
  struct CameraParaByDist {
    float Dist = 0, Pitch = 0, Fov = 0, NearClip = 0, FarClip = 0, FogStart = 20, FogEnd = 60;
    void Fields(host::FieldList& f);
  };
  static Ref<CameraLodProfiles> Default;

  float Lod1_RelativeDist = 2, Lod2_RelativeDist = 10, Lod3_MaxDist = 20, Lod4_MaxDist = 16, Lod5_MaxDist = 16.2f,
        Lod6_MaxDist = 16.5f;
  std::vector<CameraParaByDist> CameraParaByDistCfg;

  // False without rows. Writes only where the distance lies between two neighbouring rows.
  bool CalcCameraPara(float camDist, float& pitch, float& fov, float& nearClip, float& farClip) const;
  void Fields(host::FieldList& f) override;
};

}  // namespace Velkin::BigSceneFx
