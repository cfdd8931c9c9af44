/*
 * Puts whole entities through loading, reloading, pausing, attaching and removal, and checks what
 * each stage leaves on the scene object, its renderers and its materials. Components made for the
 * tests write the calls they get into one shared string, so that the order across components can
 * be compared as text. A first load needs Settle before its object can be looked at, while an
 * object left by an earlier entity comes back within Load itself. Several tests rely on that to
 * look at the same object after its entity is gone.
 */
#include "host/assets/AssetBundle.h"
#include "host/assets/BuiltIn.h"
#include "host/assets/Pack.h"
#include "host/draw/MeshRenderer.h"
#include "scene/SceneTest.h"
#include "scene/entities/VlkEntityAttachment.h"
#include "scene/entities/VlkEntityAutoDestroy.h"
#include "scene/entities/VlkEntityGameObjectMaterialEffect.h"
#include "scene/entities/VlkEntityParticleEffect.h"
#include "scene/entities/VlkEntityShadow.h"

using namespace Velkin::Entities;
using namespace Velkin::Entities::Materials;
using Attachments = VlkEntityAttachmentExtensions;
using host::GameObject;
using testing::HasSubstr;

namespace {

// Shared by all Step types. The fixture empties it for each test, and std::exchange reads and
// empties it between the stages of one.
std::string told;

// The letter makes each Step a type of its own, so one entity can hold several and GetComponent
// can tell them apart.
template <char Name>
struct Step : VlkEntityComponent {
  DESCRIBE_AS(std::string("Entities.Step") + Name, Step, VlkEntityComponent)

 public:
  // Set by a test to have the component end by itself.
  bool over = false;
  // Step<'a'> saying "Load" adds "aLoad ", with the blank that the expected texts count on.
  void Say(const char* what) const { told += Name + std::string(what) + " "; }
  bool LifeOver() const override { return over; }
  // Components begin disabled, and without this no Step would get an Update.
  void Start() override { Enable(Entity() != nullptr); }
  void OnLoad() override { Say("Load"); }
  void OnLoadRes() override { Say("Res"); }
  void OnPostLoad() override { Say("Post"); }
  void Update() override { Say("Update"); }
  void OnDestroy() override { Say("End"); }
};

class Entities : public Velkin::Scenes::SceneTest {
 protected:
  // The numbers here come back in the tests: layers 2 and 3, Hand at (1, 1, 0), a _Glow of 0.25
  // and a play speed of 1.5. Broken.mat is there to be asked for as if it were a prefab.
  Entities() {
    told.clear();
    Have({{"Hero.prefab", R"({"layer": 2, "children": [
              {"name": "Body", "layer": 3, "components": {"MeshRenderer": {"materials": ["Skin.mat", "Trim.mat"]}}},
              {"name": "Hand", "components": {"Transform": {"position": [1, 1, 0]}}}]})"},
          {"Skin.mat", R"({"shader": "lit", "values": {"_Glow": 0.25}})"},
          {"Trim.mat", R"({"shader": "lit"})"},
          {"Fire.prefab", R"({"components": {"ParticleSystem": {"main": {"simulationSpeed": 1.5}}}})"},
          {"FakeShadow.prefab", "{}"},
          {"Broken.mat", "{}"}});
  }
  static GameObject* Object(const EntityPtr& entity) { return VlkEntityGameObject::Of(entity.get()); }
  // Inactive objects are searched too, since a hidden hero's renderer is also looked for.
  static host::Renderer* Body(const EntityPtr& entity) { return Object(entity)->GetComponentInChildren<host::Renderer>(true); }
};

