/*
 * Stages a small battle scene in which buttons make a knight and a champion run, fight and change
 * clothes. Open preloads the fighters' assets, the finished pack loads the scene, and entering the
 * scene builds the view, the cast and the buttons. Acts reach the figures through the CardBattle
 * hooks: AnswerActs ties these to the knight's weapon, his place and the damage display, while
 * ArenaView answers those for the camera and the screen. Update runs the view and ends the flash
 * of a hit, and Close undoes the hooks, the pack and the scene.
 */
#include "facade/CardBattle.h"
#include "game/LayerConst.h"
#include "host/base/Clock.h"
#include "resources/TheResources.h"
#include "resources/preload/PreLoadMod.h"
#include "resources/preload/PreloadPack.h"
#include "sample/hotfix/arena/ArenaSound.h"
#include "sample/hotfix/arena/ArenaView.h"
#include "sample/hotfix/showcase/Showcase.h"
#include "scene/acts/EntityActDataExtensions.h"
#include "scene/acts/VlkEntityActComponent.h"
#include "scene/animation/CalvaneAnimationController.h"
#include "scene/base/Services.h"
#include "scene/battle/CalvaneSkinComponent.h"
#include "scene/battle/CardBattleEntityDecalComponent.h"
#include "scene/battle/EquipAttachComponent.h"
#include "scene/entities/DefaultEntityArchetypes.h"
#include "scene/entities/VlkEntityGameObjectMaterialEffect.h"
#include "scene/entities/VlkEntityShadow.h"
#include "scene/moving/CardBattleEntityMoveTo.h"
#include "scene/moving/VlkEntityCollision.h"
#include "scene/moving/VlkEntityMoveTo.h"
#include "scene/moving/VlkEntityMoveToDirect.h"
#include "scene/moving/VlkEntitySmoothRotate.h"
#include "scene/scenes/Detour.h"
#include "scene/scenes/VlkSceneEntityContainer.h"

using namespace Velkin::Entities;
using namespace Velkin::Entities::Animation;
using namespace Velkin::Scenes;
using Calvane::CalvaneSkinComponent;
using Materials::VlkEntityGameObjectMaterialEffect;
using SlgGame::Facade::CardBattle;
using Archetypes = DefaultEntityArchetypes;

namespace SlgGame::Hotfix {

namespace {

// Dress puts the weapon in this hand, Weapon looks for it there, and the acts animate it there, so
// all must use the same one.
constexpr auto kWeaponHand = EquipAttachComponent::EquipSolt::RHand;
constexpr char kFighters[] = "arena";
// The knight's mark serves three times: he starts there, his wardrobe walk ends there, and an act
// can call him back to it.
constexpr Vec3 kMark(-2.5f, 0, 0), kChampionsPlace(0.3f, 0, 3.4f);

// Without a state it leaves the figure to the blend of its controller, which goes by the move speed.
class ChampionController : public CalvaneAnimationController {
  DESCRIBE(ChampionController, CalvaneAnimationController)

  void UpdateDefaultState(bool wasDefaultState) override {
    // Fades on the change from a state to none, and not again while there is none.
    if (!wasDefaultState) CrossFade("BaseState", 1);
  }
};

// Cast builds both the knight and the champion on one dressed base, so it counts on Append leaving
// that base as it was.
template <class... Components>
const Archetype* With(const Archetype* base) {
  return base->Append({&TypeOf<Components>()...});
}

class ArenaShow : public Showcase {
 public:
  void Open() override {
    ArenaSound::Add();
    // A scene that already has a detour controller, as on a second visit, keeps the one it has.
    if (!DetourExtensions::GetDetourController(scenes_.Scene())) scenes_.Scene()->AddComponent<Detour::VlkSceneRecastDetour>();
    // The first setting takes the number of the layer, the second a mask with that bit set. For a
    // layer numbered 3 they would be 3 and 8.
    DetourExtensions::WalkSurfaceLayer = LayerConst::Layer_MapGround;
    DetourExtensions::ColliderLayaer = 1 << LayerConst::Layer_MapGround;
    // Hooked up before any loading starts, since without Enter there would be no view, no cast and
    // no buttons.
    scenes_.OnEnterScene() += {this, &ArenaShow::Enter};
    LoadFighters();
  }

