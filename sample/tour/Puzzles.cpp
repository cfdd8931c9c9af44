// A player of the link puzzle who never waits: he links, taps and drags at any time, plays cards, turns the window, asks for other
// levels and leaves in mid-move. In every frame the screen must show what the game's board holds. fuzz/play plays this.
#include <random>

#include "host/base/Format.h"
#include "host/base/InvokeEach.h"
#include "host/canvas/Canvas.h"
#include "host/canvas/CanvasTree.h"
#include "host/device/Screen.h"
#include "host/objects/GameObject.h"
#include "host/objects/Loop.h"
#include "localization/LocalizationMod.h"
#include "puzzle/board/ChessBoard.h"
#include "puzzle/level/Events.h"
#include "puzzle/level/Level.h"
#include "puzzle/states/FSMControl.h"
#include "puzzle/view/DisplayChip.h"
#include "puzzle/view/InitLinkGame.h"
#include "puzzle/view/TipPath.h"
#include "sample/tour/frame/Tour.h"

using namespace Assets::AOTAssembly::Game::Link;
using host::Format, host::TouchPhase, host::Vec2;
using sample::Tour;

namespace {

const std::string kScreen = "UI-Link.prefab";

// Every choice is drawn from one generator, so a seed repeats the same draws. Frames, Finger and
// Tap count the frames they pass and then call Watch; calls made straight to the tour, such as a
// resize or opening the showcase, do neither. Faults don't stop the play: they are collected and
// reported in one check at the end.
class Linker {
 public:
  Linker(Tour& tour, unsigned seed) : tour_(tour), random_(seed) {}

  void Play(int steps) {
    tour_.OpenShowcase("Puzzle");
    // Uses up the 40 unchecked frames that fresh_ starts with, so watching begins with the first
    // step.
    Frames(40);
    while (steps-- > 0) Step();
    LetGo();
    if (Below(2)) Rest();  // or he leaves in mid-move
    tour_.Resize(1280, 720);
    tour_.LeaveShowcase();
    tour_.Check(wrong_.empty(), "the screen shows what the board holds" + wrong_);
  }

 private:
  // Gives 0 to end - 1, and end must be above zero because it is the divisor.
  int Below(int end) { return int(random_() % unsigned(end)); }
  template <class... Args>
  void Tell(std::string_view format, const Args&... args) {
    // The latest action is remembered so that Fail can name what came before a fault.
    told_ = Format(format, args...);
    std::printf("%d: %s\n", frame_, told_.c_str());
  }
  template <class... Args>
  void Fail(std::string_view format, const Args&... args) {
    const std::string fault = Format(format, args...);
    std::printf("%d: WRONG: %s\n", frame_, fault.c_str());
    // Stops adding once 1000 characters are reached, so a fault that recurs in each frame can't
    // swell the report. All are still printed.
    if (wrong_.size() < 1000) wrong_ += Format("\n  {0}: {1}, after {2}", frame_, fault, told_);
  }
  // Null while there is no game or no level. Callers ask this before they use Shown, which needs
  // the instance to exist.
  static Level* Game() { return InitLinkGame::GetInstance() ? InitLinkGame::GetInstance()->ServerLevel() : nullptr; }
  static DisplayLevel& Shown() { return *InitLinkGame::GetInstance()->displayLevel; }
  static bool Rests() { return Game() && Game()->FsmControl->IsWaitState(); }

