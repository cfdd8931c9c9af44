// Does the map show what it was told last, whatever came before? Its objects go through a random history; what they show then is
// compared with the same objects freshly created. fuzz/play starts it. Models load in their own time, so a rare finding may take
// a seed several runs.
#include <gmock/gmock.h>

#include <iostream>
#include <random>

#include "battle/FightShared.h"
#include "facade/March.h"
#include "facade/Player.h"
#include "worldmap/objects/kinds/building/MapBuildBattle.h"
#include "worldmap/objects/testing/AllianceRecords.h"
#include "worldmap/objects/testing/EventKinds.h"
#include "worldmap/objects/testing/MarchesTest.h"
#include "worldmap/scene/nodes/NodeHelper.h"

namespace {

using namespace SlgGame;
using namespace Message;
using Velkin::BigSceneFx::NodeHelper;
using Velkin::BigSceneFx::View::VF;

enum class Step { Change, Delete, ViewAll, ViewNone, ViewSome, Zoom, Wait, Load, Select, Ally, Operate };
constexpr Step kSteps[] = {Step::Change,   Step::Change, Step::Change, Step::Delete, Step::ViewAll, Step::ViewNone, Step::ViewSome,
                           Step::ViewSome, Step::Zoom,   Step::Wait,   Step::Load,   Step::Select,  Step::Ally,     Step::Operate};
constexpr int kLength = 25;
constexpr float kZooms[] = {20, 30, 50, 200, 405};
constexpr eOpState kOperations[] = {eOpState::None, eOpState::MoveCity, eOpState::AllianceBuilding, eOpState::AllianceTrap,
                                    eOpState::CommonBuilding};
constexpr int64_t kAlliance = AllianceRecords::kAlliance;

struct History : KindsRig {
  explicit History(int seed) : KindsRig(Models(), MarchesTest::kMarchRows), random_(unsigned(seed)) {
    Rows(AllianceRecords::kRows), Rows(EventKinds::kRows);
    FightShared::Clear(), Facade::MapSetting::ShowMarchLine = true;
    player.AllianceId = kAlliance;
    AddMarches();
    for (const auto& record : {MarchesTest::Line(), Castle(), Castle(kPlayer, 5), Mine(), Monster(), Monster(2, kMonster + 1),
                               AllianceRecords::Building(AllianceRecords::kFlag),
                               AllianceRecords::Building(AllianceRecords::kFortress, AllianceRecords::kBuilding + 1),
                               AllianceRecords::Building(AllianceRecords::kFood, AllianceRecords::kBuilding + 2),
                               AllianceRecords::Trap(1), EventKinds::Bounty(), EventKinds::Flag(), EventKinds::Tower(),
                               EventKinds::Vortex(), EventKinds::Arsenal(), EventKinds::Drop()})
      records_.push_back(record);
  }
  ~History() override { player.AllianceId = 0, Facade::MapSetting::ShowMarchLine = false; }

  // What is wrong at its end.
  std::string Play() {
    Show(records_);
    for (int step = 0; step < kLength; ++step) Take(Any(kSteps));
    for (const auto& record : records_)
      if (auto* obj = Find(record)) obj->EventHandler().Notify_Select(false, true);
    Operate(eOpState::None);
    Take(Step::Zoom);

    const auto shown = Picture();
    registry.RemoveAllMapObj(), Settle();
    std::string wrong;
    for (const auto& [id, type] : widgets) wrong += Format("  {0} has left its widget {1}\n", id, int(type));
    widgets.clear();
    const auto fresh = Picture();
    for (size_t i = 0; i < fresh.size(); ++i)
      if (shown[i] != fresh[i]) wrong += "  shown " + shown[i] + "\n  fresh " + fresh[i] + "\n";
    const std::string logged = log.Take();
    return logged.empty() ? wrong : wrong + "  logged " + logged + "\n";
  }

  std::string told;

 private:
  static Files Models() {
    Files files = MarchesTest::MarchFiles();
    for (const Files& more : {AllianceRecords::Files(), EventKinds::Files()}) files.insert(files.end(), more.begin(), more.end());
    return files;
  }
  void AddMarches() {
    for (HMarchType type : {HM_BATTLE, HM_MINE, HM_RALLY, HM_ESCORT, HM_SCOUT, HM_BOSS_INVADE, HM_GARRISON, HM_EXPLORE})
      records_.push_back(MarchesTest::March(type, MarchesTest::kMarch + int64_t(records_.size()),
                                            type == HM_GARRISON || type == HM_EXPLORE ? kPlayer : MarchesTest::kStranger));
    auto &battle = *records_[0]->HMarch(), &mine = *records_[1]->HMarch(), &rally = *records_[2]->HMarch();
    battle.TargetObjId(kMonster), battle.MarchLineObjId(MarchesTest::kLine);
    mine.TargetObjId(kMine);
    rally.TargetObjId(kMonster + 1), rally.RallyInfo(DHMarchRallyInfo::New());
    rally.RallyInfo()->MemsList({MapObjMgrMod::IdOf(records_.back().get())});
  }

