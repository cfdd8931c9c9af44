/*
 * Keeps a city's model, pedestal, ground squares and head panel in step with its data. Model and
 * pedestal load by handle and report back later, so their callbacks check again whether the city
 * is still showing. OnModelLoaded sets Model and then brings the effects up to date, and
 * ShowLodModel does the same for a model that is already there. The city data is held from
 * PreOnInit to OnRelease, and many methods do nothing without it.
 */
#include "worldmap/objects/cities/view/MapCityContentResProxy.h"

#include "config/tables/TableFamousCity_Main.h"
#include "config/tables/TableFamousCity_Param.h"
#include "engine/core/D.h"
#include "facade/Assets.h"
#include "facade/Game.h"
#include "facade/MapObjects.h"
#include "host/base/Numbers.h"
#include "render/quality/CSWorldObjClickInfo.h"
#include "resources/handles/ModelSettings.h"
#include "worldmap/objects/cities/MapCityUtil.h"
#include "worldmap/objects/cities/view/MapCityContent.h"
#include "worldmap/objects/constants/MapConst.h"
#include "worldmap/objects/display/parts/IsLowQuality.h"
#include "worldmap/objects/hooks/MapMainFix.h"
#include "worldmap/view/visuals/SimpleGameObjParam.h"

namespace SlgGame {

using VlkGame::D;
using Proxy = MapCityContentResProxy;

constexpr int kLayerInBattle = 13, kPedestalLayer = 15;

Proxy::MapCityContentResProxy(MapCityContent* content) : CommonContentResProxyWithLodAndEffect(content), fightLogic(content) {}

// The city data is fetched before subscribing, because the handler leads to SetProtectEffect,
// which reads it.
void Proxy::PreOnInit() {
  CommonContentResProxy::PreOnInit();
  _cityData = fightLogic.OBJ();
  Facade::Game::OnSyncServerTime += {this, &Proxy::UpdateOpenTime};
}

// Unsubscribing comes first, so that no time sync reaches a proxy that is being taken apart.
void Proxy::OnRelease() {
  Facade::Game::OnSyncServerTime -= {this, &Proxy::UpdateOpenTime};
  VF::Detach(BaseDecorationHandle);
  VF::DestroyGameObject(BaseDecorationHandle, false, false);
  // The model goes back to a pool, and must come out of it as it was made.
  CityTransparency::SetLayer(mapModelSetting, MapCity::Kind.layer);
  seeThrough_.Release();
  // The lights are found through the loaded model, so they must be reset before the base class
  // releases it.
  SetLights(Lights::Off);
  _cityData = nullptr;
  LodUIControl = nullptr;
  CommonContentResProxyWithLodAndEffect::OnRelease();
}

// Finds the component once and keeps it. A model that lacks it is remembered too, so the error is
// logged once for that model and not at every call.
MapCityModelSetting* Proxy::MapCityModelSetting() {
  if (mapCityModelSetting) return mapCityModelSetting;
  host::GameObject* model = VF::TryGetGameObject(_modelHandle);
  if (!model || model == modelWithoutSetting_) return nullptr;
  if ((mapCityModelSetting = model->GetComponent<SlgGame::MapCityModelSetting>())) return mapCityModelSetting;
  modelWithoutSetting_ = model;
  D::Error("名城模型 " + model->Name() + "  没挂MapCityModelSetting  积分特效没地飞, 阶段切换没法闪");
  return nullptr;
}

// If the load callback ran while the city was hidden, Model is still null and the whole of
// OnModelLoaded is run now. Otherwise a refresh is enough.
void Proxy::ShowLodModel() {
  CommonContentResProxyWithLodAndEffect::ShowLodModel();
  if (!VF::IsLoaded(_modelHandle)) return;
  // It may have come while the city was out of view.
  if (!Model) return OnModelLoaded(_modelHandle);
  SetProtectEffect();
  RefreshAllButBubble();
}

// Model stays null when the city is not showing, which is how ShowLodModel later knows that this
// work is still to be done.
void Proxy::OnModelLoaded(int32_t handle) {
  if (!_cityData || !(Model = _owner->IsShowing() ? LoadedModel(handle) : nullptr)) return;
  VF::ChangeColor(handle, host::Color(), 0.08f);
  SetProtectEffect();
  if (_cityData->IsCenterCity()) MapMainFix::CenterCityComponentSwitch(Model);
  if (!_cityData) return;  // whoever heard of it has ended the picture
  RefreshAllButBubble();
  // A battle may have begun before there was a model to make transparent, so the change is started
  // here as well.
  if (_cityData->InBattle() && _cityData->IsExpandBattle()) StartChangeModelToTransparent();
  // The plain pedestal is higher.
  float lift = !IsLowQuality() ? 0 : _cityData->IsCenterCity() ? 0.933f : 0.733f;
  // With low quality the centre city is raised by 0.933 and other cities by 0.733; otherwise the
  // lift is 0.
  VF::SetPosition(handle, VF::GetPosition(handle), true, lift);
  OnCityModelLoaded();
}

// Leaves out the protection bubble, which both callers set themselves beforehand.
void Proxy::RefreshAllButBubble() {
  RefreshLineEffect();
  RefreshCityStateInfo();
  RefreshGassionInfoEffect();
  RefreshOccupyCityEffect(false);
  RefreshModelBaseDecoration();
  SetTreasureTaskEffect(_cityData->BountyFamousBattle ||
                        MapMainFix::Ask(Facade::Bounty::GetCurrentTaskFamousCityID) == _cityData->CityPosCfg()->id);
}

// The squares are shown under the city's main object and not under the model, so they have to be
// hidden by name.
void Proxy::HideModel() {
  HideFlagEffectRing();
  HideFlagEffectRingNoAlliance();
  CommonContentResProxyWithLodAndEffect::HideModel();
}

// Clears what belongs to this model before the base class gives it up. The gates are destroyed at
// once, since a delayed removal could come after the model has been handed on.
void Proxy::DestroyModel() {
  HideFlagEffectRing();
  HideFlagEffectRingNoAlliance();
  bubble_ = contest_ = guardian_ = bountyMark_ = {};
  belts_.clear();
  _performSkillName.clear();
  // The next city of this look may have no gate, and a tap there would mean this one's.
  if (Model)
    for (auto* gate : Model->GetComponentsInChildren<World::CSWorldObjClickInfo>(true))
      if (gate->dataType == MapConst::ClickType_CityBuilding) host::DestroyNow(gate);
  // The remembered failure is dropped as well, so the next model is searched for its setting.
  Model = modelWithoutSetting_ = nullptr;
  mapCityModelSetting = nullptr;
  OnCityModelLoaded = nullptr;
  CommonContentResProxyWithLodAndEffect::DestroyModel();
}

IMapBattleMarch* Proxy::GetBattleBuild() { return _cityData; }

// The layer is set even if the model is already transparent, but the copies are not begun twice.
// If the battle is over by now, no copies are begun at all.
void Proxy::ChangeModelToTransparent() {
  SlgGame::MapModelSetting* setting = _cityData ? MapModelSetting() : nullptr;
  if (!setting) return;
  CityTransparency::SetLayer(setting, kLayerInBattle);
  if (seeThrough_.IsOn()) return;
  if (_cityData->InBattle()) seeThrough_.Begin(*setting);
  RefreshOccupyCityEffect(_cityData->InBattle());
}

// Transparency ends before the lights are refreshed, because they stay off while it is on.
void Proxy::RevertModelToTransparent() {
  CommonContentResProxyWithLodAndEffect::RevertModelToTransparent();
  CityTransparency::SetLayer(mapModelSetting, MapCity::Kind.layer);
  seeThrough_.Revert();
  RefreshOccupyCityEffect(false);
}

// The argument is ignored: the kind of city picks the panel. A panel that is already up is kept,
// so this can be called at every refresh.
void Proxy::ShowOrRefreshUI(EHeadUIType) {
  if (!_cityData) return;
  EHeadUIType panel = _cityData->IsCenterCity()   ? EHeadUIType::RoyalCityCenter
                      : _cityData->IsPowerTower() ? EHeadUIType::RoyalCityTowerCenter
                                                  : EHeadUIType::HeadCityCenter;
  if (!UIProxy->Have3DHead(panel)) Show3DUI(panel);
}

void Proxy::HideUI() {
  using enum EHeadUIType;
  Hide3DUI({CityBuildingHp, AllianceName, MapBattleBuildInfo, HeadCityCenter, RoyalCityCenter, RoyalCityTowerCenter});
}

std::string Proxy::AllianceMaterial() const {
  return ResUtilsMain::ColorKey(_cityData ? _cityData->AllianceColor() : host::Color()) + "CityMat";
}

void Proxy::ShowFlagEffect(float radius) { _flagEffectRing.Show(_mainGo, radius, AllianceMaterial()); }
void Proxy::ShowFlagRoyalEffect(float radius) { _flagEffectRoyal.Show(_mainGo, radius, AllianceMaterial()); }
void Proxy::ShowFlagEffectRingNoAlliance(float radius) { _flagEffectRingNoAlliance.Show(_mainGo, radius, "NoAllianceCityMat"); }
void Proxy::ShowFlagEffectRoyalNoAlliance(float radius) { _flagEffectRoyalNoAlliance.Show(_mainGo, radius, "NoAllianceCityMat"); }

// Clearing the flag keeps a later RefreshFlagEffectRing from bringing the square back.
void Proxy::HideFlagEffectRing() {
  showFlagEffectRing = false;
  _flagEffectRing.Hide();
  _flagEffectRoyal.Hide();
}

// An alliance id below 1 means that nobody holds the city, so there is no colour to renew. The
// centre city gets the royal square in addition to the ordinary one.
void Proxy::RefreshFlagEffectRing() {
  if (!showFlagEffectRing || !_cityData || _cityData->AllianceId() < 1) return;
  ShowFlagEffect(float(_cityData->CityEffectRadius()));
  if (_cityData->IsCenterCity()) ShowFlagRoyalEffect(float(_cityData->RoyalCityEffectRadius()));
}

// Without LodUIControl the squares stay as they are. Out of sight both plain squares go; in sight
// the centre city has two and other cities one.
void Proxy::RefreshLineEffect() {
  if (!LodUIControl) return;
  if (!ModelInSight()) return HideFlagEffectRingNoAlliance();
  ShowFlagEffectRingNoAlliance(float(_cityData->CityEffectRadius()));
  if (_cityData->IsCenterCity()) ShowFlagEffectRoyalNoAlliance(float(_cityData->RoyalCityEffectRadius()));
}

void Proxy::RefreshFlagEffectRingNoAlliance() {
  if (_cityData && _cityData->AllianceId() >= 1) HideFlagEffectRingNoAlliance();
}

void Proxy::RefreshModelBaseDecoration() {
  if (LodUIControl) ModelInSight() ? ShowBaseDecoration() : HideBaseDecoration();
}

// The first successful call creates and loads the pedestal; later ones just make it visible again.
// If no asset is found the handle stays unset, so the next call tries anew.
void Proxy::ShowBaseDecoration() {
  if (!_cityData || !_mainGo || !_cityData->IsFamousCity()) return;
  if (VF::IsValid(BaseDecorationHandle)) return VF::SetVisible(BaseDecorationHandle, true);

  const int32_t level = _cityData->CityPosCfg()->Level;
  Velkin::BigSceneFx::View::SimpleGameObjParam param;
  param.Layer(kPedestalLayer);
  param.SetScale(1);
  if (!IsLowQuality()) {
    // City levels count from 1 and this lookup from 0, so level 1 asks for 0.
    param.ResName(MapCityUtil::FromCityLevelGetBaseDecorationName(host::WrapSub(level, 1)));
  } else if (const auto* config = MapCityUtil::GetConfig()) {
    constexpr float kScales[] = {0.97f, 1.05f, 1.14f};
    param.ResName(config->LowPedestal);
    // Levels go in pairs: 1 and 2 take 0.97, 3 and 4 take 1.05, 5 and 6 take 1.14. Level 4, for
    // example, gives (4 - 1) / 2 = 1. Other levels keep the scale of 1 set above.
    if (level >= 1 && level <= 6) param.SetScale(kScales[(level - 1) / 2]);
  }
  if (param.ResName().empty() || !Facade::Assets::AssetIsExist(param.ResName())) return;

  BaseDecorationHandle = VF::CreateCommonlyGameObject(CommonlyGameObjType::NormalGameObject, -1);
  VF::SetParam(BaseDecorationHandle, param);
  VF::SetVersion(BaseDecorationHandle, _cityData->version);
  VF::AttachTo(BaseDecorationHandle, _mainGo);
  VF::Load(BaseDecorationHandle, {this, &Proxy::OnBaseDecorationLoaded});
}

// The view may have changed during loading, so visibility is decided again here. For a hidden city
// nothing is done.
void Proxy::OnBaseDecorationLoaded(int32_t) {
  if (_owner->IsShowing()) RefreshModelBaseDecoration();
}

}  // namespace SlgGame
