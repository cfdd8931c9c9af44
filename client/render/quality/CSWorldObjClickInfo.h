#pragma once
#include "host/objects/Component.h"

namespace SlgGame::World {

// Says which thing of the world a touch on its object means.
class CSWorldObjClickInfo : public host::Component {
  DESCRIBE_AS("CSWorldObjClickInfo", CSWorldObjClickInfo, host::Component)

 public:
  int32_t dataType = 0;
  int64_t dataId = 0, dataId2 = 0;
  void Fields(host::FieldList& f) override;
};

}  // namespace SlgGame::World
