#pragma once
#include <vector>

#include "host/draw/light/Environment.h"
#include "host/objects/Component.h"

namespace SlgGame::Hotfix {

// Of the town's sun: the sky, the haze, the shadows and the lamps, from noon to dusk. What it found comes back when the
// town goes.
class TownLight : public host::Component {
  DESCRIBE(TownLight, host::Component)

 public:
  bool dusk = false;  // the light takes two seconds to follow

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void OnEnable() override;
  void Update() override;
  void OnDisable() override;

 private:
  void Show();

  host::Environment found_;
  float foundShadowDistance_ = 0;
  Ref<host::Material> sky_, smoke_;
  std::vector<Ref<host::GameObject>> lamps_;  // and all else that shines
  float late_ = 0;
};

}  // namespace SlgGame::Hotfix
