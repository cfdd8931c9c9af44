#pragma once
#include "host/canvas/UIBehaviour.h"

namespace host {

// Shows what is below it only where the graphic on the same object has pixels.
class Mask : public UIBehaviour {
  DESCRIBE(Mask, UIBehaviour)

 public:
  bool ShowMaskGraphic() const { return show_; }
  void ShowMaskGraphic(bool show);
  void Fields(FieldList& f) override;

 protected:
  void OnEnable() override;
  void OnDisable() override;
  Part CanvasPart() const final { return Part::Mask; }

 private:
  bool show_ = true;
};

// Shows what is below it only inside its rectangle. Costs next to nothing, and what lies outside isn't drawn at all.
class RectMask2D : public UIBehaviour {
  DESCRIBE(RectMask2D, UIBehaviour)

 protected:
  void OnEnable() override;
  void OnDisable() override;
  void OnRectChanged() override;
  Part CanvasPart() const final { return Part::Clipper; }
};

}  // namespace host
