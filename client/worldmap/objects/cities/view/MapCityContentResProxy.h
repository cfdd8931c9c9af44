#pragma once
// Draws one city: model and pedestal, the squares around it, its bubble, its lights and the effects of its war.
#include "worldmap/objects/cities/view/CityParts.h"
#include "worldmap/objects/cities/view/MapCityContentFightLogic.h"
#include "worldmap/objects/display/proxies/CommonContentResProxyWithLod.h"

namespace VkGUI {
class UITweener;
}

namespace SlgGame {

class MapCityModelSetting;

class MapCityContentResProxy : public CommonContentResProxyWithLodAndEffect {
 public:
  explicit MapCityContentResProxy(MapCityContent* content);

  static std::string TreasureTaskFlagShowResName;  // read when it is empty
  MapCityContentFightLogic fightLogic;
  Ref<host::GameObject> Model;
  Action<> OnCityModelLoaded;  // emptied with the model
  bool IsShowBuildingLine = false;
  SlgGame::MapCityModelSetting* MapCityModelSetting();  // none until the model has loaded

  void PreOnInit() override;
  void OnRelease() override;
  void ShowLodModel() override;
  void HideModel() override;
  void DestroyModel() override;
  void OnModelLoaded(int32_t handle) override;
  void OnBattleLayerViewLodChange(bool enterNear) override { enterNear ? ShowModel() : HideModel(); }
  IMapBattleMarch* GetBattleBuild() override;
  void ChangeModelToTransparent() override;
  void RevertModelToTransparent() override;

  void ShowOrRefreshUI(EHeadUIType unused = {});
  void HideUI();

  // The squares in the holder's colour. RefreshFlagEffectRing renews what ShowFlagEffectRing shows.
  void ShowFlagEffect(float radius);
  void ShowFlagRoyalEffect(float radius);
  void ShowFlagEffectRing(float radius, bool /*selectedOne*/) {
    showFlagEffectRing = true;
    ShowFlagEffect(radius);
  }
  void ShowFlagEffectRoyal(float radius, bool /*selectedOne*/) { ShowFlagRoyalEffect(radius); }
  void HideFlagEffectRing();
  void RefreshFlagEffectRing();
  // The plain ones, which show with the model.
  void RefreshLineEffect();
  void ShowFlagEffectRingNoAlliance(float radius);
  void ShowFlagEffectRoyalNoAlliance(float radius);
  void HideFlagEffectRingNoAlliance() {
    _flagEffectRingNoAlliance.Hide();
    _flagEffectRoyalNoAlliance.Hide();
  }
  void RefreshFlagEffectRingNoAlliance();

  // The pedestal.
  void RefreshModelBaseDecoration();
  void ShowBaseDecoration();
  void HideBaseDecoration() { VF::SetVisible(BaseDecorationHandle, false); }

  void SetProtectEffect();
  void UpdateOpenTime() { SetProtectEffect(); }
  std::string GetEffName() const;  // of a famous city's bubble
  void RefreshOccupyCityEffect(bool isBattle);
  void RefreshCityStateInfo();
  void RefreshGassionInfoEffect();
  void SetTreasureTaskEffect(bool show);
  void OnCitySettingTweenFunc(const Func<void, VkGUI::UITweener*, int, int>& action);  // each light, its index, their number

  // The royal centre and its towers.
  void RefreshCenterStageEffect();
  void RefreshHologramTween(bool tweenFade);
  void OnActivityStatusChanged(bool isOpen);
  void RefreshRoyalCotyTowerPowerFireEffect();

  void PlayPerformSkill(int32_t buildSkillId, int64_t /*targetId*/);
  void HidePerformSkill();
  void OnPlaySkill(int32_t unitId, int32_t skillId, int64_t targetArmyId, std::span<const int64_t> targetArmyIds) {
    fightLogic.PlaySkill(unitId, skillId, targetArmyId, targetArmyIds);
  }
  void PlayHit() {}

 private:
  enum class Lights { Off, On, ComingOn };
  bool ModelShows() const { return VF::IsRenderVisible(_modelHandle) && VF::IsVisible(_modelHandle); }
  void RefreshAllButBubble();
  void SetLights(Lights lights);
  void OnBaseDecorationLoaded(int32_t handle);
  std::string AllianceMaterial() const;
  bool TowerMayFireAt(const MapCity& centre) const;

  MapCity* _cityData = nullptr;  // from OnInit to OnRelease
  Ref<SlgGame::MapCityModelSetting> mapCityModelSetting;
  Ref<host::GameObject> modelWithoutSetting_;
  int32_t BaseDecorationHandle = 0;
  AreaSquare _flagEffectRing{false}, _flagEffectRingNoAlliance{false}, _flagEffectRoyal{true}, _flagEffectRoyalNoAlliance{true};
  bool showFlagEffectRing = false;
  NamedEffect bubble_, contest_, guardian_, bountyMark_;
  std::vector<NamedEffect> belts_;
  std::string _performSkillName;
  CityTransparency seeThrough_;
};

}  // namespace SlgGame
