/*
 * Plays the board's screen from simulated touches and checks what the player would see, hear and
 * set off. The fixture serves prefabs and skeletons from memory, opens a level on a screen of 1000
 * by 1000 and writes what the hooks are told into one string. A test opens a board, drags, lets go
 * and compares that string, then lets time pass before it looks at skins, animations, positions
 * and node counts. Later tests close, hide or replace the screen in the middle of things, or let
 * loading fail. Frames and waits matter throughout, since objects and skeletons come some frames
 * after they are asked for.
 */
#include "engine/core/AtRestart.h"
#include "facade/Audio.h"
#include "facade/CardBattle.h"
#include "facade/Link.h"
#include "host/canvas/Canvas.h"
#include "host/canvas/EventSystem.h"
#include "host/canvas/GraphicRaycaster.h"
#include "host/canvas/Image.h"
#include "host/canvas/RectTransform.h"
#include "host/device/Screen.h"
#include "host/window/Input.h"
#include "puzzle/PuzzleTest.h"
#include "puzzle/spine/SpineTest.h"
#include "puzzle/view/DisplayChip.h"
#include "puzzle/view/DisplayChipBroken.h"
#include "puzzle/view/FlyEffects.h"
#include "puzzle/view/InitLinkGame.h"
#include "puzzle/view/TipPath.h"
#include "resources/manager/StandardResourceManager.h"
#include "ui/framework/Window.h"
#include "ui/widgets/input/EventTriggerListener.h"

namespace Assets::AOTAssembly::Game::Link {
namespace {

using host::GameObject;
using host::TouchPhase;
using host::Vec3;
using testing::HasSubstr;
using Hooks = SlgGame::Facade::Link;
using Chess::Common::SpineManager;
using Chess::Common::SpineStage;

constexpr const char* kLight = DisplayLevel::LightBuffRes;

// The bonus chip's skeleton is broken where a test asks for that.
SpineStage::Files Content(bool bonusLoads) {
  const std::string
      plain = R"({"components": {"RectTransform": {}, "TweenScale": {"enabled": false, "duration": 0.1}}})",
      figure =
          R"({"components": {"RectTransform": {}, "Canvas": {}, "SkeletonGraphic": {"data": "figure.asset", "raycastTarget": false}}})";
  std::vector<uint8_t> level = PuzzleTest::Setting({"rr"})->Bytes();
  return {{"puzzle/chip.prefab", R"({"components": {"RectTransform": {"size": [120, 120]}, "Image": {}, "ChipData": {},
                                                    "TweenScale": {"enabled": false, "duration": 0.1}}})"},
          {"puzzle/Cell.prefab", plain},
          {"puzzle/chipLine.prefab", plain},
          {std::string("puzzle/") + kLight, plain},
          {"puzzle/UIEffect_Line_icon_shikuai_baodian.prefab", plain},
          {"puzzle/UIEffect_Line_icon_shikuai_suilie.prefab", plain},
          {"puzzle/Line_icon_qiu.prefab", figure},
          {"puzzle/Line_icon_x3x5x9.prefab", bonusLoads ? figure : "[]"},
          {"puzzle/Line_icon_gezi.prefab", figure},
          {"puzzle/Line_icon_shikuai.prefab", figure},
          {"puzzle/Line_icon_diban.prefab", figure},
          {"puzzle/default.bytes", std::string(level.begin(), level.end())},
          {"puzzle/torn.bytes", "\x1a\x7f"},
          {"puzzle/bare.bytes", ""},
          {"puzzle/UI-Link.prefab",
           R"({"components": {"RectTransform": {}, "Canvas": {}, "GraphicRaycaster": {}, "Image": {}, "InitLinkGame": {}},
            "children": [{"name": "mask", "components": {"RectTransform": {}, "Canvas": {"sortingOrder": 3}}, "children": [
              {"name": "root", "components": {"RectTransform": {"position": [-400, -400, 0]}}, "children": [
                {"name": "cells", "components": {"RectTransform": {}}}, {"name": "block", "components": {"RectTransform": {}}},
                {"name": "lines", "components": {"RectTransform": {}}}]}]}]})"}};
}

// One open screen at a time in `game`, with its level in `level`. PuzzleTest brings the rules of
// the board and SpineStage the resources; this joins them and adds a finger.
struct View : PuzzleTest, SpineStage {
  explicit View(bool bonusLoads = true)
      : SpineStage(Content(bonusLoads), {"red", "PSred", "PSgreen", "X3", "X7", "icon1", "icon2", "icon3"},
                   {"glow", "drop", "onland", "Hold", "tip1", "birth", "shake", "repair", "dakai", "blast"}) {
    host::Screen::Resize(1000, 1000);
    host::Input::Reset();
    Frame();  // no board hears that the last test's finger is gone
    uiRoot->AddComponent<host::EventSystem>();
    // One generic lambda fits hooks of different signatures: it appends the name, the arguments
    // without a gap, and a space. A chain that grows to two chips gives "n2 ", a release that
    // makes no move "shortFalse ".
    auto tell = [this](const char* name) {
      return [this, name](auto... args) { ((heard += name) += ... += ToText(args)) += " "; };
    };
    Hooks::OnSelectMoreChip += {&ear, tell("colour")};
    Hooks::OnCancelSelectMoreChip += {&ear, tell("cancel")};
    Hooks::OnAddChip += {&ear, tell("first")};
    Hooks::OnSelectNumChange += {&ear, tell("n")};
    Hooks::OnPressUp += {&ear, tell("short")};
    // A move that is accepted shows as one code for each chip, 100 * x + y: the chip at (3, 1) is
    // "#301 ".
    SlgGame::Facade::CardBattle::OnCastNoramlSkillBall += {&ear, [this](auto& codes, auto&) {
                                                             for (int32_t code : codes) heard += Format("#{0} ", code);
                                                           }};
    // Assigned and not added, because this hook returns a value; the null result stands for no
    // sound object.
    SlgGame::Facade::Audio::AddSound = {&ear, [this](int32_t cue, bool) {
                                          sounds.push_back(cue);
                                          return nullptr;
                                        }};
  }
  // Closes while the fixture's members still live, since the hooks write into `heard` and
  // `sounds`.
  ~View() override { Close(); }

