// Do the entities that a studio makes by itself look as it wants them now, whatever came before? They go through a random history
// of calls, as skill scripts and scenes make them; what is seen then is compared with fresh ones that are told only its end.
// fuzz/play starts it.
#include "army/commands/LookCommands.h"
#include "army/data/BattleData.h"
#include "army/managers/BattleSystem.h"
#include "army/managers/EntityGroupManager.h"
#include "ecs/assets/SAssetManage.h"
#include "ecs/motion/SMoveCallback.h"
#include "ecs/particles/BlobParticleSystem.h"
#include "ecs/rendering/DynamicMesh.h"
#include "ecs/rendering/MaterialEffect.h"
#include "ecs/rendering/ScenePrefabInfo.h"
#include "ecs/world/EntitySettings.h"
#include "engine/core/AtRestart.h"
#include "facade/Audio.h"
#include "fuzz/beings/ZooWatch.h"
#include "game/GameState.h"
#include "host/device/Screen.h"
#include "host/draw/Shader.h"
#include "resources/manager/StandardResourceManager.h"

namespace {

using namespace Beings;
using ECS::Zarn::BattleSystem, ECS::Zarn::EntityGroupManager;
using SlgGame::QualityMod;

// Does something at the end of a frame, when all entities have moved.
struct Afterthought : host::Component {
  // Without kLateUpdate here the host would have no sign that LateUpdate below is wanted.
  unsigned Passes() const override { return host::kLateUpdate; }
  void LateUpdate() override {
    // The deed is taken out before it runs, so it happens once although LateUpdate can come every
    // frame, and the frames of Pass find nothing left to do.
    if (auto deed = std::exchange(what, nullptr)) deed();
  }
  std::function<void()> what;
};

// One world with its inhabitants. Play drives it through a random history, while Arrange builds
// the end of such a history directly. Both finish with Calm, so that their Pictures can be
// compared. The inherited Wanted part is what is expected to be seen; each change made to an
// entity that should last must also be written there, or the fresh zoo won't know of it.
class Zoo : public ZooWatch {
 public:
  explicit Zoo(int seed) : seed_(seed) {
    host::Screen::Resize(1000, 1000);
    // Kept in things, so that the shaders stay at hand for as long as the zoo does.
    things.emplace_back(
        host::Shader::Add("figure", "keywords FLASH\n#vertex\nin vec4 _Color;\nin float _FrameIndex;\n#fragment\n"));
    things.emplace_back(host::Shader::Add("spark", "#vertex\n#fragment\n"));
    // The same word as in the keywords of the figure shader above.
    EntitySettings::MatEffectKeywords = {"FLASH"};
    Tune();
    auto& tiers = QualityMod::Inst().qualityConfig->qualityInfos;
    tiers.resize(4);
    tiers[1].battleLodBias = 1;
    Choose(quality);
    // Each sound number leads to the same song, so it doesn't matter which number Sing asks for.
    SlgGame::Facade::Audio::GetAudioAssetName = [](int32_t) { return SlgGame::Facade::Audio::AssetName{true, "zoo", "song"}; };
    Speakers::Inst().Reset();
    camera->FieldOfView(90);
    Look({kWest + 50, kGround, kWest + 50}, 95);
    // Straight down, so that the ground on which all stand fills the view.
    camera->transform()->Rotation(host::FromEuler({90, 0, 0}));
  }
  // Much of what the constructor sets is static and would outlast the zoo. Play makes a second one
  // right after the first, so it is undone here. The residents go before the world in which their
  // entities live.
  ~Zoo() override {
    log.Take();
    HomeAIMod::Inst().Dispose();
    world.reset();
    EntitySettings::MatEffectKeywords = {};
    QualityMod::Inst() = QualityMod();
    SlgGame::Facade::Audio::GetAudioAssetName = nullptr;
  }
  // Googletest asks a fixture for this. It stays empty because the free function Play drives the
  // zoo by itself.
  void TestBody() override {}

  // A step that is false is skipped whole, with its action and its frames. Whatever the choice of
  // steps, Calm ends the history, so that Picture sees a world at rest.
  void Play(const std::vector<bool>& steps) {
    // Each step seeds the dice anew from its own index, so leaving out step 3 doesn't change what
    // is drawn in step 4. That lets a history be shortened without turning into another one. With
    // up to kLength steps, the numbers of one seed don't run into those of the next.
    for (size_t step = 0; step < steps.size(); ++step)
      if (random_.seed(unsigned(seed_ * kLength + int(step))); steps[step]) {
        Act();
        // Between 0 and 7 frames, so that actions can also fall upon one another with no frame
        // between them.
        Pass(Below(8), Any({0.008f, 0.016f, 0.033f, 0.1f, 0.2f}));
      }
    Calm();
  }
  // Builds a fresh zoo from the end of another one's history. The order counts: the quality and
  // the files come first as all else is made from them, and all beings enter before one of them is
  // mounted.
  void Arrange(const Wanted& wanted) {
    // The copy still holds entities and agents of the other zoo. Settle, Enter and Adorn replace
    // them with those of this world before they are used.
    static_cast<Wanted&>(*this) = wanted;
    Choose(quality);
    Publish();
    if (fence.stands) Build();
    for (Resident& resident : residents) Settle(resident);
    for (const Beacon& beacon : beacons) Kindle(beacon);
    if (fishes) Dig();
    for (Being& being : beings) {
      // A fresh being has played nothing yet, so WatchClip in Calm must not look for the clip with
      // which the history ended.
      being.clip = kClips[0];
      Enter(being);
    }
    // A second round, since a bearer may stand later in the list than the one he carries, and
    // Mount needs the entity of each one below.
    for (Being& being : beings) {
      for (Rider& rider : being.riders) Adorn(being, rider);
      if (being.bearer) Mount(being);
    }
    Calm();
  }
  // Cuts the Wanted part out of the zoo as a copy, which outlives it.
  Wanted Told() const { return *this; }
  // Numbers are rounded, so tiny differences in arithmetic don't count. A multiset keeps equal
  // lines apart: two equal torches against one is a difference that a set would hide.
  std::multiset<std::string> Picture() const {
    std::multiset<std::string> seen;
    // Counts up to 20 that end in 5 to 9 are left out: 16 triangles are skipped, while 14, 20 and
    // 26 stay. A new mesh in the zoo's files has to heed this, or it will not be compared.
    for (const Drawn& one : drawn_)
      if (one.triangles % 10 < 5 || one.triangles > 20)  // fishes and lilies are anywhere
        seen.insert(Format("{0} triangles at {1}, facing {2}, {3} large, in {4}, frame {5}{6}", one.triangles, Round(one.at[3]),
                           Round(glm::normalize(Vec3(one.at[2]))), Round(glm::length(Vec3(one.at[2]))), Round(one.color),
                           Round(one.frame), one.flashes ? ", flashing" : ""));
    for (const GameObject* object : Objects()) seen.insert(Look(*object));
    for (const Vec3& place : Speakers::Inst().Places()) seen.insert(Format("a song from {0}", Round(place)));
    return seen;
  }
  // All go. What remains of them?
  std::string Clear() {
    while (!beings.empty()) Leave(beings.front().number);
    for (const Resident& resident : residents) HomeAIMod::Inst().RemoveAgent(resident.agent);
    for (const Beacon& beacon : beacons) GameEntityManager::Inst().Release(beacon.number);
    beacons.clear();
    residents.clear();
    GameEntityManager::Inst().Release(kPond);
    fishes = 0;
    TearDown();
    // Three seconds for what goes away over some frames, before the leftovers are counted.
    Pass(30, 0.1f);
    std::string left;
    for (const GameObject* object : Objects()) left += "  left: " + Look(*object) + "\n";
    // References are counted before BattleSystem is released below, so that what the entities
    // failed to give back shows up while the system still stands.
    for (uint32_t id = 1; id < 1000; ++id)
      if (const EntityAsset* asset = SAssetManage::Inst()->GetAssetById(id, false); asset && asset->RefCount())
        left += Format("  left: {0} references on {1}\n", asset->RefCount(), std::string(asset->Request().ResName.View()));
    BattleSystem::Inst()->Release();
    Pass(5);
    // Compared with the count from before the first being came, as the world has some entities of
    // its own.
    if (const int count = entities.Count() - before_) left += Format("  left: {0} entities\n", count);
    if (const auto songs = Speakers::Inst().Playing()) left += Format("  left: {0} songs\n", songs);
    return left;
  }

