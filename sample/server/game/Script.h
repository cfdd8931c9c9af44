#pragma once
// What a file in scripts/ can hold; each has `world` at hand.
//   AT_START(1) { ... }               fills the map; lower numbers first
//   ON(CSMapMarker) { ... }           answers the `request` of a `viewer`
//   CUE("castle.burn") { ... }        happens when the tour or a story says so
//   STORY(40, {2, "a"}, {9, "b"});    for a player without the tour: cues at their seconds, again every 40
#include "sample/server/game/World.h"

namespace sample {

struct Scripts {
  struct Story {
    double seconds;
    std::vector<std::pair<double, const char*>> cues;
  };
  std::multimap<int, void (*)(World&)> starts;
  // The ids of messages are known only once protobuf has started.
  std::vector<std::pair<const google::protobuf::Descriptor* (*)(), bool (*)(World&, Viewer&, std::span<const uint8_t>)>> answers;
  std::map<std::string, void (*)(World&)> cues;
  std::vector<Story> stories;

  static Scripts& All();

  template <class Request, void (*Answer)(World&, Viewer&, const Request&)>
  static bool Read(World& world, Viewer& viewer, std::span<const uint8_t> body) {
    Request request;
    return request.ParseFromArray(body.data(), int(body.size())) && (Answer(world, viewer, request), true);
  }
};

}  // namespace sample

#define SCRIPT_JOIN(name, line) name##line
#define SCRIPT_NAME(name, line) SCRIPT_JOIN(name, line)
#define SCRIPT_STEP SCRIPT_NAME(Step, __LINE__)
#define SCRIPT_LIST(...) \
  [[maybe_unused]] static const bool SCRIPT_NAME(listed, __LINE__) = (sample::Scripts::All().__VA_ARGS__, true)
#define SCRIPT_IN(list, key)                   \
  static void SCRIPT_STEP(sample::World&);     \
  SCRIPT_LIST(list.emplace(key, SCRIPT_STEP)); \
  static void SCRIPT_STEP([[maybe_unused]] sample::World& world)

#define AT_START(order) SCRIPT_IN(starts, order)
#define CUE(name) SCRIPT_IN(cues, name)
#define STORY(seconds, ...) SCRIPT_LIST(stories.push_back({seconds, {__VA_ARGS__}}))
#define ON(Request)                                                                                       \
  static void SCRIPT_STEP(sample::World&, sample::Viewer&, const Request&);                               \
  SCRIPT_LIST(answers.emplace_back(Request::descriptor, sample::Scripts::Read<Request, SCRIPT_STEP>));    \
  static void SCRIPT_STEP([[maybe_unused]] sample::World& world, [[maybe_unused]] sample::Viewer& viewer, \
                          [[maybe_unused]] const Request& request)
