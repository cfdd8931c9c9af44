#pragma once
// Times the frames that are played while it lives: each as a whole, and all together by subsystem.
#include <map>
#include <string>
#include <vector>

#include "host/base/Profiler.h"

namespace bench {

class FrameTimes : host::Profiler {
 public:
  // On one core it counts the time in which the system runs the main thread, which a busy machine troubles far less.
  enum Cores { All, One };
  explicit FrameTimes(Cores cores);
  ~FrameTimes();

  // Milliseconds.
  double Mean() const;
  double Worst() const;

  struct Share {
    std::string name;
    double milliseconds = 0;  // of the mean frame
    std::vector<Share> parts;
  };
  std::vector<Share> Subsystems() const { return Shares(all_, double(frames_.size())); }  // the dearest first, as their parts
  std::vector<Share> SubsystemsOfWorst() const { return Shares(worst_, 1); }

 private:
  using Times = std::vector<std::pair<const char*, double>>;

  void Begin(const char* name) override;
  void End() override;
  double IntoFrame() const override { return open_.empty() ? 0 : (Now() - began_) / 1e3; }
  double Now() const;
  void Charge();
  static std::vector<Share> Shares(const Times& times, double frames);

  const Cores cores_;
  const int threads_;
  double began_ = 0, last_ = 0;
  std::vector<size_t> open_;  // places in `now_`
  Times now_, all_, worst_;
  std::vector<double> frames_;
};

}  // namespace bench
