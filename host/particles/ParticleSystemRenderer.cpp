#include "host/particles/ParticleSystemRenderer.h"

#include "host/draw/DrawList.h"
#include "host/objects/GameObject.h"
#include "host/particles/ParticleSystem.h"
#include "host/particles/SpriteMask.h"

namespace host {

REGISTER(ParticleSystemRenderer);

ParticleSystem* ParticleSystemRenderer::System() const {
  if (!system_) system_ = GetComponent<ParticleSystem>();
  return system_;
}

Bounds ParticleSystemRenderer::Bounds() const {
  ParticleSystem* system = System();
  if (!system || system->particles_.empty()) return {transform()->Position()};
  const Mat4& world = transform()->World();
  host::Bounds box = host::Bounds::Between(system->low_, system->high_);
  if (!system->main_.worldSpace) box = box.Transformed(world);
  system->LooksOverLife();
  box.extents += system->largest_ * system->largestLook_ * glm::length(Vec3(world[0])) * 0.71f;  // half a square's diagonal
  return box;
}

void ParticleSystemRenderer::Collect(DrawList& list) {
  ParticleSystem* system = System();
  if (mode_ == Mode::None || !system || system->particles_.empty() || !list.Begin(*this, Bounds())) return;
  const Mat4 &world = transform()->World(), &camera = list.Viewer().cameraToWorld;
  float half = glm::length(Vec3(world[0])) / 2;
  Vec3 right = half * (mode_ == Mode::Billboard ? Vec3(camera[0]) : Vec3(1, 0, 0));
  Vec3 up = half * (mode_ == Mode::Billboard ? Vec3(camera[1]) : Vec3(0, 0, 1));
  const Vec3 rising = right + up, falling = right - up;
  const glm::mat4x3 place(world);
  const bool moves = !system->main_.worldSpace;
  const auto& looks = system->LooksOverLife();

  auto add = [&] {
    SpriteVertex* const quads = list.AddSprites(nullptr, MaterialToDraw(), system->particles_.size(), /*byMaterial=*/true);
    SpriteVertex* corner = quads;
    for (const ParticleSystem::Particle& one : system->particles_) {
      float life = std::max(1 - one.remainingLifetime / one.startLifetime, 0.0f) * ParticleSystem::kLookSteps;
      const auto* look = &looks[size_t(int(life))];
      float between = life - float(int(life)), size = one.startSize * (look->size + (look[1].size - look->size) * between);
      Vec4 tint = (look->color + (look[1].color - look->color) * between) *
                      Vec4(one.startColor.r, one.startColor.g, one.startColor.b, one.startColor.a) +
                  0.5f;
      Color32 color{uint8_t(tint.r), uint8_t(tint.g), uint8_t(tint.b), uint8_t(tint.a)};
      Vec3 middle =
          moves ? place[0] * one.position.x + place[1] * one.position.y + place[2] * one.position.z + place[3] : one.position;
      *corner++ = {middle - rising * size, color, {0, 0}};
      *corner++ = {middle - falling * size, color, {0, 1}};
      *corner++ = {middle + rising * size, color, {1, 1}};
      *corner++ = {middle + falling * size, color, {1, 0}};
    }
    return std::span(quads, corner);
  };
  if (!insideMask_) return void(add());
  for (const SpriteMask* mask : SpriteMask::All())
    if (mask->CountsFor(*this)) mask->Cut(add());
}

void ParticleSystemRenderer::Fields(FieldList& f) {
  Renderer::Fields(f);
  f("mode", mode_), f("visibleInsideMask", insideMask_);
}

}  // namespace host
