#pragma once
#include <vector>

#include "puzzle/basics/LinkedList.h"
#include "puzzle/basics/Vocabulary.h"

namespace Assets::AOTAssembly::Game::Link {

enum class eCellState : int32_t;

// What a cell knows of a chip. Chips are made with std::make_shared, most of them by ChipFactory.
class ICellChip : public ILinkedListNode<ChipPtr>, public std::enable_shared_from_this<ICellChip> {
 public:
  virtual ~ICellChip() = default;

  virtual uint32_t ChipId() const = 0;
  virtual EChipType ChipType() const = 0;
  virtual int32_t Width() const = 0;
  virtual int32_t Height() const = 0;
  virtual EColor Color() const = 0;
  virtual TableLink_Chip* Data() const = 0;

  // The cell that owns it, the one it was last taken from, and those that it only covers.
  virtual Link::Cell* Cell() const = 0;
  virtual void Cell(Link::Cell* cell) = 0;
  virtual Link::Cell* LastCell() const = 0;
  virtual void LastCell(Link::Cell* cell) = 0;
  virtual const std::vector<Link::Cell*>& AdditionalCells() const = 0;
  virtual void AdditionalCells(std::vector<Link::Cell*> cells) = 0;

  virtual bool CouldInteractive() const = 0;
  virtual bool CouldBlockSwap() const = 0;
  virtual bool NeedAutoFilling() const = 0;
  virtual bool CouldBlockMove() const = 0;
  virtual bool CouldBlockDamageUnder() const = 0;
  virtual bool CouldBlockDamageThrough() const = 0;
  virtual bool CouldFalling() const = 0;
  virtual bool CouldMatch() const = 0;
  virtual bool CouldBlockMatch() const = 0;
  virtual bool CouldDestroyByMatch() const = 0;
  virtual bool CouldDestroyByBonusSpread() const = 0;
  virtual bool CouldDestroyByBonus() const = 0;
  virtual bool CouldDestroyByHammer() const = 0;
  virtual bool CouldReshulffle() const = 0;
  virtual bool CouldBlockRainbowSelect() const = 0;

  virtual int32_t Grade() const = 0;
  virtual bool MultiGrade() const = 0;
  virtual bool Destroyed() const = 0;
  virtual bool UseGlobalDamageProtect() const = 0;
  virtual bool UseGenerateDamageProtect() const = 0;

  virtual void OnSpawn() = 0;
  // The chip above it was destroyed.
  virtual void OnExposure() = 0;
  virtual bool DamageProtectedFor(Link::Cell* cell) const = 0;
  // These four give the score that came of them.
  virtual int32_t Destroy(ICellDestroyParam& param, Link::Cell* fromCell) = 0;
  virtual int32_t OnDamage(ICellDestroyParam& param, Link::Cell* fromCell, int32_t damageNum) = 0;
  virtual int32_t DestroyNeighbourCellsMatch(Link::Cell* fromCell) = 0;
  virtual int32_t DestroyNeighbourCellsSpread(Link::Cell* fromCell) = 0;

  virtual void Tick() = 0;
  virtual void OnCellStateChange(eCellState state) = 0;
  virtual void OnAddToCell(Link::Cell* cell) = 0;
  virtual void OnRemoveFromCell(Link::Cell* cell) = 0;

 private:
  friend class Link::Cell;
  // The answers above as bits, asked for once, when the chip first comes into a cell: it passes through many.
  uint16_t abilities_ = 0;
};

}  // namespace Assets::AOTAssembly::Game::Link
