// Several fingers on a screen with one of each control: they press, drag and lift beside each other in random order, while controls
// hide, the phone takes the fingers away, and handlers hide what was touched. At every frame each press and drag must be told in
// order, and nothing may move further than a finger has. Then every control must answer to one finger as on a fresh screen.
// fuzz/play starts it.
#include <gmock/gmock.h>

#include "fuzz/Seeds.h"
#include "host/canvas/Dropdown.h"
#include "host/canvas/InputField.h"
#include "host/canvas/ScrollRect.h"
#include "host/canvas/Slider.h"
#include "ui/widgets/WidgetTest.h"
#include "ui/widgets/guide/GuideHightLightMask.h"
#include "ui/widgets/guide/NoviceGuideFilter.h"
#include "ui/widgets/helpers/SmallWidgets.h"
#include "ui/widgets/input/ButtonMotion.h"
#include "ui/widgets/input/UIButtonScale.h"
#include "ui/widgets/scrollers/GameLoopScrollView.h"
#include "ui/widgets/scrollers/ScrollEllipse.h"
#include "ui/widgets/scrollers/ScrollPage.h"
#include "ui/widgets/scrollers/ScrollRectCenter.h"
#include "ui/widgets/scrollers/ScrollRectDragAdapter.h"
#include "ui/widgets/scrollers/ScrollView3D.h"
#include "ui/widgets/tween/TweenPlace.h"

namespace {

using namespace VkGUI;
using host::Format, host::GameObject, host::RectTransform, host::ScrollRect, host::TouchPhase, host::Vec2, host::Vec3;
using std::string;

// UseFinger looks at the finger after its own, modulo kFingers, so finger 2 looks at finger 0.
constexpr int kLength = 100, kFingers = 3;

// Set once in main, before the first seed is played. Finish compares with it, so it must be
// complete by then.
string fresh;  // what a fresh screen tells of one finger

// One of the screen's controls.
struct Control {
  string name;
  GameObject* node;
  // If empty, Frame measures no jumps for this control and Use reports that it moved by 0, 0.
  Func<Vec2> place = {};    // of what moves along with a finger
  // Called only from Finish, after four seconds without a finger. An empty text means that all is
  // well.
  Func<string> rests = {};  // what is wrong once it was left alone
};

// An object serves for one run, either UseFresh or Play, since what it has recorded is never reset
// for a second one. SetUp and TearDown of the test fixture are called by hand around each run.
class Screen : public WidgetTest, RandomHistory {
 public:
  // taken has one flag for each step: its size is the length of the history, and a false flag
  // leaves that step out.
  Screen(int seed, std::vector<bool> taken) : seed_(unsigned(seed)), taken_(std::move(taken)) {}

  // Same Build and same second of waiting as in Play, but no history in between, so that the text
  // of Use can be compared letter by letter.
  string UseFresh() {
    SetUp();
    Build();
    Run(1);
    const string used = Use();
    TearDown();
    return used;
  }
  // What is wrong, with its history.
  string Play() {
    SetUp();
    Build();
    Run(1);
    for (size_t step = 0; step < taken_.size() && wrong_.empty(); ++step) {
      // Seeding anew at each step keeps a step's random numbers the same when others are left out.
      // Step 12 of seed 7 draws from 7012 whether or not step 11 was taken. With 100 steps, which
      // is below 1000, neighbouring seeds don't overlap.
      random_.seed(seed_ * 1000 + unsigned(step));
      if (taken_[step]) Take();
    }
    if (wrong_.empty()) Finish();
    // Anything the controls logged counts as a failure too, though a fault found earlier is the
    // one reported.
    const string logged = log.Take();
    if (wrong_.empty() && !logged.empty()) wrong_ = "logged " + logged;
    // Tearing down can still call handlers, and a whim left over must not run on a screen that is
    // going away.
    whim_ = nullptr;
    TearDown();
    return wrong_.empty() ? "" : told + "WRONG: " + wrong_ + "\n";
  }

 private:
  // The test base class demands it. Nothing happens here, as main calls UseFresh and Play
  // directly.
  void TestBody() override {}
  template <class... Args>
  void Wrong(std::string_view format, const Args&... args) {
    // Only the first fault is kept. It ends the loop in Play, and later ones may just follow from
    // it.
    if (wrong_.empty()) wrong_ = Format(format, args...);
  }