 private:
  // Some do so late in a frame.
  void Act() {
    // In two of three cases the action happens between frames. In the third it waits for
    // LateUpdate, when the systems of that frame have already moved the entities.
    if (Below(3)) return Take();
    late_->what = [this] {
      // The clock is moved on before the deed, so that the times it notes, such as until and
      // swells, start from this frame. Pass isn't used here, so last_ has to be set by hand for
      // the next WatchWalk.
      last_ = Count(0.033f);
      // The place at the end of this frame is noted before the deed can move or remove somebody.
      for (Being& being : beings) being.track.emplace_back(seen_, Position(being.entity));
      // Tells PassLongTime and BeginAnew to keep still: they would run frames from within this
      // one.
      isLate_ = true;
      Take();
      isLate_ = false;
    };
    Run(1, 0.033f);
    HomeAIMod::Inst().Update();
  }
  void Take() {
    // An action may ask for new assets, so the count of quiet frames starts over.
    settled_ = 0;
    // Of 14 numbers, 0 and 1 go to the residents 7 and 8, 2 to 5 to the pond, a beacon, the fence
    // and the quality, and the other 8 to a being.
    if (const int whom = Below(14); whom < 2) {
      return Order(7 + whom);
    } else if (whom == 2) {
      return Fish();
    } else if (whom == 3) {
      return Light(10 + Below(2));
    } else if (whom == 4) {
      return Rebuild();
    } else if (whom == 5) {
      quality = Any({2, 3});
      Tell("quality {0}", quality);
      return Choose(quality);
    }
    const int number = 1 + Below(kMost);
    const auto found = std::ranges::find(beings, number, &Being::number);
    if (found == beings.end()) {
      // One time in four an absent being stays away, so the zoo doesn't fill up at once.
      if (Below(4) == 0) return;
      // The other fields keep their defaults, so a being who comes back under an old number has no
      // riders, songs or torches from his former life.
      Being& being = beings.emplace_back();
      being.number = number;
      being.figure = Any(kFigures);
      being.place = Somewhere();
      being.color = AnyColor(number);
      Tell("{0} comes, a {1}", number, being.figure);
      return Enter(being);
    }
    // Methods with and without a Being& stand side by side. A new one must write what it changes
    // for good into Wanted, or else change something that Calm undoes or that ends by itself
    // before the comparison.
    static constexpr Chance<Zoo, Being&> kMoves[] = {
        {1, &Zoo::Depart},       {3, &Zoo::ShowOrHide},      {1, &Zoo::Paint},       {1, &Zoo::Jump},
        {1, &Zoo::TurnAside},    {1, &Zoo::Resize},          {1, &Zoo::ChangeLoads}, {1, &Zoo::PlayClip},
        {2, &Zoo::LoseRider},    {3, &Zoo::SetOut},          {1, &Zoo::Patrol},      {2, &Zoo::MountOrDismount},
        {1, &Zoo::PassLongTime}, {1, &Zoo::BeginAnew},       {2, &Zoo::GetMark},     {3, &Zoo::ShootAtAny},
        {1, &Zoo::Swell},        {1, &Zoo::Flash},           {2, &Zoo::SendBeam},    {1, &Zoo::GetFadingMark},
        {1, &Zoo::PaintRider},   {2, &Zoo::ShowOrHideRider}, {1, &Zoo::TakeTorch},   {2, &Zoo::WatchClosely},
        {1, &Zoo::WatchAll},     {1, &Zoo::SwitchCamera},    {1, &Zoo::Hasten},      {1, &Zoo::ChangePace},
        {2, &Zoo::StartSong},    {12, &Zoo::GetEffect}};
    Draw(kMoves).Take(*this, *found);
  }
  void Depart(Being& being) {
    Tell("{0} goes", being.number);
    // The being is erased from the list here, so the reference is dead afterwards and must not be
    // used after this call.
    Leave(being.number);
  }
  void ShowOrHide(Being& being) {
    being.visible = !being.visible;
    Tell(being.visible ? "{0} shows" : "{0} hides", being.number);
    EntityHelper::SetEntityVisible(being.entity, being.visible);
  }
  void Paint(Being& being) {
    if (being.figure == kFigures[1] || being.figure == kFigures[4]) return;  // what he bears keeps the colour with which it came
    being.color = AnyColor(being.number);
    Tell("{0} is painted", being.number);
    // The colour goes to the whole group. The horse of kFigures[3] is created under the same
    // number and so belongs to it.
    EntityGroupManager::Inst().FindGroup(being.number)->SetColor(being.color);
  }
  void Jump(Being& being) {
    // The place of one who is carried comes from his bearer; his own place matters again in
    // PutDown.
    if (being.bearer) return;
    // Halt first, or the old walk would pull him away from the new place. It puts him at his old
    // goal for a moment, which the line below overrides.
    Halt(being);
    being.place = Somewhere();
    being.moved = host::Clock::FrameCount();
    Tell("{0} jumps", being.number);
    EntityHelper::SetEntityPosition(being.entity, being.place);
  }
  void TurnAside(Being& being) {
    being.turn = float(Below(360));
    Tell("{0} turns", being.number);
    Turn(being);
  }
  void Resize(Being& being) {
    // While he swells, the curve sets the scale, so a size set now would be mixed up with the one
    // that Swell promised.
    if (time_ < being.swells) return;
    being.size = float(1 + Below(3));
    Tell("{0} is {1} large", being.number, being.size);
    EntityHelper::SetEntityScale(being.entity, being.size);
  }
  void ChangeLoads() {
    // With slow loads Pass no longer drives the loader until it is idle, so actions also meet
    // entities whose assets are still on their way. Calm makes them fast again.
    loads_ = !loads_;
    Tell(loads_ ? "loads are fast" : "loads are slow");
  }
  void PlayClip(Being& being) {
    const char* clip = Any(kClips);
    const auto loop = Any({ELoopType::None, ELoopType::Clamp, ELoopType::Loop});
    // What should play in the end. Loop stays with the clip, Clamp ends and hands over to
    // kClips[0], which is the follower given below. None leaves it to the clip: kClips[2] ends by
    // itself, the others go on. So kClips[2] with None is expected to end in kClips[0].
    being.clip = loop == ELoopType::Loop || (loop == ELoopType::None && clip != kClips[2]) ? clip : kClips[0];
    Tell("{0} plays {1}, and goes on with {2}", being.number, clip, being.clip);
    EntityHelper::PlayEntityAnimation(being.entity, clip, true, loop, kClips[0]);
  }
  void LoseRider(Being& being) {
    if (being.riders.empty()) return;
    const size_t index = size_t(Below(int(being.riders.size())));
    Tell("{0} loses {1}", being.number, being.riders[index].asset);
    EntityHelper::StopEffect(being.riders[index].entity);
    // Taken off the list as well, so that neither the watching nor the fresh zoo expects it any
    // more.
    being.riders.erase(being.riders.begin() + int(index));
  }
  void SetOut(Being& being) {
    if (being.bearer) return;
    // Fate::Last is itself a valid fate, hence the + 1. Arrive carries the fate out.
    being.fate = Fate(Below(int(Fate::Last) + 1));
    Walk(being);
  }
  void MountOrDismount(Being& being) {
    if (being.bearer && Maybe()) {
      Tell("{0} is put down", being.number);
      return PutDown(being);
    }
    Being& bearer = beings[size_t(Below(int(beings.size())))];
    // Walks from the chosen bearer down to the one who stands on the ground. Should he himself be
    // in that chain, the two would carry each other in a ring, and the loops that follow bearers
    // would not end. If 2 carries 1, then 2 can't be carried by 1. It also catches the case that
    // he picked himself.
    for (const Being* above = &bearer; above; above = Numbered(above->bearer))
      if (above == &being) return;
    // Who changes bearers must first leave the old one, while being.bearer still names him. Who
    // comes from the ground must stop walking, so that no callback arrives later.
    if (being.bearer) EntityHelper::RemoveChildEntity(Numbered(being.bearer)->entity, being.entity, true);
    else Halt(being);
    being.bearer = bearer.number;
    being.onHand = Maybe();
    Tell("{0} is carried by {1}{2}", being.number, bearer.number, being.onHand ? " on his hand" : "");
    Mount(being);
  }
  void PassLongTime() {
    // Within LateUpdate a frame is already under way, and Pass would start another one inside it.
    if (isLate_) return;
    if (Maybe()) {
      // A single step of 5 seconds: walks, effects and flights all end within one frame.
      Tell("a long frame");
      return Pass(1, 5);
    }
    Tell("half a minute passes");
    // 320 frames of 0.1 s are 32 seconds.
    Pass(320, 0.1f);
  }
  void BeginAnew() {
    // A restart passes frames and takes the whole world down, which can't be done inside a frame.
    if (isLate_) return;
    Tell("restart");
    Restart();
  }
  void GetMark(Being& being) {
    Rider& mark = being.riders.emplace_back();
    mark.asset = "Paint.mat";
    mark.turns = Maybe();
    mark.onGround = Maybe();
    mark.follows = Below(4);
    // A mark that stays behind must have an end: Wanted doesn't tell where it was left, so Arrange
    // couldn't put it there again. One that follows may stay for good, with until at 0.
    if (!mark.follows || Maybe()) mark.until = Until();
    Tell("{0} gets a mark{1}{2}{3}", being.number, mark.turns ? ", turning" : "", mark.onGround ? " on the ground" : "",
         mark.until ? " for a time" : "");
    Adorn(being, mark);
  }
  // He may pick himself, which Shoot ignores.
  void ShootAtAny(Being& being) { Shoot(being, beings[size_t(Below(int(beings.size())))]); }
  void Swell(Being& being) {
    if (being.bearer) return;
    // The new size is noted at once, as the curve ends at 1 times this size. The half second in
    // swells covers the 0.4 s of the curve with a little to spare, and Resize waits for it.
    being.size = float(1 + Below(3));
    being.swells = time_ + 0.5;
    static const auto curve = std::make_shared<BlobCurve>(std::vector{1.0f, 1.5f, 1.0f});
    Tell("{0} swells and is {1} large", being.number, being.size);
    entities.AddComponentData(being.entity, CScaleByCurve::Create(curve, 0.4f, being.size));
  }
  void Flash(Being& being) {
    static const auto curve = std::make_shared<BlobFloat4Curve>(std::vector{Vec4(0), Vec4(2)});
    // Without a renderer there is no material to flash, as may be the case before his mesh has
    // come.
    if (!entities.HasComponent<CMeshRenderer>(being.entity)) return;
    Tell("{0} flashes", being.number);
    being.flashes = time_ + 0.8;
    WorldSystem::Inst()->AddComponentDataIfNotExist(being.entity, CMaterialEffect::Create(0.3f, 1, {}, curve, false));
  }
  // The beam isn't kept as a rider, since it lasts 1 second and Calm lets 5.5 pass. The other end
  // may be himself.
  void SendBeam(Being& being) {
    const Being& other = beings[size_t(Below(int(beings.size())))];
    Tell("a beam from {0} to {1}", being.number, other.number);
    CConnectTo connect{ConnectPoint::Create(being.entity, "Hand", {}), ConnectPoint::Create(other.entity, "", {0, 1, 0}), 0.1f};
    connect.SetMoveDuration(0.3f);
    const Entity beam = EntityHelper::CreateMesh({.MeshParams = {0.35f, 1, 0, 0}, .ResName = "Paint.mat", .Duration = 1});
    entities.AddComponentData(beam, connect);
  }
  // Takes the way through a command buffer instead of the short call in Spawn. Like the beam it
  // lasts 1 second and needs no entry among the riders. Its blue is his number by 10.
  void GetFadingMark(Being& being) {
    const bool inTime = Maybe();
    Tell("{0} gets a mark that fades", being.number);
    EntityHelper::CreateMesh(WorldSystem::Inst()->MeshArchetype(), WorldSystem::Inst()->CreateCommandBuffer(), 0,
                             {.Entity = being.entity,
                              .MeshType = CCreateMesh::EMeshType::Ring,
                              .MeshParams = {2, 360, 1, 0},
                              .ResName = "Paint.mat",
                              .Color = {1, 1, float(being.number) / 10},
                              .Duration = 1,
                              .Follow = Maybe(),
                              .FollowOnGround = Maybe(),
                              .FadeInTime = inTime ? 0.2f : 0,
                              .FadeOutTime = 0.3f});
  }
  void PaintRider(Being& being) {
    if (being.riders.empty()) return;
    Rider& rider = being.riders[size_t(Below(int(being.riders.size())))];
    // Marks have no colour of their own here either, so they are passed over too.
    if (!rider.color) return;  // it came without one
    rider.color = AnyColor(being.number);
    Tell("{0}'s {1} is painted", being.number, rider.asset);
    EntityHelper::SetEntityColor(rider.entity, *rider.color);
  }
  void ShowOrHideRider(Being& being) {
    if (being.riders.empty()) return;
    Rider& rider = being.riders[size_t(Below(int(being.riders.size())))];
    // Kept in the rider, as Adorn must hide it again after making it anew.
    rider.visible = !rider.visible;
    Tell(rider.visible ? "{0}'s {1} shows" : "{0}'s {1} hides", being.number, rider.asset);
    EntityHelper::SetEntityVisible(rider.entity, rider.visible);
  }
  void TakeTorch(Being& being) {
    // Torches are merely counted, as they are all alike and stay until he goes. Enter hands out
    // the same number again.
    ++being.arms;
    Tell("{0} takes a torch", being.number);
    Arm(being);
  }
  void WatchClosely(Being& being) {
    Tell("the camera looks at {0}", being.number);
    Look(Position(being.entity), 25);
  }
  void ChangePace() {
    // With 0 the world stands still while frames go on. The pace isn't part of Wanted, because
    // Calm sets it back to 1.
    const float pace = SWorldTime::Inst()->TimeScale = Any({0.0f, 0.5f, 1.0f, 3.0f});
    Tell("time runs at {0}", pace);
  }
  void StartSong(Being& being) {
    const bool forEver = Maybe();
    // A song that ends is over before the comparison, so the endless ones alone are counted; true
    // adds 1, false adds 0.
    being.songs += forEver;
    Tell("{0} sings{1}", being.number, forEver ? " without end" : "");
    Sing(being, forEver);
  }
  void WatchAll() {
    Tell("the camera looks at all");
    Look({kWest + 50, kGround, kWest + 50}, 95);
  }
  void SwitchCamera() {
    // Nothing is drawn for a while, and Count stops seen_. Calm switches it on again.
    camera->Enabled(!camera->Enabled());
    Tell("the camera is on: {0}", camera->Enabled());
  }
  void Hasten(Being& being) {
    // The state may not be there, so the pointer is checked. The speed isn't told to Wanted: after
    // Calm the picture must not depend on it.
    CAnimationState* state = entities.FindWritable<CAnimationState>(being.entity);
    if (state) {
      Tell("{0} is fast", being.number);
      state->SetPlaySpeed(Any({0.8f, 1.0f, 1.2f, 1.5f}));
    }
  }
  void GetEffect(Being& being) {
    Rider& rider = being.riders.emplace_back();
    rider.asset = Any(kEffects);
    rider.onHand = Maybe();
    rider.turns = Maybe();
    rider.grows = Maybe();
    rider.size = float(1 + Below(2));
    // Of 0 to 3 every number but 0 means that it follows, so three in four do.
    rider.follows = Below(4);
    rider.links = Below(6) == 0;
    if (Below(3) == 0) rider.color = AnyColor(being.number);
    // The sign of until chooses the end: above 0 it is a moment on the zoo's clock, -1 means as
    // long as the effect itself lasts, and 0 means no end. As with marks, one that stays behind
    // must end.
    if (!rider.follows || Maybe()) rider.until = Maybe() ? Until() : -1;
    if (rider.asset == kEffects[2]) rider.until = -1;  // it burns out
    Tell("{0} gets {1}{2}{3}{4}{5}{6}{7}", being.number, rider.asset, rider.links ? " as a beam" : "",
         rider.follows ? "" : " that stays behind", rider.onHand ? " on his hand" : "", rider.turns ? ", turning" : "",
         rider.grows ? ", growing" : "", rider.until ? rider.until > 0 ? " for a time" : " once" : "");
    Adorn(being, rider);
  }
  // Residents live in HomeAIMod and not in the groups of the beings, but are handled the same way:
  // an absent one settles, a present one gets one of the orders below.
  void Order(int number) {
    const auto found = std::ranges::find(residents, number, &Resident::number);
    if (found == residents.end()) {
      Resident& resident = residents.emplace_back();
      resident.number = number;
      resident.model = Any(kModels);
      resident.place = Somewhere();
      resident.color = AnyColor(number);
      Tell("{0} settles as {1}", number, resident.model);
      return Settle(resident);
    }
    Resident& resident = *found;
    HomeAIAgent& agent = *resident.agent;
    HomeAIMod& town = HomeAIMod::Inst();
    enum { kMoveAway, kTurnInto, kBecome, kGoInOrOut, kBePutElsewhere, kGoOnErrand };
    // An order that stands here more than once is that much more likely: of ten, an errand has
    // three and moving away has one.
    switch (Any({kMoveAway, kTurnInto, kTurnInto, kBecome, kGoInOrOut, kGoInOrOut, kBePutElsewhere, kGoOnErrand, kGoOnErrand,
                 kGoOnErrand})) {
      case kMoveAway:
        Tell("{0} moves away", number);
        // The agent is removed before the entry that holds it is erased; after that the reference
        // resident is dead, hence the return.
        town.RemoveAgent(resident.agent);
        residents.erase(found);
        return;
      case kTurnInto:
        resident.model = Any(kModels);
        Tell("{0} turns into {1}", number, resident.model);
        return town.SwitchEntity(resident.agent, resident.model);
      case kBecome:
        resident.model = Any(kModels);
        Tell("{0} becomes {1} for good", number, resident.model);
        // Unlike SwitchEntity above, this is told place, rotation and colour again, and the
        // visibility follows in the next line, so that one who is inside doesn't appear through
        // the change.
        town.ChangeEntity(resident.agent, resident.model, agent.Position(), agent.Rotation(), 1, resident.color, 0);
        return agent.SetEntityActive(resident.visible);
      case kGoInOrOut:
        resident.visible = !resident.visible;
        Tell(resident.visible ? "{0} comes out" : "{0} goes in", number);
        return agent.SetActive(resident.visible);
      case kBePutElsewhere:
        // The errand must end first, or it would lead him on from the new place.
        agent.ClearMoveComp();
        agent.Position(resident.place = Somewhere());
        return Tell("{0} is put elsewhere", number);
      case kGoOnErrand: {
        MoveComponent& errand = agent.MoveComp;
        errand.Clear();
        errand.Speed = 40;
        // The last point is his place from now on, and Calm checks that he got there. Two legs of
        // at most 83.4 m (59 by 59) at 40 m/s take about 4.2 s, which fits into the 5.5 s that
        // Calm waits. A slower speed or a larger ground would need a longer wait.
        errand.Paths = {Somewhere(), resident.place = Somewhere()};
        Tell("{0} goes on an errand", number);
        return agent.PlayAnim("run", false, ELoopType::Loop);
      }
    }
  }
  static void Settle(Resident& resident) {
    resident.agent =
        HomeAIMod::Inst().AddAgent(100 + resident.number, resident.model, resident.place, kNoRotation, 1, resident.color, 0);
    if (!resident.visible) resident.agent->SetActive(false);
  }
  void Light(int number) {
    // Beacons are effects that belong to nobody. Their numbers, 10 and 11, share the ids of
    // GameEntityManager with kPond, so the two ranges must stay apart.
    auto& manager = GameEntityManager::Inst();
    const auto found = std::ranges::find(beacons, number, &Beacon::number);
    if (found == beacons.end()) {
      beacons.push_back({number, Any(kEffects), Somewhere(), float(1 + Below(3))});
      Tell("beacon {0}: {1}, {2} large", number, beacons.back().asset, beacons.back().size);
      return Kindle(beacons.back());
    }
    Beacon& beacon = *found;
    const Entity entity = manager.Find(number);
    enum { kGoOut, kMove, kGrow, kHideOrShow };
    switch (Any({kGoOut, kMove, kGrow, kHideOrShow, kHideOrShow})) {
      case kGoOut:
        Tell("no beacon {0}", number);
        // Released by number, then erased: the reference beacon is dead after that.
        manager.Release(number);
        beacons.erase(found);
        return;
      case kMove:
        Tell("beacon {0} is moved", number);
        // The place is written to the beacon and handed on in one go, so the two can't drift
        // apart.
        manager.SetPosition(number, beacon.place = Somewhere());
        return;
      case kGrow:
        beacon.size = float(1 + Below(3));
        Tell("beacon {0} is {1} large", number, beacon.size);
        EntityHelper::SetEntityScale(entity, beacon.size);
        return;
      case kHideOrShow:
        beacon.visible = !beacon.visible;
        Tell(beacon.visible ? "beacon {0} shows" : "beacon {0} hides", number);
        EntityHelper::SetEntityVisible(entity, beacon.visible);
        return;
    }
  }
  static void Kindle(const Beacon& beacon) {
    ECS::Zarn::CmdGameEntityCreate order;
    order.Id = beacon.number;
    order.ResName = beacon.asset;
    order.IsEffect = true;
    order.Position = beacon.place;
    order.Scale = beacon.size;
    // A prefab is a scene object and everything else an asset of components. A wrong type here
    // would send the loader after the wrong kind.
    order.ResType = order.ResName.ends_with(".prefab") ? EAssetType::Effect : EAssetType::NormalComponent;
    const Entity entity = GameEntityManager::Inst().Create(order);
    // The order has no field set for this, so a hidden beacon is first made and then hidden.
    if (!beacon.visible) EntityHelper::SetEntityVisible(entity, false);
  }
  void Rebuild() {
    if (!fence.stands) {
      // A new fence starts with the defaults for all but its place, whatever the last one went
      // through.
      fence = {.stands = true, .place = Somewhere()};
      Tell("a fence at {0}", Round(fence.place));
      return Build();
    }
    enum { kTearDown, kHideOrShow, kGrow, kMove, kClear };
    // Growing, moving and clearing leave the switch and meet at Place below; the others return
    // before it.
    switch (Any({kTearDown, kHideOrShow, kGrow, kMove, kClear, kClear})) {
      case kTearDown: {
        Tell("no fence");
        return TearDown();
      }
      case kHideOrShow:
        fence.shows = !fence.shows;
        Tell(fence.shows ? "the fence shows" : "the fence hides");
        return fence_->gameObject()->SetActive(fence.shows);
      case kGrow: {
        fence.size = float(1 + Below(2));
        break;
      }
      case kMove: {
        fence.place = Somewhere();
        break;
      }
      case kClear: {
        // The clearing is a place in the world, up to 4 m beside the fence along x. It stays where
        // it is when the fence moves later, so the two may be far apart.
        fence.clearing = fence.place + Vec3(Below(9) - 4, 0, 0);
        fence.cleared = float(Below(3));
      }
    }
    Tell("the fence is {0} large at {1}, but for {2} m around {3}", fence.size, Round(fence.place), fence.cleared,
         Round(fence.clearing));
    Place();
  }
  void Build() {
    // Takes one reference on the asset, which TearDown gives back. Build must therefore not be
    // called twice without a TearDown between.
    fence_ = GameObject::Instantiate(resources->GetAssetSync<GameObject>("Fence.prefab"))->GetComponent<ScenePrefabInfo>();
    Place();
    fence_->gameObject()->SetActive(fence.shows);
  }
  // Applies everything about the fence but its visibility. The component is told of the change
  // last, when transform and hide area are both set.
  void Place() {
    fence_->transform()->Position(fence.place);
    fence_->transform()->LocalScale(Vec3(fence.size));
    fence_->SetHideArea(fence.clearing, fence.cleared);
    fence_->OnTransformChanged();
  }
  void TearDown() {
    // Without a fence nothing happens, so Clear and Restart can call this without asking. With
    // one, the object goes before the asset from which it was made.
    if (!std::exchange(fence.stands, false)) return;
    host::DestroyNow(fence_->gameObject());
    resources->ReleaseAsset("Fence.prefab");
  }
  static void Choose(int quality) { QualityMod::Inst().Level(SlgGame::QualityLevel(quality)); }
  // What the next start finds.
  void Publish() {
    // Edition 0 is what the zoo was built with. For a later one its files are packed and the
    // manager starts over, in the fresh zoo as well, so that both load the same contents.
    if (edition) {
      resources.Pack(AllFiles(edition), "packed");
      resources.BeginAnew();
    }
  }
  void Sing(const Being& being, bool forEver) {
    const WorldSystem& system = *WorldSystem::Inst();
    EntityHelper::PlaySound(system.CreateCommandBuffer(), 0, being.entity, Position(being.entity), system.SoundArchetype(), 7,
                            forEver);
  }

