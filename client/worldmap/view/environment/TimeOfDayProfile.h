#pragma once
#include <memory>

#include "worldmap/view/environment/AmbientProfiles.h"

namespace Velkin::BigSceneFx {

enum class ETimeOfDay : int32_t { Day, Night, Num };

// The kinds of day that the world has, by name.
class TimeOfDayProfile : public host::DataAsset {
  DESCRIBE_AS("TimeOfDayProfile", TimeOfDayProfile, host::DataAsset)

 public:
  struct TimeFrameProfile {
    int32_t Hours = 12;
    int64_t Milliseconds = 0;    // worked out when its day becomes the current one
    int32_t TransitionTime = 0;  // seconds into it
    Ref<AmbientProfiles> Profile;
    void Fields(host::FieldList& f) {
      f("Hours", Hours);
      f("TransitionTime", TransitionTime);
      f("Profile", Profile);
    }
  };
  struct NewbieProfile {
    Ref<AmbientProfiles> Profile;
    int32_t TransitionTime = 0;
    void Fields(host::FieldList& f) {
      f("Profile", Profile);
      f("TransitionTime", TransitionTime);
    }
  };
  struct DayProfile {
    std::string Name;
    float TimeScale = 1;                                                          // of every frame's length
    std::vector<TimeFrameProfile> TimeFrames = std::vector<TimeFrameProfile>(2);  // day, night
    NewbieProfile Newbie;
    void Fields(host::FieldList& f) {
      f("Name", Name);
      f("TimeScale", TimeScale);
      f("TimeFrames", TimeFrames);
      f("Newbie", Newbie);
    }
  };

  std::vector<std::shared_ptr<DayProfile>> Days;
  void Fields(host::FieldList& f) override { f("Days", Days); }
};

}  // namespace Velkin::BigSceneFx
