/*
 * Runs the layout widgets for a frame and reads back where things lie, how large they are or what
 * they show. The tests of arcs and grids share a fixture that tops up a group's children and
 * writes their places as a string in child order, so an expectation reads like a list of cells.
 * The others build small trees by hand, change one setting at a time and run again, so each step
 * also checks that a change takes effect on a widget already laid out.
 */
#include "ui/widgets/WidgetTest.h"
#include "ui/widgets/layout/CurveLayoutGroup.h"
#include "ui/widgets/layout/DropdownEx.h"
#include "ui/widgets/layout/GridLayoutGroups.h"
#include "ui/widgets/layout/SizeFitters.h"
#include "ui/widgets/layout/ToggleEx.h"

using namespace VkGUI;
using FitMode = host::ContentSizeFitter::FitMode;

namespace {

class Layouts : public WidgetTest {
 protected:
  // The middles of so many children, from the group's top left corner and downward, in cells of 100.
  std::string Places(host::LayoutGroup* group, int count) {
    while (group->transform()->ChildCount() < count) Node(group->gameObject(), "Cell");
    // The places are current only after a frame has run the layout.
    Run(0);
    std::string places;
    for (host::Transform* child : group->transform()->Children()) {
      // Flips y to count downward and takes off half a cell, so that a middle at (50, -150)
      // becomes 0,1.
      glm::ivec2 at = glm::round((child->rectTransform()->AnchoredPosition() * Vec2(1, -1) - 50.0f) / 100.0f);
      places += Format("{0},{1} ", at.x, at.y);
    }
    return places;
  }
};

TEST_F(Layouts, CellsLieOnAnArc) {
  auto* group = Add<CurveLayoutGroup>();
  group->AngleStep(90);
  EXPECT_EQ(Places(group, 3), "0,-2 -2,0 2,0 ");
  // An even number has no cell in the middle, so four at steps of 90 stand half a step off the
  // axes.
  EXPECT_EQ(Places(group, 4), "1,-1 -1,-1 1,1 -1,1 ");
  group->startCorner(CurveLayoutGroup::Corner::DownToUpper);
  EXPECT_EQ(Places(group, 4), "0,-2 2,0 0,2 -2,0 ");
}

TEST_F(Layouts, CellsSnakeToTheLeft) {
  auto* group = Add<CustomGridLayoutGroup>({100, 500});
  group->row(3);
  EXPECT_EQ(Places(group, 7), "0,0 0,1 0,2 -1,2 -1,1 -1,0 -2,0 ");
  group->startCorner(CustomGridLayoutGroup::Corner::DownToUpper);
  // Child 6 begins at the lower edge, 500 - 100 = 400 down, hence 0,4; child 0 comes last, in the
  // third column.
  EXPECT_EQ(Places(group, 7), "-2,4 -1,4 -1,3 -1,2 0,2 0,3 0,4 ");
}

TEST_F(Layouts, AGridOpensAGap) {
  auto* group = Add<BagTipsGridLayoutGroup>({200, 300});
  group->TipsIndex(2);
  group->CustomHeight(200);
  // Without the gap children 2 to 4 would lie in rows 1, 1 and 2; 200 is two cells, so they come
  // to 3, 3 and 4.
  EXPECT_EQ(Places(group, 5), "0,0 1,0 0,3 1,3 0,4 ");
  EXPECT_EQ(group->PreferredHeight(), 300);
  group->TipsIndex(-1);
  EXPECT_EQ(Places(group, 5), "0,0 1,0 0,1 1,1 0,2 ");
}

TEST_F(Layouts, FittersFollowTheirContent) {
  auto* content = Add<host::LayoutElement>();
  content->LayoutPriority(0);
  auto* fitter = content->gameObject()->AddComponent<ContentSizeFitterEx>();
  fitter->HorizontalFit(FitMode::PreferredSize);
  fitter->minSize = {50, 0};
  fitter->padding = {20, 0};
  auto* reporter = content->gameObject()->AddComponent<LayoutContentSizeFitter>();
  reporter->HorizontalFit(FitMode::PreferredSize);
  // The bounds apply before the padding of 20: 1400 is cut to the default 1000, and 10 is raised
  // to 50.
  for (auto [asked, given] : {std::pair(1400.0f, 1020), {300, 320}, {10, 70}}) {
    content->PreferredWidth(asked);
    Run(0);
    EXPECT_EQ(fitter->rectTransform()->Size(), Vec2(given, 100));
    // The reporter passes the wish on without bounds or padding. Its height stays -1, as only the
    // width has a fit.
    EXPECT_EQ(Vec2(reporter->PreferredWidth(), reporter->PreferredHeight()), Vec2(asked, -1));
  }

  auto* row = Add<host::HorizontalLayoutGroup>();
  row->ChildControlWidth(true);
  row->ChildForceExpandWidth(false);
  auto* bubble = Add<LayoutContentSizeFitter>({100, 100}, row->gameObject());
  auto* words = Add<host::LayoutElement>({100, 100}, bubble->gameObject());
  bubble->HorizontalFit(FitMode::PreferredSize);
  bubble->RectTransform(words->rectTransform());
  for (float wide : {50, 80}) {
    words->PreferredWidth(wide);
    Run(0);
    EXPECT_EQ(bubble->rectTransform()->Size().x, wide);
  }
}

TEST_F(Layouts, OnlyTheChosenEntryShowsItsOwnLabel) {
  auto* dropdown = Panel(screen, "Dropdown")->AddComponent<DropdownEx>();
  GameObject *list = Node(dropdown->gameObject(), "List"), *entry = Panel(Node(list, "Content"), "Entry", {100, 20});
  entry->AddComponent<host::Toggle>();
  list->SetActive(false);
  dropdown->Template(list->transform()->rectTransform());
  dropdown->ItemText(Node(entry, "own")->AddComponent<host::Text>());
  dropdown->AddOptions(std::vector<std::string>{"a", "b"});
  dropdown->Value(1);
  // Closes the list and runs a frame first, so that each tap opens it anew with the labels set by
  // then.
  auto open = [&] {
    dropdown->Hide();
    Run(0);
    Tap(dropdown->gameObject());
    std::string shown;
    for (auto* text : dropdown->List()->GetComponentsInChildren<host::Text>()) shown += text->Name() + " " + text->text() + ", ";
    return shown;
  };
  // A label that is not on the entry is reported in the log, and the entry not chosen then shows
  // no text.
  dropdown->unSelectItemText = Node(screen, "Stray", {10, 10}, {200, 0})->AddComponent<host::Text>();
  EXPECT_EQ(open(), "own b, ");
  EXPECT_THAT(log.Take(), testing::HasSubstr("The UnselectItem Text must be on the item"));
  dropdown->unSelectItemText = Node(entry, "other")->AddComponent<host::Text>();
  EXPECT_EQ(open(), "other a, own b, ");
}

TEST_F(Layouts, AToggleSwapsItsLooks) {
  auto* toggle = Add<ToggleEx>();
  toggle->nodeShow = Add<host::Image>()->rectTransform();
  toggle->nodeHide = Add<host::Image>()->rectTransform();
  toggle->hideGraphic = Add<host::Image>();
  Run(0);
  toggle->OnValueChanged = nullptr;  // as a list does that gives the row to the next entry
  for (bool on : {false, true, false}) {
    // Goes on through the setter that notifies and off through the silent one: both have to change
    // the looks.
    on ? toggle->IsOn(on) : toggle->SetIsOnWithoutNotify(on);
    EXPECT_EQ(std::tuple(toggle->nodeShow->gameObject()->ActiveSelf(), toggle->nodeHide->gameObject()->ActiveSelf(),
                         toggle->hideGraphic->Tint().a),
              std::tuple(on, !on, on ? 0.0f : 1.0f));
  }
}

}  // namespace
