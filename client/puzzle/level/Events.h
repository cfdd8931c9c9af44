#pragma once
// The puzzle as the rest of the game calls it. Moves give 1 where they are taken, and 0 with one error line where not.
//
//   auto level = Events::StartLevel(setting, seed, {FreeKickX3});
//   if (Events::SetLevelSelectPos(level.get(), chain, color, count, bonus)) ...
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "host/base/Action.h"
#include "puzzle/geometry/Position.h"

namespace Assets::AOTAssembly::Game::Link {

struct Events {
  // Levels that were read, by name. The first of a name stays, for the whole run.
  static PBLevelSetting* GetConfig(const std::optional<std::string>& key);
  static void AddConfig(const std::optional<std::string>& key, PBLevelSetting* setting);

  // None, with an error, where no level can be built of the setting. A seed of 0 is taken from the clock.
  static std::shared_ptr<Level> StartLevel(PBLevelSetting* setting, uint32_t seed, std::vector<EBonusType> bonusTypes);

  // Tells the chain's colour, its colour chips and the bonus chip in it.
  static int32_t SetLevelSelectPos(Level* level, std::span<const Position> posList, EColor& color, int32_t& count,
                                   EBonusType& bonus);
  // The same without playing it.
  static int32_t GetLevelSelectPosInfo(Level* level, std::span<const Position> posList, EColor& color, int32_t& count,
                                       EBonusType& bonus);

  // Card skills, by their row in Link_SkillEffect. Only the client calls `skillEnd`, and not for an effect that found
  // nothing to do: wait for OnWaitStateEnter.
  static int32_t AttackBrokenChip(Level* level, int32_t num, int32_t skillEffect, int32_t& realNum, Func<void> skillEnd);
  static int32_t ClearColorChip(Level* level, int32_t num, int32_t skillEffect, EColor& color, int32_t& realNum,
                                Func<void> skillEnd);
  static int32_t CommonEffect(Level* level, int32_t id, Func<void> skillEnd);
};

}  // namespace Assets::AOTAssembly::Game::Link