  // ---- The screen: a grid of cells, each 200 by 150.

  GameObject* Cell(const string& name, Vec2 size = {180, 130}) {
    // Four cells to a row, from the top left. The sixth control has at = 5, so it lies at x = 1 *
    // 200 - 300 = -100 and y = 225 - 1 * 150 = 75. The division at / 4 must stay one of integers.
    const int at = int(controls_.size());
    GameObject* node = Panel(screen, name, size, {float(at % 4) * 200 - 300, 225 - float(at / 4) * 150});
    // Build and Watch set place and rests through controls_.back(), so they must do it before the
    // next Cell is made.
    controls_.push_back({name, node});
    return node;
  }
  template <class Kind>
  Kind* Area(GameObject* parent, Vec2 content, bool vertical) {
    auto* area = parent->AddComponent<Kind>();
    area->Content(RectOf(Node(parent, "Content", content)));
    // Anchors and pivot all sit at the top left, so an anchored position of 0, 0 shows the
    // beginning of the content.
    area->Content()->Anchors({0, 1}, {0, 1});
    area->Content()->Pivot({0, 1});
    area->Content()->AnchoredPosition({0, 0});
    area->Vertical(vertical);
    area->Horizontal(!vertical);
    return area;
  }
  void Watch(ScrollRect* area) {
    // The content's own position is in the same units as a finger's way, which Frame needs. The
    // normalized one, from 0 to 1, only serves to find out whether it rests within its ends.
    controls_.back().place = [area] { return area->Content()->AnchoredPosition(); };
    controls_.back().rests = [area]() -> string {
      const Vec2 value = area->NormalizedPosition();
      if (area->IsDragging()) return "is still dragged";
      if (glm::any(glm::lessThan(value, Vec2(-0.001f))) || glm::any(glm::greaterThan(value, Vec2(1.001f))))
        return "rests beyond its end";
      return "";
    };
  }

  // What a control hears: every beginning has its end, and there is one at a time.
  void HearPresses(GameObject* node) {
    auto* listener = EventTriggerListener::Get(node);
    const string name = node->Name();
    listener->onDown += [=, this](GameObject* on) {
      // The beginning is recorded before the whim runs. If the whim hides the control, Show then
      // forgets the record; in the other order it would stay behind as a press without an end.
      Begins(name + " pressed", on);
      Whim(on);
    };
    listener->onUp += [=, this](GameObject* on) {
      Ends(name + " pressed");
      Whim(on);
    };
    listener->onClick += [=, this](GameObject* on) {
      Tell("  {0} clicked", name);
      // Each lifted finger pays for one click. With lifted_ at 1 the first click finds 1 and
      // leaves 0, and a second click before the next frame finds 0 and is wrong.
      if (!lifted_--) Wrong("{0} is clicked by no finger", name);
      Whim(on);
    };
  }
  void HearDrags(GameObject* node) {
    auto* listener = DragEventTriggerListener::Get(node);
    const string name = node->Name();
    listener->onDragStart += [=, this](GameObject* on, host::PointerEventData&) {
      Begins(name + " dragged", on);
      Whim(on);
    };
    listener->onDrag += [=, this](GameObject* on, host::PointerEventData&) {
      // A drag may only be told between its start and its end, and not after the control was
      // hidden, as Show drops the record.
      if (!begun_.contains(name + " dragged")) Wrong("{0} hears of a drag that hasn't begun", name);
      Whim(on);
    };
    listener->onDragEnd += [=, this](GameObject* on, host::PointerEventData&) {
      Ends(name + " dragged");
      Whim(on);
    };
  }
  void Begins(const string& what, GameObject* on) {
    Tell("  {0}", what);
    // emplace changes nothing if the key is there already, which means a second beginning before
    // the first one ended.
    if (!begun_.emplace(what, on).second) Wrong("{0} twice", what);
  }
  void Ends(const string& what) {
    Tell("  {0} no more", what);
    if (!begun_.erase(what)) Wrong("{0} ends without a beginning", what);
  }
  // What a handler does, once.
  void Whim(GameObject* on) {
    // whim_ is emptied before it is called. Hiding a control can call further handlers, which
    // would otherwise start the same whim again from within itself.
    if (whim_) std::exchange(whim_, nullptr)(on);
  }

