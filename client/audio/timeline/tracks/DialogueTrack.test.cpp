/*
 * Plays short timelines of dialogue clips and checks what the story is asked to show, and where
 * the timeline stands. The fixture's handlers turn each story event into a word in the string
 * shown, so one comparison covers both content and order. A test sets a clip up, plays, runs some
 * frames and raises the player's answers itself. One frame is a quarter of a second at normal
 * speed, so eight frames from 0 reach 2 unless something holds them.
 */
#include "audio/timeline/tracks/DialogueTrack.h"

#include "audio/timeline/tracks/TracksTest.h"
#include "facade/Story.h"

using SlgGame::Facade::Story;

namespace TimelineExt {
namespace {

using ShowType = eDialogueShowType;
constexpr int kResume = 1, kJump = 2, kSpeedUp = 4;

class Dialogues : public TracksTest, public host::Tracked {
 protected:
  Dialogues() {
    Story::ShowDialogue += {this, [this](int32_t id, bool) { shown += Format("say{0} ", id); }};
    Story::ShowBlackScreenDialogue += {this, [this](int32_t id) { shown += Format("black{0} ", id); }};
    // The target's name joins the word, so a resolved target reads qteStage and a missing one just
    // qte.
    Story::ShowQTE += {this, [this](host::Transform* target) { shown += "qte" + (target ? target->Name() : "") + " "; }};
    Story::ShowDragonEgg += {this, [this] { shown += "egg "; }};
    Story::ShowReceiveReward += {this, [this] { shown += "reward "; }};
    Story::VictorControl += {this, [this](bool show) { shown += show ? "on " : "off "; }};
    Story::HideDialogue += {this, [this] { shown += "hide "; }};
  }
  // The only clip of a new timeline, from half a second on.
  DialogueBehaviour& Clip(ShowType type, bool pause, int endAction, double duration = 0.5) {
    Anew();
    EndAt(9);
    // Cleared after Anew, so that words from the timeline before do not count for this one.
    shown.clear();
    // Settings go into the clip's template, so a test has to make them before Play builds a graph
    // from it.
    auto& clip = Put<DialogueClip>(Add<DialogueTrack>(), 0.5, duration);
    clip.DialogueShowType = type;
    clip.HasToPause = pause;
    clip.DialogueEndAction = eDialogueEndAction(endAction);
    clip.DialogueId = 7;
    clip.TargetTime = 5;
    return clip;
  }

