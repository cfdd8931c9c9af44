#pragma once
// How the map's code reaches visuals: by handles. Keep exactly one variable for each, since a freed number is the next one given.
//
//   if (VF::IsInvalid(handle)) handle = VF::CreateCommonlyGameObject(kind, VF::GetKeyForMapObj(type, id, 0));
//   if (VF::GetVersion(handle) != version) VF::SetParam(handle, param), VF::SetVersion(handle, version);
//   VF::AttachTo(handle, root), VF::SetVisible(handle, true), VF::Load(handle, loaded);
//   ...
//   VF::Detach(handle), VF::DestroyGameObject(handle, true, true);
//
// With a handle that names nothing, calls do nothing and answer a neutral value. Main thread only.
#include <string>

#include "host/base/Action.h"
#include "worldmap/view/ViewMath.h"
#include "worldmap/view/visuals/LinePoints.h"

namespace host {
class GameObject;
class Renderer;
}  // namespace host
namespace SlgGame {
struct MaterialEffectParameterInfo;
}
namespace Zoruv {
class CVector3;
}

namespace Velkin::BigSceneFx::View {

class IGameObj;
class MapLodFSMParam;
class SimpleGameObjParam;

enum class CommonlyGameObjType : int32_t {
  NormalGameObject,
  NormalGameObjectWithChangeColor,
  AnimationGameObject,
  ParticleGameObject,
  LineRenderGameObject,
  AnimationGameObjectWithClick,
  NormalGameObjectWithClick,
  BatchingGameObject,
  AnimationGameObjectWithChangeColor,
};

class VF {
 public:
  // A visual with a positive key can wait in the cache for that key to be created again; -1 asks for none.
  static constexpr int KEY_GROUP_FROM_MAPOBJ = 1, KEY_GROUP_FROM_LAYER = 2, KEY_GROUP_COLLAPSIBLE_MODEL = 3;
  static constexpr int64_t IDCheckLimit = int64_t(1) << 42;  // greater ids lose their last six digits
  static int64_t GetKeyForMapObj(int mapObjType, int64_t objId, uint32_t index);
  static int64_t GetKeyForLayerEntity(int layerId, int entityId, uint32_t index);
  static int64_t GetKeyForCollapsibleModel(int64_t rootObjId, int64_t childObjId);

  // The mask's bits are those of ATUtils. 0 where there is no visual to be had.
  static int CreateGameObject(uint32_t componentsMask, int64_t key);
  static int CreateCommonlyGameObject(CommonlyGameObjType type, int64_t key);
  // Sets the handle to 0. With `InloadingExit` one that is still loading stays as it is: end it from its load's callback.
  static void DestroyGameObject(int& handle, bool enableCache, bool InloadingExit);
  static bool IsValid(int handle) { return handle > 0; }
  static bool IsInvalid(int handle) { return handle < 1; }
  static bool CheckHandle(const IGameObj& obj, int handle);
  static IGameObj* GetSafeObj(int handle);

  // Local position and rotation are reset where the record has none.
  static void SetParam(int handle, const SimpleGameObjParam& param);
  static bool SetResName(int handle, const std::string& resName);  // whether that is a change
  static std::string GetResName(int handle);
  // The callback gets the handle, also where the load failed; at once where there is nothing to load.
  static void Load(int handle, Func<void, int> callback);
  static bool IsLoaded(int handle);
  static float GetProgress(int handle);
  static int GetVersion(int handle);  // -1 until it is set, which a visual from the cache has behind it
  static void SetVersion(int handle, int version);
  static void SetDelayDestroyTime(int handle, float delayDestroyTime);
  static void SetMapLodFSMParam(int handle, MapLodFSMParam* param);
  static void Pause(int handle);
  static void Resume(int handle);

  static void SetVisible(int handle, bool visible);
  static bool IsVisible(int handle);
  static void SetRenderVisible(int handle, bool visible);
  static bool IsRenderVisible(int handle);
  static void SetChildVisible(int handle, const std::string& child, bool visible);
  static void SetLineVisiable(int handle, bool visible);
  static void SetTransparent(int handle, float alpha);
  static void SetOpaque(int handle);
  static void FadeIn(int handle, float duration);
  static void FadeOut(int handle, float duration);

  // With `calcHeight`, so far above the ground, where there is any.
  static void SetPosition(int handle, const Vec3& position, bool calcHeight, float heightOffset);
  static void SetLocalPosition(int handle, const Vec3& position, bool calcHeight, float heightOffset);
  static void SetPosition(int handle, const Zoruv::CVector3& position, float heightOffset);
  static Vec3 GetPosition(int handle);
  static Vec3 GetLocalPosition(int handle);
  static void SetRotation(int handle, const Quat& quat);
  static void SetScale(int handle, const Vec3& scale);
  static void SetScale(int handle, float scale) { SetScale(handle, Vec3(scale)); }
  static int GetLayer(int handle);
  static void SetLayer(int handle, int layer);
  static void AttachTo(int handle, int targetObjHandle);  // which must be loaded
  static void AttachTo(int handle, host::GameObject* target);
  static void Detach(int handle);

  static void SetClickInfo(int handle, int dataType, int64_t id1, int64_t id2);
  static host::GameObject* TryGetGameObject(int handle);
  static std::span<const Ref<host::Renderer>> TryGetGameRenderers(int handle);

  // A name without "@" means the clip "Template@name".
  static void CrossfadeAnimation(int handle, const std::string& name, float fadeTime);
  static void PlayAnimation(int handle, const std::string& name);
  static void PlayAnimation(int handle, const std::string& name, float& time);
  static void StopAnimation(int handle);
  static void SetAnimationSpeed(int handle, float speed);
  static bool IsAnimationPlaying(int handle, const std::string& name);  // without a name: any
  static void PlayParticle(int handle);
  static void SetParticleSpeed(int handle, float speed);

  static void SetLinePositions(int handle, LinePoints posList, bool duplicate, std::vector<bool> ignoreHeight = {},
                               std::vector<int> segmentIndexs = {});
  static void SetLinePositions(int handle, RoutePoints posList, bool duplicate, bool isSegment, float midPathOffset);
  static void SetLineCenterPositions(int handle, const Vec3& pos);

  static void DoMove(int handle, const Vec3& endPos, float duration, Func<void> complete);
  static void DoLocalMove(int handle, const Vec3& endPos, float duration, Func<void> complete);
  static void DoRotation(int handle, const Vec3& endPos, float duration, Func<void> complete);
  static void DoLocalRotation(int handle, const Vec3& endPos, float duration, Func<void> complete);
  static void DoScale(int handle, const Vec3& endPos, float duration, Func<void> complete);
  static void DoJump(int handle, const Vec3& endPos, float jumpPower, int jumpNum, float duration, Func<void> complete);

  static void AddMaterialEffect(int handle, const SlgGame::MaterialEffectParameterInfo& effInfo);
  static void ClearMaterialEffect(int handle, bool destroyComponent);
  static void ChangeColor(int handle, const host::Color& color, float saturation);
  static void SetZOffset(int handle, float offset);

  // For batched visuals, before each load.
  static void SetCanOverride(int handle, bool canOverride);
  static void SetCanFall(int handle, bool canFall);
  static void SetCanFire(int handle, bool canFire);
  static void SetResType(int handle, int resType);
};

}  // namespace Velkin::BigSceneFx::View
