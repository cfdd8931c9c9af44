/*
 * Hands the fields of the fog and cloud assets to host::FieldList, and keeps a built-in picture in
 * memory for colour lookups. ExploreCtrlTex takes the pixels once, in its constructor, so later
 * lookups read its own buffer and not the texture.
 */
#include "worldmap/scene/data/WeatherProfiles.h"

#include "engine/core/D.h"
#include "host/assets/BuiltIn.h"
#include "host/draw/Texture.h"

namespace Velkin::BigSceneFx {

REGISTER(WarFogProfiles);
REGISTER(BigSceneCloudProfiles);

Ref<WarFogProfiles> WarFogProfiles::Default;

void WarFogProfiles::Fields(host::FieldList& f) {
  f("fogMesh", fogMesh);
  f("fogMaterial", fogMaterial);
  f("brushRenderPassEvent", brushRenderPassEvent);
  f("bruhsMaterial", bruhsMaterial);
  f("ctrlRTMat", ctrlRTMat);
  f("selectfogGroupMat", selectfogGroupMat);
  f("brushAniTexExploreRate", brushAniTexExploreRate);
  f("brushTexExploreRate", brushTexExploreRate);
  f("brushRotationSpeed", brushRotationSpeed);
  f("moveMaxDelayed", moveMaxDelayed);
  f("moveExponent", moveExponent);
  f("moveDelayedScale", moveDelayedScale);
}

void BigSceneCloudLayerData::Fields(host::FieldList& f) {
  f("CloudHeight", CloudHeight);
  f("MaxVisibleHeight", MaxVisibleHeight);
  f("CloudNum", CloudNum);
  f("XRangeMin", XRangeMin);
  f("XRangeMax", XRangeMax);
  f("YRangeMin", YRangeMin);
  f("YRangeMax", YRangeMax);
}

void BigSceneCloudProfiles::Fields(host::FieldList& f) {
  f("CloudTemplate", CloudTemplate);
  f("CloudLayers", CloudLayers);
}

ExploreCtrlTex::ExploreCtrlTex(const std::string& path) {
  auto* texture = host::BuiltIn::Load<host::Texture>(path);
  host::Picture picture = texture ? texture->Read() : host::Picture();
  // A missing texture and one that yields no pixels end alike: both sizes stay 0 and every lookup
  // returns false.
  if (picture.pixels.empty()) {
    VlkGame::D::Error("[ExploreCtrlTex] Get Texture Failded : {0}", path);
    return;
  }
  _width = picture.width;
  _height = picture.height;
  _mainTowerBuffer = std::move(picture.pixels);
}

bool ExploreCtrlTex::GetColorByOffset(float x01, float y01, host::Color32& color) const {
  // The range test is negated as a whole so that NaN, which fails every comparison, is refused
  // too.
  if (_mainTowerBuffer.empty() || !(x01 >= 0 && x01 < 1 && y01 >= 0 && y01 < 1)) return false;
  // Rows lie one after another: in a picture of 4 by 2, (0.99, 0.5) gives column 3 and row 1, so
  // index 3 + 1 * 4 = 7.
  color = _mainTowerBuffer[size_t(double(_width) * x01) + size_t(double(_height) * y01) * size_t(_width)];
  return true;
}

}  // namespace Velkin::BigSceneFx
