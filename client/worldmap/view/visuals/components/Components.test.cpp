/*
 * Runs the components of a visual through the handle calls of VF, on small prefabs and with time
 * moved on by hand. The tests share one pattern: calls made before the load must take effect with
 * it, and an instance or visual that is given back must carry nothing into its next use. To see
 * the latter, they keep raw pointers to parts of an instance, or show the same prefab again and
 * look for leftovers.
 */
#include "facade/BigScene.h"
#include "host/animation/Animation.h"
#include "host/objects/GameObject.h"
#include "host/particles/LineRenderer.h"
#include "host/particles/ParticleSystem.h"
#include "resources/manager/StandardResourceManager.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/scene/BigSceneUtils.h"
#include "worldmap/scene/Scene.h"
#include "worldmap/scene/paths/BPVector3.h"
#include "worldmap/view/testing/VisualTest.h"
#include "worldmap/view/visuals/IGameObj.h"
#include "worldmap/view/visuals/MapLodFSMParam.h"
#include "worldmap/view/visuals/components/GameObjectMaterialEffect.h"
#include "worldmap/view/visuals/components/Line.h"
#include "worldmap/view/visuals/components/MapLodFSM.h"

namespace Velkin::BigSceneFx::View {
namespace {

using CmdType = MapLodFSMParam::CmdType;

class VisualParts : public VisualTest {
 protected:
  // Reads the shared slot, so comparing the address with wall tells whether an effect has put a
  // copy in its place.
  host::Material& MaterialOf(int handle, const char* child, size_t slot = 0) {
    return *Child(handle, child)->GetComponent<host::Renderer>()->SharedMaterials()[slot];
  }
  // The level is stored before it is announced, so a listener that reads CurrentLod finds the new
  // one.
  void MapLod(int lod) {
    map->Active->currentKnow.CurrentLod = lod;
    Facade::Common::OnMapLodChangd(lod);
  }
  host::Material* wall = resources->GetAssetSync<host::Material>("Wall.mat");
};

TEST_F(VisualParts, ACastleTurnsIntoAMarkerWithTheMapLevel) {
  constexpr uint32_t kMask = kRender | ATUtils::COM_MapLodFSM;
  MapLod(2);
  int handle = Create(kMask, 9);
  MapLodFSMParam* param = MapLodFSMParam::Get();
  param->AddCmdDescription(2, true, CmdType::LoadNewRes, 0, "Castle.prefab");
  param->AddCmdDescription(3, true, CmdType::LoadNewRes, 0, "Marker.prefab");
  // The second argument tells entering from leaving. Entering level 4 hides the visual with value
  // 2, and leaving it shows it again with value 1.
  param->AddCmdDescription(4, true, CmdType::Visible, 2);
  param->AddCmdDescription(4, false, CmdType::Visible, 1);
  VF::SetMapLodFSMParam(handle, param);
  Load(handle);
  EXPECT_EQ(VF::GetResName(handle), "Castle.prefab") << "the start state chose it, and the caller heard of the load";
  // The start state is level 2, and of the four descriptions just one belongs to entering it.
  EXPECT_EQ(VF::GetSafeObj(handle)->GetComponent<MapLodFSM>()->FindState<MapLodFSMState>(2)->EnterCommandList.size(), 1u);

  // Level 1 has no state and level 4 names no resource, so both keep what was there: 4 hides the
  // marker after 3, but the castle after 2.
  const struct {
    int lod;
    const char* shown;
    bool visible;
  } steps[] = {{1, "Castle.prefab", true},
               {3, "Marker.prefab", true},
               {4, "Marker.prefab", false},
               {2, "Castle.prefab", true},
               {4, "Castle.prefab", false}};
  for (auto [lod, shown, visible] : steps) {
    MapLod(lod);
    // Entering a level may start a load, so the resource and the visibility are read after it has
    // ended.
    ASSERT_TRUE(Until([&] { return VF::IsLoaded(handle); }));
    EXPECT_EQ(VF::GetResName(handle), shown) << lod;
    EXPECT_EQ(VF::IsVisible(handle), visible) << lod;
  }

  // Taken before the visual goes to the cache, to look at it there and to recognise it later. The
  // version and the delay are set so that it is kept, and creating with key 9 again gets it back.
  IGameObj* visual = VF::GetSafeObj(handle);
  VF::SetVersion(handle, 1);
  VF::SetDelayDestroyTime(handle, 10);
  VF::DestroyGameObject(handle, true, false);
  MapLod(3);
  EXPECT_FALSE(visual->Visible()) << "nothing shows from the cache";
  handle = Create(kMask, 9);
  EXPECT_EQ(VF::GetResName(handle), "Marker.prefab");
  VF::DestroyGameObject(handle, true, false);
  // The level changes while the visual is cached, so it has to catch up when it comes out.
  MapLod(2);
  handle = Create(kMask, 9);
  EXPECT_TRUE(VF::IsVisible(handle)) << "though the missed level began a load on its way out of the cache";

  // Not kept this time, yet the next Show gets the same object, now without its states. Announcing
  // level 2 would bring the castle back if one had stayed.
  VF::DestroyGameObject(handle, false, false);
  handle = Show(kMask, "Line.prefab");
  MapLod(2);
  EXPECT_EQ(VF::GetSafeObj(handle), visual);
  EXPECT_EQ(VF::GetResName(handle), "Line.prefab") << "the states ended with their visual";

  // The second load starts without waiting for the first, and each brings its own record. If the
  // records were added up, state 3 would have two enter commands.
  for (const char* next : {"Marker.prefab", "Castle.prefab"}) {
    param = MapLodFSMParam::Get();
    param->AddCmdDescription(3, true, CmdType::LoadNewRes, 0, "Line.prefab");
    VF::SetMapLodFSMParam(handle, param);
    VF::SetResName(handle, next);
    VF::Load(handle, nullptr);
  }
  auto* far = VF::GetSafeObj(handle)->GetComponent<MapLodFSM>()->FindState<MapLodFSMState>(3);
  ASSERT_TRUE(far) << "a reload takes up the new record";
  EXPECT_EQ(far->EnterCommandList.size(), 1u) << "and a load that replaces another drops the old one";
}

TEST_F(VisualParts, AMachineLeavesAndEntersItsStates) {
  auto* machine = VF::GetSafeObj(Create(kRender))->AddComponent<FSM>();
  // Each action writes a sign and the id: "+" for entering, "=" for entering again, "-" for
  // leaving. State 1 is the start state, and an id that is already taken is refused.
  for (int id : {1, 2}) {
    auto state = std::make_shared<FSMStateAction>();
    state->EnterAction = [=, this](IGameObj*, bool again) { heard += (again ? "=" : "+") + ToText(id); };
    state->ExitAction = [=, this](IGameObj*) { heard += "-" + ToText(id); };
    EXPECT_TRUE(machine->AddState(state, id, id == 1));
    EXPECT_FALSE(machine->AddState(state, id, false));
  }
  // Init gives "+1", Translate(1) "=1" and Translate(2) "-1+2". State 3 is unknown, so it is
  // logged and the machine stays in 2; removing the component then leaves that state with "-2".
  machine->Init();
  for (int id : {1, 2, 3}) machine->Translate(id);
  EXPECT_EQ(log.Take(), "[FSM.Translate] FSM not found state id=3\n");
  machine->Owner()->RemoveComponent<FSM>();
  EXPECT_EQ(Heard(), "+1=1-1+2-2");
}

TEST_F(VisualParts, ClipsAndSmokeStartWithTheLoadAndGoBackAsTheyCame) {
  int handle = Create(kRender | ATUtils::COM_Animation | ATUtils::COM_Particle);
  VF::SetResName(handle, "Castle.prefab");
  VF::PlayAnimation(handle, "wave");
  VF::SetAnimationSpeed(handle, 2);
  VF::SetParticleSpeed(handle, 3);
  Load(handle);
  // At speed 2, half a second of play reaches time 1 in a clip of length 2, where the roof stands
  // at about 1.
  Seconds(0.5f);
  EXPECT_NEAR(Child(handle, "Roof")->transform()->LocalPosition().y, 1, 0.11);
  EXPECT_TRUE(VF::IsAnimationPlaying(handle, "Castle@wave"));
  float length;
  VF::PlayAnimation(handle, "wave", length);
  EXPECT_EQ(length, 2);
  VF::StopAnimation(handle);
  EXPECT_FALSE(VF::IsAnimationPlaying(handle, ""));

  // These pointers outlive the visual's use of the instance, so the speeds can be checked after it
  // was given back.
  auto* smoke = Child(handle, "Smoke")->GetComponent<host::ParticleSystem>();
  auto* player = VF::TryGetGameObject(handle)->GetComponent<host::Animation>();
  EXPECT_EQ(smoke->Main().simulationSpeed, 3);
  VF::Pause(handle);
  EXPECT_TRUE(smoke->IsPaused());
  VF::PlayParticle(handle);
  EXPECT_TRUE(smoke->IsPlaying());
  VF::DestroyGameObject(handle, false, false);
  EXPECT_EQ(smoke->Main().simulationSpeed, 1);
  EXPECT_EQ(player->States()[0].speed, 1);

  // The same instance serves again, but it is hidden during the load. The crossfade needs players,
  // so they must have been found once it is shown.
  handle = Create(kRender | ATUtils::COM_Animation | ATUtils::COM_Particle);
  VF::SetResName(handle, "Castle.prefab");
  VF::SetVisible(handle, false);
  Load(handle);
  VF::SetVisible(handle, true);
  VF::CrossfadeAnimation(handle, "wave", 0.1f);
  EXPECT_TRUE(VF::IsAnimationPlaying(handle, "wave")) << "though it came hidden";
  EXPECT_EQ(player->States()[0].speed, 1);
  EXPECT_EQ(smoke->Main().simulationSpeed, 1);

  // A clip started on a hidden visual must not begin to play when the next user shows the
  // instance.
  VF::SetVisible(handle, false);
  VF::PlayAnimation(handle, "wave");
  VF::DestroyGameObject(handle, false, false);
  Show(kRender, "Castle.prefab");
  EXPECT_FALSE(player->IsPlaying()) << "what was played while it was hidden";
}

TEST_F(VisualParts, EffectsChangeOnlyCopiesOfTheMaterials) {
  int handle = VF::CreateCommonlyGameObject(CommonlyGameObjType::NormalGameObjectWithChangeColor, -1);
  VF::SetResName(handle, "Castle.prefab");
  // Asked for before the load, so the component must hold the colour until there are materials to
  // copy.
  VF::ChangeColor(handle, {0, 0, 1, 1}, 0);
  Load(handle);
  EXPECT_EQ(&MaterialOf(handle, ""), wall);
  // The colour reaches just the first slot of the roof; its second slot and the shared wall keep
  // the keyword off.
  EXPECT_EQ(MaterialOf(handle, "Roof").GetColor("_ChangeColor"), (host::Color{0, 0, 1, 1}));
  EXPECT_FALSE(MaterialOf(handle, "Roof", 1).IsKeywordEnabled("_CHANGECOLOR") || wall->IsKeywordEnabled("_CHANGECOLOR"));

  // The reference turns empty when the copy is destroyed, which takes effect once frames have run.
  Ref<host::Material> copy = &MaterialOf(handle, "Roof");
  VF::ClearMaterialEffect(handle, true);
  Frames();
  EXPECT_FALSE(copy);
  EXPECT_EQ(&MaterialOf(handle, "Roof"), wall);
  VF::SetZOffset(handle, -2);
  EXPECT_EQ(MaterialOf(handle, "").GetFloat("_OffsetUnits"), -2);
  EXPECT_TRUE(MaterialOf(handle, "Roof").IsKeywordEnabled("_CHANGECOLOR")) << "the list outlasts a clear";
  VF::DestroyGameObject(handle, false, false);

  handle = Show(kRender, "Castle.prefab");
  EXPECT_EQ(&MaterialOf(handle, "Roof"), wall);
  // The mask asked for no material component, so this call has to add one, and the destroy has to
  // undo its effect as well.
  VF::AddMaterialEffect(handle, {.ParameterType = SlgGame::MaterialEffectParameterTypes::RenderQueue, .IntValue = 3100});
  EXPECT_EQ(MaterialOf(handle, "").RenderQueue(), 3100);
  VF::DestroyGameObject(handle, false, false);
  EXPECT_EQ(&MaterialOf(Show(kRender, "Castle.prefab"), ""), wall) << "an added component is torn down too";
}

TEST_F(VisualParts, FadesStartWithTheLoadAndEndWithTheVisual) {
  constexpr uint32_t kMask = kRender | ATUtils::COM_TweenAlpha | ATUtils::COM_GameObjectMaterialEffect;
  int other = Show(kMask, "Castle.prefab"), handle = Create(kMask);
  VF::FadeIn(handle, 1);
  // Two seconds without a resource must not use up the fade of 1 s; it starts with the load.
  Seconds(2);
  VF::SetResName(handle, "Castle.prefab");
  Load(handle);
  // Giving back another fading visual must leave this fade alone: after 0.25 s of 1 s, 0.75 is
  // still hidden.
  VF::DestroyGameObject(other, false, false);
  Seconds(0.25f);
  EXPECT_NEAR(MaterialOf(handle, "").GetFloat("_HidePercent"), 0.75, 1e-3);
  VF::FadeOut(handle, 0.5f);
  Seconds(0.25f);
  // The fade out starts at 0.75 and has 0.25 to go; half of its 0.5 s covers 0.125, which makes
  // 0.875.
  EXPECT_NEAR(MaterialOf(handle, "").GetFloat("_HidePercent"), 0.875, 1e-3);
  Seconds(0.3f);
  EXPECT_FALSE(VF::IsVisible(handle));
  VF::FadeIn(handle, 0);
  EXPECT_TRUE(VF::IsVisible(handle));
  VF::FadeOut(handle, 1);
  Seconds(0.25f);
  VF::FadeIn(handle, 1);
  // The fade out got to 0.25 in its first quarter, and the new fade in goes on from there instead
  // of jumping to fully hidden.
  EXPECT_NEAR(MaterialOf(handle, "").GetFloat("_HidePercent"), 0.25, 1e-3) << "it comes back in mid-way";

  int known = Show(kMask, "Castle.prefab", 5);
  VF::SetVersion(known, 1);
  VF::SetDelayDestroyTime(known, 10);
  // With 0.5 s the visual goes to the cache in the middle of its fade, with 2 s after the end,
  // when it is already invisible. Both must come back fully shown.
  for (float faded : {0.5f, 2.0f}) {
    VF::FadeOut(known, 1);
    Seconds(faded);
    VF::DestroyGameObject(known, true, false);
    known = Create(kMask, 5);
    Seconds(1);
    EXPECT_TRUE(VF::IsVisible(known) && MaterialOf(known, "").GetFloat("_HidePercent") == 0) << "back from the cache";
  }
  VF::DestroyGameObject(known, false, false);

  VF::FadeOut(handle, 1);
  Seconds(0.5f);
  VF::DestroyGameObject(handle, false, false);
  // Two seconds would be enough for the old fade to end and hide the new visual. The fade after
  // that must start from 0 to reach 0.5 half-way.
  handle = Show(kMask, "Castle.prefab");
  Seconds(2);
  EXPECT_TRUE(VF::IsVisible(handle)) << "the fade doesn't reach its next use";
  VF::FadeOut(handle, 1);
  Seconds(0.5f);
  EXPECT_NEAR(MaterialOf(handle, "").GetFloat("_HidePercent"), 0.5, 1e-3);
}

TEST_F(VisualParts, ATweenLetsGoForTheNextAndOfAnInstanceThatWasGivenBack) {
  int handle = Create(kRender);
  // Before the load just the last move is kept, so "replaced" is never heard; the scale is a tween
  // of its own and stays.
  VF::DoMove(handle, {9, 9, 9}, 1, Note("replaced"));
  VF::DoLocalMove(handle, {1, 0, 0}, 1, Note("moved"));
  VF::DoScale(handle, Vec3(2), 1, Note("scaled"));
  VF::SetResName(handle, "Marker.prefab");
  Load(handle);
  Seconds(1.1f);
  EXPECT_EQ(Heard(), "moved scaled ");
  EXPECT_EQ(VF::GetPosition(handle), Vec3(1, 0, 0));

  // The second move begins at 0.5 s and ends at 1.5 s, the first ends at 2 s. So the callbacks
  // come in the order "second first", though the first move no longer sets the position.
  VF::DoMove(handle, {9, 0, 0}, 2, Note("first"));
  Seconds(0.5f);
  VF::DoMove(handle, {1, 0, 0}, 1, Note("second"));
  Seconds(1.75f);
  EXPECT_EQ(Heard(), "second first ");
  EXPECT_EQ(VF::GetPosition(handle), Vec3(1, 0, 0)) << "where it was sent last";

  VF::DoMove(handle, {9, 0, 0}, 2, {});
  VF::DoJump(handle, {1, 0, 0}, 4, 1, 1, {});
  Seconds(1.5f);
  EXPECT_EQ(VF::GetPosition(handle), Vec3(1, 0, 0)) << "where it has hopped";

  VF::DoJump(handle, {3, 0, 0}, 4, 1, 1, Note("landed"));
  Seconds(0.5f);
  // Half-way through the hop x is between 1 and 3, and y is at its peak of 4.
  EXPECT_TRUE(Near(VF::GetPosition(handle), {2, 4, 0}));
  host::GameObject* instance = VF::TryGetGameObject(handle);
  VF::DestroyGameObject(handle, false, false);
  handle = Show(kRender, "Marker.prefab");
  ASSERT_EQ(VF::TryGetGameObject(handle), instance);
  // The hop was half done when its visual was destroyed. Its callback still comes after a full
  // second, between the checks at 0.9 s and 1.1 s, but the tween must not move the instance for
  // its new visual.
  VF::SetPosition(handle, Vec3(50), false, 0);
  Seconds(0.4f);
  EXPECT_EQ(Heard(), "");
  Seconds(0.2f);
  EXPECT_EQ(Heard(), "landed ");
  EXPECT_EQ(VF::GetPosition(handle), Vec3(50));
}

TEST_F(VisualParts, ALineLiesOnTheGroundInItsSegments) {
  host::GameObject* root = host::GameObject::Create("root");
  // Writes each point as x and its height above the march line offset, with "|" after each line
  // renderer, so segments can be told apart.
  auto drawn = [&] {
    std::string text;
    for (auto* line : root->GetComponentsInChildren<host::LineRenderer>()) {
      for (Vec3 point : line->Positions()) text += Format("{0}:{1:F0} ", point.x, point.y - BigSceneUtils::MarchLineHeightOffset);
      text += "| ";
    }
    return text;
  };
  auto points = std::make_shared<std::vector<Vec3>>(std::vector<Vec3>{{1, 7, 1}, {2, 7, 1}, {3, 7, 1}, {4, 7, 1}, {5, 7, 1}});
  int handle = VF::CreateCommonlyGameObject(CommonlyGameObjType::LineRenderGameObject, -1);
  VF::SetLineCenterPositions(handle, Vec3(0));
  // The numbers are where segments end: 3 closes the first after three points, and 50 is cut to
  // the five there are. Points flagged true keep their own height of 7, the others are laid on the
  // ground at 105.
  VF::SetLinePositions(handle, points, true, {false, false, false, true, true}, {3, 50});
  // The list was passed with duplicate set, so the line must still draw all five points.
  points->pop_back();
  VF::GetSafeObj(handle)->GetComponent<Line>()->Width(0.3f);
  VF::SetResName(handle, "Line.prefab");
  VF::AttachTo(handle, root);
  Load(handle);
  EXPECT_EQ(drawn(), "1:105 2:105 3:105 | 4:7 5:7 | ");
  EXPECT_EQ(root->GetComponentsInChildren<host::LineRenderer>()[1]->EndWidth(), 0.3f);

  // One segment replaces the two, and the second renderer must not go on drawing the old points.
  VF::SetLinePositions(handle, std::vector<ECS::Zarn::BPVector3>{{.pos = {1, 0, 1}}, {.pos = {2, 0, 1}}}, false, true, 0);
  VF::SetLineVisiable(handle, false);
  EXPECT_EQ(drawn(), "");
  VF::SetLineVisiable(handle, true);
  EXPECT_EQ(drawn(), "1:105 2:105 | ");
  VF::DestroyGameObject(handle, false, false);

  handle = VF::CreateCommonlyGameObject(CommonlyGameObjType::LineRenderGameObject, 7);
  VF::SetResName(handle, "Line.prefab");
  VF::AttachTo(handle, root);
  Load(handle);
  EXPECT_EQ(root->GetComponentInChildren<host::LineRenderer>()->EndWidth(), 1) << "not that of the last line";
  // Without flags all points lie on the ground. The list now has four points, so the ends 2 and 4
  // make two pairs.
  VF::SetLinePositions(handle, points, true, {}, {2, 4});
  VF::SetVersion(handle, 1);
  VF::SetDelayDestroyTime(handle, 10);
  VF::DestroyGameObject(handle, true, false);
  Frames();
  EXPECT_EQ(drawn(), "") << "no segment shows from the cache";
  handle = VF::CreateCommonlyGameObject(CommonlyGameObjType::LineRenderGameObject, 7);
  EXPECT_EQ(drawn(), "1:105 2:105 | 3:105 4:105 | ");
  VF::DestroyGameObject(handle, false, false);
  // After the frames root has no children left, so the objects of the extra segments are gone too.
  Frames();
  EXPECT_EQ(root->transform()->ChildCount(), 0);
}

}  // namespace
}  // namespace Velkin::BigSceneFx::View
