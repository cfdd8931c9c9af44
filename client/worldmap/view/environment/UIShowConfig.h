#pragma once
#include "host/objects/Component.h"
#include "worldmap/view/environment/AmbientProfiles.h"

// The light that goes with a screen, for the screen's code.
class UIShowConfig : public host::Component {
  DESCRIBE(UIShowConfig, host::Component)

 public:
  Ref<Velkin::BigSceneFx::AmbientProfiles> ambientProfile;
  void Fields(host::FieldList& f) override;
};
