#pragma once
// The pieces that a city's picture is made of.
#include <string>
#include <vector>

#include "host/draw/Renderer.h"
#include "host/objects/GameObject.h"
#include "worldmap/objects/display/parts/NamedEffect.h"

namespace SlgGame {

class MapModelSetting;

// A square on the ground around a city, borrowed from ResUtilsMain.
class AreaSquare {
 public:
  explicit AreaSquare(bool royal) : royal_(royal) {}
  void Show(host::GameObject* root, float side, const std::string& material);  // it keeps its first size
  void Hide();

 private:
  const bool royal_;
  Ref<host::GameObject> square_;
};

// Lets the armies be seen through a city: one material of each listed renderer gives way to a transparent copy.
class CityTransparency {
 public:
  bool IsOn() const { return modelInTransparent; }
  void Begin(MapModelSetting& setting);
  void Revert();
  void Release();  // the model is left as it came
  static void SetLayer(const MapModelSetting* setting, int layer);

 private:
  struct Surface {
    Ref<host::Renderer> renderer;
    std::vector<Ref<host::Material>> original, transparent;
    Ref<host::Material> copy;
  };
  bool MakeCopies(MapModelSetting& setting);
  void Apply(bool transparent);

  Ref<MapModelSetting> setting_;
  std::vector<Surface> surfaces_;
  bool modelInTransparent = false;
};

}  // namespace SlgGame
