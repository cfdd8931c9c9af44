/*
 * Looks up effect names in the shared parameters at every call, so a change of quality shows the
 * next time a name is asked for.
 */
#include "worldmap/objects/constants/ResDef.h"

#include "config/CommonParam.h"
#include "render/quality/QualityMod.h"

namespace SlgGame {
namespace {

const std::string& ByQuality(const std::string& key) {
  // At level 1 BurnEffect is looked up as BurnEffect_low; at any other level the key is used
  // unchanged.
  return CommonParam<std::string>::GetValue(int(QualityMod::Inst().Level()) == 1 ? key + "_low" : key);
}

}  // namespace

const std::string& ResDef::GetBeAttackedEffectString() { return ByQuality("BeAttackedEffect"); }
const std::string& ResDef::GetBurnEffectName() { return ByQuality("BurnEffect"); }
const std::string& ResDef::GetSmokeEffectName() { return ByQuality("BigMapSmokeEffect"); }
const std::string& ResDef::GetProtectEffectName() { return ByQuality("ProtectEffect"); }
const std::string& ResDef::GetCrossProtectEffectName() { return ByQuality("CrossProtectEffect"); }
// This key and the next ignore the quality level.
const std::string& ResDef::GetNuclearEffectName() { return CommonParam<std::string>::GetValue("IBNuclearBombEffect"); }
const std::string& ResDef::GetHackerEffectName() { return CommonParam<std::string>::GetValue("IBHackerEffect"); }

}  // namespace SlgGame
