/*
 * Moves a tour about the world map and finds what is on the screen there. Input and waiting go
 * through the tour, whose frames let the map load and the camera move; the lookups read the
 * scenes, the registry and the camera directly and take no frame. Entering and zooming both end in
 * Settle, so that a picture or a tap afterwards meets a view at rest.
 */
#include "sample/tour/frame/OnTheMap.h"

#include "facade/Message.h"
#include "host/objects/Scene.h"
#include "messages/game/map_sync.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"
#include "worldmap/view/camera/SlgCamera.h"

namespace Map = Velkin::BigSceneFx;
using host::Vec2;
using host::Vec3;

namespace sample {

void OnTheMap::Enter() {
  tour_.ToServerList();
  tour_.Tap("UI-ServerList.prefab", "Bottom/Enter");
  UntilItStands();
}

void OnTheMap::UntilItStands() {
  tour_.Until("the map has loaded", [&] { return tour_.Node(kScreen, "Play"); }, 60);
  Settle();
}

Map::CameraControlComponent& OnTheMap::Camera() {
  // Nothing is checked on the way, so the map's scene must exist by now.
  return *Map::BigSceneFxExtensions::GetBigSceneFx(Velkin::Vlk::Root())->Camera->GetComponent<Map::CameraControlComponent>();
}

Vec3 OnTheMap::GroundUnder(Vec2 point) {
  Vec3 ground(0);
  Scene().GetScreenGroundPos(Vec3(point, 0), ground);
  return ground;
}

std::vector<host::GameObject*> OnTheMap::Seen(const std::string& name) {
  auto aside = [](host::GameObject* object) {
    // 0 is the middle of the screen and 1 its edge, on either axis: on a screen 1280 wide, x = 960
    // gives 0.5.
    return glm::abs(Tour::PointOf(object->transform()->Position()) / Tour::Middle() - 1.0f);
  };
  std::vector<host::GameObject*> seen;
  auto scenes = host::Scene::All();
  // The kept scene is added only if the list lacks it, or its objects would be found twice.
  if (std::ranges::count(scenes, host::Scene::Kept()) == 0) scenes.push_back(host::Scene::Kept());
  for (host::Scene* scene : scenes)
    for (host::Transform* root : scene->Roots())
      for (host::Transform* node : root->gameObject()->GetComponentsInChildren<host::Transform>(false))
        if (host::GameObject* object = node->gameObject(); node->Name().starts_with(name) && object->ActiveInHierarchy())
          if (aside(object).x < 1 && aside(object).y < 1) seen.push_back(object);
  std::ranges::sort(seen, {}, [&](host::GameObject* object) { return glm::length(aside(object)); });
  return seen;
}

std::vector<SlgGame::MapObjBase*> OnTheMap::InView(SlgGame::eMapObjType type) {
  auto aside = [](SlgGame::MapObjBase* object) { return glm::abs(Tour::PointOf(object->Position()) / Tour::Middle() - 1.0f); };
  std::vector<SlgGame::MapObjBase*> seen;
  const auto& all = SlgGame::MapObjMgrMod::Inst().AllMapObjs();
  for (int slot = 0; slot < all.IndexedListCount(); ++slot)
    if (auto* object = all[slot]; object && object->ObjType() == type && object->IsLoadedAndVisible())
      if (aside(object).x < 1 && aside(object).y < 1) seen.push_back(object);
  std::ranges::sort(seen, {}, [&](SlgGame::MapObjBase* object) { return glm::length(aside(object)); });
  return seen;
}

void OnTheMap::Cue(const std::string& name) {
  auto cue = SlgGame::Message::CSDoActionCallBack::New();
  cue->ParamsList({name});
  SlgGame::Facade::Message::PushMsg(cue);
  tour_.Wait(0.2f);
}

void OnTheMap::See(const std::string& sight) {
  tour_.TapText("Sights");
  tour_.TapText(sight);
}

void OnTheMap::WheelTo(float distance) {
  bool in = Camera().ViewDist() > distance;
  // The direction is fixed at the start, and the loop ends once the distance has crossed to the
  // other side, so it may overshoot by part of a notch.
  for (int notches = 0; (Camera().ViewDist() > distance) == in; ++notches) {
    tour_.Check(notches < 200, "the wheel zooms");
    tour_.Wheel(Tour::Middle(), in ? 1 : -1);
    tour_.Wait(0.1f);
  }
  Settle();
}

void OnTheMap::Settle() {
  host::Vec4 last(-1);
  tour_.Until("the view rests", [&] {
    host::Vec4 now(Camera().ViewPos(), Camera().ViewDist());
    // Rest means two looks in a row with exactly the same place and distance; the -1 makes the
    // first look fail.
    return std::exchange(last, now) == now;
  });
  tour_.Wait(2);
}

}  // namespace sample
