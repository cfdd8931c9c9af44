/*
 * Checks that switching looks changes nodes as the looks say, mostly by calling SetState, stepping
 * frames with Run and reading the nodes back. The first test loads a whole template and goes
 * through GameUIState and GameGroup; the others build a small card by hand and fill runtimeStates
 * themselves. Many waits are chosen against the length of a tween or clip: a shorter one catches
 * it halfway, a longer one finds it over. The last test covers the way from edited states to
 * runtime ones.
 */
#include "ui/framework/UIState.h"

#include "host/animation/Animation.h"
#include "resources/testing/ResourcesTest.h"
#include "ui/framework/UITest.h"
#include "ui/framework/controls/GameLabel.h"
#include "ui/widgets/tween/TweenPlace.h"

using namespace VlkGame;
using host::GameObject;

namespace {

// stateIndex 1 is "open", so the card is in that state before a test sets one. All three children
// are in defaults, so a look that doesn't mention one of them hides it. Glow fades for 0.25 s
// after a delay of 0.25 s, so "open" takes 0.5 s in all.
const char* kCard = R"({
  "components": {
    "RectTransform": {}, "Canvas": {"sortingOrder": 1},
    "UIState": {
      "stateIndex": 1, "defaults": ["Lock", "Title", "Glow"],
      "runtimeStates": [
        {"stateName": "locked", "stateEnable": [{"gameObject": "Lock"}, {"gameObject": "Title", "enable": false}],
         "statePos": [{"gameObject": "Title", "anchoredPosition": [5, 6, 0], "sizeDelta": [50, 20]}],
         "stateTextMesh": [{"gameObject": "Title", "color": [1, 0, 0, 1], "isChangeContent": true, "content": "Locked"}]},
        {"stateName": "open", "stateTween": [{"tweener": "Glow", "playFinishHide": true}]},
        {"stateName": "rattle", "stateAnim": [{"gameObject": "Lock"}]}
      ]
    },
    "UIStateGroup": {"states": [{"stateName": "all", "stateItems": [{"state": "", "selectName": "open"}]}, {"stateName": "none"}]}
  },
  "children": [
    {"name": "Lock", "active": false,
     "components": {"RectTransform": {}, "Animation": {"clip": "Rattle.asset", "playAutomatically": false}}},
    {"name": "Title", "components": {"RectTransform": {}, "Text": {"fontSize": 30}}},
    {"name": "Glow", "components": {"RectTransform": {}, "Image": {}, "TweenAlpha": {"duration": 0.25, "delay": 0.25, "to": 0}}}
  ]
})";

// Grows from 1 to 2 in half a second, so a scale above 1.2 after 0.25 s shows that the clip is
// playing.
const char* kRattle = R"({"AnimationClip": {"tracks": [
  {"kind": "Scale", "keys": [{"time": 0, "value": [1, 1, 1]}, {"time": 0.5, "value": [2, 2, 2]}]}]}})";

class States : public UITest {};

TEST_F(States, EachNodeLooksAsItsStateSays) {
  Velkin::Resources::ResourcesTest resources({{"ui/Card.prefab", kCard}, {"ui/Rattle.asset", kRattle}});
  UI::Externals::LayerDefUI = UI::Externals::LayerDefEffect = 5;
  frames.Start();
  UI::ShowUI("Card.prefab");
  // Loading goes on over several steps, so the frame can be fetched only once the manager reports
  // it loaded.
  ASSERT_TRUE(resources.Run([&] { return frames.IsUILoaded("Card.prefab"); }));
  GameObject* root = UI::GetFrame("Card.prefab")->gameObject();
  auto node = [&](const char* name) { return root->transform()->Find(name)->gameObject(); };
  auto card = GameUIComponent::Make<GameUIState>(root, nullptr, nullptr);
  EXPECT_EQ(card->currentState(), "open");
  std::string heard;
  auto done = [&] { heard += "done "; };

  EXPECT_TRUE(card->SetState("locked", done));
  // "locked" has no tweens or clips, so its callback runs before SetState returns.
  EXPECT_EQ(heard, "done ");
  auto* title = node("Title")->GetComponent<host::Text>();
  // Title is switched off by its enable entry, yet its place and text entries show it again. Glow
  // isn't mentioned and, being in defaults, is hidden.
  EXPECT_TRUE(node("Lock")->ActiveSelf() && node("Title")->ActiveSelf() && !node("Glow")->ActiveSelf());
  // The text entry gives no fontSize, so the label keeps the 30 of the template.
  EXPECT_TRUE(title->text() == "Locked" && title->FontSize() == 30 && title->Color() == host::Color(1, 0, 0, 1));
  EXPECT_EQ(title->rectTransform()->AnchoredPosition(), Vec2(5, 6));
  // A name that isn't there changes neither the nodes' state name nor `heard`: the callback is
  // dropped, as the later checks of `heard` show.
  EXPECT_FALSE(card->SetState("unknown", done));
  EXPECT_EQ(card->currentState(), "locked");
  // A callback may set a state itself. The inner call is the later one, so its name has to remain
  // when the outer call returns.
  card->SetState("locked", [&] { card->SetState("rattle"); });
  EXPECT_EQ(card->currentState(), "rattle");

  auto all = GameUIComponent::Make<GameGroup>(root, nullptr, nullptr);
  // The same for groups: "none" has no items and is done at once, and its callback moves on to
  // "all", which opens the card.
  EXPECT_TRUE(all->SetGroup("none", [&] { all->SetGroup("all", done); }));
  EXPECT_EQ(all->currentState(), "all");
  EXPECT_TRUE(!node("Lock")->ActiveSelf() && !node("Title")->ActiveSelf() && node("Glow")->ActiveSelf());
  // 0.4 s is 13 frames of 1/32 s, about 0.41 s, and Glow still needs until 0.5 s. The next 10
  // frames bring it to about 0.72 s: now the callback has run and the node is off.
  Run(0.4f);
  EXPECT_EQ(heard, "done ");
  Run(0.3f);
  EXPECT_EQ(heard, "done done ");
  EXPECT_FALSE(node("Glow")->ActiveSelf());

  heard = "";
  card->SetState("rattle", done);
  Run(0.25f);
  EXPECT_TRUE(heard.empty() && node("Lock")->transform()->LocalScale().x > 1.2f);
  Run(0.4f);
  EXPECT_EQ(heard, "done ");
  card = nullptr;
  all = nullptr;
  frames.Dispose();
}