  void Build() {
    using host::Button;
    GameObject* go = Cell("Go");
    go->AddComponent<Button>();
    go->AddComponent<UIButtonScale>();
    HearPresses(go);
    HearDrags(go);
    controls_.back().rests = [go] { return go->transform()->LocalScale() == Vec3(1) ? "" : "is still large"; };

    GameObject* bar = Cell("Bar");
    auto* slider = bar->AddComponent<host::Slider>();
    slider->HandleRect(RectOf(Panel(Node(bar, "Way", {160, 20}), "Handle", {20, 20})));
    // The way is 160 wide and the handle 20, which leaves 140 to travel. A value of 0.5 thus
    // counts as 70, in the units of a finger's way.
    controls_.back().place = [slider] { return Vec2(slider->Value() * 140, 0); };

    GameObject* list = Cell("List");
    auto* rows = Area<ScrollRect>(list, {180, 600}, true);
    for (int i = 0; i < 6; ++i) {
      // Rows are 90 high at a distance of 100, from 250 down to -250, and so fill the content of
      // 600.
      GameObject* row = Panel(rows->Content()->gameObject(), Format("Row{0}", i), {160, 90}, {0, 250 - 100 * i});
      HearPresses(row);
      HearDrags(row);
      // Rows 1, 3 and 5 keep their drag listener while 0, 2 and 4 lose it again, so the list has
      // both rows that tell of drags and rows that tell of presses only.
      if (i % 2) DragEventTriggerListener::Get(row, 30);
      else DestroyNow(row->GetComponent<DragEventTriggerListener>());
      if (i % 3 == 0) Panel(row, "Words", {80, 60})->AddComponent<host::InputField>();
    }
    Watch(rows);

    GameObject* outer = Cell("Nest");
    auto* nest = Area<ScrollRect>(outer, {180, 400}, true);
    GameObject* inner = Panel(nest->Content()->gameObject(), "Inner", {170, 300});
    Area<ScrollRect>(inner, {500, 290}, false);
    inner->AddComponent<ScrollRectDragAdapter>()->parentScrollRect = nest;
    Watch(nest);
    // Watch has just set rests. It is copied into both before the new one replaces it, so that the
    // usual checks still run after those of the inner area.
    controls_.back().rests = [both = controls_.back().rests, inner]() -> string {
      if (!inner->GetComponent<ScrollRect>()->Enabled()) return "holds its inner area";
      return inner->GetComponent<ScrollRect>()->IsDragging() ? "drags its inner area" : both();
    };

    GameObject* book = Cell("Pages");
    auto* pages = Area<ScrollRect>(book, {720, 130}, false);
    pages->Inertia(false);
    auto* page = book->AddComponent<ScrollPage>();
    page->SetPageCount(4);
    // A page may only change once the finger has let go of the area.
    page->onPageChange = [=, this](int at) {
      if (pages->IsDragging()) Wrong("the page changes to {0} under a finger", at);
    };
    Watch(pages);
    controls_.back().rests = [=, both = controls_.back().rests]() -> string {
      // Four pages have three steps between them, so the position times 3 is the page: 0.667 gives
      // 2.0, which must agree with CurPageIndex within 0.01.
      const float place = pages->HorizontalNormalizedPosition() * 3;
      return std::abs(place - float(page->CurPageIndex())) > 0.01f ? Format("rests at {0}, not on a page", place) : both();
    };

    auto* ring = Cell("Ring")->AddComponent<ScrollEllipse>();
    for (int i = 0; i < 4; ++i) {
      GameObject* item = Panel(ring->gameObject(), "Item", {50, 50});
      item->AddComponent<Button>();
      item->AddComponent<ScrollEllipseDrag>();
      ring->listItems.push_back(item->AddComponent<ScrollEllipseItem>());
    }
    ring->longR = 60;
    ring->r = 30;
    ring->Init();
    ring->SelectItem = [=, this](int) {
      Tell("  another one in front");
      Whim(ring->gameObject());
    };
    // This one remembers the last angle, so every call matters, not only its result. Dividing by
    // 60 and 30, the radii set above, turns the ellipse into a circle. remainder takes the short
    // way round: from 170 to -170 degrees is -340, which becomes 20. Turning without a finger
    // updates before but isn't added.
    controls_.back().place = [ring, before = 0.0f, turned = 0.0f]() mutable {
      const Vec3 at = ring->listItems[0]->transform()->LocalPosition();
      const float angle = glm::degrees(std::atan2(at.y / 30, at.x / 60));
      if (ring->IsDrag) turned += std::remainder(angle - before, 360.0f);
      before = angle;
      return Vec2(turned, 0);
    };
    controls_.back().rests = [ring]() -> string {
      if (ring->IsDrag) return "is still dragged";
      const Vec3 at = ring->CurCenterItem()->transform()->LocalPosition();
      // The item in front belongs at the lowest point of the ellipse, so x must be about 0 and y
      // not above 0.
      return std::abs(at.x) > 0.1f || at.y > 0 ? "has nothing in its middle" : "";
    };

    auto* row = Cell("Row")->AddComponent<ScrollView3D>();
    for (int i = 0; i < 5; ++i) {
      GameObject* item = Panel(row->gameObject(), "Item", {30, 30});
      item->AddComponent<Button>();
      item->AddComponent<ScrollView3DDrag>();
      row->listItems.push_back(item->AddComponent<ScrollView3DItem>());
    }
    row->positionCurve = {host::AnimationCurve::Line(), host::WrapMode::ClampForever};
    row->loop = false;
    row->cellWidth = 36;
    row->Init();
    row->SelectItem = [=, this](int) {
      Tell("  another one in the middle");
      Whim(row->gameObject());
    };
    controls_.back().rests = [row]() -> string {
      if (!row->CheckCanSetTarget()) return "can't be clicked";
      return std::abs(row->CurCenterItem()->transform()->LocalPosition().x) > 0.1f ? "has nothing in its middle" : "";
    };

    GameObject* free = Cell("Free", {60, 60});
    free->AddComponent<Button>();
    free->AddComponent<UIDragFree>();
    controls_.back().place = [free] { return RectOf(free)->AnchoredPosition(); };
    controls_.back().rests = [free] { return free->GetComponent<Button>()->Interactable() ? "" : "can't be clicked"; };

    GameObject* source = Cell("Source");
    auto* carry = DragEventTriggerListener::GetDragToDrop(source, Node(screen, "Carried", {10, 10}), false, false);
    carry->parameter = 1;
    carry->onDragToDropStart += [this, source](const std::any&, GameObject*) {
      Begins("Source carried", source);
      Whim(source);
    };
    carry->onDragToDropEnd += [this, source](const std::any&, GameObject*, bool) {
      Ends("Source carried");
      Whim(source);
    };
    // PointDragObject belongs to the class and not to this source, so a leftover would still be
    // there for the next screen.
    controls_.back().rests = [] { return DragEventTriggerListener::PointDragObject.has_value() ? "is still carried" : ""; };
    EventTriggerListener::Get(Cell("Taker"))->onDrop += [this](const std::any&) {
      // The drop must be told while the carrying is still recorded, that is, before
      // onDragToDropEnd.
      if (!begun_.contains("Source carried")) Wrong("it drops what nobody carries");
    };

    GameObject* strip = Cell("Strip");
    auto* loop = strip->AddComponent<SlgGame::GameLoopScrollView>();
    loop->content = RectOf(Node(strip, "Content"));
    loop->content->gameObject()->AddComponent<TweenPosition>();
    loop->Template = Node(strip, "Cell", {180, 130});
    loop->Init(
        [=, this](int) {
          Tell("  the next one");
          // The strip is put back before the whim runs, because the whim may hide it.
          loop->ResetPos();
          Whim(strip);
        },
        5);

    auto* picker = Area<ScrollRectCenter>(Cell("Picker"), {180, 1000}, true);
    picker->UpOffset = 50;
    picker->TargetHeight = 100;
    Watch(picker);

    auto* choice = Cell("Choice", {100, 30})->AddComponent<host::Dropdown>();
    choice->Template(RectOf(Panel(choice->gameObject(), "Options", {100, 60}, {0, -45})));
    Panel(choice->Template()->gameObject(), "Option", {100, 20})->AddComponent<host::Toggle>();
    choice->AddOptions(std::vector<string>{"a", "b", "c"});
    choice->OnValueChanged += [this](int value) {
      Tell("  choice {0}", value);
      Whim(screen->transform()->Find("Choice")->gameObject());
    };

    auto* tick = Cell("Tick")->AddComponent<host::Toggle>();
    tick->gameObject()->AddComponent<UIButtonOffset>()->hover = {0, 5, 0};
    auto* turn = tick->gameObject()->AddComponent<UIButtonRotation>();
    turn->hover = {0, 0, 10};
    turn->pressed = {0, 0, 20};
    // The position is stored while building, before a finger has come near. Hovering shifts the
    // control by 5 and turns it by 10 degrees, pressing by 20, and all of it must be undone at
    // rest.
    controls_.back().rests = [at = tick->transform()->LocalPosition(), tick]() -> string {
      const bool straight = std::abs(tick->transform()->LocalRotation().z) < 0.001f;
      return !straight ? "stays turned" : tick->transform()->LocalPosition() != at ? "stays aside" : "";
    };
    tick->OnValueChanged += [=, this](bool) {
      Tell("  ticked");
      Whim(tick->gameObject());
    };

    auto* field = Cell("Name")->AddComponent<host::InputField>();
    field->OnEndEdit += [=, this](const string&) {
      Tell("  written");
      Whim(field->gameObject());
    };

    auto* text = Area<ScrollRect>(Cell("Text"), {160, 400}, true);
    auto* side = Panel(text->gameObject(), "Side", {20, 130}, {80, 0})->AddComponent<host::Scrollbar>();
    side->Direction(host::BarDirection::BottomToTop);
    side->HandleRect(RectOf(Panel(side->gameObject(), "Handle", {0, 0})));
    text->VerticalScrollbar(side);
    Watch(text);

    frames.uiCamera = nullptr;
    // Both masks cover 800 by 600, just the sixteen cells. They aren't in controls_, so ShowOrHide
    // and Blink don't touch them, and only Teach and EndLessons show or hide them.
    light_ = Add<GuideHightPassEventLightMask>(screen, "Light", {800, 600});
    frame_ = Add<SlgGame::NoviceGuideFilter>(screen, "Frame", {800, 600});
    EndLessons();
  }
  void EndLessons() {
    Show(light_->gameObject(), false);
    Show(frame_->gameObject(), false);
  }
  // A tutorial that points at one control, whatever the fingers do just then.
  void Teach() {
    const Control& control = controls_[size_t(Below(int(controls_.size())))];
    const int kind = Below(3), free = Below(2);
    Tell(kind == 0 ? "no lesson" : "a lesson about {0}, {1}", control.name, free ? "free" : "strict");
    // At most one mask stays up. If the wanted one is up already, it gets its new target while it
    // is visible.
    if (kind != 1) Show(light_->gameObject(), false);
    if (kind != 2) Show(frame_->gameObject(), false);
    light_->arrow = frame_->ValidRect = RectOf(control.node);
    light_->AnimUI(control.node);
    light_->IsDragMode(free);
    frame_->IsForceGuide = !free;
    if (kind == 1) Show(light_->gameObject(), true);
    if (kind == 2) Show(frame_->gameObject(), true);
  }

