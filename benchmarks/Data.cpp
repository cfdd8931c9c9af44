// Config tables beside SQLite used by hand: 20,000 rows of 20 columns, the same row struct on both sides.
#include <sqlite3.h>

#include "benchmarks/Bench.h"
#include "config/Table.h"
#include "config/TableWriter.h"
#include "data/SQLiteHelper.h"
#include "host/testing/TempFolder.h"

using namespace SlgGame::TableMain;
using ZSqlite::SQLiteHelper;

namespace {

// Must agree with the insert in Database, whose ids run from 0 to 19,999.
constexpr int Rows = 20000;

struct Unit : Table<Unit, int32_t> {
  int32_t a[11] = {};
  float b[3] = {};
  TableText c[5];
  int32_t id = 0;
  static TableCore Core;
};

constexpr Column At(const char* name, ColumnType type, size_t offset) { return {name, type, uint32_t(offset)}; }
// The order is that of the SELECT in Prepare and of the indices in Fill. The offsets of a0 to aa
// are plain numbers from 0 to 40, which holds only while a is the first member and the base adds
// no data before it. The steps of 16 likewise need a TableText of 16 bytes.
constexpr Column columns[] = {At("a0", ColumnType::Int, 0),
                              At("a1", ColumnType::Int, 4),
                              At("a2", ColumnType::Int, 8),
                              At("a3", ColumnType::Int, 12),
                              At("a4", ColumnType::Int, 16),
                              At("a5", ColumnType::Int, 20),
                              At("a6", ColumnType::Int, 24),
                              At("a7", ColumnType::Int, 28),
                              At("a8", ColumnType::Int, 32),
                              At("a9", ColumnType::Int, 36),
                              At("aa", ColumnType::Int, 40),
                              At("b0", ColumnType::Float, offsetof(Unit, b)),
                              At("b1", ColumnType::Float, offsetof(Unit, b) + 4),
                              At("b2", ColumnType::Float, offsetof(Unit, b) + 8),
                              At("c0", ColumnType::Text, offsetof(Unit, c)),
                              At("c1", ColumnType::Text, offsetof(Unit, c) + 16),
                              At("c2", ColumnType::Text, offsetof(Unit, c) + 32),
                              At("c3", ColumnType::Text, offsetof(Unit, c) + 48),
                              At("c4", ColumnType::Text, offsetof(Unit, c) + 64),
                              At("id", ColumnType::Int, offsetof(Unit, id))};
// The function builds a default row in memory handed to it and doesn't use its second argument.
TableCore Unit::Core({"Unit", columns, 19, sizeof(Unit), [](void* memory, const void*) { new (memory) Unit; }});

// The table in a file, open for the game and, set up alike, for the plain loops.
struct Database {
  Database() {
    std::string path = folder / "config.db";
    SQLiteHelper::Initialize(path, nullptr, nullptr, false);
    auto& game = *SQLiteHelper::sqlConnection;
    game.ExecuteNonQuery(TableUtil::TableWriter::CreateStatement(Unit::Core));
    // The recursive query counts i from 0 to 19,999, and id equals i. Row 123 gets a1 = 246, a2 =
    // 4, a3 = 23, unit_name_123 and icon_23.png. Among the texts are an empty one and a NULL, so
    // both sides meet these cases too.
    game.ExecuteNonQuery(
        "WITH RECURSIVE n(i) AS (SELECT 0 UNION ALL SELECT i+1 FROM n WHERE i<19999) INSERT INTO Unit SELECT i,i*2,i%7,i%100,"
        "1,2,3,0,0,i*31,12,i*0.5,1.5,0,'unit_name_'||i,'icon_'||(i%50)||'.png','','Eff_birth_01.prefab',NULL,i FROM n");
    SQLiteHelper::Initialize(path, nullptr, nullptr, false);  // anew, so that the file is only read from here on
    sqlite3_open_v2(path.c_str(), &plain, SQLITE_OPEN_READWRITE | SQLITE_OPEN_NOMUTEX, nullptr);
    // Keeps the file lock between statements instead of taking and releasing it for each read.
    sqlite3_exec(plain, "PRAGMA locking_mode=EXCLUSIVE", nullptr, nullptr, nullptr);
    // Drops rows that an earlier benchmark may have left in the table, as Unit's state outlives a
    // Database.
    Unit::Clear();
  }
  ~Database() {
    // SQLite refuses to close a connection that still has open statements, so callers finalize
    // theirs first. The folder is a member and goes after this body, when both connections have
    // been closed.
    sqlite3_close(plain);
    SQLiteHelper::Instance()->CloseSql();
    Unit::Clear();
  }
  // The caller owns the statement. The columns come out as a at 0 to 10, b at 11 to 13, c at 14 to
  // 18 and id at 19, which Fill relies on.
  sqlite3_stmt* Prepare(const char* end) {
    std::string sql = "SELECT a0,a1,a2,a3,a4,a5,a6,a7,a8,a9,aa,b0,b1,b2,c0,c1,c2,c3,c4,id FROM Unit " + std::string(end);
    sqlite3_stmt* statement = nullptr;
    sqlite3_prepare_v2(plain, sql.c_str(), -1, &statement, nullptr);
    return statement;
  }

