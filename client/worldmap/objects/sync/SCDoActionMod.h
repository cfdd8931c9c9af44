#pragma once
#include "facade/Message.h"
#include "worldmap/objects/MapComponent.h"

namespace SlgGame {

// Hands what the server wants a moving object to say or do to that object.
class SCDoActionMod : public MapComponent {
 public:
  static SCDoActionMod& Inst();

  void Start() override;
  void Dispose() override;
  void OnSCDoAction(const Facade::Message::Object& message);
};

}  // namespace SlgGame
