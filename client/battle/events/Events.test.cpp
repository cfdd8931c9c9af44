/*
 * Tests skill events by firing small JSON skills in a world with two armies and reading the
 * components back after some frames. The basic fixture sets one unit of ours against one of
 * theirs; those for beams and bullets add neighbours or a way of shooting with fixed speeds, from
 * which the expected times follow. Many tests walk through a table of cases in one world, so they
 * remove the results of a case before the next, or the lookups would find old ones.
 */
#include "army/components/ArmyMoves.h"
#include "battle/BattleTest.h"
#include "battle/combat/CDead.h"
#include "battle/combat/Reactions.h"
#include "battle/events/BulletHelper.h"
#include "ecs/ambient/Sounds.h"
#include "ecs/motion/PathPoint.h"

namespace ECS::Zarn {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;
using testing::UnorderedElementsAre;

class Events : public BattleTest {
 protected:
  // Wraps the fields of one event into a skill. Params that are passed replace the default as a
  // whole, so a call that still wants to interrupt the current skill has to say so itself.
  void FireOne(const std::string& list, const std::string& fields, const PlaySkillParams& params = {.interruptCurSkill = true}) {
    Fire(unit, '"' + list + "\": [{" + fields + "}]", params);
  }
  template <class T>
  void DestroyAll() {
    entities.DestroyEntity(With<T>());
  }
  std::vector<Entity> Struck() { return With<CHittedMotion>(); }

