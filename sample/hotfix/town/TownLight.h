#pragma once
#include "host/draw/Light.h"
#include "host/draw/light/Environment.h"
#include "host/draw/post/Volume.h"

namespace SlgGame::Hotfix {

// On the town's sun: sky, haze and lanterns from noon to dusk. What it found of the environment comes back when it goes.
class TownLight : public host::Component {
  DESCRIBE(TownLight, host::Component)

 public:
  // Takes a few seconds.
  static void Dusk(bool dusk);

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void OnEnable() override;
  void Update() override;
  void OnDisable() override;

 private:
  void Apply();

  Ref<host::Material> sky_, flame_;
  std::vector<Ref<host::Light>> lamps_;
  Ref<host::Volume> volume_;
  float late_ = 0, wanted_ = 0;  // 0 at noon, 1 at dusk
  host::Environment found_;
  float foundShadowDistance_ = 0;
  int foundLamps_ = 0;
};

}  // namespace SlgGame::Hotfix
