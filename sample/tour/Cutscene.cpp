/*
 * Plays a raid, a rescue and a skill as timelines on the map and checks at chosen times of their
 * own clock what is seen and heard. The map's tiles must have loaded before the first one starts.
 * One ear listens from before the showcase opens until it has closed, so the sound file written at
 * the end holds all three.
 */
#include "game/LayerConst.h"
#include "host/base/Clock.h"
#include "host/base/Files.h"
#include "host/draw/Light.h"
#include "host/objects/GameObject.h"
#include "host/testing/Ear.h"
#include "host/timeline/PlayableDirector.h"
#include "sample/tour/frame/Tour.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/scene/Scene.h"

using host::GameObject;

namespace {

// The director sits on the parent of the object named Lens. Without a Lens the result is null,
// which callers must expect until a timeline has been set up.
host::PlayableDirector* Director() {
  GameObject* lens = GameObject::Find("Lens");
  return lens ? lens->transform()->Parent()->GetComponent<host::PlayableDirector>() : nullptr;
}

// Waits by the timeline's clock and not by the game's, so a late start or slow motion doesn't
// shift the moment. As long as there is no director it goes on waiting.
void PlayTo(sample::Tour& tour, double time) {
  tour.Until("the timeline gets on", [&] { return Director() && Director()->Time() >= time; });
}

void Raid(sample::Tour& tour, const host::Ear& ear) {
  constexpr float kHorn = 233;
  // Taken before the raid starts, as the measure for the dusk, which must be below half of it, and
  // for the exact return afterwards.
  float daylight = host::Light::Main()->Intensity();
  tour.TapText("Raid");
  PlayTo(tour, 0.4);
  tour.Check(ear.Level(kHorn, 0.3f) < 0.02f, "the horn waits for its clip");
  host::Color32 edge = tour.Picture("wipe").At(20, 360);
  // The three channels together must stay below 10, so (3, 3, 3) still passes for black and (4, 3,
  // 3) doesn't.
  tour.Check(edge.r + edge.g + edge.b < 10, "black lies around the picture");
  PlayTo(tour, 1.8);
  tour.Check(ear.Level(kHorn, 0.5f) > 0.04f, "the horn sounds in step");
  tour.Picture("march");
  PlayTo(tour, 5.5);
  tour.Check(tour.Shows("The door falls.") && host::Light::Main()->Intensity() < daylight / 2, "the door falls at dusk");
  tour.Picture("door");
  tour.UntilShown("Raid has ended");
  tour.Check(host::Light::Main()->Intensity() == daylight, "the sun has its own light again");
  tour.Wait(1);
  tour.Picture("after");
  tour.TapText("Far");
  tour.Wait(1);
  // Hiding only changes the layer, so Director() still finds the object. Showing it again must not
  // count as another end, hence "so far: 1".
  tour.Check(Director()->gameObject()->Layer() == SlgGame::LayerConst::Layer_NoDrawUI, "it hides from far");
  tour.TapText("Near");
  tour.Wait(1);
  tour.Check(Director()->gameObject()->Layer() == 0 && tour.Shows("so far: 1"), "it shows again, and has called back once");
}

void Rescue(sample::Tour& tour) {
  tour.TapText("Rescue");
  tour.UntilShown("Help me lift it");
  tour.Wait(2);
  // Two seconds have passed, yet the clock stands before 1.1 until the box is tapped.
  tour.Check(Director()->Time() < 1.1, "it waits at the dialogue");
  tour.Picture("dialogue");
  tour.Tap("UI-Story.prefab", "Box");
  // Taps push the timeline forward and idleness lets it run back: four of them bring it beyond 2,
  // and three seconds without any bring it below 1.6.
  for (int i = 0; i < 4; ++i) {
    tour.TapText("Heave!");
    tour.Wait(0.2f);
  }
  tour.Check(Director()->Time() > 2, "taps lift the door");
  tour.Picture("heave");
  tour.Wait(3);
  tour.Check(Director()->Time() < 1.6, "without taps it falls back");
  // Ends when the button goes, or after 30 taps, about six seconds, so a door that never comes up
  // can't keep the loop running.
  for (int i = 0; i < 30 && tour.Shows("Heave!"); ++i) {
    tour.TapText("Heave!");
    tour.Wait(0.2f);
  }
  tour.Until("slow motion begins", [] { return host::Clock::TimeScale() < 1; });
  // A scale of 1 also holds before the slow motion, so its beginning has to be awaited first.
  tour.Until("slow motion ends", [] { return host::Clock::TimeScale() == 1; });
  tour.Wait(4);
  tour.Check(tour.Shows("He waits") && Director()->Time() < 6.6, "the rescue loops");
  tour.Picture("rescue");
  tour.TapText("Lead him away");
  tour.UntilShown("Rescue has ended");
}

void Skill(sample::Tour& tour) {
  tour.TapText("Duel");
  tour.UntilShown("Ready to cleave");
  tour.Until("the sword has come", [] { return GameObject::Find("Blade") != nullptr; });
  // The parent of Blade is what changes places, under ArmL for the stroke and under Belt
  // afterwards. The pointer is taken once, so it must remain the same object throughout.
  host::Transform* sword = GameObject::Find("Blade")->transform()->Parent();
  tour.TapText("Cleave");
  PlayTo(tour, 1.05);
  tour.Check(sword->Parent()->Name() == "ArmL" && sword->Find("Blade")->LocalScale().x > 1.5f, "the sword is drawn, and grows");
  tour.Picture("swing");
  tour.UntilShown("Cleave has ended");
  tour.Check(sword->Parent()->Name() == "Belt", "the sword rests again");
  tour.Wait(1);
  tour.Picture("apart");
}

}  // namespace

STOP(cutscene, "timelines on the map: a raid, a rescue that waits for the player, and a skill") {
  host::Ear ear;
  tour.OpenShowcase("Cut-scenes");
  tour.Until("all tiles have loaded", [] { return Velkin::BigSceneFx::ActiveScene()->IsAllTileLoaded(); });
  tour.Wait(2);
  Raid(tour, ear);
  Rescue(tour);
  Skill(tour);
  tour.LeaveShowcase();
  host::WriteFile(tour.File("mix.wav"), ear.AllAsWav());
}
