/*
 * Fits map objects to the distance of the map's camera: the distance becomes a part from 0 to 1 of
 * a range, and that part mixes two end values. CSMapObjectScale asks for the distance at each
 * update and sets scale and position. CSMarchlineScale waits for the map's event instead and sets
 * the width of a line. Both check that the map's distance getter is there before they call it.
 */
#include "render/effects/CSMapObjectScale.h"

#include "engine/core/D.h"
#include "facade/BigScene.h"
#include "host/objects/GameObject.h"
#include "host/particles/LineRenderer.h"
#include "worldmap/view/camera/MapLodProfiles.h"

using Velkin::BigSceneFx::MapLodProfiles;
using Map = Velkin::BigSceneFx::Facade::Common;

REGISTER(CSMapObjectScale);
REGISTER(CSMarchlineScale);

// Values outside the range are held at 0 or 1, which also keeps equal ends from dividing by zero.
// From 25 to 120, a distance of 72.5 gives 47.5 / 95 = 0.5.
static float PartOf(float value, float from, float to) {
  return value <= from ? 0 : value >= to ? 1 : (value - from) / (to - from);
}

void CSMapObjectScale::OnEnable() {
  if (UseMapLodProfilesViewDistances) {
    // The profile's distances overwrite the component's own. Without a profile the own ones stay
    // in use.
    if (const MapLodProfiles* lods = MapLodProfiles::Default) {
      startViewDistance = lods->Lod2_RelativeDist;
      endViewDistance = lods->Lod3_RelativeDist;
    } else {
      VlkGame::D::Error("[CSMapObjectScale.CheckInit] MapLodProfiles.Default is null!");
    }
  }
  // Where both ends agree the property is never written, so others may set it freely.
  _doLocalScale = glm::distance(startLocalScale, endLocalScale) >= 1e-5f;
  _doLocalPositon = glm::distance(startLocalPosition, endLocalPosition) >= 1e-5f;
  // Updates at once, so that the object has its proper size from the start. A range that is empty
  // or reversed switches the component off as well.
  if (startViewDistance < endViewDistance && (_doLocalScale || _doLocalPositon)) Update();
  else Enabled(false);
}

void CSMapObjectScale::Update() {
  if (!Map::GetViewDist) return;
  float t = PartOf(Map::GetViewDist(), startViewDistance, endViewDistance);
  host::Vec3 scale = glm::mix(startLocalScale, endLocalScale, t), position = glm::mix(startLocalPosition, endLocalPosition, t);
  // Also while the camera rests: whoever loads a model places it after it woke.
  if (_doLocalScale && transform()->LocalScale() != scale) transform()->LocalScale(scale);
  if (_doLocalPositon && transform()->LocalPosition() != position) transform()->LocalPosition(position);
}

void CSMapObjectScale::Fields(host::FieldList& f) {
  f("UseMapLodProfilesViewDistances", UseMapLodProfilesViewDistances);
  f("startViewDistance", startViewDistance);
  f("endViewDistance", endViewDistance);
  f("startLocalScale", startLocalScale);
  f("endLocalScale", endLocalScale);
  f("startLocalPosition", startLocalPosition);
  f("endLocalPosition", endLocalPosition);
}

void CSMarchlineScale::OnEnable() {
  _curLineWidth = 0;  // it may be another's by now, with another width
  Map::OnViewDistChanged += {this, &CSMarchlineScale::Apply};
  // The event reports only changes, so a resting camera would otherwise leave the line at its old
  // width.
  if (Map::GetViewDist) Apply(Map::GetViewDist());
}

void CSMarchlineScale::OnDisable() { Map::OnViewDistChanged -= {this, &CSMarchlineScale::Apply}; }

void CSMarchlineScale::Apply(float distance) {
  constexpr float kLeastChange = 0.09f;
  static const host::PropertyId SP_BaseMap = "_BaseMap";
  // With the default ranges, a distance of 72.5 is halfway and gives a width of 0.55.
  float width = std::lerp(LineWidthRange.x, LineWidthRange.y, PartOf(distance, ViewDistRange.x, ViewDistRange.y)) * LineWidthScale;
  // Compared with the width last applied, so small changes add up until they pass 0.09. The line
  // is looked up only then, and if there is none the old width stays noted and the next call tries
  // again.
  auto* line = std::abs(width - _curLineWidth) > kLeastChange ? GetComponent<host::LineRenderer>() : nullptr;
  if (!line) return;
  _curLineWidth = width;
  line->StartWidth(width);
  line->EndWidth(width);
  // The picture keeps its shape along the line.
  if (line->SharedMaterial() && width != 0) line->SharedMaterial()->SetTextureScale(SP_BaseMap, {1 / width, 1});
}

void CSMarchlineScale::Fields(host::FieldList& f) {
  f("ViewDistRange", ViewDistRange);
  f("LineWidthRange", LineWidthRange);
  f("LineWidthScale", LineWidthScale);
}
