/*
 * Blends the town's light between two fixed sets of values, Noon and Dusk. OnEnable saves the
 * environment and the shadow distance, gathers lamps and smoke from the scene's roots and shows
 * the current state. Update then moves late_ towards what dusk asks for, and Show derives sun,
 * sky, fog, lamps and volume from late_. OnDisable puts the saved values back.
 */
#include "sample/hotfix/town/TownLight.h"

#include "host/base/Clock.h"
#include "host/draw/Light.h"
#include "host/draw/pipeline/PipelineAsset.h"
#include "host/draw/post/Volume.h"
#include "host/objects/GameObject.h"
#include "host/objects/Scene.h"
#include "host/particles/ParticleSystem.h"
#include "host/particles/ParticleSystemRenderer.h"
#include "render/quality/QualityMod.h"
#include "worldmap/view/environment/CSTimeOfDayPrefab.h"

using host::Environment;
using host::Vec3;

namespace SlgGame::Hotfix {
namespace {

// Show mixes these field by field through pointers to members, so a new field needs a value in
// both sets and a use in Show.
struct Hour {
  Vec3 sunAngles, sun, above, around, below, sky, haze, smoke;
  float hazeFrom, hazeTo;
};
constexpr Hour Noon{.sunAngles = {42, 48, 0},
                    .sun = {0.8f, 0.72f, 0.56f},
                    .above = {0.5f, 0.55f, 0.66f},
                    .around = {0.54f, 0.54f, 0.58f},
                    .below = {0.42f, 0.38f, 0.32f},
                    .sky = {0.2f, 0.48f, 0.86f},
                    .haze = {0.78f, 0.86f, 0.93f},
                    .smoke = {1, 1, 1},
                    .hazeFrom = 60,
                    .hazeTo = 420};
constexpr Hour Dusk{.sunAngles = {17, -78, 0},
                    .sun = {0.8f, 0.4f, 0.2f},
                    .above = {0.23f, 0.27f, 0.5f},
                    .around = {0.26f, 0.26f, 0.44f},
                    .below = {0.14f, 0.12f, 0.2f},
                    .sky = {0.02f, 0.04f, 0.3f},
                    .haze = {0.62f, 0.38f, 0.42f},
                    .smoke = {0.56f, 0.48f, 0.6f},
                    .hazeFrom = 30,
                    .hazeTo = 190};

}  // namespace

REGISTER(TownLight);

void TownLight::OnEnable() {
  found_ = Environment::Current();
  auto& pipeline = host::PipelineAsset::Current();
  foundShadowDistance_ = std::exchange(pipeline.shadowDistance, 80);
  // This and the light count aren't saved, because OnDisable takes them from the quality tier that
  // is current by then.
  pipeline.mainLightShadowmapResolution = 2048;
  pipeline.maxAdditionalLightsCount = 8;
  sky_ = new host::Material("skybox");
  for (host::Transform* root : gameObject()->scene()->Roots()) {
    // Lamps are found by name: a root called "Night", or a root's child "Night" or "Light".
    if (root->Name() == "Night") lamps_.emplace_back(root->gameObject());
    for (const char* part : {"Night", "Light"})
      if (host::Transform* lit = root->Find(part)) lamps_.emplace_back(lit->gameObject());
    if (auto* mapHours = root->GetComponent<Velkin::BigSceneFx::CSTimeOfDayPrefab>()) mapHours->Enabled(false);
    if (host::Transform* chimney = root->Find("Common_effect/Smoke")) {
      // The fires have burnt since the morning.
      auto* smoke = chimney->GetComponent<host::ParticleSystem>();
      // Ten seconds are run through at once, then Play goes on from there, so the smoke doesn't
      // begin at an empty chimney.
      smoke->Simulate(10);
      smoke->Play();
      smoke_ = chimney->GetComponent<host::ParticleSystemRenderer>()->SharedMaterial();
    }
  }
  Show();
}

void TownLight::OnDisable() {
  Environment::Current() = found_;
  auto& pipeline = host::PipelineAsset::Current();
  pipeline.shadowDistance = foundShadowDistance_;
  // The player may have chosen another tier meanwhile.
  if (const auto& tier = QualityMod::Inst().CurrentQuality) {
    pipeline.mainLightShadowmapResolution = tier->mainLightShadowmapResolution;
    pipeline.maxAdditionalLightsCount = tier->maxAdditionalLightsCount;
  }
  // The environment that used this sky was replaced above, so nothing set here still draws with
  // it.
  host::Destroy(sky_);
  // OnEnable appends, so a list left full would hold the lamps twice after the next enabling.
  lamps_.clear();
}

void TownLight::Update() {
  // The exact comparison works because the clamp below ends on exactly 0 or 1; from then on no
  // frame calls Show.
  if (late_ == (dusk ? 1 : 0)) return;
  late_ = std::clamp(late_ + host::Clock::DeltaTime() * (dusk ? 0.5f : -0.5f), 0.0f, 1.0f);
  Show();
}

void TownLight::Show() {
  // Softens both ends of the change: late_ 0.25 gives about 0.16, and 0.5 stays 0.5.
  float part = glm::smoothstep(0.0f, 1.0f, late_);
  auto now = [&](auto Hour::* value) { return glm::mix(Noon.*value, Dusk.*value, part); };
  auto color = [&](Vec3 Hour::* value) { return host::Color{now(value).r, now(value).g, now(value).b, 1}; };
  // The angles are mixed as plain numbers, so halfway the sun stands at {29.5, -15, 0}.
  transform()->EulerAngles(now(&Hour::sunAngles));
  GetComponent<host::Light>()->Color(color(&Hour::sun));
  sky_->SetColor("_SkyColor", color(&Hour::sky));
  for (const char* name : {"_HorizonColor", "_GroundColor"}) sky_->SetColor(name, color(&Hour::haze));
  if (smoke_) smoke_->SetColor("_BaseColor", color(&Hour::smoke));
  // The whole environment is replaced, so fields not named here take their defaults until
  // OnDisable restores found_.
  Environment::Current() = {.ambientMode = host::AmbientMode::Trilight,
                            .ambientSkyColor = color(&Hour::above),
                            .ambientEquatorColor = color(&Hour::around),
                            .ambientGroundColor = color(&Hour::below),
                            .skybox = sky_,
                            .fog = true,
                            .fogColor = color(&Hour::haze),
                            .fogStartDistance = now(&Hour::hazeFrom),
                            .fogEndDistance = now(&Hour::hazeTo)};

  // Lamps go by late_ itself, not the softened part: towards dusk they light after 1.2 seconds,
  // towards noon they go out after 0.8.
  for (const auto& lamp : lamps_)
    if (lamp) lamp->SetActive(late_ > 0.6f);
  GetComponent<host::Volume>()->Weight(part);
}

}  // namespace SlgGame::Hotfix
