#include "engine/core/facade/Common.h"

#include "engine/core/facade/Audio.h"

namespace VlkGame::Facade {

Action<> Common::External::NextFrameExecute;
std::unordered_set<std::string> Common::External::downloadOkCacheDict;
Func<Velkin::Criware::PlayAudioRequest, int> Audio::Externals::FunGetAudioConfig;

void Common::External::NextFrameOnce(const Func<void>& action) {
  NextFrameExecute -= action;
  NextFrameExecute += action;
}

}  // namespace VlkGame::Facade
