/*
 * Carries a hit on a chip from the first check to the score it earns. Destroy turns away hits on a
 * protected place and passes the others to OnDamage, which lowers the grade or destroys the chip.
 * A destroyed chip that still has its cell then harms its neighbours through Cascade, and the
 * scores are added up on the way back. Protection is kept for each place a chip covers and is
 * measured in frames.
 */
#include "puzzle/board/ChipBase.h"

#include "puzzle/basics/FrameSchedule.h"
#include "puzzle/basics/Match3Config.h"
#include "puzzle/board/Cell.h"

namespace Assets::AOTAssembly::Game::Link {
namespace {

int32_t FrameIn(int32_t frames) { return host::WrapAdd(FrameSchedule::Inst().FrameCount(), frames); }

}  // namespace

void ChipBase::Color(EColor) { throw std::logic_error("default chip can be not set color"); }

void ChipBase::LastCell(Link::Cell* cell) { lastCell_ = cell; }

// Numbers the places column by column from the chip's own cell, which is its lowest and leftmost.
// In a chip 2 wide and 3 high, the offset (1, 2) gives 1 * 3 + 2 = 5, the last of six. Cells
// outside the chip give -1.
int ChipBase::PlaceOf(const Link::Cell* cell) const {
  if (!cell || !_cell) return -1;
  Position at = cell->Pos - _cell->Pos;
  return at.X() >= 0 && at.X() < _width && at.Y() >= 0 && at.Y() < _height ? at.X() * _height + at.Y() : -1;
}

// The list stays empty until a protection is first written, and DamageProtectedFor allows for
// that.
std::vector<ChipBase::Protection>& ChipBase::Protections() {
  protections_.resize(size_t(_width * _height));
  return protections_;
}

void ChipBase::ProtectAsFresh() {
  if (!_useGenerateDamageProtect) return;
  for (Protection& protection : Protections())
    protection.generateEndFrame = FrameIn(Match3Config::Instance().ChipGenerateProtectFrame);
}

bool ChipBase::DamageProtectedFor(Link::Cell* cell) const {
  int place = PlaceOf(cell);
  // A cell the chip doesn't cover counts as protected, so a hit from there has no effect.
  if (place < 0) return true;
  Protection protection = protections_.empty() ? Protection() : protections_[size_t(place)];
  int32_t now = FrameIn(0);
  // The end frame itself is open again: a protection of 5 frames begun in frame 100 covers 100 to
  // 104.
  return (_useGenerateDamageProtect && now < protection.generateEndFrame) ||
         (_useGlobalDamageProtect && now < protection.damageEndFrame);
}

int32_t ChipBase::Destroy(ICellDestroyParam& param, Link::Cell* fromCell) {
  Link::Cell* hit = fromCell ? fromCell : _cell;
  if (destroyed_ || !hit) return 0;
  const Match3Config& config = Match3Config::Instance();
  if (param.ChipDestroyProtect()) {
    int place = PlaceOf(hit);
    if (DamageProtectedFor(hit) || place < 0) return 0;
    // The new protection starts before the damage is dealt, so it already holds if the events
    // raised by this hit lead back to the same place.
    Protection& protection = Protections()[size_t(place)];
    if (_useGenerateDamageProtect) protection.generateEndFrame = FrameIn(config.ChipGenerateProtectFrame);
    if (_useGlobalDamageProtect) protection.damageEndFrame = FrameIn(config.ChipDamageProtectFrame);
  }
  ChipPtr hold = shared_from_this();  // its cell is about to let go
  int32_t score = OnDamage(param, fromCell, 1);
  auto own = config.DestroyChipScores.find(ChipId());
  // The chip's own score is added only once it is destroyed; a hit that just lowers the grade
  // earns nothing.
  return destroyed_ && own != config.DestroyChipScores.end() ? host::WrapAdd(score, own->second) : score;
}

int32_t ChipBase::OnDamage(ICellDestroyParam& param, Link::Cell* fromCell, int32_t damageNum) {
  ChipPtr hold = shared_from_this();
  CellLogicDelegate& hub = CellLogicDelegate::Inst();
  // Grade 0 still survives: a chip of grade 1 drops to 0 with the first point of damage and is
  // destroyed by the second, which takes it to -1.
  if (MultiGrade() && (grade_ = host::WrapSub(grade_, damageNum)) >= 0) {
    if (_cell) hub.RaiseCellChipMinusGrade(_cell, this, &param);
    return 0;
  }
  // Set before anything else is told, so that a Destroy coming back from the calls below returns
  // at once.
  destroyed_ = true;
  if (!fromCell) fromCell = _cell;
  OnDestroy(param);
  // Read again because OnDestroy may have taken the chip off its cell, in which case there is
  // nothing left to notify or score.
  Link::Cell* cell = _cell;
  if (!cell) return 0;
  hub.RaiseCellChipDestroy(cell, this, &param);
  int32_t score = Cascade(param, fromCell);
  return host::WrapAdd(score, cell->OnCellChipDestoryed(param, this));
}

// Matches and blasts pass on from coloured chips only, each to the neighbours that suffer from
// that kind. A triggered bonus does so only if it is the rainbow, and then it acts like a match.
int32_t ChipBase::Cascade(const ICellDestroyParam& param, Link::Cell* fromCell) {
  bool colored = ChipType() == CtColor;
  switch (param.DestroyType()) {
    using enum eCellDestroyType;
    case DestroyByRainbow:
    case Matching:
    case SpawnBonus:
    case DevoteToSpawnBonus: return colored ? DestroyNeighbourCellsMatch(fromCell) : 0;
    case DestroyByHRocket:
    case DestroyByVRocket:
    case DestroyByKite:
    case DestroyByBomb: return colored ? DestroyNeighbourCellsSpread(fromCell) : 0;
    case TriggerBonus:
      return ChipType() == CtBonus && Data()->bonus_type == BonusRainbow ? DestroyNeighbourCellsMatch(fromCell) : 0;
    default: return 0;
  }
}

int32_t ChipBase::DestroyNeighbourCellsMatch(Link::Cell* fromCell) {
  return DestroyNeighbours(fromCell, &ICellChip::CouldDestroyByMatch);
}

int32_t ChipBase::DestroyNeighbourCellsSpread(Link::Cell* fromCell) {
  return DestroyNeighbours(fromCell, &ICellChip::CouldDestroyByBonusSpread);
}

int32_t ChipBase::DestroyNeighbours(Link::Cell* fromCell, bool (ICellChip::*suffers)() const) {
  int32_t score = 0;
  for (auto side : {&CellExtend::Left, &CellExtend::Up, &CellExtend::Right, &CellExtend::Down}) {
    Link::Cell* neighbour = side(fromCell);
    ICellChip* chip = neighbour ? neighbour->FirstDestroyableChip() : nullptr;
    // A chip larger than one cell can be its own neighbour, hence the comparison with `this`.
    if (!chip || chip == this || !(chip->*suffers)()) continue;
    // Cascade has no case for this type, so the damage stops after one step and doesn't run on
    // across the board.
    CellDestroyParam cascade(eCellDestroyType::MatchingCascade);
    score = host::WrapAdd(score, neighbour->InnerDestroy(cascade, false));
  }
  return score;
}

}  // namespace Assets::AOTAssembly::Game::Link
