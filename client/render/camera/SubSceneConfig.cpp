/*
 * Orders a sub-scene's camera settings by the width-to-height ratio of the screens they are meant
 * for.
 */
#include "render/camera/SubSceneConfig.h"

#include <algorithm>

namespace SlgGame {

REGISTER(SubSceneConfig);

void SubSceneConfig::SortTheCameraParameters() {
  // Equal ratios keep their order, and a height below 1 counts as 1. The default list comes out
  // reversed, from 1080 / 2880 = 0.375 to 2200 / 2480 = 0.89.
  std::ranges::stable_sort(theParameters, {}, [](const CameraFixParameters& one) {
    return double(one.StandardScreenRelation.x) / std::max(one.StandardScreenRelation.y, 1);
  });
}

}  // namespace SlgGame
