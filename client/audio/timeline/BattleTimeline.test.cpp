/*
 * Plays one authored skill on two units and checks what its timeline binds, where it puts them and
 * how all of it is undone. The fixture loads the prefabs and hands the director of Cleave.prefab
 * to a BattleTimeline; a test then names caster and target with SetBattleInfo, plays, runs frames
 * and stops. The units stand at (10, 0, 10) and (1, 0, 1) and the skill wants its target 3 further
 * in z, so a target at (10, 0, 13) is in the skill and one at (1, 0, 1) is home. Several tests let
 * skills overlap on one unit, whose home must outlast them.
 */
#include "audio/timeline/BattleTimeline.h"

#include "audio/timeline/tracks/BattleTracks.h"
#include "engine/core/D.h"
#include "host/animation/Animator.h"
#include "scene/SceneTest.h"
#include "scene/entities/VlkEntityGameObject.h"

using namespace host;
using namespace SlgGame;
using namespace Velkin::Entities;
using enum EReplaceType;

namespace {

// A role is read from the start of a group's name in any case, so casterAnim is Caster and
// Equip_RHandSword is Equip_RHand, while Effect has none. The Bind clips are authored out of time
// order: the sword goes to Hand at 0.1 and reverts at 0.5. Likewise the marker of Seen comes
// before that of Body in time, but after it in the file.
constexpr char kSkill[] = R"({"TimelineAsset": {"tracks": [
  {"GroupTrack": {"name": "casterAnim", "tracks": [
    {"AnimationTrack": {"name": "Body", "markers": [{"time": 0.5}]}}, {"ActivationTrack": {"name": "Seen", "markers": [{"time": 0.25}]}}]}},
  {"GroupTrack": {"name": "Equip_RHandSword", "tracks": [{"TransformBindingTrack": {"name": "Blade"}},
    {"AnimationTrack": {"name": "Grow", "clips": [{"start": 0, "duration": 0.2, "asset": {"AnimationPlayableAsset": {"clip": "Grow.asset"}}}]}}]}},
  {"GroupTrack": {"name": "Target_hit", "tracks": [{"ActivationTrack": {"name": "Seen"}}]}},
  {"GroupTrack": {"name": "Bind", "tracks": [{"EquipEventTrack": {"name": "Draw", "clips": [
    {"start": 0.5, "duration": 0.5, "asset": {"EquipEventClip": {"template": {"EquipSolt": "RHand", "OperType": "RevertToDefault", "isInit": true}}}},
    {"start": 0.1, "duration": 0.2, "asset": {"EquipEventClip": {"template": {"EquipSolt": "RHand", "Param": "Hand", "isInit": true}}}}]}}]}},
  {"GroupTrack": {"name": "Effect", "tracks": [{"AnimationTrack": {"name": "Animation Track"}},
    {"GroupTrack": {"name": "Fire", "tracks": [{"ActivationTrack": {"name": "Glow"}}]}}]}}]}})";

class Skills : public Velkin::Scenes::SceneTest {
 protected:
  Skills() {
    VlkGame::D::InitLogCallback(false, true, true, true);
    // Back and Hand are the places a sword can hang from. Grow holds a scale of 2 from its first
    // key, so a scale of 1 tells that the clip no longer applies. With playOnAwake off, nothing
    // moves before a test calls Play.
    Have({{"Unit.prefab", R"({"components": {"Animator": {}}, "children": [{"name": "Back"}, {"name": "Hand"}]})"},
          {"Sword.prefab", R"({"components": {"Animator": {}}})"},
          {"Grow.asset",
           R"({"AnimationClip": {"tracks": [{"path": "", "kind": "Scale", "keys": [{"time": 0, "value": [2, 2, 2]}]}]}})"},
          {"Cleave.asset", kSkill},
          {"Cleave.prefab",
           R"({"components": {"PlayableDirector": {"asset": "Cleave.asset", "playOnAwake": false}, "GameTimelineConfig": {
             "TargetPosition": [0, 0, 3], "CasterRotation": [0, 90, 0], "EReplaceTypes": ["Caster", "Bind", "Equip_RHand", "Target"]}}})"}});
    auto* unit = Of<EquipAttachComponent>(Archetypes::StandardEntity());
    caster = Loaded("Unit.prefab", unit, {10, 0, 10});
    target = Loaded("Unit.prefab", unit, {1, 0, 1});
    EXPECT_TRUE(skill.Init(VlkEntityGameObject::Of(Loaded("Cleave.prefab", Archetypes::StandardEntity()).get())));
  }
  // Tracks of a role are counted from 0. Null means that nothing is bound, which several tests
  // check for.
  Object* Bound(EReplaceType role, int index = 0) { return skill.Director()->GetGenericBinding(skill.GetTrack(role, index)); }

  Velkin::Scenes::EntityPtr caster, target;
  BattleTimeline skill;
};