  // Until Enter has made the view there is nothing to update. The weapon and raiders used below
  // are made in that same step.
  void Update() override {
    if (!view_) return;
    view_->Update();
    // The weapon is an entity of its own. Its layer is copied each frame, so it follows when the
    // knight is moved to another layer, and a newly loaded weapon gets it too.
    if (IEntity* weapon = Weapon(); weapon && weapon->IsLoaded()) weapon->Layer(knight_->Layer());
    // Clears all raiders, hit or not, which covers the targets since skills here aim at raiders
    // alone. The reset makes this happen once for each flash.
    if (flashEnds_ && host::Clock::Time() > *flashEnds_) {
      for (const EntityPtr& raider : raiders_) raider->GetComponent<VlkEntityGameObjectMaterialEffect>()->ClearMaterialEffect();
      flashEnds_.reset();
    }
  }

  // These three hooks hold a plain pointer to the knight's equipment, so they must be gone before
  // the scene takes him away.
  void Close() override {
    CardBattle::SkillPointEvent = nullptr;
    CardBattle::PlayAttacheAnimation = nullptr;
    CardBattle::AttacheAnimationSpeed = nullptr;
    grid_.OnLeave();
    Preload::PreLoadMod::Inst().RemovePack(kFighters);
    scenes_.UnloadScene();
    view_.reset();
  }

 private:
  // Ahead of the ring: what loads only there shows piece by piece, and a fighter might wait for his legs.
  void LoadFighters() {
    auto pack = std::make_shared<Preload::PreloadPack>(kFighters);
    auto add = [&pack](const std::string& name) { pack->AddItem(std::make_shared<Preload::PreloadAsset>(name)); };
    for (const char* model : {"Knight", "Raider", "Warden", "Barricade", "Sword", "Hammer", "Cape", "FakeShadow"})
      add(model + std::string(".prefab"));
    // Three outfits of four parts make 12 items, which with the 8 models above makes 20.
    for (const std::string outfit : {"Steel", "Night", "Gold"})
      for (const std::string& part : PartsOf(outfit)) add(part);
    // The pack does not run out by itself: it stays until Close removes it by its name.
    pack->LifeTime = std::numeric_limits<float>::infinity();
    // Set before the pack is handed over, so that a pack which finished at once would still load
    // the scene.
    pack->OnComplete = {this, [this] { scenes_.LoadScene("Arena.prefab"); }};
    Preload::PreLoadMod::Inst().AddPack(pack);
  }

  // "Steel" becomes SteelBody.asset, SteelLHand.asset and so on. Preloading and dressing share
  // this list, so a part added here is loaded ahead as well as worn.
  static std::vector<std::string> PartsOf(const std::string& outfit) {
    return {outfit + "Body.asset", outfit + "LHand.asset", outfit + "Leg.asset", outfit + "RHand.asset"};
  }

  // The order matters: AnswerActs takes the equipment from the knight that Cast makes, and the
  // first Watch needs the middle from there too.
  void Enter() {
    view_.emplace(scenes_);
    Cast();
    AnswerActs();
    Act::EntityActDataExtensions::PreloadAct(Base::TheResources(),
                                             {"ActFireball.asset", "ActWeaponFlash.asset", "ActUltimate.asset"});
    view_->Watch(middle_.get(), 11, 5.2f, 0);
    Say("The arena: a knight, two raiders, a champion and a warden on his round");
    Offer("Run", &ArenaShow::Run);
    Offer("Fireball", &ArenaShow::Fireball);
    Offer("Ultimate", &ArenaShow::Ultimate);
    Offer("Blink", &ArenaShow::Blink);
    Offer("Wardrobe", &ArenaShow::Wardrobe);
    Offer("Champion", &ArenaShow::Champion);
    Offer("Grid", &ArenaShow::Grid);
  }

  // The checks run at each press, not when the button is made. A press is dropped while an
  // ultimate's film plays or while the knight or the champion is still loading, so the plays
  // themselves need not check this.
  void Offer(const std::string& label, void (ArenaShow::*play)()) {
    Button(label, {this, [this, play] {
                     if (cinematic_ || !knight_->IsLoaded() || !champion_->IsLoaded()) return;
                     // The champion's own button is left out, or the count of his blows would
                     // return to 0 before every tap and he would never get past the hit.
                     if (play != &ArenaShow::Champion) CalmChampion();
                     (this->*play)();
                   }});
  }

  // The facing is set before smooth rotation is switched on, so a figure starts out turned the
  // right way instead of swinging round. It is not loaded here, which leaves the caller time to
  // attach load handlers.
  EntityPtr Add(const std::string& name, const Archetype* archetype, const Vec3& place, const Vec3& facing, float size = 1.4f) {
    EntityPtr entity = VlkSceneEntityExtensions::AddEntity(&scenes_, name, archetype);
    entity->Position(place);
    entity->Orientation(facing);
    entity->Scale(Vec3(size));
    VlkEntitySmoothRotateExtensions::SetIsRotationSmoothEnabled(entity.get(), true);
    VlkEntitySmoothRotateExtensions::SetDefaultSmoothRotationTime(entity.get(), 0.15f);
    return entity;
  }

