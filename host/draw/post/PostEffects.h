#pragma once
// What the usual renderer does to the picture of a camera whose post-processing is on. With their first values all of
// them are off, and cost nothing.
#include "host/draw/post/VolumeComponent.h"

namespace host {

class ColorGrading : public VolumeComponent {
  DESCRIBE(ColorGrading, VolumeComponent)

 public:
  Parameter<float> exposure{this, "exposure", 0, -10, 10};  // each step doubles the light
  Parameter<float> contrast{this, "contrast", 0, -1, 1};
  Parameter<float> saturation{this, "saturation", 0, -1, 1};
  Parameter<Color> filter{this, "filter"};

  bool IsOn() const { return exposure.Value() || contrast.Value() || saturation.Value() || filter.Value() != Color(); }
};

// Bends light above white back into what a screen shows.
class ToneMapping : public VolumeComponent {
  DESCRIBE(ToneMapping, VolumeComponent)

 public:
  enum Mode { kNone, kNeutral, kFilmic };
  Parameter<int> mode{this, "mode", kNone, kNone, kFilmic};
};

class Bloom : public VolumeComponent {
  DESCRIBE(Bloom, VolumeComponent)

 public:
  Parameter<float> intensity{this, "intensity", 0, 0, 100};
  Parameter<float> threshold{this, "threshold", 0.9f, 0, 100};  // what is brighter glows
  Parameter<float> scatter{this, "scatter", 0.7f, 0, 1};        // how far
  Parameter<Color> tint{this, "tint"};
};

// Blurs what is farther than `start`, fully from `end` on.
class DepthOfField : public VolumeComponent {
  DESCRIBE(DepthOfField, VolumeComponent)

 public:
  Parameter<float> radius{this, "radius", 0, 0, 2};
  Parameter<float> start{this, "start", 10, 0};
  Parameter<float> end{this, "end", 30, 0};
};

// Blurs the whole picture, or what a mask's alpha covers: the backdrop of a panel.
class TemporalBlur : public VolumeComponent {
  DESCRIBE(TemporalBlur, VolumeComponent)

 public:
  Parameter<Ref<Texture>> Mask{this, "mask"};
  // The mask lies in the middle of the picture, so many pixels large.
  Parameter<int> MaskDesignWidth{this, "maskDesignWidth", 1080, 1}, MaskDesignHeight{this, "maskDesignHeight", 1920, 1};
  Parameter<float> Intensity{this, "intensity", 0, 0, 2};            // nothing of the sharp picture is left from 1 on
  Parameter<int> DownSampleTimes{this, "downSampleTimes", 0, 0, 4};  // each halves the blurred copy
  Parameter<float> BluredRange{this, "bluredRange", 1, 0, 4};
  Parameter<float> MixeDegree{this, "mixeDegree", 0, 0, 1};  // how far a second round runs the colours together
};

}  // namespace host
