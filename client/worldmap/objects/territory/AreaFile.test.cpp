/*
 * Tests how the map's areas are read from a file, saved, and looked up by position and by area.
 * ByHand assembles a file byte by byte, so that reading is checked without relying on
 * AreaFile::Write. The fixture resets the shared MapTileManage and fills it with a small grid
 * before each test, with its path in a temporary folder.
 */
#include "worldmap/objects/territory/areas/AreaFile.h"

#include <gmock/gmock.h>

#include "host/base/Files.h"
#include "host/base/LogLines.h"
#include "host/testing/TempFolder.h"

namespace {

using namespace Ostrel;
using namespace std::string_literals;
using testing::HasSubstr;

// Copies the bytes as they lie in memory: on a little-endian machine Int(2) gives 2, 0, 0, 0.
std::string Int(int32_t value) { return {reinterpret_cast<const char*>(&value), 4}; }
// The length takes a single byte, so the text has to stay short.
std::string Text(const std::string& text) { return char(text.size()) + text; }

// Record by record: one row of two runs, in arrays with room to spare; the second run stands inside its array.
std::string ByHand(int32_t runCount = 2) {
  const std::string list = "System.Collections.Generic.List`1[[",
                    items = Text("_items") + Text("_size") + Text("_version") + "\4\0\0"s;
  const std::string rows = Text(list + "Ostrel.TileRowSaveBase, Tool]]"), runs = Text(list + "Ostrel.TileSaveBase, Tool]]");
  // Escapes are octal, so \11 is 9, and the s suffix keeps zero bytes that would otherwise end the
  // literal. The tile sizes are written as the bits of the floats 2 and 0.5. The runs come out as
  // {0, 3, 7} and {3, 2, 9}: three tiles of area 7 from index 0, then two of area 9 from index 3.
  return "\0"s + Int(1) + Int(-1) + Int(1) + Int(0) + "\14" + Int(2) + Text("Tool") +
         // The grid, with tiles of 2 x 0.5.
         "\5" + Int(1) + Text("Ostrel.TileVerticalSaveBase") + Int(5) + Text("listRowBase") + Text("XTileSize") +
         Text("ZTileSize") + Text("XmapLength") + Text("ZmapLength") + "\3\0\0\0\0"s + rows + "\13\13\10\10" + Int(2) + "\11" +
         Int(3) + Int(0x40000000) + Int(0x3F000000) + Int(5) + Int(1) +
         // Its list, that list's array, the row.
         "\4" + Int(3) + rows + Int(3) + items + Text("Ostrel.TileRowSaveBase[]") + Int(2) + "\10\10" + "\11" + Int(4) + Int(1) +
         Int(1) + "\7" + Int(4) + "\0"s + Int(1) + Int(4) + "\4" + Text("Ostrel.TileRowSaveBase") + Int(2) + "\11" + Int(5) +
         "\15\3" +  //
         "\5" + Int(5) + Text("Ostrel.TileRowSaveBase") + Int(1) + Text("listSaveBase") + "\3" + runs + Int(2) + "\11" + Int(6) +
         // The row's list, the first run, the array.
         "\4" + Int(6) + runs + Int(3) + items + Text("Ostrel.TileSaveBase[]") + Int(2) + "\10\10" + "\11" + Int(7) +
         Int(runCount) + Int(2) + "\5" + Int(8) + Text("Ostrel.TileSaveBase") + Int(3) + Text("BeginIndex") + Text("count") +
         Text("AreaID") + "\0\0\0\7\7\7"s + Int(2) + "\0\0\3\0\7\0"s +  //
         "\7" + Int(7) + "\0"s + Int(1) + Int(3) + "\4" + Text("Ostrel.TileSaveBase") + Int(2) + "\11" + Int(8) + "\1" + Int(9) +
         Int(8) + "\3\0\2\0\11\0"s + "\12" + "\13";
}

struct Areas : testing::Test {
  // Rows are stored from the lowest z upwards, so the bottom line of the picture comes first. The
  // run {2, 5, 9} claims more tiles than the row has left; the picture shows the one that counts.
  Areas() {
    MapTileManage::mapAreaPath = folder / "config/";
    areas = {};
    // 7 7 9
    // 7 9 9
    // 4 4 4
    areas.mapTileData = {{{{{0, 3, 4}}}, {{{0, 1, 7}, {1, 2, 9}}}, {{{0, 2, 7}, {2, 5, 9}}}}, 10, 20};
  }
  host::TempFolder folder;
  host::LogLines log;
  MapTileManage& areas = MapTileManage::Instance();
};

TEST_F(Areas, AFileOfAnotherWriterIsRead) {
  EXPECT_EQ(AreaFile::Read(ByHand()), (TileVerticalSaveBase{{{{{0, 3, 7}, {3, 2, 9}}}}, 2, 0.5f, 5, 1}));
}

TEST_F(Areas, WhatWasSavedIsFoundByPlaceAndByArea) {
  // Filling mapTileData does not unfold it, so a lookup at this point finds nothing and logs why.
  EXPECT_EQ(areas.GetAreaIDByWorldPos({0, 0, 0}), -1);
  EXPECT_THAT(log.Take(), HasSubstr("bUnCompressData is false"));
  MapTileManage::SaveToFile();
  // Emptied so that the lookups below can find only what LoadFile brought back.
  areas = {};
  MapTileManage::LoadFile();
  areas.TileMapOffset = {100, 0, 0};
  // Position (119, 59) less the offset is (19, 59), which with tiles of 10 x 20 is column 1, row
  // 2: area 7. Position 130 is column 3, one past the last, and 99 lies before the first.
  for (auto [x, z, id] : {std::tuple(100, 0, 4), {109, 20, 7}, {110, 20, 9}, {119, 59, 7}, {130, 0, -1}, {99, 0, -1}})
    EXPECT_EQ(areas.GetAreaIDByWorldPos({x, 0, z}), id) << x << " " << z;

  host::Vec3 corner;
  // The mask goes by column, then row, counted from the corner: column 1 has area 9 in row 1 but
  // not in row 2, column 2 has it in both. The corner is tile (1, 1) times 10 x 20, without the
  // offset.
  EXPECT_EQ(areas.GetTileListByAreaIDArray(std::vector{9, 9}, corner), (MapTileManage::Mask{{1, 0}, {1, 1}}));
  EXPECT_EQ(corner, host::Vec3(10, 0, 20));
  EXPECT_EQ(areas.GetTileListByAreaIDArray(std::vector{1, 7}, corner), (MapTileManage::Mask{{0, 1, 1}, {0, 0, 1}}));
  EXPECT_THAT(log.Take(), HasSubstr("aredID = 1"));

  // The run of area 4 now covers only column 0, which leaves column 1 of that row without an area.
  areas.mapTileData.listRowBase[0].listSaveBase[0].count = 1;
  areas.UnCompressData();
  EXPECT_EQ(areas.MapTileAllData[1][0], -1);
  EXPECT_THAT(log.Take(), HasSubstr("get -1"));
}

TEST_F(Areas, ABadFileKeepsWhatWasThere) {
  MapTileManage::SaveToFile();
  const TileVerticalSaveBase before = areas.mapTileData;
  // Each replacement below is as long as what it replaces, so the length bytes around it still
  // fit. Text that is not found makes replace throw, so no case can pass on an unchanged file.
  auto with = [](const std::string& old, const std::string& other) {
    return ByHand().replace(ByHand().find(old), old.size(), other);
  };
  const std::pair<std::string, const char*> cases[] = {
      {ByHand(3), "fewer items"},
      {with("Ostrel.TileSaveBase[]", "System.DiagnosticsX[]"), "foreign class"},
      {with("\11" + Int(6), "\11" + Int(66)), "leads nowhere"},
      {with("\11" + Int(6), "\11" + Int(5)), "wrong class"},
      {with(Int(0x40000000), Int(0)), "no size"},
      {with("\15\3", "\15\4"), "length is wrong"},
      {AreaFile::Write({std::vector<TileRowSaveBase>(MapTileManage::kMostRows + 1)}), "too large"},
  };
  for (const auto& [bytes, fault] : cases) {
    host::WriteFile(MapTileManage::mapAreaPath + "mapArea.bytes", bytes);
    MapTileManage::LoadFile();
    EXPECT_THAT(log.Take(), HasSubstr(fault));
    EXPECT_EQ(areas.mapTileData, before);
  }
  const std::string whole = ByHand();
  // Cuts the file at every length from empty to one byte short; each must throw.
  for (size_t size = 0; size < whole.size(); ++size) EXPECT_THROW(AreaFile::Read(whole.substr(0, size)), std::runtime_error);
}

}  // namespace
