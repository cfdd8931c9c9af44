#pragma once
// The colours of the refill: a pool of chips in the level's proportions, shuffled and handed out, again and again.
// Before it come the chips that the level file holds ready for a column, and colours that have become rare.
#include <tsl/ordered_map.h>

#include <deque>
#include <map>
#include <span>
#include <vector>

#include "puzzle/basics/Vocabulary.h"

namespace Assets::AOTAssembly::Game::Link {

class BirthQueue {
 public:
  using Shares = tsl::ordered_map<uint32_t, float>;

  // Shuffles the first pool.
  BirthQueue(Level* owner, PBChessboardSetting* chessboardDropSetting);
  // How many chips the pool of that setting would hold.
  static int64_t PoolSize(const PBChessboardSetting& setting);
  void Dispose() { Owner = nullptr; }

  // Reads up to the first cell that holds neither a colour nor an init-random marker.
  void InitCustomChipQueue(List<PBCell*> birthList);
  // The position is the level file's; none for the first fill. False where nothing is left to give.
  bool NextChipId(const PBCellPos* birthPos, std::span<const uint32_t> excludeChips, uint32_t& chipId, uint32_t& grade);
  void FillChipQueue(bool inter = false);
  // The next place in the pool after si2, round and round, that holds another chip; -1 for none.
  int32_t getNextDiff(uint32_t chip, int32_t si2, int32_t count) const;

  const Shares& ChipsDesignPercent() const { return chipsDesignPercent; }
  const std::map<int32_t, std::deque<PBCell*>>& BirthCacheDicQueue() const { return dicBirthCacheQueue; }
  // Whether the same chips lie ahead.
  bool operator==(const BirthQueue& other) const;

  Level* Owner;
  std::vector<EColor> ValidColorList;

 private:
  bool NextPreset(const PBCellPos& birthPos, uint32_t& chipId);
  bool NextChipId_imp(std::span<const uint32_t> excludeChips, uint32_t& chipId);
  void ModifyColorQueue();
  int32_t ScanChessboardColor(std::map<EColor, int32_t>& colorCount) const;

  Held<PBChessboardSetting> chessboardDropSetting;
  std::vector<uint32_t> chipPool;
  std::deque<uint32_t> chipQueue, colorQueue;
  int32_t _acquireChipCount = 0, last_acquire_count = 0, _colorAddInterval;
  Shares chipsDesignPercent;
  std::map<int32_t, std::deque<PBCell*>> dicBirthCacheQueue;
  bool toldEmpty_ = false;
};

}  // namespace Assets::AOTAssembly::Game::Link
