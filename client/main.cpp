#include <charconv>
#include <cstdio>
#include <string_view>

#include "client/SampleScene.h"
#include "host/assets/AssetBundle.h"
#include "host/base/Log.h"
#include "host/draw/Graphics.h"
#include "host/objects/Loop.h"
#include "host/objects/Object.h"
#include "host/objects/Scene.h"
#include "host/phone/Phone.h"
#include "host/window/Window.h"

using namespace host;

namespace {

struct Options {
  int frames = 0;  // 0: until the player quits
  std::string picture;
};

bool Read(int count, char** words, Options& options) {
  for (int i = 1; i < count; i += 2) {
    std::string_view name = words[i], value = i + 1 < count ? words[i + 1] : "";
    if (name == "--picture" && !value.empty()) options.picture = value;
    else if (name != "--frames" || std::from_chars(value.begin(), value.end(), options.frames).ptr != value.end() ||
             options.frames < 1)
      return false;
  }
  return true;
}

int Play(const Options& options) {
  Phone phone;
  Window::Open({.title = "Castle"});
  LoadSampleScene();
  bool saved = true;
  for (int frame = 1; !Application::QuitAsked(); ++frame) {
    Window::Frame();
    if (frame == options.frames) {
      Application::Quit();
      if (!options.picture.empty()) saved = Graphics::Capture().SavePng(options.picture);
    }
    Window::Show();
  }
  Application::Quitting()();
  Scene::UnloadAll();
  CloseSampleScene();
  AssetBundle::UnloadAll();
  Window::Close();
  RunDestroys();
  Object::ReportLeaks();
  if (!saved) Console::Write(LogType::Error, "The picture can't be written to " + options.picture);
  return saved ? 0 : 1;
}

}  // namespace

int main(int count, char** words) {
  Options options;
  if (!Read(count, words, options)) {
    std::fprintf(stderr, "game [--frames COUNT] [--picture FILE]    play so many frames, then leave the last picture\n");
    return 2;
  }
  try {
    return Play(options);
  } catch (...) {
    Console::WriteException(std::current_exception());
    return 1;
  }
}
