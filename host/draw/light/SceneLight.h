#pragma once
// Sun, lamps and environment as one camera meets them, turned into the values of the lighting text. Used by the host's
// drawing alone.
#include <vector>

#include "host/draw/DrawList.h"
#include "host/draw/Light.h"

namespace host {

class SceneLight {
 public:
  void Gather(const DrawList::View& view, bool transparentsReceive);

  bool WantsShadows() const { return wantsShadows_; }
  // The sun's view over what the camera sees up to the shadow distance, for a map of that many pixels a side.
  DrawList::View FitShadows(const DrawList::View& view, int resolution);
  void UseShadows(RenderTexture* map);
  bool SoftShadows() const { return soft_; }

  // Into the shaders' global values.
  void Publish() const;

  // True where all things are lit alike.
  bool IsPlain() const { return !wantsShadows_ && lamps_.empty() && sunLayers_ == ~0u && !probed_ && !lightmaps_; }
  bool HasLamps() const { return !lamps_.empty(); }
  bool SunReaches(int layer) const { return sunLayers_ >> layer & 1; }
  // One bit for each of the brightest lamps that reach into the box.
  uint32_t LampsAt(const Bounds& box, int layer) const;
  bool HasOwnLight(const Renderer& renderer) const;

  // What differs from the global values for one thing. `own` is its renderer where that has light of its own.
  uint32_t Features(const Renderer* own, uint32_t lamps, bool receivesShadows, bool transparent) const;
  void Describe(const Renderer* own, uint32_t lamps, bool sunless, PropertyBlock& values) const;

 private:
  struct Lamp {
    Vec3 position, color;
    float range, distance;
    unsigned layers;
  };
  void GatherLamps(const DrawList::View& view);
  void PublishFog() const;
  void PublishReflection() const;
  void DescribeOwn(const Renderer& own, Vec3& sunColor, PropertyBlock& values) const;

  Ref<Light> sun_;
  Vec3 sunDirection_{0}, sunColor_{0};
  unsigned sunLayers_ = ~0u;
  std::vector<Lamp> lamps_;
  int mostLamps_ = 0;
  uint32_t features_ = 0, lampFeature_ = 0;
  bool probed_ = false, lightmaps_ = false;
  Vec4 viewDepth_{0};

  bool wantsShadows_ = false, soft_ = false, transparentsReceive_ = true;
  Ref<RenderTexture> shadowMap_;
  Mat4 worldToShadow_{1};
  Vec4 shadowLook_{0}, shadowBias_{0};
};

}  // namespace host
