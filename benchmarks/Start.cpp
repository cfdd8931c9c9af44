/*
 * Measures the start of the real game and the allocations of its frames. For the start, the game
 * program runs as a child process against a local server of published content, and the times are
 * read from the log it leaves. For the allocations, the benchmark program calls itself again, so
 * that the game can run inside a fresh process whose allocations can be counted. Both use the same
 * settings, which are the packaged ones with the local server's addresses added.
 */
#include <algorithm>
#include <array>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "app/GameRun.h"
#include "benchmarks/Bench.h"
#include "game/GameState.h"
#include "host/base/Clock.h"
#include "host/base/Date.h"
#include "host/base/Files.h"
#include "host/base/Folders.h"
#include "host/base/Format.h"
#include "host/base/Text.h"
#include "host/objects/Loop.h"
#include "host/phone/Phone.h"
#include "host/testing/TempFolder.h"
#include "host/testing/TestServer.h"
#include "host/testing/Wait.h"
#include "host/window/Input.h"
#include "host/window/Window.h"
#include "resources/GameConfig.h"
#include "sample/server/game/GameServerProcess.h"

using SlgGame::GameConfig;
using SlgGame::GameState;
namespace fs = std::filesystem;

namespace {

// Found from the running executable, so the working directory doesn't matter: for
// /out/bin/benchmarks these are /out/bin and /out.
const fs::path kPrograms = fs::read_symlink("/proc/self/exe").parent_path(), kBuilt = kPrograms.parent_path();

// What a new player's device has, and the server of the sample's content.
struct World {
  World() {
    server.ServeFolder("/version/", kBuilt / "published/version");
    server.ServeFolder("/content/", kBuilt / "published/content");
  }
  std::string Settings() const {
    std::string packaged = host::ReadFile(kBuilt / "packaged/settings.json");
    // Cuts the object at its last brace and goes on with a comma, so the packaged settings must
    // hold at least one entry: {"A": 1} becomes {"A": 1, "ServerPatchInfoUrl": ...}.
    return packaged.substr(0, packaged.rfind('}')) + R"(, "ServerPatchInfoUrl": ")" + server.Url("/version/") +
           R"(", "RemoteCatalogUrl": ")" + server.Url("/content/") + R"("})";
  }
  host::TestServer server;
  host::TempFolder folder;
};

// An entry of the game's log, with the milliseconds from the start of the program.
struct Entry {
  int frame;
  double time;
  std::string text;
};

// Plays the real program once.
std::vector<Entry> Play(const World& world) {
  // The data folder belongs to the world and outlives the call, so a later run finds what an
  // earlier one stored there.
  host::WriteFile(world.folder / "settings.json", world.Settings());
  std::string command = host::Format("'{0}' --settings {1} --data {2} --frames 60 >{3} 2>&1", (kPrograms / "game").string(),
                                     world.folder / "settings.json", world.folder / "data", world.folder / "output");
  // The log's dates are compared with this, so the offset turns UTC into local time: 120 minutes
  // add 7,200,000 ms.
  int64_t start = host::Clock::UtcMilliseconds() + host::Clock::LocalOffsetMinutes() * 60'000;
  if (std::system(command.c_str())) throw std::runtime_error(host::ReadFile(world.folder / "output"));
  std::vector<Entry> entries;
  double clockBegan = 0;
  std::string log = host::ReadFile(world.folder / "data/log/important.log");
  for (std::string_view text : host::Split(log, "\n-----")) {
    Entry entry;
    host::Date date;
    // Nine values are stored; the number and DTime are read but, being starred, not counted. A
    // piece that doesn't begin like an entry gives fewer and is skipped.
    if (std::sscanf(std::string(text).c_str(), "%*d Frame:%d Time:%lf DTime:%*f DateTime: (%d/%d/%d %d:%d:%d %d)", &entry.frame,
                    &entry.time, &date.year, &date.month, &date.day, &date.hour, &date.minute, &date.second,
                    &date.millisecond) != 9)
      continue;
    // Time counts seconds on the game's own clock, so the first entry's date tells when that clock
    // began. If it is dated 400 ms after the launch and says 0.150, the clock began at 250, and a
    // later entry at 2.0 lies at 2,250 ms.
    if (entries.empty()) clockBegan = double(date.Milliseconds() - start) - entry.time * 1000;
    entry.time = clockBegan + entry.time * 1000;
    entry.text = text;
    entries.push_back(entry);
  }
  return entries;
}

}  // namespace

