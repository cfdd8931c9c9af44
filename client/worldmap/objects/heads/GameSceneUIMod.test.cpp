/*
 * Runs the head module through whole frames and checks what a widget hears and where it ends up on
 * the screen. Probe records its callbacks, and Heads makes Probes, by default on the Dynamic root,
 * with the template arrived or still pending. Updates and placement happen when Frames or Seconds
 * runs, so the order of these calls and Arrive matters in each case. Several cases keep a second
 * pointer to a widget, because Free empties the owner's while the pool may hand out the same
 * instance again.
 */
#include "worldmap/objects/heads/GameSceneUIMod.h"

#include "facade/UI.h"
#include "game/GameState.h"
#include "host/canvas/Canvas.h"
#include "host/device/Screen.h"
#include "host/draw/Camera.h"
#include "ui/widgets/helpers/UI3DRefreshJob.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/heads/GameSceneUIBase.h"
#include "worldmap/objects/heads/GameSceneUIUtils.h"
#include "worldmap/objects/heads/testing/HeadsTest.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/scene/Scene.h"
#include "worldmap/view/camera/CameraControlComponent.h"

using host::Vec2;
using host::Vec3;

namespace SlgGame {
namespace {

using enum eUI3DType;

// Show, hide, refresh and level callbacks leave words, the updates a count. Heard hands the words
// over and empties the log, so a check sees what came since the last one. Both Need functions are
// true, so that the module calls it in the update and in the late pass.
struct Probe : GameSceneUIBase {
  void OnShow(const std::any& param) override {
    GameSceneUIBase::OnShow(param);
    heard += "show ";
  }
  void OnHide() override {
    GameSceneUIBase::OnHide();
    heard += "hide ";
  }
  void OnRefresh(uint64_t mask) override {
    GameSceneUIBase::OnRefresh(mask);
    heard += mask == kAllDirty ? "all " : Format("bits{0} ", mask);
  }
  void OnViewLodChanged(int lod) override {
    heard += Format("lod{0} ", lod);
    if (onLod) onLod();
  }
  void OnUpdate() override {
    ++updates;
    // Cleared before it runs, so it acts once and may set a successor.
    if (act) std::exchange(act, nullptr)();
  }
  void OnLateUpdate() override { ++lateUpdates; }
  bool NeedUpdate() const override { return true; }
  bool NeedLateUpdate() const override { return true; }
  std::string Heard() { return std::exchange(heard, ""); }