  // Members are initialised in the order they are declared, so target must stand before unit,
  // which aims at it. The eight units between them go into many of the expected numbers below.
  Entity target = Unit(theirs, 0, 8), unit = Aiming(Unit(ours, 0, 0), target);
};

TEST_F(Events, AnimateTintAndSwellTheirCaster) {
  entities.SetComponentData(unit, CColor{{1, 0, 0, 1}});
  entities.Write<CBattleUnit>(unit).Scale = 2;
  Fire(unit, R"("Animations": [{"AnimationName": "attack", "AnimationSpeed": 0.5, "Loop": true}],
    "MatEffects": [{"EndTime": 1.01, "EffectId": 2, "UseUnitColor": true, "Color": "#00ff00"}],
    "Scales": [{"EndTime": 0.51, "ScaleCurve": {"Frames": [3]}}])");
  const CPlayAnimation& clip = entities.Read<CPlayAnimation>(unit);
  EXPECT_TRUE(clip.ClipName == "attack" && clip.Speed == 0.5f && clip.LoopType == ELoopType::Loop && clip.ForceReplay &&
              clip.NexClipName == "idle");
  // The unit's own red wins over the event's green because UseUnitColor is set.
  EXPECT_EQ(entities.Read<CMaterialEffect>(unit).Color, (host::Color{1, 0, 0, 1}));
  EXPECT_NEAR(entities.Read<CMaterialEffect>(unit).Duration, 1, 0.01);
  Run();
  // The curve's 3 times the unit's own scale of 2. After the half second of the event the scale is
  // back at 2.
  EXPECT_EQ(entities.Read<Scale>(unit).Value, 6);
  Run(3);
  EXPECT_EQ(entities.Read<Scale>(unit).Value, 2);
}

TEST_F(Events, SoundsWaitForTheCameraAndStopWithTheSkill) {
  FireOne("Sounds", R"("ResId": 7)", {.disablePlaySound = true});
  EXPECT_THAT(With<CPlaySound>(), IsEmpty());
  BattleSettings::ViewLod(3);
  FireOne("Sounds", R"("ResId": 7)", {.customId = 4, .interruptCurSkill = true});
  EXPECT_THAT(With<CPlaySound>(), IsEmpty());
  // Nothing is fired again here: the sound held back at lod 3 starts once the lod is 2.
  BattleSettings::ViewLod(2);
  Settle();
  EXPECT_EQ(entities.Read<CPlaySound>(Only<CPlaySound>()).ResId, 7);
  // 4 is the customId under which the skill was fired, and its sound ends with it.
  SkillHelper::StopSkill(unit, 4);
  EXPECT_THAT(With<CPlaySound>(), IsEmpty());
}

TEST_F(Events, EffectsAreThinnedOutAndKeepToTheirLayer) {
  // Chance and visibility count only with the cut switched on: the fourth row shows its effect
  // with both at 0. The unit is on layer 2, so an effect of layer 2 shows and one of layer 3 does
  // not, while layer 0 shows all the same.
  const struct {
    bool cut;
    int visible, prob, layer;
    bool shows;
  } cases[] = {
      {true, 1, 100, 0, true}, {true, 1, 0, 0, false}, {true, 0, 100, 0, false}, {false, 0, 0, 2, true}, {false, 1, 100, 3, false}};
  entities.Write<CBattleUnit>(unit).BuffLayerIndex = 2;
  for (const auto& one : cases) {
    entities.Write<CCullingState>(unit).Visible = one.visible;
    BattleSettings::PlayEffectProb = one.prob;
    FireOne("Effects", R"("ResName": {"ResName": "fx"}, "BuffLayerIndex": )" + std::to_string(one.layer),
            {.interruptCurSkill = true, .enableEffectCut = one.cut});
    // The message is the index of the failing row.
    EXPECT_EQ(With<CEffect>().size(), one.shows) << &one - cases;
    DestroyAll<CEffect>();
  }
}

TEST_F(Events, EffectsStandAtTheirAnchorAndHitThere) {
  // Both stand beside the enemy army's place at (0, 10), one at a distance of exactly 2 and one
  // just beyond. That the far one is spared shows that EffectScale does not widen the radius, and
  // the near one, lifted by 50 below, that height does not count.
  Entity near = Unit(theirs, 2, 10), far = Unit(theirs, 2.1f, 10);
  entities.Write<Rotation>(unit).Value = host::FromEuler({0, 90, 0});
  entities.Write<Rotation>(target).Value = host::FromEuler({0, 180, 0});
  entities.Write<CBattleUnit>(unit).EffectScale = 2;
  entities.Write<Translation>(near).Value.y += 50;
  // In the first row the offset of 1 is doubled by EffectScale and laid along the target's facing,
  // which is turned to -z, so the effect stands at 8 - 2 = 6. In the second the army's rotation
  // replaces the target's, and the local quarter turn makes +z into +x.
  const struct {
    const char* fields;
    Vec3 at, facing;
    std::vector<Entity> struck;
  } cases[] = {
      {R"("Pos": {"PosType": "TargetUnit", "Offset": [0, 0, 1]})", {0, kGround, 6}, {0, 0, -1}, {target}},
      {R"("Pos": {"PosType": "TargetUnit"}, "UseArmyRotation": true, "LocalRotation": [0, 90, 0])",
       {0, kGround, 8},
       {1, 0, 0},
       {target}},
      {R"("Pos": {"PosType": "TargetArmy"}, "SelectTarget": {"Radius": 2})", {0, kGround, 10}, {0, 0, 1}, {target, near}},
      {R"("Pos": {"PosType": "TargetMainHero"}, "SelectTarget": {"Radius": 2})", {0, kGround, 10}, {-1, 0, 0}, {}},
  };
  for (const auto& one : cases) {
    FireOne("Effects", R"("ResName": {"ResName": "fx"}, "Scale": 1.5, )" + kHit + "," + one.fields);
    Entity effect = Only<CEffect>();
    EXPECT_THAT(Position(effect), Near(one.at)) << one.fields;
    EXPECT_THAT(Facing(effect), Near(one.facing)) << one.fields;
    // The event's 1.5 times the unit's EffectScale of 2.
    EXPECT_EQ(entities.Read<Scale>(effect).Value, 3);
    EXPECT_THAT(Struck(), testing::UnorderedElementsAreArray(one.struck)) << one.fields;
    DestroyAll<CEffect>();
    // The marks of this case's hits have to go, or Struck would count them in the next row.
    for (Entity struck : {target, near, far})
      entities.ChangeComponents(struck, {}, host::entities::Types<CHittedMotion, CHittedBack>());
  }
}

TEST_F(Events, WarningsAreSizedByShapeAndTakeTheCampsColour) {
  using Mesh = CCreateMesh::EMeshType;
  entities.Write<CBattleUnit>(unit).EffectScale = 1.5f;
  entities.Write<Rotation>(unit).Value = host::FromEuler({0, 90, 0});
  // EffectScale 1.5 and warningRatio 2 make 3 together. A rectangle takes that on its first two
  // sizes, 4 to 12 and 10 to 30, and a circle on the first alone. A ring takes only the 1.5, on
  // its first and third: 4 to 6 and 1 to 1.5. Rectangles lie 5 ahead of their anchor along the
  // caster's facing, here +x, and the offset's height of 3 is dropped in favour of the ground.
  const struct {
    const char* fields;
    float campAlpha;
    Mesh mesh;
    Vec4 sizes;
    Vec3 at;
  } cases[] = {
      {R"("RangeType": "Rect", "Pos": {"Offset": [0, 3, 0]})", 0.09f, Mesh::V3Grid, {12, 30, 1, 9}, {5, kGround, 0}},
      {R"("RangeType": "Rect", "Pos": {"PosType": "TargetMainHero"})", 0, Mesh::V3Grid, {12, 30, 1, 9}, {5, kGround, 10}},
      {R"("RangeType": "Circle")", 0.1f, Mesh::Circle, {12, 10, 1, 9}, {0, kGround, 0}},
      {R"("RangeType": "Ring")", 1, Mesh::Ring, {6, 10, 1.5f, 9}, {0, kGround, 0}},
  };
  for (const auto& one : cases) {
    entities.Write<CArmy>(ours).CampColor = {0, 0, 1, one.campAlpha};
    FireOne("EarlyWarnings", std::string(R"("RangeParams": [4, 10, 1, 9], "Color": "#ff0000", )") + one.fields,
            {.interruptCurSkill = true, .warningRatio = 2});
    Entity mark = Only<CCreateMesh>();
    EXPECT_EQ(entities.Read<CCreateMesh>(mark).MeshType, one.mesh);
    EXPECT_THAT(entities.Read<CCreateMesh>(mark).Params, Near(one.sizes)) << one.fields;
    EXPECT_THAT(Position(mark), Near(one.at)) << one.fields;
    // The camp's blue is used from an alpha of 0.1 on. Below that the event's red stays, which has
    // no blue.
    EXPECT_EQ(entities.Read<CColor>(mark).Value.b, one.campAlpha >= 0.1f);
    DestroyAll<CCreateMesh>();
  }
}

class Beams : public Events {
 protected:
  // By when they start. The first takes half a second, and the others a second a unit.
  std::vector<CConnectTo> Shine(const std::string& fields) {
    DestroyAll<CConnectTo>();
    FireOne("ConnectEffects", R"("EndTime": 0.11, "MoveSpeed": 16, "ExtendMoveSpeed": 1, )" + kHit + "," + fields);
    std::vector<CConnectTo> beams;
    for (Entity beam : With<CConnectTo>()) beams.push_back(entities.Read<CConnectTo>(beam));
    // With this order, index 0 is the beam from the caster and the extensions follow as they
    // start.
    std::ranges::stable_sort(beams, {}, &CConnectTo::DelayTime);
    return beams;
  }

  // The third is created before the others, so choosing by order of creation instead of by
  // distance would fail the tests.
  Entity third = Unit(theirs, 3, 8), first = Unit(theirs, 1, 8), second = Unit(theirs, 2, 8);
};

TEST_F(Beams, FanOutToTheNearest) {
  // A beam to an army does not extend, despite the ExtendCount, and strikes nobody.
  ASSERT_THAT(Shine(R"("DstPos": {"PosType": "TargetArmy"}, "ExtendCount": 2)"), SizeIs(1));
  EXPECT_THAT(Struck(), IsEmpty());
  // The army stands 10 away, and 10 / 16 is 0.625.
  EXPECT_EQ(entities.Read<CDelayDestroy>(Only<CConnectTo>()).DelayTime, 0.625f);

  auto beams = Shine(R"("DstPos": {"PosType": "TargetUnit"}, "ExtendShape": "Round", "ExtendCount": 2)");
  ASSERT_THAT(beams, SizeIs(3));
  // The main beam needs 8 / 16 = 0.5 seconds to the target, and the extensions start there when it
  // lands.
  EXPECT_TRUE(beams[2].DelayTime == 0.5f && beams[2].SrcPoint.Entity == target);
  EXPECT_THAT(Struck(), UnorderedElementsAre(target, first, second));
}

TEST_F(Beams, GoEvenIfNothingSaysHowLongTheyTake) {
  // Neither an end time nor a speed is given. The beam and its one extension must still appear,
  // and also vanish again.
  FireOne("ConnectEffects", R"("DstPos": {"PosType": "TargetUnit"}, "ExtendCount": 1)");
  EXPECT_THAT(With<CConnectTo>(), SizeIs(2));
  Run(3);
  EXPECT_THAT(With<CConnectTo>(), IsEmpty());
}

TEST_F(Beams, ChainThroughEachOnce) {
  auto beams = Shine(R"("DstPos": {"PosType": "TargetUnit"}, "ExtendCount": 9)");
  // One beam to the target and three onward, as the enemy has no more units: an ExtendCount of 9
  // does not lead back to one already struck.
  ASSERT_THAT(beams, SizeIs(4));
  for (int i = 1; i < 4; ++i) {
    EXPECT_EQ(beams[i].SrcPoint.Entity, beams[i - 1].DstPoint.Entity);
    // Each starts as the one before it lands. With steps of one unit at a speed of 1, the delays
    // are 0, 0.5, 1.5 and 2.5.
    EXPECT_EQ(beams[i].DelayTime, beams[i - 1].DelayTime + beams[i - 1].MoveDuration);
  }
  EXPECT_THAT(Struck(), UnorderedElementsAre(target, first, second, third));
}

class Bullets : public Events {
 protected:
  // They take a second to the target.
  void Shoot(const std::string& fields, const std::string& goal = R"("PosType": "TargetUnit")") {
    // Old explosions have to go as well as old bullets, since Explosions gathers what is there.
    DestroyAll<CBullet>();
    DestroyAll<CEffect>();
    Play(unit,
         R"("Bullets": [{"SrcPos": {}, "FlySpeed": 8, "ExplodeEffectName": {"ResName": "boom"}, "DstPos": {)" + goal + "}," + kHit +
             "," + fields + "}]",
         {.interruptCurSkill = true, .bounces = bounces});
    // The goals are listed between Play and the frames in which the event fires, so that it finds
    // them and goes to each instead of the unit's own aim.
    for (Entity one : each) entities.AppendToBuffer(unit, CBattleUnitTarget::Create(one));
    Settle(2);
  }
  std::vector<Vec3> Explosions() {
    // The limit keeps a bullet that never ends from hanging the test. Explosions are gathered
    // after the last arrival, so a bouncing bullet yields one place for each stop, in order.
    for (int frame = 0; frame < 99 && !With<CBullet>().empty(); ++frame) Settle();
    std::vector<Vec3> places;
    for (Entity effect : AskingFor("boom")) places.push_back(Position(effect));
    return places;
  }

  std::vector<Entity> each;
  bool bounces = false;
};

TEST_F(Bullets, FlyTheirTrackAndExplodeAtItsEnd) {
  // Where the bullet is after half of its second, above the ground. The parabola's peak is gravity
  // times time squared over 8, so 16 / 8 = 2. For the Bezier curve, half the distance at a pitch
  // of 90 puts the control point 4 straight above the source; the middle of the curve is a quarter
  // of the start, half of that point and a quarter of the end, which gives a height of 2 and a z
  // of 2. A roll of 90 lays the same bend on its side.
  const std::pair<const char*, Vec3> cases[] = {
      {R"("TrackType": "Line")", {0, 0, 4}},
      {R"("TrackType": "Parabola", "Parabola": {"Gravity": 16})", {0, 2, 4}},
      {R"("TrackType": "BezierCurve", "BezierCurve": {"ControlPointPitchRange": [90, 90], "ControlPointPosition": 0.5})",
       {0, 2, 2}},
      {R"("TrackType": "BezierCurve",
          "BezierCurve": {"ControlPointPitchRange": [90, 90], "ControlPointRollRange": [90, 90], "ControlPointPosition": 0.5})",
       {-2, 0, 2}},
      {R"("TrackType": "AnimationCurve", "AnimationCurve": {"CurveX": {"Frames": [0, 1, 0]}, "CurveY": {"Frames": [0, 3, 0]}})",
       {1, 3, 4}},
  };
  for (const auto& [track, midway] : cases) {
    // The wide source range must make no difference, since the first shot is not scattered.
    Shoot(std::string(R"("FireCount": 1, "SrcPosRandRange": [9, 9, 9], )") + track);
    Run(4);
    EXPECT_THAT(Position(Only<CBullet>()), Near(midway + Vec3(0, kGround, 0))) << track;
    EXPECT_THAT(Explosions(), ElementsAre(OnGround(0, 8))) << track;
  }
  EXPECT_THAT(Struck(), IsEmpty()) << "none follows its target";
}

TEST_F(Bullets, LandOnTheGroundUnlessTheyFollow) {
  const char* high = R"("PosType": "TargetUnit", "Offset": [0, 6, 0])";
  Shoot(R"("FireCount": 1)", high);
  EXPECT_THAT(Explosions(), ElementsAre(OnGround(0, 8)));
  entities.Write<CArmy>(ours).BulletSpeedScale = 2;
  Shoot(R"("FireCount": 1, "FollowTarget": true, "FlyEffectName": {"ResName": "arrow"})", high);
  // The flying effect and the bullet are one and the same entity.
  EXPECT_EQ(AskingFor("arrow"), With<CBullet>());
  // The goal is 8 ahead and 6 up, so 10 away, and the speed is 8 times 2: 10 / 16 = 0.625.
  EXPECT_FLOAT_EQ(entities.Read<CMoveTo>(Only<CBullet>()).Duration, 0.625f);
  EXPECT_THAT(Explosions(), ElementsAre(At(0, kGround + 6, 8)));
  EXPECT_THAT(Struck(), ElementsAre(target));
  EXPECT_THAT(AskingFor("arrow"), IsEmpty());
}

TEST_F(Bullets, GoToEveryListedTargetAndScatterFromTheSecondOn) {
  Entity big = Unit(theirs, 4, 8);
  entities.Write<CArmyUnit>(big).LogicFlags = FlagMask(EArmyLogicFlags::BigModelArmy);
  each = {target, big};
  Shoot(R"("FireCount": 2, "DstPosRandRange": [1, 0, 0], "BigModelDstPos": {"Offset": [0, 0, 1]})");
  std::vector<Vec3> goals;
  for (Entity bullet : With<CBullet>()) goals.push_back(entities.Read<CMoveTo>(bullet).DstPos);
  // Two shots for each listed target, the first exact and the second scattered. The big one is
  // aimed at by BigModelDstPos, so at z 9 instead of 8.
  ASSERT_THAT(goals, ElementsAre(OnGround(0, 8), testing::Not(OnGround(0, 8)), OnGround(4, 9), testing::Not(OnGround(4, 9))));
  EXPECT_LE(std::abs(goals[3].x - 4), 1);
}

TEST_F(Bullets, BounceToTheLivingButHitTheFirst) {
  Unit(theirs, 4, 8);
  entities.AddComponent<CDead>(target);
  Shoot(R"("FireCount": 1, "BounceTime": 2)");
  // The first arrival is at the dead target at which the unit aims. Both bounces go to the one
  // enemy still alive, yet the hit stays with the first target.
  EXPECT_THAT(Explosions(), ElementsAre(OnGround(0, 8), OnGround(4, 8), OnGround(4, 8)));
  EXPECT_THAT(Struck(), ElementsAre(target));
}

TEST_F(Bullets, BounceThroughTheListedArmies) {
  Entity gone = Army(0, 0);
  // The destroyed army is listed twice, in the middle and at the end, to cover both a skipped
  // entry and a last one that still has to clear the flag.
  for (Entity army : {Army(5, 10), gone, Army(5, 0), gone}) EntityHelper::AppendBufferElement(ours, ArmyBounceEffect::Create(army));
  entities.DestroyEntity(gone);
  entities.Write<CArmy>(ours).IsArmyBounce = true;
  Shoot(R"("FireCount": 1)", R"("PosType": "TargetArmy")");
  EXPECT_THAT(Explosions(), SizeIs(1)) << "of an ordinary skill, while an earlier one still bounces";

  bounces = true;
  Shoot(R"("FireCount": 1)", R"("PosType": "TargetArmy")");
  // The first is the shot's own goal. Each living army gives one explosion on landing and a second
  // one where the following entry, being gone, is used up on the spot.
  EXPECT_THAT(Explosions(), ElementsAre(OnGround(0, 10), OnGround(5, 10), OnGround(5, 10), OnGround(5, 0), OnGround(5, 0)));
  EXPECT_FALSE(entities.Read<CArmy>(ours).IsArmyBounce) << "or the next shots would bounce as well";
}

TEST_F(Events, CustomMovesLayTheirCurves) {
  entities.Write<CArmyUnit>(unit).StandOffset = {1, 0, 0};
  // The sprint's far point follows from this: the army at 10, its centre at -1 and the radius of 3
  // give 10 - 1 + 3 = 12.
  entities.Write<CArmy>(theirs).StandBounding = {{0, 0, -1}, 3};
  const std::string shift = R"("MoveType": "Shift", "OffsetPoints": [[0, 0, 1], [0, 0, 2], [0, 0, 3], [0, 0, 4]], )";
  // Shifts add the unit's StandOffset to their points, hence the x of 1 throughout. A Bizier count
  // of 9 is limited to the four points there are; with no count or no points there is no move at
  // all.
  const struct {
    std::string fields;
    std::vector<Vec2> way;  // its control points, then its end
  } cases[] = {
      {R"("MoveType": "CavalrySprint", "MinRadian": 2, "MaxRadian": 2)", {{2, 6}, {0, 12}, {-2.4931f, 6.1661f}, {0, 0}}},
      {shift + R"("MoveTrack": "Line")", {{1, 1}}},
      {shift + R"("MoveTrack": "Bizier", "MinBizierCount": 3, "MaxBizierCount": 3)", {{1, 1}, {1, 2}, {1, 3}}},
      {shift + R"("MoveTrack": "Bizier", "MinBizierCount": 9, "MaxBizierCount": 9, "IsRandom": true)",
       {{1, 1}, {1, 2}, {1, 3}, {1, 4}}},
      {shift + R"("MoveTrack": "Bizier")", {}},
      {R"("MoveType": "Shift")", {}},
  };
  for (const auto& one : cases) {
    // The case before has moved and turned the unit, and the ways are laid from where it stands.
    entities.Write<Translation>(unit).Value = {0, kGround, 0};
    entities.Write<Rotation>(unit) = {};
    FireOne("CustomMoves", R"("EndTime": 0.3, )" + one.fields);
    std::vector<Vec3> way;
    for (const BezierControlPoint& point : entities.FindBuffer<BezierControlPoint>(unit)) way.push_back(point.Value);
    if (const CMoveTo* move = entities.Find<CMoveTo>(unit)) way.push_back(move->DstPos);
    // Picks out the random case by its last field, so IsRandom has to stay at the end of that row.
    // Its points come in random order and are compared by z.
    if (one.fields.ends_with("true")) std::ranges::sort(way, {}, [](const Vec3& point) { return point.z; });
    ASSERT_EQ(way.size(), one.way.size()) << one.fields;
    for (size_t i = 0; i < way.size(); ++i) EXPECT_THAT(way[i], OnGround(one.way[i].x, one.way[i].y)) << one.fields;
    Settle(2);
    EXPECT_EQ(Has<CMoveTo>(unit) || Has<BezierControlPoint>(unit), one.fields.find("Sprint") != std::string::npos)
        << "the event's end cuts others";
  }
}

TEST_F(Events, RidersComeHomeFromEachSprintAndShiftStraight) {
  // The skill is as long as its sprint or a little longer, so the next round starts either right
  // at its end or after a pause. Five rounds take at most 8.5 of the 10 seconds run.
  for (const char* length : {"1.6", "1.7"}) {
    Fire(unit,
         std::string(R"("CustomMoves": [{"EndTime": 1.6, "MoveType": "CavalrySprint", "MaxRadian": 2}], "TotalTime": )") + length,
         {.interruptCurSkill = true, .loopTimes = 5});
    Run(600, 1 / 60.f);
    EXPECT_THAT(Position(unit), OnGround(0, 0)) << length;
  }
  // Cut short by another sprint or by a skill that does not move him, he must get home either way.
  for (const char* next : {R"("CustomMoves": [{"EndTime": 1.6, "MoveType": "CavalrySprint"}])", R"("TotalTime": 1)"}) {
    Fire(unit, R"("CustomMoves": [{"EndTime": 1.6, "MoveType": "CavalrySprint"}])");
    Run(10);
    ASSERT_THAT(Position(unit), testing::Not(OnGround(0, 0)));
    Fire(unit, next);
    Run(40);
    EXPECT_THAT(Position(unit), OnGround(0, 0)) << "interrupted by " << next;
  }
  Fire(unit, R"("CustomMoves": [{"EndTime": 1, "MoveType": "CavalrySprint"},
                                {"StartTime": 0.5, "EndTime": 9, "MoveType": "Shift", "OffsetPoints": [[0, 0, 1]]}])");
  Settle(4);
  // The shift starts in mid-sprint and must take over fully: a control point left behind would
  // bend its straight way.
  ASSERT_TRUE(Has<CMoveTo>(unit) && !Has<BezierControlPoint>(unit));
  Run(2);
  EXPECT_THAT(Facing(unit), Near(glm::normalize(entities.Read<CMoveTo>(unit).DstPos - Position(unit))));
}