  void Fish() {
    if (fishes == 0) {
      // The share of fishes also tells whether there is a pond: 0 means none, and 1 is the full
      // count with which it starts.
      fishes = 1;
      Tell("a pond");
      return Dig();
    }
    enum { kFillIn, kHideOrShow, kChangeFishes };
    switch (Any({kFillIn, kHideOrShow, kChangeFishes, kChangeFishes})) {
      case kFillIn:
        fishes = 0;
        Tell("no pond");
        GameEntityManager::Inst().Release(kPond);
        return;
      case kHideOrShow:
        // This outlives the pond. If it is filled in while hidden, the next one is hidden too, and
        // Dig sees to that.
        pondShows = !pondShows;
        Tell(pondShows ? "the pond shows" : "the pond hides");
        EntityHelper::SetEntityVisible(GameEntityManager::Inst().Find(kPond), pondShows);
        return;
      case kChangeFishes:
        fishes = Any({0.3f, 0.5f, 1.0f});
        Tell("{0} of the fishes", fishes);
        GameEntityManager::Inst().SetCountRatio(kPond, fishes);
        return;
    }
  }
  void Dig() {
    ECS::Zarn::CmdGameEntityCreate order;
    order.Id = kPond;
    order.ResName = "Pond.asset";
    order.ResType = EAssetType::NormalComponent;
    order.Position = {kWest + 50, kGround, kWest + 50};
    const Entity pond = GameEntityManager::Inst().Create(order);
    // Set right after the order, when the pond itself may not have loaded yet.
    GameEntityManager::Inst().SetCountRatio(kPond, fishes);
    if (!pondShows) EntityHelper::SetEntityVisible(pond, false);
  }

