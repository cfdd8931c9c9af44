/*
 * Tells the program about its device, version, storage path and main thread, keeping answers from
 * the platform helpers in function statics.
 */
#include "host/base/Folders.h"
#include "host/device/Device.h"
#include "host/device/Preferences.h"
#include "host/device/Screen.h"
#include "platform/SDKUtils.h"
#include "platform/Unuidgetter.h"
#include "util/CommonUtil.h"
#include "util/threads/Thread.h"

namespace SlgGame {

std::string CommonUtil::PlayerAccount;
int64_t CommonUtil::PlayerCharacterId = 0;
int CommonUtil::PlayerServerId = 0;
int CommonUtil::EngineMainThread = 0;
int CommonUtil::PlayerInfo::MainTaskId = 0;
int CommonUtil::PlayerInfo::MainTaskState = 0;

const std::string& CommonUtil::deviceCode() {
  static std::string code;
  // Memory first, then the preferences, then a new UID, which is stored so that later runs find
  // the same code. An empty code is asked for again on the next call.
  if (code.empty()) code = host::Preferences::GetString(DEVICE_CODE);
  if (code.empty()) {
    code = ZarnThird::Unuidgetter::GetUID();
    host::Preferences::SetString(DEVICE_CODE, code);
  }
  return code;
}

const std::string& CommonUtil::BundleVersion() {
  static std::string version;
  if (version.empty()) version = ZarnThird::Unuidgetter::GetBundleVersion();
  return version;
}

bool CommonUtil::IsAndroidSimulator() {
  // The platform is checked first, so the SDK is asked only on Android, and only once.
  static const bool simulator =
      host::Device::Current().platform == host::Platform::Android && ZarnThird::SDKUtils::Inst().SDKIsSimulator();
  return simulator;
}

void CommonUtil::OpenWithDefaultApp(const std::string&) {
  throw std::logic_error("OpenWithDefaultApp is not supported on this platform.");
}

void CommonUtil::GetScreenSize(int& w, int& h) {
  w = host::Screen::Width();
  h = host::Screen::Height();
}
const std::string& CommonUtil::GetLocalStoragePath() { return host::Folders::PersistentData(); }
// EngineMainThread starts at 0, so this means something only after the main thread's ID has been
// stored there.
bool CommonUtil::IsRunInMainThread() { return Utils::Thread::CurrentThreadID() == EngineMainThread; }

void ProfilerUtils::EnableProfilerMobile(bool enable) { host::Preferences::SetInt(PrefsKey, enable); }

}  // namespace SlgGame
