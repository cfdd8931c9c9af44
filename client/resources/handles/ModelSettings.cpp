/*
 * Registers three components and ties their members to the field names under which a model's data
 * is described.
 */
#include "resources/handles/ModelSettings.h"

namespace SlgGame {

REGISTER(ModelMount);
REGISTER(MapModelSetting);
REGISTER(MapCityModelSetting);

void ModelMount::Fields(host::FieldList& f) {
  f("LODMount", LODMount);
  f("EffectMount", EffectMount);
  f("FlagMount", FlagMount);
  f("AwardMount", AwardMount);
}

// A plain record without registration of its own; it is described as an element of the
// CityMeshRenderer list in MapModelSetting.
void CityMeshInfo::Fields(host::FieldList& f) {
  f("MeshRenderer", MeshRenderer);
  f("MeshMaterialIndex", MeshMaterialIndex);
}

void MapModelSetting::Fields(host::FieldList& f) {
  f("MeshRenderer", MeshRenderer);
  f("SubMeshRenderer", SubMeshRenderer);
  f("AttackList", AttackList);
  f("CityMeshRenderer", CityMeshRenderer);
  f("DynamicAttackList", DynamicAttackList);
}

void MapCityModelSetting::Fields(host::FieldList& f) {
  f("tween", tween);
  f("FlyScoreBindPoint", FlyScoreBindPoint);
  f("CustomBindPoint", CustomBindPoint);
}

}  // namespace SlgGame
