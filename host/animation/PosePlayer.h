#pragma once
#include "host/animation/Pose.h"
#include "host/objects/Component.h"

namespace host {

class Renderer;

// What Animation and Animator share. Each frame, between Update and LateUpdate: tweens, playable graphs, then the players.
class PosePlayer : public Component {
  DESCRIBE(PosePlayer, Component)

 public:
  // After bones or renderers below it have come or gone.
  void Rebind();
  // What it has moved goes back to where that was, unless it plays on.
  void Rest() { pose_.AddRest(); }

 protected:
  virtual void Animate(float seconds) = 0;
  void OnEnable() override;
  void OnDisable() override;
  // Whether a camera drew anything below it in the last frame. True also where there is nothing to draw, and in its first
  // frame, so that nothing appears without its pose.
  bool IsSeen();

  Pose pose_;

 private:
  static void AnimateAll();
  static const bool inFrame_;

  std::vector<Ref<Renderer>> renderers_;
  bool fresh_ = true;
  int listed_ = -1;
};

}  // namespace host
