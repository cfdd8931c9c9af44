/*
 * Loads a head by its prefab name and hangs it under the control. PrefabName and OnShow both lead
 * to LoadHead, which drops the former actor first; OnLoaded then fits the new head in and reports
 * it.
 */
#include "worldmap/objects/heads/bubbles/GameAnimHead.h"

namespace SlgGame {

void GameAnimHead::PrefabName(const std::string& name) {
  if (name == prefabName) return OnLoadEndCallBack();
  prefabName = name;
  // While the control is hidden only the name is kept, and OnShow loads it.
  if (Visible() && !name.empty()) LoadHead();
}

void GameAnimHead::OnShow(const std::any& param) {
  GameUIComponent::OnShow(param);
  if (!prefabName.empty() && !(actor && actor->GameObject() && actor->Name() == prefabName)) LoadHead();
}

void GameAnimHead::LoadHead() {
  DisposeActor();
  actor = std::make_unique<Velkin::Resources::GameObjectResource>();
  actor->Priority = Velkin::Resources::LoadPriorityDef::UI;
  actor->OnResLoaded += {this, &GameAnimHead::OnLoaded};
  actor->Name(prefabName);
  actor->Load();
}

void GameAnimHead::OnLoaded() {
  GameObject* head = actor ? actor->GameObject() : nullptr;
  if (!head || !gameObject) return;
  host::Transform* place = head->transform();
  place->Parent(gameObject->transform(), false);
  // "Dust.prefab" becomes "Dust"; a name without a dot is kept whole.
  head->Name(prefabName.substr(0, prefabName.rfind('.')));
  place->LocalScale(host::Vec3(1));
  place->LocalPosition(host::Vec3(0));
  head->SetActive(true);
  if (place->rectTransform() && Widget()) place->rectTransform()->SizeDelta(Widget()->Size());
  Visible(true);
  OnLoadEndCallBack();
}

}  // namespace SlgGame