  void Step() {
    // Draws 0 to 23. Cases 0 to 15 are named below and the other eight values fall to the default,
    // so one step in three links a chain, while cards get three in 24 and a rest two.
    switch (Below(24)) {
      default: return Link();
      case 0:
      case 1:
      case 2: {
        const int card = 1 + Below(6);
        Tell("card {0}", card);
        return Tap(tour_.Node(kScreen, Format("Cards/Card{0}", card)));
      }
      case 3: Tell("guide"); return Say("Guide");
      case 4:
        if (Below(2)) Rebuild();
        Tell("again");
        return Say("Start again");
      case 5: return Below(3) ? void() : (Tell("next level"), Say("Next level"));
      case 6:
        // Happens in one of three draws. The finger is lifted before leaving, or finger_ would
        // still claim a touch that began in the showcase now closed.
        return Below(3)
                   ? void()
                   : (LetGo(), Tell("leave and come back"), tour_.LeaveShowcase(), tour_.OpenShowcase("Puzzle"), void(fresh_ = 40));
      case 7: {
        const auto [width, height] =
            std::vector<std::pair<int, int>>{{1280, 720}, {720, 720}, {1280, 500}, {500, 720}}[size_t(Below(4))];
        Tell("window {0} x {1}", width, height);
        tour_.Resize(width, height);
        fresh_ = 10;
        return;
      }
      case 8: Tell("wait"); return Frames(Below(200));
      case 13: {
        using SlgGame::GameLanguage;
        Tell("another language");
        return void(
            SlgGame::LocalizationMod::Inst().SetLang(Below(2) ? GameLanguage::English : GameLanguage::ChineseSimplified, false));
      }
      case 14: {
        Tell("the game is put away");
        host::InvokeEach(host::Application::PauseChanged(), true);
        // One frame of 0 to 8 seconds passes while paused, and it is still watched as usual. Since
        // fresh_ is set after it, the frame after the resume is the first of the three that go
        // unchecked.
        Frames(1, float(Below(9)));
        fresh_ = 3;
        host::InvokeEach(host::Application::PauseChanged(), false);
        return Frames(1);
      }
      case 15: {  // with another finger, while the first may hold a chain
        if (!Game()) return;
        auto* view = Shown().GetChip({Below(Game()->ChessBoard()->Width()), Below(Game()->ChessBoard()->Height())});
        Tell("another finger");
        return Tap(view ? view->Object() : nullptr);
      }
      case 9:
        Tell("a slow frame");
        // Keeps a longer unchecked stretch if one is running, such as the 40 frames after a
        // restart.
        fresh_ = std::max(fresh_, 3);
        return Frames(1, 0.5f);
      case 10:
      case 11: return Rest();
      case 12: {
        // Keeps 100 pixels away from the lower and upper edge: with a height of 500, y runs from
        // 100 to 399. The max keeps Below from getting zero or less on a window of 200 or lower.
        const Vec2 at(Below(host::Screen::Width()), 100 + Below(std::max(host::Screen::Height() - 200, 1)));
        // While a chain is held this step only releases it, as a second Began for the same finger
        // would have no end before it.
        if (finger_) return LetGo();
        Tell("tap {0}, {1}", at.x, at.y);
        Finger(TouchPhase::Began, at);
        return LetGo();
      }
    }
  }
  // The levels that were played so far get other cells: holes, stones, blocks and what the drop table gives.
  void Rebuild() {
    for (const char* name : {"default.bytes", "quarry.bytes"}) {
      // The loaded setting is changed in place. Rebuild is called only right before "Start again".
      PBLevelSetting* level = Events::GetConfig(std::string(name));
      if (!level) continue;
      // Holes, stones and blocks are shares in percent: 0, 5 or 10, then 0, 8 or 16, then 0, 4 or
      // 8. The board gets 4 to 7 columns and 4 to 6 rows.
      const int holes = Below(3) * 5, stones = Below(3) * 8, blocks = Below(3) * 4, width = 4 + Below(4), height = 4 + Below(3);
      std::string rows;
      std::vector<Held<PBCell>> cells;
      for (int y = height - 1; y >= 0; --y) {
        for (int x = 0; x < width; ++x) {
          const int kind = Below(100);
          // A hole is a position left out of the cell list. The top row never has one, since each
          // of its cells gets a birth point below.
          if (y < height - 1 && kind < holes) {
            rows += ' ';
            continue;
          }
          // With holes 10, blocks 4 and stones 8, a draw of 0 to 9 was a hole, 10 to 13 gives chip
          // 20, 14 to 21 gives chip 21, and from 22 on the cell gets no layer. In the top row the
          // draw is ignored.
          const int chip = y == height - 1 ? 0 : kind < holes + blocks ? 20 : kind < holes + blocks + stones ? 21 : 0;
          rows += chip == 20 ? '#' : chip ? 'o' : '.';
          auto cell = PBCell::New();
          cell->Pos(PBCellPos::New());
          cell->Pos()->X(x);
          cell->Pos()->Y(y);
          if (y == height - 1) cell->BirthPoint(PBBirthPattern::New());
          if (chip) {
            auto layer = PBCellLayer::New();
            layer->ChipId(uint32_t(chip));
            cell->CellLayerList({layer});
          }
          cells.push_back(cell);
        }
        rows += '/';
      }
      level->ChessBoard()->Width(width);
      level->ChessBoard()->Height(height);
      level->ChessBoard()->CellsList(cells);
      Tell("{0} becomes {1}", name, rows);
    }
  }
  void Say(const std::string& text) {
    // Lifts the finger even if the text isn't shown, so that a button is never tapped with a chain
    // in hand.
    LetGo();
    if (tour_.Shows(text)) {
      tour_.TapText(text);
      // The tap may bring a new board or a guide, so the next 40 frames go unchecked.
      fresh_ = 40;
      Frames(1);
    }
  }
  void Tap(host::GameObject* node) {
    if (!node) return;
    const Vec2 at = Tour::PointOf(node);
    // Uses finger 1 and leaves finger_ and at_ alone, so a chain held by the first finger stays
    // held.
    tour_.Finger(TouchPhase::Began, at, 1);
    tour_.Finger(TouchPhase::Ended, at, 1);
    frame_ += 2;
    Watch();
  }
  void Finger(TouchPhase phase, Vec2 at) {
    finger_ = phase != TouchPhase::Ended;
    // Remembered so that LetGo can lift the finger where it last was.
    at_ = at;
    tour_.Finger(phase, at);
    ++frame_;
    Watch();
  }
  void LetGo() {
    if (finger_) Finger(TouchPhase::Ended, at_);
  }
  // Mostly a chain that the board would take, quickly, and not always to its end.
  void Link() {
    LetGo();
    if (!Game()) return Frames(1);
    std::vector<Position> way = FindTipPath(*Game()->ChessBoard());
    // If no chain is found, and in one of five draws anyway, three random cells are tried. They
    // may lie off a small board, have no view and so end the loop. Otherwise the path is cut to 1
    // to 8 cells: 12 cells and a draw of 4 leave 5.
    if (way.empty() || !Below(5)) way = {{Below(6), Below(6)}, {Below(6), Below(6)}, {Below(6), Below(6)}};
    else way.resize(std::min(way.size(), size_t(1 + Below(8))));
    Tell("link {0} from {1}", way.size(), way[0].ToString());
    for (size_t i = 0; i < way.size(); ++i) {
      // Level and view are asked for again at each cell, because frames pass in between and the
      // board may have changed.
      auto* view = Game() ? Shown().GetChip(way[i]) : nullptr;
      if (!view || !view->Object()) break;
      Finger(i ? TouchPhase::Moved : TouchPhase::Began, Tour::PointOf(view->Object()));
      Frames(Below(3));
    }
    // In one of six draws the finger stays down, so the following steps meet a chain that is still
    // held.
    if (Below(6)) LetGo();
    Frames(Below(3) ? Below(10) : Below(60));
  }
  void Frames(int count, float seconds = Tour::FrameSeconds) {
    while (count-- > 0) {
      tour_.Frame(seconds);
      ++frame_;
      Watch();
    }
  }
  // Until nothing moves; then all must look as it does at rest.
  void Rest() {
    LetGo();
    Tell("rest");
    // Asks for 110 resting frames in a row; a single busy one starts the count again. After 1200
    // frames it gives up, and that is a fault only if the board is busy at that moment.
    for (int still = 0, frames = 0; still < 110 && frames < 1200; ++frames) {
      Frames(1);
      still = Rests() ? still + 1 : 0;
    }
    if (!Rests()) return Fail("the board never rests");
    int chips = 0, linkable = 0, dark = 0;
    for (Cell* cell : Game()->ChessBoard()->Cells()) {
      auto* view = Shown().GetChip(cell->Pos);
      if (!view) {
        if (!cell->IsEmpty()) Fail("no chip shows at {0}", cell->Pos.ToString());
        continue;
      }
      ++chips;
      host::GameObject* object = view->Object();
      if (!object || !object->ActiveInHierarchy() || !view->spine || !view->Graphic()) {
        Fail("the chip at {0} doesn't show", cell->Pos.ToString());
        continue;
      }
      const host::Transform& place = *object->transform();
      if (glm::distance(Vec2(place.LocalPosition()), Vec2(SkeletonView::PointOf(cell->Pos, 0))) > 1)
        Fail("the chip of {0} lies elsewhere", cell->Pos.ToString());
      if (std::abs(place.LocalScale().x - DisplayChipBase::baseScale.x) > 0.01f)
        Fail("the chip at {0} is {1} large", cell->Pos.ToString(), place.LocalScale().x);
      const std::string skin = view->GetChipSkin();
      // An empty skin name means that there is nothing to compare.
      if (!skin.empty() && view->spine->GetCurrentSkinName() != skin)
        Fail("the chip at {0} is {1}, not {2}", cell->Pos.ToString(), view->spine->GetCurrentSkinName(), skin);
      const std::string_view shows = view->Graphic()->Player().Current(0)
                                         ? std::string_view(view->Graphic()->Player().Current(0)->Animation().name)
                                         : "nothing";
      if (view->chip->ChipType() == CtColor && shows != "idle" && shows != "tip1")
        Fail("the chip at {0} plays {1}", cell->Pos.ToString(), shows);
      if (view->chip->ChipType() != CtColor && view->chip->ChipType() != CtBonus) continue;
      ++linkable;
      // Red below 0.5 counts as dimmed by a guide and from 0.99 as fully lit; between the two the
      // chip is at fault.
      if (const float light = view->Graphic()->Color().r; light < 0.5f) ++dark;  // a guide goes around them
      else if (light < 0.99f) Fail("the chip at {0} is dim", cell->Pos.ToString());
    }
    int drawn = 0;
    // Counts what is active in the scene instead of what the board knows, so a chip left behind by
    // an earlier move is found too.
    for (auto* data : Root("")->GetComponentsInChildren<ChipData>(false)) drawn += data->gameObject()->ActiveInHierarchy();
    if (drawn != chips) Fail("{0} chips show in place of {1}", drawn, chips);
    if (int lines = Lines()) Fail("{0} lines are left", lines);
    CompareLooks();
    // Any dark chip means that a guide is on, and then at most three may stay lit: of 30 linkable
    // chips 27 dark ones pass, 26 don't.
    if (dark > 0 && linkable - dark > 3) Fail("a guide leaves {0} chips", linkable - dark);
  }
  // Those of a kind are drawn alike, and all other cells lie flat below them.
  void CompareLooks() {
    std::map<std::string, Vec2> sizes;
    for (Cell* cell : Game()->ChessBoard()->Cells()) {
      auto* view = Shown().GetChip(cell->Pos);
      if (!view || !view->Graphic() || view->chip->ChipType() != CtColor || view->lastAnimation == DisplayChipBase::kTip) continue;
      for (const auto& node : view->Graphic()->Canvas()->Tree().Nodes()) {
        if (node.graphic != view->Graphic()) continue;
        // emplace keeps an entry that exists, so the first chip of each skin sets the size for the
        // others. The tolerance is 3% of its width plus 1, which makes 4 for a width of 100.
        const Vec2 size(node.box.width, node.box.height), like = sizes.emplace(view->GetChipSkin(), size).first->second;
        if (!node.shown || glm::distance(size, like) > 0.03f * like.x + 1)
          Fail("the chip at {0} is drawn {1} x {2}, others {3} x {4}", cell->Pos.ToString(), size.x, size.y, like.x, like.y);
      }
    }
  }
  static host::GameObject* Root(const std::string& name) { return host::GameObject::Find("UI Root/UI-Link/mask/root" + name); }
  static int Lines() {
    int lines = 0;
    host::Transform* root = Root("/lines")->transform();
    for (int i = 0; i < root->ChildCount(); ++i) lines += root->Child(i)->gameObject()->ActiveSelf();
    return lines;
  }