FACT("start of the program with warm content, milliseconds by step") {
  // Listed in the order they are reached, because the report subtracts each time from the next. An
  // empty text stands for the first entry past frame 1.
  constexpr std::pair<const char*, const char*> steps[] = {
      {"libraries and window", "Game Launch Time"},     {"launch screen", ""},  // what is first said after the first frame
      {"engine", "ZarnApplication.OnEngineReady"},      {"update check", "更新结束"},
      {"modules", "ZarnApplication.LaunchModules End"}, {"hot-update half and profiles", "GameInitMod.GameStartup End"},
      {"server list", "OnStateChanged: LOGIN"},
  };
  World world;
  Play(world);  // downloads the update
  std::vector<double> best;
  for (int round = 0; round < 3; ++round) {
    std::vector<Entry> entries = Play(world);
    std::vector<double> times;
    for (auto& [name, words] : steps) {
      // Each search begins at the first entry, so the earliest match counts.
      auto found = std::ranges::find_if(
          entries, [&](const Entry& entry) { return *words ? entry.text.find(words) != std::string::npos : entry.frame > 1; });
      if (found == entries.end()) throw std::runtime_error(std::string("The start didn't come to ") + name);
      times.push_back(found->time);
    }
    // A round is judged by its last step and kept whole, so the differences below come from one
    // run.
    if (best.empty() || times.back() < best.back()) best = times;
  }
  std::string text = host::Format("launch screen {0:F0}, server list {1:F0}", best[1], best.back());
  for (size_t i = 0; i < best.size(); ++i)
    text += host::Format("\n    {0:F0} {1}", best[i] - (i ? best[i - 1] : 0), steps[i].first);
  return text;
}

FACT("heap allocations in 100 frames of the running client") {
  constexpr const char* alone = "GAME_RUNS_ALONE";
  // The child is started with this variable set and so goes on below instead of starting another.
  if (!std::getenv(alone)) {
    // The game starts once a program, and others have used this one.
    host::TempFolder folder;
    // The quoted words are part of this fact's own name.
    std::string command = host::Format("{0}=1 '{1}' 'frames of the running client' >{2} 2>&1", alone,
                                       (kPrograms / "benchmarks").string(), folder / "said");
    if (std::system(command.c_str())) throw std::runtime_error(host::ReadFile(folder / "said"));
    std::string said = host::ReadFile(folder / "said");
    said.pop_back();  // the line's end
    // The child's result begins with these words, as put together below, and the last place they
    // occur cuts it from the rest of the output.
    return said.substr(said.rfind("server list"));
  }
  World world;
  sample::GameServer server;
  // The clock, folder and settings are in place before the game is created, so it starts with
  // them.
  host::Clock::DriveByHand();
  host::Folders::PersistentData(world.folder / "data");
  GameConfig::ReadSettings(world.Settings());
  GameConfig::TempURL = "127.0.0.1:" + std::to_string(server.port);
  host::Phone phone;
  host::Window::Open({.offScreen = true});
  auto until = [](int state) {
    // Runs one frame for each check, so the game moves on while it is waited for.
    if (!host::WaitFor([&] {
          host::Loop::Run(1, 1.0f / 60);
          return GameState::CurrentState() == state;
        }))
      throw std::runtime_error("the game doesn't start");
    host::Loop::Run(200, 1.0f / 60);  // until everything has come, and every text has had its longest words
  };
  auto frames = [] { return bench::AllocationsOf([] { host::Loop::Run(100, 1.0f / 60); }); };
  std::string text;
  {
    // The inner block ends the game before the window closes, while the phone, the server and the
    // folder still exist.
    SlgGame::GameRun game;
    until(GameState::LOGIN);
    text = host::Format("server list {0}", frames());
    until(GameState::NORMAL);
    // The land goes on loading for a while, and the server's marches come and go: hence the least and the middle of several.
    std::array<int64_t, 21> world;
    for (int64_t& count : world) count = frames();
    // Sorted, the first is the least and index 21 / 2 = 10 the middle one.
    std::ranges::sort(world);
    text += host::Format(", map at rest {0} (as a rule {1})", world[0], world[world.size() / 2]);
  }
  host::Window::Close();
  return text;
}