  // The name, seed and bonuses must be set before the first frame, in which the screen starts its
  // level. The fixed seed makes refills repeatable. That frame loads nothing, so on return the
  // chips' objects have yet to come, and `level` is null if the level couldn't be built.
  void OpenLevel(std::optional<std::string> name) {
    GameObject* screen = GameObject::Instantiate(resources->GetAssetSync<GameObject>("UI-Link.prefab"), uiRoot->transform());
    screen->Name("UI-Link");
    game = screen->GetComponent<InitLinkGame>();
    game->LoadLevel(name);
    game->LevelSeed(3);
    game->BounsTypes(bonuses);
    Frame(false);
    level = game->serverLevel;
  }
  // Registers the picture as a level under a fresh number, so that no earlier config of the same
  // name is met. AddBonuses listens just while the screen opens, which leaves levels that a test
  // starts later untouched. The wait gives the chips time to load and come to rest.
  void Open(const Picture& rows, std::string_view refill = "p") {
    static int levels = 0;
    Events::AddConfig(std::to_string(++levels), Setting(rows, refill).get());
    LevelLogicDelegate::Inst().OnLevelSetup += &AddBonuses;
    OpenLevel(std::to_string(levels));
    LevelLogicDelegate::Inst().OnLevelSetup -= &AddBonuses;
    Wait(0.3f);
  }
  // May be called again after a test has closed the screen itself: `game` is a Ref and turns null
  // when its object is destroyed. The last frame lets what was put off until then run out.
  void Close() {
    if (game) host::DestroyNow(game->gameObject());
    level = nullptr;
    Frame();
  }

  // The root lies at -400 from the middle of a screen of 1000, which puts cell (0, 0) at pixel
  // 100. Cell (2, 1) is at 2 * 127 + 100 = 354 and 128 + 100 = 228.
  static host::Vec2 Pixel(Position pos) { return host::Vec2(SkeletonView::PointOf(pos, 0)) + 100.0f; }
  // Remembers the pixel so that LetGo can lift the finger where it last was. With `loads` false
  // the frame passes without anything arriving from the resources.
  void Finger(TouchPhase phase, host::Vec2 pixel, bool loads = true) {
    host::Input::SendTouch(0, phase, lastPixel = pixel);
    Frame(loads);
  }
  // Puts the finger down on the first cell and moves it to the others, one frame each, without
  // lifting it. Cells of `way` needn't be neighbours: a jump is a fast swipe, and the board itself
  // must fill in what lies between.
  void Drag(const Chain& way) {
    for (size_t i = 0; i < way.size(); ++i) Finger(i ? TouchPhase::Moved : TouchPhase::Began, Pixel(way[i]));
  }
  // Hands over what was heard since the last call and empties it, so that the next gesture is
  // judged alone.
  std::string LetGo() {
    Finger(TouchPhase::Ended, lastPixel);
    return std::exchange(heard, "");
  }

  // Looks the view up afresh, as falls and refills put other chips on a cell. Row 0 is the lowest,
  // though a Picture lists the top row first.
  DisplayChipBase& Chip(int x, int y = 0) { return *game->displayLevel->GetChip({x, y}); }
  std::string_view Skin(int x, int y = 0) { return Chip(x, y).spine->GetCurrentSkinName(); }
  static std::string Playing(SkeletonView& view) { return view.Graphic()->Player().Current(0)->Animation().name; }
  // A path begins with a slash; without one this is the root itself. Shown subtracts the root's
  // three fixed children, which are cells, block and lines.
  host::Transform* Node(const std::string& path = "") { return game->transform()->Find("mask/root" + path); }
  // Chips and effects.
  int Shown() { return Node()->ChildCount() - 3; }
  // Compares the view with the rules' board in both respects: where the object stands, layer
  // included, and which cell its data names. It is false as long as anything still falls.
  bool AllInPlace() {
    return std::ranges::all_of(Board().Cells(), [&](Cell* cell) {
      DisplayChipBase& view = Chip(cell->Pos.X(), cell->Pos.Y());
      return glm::distance(view.Object()->transform()->LocalPosition(), SkeletonView::PointOf(cell->Pos, float(view.GetLayer()))) <
                 0.01f &&
             view.chipData->Pos == cell->Pos;
    });
  }

  // Made by its initializer, before the constructor's body adds the event system to it.
  GameObject* uiRoot = GameObject::Create("UI Root");
  Ref<InitLinkGame> game;
  host::Vec2 lastPixel{0};
  std::string heard;
  std::vector<int32_t> sounds;
};

