#pragma once
// Small helpers of the publisher's desktop pages.
#include <map>
#include <string>

namespace host {
class Texture;
}

struct ToolsTexture2d {
  // Of a PNG or JPEG; none, with an error in the log, for anything else.
  static host::Texture* Base64ToTexture2d(const std::string& text);
  static std::string Texture2dToBase64(const std::string& path);  // throws where the file can't be read
};

// The game's own window is the only one that they know.
struct ToolsWindowText {
  static bool FindWindow(const std::string& windowClass, const std::string& title);
  static bool SetWindowTextW(bool window, const std::string& text);  // what FindWindow gave
  // From DesktopSettings::WINDOW_TITLE to WINDOW_CAPTION.
  static void ResetWindowText();
};

class BrevonSdkConfigIni {
 public:
  using Text = const std::string&;

  std::string path;
  std::map<std::string, std::string> keyVal;

  // Adds the "key = value" lines of a built-in text; false where there is none. A key that is there already throws.
  bool BrevonSdkConfigAnalysis(Text name);
  void WriteIniContent(Text section, Text key, Text value) const;
  std::string ReadIniContent(Text /*section*/, Text /*key*/) const { return ""; }  // the game's values are in keyVal
  bool IsIniPath() const;

  static bool WritePrivateProfileString(Text section, Text key, Text value, Text path);
  static std::string GetPrivateProfileString(Text section, Text key, Text none, Text path);
  static void MessageBox(Text text, Text caption);
};
