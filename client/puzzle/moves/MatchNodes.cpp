/*
 * Plays out chains, single chips, bombs and shuffles as steps that last several frames. A step
 * that needs cells claims them when it is added, does its work once executed, and gives the cells
 * back when it finishes. Chips, bonus chains and shuffles count their frames in OnTick, while a
 * bomb books each next stage with the executer. The immediate variants do the same work without
 * the waiting.
 */
#include "puzzle/moves/MatchNodes.h"

#include "config/tables/TableLink_Chip.h"
#include "puzzle/basics/Match3Config.h"
#include "puzzle/basics/Util.h"
#include "puzzle/board/ChessBoard.h"
#include "puzzle/level/Level.h"
#include "puzzle/moves/MatchExecuter.h"

namespace Assets::AOTAssembly::Game::Link {
namespace {

using Source = Cell::FlagSource;
constexpr auto kClaimed = eCellFlag::MatchDirty;
constexpr int32_t kSmokeFrames = 10, kShuffleFrames = 25;

// Looks only at the first destroyable chip of each cell, so a bomb beneath another such chip does
// not count; an empty list gives false.
bool HoldsBomb(const CellList& cells) {
  return std::ranges::any_of(cells, [](const Cell* cell) {
    ICellChip* chip = cell->FirstDestroyableChip();
    return chip && chip->ChipType() != CtColor && chip->Data()->bonus_type == BonusBomb;
  });
}

}  // namespace

void ChipNode::OnAdd() { SetFlag(Source::ColorChipNode, kClaimed, cell); }

void ChipNode::OnExecute() {
  delayFrame = Match3Config::Instance().CellDestroyLockFrame;
  cell->RemoveChip(chip.get(), desParam.get());
  CellLogicDelegate::Inst().RaiseCellChipDestroy(cell, chip.get(), desParam.get());
}

// A delay of 0 and one of 1 both end at the first tick.
void ChipNode::OnTick() {
  if (--delayFrame <= 0) Finish(true);
}

void ChipNode::OnFinish() { RemoveFlag(Source::ColorChipNode, kClaimed, cell); }

void ChipNode::OnExecuteImmediately() {
  Execute();
  Finish(true);
}

BombNode::BombNode(Cell* cell, ChipPtr chip)
    : executer_(cell->Container->Owner()->MatchExecuter()), cell(cell), chip(std::move(chip)) {}

void BombNode::OnAdd() {
  // Kept, so that OnFinish releases the very cells that were claimed here.
  _cells = executer_->GetCellsByPostion(Util::BombSmallExplodeRange, cell->Pos, {&cell->Pos, 1});
  SetFlag(Source::BombNode, kClaimed, _cells);
}

// The lambda holds a shared pointer to the node, since the raw `this` would dangle if the node
// were dropped before the frames are over.
void BombNode::After(int32_t frames, void (BombNode::*step)()) {
  executer_->Later(frames, [this, step, hold = shared_from_this()] { (this->*step)(); });
}

void BombNode::OnExecute() {
  BonusLogicDelegate::Inst().RaiseBonusBombFire(cell->Pos, chip.get());
  After(Match3Config::Instance().DesChipBy_Bm_Frame, &BombNode::Explode);
}

void BombNode::Explode() {
  cell->RemoveChip(chip.get());
  MatchExecuter::DestroyCellsSameTime(_cells, *this);
  After(kSmokeFrames, &BombNode::Smoke);
}

void BombNode::Smoke() { After(Match3Config::Instance().CellDestroyByBombProtectFrame, &BombNode::End); }

void BombNode::OnFinish() { RemoveFlag(Source::BombNode, kClaimed, _cells); }

void CommonMatchNode::OnExecute() {
  auto param = std::make_shared<CellDestroyParam>(eCellDestroyType::Matching);
  for (Cell* cell : matchResult->GetCells())
    if (MatchNode node = MatchExecuter::GetNode(cell)) {
      node->SetDesParam(param);
      AddChlid(std::move(node));
    }
  Finish(true);
}

void CommonMatchNode::OnExecuteImmediately() {
  Execute();
  OnExecuteImmediatelyChild();
}

bool CommonMatchNode::ReachesBomb() const { return HoldsBomb(matchResult->GetCells()); }

void CombineMatchNode::OnAdd() {
  SetFlag(Source::MatchNode, kClaimed, matchResult->GetCells());
  // The chain's own cells must be claimed by now: GetNeighborDesCells passes over claimed cells,
  // and would otherwise take chain cells that suffer match damage for neighbours.
  _neighborCells = matchResult->GetNeighborDesCells();
  SetFlag(Source::MatchNode, kClaimed, _neighborCells);
}

void CombineMatchNode::OnTick() {
  // _frame starts at 0, so the first tick already runs stage 0; from then on each stage sets the
  // wait before the next.
  if (!Finish() && --_frame <= 0) NextStage();
}

void CombineMatchNode::NextStage() {
  const Match3Config& config = Match3Config::Instance();
  switch (_step++) {
    case 0:
      _frame = _isSwapMatch ? config.Bs_ExtraMove_ChipBig_Frame : config.Bs_NoExtraMove_ChipBig_Frame;
      MatchExecuter::DestroyCellsSameTime(_neighborCells, *this);
      BonusLogicDelegate::Inst().RaiseBonusWillSpawnByMatch(matchResult.get(), _isSwapMatch);
      break;
    case 1: {
      _frame = _isSwapMatch ? config.Bs_ExtraMove_Spawn_Frame : config.Bs_NoExtraMove_Spawn_Frame;
      MatchExecuter::DestroyCellsSameTimeBySpwanBonus(matchResult->GetCells(), *this);
      ChessBoard* board = matchResult->Level->ChessBoard();
      Cell* cell = board ? board->GetCell(matchResult->GenerateBonusPos) : nullptr;
      ChipPtr oldChip, bonus = MatchExecuter::SpawnBonus(cell, matchResult->BonusType, matchResult->Color, 1, oldChip);
      CellLogicDelegate::Inst().RaiseCellChipSpawn(cell, bonus.get(), 0);
      break;
    }
    default: Finish(true);
  }
}

void CombineMatchNode::OnFinish() {
  RemoveFlag(Source::MatchNode, kClaimed, matchResult->GetCells());
  RemoveFlag(Source::MatchNode, kClaimed, _neighborCells);
}

void CombineMatchNode::OnExecuteImmediately() {
  // Execute sets _step to 0, so three calls of NextStage reach the default branch, which finishes.
  Execute();
  while (!Finish()) NextStage();
  OnExecuteImmediatelyChild();
}

bool CombineMatchNode::ReachesBomb() const { return HoldsBomb(_neighborCells) || HoldsBomb(matchResult->GetCells()); }

void ShuffleNode::OnExecute() {
  // The board is shuffled at once; the next 24 ticks only hold the step open, and the 25th
  // finishes it.
  durationFrame = kShuffleFrames;
  Finish(false);
  LevelLogicDelegate::Inst().RaiseReshuffle(level->MatchExecuter()->Shuffle());
}

void ShuffleNode::OnTick() {
  if (--durationFrame <= 0) Finish(true);
}

void ShuffleNode::OnExecuteImmediately() {
  Execute();
  Finish(true);
}

}  // namespace Assets::AOTAssembly::Game::Link
