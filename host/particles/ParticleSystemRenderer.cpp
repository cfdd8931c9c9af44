/*
 * Turns the living particles of the system on the same object into squares for the draw list, four
 * corners each. Bounds gives the box that Collect hands to the list, and nothing is built when the
 * list declines it. Collect then writes the squares once, or with masking once for each open
 * window, which cuts its own copy to size. Positions may be in the object's space or the world's,
 * but sizes follow the object's scale in both cases.
 */
#include "host/particles/ParticleSystemRenderer.h"

#include <bit>

#include "host/base/Lanes.h"
#include "host/draw/DrawList.h"
#include "host/objects/GameObject.h"
#include "host/particles/ParticleSystem.h"
#include "host/particles/SpriteMask.h"

namespace host {

REGISTER(ParticleSystemRenderer);

ParticleSystem* ParticleSystemRenderer::System() const {
  // Looked up at first need and kept; while there is none, each call looks again.
  if (!system_) system_ = GetComponent<ParticleSystem>();
  return system_;
}

Bounds ParticleSystemRenderer::Bounds() const {
  ParticleSystem* system = System();
  if (!system || system->particles_.empty()) return {transform()->Position()};
  const Mat4& world = transform()->World();
  host::Bounds box = host::Bounds::Between(system->low_, system->high_);
  if (!system->main_.worldSpace) box = box.Transformed(world);
  // Called for its effect, since the result is dropped: it has to come before largestLook_ is
  // read.
  system->LooksOverLife();
  box.extents += system->largest_ * system->largestLook_ * glm::length(Vec3(world[0])) * 0.71f;  // half a square's diagonal
  return box;
}

void ParticleSystemRenderer::Collect(DrawList& list) {
  ParticleSystem* system = System();
  if (mode_ == Mode::None || !system || system->particles_.empty() || !list.Begin(*this, Bounds())) return;
  const Mat4 &world = transform()->World(), &camera = list.Viewer().cameraToWorld;
  // The length of the x axis stands for the scale as a whole, here as in Bounds, so both must
  // change together.
  float half = glm::length(Vec3(world[0])) / 2;
  Vec3 right = half * (mode_ == Mode::Billboard ? Vec3(camera[0]) : Vec3(1, 0, 0));
  Vec3 up = half * (mode_ == Mode::Billboard ? Vec3(camera[1]) : Vec3(0, 0, 1));
  auto add = [&] {
    using Bytes = uint8_t __attribute__((ext_vector_type(4)));
    using Wholes = int __attribute__((ext_vector_type(4)));
    // The half diagonals of a square of size 1; each corner is then the middle plus or minus one
    // of them.
    const Lanes rising = LanesOf(right + up), falling = LanesOf(right - up);
    const Lanes x = Load(&world[0]), y = Load(&world[1]), z = Load(&world[2]), origin = Load(&world[3]);
    const bool moves = !system->main_.worldSpace;
    const auto* looks = system->LooksOverLife().data();
    SpriteVertex* const quads = list.AddSprites(nullptr, MaterialToDraw(), system->particles_.size(), /*byMaterial=*/true);
    SpriteVertex* corner = quads;
    for (const ParticleSystem::Particle& one : system->particles_) {
      // Age in steps of the look table, whose whole part picks the entry and whose rest blends
      // towards the next. A particle given more time than its startLifetime counts as new, not as
      // a negative index.
      float life = std::max(0.0f, 1 - one.remainingLifetime / one.startLifetime) * ParticleSystem::kLookSteps;
      const auto* look = looks + int(life);
      float between = life - float(int(life)), size = one.startSize * (look->size + (look[1].size - look->size) * between);
      Lanes from = Load(&look->color), tint = from + (Load(&look[1].color) - from) * between;
      // The half makes the later cut to whole numbers round: 0.5 * 255 gives 127.5, which becomes
      // 128.
      tint = tint * __builtin_convertvector(std::bit_cast<Bytes>(one.startColor), Lanes) + 0.5f;
      auto color = std::bit_cast<Color32>(__builtin_convertvector(__builtin_convertvector(tint, Wholes), Bytes));
      Lanes middle = Load(&one.position);
      if (moves) middle = x * middle.x + y * middle.y + z * middle.z + origin;
      // The colour goes over the fourth lane.
      auto put = [&](Lanes place, Vec2 uv) {
        // This has to come before the colour is set, because it writes four lanes and would
        // overwrite it.
        Store(corner, place);
        corner->color = color;
        corner++->uv = uv;
      };
      // SpriteMask::Window::Cut relies on this order: after the first corner come the one above
      // it, the opposite one and the one to its right.
      put(middle - rising * size, {0, 0});
      put(middle - falling * size, {0, 1});
      put(middle + rising * size, {1, 1});
      put(middle + falling * size, {1, 0});
    }
    return std::span(quads, corner);
  };
  if (!insideMask_) return void(add());
  // Windows don't overlap, so no part of a see-through particle is blended twice. Without any
  // window nothing is drawn.
  for (const SpriteMask::Window& window : SpriteMask::WindowsFor(*this)) window.Cut(add());
}

void ParticleSystemRenderer::Fields(FieldList& f) {
  Renderer::Fields(f);
  f("mode", mode_);
  f("visibleInsideMask", insideMask_);
}

}  // namespace host