  static void Dress(IEntity* fighter, const std::string& outfit, const std::string& weapon, EntityShadowTypes shadow) {
    std::vector parts = PartsOf(outfit);
    auto* shadows = fighter->GetComponent<VlkEntityShadow>();
    // A new skin brings its own list of materials, so the real shadow goes on after it.
    fighter->GetComponent<CalvaneSkinComponent>()->onSkinLoadEnd = {shadows, [shadows] {
                                                                      if (shadows->ShadowType() == EntityShadowTypes::RealShadow)
                                                                        shadows->AddRealShadow();
                                                                    }};
    // The handler above reads the shadow type when the skin is done, so the type must be set
    // before the change of skins begins. The handler is assigned rather than added, so dressing
    // again does not pile up shadows.
    shadows->ShadowType(shadow);
    Calvane::VlkEntitySkinExtensions::ChangeSkins(fighter, parts);
    HeroEquipComponentExtensions::ChangeEquip(fighter, kWeaponHand, weapon, "Hand");
  }

  // Entities are made first and loaded at the end, with their handlers attached in between.
  void Cast() {
    const Archetype* dressed =
        With<CalvaneSkinComponent, EquipAttachComponent, CardBattleEntityDecalComponent, VlkEntityShadow, VlkEntityCollision>(
            Archetypes::StandardActorEntityMechanim());
    // A point for the camera to look at between the fighters. It is not among the entities loaded
    // below.
    middle_ = Add("Middle", Archetypes::DummyActorEntity(), {0, 0, 0.6f}, host::kForward);
    knight_ = Add("Knight.prefab", With<SimpleAnimationController>(dressed), kMark, {1, 0, -0.6f});
    knight_->CollisionRadius(0.35f);
    knight_->OnLoadResourceObj() += [](IEntity* own) { Dress(own, "Steel", "Sword.prefab", EntityShadowTypes::FakeShadow); };
    champion_ =
        Add("Knight.prefab", With<ChampionController, CardBattleEntityMoveTo>(dressed), kChampionsPlace, {0.7f, 0, -1}, 1.6f);
    champion_->OnLoadResourceObj() += [](IEntity* own) { Dress(own, "Night", "Hammer.prefab", EntityShadowTypes::RealShadow); };
    for (Vec3 place : {Vec3(2.6f, 0, -0.2f), Vec3(3.9f, 0, 1.1f)}) {
      raiders_.push_back(Add("Raider.prefab", Archetypes::StandardActorEntity(), place, {-1, 0, -0.5f}));
      raiders_.back()->Load(false);
    }
    warden_ = Add("Warden.prefab",
                  With<Mechanim::VlkEngineAnimatorComponent, GameAnimatorController, CardBattleEntityMoveToByTime>(
                      Archetypes::StandardActorEntityNoAnimation()),
                  {-1.5f, 0, 6.4f}, {1, 0, 0});
    warden_->OnLoadResource() += {this, &ArenaShow::Patrol};
    EntityPtr barricade =
        Add("Barricade.prefab", With<VlkEntityCollision>(Archetypes::StandardEntity()), {0.6f, 0, -2.2f}, {1, 0, 0}, 1);
    // The block stands at x 0.6 and z -2.2, right on the last leg of Run, which goes along z -2.2
    // from x -2.6 to 4.
    auto* area = barricade->GetComponent<VlkEntityCollision>();
    area->CollisionType = ECollisionType::Rect;
    area->CollisionWidth = 2;
    area->CollisionDepth = 0.8f;
    // Last of all, since dressing the two fighters and sending the warden on his round both hang
    // on load events that must not be missed.
    for (const EntityPtr& entity : {knight_, champion_, warden_, barricade}) entity->Load(false);
  }

  // Passes itself on as what to do on arrival, so the round repeats. The last point is the place
  // where Cast put him, which closes the loop without a jump.
  void Patrol() {
    auto* mover = warden_->GetComponent<CardBattleEntityMoveToByTime>();
    mover->ReachTime(1.3f);
    mover->MoveTo({{1.5f, 0, 6.6f}, {4.4f, 0, 5}, {1.5f, 0, 5.6f}, {-1.5f, 0, 6.4f}}, {this, &ArenaShow::Patrol});
  }

