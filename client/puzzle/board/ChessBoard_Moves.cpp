// Taking and refusing chains and card skills.
#include "puzzle/basics/Match3Config.h"
#include "puzzle/board/ChessBoard.h"
#include "puzzle/board/Chips.h"
#include "puzzle/level/Level.h"
#include "puzzle/states/FSMControl.h"

namespace Assets::AOTAssembly::Game::Link {
namespace {

// An empty selection equals none of these, so a chain without a chosen booster is turned down.
bool IsChainBooster(std::optional<eBoosterType> booster) {
  return booster == Hammer || booster == HeavyHammer || booster == BoosterCrossLaser || booster == GiveBonus ||
         booster == PreGetOperateInfo;
}

bool IsFreeKick(const ICellChip& chip) {
  int32_t type = chip.Data()->bonus_type;
  return chip.ChipType() == CtBonus && (type == FreeKickX3 || type == FreeKickX5 || type == FreeKickX9);
}

// Looks at the first chip only; one of the wanted kind further down in the cell isn't found.
template <class Kind>
Kind* FirstChipAs(const Cell* cell) {
  return cell && !cell->IsEmpty() ? dynamic_cast<Kind*>(cell->FirstChip()) : nullptr;
}

}  // namespace

// In the client the game still waits between a move and the next frame. A preview may look meanwhile.
bool ChessBoard::TakesMove(std::string_view stateError) {
  FSMControl* control = owner ? owner->FsmControl.get() : nullptr;
  bool running = control && control->InputStateMachine();
  // A preview passes even while an accepted move waits. Any other move is held back by that, or by
  // a booster in use.
  if (running && control->IsWaitState() && (IsPreview() || (!accepted_ && !control->UseBooster))) return true;
  D::Error(stateError, NameText(running ? control->GameStateMachine()->GetCurrentStateType() : eGameStateType::None));
  return false;
}

bool ChessBoard::Refuse() {
  // Brings back the booster of the move that still waits, or clears the selection if there is
  // none.
  SelectedBooster = accepted_;
  return false;
}

bool ChessBoard::Accept() {
  // A preview starts nothing. It only hands the selection back to the waiting move, if there is
  // one.
  if (IsPreview()) {
    if (accepted_) SelectedBooster = accepted_;
    return true;
  }
  if (InputStateMachine::HasOrder(*this)) accepted_ = SelectedBooster;
  // Outside the client the move is played inside this call, so callers must have stored
  // SelectedPosList or SkillParam before they come here.
  if (!LinkGlobalConfig::IsClient()) owner->FsmControl->OnExecuteImmediately();
  return true;
}

bool ChessBoard::SetSelectedPos(std::span<const Position> posList, EColor& color, int32_t& count, EBonusType& bonusType) {
  color = ColorNone;
  count = 0;
  bonusType = BonusNone;
  if (!TakesMove("SetSelectedPos State Error {0}")) return Refuse();
  if (std::ssize(posList) < Match3Config::Instance().MinSelectChipCount) {
    D::Error("SetSelectedPos Count {0} Error!", posList.size());
    return Refuse();
  }
  if (!IsChainBooster(SelectedBooster)) {
    D::Error("Not Set SelectedBooster  Error!");
    return Refuse();
  }
  // The colour goes through a local and reaches the caller only for a valid chain, while the count
  // is written as the chain is read. Red, red, blue is refused with a count of 3 and ColorNone.
  EColor chainColor = ColorNone;
  bool valid = ReadChain(posList, chainColor, count, bonusType);
  if (!valid) PrintErrorSelectPosData(posList);
  // A preview leaves the stored list alone, because it may belong to a move that still waits.
  if (!IsPreview()) SelectedPosList = std::vector(posList.begin(), posList.end());
  if (!valid) return Refuse();
  color = chainColor;
  return Accept();
}

// The first coloured chip sets the colour that the rest must share, so a free kick may stand
// anywhere, even in front. It isn't included in `count`.
bool ChessBoard::ReadChain(std::span<const Position> posList, EColor& color, int32_t& count, EBonusType& bonusType) const {
  int bonuses = 0;
  for (Position pos : posList) {
    Cell* cell = GetCell(pos);
    ICellChip* chip = cell ? cell->FirstChip() : nullptr;
    if (!chip) return false;
    if (chip->ChipType() == CtColor) {
      if (++count == 1) color = chip->Color();
      if (chip->Color() != color) return false;
    } else {
      if (!IsFreeKick(*chip)) return false;
      bonusType = EBonusType(chip->Data()->bonus_type);
      if (++bonuses > 1) return false;
    }
  }
  return true;
}

void ChessBoard::PrintErrorSelectPosData(std::span<const Position> posList) const {
  std::string text;
  for (Cell* cell : GetCells(posList)) {
    ICellChip* chip = cell ? cell->FirstChip() : nullptr;
    text += chip ? "【" + std::string(chip->Data()->Name) + "】" : "【Empty Chip";
  }
  D::Error("SetSelectedPosError info " + text);
}

bool ChessBoard::AttackBrokenChip(int32_t num, int32_t skillEffect, int32_t& realNum, Func<void> skillEnd) {
  realNum = 0;
  if (!TakesMove("AttackBrokenChip State Error {0}")) return Refuse();
  AttackBrokenChipParam param{{}, skillEffect, std::move(skillEnd)};
  for (int32_t i = 0; i < width_ * height_; ++i) {
    // Runs along the rows from the top: on a board 7 wide and 9 high, index 0 is (0, 8) and index
    // 7 is (0, 7).
    Cell* cell = GetCell(i % width_, height_ - 1 - i / width_);
    auto* stone = FirstChipAs<ChipBroken>(cell);
    if (!stone) continue;
    // A stone takes no more than its grade still lacks to maxGrade, and no more than is left to
    // give. With `num` at 5 and room for 2, 2 and 4, the shares are 2, 2 and 1.
    int32_t take = std::min(host::WrapSub(stone->maxGrade, stone->Grade()), host::WrapSub(num, realNum));
    realNum = host::WrapAdd(realNum, take);
    param.dic.emplace_back(cell, take);
    if (realNum >= num) break;
  }
  // If a move already waits, this call can only be a preview. It reports realNum but must not
  // overwrite the parameters of that move.
  if (!accepted_) SkillParam = std::move(param);
  return Accept();
}

bool ChessBoard::ClearColorChip(int32_t num, int32_t skillEffect, EColor& color, int32_t& realNum, Func<void> skillEnd) {
  color = ColorNone;
  realNum = 0;
  if (!TakesMove("ClearColorChip State Error {0}")) return Refuse();
  // Keeps the colours in the order they are met, and only a smaller count replaces the choice
  // below, so a tie goes to the first one met. With red 4, blue 4 and green 6 the choice is red,
  // and a `num` of 5 gives a realNum of 4.
  tsl::ordered_map<EColor, int32_t> counts;
  for (Cell* cell : _runtimeCells)
    if (auto* chip = FirstChipAs<ChipColor>(cell)) ++counts[chip->Color()];
  int32_t fewest = counts.empty() ? 0 : INT32_MAX;  // or stones would be taken for chips without a colour
  for (auto [candidate, count] : counts)
    if (count < fewest) {
      color = candidate;
      fewest = count;
    }
  realNum = std::min(num, fewest);
  if (!accepted_) SkillParam = ClearColorChipParam{color, realNum, skillEffect, std::move(skillEnd)};
  return Accept();
}

bool ChessBoard::CommonEffect(int32_t id, Func<void> skillEnd) {
  // The id is passed on unchecked; only the state of the game can refuse this call.
  if (!TakesMove("CommonEffect State Error {0}")) return Refuse();
  if (!accepted_) SkillParam = CommonEffectParam{id, std::move(skillEnd)};
  return Accept();
}

}  // namespace Assets::AOTAssembly::Game::Link