TEST_F(Events, WhoIsStruckBeforeOrOnASprintOrADashComesHomeAllTheSame) {
  // The target has to aim back, as the effects it casts below strike whom it aims at.
  Aiming(target, unit);
  for (const char* event :
       {R"("CustomMoves": [{"EndTime": 1, "MoveType": "CavalrySprint"}])", R"("MotionAttacks": [{"EndTime": 1}])"}) {
    Fire(unit, event);
    Run(4);
    Fire(target, R"("Effects": [{"Pos": {"PosType": "TargetUnit"}, )" + kHit + "}]");
    // Struck while he is away, he is not pushed, as a push would set him off his way home.
    EXPECT_FALSE(Has<CHittedMotion>(unit)) << event;
    Run(9);
    EXPECT_THAT(Position(unit), OnGround(0, 0)) << event;

    // Struck before, he leaves at once, and not for the place to which he was pushed.
    for (int since : {0, 3, 6}) {
      // The push lasts a quarter of a second. The three waits let the next event start at
      // different moments after the blow.
      Fire(target, R"("Effects": [{"Pos": {"PosType": "TargetUnit"},
        "HitEffect": {"Motion": {"MotionType": "HitBack", "HitBack": {"Dist": 0.5, "Duration": 0.25}}}}])");
      ASSERT_TRUE(Has<CHittedMotion>(unit));
      Run(since);
      Fire(unit, event);
      Run(4);
      EXPECT_GT(Position(unit).z, 5) << event << " after " << since;
      Run(12);
      EXPECT_THAT(Position(unit), OnGround(0, 0)) << event << " after " << since;
    }
  }
}

