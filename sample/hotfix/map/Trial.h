#pragma once
// The trial ground, an instance: the player seats a troop before a monster that only this client knows, and the server then
// gives the troop its id. Its blows fell the monster.
#include "facade/Message.h"
#include "host/base/Math.h"

namespace SlgGame::Hotfix {

class Trial : public host::Tracked {
 public:
  static Trial& Inst();

  // On a loaded map.
  void Enter();
  void Leave();
  bool Runs() const;
  void Seat(int64_t deployId);  // the troop

  // True where the finger is on the troop.
  bool BeginDragging(host::Vec2 point);
  void Drag(host::Vec2 point, bool letGo);
  void PutBack();  // the dragged troop

 private:
  void Begin();
  void Start();
  void OnRecords(const Facade::Message::Object& message);

  void Strike();  // the troop, from its seat

  int64_t seat_ = 0;
  int blows_ = 0;
};

}  // namespace SlgGame::Hotfix
