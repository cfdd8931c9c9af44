/*
 * Keeps borrowed chip pointers in order, and the progress of a cell's fall. CellFallingChips joins
 * the two: it answers the fall interface from its own list, while the cell's states move the
 * numbers on. A fall may be linked to the one it continues, so its speed carries over.
 */
#pragma once
#include <memory>

#include "puzzle/basics/LinkedList.h"
#include "puzzle/basics/LogicDelegates.h"

namespace Assets::AOTAssembly::Game::Link {

// Some of a cell's chips. Without a comparison, and among equals, they stay in the order in which they came.
class CellGroupChips {
 public:
  using Compare = int32_t (*)(ICellChip* lhs, ICellChip* rhs);
  explicit CellGroupChips(Compare compare = nullptr) : HandleCompare(compare) {}

  // The chip goes before the first one that compares greater, or to the end if there is none: with
  // priorities 1, 3, 3, a 2 lands before both 3s and another 3 after them. Sorting happens only
  // here, so a later change of priority doesn't move a chip.
  void Add(ICellChip* chip) {
    auto later = [&](ICellChip* other) { return HandleCompare(other, chip) > 0; };
    chips_.AddBefore(HandleCompare ? chips_.Find(later) : nullptr, chip);
  }
  // A chip that isn't listed is ignored.
  void Remove(ICellChip* chip) {
    if (auto* node = chips_.Find([&](ICellChip* other) { return other == chip; })) chips_.Remove(node);
  }

  bool HasChips() const { return chips_.First(); }
  ChipList Chips() const;
  ICellChip* First() const { return HasChips() ? FirstNode()->Value : nullptr; }
  LinkedListNode<ICellChip*>* FirstNode() const { return chips_.First(); }
  int Count() const { return chips_.Count(); }

  Compare HandleCompare;

 private:
  LinkedList<ICellChip*> chips_;
};

class ICellFallingParam {
 public:
  virtual ~ICellFallingParam() = default;
  virtual Position StartPos() const = 0;
  virtual float Acceleration() const = 0;
  virtual void Acceleration(float acceleration) = 0;
};

// How far the chips of a cell have come on their way into it.
class ICellFallingProcess {
 public:
  virtual ~ICellFallingProcess() = default;

  virtual bool HasChips() const = 0;
  virtual ChipList Chips() const = 0;
  virtual void Add(ICellChip* chip) = 0;
  virtual void Remove(ICellChip* chip) = 0;
  // Goes on where another fall is.
  virtual void FallingFrom(ICellFallingProcess& falling, bool diagonal) = 0;
  virtual void ResetFallingState() = 0;

  float CompletedPercent = 0;  // 1 at the end
  bool IsCompleted = false;
  std::shared_ptr<ICellFallingParam> Param;
  float Speed = 0, Acceleration = 0;
  int32_t LastSpeed = 0, LastAcceleration = 0;
  // Set in pairs by FallingFrom and cleared in pairs by ResetFallingState.
  ICellFallingProcess *PreFalling = nullptr, *NextFalling = nullptr;
  // FallingOverDist is what the last step went beyond the length.
  int32_t FallingDist = 0, FallingOverDist = 0;
};

class CellFallingChips final : public CellGroupChips, public ICellFallingProcess {
 public:
  CellFallingChips() { ResetFallingState(); }

  bool HasChips() const override { return CellGroupChips::HasChips(); }
  ChipList Chips() const override { return CellGroupChips::Chips(); }
  void Add(ICellChip* chip) override { CellGroupChips::Add(chip); }
  void Remove(ICellChip* chip) override { CellGroupChips::Remove(chip); }
  void FallingFrom(ICellFallingProcess& falling, bool diagonal) override;
  void ResetFallingState() override;
};

}  // namespace Assets::AOTAssembly::Game::Link
