/*
 * Builds small trees of rectangles and checks where they end up. A changed setting on a group or
 * element only marks the layout, so the checks on groups come after Loop::Run(1), which plays a
 * frame, or after Layout::RebuildNow, which works at once. Plain rectangles follow their anchors
 * without either of the two.
 */
#include "host/canvas/CanvasTest.h"
#include "host/canvas/LayoutElement.h"
#include "host/canvas/LayoutGroup.h"

using namespace host;

namespace {

class LayoutTest : public CanvasTest {
 protected:
  // Left, top, width and height of a child inside its parent.
  static Vec4 Place(const RectTransform* child) {
    const RectTransform* parent = child->Parent()->rectTransform();
    Rect rect = child->RectIn(*parent);
    // Rectangles count y upward, the expected values count downward from the parent's top, so the
    // top is the distance between the two upper edges.
    return {rect.x - parent->Rect().x, parent->Rect().yMax() - rect.yMax(), rect.width, rect.height};
  }
};

TEST_F(LayoutTest, RectanglesHangOnTheirAnchors) {
  RectTransform* parent = Node(root, {200, 100});
  RectTransform* child = Node(parent);
  child->Anchors({0, 0}, {1, 1});
  child->OffsetMin({10, 20});
  child->OffsetMax({-30, -5});
  // The offsets are measured from the stretched anchors, so the size follows the parent: 200 - 10
  // - 30 = 160 wide and 100 - 20 - 5 = 75 high. With the parent at 300 by 200 it becomes 260 by
  // 175.
  EXPECT_EQ(Place(child), Vec4(10, 5, 160, 75));
  RectTransform* inner = Node(child, {20, 20});
  inner->Anchors({1, 1}, {1, 1});
  parent->SizeDelta({300, 200});
  EXPECT_EQ(Place(child), Vec4(10, 5, 260, 175));
  // The middle of the square lies on the child's upper right corner: 260 - 10 = 250 from the left,
  // and 10 above the top.
  EXPECT_EQ(Place(inner), Vec4(250, -10, 20, 20));

  // Whoever sets the local position moves the anchored one along.
  inner->LocalPosition(inner->LocalPosition() + Vec3(-7, 3, 2));
  EXPECT_EQ(inner->AnchoredPosition3D(), Vec3(-7, 3, 2));
  parent->SizeDelta({200, 100});
  EXPECT_EQ(inner->AnchoredPosition3D(), Vec3(-7, 3, 2));

  // Another parent: either the place in the world stays, or that on the anchors.
  RectTransform* other = Node(root, {50, 50}, {200, 200});
  Vec3 before = inner->Position();
  inner->Parent(other);
  EXPECT_LT(glm::distance(inner->Position(), before), 1e-3f);
  inner->AnchoredPosition({1, 2});
  inner->Parent(child, false);
  EXPECT_EQ(inner->AnchoredPosition(), Vec2(1, 2));
  // The child is 160 wide again, so the square starts at 160 - 10 + 1 = 151, and 2 higher than the
  // -10 from before.
  EXPECT_EQ(Place(inner), Vec4(151, -12, 20, 20));

  // A clone finds its places below its new parent.
  GameObject* copy = GameObject::Instantiate(child->gameObject(), other);
  // The offsets are kept, not the size: in a parent of 50 by 50 that leaves 50 - 40 = 10 and 50 -
  // 25 = 25.
  EXPECT_EQ(Place(copy->transform()->rectTransform()), Vec4(10, 5, 10, 25));
}

TEST_F(LayoutTest, GroupsShareTheirRoom) {
  struct Child {
    float min, preferred, flexible;
  };
  struct Case {
    const char* what;
    float width;
    bool control, expand;
    TextAnchor alignment;
    std::vector<Child> children;
    std::vector<Vec2> expected;  // left and width; the padding is 10 left and 5 right, the spacing 5
  };
  // With padding and spacing the first, third and fourth cases prefer 50 + 30 + 20 = 100, which
  // leaves 100 over: for the one flexible child, for the space on the left, or as 50 for each. In
  // the second the least is 40, so a width of 60 is (60 - 40) / (100 - 40) = 1/3 of the way: 10 +
  // 40/3 and 10 + 20/3. In the last each share is 40 + 50 = 90, and a child of 40 lies 25 inside
  // it.
  const Case cases[] = {
      {"preferred sizes, then the rest to the flexible one",
       200,
       true,
       false,
       TextAnchor::UpperLeft,
       {{10, 50, 0}, {10, 30, 1}},
       {{10, 50}, {65, 130}}},
      {"less room: all shrink alike towards their least",
       60,
       true,
       false,
       TextAnchor::UpperLeft,
       {{10, 50, 0}, {10, 30, 0}},
       {{10, 23.333334f}, {38.333332f, 16.666666f}}},
      {"room left over lies by the alignment",
       200,
       true,
       false,
       TextAnchor::UpperRight,
       {{0, 50, 0}, {0, 30, 0}},
       {{110, 50}, {165, 30}}},
      {"expanding children share what is left",
       200,
       true,
       true,
       TextAnchor::UpperLeft,
       {{0, 50, 0}, {0, 30, 0}},
       {{10, 100}, {115, 80}}},
      {"sizes of their own stay, in the middle of their share",
       200,
       false,
       true,
       TextAnchor::UpperCenter,
       {{0, 0, 0}, {0, 0, 0}},
       {{35, 40}, {130, 40}}},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.what);
    auto* group = Add<HorizontalLayoutGroup>(root, {c.width, 40});
    group->Padding({10, 5, 0, 0});
    group->Spacing(5);
    group->ChildControlWidth(c.control);
    group->ChildForceExpandWidth(c.expand);
    group->ChildAlignment(c.alignment);
    std::vector<RectTransform*> children;
    for (const Child& child : c.children) {
      // The 40 by 40 counts only where the group doesn't control the width; there the wishes set
      // below are not asked for.
      auto* element = Add<LayoutElement>(group->transform(), {40, 40});
      element->MinWidth(child.min);
      element->PreferredWidth(child.preferred);
      element->FlexibleWidth(child.flexible);
      children.push_back(element->rectTransform());
    }
    Loop::Run(1);
    for (size_t i = 0; i < children.size(); ++i) {
      EXPECT_NEAR(Place(children[i]).x, c.expected[i].x, 0.01f) << i;
      EXPECT_NEAR(Place(children[i]).z, c.expected[i].y, 0.01f) << i;
    }
  }
}

