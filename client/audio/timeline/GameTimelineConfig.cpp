/*
 * Reads the role of a track group from its name and lists the config's fields under the names they
 * have in authored data.
 */
#include "audio/timeline/GameTimelineConfig.h"

#include <strings.h>

namespace SlgGame {

REGISTER(GameTimelineConfig);

EReplaceType TimelineUtil::FromeTrackNameType(std::string_view trackName) {
  constexpr std::string_view kRoles[] = {"Caster",      "Target",         "Equip_RHand", "Equip_Body", "Equip_Leg",
                                         "Equip_LHand", "Equip_Shoulder", "Bind",        "Camera"};
  // The order of kRoles is that of EReplaceType without None, so index + 1 is the role:
  // "Equip_RHandSword" matches index 2 and gives 3. The loop variable must stay a reference, as
  // its address yields the index.
  for (const std::string_view& role : kRoles)
    if (trackName.size() >= role.size() && strncasecmp(trackName.data(), role.data(), role.size()) == 0)
      return EReplaceType(&role - kRoles + 1);
  return EReplaceType::None;
}

void GameTimelineConfig::Fields(host::FieldList& f) {
  f("CasterPosition", CasterPosition);
  f("CasterRotation", CasterRotation);
  f("TargetPosition", TargetPosition);
  f("TargetRotation", TargetRotation);
  f("EquipPosition", EquipPosition);
  f("EquipRotation", EquipRotation);
  f("EReplaceTypes", EReplaceTypes);
  f("SerializeInfoList", SerializeInfoList);
}

}  // namespace SlgGame
