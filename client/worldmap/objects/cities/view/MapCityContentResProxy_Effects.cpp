/*
 * Chooses and places the effects that tell a city's condition: bubble, lights, contest and bounty
 * marks, the centre's belts and guardian, and the towers' fire. The refresh methods read the
 * city's state anew and then show or hide, so they can be called again at any change. Most of them
 * depend on a loaded model, whose setting supplies lights and anchor points. RefreshCityStateInfo
 * sends the centre and the towers to their own methods and handles the other cities itself.
 */
#include "config/CommonParam.h"
#include "config/tables/TableActivity_FamousCity.h"
#include "config/tables/TableBuilding_Skill.h"
#include "config/tables/TableFamousCity_Main.h"
#include "config/tables/TableRoyalCity_Param.h"
#include "engine/core/AtRestart.h"
#include "engine/core/D.h"
#include "facade/Territory.h"
#include "game/TimeMod.h"
#include "render/effects/EffectMgr.h"
#include "resources/handles/ModelSettings.h"
#include "ui/widgets/tween/TweenPath.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/cities/MapCityMgr.h"
#include "worldmap/objects/cities/MapCityUtil.h"
#include "worldmap/objects/constants/GameConst.h"
#include "worldmap/objects/display/parts/EffectSlot.h"
#include "worldmap/objects/display/parts/IsLowQuality.h"