  // What one finger does with all of them, once they rest.
  string Use() {
    // The result must not depend on what came before, so first the selection, the slider, the
    // scroll areas and the place of Free are brought to fixed values.
    host::EventSystem::Current()->SetSelected(nullptr);
    const size_t before = told.size();
    screen->transform()->Find("Bar")->GetComponent<host::Slider>()->Value(0);
    for (const Control& control : controls_) {
      if (auto* area = control.node->GetComponent<ScrollRect>())
        area->NormalizedPosition({area->Horizontal() * 0.5f, area->Vertical() * 0.5f});
    }
    // This is the cell Build gave it: index 7 lies at x = 3 * 200 - 300 = 300 and y = 225 - 150 =
    // 75. Whoever adds a control before it must change this too.
    RectOf(screen->transform()->Find("Free")->gameObject())->AnchoredPosition({300, 75});
    Run(1);
    for (const Control& control : controls_) {
      const Vec2 middle = Middle(control.node) + Vec2(0, 10), start = control.place ? control.place() : Vec2(0);
      Tell("{0}", control.name);
      // Tap and Drag don't go through UseFinger, so the one click that each may cause is allowed
      // here.
      lifted_ = 1;
      Tap(middle);
      Run(0.5f);
      if (control.name == "Choice") {
        // A tap elsewhere closes the options that the first tap opened, before the drag begins.
        Tap({5, 5});
        Run(0.5f);
      }
      lifted_ = 1;
      Drag(middle, middle + Vec2(55, 30));
      Run(1);
      // start was read before the tap, so the way covers both the tap and the drag. Rounding keeps
      // tiny differences between floats out of the text.
      const Vec2 way = control.place ? control.place() - start : Vec2(0);
      Tell("moved by {0}, {1}", std::lround(way.x), std::lround(way.y));
    }
    // The finger stays on Source for two seconds and is then lifted over Taker, with no move told
    // in between.
    Touch(TouchPhase::Began, Middle(screen->transform()->Find("Source")->gameObject()));
    Run(2);
    lifted_ = 1;
    Touch(TouchPhase::Ended, Middle(screen->transform()->Find("Taker")->gameObject()));
    // Only what was told since the start of Use is returned, so the history before it doesn't
    // spoil the comparison with fresh.
    return told.substr(before);
  }

