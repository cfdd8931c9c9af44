#pragma once
// What the stop `widgets` does on one page of the gallery. The page is open by then, and `screen` is its name:
//
//   PAGE(2, "Badges") { tour.Tap(screen, "Page/Mail/Mark"); ... tour.Picture("badges"); }
#include <map>

#include "host/objects/GameObject.h"
#include "sample/tour/frame/Tour.h"

namespace sample {

struct Page {
  std::string title;
  void (*play)(Tour&, const std::string& screen);
  static std::map<int, Page>& All();
};

#define PAGE(number, title)                                                                                          \
  static void Play(sample::Tour& tour, const std::string& screen);                                                   \
  [[maybe_unused]] static const bool listed = sample::Page::All().emplace(number, sample::Page{title, Play}).second; \
  static void Play(sample::Tour& tour, [[maybe_unused]] const std::string& screen)

}  // namespace sample
