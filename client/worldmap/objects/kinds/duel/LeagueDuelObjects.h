/*
 * Declares the two map objects of the league duel as battle buildings that differ in their table
 * data and in one component of their own. Each has a constant Kind that is handed to the base
 * constructor, and loads itself from a map object message through a private helper for its own
 * part. Player info and relation are set up alike in both. Display code reads the rest through
 * BasicesComponent.
 */
#pragma once
// What alliances fight over in the league duel. Both kinds have a row of Arsenal_Building.
#include "worldmap/objects/components/buildings/LeagueDuelComponents.h"
#include "worldmap/objects/constants/MapConst.h"
#include "worldmap/objects/kinds/building/MapBuildBattle.h"

namespace SlgGame {

// Declared but not included: the contents header includes this one, so the reverse would be a
// circle. The cast in Content needs the full type and therefore stays in the source file.
class LeagueDuelBuildContent;
class LeagueDuelDropContent;
namespace Message {
class MapObjectArsenalCity;
class MapObjectInstanceDrop;
class Vector2Msg;
}  // namespace Message

// An arsenal, which alliances take from each other once its protection has ended.
class LeagueDuelBuild : public MapBuildBattle {
 public:
  // Fixed at compile time and shared by all arsenals; the drop's Kind differs in type, click type
  // and the numbers given to ModelAt.
  static constexpr KindInfo Kind{.type = eMapObjType::LeagueDuelBuild,
                                 .contentFlag = KindInfo::kBuildingFlags,
                                 .clickType = MapConst::ClickType_LeagueDuelBuild,
                                 .modelType = KindInfo::ModelType::AnimationGameObject,
                                 .colliders = true,
                                 .states = KindInfo::ModelAt(1, 4)};

  LeagueDuelBuild();
  LeagueDuelBuildContent* Content() const;
  LeagueDuelBuildBasicesComponent* BasicesComponent() const { return _buildBasices; }

  using MapBuildBattle::LoadData;
  // False means that the message was refused, which happens when it names a table row that does
  // not exist. The using line above keeps the base's other overloads callable, which this one
  // would hide.
  bool LoadData(const Message::MapObject& msg) override;

 private:
  // Writes the fields that are present; false if the row is unknown, with nothing written.
  bool LoadArsenal(const Message::MapObjectArsenalCity& arsenal);

  // The pointers are const and set in the constructor, so they can be used without a check for the
  // whole life of the object.
  MapObjPlayerInfoComponent* const _playerInfoData;
  LeagueDuelBuildBasicesComponent* const _buildBasices;
};

// Points that lie on the ground.
class LeagueDuelDrop : public MapBuildBattle {
 public:
  static constexpr KindInfo Kind{.type = eMapObjType::LeagueDuelDrop,
                                 .contentFlag = KindInfo::kBuildingFlags,
                                 .clickType = MapConst::ClickType_LeagueDuelDrop,
                                 .modelType = KindInfo::ModelType::AnimationGameObject,
                                 .colliders = true,
                                 .states = KindInfo::ModelAt(1, 2)};

  LeagueDuelDrop();
  LeagueDuelDropContent* Content() const;
  LeagueDuelDropBasicesComponent* BasicesComponent() const { return _dropBasices; }

  using MapBuildBattle::LoadData;
  bool LoadData(const Message::MapObject& msg) override;
  // Sets the position alone and leaves count, row and size as they are.
  void RefreshPosition(const Message::Vector2Msg& pos);
  // At view level 2 only.
  void PlayFlyEffect(const host::Vec3& startPos);

 private:
  // Reports an unknown row in the log and not to its caller, so LoadData goes on to the battle
  // march.
  void LoadDrop(const Message::MapObjectInstanceDrop& drop);

  MapObjPlayerInfoComponent* const _playerInfoData;
  // Display and tests read the drop's count from here, through BasicesComponent.
  LeagueDuelDropBasicesComponent* const _dropBasices;
};

}  // namespace SlgGame
