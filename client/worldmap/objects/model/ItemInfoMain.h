#pragma once
#include <cstdint>
#include <string>

namespace SlgGame {

namespace TableMain {
struct TableItem_Main;
struct TableResource_Icon;
}  // namespace TableMain

// An item or a currency that the player holds.
struct ItemInfoMain {
  std::string id;
  int64_t count = 0;
  bool isCurrency = false;
  const TableMain::TableItem_Main* def = nullptr;
  const TableMain::TableResource_Icon* currencyDef = nullptr;

  // False, after a line in the log, where it has no row.
  bool Recv(std::string_view id, int64_t count);
  void VerifyDef();
  // Tab 0 holds everything.
  bool IsTab(int32_t idx) const;
  bool IsUsable() const;
};

}  // namespace SlgGame
