/*
 * Remembers by table name which column stands where, and translates a row class's field list into
 * those positions. InitHotfix must register a table before InitMain asks for it; both share one
 * map, which Clear empties.
 */
#include "config/TableInitManager.h"

namespace SlgGame::TableMain::TableUtil {

namespace {
std::unordered_map<std::string, TableInitManager::Initializer> initializers;
}

std::vector<int> TableInitManager::Initializer::SetMain(std::span<const std::string> fields) const {
  std::vector<int> indices;
  for (const std::string& field : fields) {
    // With "id" and "name" registered as 0 and 1, asking for "name" and "level" gives 1 and -1.
    auto index = Indices.find(field);
    indices.push_back(index == Indices.end() ? -1 : index->second);
  }
  return indices;
}

void TableInitManager::Initializer::SetHotfix(std::span<const std::string> fields) {
  for (int i = 0; const std::string& field : fields) Indices[field] = i++;
}

void TableInitManager::InitHotfix(const std::string& name, std::span<const std::string> fields, std::string columnName, int idIndex,
                                  int count) {
  // Registering a name again replaces its whole entry, so no index of the earlier list is left.
  Initializer& layout = initializers[name] = {{}, std::move(columnName), idIndex, count};
  layout.SetHotfix(fields);
}

void TableInitManager::InitMain(const std::string& name, std::span<const std::string> fields, std::vector<int>& indices,
                                std::string& columnName, int& idIndex, int& count) {
  // Reset first, so that a caller who reuses its variables finds nothing of another table in them.
  indices.clear();
  columnName.clear();
  idIndex = -1;
  count = 0;
  auto found = initializers.find(name);
  if (found == initializers.end()) return;
  const Initializer& layout = found->second;
  indices = layout.SetMain(fields);
  columnName = layout.ColName;
  idIndex = layout.IDIndex;
  count = layout.Count;
}

void TableInitManager::Clear() { initializers.clear(); }

}  // namespace SlgGame::TableMain::TableUtil
