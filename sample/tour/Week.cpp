// A player's week on the map: his castle moves, burns and flees, lords change sides, marches turn and their targets go, while he looks
// from near and far, follows marches and has things selected. Each day must end with a map that looks as one that was just entered.
// Only fuzz/play plays this, by hand.
#include <random>

#include "army/MapObjEx.h"
#include "game/TimeMod.h"
#include "host/base/Format.h"
#include "host/canvas/Text.h"
#include "host/draw/Renderer.h"
#include "host/objects/LivingObjects.h"
#include "host/particles/LineRenderer.h"
#include "net/NetMod.h"
#include "sample/tour/frame/OnTheMap.h"
#include "ui/widgets/loading/LazyLoadImage.h"
#include "worldmap/objects/display/CommonObjectContent.h"
#include "worldmap/objects/heads/GameSceneUIMod.h"
#include "worldmap/objects/kinds/castle/MapCastle.h"
#include "worldmap/objects/kinds/moving/MapSingle.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"

using namespace SlgGame;
using host::Format;
using host::Vec2;
using host::Vec3;
using sample::OnTheMap;
using sample::Tour;

namespace {

// Drawn evenly, so an entry that stands here more than once comes more often: week.lord has 3
// chances in 23, link.drop has 1.
constexpr const char* kEvents[] = {"week.move",     "week.move",     "week.flee",   "week.raze",   "week.state",  "week.state",
                                   "week.lord",     "week.lord",     "week.lord",   "week.target", "week.target", "week.march",
                                   "week.march",    "week.setOut",   "week.setOut", "week.siege",  "week.dry",    "week.flood",
                                   "week.alliance", "week.alliance", "week.season", "week.hiccup", "link.drop"};
// What the other scripts tell of.
constexpr const char* kStories[] = {
    "march.attack", "march.hunt",   "march.raid",  "march.rally",     "march.escort",    "march.keeper", "battle.own",
    "battle.other", "castle.skin",  "castle.gun",  "castle.levelUp",  "castle.move",     "castle.raid",  "castle.anew",
    "flag.phase1",  "flag.stand",   "flag.burn",   "field.work",      "field.rest",      "trap.hold",    "trap.rage",
    "trap.rest",    "city.protect", "city.siege",  "city.contest",    "city.battle",     "city.calm",    "city.capture",
    "city.lock",    "royal.war",    "royal.peace", "cityFlag.plant",  "cityFlag.pull",   "worm.grow",    "worm.shrink",
    "arsenal.open", "bounty.find",  "bounty.dig",  "arsenal.protect", "alliance.leader", "monster.boss"};
// Where they play, as seen from his first castle.
constexpr Vec3 kStages[] = {{0, 0, 0}, {0, 0, -14}, {14, 0, 2}, {-40, 0, 3}, {-25, 0, 56}, {-23, 0, 34}, {98, 0, 80}};
// The nearest, 26, is still above the 25 below which Compare goes home first.
constexpr float kDistances[] = {26, 30, 40, 50, 60, 90, 200, 515};

// Play lets each day pass in random steps of Live, then has Compare hold the world, note what is
// seen, enter the map anew and note it again. The choices are drawn from one generator, so an
// added or dropped draw changes all that follow it for the same seed.
class Week {
 public:
  Week(Tour& tour, unsigned seed) : tour_(tour), random_(seed) {}

  void Play(int days) {
    map_.Enter();
    tour_.Announce("");
    for (int day = 1; day <= days; ++day) {
      // The number of steps, 2 to 7, is drawn once, as the loop starts.
      for (int steps = 2 + Below(6); steps > 0; --steps) Live();
      Compare(day);
    }
  }

 private:
  using Looks = std::map<int64_t, std::set<std::string>>;  // by object; 0 has the lines

  // Gives 0 to end - 1, and end must be above 0. The standard fixes the numbers of the generator
  // for a seed, but not what its distributions make of them, hence the plain remainder.
  int Below(int end) { return int(random_() % unsigned(end)); }
  bool OneIn(int count) { return Below(count) == 0; }
  // Returns a reference into the array. Given a braced list, as in TapSomething, it is valid only
  // until the end of the full expression.
  template <class T, size_t N>
  const T& Any(const T (&choices)[N]) {
    return choices[Below(N)];
  }
  template <class... Args>
  void Tell(std::string_view what, const Args&... args) {
    std::printf("week: %s\n", Format(what, args...).c_str());
  }

