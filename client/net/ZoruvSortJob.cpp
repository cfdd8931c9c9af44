/*
 * Sorts map objects by their squared distance to a centre, which it first writes into each head
 * that has none yet. A distance already there is kept, whatever centre is passed.
 */
#include "net/ZoruvSortJob.h"

#include <algorithm>
#include <cmath>

#include "messages/game/basics.h"
#include "messages/game/map_objects.h"

namespace VlkGame {
namespace {

constexpr float Nowhere = 2147483648.0f;

float Distance(const SlgGame::Message::MapObject* object) {
  const auto* head = object->ObjHeader();
  return head ? head->ViewCenterDis() : Nowhere;
}

}  // namespace

void ZoruvSortJob::Execute(const SlgGame::Message::List<SlgGame::Message::MapObject*>& objects, int32_t centerX, int32_t centerY) {
  for (const auto* object : objects) {
    auto* head = object->ObjHeader();
    if (!head || head->HasViewCenterDis()) continue;
    float distance = Nowhere;
    if (const auto* pos = head->Pos()) {
      float x = float(pos->X() / 100) - float(centerX), y = float(pos->Y() / 100) - float(centerY);
      distance = x * x + y * y;
    }
    head->ViewCenterDis(distance);
  }
  std::sort(objects.begin(), objects.end(), [](const auto* a, const auto* b) {
    float first = Distance(a), second = Distance(b);
    // NaN goes behind the numbers; a plain `<` would make it equal to each of them, and std::sort
    // needs a consistent order.
    return first < second || (std::isnan(second) && !std::isnan(first));
  });
}

}  // namespace VlkGame