TEST_F(Events, WhoFallsOnASprintLiesThere) {
  FireOne("CustomMoves", R"("EndTime": 1, "MoveType": "CavalrySprint")");
  Run(3);
  entities.AddComponentData(Animated(unit), CDead::Create(EDeadAction::Animation, false, false, false));
  Run(2);
  const Vec3 fallen = Position(unit);
  // Makes sure he fell well away from home; otherwise staying put would prove nothing.
  EXPECT_GT(fallen.z, 5);
  Run(10);
  EXPECT_THAT(Position(unit), Near(fallen));
}

TEST_F(Events, WhoIsAwayWhileHisArmyTurnsWalksToHisNewPlaceWhenHeIsBack) {
  entities.Write<CArmy>(ours).MoveSpeed = 4;
  // A unit off its army's centre is needed, since turning the army does not move the place of one
  // at (0, 0). A quarter turn takes this one's place from (2, 0) to (0, -2).
  unit = Unit(ours, 2, 0);
  entities.AddComponentData(unit, CVisible{true});
  Aiming(target, unit);
  const std::pair<Entity, const char*> cases[] = {
      {unit, R"("CustomMoves": [{"EndTime": 1, "MoveType": "CavalrySprint"}])"},
      {unit, R"("MotionAttacks": [{"EndTime": 1}])"},
      {target, R"("Effects": [{"Pos": {"PosType": "TargetUnit"},
        "HitEffect": {"Motion": {"MotionType": "HitBack", "HitBack": {"Dist": 0.5, "Duration": 0.25}}}}])"},
  };
  for (const auto& [caster, event] : cases) {
    entities.Write<Rotation>(ours) = {};
    // The case before left him at his new place, so he and the army are put back first.
    entities.Write<Translation>(unit).Value = {2, kGround, 0};
    Fire(caster, event);
    Run(2);
    const Vec3 away = Position(unit);
    entities.Write<Rotation>(ours).Value = host::FromEuler({0, 90, 0});
    entities.AddComponentData(unit, CMoveToFormationPoint::Create(true, false, false, 1));
    Run();
    // The order to return to the formation must not make him jump there while he is still away.
    EXPECT_LT(glm::distance(Position(unit), away), 3) << event;
    Run(20);
    EXPECT_THAT(Position(unit), OnGround(0, -2)) << event;
  }
}

