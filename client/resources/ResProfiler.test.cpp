/*
 * Checks what the profilers and the resource logger report, moving the clock and the graphics
 * memory by hand where exact numbers are compared. The tests work on static or singleton state,
 * which outlives each of them.
 */
#include "resources/ResProfiler.h"

#include <filesystem>

#include "host/base/Clock.h"
#include "host/base/Folders.h"
#include "host/base/LogLines.h"
#include "host/device/MemoryUse.h"
#include "host/testing/TempFolder.h"
#include "resources/ResourceProfiler.h"

using namespace Velkin::Resources::Standard;
using testing::HasSubstr;

namespace {

// 10 ms and 30 ms make 40 ms in all and 20 ms on average; twice 1024 bytes make 2.0 KB. An end
// finds its beginning by the finished text, so "Load {0}" with "town" matches "Load town".
TEST(ResProfiler, RunsOfOneNameAddUpTheirTimeAndMemory) {
  host::LogLines log;
  host::Clock::DriveByHand();
  for (double seconds : {0.01, 0.03}) {
    ResProfiler::BeginEvent("Load {0}", "town");
    host::Clock::Advance(seconds);
    host::MemoryUse::AddGraphics(1024);
    ResProfiler::EndEvent("Load town");
  }
  // After the last end, so the event's 2.0 KB must not shrink.
  host::MemoryUse::AddGraphics(-2048);
  host::Clock::DriveByItself();
  std::string text;
  ResProfiler::DumpSimple(text);
  EXPECT_THAT(text, HasSubstr("[1]Load town: 20.00ms/40.00ms, Times: 2, GMM: 2.0 KB/"));
  ResProfiler::EndEvent("{never}");
  EXPECT_THAT(log.Take(), HasSubstr("Has not BeginSample Event {never}"));
}

TEST(ResProfiler, ADumpThatCantBeWrittenThrows) {
  host::TempFolder folder;
  host::Folders::PersistentData(folder / "data");
  ResProfiler::BeginEvent("Load");
  ResProfiler::EndEvent("Load");
  EXPECT_NO_THROW(ResProfiler::DumpLog());
  std::filesystem::remove_all(folder / "data/ResLog");
  // Taking away permissions wouldn't stop a test that runs as root.
  std::filesystem::create_directory_symlink("/proc/self", folder / "data/ResLog");  // where nobody can make files
  EXPECT_THROW(ResProfiler::DumpLog(), std::runtime_error);
}

// Upper case makes no difference to the extension, but a.b.png with its two dots goes under None.
// The empty name gets no line.
TEST(ResLogger, MissingNamesAreListedByKindAndOnce) {
  for (const char* name : {"ui/icon.PNG", "a.b.png", "plain", "ui/icon.PNG", ""}) ResLogger::AddMissingResource(name);
  std::string text;
  ResLogger::PrintMissingInfo(text);
  EXPECT_EQ(text, "Missing Resource Type : Texture\nui/icon.PNG\nMissing Resource Type : None\na.b.png\nplain\n");
}

TEST(ResourceProfiler, ASampleEndsOnceAndNotInItsSuccessorsPlace) {
  using namespace Velkin::Resources::Profiler;
  host::Clock::DriveByHand();
  auto& profiler = ResourceProfiler::Instance();
  EXPECT_EQ(profiler.GetTimeStamp(), 0);
  profiler.enabled = true;
  Velkin::Common::ValueTypeRingBuffer<EventSample> samples(2);
  samples.Add({.StartTime = profiler.GetTimeStamp()});
  EventSampleHandle handle{samples.GetElementReference(0)};
  // The second End comes another 0.5 s later and would make it 100,000 if it overwrote the first.
  for (int i = 0; i < 2; ++i) {
    host::Clock::Advance(0.5);
    handle.End();
  }
  EXPECT_NEAR(samples.GetRef(0).EndTime - samples.GetRef(0).StartTime, 50'000, 1);
  // Two more push the first sample out of a ring of two; the handle must then leave its
  // successor's EndTime at 0.
  samples.Add({});
  samples.Add({});
  handle.End();
  EXPECT_EQ(samples.GetRef(1).EndTime, 0);
  profiler.enabled = false;
}

}  // namespace
