// Whose an object is, and how it stands to the player.
#include "worldmap/objects/constants/GameConst.h"
#include "worldmap/objects/model/MapObjBase.h"

namespace SlgGame {

int64_t ObjectDataBase::AllianceId() const { return 0; }
std::string ObjectDataBase::AllianceNick() const { return {}; }
host::Color ObjectDataBase::AllianceColor() const { return {}; }
host::Color ObjectDataBase::PlayerInfoColor() const { return {}; }
int64_t ObjectDataBase::PlayerId() const { return 0; }
MapObjRelationComponent* ObjectDataBase::GetRelationInfo() const { return nullptr; }
MapObjAllianceInfoComponent* ObjectDataBase::GetAllianceInfo() const { return nullptr; }
MapObjPlayerInfoComponent* ObjectDataBase::GetPlayerInfo() const { return nullptr; }
eRelationType MapObjBase::RelationType() const { return eRelationType::Other; }
host::Color MapObjBase::RelationColor() const { return {}; }
std::string MapObjBase::RelationColorStr() const { return GameConst::UI3DHEAD_WHITE; }

}  // namespace SlgGame