  // ---- What happens.

  Vec2 AnyPlace() {
    const Control& control = controls_[size_t(Below(int(controls_.size())))];
    // The offset reaches from -60 to 59 and from -40 to 39. That stays within a large cell but can
    // miss the small ones, Free and Choice.
    return Middle(control.node) + Vec2(Below(120) - 60, Below(80) - 40);
  }
  void Take() {
    const int finger = Below(kFingers);
    // A finger chosen before in this frame gets a new frame first, so it has at most one touch
    // event per frame. The flag is set after that, as Frame clears it.
    if (told_[finger]) Frame();
    told_[finger] = true;
    // The weights add up to 20, so about half of the steps use a finger.
    static constexpr Chance<Screen, int> kMoves[] = {
        {1, &Screen::ShowOrHide},
        {1, &Screen::Blink},
        {1, &Screen::Sleep},
        {1, &Screen::HideWhenHandled},
        {1, &Screen::Wait},
        {1, &Screen::BlinkWhenHandled},
        {1, &Screen::BlinkScreenWhenHandled},
        {1, &Screen::IgnoreTouches},
        {1, &Screen::DestroyWhenHandled},
        {1, &Screen::Teach},
        {10, &Screen::UseFinger},
    };
    Draw(kMoves).Take(*this, finger);
    // One time in four no frame follows, so that the next step, by another finger, falls into the
    // same frame.
    if (Below(4)) Frame();
  }
  void ShowOrHide() {
    const Control& control = controls_[size_t(Below(int(controls_.size())))];
    Tell("{0} {1}", control.name, control.node->ActiveSelf() ? "hides" : "shows");
    Show(control.node, !control.node->ActiveSelf());
  }
  void Blink() {
    const Control& control = controls_[size_t(Below(int(controls_.size())))];
    Tell("{0} hides and shows", control.name);
    Show(control.node, false);
    Show(control.node, true);
  }
  void Sleep() {
    Tell("the phone sleeps");
    host::Input::Reset();
    // The fingers are gone without being lifted: no end is sent and lifted_ isn't raised, so a
    // click because of this would be wrong. What has begun must still be told its end.
    for (auto& one : fingers_) one.reset();
  }
  void HideWhenHandled() {
    Tell("the next handler hides its control");
    // A new whim replaces one that hasn't been used yet.
    whim_ = [this](GameObject* on) {
      Tell("  {0} hides", on->Name());
      Show(on, false);
    };
  }
  void BlinkWhenHandled() {
    Tell("the next handler hides its control and shows it again");
    whim_ = [this](GameObject* on) {
      Tell("  {0} blinks", on->Name());
      Show(on, false);
      Show(on, true);
    };
  }
  void BlinkScreenWhenHandled() {
    Tell("the next handler closes the screen, which opens again");
    whim_ = [this](GameObject*) {
      Tell("  the screen blinks");
      // With the screen hidden no control is active in the hierarchy, so Show forgets all that had
      // begun. An end told later would be wrong.
      Show(screen, false);
      Show(screen, true);
    };
  }
  void DestroyWhenHandled() {
    Tell("the next handler destroys its control");
    whim_ = [this](GameObject* on) {
      // Row0 to Row5 may go, but not Row itself, which is a control of its own. For other controls
      // the whim is used up without effect.
      if (!on->Name().starts_with("Row") || on->Name() == "Row") return;  // those of the list
      Tell("  {0} goes", on->Name());
      isWhole_ = false;
      DestroyNow(on);
      // The screen is shown already. The call is there for the clean-up in Show, which drops the
      // records of the destroyed row.
      Show(screen, true);
    };
  }
  void IgnoreTouches() {
    // Kept in a variable to switch the same event system on again, since Current() may be null
    // while it is off, a case that Frame allows for.
    auto* events = host::EventSystem::Current();
    Tell("no touches");
    events->Enabled(false);
    Frame();
    events->Enabled(true);
  }
  void Wait() {
    const float seconds = float(Below(3)) * 0.6f;
    Tell("wait {0} s", seconds);
    // Run and not Frame: nothing is measured during the wait, and the counts since the last frame
    // stay as they are.
    Run(seconds);
  }
  // It presses, often where another one is, then moves or lifts.
  void UseFinger(int finger) {
    auto& at = fingers_[finger];
    if (!at) {
      const auto& other = fingers_[(finger + 1) % kFingers];
      at = other && Maybe() ? *other + Vec2(Below(40) - 20, Below(40) - 20) : AnyPlace();
      Tell("finger {0} presses {1}, {2}", finger, at->x, at->y);
      Send(finger, TouchPhase::Began, *at);
      pressed_ = true;
    } else if (Below(5) < 3) {
      const Vec2 by(Below(80) - 40, Below(80) - 40);
      *at += by;
      // Assigned rather than added, because Take lets a finger act only once between two frames.
      moved_[finger] = glm::length(by);
      Tell("finger {0} moves by {1}, {2}", finger, by.x, by.y);
      Send(finger, TouchPhase::Moved, *at);
    } else {
      Tell("finger {0} lifts", finger);
      Send(finger, TouchPhase::Ended, *at);
      at.reset();
      ++lifted_;
    }
  }
  void Send(int finger, TouchPhase phase, Vec2 at) { host::Input::SendTouch(finger, phase, at); }
  void Show(GameObject* node, bool show) {
    // Ends that are told during the hiding still find their record. Only what is left afterwards
    // is removed, so a control may tell its end when hidden or stay silent.
    node->SetActive(show);
    // Who is hidden hears no more.
    std::erase_if(begun_, [](const auto& one) { return !one.second || !one.second->ActiveInHierarchy(); });
  }
  void Frame() {
    auto drags = [](int finger) {
      auto* events = host::EventSystem::Current();
      auto* pointer = events ? events->Pointer(finger) : nullptr;
      return pointer && pointer->dragging;
    };
    // One finger at a time moves a thing, but for the frame in which another takes over.
    float led = 0, begun = 0;
    // Of the fingers already dragging the longest way counts, while those not yet dragging are
    // added up, as they may take over now. Dragging ways of 30 and 20 and a new one of 10 give 30
    // + 10 = 40. This must be read before Run, which changes who drags.
    for (int finger = 0; finger < kFingers; ++finger)
      if (float& moved = moved_[finger]; drags(finger)) led = std::max(led, std::exchange(moved, 0.0f));
      else begun += std::exchange(moved, 0.0f);
    const float most = led + begun;
    std::vector<Vec2> places;
    // An entry is stored for controls without a place too, so that the indices agree with
    // controls_.
    for (const Control& control : controls_) places.push_back(control.place ? control.place() : Vec2(0));
    Run(0);
    for (size_t i = 0; i < controls_.size(); ++i) {
      if (!controls_[i].place) continue;
      const float way = glm::distance(controls_[i].place(), places[i]);
      auto* area = controls_[i].node->GetComponent<ScrollRect>();
      if (area && (!area->IsDragging() || area->VerticalScrollbar())) continue;  // it coasts, or follows a bar
      if (pressed_ && controls_[i].node->GetComponentInChildren<host::Selectable>())
        continue;  // a bar moves to where it is pressed
      // One unit of slack: with 40 allowed, a control may move by 41.
      if (way > most + 1) Wrong("{0} jumps by {1}, where a finger has moved by {2}", controls_[i].name, way, most);
    }
    pressed_ = false;
    lifted_ = 0;
    // Here told is a flag of told_, and hides the text of the same name.
    for (bool& told : told_) told = false;
  }

