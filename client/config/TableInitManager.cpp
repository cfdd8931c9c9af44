#include "config/TableInitManager.h"

namespace SlgGame::TableMain::TableUtil {

namespace {
std::unordered_map<std::string, TableInitManager::Initializer> initializers;
}

std::vector<int> TableInitManager::Initializer::SetMain(std::span<const std::string> fields) const {
  std::vector<int> indices;
  for (const std::string& field : fields) {
    auto index = Indices.find(field);
    indices.push_back(index == Indices.end() ? -1 : index->second);
  }
  return indices;
}

void TableInitManager::InitHotfix(const std::string& name, std::span<const std::string> fields, std::string columnName, int idIndex,
                                  int count) {
  Initializer& layout = initializers[name] = {{}, std::move(columnName), idIndex, count};
  for (int i = 0; const std::string& field : fields) layout.Indices[field] = i++;
}

const TableInitManager::Initializer* TableInitManager::InitMain(const std::string& name) {
  auto layout = initializers.find(name);
  return layout == initializers.end() ? nullptr : &layout->second;
}

void TableInitManager::Clear() { initializers.clear(); }

}  // namespace SlgGame::TableMain::TableUtil