TEST_F(Events, ADashGoesToTheBackRowsHitsOnTheWayOutAndReturns) {
  // The curve's 0.5 times the stand radius of 2 makes the dash swerve by 1 to the side of -x. With
  // a hit radius of 0.3 it strikes the one there and misses the other.
  Entity onTheWay = Unit(theirs, -1, 4), aside = Unit(theirs, 1, 4);
  entities.Write<CArmy>(theirs).IdleRowCount = 3;
  // Three rows, with the target in the last, at index 2.
  entities.Write<CArmyUnit>(target).IdleIndex.y = 2;
  entities.Write<CArmy>(ours).StandBounding.Radius = 2;
  FireOne("MotionAttacks", R"("StartTime": 0.1, "EndTime": 2.1005, "SelectTarget": {"Radius": 0.3},
    "AttackMotionCurve": {"Points": [[0, 0, 0], [0.5, 0, 0], [0, 0, 0]]}, )" +
                               kHit);
  Run(5);
  EXPECT_THAT(Position(unit), OnGround(-1, 4));
  Run(9);
  // The way back passes the same z without the swerve.
  EXPECT_THAT(Position(unit), OnGround(0, 4));
  Settle(5);
  EXPECT_THAT(Position(unit), OnGround(0, 0));
  EXPECT_FALSE(Has<CMotionAttack>(unit) || Has<CHittedMotion>(aside));
  EXPECT_TRUE(Has<CHittedMotion>(onTheWay));

  FireOne("MotionAttacks", R"("EndTime": 2)");
  // With its army gone in mid-dash, the unit drops the dash in the next frame.
  entities.RemoveComponent<CArmy>(ours);
  Settle();
  EXPECT_FALSE(Has<CMotionAttack>(unit));
}

