#pragma once
// The chips that one birth pattern of the level file hands out.
#include <map>
#include <span>
#include <vector>

#include "host/base/Numbers.h"
#include "puzzle/basics/PBDataHandler.h"

namespace Assets::AOTAssembly::Game::Link {

struct DropTableWeight {
  uint32_t Weight = 0, ChipId = 0, Grade = 0;
  float EnhanceFactor = 1;
  uint32_t EnhanceWeight() const { return host::Truncate<uint32_t>(EnhanceFactor * float(Weight)); }
};

class DropTable : public PBDataHandler<PBBirthPattern> {
 public:
  static constexpr uint32_t DEFAULT_WEIGHT = 100;

  // It stays out for the rest of the level.
  virtual void disuseChip(uint32_t chipId);
  virtual bool NextChipId(uint32_t& chipId, std::span<const uint32_t> excludeChipIds = {}) = 0;
  virtual void Setup();
  virtual void Enhance(const std::map<uint32_t, float>& factors) = 0;
  void Reset();

  Level* Owner;

 protected:
  DropTable(Level* owner, PBBirthPattern* data) : PBDataHandler(data), Owner(owner) {}
  // 0 leaves it out.
  virtual uint32_t WeightOf(const PBChipInfo& chip) const { return DEFAULT_WEIGHT; }

  std::vector<DropTableWeight> _weights;
  uint32_t _maxValue = 0;
  size_t _currentLoop = 0;
  std::vector<uint32_t> disusedChips;
};

// In turn, whatever is excluded.
class LoopDropTable : public DropTable {
 public:
  LoopDropTable(Level* owner, PBBirthPattern* data) : DropTable(owner, data) {}
  bool NextChipId(uint32_t& chipId, std::span<const uint32_t> excludeChipIds = {}) override;
  void Enhance(const std::map<uint32_t, float>&) override {}
};

// One draw; for an excluded chip the next one in the table is taken.
class WeightDropTable : public DropTable {
 public:
  WeightDropTable(Level* owner, PBBirthPattern* data) : DropTable(owner, data) {}
  bool NextChipId(uint32_t& chipId, std::span<const uint32_t> excludeChipIds = {}) override;
  void Enhance(const std::map<uint32_t, float>& factors) override;

 protected:
  uint32_t WeightOf(const PBChipInfo& chip) const override { return chip.Weight(); }
};

struct DropTableFactory {
  // Empty until its Setup.
  static std::unique_ptr<DropTable> CreateDropTable(Level* level, PBBirthPattern* data);
};

}  // namespace Assets::AOTAssembly::Game::Link
