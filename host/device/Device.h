#pragma once
// What the game knows about the phone or machine it runs on. Screen is apart: it changes while the game runs.
#include <cstdint>
#include <string>

namespace host {

template <class R, class... Args>
class Func;

enum class Platform : uint8_t { Desktop, Android, IPhone };
enum class Reachability : uint8_t { None, MobileData, LocalNetwork };

enum class SystemLanguage : int32_t {
  Afrikaans,
  Arabic,
  Basque,
  Belarusian,
  Bulgarian,
  Catalan,
  Chinese,
  Czech,
  Danish,
  Dutch,
  English,
  Estonian,
  Faroese,
  Finnish,
  French,
  German,
  Greek,
  Hebrew,
  Hungarian,
  Icelandic,
  Indonesian,
  Italian,
  Japanese,
  Korean,
  Latvian,
  Lithuanian,
  Norwegian,
  Polish,
  Portuguese,
  Romanian,
  Russian,
  SerboCroatian,
  Slovak,
  Slovenian,
  Spanish,
  Swedish,
  Thai,
  Turkish,
  Ukrainian,
  Vietnamese,
  ChineseSimplified,
  ChineseTraditional,
  Unknown
};

struct Device {
  Platform platform = Platform::Desktop;
  std::string model, name, uniqueId, operatingSystem;
  std::string processor;
  int processorCount = 1, processorMhz = 0;
  int systemMemory = 0;  // MB; 0 unknown
  SystemLanguage language = SystemLanguage::Unknown;
  Reachability reachability = Reachability::LocalNetwork;

  // Filled in once there is a window or an off-screen picture.
  std::string graphicsName, graphicsVendor, graphicsVersion;
  std::string graphicsType = "OpenGLES3";
  int graphicsId = 0, graphicsVendorId = 0;
  int graphicsMemory = 0;  // MB; 0 unknown

  std::string applicationId = "castle", applicationVersion = "1.0.0", bundleVersion = "1", engineVersion = "1.0";

  bool IsMobile() const { return platform != Platform::Desktop; }

  // The one that the game asks: read from the machine at first, then whatever somebody sets. Main thread.
  static Device& Current();

  // Whole MB that are free where the persistent data lies; 0 where nothing can be written.
  static int64_t FreeDisk();
  // Tests: this instead of the truth; -1 goes back to it.
  static void FreeDisk(int64_t megabytes);

  // Shows a web or store address in the program that the player uses for it. False for others, and where nothing takes it.
  static bool OpenUrl(const std::string& url);
  // Tests: asked instead of the system, for those addresses that it would get.
  static Func<bool, const std::string&>& UrlOpener();
};

}  // namespace host
