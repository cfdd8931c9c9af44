#pragma once
#include <cstdlib>
#include <iostream>
#include <random>
#include <string>
#include <vector>

#include "host/base/Format.h"

// What may happen next in a history, and how often beside the others. It may need to know whom it happens to.
template <class History, class... Whom>
class Chance {
 public:
  using Move = void (History::*)();
  using MoveOf = void (History::*)(Whom...);

  constexpr Chance(int weight, MoveOf move, bool marked = false) : weight(weight), marked(marked), moveOf_(move) {}
  constexpr Chance(int weight, Move move, bool marked = false)
    requires(sizeof...(Whom) > 0)
      : weight(weight), marked(marked), move_(move) {}
  void Take(History& history, Whom... whom) const { move_ ? (history.*move_)() : (history.*moveOf_)(whom...); }

  int weight;
  bool marked;  // tells some moves from the others, as its history needs it

 private:
  Move move_ = nullptr;
  MoveOf moveOf_ = nullptr;
};

// The dice of a random history, and what it tells of its steps.
class RandomHistory {
 public:
  explicit RandomHistory(int seed = 0) : random_(unsigned(seed)) {}

  std::string told;

 protected:
  int Below(int end) { return int(random_() % unsigned(end)); }
  bool Maybe() { return Below(2); }
  template <class T, size_t N>
  const T& Any(const T (&choices)[N]) {
    return choices[Below(N)];
  }
  // One of them, the more often the greater its weight.
  template <class Chance, size_t N>
  const Chance& Draw(const Chance (&chances)[N]) {
    int all = 0;
    for (const Chance& chance : chances) all += chance.weight;
    int dice = Below(all);
    const Chance* drawn = chances;
    while (dice >= drawn->weight) dice -= drawn++->weight;
    return *drawn;
  }
  template <class... Args>
  void Tell(std::string_view format, const Args&... args) {
    told += "  " + host::Format(format, args...) + "\n";
  }

  std::mt19937 random_;
};

// The main function of fuzzers that play a random history for each seed. `play(seed)` returns the history and what was wrong at
// its end, or nothing where all was sound.
template <class Play>
int PlaySeeds(int count, char** words, const Play& play) {
  if (count != 3) {
    std::cerr << words[0] << " FIRST LAST\n";
    return 2;
  }
  bool failed = false;
  for (int seed = std::atoi(words[1]); seed <= std::atoi(words[2]); ++seed) {
    const std::string wrong = play(seed);
    std::cout << "seed " << seed << (wrong.empty() ? ": sound" : ": FAILED\n" + wrong) << std::endl;
    failed |= !wrong.empty();
  }
  return failed;
}

// What is wrong at the end of a history, told without the steps that it takes no part in. `play` gets those that it may take; each
// step needs dice of its own, so that one may be left out without changing the others.
template <class Play>
std::string PlayShortest(int steps, const Play& play) {
  std::vector<bool> taken(size_t(steps), true);
  std::string wrong = play(taken);
  for (size_t step = taken.size(); !wrong.empty() && step-- > 0;) {
    taken[step] = false;
    if (std::string still = play(taken); still.empty()) taken[step] = true;
    else wrong = still;
  }
  return wrong;
}

// What `history.Play(steps...)` says was wrong, after what has happened.
template <class History, class... Steps>
std::string PlayHistory(int seed, const Steps&... steps) {
  History history(seed);
  const std::string wrong = history.Play(steps...);
  return wrong.empty() ? wrong : history.told + wrong;
}

// The main functions of fuzzers that have such histories, with steps that may be left out or without.
template <class History>
int PlayHistories(int count, char** words, int length) {
  return PlaySeeds(count, words, [length](int seed) {
    return PlayShortest(length, [seed](const std::vector<bool>& steps) { return PlayHistory<History>(seed, steps); });
  });
}
template <class History>
int PlayHistories(int count, char** words) {
  return PlaySeeds(count, words, [](int seed) { return PlayHistory<History>(seed); });
}
