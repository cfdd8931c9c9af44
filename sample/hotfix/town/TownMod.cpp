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

void TownMod::TakeDown() {
  wanted_ = false;
  if (scene_) host::Scene::Unload(scene_);
}

}  // namespace SlgGame::Hotfix
