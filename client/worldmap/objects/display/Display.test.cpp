// What no kind of the server reaches: wrong calls, failing states, the shared plates, and the managers of the client's own objects.
#include "engine/core/ClearMode.h"
#include "messages/game/alliance.h"
#include "resources/pools/DynamicResMod.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/components/MapObjModelInfoComponent.h"
#include "worldmap/objects/display/CommonObjectContent.h"
#include "worldmap/objects/display/ObjectViewFSM.h"
#include "worldmap/objects/display/ResUtilsMain.h"
#include "worldmap/objects/display/layers/ClientObjectMgrBase.h"
#include "worldmap/objects/display/proxies/CommonContentResProxy.h"
#include "worldmap/objects/testing/KindsTest.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/scene/SceneInitParam.h"
#include "worldmap/scene/layers/LayerSystem.h"
#include "worldmap/scene/nodes/NodeHelper.h"
#include "worldmap/view/camera/CameraControlComponent.h"

namespace SlgGame {
namespace {

using namespace Velkin::BigSceneFx;
using enum EObjectViewStateType;

// Shared by all tests, so the fixture empties it first. Heard() takes the words out, and each
// check then sees only what was said since the last one.
std::string heard;
// One-shot hooks by which a test acts from inside a state's callback. They are emptied before they
// run, since what they do may lead back into the same callback.
std::function<void()> onDisable, onRelease;

// The table names three levels, so level 4 keeps the zero value Null, which the machine turns into
// Hide. Well 1 stands at kStart itself, well 2 stands 200 units further along x.
struct Well : ClientObjBaseReqSever {
  static constexpr KindInfo Kind{.contentFlag = ContentFlags::FocusLod, .states = {Model, Model, Icon}};
  eMapObjType ObjType() const override { return eMapObjType::Invalid; }
  Vec3 Position() const override { return ViewRig::kStart + Vec3(float(id - 1) * 200, 0, 0); }
};

struct WellContent : CommonObjectContent<Well> {
  struct State : ObjectViewState<WellContent, Well> {
    void Say(const char* word) { heard += Format("{0}.{1} ", StateType == Model ? "model" : "icon", word); }
    // The machine clears IsFirstEnterState only after this call, so the first entry since OnInit
    // says "first" and later ones say "on".
    void OnEnable(WellContent*) override { Say(IsFirstEnterState ? "first" : "on"); }
    void OnDisable(WellContent*) override {
      Say("off");
      if (onDisable) std::exchange(onDisable, nullptr)();
    }
    void OnRelease(WellContent*) override {
      if (onRelease) std::exchange(onRelease, nullptr)();
    }
  };
  WellContent() {
    MakeResProxy<CommonContentResProxy>(this);
    auto* machine = MakeFSM<ObjectViewFSM<WellContent, Well>>(this);
    // Hide gets no state, so at level 4 the machine has no current state and nothing more is
    // heard.
    for (auto type : {Model, Icon}) machine->RegisterState(type, std::make_shared<State>());
  }
};

// Two wells, of which only the first is near the start.
template <template <class, class> class Base>
struct Wells : Base<Well, WellContent> {
  // The map owns the wells; the array holds plain pointers to the same ones.
  bool InitDataFromTable() override {
    for (int64_t id : {1, 2}) {
      auto& well = this->_dataMap[id] = std::make_shared<Well>();
      well->Init(id);
      this->_dataArray.push_back(well.get());
    }
    return true;
  }
  ~Wells() override { this->Dispose(); }
};

struct DisplayTest : KindsTest {
  DisplayTest() {
    auto handler = std::make_unique<ClientObjectLayerHandler<Well, WellContent>>();
    LayerSystem::Inst().CreateLayer("LayerWell", std::move(handler), module.LayerClientObject)->Init({.scene = map->Active});
    heard.clear();
  }
  static std::string Heard() { return std::exchange(heard, ""); }
  void LookEast(float east) {
    Control().ResetPos(kStart + Vec3(east, 0, 0), 30);
    Settle();
  }
};

TEST_F(DisplayTest, StatesFollowTheMapsLevelAndTheView) {
  Wells<ClientObjectMgrBase> wells;
  wells.LoadData();
  Settle();
  EXPECT_EQ(Heard(), "model.first ");
  EXPECT_EQ(wells.GetObject(2)->baseContent, nullptr);
  Content* content = wells.GetObject(1)->baseContent;
  // Level 1 keeps the model that is already shown, so nothing is said. Level 3 swaps it for the
  // icon, 4 leaves the icon for no state at all, and 2 comes back to the model, which is no longer
  // new.
  for (auto [lod, expected] : {std::pair{1, ""}, {3, "model.off icon.first "}, {4, "icon.off "}, {2, "model.on "}}) {
    content->EventInterface()->OnLodChanged(lod);
    EXPECT_EQ(Heard(), expected) << lod;
  }
  LookEast(200);
  // Well 1 leaves as well 2 comes, and either may be handled first.
  EXPECT_THAT(Heard(), testing::AnyOf("model.off model.first ", "model.first model.off "));

  const int nodes = NodeHelper::NodeCount();
  wells.Clear();
  EXPECT_EQ(Heard(), "model.off ");
  EXPECT_EQ(NodeHelper::NodeCount(), nodes - 2);
  EXPECT_EQ((ClientObjectLayerHandler<Well, WellContent>::Inst), nullptr);
}

TEST_F(DisplayTest, ObjectsMayGoWhileOneOfTheirEventsIsHeard) {
  Wells<ClientObjectMgr_Dynamic> wells;
  wells.LoadData();
  wells.GetObject(1)->RegDataRefreshEvent([&](IObjEventData&) { wells.Clear(); });
  wells.GetObject(2)->RegDataRefreshEvent([&](IObjEventData&) { wells.Remove(2); });
  // Well 2 goes first: the event of well 1 clears them all, and there would be no well 2 left to
  // refresh.
  for (int64_t id : {2, 1}) {
    wells.GetObject(id)->RefreshData();
    EXPECT_FALSE(wells.GetObject(id));
  }
}

TEST_F(DisplayTest, CallsOutOfTurnAreRefusedAndAFailingStateDoesNotKeepTheRoot) {
  Well well;
  well.Init(1);
  WellContent content;
  // The state Null passes the check, so it is the missing object that is refused, and the state
  // stays Null for the next call.
  content.OnInit();
  EXPECT_TRUE(Logged("OnInit OBJ is Null! State=Null"));
  content.OnShow();
  EXPECT_TRUE(Logged("Content.OnShow 状态错误; State=Null"));
  content.OBJ = &well;
  content.OnInit();
  content.OnShow();
  content.OnRelease();
  EXPECT_TRUE(Logged("Content.OnRelease 状态错误; State=Showing"));

  // Thrown by the model's state. The machine catches it, so the icon's state isn't reached, but
  // the content's own release goes on, drops the root and ends as Released.
  onRelease = [] { throw std::runtime_error("dry"); };
  content.OnHide();
  content.OnRelease();
  EXPECT_TRUE(Logged("[ObjectViewFSM:::OnRelease] Error!"));
  EXPECT_EQ(content.MainGO(), nullptr);
  EXPECT_EQ(content.ViewState(), eViewContentState::Released);
}

TEST_F(DisplayTest, AnObjectMayRemoveItselfWhileItIsReleased) {
  Wells<ClientObjectMgr_Dynamic> wells;
  wells.LoadData();
  Settle();
  // The inner Remove comes while the content is being released, so the second release returns at
  // once instead of running the hooks again.
  onRelease = [&] { wells.Remove(1, false); };
  wells.Remove(1, false);
  EXPECT_EQ(wells.GetObject(1)->baseContent, nullptr);
  EXPECT_EQ((ClientObjectLayerHandler<Well, WellContent>::Inst->ContentsInUse()), 0u);
}

TEST_F(DisplayTest, AnObjectMayRemoveItselfWhileItsStateEnds) {
  Wells<ClientObjectMgr_Dynamic> wells;
  wells.LoadData();
  Settle();
  // Runs when the zoom ends the model's state. EnterState then finds its current state changed and
  // returns, so no icon is entered for a content that has lost its object.
  onDisable = [&] { wells.Remove(1, false); };
  Zoom(200);
  Heard();
  wells.CreateOrRefreshContent(wells.GetObject(1));
  Settle();
  EXPECT_EQ(Heard(), "icon.first ") << "the content's next user starts anew";
}

TEST_F(DisplayTest, WhatComesIntoViewIsAskedForOnceAndShownOnTheAnswer) {
  Wells<ClientObjectMgr_ReqServer> wells;
  auto asked = [&] {
    wells.CheckUpdate(1);
    std::vector<int64_t> ids;
    for (auto& request : Sent<Message::CSGetStrongHoldInfo>())
      ids.assign(request->StrongHoldListList().begin(), request->StrongHoldListList().end());
    return ids;
  };
  wells.LoadData();
  Settle();
  LookEast(200);
  EXPECT_THAT(asked(), testing::ElementsAre(2)) << "the first has left the view before it was asked for";
  // Entering again while the request is still open doesn't send another.
  wells.OnDataEnterViewport(2);
  EXPECT_THAT(asked(), testing::IsEmpty());

  Seconds(8.2f);
  asked();
  wells.OnDataEnterViewport(2);
  EXPECT_THAT(asked(), testing::ElementsAre(2)) << "it has waited in vain";
  EXPECT_EQ(Heard(), "");
  wells.RecvObj(wells.GetObject(2));
  Settle();
  EXPECT_EQ(Heard(), "model.first ");
}

TEST_F(DisplayTest, FootprintsSnapToTiles) {
  MapObjModelInfoComponent model(nullptr);
  // An odd width lands on a half, an even one on a whole number: 12.7 gives 12.5 for width 3 and
  // 13 for width 2. The tie at 12.5 with width 2 goes to 12.
  for (auto [x, width, snapped] : {std::tuple{12.7f, 3, 12.5f}, {12.7f, 2, 13.0f}, {12.5f, 2, 12.0f}}) {
    Vec3 place(x, 105, 0);
    model.ModelWidth = width;
    ClientObjBase::CorrectPosition(place, &model);
    EXPECT_EQ(place, Vec3(snapped, 105, 0.5f));
  }
}

TEST_F(DisplayTest, PlatesComeWithTheirMaterialsUntilTheEnd) {
  ResUtilsMain& plates = ResUtilsMain::Inst();
  EXPECT_TRUE(plates.GetFlagArea() && plates.GetRoyalFlagArea());
  for (const char* name : {"1.0001.0001.0001.000CityMat", "1.0000.0000.0001.000RoyalCityMat", "NoAllianceCityMat", "NoRoyalCityMat",
                           "FlagCommonDotMat", "OpBuildingRoyalMat", "FlagEnemyNormalRoyalMat"})
    EXPECT_TRUE(DynamicResMod::Inst().GetRes(name)) << name;
  // Only lowers the marks of what has been made: the next GetFlagArea runs MakeFlagArea again,
  // which takes up the materials already known by name.
  plates.Clear(ClearMode::ForLogin);
  EXPECT_TRUE(plates.GetFlagArea());
  plates.Dispose();
  EXPECT_FALSE(plates.GetFlagArea() || plates.GetBuildingColliderRing());
}

}  // namespace
}  // namespace SlgGame
