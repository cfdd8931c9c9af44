#pragma once
#include "resources/GameObjectResource.h"
#include "ui/framework/GameUIComponent.h"

namespace SlgGame {

// A face that moves, loaded by the name of its template and fitted into the control.
class GameAnimHead : public VlkGame::GameUIComponent {
 public:
  Action<> OnLoadEndCallBack;  // also when the same name is set again

  const std::string& PrefabName() const { return prefabName; }
  void PrefabName(const std::string& name);
  void LoadHead();
  void DisposeActor() { actor = nullptr; }

  void OnShow(const std::any& param) override;
  using GameUIComponent::Dispose;
  void Dispose() override {
    GameUIComponent::Dispose();
    DisposeActor();
  }

 private:
  void OnLoaded();

  std::unique_ptr<Velkin::Resources::GameObjectResource> actor;
  std::string prefabName;
};

}  // namespace SlgGame
