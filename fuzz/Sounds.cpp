// Is what a cut-scene sounds like what its clips say? Real voices go through the mixer, and in each frame exactly the tones are
// heard that should be, whatever becomes of the scenes, the sheets, the volumes and the game. fuzz/play starts it.
#include <fcntl.h>

#include <csignal>

#include "audio/game/GameAudioMod.h"
#include "audio/manager/CriwareAudioManager.h"
#include "audio/timeline/tracks/AudioControlTrack.h"
#include "engine/core/AtRestart.h"
#include "engine/core/ClearMode.h"
#include "fuzz/Directors.h"
#include "host/assets/JsonFields.h"
#include "host/base/Folders.h"
#include "host/base/Strings.h"
#include "host/device/Preferences.h"
#include "host/objects/LivingObjects.h"
#include "host/testing/SoundFiles.h"
#include "host/testing/Wait.h"
#include "resources/manager/StandardResourceManager.h"
#include "scene/SceneTest.h"
#include "worldmap/objects/timelines/TimelineAnimationMod.h"

namespace {

using host::CueSheet, host::Format, host::GameObject, host::Json, host::PlayableDirector;
using SlgGame::ClearMode, SlgGame::GameAudioMod, SlgGame::TimelineAnimationMod;
using TimelineExt::AudioControlClip;
using Velkin::Criware::CriwareAudioManager;
using Extensions = Velkin::Criware::CriwareAudioManagerExtensions;
using Slots = SlgGame::Facade::Audio;
using State = PlayableDirector::State;

// The length also spaces the dice of the seeds in Play, so a history must not have more steps than
// this.
constexpr int kLength = 30, kScenes = 3;
constexpr float kStep = 0.04f;  // in which tones that are 25 Hz apart don't disturb each other
constexpr double kNever = 1e9;
constexpr const char* kGroups[] = {"Music", "Effects"};

// Its id is its place in the list.
struct Cue {
  std::string sheet, name;
  // The release is in milliseconds here; Started turns it into seconds.
  float hertz, seconds, release;
  int group;
  bool loops;
};

// The cues that the game knows, and timelines that play them.
class Author : RandomHistory {
 public:
  explicit Author(int seed) : RandomHistory(seed) {
    for (const char* sheet : {"Story", "Story", "Late", "Far", "None"})
      for (int i = 0; i < 5; ++i) {
        // The pitch follows from the place in the list: cue 0 has 400 Hz, cue 24 has 2800 Hz.
        // Being 100 Hz apart, they can be told from each other within one step.
        const float hertz = 400 + 100 * float(cues.size()), lengths[] = {0.4f, 1, 2, 8};
        cues.push_back(
            {sheet, Format("Cue{0}", cues.size()), hertz, Any(lengths), Any({0.0f, 0.0f, 300.0f}), Below(2), Below(4) == 0});
      }
  }