// Just red is unlocked, so green wears its "PS" skin. The block hangs under its own node and gets
// no cell, which leaves four cells for five places. Red and the stone are frozen after the wait,
// while the bonus chip keeps moving.
TEST_F(View, TheBoardShowsEachChipInItsSkinAndThenRests) {
  Hooks::GetEColorEquipIsUnlock = {&ear, [](EColor asked) { return asked == ColorRed; }};
  Open({"rg9s#"});
  EXPECT_THAT((std::array{Skin(0), Skin(1), Skin(2), Skin(3)}), testing::ElementsAre("red", "PSgreen", "X7", "icon3"));
  EXPECT_TRUE(AllInPlace() && Node("/block")->ChildCount() == 1 && Node("/cells")->ChildCount() == 4);
  EXPECT_TRUE(Chip(0).Graphic()->Freeze() && Chip(3).Graphic()->Freeze() && !Chip(2).Graphic()->Freeze());
  EXPECT_TRUE(Node("/cells")->Child(0)->gameObject()->GetComponentInChildren<host::SkeletonGraphic>()->Freeze());
  Chip(2).PlayShowAnimation();
  // The birth animation lifts the chip from order 4 to 8, above its neighbours. Landing in the
  // middle of it must bring the order down again, or the chip would go on covering them.
  EXPECT_EQ(Chip(2).canvas->SortingOrder(), 8);
  Chip(2).DropEnd(0);
  Wait(0.3f);
  EXPECT_EQ(Chip(2).canvas->SortingOrder(), 4) << "it fell before its birth was over";
  // The chip's order is relative to the mask's canvas: 3 gives 4, and 103 gives 104 once the next
  // animation starts.
  Node()->Parent()->GetComponent<host::Canvas>()->SortingOrder(103);
  Frame();
  Chip(2).PlayIdleAnimation();
  EXPECT_EQ(Chip(2).canvas->SortingOrder(), 104) << "the screen was raised over another one";
  EXPECT_TRUE(Playing(Chip(2)) == "idle" && Chip(2).spine->Current()->Loop()) << "a bonus chip never rests";
  // A chip can be hit within half of 116, so 58 to each side: 57 is inside. 63 is outside,
  // although it still belongs to the same cell, whose half width is 63.5. That gap keeps a
  // diagonal swipe from catching the chips beside it.
  EXPECT_EQ(game->displayLevel->GetChipByScreenPoint(Pixel({1, 0}) + 57.0f), Position(1, 0));
  EXPECT_FALSE(game->displayLevel->GetChipByScreenPoint(Pixel({1, 0}) + host::Vec2(63, 0)));
}

// Each case is one gesture on the same board, and the last is the one that makes a move. In order
// they begin on a block, meet another colour, step back, meet a second bonus chip, try to jump
// over a green chip, and swipe across a whole row including a bonus chip.
TEST_F(View, TheFingerCollectsOneColourAndOneBonus) {
  Open({"3rrg#", "rr5rr", "9rgrr"});
  struct {
    Chain way;
    std::string heard;
  } cases[] = {
      {{{4, 2}, {4, 1}}, "shortFalse "},
      {{{3, 2}, {2, 2}}, "colour2 first shortFalse cancel "},
      {{{0, 1}, {1, 1}, {1, 2}, {0, 1}, {1, 1}, {0, 1}}, "colour1 first n2 n3 n2 n1 shortFalse cancel "},
      {{{0, 2}, {1, 2}, {2, 1}, {0, 2}}, "first n2 colour1 n1 cancel shortFalse "},
      {{{1, 0}, {4, 0}}, "colour1 first shortFalse cancel "},
      {{{0, 1}, {3, 1}}, "colour1 first n2 n3 n4 #1 #101 #201 #301 "},
  };
  for (auto& [way, expected] : cases) {
    Drag(way);
    EXPECT_EQ(LetGo(), expected);
  }
  EXPECT_EQ(game->CurSelectChipId, 5);
  Drag({{4, 0}, {4, 1}});
  EXPECT_EQ(LetGo(), "") << "while the move runs";

  // The start is left out and the end included. A half rounds up on either axis: at x = 1 the
  // first line is at y = 0.5 and gives (1, 1), at y = 1 the second is at x = 0.5 and gives (1, 1)
  // too.
  EXPECT_EQ(InitLinkGame::GetIntegerPoints({0, 0}, {2, 1}), (Chain{{1, 1}, {2, 1}}));
  EXPECT_EQ(InitLinkGame::GetIntegerPoints({1, 2}, {0, 0}), (Chain{{1, 1}, {0, 0}}));
}

// Leaves a chain of one chip open by hiding its release from the board, then covers the board with
// a tip that closes when pressed. The first drag belongs to the tip and does no more to the board
// than end the old chain; the same drag made again links both chips.
TEST_F(View, ATouchThatClosesATipIsNotTheBoards) {
  Open({"rrg"});
  Drag({{0, 0}});
  game->DisableInput();  // so that its release isn't heard
  LetGo();
  game->EnabeInput();
  GameObject* tip = GameObject::CreateWith<host::RectTransform>("Tip", uiRoot->transform());
  // Above the board's own canvases, so that the raycast meets the tip first.
  tip->AddComponent<host::Canvas>()->SortingOrder(100);
  tip->AddComponent<host::GraphicRaycaster>();
  tip->AddComponent<host::Image>();
  VkGUI::EventTriggerListener::Get(tip)->onDown += [](GameObject* it) { it->SetActive(false); };
  for (const char* expected : {"shortFalse cancel ", "colour1 first n2 #0 #100 "}) {
    Drag({{0, 0}, {1, 0}});
    EXPECT_EQ(LetGo(), expected);
  }
}

