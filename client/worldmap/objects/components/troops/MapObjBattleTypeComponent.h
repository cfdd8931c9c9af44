/*
 * Keeps a unit's battle role and a flag for being in battle: a changed role sets the flag to
 * whether it differs from the zero value, and IsInBattle can override that until the role changes
 * again.
 */
#pragma once
#include "messages/game/battle.h"
#include "worldmap/objects/model/IMapObjDataComponent.h"

namespace SlgGame {

// The role of a unit in a battle.
class MapObjBattleTypeComponent : public IMapObjDataComponent {
 public:
  using IMapObjDataComponent::IMapObjDataComponent;

  Message::BattleUnitType BattleType() const { return type_; }
  void BattleType(Message::BattleUnitType type) {
    if (Store(type_, type)) inBattle_ = type != Message::BattleUnitType{};
  }
  bool IsInBattle() const { return inBattle_; }
  void IsInBattle(bool inBattle) { inBattle_ = inBattle; }
  void Clear() override {}

 private:
  Message::BattleUnitType type_{};
  bool inBattle_ = false;
};

}  // namespace SlgGame
