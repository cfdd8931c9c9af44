// A closed screen stays active out of sight, and what was going on there must not go on.
#include "host/canvas/Dropdown.h"
#include "host/canvas/InputField.h"
#include "host/timeline/BuiltInTracks.h"
#include "host/timeline/PlayableDirector.h"
#include "ui/framework/FramesTest.h"
#include "ui/widgets/input/DragEventTriggerListener.h"

using namespace VlkGame;
using host::GameObject;
using host::TouchPhase;
using VkGUI::EventTriggerListener;

namespace {

class ClosedScreens : public FramesTest {
 protected:
  // Shows the screen; returns its copy of the node.
  GameObject* Shown(const char* screen, const char* node) {
    // Looks in the frame that is shown and not in the template built by Panel, since listeners and
    // touches have to reach the live node.
    GameObject* found = UI::ShowUI(screen)->Frame->GetCtrl(node);
    Run(0.1f);
    return found;
  }
};

TEST_F(ClosedScreens, AButtonThatIsHeldStopsWithTheLastPotion) {
  Panel(a, "Use");
  AddFades(a, 0, 0.5f);
  int potions = 0;
  // Added once for both rounds, so the screen shown in the second has to be the same one with its
  // listeners intact. A press that went on after closing would push the count below zero.
  EventTriggerListener::Get(Shown("A.prefab", "Use"))->onLongPress += [&](GameObject*) {
    if (--potions == 0) UI::HideUI("A.prefab");
  };
  // With one potion the press itself closes the screen; with five, the repeats of the long press
  // do.
  for (int left : {1, 5}) {  // the first goes with the press itself
    GameObject* use = Shown("A.prefab", "Use");
    potions = left;
    Touch(TouchPhase::Began, Middle(use));
    Run(5);
    EXPECT_EQ(potions, 0);
    // Lifts the finger away from the button, so that the next round begins with a fresh press.
    Touch(TouchPhase::Ended, {10, 10});
  }
}

TEST_F(ClosedScreens, AnItemThatIsCarriedIsNotDroppedIntoTheNext) {
  Panel(a, "Item");
  Panel(b, "Bin", {800, 600});
  GameObject* item = Shown("A.prefab", "Item");
  VkGUI::DragEventTriggerListener::GetDragToDrop(item, item, false, false)->parameter = std::string("sword");
  const Vec2 at = Middle(item);
  Touch(TouchPhase::Began, at);
  // Holding still for this long is what starts the drag here; the finger does not move until the
  // next screen is open.
  Run(2);
  EXPECT_TRUE(VkGUI::DragEventTriggerListener::PointDragObject.has_value());
  UI::HideUI("A.prefab");
  // No frame runs in between: closing itself has to let go of the item.
  EXPECT_FALSE(VkGUI::DragEventTriggerListener::PointDragObject.has_value());
  bool dropped = false;
  EventTriggerListener::Get(Shown("B.prefab", "Bin"))->onDrop += [&](const std::any&) { dropped = true; };
  // The finger stays down across the change of screens, then moves and lifts over the large bin.
  // That would be a drop if the item were still carried.
  Touch(TouchPhase::Moved, at + Vec2(30, 0));
  Touch(TouchPhase::Ended, at + Vec2(30, 0));
  EXPECT_FALSE(dropped);
}

TEST_F(ClosedScreens, AFieldTakesNoMoreTextAndAChoiceIsFolded) {
  Panel(a, "Field")->AddComponent<host::InputField>();
  GameObject* node = Panel(a, "Choice", {100, 20}, {0, 200});
  GameObject* list = Panel(node, "List");
  // A dropdown builds its list from a template, and the template needs a toggle to serve as the
  // item.
  Panel(list, "Item")->AddComponent<host::Toggle>();
  node->AddComponent<host::Dropdown>()->Template(list->transform()->rectTransform());
  auto* choice = Shown("A.prefab", "Choice")->GetComponent<host::Dropdown>();
  auto* field = Shown("A.prefab", "Field")->GetComponent<host::InputField>();
  Tap(field->gameObject());
  EXPECT_TRUE(field->IsFocused());
  choice->Show();
  EXPECT_TRUE(choice->List());
  // Asked for again, so that the field is active and the list open at the same moment when the
  // screen closes.
  field->ActivateInputField();
  UI::HideUI("A.prefab");
  EXPECT_FALSE(field->IsFocused() || choice->List());
}

TEST_F(ClosedScreens, WhoHearsThatTheWritingEndedMayKeepThem) {
  AddFades(a, 0, 0.5f);
  Panel(a, "Field")->AddComponent<host::InputField>();
  auto* field = Shown("A.prefab", "Field")->GetComponent<host::InputField>();
  // Closing ends the editing, so this handler runs in the middle of HideUI and shows the very
  // screen that is being hidden.
  field->OnEndEdit += [](const std::string&) { UI::ShowUI("A.prefab"); };
  field->ActivateInputField();
  Run(0);
  UI::HideUI("A.prefab");
  Run(1);
  // A second is longer than the fade of 0.5. Full alpha shows that the closing did not carry on
  // after the screen was asked for again.
  EXPECT_EQ(AlphaOf(UI::GetFrame("A.prefab")), 1);
}

// Its opening begins before it has shown for the first time.
class ChestUI : public UILogicBase {
 public:
  host::PlayableDirector* Opening() const { return Frame->GetCtrl("Lid")->GetComponent<host::PlayableDirector>(); }
  void OnInit() override { Opening()->Play(); }
};
REGISTER_UI("Chest.prefab", ChestUI);

// Starts the director on its own node each time the node is enabled, so a screen that was switched
// off plays again when it returns.
class PlaysWhenItWakes : public host::Component {
  DESCRIBE(PlaysWhenItWakes, host::Component)

