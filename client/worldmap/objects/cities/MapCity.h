#pragma once
// A famous city, the royal centre or one of its towers: one for each row of FamousCity_Main, as long as the map is loaded.
// The server's records reach it through its MapCityMapObj, which stands for it in the registry.
#include "worldmap/objects/cities/bases/MapStronghold.h"
#include "worldmap/objects/components/buildings/CityComponents.h"
#include "worldmap/objects/constants/MapConst.h"
#include "worldmap/objects/kinds/building/IMapBattle.h"
#include "worldmap/objects/kinds/building/IMapBattleMarch.h"
#include "worldmap/objects/model/ContentFlags.h"

namespace SlgGame {

class AllianceFlagData;
class MapCityContent;
class MapCityContentResProxy;
class MapCityMapObj;
class MapCityModelSetting;
class MapCommonMarch;
class MapObjBattleMarchInfoComponent;
class MapObjBattleTypeComponent;
class MapObjOccupationInfoComponent;
namespace Message {
class BattleState;
class MapObject;
}  // namespace Message
namespace TableMain {
struct TableFamousCity_Main;
struct TableMapPos_FamousCity;
}  // namespace TableMain

class MapCity : public MapStrongholdLinkNodeBase, public IMapBattle, public IMapBattleMarch {
 public:
  static constexpr KindInfo Kind{.type = eMapObjType::City,
                                 .contentFlag = ContentFlags::FocusMoveCityCollider | ContentFlags::FocusLod |
                                                ContentFlags::FocusAllianceBuildingCollider | ContentFlags::FocusLOD3UIToggle,
                                 .clickType = MapConst::ClickType_City,
                                 .layer = 18,
                                 .modelType = KindInfo::ModelType::NormalGameObjectWithChangeColor,
                                 .colliders = true,
                                 .states = KindInfo::ModelAt(1, 4)};
  // States, and the phases of a famous city while it is open. The royal ones are fought over in phase 2.
  static constexpr int32_t kLocked = 0, kCountdown = 1, kOpen = 2;
  static constexpr int32_t kBossPhase = 2, kPowerPhase = 3, kContest = 4, kControlProtection = 5, kLastPhase = 8, kRoyalFight = 2;
  static constexpr int32_t kRoyalLevel = 7;

  MapCity();
  // False, with a log line, for a row without a place.
  bool InitData(const TableMain::TableFamousCity_Main* row);

  SlgGame::MapCityMapObj* MapCityMapObj = nullptr;  // none once the registry has removed it
  bool IsLoadData = false;                          // a famous city's record has come
  bool BountyFamousBattle = false;                  // the hot-update half sets these two
  int64_t OccupyTime = 0;

  eMapObjType ObjType() const override { return Kind.type; }
  const TableMain::TableFamousCity_Main* CityPosCfg() const { return _cityPosCfg; }
  const TableMain::TableMapPos_FamousCity* CityFamousCity() const { return _cityFamousCity; }  // may be none
  int32_t CityType() const;
  bool IsCenterCity() const { return CityLevel() == kRoyalLevel && CityType() == 2; }
  bool IsArcherTower() const { return IsCenterCity(); }
  bool IsPowerTower() const { return CityType() == 3; }
  bool IsFamousCity() const { return !IsCenterCity() && !IsPowerTower(); }
  int32_t CityLevel() const;
  int32_t MaxReinforceCount() const { return 0; }
  bool CanViewLine() const override { return true; }
  bool IsUnLock() const override;

  // The sides of its squares.
  int32_t CityEffectRadius() const;
  int32_t RoyalCityEffectRadius() const;
  bool Contains(const host::Vec3& pos) const override { return ContainsGridSize(pos); }
  bool ContainsGridSize(const host::Vec3& pos) const;  // only while it has a content

  MapCityContent* Content() const;
  SlgGame::MapCityModelSetting* MapCityModelSetting() const;
  std::span<const host::Vec2> LodUIOffset();  // of its head widget, by level
  void LodUIOffset(std::vector<host::Vec2> offsets) { _lodUIOffset = std::move(offsets); }

