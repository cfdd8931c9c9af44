/*
 * Plays acts, equipment, cameras and skins on small made-up assets and checks what the scene then
 * holds. The battle tests register files with Cast, start an act and advance by frames of an
 * eighth of a second, then look entities up by prefab name. The skin tests build a model with
 * Dress, ask for skins and read the result as a short text from Worn. Requests made before Settle
 * overlap with loads that are still under way.
 */
#include "host/base/Random.h"
#include "scene/acts/ActTest.h"
#include "scene/battle/AttachSkillCamera.h"
#include "scene/battle/CalvaneSkinComponent.h"
#include "scene/battle/VirtualProjectileController.h"
#include "scene/entities/VlkEntityGameObjectMaterialEffect.h"

using namespace Velkin::Entities;
using namespace Velkin::Entities::Act;
using namespace Velkin::Projectile;
using namespace Velkin::Scenes;
using Calvane::CalvaneSkinComponent;
using testing::HasSubstr;

namespace {

class Battle : public ActTest {
 protected:
  // `more` lands inside the act's own object and the two closing braces follow it, so a caller can
  // close that object early and append further acts.
  static std::string Shot(const std::string& more) {
    return Json(R"({"EntityActVirtualProjectile": {"effectPrefab": "Fire.prefab", "impactEffect": "Ice.prefab", )" + more + "}}");
  }
};

TEST_F(Battle, AShotFliesItsShapeAndLeavesAnImpact) {
  struct Case {
    const char* fields;
    int frames;  // until it is half way
    Vec3 midway;
  };
  // The third shot waits 0.25 s and needs 10 / 20 = 0.5 s for its way, so it is half way after
  // 0.25 + 0.25 = 0.5 s. That is 4 frames, as for the two that fly for 1 s.
  const Case cases[] = {
      {R"("time": 1, "startBindingPoint": "Hand", "startOffset": [2, 0, 0])", 4, {1, 0.5f, 5}},
      {R"("time": 1, "effectType": "Parabola", "parabolaEffect": {"MaxHeight": 4})", 4, {0, 2, 5}},
      {R"("isBySpeed": true, "speed": 20, "delayTime": 0.25)", 4, {0, 0, 5}},
  };
  Files files;
  for (const Case& one : cases) files.push_back({Format("{0}.asset", files.size()), Shot(one.fields)});
  Cast(files);
  for (const Case& one : cases) {
    SCOPED_TRACE(one.fields);
    Play(Format("{0}.asset", &one - cases));
    Run(1 + one.frames);
    EXPECT_TRUE(Near(Named("Fire.prefab").at(0)->Position(), one.midway));
    Run(4);
    EXPECT_TRUE(Named("Fire.prefab").empty() && Near(Named("Ice.prefab").at(0)->Position(), {0, 0, 10}));
    Frames(41);
    EXPECT_EQ(All().size(), 2u);
  }
  EntityPtr own = Loaded("Fire.prefab", EntityActVirtualProjectile::ProjectileArchetype(), {5, 0, 0});
  Run(3);
  EXPECT_TRUE(own->IsLoaded() && Near(own->Position(), {5, 0, 0})) << "it waits to be shot";
  // Eight units in 1 s make one unit a frame, so four frames reach z = 4.
  CalvaneVirtualProjectileExtensions::SetVirtualProjectileTrajectory(own.get(), {5, 0, 0}, {5, 0, 8},
                                                                     std::make_unique<NormalEffect>(), 1, "", "", 0);
  Run(4);
  EXPECT_TRUE(Near(own->Position(), {5, 0, 4}));
  RangeRandomEffect scattered;
  scattered.RandomRange = 30;
  scattered.Init();
  Vec3 end = scattered.Update(Vec3(0), {0, 0, 10}, 1);
  // A turn of at most 30 degrees moves the end sideways by up to 10 * sin 30° = 5 and keeps its
  // distance of 10.
  EXPECT_TRUE(end.x != 0 && std::fabs(end.x) <= 5 && std::fabs(glm::length(end) - 10) < 0.01f);
}

TEST_F(Battle, ShotsFollowTheirTargetAndFlyOnWithoutTheirAct) {
  Cast({{"Volley.asset", Shot(R"("time": 3, "interval": 0.25, "maxTime": 0)")},
        {"Slow.asset", Shot(R"("isBySpeed": true)")},
        {"Nowhere.asset", Shot(R"("startBindingPoint": "Tail")")}});
  Play("Slow.asset");
  Play("Nowhere.asset");
  Run(2);
  EXPECT_THAT(log.Take(), testing::AllOf(HasSubstr("Slow.asset"), HasSubstr("Tail")));
  EXPECT_EQ(All().size(), 2u);

  ActPtr run = Play("Volley.asset");
  Run();
  foe->Position({6, 0, 10});
  Run(4);
  // With 0.25 s between them, shots start at 0, 0.25 and 0.5 s.
  ASSERT_EQ(Named("Fire.prefab").size(), 3u);
  run->Pause();
  Vec3 paused = Named("Fire.prefab")[0]->Position();
  Run(3);
  EXPECT_TRUE(Near(Named("Fire.prefab")[0]->Position(), paused));
  run->Stop();
  Remove(foe);
  // The last shot left just before the pause and has its 3 s, or 24 frames, still to go; 25 cover
  // that.
  Run(25);
  ASSERT_EQ(Named("Ice.prefab").size(), 3u);
  // The foe is gone, but its last known place still counts.
  EXPECT_TRUE(Near(Named("Ice.prefab")[0]->Position(), {6, 0, 10}));
}

TEST_F(Battle, EquipmentIsWornMovedByActsAndPutBack) {
  using enum EquipAttachComponent::EquipSolt;
  Cast({{"Sword.prefab", R"({"children": [{"name": "Bone"}], "components": {"Animator": {}, "VlkAnimator": {"states": [
           {"name": "standy", "clip": "Stand.asset"}, {"name": "swing", "clip": "attack.asset"}]}}})"},
        {"Swing.asset",
         Json(R"({"EntityActCardBattleEquipAnimator": {"solt": "RHand", "animatorName": "swing", "useCutomBinding": true,
                                  "useCutomPosAndRot": true, "pos": [0, 0, 2], "rot": [0, 90, 0]}})")}});
  auto* equipment = hero->GetComponent<EquipAttachComponent>();
  equipment->ChangeEquip(RHand, "Fire.prefab", "self");
  // The same slot is filled again while the first piece may still be loading; just one of them
  // remains.
  STTask<> worn = equipment->ChangeEquip(RHand, "Sword.prefab", "Hand");
  Settle();
  Run(4);
  EntityPtr sword = equipment->GetEquip(RHand)->Attach;
  EXPECT_TRUE(worn.IsCompleted() && All().size() == 3 && Near(sword->Position(), {0, 1, 0}));
  EXPECT_EQ(Pose(sword), kStand);
  equipment->SetBinding(RHand, "Tail");
  EXPECT_THAT(log.Take(), HasSubstr("无法找到绑定点:Tail"));
  hero->Position({5, 0, 0});
  EXPECT_TRUE(Near(sword->Position(), {5, 1, 0})) << "it stays in his hand";
  hero->Position(Vec3(0));
  ActPtr run = Play("Swing.asset");
  Run();
  EXPECT_EQ(Pose(sword), kAttack);
  // The place is counted from the unit and not from the hand, whose height of 1 is missing; a turn
  // of 90 degrees about y takes forward from z to x.
  EXPECT_TRUE(Near(sword->Position(), {0, 0, 2}) && Near(sword->Orientation(), {1, 0, 0}));
  run->Stop();
  Run();
  EXPECT_EQ(Pose(sword), kStand);
  // The hand and the old direction are back, while the act's offset of 2 along z stays: (0, 1, 0)
  // + (0, 0, 2).
  EXPECT_TRUE(Near(sword->Position(), {0, 1, 2}) && Near(sword->Orientation(), {0, 0, 1}));

  // Both are thrown by the call itself and leave nothing in the log, which has to be empty at the
  // end.
  EXPECT_THROW(equipment->ChangeEquip(Leg, "Sword.prefab", "Tail"), std::logic_error);
  EXPECT_THROW(equipment->RemoveEquip(Max), std::out_of_range);
  Play("Swing.asset");
  Run();
  hero->Load(true);
  EXPECT_EQ(All().size(), 2u);
  EXPECT_EQ(log.Take(), "");
}

