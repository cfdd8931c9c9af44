/*
 * Morphs the castle on the map into its home and back, by camera distance. InitFade finds and
 * measures hall, castle and wall and sets mInitOK, without which the lerps do nothing; UpdateFade
 * then turns the view distance into progress values for them. LerpFade takes 0 as home and 1 as
 * map, while LerpGrassScale runs the other way. Grass, ambient and army scale are set globally,
 * not for this castle alone.
 */
#include "ecs/rendering/ScenePrefabInfo.h"
#include "ecs/world/BattleSettings.h"
#include "engine/core/D.h"
#include "game/Profiles.h"
#include "host/draw/Mesh.h"
#include "host/draw/Shader.h"
#include "host/physics/Collider.h"
#include "worldmap/objects/home/CollapsibleRoot.h"
#include "worldmap/objects/home/CollapsibleStateMachine.h"
#include "worldmap/view/ActiveMap.h"
#include "worldmap/view/environment/TimeOfDayMgr.h"

namespace SlgGame::Collapsiable {

using namespace Velkin::BigSceneFx;
using host::Clamp01;
using VlkGame::D;

namespace {

template <class T>
T Lerp(const T& from, const T& to, float t) {
  // Clamped, so the result stays between the two ends: from 2 to 6, a t of 0.25 gives 3 and a t of
  // 1.5 gives 6.
  return from + Clamp01(t) * (to - from);
}

// Where `value` lies on the way, from 0 to 1; a way of no length is a step.
float Along(float from, float to, float value) { return from == to ? float(value > from) : Clamp01((value - from) / (to - from)); }

// A scale of 0 leaves the value undivided.
float Per(float value, float scale) { return scale != 0 ? value / scale : value; }

host::Bounds HallBounds(host::GameObject& hall) {
  if (auto* collider = hall.GetComponent<host::MeshCollider>()) {
    // A mesh collider without a mesh doesn't fall back to a box collider; default bounds are
    // returned.
    if (host::Mesh* mesh = collider->SharedMesh()) return mesh->Bounds();
    D::Error("CollapsibleRoot InitFade meshColldier's sharedMesh is null : " + hall.Name());
  } else if (auto* box = hall.GetComponent<host::BoxCollider>()) {
    return box->Bounds();
  } else {
    D::Error("CollapsibleRoot InitFade Can't find BoxCollider Or MeshCollider");
  }
  return {};
}

}  // namespace

host::Transform* CollapsibleRoot::FirstChild(uint32_t tag, const char* error) {
  host::Transform* node = GetNode(tag) ? GetNode(tag)->Transform() : nullptr;
  if (node && node->ChildCount() > 0) return node->Child(0);
  // The message shows 0 for a node without children, and nothing where the node or its transform
  // is missing.
  D::Error(error, node ? "0" : "");
  return nullptr;
}

void CollapsibleRoot::InitFade(bool keepParam) {
  // Cleared first, so that each early return leaves the lerps off. The old value tells whether
  // measures from an earlier run can be kept.
  const bool measured = std::exchange(mInitOK, false);
  mInnerHall = FirstChild(CollapseModelTag::InnerMainBuilding, "CollapsibleRoot InitFade,InnerNode  childCount = {0}");
  if (!mInnerHall) return;

  mOuterNode = GetNode(MainNodeTag) ? GetNode(MainNodeTag)->Transform() : nullptr;
  // A castle that took a new look while its home was open is still loading when that folds: the old one's measures serve.
  if (!measured || !mOuterNode || mOuterNode->ChildCount() > 0) {
    host::Transform* castle = FirstChild(MainNodeTag, "CollapsibleRoot InitFade, OuterNode  childCount = {0}");
    CollapsibleModel* hall = castle ? GetNode(CollapseModelTag::InnerMainBuilding)->GetCollapsibleModel(0) : nullptr;
    if (!hall) return;
    mOuterHallInitScale = castle->LocalScale().x;
    // Chosen so that the two halls match at home: with a castle scale of 2 and a hall scale of 3
    // this is 1.5, and LerpFade at 0 gives the outer node 1.5 and the inner hall 1.5 * 2 = 3, its
    // own scale.
    mInvOutHallInitScale = Per(hall->ModelParam.Scale().x, mOuterHallInitScale);
    mOuterHallPos = castle->LocalPosition();
  }

  mWallNode = FirstChild(CollapseModelTag::Wall, "CollapsibleRoot InitFade, WarNode  childCount = {0}");
  if (!mWallNode) return;
  mWallPrefabInfo = mWallNode->gameObject()->GetComponent<ECS::ScenePrefabInfo>();

  if (mInnerHallModel) {
    if (!keepParam) mInnerHallModel->ResetParam();
    // Read after the reset, because LerpFade moves the hall; with keepParam its place is taken as
    // it stands.
    mInnerHallPos = mInnerHallModel->LocalPosition();
  } else {
    D::Error("CollapsibleRoot_Fade InnerHall Model is Null");
  }
  Vec3 half = HallBounds(*mInnerHall->gameObject()).extents;
  // Kept per unit of scale, so that it can be multiplied by whatever scale the hall has later: an
  // extent of 6 at scale 3 is stored as 2.
  mInnerHallRadius = Per(std::max(half.x, half.z), mInnerHall->LocalScale().x);
  mInitOK = true;
}

void CollapsibleRoot::UpdateFade() {
  if (!mInitOK || !ActiveSlgCamera() || !mInnerHall || !mWallNode) return;
  const ZoomProfiles& zoom = *ZoomProfiles::Default;
  float dist = ActiveScene()->currentKnow.ViewDist, start = zoom.Expand_Start_Camera_Dist, full = zoom.Expand_Full_Camera_Dist;
  // With full at 20 and start at 60, a distance of 30 gives 0.25; at 20 or nearer it is 0, the
  // home.
  float t = Along(full, start, dist);
  LerpFade(t, Along(full, zoom.Fade_OuterPosDist, dist), Along(zoom.WallEndScaleViewDist, start, dist));
  // On the way in t falls from 1 to 0, on the way out it rises, so the ambient runs from 0 to 1
  // both ways.
  LerpAmbient(StateMachine && StateMachine->IsFadeInHome() ? 1 - t : t);
  LerpGrassScale(1 - Along(zoom.GrassScaleEndViewDist, start, dist));
}

void CollapsibleRoot::LerpFade(float t, float t1, float t2) {
  if (!mInitOK || !mInnerHall || !mOuterNode || !mWallNode) return;
  const ZoomProfiles& zoom = *ZoomProfiles::Default;
  float outer = Lerp(zoom.OuterHall_StartScale, mInvOutHallInitScale, 1 - t), inner = outer * mOuterHallInitScale;
  mOuterNode->LocalScale(Vec3(outer));
  mInnerHall->LocalScale(Vec3(inner));

  float width = zoom.Fade_ScaleWall ? Lerp(zoom.Fade_WallMinScale, zoom.Fade_WallMaxScale, t2) : 1;
  // The height factor comes on top of the width: a width of 0.5 and a factor of 0.8 give 0.4.
  float height = zoom.Fade_ScaleWallHeight ? width * Lerp(zoom.Fade_WallMinHeightScale, zoom.Fade_WallMaxHeightScale, t) : width;
  mWallNode->LocalScale({width, height, width});

  // At home the hall's place shrinks and grows with the wall, which keeps it at the same spot
  // inside.
  mInnerHall->LocalPosition(Lerp(width * mInnerHallPos, mOuterHallPos, t1));
  // After the hall has moved, so that the castle lies over it. World positions, as the two have
  // different parents.
  mOuterNode->Position(mInnerHall->Position());

  if (!mWallPrefabInfo) return;
  // The area is gone at home. Elsewhere, a scale of 1.5, a radius of 2, a factor of 1 and an
  // offset of 0.5 give 3.5.
  mWallPrefabInfo->SetHideArea(mInnerHall->Position(),
                               t < 0.001f ? 0 : inner * mInnerHallRadius * zoom.Fade_HideAreaParam + zoom.Fade_HideAreaOffset);
  mWallPrefabInfo->OnTransformChanged();
}

void CollapsibleRoot::LerpAmbient(float t) {
  if (mInitOK) TimeOfDayMgr::Inst().LerpAmbient(t);
}

void CollapsibleRoot::LerpGrassScale(float t) {
  static const host::PropertyId kGrassShrink("_GrassShrink");
  if (!mInitOK) return;
  const ZoomProfiles& zoom = *ZoomProfiles::Default;
  host::Shader::Globals().SetFloat(kGrassShrink, Lerp(zoom.GrassStartScale, zoom.GrassEndScale, t));
}

void CollapsibleRoot::LerpArmyScale(float t) {
  if (!mInitOK) return;
  const ZoomProfiles& zoom = *ZoomProfiles::Default;
  ECS::Zarn::BattleSettings::ArmyUnitGlobalScale(Lerp(zoom.ArmyStartScale, zoom.ArmyEndScale, t));
}

void CollapsibleRoot::ResetOuterNode() {
  // Doesn't ask for mInitOK, so it also works after an InitFade that failed further on; before the
  // first one there is no node to reset.
  if (!mOuterNode) return;
  mOuterNode->LocalScale(Vec3(1));
  mOuterNode->LocalPosition(Vec3(0));
}

void CollapsibleRoot::SetOuterNodeForceHide(bool hide) {
  if (CollapsibleNode* castle = GetNode(MainNodeTag)) castle->ForceHideLamps(hide);
}

float CollapsibleRoot::InnerHallRadiusWithScale() const { return mInnerHallRadius * (mInnerHall ? mInnerHall->LocalScale().x : 1); }

}  // namespace SlgGame::Collapsiable
