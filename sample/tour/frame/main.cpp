// Plays one stop of the tour; sample/play starts it with its servers. Without arguments it lists the stops.
//   tour STOP[@SECOND] PICTURES SETTINGS DATA TIME [PROCESS INPUT]...
#include <cstdio>
#include <cstdlib>

#include "host/base/Clock.h"
#include "host/base/Files.h"
#include "host/base/Folders.h"
#include "host/base/Random.h"
#include "resources/GameConfig.h"
#include "sample/tour/frame/Tour.h"

using namespace sample;

int main(int count, char** words) {
  auto& stops = Stop::All();
  std::ranges::sort(stops, {}, &Stop::name);
  const std::string asked = count < 6 ? "" : words[1];
  const size_t at = asked.find('@');
  auto stop = std::ranges::find(stops, asked.substr(0, at), &Stop::name);
  if (stop == stops.end()) {
    for (const Stop& one : stops) std::printf("%-10s %s%s\n", one.name.c_str(), one.byHand ? "(by hand) " : "", one.about.c_str());
    return count > 1;
  }

  std::setvbuf(stdout, nullptr, _IOLBF, 0);  // the log of a crash is whole
  SlgGame::GameConfig::ReadSettings(host::ReadFile(words[3]));
  host::Folders::PersistentData(words[4]);
  host::Folders::TemporaryCache(std::string(words[4]) + "/cache");
  host::Clock::DriveByHand(std::atoll(words[5]));
  host::Random::Seed(1);
  Backstage backstage;
  for (int i = 6; i + 1 < count; i += 2) backstage.AddServer(std::atoi(words[i]), std::atoi(words[i + 1]));

  Tour tour(words[2] + ("/" + asked), backstage);
  if (at != asked.npos) tour.cutsAt = std::atof(&asked[at + 1]);
  try {
    stop->play(tour);
    tour.End();
  } catch (const std::exception& error) {
    std::printf("tour: at %.1f s, %s\n", double(host::Clock::RealTime()), error.what());
    std::fflush(stdout);
    try {
      tour.cutsAt.reset();
      tour.Announce("");
      tour.Picture("failed");
    } catch (const std::exception&) {
    }
    std::_Exit(1);  // a game that was left in mid-step needn't end in order
  }
}