TEST_F(Battle, AUnitKeepsOneSkillCamera) {
  using Cameras = SlgGame::Entities::CalvaneAttachAnimationControllerExtensions;
  Cast({});
  EntityPtr unit = Loaded("Engine.prefab", Of<SlgGame::Entities::AttachSkillCamera>(Archetypes::StandardEntity()));
  Cameras::LoadSkillCamera(unit.get(), "Fire.prefab", "self", false);
  Cameras::LoadSkillCamera(unit.get(), "Graph.prefab", "Hand", false);
  // The second camera is still loading here, and the first was dropped for it.
  Cameras::PlaySkillCameraAnimation(unit.get(), "attack");
  Settle();
  Run();
  EXPECT_EQ(Pose(All().back()), kAttack) << "asked for while it loaded";
  Cameras::PlaySkillCameraAnimation(unit.get(), "hit");
  Run();
  EXPECT_EQ(Pose(All().back()), kHit);
  Cameras::RemoveSkillCamera(unit.get());
  EXPECT_EQ(All().size(), 3u);
}

TEST_F(Battle, WhatAFrozenUnitHadOnItsWayGoesOnWhenItsSkillIsCutShort) {
  // The text closes the shot and adds two acts; the last is left open for the braces that Shot
  // appends.
  Cast(
      {{"Shot.asset", Shot(R"("time": 1}}, {"EntityActAnimation": {"animationName": "attack"}}, {"EntityActPauseAnimation": {)")}});
  hero->GetComponent<EquipAttachComponent>()->ChangeEquip(EquipAttachComponent::EquipSolt::RHand, "Graph.prefab", "Hand");
  Settle();
  auto isPaused = [](const EntityPtr& one) { return one->GetComponent<Animation::IAnimationInterface>()->IsPaused(); };
  for (bool scene : {false, true}) {
    SCOPED_TRACE(scene);
    Play("Shot.asset");
    Run(2);
    scene ? VlkSceneEntityExtensions::Pause(&manager) : hero->Pause();
    VlkEntityActExtensions::StopAct(hero.get());
    Run(10);
    EXPECT_TRUE(isPaused(hero));
    // Ten frames are 1.25 s, longer than the flight of 1 s: a shot whose unit alone is frozen has
    // landed, but a frozen scene holds it in the air.
    EXPECT_EQ(Named("Fire.prefab").size(), scene ? 1 : 0);
    scene ? VlkSceneEntityExtensions::Resume(&manager) : hero->Resume();
    Run(10);
    // The act that paused the animation was stopped during the freeze, and its pause must not
    // outlive the resume, on the unit or its equipment.
    EXPECT_FALSE(isPaused(hero) || isPaused(Named("Graph.prefab").at(0)));
    EXPECT_TRUE(Named("Fire.prefab").empty());
  }
}