  // Whole metres from 20 to 79 on both axes, all on the ground. Draws inside braces happen from
  // left to right, so the same seed gives the same place.
  Vec3 Somewhere() { return {kWest + 20 + float(Below(60)), kGround, kWest + 20 + float(Below(60))}; }
  Vec3 Near(const Being& being) {
    // Up to 10 m away on each axis but inside the grounds. The clamp also hits the height, which
    // is why y is wiped out and set to the ground afterwards.
    return glm::clamp(Position(being.entity) + Vec3(Below(21) - 10, 0, Below(21) - 10), kWest + 20, kWest + 80) * Vec3(1, 0, 1) +
           Vec3(0, kGround, 0);
  }
  // From 0.05 to 1.95 seconds from now, so that it is over well before Calm has waited its 5.5
  // seconds.
  double Until() { return time_ + Below(20) / 10.0 + 0.05; }
  // Its blue tells whose it is.
  host::Color AnyColor(int number) { return {float(1 + Below(4)) / 4, float(1 + Below(4)) / 4, float(number) / 10, 1}; }
  static void Turn(const Being& being) { EntityHelper::SetEntityRotation(being.entity, host::FromEuler({0, being.turn, 0})); }
  // Brings a being in with all that belongs to him except riders and bearer, for which others may
  // have to be there first. New beings and those of Arrange both come through here.
  void Enter(Being& being) {
    being.entity = EntityGroupManager::Inst().CreateEntity(being.number, being.figure, being.place,
                                                           host::FromEuler({0, being.turn, 0}), being.size, being.color, 0, true);
    EntityHelper::SetEntityVisible(being.entity, being.visible);
    being.moved = host::Clock::FrameCount();
    // The track starts over: places from before he entered must not count as his way.
    being.track = {{seen_, being.place}};
    for (int arm = 0; arm < being.arms; ++arm) Arm(being);
    for (int song = 0; song < being.songs; ++song) Sing(being, true);
    const WorldSystem& system = *WorldSystem::Inst();
    if (being.figure == kFigures[4]) {
      CommandBuffer& commands = system.CreateCommandBuffer();
      const Entity legs = EntityHelper::AddAttachmentSkinMesh(system.SkinMeshArchetype(), commands, 0,
                                                              {.Entity = being.entity,
                                                               .MeshType = CCreateMesh::EMeshType::CustomMesh1,
                                                               .MeshParams = {1, 0, 0, 0},
                                                               .ResName = "Horse.asset",
                                                               .Color = being.color,
                                                               .Follow = true,
                                                               .ApplyRotation = true},
                                                              false, true);
      // The legs come out of this command buffer, so the reference to them is added through the
      // same one, after the order that makes them.
      commands.Writer(0).AddComponent<CSkinEntityReference>(being.entity);
      commands.Writer(0).AppendToBuffer(being.entity, CSkinEntityReference::Create(legs, true));
    }
    if (being.figure != kFigures[3]) return;
    // The horse is an entity of its own but in his group, so that it takes part when the group is
    // painted or destroyed. The attachment keeps it at his place, turn and size, the reference
    // ties it to him as a skin.
    being.horse = EntityGroupManager::Inst().CreateEntity(being.number, "Horse.asset", being.place,
                                                          host::FromEuler({0, being.turn, 0}), being.size, being.color, 0, true);
    entities.AddComponentData(
        being.horse, CAttachment{.Target = being.entity, .ApplyRotation = true, .ApplyScale = true, .SynLocalWorld = true});
    EntityHelper::AddChildEntity(being.entity, being.horse);
    EntityHelper::AppendBufferElement(being.entity, CSkinEntityReference::Create(being.horse, true));
  }
  static void Arm(const Being& being) {
    const WorldSystem& system = *WorldSystem::Inst();
    EntityHelper::AddAttachmentMesh(system.AttachmentArchetype(), system.CreateCommandBuffer(), 0,
                                    {.Entity = being.entity,
                                     .MeshType = CCreateMesh::EMeshType::CustomMesh1,
                                     .MeshParams = {1, 0, 0, 0},
                                     .ResName = "Torch.asset",
                                     .Color = {1, 1, float(being.number) / 10},
                                     .BoneName = "Hand",
                                     .Follow = true,
                                     .ApplyRotation = true});
  }
  void Shoot(const Being& from, const Being& at) {
    if (&from == &at) return;
    // Each kind of flight takes 1 second or a little less, and so does the effect, so none is left
    // when Calm is done.
    constexpr float kFlight = 1;
    const int kind = Below(3);
    const char* asset = Any({"Smoke.prefab", "Flames.asset", "Torch.asset"});
    Tell("{0} shoots {1} at {2}: {3}", from.number, asset, at.number, kind);
    Vec3 start, end;
    Quat turn;
    // Start and end are taken from the hands as they are now. The target and its bone are given
    // too, as he may move during the flight. The turn isn't used.
    EntityHelper::GetBoneTransform(from.entity, "Hand", start, turn);
    EntityHelper::GetBoneTransform(at.entity, "Hand", end, turn);
    const bool isObject = std::string_view(asset).ends_with(".prefab");
    const Entity shot = EntityHelper::PlayEffect({.ResName = {isObject ? EAssetType::Effect : EAssetType::NormalComponent, asset},
                                                  .LocalPosition = start,
                                                  .Duration = kFlight});
    if (kind == 0)
      entities.AddComponentData(shot, CMoveTo::Create(start, end, at.entity, "Hand", kFlight - 0.1f, ELerpFunction::Linear, false));
    if (kind == 1) entities.AddComponentData(shot, CParabolaMoveTo::Create(start, end, at.entity, "Hand", 16, kFlight));
    if (kind == 2)
      entities.AddComponentData(shot, CAnimationCurveMoveTo::Create(start, end, at.entity, "Hand", kFlight, ELerpFunction::Linear,
                                                                    false, {}, {}, {}, {}, 0));
    // The last value is a bound for the speed in m/s: the way divided by 0.9 s, plus 80. For 45 m
    // that is 50 + 80 = 130.
    shots_.push_back({shot, at.number, start, glm::distance(start, end) / (kFlight - 0.1f) + 80});
  }
  // With all whom he carries.
  void Leave(int number) {
    // Takes the number by value, as the being it was read from is erased in the next line.
    EntityGroupManager::Inst().DestroyGroup(number);
    std::erase_if(beings, [&](const Being& one) { return one.number == number; });
    for (size_t i = 0; i < beings.size(); ++i)
      if (beings[i].bearer == number) {
        Leave(beings[i].number);
        // The call above has shortened the list, so the search starts over; ++i turns size_t(-1)
        // into 0. If 1 carries 2 and 2 carries 3, then Leave(1) calls Leave(2), and that calls
        // Leave(3).
        i = size_t(-1);
      }
  }
  // Makes a rider, or makes it again for Arrange. Neither call in Spawn is told whether it is
  // visible, so that comes after.
  void Adorn(const Being& being, Rider& rider) {
    Spawn(being, rider);
    if (!rider.visible) EntityHelper::SetEntityVisible(rider.entity, false);
  }
  void Spawn(const Being& being, Rider& rider) {
    // The moment becomes a duration from now. Both 0 and -1 give 0 here, and UseEffectDuration
    // below tells them apart.
    const float duration = rider.until > 0 ? float(rider.until - time_) : 0;
    // The asset is a plain pointer; string_view compares the letters and not the addresses.
    if (rider.asset == std::string_view("Paint.mat")) {
      rider.entity = EntityHelper::CreateMesh({.Entity = being.entity,
                                               .MeshType = CCreateMesh::EMeshType::Circle,
                                               .MeshParams = {2, 360, 0, 0},
                                               .ResName = rider.asset,
                                               .Color = {1, 1, float(being.number) / 10},
                                               .Duration = duration,
                                               .Follow = rider.follows,
                                               .ApplyRotation = rider.turns,
                                               .FollowOnGround = rider.onGround});
      return;
    }
    const bool isObject = std::string_view(rider.asset).ends_with(".prefab");
    rider.entity = EntityHelper::PlayEffect({.TargetEntity = being.entity,
                                             .ResName = {isObject ? EAssetType::Effect : EAssetType::NormalComponent, rider.asset},
                                             .LocalScale = rider.size,
                                             .Duration = duration,
                                             .UseEffectDuration = rider.until < 0,
                                             .BoneName = rider.onHand ? "Hand" : "",
                                             .Follow = rider.follows,
                                             .ApplyRotation = rider.turns,
                                             .ApplyScale = rider.grows,
                                             .LinkEffect = rider.links,
                                             .LinkEndPosition = {0, 0, 5}});
    if (rider.color) EntityHelper::SetEntityColor(rider.entity, *rider.color);
  }
  // Ends every kind of walk and puts him at his goal. The callback goes too, or it would call
  // Arrive for one whose speed is 0, which counts as a fault.
  void Halt(Being& being) {
    being.speed = 0;
    being.patrols = false;
    entities.RemoveComponent<CMoveTo>(being.entity);
    entities.RemoveComponent<CPathMove>(being.entity);
    entities.RemoveComponent<CRotateTo>(being.entity);
    entities.RemoveComponent<CMoveCompleteCallback>(being.entity);
    EntityHelper::SetEntityPosition(being.entity, being.place);
    being.moved = host::Clock::FrameCount();
  }
  void Arrive(int number) {
    Being* being = Numbered(number);
    // The callback is expected once for a walk and not at all for a patrol, which goes round until
    // Halt. A speed of 0 means that nobody is under way.
    if (!being || !being->speed || being->patrols) return Complain(Format("{0} arrives unasked", number));
    being->speed = 0;
    // The fate is reset before it is carried out, so that WalksOn adds one more walk and not an
    // endless chain.
    const Fate fate = std::exchange(being->fate, Fate::Stays);
    if (fate == Fate::Leaves) return Leave(number);
    if (fate == Fate::WalksOn) return Walk(*being);
    if (glm::distance(Position(being->entity), being->place) > 0.01f)
      Complain(Format("{0} arrives at {1} instead of {2}", number, Round(Position(being->entity)), Round(being->place)));
  }
  void Walk(Being& being) {
    const float speed = float(10 + Below(20));
    // The goal is his place from the start of the walk, so Halt can put him there at any moment.
    const Vec3 goal = being.place = Near(being);
    Tell("{0} walks to {1} with {2} m/s{3}", being.number, Round(goal), speed,
         being.fate == Fate::Leaves    ? " and goes there"
         : being.fate == Fate::WalksOn ? " and on"
                                       : "");
    // If he already stands at the goal, no arrival is awaited.
    being.speed = goal == Position(being.entity) ? 0 : speed;
    being.patrols = false;
    // The callback keeps the number and not the reference, since beings may come and go while he
    // walks and the list may move. Arrive looks him up again.
    if (!EntityHelper::MoveEntity(being.entity, goal, speed, [this, number = being.number](Entity) { Arrive(number); }))
      Complain("doesn't go");
  }
  void Patrol(Being& being) {
    if (being.bearer) return;
    const Vec3 from = Position(being.entity);
    // Both points lie near the start, so the first leg is at most 14.1 m and the second 28.3 m.
    // Even at 10 m/s that is 4.2 s, less than the 5.5 s of Calm.
    const std::array points{from, Near(being), Near(being)};
    being.patrols = Maybe();
    being.speed = float(10 + Below(20));
    // A patrol has no goal, so Halt in Calm brings him back to where he began.
    being.place = being.patrols ? from : points.back();
    Tell(being.patrols ? "{0} patrols with {1} m/s by {2} and {3}" : "{0} walks with {1} m/s by {2} to {3}", being.number,
         being.speed, Round(points[1]), Round(points[2]));
    EntityHelper::MoveEntity(
        being.entity, points, being.speed, [this, number = being.number](Entity) { Arrive(number); }, Maybe(), being.patrols);
  }
  void Mount(Being& being) {
    const Entity bearer = Numbered(being.bearer)->entity;
    // The one at the bottom is the one who isn't carried. His place is sure even in Arrange, where
    // those between may not have been mounted yet.
    const Being* lowest = &being;
    while (lowest->bearer) lowest = Numbered(lowest->bearer);
    EntityHelper::SetEntityPosition(being.entity, Position(lowest->entity));
    EntityHelper::AddChildEntity(bearer, being.entity);
    entities.AddComponentData(being.entity, CAttachment{.Target = bearer,
                                                        .BoneName = being.onHand ? "Hand" : "",
                                                        .LocalPosition = {0, 1, 0},
                                                        .ApplyRotation = true,
                                                        .ApplyScale = true});
    // Being set elsewhere isn't walking; the frame is noted as in Jump.
    being.moved = host::Clock::FrameCount();
  }
  void PutDown(Being& being) {
    entities.RemoveComponent<CAttachment>(being.entity);
    // Needs the bearer's entity, so being.bearer is cleared after it.
    EntityHelper::RemoveChildEntity(Numbered(being.bearer)->entity, being.entity, false);
    being.bearer = 0;
    being.moved = host::Clock::FrameCount();
    // While he was carried, place, turn and size came from the bearer. His own were kept up to
    // date by TurnAside and Resize, and all three are set again here.
    EntityHelper::SetEntityPosition(being.entity, being.place);
    Turn(being);
    EntityHelper::SetEntityScale(being.entity, being.size);
  }
  // Residents have a blob of a shadow.
  static void Tune() {
    // The shadow has a blue of 0.95, which no number by 10 gives, so it can't be taken for
    // something that belongs to a being or resident.
    SlgGame::GameState::HomeState(SlgGame::EHomeState::InHome);
    auto tuning = std::make_shared<ECS::Zarn::BlobBattleData>();
    tuning->FakeShadowMaterialResName = "Paint.mat";
    tuning->FakeShadowSizeInHome = 1;
    tuning->FakeShadowColorInHome = {1, 1, 0.95f};
    ECS::Zarn::BattleData::Ref = tuning;
  }
  void Restart() {
    // Must come before Wanted is reset, as it asks fence.stands.
    TearDown();
    // Quality and edition alone survive. The lists are emptied before frames pass, as Pass reads
    // the agents of the residents and these go in the next line.
    static_cast<Wanted&>(*this) = {.quality = quality, .edition = 1};
    HomeAIMod::Inst().Dispose();
    BattleSystem::Inst()->Release();
    Pass(2);
    VlkGame::AtRestart::RenewAll();
    // After the old world has gone and before the new system is created, so that the new one finds
    // the new files.
    Publish();
    BattleSystem::Inst()->CreateImpl();
    // The battle data are set once more, as the restart may have renewed them.
    Tune();
    Pass(2);
    if (const int count = entities.Count() - before_) Complain(Format("{0} entities outlive the restart", count));
  }