  int Below(int end) { return int(random_() % unsigned(end)); }
  bool Maybe() { return Below(2); }
  template <class T, size_t N>
  T Any(const T (&choices)[N]) {
    return choices[Below(N)];
  }
  template <class... Args>
  void Tell(std::string_view format, const Args&... args) {
    told += "  " + Format(format, args...) + "\n";
  }
  MapObjBase* Find(const Held<MapObject>& record) { return registry.GetMapObj(MapObjMgrMod::IdOf(record.get())); }

  void Take(Step step) {
    const auto& record = records_[size_t(Below(int(records_.size())))];
    const int64_t id = MapObjMgrMod::IdOf(record.get());
    switch (step) {
      case Step::Change: return Tell("change {0}: {1}", id, Alter(*record)), Change(record);
      case Step::Delete: {
        const auto reason = SyncMapObjReasonType(Below(eSMORT_Disappear_Delay + 1));
        return Tell("delete {0}: {1}", id, NameOf(reason)), Change(record, eSMOCT_Del, reason);
      }
      case Step::ViewAll: return Tell("view all"), Show(records_);
      case Step::ViewNone: return Tell("view none"), Show(Records{});
      case Step::ViewSome: return ViewSome();
      case Step::Zoom: {
        const float distance = Any(kZooms);
        return Tell("zoom {0}", distance), Zoom(distance);
      }
      case Step::Wait: {
        const int frames = Below(60);
        return Tell("wait {0} frames", frames), Frames(frames, 0.05f);
      }
      case Step::Load: return Tell("load"), FinishLoads();
      case Step::Select: return Select(id);
      case Step::Ally:
        player.AllianceId = Maybe() ? kAlliance : 0;
        Tell("alliance {0}", player.AllianceId);
        return player.AllianceId ? Facade::Player::OnAllianceJoin() : Facade::Player::OnAllianceOut(), Frames();
      case Step::Operate: {
        const eOpState state = Any(kOperations);
        return Tell("operate {0}", int(state)), Operate(state);
      }
    }
  }
  void ViewSome() {
    Records some;
    std::string ids;
    for (const auto& record : records_)
      if (Maybe()) some.push_back(record), ids += Format(" {0}", MapObjMgrMod::IdOf(record.get()));
    const int frames = Below(6);
    Tell("view for {0} frames:{1}", frames, ids);
    View(some), Frames(frames);
  }
  void Select(int64_t id) {
    MapObjBase* obj = registry.GetMapObj(id);
    if (!obj) return;
    const bool briefly = Maybe();
    Tell(briefly ? "select {0} briefly" : "select {0}", id);
    obj->EventHandler().Notify_Select(true, true);
    if (briefly) Frames(), obj->EventHandler().Notify_Select(false, true);
  }
  void Operate(eOpState state) {
    OpStateMain::CurrentState = state;
    for (const auto& record : records_)
      if (auto* obj = Find(record)) obj->EventHandler().Notify_OpStateChanged();
  }
  // Tells what it is now.
  std::string Alter(MapObject& record) {
    const int state = Below(4);
    const int64_t alliance = Maybe() ? kAlliance : 0;
    const bool fights = Below(3) == 0;
    record.ObjHeader()->BatState(fights);
    std::string now = Format("state {0}, alliance {1}{2}", state, alliance, fights ? ", fights" : "");
    if (record.HMarch()) {
      record.HMarch()->MarchState(HMarchState(HS_MOVING + Below(HS_RALLY_GOING))), record.HMarch()->AllianceId(alliance);
      now += Format(", {0}", NameOf(record.HMarch()->MarchState()));
    } else if (record.Castle()) {
      record.Castle()->BitState(Below(4) ? 1 << Below(8) : 0), record.Castle()->AllianceId(alliance),
          record.Castle()->Lv(1 + state % 2);
      record.ObjHeader()->ExpandBatGround(Maybe());
      now += Format(", bits {0}, battle ground {1}", record.Castle()->BitState(), record.ObjHeader()->ExpandBatGround());
    } else if (record.Mine()) {
      const bool held = state % 2;
      record.Mine()->MarchObjId(held ? MarchesTest::kMarch + 1 : 0), record.Mine()->PlayerId(held ? MarchesTest::kStranger : 0);
      record.Mine()->AllianceId(held ? alliance : 0);
    } else if (record.Monster()) {
      record.Monster()->Status(state);
    } else if (record.AllianceBuilding()) {
      auto& building = *record.AllianceBuilding();
      building.State(AllianceBuildingState(state)), building.Fire(Maybe()), building.Battle(fights), building.Hp(10 + Below(90));
      now += Format(", fire {0}, hp {1}", building.Fire(), building.Hp());
    } else if (record.AllianceTrap()) {
      record.AllianceTrap()->State(1 + state % 2);
    } else if (record.FamousCityFlag()) {
      record.FamousCityFlag()->State(state), record.FamousCityFlag()->AllianceId(alliance);
    } else if (record.WormTower()) {
      record.WormTower()->ActId(1 + state % 2), record.WormTower()->AllianceId(alliance);
    } else if (record.WormVortex()) {
      record.WormVortex()->ActId(1 + state % 2), record.WormVortex()->AllianceId(alliance);
    } else if (record.ArsenalCity()) {
      record.ArsenalCity()->State(state);
    } else if (record.InstanceDrop()) {
      record.InstanceDrop()->DropCnt(10 * state);
    }
    return now;
  }

