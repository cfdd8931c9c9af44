#pragma once
// For tests that need config rows: an empty database in memory, and what the tables complain about.
//
//   struct MarchTest : ConfigTest {};
//   TEST_F(MarchTest, ...) { Rows(R"({"Map_Mark": [{"id": 1, "MarkType": 2}]})"); ... }
#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "config/TableManager.h"
#include "config/TableWriter.h"
#include "data/SQLiteHelper.h"

struct ConfigTest : testing::Test {
  ConfigTest() {
    SlgGame::TableMain::TableUtil::TableManager::Clear();
    ZSqlite::SQLiteHelper::Initialize(":memory:", nullptr, [this](const std::string& text) { errors.push_back(text); }, false);
  }
  ~ConfigTest() override {
    ZSqlite::SQLiteHelper::OnError = nullptr;
    ZSqlite::SQLiteHelper::Instance()->CloseSql();
    SlgGame::TableMain::TableUtil::TableManager::Clear();
  }

  static ZSqlite::SqliteDatabase& Database() { return *ZSqlite::SQLiteHelper::sqlConnection; }
  static void Rows(std::string_view json) { SlgGame::TableMain::TableUtil::TableWriter::Write(Database(), json); }

  std::vector<std::string> errors;
};
