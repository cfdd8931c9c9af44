/*
 * Turns the game's calls into work for one level's chess board. A chain goes straight to Select,
 * an effect first through its table row in SelectEffect. Both leave the booster selected on the
 * board, and the board call that follows relies on that. StartLevel hands out levels whose deleter
 * is Drop, so letting go of the last pointer also disposes of the level.
 */
#include "puzzle/level/Events.h"

#include "config/tables/TableLink_SkillEffect.h"
#include "engine/core/AtRestart.h"
#include "puzzle/basics/LinkGlobalConfig.h"
#include "puzzle/basics/RunningCall.h"
#include "puzzle/board/ChessBoard.h"
#include "puzzle/level/Level.h"

namespace Assets::AOTAssembly::Game::Link {
namespace {

// Never deleted, so it is still there while other statics are destroyed. The entries go with
// `renew`.
auto& Cache() {
  static auto* cachePBLevelSetingDic = new std::unordered_map<std::string, Held<PBLevelSetting>>;
  return *cachePBLevelSetingDic;
}
const VlkGame::AtRestart renew([] { Cache().clear(); });

// A move that was taken and waits for its frame isn't lost by this: the board refuses the new one, and goes back to it.
ChessBoard* Select(Level* level, eBoosterType booster) {
  // A disposed level has no board left, so it is refused here just like a null one.
  ChessBoard* board = level ? level->ChessBoard() : nullptr;
  if (board) board->SetSelectedBooster(booster);
  else D::Error("A move came while no level runs");
  return board;
}

// The step of an effect reads the arguments of one call only; this one's serve those from `first` to `last`.
ChessBoard* SelectEffect(Level* level, int32_t id, eBoosterType first, eBoosterType last) {
  const TableLink_SkillEffect* row = TableLink_SkillEffect::Get(id, false);
  if (!row) {
    D::Error("Link_SkillEffect has no row {0}", id);
    return nullptr;
  }
  auto type = eBoosterType(row->effectType);
  // Only types in this block are tied to a call. A row of type ClearColorChip is refused by
  // CommonEffect, while type 0 lies outside the block and passes through whichever call names it.
  if (type >= AttackBrokenChip && type <= CreateRandomBonusChip && (type < first || type > last)) {
    D::Error("Link_SkillEffect {0} is {1}, which needs another call", id, NameText(type));
    return nullptr;
  }
  return Select(level, type);
}

// Nothing of it runs any more, but a call of its own may still be under way.
void Drop(Level* level) {
  // The pointer that ran this deleter has given up the level, so the new one, with the plain
  // delete, is its only owner.
  level->Dispose();
  RunningCall::Drop(std::shared_ptr<Level>(level));
}

int32_t Chain(Level* level, eBoosterType booster, std::span<const Position> posList, EColor& color, int32_t& count,
              EBonusType& bonus) {
  // Set before the level is looked at, so a refused call leaves no old values with the caller. The
  // board may still fill in some of them before it refuses.
  color = ColorNone;
  count = 0;
  bonus = BonusNone;
  ChessBoard* board = Select(level, booster);
  return board && board->SetSelectedPos(posList, color, count, bonus);
}

}  // namespace

PBLevelSetting* Events::GetConfig(const std::optional<std::string>& key) {
  // No key and an unknown key both end up at end(), and so at null.
  auto found = key ? Cache().find(*key) : Cache().end();
  return found == Cache().end() ? nullptr : found->second.get();
}

void Events::AddConfig(const std::optional<std::string>& key, PBLevelSetting* setting) {
  // emplace leaves an entry that is there already as it is. A null setting isn't stored, so null
  // from GetConfig means the name is unknown.
  if (key && setting) Cache().emplace(*key, setting);
}

std::shared_ptr<Level> Events::StartLevel(PBLevelSetting* setting, uint32_t seed, std::vector<EBonusType> bonusTypes) {
  // Asked first because Setup throws for the same faults.
  if (std::string fault = Level::FaultOf(setting); !fault.empty()) {
    D::Error("Level {0} can't be built: {1}", setting ? setting->LevelId() : "", fault);
    return nullptr;
  }
  // Owned before Setup runs: should that throw, Drop still disposes of the parts made so far.
  std::shared_ptr<Level> level(new Level(setting, seed), &Drop);
  level->Setup(std::move(bonusTypes));
  level->Start();
  return level;
}

int32_t Events::SetLevelSelectPos(Level* level, std::span<const Position> posList, EColor& color, int32_t& count,
                                  EBonusType& bonus) {
  return Chain(level, Hammer, posList, color, count, bonus);
}

int32_t Events::GetLevelSelectPosInfo(Level* level, std::span<const Position> posList, EColor& color, int32_t& count,
                                      EBonusType& bonus) {
  return Chain(level, PreGetOperateInfo, posList, color, count, bonus);
}

int32_t Events::AttackBrokenChip(Level* level, int32_t num, int32_t skillEffect, int32_t& realNum, Func<void> skillEnd) {
  realNum = 0;
  // Qualified, since inside Events the bare name means the method.
  ChessBoard* board = SelectEffect(level, skillEffect, eBoosterType::AttackBrokenChip, eBoosterType::AttackBrokenChip);
  return board && board->AttackBrokenChip(num, skillEffect, realNum, std::move(skillEnd));
}

int32_t Events::ClearColorChip(Level* level, int32_t num, int32_t skillEffect, EColor& color, int32_t& realNum,
                               Func<void> skillEnd) {
  color = ColorNone;
  realNum = 0;
  ChessBoard* board = SelectEffect(level, skillEffect, eBoosterType::ClearColorChip, eBoosterType::ClearColorChip);
  return board && board->ClearColorChip(num, skillEffect, color, realNum, std::move(skillEnd));
}

int32_t Events::CommonEffect(Level* level, int32_t id, Func<void> skillEnd) {
  // The range begins after the two types that have calls of their own.
  ChessBoard* board = SelectEffect(level, id, CrossRay, CreateRandomBonusChip);
  return board && board->CommonEffect(id, std::move(skillEnd));
}

}  // namespace Assets::AOTAssembly::Game::Link
