/*
 * Plays touches on a small canvas and checks what the input widgets tell their handlers or do to
 * their objects. The fixture builds a canvas with a button; handlers append words to one string,
 * and Heard returns it and empties it, so each check covers what happened since the last. Run lets
 * time pass, which moves timers and tweens. The tests cover presses, drags and drops, lists,
 * button motions, sounds and a widget that follows a place in the world.
 */
#include "ui/widgets/input/EventTriggerListener.h"

#include "engine/core/VlkRoot.h"
#include "engine/core/facade/Audio.h"
#include "engine/core/facade/IAudioManager.h"
#include "host/canvas/ScrollRect.h"
#include "host/canvas/Selectable.h"
#include "host/draw/Material.h"
#include "ui/framework/UITest.h"
#include "ui/widgets/input/ButtonMotion.h"
#include "ui/widgets/input/ControlSound.h"
#include "ui/widgets/input/DragEventTriggerListener.h"
#include "ui/widgets/input/UIButtonScale.h"
#include "ui/widgets/input/UIUpdatePositionFromWorld.h"
#include "ui/widgets/tween/TweenPlace.h"

using namespace VkGUI;
using host::GameObject;
using host::TouchPhase;

namespace {

// An audio manager that plays nothing and writes down what it is asked for, as "group/name ".
class Sounds : public Velkin::EngineModule, public Velkin::Criware::IAudioManager {
  DESCRIBE(Sounds, Velkin::EngineModule, Velkin::Criware::IAudioManager)
 public:
  // Static, so tests read it without looking up the component on the root.
  static std::string played;
  using Handle = Velkin::Criware::AudioHandle;
  using Request = Velkin::Criware::PlayAudioRequest;
  Handle AddAudio(const Request& request) override {
    played += request.GroupName + "/" + request.Name + " ";
    return nullptr;
  }
  void StopAudio(const Handle&) override {}
  void PauseAudio(const Handle&, bool) override {}
  void PreloadAudio(const std::string&) override {}
  STTask<> PreloadAudio(std::string, Func<void>) override { co_return; }
  void SetVolume(const std::string&, float) override {}
  float GetVolume(const std::string&) override { return 1; }
  bool PreLoadAcbAwbAudioFile(const Request&) override { return false; }

 protected:
  void OnInitialize() override { initialized = true; }
};
std::string Sounds::played;

class Listeners : public VlkGame::UITest {
 protected:
  void SetUp() override {
    UITest::SetUp();
    canvas = GameObject::CreateWith<host::RectTransform>("canvas");
    canvas->AddComponent<host::Canvas>();
    canvas->AddComponent<host::GraphicRaycaster>();
    button = Panel(canvas, "button");
    // Gives the new objects a frame before the first touch.
    Run(0);
  }
  Func<void, GameObject*> Note(const std::string& what) {
    return [this, what](GameObject* node) { heard += what + " "; };
  }
  std::string Heard() { return std::exchange(heard, ""); }

