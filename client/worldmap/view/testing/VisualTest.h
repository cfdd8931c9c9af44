/*
 * Supplies small prefabs as text and shortcuts for making visuals from them through VF. A test
 * usually calls Show, which creates a handle, names its prefab and waits for the load; Create and
 * Load serve tests that need to act between these steps.
 */
#pragma once
#include "host/objects/GameObject.h"
#include "worldmap/view/testing/ViewTest.h"
#include "worldmap/view/visuals/ATUtils.h"
#include "worldmap/view/visuals/VF.h"

namespace Velkin::BigSceneFx::View {

// With a castle that has a painted roof, clips and smoke, a bare marker, and a line.
class VisualTest : public ViewTest {
 protected:
  static constexpr uint32_t kRender = ATUtils::COM_GameObjectRender;

  // The clip takes the Roof from 0 to 2 in y over two seconds and then loops. The Roof has two
  // materials, so a test can tell apart what happens to each.
  VisualTest()
      : ViewTest({{"models/Wall.mat", R"({"shader": "lit"})"},
                  {"models/Gold_nochangecolor.mat", R"({"shader": "lit"})"},
                  {"models/Wave.asset", R"({"AnimationClip": {"wrap": "Loop", "tracks": [
                     {"path": "Roof", "keys": [{"time": 0, "value": [0, 0, 0]}, {"time": 2, "value": [0, 2, 0]}]}]}})"},
                  {"models/Castle.prefab", R"({"components": {"MeshRenderer": {"materials": ["Wall.mat"]}, "CSTimeOfDayPrefab": {},
                                                              "Animation": {"clips": [{"name": "Castle@wave", "clip": "Wave.asset"}]}},
                     "children": [
                       {"name": "Roof", "tag": "ChangeColor", "components": {"MeshRenderer": {"materials": ["Wall.mat", "Gold_nochangecolor.mat"]}}},
                       {"name": "Smoke", "components": {"ParticleSystem": {}, "ParticleSystemRenderer": {}}}]})"},
                  {"models/Marker.prefab", "{}"},
                  {"models/Line.prefab", R"({"components": {"LineRenderer": {}}})"}}) {}

  int Create(uint32_t mask, int64_t key = -1) { return VF::CreateGameObject(mask, key); }
  void Load(int handle) {
    bool loaded = false;
    VF::Load(handle, [&](int) { loaded = true; });
    // Until lets the load finish without moving the clock, so a visual is fresh when Load returns.
    EXPECT_TRUE(Until([&] { return loaded; }));
  }
  int Show(uint32_t mask, const std::string& name, int64_t key = -1) {
    int handle = Create(mask, key);
    // The name has to be set before Load, which takes only the handle.
    VF::SetResName(handle, name);
    Load(handle);
    return handle;
  }
  // Only for a loaded visual and a child that exists: neither result is checked for null.
  host::GameObject* Child(int handle, const char* name) {
    return VF::TryGetGameObject(handle)->transform()->Find(name)->gameObject();
  }
};

}  // namespace Velkin::BigSceneFx::View
