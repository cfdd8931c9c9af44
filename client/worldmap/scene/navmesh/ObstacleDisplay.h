#pragma once
#include <memory>
#include <string>

#include "host/base/Ref.h"

namespace host {
class GameObject;
class Mesh;
}  // namespace host
namespace SlgGame {
class ObjectRes;
}

namespace Velkin::BigSceneFx {

class RecastDetour;

// Paints the obstacles of a navigation mesh over the map, and shows a template with those that it doesn't hold.
class ObstacleDisplay : public host::Tracked {
 public:
  // What the log calls the operation and the overlay.
  ObstacleDisplay(const char* operation, const char* overlay);
  ~ObstacleDisplay();

  // Unless there is one.
  void BuildMesh(const RecastDetour* navigation);
  void Show(const std::string& templateName, const std::string& materialName);
  void Hide();   // the mesh stays for the next time
  void Reset();  // for another map

 private:
  void OnMaterialLoaded();

  const char *operation_, *overlayName_;
  Ref<host::Mesh> mesh_;
  Ref<host::GameObject> overlay_;
  std::unique_ptr<SlgGame::ObjectRes> material_;
  int visual_ = 0;
};

}  // namespace Velkin::BigSceneFx