// A card with a panel that can shrink to nothing.
class PanelStates : public States {
 protected:
  // Five empty looks, for the tests to fill by index. The tween starts disabled, so the panel
  // keeps its full size until a look or a hide sets it going.
  void SetUp() override {
    States::SetUp();
    card = GameObject::CreateWith<host::RectTransform>("Card");
    look = card->AddComponent<UIState>();
    look->runtimeStates.resize(5);
    panel = Panel(card, "Panel");
    shrink = panel->AddComponent<VkGUI::TweenScale>();
    shrink->to = host::Vec3(0);
    shrink->duration = 0.25f;
    shrink->Enabled(false);
  }
  GameObject *card = nullptr, *panel = nullptr;
  UIState* look = nullptr;
  VkGUI::TweenScale* shrink = nullptr;
};

// Looks 0 and 1 are two ways to hide: by switching the node off, where the OnHide style plays the
// shrinking, and by a tween entry that hides at its end. Looks 2 to 4 mention the panel in an
// image, clip or place entry, which has to bring it back active and at scale 1.
TEST_F(PanelStates, WhatOneLookHidesTheNextShowsWhole) {
  shrink->style = VkGUI::UITweener::Style::OnHide;
  look->runtimeStates[0].stateEnable = {{.gameObject = panel, .enable = false}};
  look->runtimeStates[1].stateTween = {{.tweener = panel, .playFinishHide = true}};
  look->runtimeStates[2].stateImage = {{.gameObject = panel}};
  look->runtimeStates[3].stateAnim = {{.gameObject = panel}};
  look->runtimeStates[4].statePos = {{.gameObject = panel}};
  for (int hides : {0, 1})
    for (int shows : {2, 3, 4, 2})
      for (float after : {0.1f, 0.5f}) {
        // Waiting 0.1 s takes four frames, 0.125 s, and stops halfway through the 0.25 s of
        // shrinking; 0.5 s leaves the panel already hidden.
        look->SetState(hides);
        Run(after);
        // Copied in the middle of the farewell, the new card must know its own panel's tweens, or
        // its next look couldn't undo them.
        GameObject* copy = GameObject::Instantiate(card);
        look->SetState(shows);
        copy->GetComponent<UIState>()->SetState(shows);
        // Longer than the tween, so one that was left running would have shrunk or hidden the
        // panel by the time of the check.
        Run(0.5f);
        for (host::Transform* one : {panel->transform(), copy->transform()->Child(0)})
          EXPECT_TRUE(one->gameObject()->ActiveSelf() && one->LocalScale() == host::Vec3(1)) << hides << shows << after;
        host::DestroyNow(copy);
      }
}

// One look hides a panel after it or its badge has slid aside; the next has them at their places again.
TEST_F(PanelStates, WhatOneLookSlidOutTheNextFindsInItsPlace) {
  // A child of the panel, reached because inclueChild is true by default.
  GameObject* badge = Panel(panel, "Badge");
  for (GameObject* node : {panel, badge}) {
    auto* slide = node->AddComponent<VkGUI::TweenPosition>();
    slide->duration = 0.25f;
    slide->to = host::Vec3(200, 0, 0);
  }
  look->runtimeStates[0].stateTween = {{.tweener = panel, .playFinishHide = true}};
  look->runtimeStates[1].statePos = {{.gameObject = badge, .anchoredPosition = {50, 0, 0}}};
  look->runtimeStates[1].stateImage = {{.gameObject = panel}};
  auto at = [](GameObject* node) { return node->transform()->rectTransform()->AnchoredPosition().x; };
  for (bool shownMeanwhile : {false, true}) {
    look->SetState(0);
    Run(0.5f);
    EXPECT_FALSE(panel->ActiveSelf());
    // In the second round something else shows the panel and moves it to 30 before the next look.
    // That place is newer than the farewell and must stay, so x is 30 and not 0. The badge is at
    // 50 in both rounds, from its own place entry.
    if (shownMeanwhile) {
      panel->SetActive(true);
      panel->transform()->rectTransform()->AnchoredPosition({30, 0});
    }
    look->SetState(1);
    EXPECT_EQ(std::pair(at(panel), at(badge)), std::pair(shownMeanwhile ? 30.0f : 0, 50.0f));
  }
}