// Each skin's material has its number as "_Mark"; the model's own have 0.
class Skins : public SceneTest {
 protected:
  // Builds `count` parts on one bone, five skins and one broken skin, and starts the load without
  // waiting for it. Only skin 4 brings its own bounds.
  void Dress(bool useOriginSkin, int count = 4) {
    std::string parts;
    for (int i = 0; i < count; ++i)
      parts += R"({"components": {"SkinnedMeshRenderer": {"materials": ["0.mat"], "bones": ["root/Hips"]}}},)";
    Velkin::Resources::ResourcesTest::Files files{
        {"Model.prefab", R"({"children": [)" + parts + R"({"name": "root", "children": [{"name": "Hips"}]}]})"},
        {"Broken.asset", R"({"SkinPartRes": {"mesh": "Nothing.gltf"}})"}};
    for (std::string n : {"0", "1", "2", "3", "4"}) {
      files.push_back({n + ".mat", R"({"values": {"_Mark": )" + n + "}}"});
      // `parentNodes` runs from the bone up to its ancestor: Tip hangs on Cape, Cape on Hips.
      files.push_back(
          {n + ".asset", R"({"SkinPartRes": {"material": ")" + n + R"(.mat", "bones": ["Tip"], "dataBones": [{"parentNodes": [
          {"name": "Tip"}, {"name": "Cape", "localPosition": [0, 3, 0]}, {"name": "Hips"}]}], "localBounds": {"extents": [9, 9, 9]},
          "hasBounds": )" + (n == "4" ? "true}}" : "false}}")});
    }
    Have(files);
    hero = Add("Model.prefab", Of<CalvaneSkinComponent>(Archetypes::StandardActorEntityMechanim()));
    skin = hero->GetComponent<CalvaneSkinComponent>();
    skin->useOriginSkin = useOriginSkin;
    skin->onSkinLoadEnd += [this] { ++ends; };
    hero->Load(false);
  }
  auto Parts() { return VlkEntityGameObject::Of(hero.get())->GetComponentsInChildren<host::SkinnedMeshRenderer>(true); }
  // One character for each part in order: the number of its material, or "-" when hidden.
  std::string Worn() {
    Settle();
    std::string marks;
    for (auto* part : Parts()) marks += part->gameObject()->ActiveSelf() ? ToText(part->SharedMaterial()->GetFloat("_Mark")) : "-";
    return marks;
  }

  EntityPtr hero;
  CalvaneSkinComponent* skin = nullptr;
  int ends = 0;
};

