#pragma once
#include "host/draw/Texture.h"
#include "host/draw/post/VolumeComponent.h"

// A post effect: where the mask is white, the picture loses sharpness and colour. MaskBlurAndDesaturateFeature draws it.
class MaskBlurAndDesaturate : public host::VolumeComponent {
  DESCRIBE(MaskBlurAndDesaturate, host::VolumeComponent)

 public:
  host::Parameter<Ref<host::Texture>> Mask{this, "Mask"};  // none: everywhere
  host::Parameter<float> BlurStrength{this, "BlurStrength", 0, 0, 1};
  host::Parameter<float> DesaturateStrength{this, "DesaturateStrength", 0, 0, 1};
};
