#pragma once
// The steps of card skills. Each takes its numbers from a row of Link_SkillEffect.
#include "puzzle/moves/BaseExecuteMatchNode.h"

namespace Assets::AOTAssembly::Game::Link {

// In the client an effect lasts the row's totalFrame and then calls its end callback. One that finds nothing to do, and
// each in another mode, finishes at once and calls nobody.
class EffectNode : public BaseExecuteMatchNode {
 public:
  void SetParam(const SkillParam& param) override;
  void OnExecute() override;
  void OnTick() override;
  void OnFinish() override { SpawnNow(); }
  void OnExecuteImmediately() override;

 protected:
  explicit EffectNode(ChessBoard* chessBoard) : chessBoard(chessBoard) {}
  // False where it has left the board alone.
  virtual bool Apply(const TableLink_SkillEffect& row) = 0;
  // The new chip for a cell that Replace has cleared.
  virtual ChipPtr Spawn(Cell& cell, const TableLink_SkillEffect& row) { return nullptr; }

  CellDestroyParam NewDestroyParam() const;
  // Takes the first chip of each.
  void ClearChips(const CellList& cells) const;
  // The same; new chips come after the row's destroyFrame, at the effect's end at the latest.
  // A cell whose chip neither falls nor blocks counts as empty, and keeps it unless `alsoEmpty`.
  void Replace(CellList cells, bool alsoEmpty = false);
  // Logs what is wrong with the row, and gives false.
  bool Fault(std::string_view what) const;

  ChessBoard* chessBoard;
  int32_t id = 0;
  Func<void> skillEnd;

 private:
  void SpawnNow();

  const TableLink_SkillEffect* row_ = nullptr;
  int32_t delayFrame = 0;
  CellList cleared_;
};

class AttackBrokenChipNode : public EffectNode {
 public:
  AttackBrokenChipNode() : EffectNode(nullptr) {}
  void SetParam(const SkillParam& param) override;

 private:
  bool Apply(const TableLink_SkillEffect& row) override;
  std::vector<std::pair<Cell*, int32_t>> dic;
};

class ClearColorChipNode : public EffectNode {
 public:
  explicit ClearColorChipNode(ChessBoard* chessBoard) : EffectNode(chessBoard) {}
  void SetParam(const SkillParam& param) override;

 private:
  bool Apply(const TableLink_SkillEffect& row) override;
  EColor color = ColorNone;
  int32_t num = 0;
};

// A cross that reaches param1, around selectPos or a random chip.
class CrossRayNode : public EffectNode {
 public:
  explicit CrossRayNode(ChessBoard* chessBoard) : EffectNode(chessBoard) {}

 private:
  bool Apply(const TableLink_SkillEffect& row) override;
};

// param2 random chips become the chip param1, of grade param3.
class ReplaceChipToBrokenNode : public EffectNode {
 public:
  explicit ReplaceChipToBrokenNode(ChessBoard* chessBoard) : EffectNode(chessBoard) {}

 private:
  bool Apply(const TableLink_SkillEffect& row) override;
  ChipPtr Spawn(Cell& cell, const TableLink_SkillEffect& row) override;
};

// All chips of the colour of chip param1 take that of chip param2; 0 is a random one.
class ReplaceChipColorNode : public EffectNode {
 public:
  explicit ReplaceChipColorNode(ChessBoard* chessBoard) : EffectNode(chessBoard) {}

 private:
  bool Apply(const TableLink_SkillEffect& row) override;
  ChipPtr Spawn(Cell& cell, const TableLink_SkillEffect& row) override;
  TableLink_Chip* target_ = nullptr;
};

// A number of colour chips within minAndMax become the bonus bollType.
class CreateRandomBonusChipNode : public EffectNode {
 public:
  explicit CreateRandomBonusChipNode(ChessBoard* chessBoard) : EffectNode(chessBoard) {}

 private:
  bool Apply(const TableLink_SkillEffect& row) override;
  ChipPtr Spawn(Cell& cell, const TableLink_SkillEffect& row) override;
};

}  // namespace Assets::AOTAssembly::Game::Link
