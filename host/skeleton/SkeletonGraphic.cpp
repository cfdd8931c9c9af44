/*
 * Draws a skeleton as a canvas graphic and moves on only those that need it. A change in the
 * player marks the mesh dirty and, through Wake, puts the graphic on one shared list, which
 * AdvanceAll goes through each frame. A graphic leaves the list once it is frozen, switched off or
 * at rest.
 */
#include "host/skeleton/SkeletonGraphic.h"

#include "host/base/Clock.h"
#include "host/draw/Texture.h"
#include "host/objects/Fields.h"
#include "host/objects/Loop.h"

namespace host {
namespace {

std::vector<Ref<SkeletonGraphic>> awake;

}  // namespace

REGISTER(SkeletonGraphic);

SkeletonGraphic::SkeletonGraphic() { player_.Changed = {this, &SkeletonGraphic::OnPlayerChanged}; }

SkeletonPlayer& SkeletonGraphic::Player() {
  if (player_.Data() != data_) Initialize();
  return player_;
}

void SkeletonGraphic::Initialize() {
  // The texture comes from the data, so other data needs a new material.
  if (player_.Data() != data_) SetMaterialDirty();
  player_.Reset(data_);
  player_.Skin(InitialSkin);
}

void SkeletonGraphic::Freeze(bool frozen) {
  frozen_ = frozen;
  Wake();
}

void SkeletonGraphic::OnEnable() {
  Graphic::OnEnable();
  Player();
  Wake();
}

void SkeletonGraphic::OnDestroyed() {
  // Marks the entries as replaced, so a handler that destroys the object hears no further calls.
  player_.ClearTracks();
  Graphic::OnDestroyed();
}

void SkeletonGraphic::OnPlayerChanged() {
  SetVerticesDirty();
  Wake();
}

void SkeletonGraphic::Wake() {
  // awake_ keeps a graphic from being listed twice, which would advance it twice a frame.
  if (awake_ || !Moves()) return;
  [[maybe_unused]] static bool hooked = (Loop::Animate() += &AdvanceAll, true);
  awake_ = true;
  awake.emplace_back(this);
}

void SkeletonGraphic::AdvanceAll() {
  // By index and with the size read anew, since a handler may wake another graphic and make the
  // list grow.
  for (size_t i = 0; i < awake.size(); ++i)
    if (SkeletonGraphic* graphic = awake[i]; graphic && graphic->Moves()) graphic->player_.Advance(Clock::DeltaTime());
  std::erase_if(awake, [](const Ref<SkeletonGraphic>& graphic) {
    if (!graphic) return true;
    graphic->awake_ = graphic->Moves();
    return !graphic->awake_;
  });
}

Texture* SkeletonGraphic::MainTexture() const { return data_ ? data_->texture.get() : nullptr; }

void SkeletonGraphic::OnPopulateMesh(UIMesh& mesh) {
  for (const auto& [corners, uvMin, uvMax, color] : player_.Quads(Color())) {
    const UIVertex quad[] = {{{corners[0], 0}, color, uvMin},
                             {{corners[1], 0}, color, {uvMin.x, uvMax.y}},
                             {{corners[2], 0}, color, uvMax},
                             {{corners[3], 0}, color, {uvMax.x, uvMin.y}}};
    mesh.AddQuad(quad);
  }
}

void SkeletonGraphic::Fields(FieldList& f) {
  Graphic::Fields(f);
  f("data", data_);
  f("initialSkin", InitialSkin);
  f("freeze", frozen_);
}

}  // namespace host
