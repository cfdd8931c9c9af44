#pragma once
// For mixers: something that timelines change while they play, and as what it goes back.
#include <memory>
#include <vector>

#include "host/base/Ref.h"

namespace host {

// Timelines that have the same thing at once share one loan, which remembers it as it was before the first of them.
template <class Thing, class Looks>
struct Loan {
  const Ref<Thing> thing;
  Looks own;

  static std::shared_ptr<Loan> Of(Thing& thing, const Looks& now) {
    static std::vector<std::weak_ptr<Loan>> all;
    std::erase_if(all, [](const auto& one) { return one.expired(); });
    for (const auto& one : all)
      if (auto loan = one.lock(); loan->thing.get() == &thing) return loan;
    auto loan = std::make_shared<Loan>(Loan{&thing, now});
    all.emplace_back(loan);
    return loan;
  }
  // The last of them gives it its own looks back.
  template <class Give>
  static void End(std::shared_ptr<Loan>& held, Give give) {
    const auto loan = std::exchange(held, nullptr);
    if (loan.use_count() == 1 && loan->thing) give(*loan->thing, loan->own);
  }
};

}  // namespace host