  // Looked up at each call, as Wardrobe swaps the weapon. The result is null while the hand is
  // empty, and callers must check.
  IEntity* Weapon() const {
    auto* equip = knight_->GetComponent<EquipAttachComponent>()->GetEquip(kWeaponHand);
    return equip ? equip->Attach.get() : nullptr;
  }

  // The weapon hooks pass over the entity they are given and drive the knight's hand, since he is
  // the one whom Skill lets play acts. Cast must have run before this.
  void AnswerActs() {
    using Text = const std::string&;
    auto* equipment = knight_->GetComponent<EquipAttachComponent>();
    CardBattle::SkillPointEvent = {equipment, [equipment](IEntity*, int, Text act) { equipment->PlayAct(kWeaponHand, act); }};
    CardBattle::PlayAttacheAnimation = {equipment,
                                        [equipment](IEntity*, Text, Text clip) { equipment->PlayAnimation(kWeaponHand, clip); }};
    CardBattle::AttacheAnimationSpeed = {equipment,
                                         [equipment](IEntity*, Text, float speed) { equipment->SetPlaySpeed(kWeaponHand, speed); }};
    // While this is set, Offer turns presses away, so no other play can break into the film.
    CardBattle::SetUILinkPlayAnimation = {this, [this](bool playing) { cinematic_ = playing; }};
    CardBattle::SetUnitToSkillPos = {this, [this](bool there) {
                                       if (there) knight_->GetComponent<VlkEntityMoveToDirect>()->MoveTo(kMark, 0.1f, {}, true);
                                     }};
    CardBattle::SkillShowTipsPointEvent = {this, [this](IEntity*, int, Text damage) { Hurt(damage); }};
  }

  // Takes its targets from skill_, so an act must have been started through Skill before. Hits at
  // 10.0 and 10.1 seconds share one end at 10.3, as the later hit moves it back for all.
  void Hurt(const std::string& damage) {
    const Materials::MaterialEffectInfo flash{.Name = "flash", .ParamerInfos = {{.Name = "_Glow", .FloatValue = 0.7f}}};
    for (const EntityPtr& target : skill_->TargetList)
      target->GetComponent<VlkEntityGameObjectMaterialEffect>()->ApplyMaterialEffect(flash);
    flashEnds_ = host::Clock::Time() + 0.2f;
    view_->Write("Damage", damage, 0.8f);
  }

  // Both an act and a walk may be under way, and either would go on moving him during the next
  // play. The fade to standing covers a clip cut off in the middle.
  void Halt() {
    Act::VlkEntityActExtensions::StopAct(knight_.get());
    knight_->GetComponent<VlkEntityMoveTo>()->StopMove();
    VlkAnimationExtensions::CrossFade(knight_.get(), "Stand", 0.1f, false);
  }

  void Walk(std::vector<Vec3> path, float speed) {
    Halt();
    auto* mover = knight_->GetComponent<VlkEntityMoveTo>();
    mover->MoveSpeed(speed);
    // Without this check he would run straight through the barricade.
    mover->IsCheckEntityCollision = true;
    mover->MoveTo(std::move(path));
  }

  // The act is started first and given its targets after, as they are kept on the object that
  // PlayAct returns. At the end every raider goes back to standing, whether he was a target or
  // not.
  void Skill(const std::string& act, std::vector<EntityPtr> targets) {
    Halt();
    view_->Watch(middle_.get(), 9.5f, 3.8f);
    skill_ = Act::VlkEntityActExtensions::PlayAct(knight_.get(), act);
    skill_->TargetList = std::move(targets);
    skill_->OnPlayEnd = {this, [this] {
                           for (const EntityPtr& raider : raiders_)
                             VlkAnimationExtensions::CrossFade(raider.get(), "Stand", 0.3f, false);
                         }};
  }

  void Run() {
    Say("The knight runs over the mound, and is stopped by the barricade");
    Walk({{-5.6f, 0, 0.8f}, {-4.8f, 0, 3.2f}, {-2.4f, 0, 2.4f}, {-2.6f, 0, -2.2f}, {4, 0, -2.2f}}, 3.2f);
    view_->Watch(knight_.get(), 7, 3.2f);
  }

  void Fireball() {
    Say("One act: a turn, a swing, a shot, a blast, sounds and camera moves");
    Skill("ActFireball.asset", {raiders_[0]});
  }
  void Ultimate() {
    Say("An ultimate has a camera of its own, and darkens all but those it concerns");
    Skill("ActUltimate.asset", raiders_);
  }
  void Blink() {
    Say("He and his target are gone for a moment, and he is back the other way round");
    Skill("ActBlink.asset", {raiders_[1]});
  }