  // This draws from the same dice as the constructor, so the cues must be there first, and a seed
  // brings the same timelines each time.
  Velkin::Resources::ResourcesTest::Files Files() {
    Velkin::Resources::ResourcesTest::Files files{
        {"raw/Zarn.acf", host::kTestSoundProject},
        {"profiles/ZarnGameAudioConfig.asset",
         R"({"ZarnGameAudioConfig": {"categoryGroups": [{"groupName": "Music", "categories": ["Music"]},
           {"groupName": "Effects", "categories": ["Effects"]}]}})"}};
    host::TempFolder folder;
    // The sheet None is left out, so its five cues are known to the game by name but have no files
    // to come from.
    for (const char* sheet : {"Story", "Late", "Far"}) {
      std::vector<host::TestCue> written;
      for (const Cue& cue : cues)
        if (cue.sheet == sheet)
          written.push_back({cue.name, cue.hertz, cue.seconds,
                             Format(R"("category": "{0}", "release": {1}, "loop": {2})", kGroups[cue.group], cue.release,
                                    cue.loops ? "true" : "false")});
      host::WriteSheet(folder / sheet, written);
      for (const char* end : {".acb", ".awb"})
        files.push_back({Format("raw/{0}{1}", sheet, end), host::ReadFile(folder / (sheet + std::string(end)))});
    }
    for (int scene = 0; scene < kScenes; ++scene) {
      files.push_back({Format("Tracks{0}.asset", scene), Json{{"TimelineAsset", {{"tracks", Tracks()}}}}.dump()});
      files.push_back({Format("Scene{0}.prefab", scene), host::ReplaceAll(kStage, "TRACKS", Format("Tracks{0}.asset", scene))});
    }
    return files;
  }

  std::vector<Cue> cues;

 private:
  // Only the track called Horn is bound to an object. Clips in the other tracks have no source,
  // and Begun expects different things of the two kinds.
  static constexpr const char* kStage =
      R"({"components": {"PlayableDirector": {"asset": "TRACKS", "playOnAwake": false, "bindings": [{"name": "Horn", "object": "Horn"}]}},
    "children": [{"name": "Horn", "components": {"CueSource": {"cueSheet": "Story", "cueName": "Cue0", "use3dPositioning": false}}}]})";

  Json Tracks() {
    Json tracks = Json::array();
    for (const char* name : {"Ids", "Ids", "Horn"}) {
      if (Below(4) == 0) continue;
      Json clips = Json::array();
      // The odd thousandths keep the edges of clips away from whole steps, where it would be
      // unclear on which side a frame falls. In the first track a start of 0.2, which is five
      // steps of 0.04, becomes 0.203; the next tracks add 0.006 and 0.009.
      double at = Below(8) / 10.0 + 0.003 * double(tracks.size() + 1);
      for (int count = 1 + Below(3); count > 0; --count) {
        const double length = (1 + Below(15)) / 10.0;
        const int id = Below(int(cues.size()));
        Json sound{{"zarnAudioId", id}, {"muted", Below(8) == 0}, {"stopWithoutRelease", Maybe()}};
        // Clips of the Horn name their sheet and cue themselves. They keep the id as well, since
        // Begun finds the expected cue by it.
        if (name == std::string("Horn")) {
          sound["cueSheet"] = cues[size_t(id)].sheet;
          sound["cueName"] = cues[size_t(id)].name;
        }
        clips.push_back({{"start", at}, {"duration", length}, {"asset", {{"AudioControlClip", sound}}}});
        at += length + Below(5) / 10.0;
      }
      tracks.push_back({{"AudioControlTrack", {{"name", name}, {"clips", clips}}}});
    }
    // One timeline in three changes the pace of time for a while; Calm checks that it is back at 1
    // when all scenes are gone.
    if (Below(3) == 0) {
      const Json slow{{"speed", 0.3}, {"isInit", true}};
      const Json clip{{"start", 0.5}, {"duration", 1}, {"asset", {{"MotionControlClip", {{"template", slow}}}}}};
      tracks.push_back({{"MotionControlTrack", {{"name", "Slow"}, {"clips", Json::array({clip})}}}});
    }
    tracks.push_back({{"GroupTrack", {{"name", "End"}, {"markers", {{{"time", 3}}}}}}});
    return tracks;
  }
};

// Plays random moves on the real game and keeps beside it a list of Sounds that says what ought to
// be heard. Moves on single sounds change that list at once; what moves on scenes do to the clips
// is found out by Watch in the next frame. Each Frame then measures the mixer's output against the
// list.
class Theatre : public Velkin::Scenes::SceneTest, public DirectorsHistory {
 public:
  explicit Theatre(int seed) : seed_(seed), author_(seed), files_(author_.Files()) {
    // The kernel sends SIGIO to the holder of a lease when somebody else opens the file, and by
    // default that would end the process.
    signal(SIGIO, SIG_IGN);
    // The expected volumes in volumes_ start at 1 too.
    for (const char* group : kGroups) host::Preferences::SetFloat(Format("{0}_volume", group), 1);
    Audio();
    Restart();
    // The function holds this, so the destructor has to take it back.
    host::Mixer::Heard() = [this](std::span<const float> samples) { Hear(samples); };
    Open();
  }
  ~Theatre() override {
    // A sheet that is still held up has to come first, or its loading would go on waiting for the
    // lease during the cleanup.
    LetCome();
    mod.Clear(ClearMode::ForLogin);
    mod.Dispose();
    game.Dispose();
    host::Mixer::StopAll();
    Frames(2, kStep);
    Audio()->Dispose();
    host::Mixer::Heard() = {};
    Slots::GetAudioAssetName = nullptr;
  }
  void TestBody() override {}