TEST_F(Skins, PartsAreDressedOnceTheModelIsThere) {
  Dress(false);
  std::vector<std::string> names{"1.asset", "2.asset", "3.asset", "4.asset"};
  // Id 2 hides the second part and clears its name, so nothing is awaited there; id 9 matches no
  // part.
  skin->ChangeSkins(names, {2, 9});
  EXPECT_EQ(Worn(), "1-34");
  EXPECT_EQ(ends, 1);
  host::Transform* tip = Parts()[0]->Bones().at(0);
  EXPECT_TRUE(Near(tip->Position(), {0, 3, 0}) && tip->IsChildOf(VlkEntityGameObject::Of(hero.get())->transform()));
  EXPECT_EQ(Parts()[2]->Bones().at(0).get(), tip);

  for (const char* name : {"Broken.asset", "Missing.asset"}) {
    STTask<> change = skin->ChangeSkin(0, name);
    EXPECT_EQ(Worn(), "--34");
    EXPECT_TRUE(change.IsCompleted() && !skin->IsLoading());
    EXPECT_THAT(log.Take(), HasSubstr(Format("SetSkinAssert [{0}] is not found", name)));
  }
  EXPECT_TRUE(skin->ChangeSkin(4, "2.asset").IsCompleted() && !skin->IsLoading());
  EXPECT_EQ(ends, 1);
  skin->ChangeSkin(1, "2.asset");
  Remove(hero);
  hero = nullptr;
  Settle();
  for (const char* name : {"1.asset", "2.asset", "3.asset", "4.asset"}) EXPECT_FALSE(IsHeld(name)) << name;
}

TEST_F(Skins, AModelWithFewerPartsIsDressedAsFarAsItGoes) {
  Dress(false, 3);
  std::vector<std::string> names{"1.asset", "2.asset", "3.asset", "4.asset"};
  skin->ChangeSkins(names);
  EXPECT_EQ(Worn(), "123");
  EXPECT_EQ(ends, 1);
  EXPECT_THAT(log.Take(), HasSubstr("no skin part 3"));
}

TEST_F(Skins, PartsMayShareASkin) {
  Dress(false);
  std::vector<std::string> names{"1.asset", "2.asset", "2.asset", "2.asset"};
  skin->ChangeSkins(names);
  EXPECT_EQ(Worn(), "1222");
  EXPECT_EQ(ends, 1);
  Remove(hero);
  hero = Loaded("Model.prefab", Archetypes::StandardEntity());
  EXPECT_EQ(Worn(), "0000") << "its next user finds the model as it was";
  EXPECT_EQ(Parts()[0]->Bones().at(0)->Name(), "Hips");
  EXPECT_FALSE(IsHeld("2.asset"));
}

