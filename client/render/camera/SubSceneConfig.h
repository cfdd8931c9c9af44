#pragma once
#include <vector>

#include "host/objects/Component.h"

namespace SlgGame {

struct CameraFixParameters {
  glm::ivec2 StandardScreenRelation{0};  // width and height of a screen
  float Offect = 0;

  void Fields(host::FieldList& f) {
    f("StandardScreenRelation", StandardScreenRelation);
    f("Offect", Offect);
  }
};

// How the hot-update half fits a sub-scene's camera to the screen.
class SubSceneConfig : public host::Component {
  DESCRIBE(SubSceneConfig, host::Component)

 public:
  float DefaultFOV = 32;
  std::vector<CameraFixParameters> theParameters{
      {{2200, 2480}, 0.18f}, {{1080, 1920}, 0.44f}, {{1148, 2480}, 0.44f}, {{1080, 2880}, 0.44f}};

  // The narrowest screen first.
  void SortTheCameraParameters();
  void Fields(host::FieldList& f) override {
    f("DefaultFOV", DefaultFOV);
    f("theParameters", theParameters);
  }
};

}  // namespace SlgGame
