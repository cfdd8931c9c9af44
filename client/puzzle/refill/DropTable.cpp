/*
 * Turns a birth pattern into a list of weighted chips and draws from it, either in turn or by
 * chance. Setup fills the list, and _maxValue must equal the sum of the weights that the draw by
 * chance adds up.
 */
#include "puzzle/refill/DropTable.h"

#include "puzzle/basics/LevelRandom.h"
#include "puzzle/level/Level.h"

namespace Assets::AOTAssembly::Game::Link {

void DropTable::Setup() {
  for (PBChipInfo* chip : Data()->ChipsList()) {
    uint32_t weight = WeightOf(*chip);
    if (!weight || std::ranges::count(disusedChips, chip->ChipId())) continue;
    _weights.push_back({weight, chip->ChipId(), chip->Grade()});
    _maxValue += weight;
  }
}

void DropTable::Reset() {
  _weights.clear();
  _maxValue = 0;
  _currentLoop = 0;
}

void DropTable::disuseChip(uint32_t chipId) {
  if (!std::ranges::count(disusedChips, chipId)) disusedChips.push_back(chipId);
  // Setup appends to the list, so the old entries have to go first; the loop starts again at its
  // first chip.
  Reset();
  Setup();
}

bool LoopDropTable::NextChipId(uint32_t& chipId, std::span<const uint32_t>) {
  chipId = 0;
  if (_weights.empty()) return false;
  chipId = _weights[_currentLoop].ChipId;
  _currentLoop = (_currentLoop + 1) % _weights.size();
  return true;
}

bool WeightDropTable::NextChipId(uint32_t& chipId, std::span<const uint32_t> excludeChipIds) {
  uint32_t drawn = Owner->Random()->NextInt(_maxValue), sum = 0;
  chipId = 0;
  size_t found = 0;
  while (found < _weights.size() && drawn >= (sum += _weights[found].EnhanceWeight())) ++found;
  if (found == _weights.size()) return false;
  for (size_t step = 0; step <= _weights.size(); ++step) {
    chipId = _weights[(found + step) % _weights.size()].ChipId;
    if (!std::ranges::count(excludeChipIds, chipId)) return true;
  }
  return false;
}

void WeightDropTable::Enhance(const std::map<uint32_t, float>& factors) {
  _maxValue = 0;
  for (DropTableWeight& entry : _weights) {
    // The factor replaces the earlier one; a chip that isn't in the map keeps its own.
    if (auto factor = factors.find(entry.ChipId); factor != factors.end()) entry.EnhanceFactor = factor->second;
    _maxValue += entry.EnhanceWeight();
  }
}

std::unique_ptr<DropTable> DropTableFactory::CreateDropTable(Level* level, PBBirthPattern* data) {
  if (data->PatternType() == CtBirthPointLoop) return std::make_unique<LoopDropTable>(level, data);
  return std::make_unique<WeightDropTable>(level, data);
}

}  // namespace Assets::AOTAssembly::Game::Link
