/*
 * Carries out card-skill effects, in many cases in two halves: chips are taken off the board, then
 * new ones are put in their place. OnExecute finds the row and hands it to Apply, which either
 * acts on the chips directly or passes cells to Replace, which keeps them in cleared_. SpawnNow
 * fills those cells through Spawn, called by a scheduled action or by OnFinish, whichever comes
 * first. In the client OnTick counts down to the end; elsewhere OnExecute finishes the step
 * itself, so both halves happen in one call. SetParam has to come first, as it brings the id.
 */
#include "puzzle/moves/EffectNodes.h"

#include "config/tables/TableLink_SkillEffect.h"
#include "puzzle/basics/LevelConf.h"
#include "puzzle/basics/LevelRandom.h"
#include "puzzle/basics/LinkGlobalConfig.h"
#include "puzzle/board/ChessBoard.h"
#include "puzzle/board/Chips.h"
#include "puzzle/level/Level.h"
#include "puzzle/moves/MatchExecuter.h"
#include "puzzle/refill/BirthQueue.h"

namespace Assets::AOTAssembly::Game::Link {
namespace {

// Bounds the draws for a new colour, which would never end if the refill list held nothing but the
// source colour.
constexpr int kColorDraws = 100;

// Row by row from the bottom.
template <class Visit>
void EachColorChip(const ChessBoard& board, Visit visit) {
  for (Cell* cell : board.Cells())
    cell->ForeachChip([&](ICellChip* chip) {
      if (chip->ChipType() == CtColor) visit(cell, chip->Color());
    });
}

TableLink_Chip* ChipRow(int32_t id) { return LevelController::GetChipData(uint32_t(id)); }

}  // namespace

// Parameters of another kind leave the fields as they were.
void EffectNode::SetParam(const SkillParam& param) {
  if (auto* given = std::get_if<CommonEffectParam>(&param)) {
    id = given->id;
    skillEnd = given->skillEnd;
  }
}

// An effect that was applied in the client stays open here, and OnTick ends it. The row is kept in
// row_ because SpawnNow needs it again, frames later.
void EffectNode::OnExecute() {
  row_ = TableLink_SkillEffect::Get(id, false);
  delayFrame = row_ ? row_->totalFrame : 0;
  bool applied = row_ ? Apply(*row_) : Fault("there is no such row");
  if (!applied || !LinkGlobalConfig::IsClient()) Finish(true);
}

// With totalFrame 3 the third call ends the effect; with 0 the first one does. An effect that
// OnExecute has already finished stops at the check, so its callback isn't called.
void EffectNode::OnTick() {
  if (delayFrame > 0) --delayFrame;
  if (delayFrame > 0 || Finish()) return;
  // This comes before the callback because it spawns the chips still owed, so skillEnd finds the
  // board filled.
  Finish(true);
  if (skillEnd) skillEnd();
}

void EffectNode::OnExecuteImmediately() {
  Execute();
  OnExecuteImmediatelyChild();
}

bool EffectNode::Fault(std::string_view what) const {
  D::Error("Link_SkillEffect {0}: {1}", id, what);
  return false;
}

CellDestroyParam EffectNode::NewDestroyParam() const {
  CellDestroyParam param(eCellDestroyType::Other);
  param.SkillEffectId(id);
  return param;
}

// An empty cell raises no event. The cells themselves must not be null, since they are
// dereferenced unchecked.
void EffectNode::ClearChips(const CellList& cells) const {
  CellDestroyParam param = NewDestroyParam();
  for (Cell* cell : cells) {
    ICellChip* chip = cell->FirstChip();
    // Holding the removed chip keeps it alive while the listeners are given its raw pointer.
    ChipPtr removed = cell->RemoveChip(chip);
    if (chip) CellLogicDelegate::Inst().RaiseCellChipDestroy(cell, chip, &param);
  }
}

void EffectNode::Replace(CellList cells, bool alsoEmpty) {
  MatchExecuter& executer = *chessBoard->Owner()->MatchExecuter();
  // The list is copied before the filter below, so a cell that keeps its old chip still gets a new
  // one.
  cleared_ = cells;
  if (!alsoEmpty) std::erase_if(cells, [](const Cell* cell) { return cell->IsEmpty(); });
  ClearChips(cells);
  // The captured pointer keeps this step alive until the action is gone. With destroyFrame 10 and
  // totalFrame 6 the chips come at the end of the effect, and the action then finds nothing left
  // to fill. Outside the client nothing is scheduled, as OnExecute finishes the step right after
  // Apply.
  if (LinkGlobalConfig::IsClient()) executer.Later(row_->destroyFrame, [this, hold = shared_from_this()] { SpawnNow(); });
}

void EffectNode::SpawnNow() {
  // The list is emptied before the loop, so the second of the two callers does nothing.
  for (Cell* cell : std::exchange(cleared_, {})) {
    ChipPtr chip = Spawn(*cell, *row_);
    CellLogicDelegate::Inst().RaiseCellChipSpawn(cell, chip.get(), id);
  }
}

void AttackBrokenChipNode::SetParam(const SkillParam& param) {
  if (auto* given = std::get_if<AttackBrokenChipParam>(&param)) {
    dic = given->dic;
    id = given->skillEffect;
    skillEnd = given->skillEnd;
  }
}

// Targets and damage come from the parameters; the row only has to exist and give the duration.
// This step has no board, so it can't use Replace or anything else that reads chessBoard.
bool AttackBrokenChipNode::Apply(const TableLink_SkillEffect&) {
  CellDestroyParam param = NewDestroyParam();
  for (auto [cell, damage] : dic) {
    auto* stone = cell->IsEmpty() ? nullptr : dynamic_cast<ChipBroken*>(cell->FirstChip());
    param.IsDesotryDamage(false);  // or a stone that only cracks would be taken for broken, like the one before it
    if (stone) stone->OnDamage(param, nullptr, damage);
  }
  return true;
}

void ClearColorChipNode::SetParam(const SkillParam& param) {
  if (auto* given = std::get_if<ClearColorChipParam>(&param)) {
    color = given->color;
    num = given->num;
    id = given->skillEffect;
    skillEnd = given->skillEnd;
  }
}

bool ClearColorChipNode::Apply(const TableLink_SkillEffect&) {
  CellList cells;
  // Takes the first matches in board order: with num 3 and five matching cells, the last two stay.
  // The test for empty comes first because the first chip is dereferenced.
  for (Cell* cell : chessBoard->Cells())
    if (std::ssize(cells) < num && !cell->IsEmpty() && cell->FirstChip()->Color() == color) cells.push_back(cell);
  ClearChips(cells);
  return true;
}

bool CrossRayNode::Apply(const TableLink_SkillEffect& row) {
  Position center;
  if (row.selectPos.size() == 1) return Fault("selectPos needs a column and a row");
  if (!row.selectPos.empty()) center = {row.selectPos[0], row.selectPos[1]};
  else if (Cell* cell = chessBoard->GetRandomNormalCell()) center = cell->Pos;
  else return false;

  MatchExecuter& executer = *chessBoard->Owner()->MatchExecuter();
  // The centre comes with the row only, or it would be cleared twice. A param1 of 3 reaches two
  // cells each way, so at most 5 cells in the row and 4 more in the column.
  CellList cells = executer.GetHLineCells(center, row.param1, true);
  std::ranges::copy(executer.GetVLineCells(center, row.param1, false), std::back_inserter(cells));
  // The lines hold null where a cell is missing or left out, and ClearChips must not get those.
  std::erase_if(cells, std::not_fn(&ChessBoard::IsNormalCell));
  ClearChips(cells);
  return true;
}

bool ReplaceChipToBrokenNode::Apply(const TableLink_SkillEffect& row) {
  // Nothing changes here, yet true lets the effect last its full time in the client and call its
  // callback.
  if (!row.selectPos.empty() || row.param2 <= 0) return true;
  auto eligible = std::ranges::count_if(chessBoard->Cells(), &ChessBoard::IsNormalCell);
  if (!eligible) return false;
  if (!ChipRow(row.param1)) return Fault("param1 names no chip");
  CellList cells;
  // Cells drawn before are drawn again, so the number wanted is capped by those there are: with
  // param2 5 and three eligible cells it stops at 3 instead of looping forever.
  while (std::ssize(cells) < std::min<std::ptrdiff_t>(row.param2, eligible))
    if (Cell* cell = chessBoard->GetRandomNormalCell(); !std::ranges::count(cells, cell)) cells.push_back(cell);
  Replace(std::move(cells), true);
  return true;
}

ChipPtr ReplaceChipToBrokenNode::Spawn(Cell& cell, const TableLink_SkillEffect& row) {
  ChipPtr chip = ChipFactory::New(ChipRow(row.param1), row.param3);
  cell.AddChip(chip);
  return chip;
}

bool ReplaceChipColorNode::Apply(const TableLink_SkillEffect& row) {
  // Keeps the colours in the order they were met, so the same random draw picks the same colour.
  // The draw is among colours, not chips: one with a single chip counts as much as one with
  // twenty.
  tsl::ordered_map<EColor, CellList> onBoard;
  EachColorChip(*chessBoard, [&](Cell* cell, EColor color) { onBoard[color].push_back(cell); });
  Level& level = *chessBoard->Owner();
  const std::vector<EColor>& refill = level.BirthQueue->ValidColorList;
  if ((row.param1 && !ChipRow(row.param1)) || (row.param2 && !ChipRow(row.param2)))
    return Fault("it names a chip that isn't there");
  if ((!row.param1 && onBoard.empty()) || (!row.param2 && refill.empty())) return Fault("there is no colour to choose from");

  EColor source =
      row.param1 ? EColor(ChipRow(row.param1)->color) : onBoard.nth(level.Random()->NextInt(uint32_t(onBoard.size())))->first;
  // Starting out equal to the source makes the loop below draw at least once when param2 is 0.
  EColor target = row.param2 ? EColor(ChipRow(row.param2)->color) : source;
  for (int draw = 0; !row.param2 && target == source && draw < kColorDraws; ++draw)
    target = refill[level.Random()->NextInt(uint32_t(refill.size()))];
  if (target == source || !onBoard.contains(source)) return false;

  target_ = LevelController::GetChipData(target);
  // Checked before Replace, so a fault leaves the board as it was, and Spawn can rely on target_.
  if (!target_) return Fault("no chip has the new colour");
  Replace(onBoard[source]);
  return true;
}

ChipPtr ReplaceChipColorNode::Spawn(Cell& cell, const TableLink_SkillEffect&) {
  ChipPtr chip = ChipFactory::New(target_, 0);
  cell.AddChip(chip);
  return chip;
}

bool CreateRandomBonusChipNode::Apply(const TableLink_SkillEffect& row) {
  if (row.minAndMax.size() < 2) return Fault("minAndMax needs two numbers");
  // Checked before any chip is removed, because SpawnBonus gives null when there is no such chip.
  if (!LevelController::GetChipData(EBonusType(row.bollType))) return Fault("no chip has the bonus bollType");
  CellList candidates, chosen;
  EachColorChip(*chessBoard, [&](Cell* cell, EColor) { candidates.push_back(cell); });
  LevelRandom& random = *chessBoard->Owner()->Random();
  // Picks are erased so that they aren't drawn again, and the loop stops when none are left: with
  // 4 candidates and a drawn number of 6, at most 4 cells change.
  for (int32_t left = random.NextInt(row.minAndMax[0], row.minAndMax[1]); left > 0 && !candidates.empty(); --left) {
    auto picked = candidates.begin() + random.NextInt(uint32_t(candidates.size()));
    if (std::ranges::count(chosen, *picked)) continue;
    chosen.push_back(*picked);
    candidates.erase(picked);
  }
  Replace(std::move(chosen));
  return true;
}

ChipPtr CreateRandomBonusChipNode::Spawn(Cell& cell, const TableLink_SkillEffect& row) {
  ChipPtr oldChip;
  // SpawnBonus puts the chip into the cell itself, so there is no AddChip here as in the other
  // effects.
  return MatchExecuter::SpawnBonus(&cell, EBonusType(row.bollType), cell.GetColor(), 1, oldChip);
}

}  // namespace Assets::AOTAssembly::Game::Link
