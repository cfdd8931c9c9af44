/*
 * Tests the systems that tie scene objects to entities: the transforms of armies, the activity of
 * effects and the place and size of widgets. Each test builds entities, links a scene object to
 * them, calls Run and compares the object with values worked out by hand. Several steps share one
 * world, so the state left by one step is part of the next.
 */
#include "army/components/C3DUI.h"
#include "army/testing/UnitsTest.h"
#include "facade/BigScene.h"
#include "render/camera/CameraMgr.h"
#include "ui/framework/FrameMgr.h"

using namespace ECS;
using namespace ECS::Zarn;

namespace {

struct SceneObjects : UnitsTest {
  // The widget test sets this global to a lambda of its own; clearing it here keeps that from
  // reaching other tests, even if an assertion fails.
  ~SceneObjects() override { Velkin::BigSceneFx::Facade::Common::GetViewDist = {}; }

  host::Transform* Link(Entity entity, host::Transform* parent = nullptr) {
    host::Transform* object = host::GameObject::Create("object")->transform();
    object->Parent(parent);
    entities.AddComponentObject(entity, object);
    return object;
  }
};

}  // namespace

TEST_F(SceneObjects, AMapObjectStandsAtItsArmysCentre) {
  host::Transform* parent = host::GameObject::Create("parent")->transform();
  parent->Position({100, 0, 0});
  struct Case {
    bool smooth, inWorld;
    int32_t flags;
    float degrees;
  } cases[] = {{false, false, 0, 90},
               {true, false, 0, 22.5f},
               {true, true, 0, 22.5f},
               {true, false, FlagMask(EArmyLogicFlags::IgnoreSmoothRotate), 90}};
  // The system turns by twice the frame time, so 22.5 of 90 degrees means a step of 0.25, from a
  // frame of 0.125 s. The parent's 100 is added only where the local pose is written: the first
  // case ends at (102, 1, 0), as the centre 2 ahead is turned to the side.
  for (const Case& one : cases) {
    Entity army = Body(
        {}, CArmy{.FightBounding = {{0, 0, 2}}, .State = EArmyState::Fight, .SmoothRotate = one.smooth, .LogicFlags = one.flags});
    if (one.inWorld) entities.AddComponent<CCopyArmyWordTransform>(army);
    host::Transform* object = Link(army, parent);
    Place(army, {0, 1, 0}, host::FromEuler({0, 90, 0}));
    Run();
    EXPECT_THAT(object->Position(), Near(Vec3(one.inWorld ? 0 : 100, 1, 0) + host::FromEuler({0, one.degrees, 0}) * Vec3(0, 0, 2)))
        << &one - cases;
  }
}

TEST_F(SceneObjects, AHiddenArmyHidesTheEffectsOfItsUnits) {
  Entity army = Body({}, CVisible{true}), unit = Body({}, CVisible{true}, CArmyClick{}),
         effect = entities.CreateEntity(WorldSystem::Inst()->EffectArchetypeSynVisable());
  entities.SetComponentData(effect, CVisible{true});
  EntityHelper::AddChildEntity(army, unit);
  EntityHelper::AddChildEntity(unit, effect);
  host::GameObject* object = Link(effect)->gameObject();
  // The changes build on each other. Showing the unit in the second step doesn't help, since the
  // army above it is still hidden; only the third step leaves the whole chain visible.
  for (auto [entity, visible, active] :
       {std::tuple(army, false, false), {unit, true, false}, {army, true, true}, {effect, false, false}}) {
    entities.SetComponentData(entity, CVisible{visible});
    Run();
    EXPECT_EQ(object->ActiveSelf(), active);
  }

  Entity ambush = Body({}, CVisible{false});
  entities.SetComponentData(effect, CVisible{true});
  // This run uses up the change of the effect's own CVisible, so what follows can only come from
  // the change of parent.
  Run();
  EntityHelper::RemoveChildEntity(army, unit, true);
  EntityHelper::AddChildEntity(ambush, unit);
  Run();
  EXPECT_FALSE(object->ActiveSelf());
  // Without a parent the unit is the top of its tree, and the hidden ambush no longer counts.
  EntityHelper::RemoveChildEntity(ambush, unit, false);
  Run();
  EXPECT_TRUE(object->ActiveSelf());
}

TEST_F(SceneObjects, AWidgetFollowsAndIsSizedByTheView) {
  // Both cameras show 10 up and down, so a point keeps its place.
  auto* screens = host::GameObject::Create("screens")->AddComponent<host::Camera>();
  for (host::Camera* one : {camera, screens}) {
    one->Orthographic(true);
    one->OrthographicSize(10);
    one->FarClip(50);
  }
  camera->transform()->Position({0, 130, 0});
  SlgGame::CameraMgr::Inst().OnAddBaseCamera(camera);
  VlkGame::FrameMgr::Inst().uiCamera = screens;
  // The third case expects 15 / 20 = 0.75 from this distance. The second fits the camera's height
  // instead: 130 - 100 = 30 is a quarter of the way from 10 to 90, and a quarter of the way from
  // 1.5 down to 0.5 is 1.25.
  Velkin::BigSceneFx::Facade::Common::GetViewDist = [] { return 20.0f; };
  const Entity target = Body({1, 130, 5});

  struct Case {
    C3DUI widget;
    float y, scale;
  } cases[] = {
      {{.FollowOffset = {0, 2, 0}}, 2, 1},
      {{.IsCanScale = true, .BaseY = 100, .MinDistance = 10, .MaxDistance = 90, .MinScale = 0.5f, .MaxScale = 1.5f}, 0, 1.25f},
      {{.IsCanScale = true, .InitDistance = 15, .MinScale = 0.5f, .MaxScale = 2}, 0, 0.75f},
      {{.IsCanScale = true, .InitDistance = 5, .MinScale = 0.5f, .MaxScale = 2, .AutoClose = true}, 0, 0},
      {{.MaxDistance = 40, .FollowOffset = {0, 9, 0}, .ScaleAndOffset = true, .MaxLHOffsetY = 6, .MinLodSize = 2, .MaxLodSize = 4},
       3,
       3},
  };
  host::Transform* object = nullptr;
  for (Case& one : cases) {
    one.widget.TargetObj = target;
    object = Link(Body({}, one.widget));
    Run();
    EXPECT_THAT(object->Position(), At(1, one.y, 0)) << &one - cases;
    EXPECT_THAT(object->LocalScale(), At(one.scale, one.scale, 1)) << &one - cases;
  }

  // From here on, object is that of the last case, which stood at a height of 3.
  entities.Write<Translation>(target).Value.x += 0.005f;
  Run();
  EXPECT_THAT(object->Position(), At(1, 3, 0));
  // Now the target is behind the camera, and the widget is expected far outside the 10 that the
  // view shows up and down.
  entities.Write<Translation>(target).Value.z = -500;
  Run();
  EXPECT_THAT(object->Position(), At(0, -2000, 0));
  entities.DestroyEntity(target);
  Run();
  EXPECT_THAT(object->Position(), At(2000, 0, 0));
  SlgGame::CameraMgr::Inst().OnRemoveBaseCamera(camera);
}