  GameObject *canvas = nullptr, *button = nullptr;
  std::string heard;
};

TEST_F(Listeners, LongPressesRepeatFasterAndFaster) {
  auto* listener = EventTriggerListener::Get(button);
  int repeats = 0;
  listener->onLongPress += [&](GameObject*) { ++repeats; };
  listener->onLongPressTime += [&](GameObject*, bool held) { heard += held ? "held " : "ended "; };
  listener->onClick += Note("click");
  auto repeatsIn = [&](float seconds) {
    // Steps of 1/128 s are about 7.8 ms, and the numbers of repeats expected below depend on them.
    Run(seconds, 1.0f / 128);
    // Emptied at each reading, so a count covers its own stretch of time.
    return std::exchange(repeats, 0);
  };
  auto press = [&](float seconds) {
    Touch(TouchPhase::Began, Middle(button));
    return repeatsIn(seconds);
  };
  // Just the call at the press; the next is due after LongPressDelay, one second.
  EXPECT_EQ(press(0.9f), 1);
  EXPECT_EQ(Heard(), "");
  // Goes past the first second, where the gap drops to 0.05 s.
  repeatsIn(0.2f);
  // A gap of 50 ms takes 7 frames, or 54.7 ms, which makes about 18 in a second.
  EXPECT_NEAR(repeatsIn(1), 18, 1);
  // Goes past the third second, to the gap of 33 ms.
  repeatsIn(1);
  // Now 5 frames, or 39 ms, make a gap: about 25 in a second.
  EXPECT_NEAR(repeatsIn(1), 25, 1);
  Touch(TouchPhase::Ended, Middle(button));
  Run(1);
  EXPECT_EQ(repeats, 0);
  // "held" came after one second, "ended" comes with the release, and the click after it.
  EXPECT_EQ(Heard(), "held ended click ");

  listener->LongPressTime = 1;
  // One call at the press and one when the countdown ends, at one second. Without the check for
  // the last tick a new count would begin there.
  EXPECT_EQ(press(2), 2) << "its last repeat comes once";
  Touch(TouchPhase::Ended, Middle(button));
  // Long enough not to end the presses that follow.
  listener->LongPressTime = 100;

  Touch(TouchPhase::Began, Middle(button));
  Run(1.5f, 0.03333f);  // the timers count whole milliseconds: to them 30 such frames are a second
  // In the half second after the first, a gap of 50 ms takes two frames of 33 ms, so about 7
  // repeats fit.
  EXPECT_GT(std::exchange(repeats, 0), 6);
  Touch(TouchPhase::Ended, Middle(button));

  // Takes the call at the press out of the count, so any left later came from the hidden button.
  press(0);
  button->SetActive(false);  // nobody hears of the release
  Run(2);
  EXPECT_EQ(repeats, 0);
  button->SetActive(true);
  Touch(TouchPhase::Ended, Middle(button));
  listener->onDown += [](GameObject* node) { node->SetActive(false); };  // nor when the press itself hides it
  // onDown comes before the first onLongPress, so hiding the object there leaves none to count.
  EXPECT_EQ(press(2), 0);
  listener->onDown = nullptr;
  button->SetActive(true);
  Touch(TouchPhase::Ended, Middle(button));
  Heard();
  button->AddComponent<host::Button>()->Interactable(false);
  EXPECT_EQ(press(2), 0);
  // The button doesn't react, so the hold isn't waited for and its handler hears false at the
  // press.
  EXPECT_EQ(Heard(), "ended ");
}

// Follows a carry from the hold to the drop, first onto a taker and then back onto the source.
TEST_F(Listeners, AHeldObjectIsCarriedToWhoTakesIt) {
  GameObject* carried = Node(canvas, "carried", {10, 10});
  GameObject* taker = Panel(canvas, "taker", {100, 100}, {200, 0});
  auto* drag = DragEventTriggerListener::GetDragToDrop(button, carried, false, false);
  drag->parameter = 7;
  drag->onDragToDropStart +=
      [&](const std::any& what, GameObject*) { heard += "start" + std::to_string(std::any_cast<int>(what)) + " "; };
  drag->onDragToDropEnd += [&](const std::any&, GameObject*, bool taken) { heard += taken ? "taken " : "back "; };
  auto* source = EventTriggerListener::Get(button);
  source->onDown += Note("down");
  source->onClick += Note("click");
  EventTriggerListener::Get(taker)->onDrop += [&](const std::any&) { heard += "drop "; };
  EventTriggerListener::Get(taker)->onDropEnter += [&](const std::any&) { heard += "enter "; };
  EventTriggerListener::Get(taker)->onEnter += Note("over");
  Run(0);

  Tap(button);
  // A tap is shorter than longTimeToDrag: the pick-up is cancelled, and neither "down" nor a start
  // is heard.
  EXPECT_EQ(Heard(), "click ");
  Touch(TouchPhase::Began, Middle(button));
  // Longer than the 1.5 s of longTimeToDrag.
  Run(1.7f);
  EXPECT_EQ(Heard(), "start7 ");
  Touch(TouchPhase::Moved, Middle(taker));
  // The carried widget and the taker share the canvas as parent, so the finger over the taker's
  // middle puts the widget at the taker's own place.
  EXPECT_EQ(carried->transform()->rectTransform()->AnchoredPosition(), Vec2(200, 0));
  Touch(TouchPhase::Ended, Middle(taker));
  // "enter" replaces "over" because something is carried, and the taker hears of the drop before
  // the source hears that it was taken.
  EXPECT_EQ(Heard(), "enter drop taken ");
  Touch(TouchPhase::Began, Middle(button));
  Run(1.7f);
  // Set up again in the middle of a carry, which has to go on to its end.
  DragEventTriggerListener::GetDragToDrop(button, carried, false, false);  // its row is shown anew
  Touch(TouchPhase::Ended, Middle(button));
  // The finger lifts over the source, which is no taker of its own.
  EXPECT_EQ(Heard(), "start7 back ");
  EXPECT_FALSE(DragEventTriggerListener::PointDragObject.has_value());
}

TEST_F(Listeners, OfSeveralFingersTheLastOneLeads) {
  auto* press = EventTriggerListener::Get(button);
  press->onDown += Note("down");
  press->onUp += Note("up");
  press->onClick += Note("click");
  const Vec2 at = Middle(button);
  Touch(TouchPhase::Began, at);
  Touch(TouchPhase::Began, at, 1);
  // The second finger releases the first one's press before its own begins.
  EXPECT_EQ(Heard(), "down up down ");
  Touch(TouchPhase::Ended, at);
  Touch(TouchPhase::Ended, at, 1);
  // The first finger no longer owns the press, so lifting it clicks without an "up".
  EXPECT_EQ(Heard(), "click up click ");

  // Silences the press handlers, so that the drags alone are heard from here on.
  press->onDown = press->onUp = press->onClick = nullptr;
  auto* drag = DragEventTriggerListener::Get(button);
  for (auto [event, name] : {std::pair(&drag->onDragStart, "start "), {&drag->onDrag, "drag "}, {&drag->onDragEnd, "end "}})
    *event += [this, name](GameObject*, host::PointerEventData& data) { heard += name + std::to_string(data.pointerId) + " "; };
  for (int finger : {0, 1}) {
    Touch(TouchPhase::Began, at, finger);
    Touch(TouchPhase::Moved, at + Vec2(20, 0), finger);
  }
  for (int finger : {0, 1}) {
    Touch(TouchPhase::Moved, at, finger);
    Touch(TouchPhase::Ended, at, finger);
  }
  // The second finger's start ends the first one's drag; after that the first one's move and lift
  // are ignored.
  EXPECT_EQ(Heard(), "start 0 drag 0 end 0 start 1 drag 1 drag 1 end 1 ");

  // What one carries, another doesn't drop.
  DragEventTriggerListener::GetDragToDrop(button, Node(canvas, "carried"), false, false);
  drag->onDragToDropEnd += [&](const std::any&, GameObject*, bool) { heard += "back "; };
  // Still inside the button, while 4 further, where the finger lifts at the end, is outside.
  const Vec2 edge = at + Vec2(49, 0);
  Touch(TouchPhase::Began, edge);
  Touch(TouchPhase::Began, at, 1);
  Touch(TouchPhase::Ended, at, 1);
  // The second press cancels the first finger's wait and its lift cancels its own, so nothing was
  // picked up.
  EXPECT_EQ(Heard(), "");
  Touch(TouchPhase::Ended, edge);
  Touch(TouchPhase::Began, edge);
  Run(1.7f);
  Touch(TouchPhase::Began, at, 1);
  Touch(TouchPhase::Ended, at, 1);
  // While the button is carried, another finger's press is ignored, and its click reaches
  // OnEndDrag with the wrong id.
  EXPECT_EQ(Heard(), "");
  Touch(TouchPhase::Ended, edge + Vec2(4, 0));
  // No click comes outside the button. The end arrives as that of a drag, because PickUp marked
  // the pointer as dragging.
  EXPECT_EQ(Heard(), "back ") << "also where it slips off the object";
}

TEST_F(Listeners, AnItemTakesADragAcrossFromItsList) {
  GameObject* view = Panel(canvas, "view", {400, 400});
  auto* scroll = view->AddComponent<host::ScrollRect>();
  // Scrolls up and down, so a move sideways is the one that goes to the item.
  scroll->Horizontal(false);
  GameObject* content = Node(view, "content", {400, 1000});
  scroll->Content(content->transform()->rectTransform());
  GameObject* item = Panel(content, "item");
  // The item takes over after more than 20 to the side.
  auto* listener = DragEventTriggerListener::Get(item, 20);
  listener->onDragStart += [&](GameObject*, host::PointerEventData&) { heard += "start "; };
  listener->onDrag += [&](GameObject*, host::PointerEventData&) { heard += "drag "; };
  listener->onDragEnd += [&](GameObject*, host::PointerEventData&) { heard += "end "; };
  EventTriggerListener::Get(item)->onClick += Note("click");
  EventTriggerListener::Get(item)->onLongPressTime += [&](GameObject*, bool held) { heard += held ? "held " : ""; };
  Run(0);
  Vec2 at = Middle(item);
  Touch(TouchPhase::Began, at);
  for (float up : {20, 60}) Touch(TouchPhase::Moved, at + Vec2(0, up));
  // Longer than the second after which a hold would be told.
  Run(1.5f);
  Touch(TouchPhase::Ended, at + Vec2(0, 60));
  EXPECT_EQ(Heard(), "") << "who scrolls the list clicks and holds nothing";
  Run(1);
  // The list has scrolled, so the item's middle is somewhere else.
  at = Middle(item);
  Touch(TouchPhase::Began, at);
  Touch(TouchPhase::Moved, at + Vec2(0, 50));
  Touch(TouchPhase::Moved, at + Vec2(0, 80));
  // 80 along the list and 0 across leave the drag with the list.
  EXPECT_EQ(Heard(), "");
  // The list did follow the finger meanwhile.
  EXPECT_GT(content->transform()->rectTransform()->AnchoredPosition().y, 20);
  // 30 across is more than 20: this move brings "start", and the one to 40 brings "drag".
  Touch(TouchPhase::Moved, at + Vec2(30, 80));
  Touch(TouchPhase::Moved, at + Vec2(40, 80));
  Touch(TouchPhase::Ended, at + Vec2(40, 80));
  EXPECT_EQ(Heard(), "start drag end ");
  // The scroll area hears of the end although the item had the drag.
  EXPECT_FALSE(scroll->IsDragging());

  // Once it is hidden, the list goes on without it; but not with a drag that was the item's.
  scroll->Inertia(false);
  // With 0 across the list still has the drag when the item is hidden; with 30 the item does.
  for (float across : {0, 30}) {
    item->SetActive(true);
    Run(0);
    at = Middle(item);
    Touch(TouchPhase::Began, at);
    Touch(TouchPhase::Moved, at + Vec2(0, 30));
    Touch(TouchPhase::Moved, at + Vec2(across, 40));
    // Hidden in the middle of the drag, with the finger still down.
    item->SetActive(false);
    float before = content->transform()->rectTransform()->AnchoredPosition().y;
    Touch(TouchPhase::Moved, at + Vec2(across, 60));
    // From 40 to 60 the list follows by 20 if the drag was its own. If it was the item's, hiding
    // ended the scrolling and the list stays.
    EXPECT_NEAR(content->transform()->rectTransform()->AnchoredPosition().y, before + (across ? 0 : 20), 0.1f);
    Touch(TouchPhase::Ended, at + Vec2(across, 60));
    EXPECT_FALSE(scroll->IsDragging());
  }
}

TEST_F(Listeners, WhoFollowsTheDragsOfAnItemGoesOnWhenItIsHidden) {
  GameObject* list = Panel(canvas, "list", {400, 400});
  auto* around = DragEventTriggerListener::Get(list);
  for (auto [event, name] : {std::pair(&around->onDragStart, "start "), {&around->onDrag, "drag "}, {&around->onDragEnd, "end "}})
    *event += [this, name](GameObject*, host::PointerEventData&) { heard += name; };
  GameObject* item = Panel(list, "item");
  // No widget to carry and no scroll area: just the flag that passes drags on to the listener
  // around.
  DragEventTriggerListener::GetDragToDrop(item, nullptr, false, true);
  Run(0);
  Vec2 at = Middle(item);
  Touch(TouchPhase::Began, at);
  Touch(TouchPhase::Moved, at + Vec2(0, 50));
  item->SetActive(false);
  Touch(TouchPhase::Moved, at + Vec2(0, 80));
  Touch(TouchPhase::Ended, at + Vec2(0, 80));
  // The first "drag" came by way of the item, the second went straight to the list after the item
  // was hidden.
  EXPECT_EQ(Heard(), "start drag drag end ");

  // Hides the item while its end is being told. OnEndDrag has cleared pointer_ by then, so the end
  // isn't told twice.
  around->onDragEnd += [&](GameObject*, host::PointerEventData&) { item->SetActive(false); };
  for (GameObject* dragged : {item, list}) {
    item->SetActive(true);
    at = Middle(dragged);
    Touch(TouchPhase::Began, at);
    Touch(TouchPhase::Moved, at + Vec2(0, 50));
    Touch(TouchPhase::Ended, at + Vec2(0, 50));
    EXPECT_EQ(Heard(), "start drag end ");
  }
}

// A press changes both size and colour, and hiding or copying the button has to undo both.
TEST_F(Listeners, AButtonGrowsWhileItIsPressed) {
  // Mirrored at first; the sizes expected below are positive all the same.
  button->transform()->LocalScale({-1, 1, 1});
  button->AddComponent<host::Button>();
  auto* scale = button->AddComponent<UIButtonScale>();
  scale->CanChangeColor = true;
  Run(0);
  auto* image = button->GetComponent<host::Image>();
  // With CanChangeColor the image gets a material of its own, so a change of colour stays with
  // this button.
  EXPECT_NE(image->Material(), image->DefaultMaterial());
  Touch(TouchPhase::Began, Middle(button));
  Run(0.2f);
  EXPECT_EQ(button->transform()->LocalScale(), host::Vec3(1.1f));
  EXPECT_EQ(image->Material()->GetColor("_Color"), host::Color(2, 2, 2, 1));
  // Copied while pressed: the copy has to return to its normal size and must not share the lit
  // material.
  GameObject* copy = GameObject::Instantiate(button, canvas->transform());
  Run(0.2f);
  EXPECT_EQ(copy->transform()->LocalScale(), host::Vec3(1));
  const auto* light = copy->GetComponent<host::Image>()->Material();
  EXPECT_TRUE(light != image->Material() && light->GetColor("_Color") == host::Color()) << "it isn't pressed";
  host::DestroyNow(copy);
  button->SetActive(false);
  // Hidden without a release, and back at its size at once, with no time run.
  EXPECT_EQ(button->transform()->LocalScale(), host::Vec3(1));

  button->SetActive(true);
  Touch(TouchPhase::Ended, Middle(button));
  Touch(TouchPhase::Began, Middle(button));
  Run(0.2f);
  Touch(TouchPhase::Ended, Middle(button));
  Run(0);  // its size is back before its colour
  button->SetActive(false);
  // Hidden while the colour was still on its way back, it has its normal colour at once.
  EXPECT_EQ(image->Material()->GetColor("_Color"), host::Color());
}

TEST_F(Listeners, OnlyThePictureOfAButtonMayGrow) {
  GameObject* picture = Node(button, "picture");
  button->AddComponent<UIButtonScale>()->tweenTarget = picture->transform();  // the code that adds it says so after it woke
  Run(0);
  Touch(TouchPhase::Began, Middle(button));
  Run(0.2f);
  EXPECT_EQ(picture->transform()->LocalScale(), host::Vec3(1.1f));
  // The button takes the press, but the picture alone changes its size.
  EXPECT_EQ(button->transform()->LocalScale(), host::Vec3(1));
  button->SetActive(false);
  // Hiding the button puts back the picture, its target.
  EXPECT_EQ(picture->transform()->LocalScale(), host::Vec3(1));
}

TEST_F(Listeners, AListGivesItsButtonsTheSizeOfTheirTemplate) {
  button->transform()->LocalScale(host::Vec3(0.5f));
  button->AddComponent<UIButtonScale>();
  GameObject* row = GameObject::Instantiate(button, canvas->transform());
  // No time has run since the component was added, so the copy must know its normal size before a
  // first frame.
  EXPECT_EQ(row->GetComponent<UIButtonScale>()->normalState, host::Vec3(0.5f));
}

TEST_F(Listeners, ButtonsMoveAndSoundAsTheyAreSetUp) {
  host::Input::SendMouseMove(Middle(button));
  Run(0);  // a finger takes it there too, which would count as hovering
  auto* offset = button->AddComponent<UIButtonOffset>();
  // Would shift the places expected below if an enter were heard after all.
  offset->hover = {0, 5, 0};
  GameObject* lamp = Node(canvas, "lamp");
  auto* sw = button->AddComponent<UIButtonActivate>();
  sw->target = lamp;
  sw->state = false;
  button->AddComponent<CSUIControlSound>()->ClickAudioId = 7;
  VlkGame::Facade::Audio::Externals::FunGetAudioConfig = [](int id) {
    // The id becomes part of the name, so ClickAudioId 7 is written down as "ui/sound7".
    return Velkin::Criware::PlayAudioRequest{"ui", "sound" + std::to_string(id)};
  };
  if (!Velkin::Vlk::Root()->GetComponent<Sounds>()) Velkin::Vlk::Root()->AddComponent<Sounds>();
  Run(0);
  auto place = [&] { return button->transform()->rectTransform()->AnchoredPosition(); };
  Touch(TouchPhase::Began, Middle(button));
  // Longer than the 0.2 s that a move takes.
  Run(0.3f);
  EXPECT_EQ(place(), Vec2(2, -2));
  Touch(TouchPhase::Ended, Middle(button));
  Run(0.3f);
  EXPECT_EQ(place(), Vec2(0));
  // (4, 0) is off the last move's way from (2, -2) to (0, 0), so it becomes the new rest.
  button->transform()->rectTransform()->AnchoredPosition({4, 0});  // by a layout
  offset->Offset({9, 0, 0});                                       // by the game, until it hides
  Run(0.3f);
  EXPECT_EQ(place(), Vec2(9, 0));
  // Hiding takes the button from (9, 0) back to its rest at (4, 0).
  button->SetActive(false);
  button->SetActive(true);
  Touch(TouchPhase::Began, Middle(button));
  Run(0.3f);
  // The rest at (4, 0) plus the pressed offset of (2, -2).
  EXPECT_EQ(place(), Vec2(6, -2));
  Touch(TouchPhase::Ended, Middle(button));
  Run(0.3f);
  EXPECT_EQ(place(), Vec2(4, 0));
  EXPECT_FALSE(lamp->ActiveSelf());
  // Two clicks, one sound for each.
  EXPECT_EQ(std::exchange(Sounds::played, ""), "ui/sound7 ui/sound7 ");
  // The function is static and would otherwise stay set after this test.
  VlkGame::Facade::Audio::Externals::FunGetAudioConfig = nullptr;
}

// Its show tween stands before those of its motions.
TEST_F(Listeners, AButtonThatMovedComesBack) {
  auto* show = button->AddComponent<TweenPosition>();
  show->tweenGroup = 1;
  // An enabled position tween from elsewhere would make UIButtonOffset skip its moves.
  show->Enabled(false);
  button->AddComponent<UIButtonOffset>();
  button->AddComponent<UIButtonRotation>()->pressed = {0, 0, 20};
  Run(0);
  auto rests = [](GameObject* node) {
    // The angle is allowed a small error, as it comes from a rotation.
    return node->transform()->LocalPosition() == host::Vec3(0) && std::abs(node->transform()->LocalEulerAngles().z) < 0.01f;
  };
  auto press = [&](float seconds) {
    Touch(TouchPhase::Began, Middle(button));
    Run(seconds);
  };
  // 0.1 s and 0.05 s are shorter than a move, so each press and release begins halfway through
  // another. The rest must not drift.
  for (int i = 0; i < 3; ++i) {
    press(0.1f);
    Touch(TouchPhase::Ended, Middle(button));
    Run(0.05f);
  }
  Run(1);
  EXPECT_TRUE(rests(button)) << "after quick taps";

  press(0.1f);
  // Offset and turn are both under way here, so the copy starts out displaced.
  GameObject* copy = GameObject::Instantiate(button, canvas->transform());
  button->SetActive(false);
  // Lifted away from the button, which was hidden and has heard of no release.
  Touch(TouchPhase::Ended, {700, 10});
  button->SetActive(true);
  Run(1);
  EXPECT_TRUE(rests(button)) << "hidden while it was held";
  EXPECT_TRUE(rests(copy)) << "copied while it was held";
  host::DestroyNow(copy);

  // A tap that plays the panel's tweens ends the motion's.
  EventTriggerListener::Get(button)->onClick += [&](GameObject*) { button->GetComponents<TweenPosition>()[1]->Enabled(false); };
  for (int i = 0; i < 3; ++i) {
    // Long enough for the press to reach its end before the tap stops the tween.
    press(0.3f);
    Touch(TouchPhase::Ended, Middle(button));
    Run(1);
    EXPECT_TRUE(rests(button)) << "tap " << i;
  }
}

TEST_F(Listeners, AWidgetStaysOverItsPlaceInTheWorld) {
  auto* world = GameObject::Create("world camera")->AddComponent<host::Camera>();
  // The widget is given no camera; this tag marks the one that shows the world.
  world->gameObject()->Tag("MainCamera");
  GameObject* house = GameObject::Create("house");
  // Straight ahead of the camera, so the widget is expected in the middle, at 400 across.
  house->transform()->Position({0, 0, 10});
  GameObject* root = GameObject::Create("head", house->transform());
  GameObject* own = GameObject::CreateWith<host::RectTransform>("canvas", root->transform());
  own->AddComponent<host::Canvas>();
  GameObject* widget = Node(own, "widget");
  widget->AddComponent<UIUpdatePositionFromWorld>();
  Run(0.1f);
  Vec2 middle = widget->transform()->rectTransform()->AnchoredPosition();
  EXPECT_NEAR(middle.x, 400, 1);
  house->transform()->Position({1, 0, 10});
  Run(0.1f);
  // One unit to the right in the world has to move the widget clearly to the right, by more than
  // 10.
  EXPECT_GT(widget->transform()->rectTransform()->AnchoredPosition().x, middle.x + 10);
}

}  // namespace
