/*
 * Reads the command line, then runs the game frame by frame until it is asked to quit, and takes
 * it down in a fixed order. The exit code is 0 after a good run, 1 when the picture can't be saved
 * or an exception gets out, and 2 for wrong options.
 */
#include <charconv>
#include <cstdio>
#include <optional>
#include <string_view>

#include "app/GameRun.h"
#include "game/launch/ResSyncLoading.h"
#include "host/base/Files.h"
#include "host/base/Folders.h"
#include "host/base/Log.h"
#include "host/draw/Graphics.h"
#include "host/objects/Loop.h"
#include "host/objects/Object.h"
#include "host/phone/Phone.h"
#include "host/sound/Mixer.h"
#include "host/window/Window.h"
#include "resources/GameConfig.h"

using namespace host;

namespace {

struct Options {
  int frames = 0;  // 0: until the player quits
  std::string picture, settings;
};

bool Read(int count, char** words, Options& options) {
  // Words come in pairs, so a last name without a value reads as empty and is refused.
  for (int i = 1; i < count; i += 2) {
    std::string_view name = words[i], value = i + 1 < count ? words[i + 1] : "";
    if (value.empty()) return false;
    // The number must use up the whole value: "12x" is refused, and so are 0 and negative counts.
    if (name == "--picture") options.picture = value;
    else if (name == "--settings") options.settings = value;
    else if (name == "--data") Folders::PersistentData(std::string(value));
    else if (name != "--frames" || std::from_chars(value.begin(), value.end(), options.frames).ptr != value.end() ||
             options.frames < 1)
      return false;
  }
  return true;
}

int Play(const Options& options) {
  if (!options.settings.empty()) SlgGame::GameConfig::ReadSettings(ReadFile(options.settings), options.settings);
  Phone phone;
  SlgGame::ResSyncLoading::ReadAhead();  // while the window opens
  Window::Open({.title = "Castle"});
  if (Window::OffScreen()) Console::Write(LogType::Log, "Without a display the game plays off screen");
  Mixer::OpenAhead(!Window::OffScreen());
  // Optional, so that the game can be destroyed below while the window is still open.
  std::optional<SlgGame::GameRun> game(std::in_place);
  bool saved = true;
  for (int frame = 1; !Application::QuitAsked(); ++frame) {
    Window::Frame();
    // Frames count from 1, so the default 0 never matches. The picture is taken between drawing
    // the frame and showing it.
    if (frame == options.frames) {
      Application::Quit();
      if (!options.picture.empty()) saved = Graphics::Capture().SavePng(options.picture);
    }
    Window::Show();
  }
  game.reset();
  Window::Close();
  // Pending destroys run first, or their objects would still be there for the leak report.
  RunDestroys();
  Object::ReportLeaks();
  if (!saved) Console::Write(LogType::Error, "The picture can't be written to " + options.picture);
  return saved ? 0 : 1;
}

}  // namespace

int main(int count, char** words) {
  try {
    Options options;
    if (Read(count, words, options)) return Play(options);
    std::fprintf(stderr,
                 "game [--settings FILE] [--data FOLDER] [--frames COUNT] [--picture FILE]\n"
                 "    plays so many frames, then leaves the last picture; keeps what it downloads and stores in FOLDER\n");
    return 2;
  } catch (...) {
    Console::WriteException(std::current_exception());
    return 1;
  }
}