  // What there is to see once all has come to rest: a line for each object, and one for the marches' lines.
  std::vector<std::string> Picture() {
    for (int frames : {200, 40}) Show(records_), Frames(frames, 0.05f);
    FinishLoads();
    std::vector<std::string> picture;
    for (const auto& record : records_) picture.push_back(Format("{0}: {1}", MapObjMgrMod::IdOf(record.get()), Look(Find(record))));
    std::multiset<std::string> lines;
    for (int handle = 1; handle < 3000; ++handle)
      if (auto* line = VF::TryGetGameObject(handle);
          line && line->ActiveInHierarchy() && VF::GetResName(handle).starts_with("marchline_"))
        lines.insert(std::string(VF::GetResName(handle)));
    return picture.push_back("lines:" + Listed(lines)), picture;
  }
  std::string Look(MapObjBase* obj) {
    if (!obj || !obj->baseContent || !obj->node || !NodeHelper::IsVisible(obj->node)) return "nothing";
    auto& content = ContentOf(obj);
    std::multiset<std::string> seen;
    for (const auto& [id, type] : widgets)
      if (id == obj->id) seen.insert(Format("widget-{0}", int(type)));
    if (content.MainGO())
      for (host::Transform* part : content.MainGO()->GetComponentsInChildren<host::Transform>())
        if (IsSeen(part, content.MainGO()->transform())) seen.insert(std::string(part->Name()));
    // A building's is only a place for those who come to fight: once made, it stays.
    if (obj->ecsState == eObjECSState::Show && !dynamic_cast<MapBuildBattle*>(obj)) seen.insert("army");
    if (content.BaseResProxy->ColliderRingVisiable()) seen.insert("ring");
    if (obj->IsSelecting) seen.insert("selected");
    return seen.empty() ? "nothing" : Format("state {0}:{1}", int(content.BaseFSM->CurrentStateType()), Listed(seen));
  }
  static bool IsSeen(host::Transform* part, host::Transform* root) {
    // These only hold others, and are made when they are first needed.
    for (std::string_view holder : {"CollapsibleRoot", "OuterMainBuilding", "GameObject"})
      if (part->Name() == holder) return false;
    if (part == root || !part->gameObject()->ActiveInHierarchy()) return false;
    for (; part && part != root; part = part->Parent())
      if (auto* renderer = part->GetComponent<host::Renderer>(); renderer && !renderer->Enabled()) return false;
    return true;
  }
  static std::string Listed(const std::multiset<std::string>& names) {
    std::string list;
    for (const auto& name : names) list += " " + name;
    return list;
  }

  std::mt19937 random_;
  Records records_;
};

}  // namespace

int main(int count, char** words) {
  if (count != 3) return std::cerr << "fuzz_histories FIRST LAST\n", 2;
  bool failed = false;
  for (int seed = std::atoi(words[1]); seed <= std::atoi(words[2]); ++seed) {
    History history(seed);
    const std::string wrong = history.Play();
    std::cout << "seed " << seed << (wrong.empty() ? ": sound" : ": FAILED\n" + history.told + wrong) << std::endl;
    failed |= !wrong.empty();
  }
  return failed;
}