  std::string Play(const std::vector<bool>& steps) {
    // The dice are thrown anew for each step, also for one left out: step 5 of seed 2 has 2 * 30 +
    // 5 = 65, whatever came before. So PlayShortest can drop a step and the others still draw the
    // same numbers.
    for (size_t step = 0; step < steps.size() && wrong_.empty(); ++step)
      if (random_.seed(unsigned(seed_ * kLength + int(step))); steps[step]) Take();
    Calm();
    return wrong_;
  }

 private:
  // What is expected of one sound, in seconds of now_. With kNever, since means that it still
  // waits for its sheet, until that nobody has ended it, and pausedAt that it isn't paused. The
  // lists share one Sound, so a change through a handle or a clip reaches Listen.
  struct Sound {
    int cue;
    bool loops;
    float release;
    double begun = kNever;                  // late, it fades in
    double since = kNever, until = kNever;  // heard from and to; the release follows
    double pausedAt = kNever;
  };
  using SoundPtr = std::shared_ptr<Sound>;
  struct Played {
    Velkin::Criware::AudioHandle handle;
    SoundPtr sound;
  };
  // A clip that a director was inside of at the last frame. The same scene may run several times
  // with the same clips, so it takes graph and clip together to know one again. The sound is null
  // if the clip is muted or couldn't be played.
  struct Entered {
    Ref<host::PlayableGraph> graph;
    const AudioControlClip* clip;
    SoundPtr sound;
  };

  static CriwareAudioManager* Audio() {
    static auto* audio = Velkin::Vlk::Root()->AddComponent<CriwareAudioManager>();
    return audio;
  }
  const Cue& CueOf(int id) const { return author_.cues[size_t(id)]; }

  // As the start of the game does.
  void Open() {
    Have(files_);
    // The part up to the slash is cut off: "profiles/ZarnGameAudioConfig.asset" becomes
    // "ZarnGameAudioConfig.asset". Without a slash, npos + 1 is 0 and the whole name stays, as for
    // "Tracks0.asset".
    for (const auto& [name, content] : files_)
      if (!name.starts_with("raw/")) (*resources)->GetAssetSync<host::Object>(name.substr(name.find('/') + 1));
    Extensions::InitializeCriware(Audio(), nullptr, "Zarn.acf", "", {2, 1}, "DspBusSetting_0");
    // Until BringLastFiles sets here_, the game is told that the files of the sheet Far are not
    // downloaded.
    Extensions::SetCheckResDownload(
        Audio(), [this](const std::unordered_set<std::string>& names) { return here_ || !names.contains("Far.acb"); });
    game.Start();
    mod.Start();
    Slots::GetAudioAssetName = [this](int32_t id) { return Slots::AssetName{true, CueOf(id).sheet, CueOf(id).name}; };
    // A refusal is noted for this frame, so that Begun doesn't expect a sound from a clip whose id
    // got no handle.
    Slots::PlayAudio = [this](int32_t id) {
      auto handle = game.AddSound(id, false);
      if (!handle) refused_.insert(id);  // its files are looked for once a second
      Load();
      return handle;
    };
    Slots::Init();
    game.PreLoadAudioFile("Story");
    Load();
  }
  // Sheets take no time, but for one that is held up.
  void Load() {
    // While the lease is held, Late is passed over: waiting for it here would block the very
    // thread that has to give the lease back.
    for (auto& sheet : Audio()->RuntimeCueSheets())
      if (lease_ < 0 || sheet->Name() != "Late") host::WaitFor([&] { return sheet->state() != CueSheet::Status::Loading; });
  }
  void HoldUp() {
    const std::string path = host::Folders::PackagedAssets() + "/" + Velkin::Criware::RuntimeCueSheet::PathOf("Late.acb");
    lease_ = open(path.c_str(), O_RDWR | O_CLOEXEC);
    // Under a write lease, the kernel makes others who open the file wait until it is given up or
    // its time runs out. It is granted only while nobody else has the file open.
    if (fcntl(lease_, F_SETLEASE, F_WRLCK) != 0) std::abort();
  }
  void LetCome() {
    // Closing the file gives up the lease. As lease_ is -1 by then, Load waits for Late too. With
    // nothing held up, this is just a Load.
    if (lease_ >= 0) close(std::exchange(lease_, -1));
    Load();
  }

