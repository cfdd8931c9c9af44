/*
 * Writes the important log and echoes its entries to the console. InitImportantLog opens a fresh
 * file and writes the device header as first entry; LogImportant then appends until
 * CloseImportantLog. The file, the counter and the time of the last entry are shared under one
 * mutex, which is released before the console is called. Entries made while no file is open go
 * nowhere.
 */
#include "util/D2.h"

#include <filesystem>
#include <fstream>
#include <mutex>

#include "facade/ZDebug.h"
#include "host/base/Clock.h"
#include "host/base/Date.h"
#include "host/base/Strings.h"
#include "host/device/Device.h"
#include "host/device/Screen.h"
#include "util/CommonUtil.h"

using host::Format;

namespace SlgGame {
namespace {

// Guards file, counter and lastTime. It isn't recursive, so nothing that may log can be called
// while it is held.
std::mutex lock;
std::ofstream file;
int counter = 0;
double lastTime = 0;

std::string Header() {
  const host::Device& device = host::Device::Current();
  std::string text = "Game Launch Time: " + host::Date::Now().Stamp();
  text += Format("\nPlatform: {0} AppVer:{1} EngineVer:{2} Appidentifier:{3} isDebug:{4}",
                 device.platform == host::Platform::Desktop   ? "Desktop"
                 : device.platform == host::Platform::Android ? "Android"
                                                              : "IPhone",
                 device.applicationVersion, device.engineVersion, device.applicationId, Facade::ZDebug::IsDebug);
  text += "\nDevice: " + device.name + " " + device.model;
  text += "\nSys: " + device.operatingSystem;
  text += Format("\nMem: {0}M Graph Mem: {1}M", device.systemMemory, device.graphicsMemory);
  text += Format("\nGraphics: {0} {1} {2} {3}", device.graphicsName, device.graphicsVendor, device.graphicsVersion,
                 device.graphicsType);
  text += Format("\nCPU: {0} {1}Core {2}MHZ", device.processor, device.processorCount, device.processorMhz);
  text += Format("\nScreen: {0}x{1} DPI={2}", host::Screen::Width(), host::Screen::Height(), host::Screen::Dpi());
  return text;
}

}  // namespace

std::atomic<bool> D2::Enable{true};
float D2::LaunchStartTime, D2::LaunchOverTime, D2::LogingStartTime, D2::LoginOverTime, D2::EnteringOverTime;

void D2::InitImportantLog() {
  {
    // The inner block ends the lock before the header is logged, because LogImportant takes it
    // again.
    std::lock_guard guard(lock);
    std::filesystem::path folder = CommonUtil::GetLocalStoragePath() + "/log";
    std::error_code error;
    std::filesystem::create_directories(folder, error);
    // Truncates what the previous run left. Assigning also closes a file that is still open from
    // an earlier call.
    file = std::ofstream(folder / "important.log", std::ios::trunc);
    file << host::kByteOrderMark;
    if (!file.is_open()) {
      host::Console::Write(host::LogType::Error, "InitImportantLog Ex: can't write to " + folder.string());
      return;
    }
  }
  LogImportant(Header());
}

void D2::LogImportant(const std::string& content, host::LogType consoleLogType) {
  if (!Enable) return;
  {
    std::lock_guard guard(lock);
    // Without an open file the entry is left out of the console as well.
    if (!file.is_open()) return;
    double now = host::Clock::RealTimeNow();
    // DTime is the distance to the previous entry: entries at 2.0 and 2.5 s show 0.5 for the
    // second. The first one is measured from 0. std::endl flushes, so an entry is handed over
    // before the caller goes on.
    file << Format("\n-----{0}\nFrame:{1} Time:{2:F6} DTime:{3:F6} DateTime: ({4})\n", ++counter, host::Clock::FrameCount(), now,
                   now - lastTime, host::Date::Now().Stamp())
         << content << std::endl;
    lastTime = now;
  }
  // Whoever listens to the console may write here in turn.
  using host::LogType;
  // Exceptions are shown as errors and asserts as warnings; a type beyond Exception reaches the
  // file alone.
  LogType shown = consoleLogType == LogType::Exception ? LogType::Error
                  : consoleLogType == LogType::Assert  ? LogType::Warning
                                                       : consoleLogType;
  if (consoleLogType <= LogType::Exception) host::Console::Write(shown, content);
}

void D2::CloseImportantLog() {
  std::lock_guard guard(lock);
  // The empty stream replaces the open one, which closes the file; later entries are then dropped
  // until the next InitImportantLog.
  file = {};
}

void D2::PrintLaunchTime() {
  LogImportant(Format("[Launch] LaunchStartTime={0}, LaunchOverTime={1}, DT={2}", LaunchStartTime, LaunchOverTime,
                      LaunchOverTime - LaunchStartTime));
  LogImportant(Format("[Login] LoginStateTime={0}, LoginOverTime={1}, DT={2}", LogingStartTime, LoginOverTime,
                      LoginOverTime - LogingStartTime));
  // Entering has no start time of its own: it begins where the login ended.
  LogImportant(Format("[Entering] EnteringStartTime={0} EnteringOverTime={1}, DT={2}", LoginOverTime, EnteringOverTime,
                      EnteringOverTime - LoginOverTime));
}

}  // namespace SlgGame
