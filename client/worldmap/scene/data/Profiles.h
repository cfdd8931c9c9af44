#pragma once
// What tunes the world map. Those with a static instance are loaded when the game starts.
#include <string>
#include <vector>

#include "host/draw/Material.h"
#include "host/objects/DataAsset.h"
#include "worldmap/scene/Const.h"

namespace Velkin::BigSceneFx {

// How much scenery a device of one quality tier is given.
class BigSceneQualityProfiles : public host::DataAsset {
  DESCRIBE(BigSceneQualityProfiles, host::DataAsset)

 public:
  uint32_t TreeDensity = 100, GrassDensity = 100;  // percent
  float Lod3Distance = 20, Lod4Distance = 0.4f;    // how much further out the view levels 4 and 6 end
  bool DisableTerrainLOD0 = false, ForceAllLighthouseVisible = false;

  void Fields(host::FieldList& f) override;
};

// Where and how large names and bars show over the objects of the map. Each list goes by the level of detail.
class UIHeadLodProfiles : public host::DataAsset {
  DESCRIBE(UIHeadLodProfiles, host::DataAsset)

 public:
  using ByLod = std::vector<Vec2>;
  struct UIHeadSetting {
    std::string name, desc;
    ByLod Lod_Height_Offsets, Lod_Sizes, Offsets;
    void Fields(host::FieldList& f);
  };

  static Ref<UIHeadLodProfiles> Default;

  ByLod Normal_Lod_Height_Offsets, Hp_Lod_Height_Offsets, MapAlncMark_Lod_Height_Offsets, MapBookMark_Lod_Height_Offsets,
      Res_Status_Lod_Height_Offsets, CastleFlag_Lod_Height_Offsets, ArmyFlag_Lod_Height_Offsets;
  ByLod Normal_Offsets, Hp_Offsets, Res_Status_Offsets, CastleFlag_Offsets, ArmyFlag_Offsets;
  ByLod Normal_Lod_Sizes, Hp_Lod_Sizes, MapAlncMark_Lod_Sizes, MapBookMark_Lod_Sizes, Res_Status_Lod_Sizes, CastleFlag_Lod_Sizes,
      ArmyFlag_Lod_Sizes;
  Vec2 Lod_Icon_3D_Scale{0.5f, 1};
  std::vector<UIHeadSetting> UIHeadSettings;

  void Fields(host::FieldList& f) override;
};

// How the sea looks from below.
class UnderWaterProfiles : public host::DataAsset {
  DESCRIBE(UnderWaterProfiles, host::DataAsset)

 public:
  static Ref<UnderWaterProfiles> Default;

  Ref<host::Material> underMaterial, Water_UPmat, Water_Downmat, Water_PostProcess;
  uint32_t Mask = ~0u;  // one bit a render layer
  float WorldWaterlineY = 0, DistortIntensity = 0.3f, FogDistance = 100, FogGradient = 270;
  host::Color FogColor{0, 0, 1, 1};
  Vec3 WaterSize{1};
  float InHomeYOffset = 18, InHomeMeshOffsetZ = 100;
  Ref<host::Material> WaterMaskUpMaterial, WaterMaskDownMaterial, WaterLineMaterial, WaterEffectMaterial;
  std::string HighWaterName, MediumWaterName, LowWaterName;

  void Fields(host::FieldList& f) override;
};

// The label under which a tool shows a field of a profile.
struct CustomInspectorLabelAttribute {
  std::string name;
};

}  // namespace Velkin::BigSceneFx
