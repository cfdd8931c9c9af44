#pragma once
#include <vector>

#include "host/draw/Renderer.h"

namespace SlgGame {

// Lets everything below it pulse, by "_BaseColorIndensity".
class CSMatColorIndensity : public host::Component {
  DESCRIBE(CSMatColorIndensity, host::Component)

 public:
  // At a speed of 1 it takes a second from one to the other.
  void StartColorWave(float min, float max, float speed);
  void StopColorWave();

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Update() override;
  void OnDisable() override;

 private:
  void ChangeMatColor(float indensity);

  std::optional<std::vector<Ref<host::Renderer>>> renders;
  float _minIndensity = 0, _maxIndensity = 0, _speed = 1;
  bool playingWave = false;
  host::PropertyBlock propertyBlock;
};

}  // namespace SlgGame