TEST_F(Entities, ComponentsLiveInOrder) {
  EntityPtr hero = Add("Hero.prefab", Of<Step<'a'>, Step<'b'>, Step<'c'>>(Archetypes::StandardEntity()));
  // A "?" would mean that the event came while the entity still counted as loading.
  hero->OnLoadResourceObj() += [](IEntity* entity) { told += entity->IsLoading() ? "?" : "loaded"; };
  // Runs from within the completion of the task, hence "task" before "loaded" below.
  hero->Load(false).GetAwaiter().OnCompleted([] { told += "task "; });
  EXPECT_THROW(hero->Load(false), std::logic_error);
  Settle();
  EXPECT_EQ(std::exchange(told, ""), "aLoad bLoad cLoad aRes bRes cRes aPost bPost cPost task loaded");
  // The one that is over still gets the update of that frame and ends after it. The disabled one
  // gets no updates, but stays and hears of the reload.
  hero->GetComponent<Step<'a'>>()->over = true;
  hero->GetComponent<Step<'c'>>()->Enable(false);
  Frames(2);
  EXPECT_EQ(std::exchange(told, ""), "aUpdate aEnd bUpdate bUpdate ");
  // The provider completes the load inside its own OnLoad, while the entity is still walking its
  // components. So b and c get OnLoadRes and OnPostLoad before their OnLoad.
  hero->Load(true);
  EXPECT_EQ(std::exchange(told, ""), "bEnd cEnd bRes cRes bPost cPost loadedbLoad cLoad ") << "its own object comes back at once";
  // Removal ends the components last to first, unlike the reload above, which went through them in
  // order.
  Remove(hero);
  EXPECT_EQ(told, "cEnd bEnd ");
}

TEST_F(Entities, WhatIsAskedBeforeTheLoadIsDoneThenAndUndoneAtTheEnd) {
  EntityPtr hero = Add("Hero.prefab", Archetypes::StandardEntity());
  // None of these has an object to act on yet. The provider must keep them and apply them when the
  // load is done.
  hero->Position({1, 2, 3});
  hero->Scale(Vec3(2));
  hero->Orientation({1, 0, 0});
  hero->Layer(9);
  hero->Visible(false);
  hero->RendererProvider()->RenderVisible(false);
  EXPECT_FALSE(hero->RendererProvider()->GetBindingPoint("self"));
  hero->Load(false);
  Settle();
  GameObject* object = Object(hero);
  host::Renderer* body = Body(hero);
  // Hand at (1, 1, 0) doubles to (2, 2, 0), turns to (0, 2, -2) as the hero faces along x, and
  // moves by (1, 2, 3) to (1, 4, 1).
  EXPECT_TRUE(Near(hero->RendererProvider()->GetBindingPoint("Hand")->Position(), {1, 4, 1}));
  EXPECT_FALSE(object->ActiveSelf() || body->Enabled());
  // The root's layer first, then Body's.
  auto layers = [&] { return std::array{object->Layer(), body->gameObject()->Layer()}; };
  EXPECT_EQ(layers(), (std::array{9, 9}));
  // Set after the load, a layer reaches Body but leaves the root at 9, while the one from before
  // the load went to both.
  hero->Layer(7);
  EXPECT_EQ(layers(), (std::array{9, 7}));
  hero->InitLayer(5);
  hero->ResetLayer();
  EXPECT_EQ(layers(), (std::array{5, 5}));
  // The object outlives its entity and goes back to the layers of its template.
  Remove(hero);
  EXPECT_EQ(layers(), (std::array{2, 3}));
  EXPECT_TRUE(body->Enabled());

  // Its next user is out of the old one's reach.
  EntityPtr next = Loaded("Hero.prefab", Archetypes::StandardEntity());
  // What follows proves something only if both entities had the same object.
  ASSERT_EQ(Object(next), object);
  hero->Position({8, 8, 8});
  hero->RendererProvider()->RenderVisible(false);
  EXPECT_TRUE(body->Enabled() && Near(next->Position(), Vec3(0)));
}

TEST_F(Entities, ALoadWithoutAnObjectEndsAndOneThatIsCutShortLeavesNothing) {
  for (const char* name : {"Broken.mat", "Nobody.prefab", ""}) {
    // The extra components must get through a load that ends without an object, and through the
    // updates after it.
    EntityPtr hero = Add(name, Of<VlkEntityParticleEffect, VlkEntityShadow>(Archetypes::StandardActorEntity()));
    STTask<> load = hero->Load(false);
    Settle();
    Frames();
    EXPECT_TRUE(load.IsCompleted() && !hero->IsLoaded() && !hero->IsLoading()) << name;
    EXPECT_THAT(log.Take(), HasSubstr(name));
  }
  // Held weakly, so that expired() shows whether a waiting coroutine still keeps the entity.
  std::weak_ptr<IEntity> hero = Add("Hero.prefab", Of<Step<'a'>>(Archetypes::StandardEntity()));
  // The coroutine's parameter holds the entity for as long as it waits. When the removal drops the
  // pending load, the coroutine must go with it and let the entity go.
  [](EntityPtr held) -> STTask<> { co_await held->Load(false); }(hero.lock());
  Remove(hero.lock());
  Settle();
  EXPECT_EQ(told, "aLoad aEnd ");
  EXPECT_TRUE(hero.expired());
  hero = Add("Hero.prefab", Archetypes::StandardEntity());
  EntityPtr gone = hero.lock();
  Remove(gone);
  [](EntityPtr held) -> STTask<> { co_await held->Load(false); }(std::move(gone));
  EXPECT_TRUE(hero.expired()) << "nobody waits for one that is gone";
  EXPECT_FALSE(IsHeld("Hero.prefab"));

  EntityPtr brief = Add("Hero.prefab", Archetypes::StandardEntity());
  brief->OnLoadResourceObj() += [](IEntity*) { told += "loaded"; };
  // This runs before the events are raised. The entity has no components left by then, so the
  // listener above stays silent.
  brief->Load(false).GetAwaiter().OnCompleted([&] { Remove(brief); });
  Settle();
  // No Step is on this entity, so the text is still that of the first one.
  EXPECT_EQ(told, "aLoad aEnd ") << "it was removed by the first who heard of the load";
}