  void Take() {
    PlayableDirector* director = AnyDirector();
    // The weights add up to 32, so a scene begins in 5 of 32 moves. Moves that take a director
    // have to cope with null, which they get when there is none.
    static constexpr Chance<Theatre, PlayableDirector*> kMoves[] = {
        {1, &Theatre::Again},        {1, &Theatre::ChangeWorld}, {1, &Theatre::Sleep},          {2, &Theatre::Stutter},
        {5, &Theatre::BeginAny},     {1, &Theatre::EndAny},      {1, &Theatre::Skip},           {1, &Theatre::PauseAny},
        {1, &Theatre::ResumeAny},    {1, &Theatre::JumpInAny},   {1, &Theatre::PlayAgain},      {1, &Theatre::HideAndShow},
        {2, &Theatre::ChangeVolume}, {2, &Theatre::PlaySound},   {1, &Theatre::StopSound},      {1, &Theatre::PauseSound},
        {1, &Theatre::ResumeSound},  {1, &Theatre::HoldUpSheet}, {1, &Theatre::BringLastFiles}, {1, &Theatre::LackMemory},
        {5, &Theatre::PassFrames}};
    Draw(kMoves).Take(*this, director);
  }
  void ChangeWorld() {
    Tell("another world");
    mod.Clear(ClearMode::ForLogin);
    scenes_.clear();
  }
  void Sleep() {
    Tell("the phone sleeps");
    Frame(20);
  }
  void Stutter() {
    const int frames = 1 + Below(5);
    Tell("{0} slow frames", frames);
    // Each takes 4 to 13 steps, 0.16 to 0.52 seconds, of which Level measures only the last 0.04.
    for (int i = 0; i < frames; ++i) Frame(kStep * float(4 + Below(10)));
  }
  void BeginAny() {
    const int scene = Below(kScenes);
    Tell("scene {0}", scene);
    scenes_.emplace_back(mod.Play(Format("Scene{0}.prefab", scene), nullptr, host::Vec3(0), host::kNoRotation));
  }
  void EndAny() {
    if (scenes_.empty()) return;
    const size_t which = size_t(Below(int(scenes_.size())));
    // The number told is the place among the running scenes, not that of the prefab, as BeginAny
    // tells it.
    Tell("scene {0} is taken away", which);
    mod.Stop(scenes_[which]);
    scenes_.erase(scenes_.begin() + ptrdiff_t(which));
  }
  void Skip(PlayableDirector* director) {
    if (!director) return;
    Tell("{0} is skipped", director->Name());
    director->Stop();
  }
  void PauseAny(PlayableDirector* director) {
    if (director) Pause(*director);
  }
  void ResumeAny(PlayableDirector* director) {
    if (director) Resume(*director);
  }
  void JumpInAny(PlayableDirector* director) {
    if (director) Jump(*director);
  }
  void PlayAgain(PlayableDirector* director) {
    if (!director) return;
    Tell("{0} plays again", director->Name());
    director->Stop();
    director->Play();
  }
  void HideAndShow(PlayableDirector* director) {
    if (!director) return;
    Tell("{0} hides and shows", director->Name());
    director->gameObject()->SetActive(false);
    // The frame in between lets the game, and Watch, see the director hidden.
    Frame();
    director->gameObject()->SetActive(true);
  }
  void ChangeVolume() {
    const int group = Below(2);
    const float volume = Any({0.0f, 0.3f, 1.0f});
    Tell("{0} at {1}", kGroups[group], volume);
    Slots::SetVolume(kGroups[group], volume);
    volumes_[group] = volume;
  }
  void PlaySound() {
    const int cue = Below(int(author_.cues.size()));
    const bool loops = Maybe();
    Tell("sound {0}{1}", cue, loops ? " for long" : "");
    auto handle = Slots::AddSound(cue, loops);
    Load();
    // Without a handle nothing is expected to sound. A handle whose sheet is still loading counts,
    // and Watch lets its sound begin when the sheet is ready.
    if (handle) played_.push_back({handle, Started(cue, loops)});
  }
  void StopSound() {
    if (auto* one = AnyPlayed()) {
      Tell("sound {0} stops", one->sound->cue);
      // The entry stays in played_ until Frame finds its handle invalid, so a stopped sound may be
      // drawn again; End keeps the earlier time then.
      Slots::StopSound(one->handle);
      End(*one->sound);
    }
  }
  void PauseSound() {
    if (auto* one = AnyPlayed(); one && one->handle->IsValid()) {
      Tell("sound {0} pauses", one->sound->cue);
      one->handle->Pause(true);
      Hold(*one->sound, true);
    }
  }
  void ResumeSound() {
    if (auto* one = AnyPlayed(); one && one->handle->IsValid()) {
      Tell("sound {0} goes on", one->sound->cue);
      one->handle->Pause(false);
      Hold(*one->sound, false);
    }
  }
  void HoldUpSheet() {
    // The same move takes the sheet away and brings it back, by turns.
    if (lease_ < 0) {
      Tell("a sheet comes late from now on");
      return HoldUp();
    }
    Tell("the late sheet comes");
    LetCome();
  }
  void BringLastFiles() {
    Tell("the last files come");
    here_ = true;
  }
  void LackMemory() {
    Tell("little memory is left");
    Extensions::ReciveLowMemoryWaring(Audio());
  }
  void PassFrames() {
    const int frames = 1 + Below(30);
    Tell("{0} frames", frames);
    for (int i = 0; i < frames; ++i) Frame();
  }
  Played* AnyPlayed() { return played_.empty() ? nullptr : &played_[size_t(Below(int(played_.size())))]; }