// Follows one move from the first touch to the landing of the refill, looking at scale, colour,
// lines and sounds on the way.
TEST_F(View, AChainGrowsDimsTheRestAndIsJoinedByLines) {
  Open({"rrg", "rrr"});
  Drag({{0, 0}, {1, 1}});
  Frame();
  // A step back before its line has come, and then a swipe that ends between two chips.
  Finger(TouchPhase::Moved, Pixel({0, 1}), false);
  // Goes back to the chip before, so the line just asked for has no use when it arrives. If it
  // were shown anyway, the count below would be 3 and not 2.
  Finger(TouchPhase::Moved, Pixel({1, 1}), false);
  // 62 pixels off the middle on both axes is outside the chip, yet the swipe passed over (2, 0)
  // and must have linked it.
  Finger(TouchPhase::Moved, Pixel({2, 0}) + host::Vec2(62, -62));
  Wait(0.2f);
  ASSERT_EQ(Node("/lines")->ChildCount(), 2);
  // The second line runs from (1, 1) down to (2, 0): 315 degrees is 45 below the horizontal, and
  // 190.5 is halfway between 127 and 254.
  EXPECT_NEAR(Node("/lines")->Child(1)->LocalEulerAngles().z, 315, 0.1);
  EXPECT_NEAR(Node("/lines")->Child(1)->LocalPosition().x, 190.5, 0.1);
  // A chip's base scale is 0.9 and that of its tile 1, and both grow by a tenth.
  EXPECT_NEAR(Chip(0).Object()->transform()->LocalScale().x, 0.99, 1e-4);
  EXPECT_NEAR(Node("/cells/cell[0,0]")->LocalScale().x, 1.1, 1e-4);
  // Green is dimmed as it can't join, whereas the red chip at (1, 0) stays bright though it isn't
  // in the chain.
  EXPECT_TRUE(Playing(Chip(0)) == "Hold" && Chip(2, 1).Graphic()->Color().r == 0.7f && Chip(1).Graphic()->Color().r == 1);
  // One sound for the first chip and one for each that joined after it, the one given up again
  // included. Taking the sounds out here leaves those of the landing to be compared alone.
  EXPECT_EQ(std::exchange(sounds, {}), (std::vector{810006, 810007, 810007, 810007}));

  LetGo();
  Wait(0.1f);
  // Recomputes the board's rectangle in the middle of the move, while chips are missing; touches
  // must still find their cells afterwards.
  game->RefreshRect();
  Wait(0.35f);
  EXPECT_TRUE(Node("/lines")->ChildCount() == 0 && !AllInPlace());
  Wait(1);
  EXPECT_EQ(Look(), (Picture{"ppp", "rrg"}));
  EXPECT_TRUE(game->displayLevel->GetChipByScreenPoint(Pixel({0, 0}))) << "the board has moved while that cell was empty";
  EXPECT_TRUE(AllInPlace() && Shown() == 6 && Chip(2).Graphic()->Color().r == 1 && Chip(2).Graphic()->Freeze());
  // Five chips land: the red one above (0, 0), the green one above (2, 0) and three new ones. The
  // red chip at (1, 0) doesn't move and makes no sound.
  EXPECT_EQ(sounds, std::vector(5, 810010));
}

// With a guide set, a release that makes no move says True in place of False, and the chips
// outside the guide are dimmed to 0.4.
TEST_F(View, AGuideAndTheOtherSidesTurnHoldTheFingerBack) {
  Events::AddConfig("guide", Setting({"rrrr"}).get());
  OpenLevel("guide");
  PositionSet guide = {{3, 0}};
  // Both guides are set before any chip has loaded. The second must replace the first, and has to
  // be applied once the chips arrive.
  game->SetGuideChips(&guide);
  guide = {{0, 0}, {1, 0}, {2, 0}};
  game->SetGuideChips(&guide);
  Wait(0.3f);  // the chips have come only now
  EXPECT_TRUE(Chip(3).Graphic()->Color().r == 0.4f && Chip(2).Graphic()->Color().r == 1);
  // Begins outside the guide, so no chain starts, not even when the finger reaches a chip inside
  // it.
  Drag({{3, 0}, {0, 0}});
  EXPECT_EQ(LetGo(), "shortTrue ");
  // Begins inside and leaves it: the chain grows to two, but its release is refused and the outer
  // chip is dim again.
  Drag({{2, 0}, {3, 0}});
  EXPECT_EQ(LetGo(), "colour1 first n2 shortTrue ");
  EXPECT_EQ(Chip(3).Graphic()->Color().r, 0.4f);
  game->DisableInput();
  Drag({{1, 0}, {3, 0}});
  EXPECT_EQ(LetGo(), "");
  game->EnabeInput();
  Drag({{1, 0}, {3, 0}});
  EXPECT_THAT(LetGo(), HasSubstr("#100 #200 #300"));
}

// A chain must end when something other than its own release changes the board, and a chain whose
// release went unheard must not leak into the next gesture.
TEST_F(View, AChainEndsWhenTheBoardMovesOnWithoutIt) {
  Rows(R"({"Link_SkillEffect": [{"id":1,"effectType":18}]})");
  Open({"rrgg"});
  Drag({{0, 0}, {1, 0}});
  Wait(0.2f);
  // A skill breaks a chip while the finger is still down. The release then counts as short, and no
  // codes are told although two chips were linked.
  Events::AttackBrokenChip(level.get(), 1, 1, count, nullptr);
  EXPECT_EQ(LetGo(), "colour1 first n2 shortFalse ");
  Wait(0.4f);
  EXPECT_TRUE(Node("/lines")->ChildCount() == 0 && Chip(2).Graphic()->Color().r == 1);
  // The chip and the tile under it were both enlarged by the chain and have to shrink back, though
  // no move was made.
  for (const char* grown : {"/[0,0]", "/cells/cell[0,0]"}) EXPECT_LT(Node(grown)->LocalScale().x, 1.001) << grown;

  // Leaves a chain open. Input is off while the finger lifts, and LetGo's result is dropped so
  // that the next comparison starts from an empty string.
  auto linkUnheard = [&](const Chain& way) {
    Drag(way);
    game->DisableInput();
    LetGo();
    game->EnabeInput();
  };
  linkUnheard({{0, 0}});
  Drag({{0, 2}});
  EXPECT_EQ(LetGo(), "shortFalse cancel shortFalse ") << "a tap beside the chips";
  linkUnheard({{0, 0}, {1, 0}});
  // The press first ends the forgotten chain, which is the leading shortFalse, and then starts its
  // own in green. The two old chips are not cast along with it.
  Drag({{2, 0}, {3, 0}});
  EXPECT_EQ(LetGo(), "shortFalse colour2 first n2 #200 #300 ");

  Wait(1);
  Drag({{0, 0}, {1, 0}});
  // Replaces the level under the finger with a new one from the same data. Both `level` and the
  // screen's pointer have to change, or the helpers would go on looking at the old board.
  level->Clear();
  level->Dispose();
  level = game->serverLevel = Events::StartLevel(level->Data(), 3, bonuses);
  Wait(0.3f);
  EXPECT_EQ(LetGo(), "colour1 first n2 shortFalse shortFalse ") << "another level has begun";
  EXPECT_EQ(Node("/lines")->ChildCount(), 0);
}

