/*
 * Checks tweens from their eases up to whole screens' controls. The fixture gives each test an
 * object and a string; callbacks append letters to it, so one comparison shows which of them ran
 * and in what order. Tests about time start a tween and let Run pass seconds, then compare the
 * value and the letters. Tests about the kinds mostly skip time and call Sample with a factor,
 * which shows that point of the way directly.
 */
#include "ui/widgets/tween/UITweener.h"

#include "host/canvas/Slider.h"
#include "host/canvas/Text.h"
#include "host/draw/Light.h"
#include "host/draw/MeshRenderer.h"
#include "host/window/Clipboard.h"
#include "ui/framework/GameObjectUtil.h"
#include "ui/framework/UITest.h"
#include "ui/widgets/tween/TweenCurveExport.h"
#include "ui/widgets/tween/TweenLook.h"
#include "ui/widgets/tween/TweenPath.h"
#include "ui/widgets/tween/TweenPlace.h"
#include "ui/widgets/tween/TweenShader.h"
#include "ui/widgets/tween/TweenSize.h"
#include "ui/widgets/tween/TweenValue.h"

using namespace VkGUI;
using host::Color;
using host::GameObject;
using host::Vec3;
using VlkGame::UIUtil::AnimUtil;
using Style = UITweener::Style;

