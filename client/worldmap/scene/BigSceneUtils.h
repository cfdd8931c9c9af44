#pragma once
#include <span>
#include <vector>

#include "worldmap/scene/Const.h"

namespace host {
class GameObject;
class LineRenderer;
}  // namespace host
namespace Zoruv {
class CVector3;
}

namespace Velkin::BigSceneFx {

struct ViewLodConfig;

// Main thread only.
struct BigSceneUtils {
  static constexpr float LINE_SAMPLE_HEIGHT_STEP = 2, LINE_SAMPLE_HEIGHT_STEP_INV = 0.5f;
  static float MarchLineHeightOffset;

  // The server counts in hundredths, and its y is z here. Without `calcHeight` the height is that of the flat terrain.
  static Vec3 MsgMapPosToClientPosV3(int x, int y, bool calcHeight);
  static void MsgMapPosToClientPosV3(Zoruv::CVector3& pos, int x, int y);  // its height stays
  static void ClientPosToMsgMapPos(const Vec3& pos, int& x, int& y);
  static void ClientPosToMsgMapPos(const Zoruv::CVector3& pos, int& x, int& y);
  // Objects stand wherever they are put: there is no grid to snap to.
  static void CorrectPosition(Vec3& position, int width, int height) {}

  // The view distance at which a view level from 1 to 6 ends.
  static float GetViewLodDist(int viewLod);
  static void OnSceneQualityChanged();
  static float VIEW_LOD2Value, VIEW_LOD4Value, VIEW_LOD6Value;  // as GetViewLodDist last gave them; -1 before
  // Throws std::out_of_range where the loaded map has none.
  static const ViewLodConfig& GetViewLodConfig(int index);

  // Gives the line these points, raised by the offset. `updateHeight` puts them on the ground, and with `generateHeightPoints`
  // it gets more wherever the ground between them rises or falls.
  static void SetLineRenderData(host::LineRenderer* line, std::span<const Vec3> points, bool updateHeight,
                                bool generateHeightPoints, float heightOffset);
  static void SetLineRenderData(host::LineRenderer* line, const Vec3& start, const Vec3& end, bool updateHeight,
                                bool generateHeightPoints, float heightOffset);
  static void SetLineRenderData(host::LineRenderer* line, std::span<const Vec3> points, int count, bool updateHeight,
                                bool generateHeightPoints, float heightOffset);
  // Follows the ground but for the marked points; between its ends it runs `midPathOffset` above it.
  static void SetLineRenderData(host::LineRenderer* line, std::span<const Vec3> points, const std::vector<bool>& ignoreHeight,
                                int count, float heightOffset, float midPathOffset);

  // What a tap on the object means.
  static void AddClickInfo(host::GameObject* object, int dataType, int64_t id1, int64_t id2);
  static void ClearClickInfo(host::GameObject* object, bool destroy);
  static void AddBoxColliderInfo(host::GameObject* object, int width, int height);

  static void SetAutuUpdateTouchZoomingSpeed(bool autoUpdate);
  static void ManualSetTouchZoomingSpeed(float speed, bool cloasAutoUpdate);
  // On the camera's current profile: the first two only on the world map's, the third on any but an instance's.
  static void SetMaxViewDist(float dist);
  static void SetMinViewDist(float dist);
  static void SetMinMaxViewDist(float minDist, float maxDist);
  static void SetCameraRebound(float reboundDistMin, float reboundDistMax);
};

}  // namespace Velkin::BigSceneFx
