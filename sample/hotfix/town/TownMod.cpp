#include "sample/hotfix/town/TownMod.h"

#include "facade/Game.h"
#include "game/GameState.h"
#include "game/launch/VideoBackground.h"
#include "host/objects/GameObject.h"
#include "host/objects/Scene.h"
#include "sample/hotfix/town/TownLife.h"
#include "sample/hotfix/town/TownLight.h"
#include "util/CommonUtil.h"

using host::GameObject;
using host::Vec3;

namespace SlgGame::Hotfix {

TownMod& TownMod::Inst() {
  static TownMod inst;
  return inst;
}

void TownMod::Build() {
  wanted_ = true;
  for (const auto& root : std::exchange(hidden_, {}))
    if (root) root->SetActive(true);
  if (scene_) folk_.Come(Vec3(0), 1);
  // A player in a hurry wants it again before it has come.
  if (!scene_ && !std::exchange(loading_, true)) CommonUtil::LoadSceneAsync("Town.scene", true, {this, &TownMod::Stands});
}

void TownMod::Stands() {
  loading_ = false;
  host::Scene* scene = host::Scene::Find("Town");
  if (!wanted_) return host::Scene::Unload(scene);
  scene_ = scene;
  // Of this scene: the camera and the sun of a show-case that has just closed stand until the frame ends.
  for (host::Transform* root : scene->Roots()) {
    if (root->Name() == "Camera") root->gameObject()->AddComponent<TownLife>();
    if (root->Name() == "Sun") root->gameObject()->AddComponent<TownLight>();
  }
  folk_.Come(Vec3(0), 1);
  // The launch picture goes; without a video that ever played, it would ignore the second word alone.
  Facade::Game::OnVideoBgStateChange(VideoBgStatus::Hide);
  Facade::Game::OnVideoBgStateChange(VideoBgStatus::Remove);
}

// For the game the player is outside, where its people rest.
void TownMod::Update() {
  if (folk_.AreThere() && GameState::HomeState() == EHomeState::OutHome) HomeAIMod::Inst().UpdateAgent();
}

void TownMod::Hide() {
  wanted_ = false;
  folk_.Leave();
  if (!scene_) return;
  for (host::Transform* root : scene_->Roots())
    if (root->gameObject()->ActiveSelf()) hidden_.emplace_back(root->gameObject())->SetActive(false);
}

void TownMod::Dispose() {
  wanted_ = loading_ = false;
  folk_.Leave();
  hidden_.clear();
  if (host::Scene* scene = std::exchange(scene_, nullptr)) host::Scene::Unload(scene);
}

}  // namespace SlgGame::Hotfix
