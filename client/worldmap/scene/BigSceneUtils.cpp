/*
 * Converts between the server's whole numbers and map positions, works out where view levels end,
 * lays lines over the ground and changes settings of the current camera. The line methods all end
 * in Fill, which gathers the points in one shared list, raises them and hands them to the line
 * together. The profile methods look up the active camera at each call and do nothing without one.
 * Three view distances are kept in static fields, written by both GetViewLodDist and
 * OnSceneQualityChanged.
 */
#include "worldmap/scene/BigSceneUtils.h"

#include "engine/core/D.h"
#include "facade/BigScene.h"
#include "host/base/Numbers.h"
#include "host/objects/GameObject.h"
#include "host/particles/LineRenderer.h"
#include "host/physics/Collider.h"
#include "render/quality/CSWorldObjClickInfo.h"
#include "util/math/CVector3.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/scene/Scene.h"
#include "worldmap/view/ActiveMap.h"
#include "worldmap/view/camera/CameraPostEffectComponent.h"
#include "worldmap/view/camera/SlgCamera.h"

namespace Velkin::BigSceneFx {
namespace {

using SlgGame::World::CSWorldObjClickInfo;

// Shared by all line methods and emptied at the start of each fill, so its memory is used again. A
// fill must not start inside another one.
std::vector<Vec3> _lineDataWorkList;

// Works on a copy, so the caller's point keeps its height.
Vec3 OnGround(Vec3 point, float above = 0) {
  Facade::Common::GetHeight(point);
  point.y += above;
  return point;
}

// The start, and what follows it up to the next point.
void AddSampledSegment(const Vec3& from, const Vec3& to, float above) {
  constexpr int kMostSteps = 2000;  // twice across the map
  _lineDataWorkList.push_back(OnGround(from, above));
  float length = glm::distance(from, to);
  // A segment 7 long gets 3 steps, at 2, 4 and 6. One shorter than 2 gets none, which also keeps a
  // length of zero from reaching the division below. Past the cap, the rest of a very long segment
  // is left straight.
  int steps = std::min(host::Truncate(length * BigSceneUtils::LINE_SAMPLE_HEIGHT_STEP_INV), kMostSteps);
  for (int step = 1; step <= steps; ++step) {
    Vec3 sample = OnGround(from + (to - from) * (float(step) * BigSceneUtils::LINE_SAMPLE_HEIGHT_STEP / length));
    // With `above` at 0, samples that stay level add nothing: after a start at 100, the heights
    // 100, 100 and 101 leave only the last. The end isn't added here, as it comes in as the next
    // point.
    if (std::abs(sample.y - _lineDataWorkList.back().y) > 0.00001f) _lineDataWorkList.push_back(sample + Vec3(0, above, 0));
  }
}

// `add` puts the point of that index into the work list, and is told how many follow it.
template <class Add>
void Fill(host::LineRenderer* line, std::span<const Vec3> points, int count, float heightOffset, Add add) {
  if (!line || points.empty()) return;
  _lineDataWorkList.clear();
  // A negative count becomes 0 and one that is too large becomes the number of points. A count of
  // 0 empties the line, whereas an empty span has already returned above and leaves the line as it
  // was.
  size_t used = std::min(size_t(std::max(count, 0)), points.size());
  // Of three points, the first is told 2, the second 1 and the last 0. Whoever reads the next
  // point has to check for 0 first.
  for (size_t i = 0; i < used; ++i) add(i, used - 1 - i);
  // Added once at the end, so given points, samples and points left off the ground all rise alike.
  for (Vec3& point : _lineDataWorkList) point.y += heightOffset;
  line->SetPositions(_lineDataWorkList);
}

CameraProfile* CurrentProfile() { return ActiveSlgCamera() ? ActiveSlgCamera()->CurProfile() : nullptr; }

// Gives none unless the current profile is marked as the big scene's and not as an instance's, so
// the setters below leave other views alone.
CameraProfile* WorldMapProfile() {
  CameraProfile* profile = CurrentProfile();
  return profile && profile->isBigSceneProfile && !profile->isInstanceProfile ? profile : nullptr;
}

}  // namespace

float BigSceneUtils::MarchLineHeightOffset = 0.01f;
float BigSceneUtils::VIEW_LOD2Value = -1, BigSceneUtils::VIEW_LOD4Value = -1, BigSceneUtils::VIEW_LOD6Value = -1;

// For example 12345 and 6789 become (123.45, 100, 67.89); the ground's height then replaces the
// 100 if it is asked for.
Vec3 BigSceneUtils::MsgMapPosToClientPosV3(int x, int y, bool calcHeight) {
  Vec3 position{float(x) * 0.01f, BigMapConst::TerrainFlat, float(y) * 0.01f};
  return calcHeight ? OnGround(position) : position;
}

void BigSceneUtils::MsgMapPosToClientPosV3(Zoruv::CVector3& pos, int x, int y) {
  pos.Set(float(x) * 0.01f, pos.y, float(y) * 0.01f);
}

// Cuts off toward zero instead of rounding: 12.349 becomes 1234. The height is lost.
void BigSceneUtils::ClientPosToMsgMapPos(const Vec3& pos, int& x, int& y) {
  x = host::Truncate(pos.x * 100);
  y = host::Truncate(pos.z * 100);
}

void BigSceneUtils::ClientPosToMsgMapPos(const Zoruv::CVector3& pos, int& x, int& y) {
  ClientPosToMsgMapPos(Vec3(pos.x, pos.y, pos.z), x, y);
}

float BigSceneUtils::GetViewLodDist(int viewLod) {
  const MapLodProfiles* profile = MapLodProfiles::Default;
  // Level 7 is refused too, since it has no end. The 1 returned here is a usable distance, so only
  // the log tells a caller of the mistake.
  if (!profile || viewLod < Const::VIEW_LOD1 || viewLod > Const::VIEW_LOD6) {
    VlkGame::D::Error("[BigSceneUtils.GetViewLodDist] invalid arguments: {0}", viewLod);
    return 1;
  }
  // The even levels end inside a map level and the odd ones at its end. With a Lod2_RelativeDist
  // of 100 and a split ratio of 0.5, level 2 ends at 50 and level 3 at 100. The even ones are also
  // stored on the way out.
  switch (viewLod) {
    case Const::VIEW_LOD1: return profile->Lod1_RelativeDist;
    case Const::VIEW_LOD2: return VIEW_LOD2Value = profile->Lod2_RelativeDist * profile->Lod2SplitRatio;
    case Const::VIEW_LOD3: return profile->Lod2_RelativeDist;
    case Const::VIEW_LOD4: return VIEW_LOD4Value = profile->Lod2_RelativeDist + Scene::Lod3Distance;
    case Const::VIEW_LOD5: return profile->Lod3_RelativeDist;
    // Can only be level 6, as the range was checked above.
    default: return VIEW_LOD6Value = profile->Lod3_RelativeDist + Scene::Lod4Distance;
  }
}

// Only levels 4 and 6 are built on the scene's own distances, so only they are worked out again.
// Level 2 comes from the profile alone and keeps its value.
void BigSceneUtils::OnSceneQualityChanged() {
  if (!MapLodProfiles::Default) return;
  VIEW_LOD4Value = MapLodProfiles::Default->Lod2_RelativeDist + Scene::Lod3Distance;
  VIEW_LOD6Value = MapLodProfiles::Default->Lod3_RelativeDist + Scene::Lod4Distance;
}

const ViewLodConfig& BigSceneUtils::GetViewLodConfig(int index) {
  if (!ActiveScene()) throw std::out_of_range("[BigSceneUtils.GetViewLodConfig] no map is loaded");
  return ActiveScene()->GetViewLodConfig(index);
}

void BigSceneUtils::SetLineRenderData(host::LineRenderer* line, std::span<const Vec3> points, bool updateHeight,
                                      bool generateHeightPoints, float heightOffset) {
  SetLineRenderData(line, points, int(points.size()), updateHeight, generateHeightPoints, heightOffset);
}

void BigSceneUtils::SetLineRenderData(host::LineRenderer* line, const Vec3& start, const Vec3& end, bool updateHeight,
                                      bool generateHeightPoints, float heightOffset) {
  // The array lives until this call returns. That is enough, because the line is given the work
  // list and not this span.
  SetLineRenderData(line, std::array{start, end}, updateHeight, generateHeightPoints, heightOffset);
}

void BigSceneUtils::SetLineRenderData(host::LineRenderer* line, std::span<const Vec3> points, int count, bool updateHeight,
                                      bool generateHeightPoints, float heightOffset) {
  Fill(line, points, count, heightOffset, [&](size_t i, size_t following) {
    // Samples need both flags and a next point. `generateHeightPoints` alone changes nothing, and
    // the last point always goes in by itself.
    if (updateHeight && generateHeightPoints && following) AddSampledSegment(points[i], points[i + 1], 0);
    else _lineDataWorkList.push_back(updateHeight ? OnGround(points[i]) : points[i]);
  });
}

void BigSceneUtils::SetLineRenderData(host::LineRenderer* line, std::span<const Vec3> points, const std::vector<bool>& ignoreHeight,
                                      int count, float heightOffset, float midPathOffset) {
  bool raised = midPathOffset != 0;
  Fill(line, points, count, heightOffset, [&](size_t i, size_t following) {
    // A marked point goes in untouched and without samples up to the next one. Points beyond the
    // end of `ignoreHeight` count as not marked.
    if (i < ignoreHeight.size() && ignoreHeight[i]) _lineDataWorkList.push_back(points[i]);
    else if (!following || (raised && i == 0)) _lineDataWorkList.push_back(OnGround(points[i]));
    else if (raised && following == 1) _lineDataWorkList.push_back(OnGround(points[i], midPathOffset));
    else AddSampledSegment(points[i], points[i + 1], midPathOffset);
  });
}

void BigSceneUtils::AddClickInfo(host::GameObject* object, int dataType, int64_t id1, int64_t id2) {
  if (!object) return;
  auto* info = object->GetOrAddComponent<CSWorldObjClickInfo>();
  info->dataType = dataType;
  info->dataId = id1;
  info->dataId2 = id2;
  // ClearClickInfo may have left the component on the object but switched off.
  info->Enabled(true);
}

void BigSceneUtils::ClearClickInfo(host::GameObject* object, bool destroy) {
  auto* info = object ? object->GetComponent<CSWorldObjClickInfo>() : nullptr;
  if (!info) return;
  // At once: the object may get a new one in this frame.
  if (destroy) return host::DestroyNow(info);
  // Kept for the next AddClickInfo, which fills it and switches it on again.
  info->dataType = 0;
  info->dataId = info->dataId2 = 0;
  info->Enabled(false);
}

void BigSceneUtils::AddBoxColliderInfo(host::GameObject* object, int width, int height) {
  // The width runs along x and the height along z, as a thin plate. A collider that is already
  // there just gets the new size.
  if (object) object->GetOrAddComponent<host::BoxCollider>()->Size({float(width), 0.01f, float(height)});
}

void BigSceneUtils::SetAutuUpdateTouchZoomingSpeed(bool autoUpdate) {
  if (auto* effects = ActiveSlgCamera() ? ActiveSlgCamera()->GetComponent<CameraPostEffectComponent>() : nullptr)
    effects->UpdateTouchZoomingSpeed(autoUpdate);
}

void BigSceneUtils::ManualSetTouchZoomingSpeed(float speed, bool cloasAutoUpdate) {
  // One static value for all profiles, so it is set even when there is no camera.
  CameraProfile::ScrollSpeedControlParam = speed;
  if (cloasAutoUpdate) SetAutuUpdateTouchZoomingSpeed(false);
}

void BigSceneUtils::SetMaxViewDist(float dist) {
  if (CameraProfile* profile = WorldMapProfile()) profile->maxDist = dist;
}

void BigSceneUtils::SetMinViewDist(float dist) {
  if (CameraProfile* profile = WorldMapProfile()) profile->minDist = dist;
}

void BigSceneUtils::SetMinMaxViewDist(float minDist, float maxDist) {
  if (CameraProfile* profile = CurrentProfile(); profile && !profile->isInstanceProfile) {
    profile->minDist = minDist;
    profile->maxDist = maxDist;
  }
}

// Unlike the distances above, this also applies to an instance's profile.
void BigSceneUtils::SetCameraRebound(float reboundDistMin, float reboundDistMax) {
  if (CameraProfile* profile = CurrentProfile()) {
    profile->reboundDistMin = reboundDistMin;
    profile->reboundDistMax = reboundDistMax;
  }
}

}  // namespace Velkin::BigSceneFx
