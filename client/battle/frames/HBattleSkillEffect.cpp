/*
 * Plays the extra effects of skills and buffs on a real-time clock. A request becomes one record
 * per table row, taken from that row's pool or newly made, which loads its prefab and joins
 * ActiveSet. Update moves the time of the running records on, shows them at their start and hides
 * them at their end. A skill's record then goes back to its pool, while a buff's waits in ranOut_
 * for the caller who still holds its pointer. Start wires the slots through which requests arrive;
 * Dispose undoes that and gives the loaded objects back.
 */
#include "battle/frames/HBattleSkillEffect.h"

#include "army/managers/ArmyManager.h"
#include "battle/FightConst.h"
#include "battle/frames/ArmyGroup.h"
#include "config/tables/TableBattle_ExtraEffect.h"
#include "config/tables/TableBattle_Skill.h"
#include "engine/core/D.h"
#include "facade/Assets.h"
#include "facade/Battle.h"
#include "facade/BigScene.h"
#include "facade/Wiring.h"
#include "host/base/Clock.h"
#include "host/particles/ParticleSystem.h"
#include "resources/IResourceManager.h"
#include "resources/ObjectResource.h"
#include "util/CommonUtil.h"
#include "worldmap/objects/components/Conversions.h"
#include "worldmap/objects/kinds/army/MapBattleArmy.h"
#include "worldmap/scene/systems/ViewDistWatcher.h"

using host::Vec3;
using Velkin::BigSceneFx::ViewDistWatcher;
using Velkin::Resources::ResStatus;

