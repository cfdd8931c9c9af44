/*
 * Finds a game object by the position of its name in a parallel list; the first of equal names
 * wins, and an empty or unknown key gives null.
 */
#include "render/effects/TimelineBindInfo.h"

#include <algorithm>

#include "host/base/Log.h"

REGISTER(TimelineBindInfo);

host::GameObject* TimelineBindInfo::GetBindingGameObject(std::string_view key) const {
  // Checked first, so that an index from one list is valid in the other.
  if (BindGameobjectNames.size() != BindGameobjects.size()) {
    host::Console::Write(host::LogType::Error, "TimelineBindInfo " + Name() + ": the lists of names and objects differ in length");
    return nullptr;
  }
  auto found = std::ranges::find(BindGameobjectNames, key);
  return key.empty() || found == BindGameobjectNames.end() ? nullptr
                                                           : BindGameobjects[size_t(found - BindGameobjectNames.begin())].get();
}
