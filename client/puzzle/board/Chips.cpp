/*
 * Makes chips from config rows and carries out what some kinds do when hit or set up.
 * ChipFactory::New picks the class by the row's type, with a plain ChipBase for the rest. Stones
 * add up damage until they leave their cell, and path chips are linked by their head, which
 * follows rising indexes from neighbour to neighbour.
 */
#include "puzzle/board/Chips.h"

#include "puzzle/board/ChessBoard.h"
#include "puzzle/level/Level.h"

namespace Assets::AOTAssembly::Game::Link {

int32_t ChipColor::OnDamage(ICellDestroyParam& param, Link::Cell* fromCell, int32_t) {
  ChipPtr hold = shared_from_this();  // the recycle chip's end may reach down to this one
  if (param.DestroyType() != eCellDestroyType::Settlement && Cell())
    if (ICellChip* recycle = Cell()->GetChip(CtRecycle)) recycle->Destroy(param, nullptr);
  return ChipBase::OnDamage(param, fromCell, 1);
}

// Turns what is left into what is taken: with a _BlockGrade of 3, a grade of 1 starts the count at
// 2, so one point breaks it.
ChipBroken::ChipBroken(TableLink_Chip* data, int32_t grade)
    : ChipBase(data, grade ? host::WrapSub(data->_BlockGrade, grade) : 0), maxGrade(data->_BlockGrade) {}

int32_t ChipBroken::OnDamage(ICellDestroyParam& param, Link::Cell*, int32_t damageNum) {
  ChipPtr hold = shared_from_this();
  CellLogicDelegate& hub = CellLogicDelegate::Inst();
  Grade(host::WrapAdd(Grade(), damageNum));
  bool breaks = Grade() >= maxGrade;
  // Set before the hub is told, so that its listeners can already see that this hit breaks the
  // stone.
  if (breaks) param.IsDesotryDamage(true);
  hub.OnChipDamage(Cell(), this, Grade(), &param);
  if (Link::Cell* cell = Cell(); breaks && cell) {
    cell->RemoveChip(this);
    hub.RaiseCellChipDestroy(cell, this, &param);
  }
  return 0;
}

ChipPathBase* ChipPathBase::FindNext(const ChessBoard& board) const {
  if (!Cell()) return nullptr;
  for (Position pos : Cell()->Pos.Neighbors()) {
    Link::Cell* cell = board.GetCell(pos);
    auto* other = dynamic_cast<ChipPathBase*>(cell ? cell->GetChip(ChipType()) : nullptr);
    if (other && other->GroupId == GroupId && other->Index == Index + 1) return other;
  }
  return nullptr;
}

bool ChipPathBase::SetupChipPath(Level* level) {
  if (Index != 0 || !Path.empty()) return false;
  for (ChipPathBase* chip = this; chip; chip = chip->FindNext(*level->ChessBoard())) Path.push_back(chip);
  // Starting from the last chip closes the ring: with indexes 0, 1, 2 the head's Prev is 2, and
  // the Next of 2 is 0. A lone head is linked to itself.
  ChipPathBase* before = Path.back();
  for (ChipPathBase* chip : Path) {
    chip->Head = this;
    chip->Prev = before;
    before->Next = chip;
    before = chip;
  }
  return true;
}

ChipPtr ChipFactory::New(TableLink_Chip* data, int32_t grade, PBGroupInfo*, bool, EColor color) {
  if (!data) return nullptr;
  switch (data->ChipType()) {
    case CtColor: return std::make_shared<ChipColor>(data, grade);
    case CtBonus: return std::make_shared<ChipBonus>(data, grade, color);
    case Link_Block: return std::make_shared<ChipBlock>(data, grade);
    case Link_Broken: return std::make_shared<ChipBroken>(data, grade);
    default: return std::make_shared<ChipBase>(data, grade);
  }
}

}  // namespace Assets::AOTAssembly::Game::Link