  void Again() {
    Tell("restart");
    LetCome();
    mod.Dispose();
    game.Dispose();
    scenes_.clear();
    // What waits or is paused is not expected any more. Sounds that are already playing stay due
    // during the two frames below, until sounds_ is cleared.
    for (const Played& one : std::exchange(played_, {}))
      if (one.sound->since == kNever || one.sound->pausedAt != kNever) End(*one.sound);
    Audio()->Dispose();
    Frame();
    Frame();
    VlkGame::AtRestart::RenewAll();
    resources.reset();
    // The expectations go before the game opens again, but volumes_ stays: the volumes set before
    // a restart have to hold after it.
    sounds_.clear();
    entered_.clear();
    Open();
  }

  SoundPtr Started(int cue, bool loops) {
    return sounds_.emplace_back(std::make_shared<Sound>(Sound{cue, loops || CueOf(cue).loops, CueOf(cue).release / 1000}));
  }
  void End(Sound& sound) {
    // A sound that is paused or hasn't begun has nothing to fade out, so its release is dropped.
    // This has to look at pausedAt and since before the end is set.
    if (sound.pausedAt != kNever || sound.since == kNever) sound.release = 0;
    // A second end doesn't move the first one to a later time.
    sound.until = std::min(sound.until, now_);
  }
  void Hold(Sound& sound, bool hold) {
    if (hold == (sound.pausedAt != kNever)) return;
    if (hold) {
      sound.pausedAt = now_;
    } else if (sound.since != kNever) {
      // The start moves on by the length of the pause, which keeps the place in the cue. Begun at
      // 1, paused at 3 and resumed at 8, it counts as begun at 6 and is again 2 seconds in.
      sound.since += now_ - std::exchange(sound.pausedAt, kNever);
      // It fades in, so the first frame after the pause counts only as perhaps; from the next one
      // on it is sure.
      sound.begun = now_ + kStep;
    } else {
      sound.pausedAt = kNever;
    }
  }
  bool IsHere(const Cue& cue) const {
    auto& sheets = Audio()->RuntimeCueSheets();
    auto sheet = std::ranges::find(sheets, cue.sheet, &Velkin::Criware::RuntimeCueSheet::Name);
    return sheet != sheets.end() && (*sheet)->IsCriCueSheetReady();
  }

  void Frame(float seconds = kStep) {
    heard_.clear();
    refused_.clear();
    were_.clear();
    // Taken before the frame runs, so that Begun can tell a sheet that came during it from one
    // that was there already.
    for (const Cue& cue : author_.cues)
      if (IsHere(cue)) were_.insert(cue.sheet);
    Frames(1, seconds);
    // Watch has to come before now_ moves on, as it dates beginnings and ends at the start of the
    // frame. Listen and Compare look back from its end.
    Watch();
    // A longer frame counts as ten seconds, so the 20 of Sleep move the history on by 10.
    now_ += std::min(seconds, 10.0f);
    for (const SoundPtr& sound : sounds_) Listen(*sound);
    Compare();
    std::erase_if(played_, [](const Played& one) { return !one.handle->IsValid(); });
    // Sounds that were ended are kept for a second after their release, so that Compare goes on
    // checking that they are silent.
    std::erase_if(sounds_, [&](const SoundPtr& one) { return one->until + one->release + 1 < now_; });
  }
  void Hear(std::span<const float> samples) { heard_.insert(heard_.end(), samples.begin(), samples.end()); }

