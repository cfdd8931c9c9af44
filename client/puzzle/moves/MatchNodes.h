#pragma once
// The steps of chains, of single chips and of the shuffle.
#include "puzzle/moves/BaseExecuteMatchNode.h"
#include "puzzle/moves/MatchResult.h"

namespace Assets::AOTAssembly::Game::Link {

class MatchExecuter;

// Clears one chip, and holds its cell for a moment.
class ChipNode : public BaseExecuteMatchNode {
 public:
  ChipNode(Cell* cell, ChipPtr chip) : cell(cell), chip(std::move(chip)) {}
  void OnAdd() override;
  void OnExecute() override;
  void OnTick() override;
  void OnFinish() override;
  void OnExecuteImmediately() override;

 private:
  Cell* cell;
  ChipPtr chip;
  int32_t delayFrame = 0;
};

struct ColorChipNode : ChipNode {
  using ChipNode::ChipNode;
};
struct BrokenChipNode : ChipNode {
  using ChipNode::ChipNode;
};
struct FreeKickX3Node : ChipNode {
  using ChipNode::ChipNode;
};
struct FreeKickX5Node : ChipNode {
  using ChipNode::ChipNode;
};
struct FreeKickX9Node : ChipNode {
  using ChipNode::ChipNode;
};

// Claims all within two steps, and clears it when its fuse has burnt down.
class BombNode : public BaseExecuteMatchNode {
 public:
  BombNode(Cell* cell, ChipPtr chip);
  void OnAdd() override;
  void OnExecute() override;
  void OnFinish() override;
  bool ReachesBomb() const override { return true; }

 private:
  void After(int32_t frames, void (BombNode::*step)());
  void Explode();
  void Smoke();
  void End() { Finish(true); }

  MatchExecuter* executer_;
  Cell* cell;
  ChipPtr chip;
  CellList _cells;
};

// A chain that leaves nothing behind.
class CommonMatchNode : public BaseExecuteMatchNode {
 public:
  explicit CommonMatchNode(std::shared_ptr<MatchResult> matchResult) : matchResult(std::move(matchResult)) {}
  void OnAdd() override { matchResult->GetCells(); }
  void OnExecute() override;
  void OnExecuteImmediately() override;
  bool ReachesBomb() const override;

 private:
  std::shared_ptr<MatchResult> matchResult;
};

// A chain that leaves a bonus chip: first its neighbours go, then itself.
class CombineMatchNode : public BaseExecuteMatchNode {
 public:
  CombineMatchNode(std::shared_ptr<MatchResult> matchResult, bool isSwapMatch)
      : matchResult(std::move(matchResult)), _isSwapMatch(isSwapMatch) {}
  void OnAdd() override;
  void OnExecute() override { _step = 0; }
  void OnTick() override;
  void OnFinish() override;
  void OnExecuteImmediately() override;
  bool ReachesBomb() const override;

 private:
  void NextStage();

  std::shared_ptr<MatchResult> matchResult;
  CellList _neighborCells;
  bool _isSwapMatch;
  int32_t _frame = 0, _step = 0;
};

class ShuffleNode : public BaseExecuteMatchNode {
 public:
  explicit ShuffleNode(Level* level) : level(level) {}
  void OnExecute() override;
  void OnTick() override;
  void OnExecuteImmediately() override;

 private:
  Level* level;
  int32_t durationFrame = 0;
};

}  // namespace Assets::AOTAssembly::Game::Link