// Covers three ways of being hidden: before the chips have loaded, with a finger down, and by the
// window being told that it is no longer shown.
TEST_F(View, ABoardThatWasHiddenShowsAsIfItHadBeenSeen) {
  Events::AddConfig("hidden", Setting({"rrgg"}).get());
  OpenLevel("hidden");
  game->gameObject()->SetActive(false);
  Wait(0.3f);
  game->gameObject()->SetActive(true);
  // Checked without a frame in between: the pose had to be advanced to its resting place while the
  // object was inactive, as a frozen skeleton wouldn't get there later.
  EXPECT_TRUE(Chip(0).Graphic()->Player().Pose().values[0].x == kAtRest && Chip(0).Graphic()->Freeze());

  // The finger is lifted while the screen is inactive, so its release can't be relied on to undo
  // the lines, the dimming and the chain.
  Drag({{0, 0}, {1, 0}});
  game->gameObject()->SetActive(false);
  LetGo();
  game->gameObject()->SetActive(true);
  Frame();
  EXPECT_TRUE(Node("/lines")->ChildCount() == 0 && Chip(2).Graphic()->Color().r == 1 && game->MatchList().empty());

  Drag({{0, 0}, {1, 0}});
  game->gameObject()->AddComponent<VlkGame::Window::Params>()->Visible = false;
  game->gameObject()->TellScreenShown(false);
  EXPECT_TRUE(game->MatchList().empty());
  Drag({{2, 0}, {3, 0}});
  EXPECT_TRUE(game->MatchList().empty()) << "that touches another screen";
}

// Breaking the two green chips also breaks the stone beside them, and the red chip falls onto its
// tile. That tile was covered when the board was built, and must react to a touch like the others.
TEST_F(View, ATileLightsUpAlsoWhereAStoneLayOnIt) {
  Open({"rg", "sg"});
  Select({{1, 0}, {1, 1}});
  Wait(2);
  Drag({{0, 0}});
  EXPECT_EQ(Look()[1][0], 'r');
  auto* tile = Node("/cells/cell[0,0]")->gameObject()->GetComponentInChildren<host::SkeletonGraphic>();
  EXPECT_EQ(tile->Player().Current(0)->Animation().name, "dakai");
}

// The listeners throw both when a chain grows and when it ends. The chain's own state must be
// complete regardless, so a chain of one, a step back and a full move are tried in turn.
TEST_F(View, AChainCanBeMadeThoughListenersFail) {
  auto fail = [](auto&&...) { throw std::runtime_error("the listener fails"); };
  Hooks::OnPressUp += {&ear, fail};
  DisPlayEvents::OnDisplayChipScaleTypeChgAct += {&ear, fail};
  Open({"rr"});
  Drag({{0, 0}});
  LetGo();
  Drag({{0, 0}, {1, 0}, {0, 0}, {1, 0}});
  EXPECT_THAT(LetGo(), HasSubstr("#0 #100"));
}

// Straight steps come first, so the search in the square of red goes down column 0, up column 1
// and stops two chips into column 2, at ten. In the second picture green and blue both reach two,
// and the first is kept.
TEST_F(View, TheHintRunsAlongTheFirstLongestChain) {
  for (auto& [rows, path] : std::vector<std::pair<Picture, Chain>>{
           {Picture(4, "rrrr"), {{0, 3}, {0, 2}, {0, 1}, {0, 0}, {1, 0}, {1, 1}, {1, 2}, {1, 3}, {2, 3}, {2, 2}}},
           {{"#ggbb"}, {{1, 0}, {2, 0}}},
           {{"r3r5rr"}, {{2, 0}, {3, 0}, {4, 0}, {5, 0}}}}) {
    Start(rows);
    EXPECT_EQ(FindTipPath(Board()), path);
  }

  Hooks::ShowChipSpineTip = {&ear, [] { return true; }};
  Open({"grr"});
  // The hint starts about five seconds after the board has come to rest. It then runs along the
  // chain, so shortly after the start the first chip plays it and the second still waits.
  Wait(4.6f);
  EXPECT_EQ(Playing(Chip(1)), "idle");
  Wait(0.26f);
  EXPECT_EQ(Playing(Chip(1)) + Playing(Chip(2)), "tip1idle");
  Drag({{0, 0}});
  Wait(0.3f);
  EXPECT_EQ(Playing(Chip(1)) + Playing(Chip(2)), "idleidle");
  LetGo();
  // Puts the chip into another animation after the hint was stopped. Touching the board again must
  // not reset it to idle, as would happen if the old hint were still remembered.
  Chip(2).DropEnd(0);
  Drag({{0, 0}});
  EXPECT_EQ(Playing(Chip(2)), "onland") << "the old hint is over";
}

// At first the colours count as unlocked but new, so they still wear their "PS" skins.
TEST_F(View, ANewColourOpensFromTheTopAndALitOneStaysLit) {
  bool isNew = true;
  Hooks::GetEColorEquipIsUnlock = {&ear, [](EColor) { return true; }};
  Hooks::IsColorFirstUnLock = {&ear, [&](EColor) { return isNew; }};
  Open(Picture(7, "rg"), "b");
  isNew = false;
  // Opens colour 1 row by row from the top. After 0.14 seconds rows 6 and 5 have changed and row 4
  // hasn't; green keeps its skin. Seven red chips make seven sounds in the end.
  game->displayLevel->PlayChipOpenEffect({1});
  Wait(0.14f);
  EXPECT_THAT((std::array{Skin(0, 6), Skin(0, 5), Skin(0, 4), Skin(1, 6)}), testing::ElementsAre("red", "red", "PSred", "PSgreen"));
  Wait(1);
  EXPECT_TRUE(Skin(0, 0) == "red" && Playing(Chip(0)) == "idle" && sounds == std::vector(7, 1072));

  // Counts what hangs below a chip besides its skeleton, which is the light.
  auto lit = [&](int x, int y) { return Chip(x, y).Object()->transform()->ChildCount() - 1; };
  auto& light = SlgGame::Facade::CardBattle::SetBallLightEffect;
  // Switches the light on and off within one frame, before its object can have loaded. What counts
  // is the last call: one light for colour 2, not one for each request, and none for the colours
  // named in between.
  light({2});
  light({});
  light({2});
  light({1, 4});
  light({2});
  Frame();
  EXPECT_TRUE(lit(1, 0) == 1 && lit(0, 0) == 0);
  // Colour 4 is that of the refill, so the chips that drop into column 0 have to be born with the
  // light, while green loses its own.
  light({4});
  Select({{0, 0}, {0, 1}});
  Wait(1.5f);
  EXPECT_TRUE(lit(0, 6) == 1 && lit(1, 0) == 0) << "also chips that are born";
}