  // Which clips begin and end to sound.
  void Watch() {
    std::vector<Entered> inside;
    for (PlayableDirector* director : Directors()) {
      if (director->GetState() == State::Stopped) continue;
      const double now = director->EvaluatedTime();
      for (const host::PlayableBinding& output : director->Asset()->Outputs())
        for (const host::TimelineClip& clip : output.sourceObject->clips) {
          auto* asset = dynamic_cast<AudioControlClip*>(clip.asset.get());
          // A director exactly at either edge is not inside the clip.
          if (!asset || now <= clip.start || now >= clip.End()) continue;
          auto before = std::ranges::find_if(
              entered_, [&](const Entered& one) { return one.graph == director->Graph() && one.clip == asset; });
          SoundPtr sound;
          // A clip that was entered before keeps its sound, even a null one, so it isn't expected
          // to start twice.
          if (before != entered_.end()) sound = before->sound;
          else if (!asset->muted) sound = Begun(*asset, director->GetGenericBinding(output.sourceObject), now - clip.start);
          inside.push_back({director->Graph(), asset, sound});
        }
    }
    // The new list takes its place first; the loop goes over the old one to find the clips that
    // were left, or whose director has stopped or gone.
    for (const Entered& one : std::exchange(entered_, inside)) {
      const bool stays =
          std::ranges::any_of(entered_, [&](const Entered& still) { return still.graph == one.graph && still.clip == one.clip; });
      if (stays || !one.sound) continue;
      // Only clips that name a cue, those of the Horn, cut the release, and only while their graph
      // is there. For the others the flag changes nothing.
      if (one.clip->stopWithoutRelease && !one.clip->cueName.empty() && one.graph) one.sound->release = 0;
      End(*one.sound);
    }
    // Whatever was waiting for its sheet begins from its start as soon as the sheet is ready,
    // unless it is paused.
    for (const SoundPtr& sound : sounds_)
      if (sound->since == kNever && sound->pausedAt == kNever && IsHere(CueOf(sound->cue))) sound->since = sound->begun = now_;
  }
  SoundPtr Begun(const AudioControlClip& clip, const host::Object* source, double late) {
    const Cue& cue = CueOf(clip.zarnAudioId);
    const bool came = IsHere(cue) != were_.contains(cue.sheet);
    // With a source, a clip stays silent for good if its sheet was missing both before and after
    // the frame. Without one, it counts what PlayAudio refused in this frame.
    if (source ? !came && !IsHere(cue) : refused_.contains(clip.zarnAudioId)) return nullptr;
    SoundPtr sound = Started(clip.zarnAudioId, false);
    if (source) {
      // A source joins in at the place the clip has reached: entered 0.1 seconds late, the cue
      // counts as begun 0.1 seconds ago. Sounds by id keep kNever and start from their beginning
      // in Watch.
      sound->since = now_ - late;
      // If the sheet came within this very frame, the clip may have caught it or not. With kNever
      // here the sound remains a perhaps, which allows both.
      sound->begun = came ? kNever : now_ + kStep;
    }
    return sound;
  }