namespace {

class Tweens : public VlkGame::UITest {
 protected:
  // The base sets up first, since the object is made in the surroundings it prepares.
  void SetUp() override {
    UITest::SetUp();
    object = GameObject::CreateWith<host::RectTransform>("object");
  }
  // The way leads from 0 to 1 in x, y and z, so a value read back is also the share of the way
  // that is done.
  TweenVector3* Begin(float duration) { return TweenVector3::Begin(object, duration, 0, Vec3(0), Vec3(1)); }
  // The callback holds the fixture's address, so it may run only while the test lives.
  Func<void> Note(char what) {
    return [this, what] { heard += what; };
  }
  // Empties the string as it reads it, so that each check sees just the letters since the last
  // one.
  std::string Heard() { return std::exchange(heard, ""); }
  GameObject* object = nullptr;
  std::string heard;
};

TEST_F(Tweens, EveryEaseLeadsFromStartToEnd) {
  // Walks the eases by their numbers up to punch; one placed after punch in the enum would go
  // unchecked here.
  for (int i = 0; i <= int(EaseType::punch); ++i) {
    EXPECT_NEAR(Ease(EaseType(i), 0), 0, 0.001f) << i;
    EXPECT_NEAR(Ease(EaseType(i), 1), 1, 0.001f) << i;
  }
  // Points between the ends tell the eases apart. easeInQuad gives 0.5 * 0.5 = 0.25, and
  // easeInOutCubic gives 1 - 0.5^3 / 2 = 0.9375. The values above 1 and below 0 are meant: those
  // eases overshoot on their way.
  const std::tuple<EaseType, float, float> cases[] = {
      {EaseType::easeInQuad, 0.5f, 0.25f},     {EaseType::easeInOutCubic, 0.75f, 0.9375f},
      {EaseType::easeOutBack, 0.5f, 1.0877f},  {EaseType::easeOutBounce, 0.5f, 0.765625f},
      {EaseType::easeInElastic, 0.9f, -0.25f}, {EaseType::spring, 0.5f, 1.051f},
  };
  for (auto [type, t, expected] : cases) EXPECT_NEAR(Ease(type, t), expected, 0.001f) << int(type);
}

TEST_F(Tweens, RunWaitAndFinish) {
  auto* tween = Begin(0.5f);
  tween->delay = 0.25f;
  tween->AddDelayStartEvent(Note('d'));
  tween->AddOnFinished(Note('f'));
  tween->AddOnFinished(Note('1'), true);
  // The delay of 0.25 s is used up here without any movement; the next 0.25 s are half of the
  // duration, hence about 0.5 below.
  Run(0.25f);
  EXPECT_EQ(tween->value(), Vec3(0));
  Run(0.25f);
  EXPECT_EQ(Heard(), "d");
  EXPECT_NEAR(tween->value().x, 0.5f, 0.1f);
  Run(0.5f);
  // Callbacks run in the order they were added.
  EXPECT_EQ(Heard(), "f1");
  EXPECT_TRUE(tween->value() == Vec3(1) && !tween->Enabled());
  tween->PlayReverse();
  Run(1);
  // The delay's callback runs again for the new run, while '1' is gone because it was added to run
  // a single time.
  EXPECT_EQ(Heard(), "df");
  EXPECT_EQ(tween->value(), Vec3(0));
  tween->Stop();
  // Playing doesn't lift a stop, so the value stays at 0 until ResetAndPlayForward.
  tween->PlayForward();
  Run(1);
  EXPECT_EQ(tween->value(), Vec3(0));
  tween->ResetAndPlayForward();
  Run(1);
  EXPECT_EQ(tween->value(), Vec3(1));

  // Drops the letters of the runs above, so that the next check starts empty.
  Heard();
  // Without a duration the tween would jump to its end as soon as the delay is over. A stop from
  // the delay's callback must win: the value stays 0 and no 'f' is heard.
  tween->AddDelayStartEvent([=] { tween->Stop(); });
  tween->duration = 0;
  tween->ResetAndPlayForward();
  Run(1);
  EXPECT_EQ(Heard(), "d");
  EXPECT_EQ(tween->value(), Vec3(0)) << "stopped as it began";
}

// After a way back the tween stands at 0 and still points backwards. Each means of restarting must
// turn it forward as well; one that merely went on playing would leave the value at 0.
TEST_F(Tweens, OneThatWasPlayedBackBeginsAnewAtItsStart) {
  auto* tween = Begin(1);
  auto control = VlkGame::GameUIComponent::Make<VlkGame::GameUIComponent>(object, nullptr, nullptr);
  struct Case {
    const char* by;
    std::function<void()> restart;
    float value = 0.5f;
  } cases[] = {{"a group", [&] { TweenGroup{{tween}}.ResetAndPlayForward(); }},
               {"the helper", [&] { AnimUtil::ResetAndPlayForward(tween); }},
               {"the helper, later", [&] { AnimUtil::ResetAndPlayForward(tween, 0.25f); }, 0.25f},
               {"its delay", [&] { tween->SetDelayTimeAdd(); }},
               {"its control", [&] { control->PlayTweenFowrard(); }},
               {"its control's return", [&] {
                  control->SetVisible(false);
                  control->Visible(true);
                }}};
  // Needed for the last case, where the control's return to view has to play the tween.
  tween->style = Style::OnShow;
  for (const Case& one : cases) {
    tween->PlayReverse();
    // Longer than the duration of 1 s, so that the way back is over before the restart.
    Run(1.25f);
    one.restart();
    // Half of the way, or a quarter where the helper first waits 0.25 s.
    Run(0.5f);
    EXPECT_NEAR(tween->value().x, one.value, 0.1f) << one.by;
  }
}

TEST_F(Tweens, StylesSayHowItGoesOn) {
  struct Case {
    Style style;
    float after, value;
    bool runs;
  };
  // With a duration of 1 s, Loop is half through its second round after 1.5 s, and PingPong has
  // come back from 1 to 0.75 after 1.25 s. ListShow stands at its end but stays enabled.
  for (const Case& c : {Case{Style::Once, 1.5f, 1, false},
                        {Style::OnHide, 1.5f, 1, false},
                        {Style::Loop, 1.5f, 0.5f, true},
                        {Style::PingPong, 1.25f, 0.75f, true},
                        {Style::ListShow, 1.5f, 1, true}}) {
    auto* tween = Begin(1);
    tween->style = c.style;
    Run(c.after);
    EXPECT_NEAR(tween->value().x, c.value, 0.1f) << int(c.style);
    EXPECT_EQ(tween->Enabled(), c.runs) << int(c.style);
  }
}

TEST_F(Tweens, OneThatFinishesInAnothersCallbackIsHeardToo) {
  auto* inner = TweenAlpha::Begin(object, 1, 0);
  inner->AddOnFinished(Note('i'));
  auto* outer = Begin(0.1f);
  // The inner tween has no duration left, so it finishes while the outer one's callbacks are being
  // handled. 'o' comes before 'i': PlayForward returns before the inner callback runs.
  outer->AddOnFinished([&, inner] {
    inner->duration = 0;
    inner->PlayForward();
    heard += 'o';
  });
  // A callback that throws ends up in the log and doesn't keep the inner tween's callback from
  // running.
  outer->AddOnFinished([] { throw std::runtime_error("oops"); }, true);
  Run(0.25f);
  EXPECT_EQ(Heard(), "oi");
  EXPECT_THAT(log.Take(), testing::HasSubstr("oops"));
}

TEST_F(Tweens, ACallbackMayPutAnotherInItsPlace) {
  auto* tween = Begin(0.1f);
  tween->AddOnFinished(Note('a'));
  // This callback replaces the list it was called from and still uses its captures afterwards, so
  // the running callbacks have to be kept apart from onFinished. 'b' belongs to the run that ended
  // and is still heard; the restarted run knows just 'z'.
  tween->AddOnFinished([&] {
    tween->SetOnFinished(Note('z'));
    tween->ResetAndPlayForward();
  });
  tween->AddOnFinished(Note('b'));
  Run(1);
  EXPECT_EQ(Heard(), "abz");
}

TEST_F(Tweens, TemplatesNameWhatComesNext) {
  GameObject* made = Node(Template("Chain.prefab", 1), "node");
  auto* first = made->AddComponent<TweenWidth>();
  auto* next = made->AddComponent<TweenScale>();
  // Otherwise it would play at once instead of waiting for the first one to finish.
  next->Enabled(false);
  next->to = Vec3(2);
  first->duration = next->duration = 0.1f;
  first->AddOnFinished(EventDelegate(next, "PlayForward"));
  first->AddOnFinished(EventDelegate(next, "Jump"));
  // Hides the fixture's object. The copied callback must lead to the copy's own TweenScale, not to
  // the template's, or the copy would keep its scale.
  GameObject* object = GameObject::Instantiate(made);
  Run(0.5f);
  EXPECT_EQ(object->transform()->LocalScale(), Vec3(2));
  // A wrong method name is reported when the callback runs, and the callback before it still has
  // its effect.
  EXPECT_EQ(log.Take(), "Could not find method 'Jump' on TweenScale\n");
}

TEST_F(Tweens, KindsMoveWhatTheyAreNamedAfter) {
  auto* image = object->AddComponent<host::Image>();
  auto* light = object->AddComponent<host::Light>();
  auto half = [](UITweener* tween) { tween->Sample(0.5f, false); };
  auto* rect = object->transform()->rectTransform();
  rect->SizeDelta({10, 20});
  // 10.5 becomes 10 and, in the next line, 21.5 becomes 22.
  half(TweenWidth::Begin(object, 1, 11));  // halves go to the even number
  half(TweenHeight::Begin(object, 1, 23));
  EXPECT_EQ(rect->SizeDelta(), Vec2(10, 22));
  // Leaves the object at (5, 10). The next tween starts from there, takes y halfway to 30, which
  // is 20, and leaves x alone.
  half(TweenPosition::Begin(object, 1, {10, 20, 0}));
  half(TweenPositionY::Begin(object, 1, 30));
  EXPECT_EQ(rect->AnchoredPosition(), Vec2(5, 20));
  auto* turn = TweenRotation::Begin(object, 1, Vec3(0, 0, 10));
  // The angles are mixed as plain numbers: halfway from 350 to 10 is 180, not 0 as on the short
  // way round.
  turn->from = {0, 0, 350};
  half(turn);
  EXPECT_NEAR(rect->LocalEulerAngles().z, 180, 0.01f);
  TweenScale::Begin(object, 0, Vec3(2));  // at once
  EXPECT_EQ(rect->LocalScale(), Vec3(2));

  // Black switches the light off although its alpha is 1; the red below switches it on again.
  TweenColor::Begin(object, 0, Color{0, 0, 0, 1});
  EXPECT_FALSE(light->Enabled());
  TweenColor::Begin(object, 0, Color{1, 0, 0, 1});
  EXPECT_TRUE(light->Enabled() && image->Color() == Color(1, 0, 0, 1));
  // Once there is a group, the fade goes to it and the image keeps its own alpha.
  auto* group = object->AddComponent<host::CanvasGroup>();
  half(TweenAlpha::Begin(object, 1, 0));
  EXPECT_TRUE(group->Alpha() == 0.5f && image->Color().a == 1);

  auto* slider = object->AddComponent<host::Slider>();
  TweenSlider::Begin(slider, 1, 0, 0, 3)->Sample(0.5f, false);
  EXPECT_EQ(slider->Value(), 0.5f);
  TweenProgressBarValue::Begin(object, 1, 0.5f, 1, 9)->Sample(0.5f, false);
  EXPECT_EQ(slider->Value(), 0.75f);
  auto* text = GameObject::CreateWith<host::RectTransform>("text")->AddComponent<host::Text>();
  TweenText::Begin(text, 0, 0, 0, 12.5f);
  EXPECT_EQ(text->text(), "12");

  // The middle of a way through three points is the second point, which the curve meets exactly.
  TweenPath::Begin(object, 1, {{0, 0, 0}, {10, 0, 0}, {20, 10, 0}})->Sample(0.5f, false);
  EXPECT_EQ(rect->AnchoredPosition(), Vec2(10, 0));
}

TEST_F(Tweens, AFadeFindsWhatWasHiddenWhenItFirstBegan) {
  auto* image = GameObject::CreateWith<host::RectTransform>("image", object->transform())->AddComponent<host::Image>();
  // The image sits on a child and is hidden when both tweens first begin. They must find it even
  // so, or the later runs would have nothing to colour.
  object->SetActive(false);
  EXPECT_EQ(TweenAlpha::Begin(object, 1, 0)->from, 1);
  TweenColor::Begin(object, 1, Color(0, 0, 0, 1));
  object->SetActive(true);
  TweenColor::Begin(object, 0, Color(1, 0, 0, 1));
  TweenAlpha::Begin(object, 0, 0.5f);
  EXPECT_EQ(image->Color(), Color(1, 0, 0, 0.5f));
}

TEST_F(Tweens, AShaderValueMovesOnOneMaterial) {
  auto* shared = new host::Material("UI/Gray");
  auto* renderer = object->AddComponent<host::MeshRenderer>();
  // The same material fills both places, so a tween that wrote to the shared one would change
  // both.
  renderer->SharedMaterials({shared, shared});
  auto* tween = object->AddComponent<TweenShaderColorProperty>();
  tween->PropertyName = "_Glow";
  tween->MaterialIndex = 1;
  tween->StartValue = {0, 0, 0, 1};
  tween->EndValue = {1, 0, 0, 1};
  tween->Sample(0.5f, false);
  EXPECT_EQ(renderer->Materials()[0]->GetColor("_Glow").r, 0);
  EXPECT_EQ(renderer->Materials()[1]->GetColor("_Glow").r, 0.5f);

  auto* byCode = object->AddComponent<TweenShaderFloatProperty>();
  // AddComponent complains since no name can be set before it; the name given afterwards still
  // works.
  EXPECT_EQ(log.Take(), "TweenShaderFloatProperty  PropertyName == null \n");
  byCode->PropertyName = "_Power";
  byCode->EndValue = 1;
  byCode->Sample(0.5f, false);
  EXPECT_EQ(renderer->Materials()[0]->GetFloat("_Power"), 0.5f);
  host::DestroyNow(shared);
}

TEST_F(Tweens, ATransformGoesFromWhereItStoodAndJoinsItsGoal) {
  host::Transform *own = object->transform(), *goal = GameObject::Create("goal")->transform();
  own->Position({2, 0, 0});
  goal->Position({10, 4, 0});
  goal->LocalScale(Vec3(3));
  auto* tween = TweenTransform::Begin(object, 1, nullptr, goal);
  tween->parentWhenFinished = true;
  // Moves the object to (4, 1, 0) first. If the start were read again at each sample, the next one
  // would give (7, 2.5, 0) instead of (6, 2, 0).
  tween->Sample(0.25f, false);
  tween->Sample(0.5f, false);
  EXPECT_EQ(std::pair(own->Position(), own->LocalScale()), std::pair(Vec3(6, 2, 0), Vec3(2)));
  EXPECT_FALSE(own->Parent());
  // Finishing makes the goal the parent, and the object must keep its place in the world under a
  // parent scaled by 3.
  tween->Sample(1, true);
  EXPECT_EQ(own->Parent(), goal);
  EXPECT_LT(glm::distance(own->Position(), goal->Position()), 1e-4f);

  host::Transform* next = GameObject::Create("next")->transform();
  next->Position({20, 4, 0});
  // Halfway from (10, 4, 0) to (20, 4, 0). A start kept from the first way, (2, 0, 0), would give
  // (11, 2, 0).
  TweenTransform::Begin(object, 1, next)->Sample(0.5f, false);
  EXPECT_LT(glm::distance(own->Position(), {15, 4, 0}), 1e-4f) << "the next way begins at the last one's end";
}

TEST_F(Tweens, ACurveIsExportedKeyByKey) {
  auto* tool = object->AddComponent<TweenCurveExport>();
  // Each key is written as time, value, in-tangent and out-tangent, the order that GenerateCurve
  // reads.
  tool->animationCurve.keys = {{0, 0.1f, 2, 3}, {1, 1, -0.5f, 0}};
  tool->ExportCurve();
  EXPECT_EQ(host::Clipboard::Text(), "float[] dataArray = new float[] { 0f, 0.1f, 2f, 3f, 1f, 1f, -0.5f, 0f};");
}

}  // namespace