// The rules apply a skill at once, but the view waits for its flight. The hooks keep the arrival
// callbacks, so the test decides when a flight lands and can look at the board before and after.
TEST_F(View, ASkillShowsWhenItsFlightArrives) {
  Rows(R"({"Link_SkillEffect": [{"id":1,"effectType":18,"FlyUIEffect":"fly","DestroyUIEffect":"hit","soundid":9},
      {"id":2,"effectType":19,"FlyUIEffect":"fly","DestroyUIEffect":"hit","DestroyAnimation":"blast"},
      {"id":3,"effectType":23,"FlyUIEffect":"fly","DestroyUIEffect":"hit","displayEffectType":1,"startEquipType":2,"bollType":15,"minAndMax":[1,2]}]})");
  std::vector<Func<void>> flights;
  // Takes the list out before calling, since an arrival may send off another flight, which then
  // belongs to the next landing.
  auto land = [&] {
    for (auto& arrived : std::exchange(flights, {})) arrived();
    Frame();
    return std::exchange(heard, "");
  };
  Hooks::OnFlyEffectToBrokenChip += {&ear, [&](auto&, auto&, auto& arrived) { flights.push_back(arrived); }};
  Hooks::OnChipFlyEffectToChip += {&ear, [&](auto&, int32_t, auto&, auto& arrived) { flights.push_back(arrived); }};
  Hooks::OnChipFlyEffect += {&ear, [&](auto& asset, int32_t id, auto&) { heard += Format("{0} {1} ", asset, id); }};
  Hooks::OnAddUIEffect += {&ear, [&](auto& asset, GameObject*) { heard += asset + " "; }};

  Open({"sSrrg"});
  Events::AttackBrokenChip(level.get(), 2, 1, count, nullptr);
  Wait(1);
  // The stone is already damaged in the rules and yet shows its old skin until the flight lands.
  EXPECT_TRUE(Skin(1) == "icon1" && Shown() == 6 && sounds[0] == 9);
  EXPECT_EQ(land(), "hit hit ");
  EXPECT_TRUE(Skin(1) == "icon2" && Playing(Chip(1)) == "shake" && Shown() == 7);
  // A second hit right after the first changes the skin but adds no effect, so the count stays at
  // 7. After two seconds the effects are gone and the five chips remain.
  Chip(1).OnDamage(5, nullptr);
  Frame();
  EXPECT_TRUE(Skin(1) == "icon3" && Shown() == 7) << "too soon for another effect";
  Wait(2.1f);
  EXPECT_EQ(Shown(), 5);

  // Held as a Ref because the view is destroyed once its animation is over, and the Ref then turns
  // null.
  Ref<DisplayChipBase> purple = &Chip(0);
  Events::ClearColorChip(level.get(), 1, 2, color, count, nullptr);
  Frame();
  EXPECT_TRUE(Playing(*purple) == "blast" && land() == "hit fly 4 ");
  Wait(1);
  EXPECT_FALSE(purple);

  Events::CommonEffect(level.get(), 3, nullptr);
  Wait(1);
  auto bonusCell = std::ranges::find(Board().Cells(), FreeKickX3, &Cell::GetChipBonusType);
  DisplayChipBase& gift = Chip((*bonusCell)->Pos.X());
  // The new bonus chip exists in the rules and has a view, but stays hidden until its flight
  // arrives and its birth animation starts.
  EXPECT_FALSE(gift.Object()->ActiveSelf());
  EXPECT_TRUE(land() == "hit " && gift.Object()->ActiveSelf() && Playing(gift) == "birth");
}

// Five chips at a distance of 127 have their middle at x = 254. The chip that ends up in column 0
// must come within 5 of it on its way, whereas a direct flight might stay far from it.
TEST_F(View, AReshuffleFliesThroughTheMiddle) {
  bool shuffled = false;
  DisPlayEvents::OnReshuffle += {&ear, [&] { shuffled = true; }};
  Open({"rrgbg"});
  Select({{0, 0}, {1, 0}});
  level->FsmControl->ForceReshuffle = true;
  // Runs until the event tells that the shuffle has begun, so that the measuring starts with the
  // flight. The limit of 100 frames ends the loop if it never comes.
  for (int frame = 0; frame < 100 && !shuffled; ++frame) Frame();
  float nearest = 1000;
  for (int frame = 0; frame < 30; ++frame, Frame())
    nearest = std::min(nearest, std::abs(Chip(0).Object()->transform()->LocalPosition().x - 254));
  Wait(0.5f);
  EXPECT_TRUE(nearest < 5 && AllInPlace());

  Close();
  Open({"rgr"});
  Drag({{0, 0}, {1, 0}});
  EXPECT_EQ(LetGo(), "") << "the level has just begun, and has no move yet";
}

// Closes the screen twice while chips fall, the first time after Clear and the second without it.
// Either way no active skeleton, pooled effect, scheduled frame or drop listener may remain.
TEST_F(View, AScreenThatClosesInMidFallLeavesNothingBehind) {
  Picture seen[2];
  for (Picture& board : seen) {
    Open({"...", "...", "rrs"}, "gbo");
    SlgGame::Facade::CardBattle::SetBallLightEffect({2});
    Drag({{0, 0}, {1, 0}});
    LetGo();
    Wait(0.4f);
    ASSERT_FALSE(AllInPlace());
    board = Look();
    if (&board == seen) {
      game->Clear();
      Wait(0.1f);
    }
    Close();
    Wait(3);
    EXPECT_EQ(SpineManager::GetInstance()->GetSpineCount(ESpineType::Color, SpineManager::ESpineState::State_All), 0);
    EXPECT_EQ(Chess::Utility::SpineResMgr::GetInstance()->pool->GetTotalActiveCount(), 0);
    EXPECT_TRUE(FrameSchedule::Inst().FrameCount() == 0 && !CellLogicDelegate::Inst().OnCellChipDrop);
  }
  // The same picture and seed lead to the same board in both rounds, so the first screen left
  // nothing behind that could influence the second.
  EXPECT_EQ(seen[0], seen[1]);
  EXPECT_THAT(log.Take(), testing::Not(HasSubstr("ERROR")));
}

