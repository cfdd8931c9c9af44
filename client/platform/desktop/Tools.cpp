/*
 * Converts pictures to and from Base64, renames the game's window and handles settings from two
 * separate places. BrevonSdkConfigAnalysis parses a built-in text into keyVal, while
 * WriteIniContent and IsIniPath work on the INI file named by path; neither side updates the
 * other.
 */
#include "platform/desktop/Tools.h"

#include <filesystem>

#include "host/assets/BuiltIn.h"
#include "host/assets/TextAsset.h"
#include "host/base/Base64.h"
#include "host/base/Files.h"
#include "host/base/Log.h"
#include "host/base/Strings.h"
#include "host/base/Text.h"
#include "host/device/IniFile.h"
#include "host/draw/Texture.h"
#include "host/window/Desktop.h"
#include "platform/desktop/BrevonLog.h"
#include "platform/desktop/DesktopSettings.h"

host::Texture* ToolsTexture2d::Base64ToTexture2d(const std::string& text) {
  std::string file;
  try {
    // Malformed text throws here; the catch turns that into a null result, so callers check the
    // pointer and need no handler.
    file = host::FromBase64(text);
  } catch (const std::exception&) {
    host::Console::Write(host::LogType::Error, "[ToolsTexture2d] the picture's text is no Base64");
    return nullptr;
  }
  return host::Texture::Decode(host::BytesOf(file), "a picture in Base64", true);
}

std::string ToolsTexture2d::Texture2dToBase64(const std::string& path) { return host::ToBase64(host::ReadFile(path)); }

// The window class is ignored. An empty title is no match even if the window's own title is empty
// too.
bool ToolsWindowText::FindWindow(const std::string&, const std::string& title) {
  return !title.empty() && host::Desktop::WindowTitle() == title;
}

bool ToolsWindowText::SetWindowTextW(bool window, const std::string& text) {
  if (window) host::Desktop::WindowTitle(text);
  return window;
}

void ToolsWindowText::ResetWindowText() {
  // The match is exact, so a window that already bears another title is left alone, and a second
  // call changes nothing more.
  SetWindowTextW(FindWindow("", DesktopSettings::WINDOW_TITLE), DesktopSettings::WINDOW_CAPTION);
}

bool BrevonSdkConfigIni::BrevonSdkConfigAnalysis(Text name) {
  auto* asset = host::BuiltIn::Load<host::TextAsset>(name);
  BrevonLog::Log(asset ? " 文件存在 " : " 文件不存在 ");
  if (!asset) return false;
  for (std::string_view line : host::Split(asset->Text(), "\n")) {
    auto pieces = host::Split(line, "=");
    // A line without "=" gives fewer than two pieces, so blank lines and bare headings are passed
    // over.
    if (pieces.size() < 2) continue;
    // emplace leaves an existing entry as it is and reports it through added. keyVal also keeps
    // what earlier calls put in, so analysing the same text twice throws at its first key.
    auto [entry, added] = keyVal.emplace(host::Trim(pieces[0]), host::Trim(pieces[1]));
    if (!added) throw std::invalid_argument(name + " repeats the key " + entry->first);
  }
  return true;
}

void BrevonSdkConfigIni::WriteIniContent(Text section, Text key, Text value) const {
  // The caller isn't told of a failed write; it shows in the log alone.
  if (!WritePrivateProfileString(section, key, value, path))
    host::Console::Write(host::LogType::Error, "Cannot write " + key + " to " + path);
}

bool BrevonSdkConfigIni::IsIniPath() const {
  // With an error code to fill, the check answers false for a path it can't examine instead of
  // throwing.
  std::error_code unreadable;
  return std::filesystem::is_regular_file(path, unreadable);
}

bool BrevonSdkConfigIni::WritePrivateProfileString(Text section, Text key, Text value, Text path) {
  return host::IniFile::Write(path, section, key, value);
}

std::string BrevonSdkConfigIni::GetPrivateProfileString(Text section, Text key, Text none, Text path) {
  // none comes back when the file yields no value for the key.
  return host::IniFile::Read(path, section, key).value_or(none);
}

void BrevonSdkConfigIni::MessageBox(Text text, Text caption) { host::Desktop::MessageBox(caption, text); }
