/*
 * Gathers functions in a list that is built on first use, since registrations may run during
 * static initialization.
 */
#include "engine/core/AtRestart.h"

#include <vector>

namespace VlkGame {

static std::vector<void (*)()>& All() {
  static std::vector<void (*)()> all;
  return all;
}

AtRestart::AtRestart(void (*renew)()) { All().push_back(renew); }

void AtRestart::RenewAll() {
  for (auto* renew : All()) renew();
}

}  // namespace VlkGame