TEST_F(Skins, TheLastWishHoldsAndTheModelsOwnPartsComeBack) {
  Dress(true);
  EXPECT_EQ(Worn(), "0000");
  skin->ChangeSkin(1, "3.asset");
  skin->ChangeSkin(1, "4.asset");
  // The first load of skin 3 is still under way and serves this wish too; skin 4 arrives unwanted
  // and is released.
  skin->ChangeSkin(1, "3.asset");
  EXPECT_EQ(Worn(), "0300");
  EXPECT_FALSE(IsHeld("4.asset"));
  ends = 0;
  skin->ChangeSkin(2, "2.asset");
  // Taking the wish back completes the set again, which counts as one end; resetting part 3 gives
  // the second.
  skin->ChangeSkin(2, "");
  skin->ChangeSkin(3, "1.asset");
  skin->ResetOriginalSkin(3);
  EXPECT_EQ(Worn(), "03-0");
  EXPECT_EQ(ends, 2) << "nothing is left to wait for";
  skin->ChangeSkin(2, "2.asset");
  EXPECT_EQ(Worn(), "0320");
  ends = 0;
  skin->ChangeSkin(2, "");
  skin->ResetOriginalSkin(2);
  EXPECT_EQ(ends, 0) << "nobody waited";

  auto* effects = hero->GetComponent<Materials::VlkEntityGameObjectMaterialEffect>();
  effects->ApplyMaterialEffect({"glow"});
  effects->ApplyMaterialEffect({"flash", "", nullptr, {{.Name = "_Mark", .FloatValue = 9}}});
  skin->ChangeSkin(0, "1.asset");
  EXPECT_EQ(Worn(), "9999");
  effects->ApplyMaterialEffect({"glow"});
  EXPECT_EQ(Worn(), "1300");
  effects->ClearMaterialEffect();
  skin->ResetOriginalSkin(1);
  EXPECT_EQ(Worn(), "1000");
  EXPECT_EQ(Parts()[1]->Bones().at(0)->Name(), "Hips");
  EXPECT_EQ(log.Take(), "");
}

TEST_F(Skins, ASecondWishForTheSameOrAHiddenPartChangesNothing) {
  Dress(false);
  Settle();
  std::vector<std::string> names{"1.asset", "2.asset", "3.asset", "4.asset"};
  skin->ChangeSkins(names);
  // The loads already under way serve the second call, so the first round ends once; the third
  // call finds all worn and reports at once.
  skin->ChangeSkins(names);
  EXPECT_FALSE(Parts()[0]->gameObject()->ActiveSelf()) << "it isn't shown bare meanwhile";
  EXPECT_EQ(Worn(), "1234");
  skin->ChangeSkins(names);
  EXPECT_EQ(ends, 2) << "told once each time";
  skin->SetPartVisible(0, false);
  EXPECT_TRUE(IsHeld("1.asset")) << "it may be shown again";
  auto width = [&](int part) { return Parts()[size_t(part)]->LocalBounds().extents.x; };
  EXPECT_EQ(width(3), 9);
  skin->ChangeSkin(3, "3.asset");
  Settle();
  EXPECT_EQ(ends, 3);
  EXPECT_EQ(width(3), 0) << "the box goes with the skin";
}

TEST_F(Skins, WhatIsWantedBeforeTheFirstLoadIsWornThen) {
  Dress(false);
  Remove(hero);
  // A fresh unit that has not loaded, so the names wait in the component until OnLoadRes.
  hero = Add("Model.prefab", Of<CalvaneSkinComponent>(Archetypes::StandardActorEntityMechanim()));
  std::vector<std::string> names{"1.asset", "2.asset", "3.asset", "4.asset"};
  Calvane::VlkEntitySkinExtensions::ChangeSkins(hero.get(), names);
  hero->Load(true);
  EXPECT_EQ(Worn(), "1234");
}

TEST_F(Skins, OneThatOutlastsARestartLeavesItsAssetToOthers) {
  Dress(false);
  Settle();
  skin->ChangeSkin(0, "1.asset");
  EXPECT_EQ(Worn(), "1---");
  // Someone else takes the asset after the restart; the component's old claim must not release
  // that one.
  resources->BeginAnew();
  (*resources)->GetAssetSync("1.asset");
  skin->ReleasePartAsset(0);
  EXPECT_TRUE(IsHeld("1.asset"));
}

TEST_F(Skins, AModelThatIsLoadedAnewKeepsItsOwnBones) {
  Dress(true);
  Settle();
  hero->Load(true);
  EXPECT_EQ(Worn(), "0000");
  // After the reload the saved bones must be those of the new model, under its own root/Hips.
  EXPECT_EQ(Parts()[0]->Bones().at(0).get(), VlkEntityGameObject::Of(hero.get())->transform()->Find("root/Hips"));
}

}  // namespace
