#pragma once
// Puts the post effects on a camera's picture: small blurred copies first, then one pass over all of it. Used by the
// host's drawing alone.
#include "host/draw/RenderPass.h"

namespace host {

class PostPass : public RenderPass {
 public:
  PostPass() : RenderPass("post", PassEvent::Post) {}

  static bool IsNeeded(const Camera& camera, VolumeStack& volumes);
  static bool NeedsDepth(VolumeStack& volumes);
  void Run(PassContext& context) override;
};

}  // namespace host