TEST_F(Skills, UnitsArePlacedAndBoundAndPutBackAfterTheCallback) {
  auto* equipment = caster->GetComponent<EquipAttachComponent>();
  equipment->ChangeEquip(EquipAttachComponent::EquipSolt::RHand, "Sword.prefab", "Back");
  Settle();
  Transform* sword = equipment->GetEquip(EquipAttachComponent::EquipSolt::RHand)->GetGameObject()->transform();
  skill.SetBattleInfo(caster.get(), target.get());
  EXPECT_EQ(Bound(Caster), VlkEntityGameObject::Of(caster.get())->GetComponent<Animator>());
  EXPECT_EQ(Bound(Target), VlkEntityGameObject::Of(target.get()));
  EXPECT_EQ(Bound(Equip_RHand), sword);
  EXPECT_TRUE(Near(skill.Director()->transform()->Position(), {10, 0, 10}));

  std::string ends;
  // Notes the target's z at the moment of the call: 13 is 10 + 3, so the callback must come before
  // the target goes back to z = 1.
  auto done = [&](const std::string& param) { ends += Format("{0}@{1} ", param, target->Position().z); };
  skill.Play("first", done);
  Frames();
  // Replaces the first play, whose callback is then dropped: only "second" may turn up in ends.
  skill.Play("second", done);
  Frames(2);
  // The authored caster turn of 90 degrees about y takes forward from (0, 0, 1) to (1, 0, 0).
  EXPECT_TRUE(Near(caster->Rotation() * Vec3(0, 0, 1), {1, 0, 0}));
  EXPECT_EQ(std::pair(sword->Parent()->Name(), sword->LocalScale().x), std::pair(std::string("Hand"), 2.0f));
  Frames(8);
  skill.Stop();
  EXPECT_EQ(std::pair(sword->Parent()->Name(), sword->LocalScale().x), std::pair(std::string("Back"), 1.0f));
  EXPECT_EQ(ends, "second@13 ");
  EXPECT_TRUE(Near(target->Position(), {1, 0, 1}) && Near(caster->Rotation() * Vec3(0, 0, 1), {0, 0, 1}));
  skill.Play("skipped", nullptr);
  Frames(3);
  EXPECT_EQ(sword->Parent()->Name(), "Hand");
  // The sword is still in Hand, so the reverting clip hasn't acted yet and Stop itself has to put
  // it back.
  skill.Stop();
  EXPECT_EQ(sword->Parent()->Name(), "Back");
  // Grow is track 1 counted from 0, and its clip is number 1 counted from 1. Stretched over the
  // whole skill it still applies at the very end, so the scale must be undone when the skill runs
  // out without a Stop.
  skill.GetClip(Equip_RHand, 1, 1)->duration = skill.Duration();
  skill.Play("to its end", nullptr);
  Frames(3);
  EXPECT_EQ(sword->LocalScale().x, 2);
  Frames(8);
  EXPECT_EQ(sword->LocalScale().x, 1);
  skill.SetBattleInfo(target.get(), caster.get());
  EXPECT_FALSE(Bound(Equip_RHand)) << "the other one has no sword";
}

// Starting again must not take the place a skill gave the target for its home, neither over a
// running play nor from inside the callback that ends one.
TEST_F(Skills, UnitsComeBackAlsoWhereOneSkillFollowsTheOther) {
  auto begin = [&](Action<const std::string&> done) {
    skill.SetBattleInfo(caster.get(), target.get());
    skill.Play("", std::move(done));
  };
  begin(nullptr);
  Frames();
  // The first Stop below calls this, which starts a third play at once; hence the target is at
  // (10, 0, 13) after that Stop and home only after the second.
  begin([&](const std::string&) { begin(nullptr); });
  Frames();
  skill.Stop();
  EXPECT_TRUE(Near(target->Position(), {10, 0, 13}));
  skill.Stop();
  EXPECT_TRUE(Near(target->Position(), {1, 0, 1}));
  for (const char* dropped : {"before it plays", "in mid-play", "disposed"}) {
    auto one = std::make_unique<BattleTimeline>();
    one->Init(skill.Director()->gameObject());
    one->SetBattleInfo(caster.get(), target.get());
    // The first letter picks the case: "before" never plays, "in" is destroyed while playing,
    // "disposed" is disposed of first and then destroyed.
    if (*dropped != 'b') {
      one->Play("", nullptr);
      Frames();
    }
    if (*dropped == 'd') one->Dispose();
    one.reset();
    EXPECT_TRUE(Near(target->Position(), {1, 0, 1})) << dropped;
  }
}

