#pragma once
#include <tsl/ordered_map.h>

#include <string>

#include "config/tables/TableLink_Chip.h"
#include "puzzle/basics/SingletonBase.h"
#include "puzzle/basics/Vocabulary.h"

namespace Assets::AOTAssembly::Game::Link {

// The kinds of chips, read from the config once. Where several rows fit, the first of the table is given.
class LevelConf : public SingletonBase<LevelConf> {
 public:
  static constexpr uint32_t BLUE = 1, RED = 5;

  static LevelConf& GetInstance();
  static void Forget();  // an update may bring other chips: whoever asks next reads them anew

  // Throws std::out_of_range where the blue or the red chip is missing.
  LevelConf();

  TableLink_Chip* GetChipData(uint32_t chipId) const;
  TableLink_Chip* GetChipData(EBonusType bonusType) const;
  TableLink_Chip* GetChipData(EColor color) const;
  TableLink_Chip* GetChipByType(EChipType chipType) const;

  // The six colour chips have fixed ids; others have no colour here.
  EColor GetChipColor(uint32_t chipId) const;
  uint32_t GetChipIDFromColor(EColor color) const;
  // "blue" for ColorBlue.
  std::string GetSkinColor(EColor color) const;

  // As first loaded.
  std::string origin_blue_icon, origin_red_icon, origin_blue_skin, origin_red_skin;
  std::string origin_blue_DestroyChipDefaultEffect, origin_red_DestroyChipDefaultEffect;
  std::string origin_blue_DestroyChipEffect, origin_red_DestroyChipEffect;
  bool _switchBlueAndRed = false;

 private:
  TableLink_Chip* FirstWith(int32_t TableLink_Chip::* column, int32_t value) const;

  tsl::ordered_map<uint32_t, TableLink_Chip*> m_chipDefs;
};

class LevelController : public SingletonBase<LevelController> {
 public:
  static LevelController& Inst();
  static bool HasInit;

  static TableLink_Chip* GetChipData(uint32_t chipId) { return LevelConf::GetInstance().GetChipData(chipId); }
  static TableLink_Chip* GetChipData(EBonusType bonusType) { return LevelConf::GetInstance().GetChipData(bonusType); }
  static TableLink_Chip* GetChipData(EColor color) { return LevelConf::GetInstance().GetChipData(color); }
  static TableLink_Chip* GetChipByType(EChipType chipType) { return LevelConf::GetInstance().GetChipByType(chipType); }
  static void Reset() {}
};

}  // namespace Assets::AOTAssembly::Game::Link
