#pragma once
#include <span>

#include "host/particles/EffectRenderer.h"

namespace host {

// A band through points that faces the camera. Width (in the world, whatever the object's scale) and colour change evenly
// along its length.
class StripRenderer : public EffectRenderer {
  DESCRIBE(StripRenderer, EffectRenderer)

 public:
  float StartWidth() const { return startWidth_; }
  void StartWidth(float width) { startWidth_ = width; }
  float EndWidth() const { return endWidth_; }
  void EndWidth(float width) { endWidth_ = width; }
  const Color& StartColor() const { return startColor_; }
  void StartColor(const Color& color) { startColor_ = color; }
  const Color& EndColor() const { return endColor_; }
  void EndColor(const Color& color) { endColor_ = color; }
  // The texture once over the whole length, or once for each unit of it.
  enum class Mapping { Stretch, Tile };
  Mapping TextureMode() const { return mapping_; }
  void TextureMode(Mapping mapping) { mapping_ = mapping; }

  host::Bounds Bounds() const override { return BoundsAround(WorldPoints()); }
  void Collect(DrawList& list) override;
  void Fields(FieldList& f) override;

 protected:
  // From start to end. They may lie in the scratch list, which holds until the next call.
  virtual std::span<const Vec3> WorldPoints() const = 0;
  static std::vector<Vec3>& EmptyScratch();

 private:
  host::Bounds BoundsAround(std::span<const Vec3> points) const;
  float startWidth_ = 1, endWidth_ = 1;
  Color startColor_, endColor_;
  Mapping mapping_ = Mapping::Stretch;
};

}  // namespace host
