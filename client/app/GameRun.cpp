/*
 * Starts the game by making the default world and the start-up object, and takes everything down
 * again in a fixed order. Quitting is announced first, while the scene objects still exist to
 * answer it; then the scenes, the world, the assets and their bundles go, and the loading threads
 * last.
 */
#include "app/GameRun.h"

#include <stdexcept>

#include "engine/core/VlkRoot.h"
#include "host/assets/AssetBundle.h"
#include "host/assets/BuiltIn.h"
#include "host/assets/LoadRequest.h"
#include "host/base/InvokeEach.h"
#include "host/entities/World.h"
#include "host/objects/GameObject.h"
#include "host/objects/Loop.h"
#include "host/objects/Scene.h"
#include "resources/TheResources.h"

namespace SlgGame {

// The world is made and joined to the loop before the start-up object, so it is there when that
// object wakes.
GameRun::GameRun() : world_(std::make_unique<host::entities::World>(host::entities::kDefaultWorld)) {
  world_->JoinLoop(host::entities::World::Presents::AfterLateUpdate);
  auto* start = host::BuiltIn::Load<host::GameObject>("Launch/Start");
  if (!start) throw std::runtime_error("The package has no start-up object");
  host::GameObject::Instantiate(start);
}

GameRun::~GameRun() {
  host::InvokeEach(host::Application::Quitting());
  auto* resources = Velkin::Resources::TheResources();
  // Whoever waits for an asset goes on without it, and needs what he stands in for that.
  if (resources) resources->DoLeaveScene();
  host::Scene::UnloadAll();
  world_.reset();
  // The assets are cleared only after the scenes and the world that may use them are gone.
  if (resources) resources->ClearAll();
  host::AssetBundle::UnloadAll();
  host::LoadRequest::EndThreads();
}

}  // namespace SlgGame