// With the card inactive the callback comes at once, but the farewell is still due: it plays when
// the card is shown, and then hides the panel. If another look has shown the panel in between, the
// farewell is called off.
TEST_F(PanelStates, WhatALookPlaysOnAHiddenTabWaitsForThePlayer) {
  look->runtimeStates[0].stateTween = {{.tweener = panel, .playFinishHide = true}};
  look->runtimeStates[1].stateImage = {{.gameObject = panel}};
  for (bool showsAgain : {false, true}) {
    // The first round ends with the panel hidden, so the second has to switch it on again.
    panel->SetActive(true);
    card->SetActive(false);
    bool done = false;
    look->SetState(0, [&] { done = true; });
    EXPECT_TRUE(done) << "nobody waits for what can't be seen";
    if (showsAgain) look->SetState(1);
    card->SetActive(true);
    Run(0.5f);
    EXPECT_EQ(panel->ActiveSelf(), showsAgain);
  }
  EXPECT_EQ(panel->transform()->LocalScale(), host::Vec3(1));
}

// Forward, back, forward again: a tween that has reached one end must start properly for the next
// look. Half a second into a tween of one second the scale is near 0.5; one stuck at an end would
// give 0 or 1, outside the 0.25 allowed. The further second lets it finish before the next look.
TEST_F(PanelStates, APanelFoldsAnewAfterItWasUnfolded) {
  shrink->duration = 1;
  look->runtimeStates[0].stateTween = {{.tweener = panel}};
  look->runtimeStates[1].stateTween = {{.tweener = panel, .isTweenForwardOrReverse = false}};
  for (int state : {0, 1, 0}) {
    look->SetState(state);
    Run(0.5f);
    EXPECT_NEAR(panel->transform()->LocalScale().x, 0.5f, 0.25f) << state;
    Run(1);
  }
}

// OnShow destroys the node while SetState is still working on it, so the tween and clip entries
// mustn't use the node or its tweens after showing it.
TEST_F(States, WhatAStateShowsMayDestroyItsNode) {
  struct Passing : GameUIComponent {
    void OnShow(const std::any&) override { host::DestroyNow(gameObject); }
  };
  auto* root = GameObject::CreateWith<host::RectTransform>("Card");
  auto* look = root->AddComponent<UIState>();
  look->runtimeStates.resize(2);
  for (int state : {0, 1}) {
    GameObject* icon = Node(root, "Icon");
    // Hidden at first, so that it is the look that shows it and thereby calls OnShow.
    icon->SetActive(false);
    if (state == 0) look->runtimeStates[0].stateTween = {{.tweener = icon}};
    else look->runtimeStates[1].stateAnim = {{.gameObject = icon}};
    const UIState::Control controls[] = {GameUIComponent::Make<Passing>(icon, nullptr, nullptr)};
    look->Bind(controls);
    EXPECT_TRUE(look->SetState(state));
    // No child left proves that OnShow really ran; otherwise the test would pass without trying
    // anything.
    EXPECT_EQ(root->transform()->ChildCount(), 0) << state;
  }
  host::Destroy(root);
}

// What a template's author edits becomes what the game reads, entry by entry; one without a target does nothing.
TEST_F(States, EditedStatesAreExported) {
  auto* root = GameObject::CreateWith<host::RectTransform>("Card");
  auto* title = GameObject::CreateWith<host::RectTransform>("Title", root->transform());
  title->AddComponent<host::Text>();
  auto* look = root->AddComponent<UIState>();
  UIState::State locked{.stateName = "locked"};
  // One entry without a target, which has to survive the export and do nothing.
  locked.stateEnable.resize(1);
  locked.statePos = {{.rectTransform = title->GetComponent<host::RectTransform>(), .anchoredPosition = {5, 6, 0}}};
  locked.stateTextMesh = {{.gameObject = title, .isChangeContent = true, .content = "Locked", .fontSize = 20}};
  look->states = {locked};

  locked.stateTextMesh[0].Set();
  EXPECT_EQ(title->GetComponent<host::Text>()->text(), "Locked");
  // Emptied again, so that the text found after SetState can only come from the exported look.
  title->GetComponent<host::Text>()->text("");

  look->PostProcess();
  EXPECT_TRUE(look->states.empty());
  EXPECT_TRUE(look->SetState("locked"));
  EXPECT_EQ(title->GetComponent<host::Text>()->text(), "Locked");
  EXPECT_EQ(title->GetComponent<host::RectTransform>()->AnchoredPosition(), Vec2(5, 6));
  host::Destroy(root);
}

}  // namespace