  std::string shown;
};

TEST_F(Dialogues, WaitAtTheirEndForTheAnswerThatFitsThem) {
  struct Case {
    ShowType type;
    bool pause;
    int endAction;
    const Action<>& answer;
    const char* shown;
    double before, after;  // the answer
  };
  // A clip that pauses holds at its end, 1; one that does not lets the timeline run on to 2. In
  // the first row the answer jumps to 5 and one frame makes 5.25. In the second a tap is no answer
  // to a dialogue, so it stays at 1. In the third the clip is over before the answer comes, which
  // then changes nothing. The switch runs on to 2 although its pause is set.
  const Case cases[] = {
      {ShowType::Dialogue, true, kResume | kJump, Story::OnDialogueEnd, "say7 ", 1, 5.25},
      {ShowType::Dialogue, true, kResume, Story::OnQTEBtnClick, "say7 ", 1, 1},
      {ShowType::Dialogue, false, kJump, Story::OnDialogueEnd, "say7 hide ", 2, 2.25},
      {ShowType::BlackScreenDialogue, true, kResume, Story::OnDialogueEnd, "black7 ", 1, 1.25},
      {ShowType::QTE, true, kResume, Story::OnQTEBtnClick, "qte hide ", 1, 1.25},
      {ShowType::QTE, false, kResume | kSpeedUp, Story::OnQTEBtnClick, "qte hide ", 2, 2.25},
      {ShowType::VictorControl, true, 0, Story::OnDialogueEnd, "on off ", 2, 2.25},
      {ShowType::DragonEgg, true, kJump, Story::OnResumeTimeline, "egg ", 1, 5},
      {ShowType::DragonEgg, true, 0, Story::OnResumeTimeline, "egg ", 1, 1.25},
      {ShowType::MarchGuide, true, 0, Story::OnResumeTimeline, "", 1, 1.25},
      {ShowType::ReceiveReward, true, kJump, Story::OnResumeTimeline, "reward ", 1, 1.25},
  };
  for (const Case& one : cases) {
    SCOPED_TRACE(&one - cases);
    Clip(one.type, one.pause, one.endAction);
    director->Play();
    EXPECT_EQ(Run(8), one.before);
    one.answer();
    EXPECT_EQ(Run(1), one.after);
    EXPECT_EQ(shown, one.shown);
  }
}

TEST_F(Dialogues, TheNextLineWaitsForTheAnswerToTheLast) {
  Clip(ShowType::Dialogue, true, kResume);
  auto& next = Put<DialogueClip>(*timeline->FindTrack("Track"), 1, 1);
  next.DialogueId = 8;
  // Starts at 1 beside the second line. While the timeline is held there, the line is put off in
  // each frame, but the switch goes through.
  Put<DialogueClip>(*timeline->FindTrack("Track"), 1, 1).DialogueShowType = ShowType::VictorControl;
  director->Play();
  Run(8);
  EXPECT_EQ(shown, "say7 on ") << "a switch needs no answer";
  Story::OnDialogueEnd();
  Run(1);
  EXPECT_EQ(shown, "say7 on say8 ");
}

TEST_F(Dialogues, EnteredAgainADialogueShowsEveryOtherTimeAndTheRestNever) {
  for (auto [type, expected] :
       {std::pair{ShowType::Dialogue, "say7 hide hide say7 hide "}, {ShowType::DragonEgg, "egg hide hide hide "}}) {
    Clip(type, false, 0);
    director->Play();
    for (int i = 0; i < 3; ++i) {
      director->Time(0);
      // Four frames lead from 0 to 1, the clip's end, so each pass enters and leaves it once. The
      // second pass of the dialogue adds only a hide.
      Run(4);
    }
    EXPECT_EQ(shown, expected);
  }
  Clip(ShowType::Dialogue, true, 0);
  // In preview neither the screen nor the pause comes, so the timeline reaches 2.
  director->preview = true;
  director->Play();
  EXPECT_EQ(Run(8), 2);
  EXPECT_EQ(shown, "");
}

TEST_F(Dialogues, TapsSpeedAQuickTimeEventUpAndWithoutThemItFallsBackToItsStart) {
  auto& clip = Clip(ShowType::QTE, false, kSpeedUp, 3);
  clip.AddSpeedValue = 0.5f;
  clip.PlayBackInterval = 0.6f;
  clip.PlayBackSpeed = -3;
  static_cast<DialogueClip&>(*timeline->FindTrack("Track")->clips[0].asset).QTETargetTransform = "Aim";
  director->SetReferenceValue("Aim", stage);
  director->Play();
  EXPECT_EQ(Run(8), 0.5);
  // Each tap adds 0.5, and the third shows that the speed stops at 1.
  for (double speed : {0.5, 1.0, 1.0}) {
    Story::OnQTEBtnClick();
    Run(1);
    EXPECT_EQ(Speed(), speed);
  }
  // The taps have led to 1.125. The third frame since the last tap makes 0.75 seconds, more than
  // the interval of 0.6, so the speed turns to -3 and the next frame goes back by 0.75, from 1.625
  // to 0.875. Another would lead to 0.125, before the clip, and is set to its start at 0.5.
  EXPECT_EQ(Times(6), "1.375 1.625 0.875 0.5 0.5 0.5");
  EXPECT_EQ(shown, "qteStage ");
  // A tap in each frame keeps the speed up, so the playhead gets past the clip's end at 3.5 and
  // the screen is hidden.
  while (director->Time() < 3.5) {
    Story::OnQTEBtnClick();
    Run(1);
  }
  EXPECT_EQ(shown, "qteStage hide ");
}

TEST_F(Dialogues, TheRaceChoosesAndAnAnswerThatComesTooLateIsAnError) {
  auto& clip = Clip(ShowType::Dialogue, true, kResume);
  clip.RaceDialogue = true;
  clip.RaceDialogueIdList = {11, 12};
  // Race 2 takes the second id, 12. Race 3 is past the end of the list, so the id stays 0.
  for (int race : {2, 3}) {
    Story::GetPlayerRace = {this, [race] { return race; }};
    director->Time(0);
    director->Play();
    Run(5);
    director->Stop();
  }
  EXPECT_EQ(shown, "say12 hide say0 hide ") << "they go with their timeline";
  // Both come after Stop, yet the log below holds a single line for them.
  Story::OnDialogueEnd();
  Story::OnDialogueEnd();
  EXPECT_EQ(log.Take(),
            "[DialogueBehaviour.OnPlayableCreate] race:3 RaceDialogueIdList data invalid !\n"
            "[TimelineDialogueMgr.OnDialogueEnd] director:Stage playableGraph is invalid !\n");
}

}  // namespace
}  // namespace TimelineExt
