#pragma once
#include <cstdlib>
#include <iostream>
#include <string>

// The main function of fuzzers that play a random history for each seed. `play(seed)` returns the history and what was wrong at
// its end, or nothing where all was sound.
template <class Play>
int PlaySeeds(int count, char** words, const Play& play) {
  if (count != 3) return std::cerr << words[0] << " FIRST LAST\n", 2;
  bool failed = false;
  for (int seed = std::atoi(words[1]); seed <= std::atoi(words[2]); ++seed) {
    const std::string wrong = play(seed);
    std::cout << "seed " << seed << (wrong.empty() ? ": sound" : ": FAILED\n" + wrong) << std::endl;
    failed |= !wrong.empty();
  }
  return failed;
}
