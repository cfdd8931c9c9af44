/*
 * Listens to the game's own mix while it taps through the sounds of the show-case. Each check
 * measures how loud one tone is, so sounds that play together can be told apart. Most steps wait
 * first, so that the stretch listened to lies after the change.
 */
#include "host/base/Files.h"
#include "host/testing/Ear.h"
#include "sample/tour/frame/Tour.h"

using host::Ear;

STOP(sound, "music and clicks, a mill that is passed, a muffled world, a hasty voice, a film") {
  // Each sound has a tone that no other has.
  constexpr float kMusic = 147, kClick = 1250, kMill = 620, kHerald = 200, kBell = 1040;
  Ear ear;
  auto mill = [&](Ear::Side side = Ear::kBoth) { return ear.Level(kMill, 1, side); };
  auto music = [&] { return ear.Level(kMusic, 4); };

  tour.OpenShowcase("Sound");
  tour.Wait(3);
  tour.Check(music() > 0.005f, "the town's music plays");
  tour.Check(mill(Ear::kLeft) > 2 * mill(Ear::kRight), "the mill sounds from the left");
  tour.Picture("mill");
  tour.TapText("Left of mill");
  tour.Check(ear.Level(kClick, 0.1f) > 0.005f, "the button clicks");
  tour.Wait(3);
  tour.Check(mill(Ear::kRight) > 2 * mill(Ear::kLeft), "the mill sounds from the right");

  // The yardstick for the checks below, which ask for a share of it and not for a fixed loudness.
  float near = mill();
  tour.TapText("Rise");
  tour.Wait(3);
  tour.Check(mill() < 0.8f * near && mill() > 0.2f * near, "the mill fades as the camera rises");
  tour.TapText("Rise");
  tour.Wait(3);
  tour.Check(mill() < 0.1f * near, "the mill stops beyond its radius");
  // Back to where the yardstick was taken, or distance would count as muffling.
  tour.TapText("Left of mill");
  tour.Wait(3);

  tour.TapText("Muffle");
  tour.Wait(2);
  tour.Check(mill() < 0.5f * near, "the world sounds as from behind a door");
  tour.TapText("Muffle");
  tour.TapText("Volumes");
  tour.Wait(0.5f);
  host::Vec2 slider = tour.PointOf(tour.Node("UI-Settings.prefab", "Box/Music/Volume"));
  tour.Drag(slider, slider - host::Vec2(300, 0));
  tour.Picture("volumes");
  tour.TapText("Close");
  // The music is measured over 4 seconds, so after 5 nothing from before the slider moved is left
  // in it.
  tour.Wait(5);
  tour.Check(music() < 0.001f && mill() > 0.8f * near, "the music's slider leaves the mill alone");

  for (auto [button, seconds] : {std::pair{"Herald", 2.4f}, {"Hasty herald", 1.2f}}) {
    tour.TapText(button);
    // For 2.4 seconds, this listens at 2.3, while he still speaks. The second time is at 3.0, and
    // its half second begins at 2.5, just after his end.
    tour.Wait(seconds - 0.1f);
    tour.Check(ear.Level(kHerald, 0.5f) > 0.01f, "the herald speaks to his end at his own pitch");
    tour.Wait(0.7f);
    tour.Check(ear.Level(kHerald, 0.5f) < 0.005f, "the herald has ended in time");
  }

  tour.TapText("Film");
  tour.Until("the film's bell is heard", [&] { return ear.Level(kBell, 0.1f) > 0.05f; });
  tour.Wait(1);
  tour.Picture("film");
  tour.Check(ear.Level(kBell, 0.3f) > 0.02f, "the bell goes on ringing");
  tour.Until("the film has ended", [&] { return !tour.Node("UI-Film.prefab", "Box"); });
  tour.Wait(0.5f);
  tour.Check(ear.Level(kBell, 0.3f) < 0.005f, "its sound has ended with it");
  tour.TapText("Film");
  // Hearing the bell shows that the film runs; without that, the wait for its end could pass
  // before it has opened.
  tour.Until("the bell rings again", [&] { return ear.Level(kBell, 0.1f) > 0.05f; });
  tour.Until("the second film has ended", [&] { return !tour.Node("UI-Film.prefab", "Box"); });
  tour.LeaveShowcase();
  host::WriteFile(tour.File("mix.wav"), ear.AllAsWav());
}