  // Runs frames and checks each of them. It stops at the first complaint, so the story ends near
  // its cause; whatever calls it must cope with fewer frames than it asked for.
  void Pass(int frames, float seconds = 0.033f) {
    for (int i = 0; i < frames && wrong.empty(); ++i) {
      // Drives the loader until all its counts are 0, so with fast loads nothing is left waiting
      // when the frame begins.
      if (loads_) resources.Run([&] { return resources->LoaderBusyInfo() == std::array{0, 0, 0}; });
      std::vector<Vec3> before;
      // Taken before the frame and matched by index after it, so residents must not be added or
      // removed by anything that runs within the frame.
      for (const Resident& resident : residents) before.push_back(resident.agent->Position());
      // Cleared each time, so that the drawings of this frame alone are looked at.
      gpu_.draws.clear();
      Run(1, seconds);
      HomeAIMod::Inst().Update();
      for (size_t one = 0; one < residents.size(); ++one) WatchResident(residents[one], before[one], seconds);
      const float passed = Count(seconds);
      // Counts frames in a row without anything loading; one entity that still waits, or slow
      // loads, sets it back to 0.
      settled_ = loads_ && loading_.IsEmpty() ? settled_ + 1 : 0;
      Watch(passed);
      WatchFishes();
      WatchBeacons();
      WatchSongs();
      // Gets the time of two frames, since a step seen now may still belong to the frame before,
      // among them the one that Act ran without watching.
      for (Being& being : beings) WatchWalk(being, passed + last_);
      last_ = passed;
    }
  }
  // Keeps two clocks: time_ follows the world, seen_ what a watched particle has lived. If the
  // world passes 0.3 s in a frame of 0.1 s, seen_ grows by 0.1; if it passes 0.05, it grows by
  // 0.05.
  float Count(float seconds) {
    const float passed = SWorldTime::Inst()->DeltaTime();
    // Particles of entities stand still while nobody looks; those of scene objects don't heed the world's time.
    if (camera->Enabled()) seen_ += std::min(seconds, passed);
    time_ += passed;
    return passed;
  }

