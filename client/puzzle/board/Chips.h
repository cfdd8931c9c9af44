#pragma once
// The kinds of chips.
#include "host/base/Ref.h"
#include "puzzle/board/ChipBase.h"

namespace Assets::AOTAssembly::Game::Link {

// Takes one point of damage a hit, and a recycle chip in its cell along.
class ChipColor : public ChipBase {
 public:
  ChipColor(TableLink_Chip* data, int32_t grade) : ChipBase(data, grade) {}
  int32_t OnDamage(ICellDestroyParam& param, Link::Cell* fromCell, int32_t damageNum) override;
};

class ChipBonus : public ChipBase {
 public:
  ChipBonus(TableLink_Chip* data, int32_t grade, EColor color) : ChipBase(data, grade), _color(color) {
    _useGenerateDamageProtect = true;
  }
  EColor Color() const override { return _color; }
  void Color(EColor color) override { _color = color; }
  void Trigger() {}

  int32_t MatchGenerateFrame = 0;

 private:
  EColor _color;
};

class ChipBlock : public ChipBase {
 public:
  ChipBlock(TableLink_Chip* data, int32_t grade) : ChipBase(data, grade) {}
};

// A stone. Its grade counts the damage taken; at maxGrade it breaks.
class ChipBroken : public ChipBase {
 public:
  // `grade` is how much it can still take; 0 for a whole one.
  ChipBroken(TableLink_Chip* data, int32_t grade);
  int32_t OnDamage(ICellDestroyParam& param, Link::Cell* fromCell, int32_t damageNum) override;

  int32_t maxGrade;
};

class ChipWall : public ChipBase {
 public:
  ChipWall(TableLink_Chip* data, int32_t grade) : ChipBase(data, grade) {}
};

// One of several chips in neighbouring cells that form a ring, by their index.
class ChipPathBase : public ChipBase, public host::Tracked {
 public:
  ChipPathBase(TableLink_Chip* data, int32_t grade, const PBGroupInfo& groupInfo)
      : ChipBase(data, grade), GroupId(groupInfo.Group()), Index(groupInfo.Index()) {}
  // Links the ring, which only its head does, and only once.
  virtual bool SetupChipPath(Level* level);

  int32_t GroupId, Index;
  // They don't keep each other: the board does. One that it has dropped reads as none.
  std::vector<Ref<ChipPathBase>> Path;
  Ref<ChipPathBase> Prev, Next, Head;

 private:
  ChipPathBase* FindNext(const ChessBoard& board) const;
};

struct ChipFactory {
  // None only without a row.
  static ChipPtr New(TableLink_Chip* data, int32_t grade, PBGroupInfo* groupInfo = nullptr, bool hasCap = false,
                     EColor color = ColorNone);
};

}  // namespace Assets::AOTAssembly::Game::Link
