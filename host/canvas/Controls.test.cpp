/*
 * Sends touches, mouse moves, keys and text to the host's input, runs the loop a few frames and
 * checks what the controls on a canvas made of them. Listeners write what reaches them into one
 * string of the fixture, so a single comparison checks who heard something and in which order.
 * Each touch is followed by a frame, and the steps of a test build on the state the earlier ones
 * left, so their order matters. The scrolling tests add a view of 100 points over content of 400
 * to the same fixture, and the later tests type into fields and open dropdowns.
 */
#include "host/base/Format.h"
#include "host/canvas/CanvasTest.h"
#include "host/canvas/Dropdown.h"
#include "host/canvas/EventSystem.h"
#include "host/canvas/Font.h"
#include "host/canvas/Image.h"
#include "host/canvas/InputField.h"
#include "host/canvas/LayoutElement.h"
#include "host/canvas/LayoutGroup.h"
#include "host/canvas/Mask.h"
#include "host/canvas/ScrollRect.h"
#include "host/canvas/Slider.h"
#include "host/canvas/Text.h"
#include "host/draw/Sprite.h"
#include "host/testing/Media.h"
#include "host/window/Clipboard.h"
#include "host/window/Input.h"

using namespace host;

namespace {

// Notes what it hears.
class Ear : public Component,
            public IPointerEnterHandler,
            public IPointerExitHandler,
            public IPointerDownHandler,
            public IPointerUpHandler,
            public IPointerClickHandler,
            public IDropHandler {
  DESCRIBE(Ear, Component)
 public:
  // Belongs to the fixture and has to be set before the first event, since Note writes through it
  // unchecked.
  std::string* heard = nullptr;
  // Does nothing by default, so a press can call it without asking; a test puts in what shall
  // happen in the midst of a press.
  std::function<void()> pressedDown = [] {};
  char name = 'a';
  int clicks = 0;
  // In points of the screen, not from its middle.
  Vec2 pressed{0};
  // One letter for the listener, then the word and a space, so a press on b reads "bdown ".
  void Note(const char* what) {
    *heard += name;
    *heard += what;
    *heard += ' ';
  }
  void OnPointerEnter(PointerEventData&) override { Note("+"); }
  void OnPointerExit(PointerEventData&) override { Note("-"); }
  void OnPointerDown(PointerEventData& data) override {
    Note("down");
    pressed = data.pressPosition;
    pressedDown();
  }
  void OnPointerUp(PointerEventData&) override { Note("up"); }
  void OnPointerClick(PointerEventData& data) override {
    Note("click");
    clicks = data.clickCount;
  }
  void OnDrop(PointerEventData&) override { Note("drop"); }
};
// Apart from Ear, because having the drag handlers is what makes an object take a drag; a listener
// without this one leaves the drag to a parent. It writes under the name of the ear it was given,
// which must be set first.
class DragEar : public Component, public IBeginDragHandler, public IDragHandler, public IEndDragHandler {
  DESCRIBE(DragEar, Component)
 public:
  Ear* ear = nullptr;
  void OnBeginDrag(PointerEventData&) override { ear->Note("begin"); }
  void OnDrag(PointerEventData&) override { ear->Note("drag"); }
  void OnEndDrag(PointerEventData&) override { ear->Note("end"); }
};

class Controls : public CanvasTest {
 protected:
  void SetUp() override {
    CanvasTest::SetUp();
    // Fingers and keys that the test before left down must not reach this one.
    Input::Reset();
    events = GameObject::Create("events")->AddComponent<EventSystem>();
    Loop::Run(2);
  }
  // Places count from the middle of the screen.
  void Touch(TouchPhase phase, Vec2 at, int finger = 0) {
    // {10, 10} arrives as (410, 310). The frame after it makes the event system handle this phase
    // before the next one is sent.
    Input::SendTouch(finger, phase, at + Vec2(400, 300));
    Loop::Run(1);
  }
  void Tap(Vec2 at) {
    Touch(TouchPhase::Began, at);
    Touch(TouchPhase::Ended, at);
  }
  // The graphic is what a pointer can hit; the ear beside it hears of it. Later siblings lie in
  // front of earlier ones, and children in front of their parents.
  Ear* Listener(char name, Transform* parent, Vec2 size, Vec2 at) {
    auto* ear = Add<Graphic>(parent, size, at)->gameObject()->AddComponent<Ear>();
    ear->heard = &heard;
    ear->name = name;
    return ear;
  }
  // Takes what was heard and leaves the string empty, so the next check sees just what came after
  // this one.
  std::string Heard() { return std::exchange(heard, ""); }