namespace SlgGame {

namespace {
constexpr int kEffectLayer = 20;
constexpr float kBuffsHideAt = 36;  // a view distance

// The middle of the box around the targets on x and z, not their mean: armies at x 0, 2 and 10
// give 5. The height is that of the last army found, and without one the result is the origin.
Vec3 MiddleOfTargets(const PlaySkillArmyEffectParam& param) {
  std::optional<Vec3> low, high;
  float height = 0;
  for (int32_t id : param.TargetIds) {
    const MapBattleArmy* army = param.ArmyGroup ? param.ArmyGroup->GetArmy(id) : nullptr;
    if (!army) continue;
    const Vec3 at = army->Position();
    low = glm::min(low.value_or(at), at);
    high = glm::max(high.value_or(at), at);
    height = at.y;
  }
  return low ? Vec3((low->x + high->x) / 2, height, (low->z + high->z) / 2) : Vec3(0);
}
}  // namespace

PlaySkillArmyEffectParam& PlaySkillArmyEffectParam::Inst() {
  static auto* inst = new PlaySkillArmyEffectParam;
  return *inst;
}

void PlaySkillArmyEffectParam::Clear() {
  fromPos = endPos = Vec3(0);
  ConfSkill = nullptr;
  ConfExtraEffect = nullptr;
  followTarget = castArmy = nullptr;
  ArmyGroup = nullptr;
  EffectParent = nullptr;
  TargetIds.clear();
}

// A record from the pool keeps its prefab and load state, so only a new one, or one whose prefab
// is gone, loads here. isShow isn't reset, because records reach the pool through Hide.
void SkillEffectInfo::SetData(const PlaySkillArmyEffectParam& param, const TableMain::TableBattle_ExtraEffect* extraEffect) {
  _ConfExtraEffect = extraEffect;
  const auto& row = *extraEffect;
  startTime = row.StartTime;
  endTime = row.EndTime;
  currentTime = 0;
  tableId_ = row.id;
  type_ = row.Type;
  EffectName = row.Prefab;
  EffectParent = param.EffectParent;
  if (_resState == ResStatus::OK && !_prefab) _resState = ResStatus::NONE;  // it went down with what it hung on
  LoadEffect();
  StartPosition = param.fromPos;
  tempArmyPos = EndPosition = param.endPos;
  if (row.Offset.size() >= 3) offset = {row.Offset[0], row.Offset[1], row.Offset[2]};
  followTarget = param.followTarget;
  followId_ = followTarget ? followTarget->id : 0;
  battleId_ = param.ArmyGroup ? param.ArmyGroup->BattleId : 0;
  if (type_ == OverTargets) CenterPosition = MiddleOfTargets(param);
}

// Only NONE starts a load: a pooled record that still waits keeps its running load, and one in
// ERROR isn't tried again. The callback's shared_ptr keeps the record alive until the asset
// arrives.
void SkillEffectInfo::LoadEffect() {
  if (_resState != ResStatus::NONE) return;
  _resState = ResStatus::WAIT;
  Facade::Assets::GetInstanceAsset(
      EffectName, [self = shared_from_this()](const std::string& name, host::Object* asset) { self->OnLoaded(name, asset); },
      Velkin::Resources::LoadPriority::Default);
}

void SkillEffectInfo::OnLoaded(const std::string& name, host::Object* asset) {
  if (_resState != ResStatus::WAIT) return asset ? Facade::Assets::ReleaseInstanceAsset(name, asset) : void();
  _prefab = dynamic_cast<host::GameObject*>(asset);
  _resState = _prefab ? ResStatus::OK : ResStatus::ERROR;
  if (!_prefab) return asset ? VlkGame::D::Error("[HBattleSkillEffect] {0} is no scene object", EffectName) : void();
  Ps.clear();
  for (auto* particles : _prefab->GetComponentsInChildren<host::ParticleSystem>(true)) Ps.emplace_back(particles);
  CommonUtil::SetLayer(_prefab.get(), kEffectLayer, true);
  _prefab->SetActive(false);  // until its time has come
}

void SkillEffectInfo::GiveBack() {
  // With this state OnLoaded hands back an object that arrives later. The exchange below empties
  // _prefab, so a second call releases nothing.
  _resState = ResStatus::DESTROYED;
  if (_prefab) Facade::Assets::ReleaseInstanceAsset(EffectName, std::exchange(_prefab, nullptr).get());
}

// Stretches the prefab along z to the target's distance: from (0, 0, 0) to (3, 0, 4) the z scale
// is 5.
void SkillEffectInfo::Aim(const Vec3& target) {
  _prefab->transform()->LocalScale({1, 1, glm::distance(StartPosition, target)});
  _prefab->transform()->LookAt(target);
}

void SkillEffectInfo::Show() {
  // The module calls this in each frame from the start time on, so an effect that loads late shows
  // in the first frame after its load.
  if (isShow || _resState != ResStatus::OK || !_prefab) return;
  host::Transform& place = *_prefab->transform();
  if (type_ >= Beam && type_ <= Attached) _prefab->SetActive(true);
  switch (type_) {
    case Beam:
      place.Position(StartPosition + offset);
      Aim(EndPosition);
      break;
    case OnTarget: place.Position(EndPosition + offset); break;
    case OverTargets:
      place.Position(CenterPosition + offset);
      place.LocalScale(Vec3(MapBattleArmy::FieldScale(FightConst::BattleFieldMappingScale)));
      // The army object may stand for another army by now, so its angle counts only while the id
      // still matches.
      if (followTarget && followTarget->id == followId_) place.Rotation(AboutUp(followTarget->BattleRotateAngle()));
      break;
    case Attached:
      place.Parent(EffectParent.get());
      place.LocalRotation(AboutUp(0));
      place.LocalPosition(offset);
      break;
  }
  // A pooled prefab has played before: its particles must be emptied and set to time 0 to start
  // afresh.
  for (const auto& particles : Ps)
    if (particles) {
      particles->Stop();
      particles->Clear();
      particles->Time(0);
      particles->Play();
    }
  isShow = true;
}

void SkillEffectInfo::Hide() {
  isShow = false;
  EffectParent = nullptr;
  if (!_prefab) return;
  _prefab->SetActive(false);
  // Off its parent, the prefab isn't destroyed along with it while it lies in the pool.
  _prefab->transform()->Parent(nullptr);
}

void SkillEffectInfo::Update() {
  if (!isShow || !_prefab || (type_ != Beam && type_ != OnTarget)) return;
  // Without a position from the manager the effect stays at the last one known, at first the
  // param's endPos. The lookup goes by id, and followTarget is only tested, not read.
  if (Vec3 at; followTarget && ECS::Zarn::ArmyManager::Inst().GetArmyPos(followId_, at)) tempArmyPos = at;
  if (type_ == Beam) {
    _prefab->SetActive(true);
    Aim(tempArmyPos);
  } else {
    _prefab->transform()->Position(tempArmyPos + offset);
  }
}

void SkillEffectInfo::InLod2() {
  if (type_ == Attached && isShow && _prefab) _prefab->SetActive(true);
}

void SkillEffectInfo::OutLod2() {
  if (type_ == Attached && _prefab) _prefab->SetActive(false);
}

HBattleSkillEffect& HBattleSkillEffect::Inst() {
  static auto* inst = new HBattleSkillEffect;
  return *inst;
}

void HBattleSkillEffect::Start() {
  Wire(true);
  Enable(true);
  // Zero makes the first Update only note the clock, so the time before Start isn't counted as a
  // frame.
  lastUpdateTime = 0;
  WatchViewDist();
}

void HBattleSkillEffect::Dispose() {
  Wire(false);
  ViewDistWatcher::Inst().UnRegisterEventHandler(kBuffsHideAt, {this, &HBattleSkillEffect::ViewLod2Change});
  // A restart ends their loads, and takes their objects and rows away.
  for (auto& [id, pool] : _effectPoolDic)
    while (const Record effect = pool.Alloc()) effect->GiveBack();
  // Buffs move to ranOut_ and stay listed there after GiveBack, so their callers' pointers hold
  // until ReleaseSkillEffectInfo.
  for (const Record& effect : std::exchange(ActiveSet, {})) effect->isBuff_ ? ranOut_.push_back(effect) : effect->GiveBack();
  for (const Record& effect : ranOut_) effect->GiveBack();
}

void HBattleSkillEffect::WatchViewDist() {
  auto& watcher = ViewDistWatcher::Inst();
  watcher.UnRegisterEventHandler(kBuffsHideAt, {this, &HBattleSkillEffect::ViewLod2Change});
  watcher.RegisterEventHandler(kBuffsHideAt, {this, &HBattleSkillEffect::ViewLod2Change}, false);
}

void HBattleSkillEffect::Wire(bool on) {
  const Wiring wire{on};
  wire(Velkin::BigSceneFx::Facade::Common::OnBigSceneLoaded, {this, &HBattleSkillEffect::WatchViewDist});
  wire(Facade::HBattle::PlaySkillArmyEffect, {this, &HBattleSkillEffect::PlaySkillEffect});
  wire(Facade::HBattle::PlayBuffArmyEffect, {this, &HBattleSkillEffect::PlayBuffArmyEffect});
  wire(Facade::HBattle::ReleaseSkillEffectInfo, {this, &HBattleSkillEffect::ReleaseSkillEffectInfo});
}

void HBattleSkillEffect::Update() {
  const double now = host::Clock::RealTime(), before = std::exchange(lastUpdateTime, now);
  if (before == 0) return;
  // erase_if walks ActiveSet here, so nothing called inside may add to it or erase from it. With a
  // start of 0.5 and an end of 2, an effect shows in the first frame at or past 0.5 and goes in
  // the first at or past 2.
  std::erase_if(ActiveSet, [&](const Record& effect) {
    effect->currentTime += float(now - before);
    if (effect->startTime <= effect->currentTime) effect->Show();
    if (effect->endTime <= 0 || effect->currentTime < effect->endTime) {
      effect->Update();
      return false;
    }
    effect->Hide();
    if (effect->isBuff_) ranOut_.push_back(effect);
    else Pool(effect);
    return true;
  });
}

// Attached rows are passed over here, and without an ArmyGroup the play-once rows are skipped too.
// The result is that of the last play-once row; other rows leave it alone.
EPlaySkillEffectCode HBattleSkillEffect::PlaySkillEffect(const PlaySkillArmyEffectParam& param) {
  using enum EPlaySkillEffectCode;
  if (!param.ConfSkill) return Error;
  EPlaySkillEffectCode result = Normal;
  for (int32_t id : param.ConfSkill->ExtraEffectGroup) {
    auto* row = TableMain::TableBattle_ExtraEffect::Get(id);
    if (!row || row->Type == SkillEffectInfo::Attached) continue;
    if (row->OnlyPlayOnce == 1) {
      result = param.ArmyGroup && param.ArmyGroup->CheckPlayOnceEffectState(param.castArmy, id) ? OnceEffect_Play : OnceEffect_Skip;
      if (result == OnceEffect_Skip) continue;
    }
    Play(param, *row, false);
  }
  return result;
}

SkillEffectInfo* HBattleSkillEffect::PlayBuffArmyEffect(const PlaySkillArmyEffectParam& param) {
  return param.ConfExtraEffect ? &Play(param, *param.ConfExtraEffect, true) : nullptr;
}

SkillEffectInfo& HBattleSkillEffect::Play(const PlaySkillArmyEffectParam& param, const TableMain::TableBattle_ExtraEffect& row,
                                          bool isBuff) {
  // try_emplace makes the pool on a row's first use, and Pool counts on that with its at().
  Record effect = _effectPoolDic.try_emplace(row.id).first->second.Alloc();
  if (!effect) effect = std::make_shared<SkillEffectInfo>();
  effect->isBuff_ = isBuff;
  effect->SetData(param, &row);
  return *ActiveSet.emplace_back(std::move(effect));
}

void HBattleSkillEffect::Pool(const Record& record) {
  // A DESTROYED record must not be pooled, since LoadEffect wouldn't load it again. One that Free
  // turns down gives its prefab back.
  if (record->_resState == ResStatus::DESTROYED || !_effectPoolDic.at(record->TableId()).Free(record)) record->GiveBack();
}

// The item is compared by address only, so null or an unlisted pointer does nothing. The caller
// must drop his pointer afterwards, as the pooled record may soon play another effect.
void HBattleSkillEffect::ReleaseSkillEffectInfo(SkillEffectInfo* item) {
  for (auto* records : {&ActiveSet, &ranOut_}) {
    auto found = std::ranges::find(*records, item, &Record::get);
    if (found == records->end()) continue;
    const Record record = std::move(*found);
    records->erase(found);
    record->Hide();
    return Pool(record);
  }
}

void HBattleSkillEffect::EndSkillEffects(int64_t battleId) {
  std::erase_if(ActiveSet, [&](const Record& effect) {
    if (effect->isBuff_ || effect->battleId_ != battleId) return false;
    effect->Hide();
    Pool(effect);
    return true;
  });
}

// Buffs in ranOut_ are left out because they are hidden already.
void HBattleSkillEffect::ViewLod2Change(int state, float, bool) {
  for (const Record& effect : ActiveSet) state == 0 ? effect->InLod2() : effect->OutLod2();
}

}  // namespace SlgGame
