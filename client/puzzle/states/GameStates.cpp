/*
 * Carries a move through the board: takes the order, runs its effects, refills the cells, waits
 * until they are stable and reshuffles if no move is left. The order comes from the level's
 * FSMControl and the board's selected positions, and its effects run as nodes of the level's
 * MatchExecuter. Events and effects may dispose of the state, so Disposed is checked after them
 * before the board or the machine is used.
 */
#include "puzzle/states/GameStates.h"

#include "config/tables/TableKPSpecialBollBorn.h"
#include "puzzle/basics/LevelRandom.h"
#include "puzzle/basics/Match3Config.h"
#include "puzzle/board/ChessBoard.h"
#include "puzzle/level/Level.h"
#include "puzzle/moves/MatchExecuter.h"
#include "puzzle/moves/MatchNodes.h"
#include "puzzle/states/FSMControl.h"

using SlgGame::TableMain::TableKPSpecialBollBorn;

namespace Assets::AOTAssembly::Game::Link {
namespace {

constexpr int32_t kShortestSettlementPause = 5;

FSMControl& ControlOf(ChessBoard* board) { return *board->Owner()->FsmControl; }
MatchExecuter& ExecuterOf(ChessBoard* board) { return *board->Owner()->MatchExecuter(); }

}  // namespace

// Refills one shared buffer and returns a reference to it. Empty cells keep what Reset gave them,
// and a cell with something in it counts as a blocker unless it has falling chips.
const CustomBirth::Snapshot& CheckFallingState::GetCurChessBoardArray() {
  snapshot_.Reset(_chessBoard->Width(), _chessBoard->Height());
  for (Cell* cell : _chessBoard->Cells())
    if (!cell->IsEmpty()) snapshot_[cell->Pos] = cell->FallingChips().HasChips() ? CustomBirth::kFalling : CustomBirth::kBlocker;
  return snapshot_;
}

void CheckFallingState::Enter() {
  CustomBirth& birth = *_chessBoard->Owner()->CustomBirth;
  // Hands the lists of the previous fall back before they are filled again.
  for (Falls* falls : {&drops_, &births_}) birth.Recycle(falls->cells, falls->lengths, falls->delays);
  birth.EmptyStatus();
  birth.DoPreDrop(drops_.cells, drops_.lengths, drops_.delays, GetCurChessBoardArray());
  // The snapshot is taken anew, so that births are planned on the board as DoPreDrop left it.
  birth.PreBirth(births_.cells, births_.lengths, births_.delays, GetCurChessBoardArray());
  birth.PrepareFalling(drops_.cells, drops_.lengths, drops_.delays);
  // Outside the client no frame follows to call Update, so the stability check is made at once.
  if (LinkGlobalConfig::IsClient()) birth.PrepareFalling(births_.cells, births_.lengths, births_.delays);
  else Update();
}

void CheckFallingState::Update() {
  if (!Disposed() && _chessBoard->IsChessboardStable()) _stateMachine->EnterNextState();
}

bool ExecuteBoosterState::CanEnter() { return ControlOf(_chessBoard).UseBooster; }

void ExecuteBoosterState::ExecuteBooster() {
  FSMControl& control = ControlOf(_chessBoard);
  MatchExecuter& executer = ExecuterOf(_chessBoard);
  // Cleared first, so the order is carried out once. Left set, it would make FSMControl enter this
  // state again after the machine moved on.
  control.UseBooster = false;
  // A booster that has a node of its own comes first. The selected chain is used only if GetNode
  // returns nothing for the type. With neither, the executer gets no new node and the machine can
  // go on.
  if (MatchNode effect = MatchExecuter::GetNode(control.BoosterType, _chessBoard)) {
    effect->SetParam(_chessBoard->SkillParam);
    executer.AddChlid(std::move(effect));
  } else if (auto chain = TakeChain()) {
    executer.AddChlid(MatchExecuter::GetNode(std::move(chain), false));
  }
  if (LinkGlobalConfig::IsClient()) return;
  executer.OnExecuteImmediately();
  if (!Disposed() && executer.IsEmpty()) _stateMachine->EnterNextState();
}

// Moves the positions out, leaving an empty list on the board, so the same chain can't be taken
// twice. Returns null if there is no chain.
std::shared_ptr<MatchResult> ExecuteBoosterState::TakeChain() {
  auto& selected = _chessBoard->SelectedPosList;
  if (!selected || selected->empty()) return nullptr;
  auto chain = std::make_shared<MatchResult>();
  chain->Level = _chessBoard->Owner();
  chain->CellPoss = std::exchange(*selected, {});
  // The bonus appears where the chain ended.
  chain->GenerateBonusPos = chain->CellPoss.back();
  bool usesBonus = std::ranges::any_of(
      chain->GetCells(), [](const Cell* cell) { return cell->FirstChip() && cell->FirstChip()->ChipType() == CtBonus; });
  // A chain that already contains a bonus chip is given no BonusType here.
  if (!usesBonus) chain->BonusType = GetBonusType(int32_t(chain->CellPoss.size()), _chessBoard->BounsTypes);
  return chain;
}

void ExecuteBoosterState::Update() {
  MatchExecuter& executer = ExecuterOf(_chessBoard);
  executer.Tick();
  if (!Disposed() && executer.IsEmpty()) _stateMachine->EnterNextState();
}

EBonusType ExecuteBoosterState::FromBornTypeGetEBonusType(int32_t bornTpye) {
  return bornTpye == 1 ? FreeKickX3 : bornTpye == 2 ? FreeKickX5 : bornTpye == 3 ? FreeKickX9 : BonusNone;
}

EBonusType ExecuteBoosterState::GetBonusType(int32_t count, std::span<const EBonusType> unlockBounsType) const {
  // Keeps the id inside the table: with 10 rows, a chain of 12 starts at id 9.
  int32_t id = std::min(count, int32_t(TableKPSpecialBollBorn::array().size()) - 1);
  for (; const auto* row = TableKPSpecialBollBorn::Get(id); --id) {
    EBonusType type = FromBornTypeGetEBonusType(row->bornTpye);
    // Rows whose bonus is locked are passed over without a draw, down to the next shorter chain.
    if (std::ranges::find(unlockBounsType, type) == unlockBounsType.end()) continue;
    uint32_t drawn = _chessBoard->Owner()->Random()->NextInt(100);
    // The first unlocked row decides alone, and a failed draw doesn't try shorter chains. With
    // bornValue 0.5, a drawn 50 keeps the bonus and 51 loses it.
    if (row->bornValue * 100.0f < float(drawn)) return BonusNone;
    // Gets here with BonusNone only if the unlocked list contains it. A bornTpye other than 0 is
    // then one without a mapping, such as 4.
    if (type == BonusNone && row->bornTpye != 0)
      D::Error("count : {0} randomIndex: {1} config.bornValue = {2} config.bornTpye = {3}", count, drawn, row->bornValue,
               row->bornTpye);
    return type;
  }
  return BonusNone;
}

bool CheckObstaclesState::CanEnter() { return _chessBoard->IsChessboardStable(); }

void CheckObstaclesState::Enter() {
  LevelLogicDelegate::Inst().RaiseCheckObstaclesStateEnter();
  if (!LinkGlobalConfig::IsClient()) Update();
}

void CheckObstaclesState::Update() {
  // The event raised in Enter may have ended the level, so Disposed comes before any use of the
  // board.
  if (!Disposed() && _chessBoard->IsChessboardStable()) _stateMachine->EnterNextState();
}

void CheckObstaclesState::Exit() { LevelLogicDelegate::Inst().RaiseCheckObstaclesStateExit(); }

bool WaitState::CanEnter() { return _chessBoard->IsChessboardStable(); }
void WaitState::Enter() { LevelLogicDelegate::Inst().RaiseWaitStateEnter(); }
void WaitState::Exit() { LevelLogicDelegate::Inst().RaiseWaitStateExit(); }

bool ReshuffleState::CanEnter() {
  // Forcing skips the question whether a reshuffle is needed or can help, but not the limit on
  // reshuffles in a row.
  return !_stateMachine->GaveUpReshuffling() &&
         (ControlOf(_chessBoard).ForceReshuffle || (_chessBoard->NeedReshuffle() && _chessBoard->CanReshuffleHelp()));
}

void ReshuffleState::Enter() {
  MatchExecuter& executer = ExecuterOf(_chessBoard);
  executer.AddChlid(std::make_shared<ShuffleNode>(_chessBoard->Owner()));
  if (LinkGlobalConfig::IsClient()) return;
  executer.OnExecuteImmediately();
  // Goes back to CheckFalling instead of following the relation to Wait, so the shuffled board is
  // checked again and may be reshuffled once more.
  if (!Disposed() && executer.IsEmpty()) _stateMachine->Enter(eGameStateType::CheckFalling);
}

void ReshuffleState::Update() {
  // Looks before it ticks: the state ends in the update after the last node is done, and nothing
  // here is touched after a Tick that may have ended the level.
  if (ExecuterOf(_chessBoard).IsEmpty()) _stateMachine->Enter(eGameStateType::CheckFalling);
  else ExecuterOf(_chessBoard).Tick();
}

// One request forces one reshuffle. Left set, it would let CanEnter pass again until the limit.
void ReshuffleState::Exit() { ControlOf(_chessBoard).ForceReshuffle = false; }

// Each new pause is two frames shorter, down to 5. With an interval of 20 the pauses are 19, 17,
// 15 and so on to 7, then 5 each time, and from there m_time_offset stops growing.
void SettlementState::Update() {
  if (!ControlOf(_chessBoard).HasInSettlement || --settlementFrame > 0) return;
  settlementFrame = Match3Config::Instance().SettlementStepsIntervalFrame - m_time_offset;
  if (settlementFrame > kShortestSettlementPause) m_time_offset += 2;
  else settlementFrame = kShortestSettlementPause;
}

void SettlementState::SetFinish() { ControlOf(_chessBoard).HasInSettlement = true; }

}  // namespace Assets::AOTAssembly::Game::Link