  std::string heard;
  int updates = 0, lateUpdates = 0;
  std::function<void()> act;  // in the next update
  std::function<void()> onLod;
};
using Ptr = std::shared_ptr<Probe>;

struct Heads : HeadsTest {
  Heads() { Template("Probe.prefab"); }
  Ptr At(const Vec3& point = kStart, eUI3DType root = Dynamic, bool arrive = true) {
    Ptr ui;
    GameSceneUIMod::CreateOrRefresh(ui, "Probe.prefab", point, 0, root, 1);
    if (arrive) Arrive();
    return ui;
  }
  // How many pixels it is from where the map's camera sees that point.
  float Off(const Ptr& ui, const Vec3& point) {
    // Each point goes through its own camera and both end in screen pixels, so 0 means that the
    // widget covers the point.
    return glm::distance(Vec2(uiCamera->WorldToScreenPoint(ui->Position())),
                         Vec2(map->Active->Camera()->WorldToScreenPoint(point)));
  }
  static float ScaleOf(const Ptr& ui) { return ui->Widget()->LocalScale().x; }
};

TEST_F(Heads, AWidgetShowsWhenItHasLoadedAndServesTheNextOwnerFromThePool) {
  Ptr ui = At(kStart, Dynamic, false), first = ui;
  EXPECT_EQ(ui->Heard(), "");
  Arrive();
  GameSceneUIMod::CreateOrRefresh(ui, "Probe.prefab", kStart, 0, Dynamic, 4);
  module.Event_OnViewLodChanged(3);
  GameSceneUIMod::Free(ui);
  module.Event_OnViewLodChanged(4);
  EXPECT_EQ(first->Heard(), "show all bits4 lod3 hide ");
  heads.Free(first.get());
  EXPECT_TRUE(Logged("ui is freed! ResName=Probe.prefab, Type=Probe State=Hide"));

  // In the very frame of its last refresh, and below another root.
  ui = At(kStart, InCity);
  EXPECT_EQ(ui, first);
  EXPECT_EQ(ui->Heard(), "show bits1 ");
  EXPECT_TRUE(ui->Widget()->IsChildOf(heads.GetUIRootInfo(InCity)->root) && ui->gameObject->Layer() == 24);
  // The pooled widget kept its instance, so no second one was borrowed.
  EXPECT_EQ(lent->size(), 1u);
}

TEST_F(Heads, OnlyAClassThatPlacesItselfDoesSoForEveryOwner) {
  struct Still : Probe {
    Still() { isSkipUpdatePos = true; }
  };
  auto placedByHand = [&]<class T>(std::shared_ptr<T> ui) {
    GameSceneUIMod::CreateOrRefresh(ui, "Probe.prefab", kStart, 0, Dynamic, 1);
    Arrive();
    T* first = ui.get();
    // For Probe this is the owner's doing and must be gone after the pool; for Still it is what
    // the constructor chose and must stay.
    ui->isSkipUpdatePos = true;
    GameSceneUIMod::Free(ui);
    GameSceneUIMod::CreateOrRefresh(ui, "Probe.prefab", kStart, 0, Dynamic, 1);
    EXPECT_EQ(ui.get(), first);
    return ui->isSkipUpdatePos;
  };
  EXPECT_FALSE(placedByHand(Ptr()));
  EXPECT_TRUE(placedByHand(std::shared_ptr<Still>()));
}

TEST_F(Heads, OneThatGoesWhileItHearsOfSomethingDisturbsNobody) {
  Ptr first = At(), second = At(), third = At();
  first->onLod = [&] { heads.Free(first.get()); };
  // Frees it once more while the first Free is still telling of the close.
  GameSceneUIMod::OnCloseUI += {this, [&](const std::string&) { heads.Free(first.get()); }};
  module.Event_OnViewLodChanged(4);
  EXPECT_EQ(third->Heard(), "show all lod4 ");
  EXPECT_TRUE(Logged("ui is freed!"));
  // Had it gone into the pool twice, both callers would get the same instance.
  EXPECT_NE(At(), At()) << "it was freed twice";
}

TEST_F(Heads, ATemplateThatDidNotComeIsAskedForAgain) {
  Ptr ui;
  FailingLoads([&] { ui = At(); });
  GameSceneUIMod::CreateOrRefresh(ui, "Probe.prefab", kStart, 0, Dynamic, 1);
  Arrive();
  EXPECT_EQ(ui->Heard(), "show all ");
}

TEST_F(Heads, TenShareACanvasAndTheFirstWithRoomIsTaken) {
  std::vector<Ptr> all;
  while (all.size() < 21) all.push_back(At());
  EXPECT_TRUE(all[0]->Parent == all[9]->Parent && all[9]->Parent != all[10]->Parent && all[19]->Parent != all[20]->Parent);
  GameSceneUIMod::Free(all[3]);
  GameSceneUIMod::Free(all[15]);
  // The gaps in the first two containers are filled before the nine open places in the third.
  EXPECT_EQ(At()->Parent, all[0]->Parent);
  EXPECT_EQ(At()->Parent, all[10]->Parent);
  Frames();
  for (const Widget& ui : heads.UpdateList) EXPECT_EQ(static_cast<Probe&>(*ui).updates, 1);
  EXPECT_EQ(heads.UpdateList.size(), 21u);
}

TEST_F(Heads, WhatWasFreedWhileLoadingGoesOutLateAndNotAllAtOnce) {
  std::vector<Ptr> all;
  while (all.size() < 61) all.push_back(At(kStart, Dynamic, false));
  for (const Ptr& ui : all) heads.Free(ui.get());
  Arrive();
  // The pool gives out its oldest, so 60 of the 61 remain to be switched off.
  Ptr reused = At();
  auto active = [&] { return std::ranges::count_if(all, [](const Ptr& ui) { return ui->Visible(); }); };
  // Just under the 5 seconds for which a freed widget stays active.
  Seconds(4.9f);
  EXPECT_EQ(active(), 61);
  while (active() == 61) Frames();
  EXPECT_EQ(active(), 40);
  Seconds(5);
  EXPECT_TRUE(active() == 1 && reused->Visible());
}

TEST_F(Heads, ADurationStartsAnewAndNeverReachesTheNextOwner) {
  Ptr ui = At();
  ui->Duration(2);
  ui->Duration(4);
  // 3 seconds is past the first duration but within the second, which replaced it; 4.5 in all is
  // past both.
  Seconds(3);
  EXPECT_FALSE(ui->IsFree);
  Seconds(1.5f);
  EXPECT_TRUE(ui->IsFree);

  // The pool holds one widget, so both calls of At return the instance in `ui`. It is freed before
  // its 1 second is up, and that time must not take it from the next owner.
  At()->Duration(1);
  heads.Free(ui.get());
  At();
  Seconds(2);
  EXPECT_FALSE(ui->IsFree);
}

TEST_F(Heads, AfterTheModulesEndEveryInstanceGoesBack) {
  // One widget for each situation at the end: shown, pooled and still loading. After Arrive just
  // the shown one has an instance left, and it gives that back when its owner frees it.
  Ptr shown = At(), pooled = At(), loading = At(kStart, Dynamic, false);
  GameSceneUIMod::Free(pooled);
  GameSceneUIMod::Free(loading);
  heads.SetUIRootActive(Dynamic, false);
  heads.Dispose();
  EXPECT_TRUE(heads.GetUIRootInfo(Dynamic)->active) << "after a restart";
  Arrive();
  EXPECT_EQ(lent->size(), 1u);
  heads.Free(shown.get());
  EXPECT_TRUE(lent->empty() && shown->State == E3DUIState::Disposed);
}

TEST_F(Heads, WrongCallsAreLogged) {
  heads.InitUIRoot(eUI3DType(0), target->transform(), nullptr);
  EXPECT_TRUE(Logged("InitUIRoot] invalid param: 0"));
  EXPECT_FALSE(At(kStart, Num));
  EXPECT_TRUE(Logged("GetUIRootInfo return null"));
  host::DestroyNow(heads.GetUIRootInfo(Static)->root->gameObject());
  EXPECT_FALSE(At(kStart, Static));
  EXPECT_TRUE(Logged("root not assign: Static"));
  At()->OnShow({});
  EXPECT_TRUE(Logged("状态非法 : Showing"));
}

TEST_F(Heads, ItCoversWhatItFollowsAndAStillFrameLeavesItAlone) {
  Ptr ui;
  target->transform()->Position(kStart + Vec3(3, 0, 2));
  GameSceneUIMod::CreateOrRefresh(ui, "Probe.prefab", target->transform(), 0, false, Dynamic, 0, -1, Vec3(0, 2, 0));
  Arrive();
  Frames();
  EXPECT_LT(Off(ui, kStart + Vec3(3, 2, 2)), 0.1f);
  // The scale is 30 over the camera's height above kStart.y, so 0.75 from 40 up; the offset of the
  // widget does not enter.
  EXPECT_NEAR(ScaleOf(ui), 30 / (map->Active->CameraTransform()->Position().y - kStart.y), 1e-3);

  int placed = ui->lateUpdates;
  Frames(3);
  EXPECT_TRUE(ui->lateUpdates == placed && !GameSceneUIMod::IsCameraChanged);
  target->transform()->Position(kStart);
  Frames();
  EXPECT_LT(Off(ui, kStart + Vec3(0, 2, 0)), 0.1f);
  Control().ResetPos(kStart + Vec3(5, 0, 0), 40);
  Frames(2);
  EXPECT_LT(Off(ui, kStart + Vec3(0, 2, 0)), 0.1f);

  ui->OnHide();
  ui->OnShow({});
  Frames();
  EXPECT_LT(Off(ui, kStart + Vec3(0, 2, 0)), 0.1f);
  // A scale that comes out below MinScale ends as 0 and is not raised to MinScale.
  ui->MinScale = 5;
  Zoom(45);
  EXPECT_EQ(ScaleOf(ui), 0);
}

TEST_F(Heads, RootsOfTheOtherSideAndInactiveOnesRest) {
  // One root for outside, one for home and one that serves both: after one frame outside and two
  // at home they have had 1, 2 and 3 updates.
  Ptr outside = At(), inside = At(kStart, InCity), cards = At(kStart, CardBattleHP);
  Frames();
  GameState::HomeState(EHomeState::InHome);
  Frames(2);
  EXPECT_EQ(std::tuple(outside->updates, inside->updates, cards->updates), std::tuple(1, 2, 3));
  GameState::HomeState(EHomeState::OutHome);

  heads.SetUIRootActive(Dynamic, false);
  // The camera moves while the root rests and stands still again when it wakes, so the missed move
  // has to be remembered.
  Control().ResetPos(kStart + Vec3(5, 0, 0), 40);
  Frames(3);
  heads.SetUIRootActive(Dynamic, true);
  Frames(2);
  EXPECT_LT(Off(outside, kStart), 0.1f);

  auto* canvas = heads.UI3DRootConfigs[size_t(Dynamic)]->canvas.get();
  canvas->Enabled(false);
  Control().ResetPos(kStart + Vec3(-5, 0, 0), 40);
  Frames(3);
  canvas->Enabled(true);
  Frames(2);
  EXPECT_LT(Off(outside, kStart), 0.1f) << "also after its canvas was off";
}

TEST_F(Heads, OnACanvasInTheWorldItStandsAtItsPointOrCoversIt) {
  // `kept` lies far to the east and is held at the screen's edge or within it. A perspective
  // projection mirrors points behind the camera, so `behind` would come out on the left without a
  // correction.
  Ptr covers = At(kStart + Vec3(2, 0, 0), CardBattleHP), kept = At(kStart + Vec3(200, 0, 0), CardBattleHum),
      behind = At(kStart + Vec3(100, 0, -200), CardBattleHum);
  Frames();
  EXPECT_LT(Off(covers, kStart + Vec3(2, 0, 0)), 0.1f);
  EXPECT_LE(uiCamera->WorldToScreenPoint(kept->Position()).x, kWidth);
  EXPECT_GT(uiCamera->WorldToScreenPoint(behind->Position()).x, kWidth / 2) << "east is on the right also behind the camera";
  covers->UpdateFollowPosition(true, false, false);
  EXPECT_LT(glm::distance(covers->Position(), kStart + Vec3(2, 0, 0)), 1e-3f);
}

TEST_F(Heads, LevelsComeFromTheProfileAndTheLastOneHoldsBeyondIt) {
  auto* profile = Make<Velkin::BigSceneFx::UIHeadLodProfiles>();
  profile->UIHeadSettings = {{.name = "Probe"},
                             {.name = "Probe.prefab", .Lod_Height_Offsets = {{1, 2}, {3, 4}}, .Lod_Sizes = {{5, 6}, {7, 8}}}};
  profile->Default = profile;
  GameSceneUIUtils::Init();
  EXPECT_TRUE(Logged("index:0 name"));
  Ptr ui = At();
  // Level 1 takes the first pair of each list and 2 the second. Level 4 has none, so the last
  // upper values, 8 and 4, serve as both ends; 0 gets scale 1 and offset 0.
  for (auto [lod, expected] : {std::pair{1, "5 6 1 2"}, {2, "7 8 3 4"}, {4, "8 8 4 4"}, {0, "1 1 0 0"}}) {
    SceneUICalculationData data;
    ui->FillData(data, true, lod);
    EXPECT_EQ(Format("{0} {1} {2} {3}", data.MinScaleSizes, data.MaxScaleSizes, data.MinOffsetYs, data.MaxOffsetYs), expected);
  }

  ui->CanCenterOffset = true;
  auto lookFrom = [&](float distance) { Control().ResetPos(kStart, distance); };
  lookFrom(80);
  Frames(3);
  const float there = ScaleOf(ui);
  lookFrom(20);
  Frames(3);
  EXPECT_NE(ScaleOf(ui), there);
  ui->act = [&] { lookFrom(80); };
  Frames(3);
  EXPECT_EQ(ScaleOf(ui), there) << "also where the camera jumps after the frame's distance was measured";
}

TEST_F(Heads, AnotherScreenSizeIsToldOnceAndWidgetsFollow) {
  const Vec3 aside = kStart + Vec3(3, 0, 2);
  Ptr ui = At(aside);
  Frames();
  std::string told;
  Facade::UI::OnScrrenInfoChange += {this, [&](int width, int height, auto) { told += Format("{0}x{1} ", width, height); }};
  host::Screen::Resize(800, 600);
  Frames(1, 0.3f);  // so slow that it is noticed at once
  // Long enough for several more checks of the screen, none of which may tell the same size again.
  Seconds(1);
  EXPECT_LT(Off(ui, aside), 0.5f);
  EXPECT_EQ(told, "800x600 ");
}

}  // namespace
}  // namespace SlgGame
