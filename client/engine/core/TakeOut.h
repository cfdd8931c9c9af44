#pragma once
#include <vector>

namespace VlkGame {

// Like std::erase_if, but those that go are destroyed last: what one holds may remove others as it goes.
template <class Item, class Goes>
void TakeOut(std::vector<Item>& items, Goes goes) {
  std::vector<Item> taken;
  std::erase_if(items, [&](Item& item) {
    if (!goes(item)) return false;
    taken.push_back(std::move(item));
    return true;
  });
}

}  // namespace VlkGame
