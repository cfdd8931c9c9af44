/*
 * Keeps one shared Archetype for each ordered list of classes, so that equal lists give the same
 * pointer and share one lookup cache. Create searches the lists made before and adds a new one
 * only on a miss; Append joins two lists and goes the same way.
 */
#include "engine/core/Archetype.h"

#include <algorithm>
#include <memory>
#include <stdexcept>

namespace Velkin::Common {

Archetype::Archetype(const std::vector<const Type*>& types) : types_(types) {
  for (const Type* type : types_)
    if (!indexes_.emplace(type, int(indexes_.size())).second)
      throw std::invalid_argument("An archetype names " + type->Name() + " twice.");
}

const Archetype* Archetype::Create(const std::vector<const Type*>& types) {
  // Never freed, so the pointers handed out stay valid until the process ends.
  static auto* all = new std::vector<std::unique_ptr<const Archetype>>;
  auto found = std::ranges::find(*all, types, &Archetype::types_);
  if (found != all->end()) return found->get();
  return all->emplace_back(new Archetype(types)).get();
}

const Archetype* Archetype::Append(const std::vector<const Type*>& types) const {
  std::vector<const Type*> joined = types_;
  joined.insert(joined.end(), types.begin(), types.end());
  return Create(joined);
}

// A miss is stored as -1, so the walk over the bases happens once for a class.
int Archetype::Index(const Type& type) const {
  auto known = indexes_.find(&type);
  if (known != indexes_.end()) return known->second;
  auto found = std::ranges::find_if(types_, [&](const Type* own) { return own->Is(type); });
  return indexes_[&type] = found == types_.end() ? -1 : int(found - types_.begin());
}

}  // namespace Velkin::Common
