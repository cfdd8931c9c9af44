/*
 * Reads the machine's properties from Linux system files, system calls and the environment, once,
 * when Current is first called; later calls return the same object, which others may change. Free
 * disk space is instead measured anew at each call, unless a test has set a number. OpenUrl lets
 * only web and store addresses through to the opener or the system.
 */
#include "host/device/Device.h"

#include <SDL2/SDL_misc.h>
#include <openssl/evp.h>
#include <sys/sysinfo.h>
#include <sys/utsname.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <thread>

#include "host/base/Action.h"
#include "host/base/Folders.h"
#include "host/base/Log.h"
#include "host/base/Md5.h"
#include "host/base/Strings.h"

namespace host {
namespace {

// Empty where the file can't be read.
std::string FirstLine(const char* path) {
  std::ifstream file(path);
  std::string line;
  std::getline(file, line);
  return line;
}

SystemLanguage LanguageOf(std::string_view locale) {
  // Must come before the table, where the code cut from "zh_TW" would be "zh" and so give
  // simplified Chinese.
  if (locale.starts_with("zh_TW") || locale.starts_with("zh_HK")) return SystemLanguage::ChineseTraditional;
  using enum SystemLanguage;
  static constexpr std::pair<std::string_view, SystemLanguage> codes[] = {
      {"ar", Arabic},    {"bg", Bulgarian},  {"cs", Czech},
      {"da", Danish},    {"de", German},     {"el", Greek},
      {"en", English},   {"es", Spanish},    {"et", Estonian},
      {"fi", Finnish},   {"fr", French},     {"he", Hebrew},
      {"hu", Hungarian}, {"id", Indonesian}, {"it", Italian},
      {"ja", Japanese},  {"ko", Korean},     {"lt", Lithuanian},
      {"lv", Latvian},   {"nb", Norwegian},  {"nl", Dutch},
      {"pl", Polish},    {"pt", Portuguese}, {"ro", Romanian},
      {"ru", Russian},   {"sk", Slovak},     {"sl", Slovenian},
      {"sv", Swedish},   {"th", Thai},       {"tr", Turkish},
      {"uk", Ukrainian}, {"vi", Vietnamese}, {"zh", ChineseSimplified},
      {"C", English},    {"POSIX", English}};
  // "de_DE.UTF-8" becomes "de" and "C.UTF-8" becomes "C"; a locale without any of these marks
  // stays whole.
  std::string_view code = locale.substr(0, locale.find_first_of("_.@"));
  for (auto& [name, language] : codes)
    if (name == code) return language;
  return Unknown;
}

// The same for every start on this machine, and no other program can tell the machine by it.
std::string UniqueId() {
  std::string seed = "castle " + FirstLine("/etc/machine-id");
  unsigned char digest[EVP_MAX_MD_SIZE];
  unsigned size = 0;
  EVP_Digest(seed.data(), seed.size(), digest, &size, EVP_sha256(), nullptr);
  // The first 16 of the 32 SHA-256 bytes, which make 32 hex digits.
  return HexText({reinterpret_cast<const char*>(digest), 16});
}

Device* Ask() {
  auto* device = new Device;
  device->model = FirstLine("/sys/devices/virtual/dmi/id/product_name");
  char host[256] = "";
  // The zeroed buffer and the size less one keep the name terminated even when it is cut.
  gethostname(host, sizeof host - 1);
  device->name = host;
  device->uniqueId = UniqueId();
  utsname system{};
  uname(&system);
  device->operatingSystem = std::string(system.sysname) + " " + system.release;
  std::ifstream processors("/proc/cpuinfo");
  // A blank line ends the first processor's block, so the others aren't read.
  for (std::string line; std::getline(processors, line) && !line.empty();) {
    size_t colon = line.find(": ");
    if (line.starts_with("model name")) device->processor = line.substr(colon + 2);
    // atoi stops at the decimal point: "2400.5" gives 2400.
    if (line.starts_with("cpu MHz")) device->processorMhz = std::atoi(line.c_str() + colon + 2);
  }
  // hardware_concurrency may return 0 when it can't tell.
  device->processorCount = int(std::max(1u, std::thread::hardware_concurrency()));
  struct sysinfo memory{};
  // totalram counts units of mem_unit bytes. The product is made in 64 bits and shifted down to
  // MB: 8 GiB gives 8192.
  if (sysinfo(&memory) == 0) device->systemMemory = int(uint64_t(memory.totalram) * memory.mem_unit >> 20);
  // In the order of precedence that POSIX gives these variables. The first that isn't empty
  // decides, even if its language turns out Unknown.
  for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
    const char* locale = std::getenv(variable);
    if (!locale || !*locale) continue;
    device->language = LanguageOf(locale);
    break;
  }
  return device;
}

int64_t freeDisk = -1;

}  // namespace

Device& Device::Current() {
  static Device* device = Ask();
  return *device;
}

int64_t Device::FreeDisk() {
  // Zero is a value that a test can set, too; only a negative one leads to the real measurement.
  if (freeDisk >= 0) return freeDisk;
  std::error_code error;
  const std::string& folder = Folders::PersistentData();
  auto space = std::filesystem::space(folder, error);
  // access returns nonzero where the folder isn't writable, which makes the answer 0 however much
  // is free.
  return error || access(folder.c_str(), W_OK) ? 0 : int64_t(space.available >> 20);
}
void Device::FreeDisk(int64_t megabytes) { freeDisk = megabytes; }

bool Device::OpenUrl(const std::string& url) {
  // Addresses come from servers too, and the system would start whatever program is there for any other scheme.
  constexpr std::string_view browserAndStores[] = {"https://", "http://", "market://", "itms-apps://"};
  const std::string scheme = Lower(url.substr(0, url.find("://") + 3));
  const bool allowed = std::ranges::find(browserAndStores, scheme) != std::end(browserAndStores);
  // An opener that is set has the last word: when it returns false, the system isn't asked.
  if (allowed && UrlOpener()) return UrlOpener()(url);
  if (allowed && SDL_OpenURL(url.c_str()) == 0) return true;
  Console::Write(LogType::Error, "Cannot open the address " + url);
  return false;
}

Func<bool, const std::string&>& Device::UrlOpener() {
  // Never deleted, so it can still be used while other statics are destroyed at exit.
  static auto* opener = new Func<bool, const std::string&>;
  return *opener;
}

}  // namespace host
