// Whose an object is, and how it stands to the player.
#include "worldmap/objects/components/owner/MapObjPlayerInfoComponent.h"
#include "worldmap/objects/components/owner/MapObjRelationComponent.h"
#include "worldmap/objects/constants/GameConst.h"
#include "worldmap/objects/model/MapObjBase.h"

namespace SlgGame {

// These three need the complete component classes for the cast in GetComponent, and the header
// only declares them. A component of a derived class is found only if it was also added under the
// class named here.
MapObjRelationComponent* ObjectDataBase::GetRelationInfo() const { return GetComponent<MapObjRelationComponent>(); }
MapObjAllianceInfoComponent* ObjectDataBase::GetAllianceInfo() const { return GetComponent<MapObjAllianceInfoComponent>(); }
MapObjPlayerInfoComponent* ObjectDataBase::GetPlayerInfo() const { return GetComponent<MapObjPlayerInfoComponent>(); }

int64_t ObjectDataBase::AllianceId() const {
  auto* alliance = GetAllianceInfo();
  // The 0 for no alliance is below the bound in IsMyAlliance, so such an object never counts as an
  // ally's.
  return alliance ? alliance->AllianceId() : 0;
}

std::string ObjectDataBase::AllianceNick() const {
  auto* alliance = GetAllianceInfo();
  return alliance ? alliance->AllianceNick() : "";
}

host::Color ObjectDataBase::AllianceColor() const {
  auto* alliance = GetAllianceInfo();
  return alliance ? alliance->Color() : host::Color{};
}

host::Color ObjectDataBase::PlayerInfoColor() const {
  auto* player = GetPlayerInfo();
  return player ? player->Color() : host::Color{};
}

int64_t ObjectDataBase::PlayerId() const {
  auto* player = GetPlayerInfo();
  return player ? player->PlayerId() : 0;
}

eRelationType MapObjBase::RelationType() const {
  auto* relation = GetRelationInfo();
  // OnRefreshEventComplete asks for the component before it calls this, so a node is never tagged
  // from the fallback.
  return relation ? relation->RelationType : eRelationType::Other;
}

host::Color MapObjBase::RelationColor() const {
  auto* relation = GetRelationInfo();
  return relation ? relation->RelationColor : host::Color{};
}

std::string MapObjBase::RelationColorStr() const {
  auto* relation = GetRelationInfo();
  // Falls back under the same condition as RelationColor; change the two together, or text and
  // colour would disagree.
  return relation ? relation->RelationColorStr : GameConst::UI3DHEAD_WHITE;
}

}  // namespace SlgGame
