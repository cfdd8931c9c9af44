/*
 * Builds a drop table for each birth pattern of the level and draws chips from them by a key made
 * of kind and id. Setup must come before the draws, as a key without a table yields false and chip
 * 0.
 */
#include "puzzle/refill/BirthSetting.h"

namespace Assets::AOTAssembly::Game::Link {

void BirthSetting::Setup(List<PBBirthPattern*> dropTables) {
  for (PBBirthPattern* pattern : dropTables) {
    std::shared_ptr<DropTable> table = DropTableFactory::CreateDropTable(Owner, pattern);
    table->Setup();
    _birthPatternGroupTables[GenBirthPatternKeyID(pattern->PatternId(), pattern->PatternType())] = table;
    if (pattern->PatternType() == CtBirthPoint) commonDropTable = table;
  }
}

void BirthSetting::Dispose() {
  Owner = nullptr;
  _birthPatternGroupTables.clear();
  commonDropTable = nullptr;
}

bool BirthSetting::GetChipIdFromDropTable(uint32_t id, EChipType type, uint32_t& chipId, std::span<const uint32_t> excludeChipIds) {
  chipId = 0;
  auto found = _birthPatternGroupTables.find(GenBirthPatternKeyID(id, type));
  return found != _birthPatternGroupTables.end() && found->second->NextChipId(chipId, excludeChipIds);
}

uint32_t BirthSetting::DrawInitRandom(const PBCellLayer& layer) {
  uint32_t pattern = layer.BirthPatternId(), chipId;
  // Marker value 3 draws from the init-random table with id 2, and 0 from the birth point table
  // with id 0. The call sets chipId to 0 first, so a missing table gives 0.
  GetChipIdFromDropTable(pattern ? pattern - 1 : 0, pattern ? CtInitRandom : CtBirthPoint, chipId);
  return chipId;
}

PBBirthPattern* BirthPatternGroup::GetBirthPattern(uint32_t patternId) const {
  for (PBBirthPattern* pattern : Data()->BirthPatternList())
    if (pattern->PatternId() == patternId) return pattern;
  return nullptr;
}

}  // namespace Assets::AOTAssembly::Game::Link
