#include "sample/hotfix/map/News.h"

#include "host/base/Clock.h"

using host::Clock;

namespace SlgGame::Hotfix {
namespace {

struct Line {
  std::string text;
  double until = 0;

  std::string_view Shown() const { return Clock::RealTime() < until ? std::string_view(text) : ""; }
};
Line news, tip;

struct {
  const char* key = nullptr;
  std::string text;
} task;

}  // namespace

void News::Tell(std::string text) { news = {std::move(text), Clock::RealTime() + 12}; }
void News::Tip(std::string text) { tip = {std::move(text), Clock::RealTime() + 2.5}; }

void News::TakeBack(std::string_view text) {
  if (news.text == text) news = {};
}

void News::Task(const char* key) {
  news = {};
  task = {key, key ? Lang::Get(key) : ""};
}
bool News::HasTask() { return task.key; }
void News::Clear() {
  tip = {};
  Task(task.key);
}

std::string_view News::Shown() { return news.Shown().empty() ? task.text : news.Shown(); }
std::string_view News::ShownTip() { return tip.Shown(); }

}  // namespace SlgGame::Hotfix