TEST_F(Events, SubSkillsChooseTheirCasters) {
  // The archer is set to the second row below, so the first row of ours is the unit and the second
  // one. The fallen enemy still counts as part of his row.
  Entity second = Unit(ours, 1, 0), archer = Unit(ours, 2, -1), fallen = Unit(theirs, 1, 8);
  entities.Write<CArmyUnit>(archer).FightIndex.y = 1;
  entities.Write<CArmyUnit>(archer).FormationPosition = EFormationPosition::Far1;
  entities.AddComponent<CDead>(fallen);
  const std::pair<const char*, std::vector<Entity>> cases[] = {
      {R"("CasterType": "Self")", {unit}},
      {R"("CasterType": "Target")", {target}},
      {R"("CasterType": "SelfArmyFirstRow", "MaxCastCount": 9)", {unit, second}},
      {R"("CasterType": "TargetArmyFirstRow", "MaxCastCount": 9)", {target, fallen}},
      {R"("CasterType": "SelfArmyFormationPosition", "FormationPosition": "Far1")", {archer}},
      {R"("CasterType": "TargetArmyFormationPosition")", {target}},
      {R"("CasterType": "Num")", {}},
  };
  for (const auto& [fields, units] : cases) {
    // With UnitCast the unit casts the sub skill itself; without, another entity does so from the
    // same place, which is why casters are matched to units by position.
    for (bool itself : {true, false}) {
      for (Entity one : units) entities.AppendToBuffer(one, CBattleUnitTarget::Create(second));  // of his last skill
      FireOne("SubSkills",
              std::string(R"("SubSkillName": "sub", "MaxDelayTime": 2, "UnitCast": )") + (itself ? "true," : "false,") + fields,
              {.interruptCurSkill = true, .bounces = true});
      std::vector<Entity> casters = AskingFor("sub");
      ASSERT_EQ(casters.size(), units.size()) << fields;
      for (Entity caster : casters) {
        auto like = std::ranges::find_if(units, [&](Entity one) { return Position(one) == Position(caster); });
        ASSERT_NE(like, units.end()) << fields;
        EXPECT_EQ(caster == *like, itself);
        // MaxDelayTime is in seconds, the delay in milliseconds.
        EXPECT_LT(entities.Read<CSkill>(caster).DelayTime, 2000u);
        CBattleUnit aiming = entities.Read<CBattleUnit>(caster);
        EXPECT_EQ(aiming.Army, entities.Read<CBattleUnit>(*like).Army);
        EXPECT_TRUE(aiming.Army == ours ? aiming.TargetUnit == target : entities.Read<CArmyUnit>(aiming.TargetUnit).Army == ours);
        // The targets left over from the earlier skill must not be taken over into the new one.
        EXPECT_TRUE(entities.GetBuffer<CBattleUnitTarget>(caster).IsEmpty());
        EXPECT_EQ(entities.Read<CSkill>(caster).Bounces, aiming.Army == ours);
        // A unit is needed for the next round, so only its skill is stopped, while a separate
        // caster is destroyed. Left alone, either would still be found asking for the sub skill.
        if (itself) SkillHelper::StopSkill(caster, 0);
        else entities.DestroyEntity(caster);
      }
    }
  }

  Entity bare = Army(7, 7);
  Fire(bare, R"("SubSkills": [{"SubSkillName": "sub", "CasterType": "SelfArmyFirstRow", "UnitCast": true}])");
  // An army without units has nobody to cast, so a caster attached to the army is made even though
  // UnitCast is set.
  const Entity standIn = Only<CSkillCaster, CAttachment, CSkill>();
  EXPECT_EQ(entities.Read<CAttachment>(standIn).Target, bare);
  entities.AppendToBuffer(standIn, CBattleUnitTarget::Create(target));
  Skill(R"("SubSkills": [{"SubSkillName": "next", "UnitCast": true}])")->Convert(entities, standIn, {});
  Settle(2);
  EXPECT_EQ(AskingFor("next"), std::vector{standIn});
  EXPECT_EQ(entities.GetBuffer<CBattleUnitTarget>(standIn).Length(), 1) << "it goes on with the same ones";
  EXPECT_EQ(entities.Read<CSkill>(standIn).CompleteAction, EAction::DestroyEntity) << "or it would stay for good";
}

}  // namespace
}  // namespace ECS::Zarn
