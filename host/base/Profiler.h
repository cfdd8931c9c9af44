#pragma once
// Tells whoever measures a frame which stretch of it runs: a step of the loop, a module, a system. Stretches nest. While nobody
// measures, marking one costs a comparison.
#include <typeinfo>

namespace host {

class Profiler {
 public:
  static constinit thread_local Profiler* Current;  // set between frames

  // The name lasts as long as the code that gave it; that of a class is as typeid has it.
  virtual void Begin(const char* name) = 0;
  virtual void End() = 0;
  // A clock that is driven by hand stands still within a frame, so that no budget of time runs out. It runs on by these seconds.
  virtual double IntoFrame() const = 0;

 protected:
  ~Profiler() = default;
};

class Profiled {
 public:
  explicit Profiled(const char* name) {
    if (Profiler::Current) Profiler::Current->Begin(name);
  }
  explicit Profiled(const std::type_info& worker) : Profiled(worker.name()) {}
  ~Profiled() {
    if (Profiler::Current) Profiler::Current->End();
  }
  Profiled(const Profiled&) = delete;
};

}  // namespace host
