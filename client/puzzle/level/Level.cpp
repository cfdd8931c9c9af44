/*
 * Checks a setting, builds the parts of a level from it, passes events on to the listeners and
 * takes the parts down again. FaultOf comes before anything is built, then Setup, then Start.
 * Clear stops what runs, and Dispose empties the members, moving each part to `former_` so that a
 * caller further up the stack can still return through it.
 */
#include "puzzle/level/Level.h"

#include "puzzle/basics/LevelConf.h"
#include "puzzle/basics/LevelRandom.h"
#include "puzzle/basics/RunningCall.h"
#include "puzzle/board/ChessBoard.h"
#include "puzzle/board/Chips.h"
#include "puzzle/level/LinkOperRecord.h"
#include "puzzle/moves/MatchExecuter.h"
#include "puzzle/moves/MatchHelper.h"
#include "puzzle/moves/Reshuffle.h"
#include "puzzle/refill/BirthQueue.h"
#include "puzzle/refill/BirthSetting.h"
#include "puzzle/refill/CustomBirth.h"
#include "puzzle/states/FSMControl.h"

namespace Assets::AOTAssembly::Game::Link {
namespace {

// Both limits are inclusive: 128 by 128 cells and 1048576 chips still pass.
constexpr int32_t kLongestSide = 128;
constexpr int64_t kLargestPool = 1 << 20;

std::string FaultOfBoard(const PBChessBoard& board) {
  // Checked before the cells, whose test uses these sides. A side of 0 passes.
  int32_t width = board.Width(), height = board.Height();
  if (width < 0 || height < 0 || width > kLongestSide || height > kLongestSide)
    return Format("its board is {0} by {1}", width, height);
  // Birth cells need a position too, but only the board's cells must lie inside it. The loop below
  // reads the positions without asking again.
  for (auto cells : {board.CellsList(), board.BirthCellsList()})
    if (std::ranges::any_of(cells, [](PBCell* cell) { return !cell->Pos(); })) return "a cell has no position";
  for (PBCell* cell : board.CellsList()) {
    // Positions in the setting include the offset. With an offset of 1, the cell [0,0] comes to x
    // = -1 and is refused, and the message names it as the setting does.
    Position pos(cell->Pos()->X(), cell->Pos()->Y()), at = pos - Position(board.OffsetX(), board.OffsetY());
    if (!RectInt(0, 0, width, height).Contains({at.X(), at.Y()})) return "the cell " + pos.ToString() + " lies outside the board";
  }
  return "";
}

// Only the first chip of a cell is told. Kinds without a case add nothing to the row.
std::string TextOf(const Cell* cell) {
  if (!cell || cell->IsEmpty()) return "[Empty]";
  const ICellChip& chip = *cell->FirstChip();
  switch (chip.ChipType()) {
    case CtBonus: return "[Bonus," + NameText(EBonusType(chip.Data()->bonus_type)) + "]";
    case Link_Block: return "[Block]";
    case Link_Broken: {
      // The stone's own maximum counts. The grade in its data serves only where the chip is of
      // another class.
      auto* stone = dynamic_cast<const ChipBroken*>(&chip);
      return Format("[Broken-{0}/{1}]", chip.Grade(), stone ? stone->maxGrade : chip.Data()->_BlockGrade);
    }
    case CtColor: return "[ColorChip-" + NameText(chip.Color()) + "]";
    default: return "";
  }
}

}  // namespace

// Gives the first fault found. The null checks lead, since all later ones read through these two
// pointers.
std::string Level::FaultOf(const PBLevelSetting* setting) {
  if (!setting || !setting->ChessBoard()) return "it has no board";
  if (!setting->ChessboardSetting()) return "it has no setting for the refill";
  // A chip of weight 0 may lack its row.
  for (PBChipInfo* chip : setting->ChessboardSetting()->ChipWeightsList())
    if (chip->Weight() && !LevelController::GetChipData(chip->ChipId())) return Format("the chip {0} has no row", chip->ChipId());
  if (int64_t size = BirthQueue::PoolSize(*setting->ChessboardSetting()); size > kLargestPool)
    return Format("its pool has {0} chips", size);
  return FaultOfBoard(*setting->ChessBoard());
}

// Its listeners needn't sign off any more.
Level::~Level() { Expire(); }

// The order is that of the draws.
void Level::Setup(std::vector<EBonusType> bonusTypes) {
  // Setup can be called without StartLevel, so it asks again, before any part is made.
  if (std::string fault = FaultOf(Data()); !fault.empty()) throw std::invalid_argument("The level can't be built: " + fault);
  // First, because later steps draw from it. Swapping two that draw gives another board for the
  // same seed.
  random_ = std::make_shared<LevelRandom>(CustomSeed);
  matchHelper_ = std::make_shared<Link::MatchHelper>(this);
  matchExecuter_ = std::make_shared<Link::MatchExecuter>(this);
  BirthQueue = std::make_shared<Link::BirthQueue>(this, Data()->ChessboardSetting());
  BirthQueue->InitCustomChipQueue(Data()->ChessBoard()->BirthCellsList());
  BirthSetting = std::make_shared<Link::BirthSetting>(this);
  BirthSetting->Setup(Data()->DropTableList());
  CustomBirth = std::make_shared<Link::CustomBirth>(this);
  reshuffle_ = std::make_shared<Link::Reshuffle>();
  // Reads `random_` at each draw, so a generator set later through Random is the one used.
  reshuffle_->Init({this, [this](int32_t bound) { return int32_t(random_->NextInt(uint32_t(bound))); }});
  chessBoard_ = std::make_shared<Link::ChessBoard>(this, Data()->ChessBoard(), std::move(bonusTypes));
  // The board is in its member already, so whatever asks the level for it during this call finds
  // it.
  chessBoard_->Setup();
  // Handlers see a finished board, but no FsmControl yet.
  LevelLogicDelegate::Inst().RaiseLevelSetup(this);
  FsmControl = std::make_shared<FSMControl>();
  FsmControl->Setup(ChessBoard());
}

void Level::Start() {
  LevelLogicDelegate::Inst().RaiseLevelStart(this);
  Tell(&ILevelListener::Start);
}

void Level::Add(ILevelListener* listener) {
  // A listener added twice is still told once.
  if (listener && !std::ranges::count(m_listeners, listener)) m_listeners.push_back(listener);
}

void Level::Tell(void (ILevelListener::*what)()) {
  RunningCall call;
  // A listener may add or remove others while it is told. The copy keeps the loop valid, the count
  // skips those removed meanwhile, and new ones wait for the next event.
  for (ILevelListener* listener : std::vector(m_listeners))
    if (std::ranges::count(m_listeners, listener)) (listener->*what)();
}

void Level::Clear() {
  RunningCall call;
  if (chessBoard_) chessBoard_->Clear();
  if (FsmControl) FsmControl->Clean();
  if (matchExecuter_) matchExecuter_->Clear();
  // Before the list is emptied, or nobody would hear it. A second Clear finds no listeners and
  // tells nothing.
  Stop();
  m_listeners.clear();
}

void Level::Dispose() {
  // Goes from left to right and skips null parts, which makes a second call do nothing. Each part
  // is still in its member while it is disposed of. The record comes last, so the others can log
  // until then.
  auto end = [&](auto&... parts) { ((parts ? parts->Dispose() : void(), Swap(parts, nullptr)), ...); };
  end(BirthSetting, BirthQueue, matchHelper_, matchExecuter_, chessBoard_, FsmControl, CustomBirth, linkOperRecord);
}

void Level::Log(std::string text) {
  if (linkOperRecord) linkOperRecord->WriteLog(std::move(text));
}

void Level::LogChessBoard() {
  // Spares building the text where nothing would take it.
  if (linkOperRecord) Log(ChessBoardText());
}

std::string Level::ChessBoardText() const {
  std::string text;
  if (!chessBoard_) return text;
  // Row 0 is the bottom one, so the highest comes first.
  for (int32_t y = chessBoard_->Height() - 1; y >= 0; --y) {
    for (int32_t x = 0; x < chessBoard_->Width(); ++x) text += TextOf(chessBoard_->GetCell(x, y));
    text += '\n';
  }
  return text;
}

}  // namespace Assets::AOTAssembly::Game::Link
