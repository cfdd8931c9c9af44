#pragma once
#include <string>

#include "host/base/Math.h"
#include "worldmap/objects/model/IMapObjDataComponent.h"
#include "worldmap/objects/model/eRelationType.h"

namespace SlgGame {

class MapObjAllianceInfoComponent;
class MapObjPlayerInfoComponent;

// Whether an object is the player's, a friend's, a stranger's or an enemy's. It refreshes the components it is bound to.
class MapObjRelationComponent : public IMapObjDataComponent {
 public:
  MapObjRelationComponent(ObjectDataBase* owner, MapObjPlayerInfoComponent* playerInfo);
  explicit MapObjRelationComponent(ObjectDataBase* owner, MapObjAllianceInfoComponent* allianceInfo = nullptr);

  MapObjPlayerInfoComponent* PlayerInfo = nullptr;
  MapObjAllianceInfoComponent* AllianceInfo = nullptr;
  eRelationType RelationType{};
  std::string RelationColorStr;  // six hexadecimal digits
  host::Color RelationColor;
  std::string RelationStateBgImg;

  bool IsMy() const;
  bool IsMyAlliance() const;
  bool RefreshRelation();  // true where it has changed

  void Clear() override;
  void OnRefreshEvent(uint64_t& mask) override;

 private:
  eRelationType Judge() const;
};

}  // namespace SlgGame
