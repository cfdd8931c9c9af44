#pragma once
// Small components that the templates of scenes carry.
#include <vector>

#include "host/draw/Material.h"
#include "host/objects/GameObject.h"

namespace Velkin::BigSceneFx {

// The fog over what the player hasn't unlocked at home: "_ClickStep" eases to each new step within a second.
// Without a material, or where there is no such fog, it destroys its object.
class CSHomeFog : public host::Component {
  DESCRIBE_AS("CSHomeFog", CSHomeFog, host::Component)

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Start() override;
  void Update() override;
  void OnDestroy() override;

 private:
  void OnHomeFogStepChanged(int32_t step);

  Ref<host::Material> _fogMaterial;
  float _stepFrom = 0, _stepTo = 0, _lerpTimer = 1;
};

// Hands a value that a story animates to its material, as "_ClickStep".
class CSStoryFog : public host::Component {
  DESCRIBE_AS("CSStoryFog", CSStoryFog, host::Component)

 public:
  float Value = 0;
  void Fields(host::FieldList& f) override { f("Value", Value); }

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Start() override;
  void OnEnable() override { _cacheValue = -1; }
  void Update() override;

 private:
  Ref<host::Material> _fogMaterial;
  float _cacheValue = -1;
};

// Shows only the child of the player's race: the first for race 1.
class CSRaceAdapter : public host::Component {
  DESCRIBE_AS("CSRaceAdapter", CSRaceAdapter, host::Component)

 protected:
  void Awake() override;
  void OnEnable() override;

 private:
  std::vector<Ref<host::GameObject>> _children;
};

}  // namespace Velkin::BigSceneFx
