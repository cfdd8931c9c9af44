#pragma once
// Figures have an ambient light of their own. It holds for all shaders until somebody sets another.
#include <span>

#include "host/objects/Component.h"

namespace Velkin::BigSceneFx {
class AmbientProfiles;
}

struct RoleAmbient {
  static void Flat(const host::Color& color);
  // Up to seven vectors; the figures of screens have their own.
  static void Gradient(std::span<const host::Vec4> vectors, bool forScreens);
  static void Apply(const Velkin::BigSceneFx::AmbientProfiles& profile);
};

// Sets it in every frame, but not while its screen is closed: another one may show its figures.
class RoleLight : public host::Component {
  DESCRIBE(RoleLight, host::Component)

 public:
  enum class COLOR_TYPE { SINGLE, ACTOR_TRIANGLE, UI_TRIANGLE };

  COLOR_TYPE colorType = COLOR_TYPE::SINGLE;
  host::Color roleAmbientColor;
  host::Color roleAmbientSkyColor, roleAmbientEquatorColor, roleAmbientGroundColor;

  void Fields(host::FieldList& f) override;

 protected:
  unsigned Passes() const override { return host::kUpdate | host::kOnlyOnShow; }
  void Update() override;
};

// For scenes without the map's ambient modules: puts a profile's surroundings in force each time it is enabled.
class AmbientApplyer : public host::Component {
  DESCRIBE(AmbientApplyer, host::Component)

 public:
  Ref<Velkin::BigSceneFx::AmbientProfiles> mDstProfile;

  void Fields(host::FieldList& f) override;

 protected:
  void OnEnable() override;
};
