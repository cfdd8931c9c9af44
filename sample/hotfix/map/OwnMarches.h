#pragma once
// The player's marches: he gives orders, the server grants them, and he hears when one sets out or turns home.
#include <set>

#include "host/base/Action.h"
#include "messages/game/marches.h"

namespace SlgGame {
class MapCommonMarch;
class ObjectDataBase;
}  // namespace SlgGame

namespace SlgGame::Hotfix {

class OwnMarches : public host::Tracked {
 public:
  static OwnMarches& Inst();
  static Message::HMarchType PurposeAt(const ObjectDataBase* target);  // HM_NULL where none can go

  void Send(int64_t target, Message::HMarchType purpose);
  void Hurry(int64_t march);
  void Recall(int64_t march);

  void Wire(bool on);

 private:
  void Added(MapCommonMarch* march);
  void Changed(MapCommonMarch* march);

  int64_t askedFor_ = 0;   // the target of one that the server may still refuse
  std::set<int64_t> out_;  // that he has sent, until they turn home
};

}  // namespace SlgGame::Hotfix
