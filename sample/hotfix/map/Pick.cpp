#include "sample/hotfix/map/Pick.h"

#include "army/managers/ArmyManager.h"
#include "game/LayerConst.h"
#include "host/draw/Camera.h"
#include "host/objects/GameObject.h"
#include "host/physics/Collider.h"
#include "render/quality/CSWorldObjClickInfo.h"
#include "sample/hotfix/home/HomeMod.h"
#include "sample/hotfix/map/MapMod.h"
#include "ui/framework/CameraUtils.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/display/CommonObjectContent.h"
#include "worldmap/objects/kinds/castle/MapCastle.h"
#include "worldmap/objects/kinds/client/CreateSeat.h"
#include "worldmap/objects/kinds/client/InstanceObjMod.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/scene/Scene.h"
#include "worldmap/scene/layers/Layer.h"

using ECS::Zarn::ArmyManager;
using host::Vec2;
using host::Vec3;
using Velkin::BigSceneFx::View::VF;

namespace SlgGame::Hotfix {
namespace {

bool HasIcon(const CommonContent& content) { return content.BaseResProxy->UIProxy->Have3DHead(EHeadUIType::LodCommonIconStatic); }

// From afar most models are hidden, though a tap still meets them.
bool Shows(const ObjectDataBase& object) {
  const auto* content = dynamic_cast<const CommonContent*>(object.baseContent);
  const int model = content ? content->BaseResProxy->ModelHandle() : 0;
  return VF::IsInvalid(model) || VF::IsRenderVisible(model) || HasIcon(*content);
}

ObjectDataBase* PickModel(const host::Ray& ray) {
  auto hits = host::Physics::RaycastAll(ray);
  std::ranges::sort(hits, {}, &host::RaycastHit::distance);
  for (const auto& hit : hits)
    if (auto* info = hit.collider->gameObject()->GetComponentInParent<World::CSWorldObjClickInfo>()) {
      const bool isSeat = info->dataType == MapConst::ClickType_CreateSeat;
      ObjectDataBase* object = isSeat ? InstanceObjMod::Inst().SeatMgr->GetObject(info->dataId) : FindOnMap(info->dataId);
      if (object && Shows(*object)) return object;
    }
  return nullptr;
}

// A tap may miss them by a little: their last rows march far behind the first.
ObjectDataBase* PickNearArmy(const host::Ray& ray, const Vec3& ground) {
  std::vector<int64_t> near;
  ArmyManager::Inst().RaycastArmys(ray.origin, ray.direction, ground, near, 1.2f);
  for (int64_t id : near)
    if (auto* army = FindOnMap(id)) return army;
  return nullptr;
}

// Icons stand for the hidden models.
ObjectDataBase* PickIcon(Vec2 point) {
  const host::Camera& camera = *MapMod::Engine().Active->Camera();
  float nearest = 0.035f * float(camera.PixelRect().height);
  ObjectDataBase* found = nullptr;
  std::vector<Velkin::BigSceneFx::Content*> shown;
  MapModMain::Inst().LayerMapObject->CollectShowingContent(shown, ~0u, true);
  for (auto* content : shown) {
    const auto* common = dynamic_cast<CommonContent*>(content);
    if (!common || !HasIcon(*common)) continue;
    const float away = glm::distance(Vec2(camera.WorldToScreenPoint(common->GetPosition())), point);
    if (away < nearest) {
      nearest = away;
      found = common->Data();
    }
  }
  return found;
}

}  // namespace

ObjectDataBase* FindOnMap(int64_t id) {
  if (IFakeObj* fake = MapObjMgrMod::Inst().GetFakeObj(id)) return fake->MapObj();
  return MapObjMgrMod::Inst().GetObject(id);
}

ObjectDataBase* Pick(Vec2 point, bool armies) {
  auto& scene = *MapMod::Engine().Active;
  const host::Ray ray = CameraUtils::ScreenPointToRayExtend(scene.Camera(), Vec3(point, 0));
  Vec3 ground;
  const bool onGround = scene.GetRayHitGroundPos(ray, ground);
  armies &= onGround && scene.Camera()->CullingMask() & 1 << LayerConst::Layer_MapActor;  // the open castle hides them
  // Armies stand before what they besiege.
  ObjectDataBase* found = armies ? FindOnMap(ArmyManager::Inst().RaycastArmy(ray.origin, ray.direction, ground)) : nullptr;
  if (!found) found = PickModel(ray);
  if (!found && armies) found = PickNearArmy(ray, ground);
  if (!found) found = PickIcon(point);
  return !found && onGround && HomeMod::Inst().Covers(ground) ? MapCastle::MyCastle : found;
}

}  // namespace SlgGame::Hotfix
