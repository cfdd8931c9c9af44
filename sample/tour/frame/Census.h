#pragma once
// What the running game holds, counted. Taking it changes nothing in the game.
#include <cstdint>
#include <functional>
#include <map>
#include <string>

namespace sample {

class Census {
 public:
  enum Kind {
    SceneObjects,
    Assets,
    MapObjects,
    Entities,
    AssetHandles,
    Timers,
    Listeners,
    Threads,
    Files,
    GraphicsKB,
    HeapKB,
    kKinds
  };
  static const char* NameOf(Kind kind);

  static Census Take();

  int64_t Sum(Kind kind) const;
  // "2 more listeners (Net::OnClose), ...": all that has grown, but for memory and for what is made once and kept (the table in
  // Census.cpp). Empty where nothing has.
  std::string Leaks(const Census& since) const;

 private:
  std::map<std::string, int64_t> counts_[kKinds];  // by where they are
};

// The client's static events, with the number of handlers of each; `events.py` writes it.
void ForEachEvent(const std::function<void(const char* name, size_t handlers)>& visit);

}  // namespace sample
