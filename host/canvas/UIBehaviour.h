#pragma once
#include "host/objects/Component.h"

namespace host {

class ILayoutController;
class ILayoutElement;
class ILayoutIgnorer;
class RectTransform;

// Base of the components that take part in a canvas: they hear when their rectangle changes, and the layout finds them.
// Whoever overrides OnEnable or OnDisable calls the base too.
class UIBehaviour : public Component {
  DESCRIBE(UIBehaviour, Component)

 public:
  // None where the object has a plain transform.
  RectTransform* rectTransform() const;

 protected:
  void OnEnable() override;
  void OnDisable() override;
  // The size or the pivot of the object's rectangle changed.
  virtual void OnRectChanged() {}

  // What the canvas looks for.
  enum class Part : uint8_t { Other, Graphic, Effect, Group, Clipper, Mask };
  virtual Part CanvasPart() const { return Part::Other; }

 private:
  friend class CanvasTree;
  friend class Graphic;
  friend struct LayoutTree;
  friend class RectTransform;

  // What it means to the layout, asked once.
  struct Roles {
    ILayoutElement* element = nullptr;
    ILayoutController* controller = nullptr;
    ILayoutIgnorer* ignorer = nullptr;
    bool group = false, self = false, known = false;
  };
  const Roles& LayoutRoles();

  UIBehaviour* next_ = nullptr;
  Roles roles_;
};

}  // namespace host