namespace SlgGame {

using namespace TableMain;
using Facade::Territory;
using host::Vec3;
using Proxy = MapCityContentResProxy;

namespace {

// Null when there is no setting or no point; callers must allow for that.
host::GameObject* ScorePoint(const MapCityModelSetting* setting) {
  return setting && !setting->FlyScoreBindPoint.empty() ? setting->FlyScoreBindPoint[0].get() : nullptr;
}

// An index past the end gives null instead of reading outside the list. Point 0 carries the belts
// and point 1 the guardian.
host::GameObject* CustomPoint(const MapCityModelSetting* setting, size_t index) {
  return setting && index < setting->CustomBindPoint.size() ? setting->CustomBindPoint[index].get() : nullptr;
}

// The getter may be unset. The -1 then makes Activity return null, and UnlockedLevel turns that
// into 0.
int32_t LastActivityId() { return Territory::GetLastActivityId ? Territory::GetLastActivityId() : -1; }
const TableActivity_FamousCity* Activity(int32_t id) { return id > 0 ? TableActivity_FamousCity::Get(id) : nullptr; }

// Takes the last entry of the list as the level reached, so the order of the entries matters.
int32_t UnlockedLevel(const TableActivity_FamousCity* activity) {
  return activity && !activity->CityLevelUnlock.empty() ? activity->CityLevelUnlock.back() : 0;
}

}  // namespace

std::string Proxy::TreasureTaskFlagShowResName;
// The name is static and outlives a restart; emptying it makes SetTreasureTaskEffect read the
// setting again.
static const VlkGame::AtRestart renew([] { Proxy::TreasureTaskFlagShowResName.clear(); });

std::string Proxy::GetEffName() const {
  if (_cityData && _cityData->State() == MapCity::kOpen && _cityData->SubState() == MapCity::kControlProtection)
    return IsLowQuality() ? GameConst::STR_PROETCT_EFFECT_NAME_CONTROL_LOW : GameConst::STR_PROETCT_EFFECT_NAME_CONTROL;
  return IsLowQuality() ? GameConst::STR_PROETCT_EFFECT_NAME_LOW : GameConst::STR_PROETCT_EFFECT_NAME;
}

// Called for each model shown and at each server time sync. Scale for famous cities goes by level:
// below 5 it is 2, from 5 to just under the royal level 2.2, and from there on 7.5.
void Proxy::SetProtectEffect() {
  if (!Model) return;
  if (!ModelShows() || !_cityData->IsProtect()) return bubble_.Hide(*this);
  if (_cityData->IsFamousCity()) {
    int32_t level = _cityData->CityLevel();
    return bubble_.Show(*this, GetEffName(), Model, level < 5 ? 2 : level < MapCity::kRoyalLevel ? 2.2f : 7.5f);
  }
  // The centre and the towers take name and scale from the settings, the scale under the same key
  // with "Scale" added, or 1 if there is none.
  const std::string key = _cityData->IsCenterCity() ? "RoyalCityProtectEffect" : "RoyalTowerProtectEffect";
  bubble_.Show(*this, CommonParam<std::string>::GetValue(key), Model, CommonParam<float>::GetValue(key + "Scale", 1));
}

// Empty slots are skipped but still counted: with four slots and the first one empty, the action
// gets indexes 1 to 3 and a count of 4.
void Proxy::OnCitySettingTweenFunc(const Func<void, VkGUI::UITweener*, int, int>& action) {
  if (auto* setting = MapCityModelSetting())
    for (int i = 0, count = int(setting->tween.size()); i < count; ++i)
      if (VkGUI::UITweener* tween = setting->tween[size_t(i)].get()) action(tween, i, count);
}

void Proxy::SetLights(Lights lights) {
  OnCitySettingTweenFunc([lights](VkGUI::UITweener* tween, int, int) {
    if (lights == Lights::Off) {
      tween->ResetToBeginning();
      tween->Stop();  // or one that was coming on would begin anew
    } else if (lights == Lights::On) {
      tween->ResetToEnd();
    } else {
      tween->ResetAndPlayForward();
    }
  });
}

// They burn while an alliance holds the city or several fight for it, but not over a battle on its ground.
void Proxy::RefreshOccupyCityEffect(bool isBattle) {
  if (!_cityData || !_cityData->IsFamousCity()) return;
  const bool held = _cityData->GetFamousCityInfoComponent()->OccupyId() >= 1;
  // The comparison takes in the contest and every phase numbered above it.
  const bool open = _cityData->State() == MapCity::kOpen && _cityData->SubState() >= MapCity::kContest;
  // Transparency is tested besides the argument, because a general refresh passes false even
  // during a battle.
  SetLights((held || open) && !isBattle && !seeThrough_.IsOn() ? Lights::On : Lights::Off);
}

// The burst belongs to the step from the boss or power phase into the contest. The previous phase
// is kept on the city and not here, so a rebuilt picture does not take an old step for a new one.
void Proxy::RefreshCityStateInfo() {
  if (!_cityData) return;
  MapCity& city = *_cityData;
  if (city.IsCenterCity()) return RefreshCenterStageEffect();
  if (city.IsPowerTower()) return RefreshHologramTween(false);

  bool wasBefore = city.LastSubState() == MapCity::kBossPhase || city.LastSubState() == MapCity::kPowerPhase;
  if (city.State() != MapCity::kOpen || city.SubState() != MapCity::kContest || !wasBefore) return RefreshOccupyCityEffect(false);

  if (!seeThrough_.IsOn()) SetLights(Lights::ComingOn);
  // Played at view levels below 3, at the score point or, without one, at the city's position.
  if (auto burst = MapCityUtil::CityStateChgPlayEffectInfo(city.CityPosCfg()->Level); burst && MapModMain::Inst().ViewLod < 3) {
    host::GameObject* point = ScorePoint(MapCityModelSetting());
    EffectSlot::PlayAt(std::string(*burst), point ? point->transform()->Position() : city.Position(), 3);
  }
  // Recorded even if no burst was played, so that coming closer later does not set off a late one.
  city.LastSubState(city.SubState());
}

// A city that is not open counts as phase 0. The mark shows in the contest and under control
// protection, and is hidden otherwise.
void Proxy::RefreshGassionInfoEffect() {
  if (!_cityData || !_cityData->IsFamousCity() || !MapCityModelSetting()) return;
  int32_t phase = _cityData->State() == MapCity::kOpen ? _cityData->SubState() : 0;
  if (!ModelShows() || (phase != MapCity::kContest && phase != MapCity::kControlProtection)) return contest_.Hide(*this);
  contest_.Show(*this, MapCityUtil::CityStateGassionPlayEffectInfo(_cityData->CityPosCfg()->Level).value_or(""),
                ScorePoint(MapCityModelSetting()));
}

// Without a model the request is dropped; OnModelLoaded works out the mark again through
// RefreshAllButBubble.
void Proxy::SetTreasureTaskEffect(bool show) {
  if (!Model) return;
  if (!show || !ModelShows()) return bountyMark_.Hide(*this);
  if (TreasureTaskFlagShowResName.empty())
    TreasureTaskFlagShowResName = CommonParam<std::string>::GetValue("Mercenary_CityBattle_eff");
  bountyMark_.Show(*this, TreasureTaskFlagShowResName, Model);
}

// Belts are shown from the first up to the unlocked level: with level 2, belts 0 and 1 show and
// the rest are hidden.
void Proxy::RefreshCenterStageEffect() {
  const TableActivity_FamousCity* activity = Activity(LastActivityId());
  const int32_t unlocked = UnlockedLevel(activity);
  const auto belts = MapCityUtil::CenterCityStageEffectInfos();
  belts_.resize(belts.size());
  for (size_t i = 0; i < belts.size(); ++i) {
    if (int32_t(i) < unlocked && ModelShows()) belts_[i].Show(*this, belts[i], CustomPoint(MapCityModelSetting(), 0));
    else belts_[i].Hide(*this);
  }

  const auto guardians = MapCityUtil::CenterCityRobotEffectInfos();
  // Stages count from 1, so stage 1 takes entry 0. Stage 0 wraps to a huge index and fails the
  // bound check, which leaves the guardian as it was. The activity cannot be null here, since an
  // unlocked level of 1 or more comes from one.
  if (unlocked < 1 || !ModelShows()) guardian_.Hide(*this);
  else if (size_t stage = size_t(activity->Stage) - 1; stage < guardians.size())
    guardian_.Show(*this, guardians[stage], CustomPoint(MapCityModelSetting(), 1));
}

// The last digit of the city id is compared with the unlocked level: a tower whose id ends in 3
// lights up from level 3. A running activity goes before the last one.
void Proxy::RefreshHologramTween(bool tweenFade) {
  if (!_cityData) return;
  int32_t current = Territory::GetCurActivityId ? Territory::GetCurActivityId() : 0;
  bool visible = _cityData->CityPosCfg()->id % 10 <= UnlockedLevel(Activity(current > 0 ? current : LastActivityId()));
  SetLights(!visible ? Lights::Off : tweenFade ? Lights::ComingOn : Lights::On);
}

// The argument is ignored, as both refreshes look up the activity themselves. A tower's lights
// play their way on here, whereas an ordinary refresh sets them straight to the end.
void Proxy::OnActivityStatusChanged(bool) {
  if (!_cityData) return;
  if (_cityData->IsPowerTower()) RefreshHologramTween(true);
  else if (_cityData->IsCenterCity()) RefreshCenterStageEffect();
}

// The city must be a power tower and the other one the centre, since their components are used
// unchecked. Both need a holder, and the holders must differ; when the activity spans servers,
// their servers must differ too.
bool Proxy::TowerMayFireAt(const MapCity& centre) const {
  const auto& tower = *_cityData->GetRoyalCityTowerInfoComponent();
  const auto& target = *centre.GetRoyalCityInfoComponent();
  if (tower.ControlId() < 1 || target.ControlId() < 1) return false;
  bool acrossServers = Territory::IsCrossServiceRoyalCityActivityOpen && Territory::IsCrossServiceRoyalCityActivityOpen();
  if (acrossServers && tower.ControlAlncServerId() == target.ControlAlncServerId()) return false;
  const auto* rules = TableRoyalCity_Param::Get(1);
  // The waiting time is in minutes and is met one second early: a setting of 10 needs 599 seconds.
  // Widening to 64 bits comes before the multiplication, so that cannot overflow.
  int64_t held = int64_t(TimeMod::Inst().GetServerTime()) - tower.ControlTime();
  return rules && held >= int64_t(rules->EnergyTowerFirstFireTime) * 60 - 1 && tower.State() == MapCity::kOpen &&
         tower.SubState() == MapCity::kRoyalFight && tower.ControlId() != target.ControlId() && MapModMain::Inst().ViewLod == 2;
}

void Proxy::RefreshRoyalCotyTowerPowerFireEffect() {
  if (!_cityData || !_cityData->IsPowerTower() || !MapCityModelSetting()) return;
  const auto* centreRow = TableFamousCity_Main::Query().Key_Level(MapCity::kRoyalLevel).ReadOne();
  const MapCity* centre = centreRow ? MapCityMgr::Inst().FindCityBuildingByTabId(centreRow->id) : nullptr;
  if (!centre || !TowerMayFireAt(*centre)) return;
  // Both ends of the shot come from loaded models, so nothing is fired while either is lacking.
  host::GameObject *muzzle = ScorePoint(MapCityModelSetting()), *mark = ScorePoint(centre->MapCityModelSetting());
  if (!muzzle || !mark) return;

  // The last three digits of the id choose the effect: 003 takes entry 3. Entry 0 and numbers past
  // the list are refused with an error.
  const auto index = size_t(_cityData->CityPosCfg()->id % 1000);
  if (index < 1 || index >= GameConst::STR_ROYALCITY_POWERTOWER_FLY_NAMEACK.size())
    return VlkGame::D::Error("[MapCityContentResProxy] the id of tower {0} names no fire: it must end in 001 to 006",
                             _cityData->CityPosCfg()->id);

  const Vec3 from = muzzle->transform()->Position(), to = mark->transform()->Position();
  // The path bends 70% of the way along, 2 above the target. From x 0 to x 10 with the target at
  // height 4, the bend is at x 7, height 6.
  Vec3 top = glm::mix(from, to, 0.7f);
  top.y = to.y + 2;
  // The points are copied into the callback because the trail may arrive after this method has
  // returned.
  auto fly = [=](host::GameObject* trail) {
    if (trail) VkGUI::TweenPath::Begin(trail, 1, {from, top, to});
  };
  Zarn::Effect::EffectMgr::Inst().PlayEffect(GameConst::STR_ROYALCITY_POWERTOWER_FLY_NAMEACK[index], nullptr, 0, fly, 0, from,
                                             host::Quat(1, 0, 0, 0), 1, 0.7f);
  _owner->Steps.After(0.8f, [=] { EffectSlot::PlayAt(GameConst::STR_ROYALCITY_POWERTOWER_ATTACK_NAMEACK[index], to, 2); });
}

// The pending hide is cancelled first, or the timer of the last skill would cut the new one short.
// With a delay of 3 the effect is hidden after 5.
void Proxy::PlayPerformSkill(int32_t buildSkillId, int64_t) {
  const auto* skill = TableBuilding_Skill::Get(buildSkillId);
  if (!skill || skill->SkillAction.empty() || !_cityData) return;
  const Func<void> hide{this, &Proxy::HidePerformSkill};
  _owner->Steps.Cancel(hide);
  HidePerformSkill();
  _performSkillName = std::string_view(skill->SkillAction);
  float yaw = host::ToEuler(_cityData->Rotation()).y;
  // A negative yaw is brought into the positive range, so -90 becomes 270.
  LoadEffect(_performSkillName, _mainGo, 0, 1, {}, yaw < 0 ? yaw + 360 : yaw);
  _owner->Steps.After(float(skill->delayed) + 2, hide);
}

// The name is emptied as it is handed over, so a second call finds nothing to hide.
void Proxy::HidePerformSkill() {
  if (!_performSkillName.empty()) HideEffect(std::exchange(_performSkillName, {}));
}

}  // namespace SlgGame
