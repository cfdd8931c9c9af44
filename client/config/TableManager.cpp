/*
 * Holds the player's test groups for lookup by test type, and clears all tables in one go.
 */
#include "config/TableManager.h"

#include "config/TableCore.h"

namespace SlgGame::TableMain::TableUtil {

namespace {
TableManager::Groups groups;
}

const TableManager::Groups& TableManager::TestGroups() { return groups; }
void TableManager::SetTestGroups(Groups testGroups) { groups = std::move(testGroups); }

bool TableManager::CheckTestGroup(const std::string& testType, const std::string& testGroup) {
  // A test type without an entry answers false, even for an empty group name.
  auto own = groups.find(testType);
  return own != groups.end() && own->second == testGroup;
}

void TableManager::Clear() {
  for (TableCore* table : TableCore::All()) table->Clear();
}

}  // namespace SlgGame::TableMain::TableUtil
