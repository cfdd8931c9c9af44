#pragma once
#include <string>
#include <unordered_map>

namespace SlgGame::TableMain::TableUtil {

struct TableManager {
  using Groups = std::unordered_map<std::string, std::string>;

  // The group that this player has in each kind of test. Tables take it up at their next UpdateTestGroup.
  static const Groups& TestGroups();
  static void SetTestGroups(Groups testGroups);
  static bool CheckTestGroup(const std::string& testType, const std::string& testGroup);

  static void Init() {}  // tables are ready from the start
  // Empties the caches of every table, so that the next read goes to the database.
  static void Clear();
};

}  // namespace SlgGame::TableMain::TableUtil