TEST_F(LayoutTest, GridsFillTheirCellsFromACorner) {
  auto* grid = Add<GridLayoutGroup>(root, {230, 300});
  grid->CellSize({50, 20});
  grid->Spacing({10, 5});
  std::vector<RectTransform*> cells;
  for (int i = 0; i < 5; ++i) cells.push_back(Node(grid->transform()));
  auto places = [&] {
    Layout::RebuildNow(grid->rectTransform());
    std::vector<Vec2> found;
    for (auto* cell : cells) found.push_back(Vec2(Place(cell)));
    return found;
  };
  using Places = std::vector<Vec2>;
  // Four cells of 50 with three gaps of 10 take exactly 230, so the fifth opens the next line, 20
  // + 5 down.
  EXPECT_EQ(places(), (Places{{0, 0}, {60, 0}, {120, 0}, {180, 0}, {0, 25}}));
  // The count stays at its default of 2, so five cells make three lines: 3 * 25 - 5 = 70 high.
  grid->Constraint(GridConstraint::FixedColumnCount);
  EXPECT_EQ(places(), (Places{{0, 0}, {60, 0}, {0, 25}, {60, 25}, {0, 50}}));
  EXPECT_EQ(grid->PreferredHeight(), 70);
  grid->StartCorner(GridLayoutGroup::Corner::LowerRight);
  // The order is mirrored within the block of 2 by 3 cells, not within the whole grid, so the
  // first cell lies at 60, 50 and the empty place is the upper left one.
  EXPECT_EQ(places(), (Places{{60, 50}, {0, 50}, {60, 25}, {0, 25}, {60, 0}}));
  grid->StartAxis(GridLayoutGroup::Axis::Vertical);
  grid->StartCorner(GridLayoutGroup::Corner::UpperLeft);
  grid->Constraint(GridConstraint::FixedRowCount);
  // Two rows, filled downward: the fifth cell opens the third column.
  EXPECT_EQ(places(), (Places{{0, 0}, {0, 25}, {60, 0}, {60, 25}, {120, 0}}));
}

