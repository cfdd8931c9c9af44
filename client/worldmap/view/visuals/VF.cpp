/*
 * Finds the visual behind a handle and passes the call on to it. Creating one puts it into a
 * shared list, and the number that the list answers is the handle, which the visual also keeps.
 * Later calls go on when both numbers agree, so a call after DestroyGameObject has no effect as
 * long as the number isn't given out again. The list keeps a visual alive until DestroyGameObject
 * takes it out and leaves it to the manager, which may cache it.
 */
#include "worldmap/view/visuals/VF.h"

#include "engine/core/D.h"
#include "facade/BigScene.h"
#include "resources/TheResources.h"
#include "util/math/CVector3.h"
#include "worldmap/scene/Const.h"
#include "worldmap/scene/pools/IndexedList.h"
#include "worldmap/view/visuals/ATUtils.h"
#include "worldmap/view/visuals/IGameObjMgr.h"
#include "worldmap/view/visuals/SimpleGameObjParam.h"
#include "worldmap/view/visuals/components/Animation.h"
#include "worldmap/view/visuals/components/GameObjectRender.h"

namespace Velkin::BigSceneFx::View {

using VlkGame::D;

namespace {

IndexedList<std::shared_ptr<IGameObj>>& UsedObjList() {
  static auto* list = new IndexedList<std::shared_ptr<IGameObj>>(1024);
  return *list;
}

IAnimation* AnimationOf(int handle) {
  IGameObj* obj = VF::GetSafeObj(handle);
  return obj ? obj->GetAnimationInterface() : nullptr;
}

// The offset counts from the ground and is left out where no height is asked for or found. With
// the ground at 105 and an offset of 2 the height becomes 107, whatever y came in.
Vec3 Placed(Vec3 position, bool calcHeight, float heightOffset) {
  if (float ground = position.y; calcHeight && Facade::Common::GetHeight(position.x, position.z, ground))
    position.y = ground + heightOffset;
  return position;
}

}  // namespace

// Bit 62 marks the group, the type starts at bit 50, the id at bit 8 and the index at bit 0. Type
// 1, id 5 and index 2 give 0x4004000000000502. An index above 255 runs into the bits of the id.
int64_t VF::GetKeyForMapObj(int mapObjType, int64_t objId, uint32_t index) {
  int64_t id = objId <= IDCheckLimit ? objId : objId / 1'000'000;
  return 0x4000000000000000 | int64_t(mapObjType) << 50 | id << 8 | index;
}

// The index has 14 bits, so up to 16383, before the entity's id begins. Layer 1, entity 2 and
// index 3 give 0x2000400000008003.
int64_t VF::GetKeyForLayerEntity(int layerId, int entityId, uint32_t index) {
  return 0x2000000000000000 | int64_t(layerId) << 46 | int64_t(entityId) << 14 | index;
}

// The child's id must stay below 2^28 (268435456) to keep clear of the root's, which is shifted by
// 28 bits.
int64_t VF::GetKeyForCollapsibleModel(int64_t rootObjId, int64_t childObjId) {
  return 0x3000000000000000 | rootObjId << 28 | childObjId;
}

int VF::CreateGameObject(uint32_t componentsMask, int64_t key) {
  const IGameObjectArchetype* archetype = ATUtils::GetArchetype(componentsMask);
  std::shared_ptr<IGameObj> obj = archetype ? IGameObjMgr::Inst().Instantiate(*archetype, key) : nullptr;
  if (!obj) return 0;
  // Adding moves the pointer away, so the reference is taken while obj still holds it.
  IGameObj& made = *obj;
  return made.Handle = UsedObjList().Add(std::move(obj));
}

int VF::CreateCommonlyGameObject(CommonlyGameObjType type, int64_t key) {
  constexpr uint32_t render = ATUtils::COM_GameObjectRender, click = ATUtils::COM_ClickInfo, animation = ATUtils::COM_Animation,
                     colour = ATUtils::COM_GameObjectMaterialEffect;
  // In the order of CommonlyGameObjType, whose value is the index here; a new kind needs its mask
  // at the same place.
  static constexpr uint32_t kMasks[] = {render,
                                        render | colour,
                                        render | animation,
                                        render | ATUtils::COM_Particle,
                                        render | ATUtils::COM_Line,
                                        render | click | animation,
                                        render | click,
                                        ATUtils::COM_BatchingObjectRender,
                                        render | animation | colour};
  // As an unsigned number -1 becomes 4294967295, so one comparison turns away negative kinds as
  // well.
  if (uint32_t(type) >= std::size(kMasks)) throw std::invalid_argument("CreateCommonlyGameObject " + ToText(type));
  return CreateGameObject(kMasks[size_t(type)], key);
}

void VF::DestroyGameObject(int& handle, bool enableCache, bool InloadingExit) {
  IGameObj* there = UsedObjList()[handle].get();
  if (!there) {
    handle = 0;
    return;
  }
  // When the visual bears another number, it isn't this caller's to end, and the handle is left as
  // it is.
  if (!CheckHandle(*there, handle)) return;
  // Without a name nothing comes that could call back.
  if (InloadingExit && there->IsLoading() && !there->ResName().empty()) return void(there->EndsOnceLoaded = true);
  // The local pointer keeps the visual alive through Destroy. Both numbers are cleared before
  // that, so whatever Destroy calls finds the handle already invalid, and so does the caller if it
  // fails.
  std::shared_ptr<IGameObj> obj = UsedObjList().Remove(handle);
  obj->Handle = handle = 0;
  try {
    IGameObjMgr::Inst().Destroy(obj.get(), enableCache);
  } catch (...) {
    D::Error("[VF.DestroyGameObject]ex=" + host::ExceptionText());
  }
}

bool VF::CheckHandle(const IGameObj& obj, int handle) {
  if (obj.Handle != handle) D::Error("CheckHandle Error");
  return obj.Handle == handle;
}

IGameObj* VF::GetSafeObj(int handle) {
  IGameObj* obj = UsedObjList()[handle].get();
  if (!obj || obj->Handle == handle) return obj;
  D::Error("GetSafeObj CheckHandle Error: {0} != {1} Name={2}", obj->Handle, handle, obj->Name);
  return nullptr;
}

void VF::SetParam(int handle, const SimpleGameObjParam& param) {
  IGameObj* obj = GetSafeObj(handle);
  if (!obj) return;
  if (param.HasResName()) obj->ResName(param.ResName());
  // World values follow the local ones, so where a record has both, the world value is the last
  // one asked for.
  obj->LocalPosition(param.LocalPosition());
  obj->LocalRotation(param.LocalRotation());
  if (param.HasRotation()) obj->Rotation(param.Rotation());
  if (param.HasPosition()) obj->Position(param.Position());
  if (param.HasScale()) obj->Scale(param.Scale());
  if (param.HasLoadPriority()) obj->LoadPriority(param.LoadPriority());
  if (param.HasLayer()) obj->Layer(param.Layer());
}

bool VF::SetResName(int handle, const std::string& resName) {
  IGameObj* obj = GetSafeObj(handle);
  if (!obj || !obj->Render() || obj->ResName() == resName) return false;
  obj->ResName(resName);
  return true;
}

std::string VF::GetResName(int handle) {
  IGameObj* obj = GetSafeObj(handle);
  return obj ? obj->ResName() : "";
}

void VF::Load(int handle, Func<void, int> callback) {
  if (IGameObj* obj = GetSafeObj(handle)) obj->Load(false, std::move(callback));
}

bool VF::IsLoaded(int handle) {
  IGameObj* obj = GetSafeObj(handle);
  return obj && obj->IsLoaded();
}

// The asset's own progress fills the first 0.8, and 1 waits for IsLoaded: an asset at 0.5 gives
// 0.4.
float VF::GetProgress(int handle) {
  IGameObj* obj = GetSafeObj(handle);
  if (obj && obj->IsLoaded()) return 1;
  auto* resources = Resources::TheResources();
  return obj && resources && !obj->ResName().empty() ? 0.8f * resources->GetAssetLoadingProgress(obj->ResName()) : 0;
}

int VF::GetVersion(int handle) {
  IGameObj* obj = GetSafeObj(handle);
  return obj ? obj->Version() : -1;
}

void VF::SetDelayDestroyTime(int handle, float delayDestroyTime) {
  if (IGameObj* obj = GetSafeObj(handle)) obj->DelayDestroyTime = delayDestroyTime;
}

bool VF::IsVisible(int handle) {
  IGameObj* obj = GetSafeObj(handle);
  return obj && obj->Visible();
}

bool VF::IsRenderVisible(int handle) {
  IGameObj* obj = GetSafeObj(handle);
  return obj && obj->RenderVisible();
}

void VF::SetPosition(int handle, const Vec3& position, bool calcHeight, float heightOffset) {
  if (IGameObj* obj = GetSafeObj(handle)) obj->Position(Placed(position, calcHeight, heightOffset));
}

void VF::SetLocalPosition(int handle, const Vec3& position, bool calcHeight, float heightOffset) {
  if (IGameObj* obj = GetSafeObj(handle)) obj->LocalPosition(Placed(position, calcHeight, heightOffset));
}

void VF::SetPosition(int handle, const Zoruv::CVector3& position, float heightOffset) {
  // The offset is added here because Placed drops it when no ground height is asked for.
  SetPosition(handle, {position.x, position.y + heightOffset, position.z}, false, 0);
}

Vec3 VF::GetPosition(int handle) {
  IGameObj* obj = GetSafeObj(handle);
  return obj ? obj->Position() : Const::InvalidPos;
}

Vec3 VF::GetLocalPosition(int handle) {
  IGameObj* obj = GetSafeObj(handle);
  return obj ? obj->LocalPosition() : Const::InvalidPos;
}

int VF::GetLayer(int handle) {
  IGameObj* obj = GetSafeObj(handle);
  return obj ? obj->Layer() : 0;
}

void VF::AttachTo(int handle, int targetObjHandle) {
  IGameObj *obj = GetSafeObj(handle), *target = GetSafeObj(targetObjHandle);
  if (obj && target) obj->AttachTo(*target);
}

void VF::AttachTo(int handle, host::GameObject* target) {
  IGameObj* obj = GetSafeObj(handle);
  if (!obj || !target || !obj->Render()) return;
  // Taken after the checks, so an early return has nothing to give back. If attaching throws, the
  // point is released here.
  GameObjectBindingPoint* point = GameObjectBindingPoint::Get(target->transform());
  try {
    obj->AttachTo(point);
  } catch (...) {
    GameObjectBindingPoint::Release(point);
    throw;
  }
}

host::GameObject* VF::TryGetGameObject(int handle) {
  IGameObj* obj = GetSafeObj(handle);
  return obj ? obj->TryGetGameObject() : nullptr;
}

std::span<const Ref<host::Renderer>> VF::TryGetGameRenderers(int handle) {
  IGameObj* obj = GetSafeObj(handle);
  auto* render = obj ? obj->GetArchetypeComponent<GameObjectRender>() : nullptr;
  if (!render) return {};
  // The span owns nothing, so it has to be used before the visual lets go of these renderers.
  return render->GetAllRenderers();
}

void VF::CrossfadeAnimation(int handle, const std::string& name, float fadeTime) {
  if (IAnimation* animation = AnimationOf(handle)) animation->CrossFade(name, fadeTime);
}

void VF::PlayAnimation(int handle, const std::string& name) {
  float time;
  PlayAnimation(handle, name, time);
}

void VF::PlayAnimation(int handle, const std::string& name, float& time) {
  // Set first, so the caller gets a defined time even without an animation. A failure is logged
  // and goes no further, unlike in CrossfadeAnimation.
  time = 0;
  try {
    if (IAnimation* animation = AnimationOf(handle)) animation->PlayAnimation(name, time);
  } catch (...) {
    D::Error("PlayAnimation {0}, {1}, exception:{2}", handle, name, host::ExceptionText());
  }
}

void VF::StopAnimation(int handle) {
  if (IAnimation* animation = AnimationOf(handle)) animation->Stop();
}

void VF::SetAnimationSpeed(int handle, float speed) {
  if (IAnimation* animation = AnimationOf(handle)) animation->PlaySpeed(speed);
}

bool VF::IsAnimationPlaying(int handle, const std::string& name) {
  IAnimation* animation = AnimationOf(handle);
  return animation && (name.empty() ? animation->IsPlaying() : animation->IsPlayingAnimation(name));
}

void VF::SetLinePositions(int handle, LinePoints posList, bool duplicate, std::vector<bool> ignoreHeight,
                          std::vector<int> segmentIndexs) {
  if (IGameObj* obj = GetSafeObj(handle)) obj->SetLinePositions(std::move(posList), duplicate, ignoreHeight, segmentIndexs, 0);
}

}  // namespace Velkin::BigSceneFx::View