  // Everything has come, and stands in the same pose.
  void Calm() {
    // Loads, camera and pace aren't part of Wanted, so they are set back here instead of being
    // told to the fresh zoo.
    loads_ = true;
    camera->Enabled(true);
    SWorldTime::Inst()->TimeScale = 1;
    Look({kWest + 50, kGround, kWest + 50}, 95);
    // 5.5 seconds, more than the longest walk, errand, mark or flight begun above. Whoever makes
    // one of them longer must raise this too.
    Pass(55, 0.1f);
    for (Being& being : beings) {
      if (being.speed && !being.patrols) Complain(Format("{0} doesn't arrive", being.number));
      // Those who are carried stay with their bearers; the others are put exactly at their places,
      // patrols included.
      if (!being.bearer) Halt(being);
    }
    for (Resident& resident : residents) {
      if (!resident.visible) resident.agent->Position(resident.place);  // he rests inside
      // An exact comparison: he must stand on the last point of his errand and not just near it.
      if (resident.agent->Position() != resident.place)
        Complain(Format("{0} doesn't get to {1}", resident.number, Round(resident.place)));
      resident.agent->Rotation(kNoRotation);
      resident.agent->PlayAnim("idle", true, ELoopType::Loop);
    }
    Pass(10);
    // Started again next to the beings' clip below, so that all begin in the same frame and have
    // the same pose 60 frames later, in this zoo and in the fresh one.
    for (Resident& resident : residents) resident.agent->PlayAnim("idle", true, ELoopType::Loop);
    for (Being& being : beings) {
      // Before idle is played below, or there would be nothing left to see of the clip that he
      // should have gone on with.
      WatchClip(being);
      for (const Rider& rider : being.riders)
        if (rider.until) Complain(Format("{0}'s {1} stays", being.number, rider.asset));
      Turn(being);
      EntityHelper::PlayEntityAnimation(being.entity, "idle", true, ELoopType::Loop, "");
    }
    Pass(60);
  }

