/*
 * Turns taps into a selection with a menu of orders, and a drag from the player's castle into a
 * march. Tap calls Select, which moves the listeners from the old object to the new one and has
 * the menu filled by Offer; a tap on bare ground gets only the entries of OfferMarks. Choose runs
 * an entry, which often ends by clearing the selection. Aiming goes its own way: BeginAiming, then
 * Aim for the finger's moves, and EndAiming, which Aim calls itself when the finger lets go.
 */
#include "sample/hotfix/map/MapOrders.h"

#include "battle/frames/ArmyGroup.h"
#include "host/base/Numbers.h"
#include "localization/Lang.h"
#include "sample/hotfix/battle/BattleWatch.h"
#include "sample/hotfix/map/Errands.h"
#include "sample/hotfix/map/MapMod.h"
#include "sample/hotfix/map/MapPlay.h"
#include "sample/hotfix/map/Names.h"
#include "sample/hotfix/map/News.h"
#include "sample/hotfix/map/OwnMarches.h"
#include "sample/hotfix/map/Pick.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/kinds/castle/MapCastle.h"
#include "worldmap/objects/kinds/march/MapCommonMarch.h"
#include "worldmap/objects/kinds/monster/MapMonster.h"
#include "worldmap/objects/marks/MapAssistData.h"
#include "worldmap/objects/marks/MapAssistMod.h"
#include "worldmap/objects/model/DataRefreshedBitFlag.h"
#include "worldmap/objects/model/ObjEvents.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"
#include "worldmap/objects/player/PlayerMarchData.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/scene/Scene.h"
#include "worldmap/scene/layers/Layer.h"
#include "worldmap/scene/navmesh/RecastDetour.h"

using namespace SlgGame::Message;
using host::Vec2;
using host::Vec3;
using Velkin::BigSceneFx::View::VF;

