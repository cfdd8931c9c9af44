#include "sample/hotfix/map/Pick.h"

#include "army/managers/ArmyManager.h"
#include "host/draw/Camera.h"
#include "host/objects/GameObject.h"
#include "host/physics/Collider.h"
#include "render/quality/CSWorldObjClickInfo.h"
#include "sample/hotfix/map/MapMod.h"
#include "ui/framework/CameraUtils.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/display/CommonObjectContent.h"
#include "worldmap/objects/kinds/client/CreateSeat.h"
#include "worldmap/objects/kinds/client/InstanceObjMod.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/scene/Scene.h"
#include "worldmap/scene/layers/Layer.h"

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
    if (away < nearest) nearest = away, found = common->Data();
  }
  return found;
}

}  // namespace

ObjectDataBase* FindOnMap(int64_t id) {
  if (IFakeObj* fake = MapObjMgrMod::Inst().GetFakeObj(id)) return fake->MapObj();
  return MapObjMgrMod::Inst().GetObject(id);
}

// Armies stand before what they besiege. On open land a tap may miss them by a little: their last rows march far behind the first.
ObjectDataBase* Pick(Vec2 point, bool armies) {
  constexpr float kNearArmies = 1.2f;
  const auto& army = ECS::Zarn::ArmyManager::Inst();
  auto& scene = *MapMod::Engine().Active;
  const host::Ray ray = CameraUtils::ScreenPointToRayExtend(scene.Camera(), Vec3(point, 0));
  Vec3 ground;
  armies = armies && scene.GetRayHitGroundPos(ray, ground);
  if (armies)
    if (auto* hit = FindOnMap(army.RaycastArmy(ray.origin, ray.direction, ground))) return hit;
  auto hits = host::Physics::RaycastAll(ray);
  std::ranges::sort(hits, {}, &host::RaycastHit::distance);
  for (const auto& hit : hits)
    if (auto* info = hit.collider->gameObject()->GetComponentInParent<World::CSWorldObjClickInfo>()) {
      const bool isSeat = info->dataType == MapConst::ClickType_CreateSeat;
      ObjectDataBase* object = isSeat ? InstanceObjMod::Inst().SeatMgr->GetObject(info->dataId) : FindOnMap(info->dataId);
      if (object && Shows(*object)) return object;
    }
  if (std::vector<int64_t> near; armies) {
    army.RaycastArmys(ray.origin, ray.direction, ground, near, kNearArmies);
    for (int64_t id : near)
      if (auto* missed = FindOnMap(id)) return missed;
  }
  return PickIcon(point);
}

}  // namespace SlgGame::Hotfix
