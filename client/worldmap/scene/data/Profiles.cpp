/*
 * Describes the fields of three profile assets: scenery by quality, names and bars over map
 * objects, and the look under water. Each Fields method pairs a member with a name and holds no
 * other logic, so a new member has to be added there as well to be reached through the FieldList.
 * The last two also have a static Default, which starts out empty.
 */
#include "worldmap/scene/data/Profiles.h"

namespace Velkin::BigSceneFx {

REGISTER(BigSceneQualityProfiles);
REGISTER(UIHeadLodProfiles);
REGISTER(UnderWaterProfiles);

Ref<UIHeadLodProfiles> UIHeadLodProfiles::Default;
Ref<UnderWaterProfiles> UnderWaterProfiles::Default;

// The defaults in the header reduce nothing: both densities are 100 percent and terrain level 0
// stays enabled.
void BigSceneQualityProfiles::Fields(host::FieldList& f) {
  f("TreeDensity", TreeDensity);
  f("GrassDensity", GrassDensity);
  f("Lod3Distance", Lod3Distance);
  f("Lod4Distance", Lod4Distance);
  f("DisableTerrainLOD0", DisableTerrainLOD0);
  f("ForceAllLighthouseVisible", ForceAllLighthouseVisible);
}

// One entry bundles the same three kinds of list that the outer class spreads over separate
// fields, and is told apart by its name.
void UIHeadLodProfiles::UIHeadSetting::Fields(host::FieldList& f) {
  f("name", name);
  f("desc", desc);
  f("Lod_Height_Offsets", Lod_Height_Offsets);
  f("Lod_Sizes", Lod_Sizes);
  f("Offsets", Offsets);
}

// Seven kinds have height offsets and sizes, but only five have plain offsets: MapAlncMark and
// MapBookMark do without.
void UIHeadLodProfiles::Fields(host::FieldList& f) {
  f("Normal_Lod_Height_Offsets", Normal_Lod_Height_Offsets);
  f("Hp_Lod_Height_Offsets", Hp_Lod_Height_Offsets);
  f("MapAlncMark_Lod_Height_Offsets", MapAlncMark_Lod_Height_Offsets);
  f("MapBookMark_Lod_Height_Offsets", MapBookMark_Lod_Height_Offsets);
  f("Res_Status_Lod_Height_Offsets", Res_Status_Lod_Height_Offsets);
  f("CastleFlag_Lod_Height_Offsets", CastleFlag_Lod_Height_Offsets);
  f("ArmyFlag_Lod_Height_Offsets", ArmyFlag_Lod_Height_Offsets);
  f("Normal_Offsets", Normal_Offsets);
  f("Hp_Offsets", Hp_Offsets);
  f("Res_Status_Offsets", Res_Status_Offsets);
  f("CastleFlag_Offsets", CastleFlag_Offsets);
  f("ArmyFlag_Offsets", ArmyFlag_Offsets);
  f("Normal_Lod_Sizes", Normal_Lod_Sizes);
  f("Hp_Lod_Sizes", Hp_Lod_Sizes);
  f("MapAlncMark_Lod_Sizes", MapAlncMark_Lod_Sizes);
  f("MapBookMark_Lod_Sizes", MapBookMark_Lod_Sizes);
  f("Res_Status_Lod_Sizes", Res_Status_Lod_Sizes);
  f("CastleFlag_Lod_Sizes", CastleFlag_Lod_Sizes);
  f("ArmyFlag_Lod_Sizes", ArmyFlag_Lod_Sizes);
  // A single pair, unlike the lists around it, which hold one for each level.
  f("Lod_Icon_3D_Scale", Lod_Icon_3D_Scale);
  f("UIHeadSettings", UIHeadSettings);
}

void UnderWaterProfiles::Fields(host::FieldList& f) {
  f("underMaterial", underMaterial);
  f("Water_UPmat", Water_UPmat);
  f("Water_Downmat", Water_Downmat);
  f("Water_PostProcess", Water_PostProcess);
  // Starts with all 32 bits set, so no render layer is left out until the asset narrows it.
  f("Mask", Mask);
  f("WorldWaterlineY", WorldWaterlineY);
  f("DistortIntensity", DistortIntensity);
  f("FogDistance", FogDistance);
  f("FogGradient", FogGradient);
  f("FogColor", FogColor);
  f("WaterSize", WaterSize);
  f("InHomeYOffset", InHomeYOffset);
  f("InHomeMeshOffsetZ", InHomeMeshOffsetZ);
  f("WaterMaskUpMaterial", WaterMaskUpMaterial);
  f("WaterMaskDownMaterial", WaterMaskDownMaterial);
  f("WaterLineMaterial", WaterLineMaterial);
  f("WaterEffectMaterial", WaterEffectMaterial);
  // The three waters are given by name, while the materials above are direct references.
  f("HighWaterName", HighWaterName);
  f("MediumWaterName", MediumWaterName);
  f("LowWaterName", LowWaterName);
}

}  // namespace Velkin::BigSceneFx