TEST_F(Entities, WhatIsLoadedStaysUnlessItsNameIsAnother) {
  EntityPtr hero = Loaded("Hero.prefab", Of<Step<'a'>>(Archetypes::StandardEntity()));
  GameObject* object = Object(hero);
  // Raised also by a load that finds everything in place and changes nothing.
  hero->OnLoadResource() += [] { told += "again"; };
  told.clear();
  EXPECT_TRUE(hero->Load(false).IsCompleted() && Object(hero) == object);
  EXPECT_EQ(std::exchange(told, ""), "again");
  // A new name is enough for the next load to replace the object, even without asking for a
  // reload.
  hero->Name("Fire.prefab");
  STTask<> load = hero->Load(false);
  Settle();
  EXPECT_TRUE(load.IsCompleted() && Object(hero)->GetComponent<host::ParticleSystem>());
  EXPECT_EQ(told, "aEnd aLoad aRes aPost again");
  hero->Name("Nobody.prefab");
  hero->Load(false);
  Settle();
  // The name is the same as last time, but with nothing loaded that does not count as done.
  EXPECT_TRUE(hero->Load(false).IsCompleted() && !hero->IsLoaded()) << "it is asked for anew each time";
  EXPECT_THAT(log.Take(), HasSubstr("Nobody.prefab"));
}

TEST_F(Entities, AttachmentsFollowTheirParentAndGoWithIt) {
  EntityPtr hero = Add("Hero.prefab", Archetypes::StandardEntityAutoDestroy());
  // Hand is part of the object, so there is nothing to hang on before the load.
  EXPECT_THROW(Attachments::AddAttach(hero.get(), "Fire.prefab", "Hand"), std::logic_error);
  hero->Load(false);
  Settle();
  EntityPtr held = Attachments::AddAttach(hero.get(), "Fire.prefab", "Hand"),
            dropped = Attachments::AddAttach(hero.get(), "Fire.prefab", "self");
  held->LocalPosition({0, 1, 0});
  held->Load(false);
  dropped->Load(false);
  Settle();
  hero->Position({10, 0, 0});
  // Hero at 10 along x, Hand at (1, 1, 0) and the offset (0, 1, 0) add up to (11, 2, 0).
  EXPECT_TRUE(Near(held->Position(), {11, 2, 0}));
  // Keeps its place in the world, through the hero's next move and through its own reload.
  Attachments::Detach(dropped.get());
  hero->Position({20, 0, 0});
  EXPECT_TRUE(Near(dropped->Position(), {10, 0, 0}));
  dropped->Load(true);
  Settle();
  EXPECT_TRUE(Near(dropped->Position(), {10, 0, 0}));
  EntityPtr heir = Loaded("Hero.prefab", Archetypes::StandardEntity());
  // Moves it from one parent to the other, so the hero's end no longer takes it along.
  Attachments::AddAttach(heir.get(), held.get(), "Hand");
  VlkEntityAutoDestroyExtensions::SetAutoDestroy(hero.get(), 2 * kFrame);
  Frames();
  EXPECT_EQ(All().size(), 4u);
  Frames();
  EXPECT_EQ(All(), (std::vector{held, dropped, heir}));
  Remove(held);
  // The heir stands at the origin, so this is the place of its Hand. The offset from the old
  // parent is not in it, or it would be (1, 2, 0).
  EXPECT_TRUE(Attachments::GetAttachments(heir.get())->empty() && Near(held->Position(), {1, 1, 0}));
  Attachments::AddAttach(heir.get(), "Fire.prefab", "Hand")->Load(false);
  Settle();
  // The reload then destroys the object instead of keeping it, and an attachment still below it
  // would be lost as well.
  heir->GetComponent<VlkEntityGameObject>()->SetDestoryOnRelease(true);
  heir->Load(true);
  Settle();
  EXPECT_EQ(log.Take(), "") << "they go before the object that they hang on";
}