  void Wardrobe() {
    // Starts out false, so the first tap puts on the gold and the second brings the steel back.
    bool gold = gold_ = !gold_;
    Say(gold ? "Four new parts, a hammer, a cape and a real shadow" : "His own parts, his sword and a blot of shadow");
    Walk({{-3.4f, 0, 0.6f}, {-2.2f, 0, -2.4f}, kMark}, 2.2f);
    view_->Watch(knight_.get(), 5, 2.3f);
    Dress(knight_.get(), gold ? "Gold" : "Steel", gold ? "Hammer.prefab" : "Sword.prefab",
          gold ? EntityShadowTypes::RealShadow : EntityShadowTypes::FakeShadow);
    auto* decals = knight_->GetComponent<CardBattleEntityDecalComponent>();
    // As the outfits alternate, each cape is removed before the next is added, and they do not
    // pile up.
    gold ? decals->AddDecal("Cape.prefab") : decals->RemoveAllDecal();
  }

  // A state lasts until it is cleared: he would hang in the air while others play.
  void CalmChampion() {
    // The count goes back along with the states, so the next tap starts again with a hit.
    blows_ = 0;
    champion_->GetComponent<ChampionController>()->ClearAllStates();
  }

  // Each tap raises a state that beats the one before.
  void Champion() {
    using enum AnimationStates;
    struct Blow {
      AnimationStates state;
      const char *clip, *words;
    };
    // The order counts: earlier states are not cleared between taps, so each entry has to beat
    // those above it to be seen.
    static constexpr Blow kBlows[] = {{Hit, "", "A hit"},
                                      {Float, "", "A knock-up beats a hit"},
                                      {Attack, "attack", "An attack beats a knock-up"},
                                      {Channel, "channel", "A channel beats an attack"},
                                      {Death, "", "Death beats everything"}};
    auto* controller = champion_->GetComponent<ChampionController>();
    view_->Watch(champion_.get(), 9, 3.4f);
    // Taps one to five play entries 0 to 4. The sixth finds the count at 5, clears everything and
    // sends him running, and the seventh starts over.
    if (blows_ < std::size(kBlows)) {
      const Blow& blow = kBlows[blows_++];
      controller->SetState(blow.state, 1, blow.clip);
      return Say(blow.words);
    }
    CalmChampion();
    Say("Without any state he stands, or runs");
    champion_->GetComponent<CardBattleEntityMoveTo>()->MoveTo({{2.5f, 0, 4}, {-1.5f, 0, 4.6f}, kChampionsPlace});
  }

  void Grid() {
    // The exchange turns the debug mode on and gives back the old setting. On the first tap that
    // is false, so the cells are shown. Later taps go by whether any cells are on display.
    if (std::exchange(grid_.OpenDebugMode, true) && !Detour::AStarDebugMgr::GridGoDic.empty()) {
      grid_.OnLeave();
      return Say("The cells are hidden again");
    }
    Say("The cells that can be walked on, and those that are blocked");
    // The flags run through z first, then x, so the cell at x, z has the index (x + 7) * 14 + z +
    // 7: for 0, -3 that is 102. Cells whose centre is over 7.2 from the middle get a 1, such as
    // the corner -7, -7 at about 9.2. The two under the barricade get a 2, the rest 0.
    Detour::SearchGrid cells{14, 14};
    for (int x = -7; x < 7; ++x)
      for (int z = -7; z < 7; ++z)
        cells.flags.push_back(std::hypot(x + 0.5, z + 0.5) > 7.2 ? 1 : x == 0 && (z == -3 || z == -2) ? 2 : 0);
    // The start at -7, -7 must match the first cell of the loops, or the display would be shifted
    // against the ground.
    grid_.SetGrid(std::move(cells), -7, -7);
    grid_.OnEnter();
    view_->Watch(middle_.get(), 13, 9);
  }

  // Taken when the showcase is made, so the root must have its scene manager by then.
  SubSceneManager& scenes_ = *Velkin::Vlk::Root()->GetComponent<SubSceneManager>();
  // Empty outside the scene, which is how Update knows that it has nothing to do.
  std::optional<ArenaView> view_;
  EntityPtr middle_, knight_, champion_, warden_;
  std::vector<EntityPtr> raiders_;
  Act::ActPtr skill_;
  Detour::VlkSceneAStarDetour grid_;
  std::optional<double> flashEnds_;
  size_t blows_ = 0;
  bool cinematic_ = false, gold_ = false;
};

SHOWCASE("Arena", ArenaShow);

}  // namespace

}  // namespace SlgGame::Hotfix