// Borrows an asset, loses its object, restarts and borrows the asset again from the new resources.
// Giving back the old loan would take the reference that belongs to the new one.
TEST_F(View, WhatWentBeforeARestartIsNotGivenBackAfterIt) {
  auto line = SkeletonView::NewResource("chipLine.prefab");
  line->Load();
  Frame();
  host::DestroyNow(line->GameObject());
  VlkGame::AtRestart::RenewAll();
  resources.BeginAnew();
  resources->InstantiateSync("chipLine.prefab");
  // Runs the resource's destructor. Its start count is one behind by now, so it releases nothing
  // and the reference stays at 1.
  line = nullptr;
  EXPECT_EQ(resources->FindAsset("chipLine.prefab")->Reference(), 1);

  // The same for a chip's light, which is given back by RemoveBuff and not by a destructor.
  DisplayChip chip;
  chip.AddBuff(kLight);
  Frame();
  host::DestroyNow(chip.BuffEffectList[kLight]);
  VlkGame::AtRestart::RenewAll();
  resources.BeginAnew();
  resources->InstantiateSync(kLight);
  chip.RemoveBuff(kLight);
  EXPECT_EQ(resources->FindAsset(kLight)->Reference(), 1);
}

// Starts another level from inside a notification at three moments. The code that sent it must
// notice on return that its level is no longer current, and must not go on building the old board.
TEST_F(View, WhoeverHearsOfANewChipOrLevelMayStartAnother) {
  Held<PBLevelSetting> next = Setting({"gg"});
  std::shared_ptr<Level> other;
  bool armed = false;
  auto startOther = [&](auto...) {
    // Works once per arming: starting a level raises the same events, and the listener would
    // otherwise call itself without end.
    if (!std::exchange(armed, false)) return;
    other = Events::StartLevel(next.get(), 3, bonuses);
    game->serverLevel = other;
  };
  auto expectOther = [&](const char* when) {
    EXPECT_TRUE(other && game->serverLevel == other) << when;
    Wait(0.3f);
    // The other level has two chips, so a third chip or cell would be a leftover of the
    // interrupted one.
    EXPECT_TRUE(Shown() == 2 && Node("/cells")->ChildCount() == 2) << when;
  };

  LevelLogicDelegate::Inst().OnLevelStart += {&ear, startOther};
  armed = true;
  Open({"rrg"});
  expectOther("in the screen's first frame");

  DisPlayEvents::OnDisplayChipScaleTypeChgAct += {&ear, startOther};
  armed = true;
  Events::StartLevel(Setting({"rrg"}).get(), 3, bonuses);
  expectOther("while the board is built");
  Close();
  Open({"...", "rrg"});
  Select({{0, 0}, {1, 0}});
  // Armed after the move was chosen, so that the chips born in the refill are what sets it off.
  armed = true;
  Wait(1);
  expectOther("in the refill");
  // Closed here because the listeners refer to locals of this test, which are gone by the time the
  // fixture's destructor would close it.
  Close();
}

// The hook destroys the screen at the first chip. The current call may finish, hence "first", but
// the second chip is not linked and the release is not heard.
TEST_F(View, AHookMayCloseTheScreenInMidChain) {
  Hooks::OnSelectMoreChip += {&ear, [this](int32_t) { host::DestroyNow(game->gameObject()); }};
  Open({"rr"});
  Drag({{0, 0}, {1, 0}});
  EXPECT_EQ(LetGo(), "colour1 first ");
}

// The listener acts as (1, 0) grows, at which point the board is still in the middle of adding it.
// In the first round it ends the chain, in the second it destroys the screen.
TEST_F(View, WhoeverHearsOfAGrowingChipMayEndItsChainOrTheScreen) {
  for (bool closes : {false, true}) {
    Open({"rrg"});
    auto end = [&](DisplayChipBase* view, DisplayChipScaleType type) {
      if (type != DisplayChipScaleType::Big || view->chipData->Pos != Position(1, 0)) return;
      if (closes) host::DestroyNow(game->gameObject());
      else DisPlayEvents::OnPressUp(Vec3(0));
    };
    // Kept in a variable so that the very same handler can be removed again; it captures `closes`,
    // which differs in the next round.
    const Func<void, DisplayChipBase*, DisplayChipScaleType> handler{&ear, end};
    DisPlayEvents::OnDisplayChipScaleTypeChgAct += handler;
    Drag({{0, 0}, {1, 0}});
    LetGo();
    DisPlayEvents::OnDisplayChipScaleTypeChgAct -= handler;
    EXPECT_EQ(bool(game), !closes);
    Close();
  }
}

// Both screens listen to the same static events, so the refill of the old board also reaches the
// new one. The two chips born there must not appear among the new screen's three, nor may closing
// the old screen take any away.
TEST_F(View, AScreenThatOpensBeforeTheLastOneIsGoneShowsItsOwnChipsOnly) {
  Open({"rrg"});
  Ref<InitLinkGame> last = game;
  last->gameObject()->Name("last");
  Select({{0, 0}, {1, 0}});
  Open({"ggr"});
  Wait(0.1f);
  ASSERT_EQ(last->ServerLevel()->ChessBoard()->GetChipCount(IdOf('p')), 2);
  host::DestroyNow(last->gameObject());
  EXPECT_EQ(Shown(), 3);
}

