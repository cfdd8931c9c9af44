/*
 * Keeps the chips of one place on the board and what follows from them: groups for falling and
 * destroying, a mask of abilities, and flags that block. Chips come and go through AddChip and
 * RemoveChip, which keep these in step, and a chip that covers several cells is also listed in
 * those that it doesn't lie in. A blow starts at the first destroyable chip and works down the
 * layers, and may spread to neighbours. Setup must run before SetupChips.
 */
#include "puzzle/board/Cell.h"

#include "config/tables/TableLink_ChipProperty.h"
#include "puzzle/basics/LevelConf.h"
#include "puzzle/basics/Match3Config.h"
#include "puzzle/board/CellStates.h"
#include "puzzle/board/ChessBoard.h"
#include "puzzle/board/Chips.h"
#include "puzzle/level/Level.h"

namespace Assets::AOTAssembly::Game::Link {
namespace {

// The source under which a cell sets the flags that come from its own layers and chips.
constexpr auto kOwn = Cell::FlagSource::Other;

int32_t DestroyPriority(ICellChip* lhs, ICellChip* rhs) {
  // Compares instead of subtracting, so that far apart priorities can't overflow.
  int32_t left = lhs->Data()->DestroyPriority, right = rhs->Data()->DestroyPriority;
  return (left > right) - (left < right);
}

}  // namespace

Cell::Cell(PBCell* data, ChessBoard* container, Position pos) : Data(data), Container(container), Pos(pos) {}

// Views may keep a chip for longer.
Cell::~Cell() {
  // A chip that merely covers this cell belongs to another one and keeps its links there. For the
  // cell's own chips the node dies with the list, so the pointer to it must go.
  for (const ChipPtr& chip : _chips)
    if (chip->Cell() == this) {
      chip->Node(nullptr);
      chip->Cell(nullptr);
    }
}

void Cell::Setup() {
  IsBirthPoint = Data->HasBirthPoint();
  SetupChipsGroup();
  SetupStateActions();
}

void Cell::SetupChipsGroup() {
  _fallingChips.ResetFallingState();
  // Must be set before the first chip is added, for the group sorts by it.
  _destroyableChips.HandleCompare = &DestroyPriority;
}

// Layers that are mere markers become flags, birth patterns become a key, and the rest become
// chips. A layer whose id has no row is skipped.
void Cell::SetupChips() {
  using enum eCellFlag;
  for (PBCellLayer* layer : Data->CellLayerList()) {
    TableLink_Chip* row = LevelController::GetChipData(layer->ChipId());
    if (!row) continue;
    switch (EChipType type = row->ChipType()) {
      case CtArea: SetFlag(kOwn, Area); break;
      case CtNoReshuffle: SetFlag(kOwn, NoReshuffe); break;
      case CtNoMatch: SetFlag(kOwn, NoMatch); break;
      case CtNoBoosters: SetFlag(kOwn, NoBoosters); break;
      case CtInitRandom:
      case CtInitGroup:
        // Where several layers carry a pattern, the last one gives the key.
        BirthPatternKey = {layer->BirthPatternId(), type};
        SetFlag(kOwn, HaveInitFixedChip | (type == CtInitRandom ? HasInitRandomChip : HasInitGroupChip));
        break;
      default:
        AddChip(ChipFactory::New(row, layer->BlockGrade(), layer->GroupInfo(), layer->Havedoor()));
        if (type == CtColor) SetFlag(kOwn, HaveInitFixedChip);
    }
  }
  // With neither a chip nor a pattern of its own, the cell gets its first chip from a drop point.
  if (!FirstChip() && !HasFlag(HasInitGroupChip | HasInitRandomChip)) SetFlag(kOwn, InitFromDropPoint);
}

// The states stay in memory: one of them may be running.
void Cell::Dispose() {
  for (const auto& action : _stateActions)
    if (action) action->Dispose();
  // From here on the cell finds no neighbours, since CellExtend::At gives null without a board.
  Container = nullptr;
}

// Asks the chip once and keeps the answers in it as bits, so a later change in an answer isn't
// noticed. kAny is part of each mask, which keeps a chip with no other ability from looking as if
// it had never been asked.
uint16_t Cell::AbilitiesOf(ICellChip& chip) {
  if (!chip.abilities_)
    chip.abilities_ = kAny | kFalling * chip.CouldFalling() | kBlockSwap * chip.CouldBlockSwap() |
                      kBlockMove * chip.CouldBlockMove() | kBlockHammer * !chip.CouldDestroyByHammer() |
                      kSwap * chip.CouldInteractive() | kMatch * chip.CouldMatch() | kBlockMatch * chip.CouldBlockMatch() |
                      kByMatch * chip.CouldDestroyByMatch() | kByBonusSpread * chip.CouldDestroyByBonusSpread() |
                      kByBonus * chip.CouldDestroyByBonus() | kReshuffle * chip.CouldReshulffle() |
                      kBlockRainbowSelect * chip.CouldBlockRainbowSelect();
  return chip.abilities_;
}

eCellFlag Cell::BlockFlagsOf(uint16_t abilities) {
  auto flagIf = [&](Ability ability, eCellFlag flag) { return abilities & ability ? flag : eCellFlag(); };
  return flagIf(kBlockSwap, eCellFlag::BlockSwap) | flagIf(kBlockMove, eCellFlag::BlockMove) |
         flagIf(kBlockHammer, eCellFlag::BlockHammer) | flagIf(kBlockMatch, eCellFlag::BlockMatch) |
         flagIf(kBlockRainbowSelect, eCellFlag::BlockRainbowSelect);
}

// Puts the chip into the groups that its abilities call for and sets its blocking flags.
// AddOccupiedChip uses it too, so the chip needn't lie in this cell.
void Cell::OnAddChip(ICellChip& chip) {
  uint16_t added = AbilitiesOf(chip);
  abilities_ |= added;
  if (added & kFalling) _fallingChips.Add(&chip);
  if (added & kDestroyable) _destroyableChips.Add(&chip);
  // Must be asked before the flag is set below. A second blocking chip then finds the flag and
  // doesn't block the cell again.
  bool closes = added & kBlockMove && !HasFlag(eCellFlag::BlockMove);
  if (eCellFlag flags = BlockFlagsOf(added); flags != eCellFlag()) SetFlag(kOwn, flags);
  if (closes) AddSelfBlock(this);
}

// The chip has left the list.
void Cell::OnRemoveChip(ICellChip& chip) {
  // The mask is a union, so it can't be reduced by one chip's bits and is built again from those
  // that are left.
  abilities_ = 0;
  for (const ChipPtr& other : _chips) abilities_ |= other->abilities_;
  if (chip.abilities_ & kFalling) _fallingChips.Remove(&chip);
  if (chip.abilities_ & kDestroyable) _destroyableChips.Remove(&chip);
  // The hammer's flag goes with any chip that resists it, not only with the last.
  uint16_t lost = chip.abilities_ & (~abilities_ | kBlockHammer);
  if (eCellFlag flags = BlockFlagsOf(lost); flags != eCellFlag()) RemoveFlag(kOwn, flags);
  // Reached when the last chip that blocks moving has gone; while another remains, the bit isn't
  // among the lost ones.
  if (lost & kBlockMove) RemoveSelfBlock(this);
}

void Cell::AddChip(ChipPtr chip, std::shared_ptr<ICellFallingParam> param) {
  // A chip that still lies in a cell is refused, so a move must remove it there first.
  if (!chip || chip->Cell()) return;
  // Set before the chip joins the falling group, which may need it.
  _fallingChips.Param = std::move(param);
  OnAddChip(*chip);
  LinkedListExtend::AddNode(_chips, std::move(chip))->Cell(this);
}

// Takes out a chip that lies in this cell and hands it over; for any other chip nothing happens
// and the result is null. The local pointer keeps the chip alive through the steps below, even if
// the list was its last owner.
ChipPtr Cell::RemoveChip(ICellChip* chip, ICellDestroyParam* param) {
  if (!chip || chip->Cell() != this) return nullptr;
  ChipPtr removed = LinkedListExtend::RemoveNode(_chips, *chip);
  OnRemoveChip(*chip);
  // Must come before the cell is cleared, so that the chip can still tell where it lay.
  chip->LastCell(this);
  chip->Cell(nullptr);
  // The covered cells drop their entries first, and then the chip forgets them: the loop runs over
  // the chip's own list.
  if (const CellList& covered = chip->AdditionalCells(); !covered.empty()) {
    for (Cell* cell : covered) cell->RemoveOccupiedChip(chip);
    chip->AdditionalCells({});
  }
  chip->OnRemoveFromCell(this);
  // Without a parameter the type is None, so a plain removal or a move doesn't hurt the
  // neighbours.
  auto type = param ? param->DestroyType() : eCellDestroyType::None;
  if (type == eCellDestroyType::Matching || type == eCellDestroyType::SpawnBonus) DemageNeiborChips(*param);
  return removed;
}

// Lists a chip here that lies in another cell. Its cell and node stay those of its home, and
// RemoveOccupiedChip tells the two kinds of entry apart by that node.
void Cell::AddOccupiedChip(ChipPtr chip) {
  if (!chip) return;
  OnAddChip(*chip);
  _chips.AddLast(std::move(chip));
}

void Cell::RemoveOccupiedChip(ICellChip* chip) {
  auto* node = _chips.Find([&](const ChipPtr& other) { return other.get() == chip; });
  // The chip's own node marks its home cell, where this must not remove it. The entry leaves the
  // list before OnRemoveChip counts the rest.
  if (node && node != chip->Node()) OnRemoveChip(*_chips.Remove(node));
}

// The chip is told of its birth before it enters the cell, and listeners hear of it when the cell
// is already filled.
ChipPtr Cell::SpawnChip(TableLink_Chip* data, int32_t grade, EColor color) {
  ChipPtr chip = ChipFactory::New(data, grade, nullptr, false, color);
  if (chip) chip->OnSpawn();
  AddChip(chip);
  EnterState(eCellState::Filled);
  CellLogicDelegate::Inst().RaiseCellChipSpawn(this, chip.get(), 0);
  return chip;
}

template <class Test>
ICellChip* Cell::Find(Test test) const {
  auto* node = _chips.Find([&](const ChipPtr& chip) { return test(*chip); });
  return node ? node->Value.get() : nullptr;
}

ICellChip* Cell::FirstWith(Ability ability) const {
  return Find([&](ICellChip& chip) { return chip.abilities_ & ability; });
}

ChipList Cell::ChipsWith(Ability ability) const {
  ChipList chips;
  for (const ChipPtr& chip : _chips)
    if (chip->abilities_ & ability) chips.push_back(chip.get());
  return chips;
}

ICellChip* Cell::GetChip(std::span<const EChipType> types) const {
  return Find([&](ICellChip& chip) { return std::ranges::find(types, chip.ChipType()) != types.end(); });
}

ICellChip* Cell::GetColorChip() const {
  // Takes a chip of whatever type that has a colour, while GetColor asks the CtColor chip alone.
  return Find([](ICellChip& chip) { return chip.Color() != ColorNone; });
}

ICellChip* Cell::GetChipById(uint32_t id) const {
  return Find([&](ICellChip& chip) { return chip.ChipId() == id; });
}

EBonusType Cell::GetChipBonusType() const {
  ICellChip* chip = GetChip(CtBonus);
  return chip ? EBonusType(chip->Data()->bonus_type) : BonusNone;
}

EColor Cell::GetColor() const {
  ICellChip* chip = GetChip(CtColor);
  return chip ? chip->Color() : ColorNone;
}

bool Cell::HasDefaultLayerChips() const {
  // A chip that covers this cell from another one doesn't count.
  return Find([&](ICellChip& chip) { return chip.Cell() == this; });
}

bool Cell::HasReshulffleChips() const {
  // One chip that can't be reshuffled is enough to rule out the cell, such as ice on top of a red
  // chip.
  return HasReshulffleChip() && !HasFlag(eCellFlag::NoReshuffe | eCellFlag::BlockMove) &&
         !Find([](ICellChip& chip) { return !(chip.abilities_ & kReshuffle); });
}

// Asks the uppermost destroyable chip alone, so the layers under it are shielded. A chip without
// properties takes no damage from matches.
bool Cell::TakesMatchDamage() const {
  ICellChip* chip = FirstDestroyableChip();
  auto* properties = chip ? chip->Data()->Properties : nullptr;
  return properties && properties->MatchDamage;
}

// Keeps the bits for each source and their union in allFlags_. DestroyProtect has no effect when
// it comes alone.
void Cell::SetFlag(FlagSource source, eCellFlag flag) {
  if (flag == eCellFlag::DestroyProtect) return;
  auto found = std::ranges::find(_flag, source, &Flags::source);
  if (found == _flag.end()) _flag.push_back({source, uint32_t(flag)});
  else found->bits |= uint32_t(flag);
  allFlags_ |= uint32_t(flag);
}

void Cell::RemoveFlag(FlagSource source, eCellFlag flag) {
  // The union is built anew, because another source may hold the same flag: if two set NoMatch and
  // one removes it, it stays.
  allFlags_ = 0;
  for (Flags& flags : _flag) {
    if (flags.source == source) flags.bits &= ~uint32_t(flag);
    allFlags_ |= flags.bits;
  }
}

std::string Cell::GetFlagSources(eCellFlag flag) const {
  std::string text;
  for (const Flags& flags : _flag)
    if (flags.bits & uint32_t(flag)) text += NameText(flags.source) + "| ";
  return text;
}

int32_t Cell::InnerDestroy(ICellDestroyParam& param, bool ignoreDestroyProtect) {
  // Nothing to destroy, or protected: the score is 0.
  if (!HasDestroyableChips() || (!ignoreDestroyProtect && HasFlag(eCellFlag::DestroyProtect))) return 0;
  return FirstDestroyableChip()->Destroy(param, this);
}

// Removes a destroyed chip, uncovers the next and passes the blow on to it, returning the score of
// the layers below. It ends when no destroyable chip is left, when the blow has an end layer, or
// when the chip shields what lies under it.
int32_t Cell::OnCellChipDestoryed(ICellDestroyParam& param, ICellChip* chip) {
  // Held until the end, because the chip is still asked below whether it blocks the damage.
  ChipPtr removed = RemoveChip(chip);
  if (!HasDestroyableChips()) return 0;
  FirstDestroyableChip()->OnExposure();
  if (param.DestroyEndLayer() >= 0 || chip->CouldBlockDamageUnder()) return 0;
  // Changes the caller's parameter, so the layers below and whoever reads it afterwards see a
  // cascade. Protection is ignored from here on, as the blow has already been let in.
  param.DestroyType(eCellDestroyType::MatchingCascade);
  return InnerDestroy(param, true);
}

void Cell::DemageNeiborChips(ICellDestroyParam& param) {
  for (Position direction : Position::Direction)
    if (Cell* neighbour = CellExtend::At(this, direction); neighbour && neighbour->TakesMatchDamage())
      neighbour->FirstDestroyableChip()->OnDamage(param, this, 1);
}

void Cell::LockMatchBy(Cell* srcCell) {
  // A cell is listed once, however often it locks.
  if (std::ranges::find(_matchLocks, srcCell) == _matchLocks.end()) _matchLocks.push_back(srcCell);
}

// Two cells match when neither is missing or locked and their match chips share a colour.
// ColorNone matches nothing, not even itself.
bool Cell::IsMatch(const Cell* cell1, const Cell* cell2) {
  for (const Cell* cell : {cell1, cell2})
    if (!cell || cell->LockSwap() || cell->LockMatch() || !cell->HasMatchChips()) return false;
  EColor color = cell1->MatchChip()->Color();
  return color != ColorNone && color == cell2->MatchChip()->Color();
}

bool Cell::IsMatch(const Level& level, Position pos1, Position pos2) {
  return IsMatch(level.ChessBoard()->GetCell(pos1), level.ChessBoard()->GetCell(pos2));
}

bool Cell::CouldBeSwapTarget() const {
  if (HasFlag(eCellFlag::BlockMove)) return false;
  // With a chip to swap the cell must be at rest; without one it may be waiting or paused.
  return HasSwapChip() ? state_ == eCellState::Filled : state_ == eCellState::Wait || state_ == eCellState::Pause;
}

void Cell::Swap(Cell* cell1, Cell* cell2) {
  // Both lists are taken before anything moves, or the chips that have just arrived would be sent
  // back.
  ChipList chips1 = cell1->CouldSwapChips(), chips2 = cell2->CouldSwapChips();
  for (ICellChip* chip : chips1) cell2->AddChip(cell1->RemoveChip(chip));
  for (ICellChip* chip : chips2) cell1->AddChip(cell2->RemoveChip(chip));
}

// Moves the chips that can be swapped and leaves the others, such as a blocking layer, where they
// are.
void Cell::MoveTo(Cell* fromCell, Cell* toCell) {
  if (fromCell == toCell || !fromCell->HasSwapChips()) return;
  fromCell->ForeachChip([&](ICellChip* chip) {
    if (chip->abilities_ & kSwap) toCell->AddChip(fromCell->RemoveChip(chip));
  });
}

Cell* CellExtend::At(const Cell* cell, Position offset) {
  return cell->Container ? cell->Container->GetCell(cell->Pos + offset) : nullptr;
}

// Moves the chips straight to the last cell of the way and gives the length of the whole way for
// the fall. An empty way moves nothing and has length 0.
void CellExtend::DropTo(Cell* cell, const CellList& crossCells, int32_t& dropLength) {
  if (!crossCells.empty()) Cell::MoveTo(cell, crossCells.back());
  float steps = 0;
  for (size_t i = 1; i < crossCells.size(); ++i) steps += Position::Distance(crossCells[i - 1]->Pos, crossCells[i]->Pos);
  // Cut to a whole number once, at the end, so that the loss doesn't add up over the steps.
  dropLength = host::Truncate(steps * float(Match3Config::Instance().FallingStraightLen));
}

}  // namespace Assets::AOTAssembly::Game::Link
