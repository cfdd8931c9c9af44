#include "sample/hotfix/map/OwnMarches.h"

#include "battle/frames/HBattleMod.h"
#include "facade/Battle.h"
#include "facade/March.h"
#include "facade/Wiring.h"
#include "messages/game/march_commands.h"
#include "sample/hotfix/map/Names.h"
#include "sample/hotfix/map/News.h"
#include "sample/hotfix/map/Pick.h"
#include "worldmap/objects/kinds/march/MapCommonMarch.h"

using namespace SlgGame::Message;

namespace SlgGame::Hotfix {
namespace {

bool Ask(const Facade::Message::Object& order) {
  const bool sent = Facade::Message::TrySendMsg(order);
  if (!sent) News::Tip(Lang::Get("world_broken"));
  return sent;
}

}  // namespace

OwnMarches& OwnMarches::Inst() {
  static OwnMarches inst;
  return inst;
}

HMarchType OwnMarches::PurposeAt(const ObjectDataBase* target) {
  if (!target || target->IsMy() || target->IsMyAlliance()) return HM_NULL;
  if (target->ObjType() == eMapObjType::ResMine) return HM_MINE;
  return target->ObjType() == eMapObjType::Monster || target->ObjType() == eMapObjType::Castle ? HM_BATTLE : HM_NULL;
}

void OwnMarches::Send(int64_t target, HMarchType purpose) {
  auto order = CSNormalHMarchCreate::New();
  order->TargetObjId(target);
  order->Type(purpose);
  if (Ask(order)) askedFor_ = target;
}

void OwnMarches::Hurry(int64_t march) {
  auto order = CSHMarchAddSpeed::New();
  order->ObjId(march);
  Ask(order);
}

void OwnMarches::Recall(int64_t march) {
  auto order = CSHMarchRecallBack::New();
  order->ObjId(march);
  Ask(order);
}

void OwnMarches::Wire(bool on) {
  const Wiring wire{on};
  wire(Facade::March::OnCommonAddMarch, {this, &OwnMarches::Added});
  wire(Facade::March::OnCommonMarchChange, {this, &OwnMarches::Changed});
}

void OwnMarches::Added(MapCommonMarch* march) {
  if (!askedFor_ || march->TargetId() != askedFor_) return;
  out_.insert(march->id);
  News::Say("news_sets_out", Names::InNews(FindOnMap(std::exchange(askedFor_, 0))));
}

void OwnMarches::Changed(MapCommonMarch* march) {
  if (march->HMarchState() != HS_BACKING) return;
  if (out_.erase(march->id)) News::Say("news_returns");
  // Its soldiers come out two frames from now, and would stand there twice until the client clears the field. A replay has none.
  if (const ArmyGroup* field = HBattleMod::Inst().FromMarchIdTryGetbattleInfo(march->id); field && field->Parameter)
    march->Steps.NextFrame(
        [march, id = field->BattleId] { march->Steps.NextFrame([id] { Facade::HBattle::RemoveBattleArmys(id); }); });
}

}  // namespace SlgGame::Hotfix