  const int seed_;
  // Sits on an object of its own in the scene, so the host calls it in each frame.
  Afterthought* late_ = GameObject::Create("late")->AddComponent<Afterthought>();
  bool isLate_ = false;
  // Entities whose asset hasn't come yet; Pass takes them for the sign that the zoo isn't settled.
  Query loading_ = entities.CreateEntityQuery(QueryDesc().All<LoadingAsset>());
  bool loads_ = true;
  Velkin::Resources::ResourcesTest resources{AllFiles(0)};
  Ref<ScenePrefabInfo> fence_;
  // Taken before the constructor's body and thus before any being; Clear and Restart measure
  // against it.
  int before_ = entities.Count();
};

// Returns an empty string if all is well, otherwise the story and what was wrong with it.
std::string Play(int seed, const std::vector<bool>& steps) {
  std::multiset<std::string> shown, fresh;
  Wanted wanted;
  std::string told, wrong;
  {
    // The zoos live in separate blocks, as they share static managers: the first must be gone
    // before the second is made.
    Zoo zoo(seed);
    zoo.Play(steps);
    // Frames stop at the first complaint, so this zoo never came to rest and a comparison would
    // say nothing.
    if (!zoo.wrong.empty()) return zoo.told + zoo.wrong;
    shown = zoo.Picture();
    wanted = zoo.Told();
    // After Picture and Told, since Clear empties the world and Wanted with it.
    wrong = zoo.Clear();
    wrong += zoo.wrong;
    told = zoo.told;
  }
  {
    Zoo zoo(seed);
    zoo.Arrange(wanted);
    // If even the fresh zoo complains, both stories are needed, along with what the first left
    // behind.
    if (!zoo.wrong.empty()) return told + "  fresh:\n" + zoo.told + wrong;
    fresh = zoo.Picture();
  }
  std::vector<std::string> more, less;
  // Both are multisets and therefore sorted, as set_difference demands. Something shown three
  // times but wanted twice is listed once.
  std::ranges::set_difference(shown, fresh, std::back_inserter(more));
  std::ranges::set_difference(fresh, shown, std::back_inserter(less));
  for (const std::string& thing : more) wrong += "  shows " + thing + "\n";
  for (const std::string& thing : less) wrong += "  lacks " + thing + "\n";
  // The story is told only along with a fault.
  return wrong.empty() ? wrong : told + wrong;
}

}  // namespace

int main(int count, char** words) {
  return PlaySeeds(count, words, [](int seed) {
    // Play depends on nothing but the seed and the steps, and builds its zoos anew each time, so
    // it can be called again and again with fewer steps in search of a short story.
    return PlayShortest(kLength, [&](const std::vector<bool>& steps) { return Play(seed, steps); });
  });
}