TEST_F(Entities, ABindPointOfAnAttachmentIsThatOfTheNextOne) {
  EntityPtr bearer = Loaded("Fire.prefab", Archetypes::StandardEntity());
  auto tip = [&] { return bearer->RendererProvider()->GetBindingPoint("Hand"); };
  // Two rounds, so that a point kept from the first weapon would show: Hand is at 2 along x in the
  // first and at 3 in the second.
  for (float x : {1.0f, 2.0f}) {
    EntityPtr weapon = Attachments::AddAttach(bearer.get(), "Hero.prefab", "self");
    weapon->Load(false);
    Settle();
    weapon->LocalPosition({x, 0, 0});
    ASSERT_TRUE(tip());
    EXPECT_TRUE(Near(tip()->Position(), {x + 1, 1, 0}));
    Attachments::Detach(weapon.get());
    EXPECT_FALSE(tip()) << "it went with the weapon";
  }
}

TEST_F(Entities, ADummyIsLoadedAtOnceAndCarriesItsAttachments) {
  // With no template to wait for, the load is complete without Settle.
  EntityPtr dummy = Add("Dummy", Archetypes::DummyActorEntityAutoDestroy());
  EXPECT_TRUE(dummy->Load(false).IsCompleted() && dummy->IsLoaded());
  EntityPtr fire = Attachments::AddAttach(dummy.get(), "Fire.prefab", "anywhere");
  dummy->Position({3, 0, 4});
  Frames();
  // The attachment has no object yet and still answers with the place that it hangs on.
  EXPECT_TRUE(Near(fire->Position(), {3, 0, 4}));

  // Leaves behind an object that was scaled and turned. The fire gets it next and must show its
  // own scale of 2 and the plain orientation.
  EntityPtr before = Loaded("Fire.prefab", Archetypes::StandardEntity());
  before->Scale(Vec3(9));
  before->Orientation({1, 0, 0});
  Remove(before);
  fire->Scale(Vec3(2));
  fire->Load(false);
  EXPECT_TRUE(Near(fire->Scale(), Vec3(2)) && Near(fire->Orientation(), {0, 0, 1}) && Near(fire->Position(), {3, 0, 4}));
  // Only logs an error; nothing is thrown.
  Attachments::SetParent(dummy.get(), fire.get(), nullptr);
  EXPECT_THAT(log.Take(), HasSubstr("无法将DummyRenderer榜定到其他挂点"));
}

TEST_F(Entities, ParticlesFollowThePlaySpeedAndGetTheirOwnBack) {
  EntityPtr fire = Add("Fire.prefab", Archetypes::EffectEntity());
  VlkEntityParticleEffectExtensions::SetParticleSpeed(fire.get(), 2);
  fire->Load(false);
  // There are no particles to halt yet, so the entity repeats the pause once the load is complete.
  fire->Pause();
  Settle();
  auto* particles = Object(fire)->GetComponent<host::ParticleSystem>();
  // The template's own 1.5 times the 2 asked for.
  EXPECT_EQ(particles->Main().simulationSpeed, 3);
  EXPECT_TRUE(particles->IsPaused()) << "as the rest has been since before it came";
  fire->Resume();
  EXPECT_TRUE(particles->IsPlaying());
  particles->Stop(true, host::ParticleSystem::StopBehavior::StopEmittingAndClear);
  fire->Pause();
  fire->Resume();
  EXPECT_FALSE(particles->IsPlaying()) << "it had ended before the pause";
  // Removed while paused, the effect must hand its object on running and at its own speed.
  particles->Play();
  fire->Pause();
  EXPECT_TRUE(particles->IsPaused());
  Remove(fire);
  EXPECT_EQ(particles->Main().simulationSpeed, 1.5f);
  Loaded("Fire.prefab", Archetypes::EffectEntity());
  EXPECT_TRUE(particles->IsPlaying());
}