  void Finish() {
    // No whim may disturb the lifting. The frame after it settles the touches of the last step,
    // before the counts are used for the lifts.
    whim_ = nullptr;
    Frame();
    for (int finger = 0; finger < kFingers; ++finger)
      if (auto& at = fingers_[finger]) {
        Send(finger, TouchPhase::Ended, *at);
        at.reset();
        ++lifted_;
        Frame();
      }
    Tell("all fingers are up");
    EndLessons();
    for (const Control& control : controls_) control.node->SetActive(true);
    // Rows are no controls, so the loop above doesn't show one that a whim has hidden. The true
    // includes inactive ones in the search.
    for (auto* listener : screen->GetComponentsInChildren<EventTriggerListener>(true)) listener->gameObject()->SetActive(true);
    // It comes after everything is shown, since this search, without the true, finds only active
    // objects.
    screen->GetComponentInChildren<host::Dropdown>()->Hide();
    // Time for coasting and snapping to end before anything is judged.
    Run(4);
    // Records still here are presses, drags or carries that had a beginning but were never told an
    // end.
    for (const auto& [what, on] : begun_) Wrong("{0} for ever", what);
    for (const Control& control : controls_)
      if (const string how = control.rests ? control.rests() : ""; !how.empty()) Wrong("{0} {1}", control.name, how);
    // With a row gone, the list can't answer as on a fresh screen, so the comparison is left out.
    if (!wrong_.empty() || !isWhole_) return;
    const string used = Use();
    size_t same = 0;
    while (same < fresh.size() && same < used.size() && used[same] == fresh[same]) ++same;
    // The report goes back from the first difference to the last line break and shows up to 300
    // letters of what was expected. Without a line break, rfind gives npos, and npos + 1 is 0, the
    // start of the text.
    if (used != fresh) Wrong("now one finger doesn't do what it should:\n{0}", fresh.substr(fresh.rfind('\n', same) + 1, 300));
  }

