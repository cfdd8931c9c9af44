/*
 * Gives a random history cut-scenes to disturb: it finds the directors that are active now, draws
 * one of them, and pauses, resumes or moves it, telling the step before it is done.
 */
#pragma once
#include "fuzz/Seeds.h"
#include "host/objects/GameObject.h"
#include "host/objects/LivingObjects.h"
#include "host/timeline/PlayableDirector.h"

// A history of cut-scenes, and of what may become of one on its way.
class DirectorsHistory : public RandomHistory {
 protected:
  static std::vector<host::PlayableDirector*> Directors() {
    std::vector<host::PlayableDirector*> found;
    for (host::Object* thing : host::LivingObjects::All())
      if (auto* director = dynamic_cast<host::PlayableDirector*>(thing); director && director->gameObject()->ActiveInHierarchy())
        found.push_back(director);
    return found;
  }
  // Null when no director is active; Below isn't asked then, as an empty range has no number.
  host::PlayableDirector* AnyDirector() {
    std::vector<host::PlayableDirector*> directors = Directors();
    return directors.empty() ? nullptr : directors[size_t(Below(int(directors.size())))];
  }

  void Pause(host::PlayableDirector& director) {
    Tell("{0} pauses", director.Name());
    director.Pause();
  }
  void Resume(host::PlayableDirector& director) {
    Tell("{0} goes on", director.Name());
    director.Resume();
  }
  void Jump(host::PlayableDirector& director) {
    // In tenths of a second: a draw of 17 gives 1.7, and 2.9 is the last.
    const double time = Below(30) / 10.0;
    Tell("{0} jumps to {1}", director.Name(), time);
    director.Time(time);
  }
};
