#include "sample/hotfix/town/TownLight.h"

#include "host/base/Clock.h"
#include "host/draw/Renderer.h"
#include "host/draw/pipeline/PipelineAsset.h"
#include "host/objects/GameObject.h"

using host::Color;
using host::Environment;
using host::PipelineAsset;
using host::Vec3;

namespace SlgGame::Hotfix {
namespace {

constexpr float Seconds = 2, ShadowDistance = 72;

struct Hour {
  Vec3 sunAngles, sun, above, around, below, sky, haze;
  float hazeFrom, hazeTo;
};
constexpr Hour Noon{{48, 52, 0},
                    {0.80f, 0.74f, 0.60f},
                    {0.46f, 0.51f, 0.60f},
                    {0.44f, 0.45f, 0.50f},
                    {0.32f, 0.30f, 0.25f},
                    {0.33f, 0.58f, 0.88f},
                    {0.82f, 0.90f, 0.95f},
                    60,
                    420};
constexpr Hour Evening{{15, 108, 0},
                       {0.85f, 0.42f, 0.20f},
                       {0.25f, 0.27f, 0.46f},
                       {0.27f, 0.24f, 0.38f},
                       {0.15f, 0.13f, 0.18f},
                       {0.10f, 0.12f, 0.38f},
                       {0.72f, 0.44f, 0.42f},
                       32,
                       190};

}  // namespace

REGISTER(TownLight);

void TownLight::Dusk(bool dusk) {
  host::GameObject* sun = host::GameObject::Find("/Sun");
  if (auto* light = sun ? sun->GetComponent<TownLight>() : nullptr) light->wanted_ = dusk;
}

void TownLight::OnEnable() {
  sky_ = new host::Material("skybox");
  volume_ = GetComponent<host::Volume>();
  lamps_.clear();
  for (host::Light* lamp : host::GameObject::Find("/Lanterns")->GetComponentsInChildren<host::Light>()) lamps_.emplace_back(lamp);
  flame_ = lamps_.at(0)->GetComponent<host::Renderer>()->SharedMaterial();
  found_ = Environment::Current();
  foundShadowDistance_ = std::exchange(PipelineAsset::Current().shadowDistance, ShadowDistance);
  foundLamps_ = std::exchange(PipelineAsset::Current().maxAdditionalLightsCount, int(lamps_.size()));
  Apply();
}

void TownLight::OnDisable() {
  Environment::Current() = found_;
  PipelineAsset::Current().shadowDistance = foundShadowDistance_;
  PipelineAsset::Current().maxAdditionalLightsCount = foundLamps_;
  host::Destroy(sky_);
}

void TownLight::Update() {
  if (late_ == wanted_) return;
  float step = host::Clock::DeltaTime() / Seconds;
  late_ = late_ < wanted_ ? std::min(late_ + step, wanted_) : std::max(late_ - step, wanted_);
  Apply();
}

void TownLight::Apply() {
  float t = glm::smoothstep(0.0f, 1.0f, late_), lit = glm::smoothstep(0.5f, 1.0f, late_);
  auto now = [&](auto Hour::* value) { return glm::mix(Noon.*value, Evening.*value, t); };
  auto color = [](Vec3 c) { return Color{c.r, c.g, c.b, 1}; };
  transform()->EulerAngles(now(&Hour::sunAngles));
  GetComponent<host::Light>()->Color(color(now(&Hour::sun)));

  Environment& environment = Environment::Current() = {};
  environment.ambientMode = host::AmbientMode::Trilight;
  environment.ambientSkyColor = color(now(&Hour::above));
  environment.ambientEquatorColor = color(now(&Hour::around));
  environment.ambientGroundColor = color(now(&Hour::below));
  environment.fog = true;
  environment.fogColor = color(now(&Hour::haze));
  environment.fogStartDistance = now(&Hour::hazeFrom), environment.fogEndDistance = now(&Hour::hazeTo);
  environment.skybox = sky_;
  sky_->SetColor("_SkyColor", color(now(&Hour::sky)));
  sky_->SetColor("_HorizonColor", environment.fogColor), sky_->SetColor("_GroundColor", environment.fogColor);

  flame_->SetColor("_EmissionColor", color(Vec3(1, 0.8f, 0.4f) * lit));
  for (host::Light* lamp : lamps_) lamp->Intensity(0.75f * lit);
  volume_->Weight(lit);
}

}  // namespace SlgGame::Hotfix