  unsigned seed_;
  std::vector<bool> taken_;
  string wrong_;
  std::vector<Control> controls_;
  // Where each finger is on the screen, or empty while it is up.
  std::optional<Vec2> fingers_[kFingers];
  // Since the last frame: who was told of, how far a finger has moved, and how many have lifted.
  bool told_[kFingers] = {}, pressed_ = false;
  float moved_[kFingers] = {};
  int lifted_ = 0;
  // The key is the control's name with pressed, dragged or carried, and the value is who was told.
  // The Ref turns null once that object is destroyed, which Show checks for.
  std::map<string, Ref<GameObject>> begun_;
  Func<void, GameObject*> whim_;
  bool isWhole_ = true;  // nothing was destroyed
  GuideHightPassEventLightMask* light_ = nullptr;
  SlgGame::NoviceGuideFilter* frame_ = nullptr;
};

}  // namespace

int main(int count, char** words) {
  // The seed and the empty list of steps don't matter here, as UseFresh takes no random steps.
  fresh = Screen(0, {}).UseFresh();
  return PlaySeeds(count, words, [](int seed) {
    // Every try gets its own Screen, and the same seed and flags give the same history. An empty
    // text from Play means that nothing was wrong.
    return PlayShortest(kLength, [=](const std::vector<bool>& taken) { return Screen(seed, taken).Play(); });
  });
}
