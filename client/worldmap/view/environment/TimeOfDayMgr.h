#pragma once
// Day and night by the server's clock, so that all players have the same. Nothing happens before InitAmbient.
// Each change raises Facade::Common::OnTimeOfDayChanged.
#include <unordered_map>

#include "engine/core/VlkModule.h"
#include "worldmap/view/environment/TimeOfDayProfile.h"

namespace Velkin::BigSceneFx {

class TimeOfDayMgr : public VlkGame::VlkModule {
 public:
  using DayProfile = TimeOfDayProfile::DayProfile;
  static constexpr const char* sResName = "TimeOfDayProfile.asset";
  static constexpr int64_t HourMilliseconds = 3'600'000, MaxDayMilliseconds = 86'400'000, MinDayMilliseconds = 2'000;
  static TimeOfDayMgr& Inst();

  void Init();
  void Release();
  std::shared_ptr<DayProfile> GetDayProfile(const std::string& dayProfileName) const;

  // These two show the day's ambient at once; the next two only choose the day, and answer false where that is no change.
  void InitAmbient(const std::string& dayProfileName, bool isNewbie);
  void SetAmbient(const std::string& dayProfileName);
  bool SetDayProfile(const std::string& dayProfileName);
  bool SetDayProfile(std::shared_ptr<DayProfile> data);

  ETimeOfDay CurrentTime() const { return mCurrentTime; }  // what is shown
  void CurrentTime(ETimeOfDay time) { mCurrentTime = time; }
  ETimeOfDay GetTimeOfDay() const;                                   // what the clock says
  void NextTimeOfDay() { mTimeOfDayOffset = 1 - mTimeOfDayOffset; }  // swaps day and night
  // A new player has the day's ambient for newcomers all the time, where there is one.
  bool IsNewbie() const { return mIsNewbie; }
  void IsNewbie(bool newbie) { mIsNewbie = newbie; }
  void SetNewbie(bool b);

  void ApplyAmbient(bool enableTransition, bool forceApply);
  void ApplyCameraSettings(host::Camera* camera) const;  // a copy of the ambient's post-processing

  // A blend to another day that the caller drives, as with AmbientMgr.
  void BeginLerpAmbient(const std::string& dayProfileName);
  void LerpAmbient(float t);
  void ApplyUnLerpableProfiles(bool dstAmbient);
  void EndLerpAmbient(bool dstAmbient);

  void Update() override;
  bool NeedUpdate() const override { return true; }

 private:
  std::shared_ptr<DayProfile> RequireDay(const std::string& name) const;
  void CalcMilliseconds();
  bool UpdateCurrentAmbient(int32_t& transitionTime);
  void ForgetDay();

  Ref<TimeOfDayProfile> mProfile;
  std::unordered_map<std::string, std::shared_ptr<DayProfile>> mDayProfiles;
  std::shared_ptr<DayProfile> mCurrentDay;
  std::shared_ptr<DayProfile> mLastDay;  // to which a blend that is given up goes back; none once a day was set for good
  int64_t mCurrentDayMilliseconds = 0;
  ETimeOfDay mCurrentTime = ETimeOfDay::Day;
  bool mIsNewbie = false;
  int mTimeOfDayOffset = 0;
  Ref<AmbientProfiles> mCurrentAmbient;
};

}  // namespace Velkin::BigSceneFx
