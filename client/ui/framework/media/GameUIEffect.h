#pragma once
#include <optional>

#include "resources/GameObjectResource.h"
#include "ui/framework/GameUIComponent.h"

class UIEffectScale;

namespace VlkGame {

// Puts an effect into a screen, by the name of its template, and draws it between the screen's canvases. What is set
// before it has loaded counts as soon as it has. It hides with the screen; whoever wants it at the next opening shows it.
class GameUIEffect : public GameUIComponent {
 public:
  Action<const std::string&> OnLoadEndCallBack;
  bool IgnoreLowQualityLoadCheck = false;
  bool showPlaySound = true;   // loads when the control shows
  bool loadPlaySound = false;  // for the owner

  const std::string& PrefabName() const { return prefabName_; }
  void PrefabName(const std::string& name);
  void PrefabNameSpecialSound(const std::string& name);  // shows it, too
  GameObject* ActorGameObject() const { return actor_ ? actor_->GameObject() : nullptr; }
  bool EffectVisible() const { return ActorGameObject() && ActorGameObject()->ActiveSelf(); }
  void EffectVisible(bool visible);
  // Whether the Mask3Ds around it cut it.
  bool Maskable() const { return maskable_; }
  void Maskable(bool maskable);
  void OnForceResHide() { loadResOnHide_ = true; }  // loads also while the control is hidden

  void SetLayer(int layer);
  void SetOrder(int order);
  void SetOrderWithCanvas(int order);                                // each part keeps its offset
  void SetIsUseDefultOrder(bool flag) { isUseDefultOrder_ = flag; }  // offsets as the artist set them
  void SetRotation(float yaw, float pitch, float roll);              // degrees
  void SetScale(float uniform) { SetScale(uniform, uniform, uniform); }
  void SetScale(float x, float y, float z);
  void SetAutoHide(float seconds);
  void Refresh();       // from its start
  void ForceRefersh();  // and in its order anew
  void StopParticleSystem();
  void HideSelf();
  void DisposeActor();
  void addSound() {}  // an effect brings its own

  void OnInit() override;
  void OnShow(const std::any& param) override;
  void OnHide() override;
  void OnCanvasEnableChange(bool enable) override;
  using GameUIComponent::Dispose;
  void Dispose() override;

 private:
  bool HasBegun() const;  // to load what it should show
  void Load();
  void Loaded();
  UIEffectScale* Scale() const;  // none without an instance

  std::unique_ptr<Velkin::Resources::GameObjectResource> actor_;
  std::string prefabName_;
  Ref<UIEffectScale> effScale_;
  bool loadResOnHide_ = false, isUseDefultOrder_ = false, maskable_ = false;
  std::optional<int> order_, layer_;  // asked for before it was there
  std::optional<host::Quat> rotation_;
  host::Vec3 scale_{1};
};

}  // namespace VlkGame
