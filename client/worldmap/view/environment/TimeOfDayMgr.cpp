/*
 * Picks the light for the present moment and hands it to AmbientMgr. Init fills the table of days
 * by name; InitAmbient, SetAmbient or a blend makes one of them current, and CalcMilliseconds then
 * turns its hours into frame lengths. Update asks GetTimeOfDay which frame the clock has reached
 * and applies an ambient only when that changes. UpdateCurrentAmbient makes the choice on all
 * these paths, and mLastDay holds the way back for a blend that is given up.
 */
#include "worldmap/view/environment/TimeOfDayMgr.h"

#include "engine/core/D.h"
#include "facade/BigScene.h"
#include "facade/Cam.h"
#include "game/TimeMod.h"
#include "host/base/Numbers.h"
#include "host/objects/GameObject.h"
#include "render/quality/GraphicsSettingMod.h"
#include "resources/TheResources.h"
#include "worldmap/view/ActiveMap.h"
#include "worldmap/view/camera/CameraPostEffectComponent.h"
#include "worldmap/view/camera/SlgCamera.h"
#include "worldmap/view/environment/AmbientMgr.h"
#include "worldmap/view/environment/AmbientTransition.h"

namespace Velkin::BigSceneFx {

using VlkGame::D;

REGISTER(TimeOfDayProfile);

// Never deleted, so it stays usable while other statics are torn down at exit.
TimeOfDayMgr& TimeOfDayMgr::Inst() {
  static auto* inst = new TimeOfDayMgr;
  return *inst;
}

void TimeOfDayMgr::Init() {
  auto* resources = Resources::TheResources();
  auto* profile = resources && resources->HasAsset(sResName) ? resources->GetAssetSync<TimeOfDayProfile>(sResName) : nullptr;
  // A restart has destroyed the ambients of the day that is still current.
  if (!mProfile) ForgetDay();
  if (!profile) return D::Error("Load {0} failed", sResName);
  mProfile = profile;
  // Only the table is emptied: the current day has a shared_ptr of its own and lives on.
  mDayProfiles.clear();
  for (size_t i = 0; i < profile->Days.size(); ++i) {
    const auto& day = profile->Days[i];
    if (!day) D::Error("{0}: null DayProfile {1}", sResName, i);
    else if (!mDayProfiles.emplace(day->Name, day).second) D::Error("{0}: duplicate DayProfile {1}", sResName, day->Name);
  }
}

// The exchange empties mProfile, so a second call doesn't give the asset back again.
void TimeOfDayMgr::Release() {
  if (std::exchange(mProfile, nullptr)) Resources::TheResources()->ReleaseAsset(sResName);
  ForgetDay();
}

void TimeOfDayMgr::ForgetDay() {
  mCurrentDay = mLastDay = nullptr;
  mCurrentAmbient = nullptr;
  mDayProfiles.clear();
}

std::shared_ptr<TimeOfDayMgr::DayProfile> TimeOfDayMgr::GetDayProfile(const std::string& dayProfileName) const {
  auto found = mDayProfiles.find(dayProfileName);
  return found != mDayProfiles.end() ? found->second : nullptr;
}

std::shared_ptr<TimeOfDayMgr::DayProfile> TimeOfDayMgr::RequireDay(const std::string& name) const {
  auto day = GetDayProfile(name);
  if (!day) D::Error("DayProfile {0} not exist", name);
  return day;
}

// Unlike SetAmbient, this shows the day even if it is already the current one. The frame follows
// from mCurrentTime as it stands; the clock isn't asked here.
void TimeOfDayMgr::InitAmbient(const std::string& dayProfileName, bool isNewbie) {
  auto day = RequireDay(dayProfileName);
  if (!day) return;
  mCurrentDay = std::move(day);
  mLastDay = nullptr;
  mIsNewbie = isNewbie;
  CalcMilliseconds();
  AmbientTransition::Inst().ClearTempAmbient();
  ApplyAmbient(false, false);
}

void TimeOfDayMgr::SetAmbient(const std::string& dayProfileName) {
  if (!SetDayProfile(dayProfileName)) return;
  mLastDay = nullptr;
  mCurrentTime = GetTimeOfDay();  // nothing corrects it on a day of one frame
  // Must come after SetDayProfile, because CalcMilliseconds switches updates on. With fewer than
  // two frames the clock has nothing to change.
  Enable(mCurrentDay->TimeFrames.size() > 1);
  ApplyAmbient(false, false);
}

bool TimeOfDayMgr::SetDayProfile(const std::string& dayProfileName) { return SetDayProfile(RequireDay(dayProfileName)); }

// A null or unchanged day leaves everything as it was, mLastDay included. Otherwise the day before
// goes to mLastDay, and callers that want no way back clear it.
bool TimeOfDayMgr::SetDayProfile(std::shared_ptr<DayProfile> data) {
  if (!data || data == mCurrentDay) return false;
  mLastDay = std::exchange(mCurrentDay, std::move(data));
  CalcMilliseconds();
  return true;
}

void TimeOfDayMgr::CalcMilliseconds() {
  Enable(true);  // a day of one frame may have switched it off
  double cycle = 0;
  for (auto& frame : mCurrentDay->TimeFrames) {
    // With 12 hours and a TimeScale of 0.5 a frame lasts 21,600,000 ms. Adding 0.5 before the cut
    // rounds to the nearest millisecond.
    frame.Milliseconds = host::Truncate<int64_t>(double(mCurrentDay->TimeScale) * double(frame.Hours * HourMilliseconds) + 0.5);
    cycle += double(frame.Milliseconds);
  }
  // Two such frames give a cycle of 43,200,000 ms, which runs twice in 24 hours. The lower bound
  // also keeps the divisor in GetTimeOfDay above zero when a day has no frames.
  mCurrentDayMilliseconds = std::clamp(host::Truncate<int64_t>(cycle), MinDayMilliseconds, MaxDayMilliseconds);
}

ETimeOfDay TimeOfDayMgr::GetTimeOfDay() const {
  if (!mCurrentDay) return ETimeOfDay::Day;
  const SlgGame::TimeMod& time = SlgGame::TimeMod::Inst();
  int64_t now = time.HasSyncServerTime ? time.GetServerTimeMS() : host::Clock::UtcMilliseconds();
  // The first remainder starts the cycle afresh every 24 hours of the clock, even where the cycle
  // doesn't divide them evenly.
  int64_t position = now % MaxDayMilliseconds % mCurrentDayMilliseconds;
  int frames = std::min(int(mCurrentDay->TimeFrames.size()), int(ETimeOfDay::Num));
  // Takes off one frame length after another until nothing is left. With two frames of 43,200,000
  // ms, position 50,000,000 leaves 6,800,000 after the first and falls below zero in the second,
  // so i is 1: Night, or Day with an offset of 1.
  for (int i = 0; i < frames; ++i) {
    position = host::WrapSub(position, mCurrentDay->TimeFrames[size_t(i)].Milliseconds);
    if (position <= 0) return ETimeOfDay((i + mTimeOfDayOffset) % frames);
  }
  return ETimeOfDay::Day;
}

void TimeOfDayMgr::Update() {
  if (!mCurrentDay) return;
  // The exchange stores the new time before ApplyAmbient runs, which picks the frame by it.
  if (ETimeOfDay now = GetTimeOfDay(); now != std::exchange(mCurrentTime, now)) ApplyAmbient(true, false);
}

void TimeOfDayMgr::SetNewbie(bool b) {
  if (b != std::exchange(mIsNewbie, b)) ApplyAmbient(true, false);
}

// Sets transitionTime only where it answers true. Even then mCurrentAmbient can be null, if the
// chosen frame has no profile.
bool TimeOfDayMgr::UpdateCurrentAmbient(int32_t& transitionTime) {
  mCurrentAmbient = nullptr;
  if (!mCurrentDay) return false;
  auto choose = [&](const auto& record) {
    mCurrentAmbient = record.Profile;
    transitionTime = record.TransitionTime;
    return true;
  };
  if (mIsNewbie && mCurrentDay->Newbie.Profile) return choose(mCurrentDay->Newbie);
  const auto& frames = mCurrentDay->TimeFrames;
  // On a day of one frame, Night (1) is brought down to index 0.
  return !frames.empty() && choose(frames[std::min(size_t(mCurrentTime), frames.size() - 1)]);
}

void TimeOfDayMgr::ApplyAmbient(bool enableTransition, bool forceApply) {
  int32_t transitionTime;
  if (!UpdateCurrentAmbient(transitionTime)) return;
  AmbientMgr::Inst().SetTimeOfDayProfiles(mCurrentAmbient, enableTransition ? float(transitionTime) : 0, forceApply);
  SlgCamera* camera = ActiveSlgCamera();
  if (auto* postEffect = camera ? camera->GetComponent<CameraPostEffectComponent>() : nullptr)
    postEffect->AutoUpdateCameraPara(false);
  Facade::Common::OnTimeOfDayChanged();
}

void TimeOfDayMgr::ApplyCameraSettings(host::Camera* camera) const {
  if (!mCurrentAmbient) return D::Error("Ambient has not init");
  if (!camera) return;
  const host::VolumeProfile* post = mCurrentAmbient->postFile;
  // The volume gets a clone, so that changes made through it don't reach the shared asset.
  camera->gameObject()->GetOrAddComponent<host::Volume>()->Profile(post ? post->Clone() : nullptr);
  SlgGame::Facade::Cam::ChangeCameraState(camera);
}

void TimeOfDayMgr::BeginLerpAmbient(const std::string& dayProfileName) {
  mLastDay = nullptr;  // a blend that doesn't begin has no day to go back to
  // The caller sets the pace of the blend, so the transition time goes unused.
  if (int32_t unused; SetDayProfile(dayProfileName) && UpdateCurrentAmbient(unused))
    AmbientMgr::Inst().BeginLerpAmbient(mCurrentAmbient);
}

void TimeOfDayMgr::LerpAmbient(float t) {
  AmbientMgr::Inst().LerpAmbient(t);
  SlgGame::GraphicsSettingMod::Inst().RefreshShadowDistance();
}

void TimeOfDayMgr::ApplyUnLerpableProfiles(bool dstAmbient) { AmbientMgr::Inst().ApplyUnLerpableProfiles(dstAmbient); }

void TimeOfDayMgr::EndLerpAmbient(bool dstAmbient) {
  int32_t transitionTime;
  // The day is passed by value, so SetDayProfile can overwrite mLastDay meanwhile. transitionTime
  // is filled whenever isBack is true, and is read only then.
  bool isBack = !dstAmbient && SetDayProfile(mLastDay) && UpdateCurrentAmbient(transitionTime);
  mLastDay = nullptr;
  AmbientMgr::Inst().EndLerpAmbient(dstAmbient);
  // Dusk or dawn may have cut the blend short, with the other day's light.
  if (isBack && mCurrentAmbient) AmbientMgr::Inst().SetTimeOfDayProfiles(mCurrentAmbient, float(transitionTime), false);
  SlgGame::GraphicsSettingMod::Inst().RefreshShadowDistance();
}

}  // namespace Velkin::BigSceneFx
