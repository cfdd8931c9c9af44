#pragma once
#include <optional>
#include <vector>

#include "host/base/Action.h"
#include "host/draw/Material.h"
#include "host/objects/Component.h"

namespace SlgGame {

// Fades everything below it, in real time. Both fades leave it opaque: after fading out, `onDone` has to hide it.
class CSStandardFade : public host::Component {
  DESCRIBE(CSStandardFade, host::Component)

 public:
  // Each ends the other.
  void StartFadeIn(float duration, Func<void> onDone);
  void StartFadeOut(float duration, Func<void> onDone);  // nothing where the object is inactive

 protected:
  void OnDisable() override;
  void OnCopied(const host::Copies& copies) override;

 private:
  void Begin(bool in, float duration, Func<void> onDone);
  host::Routine Fade(bool in, Func<void> onDone);
  void MakeOpaque();

  std::optional<std::vector<Ref<host::Material>>> _allMaterials;
  double _startTime = 0, _completeTime = 0;
  bool fadesIn_ = false, fades_ = false;
};

}  // namespace SlgGame
