#pragma once
#include <span>

#include "puzzle/board/Cell.h"
#include "puzzle/board/SkillParam.h"

namespace Assets::AOTAssembly::Game::Link {

class BaseExecuteMatchNode;
using MatchNode = std::shared_ptr<BaseExecuteMatchNode>;

// A step of a move. The client ticks it: the first tick executes it, later ones let it wait and tick its children. Other
// modes run it at once. It leaves its parent when it and all its children have finished.
class BaseExecuteMatchNode : public std::enable_shared_from_this<BaseExecuteMatchNode> {
 public:
  virtual ~BaseExecuteMatchNode() = default;

  virtual void OnAdd() {}
  virtual void OnRemove() {}
  virtual void OnExecute() {}
  virtual void OnFinish() {}
  virtual void SetDesParam(std::shared_ptr<ICellDestroyParam> param) { desParam = std::move(param); }
  virtual void SetParam(const SkillParam& param) {}
  virtual void OnExecuteImmediately() { OnExecuteImmediatelyChild(); }
  virtual void OnExecuteImmediatelyChild();
  virtual void OnTick() {}
  // Whether it would set off a bomb. What bombs leave depends on time, so such a step can only be ticked.
  virtual bool ReachesBomb() const;

  void AddChlid(MatchNode node);
  void Execute();
  void Tick();

  const std::vector<MatchNode>& Nodes() const { return _nodes; }
  bool Finish() const { return _finish; }
  // True also calls OnFinish.
  void Finish(bool finish);
  bool IsRoot() const { return _isRoot; }
  void IsRoot(bool isRoot) { _isRoot = isRoot; }
  bool NoParent() const { return !parent; }
  bool ChildrenFinish() const { return _nodes.empty(); }

  static void SetFlag(Cell::FlagSource source, eCellFlag flag, std::span<Cell* const> cells);
  static void RemoveFlag(Cell::FlagSource source, eCellFlag flag, std::span<Cell* const> cells);
  static void SetFlag(Cell::FlagSource source, eCellFlag flag, Cell* cell) { SetFlag(source, flag, {&cell, 1}); }
  static void RemoveFlag(Cell::FlagSource source, eCellFlag flag, Cell* cell) { RemoveFlag(source, flag, {&cell, 1}); }

 protected:
  std::shared_ptr<ICellDestroyParam> desParam;

 private:
  void RemoveLeavers();

  std::vector<MatchNode> _nodes;
  BaseExecuteMatchNode* parent = nullptr;
  bool _finish = false, _executed = false, _isRoot = false;
  bool leaving_ = false;  // it was through when its turn in this pass ended
};

}  // namespace Assets::AOTAssembly::Game::Link
