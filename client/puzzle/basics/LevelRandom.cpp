/*
 * Seeds a level's random draws; for 0 the generator takes the clock's milliseconds, so such a
 * level can't be repeated from Seed().
 */
#include "puzzle/basics/LevelRandom.h"

#include "host/base/Date.h"
#include "puzzle/basics/LinkGlobalConfig.h"

namespace Assets::AOTAssembly::Game::Link {

MtRandom::MtRandom(uint32_t seed) { setSeed(seed ? seed : uint32_t(host::Date::Now().millisecond)); }

LevelRandom::LevelRandom(uint32_t seed) : m_random(seed), m_seed(seed) {
  D::Log("--------------------current level seed = {0}", seed);
}

}  // namespace Assets::AOTAssembly::Game::Link