  // Whether it is heard at the end of this frame: what begins or ends just then doesn't count.
  void Listen(const Sound& sound) {
    const double from = now_ - kStep, end = sound.since + (sound.loops ? kNever : CueOf(sound.cue).seconds);
    const double until = std::min({end, sound.until, sound.pausedAt});
    // This makes an entry even if the sound turns out to be silent; with nothing due, Compare then
    // checks for silence.
    Due& due = due_[sound.cue];
    // At 2.00 the measured stretch starts at 1.96. With a release of 0.3, an end at 1.5 is over by
    // 1.85 and doesn't count, but one at 1.7 lasts until 2.0 and is a perhaps. To be sure, a sound
    // has to fill the whole stretch.
    if (sound.since > now_ - 0.001 || until + sound.release + 0.05 < from) return;
    (sound.begun < from + 0.001 && until > now_ - 0.001 ? due.sure : due.perhaps)++;
  }
  void Compare() {
    // What ends within the frame is heard a little in the tones beside it.
    const float haze = std::ranges::any_of(due_, [](auto& one) { return one.second.perhaps > 0; }) ? 0.04f : 0.02f;
    for (auto& [cue, due] : std::exchange(due_, {})) {
      const int group = CueOf(cue).group;
      // In the frame of a change the volume is on its way from the old to the new, so nothing is
      // compared.
      if (volumes_[group] != shown_[group]) continue;
      // At volume 1 full is 0.1188, so one sure sound must be between about 0.087 and 0.151 with a
      // haze of 0.02.
      const float level = Level(CueOf(cue).hertz), full = 0.2f * kCentre * volumes_[group];
      // What goes on after a pause fades over from its volume before that.
      const float most = (full * float(due.sure) + 0.2f * kCentre * float(due.perhaps)) * 1.1f + haze;
      // The lower limit holds for a single sure sound only: several of the same tone may cancel
      // each other out, depending on their phases.
      if (level > most || (due.sure == 1 && due.perhaps == 0 && level < full * 0.9f - haze))
        Complain(Format("cue {0} is heard at {1} in place of {2} times {3}, {4} perhaps", cue, level, full, due.sure, due.perhaps));
    }
    std::ranges::copy(volumes_, shown_);
  }
  float Level(float hertz) const {
    // Samples come in pairs, one for each side, and the left one is measured. If less than a step
    // was heard, all of it is taken, and with nothing the level is 0.
    const size_t frames = std::min(size_t(kStep * host::Mixer::kRate), heard_.size() / 2);
    std::complex<double> sum, phase = 1, turn = std::polar(1.0, 2 * std::numbers::pi * hertz / host::Mixer::kRate);
    // Multiplying by a turning phase and adding up leaves only the tone asked for. In 0.04 seconds
    // 400 Hz makes 16 whole waves and 500 Hz makes 20, so the neighbour sums up to nothing.
    for (size_t i = heard_.size() / 2 - frames; i < heard_.size() / 2; ++i, phase *= turn) sum += phase * double(heard_[i * 2]);
    return frames ? float(2 * std::abs(sum) / double(frames)) : 0;
  }
  void Complain(const std::string& what) {
    // Only the first complaint is kept, and Play takes no more steps after it.
    if (wrong_.empty()) {
      wrong_ = "  " + what + "\n";
      Tell("--- {0}", what);
    }
  }

  void Calm() {
    LetCome();
    for (int32_t& scene : std::exchange(scenes_, {})) mod.Stop(scene);
    for (const Played& one : std::exchange(played_, {})) {
      one.handle->Stop();
      End(*one.sound);
    }
    // These 0.8 seconds outlast the longest release of 0.3, and each frame is still compared, so a
    // sound that goes on is noticed before the voices are counted.
    for (int i = 0; i < 20; ++i) Frame();
    if (host::Mixer::VoiceCount()) Complain(Format("{0} voices are left", host::Mixer::VoiceCount()));
    if (host::Clock::TimeScale() != 1) Complain("time runs at another pace");
  }

  static constexpr float kCentre = 0.594f;  // of a sound that comes from ahead
  struct Due {
    int sure = 0, perhaps = 0;
  };

  const int seed_;
  // The order matters: files_ is made by author_, which therefore has to stand before it.
  Author author_;
  const Velkin::Resources::ResourcesTest::Files files_;
  TimelineAnimationMod& mod = TimelineAnimationMod::Inst();
  GameAudioMod& game = GameAudioMod::Inst();
  int lease_ = -1;     // of a file that is held up
  bool here_ = false;  // all files
  std::vector<int32_t> scenes_;
  std::vector<Played> played_;
  std::vector<Entered> entered_;
  std::vector<SoundPtr> sounds_;
  std::map<int, Due> due_;
  // Both are indexed like kGroups: the volumes set last, and those at the end of the last frame.
  float volumes_[2] = {1, 1}, shown_[2] = {1, 1};
  double now_ = 0;
  std::set<int> refused_;
  std::set<std::string> were_;  // the sheets that were loaded before this frame
  std::vector<float> heard_;
  std::string wrong_;
};

}  // namespace

int main(int count, char** words) {
  host::LivingObjects::Keep();
  // The words are the first and the last seed, both included: 3 and 5 play three histories. The
  // exit code is 0 if all were sound, 1 if one failed and 2 if the words are missing.
  return PlayHistories<Theatre>(count, words, kLength);
}
