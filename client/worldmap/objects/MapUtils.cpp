/*
 * Turns positions between server and client measures, reads distances and costs from the current
 * profiles and tables, places the pointers to things out of view, and switches materials between
 * opaque and transparent. Both pointer methods take the same path: Bearing gives the target's
 * direction on screen, and PlaceIndicator follows it to the outline in IndicatorFrame, so without
 * an outline they return false. Apart from the static settings defined here nothing is kept
 * between calls, and changed profiles count from the next call on.
 */
#include "worldmap/objects/MapUtils.h"

#include "config/CommonParam.h"
#include "config/tables/TableMonster_Deploy.h"
#include "engine/core/D.h"
#include "game/Profiles.h"
#include "host/base/Numbers.h"
#include "host/draw/Camera.h"
#include "host/draw/Material.h"
#include "host/objects/Transform.h"
#include "messages/game/basics.h"
#include "render/camera/CameraMgr.h"
#include "render/quality/QualityMod.h"
#include "ui/framework/CameraUtils.h"
#include "util/text/ColorText.h"
#include "worldmap/objects/constants/CommonGameParams.h"
#include "worldmap/objects/constants/ShaderConstMain.h"
#include "worldmap/view/camera/MapLodProfiles.h"

namespace SlgGame {

using host::Vec2;
using host::Vec3;
using Velkin::BigSceneFx::MapLodProfiles;
using VlkGame::D;

namespace {

// How far a ray from the origin goes to the outline; none where it misses.
std::optional<float> CastAt(const std::vector<Vec2>& outline, Vec2 direction) {
  auto cross = [](Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; };
  constexpr float kSlack = 1e-5f;  // so that no ray slips through a corner
  std::optional<float> nearest;
  for (size_t i = 0; i < outline.size(); ++i) {
    // The modulo joins the last corner to the first, so the outline must not repeat its first
    // corner at the end.
    const Vec2 from = outline[i], edge = outline[(i + 1) % outline.size()] - from;
    const float slant = cross(direction, edge);
    // The edge runs along the ray or has no length, and the division below would fail. A zero
    // direction skips all edges this way and ends with none.
    if (slant == 0) continue;
    // Solves direction * reach = from + edge * along. For the direction (1, 0) and the edge from
    // (600, -300) to (600, 300), slant is 600, reach 360000 / 600 = 600 and along 300 / 600 = 0.5,
    // the middle of the edge.
    const float reach = cross(from, edge) / slant, along = cross(from, direction) / slant;
    // A negative reach lies behind the origin. The nearest hit counts, as an outline that bends
    // inwards can be crossed more than once.
    if (reach >= 0 && along >= -kSlack && along <= 1 + kSlack && (!nearest || reach < *nearest)) nearest = reach;
  }
  return nearest;
}

// Where the target lies as the screen has it; none while it needs no pointer.
std::optional<Vec2> Bearing(const Vec3& target, const Vec3& center) {
  host::Camera* camera = CameraMgr::Inst().OnGetMainCamera();
  // A camera that is off or draws no layer gives no view to point out of.
  if (!camera || !camera->Enabled() || !camera->CullingMask() || CameraUtils::IsPosInCameraView(target, camera)) return {};
  const float distance = glm::distance(target, center);
  // Keeps the division below away from zero, and broken coordinates out of the UI.
  if (!std::isfinite(distance) || distance < 1) return {};
  const float yaw = host::ToEuler(camera->transform()->Rotation()).y;
  // Only the yaw is undone, so the camera's pitch does not matter: on screen, right is the
  // camera's right and up is its heading on the ground. With a yaw of 90, a target along x comes
  // out as (0, 1).
  const Vec3 turned = host::FromEuler({0, -yaw, 0}) * (target - center) / distance;
  const Vec2 flat(turned.x, turned.z);
  // A target straight above or below has no direction on the ground. The zero it gets finds no
  // edge in CastAt, so PlaceIndicator refuses it.
  return glm::length(flat) > 1e-8f ? glm::normalize(flat) : Vec2(0);
}

// Stands the pointer 50 inside the outline, towards the centre. Where the ray hits nothing the
// point stays at the centre, which counts as failure; uiPos is then untouched, so callers clear it
// first.
bool PlaceIndicator(Vec2 bearing, Vec3& uiPos) {
  constexpr float kPullBack = 50, kDepth = 100;
  const auto reach = CastAt(MapUtils::IndicatorFrame, bearing);
  const Vec2 point = reach ? bearing * (*reach - kPullBack) : Vec2(0);
  if (glm::dot(point, point) < 1e-10f) return false;
  uiPos = {point, kDepth};
  return true;
}

}  // namespace

host::Rect MapUtils::BigMapCameraMoveRange_Near = ValidWorldRect, MapUtils::BigMapCameraMoveRange_Far = ValidWorldRect;
float MapUtils::BigMapCameraReboundingTime = 0.5f, MapUtils::EnterHomeExtendDist = 0;
float MapUtils::WorldCenterX = 0, MapUtils::WorldCenterZ = 0;
std::array<int32_t, 3> MapUtils::ShowMarhLineCount{30, 20, 10};
// Empty until it is set from elsewhere, and until then no pointer is placed.
std::vector<Vec2> MapUtils::IndicatorFrame;

Vec3 MapUtils::MsgMapPosToClientPosV3(const Message::Vector2Msg* msgPos) {
  // Even without a message the height is TerrainFlat, since the zeros go through the same
  // conversion.
  return msgPos ? MsgMapPosToClientPosV3(msgPos->X(), msgPos->Y()) : MsgMapPosToClientPosV3(0, 0);
}

Vec2 MapUtils::MsgMapPosToClientPosV2(const Message::Vector2Msg* msgPos) {
  return msgPos ? MsgMapPosToClientPosV2(msgPos->X(), msgPos->Y()) : Vec2(0);
}

void MapUtils::ClientPosToMsgMapPos(Vec2 pos, int32_t& x, int32_t& y) {
  // 12.349 becomes 1234, which converts back to 12.34, so a round trip can lose up to a hundredth.
  x = host::Truncate(pos.x * 100);
  y = host::Truncate(pos.y * 100);
}

Message::Held<Message::Vector2Msg> MapUtils::ClientPosToMsgMapPos(const Vec3& pos) {
  int32_t x, y;
  // Takes the Vec3 overload, which drops the height and hands z over as the server's y.
  ClientPosToMsgMapPos(pos, x, y);
  auto place = Message::Vector2Msg::New();
  place->X(x);
  place->Y(y);
  return place;
}

Vec3 MapUtils::ServerViewID2WorldPos(int32_t serverViewId) {
  // 1400 / 10 makes 140 cells a row, each 1000 hundredths wide. Cell 283 is column 3 of row 2, so
  // its corner is at x 30, z 20. The id is not checked against the world's size.
  constexpr int32_t kPerRow = int32_t(WorldSize) / ServerViewRadius, kCell = ServerViewRadius * 100;
  return MsgMapPosToClientPosV3(serverViewId % kPerRow * kCell, host::WrapMul(serverViewId / kPerRow, kCell));
}

// This getter and those after it read the profile at the time of the call, so Default has to be
// set by then and a stored result can go stale.
float MapUtils::GetMoveCityDist() { return ZoomProfiles::Default->MoveCityDist; }
float MapUtils::GetSelectMarchDist() { return ZoomProfiles::Default->SelectMarchDist; }
float MapUtils::GetSelectScoutDist() { return ZoomProfiles::Default->SelectScoutDist; }
float MapUtils::GetSelectHeroDist() { return ZoomProfiles::Default->SelectHeroDist; }
float MapUtils::GetAllianceBuildingDist() { return ZoomProfiles::Default->AllianceBuildingDist; }
float MapUtils::GetDefaultOutSideDist() { return ZoomProfiles::Default->DefaultDistAfterExitHome; }
float MapUtils::GetDefaultInSideDist() { return ZoomProfiles::Default->DefaultDistAfterEnterHome; }
float MapUtils::GetDefaultFocusHeroDist() { return ZoomProfiles::Default->DefaultDistAfterFocusHero; }
Vec3 MapUtils::GetFaceToNPCCamAniStartPosOffset() { return ZoomProfiles::Default->FaceToNPCCamAniStartPosOffset; }
float MapUtils::GetFaceToNPCCamAniDuraction() { return ZoomProfiles::Default->FaceToNPCCamAniDuraction; }
float MapUtils::GetFaceToNPCCamAniStartAngle() { return ZoomProfiles::Default->FaceToNPCCamAniStartAngle; }
float MapUtils::GetFaceToNPCCamAniEndAngle() { return ZoomProfiles::Default->FaceToNPCCamAniEndAngle; }
Vec3 MapUtils::GetDialogToNPCCamAniStartPosOffset() { return ZoomProfiles::Default->DialogToNPCCamAniStartPosOffset; }
Vec3 MapUtils::GetDialogToNPCCamAniEndPosOffset() { return ZoomProfiles::Default->DialogToNPCCamAniEndPosOffset; }
float MapUtils::GetDialogToNPCCamAniStartAngle() { return ZoomProfiles::Default->DialogToNPCCamAniStartAngle; }
float MapUtils::GetDialogToNPCCamAniEndAngle() { return ZoomProfiles::Default->DialogToNPCCamAniEndAngle; }
float MapUtils::GetDialogToNPCCamAniDuraction() { return ZoomProfiles::Default->DialogToNPCCamAniDuraction; }

float MapUtils::GetLodDist(int32_t lod) {
  const MapLodProfiles& levels = *MapLodProfiles::Default;
  // Gathered anew at each call, so that a replaced profile counts at once. Levels start at 1 and
  // indices at 0: level 3 is distances[2].
  const std::array distances{levels.Lod1_RelativeDist, levels.Lod2_RelativeDist, levels.Lod3_RelativeDist,
                             levels.Lod4_RelativeDist};
  if (lod >= 1 && lod <= 4) return distances[size_t(lod - 1)];
  D::Error("[MapUtils.GetLodDist] invalid arguemts: {0}, LOD有效范围为[1,4]!", lod);
  return distances.back();
}

float MapUtils::GetBigMapCameraMinDist() { return MapLodProfiles::Default->Lod2_MinmumViewDist; }

int32_t MapUtils::GetShowMarchLineCount() {
  const int tier = int(QualityMod::Inst().Level());
  // Tiers 3 and 4 share the first entry, 30 by default; tier 2 gets 20 and tier 1 gets 10. Any
  // other tier shows no lines.
  return tier >= 1 && tier <= 4 ? ShowMarhLineCount[size_t(3 - std::min(tier, 3))] : 0;
}

// Holds the cost at 0 where the reduction exceeds it. An unknown id costs 0 too, so only the log
// tells it from a free attack.
int32_t MapUtils::GetCurCostTili(int32_t costCnt, int32_t monsterDeployId) {
  if (auto* deploy = TableMain::TableMonster_Deploy::Get(monsterDeployId, true))
    return std::max(0, GetCurNpcCostTili(costCnt, deploy->Actionforce));
  D::Error("[TiliData:::GetCurCostTili TableMonster_Deploy not have data id {0}]", monsterDeployId);
  return 0;
}

int32_t MapUtils::GetCurNpcCostTili(int32_t costCnt, int32_t costTili) {
  const int32_t step = CommonParam<int32_t>::GetValue(CommonGameParams::Actionforce_Decrease);
  const int32_t most = CommonParam<int32_t>::GetValue(CommonGameParams::Actionforce_DecreaseMax);
  // The cap applies to the whole reduction, not to the single step: with a step of 2 and a cap of
  // 5, three attacks take off 5, not 6.
  return host::WrapSub(costTili, std::min(host::WrapMul(costCnt, step), most));
}

std::string MapUtils::ParseColorText(std::string_view text, std::string_view colorValue) { return ColorText(text, colorValue); }

// Pinyin for white, green, blue, purple and orange, for the qualities 1 to 5. They are parts of
// image names, so spelling and order must match the images.
static constexpr const char* kQualityColors[] = {"bai", "lv", "lan", "zi", "cheng"};

// Quality 3 gives the name ending in "_lan.png". One out of range is logged and gives an empty
// name, while GetImgBg quietly falls back to quality 1.
std::string MapUtils::GetHeroHeadFrameIconRound(int32_t quality) {
  if (quality >= 1 && quality <= 5) return Format("common_yingxiongtouxiang_yuankuang_{0}.png", kQualityColors[quality - 1]);
  D::Error("[HeroData:GetHeroHeadFrameIconRound] invalid quality:{0}", quality);
  return {};
}

std::string MapUtils::GetImgBg(int32_t quality) {
  return Format("common_goods_{0}.png", kQualityColors[quality >= 1 && quality <= 5 ? quality - 1 : 0]);
}

std::string MapUtils::CalculateDistanceForUI(const Vec3& target, const Vec3& center) {
  // Measured in a straight line, so a difference in height counts too.
  const float distance = glm::distance(target, center);
  return Format("{0}KM", std::isfinite(distance) ? host::Truncate(distance * MapSize2KmScale) : 0);
}

bool MapUtils::CalculatePostionAtScreenPos(const Vec3& target, const Vec3& center, Vec3& uiPos) {
  uiPos = Vec3(0);
  const auto bearing = Bearing(target, center);
  return bearing && PlaceIndicator(*bearing, uiPos);
}

bool MapUtils::CalculateMainUI2DDistAreaData(const Vec3& target, const Vec3& center, std::string& uiShowDistStr, Vec2& uiPivot,
                                             host::Quat& uiRot, Vec3& uiPos) {
  // All four results are reset first, so a false return leaves no values from an earlier call. The
  // pivot stays (0, 0) on success as well.
  uiShowDistStr.clear();
  uiPivot = Vec2(0);
  uiRot = host::Quat(1, 0, 0, 0);
  uiPos = Vec3(0);
  const auto bearing = Bearing(target, center);
  if (!bearing || !PlaceIndicator(*bearing, uiPos)) return false;
  uiShowDistStr = CalculateDistanceForUI(target, center);
  // The angle by which an arrow drawn pointing up has to turn, counter-clockwise. For a target to
  // the right, (1, 0), it is atan2(-1, 0), or -90 degrees.
  uiRot = host::FromEuler({0, 0, glm::degrees(std::atan2(-bearing->x, bearing->y))});
  return true;
}

void MapUtils::SetMaterialSrcDstBlendProperties(host::Material* material, int32_t srcBlendRGB, int32_t dstBlendRGB,
                                                int32_t srcBlendAlpha, int32_t dstBlendAlpha) {
  if (!material) return;
  material->SetInt(Property::SrcBlendID, srcBlendRGB);
  material->SetInt(Property::DstBlendID, dstBlendRGB);
  material->SetInt(Property::SrcBlendAlphaID, srcBlendAlpha);
  material->SetInt(Property::DstBlendAlphaID, dstBlendAlpha);
}

void MapUtils::SwitchMaterialSurfaceType(host::Material* material, bool Transparent) {
  SwitchMaterialSurfaceType_City(material, Transparent);
  // The null check is needed again, since the call above only logs a missing material and returns.
  // Going back to opaque leaves this colour in place.
  if (material && Transparent) material->SetColor("_BaseColor", {1, 1, 1, 0.3f});
}

void MapUtils::SwitchMaterialSurfaceType_City(host::Material* material, bool Transparent) {
  if (!material) return D::Error("SwitchMaterialSurfaceType material is null!");
  constexpr int32_t kZero = 0, kOne = 1, kSourceAlpha = 5, kOneMinusSourceAlpha = 10;
  material->SetInt(Property::SurfaceTypeID, Transparent);
  material->SetOverrideTag("RenderType", Transparent ? "Transparent" : "Opaque");
  // Both keywords choose other ways of blending, which would not fit the factors set below.
  material->DisableKeyword("_ALPHAPREMULTIPLY_ON");
  material->DisableKeyword("_ALPHAMODULATE_ON");
  material->Keyword("_SURFACE_TYPE_TRANSPARENT", Transparent);
  if (Transparent) {
    // Colour mixes by the source's alpha: at 0.3 the result is 0.3 of the object and 0.7 of what
    // lies behind. The alpha channel takes the source in full instead, so it is not scaled by
    // itself.
    SetMaterialSrcDstBlendProperties(material, kSourceAlpha, kOneMinusSourceAlpha, kOne, kOneMinusSourceAlpha);
    material->SetInt(Property::BlendModePreserveSpecularID, 0);
  } else {
    // One and zero let the object replace what is behind it. The short overload uses the same pair
    // for alpha.
    SetMaterialSrcDstBlendProperties(material, kOne, kZero);
  }
  // Depth writing and the queue are the same for both types, so a switch never changes when the
  // object is drawn.
  material->SetInt(Property::ZWriteID, 1);
  material->RenderQueue(3000);
}

}  // namespace SlgGame
