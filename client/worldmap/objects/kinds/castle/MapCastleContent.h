/*
 * Declares the content of a castle, which mostly forwards to its resource proxy, and the view
 * state machine that tells the proxy of moves.
 */
#pragma once
#include "worldmap/objects/display/CommonObjectContent.h"
#include "worldmap/objects/display/ObjectViewFSM.h"
#include "worldmap/objects/kinds/castle/MapCastleContentResProxy.h"

namespace SlgGame {

class IHomeBuildingModel;

class MapCastleViewFSM : public ObjectViewFSM<MapCastleContent, MapCastle> {
 public:
  explicit MapCastleViewFSM(MapCastleContent* owner);
  void OnContentShowOrRefresh(bool isRefresh, uint64_t dataDirtyMask) override;
};

class MapCastleContent : public CommonObjectContent<MapCastle> {
 public:
  static constexpr float HomeRadius = 0.5f;

  MapCastleContent();
  MapCastleContentResProxy* ResProxy;
  MapCastleViewFSM* ViewFSM;

  // Without an object it counts as not the player's, so RelationColor falls back to the enemy
  // colour.
  bool IsMyCastle() const { return OBJ && OBJ->IsMy(); }
  bool EnableMoveCityCollider() const override { return !IsMyCastle(); }
  host::Color RelationColor() const override;
  std::string GetDebugString() const { return {}; }

  Collapsiable::CollapsibleRoot* GetCollapsibleRoot() const { return ResProxy->GetCollapsibleRoot(); }
  // Does nothing while the home has no root or no state machine, so a state set too early is lost.
  void SetCollapsibleState(Collapsiable::eCollapsibleState state, const std::any& param = {}) {
    ResProxy->SetCollapsibleState(state, param);
  }
  // The hot-update half knows them.
  IHomeBuildingModel* FindHomeBuilding(int64_t objId) const;
  // Returns null for an object that belongs to no model of the home.
  IHomeBuildingModel* FindHomeBuilding(const host::GameObject* go) const;
};

}  // namespace SlgGame
