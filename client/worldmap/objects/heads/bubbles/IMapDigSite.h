#pragma once
#include <cstdint>

namespace SlgGame {

// An object at which a treasure is dug up.
class IMapDigSite {
 public:
  virtual int64_t ProBar() const = 0;  // seconds until that is done; 0 while nobody digs

 protected:
  ~IMapDigSite() = default;
};

}  // namespace SlgGame
