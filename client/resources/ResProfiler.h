#pragma once
#include <string>
#include <string_view>

#include "host/base/Format.h"

namespace Velkin::Resources::Standard {

// Times of named steps, for the reports of the resource manager. Samples are only taken while sampling is on, and listed
// together by the first word of their name; events always, and listed one by one. Main thread only.
class ResProfiler {
 public:
  static void InitDebugSettings();  // as the last run left it
  static bool EnableSample() { return mEnableSample; }
  static void EnableSample(bool enable);

  template <class... Args>
  static void BeginSample(std::string_view name, const Args&... args) {
    if (mEnableSample) Begin(host::Format(name, args...), false);
  }
  template <class... Args>
  static void EndSample(std::string_view name, const Args&... args) {
    if (mEnableSample) End(host::Format(name, args...));
  }
  static void BeginEvent(std::string_view name) { Begin(std::string(name), true); }
  static void EndEvent(std::string_view name) { End(std::string(name)); }

  static void DumpSimple(std::string& text);
  static void Dump(std::string& text);
  static void DumpLog();  // into a file of its own

 private:
  static void Begin(const std::string& name, bool isEvent);
  static void End(const std::string& name);
  static bool mEnableSample;
};

}  // namespace Velkin::Resources::Standard