  EventSystem* events = nullptr;
  std::string heard;
};

// The handler switches the event system off while it is still delivering the click. The tap must
// end without harm, and the next one must reach nobody.
TEST_F(Controls, AClickMaySwitchTheEventsOff) {
  Ear* ear = Listener('a', root, {100, 100}, {0, 0});
  ear->gameObject()->AddComponent<Button>()->OnClick += [&] { events->Enabled(false); };
  Tap({0, 0});
  EXPECT_FALSE(events->IsPointerOverGameObject(0));
  // What the first tap caused doesn't matter here.
  Heard();
  Tap({0, 0});
  EXPECT_EQ(Heard(), "");
}

TEST_F(Controls, PointersReachWhatLiesForemost) {
  Ear* a = Listener('a', root, {200, 200}, {0, 0});
  Ear* b = Listener('b', a->transform(), {50, 50}, {0, 0});
  Ear* cover = Listener('c', root, {200, 200}, {150, 0});
  Tap({10, 10});
  // b lies in a, so both are entered, the inner one first, but press and click go to b alone. The
  // other listener begins at x = 50 and isn't touched.
  EXPECT_EQ(Heard(), "b+ a+ bdown bup bclick b- a- ");
  EXPECT_EQ(b->pressed, Vec2(410, 310));
  EXPECT_TRUE(events->IsPointerOverGameObject(0));
  Tap({10, 10});
  // A second tap on the same spot soon after the first goes on counting.
  EXPECT_EQ(b->clicks, 2);
  Heard();
  Loop::Run(1);
  EXPECT_EQ(Heard(), "") << "the mouse, which a finger takes along, doesn't stay over it";
  // Let go elsewhere: no click.
  Touch(TouchPhase::Began, {60, 0});
  Touch(TouchPhase::Moved, {-60, 0});
  Touch(TouchPhase::Ended, {-60, 0});
  // At 60 both c, from 50 to 250, and a, from -100 to 100, lie under the finger, and c is in
  // front. At -60 there is just a. The release still goes to c, which was pressed, but being over
  // another object it makes no click.
  EXPECT_EQ(Heard(), "c+ cdown c- a+ cup a- ");
  Loop::Run(1);  // the mouse rests where the last finger left
  Touch(TouchPhase::Began, {-300, 200});
  EXPECT_FALSE(events->IsPointerOverGameObject(0));
  EXPECT_FALSE(events->IsPointerOverGameObject(kMouseLeft));
  Touch(TouchPhase::Ended, {-300, 200});

  std::vector<RaycastResult> hits;
  // The names of what is hit, from front to back. Whatever is hit needs an Ear, as the result of
  // GetComponent is used unchecked.
  auto under = [&](Vec2 at) {
    EventSystem::RaycastAll(at + Vec2(400, 300), hits);
    std::string names;
    for (auto& hit : hits) names += hit.gameObject->GetComponent<Ear>()->name;
    return names;
  };
  EXPECT_EQ(under({60, 0}), "ca");
  // A canvas inside that overrides the sorting goes before; groups and masks keep pointers out.
  auto* raised = a->gameObject()->AddComponent<Canvas>();
  // Sorted by itself, a comes before c, though it is the earlier sibling.
  raised->OverrideSorting(true);
  raised->SortingOrder(1);
  EXPECT_EQ(under({60, 0}), "ac");
  cover->gameObject()->AddComponent<CanvasGroup>()->BlocksRaycasts(false);
  EXPECT_EQ(under({60, 0}), "a");
  // b now covers -175 to -125, wholly outside its parent, and is hit nevertheless, because a
  // parent alone doesn't cut its children.
  b->gameObject()->transform()->rectTransform()->AnchoredPosition({-150, 0});
  EXPECT_EQ(under({-150, 0}), "b");
  // With the mask on a, what reaches beyond a can't be hit any more.
  a->gameObject()->AddComponent<RectMask2D>();
  EXPECT_EQ(under({-150, 0}), "");
}

TEST_F(Controls, DragsBeginBehindTheThresholdAndEndInADrop) {
  Ear* a = Listener('a', root, {100, 100}, {0, 0});
  a->gameObject()->AddComponent<DragEar>()->ear = a;
  Ear* b = Listener('b', a->transform(), {20, 20}, {0, 0});
  Listener('c', root, {100, 100}, {200, 0});
  Touch(TouchPhase::Began, {0, 0});
  // The threshold lies between the 8 points of this move and the 14 of the next; up to there it is
  // still a press.
  Touch(TouchPhase::Moved, {8, 0});
  EXPECT_EQ(Heard(), "b+ a+ bdown ");
  // Dragging the outer one takes the press from the inner one.
  Touch(TouchPhase::Moved, {14, 0});
  // 14 is outside b, which ends at 10, but inside a, which ends at 50. So b is left and loses its
  // press with an up and no click, while a begins to drag.
  EXPECT_EQ(Heard(), "b- abegin bup adrag ");
  Touch(TouchPhase::Moved, {200, 0});
  Touch(TouchPhase::Ended, {200, 0});
  // The drop reaches what is under the finger before the dragged object hears the end, so a target
  // can still ask what is being dragged.
  EXPECT_EQ(Heard(), "a- c+ adrag cdrop aend c- ");
  // What is destroyed in its own click hears no more, and nothing else breaks.
  b->gameObject()->AddComponent<Button>()->OnClick += [&] { DestroyNow(a->gameObject()); };
  Tap({0, 0});
  EXPECT_EQ(Heard(), "b+ a+ bdown bup bclick ");
}

TEST_F(Controls, WhatIsTakenAwayWasNotLetGo) {
  Ear* a = Listener('a', root, {100, 100}, {0, 0});
  a->gameObject()->AddComponent<DragEar>()->ear = a;
  Listener('c', root, {100, 100}, {200, 0});
  // Two ways to lose a finger in the midst of a drag: the input is reset, or the event system goes
  // off and on again.
  for (bool asleep : {true, false}) {
    Touch(TouchPhase::Began, {0, 0});
    Touch(TouchPhase::Moved, {200, 0});
    Heard();
    if (asleep) {
      Input::Reset();
      Loop::Run(1);
    } else {
      events->Enabled(false);
      events->Enabled(true);
    }
    // The press and the drag are closed for a, but c, over which the finger was, hears no drop.
    EXPECT_EQ(Heard(), "aup aend c- ");
    Touch(TouchPhase::Ended, {200, 0});
    // The real end of the touch comes late and must not close anything for a a second time.
    // Looking for the letter also finds a stray "drag".
    EXPECT_EQ(Heard().find("a"), std::string::npos);
  }
  Input::SendMouseMove({400, 300});
  Input::SendMouseButton(0, true);
  Loop::Run(1);
  Input::Reset();
  Loop::Run(1);
  // The same for the mouse: the button comes up without a click.
  EXPECT_EQ(Heard(), "a+ adown aup a- ");
  // What was hidden under a finger may be another one's by now.
  Touch(TouchPhase::Began, {0, 0});
  a->gameObject()->SetActive(false);
  Loop::Run(1);
  a->gameObject()->SetActive(true);
  Touch(TouchPhase::Ended, {0, 0});
  // After a has been hidden and shown again it is entered anew, but it gets neither the up nor the
  // click of the press from before.
  EXPECT_EQ(Heard(), "a+ adown a+ a- ");
}

TEST_F(Controls, ATouchThatClosesSomethingIsNotForWhatLiesBelow) {
  Listener('b', root, {100, 100}, {0, 0});
  Ear* tip = Listener('t', root, {100, 100}, {0, 0});
  tip->pressedDown = [&] {
    // Called from within the press: the tip is left and released at once, without a click, before
    // it moves off the screen.
    events->LetGoOf(*tip->gameObject());
    tip->transform()->rectTransform()->AnchoredPosition({900, 0});  // as a closed screen, which stays active
  };
  Touch(TouchPhase::Began, {0, 0});
  EXPECT_TRUE(events->IsPointerOverGameObject(0));
  Touch(TouchPhase::Ended, {0, 0});
  // b comes to lie under the finger and is entered and left, but hears no down, up or click from a
  // touch that began on the tip.
  EXPECT_EQ(Heard(), "t+ tdown t- tup b+ b- ");
  // A new touch is for b in full.
  Tap({0, 0});
  EXPECT_EQ(Heard(), "b+ bdown bup bclick b- ");
}

TEST_F(Controls, APressedButtonShowsAnotherSprite) {
  Ref<Sprite> own = new Sprite, pressed = new Sprite;
  auto* image = Add<Image>(root);
  image->Sprite(own);
  auto* button = image->gameObject()->AddComponent<Button>();
  button->Transition(Selectable::TransitionKind::SpriteSwap);
  button->Sprites({.pressed = pressed});
  // Handed to the button directly, so no event system and no frame take part.
  PointerEventData finger;
  button->OnPointerDown(finger);
  // The swap changes what is drawn and leaves the image's own sprite as it was set, so there is
  // something to return to.
  EXPECT_TRUE(image->Drawn() == pressed && image->Sprite() == own);
  // Switched off while pressed, it must not stay in the pressed looks.
  button->Enabled(false);
  EXPECT_EQ(image->Drawn(), own);
  DestroyNow(own);
  DestroyNow(pressed);
}

TEST_F(Controls, ButtonsAndTogglesAnswerWhereTheyMay) {
  int clicks = 0;
  auto* button = Add<Graphic>(root)->gameObject()->AddComponent<Button>();
  button->OnClick += [&] { ++clicks; };
  Tap({0, 0});
  EXPECT_EQ(clicks, 1);
  // The group sits above the button and shuts off what is below it. Then the button is shut off by
  // itself; neither tap may count.
  auto* group = root->gameObject()->AddComponent<CanvasGroup>();
  group->Interactable(false);
  Tap({0, 0});
  group->Interactable(true);
  button->Interactable(false);
  Tap({0, 0});
  EXPECT_EQ(clicks, 1);
  // The colour fades over some frames before it is the disabled one.
  Loop::Run(10);
  EXPECT_EQ(button->TargetGraphic()->Tint(), button->Colors().disabled);

  auto* one = Add<ToggleGroup>(root);
  std::string changes;
  std::vector<Toggle*> toggles;
  for (int i = 0; i < 2; ++i) {
    auto* toggle = Add<Graphic>(root, {40, 40}, {-200 + 50 * float(i), 0})->gameObject()->AddComponent<Toggle>();
    toggle->Group(one);
    // i is copied, because the handler outlives the loop; the string is the test's own.
    toggle->OnValueChanged += [&changes, i](bool on) { changes += Format("{0}{1} ", i, on ? "on" : "off"); };
    toggles.push_back(toggle);
  }
  toggles[0]->IsOn(true);
  toggles[0]->IsOn(true);
  Tap({-150, 0});
  // Setting a toggle that is already on tells nothing. The tap hits the second one, at -200 + 50,
  // and the one that goes off is heard before the one that goes on.
  EXPECT_EQ(changes, "0on 0off 1on ");
  Tap({-150, 0});  // the last one stays
  EXPECT_TRUE(toggles[1]->IsOn());
  // From now on the group may have none on.
  one->AllowSwitchOff(true);
  Tap({-150, 0});
  EXPECT_FALSE(toggles[1]->IsOn());

  for (size_t chosen : {1, 0, 0}) {  // out of sight, the later choice counts too, also of the one that was on, and in a copy
    root->gameObject()->SetActive(false);
    toggles[1 - chosen]->IsOn(true);
    toggles[chosen]->IsOn(true);
    // The copy is made while the page is still hidden, before anything has settled which of the
    // two stays on, so copy and original have to settle it for themselves once shown.
    for (GameObject* page : {GameObject::Instantiate(root->gameObject()), root->gameObject()}) {
      page->SetActive(true);
      auto shown = page->GetComponentsInChildren<Toggle>();
      EXPECT_TRUE(shown[chosen]->IsOn() && !shown[1 - chosen]->IsOn());
    }
  }
}

TEST_F(Controls, SlidersFollowTheFinger) {
  auto* slider = Add<Slider>(root, {200, 20});
  // Values are measured along the parent of the fill: 200 points from -100 to 100 for 0 to 10, so
  // x = 20 gives 120 / 200 * 10 = 6.
  auto* area = Node(slider->transform(), {200, 20});
  area->gameObject()->AddComponent<Graphic>();
  slider->FillRect(Node(area));
  slider->MaxValue(10);
  std::string values;
  slider->OnValueChanged += [&](float value) { values += Format("{0:0.#} ", value); };
  Touch(TouchPhase::Began, {0, 0});
  Touch(TouchPhase::Moved, {20, 0});
  Touch(TouchPhase::Began, {40, 0}, 1);
  Touch(TouchPhase::Moved, {10, 0});  // another finger has it now
  Touch(TouchPhase::Ended, {20, 0});
  Touch(TouchPhase::Ended, {40, 0}, 1);
  // The value was 7 from the second finger. 50 is held to 10, and the new maximum of 7.4 with
  // whole numbers brings it to 7. The 2 is set silently and so is missing below.
  slider->Value(6);
  slider->Value(50);
  slider->WholeNumbers(true);
  slider->MaxValue(7.4f);
  slider->SetValueWithoutNotify(2);
  EXPECT_EQ(values, "5 6 7 6 10 7 ");
  EXPECT_NEAR(slider->FillRect()->AnchorMax().x, 2 / 7.4f, 1e-5f);

  // The copy must move its own fill and leave the original's value alone.
  auto* copy = GameObject::Instantiate(slider->gameObject(), root)->GetComponent<Slider>();
  copy->Value(7);
  EXPECT_NEAR(copy->FillRect()->AnchorMax().x, 7 / 7.4f, 1e-5f);
  EXPECT_EQ(slider->Value(), 2);

  copy->FillRect(copy->rectTransform());  // by mistake
  copy->HandleRect(copy->rectTransform());
  copy->Value(3);
  EXPECT_EQ(copy->Value(), 3);
}

// The content hangs from the upper edge of its view, so its y is how far it has been scrolled: 0
// at the top, where the normalized position is 1, and 400 - 100 = 300 at the end, where it is 0.
class Scrolling : public Controls {
 protected:
  void SetUp() override {
    Controls::SetUp();
    scroll = Add<Graphic>(root, {100, 100})->gameObject()->AddComponent<ScrollRect>();
    content = Node(scroll->transform(), {100, 400});
    content->Anchors({0, 1}, {1, 1});
    content->Pivot({0.5f, 1});
    content->SizeDelta({0, 400});
    content->AnchoredPosition({0, 0});
    scroll->Content(content);
    scroll->Horizontal(false);
    // Listening starts after these frames, so changes made while the view is being set up aren't
    // counted.
    Loop::Run(2);
    scroll->OnValueChanged += [this](Vec2 value) {
      ++changes;
      last = value.y;
    };
  }
  ScrollRect* scroll = nullptr;
  RectTransform* content = nullptr;
  int changes = 0;
  float last = -1;
};

TEST_F(Scrolling, CoastsAndSpringsBack) {
  EXPECT_EQ(scroll->VerticalNormalizedPosition(), 1);
  Touch(TouchPhase::Began, {0, -40});
  // The first move begins the drag at -20 and shifts nothing; the other three shift 20 each, which
  // makes 60 points and three changes. The 5 sideways is ignored, as the view scrolls up and down
  // alone.
  for (float y : {-20, 0, 20, 40}) Touch(TouchPhase::Moved, {5, y});
  EXPECT_FLOAT_EQ(content->AnchoredPosition().y, 60);  // from where the drag began
  EXPECT_EQ(content->AnchoredPosition().x, 0);
  EXPECT_EQ(changes, 3);
  Touch(TouchPhase::Ended, {5, 40});
  float after = content->AnchoredPosition().y;
  // The frame of the release already coasts on.
  EXPECT_GT(after, 65);
  Loop::Run(300);
  EXPECT_GT(content->AnchoredPosition().y, after);
  // Exactly zero, not just small, or the view would go on reporting changes while it looks still.
  EXPECT_EQ(scroll->Velocity(), Vec2(0));
  int settled = changes;
  Loop::Run(10);
  EXPECT_EQ(changes, settled);

  // Pulled past the end it follows less and less, and comes back.
  scroll->VerticalNormalizedPosition(0);
  EXPECT_FLOAT_EQ(content->AnchoredPosition().y, 300);
  Touch(TouchPhase::Began, {0, -40});
  Touch(TouchPhase::Moved, {0, -20});
  Touch(TouchPhase::Moved, {0, 40});
  // The drag begins at -20 and goes 60 beyond the end at 300, of which 24.8 are followed.
  EXPECT_NEAR(content->AnchoredPosition().y, 324.8f, 0.1f);
  Touch(TouchPhase::Ended, {0, 40});
  Loop::Run(60);
  EXPECT_NEAR(content->AnchoredPosition().y, 300, 0.1f);
  EXPECT_NEAR(last, 0, 1e-3f);

  // More content ends the way back.
  Touch(TouchPhase::Began, {0, -40});
  // The finger rests at 40 for some frames before it lets go, so the release is no flick.
  for (float y : {-20, 40, 40, 40, 40}) Touch(TouchPhase::Moved, {0, y});
  Touch(TouchPhase::Ended, {0, 40});
  const float pulled = content->AnchoredPosition().y;
  // The end moves from 300 to 400, so the place it was pulled to, about 325, is now within the
  // content and there is nothing to return from.
  content->SizeDelta({0, 500});
  Loop::Run(60);
  EXPECT_NEAR(content->AnchoredPosition().y, pulled, 1);

  // So much less that none is left in view is there at once.
  for (TouchPhase phase : {TouchPhase::Moved, TouchPhase::Ended}) {
    content->SizeDelta({0, 500});
    scroll->VerticalNormalizedPosition(0);
    Touch(TouchPhase::Began, {0, 0});
    Touch(phase, {0, 20});
    // The view stood at 400, the end of content 500 high, and what is left ends at 250. After one
    // frame it is at the new end, 250 - 100 = 150, whether the finger still holds it or has let
    // go.
    content->SizeDelta({0, 250});
    Loop::Run(1);
    EXPECT_EQ(content->AnchoredPosition().y, 150);
    Touch(TouchPhase::Ended, {0, 20});
  }
  content->SizeDelta({0, 400});

  // A touch halts it, also on an item that takes drags itself.
  scroll->VerticalNormalizedPosition(1);
  auto* item = Add<Graphic>(content, {100, 400})->gameObject()->AddComponent<Slider>();
  Loop::Run(1);
  scroll->Velocity({0, 500});
  Touch(TouchPhase::Began, {0, 0});
  EXPECT_EQ(scroll->Velocity(), Vec2(0));
  Touch(TouchPhase::Ended, {0, 0});
  DestroyNow(item->gameObject());
  scroll->Velocity({0, 5000});
  // At 5000 a second this frame would carry it 1500 points; it stops at the end, 300.
  Loop::Run(1, 0.3f);
  EXPECT_EQ(content->AnchoredPosition().y, 300) << "a slow frame doesn't fling it out of view";

  scroll->StopMovement();
  scroll->MovementType(ScrollRect::MovementKind::Clamped);
  // The wheel goes to what lies under the mouse, so that has to be over the view first.
  Input::SendMouseMove({400, 300});
  Input::SendScroll({0, 500});
  Loop::Run(2);
  // From its end it is pushed up to the top and, being clamped, not a bit beyond.
  EXPECT_EQ(scroll->VerticalNormalizedPosition(), 1);
}

TEST_F(Scrolling, AnAreaThatGrowsUnderTheFingerKeepsItsPlace) {
  scroll->transform()->LocalScale(Vec3(0.5f));
  // 0 stands for the press, anything else for a move.
  for (float y : {0, 20}) Touch(y ? TouchPhase::Moved : TouchPhase::Began, {0, y});
  scroll->transform()->LocalScale(Vec3(1));
  Touch(TouchPhase::Moved, {0, 25});
  // The drag began at 20, so 25 gives 5. In the view's own units the start would have been 20 /
  // 0.5 = 40 and the finger now 25, which would throw the content back by 15.
  EXPECT_NEAR(content->AnchoredPosition().y, 5, 0.1f);
}

TEST_F(Scrolling, AFingerTakesTheContentFromWhereItIs) {
  auto place = [&] { return content->AnchoredPosition().y; };
  Touch(TouchPhase::Began, {0, 40});
  for (float y : {20, -40}) Touch(TouchPhase::Moved, {0, y});
  EXPECT_NEAR(place(), -24.8f, 0.1f);
  Touch(TouchPhase::Ended, {0, -40});
  const float back = place();  // on its way
  Touch(TouchPhase::Began, {0, 0});
  Touch(TouchPhase::Moved, {0, -20});
  Touch(TouchPhase::Moved, {0, -21});
  // The new drag begins at -20 and goes one point on. Starting from where the content is seen, it
  // must not pass through the resistance a second time.
  EXPECT_NEAR(place(), back, 6) << "it is caught there";

  scroll->VerticalNormalizedPosition(0.5f);  // by its screen, while the finger holds it
  Touch(TouchPhase::Moved, {0, -11});
  // The place set from outside, 150, becomes the new start; the finger then goes from -21 to -11,
  // 10 further.
  EXPECT_FLOAT_EQ(place(), 160);
  Touch(TouchPhase::Ended, {0, -11});
  // The leap to 150 was made by the program, so it must not count as speed of the finger.
  EXPECT_LT(std::abs(scroll->Velocity().y), 400) << "which is no flick";
}

// The first finger has moved the content by 20 when the second takes over and adds 20. From then
// on the first is ignored, its release doesn't end the drag, and the second adds another 20.
TEST_F(Scrolling, HandOverHandTheNewFingerLeads) {
  Touch(TouchPhase::Began, {0, -40});
  for (float y : {-20, 0}) Touch(TouchPhase::Moved, {0, y});
  EXPECT_FLOAT_EQ(content->AnchoredPosition().y, 20);
  Touch(TouchPhase::Began, {0, -40}, 1);
  for (float y : {-20, 0}) Touch(TouchPhase::Moved, {0, y}, 1);
  Touch(TouchPhase::Moved, {0, 5});
  EXPECT_FLOAT_EQ(content->AnchoredPosition().y, 40);
  Touch(TouchPhase::Ended, {0, 5});
  Touch(TouchPhase::Moved, {0, 20}, 1);
  EXPECT_FLOAT_EQ(content->AnchoredPosition().y, 60);
}

TEST_F(Scrolling, AFieldInTheContentTakesDragsOnceItIsWrittenInto) {
  auto* field = Add<Graphic>(content, {80, 400})->gameObject()->AddComponent<InputField>();
  // Whether the drag scrolled the view. The count is emptied on the way, so the next drag starts
  // from nothing.
  auto drag = [&] {
    Touch(TouchPhase::Began, {0, -40});
    for (float y : {-20, 0}) Touch(TouchPhase::Moved, {0, y});
    Touch(TouchPhase::Ended, {0, 0});
    return std::exchange(changes, 0) > 0;
  };
  EXPECT_TRUE(drag());
  EXPECT_FALSE(field->IsFocused());
  // The view coasts after the drag; its changes must be over before the count is cleared.
  Loop::Run(100);
  changes = 0;
  Tap({0, 0});
  EXPECT_TRUE(field->IsFocused());
  EXPECT_FALSE(drag());
}

TEST_F(Scrolling, BarsShowAndMoveTheView) {
  auto* bar = Add<Scrollbar>(root, {10, 100}, {60, 0});
  bar->Direction(BarDirection::BottomToTop);
  auto* handle = Add<Graphic>(bar->transform(), {0, 0})->rectTransform();
  bar->HandleRect(handle);
  scroll->VerticalScrollbar(bar);
  scroll->VerticalNormalizedPosition(0.5f);
  Loop::Run(1);
  // The handle shows which part is in view: 100 of 400.
  EXPECT_FLOAT_EQ(bar->Size(), 0.25f);
  EXPECT_FLOAT_EQ(bar->Value(), 0.5f);
  Touch(TouchPhase::Began, {60, 0});
  Touch(TouchPhase::Moved, {60, 15});
  // The handle takes 25 of the bar's 100 points, which leaves 75 to move in. 15 of them are 0.2,
  // so the value goes from 0.5 to 0.7, and 0.3 of the 300 is 90.
  EXPECT_NEAR(content->AnchoredPosition().y, 90, 0.1f);
}

TEST_F(Scrolling, WhatIsFilledOutOfSightShowsWhereItWasScrolledTo) {
  content->gameObject()->AddComponent<VerticalLayoutGroup>();
  content->gameObject()->AddComponent<ContentSizeFitter>()->VerticalFit(ContentSizeFitter::FitMode::PreferredSize);
  scroll->gameObject()->SetActive(false);
  Node(content, {100, 900});
  // The layout hasn't given the content its height of 900 yet, so the wish for the end has to be
  // kept until it has.
  scroll->VerticalNormalizedPosition(0);
  scroll->gameObject()->SetActive(true);
  Loop::Run(1);
  EXPECT_NEAR(scroll->VerticalNormalizedPosition(), 0, 0.01f);

  scroll->Enabled(false);  // no finger may scroll it, and its view is about to grow
  scroll->gameObject()->AddComponent<LayoutElement>()->PreferredHeight(300);
  scroll->gameObject()->AddComponent<ContentSizeFitter>()->VerticalFit(ContentSizeFitter::FitMode::PreferredSize);
  // The same while the view is still 100 high: once the layout makes it 300 the end lies
  // elsewhere, and the view has to be there.
  scroll->VerticalNormalizedPosition(0);
  Loop::Run(1);
  EXPECT_NEAR(scroll->VerticalNormalizedPosition(), 0, 0.01f);
}

TEST_F(Controls, InputFieldsTakeWhatTheyMay) {
  Font* font = Font::Load(kLatinFont);
  auto* field = Add<Graphic>(root, {120, 30})->gameObject()->AddComponent<InputField>();
  auto* label = Add<Text>(field->transform(), {100, 24});
  label->Font(font);
  label->FontSize(16);
  field->TextComponent(label);
  std::string changes, ended;
  field->OnValueChanged += [&](const std::string& text) { changes += text + "|"; };
  field->OnEndEdit += [&](const std::string& text) { ended += text + "|"; };
  auto type = [&](const char* text) {
    Input::SendText(text);
    Loop::Run(1);
  };
  // No field is selected, so this goes nowhere.
  type("lost");
  Tap({0, 0});
  EXPECT_TRUE(field->IsFocused());
  field->CharacterLimit(4);
  type("a\xF0\x9F\x98\x80");  // counts two
  // Of the four places one is left, so b gets in and c doesn't.
  type("bc");
  EXPECT_EQ(field->text(),
            "a\xF0\x9F\x98\x80"
            "b");
  Input::SendKey(Key::Left, true);
  Loop::Run(1);
  // The caret stands before the b, and one step back removes the emoji whole, not half of it.
  type("\b");
  EXPECT_EQ(field->text(), "ab");
  field->text("ab");
  field->Select(0, 1);
  type("x");
  type("\n");
  // The "ab" that was set by the program and didn't change the text isn't told again.
  EXPECT_EQ(changes,
            "a\xF0\x9F\x98\x80|a\xF0\x9F\x98\x80"
            "b|ab|xb|");
  EXPECT_EQ(ended, "xb|");
  EXPECT_FALSE(field->IsFocused());

  // Longer than the field: the part around the caret shows.
  field->CharacterLimit(0);
  field->text("a long line that has no room in this field");
  Tap({0, 0});
  EXPECT_TRUE(std::string_view(field->text()).ends_with(label->text()));
  EXPECT_LE(label->PreferredWidth(), 100);
  Input::SendKey(Key::Home, true);
  Loop::Run(1);
  EXPECT_TRUE(std::string_view(field->text()).starts_with(label->text()));
  Tap({-40, 0});  // on the second letter
  EXPECT_EQ(field->CaretPosition(), 1);
  label->rectTransform()->SizeDelta({60, 24});
  Loop::Run(1);
  EXPECT_LE(label->PreferredWidth(), 60);
  label->Font(nullptr);
  field->text("a long line that came before its font");
  // Without a font nothing could be measured when the text was set, so it has to be fitted to the
  // label once there is one.
  label->Font(font);
  Loop::Run(1);
  EXPECT_LE(label->PreferredWidth(), 60);
  field->CaretPosition(30);
  EventSystem::Current()->SetSelected(nullptr);
  // A field that has been left shows its beginning again, wherever the caret was.
  EXPECT_TRUE(std::string_view(field->text()).starts_with(label->text()));
  EXPECT_LE(label->PreferredWidth(), 60) << "also when it has been left";
  label->rectTransform()->SizeDelta({100, 24});
  for (const char* text : {"السلام عليكم London bridge يا صديقي", "an army السلام عليكم يا صديقي"}) {
    field->text(text);
    Tap({0, 0});
    for (int caret = 0; caret < 35; ++caret) {  // wherever it cuts a word whose letters join
      field->CaretPosition(caret);
      const float width = label->Generator().Extents().width;
      // More than 70, so that the room is used, and no more than the label's 100, with half a
      // point for rounding.
      EXPECT_TRUE(width > 70 && width <= 100.5f) << width << " at " << caret << " of " << text;
      EXPECT_TRUE(text[0] == 'a' || label->Generator().Lines()[0].leftward) << "also where it begins with London, at " << caret;
    }
    events->SetSelected(nullptr);
  }

  // Setting the text filters it as typing does. A minus counts in front alone, a second point or @
  // is dropped, and so is a line break in a field of one line.
  struct Case {
    InputField::Content content;
    const char *typed, *kept;
  };
  for (const Case& c : std::initializer_list<Case>{{InputField::Content::IntegerNumber, "-1.2-x3", "-123"},
                                                   {InputField::Content::DecimalNumber, "1.2.3", "1.23"},
                                                   {InputField::Content::Alphanumeric, "a-B 9é", "aB9"},
                                                   {InputField::Content::EmailAddress, "a b@c@d.e", "ab@cd.e"},
                                                   {InputField::Content::Pin, "12a", "12"},
                                                   {InputField::Content::Standard, "a\nb", "ab"}}) {
    field->ContentType(c.content);
    field->text(c.typed);
    EXPECT_EQ(field->text(), c.kept);
  }

  // With the keys of every other program; held ones go on.
  field->text("wolf 😀 and lion");
  Tap({0, 0});
  // Held keys come as further downs without an up between them, so `repeats` of 1 makes two steps.
  auto press = [&](Key key, int repeats = 0) {
    for (int i = 0; i <= repeats; ++i) {
      Input::SendKey(key, true);
      Loop::Run(1);
    }
    Input::SendKey(key, false);
    Loop::Run(1);
  };
  // It has been down since it was pressed further up.
  Input::SendKey(Key::Home, false);
  Loop::Run(1);
  // In Arabic a letter is reached at its right edge, and the key to the left goes on.
  field->text("an سلام");
  Tap({45, 0});
  EXPECT_EQ(field->CaretPosition(), 3);
  field->text("سلام");
  Tap({45, 0});
  EXPECT_EQ(field->CaretPosition(), 0);
  press(Key::Left, 1);
  EXPECT_EQ(field->CaretPosition(), 2);
  press(Key::Right);
  EXPECT_EQ(field->CaretPosition(), 1);
  Tap({-50, 0});
  EXPECT_EQ(field->CaretPosition(), 4);
  // A number within it goes on at its right end.
  field->text("س 12 س");
  const auto& one = label->Generator().Characters()[2];
  // Just inside the right edge of the 2, as both digits are equally wide. The letters around run
  // to the left, but the 3 must come behind the 2.
  Tap({one.x + 2 * one.width - 1, 0});
  type("3");
  EXPECT_EQ(field->text(), "س 123 س");

  // Up from line to line, though only one has room.
  field->LineType(InputField::Lines::MultiLineNewline);
  field->text("😀\nab\nab");
  // The emoji counts two, so the lines begin at 0, 3 and 6, and 8 is the end of the last one.
  field->CaretPosition(8);
  press(Key::Up);
  EXPECT_EQ(field->CaretPosition(), 5);
  press(Key::Up);
  EXPECT_EQ(field->CaretPosition(), 2) << "not in the midst of a character";
  field->LineType(InputField::Lines::SingleLine);

  // Emoji with a colour, a skin, a frame, a region and a family are one character each, and so are two flags in a row.
  field->text("a❤️👍🏽1️⃣🏴󠁧󠁢󠁷󠁬󠁳󠁿👨‍👩‍👧🇫🇷🇩🇪");
  // More than the text has, so the caret goes to its end. The seven steps left then pass the seven
  // characters behind the a.
  field->CaretPosition(100);
  press(Key::Left, 6);
  EXPECT_EQ(field->CaretPosition(), 1);

  field->text("wolf 😀 and lion");
  Input::SendKey(Key::Control, true);
  Loop::Run(1);
  // From the space behind "wolf" up to the l of "lion", the emoji's two places included.
  field->Select(4, 12);
  press(Key::X);
  EXPECT_EQ(field->text(), "wolflion");
  // Three steps from 4 put the caret at 1, behind the w, where the cut part goes in again.
  press(Key::Left, 2);
  press(Key::V);
  EXPECT_EQ(field->text(), "w 😀 and olflion");
  press(Key::A);
  press(Key::C);
  press(Key::Delete);
  press(Key::V);
  press(Key::V);
  EXPECT_EQ(field->text(), "w 😀 and olflionw 😀 and olflion");
  press(Key::Home);
  // Three times: the w, the space and the whole emoji.
  press(Key::Delete, 2);
  EXPECT_EQ(field->text(), " and olflionw 😀 and olflion");
  field->ContentType(InputField::Content::Password);
  press(Key::A);
  press(Key::X);
  press(Key::C);
  // Neither cut nor copy has touched the clipboard, which still holds what was copied before the
  // field became a password.
  EXPECT_EQ(Clipboard::Text(), "w 😀 and olflion") << "nobody reads a password";
  Input::SendKey(Key::Control, false);
  Loop::Run(1);
  EXPECT_EQ(label->text().find_first_not_of("*"), std::string::npos);
  events->SetSelected(nullptr);

  field->gameObject()->SetActive(false);
  // Copied while asleep, so the text it was copied with must not come back when it wakes.
  auto* row = GameObject::Instantiate(field->gameObject(), root)->GetComponent<InputField>();
  row->text("");
  row->gameObject()->SetActive(true);
  EXPECT_EQ(row->text(), "") << "it was emptied before it first showed";
  DestroyNow(font);
}

TEST_F(Controls, WhatIsComposedShowsInTheFieldAndBecomesTextOnceItIsChosen) {
  auto* field = Add<Graphic>(root, {120, 30})->gameObject()->AddComponent<InputField>();
  auto *label = Add<Text>(field->transform(), {100, 24}), *hint = Add<Text>(field->transform(), {100, 24});
  field->TextComponent(label);
  field->Placeholder(hint);
  std::string told;
  field->OnValueChanged += [&](const std::string& text) { told += text + "|"; };
  field->OnEndEdit += [&](const std::string& text) { told += "end " + text + "|"; };
  // Sends what is chosen first and then what is still being composed; an empty string there ends
  // the composing.
  auto compose = [](const char* composed, const char* text = "") {
    Input::SendText(text);
    Input::SendComposing(composed);
    Loop::Run(1);
  };
  Tap({0, 0});
  compose("ni hao");
  EXPECT_EQ(label->text(), "ni hao");
  EXPECT_FALSE(hint->Enabled());
  // While it is composed the label shows it, but the field's text is unchanged and nobody is told.
  EXPECT_EQ(field->text() + told, "");
  compose("", "你好");
  EXPECT_EQ(label->text(), "你好");
  field->CharacterLimit(3);
  field->Select(0, 1);
  compose("zai jian");
  EXPECT_EQ(label->text(), "zai jian好") << "in place of what is selected";
  compose("", "再见再见");
  // The selected character makes way, which leaves room for two of the four beside the one that
  // stays.
  EXPECT_EQ(field->text(), "再见好") << "as much as there is room for";
  field->CharacterLimit(0);
  compose("녕");
  events->SetSelected(nullptr);  // a tap on the button that sends it
  // The removal of the selection is told by itself, as "好". What was still being composed when the
  // field is left becomes text before the end is told, so a handler that sends the message gets it
  // complete.
  EXPECT_EQ(told, "你好|好|再见好|再见녕好|end 再见녕好|");
  EXPECT_EQ(label->text(), "再见녕好");
  Tap({0, 0});
  compose("ni");
  // Presses and releases the key, and tells whether others can see it come up in that frame.
  auto escape = [] {
    for (bool down : {true, false}) {
      Input::SendKey(Key::Escape, down);
      Loop::Run(1);
    }
    return Input::KeyUp(Key::Escape);
  };
  EXPECT_FALSE(escape()) << "nobody else hears of it";
  EXPECT_EQ(field->text(), "再见녕好") << "he has given it up";
  EXPECT_TRUE(escape()) << "outside the field";
  field->KeepsOnEscape(true);
  Tap({0, 0});
  compose("", "!");
  // A field that keeps its text on escape also lets others hear the key.
  EXPECT_TRUE(escape());
  EXPECT_EQ(field->text(), "!再见녕好") << "he goes on writing later";
}

TEST_F(Controls, DropdownsOpenAListOfTheirOptions) {
  auto* dropdown = Add<Graphic>(root, {100, 20}, {0, -250})->gameObject()->AddComponent<Dropdown>();
  auto* caption = Add<Text>(dropdown->transform());
  dropdown->CaptionText(caption);
  RectTransform* list = Node(dropdown->transform(), {100, 100});
  // Hangs from the lower edge of the dropdown by its own upper edge.
  list->Anchors({0, 0}, {1, 0});
  list->Pivot({0.5f, 1});
  list->SizeDelta({0, 100});
  auto* item = Add<Graphic>(Node(list, {100, 20}), {100, 20})->gameObject()->AddComponent<Toggle>();
  auto* itemText = Add<Text>(item->transform(), {100, 20});
  dropdown->ItemText(itemText);
  dropdown->Template(list);
  list->gameObject()->SetActive(false);
  dropdown->AddOptions({"one", "two", "three"});
  EXPECT_EQ(caption->text(), "one");
  // No option has this number, so it shows that nothing was chosen.
  int chosen = -1;
  dropdown->OnValueChanged += [&](int value) { chosen = value; };

  Tap({0, -250});
  ASSERT_TRUE(dropdown->List());
  auto items = dropdown->List()->GetComponentsInChildren<Toggle>();
  ASSERT_EQ(items.size(), 3u);
  // The template's toggle is in the copy too, but asleep, so it isn't found.
  EXPECT_TRUE(GameObject::Instantiate(dropdown->gameObject())->GetComponentsInChildren<Toggle>().empty()) << "a copy is closed";
  EXPECT_EQ(items[2]->gameObject()->GetComponentInChildren<Text>()->text(), "three");
  // No room below the screen's edge: it opens upwards.
  Loop::Run(1);
  // The screen ends at -300 and the dropdown's lower edge is at -260, so a list of 100 doesn't fit
  // below. Above it, the items lie higher than the upper edge at -240.
  Vec2 second = Vec2(items[1]->transform()->Position()) - Vec2(400, 300);
  EXPECT_GT(second.y, -240);
  Tap(second);
  EXPECT_EQ(chosen, 1);
  EXPECT_EQ(caption->text(), "two");
  EXPECT_FALSE(dropdown->List());
  Tap({0, -250});
  Tap({300, 200});  // elsewhere
  EXPECT_FALSE(dropdown->List());
  // Closing it this way chooses nothing.
  EXPECT_EQ(chosen, 1);

  auto* field = Add<Graphic>(root, {120, 30})->gameObject()->AddComponent<InputField>();
  field->OnEndEdit += [&](const std::string&) { dropdown->Hide(); };
  Tap({0, 0});
  // Opening takes the selection from the field, whose end of editing hides the dropdown while it
  // is still being shown. Neither the list nor what catches taps around it may be left over.
  dropdown->Show();
  EXPECT_FALSE(dropdown->List());
  Loop::Run(1);
  EXPECT_FALSE(root->Find("Blocker")) << "which would take the next tap";
  // The field is no longer being edited, so nothing interferes this time.
  dropdown->Show();
  EXPECT_TRUE(dropdown->List());
  dropdown->ClearOptions();
  EXPECT_FALSE(dropdown->List()) << "what it shows is no choice any more";
}

}  // namespace
