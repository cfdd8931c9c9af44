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
    int Count = -1;

    // Where each field stands; -1 for those that the database lacks.
    std::vector<int> SetMain(std::span<const std::string> fields) const;
    void SetHotfix(std::span<const std::string> fields);
  };

  static void InitHotfix(const std::string& name, std::span<const std::string> fields, std::string columnName, int idIndex,
                         int count);
  // For a table that nobody registered: no indices, no columns, -1 and 0.
  static void InitMain(const std::string& name, std::span<const std::string> fields, std::vector<int>& indices,
                       std::string& columnName, int& idIndex, int& count);
  static void Clear();
};

}  // namespace SlgGame::TableMain::TableUtil
