/*
 * Tests the small helpers of the widgets: the placing of head widgets, the mini-map's bindings,
 * dragging, slider colours, placeholders, billboards, groups, languages, template marks and the
 * static functions. The first test runs the job on bare arrays. The others build nodes below the
 * fixture's screen, drive them by touches, selection or Run, and look at the state that results.
 * Several copy a node in the middle of a change, since a copy must not inherit a passing state.
 */
#include <glm/gtc/matrix_transform.hpp>

#include "host/canvas/InputField.h"
#include "host/canvas/Slider.h"
#include "host/draw/SpriteRenderer.h"
#include "ui/widgets/WidgetTest.h"
#include "ui/widgets/helpers/ExportMarkers.h"
#include "ui/widgets/helpers/GameObjectHelper.h"
#include "ui/widgets/helpers/LocalizeControl.h"
#include "ui/widgets/helpers/MiniMapBinding.h"
#include "ui/widgets/helpers/SmallWidgets.h"
#include "ui/widgets/helpers/UI3DRefreshJob.h"
#include "ui/widgets/helpers/UIGroup.h"
#include "ui/widgets/helpers/UIPointData.h"

using namespace host;

namespace {

using Helpers = VkGUI::WidgetTest;

// The camera's height is 50 and the view distance 20 in all cases. A place of 0 stands for the
// middle of the screens' camera, x = 100.
TEST(HeadWidgets, ScaleAndPlaceFollowTheCamera) {
  struct {
    SceneUICalculationData widget;
    float scale;
    Vec2 place{0};
  } cases[] = {
      {{.InitDistances = 100, .MinScales = 1, .MaxScales = 3}, 2},
      {{.InitDistances = 0, .BaseYs = 50, .MinScales = 1, .MaxScales = 3}, 3},
      {{.InitDistances = 100, .MinScales = 1, .MaxScales = 2, .AutoCloses = true}, 0},
      {{.MinDistances = 25, .MaxDistances = 125, .MinScales = 1, .MaxScales = 3}, 2.5f},
      {{.UIWorldPositions = {4, 0, 0}, .UIFollowOffset = {1, 2, 0}, .MinScales = 1, .MaxScales = 1}, 1, {104, 1.6f}},
      {{.UIWorldPositions = {0, 0, 200}, .MinScales = 1, .MaxScales = 1}, 1, {0, -2000}},
      {{.MaxDises = 40,
        .MinDises = 0,
        .MaxOffsetYs = 10,
        .Radiuses = 5,
        .MaxScaleSizes = 2,
        .MinScaleSizes = 1,
        .ChangeRadiusOffsets = true,
        .FollowForward = {1, 0, 0}},
       1.5f,
       {96, 4}},
      {{.MaxDises = 20, .MinDises = 20, .MaxScaleSizes = 2, .MinScaleSizes = 1, .ChangeRadiusOffsets = true}, 2},
  };
  // The few cases run in a plain loop. 20,001 is over the limit for forking and leaves one record
  // for a last, short batch.
  for (size_t count : {std::size(cases), size_t(20'001)}) {
    std::vector<SceneUICalculationData> widgets;
    for (size_t i = 0; i < count; ++i) widgets.push_back(cases[i % std::size(cases)].widget);
    std::vector<Vec3> places(count), scales(count);
    // The world camera sees 10 units to each side of the origin, the screens' camera 8 to each side of x = 100.
    UI3DRefreshJob{glm::perspectiveRH(glm::radians(90.0f), 1.0f, 1.0f, 100.0f) * glm::translate(Mat4(1), {0, 0, -10}),
                   600,
                   600,
                   glm::translate(Mat4(1), {100, 0, 0}),
                   glm::scale(Mat4(1), {8, 8, 1}),
                   600,
                   600,
                   50,
                   20,
                   false,
                   widgets,
                   places,
                   scales}
        .Run();
    for (size_t i = 0; i < count; ++i) {
      const auto& one = cases[i % std::size(cases)];
      ASSERT_EQ(scales[i], Vec3(one.scale, one.scale, 1)) << i;
      ASSERT_LT(glm::distance(places[i], Vec3(one.place == Vec2(0) ? Vec2(100, 0) : one.place, 100)), 0.001f) << i;
    }
  }
}

TEST_F(Helpers, AMiniMapKnowsItsRenderersByKey) {
  auto* map = screen->AddComponent<MiniMapBinding>();
  auto *first = Add<SpriteRenderer>(screen, "first"), *second = Add<SpriteRenderer>(screen, "second");
  map->SetBinding("1", first);
  map->SetBinding("1", first);
  // Only another renderer for a known key is an error. The repeat before it passes silently.
  map->SetBinding("1", second);
  map->SetBinding("2", nullptr);
  EXPECT_EQ(log.Take(), "[MiniMapBinding.SetBinding] key exists: 1\n[MiniMapBinding.SetBinding] renderer is null: 2\n");
  // Put in past SetBinding, so the key stands there twice. The lookup table is filled in order,
  // and the later one wins.
  map->Bindings.insert(map->Bindings.end(), {{"3", first}, {"3", second}});
  EXPECT_TRUE(map->GetBindingItem("1")->renderer == first && map->GetBindingItem("3")->renderer == second);
  // The table was built by the lookups above, so this one gets into Bindings but isn't found.
  map->SetBinding("4", first);
  EXPECT_FALSE(map->GetBindingItem("4"));
}

TEST_F(Helpers, AButtonThatIsDraggedIsNotClicked) {
  GameObject* node = Panel(screen, "Loose");
  node->AddComponent<Button>()->OnClick += [&] { heard += "click"; };
  node->AddComponent<UIDragFree>();
  Drag({430, 300}, {490, 380});
  // Less than the 60 by 80 of the finger's way, because the offset is taken where the drag begins
  // and not where the finger went down.
  EXPECT_EQ(RectOf(node)->AnchoredPosition(), Vec2(45, 60));
  EXPECT_EQ(Heard(), "");
  Touch(TouchPhase::Began, {440, 360});
  // The first move of each finger begins its drag and takes a new offset, so the node stays where
  // it is.
  Touch(TouchPhase::Moved, {460, 360});
  Touch(TouchPhase::Began, {420, 340}, 1);
  Touch(TouchPhase::Moved, {440, 340}, 1);
  // The second finger has taken over pointer_, so this move is ignored.
  Touch(TouchPhase::Moved, {500, 300});
  // Copied in mid-drag, while the original's button is held. No finger will let go of the copy, so
  // it has to react at once.
  EXPECT_TRUE(GameObject::Instantiate(node)->GetComponent<Button>()->Interactable()) << "one that stays behind";
  Touch(TouchPhase::Ended, {500, 300});
  EXPECT_EQ(RectOf(node)->AnchoredPosition(), Vec2(45, 60)) << "the second finger has it";
  Touch(TouchPhase::Ended, {440, 340}, 1);
  EXPECT_EQ(Heard(), "");
  Tap(node);
  EXPECT_EQ(Heard(), "click");
  // A button that was off before the drag must not be switched on by its end.
  node->GetComponent<Button>()->Interactable(false);
  Drag({475, 360}, {430, 300});
  EXPECT_FALSE(node->GetComponent<Button>()->Interactable());
}

TEST_F(Helpers, ASliderBlendsItsColours) {
  auto* slider = Add<Slider>(screen, "Slider");
  auto* image = Add<Image>(slider->gameObject(), "Fill");
  slider->gameObject()->AddComponent<VkGUI::UISliderColors>()->colors = {{0.25f, 0, 0, 1}, {0.5f, 0, 0, 1}, {1, 0, 0, 1}};
  // Lets the slider go beyond 1, where the colours end.
  slider->MaxValue(2);
  // With three colours the place is twice the value. 0.75 gives 1.5, halfway between 0.5 and 1; 1
  // gives 2, the last colour; 1.5 gives 3, which is outside and falls back to the first.
  for (auto [value, red] : {std::pair(0.0f, 0.25f), {0.75f, 0.75f}, {1, 1}, {1.5f, 0.25f}}) {
    slider->Value(value);
    // The first round lets the component start, which finds the image and begins to listen to the
    // slider.
    Run(0);
    EXPECT_EQ(image->Color().r, red) << value;
  }
}

TEST_F(Helpers, APlaceholderGoesWhileItsEmptyFieldIsSelected) {
  auto* field = Add<InputField>(screen, "Field");
  field->Placeholder(Add<Image>(field->gameObject(), "Hint"));
  field->gameObject()->AddComponent<InputFieldPlace>();
  EventSystem::Current()->SetSelected(field->gameObject());
  EXPECT_FALSE(field->Placeholder()->gameObject()->ActiveSelf());
  // The original's placeholder is hidden at this moment, but the copy isn't selected and must show
  // its own.
  GameObject* copy = GameObject::Instantiate(field->gameObject(), screen->transform());
  EXPECT_TRUE(copy->GetComponent<InputField>()->Placeholder()->ActiveAndEnabled());
  field->text("sent");
  EventSystem::Current()->SetSelected(nullptr);
  // The node of the placeholder is active again, but the field itself keeps it from being drawn
  // over the text. Once the text is cleared, it shows without another event.
  EXPECT_FALSE(field->Placeholder()->ActiveAndEnabled());
  field->text("");
  EXPECT_TRUE(field->Placeholder()->ActiveAndEnabled());
  EventSystem::Current()->SetSelected(field->gameObject());
  // Closing the panel disables the field's component, which brings the placeholder back.
  screen->SetActive(false);
  screen->SetActive(true);
  EXPECT_TRUE(field->Placeholder()->ActiveAndEnabled()) << "its panel was closed meanwhile";
}

TEST_F(Helpers, ABillboardFacesTheCameraOnceOrAlways) {
  for (bool once : {true, false}) {
    auto* board = GameObject::Create("board")->AddComponent<SlgGame::LookAtCamera>();
    board->lookAtCamera = camera;
    board->lookOnlyOnAwake = once;
    camera->transform()->Position({5, 0, 0});
    Run(0);
    camera->transform()->Position({-5, 0, 0});
    Run(0);
    // Both boards saw the camera at x = 5 first. Only the one that looks in each round has turned
    // to -5.
    EXPECT_NEAR(board->transform()->Forward().x, once ? 1 : -1, 0.001f);
  }
  auto* board = GameObject::Create("board")->AddComponent<SlgGame::LookAtCamera>();
  // This camera is destroyed after the first round. The board then has to find the main one, which
  // still stands at x = -5 from the loop above.
  board->lookAtCamera = GameObject::Create("last map's")->AddComponent<Camera>();
  Run(0);
  DestroyNow(board->lookAtCamera->gameObject());
  camera->gameObject()->Tag("MainCamera");
  Run(0);
  EXPECT_NEAR(board->transform()->Forward().x, -1, 0.001f);
}

TEST_F(Helpers, AGroupSwitchesEachMemberOnce) {
  auto* group = screen->AddComponent<SlgGame::UIGroup>();
  GameObject *stays = Node(screen, "stays"), *leaves = Node(screen, "leaves"), *gone = Node(screen, "gone");
  // One node is added twice, yet a single removal must take it out. Another is destroyed while it
  // is still a member, and the switch must cope with that.
  for (GameObject* node : {stays, leaves, leaves, gone}) group->AddGameObject(node);
  group->RemoveGameObject(leaves);
  DestroyNow(gone);
  group->SetActive(false);
  EXPECT_TRUE(!stays->ActiveSelf() && leaves->ActiveSelf());
}

TEST_F(Helpers, ANodeShowsInItsLanguages) {
  int language = 10;
  auto* control = Add<VkGUI::LocalizeControl>(screen, "Node");
  // Bit 40 can't be reached by a shift of 32 bits. It is there to show what the numbers from 31 on
  // do.
  control->LanguageFlag = 1 << 10 | int64_t(1) << 40;
  UI::Externals::GetCurrentLanguage = [&] { return SystemLanguage(language); };
  // 40 wraps to bit 8, which isn't set, and 42 to bit 10, which is. 31 gives the sign bit, which
  // widens to all bits from 31 up and so meets bit 40.
  for (auto [number, shows] : {std::pair(11, false), {10, true}, {40, false}, {42, true}, {31, true}}) {
    language = number;
    UI::Externals::OnLanguageChanged();
    EXPECT_EQ(control->gameObject()->ActiveSelf(), shows) << number;
  }
  language = 11;
  UI::Externals::OnLanguageChanged();
  // Copied while hidden. The copy must wake to subscribe and then hide itself, or the next change
  // wouldn't reach it.
  GameObject* copy = GameObject::Instantiate(control->gameObject(), screen->transform());
  EXPECT_FALSE(copy->ActiveSelf());
  language = 10;
  UI::Externals::OnLanguageChanged();
  EXPECT_TRUE(copy->ActiveSelf()) << "it has heard of the next one, too";
  // The function refers to a local variable of this test and must not outlive it.
  UI::Externals::GetCurrentLanguage = nullptr;
}

TEST_F(Helpers, TemplatesKeepPlacesAndMarks) {
  GameObject* node = Node(Node(Node(screen, "Canvas (Environment)"), "Top"), "Node");
  auto* lines = node->AddComponent<UILineData>();
  lines->localPoints = lines->localEulerAngles = lines->localScales = {{1, 2, 3}};
  // The lists differ from the plain fields above, and the checks expect theirs: a quarter turn and
  // a scale of 2.
  lines->localEulerAnglesList = {{0, 0, 90}};
  lines->localScaleList = {Vec3(2)};
  lines->sizeList = {{30, 4}};
  lines->CopyToRectTransform(0, RectOf(node));
  EXPECT_TRUE(RectOf(node)->LocalPosition() == Vec3(1, 2, 3) && RectOf(node)->LocalScale() == Vec3(2));
  EXPECT_TRUE(RectOf(node)->Size() == Vec2(30, 4) && RectOf(node)->Right().y > 0.99f);

  GameObject* leaf = Node(node, "Leaf");
  auto* tag = leaf->AddComponent<WaitAppendUIBindingTemlateTag>();
  // Without a root the path ends below the environment canvas, whose name doesn't appear in it.
  EXPECT_EQ((tag->Reset(), tag->UIPath), "Top:Node:Leaf");
  EXPECT_EQ((tag->ReCreatePath(node->transform()), tag->UIPath), "Node:Leaf");
  // Inactive nodes have to be listed as well.
  leaf->SetActive(false);
  EXPECT_THAT(node->AddComponent<SlgGame::DisableExportCode>()->IgnoreUI(),
              testing::ElementsAre(node->transform(), leaf->transform(), node->transform()));
}

TEST_F(Helpers, RectanglesMasksAndLists) {
  Run(0);
  // The node's middle is 100 above that of an 800 by 600 screen, so its top is at 420 from below,
  // or 180 from above.
  EXPECT_EQ(SlgGame::GameObjectHelper::GetRectInGuiSpace(RectOf(Node(screen, "Node", {100, 40}, {0, 100}))),
            (Rect{350, 180, 100, 40}));
  EXPECT_TRUE(CommonUtils::GetMask("") == 0 && CommonUtils::GetMask("1x10") == 10);
  std::vector<int> list{1}, more{2, 1, 2};
  // The second 2 is dropped too, since the first has been appended by then.
  CommonUtils::CopyFrom(&list, &more, true);
  // A list appended to itself ends, because the count is taken before the loop.
  CommonUtils::CopyFrom(&list, &list, false);
  EXPECT_THAT(list, testing::ElementsAre(1, 2, 1, 2));
}

}  // namespace
