/*
 * Writes the JSON of seven clips once and lists them in three ways: for a prefab with "Animation",
 * for one with "Animator", and for one that has "VlkAnimator" besides. A test can so play the same
 * clip on each and read from the bone which one is running. The caller's files are kept, in front.
 */
#pragma once
// For tests: a figure in three templates, whose clips of one second each hold its child "Bone" at an x of their own.
#include "resources/testing/ResourcesTest.h"

namespace Velkin::Scenes {

// The places of the names in the loop below, counted from 1: a bone at x 3 shows "attack". Both
// must keep the same order.
inline constexpr float kStand = 1, kRun = 2, kAttack = 3, kHit = 4, kDie = 5, kHitFly = 6, kEnded = 7;

inline Resources::ResourcesTest::Files FigureFiles(Resources::ResourcesTest::Files files = {}) {
  std::string states, legacy;
  int x = 0;
  for (std::string name : {"Stand", "Run", "attack", "hit", "die", "hitfly", "once"}) {
    // Counts x up first, so the rest of the pass sees this clip's number.
    std::string wrap = ++x <= kRun ? "Loop" : x == kEnded ? "Once" : "Default", value = R"("value": [)" + std::to_string(x) + "]}";
    files.push_back({name + ".asset", R"({"AnimationClip": {"wrap": ")" + wrap +
                                          R"(", "tracks": [{"path": "Bone", "keys": [{"time": 0, )" + value + R"(, {"time": 1, )" +
                                          value + "]}]}}"});
    // Starts inside the quoted name, so that the legacy list can put "Legacy_" before it.
    std::string rest = name + R"(", "clip": ")" + name + R"(.asset"})", comma = x > 1 ? "," : "";
    states += comma + R"({"name": ")" + rest;
    legacy += comma + R"({"name": "Legacy_)" + rest;
  }
  auto figure = [](const std::string& components) {
    return R"({"children": [{"name": "Bone"}, {"name": "Hand", "components": {"Transform": {"position": [0, 1, 0]}}}], "components": {)" +
           components + "}}";
  };
  const std::string animator = R"("Animator": {"controller": "Figure.asset"})";
  // The state "own" is in the controller alone and shows 6, as it borrows the clip of "hitfly".
  files.insert(
      files.end(),
      {{"Figure.asset", R"({"AnimatorController": {"parameters": [{"name": "MoveSpeed"}, {"name": "moveSpeed"}], "states": [)" +
                            states + R"(, {"name": "own", "clip": "hitfly.asset"}]}})"},
       {"Legacy.prefab", figure(R"("Animation": {"clips": [)" + legacy + "]}")},
       {"Engine.prefab", figure(animator)},
       {"Graph.prefab", figure(animator + R"(, "VlkAnimator": {"states": [)" + states + "]}")}});
  return files;
}

}  // namespace Velkin::Scenes
