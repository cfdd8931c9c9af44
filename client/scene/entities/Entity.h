/*
 * Keeps the state of one entity and passes whatever concerns its scene object to the renderer
 * provider, which is one of its own components. BuildComponents has to run before the calls that
 * need the provider. Load opens a task and tells the components to begin; the provider ends it
 * through CompleteLoadResource, which tells them of the object, completes the task and raises the
 * events.
 */
#pragma once
#include <optional>

#include "scene/entities/IEntity.h"

namespace VelkinImpl::Entities {

// Made with make_shared; VlkSceneEntityExtensions::AddEntity does that and the rest.
class Entity final : public Velkin::Scenes::Base::BaseUpdatedContainer<Velkin::Entities::VlkEntityComponent>,
                     public Velkin::Scenes::IEntity {
  using Vec3 = host::Vec3;
  using Quat = host::Quat;

 public:
  // Starts the components before it takes the next id, so ID() is still 0 in their Start. Ids
  // count up from 1.
  explicit Entity(const Velkin::Common::Archetype* archetype);
  // Finds the renderer provider.
  void BuildComponents();
  using BaseUpdatedContainer::GetComponent;

  int ID() const override { return id; }
  const std::string& Name() const override { return name_; }
  void Name(std::string name) override { name_ = std::move(name); }
  IVlkContainer* Scene() const override { return scene_; }
  void Scene(IVlkContainer* scene) override { scene_ = scene; }
  float CollisionRadius() const override { return collisionRadius_; }
  void CollisionRadius(float radius) override { collisionRadius_ = radius; }

  Velkin::Scenes::IRendererProvider* RendererProvider() const override { return provider_; }
  bool IsLoaded() const override { return provider_ && provider_->IsLoaded(); }
  Vec3 Position() const override { return Provider().Position(); }
  void Position(const Vec3& position) override { Provider().Position(position); }
  Vec3 LocalPosition() const override { return Provider().LocalPosition(); }
  void LocalPosition(const Vec3& position) override { Provider().LocalPosition(position); }
  Quat Rotation() const override { return Provider().Rotation(); }
  void Rotation(const Quat& rotation) override { Provider().Rotation(rotation); }
  Quat LocalRotation() const override { return Provider().LocalRotation(); }
  void LocalRotation(const Quat& rotation) override { Provider().LocalRotation(rotation); }
  Vec3 Orientation() const override;
  void Orientation(const Vec3& direction) override;
  Vec3 Scale() const override { return Provider().Scale(); }
  void Scale(const Vec3& scale) override { Provider().Scale(scale); }
  bool Visible() const override { return Provider().Visible(); }
  void Visible(bool visible) override { Provider().Visible(visible); }
  int Layer() const override { return Provider().Layer(); }
  void Layer(int layer) override { Provider().Layer(layer); }
  int InitLayer() const override { return Provider().InitLayer(); }
  void InitLayer(int layer) override { Provider().InitLayer(layer); }
  void ResetLayer() override;

  STTask<> Load(bool reload) override;
  // Already false when the load events are raised, so a listener may start another load.
  bool IsLoading() const override { return loadingTcs.has_value(); }
  Velkin::Resources::LoadPriority LoadPriority() const override { return priority_; }
  void LoadPriority(Velkin::Resources::LoadPriority priority) override { priority_ = priority; }
  void CompleteLoadResource() override;
  Action<>& OnLoadResource() override { return _onLoadResource; }
  Action<IEntity*>& OnLoadResourceObj() override { return _onLoadResourceObj; }

  bool Paused() const override { return paused; }
  void Pause() override;
  void Resume() override;

  void Update() override;
  void LateUpdate() override;
  void OnLeaveScene() override;
  void Destroy() override;

 private:
  Velkin::Scenes::IRendererProvider& Provider() const;
  void RaiseLoaded();
  void TellAll(void (Velkin::Entities::VlkEntityComponent::*call)());

  static int idCounter;
  int id = 0;
  // pausedInLoad_ marks a pause that came during a load, to be repeated when the object is there.
  // destroying_ is up while Destroy runs: a nested Destroy returns at once, and a Load gets a task
  // that never completes.
  bool paused = false, pausedInLoad_ = false, destroying_ = false;
  Action<> _onLoadResource;
  Action<IEntity*> _onLoadResourceObj;
  // Filled from Load until the load completes or the entity is destroyed. A second Load in that
  // time throws.
  std::optional<STTaskCompletionSource<>> loadingTcs;
  // The answer of Orientation while nothing is loaded. Only Orientation sets it, Rotation does
  // not.
  Vec3 mOri = host::kForward;
  // loadedName_ is the name at the last load, also where that one found nothing. If the two
  // differ, the next Load replaces the object.
  std::string name_, loadedName_;
  IVlkContainer* scene_ = nullptr;
  float collisionRadius_ = 0;
  // Not owned, and not cleared when the components go: a provider without components is how Load
  // knows a removed entity.
  Velkin::Scenes::IRendererProvider* provider_ = nullptr;
  Velkin::Resources::LoadPriority priority_{};
};

}  // namespace VelkinImpl::Entities
