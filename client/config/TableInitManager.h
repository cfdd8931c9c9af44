#pragma once
#include <span>
#include <string>
#include <unordered_map>
#include <vector>

namespace SlgGame::TableMain::TableUtil {

// Column orders of the database as it shipped, so that newer or older row classes find their columns in it.
struct TableInitManager {
  struct Initializer {
    std::unordered_map<std::string, int> Indices;
    std::string ColName;
    int IDIndex = -1;
    int Count = 0;

    // Where each field stands; -1 for those that the database lacks.
    std::vector<int> SetMain(std::span<const std::string> fields) const;
  };

  static void InitHotfix(const std::string& name, std::span<const std::string> fields, std::string columnName, int idIndex,
                         int count);
  // None for a table that nobody registered.
  static const Initializer* InitMain(const std::string& name);
  static void Clear();
};

}  // namespace SlgGame::TableMain::TableUtil