// While one of two skills still holds the target, it stands where that one wants it: (20, 0, 23)
// beside the other caster or (10, 0, 13) beside the first. Both orders of ending are tried, and
// the last to end sends it home.
TEST_F(Skills, AUnitOfTwoSkillsGoesHomeWithTheLastOfThem) {
  auto other = Loaded("Unit.prefab", Archetypes::StandardEntity(), {20, 0, 20});
  for (bool firstEndsFirst : {true, false}) {
    BattleTimeline second;
    second.Init(VlkEntityGameObject::Of(Loaded("Cleave.prefab", Archetypes::StandardEntity()).get()));
    skill.SetBattleInfo(caster.get(), target.get());
    skill.Play("", nullptr);
    Frames();
    second.SetBattleInfo(other.get(), target.get());
    second.Play("", nullptr);
    Frames();
    (firstEndsFirst ? skill : second).Stop();
    EXPECT_TRUE(Near(target->Position(), firstEndsFirst ? Vec3(20, 0, 23) : Vec3(10, 0, 13)));
    (firstEndsFirst ? second : skill).Stop();
    EXPECT_TRUE(Near(target->Position(), {1, 0, 1})) << firstEndsFirst;
  }
  // Here the target is struck by one skill and is both caster and target of the other, so his turn
  // is held in two roles. He faced east before, and must do so after both.
  const Quat east = FromEuler({0, 90, 0});
  target->Rotation(east);
  BattleTimeline cure;
  cure.Init(VlkEntityGameObject::Of(Loaded("Cleave.prefab", Archetypes::StandardEntity()).get()));
  skill.SetBattleInfo(caster.get(), target.get());
  cure.SetBattleInfo(target.get(), target.get());
  for (BattleTimeline* one : {&skill, &cure}) {
    one->Play("", nullptr);
    one->Stop();
  }
  EXPECT_TRUE(Near(target->Rotation() * Vec3(0, 0, 1), {1, 0, 0})) << "he cures himself while he is struck";
}

// All three skills are given their units before any plays, and the target is struck, strikes and
// is struck again. Each play and stop must leave his home as it was before the first.
TEST_F(Skills, WhoStrikesBackWhileHeIsStruckTwiceGoesHome) {
  auto other = Loaded("Unit.prefab", Archetypes::StandardEntity(), {20, 0, 20});
  BattleTimeline first, answer, last;
  for (BattleTimeline* one : {&first, &answer, &last})
    one->Init(VlkEntityGameObject::Of(Loaded("Cleave.prefab", Archetypes::StandardEntity()).get()));
  first.SetBattleInfo(caster.get(), target.get());
  answer.SetBattleInfo(target.get(), other.get());
  last.SetBattleInfo(caster.get(), target.get());
  for (BattleTimeline* one : {&first, &answer, &last}) {
    one->Play("", nullptr);
    one->Stop();
  }
  EXPECT_TRUE(Near(target->Position(), {1, 0, 1}));

  first.SetBattleInfo(caster.get(), target.get());
  last.SetBattleInfo(other.get(), target.get());
  // While the last skill is ending, its callback makes the first let go of the same target. His
  // home must survive a change of holders at that moment.
  last.Play("", [&](const std::string&) { first.SetBattleInfo(caster.get(), other.get()); });
  last.Stop();
  EXPECT_TRUE(Near(target->Position(), {1, 0, 1})) << "the first one turns to another while the last one ends";
}

// Both directors play the same asset, so what a clip acts on has to come from its own skill's
// caster. Only the first skill plays: its sword goes to Hand and the foe's stays on Back.
TEST_F(Skills, OfTwoUnitsWithOneSkillEachDrawsHisOwnSword) {
  auto armed = [&](Velkin::Scenes::IEntity& unit) {
    auto* equipment = unit.GetComponent<EquipAttachComponent>();
    equipment->ChangeEquip(EquipAttachComponent::EquipSolt::RHand, "Sword.prefab", "Back");
    Settle();
    return equipment->GetEquip(EquipAttachComponent::EquipSolt::RHand)->GetGameObject()->transform();
  };
  Transform *sword = armed(*caster), *foes = armed(*target);
  BattleTimeline second;
  second.Init(VlkEntityGameObject::Of(Loaded("Cleave.prefab", Archetypes::StandardEntity()).get()));
  skill.SetBattleInfo(caster.get(), target.get());
  second.SetBattleInfo(target.get(), caster.get());
  skill.Play("", nullptr);
  Frames(2);
  EXPECT_EQ(sword->Parent()->Name() + foes->Parent()->Name(), "HandBack");
}

