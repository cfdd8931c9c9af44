#pragma once
#include <unordered_map>
#include <vector>

#include "host/base/Type.h"

namespace Velkin::Common {

// An ordered list of component classes: the recipe of a container, and the way to find a component by class. There is
// one a list in the process, so containers of one kind share what was looked up. Main thread only.
class Archetype {
 public:
  // A class that the list names twice throws std::invalid_argument.
  static const Archetype* Create(const std::vector<const Type*>& types);
  const Archetype* Append(const std::vector<const Type*>& types) const;

  const std::vector<const Type*>& Types() const { return types_; }
  // The place of this very class, else of the first that derives from it or implements it; -1 for none.
  int Index(const Type& type) const;

 private:
  explicit Archetype(const std::vector<const Type*>& types);
  std::vector<const Type*> types_;
  mutable std::unordered_map<const Type*, int> indexes_;  // with what was asked before, also in vain
};

}  // namespace Velkin::Common
