#pragma once
#include "host/base/Math.h"

namespace Velkin::BigSceneFx {
class Scene;
}

namespace SlgGame {

// A part of MapModMain, which calls these.
class MapComponent {
 public:
  virtual ~MapComponent() = default;

  float UpdateInterval = 0, _lastUpdateTime = 0;  // seconds of game time

  virtual void Start() {}
  virtual void Dispose() {}
  virtual void Clear(int mode) {}  // a ClearMode
  virtual void Update() {}
  // Both for every map that has loaded, in this order.
  virtual void OnEnterBigSceneFirst() {}
  virtual void OnEnterBigScene() {}
  virtual void OnExitBigScene() {}
  virtual void OnViewPosChanged(const host::Vec3& curPos, const host::Vec3& tarPos) {}
  virtual void OnViewDistChanged(float viewDist) {}
  virtual void OnLodChanged(int lod) {}

  int MapLod() const;
  host::Vec3 ViewPos() const;
  float ViewDist() const;
  Velkin::BigSceneFx::Scene* BigScene() const;
};

}  // namespace SlgGame
