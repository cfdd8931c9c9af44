#pragma once
#include "host/canvas/UIBehaviour.h"

namespace host {
class SpriteMask;
}

namespace VlkGame {

// The particles of the UIEffects below it show only inside its rectangle, whose pivot is in the middle.
class UIEffectMask : public host::UIBehaviour {
  DESCRIBE(UIEffectMask, host::UIBehaviour)

 public:
  // With a range it counts only for orders above the back one, up to the front one.
  bool CustomRange = false;
  int FrontSortingOrder = 0, BackSortingOrder = 0;
  void Fields(host::FieldList& f) override;

 protected:
  void Start() override;
  void OnEnable() override;
  void OnRectChanged() override;
  void OnCopied(const host::Copies& copies) override;

 private:
  Ref<host::SpriteMask> m_SpriteMask;
};

}  // namespace VlkGame
