/*
 * Tests the event bus, the versioned refresh of map objects and their delayed steps. Callbacks
 * append to one text, and Heard hands it over and empties it, so each expectation covers only what
 * came since the last.
 */
#include "engine/core/TimerMod.h"
#include "worldmap/objects/model/ObjEvents.h"
#include "worldmap/objects/testing/ObjectsTest.h"
#include "worldmap/objects/testing/PlainKind.h"
#include "worldmap/scene/layers/Content.h"

using namespace SlgGame;
using Bit = DataRefreshedBitFlag;

namespace {

class Model : public ObjectsTest {
 protected:
  struct Listener : Velkin::BigSceneFx::IEventListener {
    std::function<void()> hear;
    void OnEvent(IObjEventData&) override { hear(); }
  };
  struct Level : IMapObjDataComponent {
    using IMapObjDataComponent::IMapObjDataComponent;
    // Setting the value that is already there marks no bit; the refresh test relies on this.
    void Set(int level) { Store(value, level, Bit::LevelChanged); }
    void Clear() override { value = 0; }
    int value = 0;
  };
};

TEST_F(Model, WhoIsRemovedDuringANotifyIsNotCalledAndNobodyTwice) {
  // The one that removes, whom, and who hears that notify and the next.
  for (auto [remover, removed, expected] :
       {std::tuple{2, 2, "DCBA DBA"}, {2, 0, "DCB CBD"}, {0, 3, "DCBA CBA"}, {3, 1, "DCA CDA"}}) {
    EventHandler bus;
    Listener listeners[4];
    for (int i = 0; i < 4; ++i) {
      listeners[i].hear = [&, i] {
        heard += char('A' + i);
        if (i == remover) bus.RemoveEventListener(&listeners[removed]);
      };
      bus.AddEventListener(&listeners[i]);
    }
    bus.Notify_HitEvent();
    heard += " ";
    bus.Notify_HitEvent();
    // The orders fit a list that is walked from its end and whose last entry fills a gap. When D
    // removes B, A B C D becomes A D C: the first walk goes on to C, must skip D on meeting it
    // again, and ends with A. The next one gives C D A.
    EXPECT_EQ(Heard(), expected);
  }
}

TEST_F(Model, ABusMayBeDestroyedByWhomItNotifies) {
  for (bool byAction : {false, true}) {
    auto bus = std::make_unique<EventHandler>();
    Listener other, last;
    other.hear = [&] { heard += "other "; };
    last.hear = [&] {
      heard += "last ";
      if (!byAction) bus.reset();
    };
    bus->AddEventListener(HitEvent::SEventId(), [&](IObjEventData&) { heard += "never "; });
    // Listeners go before actions, and the newest action goes first. So this one destroys the bus
    // before "never " has its turn, and when last has already done so it isn't reached at all.
    bus->AddEventListener(HitEvent::SEventId(), [&](IObjEventData&) { bus.reset(); });
    bus->AddEventListener(&other);
    bus->AddEventListener(&last);
    bus->Notify_HitEvent();
    EXPECT_EQ(Heard(), byAction ? "last other " : "last ");
  }
}

TEST_F(Model, ActionsHearTheirEventLastFirstAndSurviveAFailure) {
  EventHandler bus;
  const ObjEventAction late = [&](IObjEventData&) { heard += "late "; }, first = [&](IObjEventData&) { heard += "first "; };
  const ObjEventAction dropped = [&](IObjEventData&) { heard += "dropped "; };
  for (const auto& action : {first, dropped}) bus.AddEventListener(HitEvent::SEventId(), action);
  // Added last, so it runs first: dropped loses its turn, late has to wait for another notify, and
  // the exception is logged without keeping first from running.
  bus.AddEventListener(HitEvent::SEventId(), [&](IObjEventData&) {
    bus.RemoveEventListener(HitEvent::SEventId(), dropped);
    bus.AddEventListener(HitEvent::SEventId(), late);
    throw std::runtime_error("broken");
  });
  bus.Notify_Clicked();
  EXPECT_EQ(Heard(), "");
  bus.Notify_HitEvent();
  EXPECT_EQ(Heard(), "first ");
  EXPECT_TRUE(Logged("[EventHandler]:::OnEvent Error"));
}

TEST_F(Model, ChangesWaitForANewVersionAndHiddenObjectsKeepQuiet) {
  struct Hiding : PlainObj {
    bool visible = true;
    bool LogicVisible() const override { return visible; }
  } obj;
  Level& level = *obj.AddComponent<Level>();
  EXPECT_THROW(obj.AddComponent<Level>(), std::invalid_argument);
  obj.RegDataRefreshEvent(
      [&](IObjEventData& event) { heard += Format("{0} ", static_cast<DataRefreshedEvent&>(event).DataDirtyMask); });

  obj.RefreshData(false);
  level.Set(2);
  obj.RefreshData(false);
  EXPECT_EQ(Heard(), "0 ");
  ++obj.version;
  obj.RefreshData(false, Bit::PlayerNameChanged);
  level.Set(2);
  obj.RefreshData(true);
  // 33 is 32 + 1: the bit passed in and the one left waiting by the first Set(2) arrive in one
  // mask. The second Set(2) changes nothing, hence 0.
  EXPECT_EQ(Heard(), "33 0 ");
  obj.visible = false;
  level.Set(3);
  ++obj.version;
  // Collects the level bit though nobody is told, which is why the forced refresh below reports 0.
  obj.RefreshData(false);
  obj.RefreshDataDirectly(1);
  obj.RefreshData(true);
  EXPECT_EQ(Heard(), "0 ") << "only the forced one, and the change is used up";
}

TEST_F(Model, StepsRunOnceAndEndWithClear) {
  PlainObj obj;
  const Func<void> step = [&] { heard += "step "; };
  obj.Steps.After(0.1f, step);
  // The same step again is not queued twice: it is heard once.
  obj.Steps.After(0.1f, step);
  Seconds(0.5f);
  EXPECT_EQ(Heard(), "step ");
  obj.Steps.After(0.1f, step);
  obj.Steps.NextFrame(step);
  obj.Clear();
  EXPECT_TRUE(VlkGame::TimerMod::Functions().empty());
  Seconds(0.5f);
  EXPECT_EQ(Heard(), "");
}

}  // namespace