namespace SlgGame::Hotfix {
namespace {

// Rows for ReqUpdateMapMark: the first for the player's own bookmarks, the second for marks told
// to the alliance.
constexpr int32_t kBookmarkRow = 1, kAllianceMarkRow = 11;

// Marks lie where the news says.
Vec3 Whole(const Vec3& place) { return {float(host::RoundToInt(place.x)), place.y, float(host::RoundToInt(place.z))}; }

// Looks at whole coordinates, as OfferMarks stores them there: a tap at (10.4, 20.6) finds the
// mark at (10, 21). The id means something only if the result isn't null.
const MapMarkInfo* BookmarkAt(const Vec3& place, int64_t& id) {
  return MapAssistData::Inst().GetMarkInfo(Whole(place), eMapMarkType::BookMark, id);
}

// An object's name goes first, then a bookmark on that spot, and only then the kind of ground.
std::string NameOf(ObjectDataBase* object, const Vec3& ground) {
  if (object) return Names::InNews(object);
  int64_t id;
  if (const MapMarkInfo* mark = BookmarkAt(ground, id)) return Lang::Get("name_mark", mark->Content);
  // By the land's navigation, whose shores are rough.
  constexpr float kHere = 0.1f, kRough = 2;
  constexpr uint16_t kWater = 1 << 7 | 1 << 9;  // the sea; lakes and rivers
  // The navigation is asked with the water flags alone, so a place that isn't blocked for them is
  // water.
  auto isWater = [&](float around) { return !MapMod::Engine().Active->MovecityDetour()->IsInBlock(ground, around, kWater); };
  // The wide radius must be tried first. A place that passes it is water, one that passes only the
  // narrow one is shore, and one that passes neither is land. The other way round, a place that
  // passes both would be called shore.
  return Lang::Get(isWater(kRough) ? "name_water" : isWater(kHere) ? "name_shore" : "name_land");
}

std::string Describe(const Vec3& place, const std::string& what) {
  return Lang::Get("news_at", host::RoundToInt(place.x), host::RoundToInt(place.z), what);
}

}  // namespace

MapOrders& MapOrders::Inst() {
  static MapOrders inst;
  return inst;
}

// The state is set before the event goes out, so who reads it on being notified finds the new one.
// Without a dynamic layer only the state changes.
void MapOrders::EnterState(eOpState state) {
  OpStateMain::CurrentState = state;
  OpStateChangedEvent changed;
  if (const auto& things = MapModMain::Inst().LayerDynamic) things->NotifyAllContent(changed, ~0u, true);
}

void MapOrders::Tap(ObjectDataBase* object, const Vec3& ground) {
  // Must come before the new text is made: Select takes back the news in about_, which is still
  // that of the last tap. It also empties the menu, to which OfferMarks below only adds.
  Select(object);
  about_ = Describe(object ? object->Position() : ground, NameOf(object, ground));
  News::Tell(about_);
  if (object) object->EventHandler().Notify_Clicked();
  else OfferMarks(ground);
}

void MapOrders::Select(ObjectDataBase* object) {
  // The same object again changes nothing. Null always goes on, even with nothing selected,
  // because a tap on bare ground leaves a menu and a place that must be cleared.
  if (object && object == selected_) return;
  menu_.clear();
  selection_ = nullptr;
  place_.reset();
  News::TakeBack(about_);
  // The member is emptied before the old object is notified, so code reached from there finds no
  // selection.
  if (ObjectDataBase* old = std::exchange(selected_, nullptr)) {
    old->UnRegNodeRemovedEvent({this, &MapOrders::Gone});
    old->UnRegDataRefreshEvent({this, &MapOrders::Changed});
    old->IsSelecting = false;
    old->EventHandler().Notify_Select(false, false);
  }
  if (!(selected_ = object)) return;
  // Both listeners are taken off above with the same pairs. A new one needs its counterpart there,
  // or an object would go on calling after it was deselected.
  object->RegNodeRemovedEvent({this, &MapOrders::Gone});
  object->RegDataRefreshEvent({this, &MapOrders::Changed});
  object->IsSelecting = true;
  object->EventHandler().Notify_Select(true, true);
  OfferAnew();
}

void MapOrders::OfferAnew() {
  if (!selected_) return;
  selection_ = std::make_unique<Selection>(*selected_);
  Offer(selected_);
}

// A friend may be a foe now, and a march at its goal.
void MapOrders::Changed(IObjEventData& event) {
  const auto* refresh = dynamic_cast<DataRefreshedEvent*>(&event);
  if (!refresh) return;
  // A changed relation renews the Selection and the menu, which covers a changed state too. A
  // state alone matters only for marches, whose orders depend on it, and renews just the menu. The
  // listener is on only while something is selected, so selected_ is set here.
  if (refresh->DataDirtyMask & DataRefreshedBitFlag::RelationChanged) OfferAnew();
  else if (refresh->DataDirtyMask & DataRefreshedBitFlag::StateChanged && selected_->ObjType() == eMapObjType::March)
    Offer(selected_);
}

// Rebuilds the menu without touching the selection. The object must not be null.
void MapOrders::Offer(ObjectDataBase* object) {
  menu_.clear();
  // Orders keep the id and not the pointer, as the object may be gone when one is chosen.
  const int64_t id = object->id;
  if (object->ObjType() == eMapObjType::March) {
    if (!object->IsMy()) return;
    // The cast to a reference throws if it fails, so whatever has the type March must be a
    // MapSingle.
    const HMarchState state = dynamic_cast<const MapSingle&>(*object).HMarchState();
    // A moving march gets both orders, one on its way back only speed, and one at work only
    // recall.
    if (state == HS_MOVING || state == HS_BACKING) menu_.push_back({"order_speed", [id] { OwnMarches::Inst().Hurry(id); }});
    if (state == HS_MOVING || state == HS_WORKING)
      menu_.push_back({"order_recall", [this, id] {
                         OwnMarches::Inst().Recall(id);
                         Select(nullptr);
                       }});
    return;
  }
  // Whole division takes the army's id to that of its battle, which is what Watch expects.
  if (object->ObjType() == eMapObjType::BattleArmy)
    return menu_.push_back({"order_watch", [id] { BattleWatch::Inst().Watch(id / ArmyGroup::kArmiesPerBattle); }});
  if (object == MapCastle::MyCastle) {
    News::Tip(Lang::Get("news_aim"));
    menu_.push_back({"order_errands", [this] {
                       SendErrands();
                       Select(nullptr);
                       News::Say("news_errands");
                     }});
  }
  // A purpose of zero means that the player's marches have nothing to do there.
  if (const HMarchType purpose = OwnMarches::PurposeAt(object))
    menu_.push_back({purpose == HM_MINE ? "order_gather" : "order_attack", [this, id, purpose] {
                       OwnMarches::Inst().Send(id, purpose);
                       Select(nullptr);
                     }});
  // Who gathers can't be seen.
  const MapCommonMarch* march = object->ObjType() == eMapObjType::ResMine ? PlayerMarchData::Inst().GetArmyByTargetId(id) : nullptr;
  // The recall needs the id of the march, not that of the mine, so it is captured under another
  // name.
  if (march && march->HMarchState() == HS_WORKING)
    menu_.push_back({"order_recall", [this, at = march->id] {
                       OwnMarches::Inst().Recall(at);
                       Select(nullptr);
                     }});
  OfferMarks(object->Position());
}

// Adds to the menu without clearing it. The exact place is kept for MenuPlace, while marks use the
// rounded one.
void MapOrders::OfferMarks(const Vec3& ground) {
  auto& marks = MapAssistMod::Inst();
  place_ = ground;
  const Vec3 place = Whole(ground);
  // The order is captured by value, because it runs long after this method has returned.
  auto offer = [&](const char* text, Func<void> order) {
    menu_.push_back({text, [this, order] {
                       order();
                       Select(nullptr);
                     }});
  };
  int64_t id;
  // A bookmark that exists can be changed or deleted even at the limit; only a new one needs room.
  if (const MapMarkInfo* mark = BookmarkAt(place, id)) {
    offer("order_stress", [&marks, place, id, text = mark->Content + "!"] {
      // True and the id change the mark that is there, while new marks pass false and 0. The text
      // was made with the menu: "look" becomes "look!", and "look!!" if stressed again later.
      marks.ReqUpdateMapMark(kBookmarkRow, text, place, true, id, false);
      News::Tell(Describe(place, Lang::Get("name_mark", text)));
    });
    offer("order_delete", [&marks, id] { marks.ReqDeleteMapMark(id, false); });
  } else if (MapAssistData::Inst().GetBookMarkCount() < marks.BookMarkLimit()) {
    offer("order_bookmark",
          [&marks, place] { marks.ReqUpdateMapMark(kBookmarkRow, Lang::Get("mark_look"), place, false, 0, false); });
  }
  if (PlayerBaseDataMain::Inst().AllianceId > 0)
    offer("order_tell",
          [&marks, place] { marks.ReqUpdateMapMark(kAllianceMarkRow, Lang::Get("mark_arms"), place, false, 0, true); });
}

void MapOrders::FollowSelected() {
  // It lies there for a while, and would still be offered as a target.
  const auto* monster = dynamic_cast<const MapMonster*>(selected_.get());
  if (monster && monster->InFakeBattleDead) Select(nullptr);
  // Asked again because the line above may have deselected. Select makes the Selection whenever it
  // sets an object, so the pointer is there.
  if (selected_) selection_->Follow();
}

// Follows a selected object as it moves, or else stays at the tapped ground. Empty when there is
// neither.
std::optional<Vec3> MapOrders::MenuPlace() const { return selected_ ? selected_->Position() : place_; }

void MapOrders::Choose(size_t index) {
  // An index past the end is ignored, since the menu may have shrunk since it was shown.
  if (index < menu_.size()) Func<void>(menu_[index].order)();  // an order may change the menu
}

bool MapOrders::BeginAiming(Vec2 point) {
  // Marches set out through it, and would take the finger.
  if (!selected_ || selected_ != MapCastle::MyCastle || Pick(point, false) != selected_) return false;
  EnterState(eOpState::MoveArmy);
  return true;
}

void MapOrders::Aim(Vec2 point, bool letGo) {
  constexpr int32_t kRed = 1, kGreen = 3;
  const auto from = int32_t(PlayerBaseDataMain::Inst().PlayerId);
  ObjectDataBase* target = Pick(point);
  const HMarchType purpose = OwnMarches::PurposeAt(target);
  // Zero stands for no target. Whatever reads the target below asks for a nonzero id first.
  const int64_t id = purpose ? target->id : 0;
  // Only an id is kept between calls, so a target that has left the map is simply not found.
  if (ObjectDataBase* left = id != aimedAt_ ? FindOnMap(aimedAt_) : nullptr)
    left->EventHandler().Notify_MarchTargetExit(from, false);
  // From 0 to 7 the target is entered, from 7 to 7 nothing happens, and from 7 to 0 it is only
  // left.
  if (std::exchange(aimedAt_, id) != id && id)
    target->EventHandler().Notify_MarchTargetEnter(from, purpose == HM_MINE ? kGreen : kRed);
  // What was selected may be forgotten meanwhile, as after a lost connection.
  if (Vec3 ground; !letGo && MapCastle::MyCastle && MapMod::Engine().Active->GetScreenGroundPos(Vec3(point, 0), ground))
    MapPlay::DrawWay(line_, {MapCastle::MyCastle->Position(), id ? target->Position() : ground});
  if (!letGo) return;

  // Cleared first, or EndAiming would tell the target that it was left without an order. It is
  // told below, with true.
  aimedAt_ = 0;
  EndAiming();
  if (!id) return News::Tip(Lang::Get("news_aim"));
  Select(nullptr);
  target->EventHandler().Notify_MarchTargetExit(from, true);
  OwnMarches::Inst().Send(id, purpose);
}

// Also ends an aim without an order: a target still aimed at is told so with false, the line goes,
// and the state is normal again.
void MapOrders::EndAiming() {
  if (ObjectDataBase* left = FindOnMap(std::exchange(aimedAt_, 0)))
    left->EventHandler().Notify_MarchTargetExit(int32_t(PlayerBaseDataMain::Inst().PlayerId), false);
  VF::DestroyGameObject(line_, false, false);
  EnterState(eOpState::Normal);
}

}  // namespace SlgGame::Hotfix
