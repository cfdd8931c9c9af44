/*
 * Keeps an ordered list of component classes and finds the index of a class in it, caching each
 * answer, misses included, which is why an append has to drop the answers it makes stale.
 */
#include "worldmap/view/components/Archetype.h"

#include "host/base/Format.h"

namespace Velkin::BigSceneFx {

void ComponentTypeList::AppendTypes(const Types& types) {
  for (const Type* type : types) {
    if (!type->Is(component_)) throw std::invalid_argument(Format("{0} doesnot implement {1}", type->Name(), component_.Name()));
    if (std::ranges::count(compList, type)) throw std::invalid_argument(Format("Duplicate component of {0}", type->Name()));
    // What was asked for in vain may be there now.
    std::erase_if(indexMapping, [&](auto& answer) { return answer.second < 0 || answer.first == type; });
    // The exact class wins over an earlier one that derives from it: with C, a kind of B, at 1 and
    // B appended at 2, B now answers 2.
    indexMapping.emplace_back(type, Count());
    compList.push_back(type);
  }
}

int ComponentTypeList::GetComponentIndex(const Type& type) const {
  for (auto [asked, index] : indexMapping)
    if (asked == &type) return index;
  auto found = std::ranges::find_if(compList, [&](const Type* listed) { return listed->Is(type); });
  return indexMapping.emplace_back(&type, found == compList.end() ? -1 : int(found - compList.begin())).second;
}

}  // namespace Velkin::BigSceneFx
