/*
 * Builds one small tree with two objects called "hand" and one called "self", and checks search,
 * bind points, layers and parent names on it.
 */
#include "engine/core/GameObjectUtil.h"

#include "host/objects/GameObject.h"
#include "host/objects/Scene.h"

using host::GameObject;
using VlkGame::Utils::GameObjectUtil;

namespace {

TEST(GameObjectUtil, FindsByNameDepthFirst) {
  GameObject* army = GameObject::Create("army");
  GameObject* hero = GameObject::Create("hero", army->transform());
  GameObject* hand = GameObject::Create("hand", hero->transform());
  // Nearer to the army than the first hand, yet found later, since the search goes through all of
  // hero first.
  GameObject* other = GameObject::Create("hand", army->transform());
  GameObject::Create("self", army->transform());
  EXPECT_EQ(GameObjectUtil::GetGameObjectByName(army, "hand"), hand);
  EXPECT_EQ(GameObjectUtil::GetGameObjectByName(other, "hand"), other);
  EXPECT_EQ(GameObjectUtil::GetBindPoint(army, "self"), army->transform());
  EXPECT_EQ(GameObjectUtil::GetBindPoint(army, "foot"), nullptr);
  GameObjectUtil::SetLayer(army, 5);
  EXPECT_EQ(hand->Layer(), 5);
  // The text passed in is kept, and the parents are appended to it.
  std::string names = "hand";
  GameObjectUtil::GetParentName(hand, names);
  EXPECT_EQ(names, "hand/hero/army");
  host::Scene::UnloadAll();
}

}  // namespace
