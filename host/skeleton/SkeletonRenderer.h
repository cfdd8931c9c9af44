#pragma once
#include "host/draw/Renderer.h"
#include "host/skeleton/SkeletonPlayer.h"

namespace host {

// A skeleton in the x-y plane of its object. Without a material it takes the shader "skeleton": _FillPhase from 0 to 1
// paints it over in _FillColor, and _Mask (left, bottom, right, top in the world; all 0 for none) cuts it.
class SkeletonRenderer : public Renderer {
  DESCRIBE(SkeletonRenderer, Renderer)

 public:
  SkeletonRenderer() { CastShadows(ShadowCastingMode::Off); }

  SkeletonData* Data() const { return data_; }
  void Data(SkeletonData* data) { data_ = data; }
  SkeletonPlayer& Player();

  // What plays on track 0. Setting it starts that one, also each time the object is switched on, unless the player has been given
  // another one; empty stops it.
  std::string_view AnimationName();
  void AnimationName(std::string_view name);
  bool Loop = false;  // for the next that is set so

  host::Bounds Bounds() const override;
  void Collect(DrawList& list) override;
  void Fields(FieldList& f) override;

 protected:
  unsigned Passes() const override { return kUpdate; }
  void OnEnable() override;
  void Update() override;
  void OnDestroyed() override;

 private:
  host::Bounds BoundsOf(const std::vector<SkeletonPlayer::Quad>& quads) const;

  Ref<SkeletonData> data_;
  SkeletonPlayer player_;
  std::string initialSkin_, animation_;
  SkeletonPlayer::Entry own_;  // the play of that animation
};

}  // namespace host