// The scene gives the object of a removed unit to the next one, which the ASSERT_EQ makes sure of.
// Stop must therefore not put that object back where its former owner stood.
TEST_F(Skills, WhoTakesOverTheObjectOfAUnitThatLeftStaysWhereHeIs) {
  skill.SetBattleInfo(caster.get(), target.get());
  skill.Play("", nullptr);
  Frames();
  auto* object = VlkEntityGameObject::Of(target.get());
  Remove(target);
  EXPECT_FALSE(Bound(Target));
  auto heir = Loaded("Unit.prefab", Archetypes::StandardEntity(), {5, 0, 5});
  ASSERT_EQ(VlkEntityGameObject::Of(heir.get()), object);
  skill.Stop();
  EXPECT_TRUE(Near(heir->Position(), {5, 0, 5}));
}

TEST_F(Skills, MissingEquipmentEndsTheBindingAndAUnitWithoutAnObjectIsRefused) {
  // This target was added without its object being loaded. SetBattleInfo logs that and binds
  // nothing, not even the caster, and Play and Stop must cope with it.
  skill.SetBattleInfo(caster.get(), Add("Unit.prefab", Archetypes::StandardEntity()).get());
  EXPECT_THAT(log.Take(), testing::HasSubstr("the target has no scene object"));
  skill.Play("", nullptr);
  skill.Stop();
  EXPECT_FALSE(Bound(Caster));
  skill.SetBattleInfo(caster.get(), target.get());
  // Roles are bound in the config's order: Caster, Bind, Equip_RHand, Target. Without a sword the
  // binding ends at the third, so Target stays empty and the director isn't moved to the caster.
  EXPECT_TRUE(Bound(Caster) && !Bound(Target));
  EXPECT_TRUE(Near(skill.Director()->transform()->Position(), Vec3(0)));

  // Even with no asset the callback has to come, or whoever waits for the skill would wait
  // forever.
  skill.Director()->Asset(nullptr);
  std::string ends;
  skill.Play("nothing to play", [&](const std::string& param) { ends += param; });
  Frames();
  EXPECT_EQ(ends, "nothing to play");
  EXPECT_TRUE(Near(target->Position(), {1, 0, 1}));
}

TEST_F(Skills, OneThatPlaysAgainAndAgainMayBeHiddenAndDropped) {
  auto* director = skill.Director();
  auto one = std::make_unique<BattleTimeline>();
  int ends = 0;
  // It names itself to play again, so it has to be a std::function captured by reference and must
  // outlive the plays.
  std::function<void(const std::string&)> again = [&](const std::string&) {
    ++ends;
    one->Play("", again);
  };
  one->Init(director->gameObject());
  one->SetBattleInfo(caster.get(), target.get());
  one->Play("", again);
  Frames();
  director->gameObject()->SetActive(false);
  // Hiding ends one play, and the callback asks for the next at once. A count of 1 shows that the
  // new play isn't ended in turn, which would go round without end.
  EXPECT_EQ(ends, 1);
  director->gameObject()->SetActive(true);
  Frames(2);
  EXPECT_EQ(director->GetState(), host::PlayableDirector::State::Playing);
  one.reset();
  EXPECT_EQ(director->GetState(), host::PlayableDirector::State::Stopped);
}

TEST_F(Skills, TracksAreFoundByRoleAndByTheAuthorsNames) {
  // Markers and clips are numbered from 1 by time, not by place in the file: marker 1 is the one
  // at 0.25 and Bind's clip 2 the one at 0.5. Number 0 finds nothing.
  EXPECT_EQ(skill.GetTimeByMarker(Caster, 1), 0.25);
  EXPECT_EQ(skill.GetTimeByClip(Bind, 0, 2), 0.5);
  EXPECT_FALSE(skill.GetMarker(Caster, 0) || skill.GetTrack(Caster, 2) || skill.GetTracks(None) ||
               skill.GetClip(EReplaceType::Camera, 0, 1));
  auto keys = [](const auto& map) {
    std::string all;
    for (auto& [name, value] : map) all += name + " ";
    return all;
  };
  // Keys join the names of the groups and the track with underscores. The track still called
  // "Animation Track" is left out, and the nested group Effect_Fire counts as a track here but not
  // among the bindable ones below.
  EXPECT_EQ(
      keys(skill.InEditorGetAllTrack()),
      "Bind_Draw Effect_Fire Effect_Fire_Glow Equip_RHandSword_Blade Equip_RHandSword_Grow Target_hit_Seen casterAnim_Body casterAnim_Seen ");
  EXPECT_EQ(
      keys(skill.InEditorGetAllPlayableBindingObj()),
      "Bind_Draw Effect_Fire_Glow Equip_RHandSword_Blade Equip_RHandSword_Grow Target_hit_Seen casterAnim_Body casterAnim_Seen ");
  EXPECT_EQ(skill.InEditorGetAllTargetName(), std::vector<std::string>{"Target_hit"});
}

}  // namespace
