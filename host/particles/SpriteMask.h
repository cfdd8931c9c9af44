#pragma once
#include <span>

#include "host/draw/Sprite.h"
#include "host/objects/Component.h"

namespace host {

class Renderer;
struct SpriteVertex;

// A window for the particles of a screen that ask for one: the whole rectangle of its sprite, in the x-y plane of its
// object, which stands upright before the camera as they do.
class SpriteMask : public Component {
  DESCRIBE(SpriteMask, Component)

 public:
  Ref<Sprite> sprite;
  // With a range it counts only for sorting orders above the back one, up to the front one.
  bool isCustomRangeActive = false;
  int frontSortingOrder = 0, backSortingOrder = 0;

  void Fields(FieldList& f) override;

  // For drawing.
  struct Window {
    const SpriteMask* mask;
    Vec2 low, high;  // in its object's space
    void Cut(std::span<SpriteVertex> quads) const;
  };
  // What the masks that count for it leave open, in pieces that don't overlap. They hold until the next call.
  static std::span<const Window> WindowsFor(const Renderer& renderer);

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  bool CountsFor(const Renderer& renderer) const;
};

}  // namespace host
