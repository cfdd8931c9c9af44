#pragma once
#include <any>

#include "worldmap/objects/kinds/client/PlacedClientObj.h"

namespace SlgGame {

// What a battle's head widgets hang on. It has no node and no content, and its user owns it.
class EmptyClientObject : public PlacedClientObj<ObjectDataBase> {
 public:
  std::any Parameter;

  eMapObjType ObjType() const override { return eMapObjType::ClientEmptyObject; }
};

}  // namespace SlgGame