  host::TempFolder folder;
  sqlite3* plain = nullptr;
};

void Fill(Unit& unit, sqlite3_stmt* row) {
  for (int i = 0; i < 11; ++i) unit.a[i] = sqlite3_column_int(row, i);
  for (int i = 0; i < 3; ++i) unit.b[i] = float(sqlite3_column_double(row, 11 + i));
  for (int i = 0; i < 5; ++i) {
    // Null for a NULL column, which becomes a text of length 0. Otherwise the pointer is good only
    // until the next step or reset of the row's statement.
    auto* text = reinterpret_cast<const char*>(sqlite3_column_text(row, 14 + i));
    unit.c[i] = TableText::Keep({text, text ? size_t(sqlite3_column_bytes(row, 14 + i)) : 0});
  }
  unit.id = sqlite3_column_int(row, 19);
}

}  // namespace

RATIO("config row, first read by id / prepared statement", 1.15) {
  Database database;
  sqlite3_stmt* statement = database.Prepare("WHERE id=?");
  // Both begin anew after the last row. A changed row isn't given out again after a Clear, so both fill new memory.
  std::deque<Unit> units;
  int ours = 0, theirs = 0;
  bench.Ours([&] {
    // After id 19,999 the table is cleared and the ids start again at 0, so each Get is a first
    // read.
    if (ours == Rows) {
      Unit::Clear();
      ours = 0;
    }
    bench::Keep(++Unit::Get(ours++)->a[0]);
  });
  bench.Theirs([&] {
    // Only the id wraps; units goes on growing, so that each row is written to new memory.
    if (theirs == Rows) theirs = 0;
    sqlite3_bind_int(statement, 1, theirs++);
    if (sqlite3_step(statement) == SQLITE_ROW) Fill(units.emplace_back(), statement);
    // Without the reset, the next bind on the stepped statement would fail.
    sqlite3_reset(statement);
  });
  sqlite3_finalize(statement);
}

RATIO("config row, read again / std::unordered_map", 2) {
  Database database;
  std::unordered_map<int32_t, Unit*> map;
  // Walking the whole table loads every row before the timing starts, so Get finds them in memory.
  for (Unit* unit : Unit::array()) map[unit->id] = unit;
  int ours = 0, theirs = 0;
  // 7,919 shares no factor with 20,000, so the steps visit every id once before any repeats, in
  // scattered order: 7919, 15838, 3757. Both sides follow the same path.
  bench.Ours([&] { bench::Keep(Unit::Get(ours = (ours + 7919) % Rows)->id); });
  bench.Theirs([&] { bench::Keep(map.find(theirs = (theirs + 7919) % Rows)->second->id); });
}

// Both sides fill new memory each time, as above.
RATIO("config table, all 20,000 rows / plain loop into the same structs", 1.1) {
  Database database;
  std::deque<std::vector<Unit>> kept;
  bench.Ours([&] {
    Unit::Clear();
    for (Unit* unit : Unit::array()) ++unit->a[0];
  });
  bench.Theirs([&] {
    // Every run's rows are kept until the end, so that no run gets back the memory of an earlier
    // one.
    auto& units = kept.emplace_back();
    // With room for all rows at once, the vector never moves them while it fills.
    units.reserve(Rows);
    sqlite3_stmt* statement = database.Prepare("");
    while (sqlite3_step(statement) == SQLITE_ROW) Fill(units.emplace_back(), statement);
    sqlite3_finalize(statement);
  });
}
