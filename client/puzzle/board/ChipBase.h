/*
 * Answers a cell's questions about a chip from its config row: id, type and color come straight
 * from that row, the yes-or-no abilities from the property row linked to it, or from a default
 * here if none is linked. What changes in play is kept beside this: the owning cell, the covered
 * cells, the grade and the frames of protection. Subclasses in Chips.h change a kind's behaviour
 * by overriding OnDamage or the color methods, or by setting the protected protection switches in
 * their constructor.
 */
#pragma once
#include "config/tables/TableLink_Chip.h"
#include "config/tables/TableLink_ChipProperty.h"
#include "puzzle/board/ICellChip.h"
#include "puzzle/level/LevelListener.h"

namespace Assets::AOTAssembly::Game::Link {

// A chip that is what its row of the config says. Under protection it can't be hit again for a while after a hit, nor,
// for some kinds, right after it has appeared.
class ChipBase : public ICellChip, public PBDataHandler<TableLink_Chip>, public ILevelListener {
  using Properties = SlgGame::TableMain::TableLink_ChipProperty;

 public:
  // The row must not be null, since the getters read through Data() without a test;
  // ChipFactory::New turns a null row away before it gets here. The kinds in Chips.h all leave the
  // size at 1 by 1.
  ChipBase(TableLink_Chip* data, int32_t grade, int32_t width = 1, int32_t height = 1)
      : PBDataHandler(data), _width(width), _height(height), grade_(grade) {}

  // The call has to be qualified: a plain Data() would find this method again and never end.
  TableLink_Chip* Data() const final { return PBDataHandler::Data(); }
  uint32_t ChipId() const final { return Data()->ChipId(); }
  EChipType ChipType() const final { return Data()->ChipType(); }
  int32_t Width() const final { return _width; }
  int32_t Height() const final { return _height; }
  // The row's number, cast to the enum. ChipBonus overrides both this and the setter, so its color
  // can differ from the row's.
  EColor Color() const override { return EColor(Data()->color); }
  // Throws, but for bonus chips.
  virtual void Color(EColor color);

  Link::Cell* Cell() const final { return _cell; }
  // The pointer is set before the hook runs, so an override of OnAddToCell already sees the new
  // Cell(). The hook runs for whatever is passed, null included.
  void Cell(Link::Cell* cell) final { OnAddToCell(_cell = cell); }
  Link::Cell* LastCell() const final { return lastCell_; }
  void LastCell(Link::Cell* cell) final;
  const std::vector<Link::Cell*>& AdditionalCells() const final { return additionalCells_; }
  void AdditionalCells(std::vector<Link::Cell*> cells) final { additionalCells_ = std::move(cells); }

  // The second argument counts only when no property row is linked; a linked row wins even where
  // its column is false. ICellChip keeps the answers as bits from the chip's first cell on, so an
  // override whose answer changed later would go unnoticed there.
  bool CouldInteractive() const override { return Property(&Properties::Interactive, true); }
  bool CouldBlockSwap() const override { return Property(&Properties::BlockSwap, false); }
  bool NeedAutoFilling() const override { return Property(&Properties::AutoFilling, false); }
  bool CouldBlockMove() const override { return Property(&Properties::BlockMove, false); }
  bool CouldFalling() const override { return Property(&Properties::Falling, true); }
  bool CouldMatch() const override { return Property(&Properties::Colored, true); }
  bool CouldBlockMatch() const override { return Property(&Properties::BlockMatch, true); }
  // Match, wind, explosion and hammer each have a column of their own. Without a property row only
  // the last two do damage.
  bool CouldDestroyByMatch() const override { return Property(&Properties::MatchDamage, false); }
  bool CouldDestroyByBonusSpread() const override { return Property(&Properties::WindDamage, false); }
  bool CouldDestroyByBonus() const override { return Property(&Properties::ExplosionDamage, true); }
  bool CouldDestroyByHammer() const override { return Property(&Properties::HummerDamage, true); }
  bool CouldReshulffle() const override { return Property(&Properties::Reshulffle, true); }
  bool MultiGrade() const override { return Property(&Properties::Multigrades, false); }
  bool CouldBlockDamageUnder() const override { return Property(&Properties::BlockDamageU, false); }
  bool CouldBlockDamageThrough() const override { return Property(&Properties::BlockDamageT, false); }
  bool CouldBlockRainbowSelect() const override { return Property(&Properties::BlockRainbowSelect, false); }

  int32_t Grade() const final { return grade_; }
  void Grade(int32_t grade) { grade_ = grade; }
  bool Destroyed() const final { return destroyed_; }
  void Destroyed(bool destroyed) { destroyed_ = destroyed; }
  bool UseGlobalDamageProtect() const final { return _useGlobalDamageProtect; }
  bool UseGenerateDamageProtect() const final { return _useGenerateDamageProtect; }

  // Being uncovered counts the same as appearing. ProtectAsFresh is private, so a subclass that
  // overrides either hook must call the one here to keep the protection.
  void OnSpawn() override { ProtectAsFresh(); }
  void OnExposure() override { ProtectAsFresh(); }
  bool DamageProtectedFor(Link::Cell* cell) const override;
  int32_t Destroy(ICellDestroyParam& param, Link::Cell* fromCell) override;
  // ChipColor does its own part and then calls this with a damage of 1; ChipBroken replaces it
  // altogether.
  int32_t OnDamage(ICellDestroyParam& param, Link::Cell* fromCell, int32_t damageNum) override;
  virtual void OnDestroy(ICellDestroyParam& param) {}
  int32_t DestroyNeighbourCellsMatch(Link::Cell* fromCell) override;
  int32_t DestroyNeighbourCellsSpread(Link::Cell* fromCell) override;

  void Setup() override {}
  void Start() override {}
  void Pause() override {}
  void Resume() override {}
  void Stop() override {}
  void Tick() override {}
  void OnCellStateChange(eCellState state) override {}
  void OnAddToCell(Link::Cell* cell) override {}
  void OnRemoveFromCell(Link::Cell* cell) override {}

 protected:
  bool _useGenerateDamageProtect = false, _useGlobalDamageProtect = true;

 private:
  // The frames before which one of the cells that it covers is safe.
  struct Protection {
    // Both start at 0, so a new entry protects from nothing until a later frame is written to it.
    int32_t generateEndFrame = 0, damageEndFrame = 0;
  };

  bool Property(bool Properties::* column, bool otherwise) const {
    return Data()->Properties ? Data()->Properties->*column : otherwise;
  }
  int PlaceOf(const Link::Cell* cell) const;  // -1 for cells that it doesn't cover
  std::vector<Protection>& Protections();
  void ProtectAsFresh();
  int32_t Cascade(const ICellDestroyParam& param, Link::Cell* fromCell);
  // `suffers` is the ability asked of a neighbour. The getters are virtual, so a call through the
  // pointer still reaches the override of the neighbour's own kind.
  int32_t DestroyNeighbours(Link::Cell* fromCell, bool (ICellChip::*suffers)() const);

  bool destroyed_ = false;
  int32_t _width, _height, grade_;
  Link::Cell* _cell = nullptr;
  Ref<Link::Cell> lastCell_;
  std::vector<Link::Cell*> additionalCells_;
  std::vector<Protection> protections_;  // most chips never need them
};

}  // namespace Assets::AOTAssembly::Game::Link
