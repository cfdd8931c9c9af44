#pragma once
#include "worldmap/objects/model/IFakeObj.h"

namespace SlgGame {

class InsObjComponent;

// An object of an instance. The client makes it for a deployment row before the server gives it an id; FakeInit gets the row's
// id, an int64_t.
class IInsObj : public IFakeObj {
 public:
  virtual SlgGame::InsObjComponent* InsObjComponent() const = 0;

 protected:
  ~IInsObj() = default;
};

}  // namespace SlgGame
