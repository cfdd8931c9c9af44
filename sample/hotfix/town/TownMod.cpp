#include "sample/hotfix/town/TownMod.h"

#include "facade/Game.h"
#include "game/launch/VideoBackground.h"
#include "host/objects/GameObject.h"
#include "host/objects/Scene.h"
#include "sample/hotfix/town/TownLife.h"
#include "sample/hotfix/town/TownLight.h"
#include "util/CommonUtil.h"

using host::GameObject;

namespace SlgGame::Hotfix {

TownMod& TownMod::Inst() {
  static TownMod inst;
  return inst;
}

void TownMod::Build() {
  if (std::exchange(wanted_, true)) return;
  CommonUtil::LoadSceneAsync("Town.scene", true, {this, &TownMod::Stands});
}

void TownMod::Stands() {
  host::Scene* scene = host::Scene::Find("Town");
  if (!wanted_) return host::Scene::Unload(scene);
  scene_ = scene;
  if (GameObject* camera = GameObject::Find("/Camera")) camera->AddComponent<TownLife>();
  if (GameObject* sun = GameObject::Find("/Sun")) sun->AddComponent<TownLight>();
  // The launch picture goes; without a video that ever played, it would ignore the second word alone.
  Facade::Game::OnVideoBgStateChange(VideoBgStatus::Hide);
  Facade::Game::OnVideoBgStateChange(VideoBgStatus::Remove);
}

void TownMod::Dispose() {
  marches_ = 0;
  TakeDown();
}

void TownMod::TakeDown() {
  wanted_ = false;
  if (scene_) host::Scene::Unload(scene_);
}

void TownMod::March() {
  if (!scene_) return;
  const GameObject* troops = nullptr;
  std::vector<host::Vec3> way;
  for (host::Transform* root : scene_->Roots()) {
    if (root->Name() == "March") troops = root->gameObject();
    if (root->Name() == "Road")
      for (host::Transform* point : root->Children()) way.push_back(point->Position());
  }
  if (!troops || way.size() < 2) return;
  GameObject* march = GameObject::Instantiate(troops, host::Vec3(0), host::Quat(1, 0, 0, 0));
  host::Scene::Move(march, scene_);
  march->AddComponent<TownMarch>()->way = std::move(way);
  march->SetActive(true);
  ++marches_;
}

}  // namespace SlgGame::Hotfix