// A list of texts grows with its rows, and what hangs on it hears of it, all before the same frame is drawn.
TEST_F(LayoutTest, SizesRiseFromTheDeepestAndFallFromTheTop) {
  auto* outer = Add<VerticalLayoutGroup>(root, {100, 10});
  outer->ChildControlHeight(true);
  outer->ChildForceExpandHeight(false);
  outer->gameObject()->AddComponent<ContentSizeFitter>()->VerticalFit(ContentSizeFitter::FitMode::PreferredSize);
  auto* inner = Add<VerticalLayoutGroup>(outer->transform());
  inner->Padding({0, 0, 3, 4});
  inner->ChildControlHeight(true);
  inner->ChildForceExpandHeight(false);
  auto* row = Add<LayoutElement>(inner->transform());
  row->PreferredHeight(20);
  // Outside the groups' reach, yet its size follows theirs.
  RectTransform* plain = Node(inner->transform());
  plain->gameObject()->AddComponent<LayoutElement>()->IgnoreLayout(true);
  plain->Anchors({0, 0}, {1, 1});
  plain->SizeDelta({0, 0});
  auto* far = Add<HorizontalLayoutGroup>(Node(plain)->transform());
  // Takes the group out of the rectangle that Node(plain) put in between, so that it stretches
  // over plain itself.
  far->rectTransform()->Parent(plain, false);
  far->rectTransform()->Anchors({0, 0}, {1, 1});
  far->rectTransform()->SizeDelta({0, 0});
  far->ChildControlHeight(true);
  RectTransform* last = Node(far->transform());

  Loop::Run(1);
  // The row's 20 and the inner padding of 3 + 4. The far group expands its child by default, so
  // that one gets the full height too.
  EXPECT_EQ(outer->rectTransform()->Size().y, 27);
  EXPECT_EQ(last->Size().y, 27);
  row->PreferredHeight(50);
  Add<LayoutElement>(inner->transform())->PreferredHeight(10);
  Loop::Run(1);
  EXPECT_EQ(outer->rectTransform()->Size().y, 67);
  EXPECT_EQ(last->Size().y, 67);
  row->gameObject()->SetActive(false);
  Layout::RebuildNow(outer->rectTransform());
  EXPECT_EQ(outer->rectTransform()->Size().y, 17);

  // What counts is the row's own switch, not whether it can be seen. The first round turns it on
  // below a hidden group: 50 + 10 + 7 = 67. The second turns it off with the root hidden as well:
  // 10 + 7 = 17.
  for (GameObject* hidden : {outer->gameObject(), root->gameObject()}) {
    hidden->SetActive(false);
    row->gameObject()->SetActive(!row->gameObject()->ActiveSelf());
    Layout::RebuildNow(outer->rectTransform());
    EXPECT_EQ(outer->rectTransform()->Size().y, row->gameObject()->ActiveSelf() ? 67 : 17) << "as it will be when it shows";
  }
}

// A list shows its rows as it is laid out, and one of them may find that the screen must go.
TEST_F(LayoutTest, WhatIsLaidOutMayDestroyItself) {
  struct Leaver : UIBehaviour, ILayoutSelfController {
    // Strikes in the middle of a rebuild, with the vertical pass still to come. From here on the
    // rebuild must not call anything on this object.
    void SetLayoutHorizontal() override { DestroyNow(gameObject()); }
    void SetLayoutVertical() override {}
  };
  for (bool shown : {true, false}) {
    // The Ref doesn't keep the object alive; it turns false once the object is destroyed.
    Ref<GameObject> list = Add<Leaver>(root)->gameObject();
    list->AddComponent<LayoutElement>();
    list->SetActive(shown);
    Layout::RebuildNow(list->transform()->rectTransform());
    EXPECT_FALSE(list);
  }
}

TEST_F(LayoutTest, ARowThatGrowsPushesTheNext) {
  auto* list = Add<VerticalLayoutGroup>(root, {100, 100});
  list->ChildForceExpandHeight(false);
  RectTransform *first = Node(list->transform(), {100, 20}), *second = Node(list->transform(), {100, 20});
  Loop::Run(1);
  // The list isn't marked by hand: the child's new size has to bring the rebuild, since the list
  // places its rows by the heights they have.
  first->SetSize(1, 50);
  Loop::Run(1);
  EXPECT_EQ(Place(second), Vec4(0, 50, 100, 20));

  // Also one that takes its size from what it holds.
  auto* picture = first->gameObject()->AddComponent<LayoutElement>();
  first->gameObject()->AddComponent<ContentSizeFitter>()->VerticalFit(ContentSizeFitter::FitMode::PreferredSize);
  // The list places its rows before the fitter below it sets the new height. The fitter's mark
  // then brings a second rebuild, still within the one frame. A height of 0 is a real wish here,
  // unlike one below 0.
  for (float height : {0.0f, 30.0f, 70.0f}) {
    picture->PreferredHeight(height);
    Loop::Run(1);
    EXPECT_EQ(Place(second), Vec4(0, height, 100, 20));
  }
}

}  // namespace