TEST_F(Entities, MaterialEffectsTakeTheFirstSlotAndLeaveNoMaterialBehind) {
  // Loads once and finds the shader beforehand, so that what stays around anyway is already in the
  // count.
  Remove(Loaded("Hero.prefab", Archetypes::StandardEntity()));
  host::Shader::Find("unlit");
  Frames();
  int before = host::Object::Count();
  const MaterialEffectInfo ghost{
      "ghost",
      "unlit",
      nullptr,
      {{.Name = "_Glow", .CopyFromOriginal = true}, {.Name = "_Since", .ParameterType = MaterialEffectParameterTypes::Time}}};
  MaterialEffectInfo flash{"flash", "", nullptr, {{.Name = "_Glow", .FloatValue = 1}}};
  EntityPtr hero = Add("Hero.prefab", Archetypes::StandardActorEntityNoAnimation());
  auto* effects = hero->GetComponent<VlkEntityGameObjectMaterialEffect>();
  // Asked for before there is an object, so it has to take hold at the load.
  effects->ApplyMaterialEffect(ghost);
  hero->Load(false);
  host::Renderer* body = Body(hero);
  auto look = [&] {
    return Format("{0} {1}", body->SharedMaterial()->Shader()->Name(), body->SharedMaterial()->GetFloat("_Glow"));
  };
  EXPECT_EQ(look(), "unlit 0.25");
  EXPECT_EQ(body->SharedMaterial()->GetFloat("_Since"), host::Clock::Time());
  EXPECT_EQ(body->SharedMaterials()[1]->Shader()->Name(), "Lit");
  // Names no shader, so it starts from the renderer's own material and not from the ghost's: the
  // shader is Lit again.
  effects->ApplyMaterialEffect(flash);
  host::Material* made = body->SharedMaterial();
  EXPECT_EQ(look(), "Lit 1");
  effects->ClearMaterialEffect();
  EXPECT_EQ(look(), "Lit 0.25");
  flash.ParamerInfos[0].FloatValue = 2;
  effects->ApplyMaterialEffect(flash);
  // Applied again, the effect writes 2 into the material it already made.
  EXPECT_EQ(body->SharedMaterial(), made);
  hero->Load(true);
  EXPECT_EQ(look(), "Lit 2");
  // An effect may come back with other values, but not with another shader.
  flash.ShaderName = "unlit";
  EXPECT_THROW(effects->ApplyMaterialEffect(flash), std::logic_error);
  effects->ApplyMaterialEffect(ghost);
  Remove(hero);
  Frames();
  EXPECT_EQ(look(), "Lit 0.25");
  EXPECT_EQ(host::Object::Count(), before);
}

TEST_F(Entities, ShadowsComeAndGo) {
  auto* bundle = host::AssetBundle::OpenMemory(host::PackBundle({{"RealShadow.mat", R"({"shader": "unlit"})"}}));
  host::BuiltIn::Use(bundle);
  EntityPtr hero = Add("Hero.prefab", Of<VlkEntityShadow>(Archetypes::StandardEntity()));
  auto* shadow = hero->GetComponent<VlkEntityShadow>();
  EXPECT_THROW(shadow->ShadowType(EntityShadowTypes::FakeShadow), std::logic_error);
  hero->Load(false);
  Settle();
  shadow->ShadowType(EntityShadowTypes::FakeShadow);
  // Asking for the same shadow twice must not add a second one.
  shadow->ShadowType(EntityShadowTypes::FakeShadow);
  EXPECT_EQ(Named("FakeShadow.prefab").size(), 1u);
  shadow->ShadowType(EntityShadowTypes::RealShadow);
  shadow->AddRealShadow();
  // Only the hero: the fake shadow went when the real one came.
  EXPECT_EQ(All().size(), 1u);
  Ref<host::Material> second = Body(hero)->SharedMaterials()[1];
  EXPECT_EQ(second->Shader()->Name(), "unlit");
  shadow->RemoveRealShadow();
  // The shadow's material is destroyed, which empties the Ref. The list keeps its second slot, or
  // at() would throw.
  EXPECT_FALSE(second || Body(hero)->SharedMaterials().at(1));
  // Goes before the unload, so that the built-in assets no longer refer to the bundle.
  host::BuiltIn::Use(nullptr);
  bundle->Unload(true);
}

}  // namespace
