/*
 * Resolves an id to its row in one of two tables. Recv picks the table by the id, and VerifyDef
 * drops both old rows first, so at most one is ever set. The queries read def alone: a currency
 * shows on tab 0 only and is never usable.
 */
#include "worldmap/objects/model/ItemInfoMain.h"

#include "config/IntToStrUtil.h"
#include "config/TableResource_IconEx.h"
#include "config/tables/TableItem_Main.h"
#include "engine/core/D.h"

namespace SlgGame {

bool ItemInfoMain::Recv(std::string_view newId, int64_t newCount) {
  id = newId;
  count = newCount;
  isCurrency = IntToStrUtil::IsCurrencyByID(id);
  VerifyDef();
  return isCurrency ? currencyDef != nullptr : def != nullptr;
}

void ItemInfoMain::VerifyDef() {
  def = nullptr;
  currencyDef = nullptr;
  if (isCurrency) {
    currencyDef = TableResource_IconEx::Get(id);
    if (!currencyDef) VlkGame::D::Error("[Bag] currency defination not found in table. id:{0}", id);
  } else {
    def = TableMain::TableItem_Main::Get(id, true);
    if (!def) VlkGame::D::Error("[Bag] good item not found in table. id:{0}", id);
  }
}

bool ItemInfoMain::IsTab(int32_t idx) const { return idx == 0 || (def && idx == def->Page); }

bool ItemInfoMain::IsUsable() const { return def && def->Use == 1; }

}  // namespace SlgGame