 protected:
  void OnEnable() override { GetComponent<host::PlayableDirector>()->Play(); }
};

TEST_F(ClosedScreens, AnOpeningEndsWithItsChestAndTheNextOneBeginsAnew) {
  Ref<host::TimelineAsset> asset = new host::TimelineAsset;
  asset->AddTrack<host::ActivationTrack>("Lid").AddClip<host::ActivationPlayableAsset>(0, 3);
  auto* authored = Panel(Template("Chest.prefab", 100), "Lid")->AddComponent<host::PlayableDirector>();
  authored->Asset(asset);
  // Leaves Play as the only thing that starts the timeline.
  authored->playOnAwake = false;
  auto* opening = static_cast<ChestUI*>(UI::ShowUI("Chest.prefab"))->Opening();
  Run(1);
  EXPECT_NEAR(opening->Time(), 1, 0.1);

  // Called while the chest is closing: the handler opens it again and restarts the timeline that
  // has just been stopped.
  opening->stopped += [](host::PlayableDirector* ended) {
    UI::ShowUI("Chest.prefab");
    ended->Play();
  };
  UI::HideUI("Chest.prefab");
  EXPECT_TRUE(UI::GetFrame("Chest.prefab")->IsOpen());
  Run(2);
  // Two seconds since the restart. Had the old run gone on, the time would be at 3, the end of the
  // clip.
  EXPECT_NEAR(opening->Time(), 2, 0.1);
  // Otherwise the next HideUI would open the chest again.
  opening->stopped = nullptr;

  opening->gameObject()->AddComponent<PlaysWhenItWakes>();
  UI::HideUI("Chest.prefab");
  Run(20);  // by now it is switched off
  UI::ShowUI("Chest.prefab");
  Run(1);
  // One second after the chest returned, the time is 1, so the opening began from zero and did not
  // resume.
  EXPECT_NEAR(opening->Time(), 1, 0.1);
  host::DestroyNow(asset);
}

}  // namespace