  void Live() {
    // Of twelve whims two look elsewhere, four tap something, one goes home and one to town; with
    // the other four he just lets things happen.
    const int whim = Below(12);
    if (whim < 2) {
      LookSomewhere();
    } else if (whim < 6) {
      TapSomething();
    } else if (whim == 6) {
      tour_.Tap(map_.kScreen, "Play/Home");
    } else if (whim == 7) {
      tour_.Tap(map_.kScreen, "Play/Town");
      tour_.Wait(float(Below(5)));
    }
    tour_.Wait(float(Below(10)) / 5);
    OneIn(8) ? tour_.WhileServersStand([&] {
      Befall();
      tour_.Wait(1);
    })
             : Befall();
  }
  void Befall() {
    for (int events = 1 + Below(3); events > 0; --events) {
      // One event in three is a story. It is told before it is cued, so the log names it ahead of
      // whatever it sets off.
      const char* event = OneIn(3) ? Any(kStories) : Any(kEvents);
      Tell("{0}", event);
      map_.Cue(event);
      if (OneIn(2)) tour_.Wait(float(Below(10)) / 5);
    }
  }
  void LookSomewhere() {
    // His castle may be gone at this moment, so it is tested before its place is used; otherwise a
    // stage relative to his first home is taken. The place is then shifted by -10 to 9 in x and -7
    // to 6 in z.
    const Vec3 stage = OneIn(3) && MapCastle::MyCastle ? MapCastle::MyCastle->Position() : map_.kHome + Any(kStages);
    const Vec3 place = stage + Vec3(Below(20) - 10, 0, Below(14) - 7);
    const float distance = Any(kDistances);
    Tell("he looks at {0}, {1} from {2}", place.x, place.z, distance);
    map_.Camera().ResetPos(place, distance);
  }
  void TapSomething() {
    const auto things = map_.InView(Any({eMapObjType::March, eMapObjType::March, eMapObjType::Castle, eMapObjType::ResMine}));
    // Only the first thing is considered. Beyond 0.6 of the way to the edge it is left alone, and
    // the step passes without a tap.
    if (things.empty() || Aside(things[0]->Position()) > 0.6f) return;
    Tell("he taps {0}", things[0]->id);
    tour_.Tap(tour_.PointOf(things[0]->Position()));
  }

  // What is in the middle in one look must be somewhere in the wider range of the other. A thing
  // at 0.45 that drifts to 0.6 before the second look is thus still found, where equal ranges
  // would report it as missing.
  void Compare(int day) {
    constexpr float kMiddle = 0.5f, kAround = 1.5f;  // meanwhile marches go on
    tour_.Until("the game is connected", [] { return VlkGame::NetMod::S_bConnected(); });
    if (!OneIn(3)) LookSomewhere();
    tour_.Wait(8);  // until a show gives the camera back
    if (map_.Camera().ViewDist() < 25) {
      tour_.Tap(map_.kScreen, "Play/Home");
      tour_.Wait(3);
    }
    // The world is held until week.goOn at the end, so that no new events come between the two
    // looks.
    map_.Cue("week.hold");
    tour_.Wait(7);  // the client ends by itself what it has begun
    // Set once, before the first look, so both leave out the same marches. With the server at
    // 1,000,000 ms a march due at 1,020,000 is skipped, and one due at 1,040,000 is compared.
    over_ = int64_t(TimeMod::Inst().GetServerTimeMS()) + 30'000;
    map_.Settle();
    const Vec3 place = map_.Camera().ViewPos();
    const float distance = map_.Camera().ViewDist();
    const Looks here = Seen(kMiddle), aroundHere = Seen(kAround);
    tour_.Look().SavePng(tour_.File(Format("{0}-here.png", day)));
    tour_.Tap(map_.kScreen, "Top/Back");
    map_.Enter();
    map_.Camera().ResetPos(place, distance);
    map_.Settle();
    tour_.Look().SavePng(tour_.File(Format("{0}-fresh.png", day)));
    const std::string wrong = Lacking("this doesn't show on a fresh map", here, Seen(kAround)) +
                              Lacking("this shows only on a fresh map", Seen(kMiddle), aroundHere);
    tour_.Check(wrong.empty(), Format("on day {0}, at {1}, {2} from {3}{4}", day, place.x, place.z, distance, wrong));
    map_.Cue("week.goOn");
  }
  // Checks one direction only, so Compare calls it twice with the roles changed. An object unknown
  // to the other side has each of its lines reported, and an empty result means that nothing is
  // lacking.
  static std::string Lacking(const char* what, const Looks& looks, const Looks& others) {
    std::string lacking;
    for (const auto& [id, lines] : looks)
      for (const std::string& line : lines)
        if (auto other = others.find(id); other == others.end() || !other->second.contains(line))
          lacking += Format("; {0}: {1} {2}", what, id, line);
    return lacking;
  }

