#pragma once
#include "puzzle/refill/DropTable.h"

namespace Assets::AOTAssembly::Game::Link {

// The drop tables of a level, by kind and id.
class BirthSetting {
 public:
  explicit BirthSetting(Level* owner) : Owner(owner) {}
  // A later pattern replaces an earlier one with its key.
  void Setup(List<PBBirthPattern*> dropTables);
  void Dispose();

  static int32_t GenBirthPatternKeyID(uint32_t id, EChipType type) { return int32_t(id + uint32_t(type) * 1000); }
  bool GetChipIdFromDropTable(uint32_t id, EChipType type, uint32_t& chipId, std::span<const uint32_t> excludeChipIds = {});
  // The chip for an init-random marker: its patterns count from 1, and 0 is the common table. 0 without a table.
  uint32_t DrawInitRandom(const PBCellLayer& layer);

  Level* Owner;
  std::shared_ptr<DropTable> commonDropTable;

 private:
  std::map<int32_t, std::shared_ptr<DropTable>> _birthPatternGroupTables;
};

class BirthPatternGroup : public PBDataHandler<PBBirthPatternGroup> {
 public:
  explicit BirthPatternGroup(PBBirthPatternGroup* data) : PBDataHandler(data) {}
  PBBirthPattern* GetBirthPattern(uint32_t patternId) const;
};

}  // namespace Assets::AOTAssembly::Game::Link
