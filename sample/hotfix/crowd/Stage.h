#pragma once
#include <functional>

#include "ecs/helper/EntityHelper.h"
#include "ecs/rendering/MaterialEffect.h"
#include "host/draw/light/Environment.h"
#include "host/objects/DataAsset.h"
#include "host/objects/Transform.h"

namespace SlgGame::Hotfix {

class CrowdCurves : public host::DataAsset {
  DESCRIBE(CrowdCurves, host::DataAsset)

 public:
  void Fields(host::FieldList& f) override;

  std::optional<ECS::CurveData> sideways, upwards, dash, swell;
  ECS::MatEffectData flash, rim;
};

// The field, its camera, and all that an act has put on it.
class Stage {
 public:
  using Entity = ECS::Entity;
  using Vec3 = host::Vec3;
  static constexpr host::Color Blue{0.22f, 0.45f, 0.9f}, Red{0.86f, 0.22f, 0.18f}, Gold{1, 0.78f, 0.2f},
      Violet{0.65f, 0.35f, 0.95f};

  Stage();
  ~Stage();
  void Update();
  // Destroys what the last act made.
  void Clear();

  static Vec3 At(float x, float z, float up = 0) { return {x, ECS::EntityHelper::GetSceneHeight(x, z) + up, z}; }
  static ECS::EntityManager& Entities() { return ECS::WorldSystem::Inst()->Entities(); }
  static ECS::CommandBuffer& Later() { return ECS::WorldSystem::Inst()->CreateCommandBuffer(); }
  void Look(const Vec3& at, float distance, float pitch);
  void Zoom() { zoom_ = zoom_ == 1 ? 4.5f : 1; }
  // All that Put has made has one parent.
  void ToggleHidden();
  // Figures are then drawn by SSkinnedMeshRender, and nothing else is.
  static void Lean(bool lean);

  Entity Put(const char* asset, const Vec3& at, float heading = 180, const host::Color& color = {},
             ECS::EAssetType type = ECS::EAssetType::Renderer);
  Entity Rider(const Vec3& at, float heading, const host::Color& color);
  static void Play(Entity figure, const char* clip, float offset = 0);
  // A template is played as a scene object, anything else as entities.
  Entity Effect(std::string_view asset, ECS::EntityHelper::PlayEffectParams param);
  void StopEffects();
  Entity Mark(const ECS::EntityHelper::CreateResParams& param);
  host::GameObject* Scenery(const std::string& name);
  // At once, and then again and again until the act ends.
  void Every(float seconds, std::function<void()> step);

  // Baked once.
  ECS::Blob<ECS::BlobCurve> sideways, upwards, dash, swell;
  ECS::BlobMatEffect flash, rim;

 private:
  struct Beat {
    float seconds, due;
    std::function<void()> step;
  };
  template <class T>
  T* Load(const std::string& name);

  host::Environment found_ = host::Environment::Current();
  float foundShadowDistance_;
  Ref<host::Material> sky_;
  Ref<host::GameObject> field_, scenery_;
  Ref<host::Transform> camera_;
  std::vector<std::string> loaded_;
  Entity root_;
  std::vector<Entity> effects_, marks_;
  std::vector<Beat> beats_;
  Vec3 at_{0};
  float distance_ = 10, pitch_ = 30, zoom_ = 1, zoomed_ = 1;
};

}  // namespace SlgGame::Hotfix
