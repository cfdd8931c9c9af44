#pragma once
// What all objects of one kind have in common on the picture. The kind's class keeps one, as `static constexpr KindInfo Kind`,
// and its node, content, proxy and state machine read their settings there.
#include <array>
#include <cstdint>

#include "game/MapObjRule.h"
#include "worldmap/objects/model/ContentFlags.h"
#include "worldmap/view/visuals/VF.h"

namespace Velkin::BigSceneFx {
class MarchPath;
}

namespace SlgGame {

class MapObjBase;

enum class EObjectViewStateType : int32_t { Null, Model, Icon, Hide };

struct NodeOptions {
  static constexpr uint32_t kTagOfRelation = ~0u;

  bool moving = false;
  uint32_t viewLodMask = 255;
  uint32_t tag = kTagOfRelation;
  float raycastRadius = 0;  // of the ray through the screen's centre
  bool hideInWarFog = true, vertexInfogHide = false, perframeCull = false;
  float overrideRadius = 0;  // no tree stands within it
};

struct KindInfo {
  using ModelType = Velkin::BigSceneFx::View::CommonlyGameObjType;
  using States = std::array<EObjectViewStateType, 4>;

  static constexpr uint32_t kBuildingFlags = ContentFlags::FocusMoveCityCollider | ContentFlags::FocusLod |
                                             ContentFlags::FocusAllianceBuildingCollider | ContentFlags::FocusLOD3UIToggle;

  // A model at these map levels, nothing at the others.
  static constexpr States ModelAt(int first, int last) {
    States states{};
    for (int level = first; level <= last; ++level) states[size_t(level - 1)] = EObjectViewStateType::Model;
    return states;
  }

  eMapObjType type = eMapObjType::Invalid;
  uint32_t contentFlag = 0;  // ContentFlags
  int32_t clickType = 0;     // 0: it takes no taps
  int32_t layer = 13;
  ModelType modelType = ModelType::NormalGameObject;
  bool colliders = false;  // it shows its footprint while a castle or an alliance's building is placed
  NodeOptions node;
  States states{};  // at map levels 1 to 4

  // Through the handler of the kind's layer. False where the object has a node already, and without a map.
  bool CreateNode(MapObjBase& obj, const NodeOptions& options, const Velkin::BigSceneFx::MarchPath* path = nullptr) const;
  bool CreateNode(MapObjBase& obj) const { return CreateNode(obj, node); }
  // False where it has none.
  bool RemoveNode(MapObjBase& obj) const;
};

}  // namespace SlgGame
