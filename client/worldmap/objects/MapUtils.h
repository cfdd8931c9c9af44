#pragma once
// The map's measures and small sums. The server counts in hundredths of a unit, and its y is the map's z.
#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "host/base/Math.h"

namespace host {
class Material;
}

namespace SlgGame {

class ObjectDataBase;
namespace Message {
class Vector2Msg;
template <class T>
class Held;
}  // namespace Message

struct MapUtils {
  using Vec2 = host::Vec2;
  using Vec3 = host::Vec3;

  static constexpr int32_t TileSize = 100, TileCountAxis = 14, ServerViewRadius = 10;
  static constexpr float TerrainFlat = 105, WorldSize = 1400, MapSize2KmScale = 0.5f;
  static constexpr host::Rect ValidWorldRect{0, 0, WorldSize, WorldSize};
  static constexpr Vec3 ColliderRing_LocalPos{0, 0.1f, 0};
  static host::Rect BigMapCameraMoveRange_Near, BigMapCameraMoveRange_Far;
  static float BigMapCameraReboundingTime, EnterHomeExtendDist;
  static float WorldCenterX, WorldCenterZ;
  static std::array<int32_t, 3> ShowMarhLineCount;  // from the best quality down

  static constexpr int32_t Server_ObjectType_Castle = 1, Server_ObjectType_ResMine = 2, Server_ObjectType_ResMonster = 3,
                           Server_ObjectType_ResMarch = 4;
  static constexpr float MoveArmyLine_H_Offset = 0.1f, MarchLine_H_Offset = 0.05f, ColliderRing_H_Offset = 0.1f,
                         CastleColliderRingRadius = 0.8f;
  static constexpr bool MapWithHeight = true;
  static constexpr int32_t ClickType_MyArmy = 1, ClickType_MyCastle = 2, ClickType_OtherArmy = 3, ClickType_OtherCastle = 4,
                           ClickType_Npc = 5, ClickType_ResMine = 6, ClickType_Monster = 7, ClickType_HomeBuilding = 20;
  static constexpr int32_t Object_HideReason_ClientViewportCulling = 1, Object_HideReason_ServerViewportNotContain = 2,
                           Object_HideReason_ServerRemoved = 3, Object_HideReason_ClientClear = 4;

  static void SetWorldCenter(float wcx, float wcz) {
    WorldCenterX = wcx;
    WorldCenterZ = wcz;
  }
  static Vec3 LogicPosToRenderPos(Vec2 logicPos) { return {logicPos.x - WorldCenterX, TerrainFlat, logicPos.y - WorldCenterZ}; }
  static Vec2 RenderPosToLogicPos(const Vec3& renderPos) { return {renderPos.x + WorldCenterX, renderPos.z + WorldCenterZ}; }
  static Vec3 MsgMapPosToClientPosV3(int32_t x, int32_t y) { return {float(x) * 0.01f, TerrainFlat, float(y) * 0.01f}; }
  static Vec2 MsgMapPosToClientPosV2(int32_t x, int32_t y) { return {float(x) * 0.01f, float(y) * 0.01f}; }
  // None counts as (0, 0).
  static Vec3 MsgMapPosToClientPosV3(const Message::Vector2Msg* msgPos);
  static Vec2 MsgMapPosToClientPosV2(const Message::Vector2Msg* msgPos);
  // These cut off what is less than a hundredth.
  static void ClientPosToMsgMapPos(Vec2 pos, int32_t& x, int32_t& y);
  static void ClientPosToMsgMapPos(const Vec3& pos, int32_t& x, int32_t& y) { ClientPosToMsgMapPos(Vec2(pos.x, pos.z), x, y); }
  static Message::Held<Message::Vector2Msg> ClientPosToMsgMapPos(const Vec3& pos);
  static bool IsValidPos(float x, float z) { return x >= 0 && x < WorldSize && z >= 0 && z < WorldSize; }
  static bool IsValidPos(const Vec3& pos) { return IsValidPos(pos.x, pos.z); }
  // The corner of one of the server's cells, which it counts row by row.
  static Vec3 ServerViewID2WorldPos(int32_t serverViewId);

  // From ZoomProfiles::Default.
  static float GetMoveCityDist();
  static float GetSelectMarchDist();
  static float GetSelectScoutDist();
  static float GetSelectHeroDist();
  static float GetAllianceBuildingDist();
  static float GetDefaultOutSideDist();
  static float GetDefaultInSideDist();
  static float GetDefaultFocusHeroDist();
  static Vec3 GetFaceToNPCCamAniStartPosOffset();
  static float GetFaceToNPCCamAniDuraction();
  static float GetFaceToNPCCamAniStartAngle();
  static float GetFaceToNPCCamAniEndAngle();
  static Vec3 GetDialogToNPCCamAniStartPosOffset();
  static Vec3 GetDialogToNPCCamAniEndPosOffset();
  static float GetDialogToNPCCamAniStartAngle();
  static float GetDialogToNPCCamAniEndAngle();
  static float GetDialogToNPCCamAniDuraction();

  static int32_t GetShowIconLod() { return 3; }
  // From MapLodProfiles::Default, which a restart may replace. Levels are 1 to 4; any other is logged and taken for 4.
  static float GetLodDist(int32_t lod);
  static float GetCameraMaxDist() { return GetLodDist(4); }
  static float GetBigMapCameraMinDist();
  static int32_t GetShowMarchLineCount();

  // The stamina for an attack after `costCnt` others. Only the second may be below 0.
  static int32_t GetCurCostTili(int32_t costCnt, int32_t monsterDeployId);
  static int32_t GetCurNpcCostTili(int32_t costCnt, int32_t costTili);

  // The text in a colour (hex digits without "#"); unchanged without one.
  static std::string ParseColorText(std::string_view text, std::string_view colorValue);
  static std::string GetObjectShowName(ObjectDataBase* objData, bool isCross = false) { return PassingShowName(objData, isCross); }
  // The same, but only until the next call.
  static const std::string& PassingShowName(ObjectDataBase* objData, bool isCross = false);
  static std::string GetHeroHeadFrameIconRound(int32_t quality);
  static std::string GetImgBg(int32_t quality);

  // The corners of the outline, around the screen's centre, along which the pointers to things out of view stand.
  static std::vector<Vec2> IndicatorFrame;
  static std::string CalculateDistanceForUI(const Vec3& target, const Vec3& center);
  // False while the target is in view.
  static bool CalculatePostionAtScreenPos(const Vec3& target, const Vec3& center, Vec3& uiPos);
  static bool CalculateMainUI2DDistAreaData(const Vec3& target, const Vec3& center, std::string& uiShowDistStr, Vec2& uiPivot,
                                            host::Quat& uiRot, Vec3& uiPos);

  static void SetMaterialSrcDstBlendProperties(host::Material* material, int32_t srcBlend, int32_t dstBlend) {
    SetMaterialSrcDstBlendProperties(material, srcBlend, dstBlend, srcBlend, dstBlend);
  }
  static void SetMaterialSrcDstBlendProperties(host::Material* material, int32_t srcBlendRGB, int32_t dstBlendRGB,
                                               int32_t srcBlendAlpha, int32_t dstBlendAlpha);
  static void SwitchMaterialSurfaceType(host::Material* material, bool Transparent);
  // Leaves the colour as it is.
  static void SwitchMaterialSurfaceType_City(host::Material* material, bool Transparent);
};

}  // namespace SlgGame
