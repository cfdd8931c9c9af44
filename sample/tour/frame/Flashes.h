#pragma once
// Looks through all pictures of a stop for what shows for a few frames only: what comes and goes, what jumps, and what stands in for
// something else. Finds are for a person to judge; a shot or a spark flashes rightly.
#include <deque>
#include <string>
#include <vector>

#include "host/draw/Picture.h"

namespace sample {

class Flashes {
 public:
  explicit Flashes(std::string pictures) : pictures_(std::move(pictures)) {}

  // The picture of each frame. A find is told in the log, and left as <stop>-flash<frame>.png: before, meanwhile and after.
  void See(host::Picture picture);

 private:
  struct Shot {
    host::Picture picture;
    std::vector<host::Vec3> cells;  // its colours, row by row
  };
  bool FlashedFor(size_t frames) const;

  const std::string pictures_;
  std::deque<Shot> shots_;
};

}  // namespace sample
