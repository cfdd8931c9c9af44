#pragma once

namespace VlkGame {

// A restart within the process brings other content, and no module lives on to use the old. What is kept outside the modules,
// such as a cache of assets or rows, says beside itself how it begins anew:
//
//   const AtRestart renew([] { cache.clear(); });
class AtRestart {
 public:
  explicit AtRestart(void (*renew)());
  static void RenewAll();  // in no certain order
};

}  // namespace VlkGame
