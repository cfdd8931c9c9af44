#pragma once
#include "host/canvas/UIBehaviour.h"

namespace host {

// Shows what is below it only where the graphic on the same object has pixels. Each mask takes one bit of the stencil: a
// pixel inside one, two, three masks holds 1, 3, 7. One that lies in eight others masks nothing.
class Mask : public UIBehaviour {
  DESCRIBE(Mask, UIBehaviour)

 public:
  static constexpr int kMostMasks = 8;
  // How many masks lie around the object, up to the nearest canvas that is sorted by itself.
  static int StencilDepth(const Transform* transform);

  // Whether its shape stays in the stencil, for what is drawn after the canvas.
  virtual bool LeavesStencil() const { return false; }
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
