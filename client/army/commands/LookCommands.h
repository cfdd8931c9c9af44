/*
 * Describes changes of look as plain data, which the sender fills in and the command then applies
 * to the game. An ArmyCommand is run with an entity and its units, while a PlainCommand gets
 * neither and carries its own Id. Fields left alone keep defaults that have a meaning, so a sender
 * sets just what differs. The two widget commands that set a level band share it by inheriting
 * WidgetLodBand.
 */
#pragma once
// Commands for colours, buildings, the anchors of head widgets, and entities that stand alone.
#include <limits>

#include "army/commands/ArmyCommandBase.h"
#include "ecs/assets/AssetRequest.h"
#include "host/base/Ref.h"

namespace host {
class Transform;
}

namespace ECS::Zarn {

struct C3DUI;

struct CmdArmyColor : ArmyCommand<CmdArmyColor> {
  std::string ToDebug() const override;
  void OnExecute(Entity army, Units units) override;

  host::Color color = kNoColor;
};

struct CmdArmyCampColor : ArmyCommand<CmdArmyCampColor> {
  std::string ToDebug() const override;
  void OnExecute(Entity army, Units units) override;

  host::Color CampColor = kNoColor;
};

struct CmdArmyRimColor : ArmyCommand<CmdArmyRimColor> {
  void OnExecute(Entity army, Units units) override;

  // The default takes the rim away, so a command sent with no fields set clears it.
  bool IsShowRimColor = false;
};

struct CmdCityBuildingColor : ArmyCommand<CmdCityBuildingColor> {
  std::string ToDebug() const override;
  void OnExecute(Entity army, Units units) override;

  host::Color color = kNoColor;  // of its units
};

struct CmdBuildCreate : ArmyCommand<CmdBuildCreate> {
  // Marks a command that brings its own entity into being; OnExecute makes no use of the entity it
  // is handed.
  bool IsCreation() const override { return true; }
  std::string ToDebug() const override;
  void OnExecute(Entity army, Units units) override;

  int64_t CfgId = 0;
  Vec3 Position{0};
  int64_t ArmyId = 0;  // 0: the building's garrison; below: none
  host::Color Color = kNoColor, CampColor{0, 0, 0, 1};
  // CmdArmyPathMove reads fields of these names from CBuild. It walks a path only for a SiegeId of
  // 1 or more, and places each way point at SiegeBasePos + SiegeBaseRot * point: with base (10, 0,
  // 0) and no rotation, (1, 0, 2) becomes (11, 0, 2).
  int64_t SiegeId = 0;
  Vec3 SiegeBasePos{0};
  Quat SiegeBaseRot = kNoRotation;
};

struct CmdBuildDestroy : ArmyCommand<CmdBuildDestroy> {
  void OnExecute(Entity army, Units units) override;
};

struct CmdBuildUpdate : ArmyCommand<CmdBuildUpdate> {
  std::string ToDebug() const override;
  void OnExecute(Entity army, Units units) override;

  Vec3 Position{0};
  int64_t ArmyId = 0;  // moves along; -1 for none
};

struct CmdCityChangeGarrison : ArmyCommand<CmdCityChangeGarrison> {
  std::string ToDebug() const override;
  void OnExecute(Entity army, Units units) override;

  // LastHeroId is matched against the UnitId of the garrison's units, and the first match is
  // removed.
  int32_t LastHeroId = 0, HeroId = 0;
};

// How a widget grows and rises within one level of the map.
struct WidgetLodBand {
  void ApplyTo(C3DUI& widget) const;

  bool ScaleAndOffset = false;
  // The largest float as MaxDistance leaves the band without a far end until the sender gives one.
  float MinDistance = 0, MaxDistance = std::numeric_limits<float>::max();
  float MinLHOffsetY = 0, MaxLHOffsetY = 0, MinLodSize = 0, MaxLodSize = 0, OffsetX = 0, OffsetZ = 0;
};

struct Cmd3DUICreate : ArmyCommand<Cmd3DUICreate>, WidgetLodBand {
  bool IsCreation() const override { return true; }
  void OnExecute(Entity army, Units units) override;

  Ref<host::Transform> transform;
  // A non-zero id wins even when TargetEntity is set too: with targetId 1 and a unit of army 1 as
  // TargetEntity, the widget follows the army.
  int32_t targetId = 0;  // 0: TargetEntity
  Entity TargetEntity;
  bool IsCanScale = true;
  float InitDistance = 15, BaseY = 100, BaseZ = 100, MinScale = 0.1f, MaxScale = 100;
  bool AutoClose = true;
  Vec3 FollowOffset{0};
};

struct Cmd3DUIDestroy : ArmyCommand<Cmd3DUIDestroy> {
  void OnExecute(Entity army, Units units) override;

  Ref<host::Transform> Trans;  // parked out of sight
};

// Does nothing without ScaleAndOffset.
struct Cmd3DUIUpdate : ArmyCommand<Cmd3DUIUpdate>, WidgetLodBand {
  void OnExecute(Entity army, Units units) override;

  int32_t targetId = 0;
};

struct CmdGameEntityCreate : PlainCommand<CmdGameEntityCreate> {
  std::string ToDebug() const override;
  void Execute() override;

  int64_t Id = 0;
  std::string ResName;
  EAssetType ResType = EAssetType::Renderer;
  bool IsEffect = false;
  Vec3 Position{0};
  Quat Rotation = kNoRotation;
  float Scale = 1;
};

struct CmdGameEntityDestroy : PlainCommand<CmdGameEntityDestroy> {
  std::string ToDebug() const override;
  void Execute() override;

  int64_t Id = 0;
};

// A school of fish is made anew with this share of its fish.
struct CmdGameEntitySetCount : PlainCommand<CmdGameEntitySetCount> {
  std::string ToDebug() const override;
  void Execute() override;

  int64_t Id = 0;
  // A share, not a number of fish: 0.5 asks for half, and the default of 1 for the full school.
  float CountRatio = 1;
};

}  // namespace ECS::Zarn
