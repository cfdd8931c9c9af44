#include "app/GameRun.h"

#include <stdexcept>

#include "engine/core/VlkRoot.h"
#include "host/assets/AssetBundle.h"
#include "host/assets/BuiltIn.h"
#include "host/base/InvokeEach.h"
#include "host/objects/GameObject.h"
#include "host/objects/Loop.h"
#include "host/objects/Scene.h"
#include "resources/ResourceManagerExtensions.h"

namespace SlgGame {

GameRun::GameRun() {
  auto* start = host::BuiltIn::Load<host::GameObject>("Launch/Start");
  if (!start) throw std::runtime_error("The package has no start-up object");
  host::GameObject::Instantiate(start);
}

GameRun::~GameRun() {
  host::InvokeEach(host::Application::Quitting());
  host::Scene::UnloadAll();
  if (auto* resources = Velkin::Resources::ResourceManagerExtensions::GetResourceManager(Velkin::Vlk::Root()))
    resources->ClearAll();
  host::AssetBundle::UnloadAll();
}

}  // namespace SlgGame