  const std::string& allianceNike() const;
  int64_t OwnerAllianceId() const { return AllianceId(); }
  const AllianceFlagData& FlagData() const;
  const std::vector<int32_t>& DeBuffLists() const;
  bool IsMyAllianceFight() const { return IsMyAlliance(); }
  eRelationType RelationType() const { return IsMyAlliance() ? eRelationType::Ally : eRelationType::Enemy; }
  host::Color RelationColor() const;
  MapCommonMarch* MineMarchInBuild() const;
  int64_t OpenTime() const;

  // By the component of its kind.
  int32_t State() const { return Info().State(); }
  int32_t SubState() const { return Info().SubState(); }
  bool IsProtect() const;
  bool IsFirst() const { return _famousCityInfoComponent->FirstOccupyTime() > 0; }
  int32_t LastSubState() const { return _famousCityInfoComponent->LastSubState; }
  void LastSubState(int32_t subState) { _famousCityInfoComponent->LastSubState = subState; }
  bool OpenProtect() const { return _famousCityInfoComponent->OpenProtect(); }
  eRelationType GarrisonRelationType() const { return _famousCityInfoComponent->GarrisonRelationType(); }
  bool IsMyAlncDeclare() const { return _famousCityInfoComponent->IsMyAlncDeclare(); }

  MapObjFamousCityInfoComponent* GetFamousCityInfoComponent() const { return _famousCityInfoComponent; }
  MapObjRoyalCityInfoComponent* GetRoyalCityInfoComponent() const { return _royalCityInfoComponent; }
  MapObjRoyalCityTowerInfoComponent* GetRoyalCityTowerInfoComponent() const { return _royalCityTowerInfoComponent; }
  MapObjBattleTypeComponent* GetBattleType() const { return _battleType; }

  int32_t AtkCount() const override;
  int32_t DefCount() const override;
  bool InBattle() const override;
  bool IsExpandBattle() const;
  bool GetInBattle() const override;
  // A city has no health of its own.
  void SetMp(int64_t) override {}
  void SetHp(int64_t) override {}
  void SetTotalHp(int64_t) override {}
  void SetObjId(int64_t) override {}
  void SetInBattle(bool) override {}

  void LoadData(const Message::MapObjectFamousCity* record);
  void LoadData(const Message::MapObjectRoyalCity& record) { _royalCityInfoComponent->LoadData(record); }
  void LoadData(const Message::MapObjectRoyalCityTower& record) { _royalCityTowerInfoComponent->LoadData(record); }
  void LoadData(const Message::BattleState& state);
  void LoadDataBattleMarch(const Message::MapObject& record);
  void ForgetRecords();  // they told of the same city on another server
  void OnRefreshEvent(uint64_t& mask) override;
  void Clear() override;

  std::string GetDebugString(bool isDetail) const override;
  std::string GetDebugString() const { return {}; }

 private:
  const CityInfoComponent& Info() const;
  MapCityContentResProxy* Proxy() const;  // none unless it is drawn
  void HideBeAttackedEffect();

  const TableMain::TableFamousCity_Main* _cityPosCfg = nullptr;
  const TableMain::TableMapPos_FamousCity* _cityFamousCity = nullptr;
  std::optional<std::vector<host::Vec2>> _lodUIOffset;
  MapObjAllianceInfoComponent* _allianceInfoData;
  MapObjOccupationInfoComponent* _occupationInfoComponent;
  MapObjBattleTypeComponent* _battleType;
  MapObjFamousCityInfoComponent* _famousCityInfoComponent;
  MapObjBattleMarchInfoComponent* _battleMarchData;
  MapObjRoyalCityInfoComponent* _royalCityInfoComponent;
  MapObjRoyalCityTowerInfoComponent* _royalCityTowerInfoComponent;
  MapObjRelationComponent* _mapObjRelationComponent;
};

}  // namespace SlgGame