// A level that can't be read leaves one line in the log, no level and no stored config. Clear is
// called as well, to show that the screen can do without a level.
TEST_F(View, ALevelFileIsReadOnceAndABadOneIsNamed) {
  for (const char* name : {"torn.bytes", "bare.bytes", "absent.bytes"}) {
    OpenLevel(name);
    std::string lines = log.Take();
    EXPECT_THAT(lines, testing::StartsWith(Format("[Client] Level {0} can't be built: ", name)));
    EXPECT_TRUE(std::ranges::count(lines, '\n') == 1 && !level && !Events::GetConfig(name));
    game->Clear();
    Close();
  }
  OpenLevel(std::nullopt);
  EXPECT_TRUE(level && !Events::GetConfig(""));
  Close();
  OpenLevel("");
  EXPECT_EQ(level->Data(), Events::GetConfig(""));
}

// TEST_F builds its fixture without arguments, so the choice of the broken skeleton needs a type
// of its own.
struct BrokenView : View {
  BrokenView() : View(false) {}
};

// The chain holds the bonus chip whose skeleton can't load, and the new chips get no objects for
// 50 frames. The move must not wait for animations that never come, and the chips must stand in
// their places when their objects arrive late.
TEST_F(BrokenView, ChipsWhoseSkeletonsFailOrComeLateStillGoAndLand) {
  Open({"r3g"});
  Select({{0, 0}, {1, 0}});
  for (int frame = 0; frame < 50; ++frame) Frame(false);
  Wait(0.1f);
  EXPECT_TRUE(Look() == Picture{"ppg"} && AllInPlace() && Shown() == 3);
}

// Checks the flight components on a bare object, without a board: speed by distance, the two
// stages of a charge, and a score's flight.
TEST_F(View, FlightsBowAndTellOfTheirArrivalOnce) {
  GameObject* object = GameObject::Create("flyer");
  auto* speed = object->AddComponent<SpeedComp>();
  speed->Curve = host::AnimationCurve::Line();
  for (auto [distance, expected] : {std::pair(200, 700), {850, 1050}, {1500, 1080}})
    EXPECT_NEAR(speed->getSpeed(float(distance)), expected, 0.01);

  auto* charge = object->AddComponent<ChargeChipFlyEffect>();
  // Called before the tweens exist, to see that a missing one is logged; the second call finds
  // them by their ids.
  charge->SetChip();
  EXPECT_THAT(log.Take(), HasSubstr("ChargeChipFlyEffect : fly_scale tween 丢失"));
  using Kind = host::TweenComponent::Kind;
  for (auto [id, kind] :
       {std::pair("jump", Kind::LocalMove), {"jump_scale", Kind::Scale}, {"fly", Kind::LocalBezier}, {"fly_scale", Kind::Scale}}) {
    auto* tween = object->AddComponent<host::TweenComponent>();
    tween->id = id;
    tween->kind = kind;
  }
  charge->SetChip();
  charge->FlySpeedComp = speed;
  charge->JumpCurve.keys = {{0, 0.5f}};
  charge->ChargeAnim({20, 350, 0}, 0, [&](auto) { ++count; });
  Wait(1.06f);
  EXPECT_TRUE(object->transform()->LocalPosition() == Vec3(20, 150, 0) && object->transform()->LocalScale() == Vec3(1.5f));
  Wait(1);
  // The flight goes 200 upwards from (20, 150). The first control point lies 100 from the start,
  // 45 degrees to the right: 20 + 70.7 and 150 + 70.7. The second lies 66.7 from the end on the
  // other side, which makes the path bend both ways.
  EXPECT_LT(glm::distance(charge->FlyAnimation->firstControl, host::Vec2(90.7f, 220.7f)), 0.1f);
  EXPECT_LT(glm::distance(charge->FlyAnimation->secondControl, host::Vec2(-27.1f, 302.9f)), 0.1f);
  EXPECT_TRUE(count == 1 && object->transform()->LocalPosition() == Vec3(20, 350, 0));
  // Used again in mid-flight: the old flight arrives for nobody.
  charge->ChargeAnim({20, 700, 0}, 0, [&](auto) { count = -1; });
  // By now the second stage is under way. The new charge replaces it, and the -1 of the old
  // callback must not show up in the count.
  Wait(1.2f);
  charge->ChargeAnim({20, 350, 0}, 0, [&](auto) { ++count; });
  Wait(1.06f);
  EXPECT_EQ(count, 1);
  Wait(1);
  EXPECT_EQ(count, 2);

  for (auto [name, value] : {std::pair("First Ctr Angle", 90.0f), {"First Ctr Length", 2}}) {
    auto* range = object->AddComponent<RandomRangeValue>();
    // Equal limits take the chance out of the value. An angle of 90 degrees and a length of 2 put
    // the first control point of a flight of 100 at (0, 200).
    range->Name = name;
    range->MinValue = range->MaxValue = value;
  }
  auto* score = object->AddComponent<ScoreFlyEffect>();
  score->FlyAnimation = charge->FlyAnimation;
  score->SpeedComp = speed;
  float delay = 0;
  // Adds up, so that a callback that came twice would show as a sum other than 0.3.
  score->Fly({0, 0, 0}, {100, 0, 0}, [&](float seconds) { delay += seconds; });
  Frame();
  EXPECT_FALSE(score->FlyAnimation->IsPlaying());
  object->SetActive(false);  // another screen covers it
  Wait(1);
  EXPECT_TRUE(delay == 0.3f && glm::distance(score->FlyAnimation->firstControl, host::Vec2(0, 200)) < 0.1f);
  // Started again after 0.16 seconds. When 0.1 more have passed, the second flight has told
  // nothing yet, so its wait began anew and didn't take over what the first had already spent.
  score->Fly({0, 0, 0}, {100, 0, 0}, nullptr);
  Wait(0.16f);
  score->Fly({0, 0, 0}, {100, 0, 0}, [&](float seconds) { delay += seconds; });
  Wait(0.1f);
  EXPECT_EQ(delay, 0.3f);
}

}  // namespace
}  // namespace Assets::AOTAssembly::Game::Link