  // In every frame.
  void Watch() {
    // Forgetting places and seen chips gives the first checked frame nothing to compare with.
    // Otherwise a new board would be taken for leaping or blinking chips.
    if (fresh_ > 0) return void((--fresh_, places_.clear(), seen_.clear()));
    if (!Game() || !Root("")) {
      places_.clear();
      return seen_.clear();
    }
    const auto& chain = InitLinkGame::GetInstance()->MatchList();
    // Some may still load.
    const int lines = Lines(), wanted = std::max(int(chain.size()) - 1, 0);
    // A chain of four wants three lines, and one of one or none wants zero. Too many are a fault
    // at once, too few only at the 15th frame in a row, and the equality reports that once per
    // stretch.
    unlined_ = lines == wanted ? 0 : unlined_ + 1;
    if (lines > wanted || unlined_ == 15) Fail("{0} lines for a chain of {1}", lines, chain.size());
    std::map<const ICellChip*, Vec2> places;
    for (Cell* cell : Game()->ChessBoard()->Cells()) {
      auto* view = Shown().GetChip(cell->Pos);
      if (!view) {
        if (cell->FirstChip() && cell->FirstChip()->ChipType() != CtNone) Fail("no view for {0}", cell->Pos.ToString());
        continue;
      }
      if (!view->Object()) {
        // A view may lack its object for four frames; the fifth is reported, once. The count is
        // dropped when the object comes.
        if (++late_[view->chip.get()] == 5) Fail("the chip of {0} doesn't come", cell->Pos.ToString());
        continue;
      }
      late_.erase(view->chip.get());
      const bool shows = view->Object()->ActiveInHierarchy() && view->Graphic() && view->Graphic()->ActiveAndEnabled();
      // A chip may take its time to appear, but once it was visible it must stay so for as long as
      // it has a place on the board.
      if (shows) seen_.insert(view->chip.get());
      else if (seen_.contains(view->chip.get())) Fail("the chip of {0} blinks", cell->Pos.ToString());
      places[view->chip.get()] = view->Object()->transform()->LocalPosition();
    }
    for (const auto& [chip, place] : places)
      if (auto was = places_.find(chip); was != places_.end() && glm::distance(was->second, place) > 300)
        Fail("a chip leaps from {0}, {1} to {2}, {3}", was->second.x, was->second.y, place.x, place.y);
    // Chips that have left the board are forgotten, so their absence is no blink.
    std::erase_if(seen_, [&](const ICellChip* chip) { return !places.contains(chip); });
    // Only while all are shuffled do they pass each other.
    int pairs = 0;
    // b starts behind a, so each pair counts once. Chips nearer than 60 to each other are a fault
    // only when some pair is that close for 45 frames in a row.
    for (auto a = places.begin(); a != places.end(); ++a)
      for (auto b = std::next(a); b != places.end(); ++b) pairs += glm::distance(a->second, b->second) < 60;
    if ((crowded_ = pairs > 0 ? crowded_ + 1 : 0) == 45) Fail("{0} chips lie on others", pairs);
    places_ = std::move(places);
  }

  Tour& tour_;
  std::mt19937 random_;
  std::string told_, wrong_;
  // fresh_ is the number of frames still to go unchecked; unlined_ and crowded_ count consecutive
  // frames with a wrong number of lines and with overlapping chips.
  int frame_ = 0, fresh_ = 40, unlined_ = 0, crowded_ = 0;
  bool finger_ = false;
  Vec2 at_{0};
  // The chips' addresses serve as keys only and are never followed from here, as a chip may be
  // gone by the next frame.
  std::map<const ICellChip*, Vec2> places_;
  std::map<const ICellChip*, int> late_;
  std::set<const ICellChip*> seen_;
};

void Play(Tour& tour) { Linker(tour, unsigned(std::atoi(std::getenv("MISCHIEF_SEED")))).Play(60); }

// Joins the list of stops during static initialization, and only if the seed is set, so Play can
// rely on the variable. The comma turns the push into the value true.
[[maybe_unused]] const bool listed =
    std::getenv("MISCHIEF_SEED") && (sample::Stop::All().push_back({"puzzles", "a player who links without waiting", Play}), true);

}  // namespace
