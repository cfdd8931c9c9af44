// config FROM TO: makes the config database TO out of a folder of readable rows (see client/config/TableWriter.h). It
// has every table that the game reads, also those without rows.
#include <algorithm>
#include <cstdio>
#include <filesystem>

#include "config/TableWriter.h"
#include "host/base/Files.h"

using namespace SlgGame::TableMain;
using TableUtil::TableWriter;
namespace fs = std::filesystem;

int main(int count, char** arguments) {
  if (count < 3) {
    std::puts("config FROM TO");
    return 2;
  }
  fs::path file;
  try {
    // Aside first: a broken row leaves the last good database in place.
    std::string aside = std::string(arguments[2]) + ".new";
    fs::create_directories(fs::absolute(aside).parent_path());
    fs::remove(aside);
    ZSqlite::SqliteDatabase database(aside, false);
    database.Open();
    database.ExecuteNonQuery("BEGIN");
    for (const TableCore* table : TableCore::All()) database.ExecuteNonQuery(TableWriter::CreateStatement(*table));
    std::vector<fs::path> files(fs::directory_iterator(arguments[1]), {});
    std::ranges::sort(files);
    for (const fs::path& one : files) {
      if (one.extension() != ".json") continue;
      file = one;
      TableWriter::Write(database, host::ReadFile(file), false);
    }
    database.ExecuteNonQuery("COMMIT");
    database.Close();
    fs::rename(aside, arguments[2]);
  } catch (const std::exception& e) {
    std::fprintf(stderr, "config: %s: %s\n", file.c_str(), e.what());
    return 1;
  }
}