  // 0 is the middle of the screen, 1 its edge, and more lies outside. With a middle of 500, 400
  // the point 750, 500 is 0.5 aside in x and 0.25 in y, which gives 0.5.
  static float Aside(const Vec3& place) {
    const Vec2 aside = glm::abs(Tour::PointOf(place) / Tour::Middle() - 1.0f);
    return std::max(aside.x, aside.y);
  }
  // Gathers the lines from three sources: the panels that follow objects, the renderers and places
  // of the models, and the lines of marches. They are sets, so equal lines of one object count
  // once.
  Looks Seen(float within) const {
    Looks seen;
    for (const auto& list : GameSceneUIMod::Inst().UpdateFollowList)
      for (const auto& ui : list) {
        // In its pointer form the cast gives null for a parameter of another type instead of
        // throwing, and the object it points to can be null as well.
        auto* object = std::any_cast<ObjectDataBase*>(&ui->Parameter);
        if (!object || !*object || (*object)->ObjType() == eMapObjType::BattleArmy || Aside((*object)->Position()) > within ||
            ui->ResName == "UI-HeadCard.prefab" || ui->State != E3DUIState::Showing || !ui->VisibleInHierarchy() ||
            ui->gameObject->transform()->LocalScale().x < 0.01f)
          continue;
        std::string line = ui->ResName;
        for (auto* part : ui->gameObject->GetComponentsInChildren<host::TextGraphic>(false)) {
          // Alpha is left out of the line, so a text that is fading doesn't count as different.
          const auto [r, g, b, a] = host::ToColor32(part->Color());
          if (part->text().find(':') == std::string::npos) line += Format("|{0}#{1},{2},{3}", part->text(), r, g, b);  // no clock
        }
        for (auto* part : ui->gameObject->GetComponentsInChildren<VkGUI::LazyLoadImage>(false)) line += "|" + part->SpriteName();
        seen[(*object)->id].insert(line);
      }
    const auto& all = MapObjMgrMod::Inst().AllMapObjs();
    for (int slot = 0; slot < all.IndexedListCount(); ++slot) {
      // An empty slot and a content of another kind both end as null here and are skipped below.
      auto* content = all[slot] ? dynamic_cast<CommonContent*>(all[slot]->baseContent) : nullptr;
      if (!content || !content->MainGO() || all[slot]->ObjType() == eMapObjType::BattleArmy ||
          Aside(all[slot]->Position()) > within)
        continue;
      // Who arrives meanwhile waits for the world to go on, and who is quick comes from afar meanwhile.
      const auto* march = dynamic_cast<MapSingle*>(all[slot]);
      if (march && (march->ReachTimeMS() < over_ || march->Speed() > 3)) continue;
      std::set<std::string>& looks = seen[all[slot]->id];
      for (auto* part : content->MainGO()->GetComponentsInChildren<host::Renderer>(false)) {
        const std::string& name = part->gameObject()->Name();
        // Lit at night, or of what is selected.
        if (part->ActiveAndEnabled() && name != "Windows" && name != "CastleColliderRing(Clone)") looks.insert(name);
      }
      const Vec3 at = content->MainGO()->transform()->Position();
      // Marches are left out since they move between the looks. For the others a tenth of a unit
      // is precise enough, and an object that draws nothing gets no place.
      if (all[slot]->ObjType() != eMapObjType::March && !looks.empty()) looks.insert(Format("at {0:F1}, {1:F1}", at.x, at.z));
      if (const int models = all[slot]->ecsState == eObjECSState::Show ? MapObjEx::GetArmyTotalMembers(all[slot]->id) : 0)
        looks.insert(Format("{0} soldiers", models));
    }
    // The lines belong to no object of the registry, so they go under 0. Testing the number of
    // points first keeps back() off an empty list, and the end is rounded to whole units.
    for (host::Object* thing : host::LivingObjects::All())
      if (auto* line = dynamic_cast<host::LineRenderer*>(thing);
          line && line->Name().starts_with("marchline_") && line->ActiveAndEnabled() && line->PositionCount())
        if (const Vec3& end = line->Positions().back(); Aside(end) < within)
          seen[0].insert(Format("{0} to {1:F0}, {2:F0}", line->Name(), end.x, end.z));
    return seen;
  }

  Tour& tour_;
  OnTheMap map_{tour_};
  std::mt19937 random_;
  int64_t over_ = 0;  // by then both looks have been compared
};

// The variable is there whenever this runs, because the stop is listed only if it is set. A value
// that isn't a number gives the seed 0.
void Play(Tour& tour) { Week(tour, unsigned(std::atoi(std::getenv("MISCHIEF_SEED")))).Play(7); }

// Runs while the statics are initialised. Without the variable the && stops before the list is
// touched; with it the comma turns the push into true.
[[maybe_unused]] const bool listed =
    std::getenv("MISCHIEF_SEED") && (sample::Stop::All().push_back({"week", "a player's week on the map", Play}), true);

}  // namespace
